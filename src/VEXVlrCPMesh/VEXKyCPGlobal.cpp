/*
 * Spreads a selection of control points from the mesh under the hand to the meshes joined to it.
 * It keeps a grid for each mesh, numbered from 1, and the point or line last manipulated. The
 * grids have to be set before the links are computed, and the links and the manipulated point
 * before the selection is updated. The propagation works on the shared parameters, so its effect
 * is seen there as well as in the returned lists.
 */
#include "VEXKyCPGlobal.h"

#include "VEXKyCPMeshLinksMatching.h"
#include "VEXKyCPPropagation.h"
#include "VEXKyCPResolution.h"

namespace {

class VEXKyCPGlobalImpl : public VEXKyCPGlobal {
public:
  explicit VEXKyCPGlobalImpl(VEXKyCPParameters* parameters) : _parameters(parameters) {}

  HRESULT SetManipulatedPoint(int mesh, int row, int column) override {
    return _mesh = mesh, _row = row, _column = column, S_OK;
  }
  HRESULT SetGrid(int mesh, const VEXMathGridOfPoints& grid) override { return _grids.Set(mesh, grid); }
  HRESULT RemoveGrid(int mesh) override { return _grids.Remove(mesh); }
  HRESULT InsertGrid(int mesh, const VEXMathGridOfPoints& grid) override { return _grids.InsertAt(mesh, grid), S_OK; }
  HRESULT ComputeMeshLinks(VEXListPtrVEXKyCPMeshLinks&) override;
  HRESULT UpdateSelectionWithGlobalOption(int flags, const VEXListPtrVEXKyCPMeshLinks&, VEXRawCollint& chain,
                                          VEXRawCollint& lines) override;
  HRESULT PropagateBorderSelection(const VEXListPtrVEXKyCPMeshLinks&) override;
  void SetClearOtherSelections(unsigned char clears) override { _clears = clears; }

private:
  VEXKyCPParameters_var _parameters;
  VEXKyCPGrids _grids;
  // A negative row stands for a whole column and a negative column for a whole row; both negative
  // means that nothing is manipulated.
  int _mesh = -1, _row = -1, _column = -1;
  // Read once at creation: a resolution that changes later is not followed by this object.
  double _resolution = VEXKyGetPartResolution();
  unsigned char _clears = 1;
};

HRESULT VEXKyCPGlobalImpl::ComputeMeshLinks(VEXListPtrVEXKyCPMeshLinks& links) {
  for (int mesh = 1; mesh <= _grids.Size(); ++mesh)
    links.Append(VEXCreateKyCPMeshLinks(mesh));
  // The list may already hold entries. With 2 in it and 3 grids its size is now 5, so before is 2
  // and the links of mesh 1 are at 3.
  const int before = links.Size() - _grids.Size();
  // Each pair is met once, since one call fills the links of both sides: 3 grids give 1-2, 1-3 and
  // 2-3.
  for (int i = 1; i <= _grids.Size(); ++i)
    for (int j = i + 1; j <= _grids.Size(); ++j)
      VEXKyLinkMeshes(_grids[i], *links[before + i], _grids[j], *links[before + j], _resolution);
  return S_OK;
}

// Fills chain with the meshes reached by the selection, in their order across the patchwork, and
// lines with what the walk along a border finds. Nothing to propagate counts as success and leaves
// both empty.
HRESULT VEXKyCPGlobalImpl::UpdateSelectionWithGlobalOption(int flags, const VEXListPtrVEXKyCPMeshLinks& links,
                                                           VEXRawCollint& chain, VEXRawCollint& lines) {
  constexpr int keepsAndWalks = 1, keeps = 4;
  chain.RemoveAll();
  lines.RemoveAll();
  if (!_parameters || !_grids.Has(_mesh) || (_row < 0 && _column < 0))
    return S_OK;
  VEXKyCPPropagation propagation(*_parameters, _grids, links);
  // Either flag keeps the selections of the other meshes. SpreadPoint below heeds only the second,
  // so with flag 1 it still clears.
  const bool empties = _clears && !(flags & (keepsAndWalks | keeps)), isPoint = _row >= 0 && _column >= 0;
  for (int mesh = 1; empties && mesh <= _grids.Size(); ++mesh)
    if (mesh != _mesh)
      propagation.Empty(mesh);
  if (isPoint)
    propagation.SpreadPoint(_mesh, _row, _column, _clears && !(flags & keeps));

  // A single point has both indices and is treated as part of its column.
  const VEXKyCPLine line = _column >= 0 ? VEXKyCPLine{2, _column} : VEXKyCPLine{1, _row};
  const bool isBorder = propagation.IsBorder(_mesh, line);
  if (isBorder)
    propagation.WalkAlong(_mesh, line, !isPoint, chain, lines);
  if (isBorder && !(flags & keepsAndWalks))
    return S_OK;
  // Direction 1 is a row and 2 a column, so 3 minus one gives the other. A column in a grid of 4
  // rows has across 1 and last 3: it leaves the mesh through rows 0 and 3.
  const int across = 3 - line.direction, last = VEXKyCPLine::GetNumber(_grids[_mesh], across) - 1;
  const auto select = isPoint ? VEXKyCPPropagation::NoLines : VEXKyCPPropagation::SelectAndDeselectLines;
  propagation.StartFrom(_mesh);
  const VEXRawCollint before = propagation.WalkThrough(_mesh, {across, 0}, select);
  const VEXRawCollint after = propagation.WalkThrough(_mesh, {across, last}, select);
  // For a border the two walks serve only their effect on the selection; chain keeps what
  // WalkAlong put there.
  if (isBorder)
    return S_OK;
  // Inserting at the front turns the first walk round. With 2, 5 before mesh 1 and 3 after it,
  // chain becomes 5, 2, 1, 3.
  for (int mesh : before)
    chain.InsertAt(1, mesh);
  chain.Append(_mesh);
  chain.Append(after);
  return S_OK;
}

HRESULT VEXKyCPGlobalImpl::PropagateBorderSelection(const VEXListPtrVEXKyCPMeshLinks& links) {
  if (!_parameters)
    return E_FAIL;
  VEXKyCPPropagation propagation(*_parameters, _grids, links);
  // Each mesh is a fresh start: its first and last row and column are walked through, and only
  // then are its borders spread.
  for (int mesh = 1; mesh <= _grids.Size(); ++mesh) {
    propagation.StartFrom(mesh);
    for (const int direction : {1, 2})
      for (const int index : {0, VEXKyCPLine::GetNumber(_grids[mesh], direction) - 1})
        propagation.WalkThrough(mesh, {direction, index}, VEXKyCPPropagation::SelectLines);
    propagation.SpreadBorders(mesh);
  }
  return S_OK;
}

} // namespace

VEXKyCPGlobal* VEXCreateKyCPGlobal(VEXKyCPParameters* parameters) { return new VEXKyCPGlobalImpl(parameters); }
