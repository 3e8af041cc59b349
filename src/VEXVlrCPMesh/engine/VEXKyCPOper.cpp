/*
 * Moves the selected control points of a mesh and then restores what its borders have to keep.
 * SetMove stores the move; Run weighs the points, shifts them in _grids and passes the mesh to
 * Finish for seams, border continuity, harmonising and symmetry. If the global parameter is set
 * and the chain is filled, RunWithLinks takes over instead. The grid from before the move is kept
 * aside, because weights, displacements and seams refer to it.
 */
#include "VEXKyCPOperImpl.h"

#include "VEXKyCPSeams.h"
#include "VEXKyCPVertexModification.h"
#include "VEXKyGeometryReading.h"

namespace {

// Both grids need the same size, as only that of the first is asked for.
VEXMathGridOfVectors Subtract(const VEXMathGridOfPoints& to, const VEXMathGridOfPoints& from) {
  VEXMathGridOfVectors difference(to.GetNbRows(), to.GetNbColumns());
  for (int i = 0; i < to.GetNbRows(); ++i)
    for (int j = 0; j < to.GetNbColumns(); ++j)
      difference(i, j) = to(i, j) - from(i, j);
  return difference;
}

} // namespace

VEXKyCPOperImpl::VEXKyCPOperImpl(VEXKyCPParameters* parameters)
    : VEXKyCPOper(parameters), _lawByPoint(parameters), _lawInUV(parameters) {}

HRESULT VEXKyCPOperImpl::SetMove(int mesh, int row, int column, int directionIndex, const VEXMathVector& move) {
  _mesh = mesh, _row = row, _column = column, _directionIndex = directionIndex, _move = move;
  // Chain and lines belong to one move, so they have to be filled after SetMove. Left over from an
  // earlier move, the chain could send Run to RunWithLinks.
  _chain.RemoveAll();
  _lines.RemoveAll();
  return S_OK;
}

void VEXKyCPOperImpl::SetTension(const double& tension) {
  // Both laws get the tension, since only Run decides which way is taken.
  _lawByPoint.SetTension(tension);
  _lawInUV.SetTension(tension);
}

HRESULT VEXKyCPOperImpl::Run() {
  int isGlobal = 0;
  if (!GetParameters() || !_grids.Has(_mesh))
    return E_FAIL;
  GetParameters()->GetParameter(VEXKyCPGlobalId, isGlobal);
  if (isGlobal && _chain.Size())
    return RunWithLinks();
  // Has to be a copy: MoveByWeight changes _grids[_mesh], while Finish still needs the old places.
  const VEXMathGridOfPoints before = _grids[_mesh];
  _lawByPoint.Init(_mesh, &before, _row, _column);
  _lawByPoint.Compute();
  MoveByWeight(_lawByPoint);
  Finish(_mesh, before);
  return S_OK;
}

void VEXKyCPOperImpl::MoveByWeight(const VEXKyCPLaw& law) {
  const VEXKyCPGuide guide(*GetParameters(), _mesh, _grids[_mesh], _move);
  // The result of Move can be ignored, because a refused move leaves the point untouched.
  MoveSelected(_mesh, law, [&](int i, int j, double weight, VEXMathPoint& point) { guide.Move(i, j, weight, point); });
}

/// A second modification takes back from held borders what harmonising and symmetry did to them; without those the
/// first has left nothing to do.
void VEXKyCPOperImpl::Finish(int mesh, const VEXMathGridOfPoints& before) {
  VEXMathGridOfPoints& grid = _grids[mesh];
  int row = _row, column = _column;
  VEXKyGetHandledPoint(*GetParameters(), row, column);
  const auto hold = [&] {
    // Seams are closed before the modification, so that it gets displacements that already agree
    // there, and once more afterwards, because it writes border points anew.
    VEXKyCloseSeams(grid, before, _resolution, VEXKyMostMovedLeads, row, column);
    ApplyVertexModification(mesh, Subtract(grid, before), before, grid);
    VEXKyCloseSeams(grid, before, _resolution, VEXKyLeastMovedLeads);
  };
  hold();
  int harmonizes = 0, mirrors = 0;
  GetParameters()->GetParameter(VEXKyCPHarmonizeId, harmonizes);
  GetParameters()->GetParameter(VEXKyCPSymmetryId, mirrors);
  if (harmonizes)
    Harmonize(mesh, grid);
  if (mirrors)
    ApplySymmetry(mesh, grid);
  if (harmonizes || mirrors)
    hold();
}

HRESULT VEXKyCPOperImpl::ApplyVertexModification(int mesh, const VEXMathGridOfVectors& displacements,
                                                 const VEXMathGridOfPoints& source, VEXMathGridOfPoints& result) {
  if (!GetParameters())
    return E_FAIL;
  int levels[4];
  const HRESULT read = GetParameters()->GetContinuityLevels(mesh, levels[0], levels[1], levels[2], levels[3]);
  if (FAILED(read))
    return read;
  const auto isFree = [](int level) { return level == VEXKyCPFreeLevel; };
  // One border with a level other than free is enough to go on. With all four free the result
  // stays as it came in.
  if (std::all_of(levels, levels + 4, isFree) || !_grids.Has(mesh))
    return S_OK;
  VEXISpecObject_var element;
  GetParameters()->GetElement(mesh, element);
  // When called from Finish, result is _grids[mesh] itself. The displacements are a grid of their
  // own, computed before the call, so writing the result does not change them.
  result = _grids[mesh];
  // A named object, so that the reading lasts until the control points have been moved.
  const VEXKyGeometryReading own(element, true);
  return VEXKyMoveControlPoints(own.geometry, levels, displacements, source, result);
}

VEXKyCPOper* VEXCreateKyCPOper(VEXKyCPParameters* parameters) { return new VEXKyCPOperImpl(parameters); }
