/*
 * Copies selected points and lines across the joints between meshes and finds the chains of meshes
 * along or through borders. At caches a selection and its marks for each mesh; writes go to both,
 * while decisions read the marks alone. FindNew turns away meshes already in _visited, which keeps
 * walks from turning back or circling for ever. StartFrom resets that list, so it has to run
 * before a new way begins.
 */
#include "VEXKyCPPropagation.h"

// A mesh without a selection gets a new one of the grid's size, handed to the parameters before
// the marks are built. References into the map stay valid while other meshes are added, but Empty
// ends those to its own mesh.
VEXKyCPPropagation::Selected& VEXKyCPPropagation::At(int mesh) {
  const auto known = _selected.find(mesh);
  if (known != _selected.end())
    return known->second;
  VEXKyPTSelection* found = nullptr;
  _parameters.GetSelection(mesh, found);
  auto selection = VEXVar<VEXKyPTSelection>::Take(found ? found : new VEXKyPTSelection);
  if (!found) {
    selection->SetNumberOfPoints(_grids[mesh].GetNbRows(), _grids[mesh].GetNbColumns());
    _parameters.SetSelection(mesh, selection);
  }
  return _selected.emplace(mesh, Selected{selection, VEXKyCPMarks(&_parameters, mesh, _grids[mesh])}).first->second;
}

void VEXKyCPPropagation::Empty(int mesh) {
  At(mesh).selection->Empty();
  // The marks would still show the old points; the next At builds them afresh.
  _selected.erase(mesh);
}

void VEXKyCPPropagation::Select(int mesh, const VEXKyCPLine& line, int place) {
  Selected& at = At(mesh);
  char& mark = at.marks(line.GetRow(place), line.GetColumn(place));
  if (!mark)
    at.selection->SetSelected(line.GetRow(place), line.GetColumn(place), 1);
  mark = 1;
}

void VEXKyCPPropagation::SelectLine(int mesh, const VEXKyCPLine& line, bool on) {
  Selected& at = At(mesh);
  // One call with place -1 covers the line in the selection, while the marks need each place set.
  at.selection->SetSelected(line.GetRow(-1), line.GetColumn(-1), on);
  for (int place = 0; place < line.GetLength(at.marks); ++place)
    at.marks(line.GetRow(place), line.GetColumn(place)) = on;
}

bool VEXKyCPPropagation::IsWhole(int mesh, const VEXKyCPLine& line) {
  const VEXKyCPMarks& marks = At(mesh).marks;
  for (int place = 0; place < line.GetLength(marks); ++place)
    if (!line.At(marks, place))
      return false;
  return true;
}

VEXKyCPJoint VEXKyCPPropagation::FindNew(int mesh, const VEXKyCPLine& border) const {
  const VEXKyCPJoint joint = _joints.At(mesh, border);
  return _visited.Locate(joint.mesh) ? VEXKyCPJoint() : joint;
}

void VEXKyCPPropagation::SpreadBorder(int mesh, const VEXKyCPLine& border, bool emptiesFirst) {
  const VEXKyCPJoint joint = FindNew(mesh, border);
  if (!joint)
    return;
  // Being visited, the mesh can't be reached again on this way, so it isn't emptied after points
  // have been carried into it.
  _visited.Append(joint.mesh);
  if (emptiesFirst)
    Empty(joint.mesh);
  for (int place = 0; place < joint.length; ++place)
    if (border.At(At(mesh).marks, place))
      Select(joint.mesh, joint.other, joint.GetOtherPlace(place));
}

/// From the mesh beyond a border on into the one that only touches the corner.
void VEXKyCPPropagation::SpreadCorner(int mesh, const VEXKyCPLine& border, int place, bool emptiesFirst) {
  // Asks _joints directly, because SpreadBorder has usually just visited this neighbour and
  // FindNew would refuse it.
  if (const VEXKyCPJoint joint = _joints.At(mesh, border))
    SpreadBorder(joint.mesh, joint.Continue(place), emptiesFirst);
}

void VEXKyCPPropagation::SpreadPoint(int mesh, int row, int column, bool emptiesFirst) {
  if (!_grids.Has(mesh))
    return;
  StartFrom(mesh);
  const VEXKyCPLine lines[] = {{1, row}, {2, column}};
  for (const VEXKyCPLine& line : lines)
    if (IsBorder(mesh, line))
      SpreadBorder(mesh, line, emptiesFirst);
  // Only a corner lies on two borders. This must follow the loop above, as SpreadCorner reads the
  // marks that the loop set in the neighbours. The place along a row is the column, and the other
  // way round.
  if (IsBorder(mesh, lines[0]) && IsBorder(mesh, lines[1])) {
    SpreadCorner(mesh, lines[0], column, emptiesFirst);
    SpreadCorner(mesh, lines[1], row, emptiesFirst);
  }
}

void VEXKyCPPropagation::SpreadBorders(int mesh) {
  if (!_grids.Has(mesh))
    return;
  for (const VEXKyCPLine& border : VEXKyCPLine::GetBorders(_grids[mesh]))
    if (VEXRawCollint meshes, others; IsWhole(mesh, border))
      WalkAlong(mesh, border, true, meshes, others);
    else
      SpreadPointsOn(mesh, border);
}

/// What one point takes along is the same for all of them; only the corners lead further.
void VEXKyCPPropagation::SpreadPointsOn(int mesh, const VEXKyCPLine& border) {
  const VEXKyCPMarks& marks = At(mesh).marks;
  const int last = border.GetLength(marks) - 1, any = marks.FindOn(border, 0, last);
  // One point carries the whole border over, but the last place may be a corner with a further
  // mesh behind it. Both places are read before the first spread.
  for (const int place : {any, border.At(marks, last) ? last : -1})
    if (place >= 0)
      SpreadPoint(mesh, border.GetRow(place), border.GetColumn(place), false);
}

/// Lines next to the sides are borders themselves, which WalkAlong selects.
void VEXKyCPPropagation::CarryLines(int mesh, const VEXKyCPJoint& joint, bool deselects) {
  for (int place = 0; place < joint.length; ++place) {
    const VEXKyCPLine onwards = joint.Continue(place);
    // 3 - direction swaps 1 and 2: the line that crosses the joint at this place.
    const bool isWhole = IsWhole(mesh, {3 - joint.own.direction, place});
    const bool isInner = place > 0 && place < joint.length - 1;
    // With a joint of length 5, only places 1 to 3 can select a line beyond, but each of 0 to 4
    // can deselect one.
    if (isWhole != IsWhole(joint.mesh, onwards) && (isWhole ? isInner : deselects))
      SelectLine(joint.mesh, onwards, isWhole);
  }
}

// Relies on _visited as the caller left it: without StartFrom, the first mesh may turn up in the
// result and earlier ways may block this one.
VEXRawCollint VEXKyCPPropagation::WalkThrough(int mesh, const VEXKyCPLine& border, Lines lines) {
  VEXRawCollint found;
  VEXKyCPLine exit = border;
  while (const VEXKyCPJoint joint = FindNew(mesh, exit)) {
    _visited.Append(joint.mesh);
    found.Append(joint.mesh);
    if (lines != NoLines)
      CarryLines(mesh, joint, lines == SelectAndDeselectLines);
    mesh = joint.mesh;
    // Leaves by the border opposite the one it came in through: in at index 0, out at the last.
    // The count must be that of the new mesh, so mesh is set first.
    exit = {joint.other.direction,
            joint.other.index > 0 ? 0 : VEXKyCPLine::GetNumber(_grids[mesh], joint.other.direction) - 1};
  }
  return found;
}

VEXKyCPPropagation::Rail VEXKyCPPropagation::GoOn(const Rail& rail) const {
  if (!rail)
    return {};
  const int across = 3 - rail.line.direction;
  const VEXKyCPJoint joint =
      FindNew(rail.mesh, {across, rail.isToEnd ? VEXKyCPLine::GetNumber(_grids[rail.mesh], across) - 1 : 0});
  // Coming in through the first line means heading for the last, whatever the direction was
  // before.
  return joint ? Rail{joint.mesh, joint.Continue(rail.line.index), joint.other.index == 0} : Rail();
}

/// In the mesh on the other side of the line, the same way.
VEXKyCPPropagation::Rail VEXKyCPPropagation::GetBeside(const Rail& rail) const {
  const VEXKyCPJoint joint = rail ? FindNew(rail.mesh, rail.line) : VEXKyCPJoint();
  return joint ? Rail{joint.mesh, joint.other, rail.isToEnd == (joint.orientation > 0)} : Rail();
}

void VEXKyCPPropagation::WalkAlong(int mesh, const VEXKyCPLine& border, bool isWholeLine, VEXRawCollint& meshes,
                                   VEXRawCollint& others) {
  StartFrom(mesh);
  const Rail start{mesh, border}, beside = GetBeside(start);
  meshes.Append(mesh);
  others.Append(beside.mesh);
  for (const bool isToEnd : {false, true}) {
    Rail own = start, other = beside;
    own.isToEnd = isToEnd;
    // Turns the other side round together with this one, while keeping borders that run against
    // each other opposed.
    other.isToEnd = beside.isToEnd != isToEnd;
    while (true) {
      for (const Rail& rail : {own, other})
        if (rail) {
          if (isWholeLine && !IsWhole(rail.mesh, rail.line))
            SelectLine(rail.mesh, rail.line, true);
          _visited.Append(rail.mesh);
        }
      Rail next = GoOn(own), nextOther = GoOn(other);
      // A side that has no mesh here may have one again further on; it is then found across the
      // line from the side that still goes on.
      if (!own)
        next = GetBeside(nextOther);
      else if (!other)
        nextOther = GetBeside(next);
      // Two meshes without a joint between them no longer share the line, so the walk ends before
      // them.
      const bool isSplit = next && nextOther && !_joints.Between(next.mesh, nextOther.mesh);
      if ((!next && !nextOther) || isSplit)
        break;
      // Positions count from 1. Going to the start puts meshes in front, going to the end puts
      // them behind: from 5, with 4 before and 6 after, comes 4, 5, 6. Both lists grow together,
      // so equal positions face each other.
      meshes.InsertAt(isToEnd ? meshes.Size() + 1 : 1, next.mesh);
      others.InsertAt(isToEnd ? others.Size() + 1 : 1, nextOther.mesh);
      own = next, other = nextOther;
    }
  }
}
