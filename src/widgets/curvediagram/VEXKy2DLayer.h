#pragma once

#include <vector>

#include "VEX2DBagRep.h"
#include "VEX2DCustomRep.h"
#include "VEX2DManipulator.h"
#include "VEXKy2DLayerStyle.h"
#include "VEXKyColorChoice.h"
#include "VEXKyDiagramNotification.h"

class VEXKy2DViewer;

/// One curve of a diagram: x y of its points. Its viewer transforms a working copy of the data, which is then drawn;
/// afterwards the copy is the data again.
class VEXKy2DLayer : public VEXCommand {
public:
  // What a hand asks of it, for the viewer.
  class VEXKyDiagramColorNotification : public VEXKyLayerColorNotification<VEXKyDiagramColorNotification> {
    using VEXKyLayerColorNotification::VEXKyLayerColorNotification;
  };
  class VEXKyDiagramLayerDrop : public VEXKyLayerNotification<VEXKyDiagramLayerDrop> {
    using VEXKyLayerNotification::VEXKyLayerNotification;
  };
  class VEXKyDiagramRemoveLayer : public VEXKyLayerNotification<VEXKyDiagramRemoveLayer> {
    using VEXKyLayerNotification::VEXKyLayerNotification;
  };

  enum Scaling : int {
    ScaleX, // fitted to the common window, the next two as well
    ScaleY,
    ScaleXY,
    ToOrigin, // the first point becomes (0, 0), and fitting keeps it there
    NoScaling,
    LogY, // with the sign of y
    InverseY
  };

  VEXKy2DLayer(VEXKy2DViewer* viewer, int number);
  VEXKy2DLayer(const VEXKy2DLayer&) = delete;
  ~VEXKy2DLayer() override;

  void AddData(float* points, int n); // instead of the former; null or 0: none
  void AddParticularData(int* indices, int n);
  const std::vector<float>& GetData() const { return _data; } // x y …, as given
  /// As the axes have them, which an option may have shifted.
  const std::vector<float>& GetShownData() const { return _shown.empty() ? _data : _shown; }
  bool HasPlace() const; // false when no value is finite, as the radii of a straight curve
  void GetNbPoints(int& n) const { n = static_cast<int>(_data.size() / 2); }
  void GetPoints(float*& points) { points = _working.empty() ? nullptr : _working.data(); } // the working copy
  VEXKy2DLayerStyle* GetLayerStyle() { return &_style; }

  void ResetPoints(); // the working copy becomes the data
  void Scale(Scaling);
  void strech(); // from the common window to the range shown
  void SetMaxWindow(float* window) {
    std::copy_n(window, 4, _maxWindow);
  } // common to all layers: {xmin, xmax, ymin, ymax}
  void SetStrech(float* window) { std::copy_n(window, 4, _stretch); }
  float* GetInitialWindow(); // of the working copy, alike; the caller frees it

  VEX2DRep* GetNewRep(); // null when there is nothing to draw
  VEX2DRep* GetLastRep() const { return _bag; }
  void Intersect(float x); // marks where the curve has this x
  VEX2DRep* GetMarker() const { return _crossing; }

protected:
  unsigned char Init(const float* point);
  void Compare(const float* points, int n);
  VEXGraphicPrimitive* BuildLine(const float* points, int n);
  VEXGraphicPrimitive* BuildSet(const float* points, int n);
  VEXGraphicPrimitive* BuildComb(const float* points, int pairs);
  void BuildParticularPlot(const int* indices, int count);
  void EmptyRep(VEX2DCustomRep*);

  void Context(VEXCommand*, VEXNotification*, void*);
  void Remove(VEXCommand*, VEXNotification*, void*);
  void DropCurrent(VEXCommand*, VEXNotification*, void*);
  void EditColor(VEXCommand*, VEXNotification*, void*);
  void ChangeColor(VEXCommand*, VEXNotification*, void*);
  void EchoSnap(VEXCommand*, VEXNotification*, void*); // 3 × the point's handle + what the viewer's SetSnap is told

private:
  void MeasureWindow(const std::vector<float>& points);
  void Fit(int axis);
  void Invert();
  void RemoveReps();
  void BuildPlot();
  bool IsSeen();

  VEXKy2DViewer* _viewer;
  int _number;
  VEXKy2DLayerStyle _style;

  std::vector<float> _data, _working, _shown, _drawn;
  std::vector<int> _particular;
  float _own[4] = {1, 1, 1, 1}; // {xmin, ymin, xmax, ymax}
  float _maxWindow[4] = {1, 1, 1, 1}, _stretch[4] = {1, 1, 1, 1};
  bool _isAtOrigin = false;
  bool _isNew = false; // data or a transform came after the last build

  VEX2DBagRep* _bag = nullptr;
  VEX2DCustomRep *_curve = nullptr, *_crossing = nullptr;
  VEX2DManipulator* _contextHandle = nullptr;
  std::vector<VEX2DManipulator*> _particularHandles;
  VEXVar<VEXKyColorChoice> _palette;
};

using VEXListPtrVEXKy2DLayer = VEXListPtr<VEXKy2DLayer>;
