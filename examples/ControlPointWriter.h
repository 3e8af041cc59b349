#pragma once

#include <algorithm>
#include <vector>

#include "VEXDiaNoEngine.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPResolution.h"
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
    else
      return; // as when the features that it writes tell of it, before others have followed
    if (!_isDragging && !_before.empty())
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
  /// All that brings a shape back.
  struct Net {
    explicit Net(const VEXISpecObject_var& feature) : feature(feature), grid(Read(feature)), data(feature) {}
    VEXISpecObject_var feature;
    VEXMathGridOfPoints grid;
    VEXKyCPNetData data;
    bool isWritten = false;
  };

  void WriteStep() {
    VEXRawCollint positions;
    _points.GetModifiedFeatures(positions);
    if (_before.empty())
      ReadAll();
    for (const int position : positions) {
      VEXISpecObject_var feature;
      VEXMathGridOfPoints grid;
      if (_points.GetFeatureModifications(position, feature, grid) != S_OK)
        continue;
      auto before =
          std::find_if(_before.begin(), _before.end(), [&](const Net& net) { return net.feature == feature; });
      if (before == _before.end()) // it has come in the middle of a drag
        before = _before.emplace(before, feature);
      before->isWritten = true;
      Write(feature, grid);
    }
  }
  /// Before the first one is written: others may follow it, and get other knots.
  void ReadAll() {
    VEXMathGridOfPoints shown;
    VEXISpecObject_var feature;
    for (int position = 1; _points.GetFeatureModifications(position, feature, shown) == S_OK; ++position)
      _before.emplace_back(feature);
  }
  void Record() {
    VEXDiaNoEngine::NewTransaction();
    for (const Net& before : _before) {
      if (!before.isWritten)
        continue;
      const Net now(before.feature);
      if (VEXKyIsSameGrid(before.grid, now.grid)) // all points are held, or back
        continue;
      auto* record = new VEXKyCPURTransaction(before.feature, before.grid, before.data.u.get(), before.data.v.get(),
                                              before.data.rational, before.data.weights.get());
      record->SetRedoData(now.grid, now.data.u.get(), now.data.v.get(), now.data.rational, now.data.weights.get());
      if (record->IsOK() != S_OK)
        record->Release();
    }
    _before.clear();
  }

  const VEXKySetOfCPs& _points;
  std::vector<Net> _before; // of all features, since the last undo step
  bool _isDragging = false;
};
