#pragma once

#include <array>

#include "VEXResult.h"
#include "VEXVisPropertiesValues.h"

/// How one variant draws the editing aids over curves, surfaces and faces. An element has some of the attributes; asked
/// for another, it answers E_FAIL.
class VEXKyDressUpValues {
public:
  enum VEXKyDressUpValuesType : int {
    Curves,
    CurveControlPoints,
    CurveSegmentation,
    Surfaces,
    SurfaceControlPoints,
    SurfaceControlPointOption,
    SurfaceSegmentation,
    SurfaceIsoCurves,
    SurfaceOrders,
    Faces,
    FaceControlPoints,
    FaceSegmentation,
    FaceIsoCurves,
    FaceOrders,
    CurveBezierPoints,
    CurveFreeBorders,
    SurfaceBezierPoints,
    SurfaceFreeBorders,
    FaceBezierPoints,
    FaceFreeBorders,
    PointsMode,
    WiresMode,
    AxesMode,
    RenderStyle
  };
  using Type = VEXKyDressUpValuesType;

  HRESULT GetEnabled(Type, unsigned char& on) const;
  HRESULT SetEnabled(const Type&, const unsigned char& on);
  HRESULT GetVisProperties(Type, VEXVisPropertiesValues&) const;
  HRESULT SetVisProperties(Type, const VEXVisPropertiesValues&);
  HRESULT GetNumberOfIsocurves(Type, int& u, int& v) const;
  HRESULT SetNumberOfIsocurves(Type, int u, int v);
  HRESULT GetOrderMode(Type, int& first, int& second) const;
  HRESULT SetOrderMode(Type, int first, int second);
  HRESULT GetViewMode(Type, int& mode) const; // another element: nothing done, S_OK
  HRESULT SetViewMode(Type, const int& mode);
  void Reset();

private:
  static constexpr std::size_t Count = RenderStyle + 1;
  std::array<unsigned char, Count> _enabled{};
  std::array<VEXVisPropertiesValues, Count> _looks;
  std::array<std::array<int, 2>, Count> _numbers{}; // iso-curves, or order modes
  std::array<int, Count> _viewModes{};
};
