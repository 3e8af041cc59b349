#pragma once

#include <optional>

#include "../../examples/ControlPointWriter.h"
#include "Nets.h"
#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXSettingRepository.h"
#include "VEXWitness.h"

constexpr double touch = 0.002; // of the mouse, which points in single precision

/// A person at a command that edits control points, seen from above at 5 pixels a millimetre. The command does what the
/// owner of the set has to: it writes each step into its features, and makes one undo step of each drag.
class ControlPointDesk {
public:
  ControlPointDesk() {
    Set("Support", 3); // the plane of the compass
    command.Then([this](VEXCommand*, VEXNotification* event) { Hear(event); });
    hand.Scale(0.2);
  }
  static void Set(const char* key, int value) {
    VEXSettingRepository::GetRepository("VEXKyCPComponent")->WriteSetting(key, &value);
  }
  static VEXKyGlobalUserSettings& Settings() { return *VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings(); }

  void Open() {
    panel = new VEXDlgDialog(nullptr, "Panel");
    panel->SetVisibility(VEXDlgShow);
    points = new VEXKySetOfCPs(&command, panel, withTags, withTags, 1, withTraps, 1, 0);
    _writer.emplace(*points);
  }
  HRESULT Edit(std::initializer_list<VEXISpecObject_var> edited) {
    if (!points)
      Open();
    VEXListValVEXISpecObject_var features;
    for (const VEXISpecObject_var& feature : edited)
      features.Append(feature);
    return points->SetSelection(features);
  }
  void Drag(const VEXMathPoint& from, const VEXMathVector& way, int moves = 1) {
    hand.Move(from); // the handle comes to the mouse
    hand.Drag(from, from + way, VEXNoKey, moves);
  }
  VEXMathGridOfPoints Shown(const VEXISpecObject_var& feature) const {
    VEXMathGridOfPoints grid;
    EXPECT_EQ(points->GetModificationData(feature, grid), S_OK);
    return grid;
  }
  static VEXMathGridOfPoints Written(const VEXISpecObject_var& feature) { return ControlPointWriter::Read(feature); }
  static void Write(const VEXISpecObject_var& feature, const VEXMathGridOfPoints& grid) {
    EXPECT_EQ(ControlPointWriter::Write(feature, grid), S_OK);
  }

  VEXDriver hand;
  VEXWitness command;
  VEXDlgDialog* panel = nullptr;
  VEXKySetOfCPs* points = nullptr;
  bool writes = true;
  unsigned char withTags = 0, withTraps = 0; // before it is opened
  int changes = 0;                           // heard of

private:
  void Hear(VEXNotification* event) {
    changes += event == points->GetModifyNotification();
    if (writes && _writer)
      _writer->Hear(event);
  }

  std::optional<ControlPointWriter> _writer;
};

/// The moves of the points of a curve across it.
inline std::vector<double> Heights(const VEXMathGridOfPoints& curve) {
  std::vector<double> heights;
  for (int i = 0; i < curve.GetNbRows(); ++i)
    heights.push_back(curve(i, 0).y);
  return heights;
}
