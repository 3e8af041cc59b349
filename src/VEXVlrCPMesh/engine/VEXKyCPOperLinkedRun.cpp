/*
 * Carries the move of a line on into the meshes linked to it. SetMoveWithLinks stores the move and
 * the chain; RunWithLinks moves the handled mesh first, measures how far the handled point went
 * and has Deform apply that way to the other meshes of the chain. The laws get limits taken from
 * the whole chain, so that weights run on over the joints. Joints are closed last, against the
 * grids as they were before the run.
 */
#include "VEXKyCPChain.h"
#include "VEXKyCPOperImpl.h"

HRESULT VEXKyCPOperImpl::SetMoveWithLinks(int mesh, int row, int column, int directionIndex, const VEXMathVector& move,
                                          const VEXListPtrVEXKyCPMeshLinks& links, const VEXRawCollint& chain,
                                          const VEXRawCollint& lines) {
  SetMove(mesh, row, column, directionIndex, move);
  VEXListVal<VEXKyCPMeshLinks_var> held;
  // The new references are taken before the old ones are let go, so a link that is in both lists
  // survives the change.
  for (VEXKyCPMeshLinks* one : links)
    held.Append(one);
  _heldLinks = held;
  _links = links;
  _chain = chain;
  _lines = lines;
  return S_OK;
}

HRESULT VEXKyCPOperImpl::RunWithLinks() {
  int row = _row, column = _column;
  VEXKyGetHandledPoint(*GetParameters(), row, column);
  // A column wins if both are given: row 2 with column 3 gives {2, 3}, while row 2 with column -1
  // gives {1, 2}.
  const VEXKyCPLine line = _column >= 0 ? VEXKyCPLine{2, _column} : VEXKyCPLine{1, _row};
  Limits limits{{}, VEXMathGridOfPoints(2, 1)};
  if (!_grids[_mesh].GetPoint(row, column, limits.hand) || !line.IsIn(_grids[_mesh]))
    return E_FAIL;
  const VEXKyCPChain chain(_grids, _links, _chain, _lines, _mesh, line);
  FindMainLimits(chain, line, limits.main);

  // `before` refers into this copy, which therefore has to live to the end of the run, when the
  // joints are compared with it.
  const VEXKyCPGrids allBefore = _grids;
  const VEXMathGridOfPoints& before = allBefore[_mesh];
  const int start = chain.GetStart();
  // A negative start means the chain has no station for the handled line; an empty station then
  // leaves the cross limits without a twin.
  const VEXKyCPChain::Station here = start < 0 ? VEXKyCPChain::Station() : chain.GetStations()[start];
  _lawInUV.Init(_mesh, &before, _row, _column);
  _lawInUV.SetMoveData(limits.hand, _directionIndex, limits.main, FindCrossLimits(_mesh, line, here.twin.mesh));
  _lawInUV.Compute();
  MoveByWeight(_lawInUV);
  // Read off the moved grid rather than taken from `_move`, so the linked meshes follow what the
  // handled point really did.
  const VEXMathVector by = _grids[_mesh](row, column) - before(row, column);
  for (const auto& [own, twin] : chain.GetStations()) {
    if (twin)
      Deform(twin.mesh, twin.line, own.mesh, limits, by);
    // The handled mesh has already moved and must not move twice.
    if (own && own.mesh != _mesh)
      Deform(own.mesh, own.line, twin.mesh, limits, by);
  }
  Finish(_mesh, before);
  // Comes after each mesh has been moved and finished, as both steps can shift points on a joint.
  VEXKyCloseJoints(_grids, allBefore, _links, _resolution);
  return S_OK;
}

/// The ends of what is selected on the line, as far as it runs through the chain.
void VEXKyCPOperImpl::FindMainLimits(const VEXKyCPChain& chain, const VEXKyCPLine& line,
                                     VEXMathGridOfPoints& limits) const {
  // FindOn takes the first selected place on the way from `from` to `to`. Searching both ways
  // gives both ends: with places 1 and 3 selected out of 5, limit 0 gets place 1 and limit 1 place
  // 3. If nothing is selected, the limit stays.
  const auto take = [&](int mesh, const VEXKyCPLine& on, int from, int to, int limit) {
    const VEXKyCPMarks marks(GetParameters(), mesh, _grids[mesh]);
    if (const int place = marks.FindOn(on, from, to); place >= 0)
      limits(limit, 0) = on.At(_grids[mesh], place);
  };
  const int last = line.GetLength(_grids[_mesh]) - 1;
  take(_mesh, line, 0, last, 0);
  take(_mesh, line, last, 0, 1);
  const auto& stations = chain.GetStations();
  // Walks outwards from the start, first back and then on. A farther station overwrites the limit
  // of a nearer one, so the outermost selected point remains.
  for (const int step : {-1, 1})
    for (int i = chain.GetStart() + step; chain.GetStart() >= 0 && i >= 0 && i < static_cast<int>(stations.size());
         i += step)
      if (const auto& stretch = stations[i].own ? stations[i].own : stations[i].twin)
        take(stretch.mesh, stretch.line, stretch.to, stretch.from, step < 0 ? 0 : 1);
}

/// For each line across: the first and the last selected point, and on the side of a joint those of the mesh beyond.
VEXMathGridOfPoints VEXKyCPOperImpl::FindCrossLimits(int mesh, const VEXKyCPLine& line, int beyond) const {
  const VEXMathGridOfPoints& grid = _grids[mesh];
  const VEXKyCPMarks marks(GetParameters(), mesh, grid);
  const int number = line.GetLength(grid), last = VEXKyCPLine::GetNumber(grid, line.direction) - 1;
  VEXMathGridOfPoints limits(2, number);
  for (int i = 0; i < number; ++i) {
    // 3 minus the direction swaps rows (1) and columns (2). For row 2 of a grid of 4 rows and 6
    // columns, `number` is 6 and `last` is 3.
    const VEXKyCPLine across{3 - line.direction, i};
    if (const int first = marks.FindOn(across, 0, last); first >= 0) {
      limits(0, i) = across.At(grid, first);
      limits(1, i) = across.At(grid, marks.FindOn(across, last, 0));
    }
  }
  const VEXKyCPJoint joint = VEXKyCPJoints(_grids, _links).Between(mesh, beyond);
  if (!joint || joint.own.direction != line.direction)
    return limits;
  const VEXMathGridOfPoints& other = _grids[beyond];
  const VEXKyCPMarks otherMarks(GetParameters(), beyond, other);
  const int end = VEXKyCPLine::GetNumber(other, joint.other.direction) - 1, near = joint.other.index;
  for (int i = 0; i < number; ++i) {
    const VEXKyCPLine onwards = joint.Continue(i);
    if (const int far = otherMarks.FindOn(onwards, end - near, near); far >= 0)
      limits(joint.own.index > 0 ? 1 : 0, i) = onwards.At(other, far);
  }
  return limits;
}

void VEXKyCPOperImpl::Deform(int mesh, const VEXKyCPLine& line, int beyond, const Limits& limits,
                             const VEXMathVector& by) {
  // A fixed picture of the mesh for the law, the guide and Finish, as MoveSelected replaces the
  // stored grid.
  const VEXMathGridOfPoints before = _grids[mesh];
  _lawInUV.Init(mesh, &before, line.direction == 1 ? line.index : -1, line.direction == 2 ? line.index : -1);
  _lawInUV.SetMoveData(limits.hand, _directionIndex, limits.main, FindCrossLimits(mesh, line, beyond));
  _lawInUV.Compute();
  const VEXKyCPGuide guide(*GetParameters(), mesh, before, by);
  MoveSelected(mesh, _lawInUV,
               [&](int i, int j, double weight, VEXMathPoint& point) { guide.Shift(i, j, by * weight, point); });
  Finish(mesh, before);
}
