#pragma once

#include "Nets.h"
#include "VEXDiaNoEngine.h"
#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPURTransaction.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKySetOfCPs.h"
#include "VEXSettingRepository.h"
#include "VEXWitness.h"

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

  HRESULT Edit(std::initializer_list<VEXISpecObject_var> edited) {
    if (!points) {
      panel = new VEXDlgDialog(nullptr, "Panel");
      panel->SetVisibility(VEXDlgShow);
      points = new VEXKySetOfCPs(&command, panel, 0, 0, 1, withTraps, 1, 0);
    }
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
  static VEXMathGridOfPoints Written(const VEXISpecObject_var& feature) {
    VEXMathGridOfPoints grid;
    EXPECT_EQ(VEXKyCPServices::DecodeSpecGrid(feature, grid, 1, 1), S_OK);
    return grid;
  }
  static void Write(const VEXISpecObject_var& feature, const VEXMathGridOfPoints& grid) {
    const VEXKyCPNetData data(feature);
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(feature, grid, data.u.get(), data.v.get(), data.rational,
                                              data.weights.get(), 1, 1),
              S_OK);
  }

  VEXDriver hand;
  VEXWitness command;
  VEXDlgDialog* panel = nullptr;
  VEXKySetOfCPs* points = nullptr;
  bool writes = true;
  unsigned char withTraps = 0;
  int changes = 0; // heard of

private:
  struct Changed {
    VEXISpecObject_var feature;
    VEXMathGridOfPoints before;
  };

  void Hear(VEXNotification* event) {
    changes += event == points->GetModifyNotification();
    if (!writes)
      return;
    if (event == points->GetBeginModifyNotification())
      _changed.clear();
    else if (event == points->GetModifyNotification())
      WriteStep();
    else if (event->IsAKindOf(VEXKyEndPointTranslatorModification::ClassName()))
      Record();
  }
  void WriteStep() {
    VEXRawCollint positions;
    points->GetModifiedFeatures(positions);
    for (const int position : positions) {
      VEXISpecObject_var feature;
      VEXMathGridOfPoints grid;
      ASSERT_EQ(points->GetFeatureModifications(position, feature, grid), S_OK);
      if (std::none_of(_changed.begin(), _changed.end(), [&](const Changed& one) { return one.feature == feature; }))
        _changed.push_back({feature, Written(feature)});
      Write(feature, grid);
    }
  }
  void Record() {
    VEXDiaNoEngine::NewTransaction();
    for (const Changed& one : _changed) {
      if (!static_cast<VEXSpecObject*>(one.feature->GetImpl())->GetPartContainer())
        continue; // removed while it was dragged
      const VEXKyCPNetData data(one.feature);
      auto* record = new VEXKyCPURTransaction(one.feature, one.before, data.u.get(), data.v.get(), data.rational,
                                              data.weights.get());
      record->SetRedoData(Written(one.feature), data.u.get(), data.v.get(), data.rational, data.weights.get());
      EXPECT_EQ(record->IsOK(), S_OK);
    }
    _changed.clear();
  }

  std::vector<Changed> _changed; // since the drag began
};

/// The moves of the points of a curve across it.
inline std::vector<double> Heights(const VEXMathGridOfPoints& curve) {
  std::vector<double> heights;
  for (int i = 0; i < curve.GetNbRows(); ++i)
    heights.push_back(curve(i, 0).y);
  return heights;
}
