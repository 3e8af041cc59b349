#pragma once

#include <initializer_list>

#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXKyCPNetData.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKySetOfCPs.h"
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
    command.Then([this](VEXCommand*, VEXNotification* event) {
      if (event == points->GetModifyNotification())
        WriteBack();
    });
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
  static VEXMathGridOfPoints Written(const VEXISpecObject_var& feature) {
    VEXMathGridOfPoints grid;
    VEXKyCPServices::DecodeSpecGrid(feature, grid, 1, 0);
    return grid;
  }

  VEXDriver hand;
  VEXWitness command;
  VEXDlgDialog* panel = nullptr;
  VEXKySetOfCPs* points = nullptr;

private:
  void WriteBack() {
    VEXRawCollint positions;
    points->GetModifiedFeatures(positions);
    for (const int position : positions) {
      VEXISpecObject_var feature;
      VEXMathGridOfPoints grid;
      points->GetFeatureModifications(position, feature, grid);
      const VEXKyCPNetData data(feature);
      VEXKyCPServices::ModifyGeometry(feature, grid, data.u.get(), data.v.get(), data.rational, data.weights.get(), 1,
                                      1);
    }
  }
  VEXMathPoint _start;
};
