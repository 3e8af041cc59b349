/*
 * Computes the edits that act on selected control points without a drag: projection, mirroring,
 * harmonizing and smoothing. All four first copy the operator's grid of the mesh into the result
 * and then change or replace that copy, so the stored grid stays as it was. Projection, mirroring
 * and smoothing walk the selection through one shared helper, which skips points the grid doesn't
 * have. The parameters supply the selection, the element, the support and the symmetry plane.
 */
#include "VEXKyCPHarmonizer.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPOperImpl.h"
#include "VEXKyCPPlanes.h"
#include "VEXKyCPVertexModification.h"
#include "VEXKyGeometryReading.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXVertexSmoothing.h"
#include "VEXXHContext.h"

namespace {

VEXISpecObject_var GetElement(const VEXKyCPParameters& parameters, int mesh) {
  VEXISpecObject_var element;
  parameters.GetElement(mesh, element);
  return element;
}

/// Calls `act` for each selected point that the grid has, in the order of selecting.
template <class F>
void EachSelected(const VEXKyCPParameters& parameters, int mesh, const VEXMathGridOfPoints& grid, F act) {
  // GetSelection hands over a reference, which Take puts in the care of `selection`. When the call
  // fails `found` stays null, the lists stay empty and `act` isn't called.
  VEXKyPTSelection* found = nullptr;
  parameters.GetSelection(mesh, found);
  const auto selection = VEXVar<VEXKyPTSelection>::Take(found);
  VEXRawCollint rows, columns;
  if (selection)
    selection->GetSelection(rows, columns);
  // Each point is read just before its call, so an `act` that writes to the same grid changes what
  // later turns get.
  for (int i = 1; i <= rows.Size(); ++i)
    if (VEXMathPoint point; grid.GetPoint(rows[i], columns[i], point))
      act(rows[i], columns[i], point);
}

/// Which way the control points of a mesh go to a plane.
class WayToPlane {
public:
  // Keeps references to the grid and the plane, so both must outlive this object. The support
  // stays at VEXKyCompassNormal if the parameter can't be read. For the screen plane the line of
  // sight takes the place of the plane's normal.
  WayToPlane(const VEXKyCPParameters& parameters, int mesh, const VEXMathGridOfPoints& grid, const VEXMathPlane& plane,
             double resolution)
      : _grid(grid), _plane(plane), _normal(plane.GetNormal()), _resolution(resolution) {
    parameters.GetParameter(VEXKyCPSupportId, _support);
    if (_support == VEXKyScreenPlane)
      _normal = VEXKyGetSightInPart();
    // Only these two supports read the element. Find dereferences `_element` in its last branch,
    // so a support that gets there must be listed here.
    if (_support == VEXKyElementNormal || _support == VEXKyElementTangent)
      _element.emplace(GetElement(parameters, mesh), true);
  }
  bool Find(int row, int column, VEXMathVector& way) const {
    // Without a way the caller leaves the point where it is.
    if (_support < VEXKyCompassNormal || _support > VEXKyElementTangent)
      return false;
    if (_support <= VEXKyScreenPlane)
      return way = _normal, true;
    VEXMathVector candidates[4];
    // The four slots are the most that any branch may fill. A line index that yields 0 doesn't
    // advance `count`, so the next index writes to the same slot.
    short count = 0;
    if (_support == VEXKyMeshLines) {
      for (int index = 0; index < 4; ++index)
        count += VEXKyGetLineWay(_grid, row, column, index, candidates[count]);
    } else if (!_element->geometry ||
               FAILED(GetElementDirections(_element->geometry, row, column, static_cast<VEXKyPTSupportType>(_support),
                                           candidates, count))) {
      return false;
    }
    return Choose(candidates, count, _grid(row, column), way);
  }

private:
  /// The one that leads most straight to the plane, towards its origin rather than away from it.
  bool Choose(const VEXMathVector* candidates, int count, const VEXMathPoint& from, VEXMathVector& way) const {
    // The sign of the score puts directions towards the plane's origin ahead of those away from
    // it: one towards it at 0.3 scores 0.3 and beats one away from it at 0.9, which scores -0.9.
    const VEXMathVector toOrigin = _plane.GetOrigin() - from;
    double best = -2;
    for (int i = 0; i < count; ++i) {
      const double straight = std::abs(candidates[i] * _normal),
                   score = candidates[i] * toOrigin < 0 ? -straight : straight;
      // A direction that runs along the plane within the resolution would not meet it, so it is
      // passed over. Unit vectors score between -1 and 1, so `best` stays at -2 only when no
      // candidate was taken.
      if (straight > _resolution && score > best)
        best = score, way = candidates[i];
    }
    return best > -2;
  }

  const VEXMathGridOfPoints& _grid;
  const VEXMathPlane& _plane;
  VEXMathVector _normal;
  double _resolution;
  int _support = VEXKyCompassNormal;
  std::optional<VEXKyGeometryReading> _element;
};

/// Whether columns are mirrored rather than rows: the surface runs across the plane in V.
bool MirrorsColumns(const VEXGeometry* geometry, const VEXMathVector& normal) {
  // Without a surface, thus also for a curve or a null geometry, rows are mirrored. Otherwise the
  // derivatives in the middle of the limits decide: with u = (1,0,0), v = (0,1,0) and the normal
  // (0,1,0), 1 > 0 gives columns. A tie gives rows.
  const auto* surface = dynamic_cast<const VEXSurface*>(geometry);
  if (!surface)
    return false;
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXMathVector u, v;
  surface->EvalFirstDeriv(surface->CreateParam((limits.GetLow().GetU() + limits.GetHigh().GetU()) / 2,
                                               (limits.GetLow().GetV() + limits.GetHigh().GetV()) / 2),
                          u, v);
  return std::abs(v.Normalize() * normal) > std::abs(u.Normalize() * normal);
}

} // namespace

// The last selected point alone decides the answer; earlier ones that found no way just keep their
// place. With nothing selected the answer is E_FAIL and the result is a plain copy.
HRESULT VEXKyCPOperImpl::Project(int mesh, int id, const VEXMathPlane& plane, VEXMathGridOfPoints& result) {
  VEXMathGridOfPoints grid;
  if (!GetParameters() || FAILED(_grids.Get(mesh, grid)))
    return E_FAIL;
  result = grid;
  const VEXMathLine normal(plane.GetOrigin(), plane.GetNormal());
  const WayToPlane toPlane(*GetParameters(), mesh, grid, plane, _resolution);
  bool isLastFound = false;
  // Ways are found on `grid`, which doesn't change here, so points already projected into `result`
  // don't bend the mesh lines that later points follow.
  EachSelected(*GetParameters(), mesh, grid, [&](int row, int column, const VEXMathPoint& point) {
    VEXMathVector way;
    double parameter = 0;
    isLastFound = false;
    if (id == VEXKyCPLineProjectionId) {
      result(row, column) = normal.Project(point);
      isLastFound = true;
    } else if (id == VEXKyCPPlaneProjectionId && toPlane.Find(row, column, way)) {
      const VEXMathLine line(point, way);
      // Only a single meeting point counts; otherwise `parameter` isn't used and the point stays.
      isLastFound = Intersect(line, plane, VEXTolerance().GetIntersectionTolerance(), parameter) == 1;
      if (isLastFound)
        result(row, column) = line.EvalPoint(parameter);
    }
  });
  return isLastFound ? S_OK : E_FAIL;
}

// Mirrors from the side where the hand is to the other. With 5 rows and the hand on row 1, `last`
// is 4, `middle` 2 and `side` -1: a selected row 0 is reflected onto row 4, row 2 drops onto the
// plane and row 3 is left alone. With 4 rows `middle` is 1.5, so no row is flattened.
HRESULT VEXKyCPOperImpl::ApplySymmetry(int mesh, VEXMathGridOfPoints& result) {
  if (!GetParameters() || !_grids.Has(mesh))
    return E_FAIL;
  result = VEXMathGridOfPoints(_grids[mesh]);
  VEXBaseUnknown_var object;
  GetParameters()->GetSymmetryPlane(object);
  const VEXVar<VEXPlane> found(object);
  if (!found)
    return E_FAIL;
  const VEXMathPlane plane = found->GetMathPlane();
  // When a whole line was moved, one of these is -1; the reference indices then stand in for it.
  int hand[2] = {_row, _column};
  VEXKyGetHandledPoint(*GetParameters(), hand[0], hand[1]);
  const VEXKyGeometryReading element(GetElement(*GetParameters(), mesh), true);
  const int direction = MirrorsColumns(element.geometry, plane.GetNormal()) ? 2 : 1;
  const int last = VEXKyCPLine::GetNumber(result, direction) - 1;
  const double middle = last / 2., side = hand[direction - 1] - middle;
  EachSelected(*GetParameters(), mesh, result, [&](int row, int column, const VEXMathPoint&) {
    const int line = direction == 1 ? row : column, place = direction == 1 ? column : row;
    VEXMathPoint& point = result(row, column);
    const VEXMathPoint foot = plane.Project(point);
    if (line == middle)
      point = foot;
    else if (line < middle ? side <= 0 : side >= 0) {
      const VEXKyCPLine mirrored{direction, last - line};
      result(mirrored.GetRow(place), mirrored.GetColumn(place)) = foot + (foot - point);
    }
  });
  return S_OK;
}

HRESULT VEXKyCPOperImpl::Harmonize(int mesh, VEXMathGridOfPoints& result) {
  if (!_grids.Has(mesh))
    return E_FAIL;
  VEXKyCPHarmonizer harmonizer(GetParameters());
  harmonizer.Init(mesh, _grids[mesh], _row, _column);
  // Filled before the run, so that a failing harmonizer leaves the caller with the unchanged
  // points.
  result = VEXMathGridOfPoints(_grids[mesh]);
  const HRESULT done = harmonizer.Run();
  if (SUCCEEDED(done))
    result = harmonizer.GetResult();
  return done;
}

HRESULT VEXKyCPOperImpl::Smooth(int mesh, VEXMathGridOfPoints& result) {
  if (!GetParameters() || !_grids.Has(mesh))
    return E_FAIL;
  result = VEXMathGridOfPoints(_grids[mesh]);
  // Holds if the tension can't be read.
  double factor = 0.5;
  GetParameters()->GetTension(factor);
  // Entries set to 1 mark the selected points for the smoothing.
  VEXMathMxNFullMatrix mayMove(result.GetNbRows(), result.GetNbColumns());
  EachSelected(*GetParameters(), mesh, result,
               [&](int row, int column, const VEXMathPoint&) { mayMove.Set(row, column, 1); });
  const VEXKyGeometryReading element(GetElement(*GetParameters(), mesh), true);
  // The smoothing works on a clone that carries the operator's points, and the clone is then
  // decoded back into `result`. If the run fails, `result` keeps the copy made above.
  const VEXTemporary<VEXGeometry> clone = VEXKyCopyWithPoints(element.geometry, result);
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  const bool isSmoothed = VEXXHContext::Run([&] {
    if (auto* surface = dynamic_cast<VEXNurbsSurface*>(static_cast<VEXGeometry*>(clone)))
      delete VEXPGMCreateSurVertexSmoothing(configuration, surface, factor, 0, 0, 0, 0, mayMove, 0);
    else if (auto* curve = dynamic_cast<VEXCurve*>(static_cast<VEXGeometry*>(clone)))
      std::unique_ptr<VEXCrvVertexSmoothing>(VEXPGMCreateCrvVertexSmoothing(configuration, curve, factor, mayMove))
          ->Run();
  });
  return isSmoothed ? VEXKyCPServices::DecodeManipulatedGrid(clone, result) : E_FAIL;
}
