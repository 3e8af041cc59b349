/*
 * Holds the selected features with a support for each at the same position, shows them in the
 * editor's two sets and steps through their history. Picks and Empty end in Keep, which fills the
 * backup, saves a step if asked and refreshes the display. Undo and Redo go the other way, from
 * the history over the backup into the lists. _shown remembers the paths on display, so that a
 * refresh can use them again and Hide takes out no others. Features that are gone may stay in the
 * lists, but are passed over when these are read or shown.
 */
#include "VEXKySelManager.h"

#include <unordered_set>

#include "VEXFrmEditor.h"
#include "VEXIMfBRep.h"
#include "VEXKyMadeForPicks.h"
#include "VEXKyModelServices.h"
#include "VEXKyStillThere.h"

namespace {

/// Features made for two picks of the same cells are two.
int LocateEqual(const VEXListValVEXISpecObject_var& list, const VEXISpecObject_var& feature) {
  const VEXIMfBRep_var part(feature);
  VEXListValVEXCell_var cells;
  if (part)
    part->GetCells({}, cells);
  // Compares in order, so the same cells in another order don't match.
  const auto hasSameCells = [&cells](const VEXIMfBRep_var& other) {
    VEXListValVEXCell_var others;
    if (other)
      other->GetCells({}, others);
    return std::ranges::equal(cells, others);
  };
  // The size is asked because two features without cells would otherwise match, as two empty lists
  // are equal.
  for (int i = 1; i <= list.Size(); ++i)
    if (IsEqualTo(feature, list[i]) || (cells.Size() && hasSameCells(list[i])))
      return i;
  return 0;
}

/// A feature that stands for cells is nothing without the one that has them.
bool IsThere(const VEXISpecObject_var& feature) {
  const VEXIMfBRep_var part(feature);
  return VEXKyIsFeatureStillThere(feature) && (!part || VEXKyIsFeatureStillThere(part->GetFeature()));
}

} // namespace

VEXKySelManager::VEXKySelManager() : _backup(std::make_unique<VEXKySelectionBU>()), _record(_backup.get()) {
  // Without an editor both sets stay null, and the selection works without a display.
  if (const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor()) {
    _cso = editor->GetCSO();
    _hso = editor->GetHSO();
  }
  _history = std::make_unique<VEXKyBackUpStack>(0, nullptr, 0, nullptr, 1, &_record);
}

VEXKySelManager::~VEXKySelManager() { CleanDependencies(); }

// Hide comes first because it needs the sets, and the history goes before the backup that its
// record points to. The destructor calls this again, which then finds nothing left to do.
void VEXKySelManager::CleanDependencies() {
  Hide();
  _hso = nullptr;
  _cso = nullptr;
  _history.reset();
  _backup.reset();
  _record = nullptr;
}

void VEXKySelManager::Hide() {
  std::unordered_set<const VEXPathElement*> own;
  // Holds the paths until the end of the method, as the set below has only their addresses. _shown
  // is empty from here on, so the next refresh builds its paths anew.
  const std::vector<Shown> former = std::exchange(_shown, {});
  for (const Shown& shown : former) {
    own.insert(shown.path);
    own.insert(shown.highlighted.begin(), shown.highlighted.end());
  }
  const auto isOwn = [&own](VEXPathElement* path) { return own.contains(path); };
  // A set with nothing foreign in it is emptied at once. Otherwise the paths go one by one, in a
  // loop over a copy of the list, since each removal changes the original.
  for (VEXXSO* set : {static_cast<VEXXSO*>(_hso), static_cast<VEXXSO*>(_cso)})
    if (set && std::ranges::all_of(set->GetElements(), isOwn))
      set->Empty(1);
    else if (set)
      for (const VEXPathElement_var& path : std::vector(set->GetElements()))
        if (isOwn(path))
          set->RemoveElement(path);
}

void VEXKySelManager::GetSelection(VEXListValVEXISpecObject_var& features) const {
  features.RemoveAll();
  for (const VEXISpecObject_var& feature : _features)
    if (IsThere(feature))
      features.Append(feature);
}

void VEXKySelManager::GetSupports(VEXListValVEXISpecObject_var& supports) const {
  supports.RemoveAll();
  // The feature decides whether there is an entry, not the support: a support that is gone leaves
  // a null, so that positions match those of GetSelection.
  for (int i = 1; i <= _features.Size(); ++i)
    if (IsThere(_features[i]))
      supports.Append(IsThere(_supports[i]) ? _supports[i] : VEXISpecObject_var());
}

void VEXKySelManager::AddOrRemoveElements(const VEXListValVEXISpecObject_var& features,
                                          const VEXListValVEXISpecObject_var& supports, unsigned char addMode,
                                          unsigned char addOnly, unsigned char saveStep, unsigned char replace,
                                          unsigned int position) {
  // Only this mode takes out what is picked again. With addOnly 1 a selected feature is left as it
  // is.
  const bool toggles = !replace && addMode == 1 && addOnly == 0;
  VEXListValVEXISpecObject_var present, presentSupports; // positions are theirs
  GetSelection(present);
  GetSupports(presentSupports);
  _features = present;
  _supports = presentSupports;
  if (addMode == 0) {
    _features.RemoveAll();
    _supports.RemoveAll();
  }
  const int first = static_cast<int>(position);
  // Moves on with each insertion, so next == first means that nothing was inserted yet. Replacing
  // 2 in A, B, C by X, Y takes B out, puts X at 2 and Y at 3: A, X, Y, C.
  int next = first;
  for (int i = 1; i <= features.Size(); ++i) {
    const VEXISpecObject_var feature = features[i];
    // A replacement that is selected already changes nothing: neither is the former taken out nor
    // a second one put in.
    const bool isSelected = (replace || (addMode == 1 && addOnly == 1)) && LocateEqual(_features, feature);
    if (const int found = replace ? first : toggles ? LocateEqual(_features, feature) : 0) {
      const VEXISpecObject_var former = _features[found];
      // Nothing is taken out after the first insertion of a call. Toggling X twice in one call
      // therefore adds it once, instead of taking it out again.
      const bool isOut = next == first && !isSelected && TakeOut(found);
      // Runs after TakeOut, so Locate finds only what is still selected, and that has to stay.
      if (isOut && !replace)
        for (const VEXISpecObject_var& one : {former, feature}) // the latter may be new, made for the same cells
          if (!_features.Locate(one))
            VEXKyEndMadeForPick(one);
      // A toggle ends here, as does a replace value other than 1, which only takes out.
      if (replace != 1)
        continue;
    }
    const int place = replace ? next : _features.Size() + 1;
    // The place after the last one is allowed and appends. Position 0 is refused.
    if (place < 1 || place > _features.Size() + 1 || isSelected)
      continue;
    _features.InsertAt(place, feature);
    _supports.InsertAt(place, supports[i]);
    ++next;
  }
  Keep(saveStep);
}

bool VEXKySelManager::TakeOut(int position) {
  if (position < 1 || position > _features.Size())
    return false;
  _features.RemovePosition(position);
  _supports.RemovePosition(position);
  return true;
}

void VEXKySelManager::Empty(unsigned char saveStep) {
  _features.RemoveAll();
  _supports.RemoveAll();
  Keep(saveStep);
}

// The backup has to be filled before the history saves. The selection is shown again even if no
// step is saved.
void VEXKySelManager::Keep(unsigned char saveStep) {
  if (_backup)
    _backup->SetSelection(_features, _supports);
  if (_history && saveStep == 1)
    _history->Save(VEXKyBackUpNextLevel);
  RefreshHSO();
}

void VEXKySelManager::Undo() {
  if (_history)
    _history->Undo(VEXKyBackUpReapply, VEXKyBackUpNextLevel);
  Return();
}

// The first Undo brings the former selection back, Keep saves that as a step of its own, and the
// second Undo steps back from this new step.
void VEXKySelManager::UndoForGood() {
  Undo();
  Keep(1);
  Undo();
}

void VEXKySelManager::Redo() {
  if (_history)
    _history->Redo(VEXKyBackUpReapply);
  Return();
}

void VEXKySelManager::Return() {
  if (_backup)
    _backup->GetSelection(_features, _supports);
  RefreshHSO();
}

void VEXKySelManager::Activate() { RefreshHSO(); }

bool VEXKySelManager::ShowIfChanged() {
  const auto isLit = [this](VEXPathElement* path) { return _hso->IsMember(path); };
  const auto isSeen = [&](const Shown& one) {
    return !_cso || (_cso->IsMember(one.path) && std::ranges::all_of(one.highlighted, isLit));
  };
  VEXListValVEXISpecObject_var present;
  GetSelection(present);
  // Comparing the number is enough for the selection, because its changes refresh the display
  // themselves. What remains is a feature that went away, or paths that others took out of the
  // sets.
  if (present.Size() == static_cast<int>(_shown.size()) && std::ranges::all_of(_shown, isSeen))
    return false;
  RefreshHSO();
  return true;
}

namespace {

/// A feature that stands for cells has no rep of its own.
std::vector<VEXPathElement_var> FindSeen(const VEXISpecObject_var& feature, const VEXPathElement_var& path) {
  const VEXIMfBRep_var part(feature);
  if (!part)
    return {path};
  // Collects the paths of the cells in a set of its own, so that the editor's sets don't change
  // before Show.
  const auto seen = VEXSO_var::Take(new VEXSO);
  VEXISpecObject_var whole = part->GetFeature();
  VEXListValVEXCell_var cells;
  part->GetCells({}, cells);
  for (const VEXCell_var& cell : cells)
    AddElementToCSO(whole, nullptr, cell, cell->GetDimension(), seen);
  return seen->GetElements();
}

} // namespace

void VEXKySelManager::RefreshHSO() {
  std::vector<Shown> shown;
  Paths selected, highlighted;
  for (const VEXISpecObject_var& feature : _features) {
    const std::size_t i = shown.size();
    if (!IsThere(feature))
      continue;
    // A path is used again only at the same position. If A leaves A, B, C, then B and C get new
    // paths, and as Show compares addresses, it puts them in anew.
    if (i < _shown.size() && _shown[i].feature == feature)
      shown.push_back(std::move(_shown[i]));
    else if (const auto path = VEXPathElement_var::Take(BuildPathFromSpec(feature)))
      shown.push_back({feature, path, FindSeen(feature, path)});
    else
      continue;
    selected.push_back(shown.back().path);
    highlighted.insert(highlighted.end(), shown.back().highlighted.begin(), shown.back().highlighted.end());
  }
  _shown = std::move(shown);
  // One set gets the paths of the cells for a feature that stands for some, the other the path of
  // the feature itself.
  Show(_hso, highlighted);
  Show(_cso, selected);
}

/// A pick mostly adds to many: what stands there already stays untouched, up to the first difference.
void VEXKySelManager::Show(VEXXSO* set, const Paths& wanted) {
  if (!set)
    return;
  const auto isSame = [](VEXPathElement* present, VEXPathElement* path) { return present == path; };
  // A reference to the live list: the loop below relies on its getting shorter with each removal.
  const Paths& present = set->GetElements();
  // With a, b, c present and a, b, d, e wanted, two are the same: c is removed, then d and e are
  // added.
  const auto different = std::ranges::mismatch(present, wanted, isSame).in2;
  const auto same = static_cast<std::size_t>(different - wanted.begin());
  // If not even the first one stays, emptying at once spares the removals one by one.
  if (!same)
    set->Empty(1);
  while (present.size() > same)
    set->RemoveElement(VEXPathElement_var(present.back()));
  for (auto added = different; added != wanted.end(); ++added)
    set->AddElement(*added, 1);
}
