#pragma once

#include <algorithm>
#include <vector>

#include "VEXDiaNoEngine.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPURTransaction.h"
#include "VEXKySetOfCPs.h"

/// What a command does that owns a set of control points: the set only shows what the hand does, the command writes it
/// into the features, and makes one undo step of each drag and of each law that bends a drag anew.
class ControlPointWriter {
public:
  explicit ControlPointWriter(const VEXKySetOfCPs& points) : _points(points) {}

  /// To be given each notification that the command gets from the set.
  void Hear(const VEXNotification* event) {
    if (event == _points.GetBeginModifyNotification())
      _isDragging = true;
    else if (event == _points.GetModifyNotification())
      WriteStep();
    else if (event->IsAKindOf(VEXKyEndPointTranslatorModification::ClassName()))
      _isDragging = false;
    if (!_isDragging && !_changed.empty())
      Record();
  }

  static VEXMathGridOfPoints Read(const VEXISpecObject_var& feature) {
    VEXMathGridOfPoints grid;
    VEXKyCPServices::DecodeSpecGrid(feature, grid, 1, 1);
    return grid;
  }
  static HRESULT Write(const VEXISpecObject_var& feature, const VEXMathGridOfPoints& grid) {
    const VEXKyCPNetData data(feature);
    return VEXKyCPServices::ModifyGeometry(feature, grid, data.u.get(), data.v.get(), data.rational, data.weights.get(),
                                           1, 1);
  }

private:
  struct Changed {
    VEXISpecObject_var feature;
    VEXMathGridOfPoints before;
  };

  void WriteStep() {
    VEXRawCollint positions;
    _points.GetModifiedFeatures(positions);
    for (const int position : positions) {
      VEXISpecObject_var feature;
      VEXMathGridOfPoints grid;
      if (_points.GetFeatureModifications(position, feature, grid) != S_OK)
        continue;
      if (std::none_of(_changed.begin(), _changed.end(), [&](const Changed& one) { return one.feature == feature; }))
        _changed.push_back({feature, Read(feature)});
      Write(feature, grid);
    }
  }
  void Record() {
    VEXDiaNoEngine::NewTransaction();
    for (const Changed& one : _changed) {
      const VEXKyCPNetData data(one.feature);
      auto* record = new VEXKyCPURTransaction(one.feature, one.before, data.u.get(), data.v.get(), data.rational,
                                              data.weights.get());
      record->SetRedoData(Read(one.feature), data.u.get(), data.v.get(), data.rational, data.weights.get());
      if (record->IsOK() != S_OK)
        record->Release();
    }
    _changed.clear();
  }

  const VEXKySetOfCPs& _points;
  std::vector<Changed> _changed; // since the last undo step
  bool _isDragging = false;
};
