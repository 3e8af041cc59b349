/*
 * Keeps the edited features and the lists of the engine at the same positions, and carries grids
 * and selections between the meshes and the engine. Grids go from the operator to a mesh when they
 * are shown, and from the meshes to the global part when links are computed. The links found there
 * then decide which selections spread to neighbours. BuildEngine has to come before anything that
 * deforms, and EndEngine leaves the features in place.
 */
#include "VEXKyEditedMeshes.h"

#include <algorithm>
#include <map>

#include "VEXKyCPResolution.h"

namespace {

struct Places { // that are selected
  VEXRawCollint rows, columns;
  // The order counts too: the same places in another order are different, which costs no more than
  // showing the selections again.
  friend bool operator==(const Places& a, const Places& b) {
    return std::ranges::equal(a.rows, b.rows) && std::ranges::equal(a.columns, b.columns);
  }
};

} // namespace

// The engine

void VEXKyEditedMeshes::BuildEngine() {
  // The parameters come first, because the operator and the global part are both created with
  // them.
  if (!_parameters)
    _parameters = VEXKyCPParameters_var::Take(VEXCreateKyCPParameters());
  if (!_operator)
    _operator.reset(VEXCreateKyCPOper(_parameters));
  if (!_global)
    _global.reset(VEXCreateKyCPGlobal(_parameters));
}

void VEXKyEditedMeshes::EndEngine() {
  _operator.reset();
  // The links are released while the global part that computed them still exists, and the
  // parameters go last, after all that was built on them.
  CleanLinks();
  _global.reset();
  _parameters = nullptr;
}

int VEXKyEditedMeshes::GetParameter(int id, int otherwise) const {
  int value = otherwise;
  // The default is answered again on failure, whatever the call has left in the value.
  return _parameters && SUCCEEDED(_parameters->GetParameter(id, value)) ? value : otherwise;
}

// Features

int VEXKyEditedMeshes::Locate(const VEXISpecObject_var& feature) const {
  for (int position = 1; position <= Size(); ++position)
    if (_all[position].feature == feature)
      return position;
  return 0;
}

VEXListValVEXISpecObject_var VEXKyEditedMeshes::GetFeatures() const {
  VEXListValVEXISpecObject_var features;
  for (const VEXKyEditedMesh& edited : _all)
    features.Append(edited.feature);
  return features;
}

void VEXKyEditedMeshes::Insert(int position, const VEXISpecObject_var& feature, const VEXMathGridOfPoints& grid) {
  // Asked before the list grows. Of three features, position 3 makes the engine move its later
  // entries up, while position 4 is an append and moves none.
  const bool isBetween = position <= Size();
  _all.InsertAt(position, {feature});
  if (isBetween && _parameters)
    _parameters->InsertMesh(position);
  if (isBetween && _operator)
    _operator->InsertGrid(position, grid);
  if (isBetween && _global)
    _global->InsertGrid(position, grid);
}

void VEXKyEditedMeshes::Remove(int position) {
  _all.Remove(position);
  if (_global)
    _global->RemoveGrid(position);
  if (_operator)
    _operator->RemoveGrid(position);
  if (_parameters)
    _parameters->RemoveMesh(position);
}

// What has changed

void VEXKyEditedMeshes::SetChanged(int position) {
  // All ranks are cleared first, so the position gets rank 1 and leads the list of changes.
  for (VEXKyEditedMesh& edited : _all)
    edited.changeRank = 0;
  AddChanged(position);
}

void VEXKyEditedMeshes::AddChanged(int position) {
  int last = 0;
  for (const VEXKyEditedMesh& edited : _all)
    last = std::max(last, edited.changeRank);
  // A mesh that has a rank keeps it. With ranks 1, 0, 2 the second mesh gets 3.
  if (_all[position].changeRank == 0)
    _all[position].changeRank = last + 1;
}

VEXRawCollint VEXKyEditedMeshes::GetChanged() const {
  // The map sorts by rank, and no two meshes share one: ranks 2, 0, 1 give the positions 3, 1.
  std::map<int, int> byRank;
  for (int position = 1; position <= Size(); ++position)
    if (const int rank = _all[position].changeRank)
      byRank[rank] = position;
  VEXRawCollint changed;
  for (const auto& [rank, position] : byRank)
    changed.Append(position);
  return changed;
}

// Selections

VEXVar<VEXKyPTSelection> VEXKyEditedMeshes::GetSelection(int position) const {
  VEXKyPTSelection* selection = nullptr;
  if (const VEXVar<VEXKyCPMesh> mesh = _all[position].mesh)
    mesh->GetSelection(selection);
  return VEXVar<VEXKyPTSelection>::Take(selection);
}

void VEXKyEditedMeshes::SetSelection(int position, VEXKyPTSelection* selection) {
  // Null changes nothing. To select no points, pass a selection that is empty.
  if (!selection)
    return;
  if (const VEXVar<VEXKyCPMesh> mesh = _all[position].mesh)
    mesh->SetSelection(selection);
  // The mesh and the parameters get the same selection, so that what is shown and what is deformed
  // agree.
  if (_parameters)
    _parameters->SetSelection(position, selection);
}

std::pair<int, int> VEXKyEditedMeshes::CountPoints(int position) const {
  int total = 0, selected = 0;
  if (const VEXVar<VEXKyPTSelection> selection = GetSelection(position))
    selection->GetSelectionInfo(total, selected);
  return {total, selected};
}

void VEXKyEditedMeshes::ShowStoredSelections() {
  Each([this](int position, VEXKyCPMesh& mesh) {
    VEXKyPTSelection* stored = nullptr;
    // The parameters must exist. Both callers have checked that before they come here.
    _parameters->GetSelection(position, stored);
    if (const auto selection = VEXVar<VEXKyPTSelection>::Take(stored))
      mesh.SetSelection(selection);
  });
}

// Control points

VEXKyCPGrids VEXKyEditedMeshes::GetGrids() const {
  VEXKyCPGrids grids;
  Each([&](int position, VEXKyCPMesh&) {
    VEXMathGridOfPoints grid;
    // The operator must exist here. A position without a mesh gets no entry in the result.
    _operator->GetGrid(position, grid);
    grids.SetInPlace(position, grid);
  });
  return grids;
}

HRESULT VEXKyEditedMeshes::Show(int position) const {
  const VEXVar<VEXKyCPMesh> mesh = _all[position].mesh;
  if (!_operator || !mesh)
    return E_FAIL;
  VEXMathGridOfPoints grid;
  const HRESULT result = _operator->GetGrid(position, grid);
  return SUCCEEDED(result) ? mesh->SetPosition(grid) : result;
}

bool VEXKyEditedMeshes::ShowIfOther(int position) const {
  const VEXVar<VEXKyCPMesh> mesh = _all[position].mesh;
  VEXMathGridOfPoints made, shown;
  if (!_operator || !mesh || FAILED(_operator->GetGrid(position, made)))
    return false;
  mesh->GetPosition(shown);
  const bool isOther = !VEXKyIsSameGrid(made, shown);
  if (isOther || _all[position].isTaken)
    mesh->SetPosition(made);
  return isOther;
}

// Links

bool VEXKyEditedMeshes::AreLinked() const {
  int mode = 0;
  return _parameters && _global && SUCCEEDED(_parameters->GetGlobalMode(mode)) && mode == 1;
}

HRESULT VEXKyEditedMeshes::ComputeLinks(bool propagate) {
  if (!AreLinked())
    return E_FAIL;
  Each([this](int position, VEXKyCPMesh& mesh) {
    VEXMathGridOfPoints grid;
    // Links are computed from the grids that the meshes show, not from those in the operator.
    mesh.GetPosition(grid);
    _global->SetGrid(position, grid);
  });
  VEXListPtrVEXKyCPMeshLinks links;
  _global->ComputeMeshLinks(links);
  // Compared before CleanLinks releases the old links. A different number of links also counts as
  // a change.
  const bool isSame = std::equal(links.begin(), links.end(), _links.begin(), _links.end(),
                                 [](VEXKyCPMeshLinks* now, VEXKyCPMeshLinks* before) { return before->IsEqual(now); });
  CleanLinks();
  _links = links;
  // Links that are as before don't spread the selection again, so a repeated call leaves the
  // selection alone.
  if (propagate && !isSame) {
    _global->PropagateBorderSelection(_links);
    ShowStoredSelections();
  }
  return S_OK;
}

void VEXKyEditedMeshes::CleanLinks() {
  // The list is emptied before the releases, so it never holds a link that has been given up.
  for (VEXKyCPMeshLinks* links : std::exchange(_links, {}))
    links->Release();
}

bool VEXKyEditedMeshes::IsBorderLinked(int position, int border) const {
  return std::ranges::any_of(_links, [&](const VEXKyCPMeshLinks* links) {
    return links->GetMeshIndex() == position && VEXKyIsBorderLinked(*links, border);
  });
}

void VEXKyEditedMeshes::SetClearOtherSelections(unsigned char clears) {
  if (_global)
    _global->SetClearOtherSelections(clears);
}

void VEXKyEditedMeshes::SetManipulatedPoint(int position, int row, int column) {
  if (_global)
    _global->SetManipulatedPoint(position, row, column);
}

HRESULT VEXKyEditedMeshes::SelectLinked(int position, VEXRawCollint& chain, VEXRawCollint& lines) {
  const VEXVar<VEXKyCPMesh> mesh = _all[position].mesh;
  if (!_global || !_parameters || !mesh)
    return E_FAIL;
  const auto read = [this] {
    std::vector<Places> places(static_cast<std::size_t>(Size()));
    Each([&](int at, VEXKyCPMesh&) {
      if (const VEXVar<VEXKyPTSelection> selection = GetSelection(at))
        selection->GetSelection(places[at - 1].rows, places[at - 1].columns);
    });
    return places;
  };
  int keys = 0;
  mesh->GetTranslatorModifier(keys);
  // The places are copied out as numbers, because the call below may change the very selections
  // that they come from.
  const std::vector<Places> before = read();
  _global->UpdateSelectionWithGlobalOption(keys, _links, chain, lines);
  if (read() != before) // mostly only the first step of a drag selects
    ShowStoredSelections();
  return S_OK;
}
