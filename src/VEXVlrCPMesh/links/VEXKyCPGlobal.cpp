/*
 * Keeps a grid for each mesh and the place under the hand, links the grids, and spreads selections
 * over the links. The links that ComputeMeshLinks appends are of the kind that both selection
 * methods take. UpdateSelectionWithGlobalOption needs SetManipulatedPoint first and gives empty
 * lists without it; SelectBeyond then decides which walks of VEXKyCPPropagation are made.
 * PropagateBorderSelection needs no such place, as it starts from each mesh in turn.
 */
#include "VEXKyCPGlobal.h"

#include "VEXKyCPMeshLinksMatching.h"
#include "VEXKyCPPropagation.h"
#include "VEXKyCPResolution.h"

namespace {

constexpr int keepsAndWalks = 1, keeps = 4; // flags of an update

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
  void SelectBeyond(VEXKyCPPropagation&, int flags, VEXRawCollint& chain, VEXRawCollint& lines) const;

  VEXKyCPParameters_var _parameters;
  VEXKyCPGrids _grids;
  int _mesh = -1, _row = -1, _column = -1;
  // Read once, when the object is made; a later change of the tolerance doesn't count.
  double _resolution = VEXKyGetPartResolution();
  unsigned char _clears = 1;
};

HRESULT VEXKyCPGlobalImpl::ComputeMeshLinks(VEXListPtrVEXKyCPMeshLinks& links) {
  for (int mesh = 1; mesh <= _grids.Size(); ++mesh)
    links.Append(VEXCreateKyCPMeshLinks(mesh));
  // The list may already hold links, so the new ones of mesh i stand at before + i.
  const int before = links.Size() - _grids.Size();
  for (int i = 1; i <= _grids.Size(); ++i)
    for (int j = i + 1; j <= _grids.Size(); ++j)
      VEXKyLinkMeshes(_grids[i], *links[before + i], _grids[j], *links[before + j], _resolution);
  return S_OK;
}

HRESULT VEXKyCPGlobalImpl::UpdateSelectionWithGlobalOption(int flags, const VEXListPtrVEXKyCPMeshLinks& links,
                                                           VEXRawCollint& chain, VEXRawCollint& lines) {
  chain.RemoveAll();
  lines.RemoveAll();
  if (!_parameters || !_grids.Has(_mesh) || (_row < 0 && _column < 0))
    return S_OK;
  VEXKyCPPropagation propagation(*_parameters, _grids, links);
  SelectBeyond(propagation, flags, chain, lines);
  for (const VEXKyCPLine& border : VEXKyCPLine::GetBorders(_grids[_mesh]))
    if (_row < 0 || _column < 0) // other lines may be selected, too
      propagation.SpreadPointsOn(_mesh, border);
  return S_OK;
}

void VEXKyCPGlobalImpl::SelectBeyond(VEXKyCPPropagation& propagation, int flags, VEXRawCollint& chain,
                                     VEXRawCollint& lines) const {
  // Flag 1 keeps the other meshes from being emptied but still lets SpreadPoint be told to clear;
  // flag 4 prevents both.
  const bool empties = _clears && !(flags & (keepsAndWalks | keeps)), isPoint = _row >= 0 && _column >= 0;
  for (int mesh = 1; empties && mesh <= _grids.Size(); ++mesh)
    if (mesh != _mesh)
      propagation.Empty(mesh);
  if (isPoint)
    propagation.SpreadPoint(_mesh, _row, _column, _clears && !(flags & keeps));

  // A point has both numbers and goes by its column here; a line has a negative one in place of
  // the other.
  const VEXKyCPLine line = _column >= 0 ? VEXKyCPLine{2, _column} : VEXKyCPLine{1, _row};
  const bool isBorder = propagation.IsBorder(_mesh, line);
  if (isBorder)
    propagation.WalkAlong(_mesh, line, !isPoint, chain, lines);
  // Along a border the chain comes from WalkAlong. With flag 1 the walks through its ends follow
  // as well, but their meshes aren't added to the chain.
  if (isBorder && !(flags & keepsAndWalks))
    return;
  // Directions are 1 for rows and 2 for columns, so 3 - direction is the other one. Its first and
  // last lines are the borders at which the moved line ends.
  const int across = 3 - line.direction, last = VEXKyCPLine::GetNumber(_grids[_mesh], across) - 1;
  const auto select = isPoint ? VEXKyCPPropagation::NoLines : VEXKyCPPropagation::SelectAndDeselectLines;
  propagation.StartFrom(_mesh);
  const VEXRawCollint before = propagation.WalkThrough(_mesh, {across, 0}, select);
  const VEXRawCollint after = propagation.WalkThrough(_mesh, {across, last}, select);
  if (isBorder)
    return;
  // Inserting each at the front turns the order round: before = {2, 5}, mesh 3 and after = {4}
  // give 5, 2, 3, 4.
  for (int mesh : before)
    chain.InsertAt(1, mesh);
  chain.Append(_mesh);
  chain.Append(after);
}

HRESULT VEXKyCPGlobalImpl::PropagateBorderSelection(const VEXListPtrVEXKyCPMeshLinks& links) {
  if (!_parameters)
    return E_FAIL;
  VEXKyCPPropagation propagation(*_parameters, _grids, links);
  for (int mesh = 1; mesh <= _grids.Size(); ++mesh) {
    propagation.StartFrom(mesh);
    for (const VEXKyCPLine& border : VEXKyCPLine::GetBorders(_grids[mesh]))
      propagation.WalkThrough(mesh, border, VEXKyCPPropagation::SelectLines);
    propagation.SpreadBorders(mesh);
  }
  return S_OK;
}

} // namespace

VEXKyCPGlobal* VEXCreateKyCPGlobal(VEXKyCPParameters* parameters) { return new VEXKyCPGlobalImpl(parameters); }
