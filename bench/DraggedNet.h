#pragma once

#include <initializer_list>
#include <optional>

#include "../examples/ControlPointWriter.h"
#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXSettingRepository.h"
#include "VEXWitness.h"

/// A person who drags control points of a command that writes each step back into its features, seen from above at half
/// a pixel a millimetre.
class DraggedNet {
public:
  static void Set(const char* option, int value) { // before the editing begins
    VEXSettingRepository::GetRepository("VEXKyCPComponent")->WriteSetting(option, &value);
  }
  DraggedNet() {
    Set("Support", 3); // the plane of the compass
    Set("DiffusionLaw", VEXKyCPLinearLaw);
    VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetCptSelectionMode(1); // all points
  }
  void Edit(std::initializer_list<VEXISpecObject_var> edited, const VEXMathPoint& centre) {
    panel = new VEXDlgDialog(nullptr, "Panel");
    panel->SetVisibility(VEXDlgShow);
    points = new VEXKySetOfCPs(&command, panel, 0, 0, 1, 0, 0, 0);
    _writer.emplace(*points);
    command.Then([this](VEXCommand*, VEXNotification* event) { _writer->Hear(event); });
    VEXListValVEXISpecObject_var features;
    for (const VEXISpecObject_var& feature : edited)
      features.Append(feature);
    points->SetSelection(features);
    hand.Look({0, 0, -1}, {0, 1, 0});
    hand.Scale(2);
    hand.Centre(centre);
  }
  /// The hand takes a point and stays there, after a first move.
  void Take(const VEXMathPoint& point) {
    hand.Move(point);
    hand.Down();
    _start = point;
    Step(1);
  }
  /// A move of the mouse, to the finished picture; never twice to the same place.
  void Step(int i) { hand.Move(_start + VEXMathVector(10 * (i % 13), 10 * (i % 7), 0)); }
  double TimeSteps() {
    const double time = BestTime([this](int i) { Step(i); });
    command.Heard();
    return time;
  }

  VEXDriver hand;
  VEXWitness command;
  VEXDlgDialog* panel = nullptr;
  VEXKySetOfCPs* points = nullptr;

private:
  std::optional<ControlPointWriter> _writer;
  VEXMathPoint _start;
};
