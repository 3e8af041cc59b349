/*
 * Ties the net of a curve to the surface on which it lies. The support, a feature or a plain
 * geometry, may arrive before or after the figure and the handle are made, so each of these steps
 * ends in TellSupport, which passes it to whatever exists by then. Positions on a segment are
 * worked out on the support, while those of single control points are left to the base class.
 */
#include "VEXKyCPMeshOnSpec.h"

#include "VEXKyManipulationFunctions.h"
#include "VEXSurface.h"

void VEXKyCPMeshOnSpec::CleanDependancies() {
  // The handle is forgotten first, and the surface is let go only after the base has cleaned the
  // figure that was given it.
  _pt = nullptr;
  VEXKyCPMesh::CleanDependancies();
  _surface = nullptr;
  _surfaceFeature = nullptr;
}

// The support

void VEXKyCPMeshOnSpec::TellSupport() const {
  for (const int direction : {0, 1})
    if (VEXKy3DMeshLinesRep* lines = GetLines(direction)) {
      // The feature wins over the geometry; setting a null feature brings the geometry back.
      if (_surfaceFeature)
        lines->SetSpec(_surfaceFeature);
      else
        lines->SetGeometry(_surface);
    }
  if (!_pt)
    return;
  if (_surfaceFeature)
    _pt->SetSupport(_surfaceFeature);
  else
    _pt->SetSupport(static_cast<VEXGeometry*>(_surface));
}

HRESULT VEXKyCPMeshOnSpec::SetSupportFeature(const VEXISpecObject_var& feature) {
  _surfaceFeature = feature;
  TellSupport();
  // E_FAIL only says that there is no handle yet. The feature is kept, and CreatePT passes it on.
  return _pt ? S_OK : E_FAIL;
}

HRESULT VEXKyCPMeshOnSpec::SetSupportGeometry(VEXGeometry* surface) {
  _surface = surface;
  TellSupport();
  return _pt ? S_OK : E_FAIL;
}

HRESULT VEXKyCPMeshOnSpec::CreatePT(VEXKyPT*& pt) {
  // _pt must be set before TellSupport, which reads it. It is a second pointer to the handle that
  // the caller receives.
  pt = _pt = new VEXKyPTOnSpec(this, 0);
  TellSupport();
  return S_OK;
}

HRESULT VEXKyCPMeshOnSpec::HandlePreactivated() {
  if (_pt)
    _pt->Reinit();
  return VEXKyCPMesh::HandlePreactivated();
}

HRESULT VEXKyCPMeshOnSpec::CreateMainRep(const VEXMathGridOfPoints& grid, VEX3DRep*& rep) {
  const HRESULT result = VEXKyCPMesh::CreateMainRep(grid, rep);
  // The lines have just been made anew and have not been told of the support.
  if (SUCCEEDED(result))
    TellSupport();
  return result;
}

// Segments lie on it, too

HRESULT VEXKyCPMeshOnSpec::ComputePTPosition(const VEXMathGridOfPoints& grid, int row, int column,
                                             VEXMathPoint& point) {
  VEXMathPoint near, far;
  // Two indices from 0 up name a control point, which the base class handles. A line such as (2,
  // -1) goes on with a segment, the last one if the index lies beyond the grid.
  if ((row >= 0 && column >= 0) || FAILED(GetSegment(grid, row, column, near, far, true)))
    return VEXKyCPMesh::ComputePTPosition(grid, row, column, point);
  // The feature is read anew at each call, and the reading stays alive until the position has been
  // computed from its geometry.
  const VEXKyGeometryReading reading(_surfaceFeature, true);
  VEXGeometry* support = reading.geometry ? reading.geometry : static_cast<VEXGeometry*>(_surface);
  if (!support)
    return VEXKyCPMesh::ComputePTPosition(grid, row, column, point);
  constexpr double third = 1. / 3;
  return dynamic_cast<VEXSurface*>(support) ? ComputePosition(support, near, far, third, third, point) : E_FAIL;
}

HRESULT VEXKyCPMeshOnSpec::ComputeClosestPoint(const VEXMathPlane& plane, const VEXMathPoint& mouse,
                                               const VEXMathGridOfPoints& grid, VEXMathPoint& point, int& row,
                                               int& column, double& squareDistance, VEXKyManipulationFilter filter,
                                               int& referenceRow, int& referenceColumn) {
  const HRESULT found = VEXKyCPMesh::ComputeClosestPoint(plane, mouse, grid, point, row, column, squareDistance, filter,
                                                         referenceRow, referenceColumn);
  if (SUCCEEDED(found))
    ComputePTPosition(grid, row, column, point);
  return found;
}

/// The directions of the compass and the screen are the business of the mesh's handle.
HRESULT VEXKyCPMeshOnSpec::ComputeManipulationDirections(int row, int column, VEXKyPTSupportType support,
                                                         VEXMathVector*& directions, short& count) {
  if (support < VEXKyCompassNormal || support > VEXKyScreenPlane)
    return VEXKyCPMesh::ComputeManipulationDirections(row, column, support, directions, count);
  // The handle takes over this kind of support. The caller gets no directions and E_FAIL, even
  // when the handle has accepted it.
  directions = nullptr;
  count = 0;
  if (_pt)
    _pt->SetManipulationSupport(support);
  return E_FAIL;
}
