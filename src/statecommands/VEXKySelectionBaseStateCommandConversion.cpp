// Picks that can't be edited as they are.

#include <ranges>

#include "LifeCycleObject.h"
#include "VEXIGeometricalElement.h"
#include "VEXIMfBRep.h"
#include "VEXKyModelServices.h"
#include "VEXKySelectionBaseStateCommand.h"
#include "VEXKyToldErrors.h"

namespace {

using Features = VEXListValVEXISpecObject_var;

/// Selects the cells that a feature stands for, of the one that has them. The only face of a sheet or solid, or the
/// only edge of a wire, stands for all.
bool SelectCells(VEXIMfBRep& part) {
  // If the feature is no geometrical element or has no body, body stays null; alike then stays
  // empty for each cell and nothing is added.
  VEXISpecObject_var whole = part.GetFeature();
  const VEXIGeometricalElement_var element(whole);
  VEXBody* const body = element ? element->GetBody() : nullptr;
  VEXListValVEXCell_var cells;
  part.GetCells({}, cells);
  bool isAdded = false;
  for (const VEXCell_var& cell : cells) {
    VEXListPtrVEXCell alike;
    if (cell && body)
      body->GetAllCells(alike, cell->GetDimension());
    // Counts the cells of the body that have the same dimension. In a solid, min(3, 2) is 2, so a
    // lone face (2) adds the whole feature, while a lone edge (1) is added as a cell with its
    // body. In a wire, min(1, 2) is 1, so a lone edge is enough for the whole.
    if (alike.Size() == 1 && cell->GetDimension() >= std::min(body->GetDimension(), 2))
      isAdded |= AddElementToCSO(whole) != 0;
    else if (alike.Size())
      isAdded |= AddElementToCSO(whole, body, cell, cell->GetDimension()) != 0;
  }
  return isAdded;
}

} // namespace

// Starts the conversion of a pick, or tells the selection at once if there is nothing to convert.
// What was selected before the pick is excluded from the outset, so before has to be read before
// the pick reaches the selection manager.
void VEXKySelectionBaseStateCommand::Convert(const Features& before, const Features& features,
                                             const Features& supports) {
  const auto isWanted = [this](const VEXISpecObject_var& feature) { return IsFeatureToBeApproximated(feature) != 0; };
  Features excluded = before;
  if (IsCPCommandActive()) {
    ResetCPWarning();
    for (const VEXISpecObject_var& picked : _lastPicked | std::views::reverse)
      if (!isWanted(picked))
        excluded.Append(picked);
    // Response 2 takes the pick back while the CSO is still untouched. After another response the
    // conversion runs even if isWanted refused each pick; those picks are then in excluded.
    if (GetResponceFromCPWarning() == 2)
      return RequestLocalUndo(1);
  } else if (std::ranges::none_of(features | std::views::reverse, isWanted)) {
    return Tell(features, supports);
  }
  Features selected; // without excluded cells: their whole would be converted
  // Excluded features that are no cells still go into the CSO and are held back by the list given
  // to ConvertObjects. A cell left out here does not get into _convertedParts either, by which
  // TakePlaces later knows that it is untouched and stays selected.
  for (const VEXISpecObject_var& feature : features)
    if (!VEXIMfBRep_var(feature) || !excluded.Locate(feature))
      selected.Append(feature);
  // Has to come before the conversion: it also fills _convertedParts, which TakeConverted uses up
  // and EndOfConversion clears.
  UpdateCSOFromSelection(selected);
  ConvertObjects(&excluded);
}

// Fills the CSO anew. E_FAIL means that not one element could be added, as with an empty list.
HRESULT VEXKySelectionBaseStateCommand::UpdateCSOFromSelection(const Features& features) {
  EmptySO();
  bool isAdded = false;
  for (VEXISpecObject_var feature : features) {
    const VEXIMfBRep_var part(feature);
    if (!part) {
      isAdded |= AddElementToCSO(feature) != 0;
      continue;
    }
    VEXKyTellErrors([&] { isAdded |= SelectCells(*part); });
    // Noted even if none of its cells could be selected: TakeConverted removes the part, and
    // TakePlaces looks for its whole feature instead.
    _convertedParts.Append(feature);
  }
  return isAdded ? S_OK : E_FAIL;
}

unsigned char VEXKySelectionBaseStateCommand::ConvertObjects(Features* excluded) {
  return RunObjectsConversion(excluded, 0, 1);
}

void VEXKySelectionBaseStateCommand::StartOfConversion() {
  Desactivate(nullptr, nullptr);
  VEXKyBaseStateCommand::StartOfConversion();
}

// Mirrors StartOfConversion: the state is active again before the result is taken over, and the
// base class comes last. Without a result or a CSO the parts are forgotten but not removed.
void VEXKySelectionBaseStateCommand::EndOfConversion() {
  Activate(nullptr, nullptr);
  if (GetConversionResult() && GetCSO())
    TakeConverted();
  // Needed for a cancelled conversion too, where TakeConverted returns before it has emptied the
  // list itself.
  _convertedParts.RemoveAll();
  VEXKyBaseStateCommand::EndOfConversion();
}

/// What the conversion has left selected is the selection of the state, in one step with the pick.
void VEXKySelectionBaseStateCommand::TakeConverted() {
  Features features, supports, left;
  // Several paths may lead to the same feature; it is listed once.
  for (const VEXPathElement_var& path : GetCSO()->GetElements())
    if (const VEXISpecObject_var feature = GetFeature(path); feature && !left.Locate(feature))
      left.Append(feature);
  const auto wasThere = [this](const VEXISpecObject_var& feature) {
    return _excludedFromConversion.Locate(feature) && !_lastPicked.Locate(feature);
  };
  // An empty left passes this test as well, so a cancelled conversion that leaves nothing selected
  // is also undone.
  if (_isConversionCancelled && std::ranges::all_of(left, wasThere))
    return RequestLocalUndo(1); // nothing came of the pick
  const StateSelection* const selection = Find(_stateBeforeConversion);
  // Has to run before the Undo below, as it reads the order and the supports from the manager
  // while the pick is still in it.
  if (selection)
    TakePlaces(left, features, supports);
  // What took no former place goes to the end. The null support keeps both lists paired by
  // position.
  for (const VEXISpecObject_var& feature : left) {
    features.Append(feature);
    supports.Append(nullptr);
  }
  if (selection) {
    selection->manager->Undo();
    selection->manager->AddOrRemoveElements(features, supports, 0, 0, 1, 0, 0);
  }
  for (const VEXISpecObject_var& part : std::exchange(_convertedParts, {}))
    if (const LifeCycleObject_var life(part); life)
      life->remove();
  _isPickUnfinished = false;
  // The call comes later, so it holds a reference to the command and copies of both lists, and
  // asks again whether the command is ending.
  AfterDelivery(
      [self = VEXCommand_var(this), this, features, supports] { // back in its state, from where a field leads on
        if (!IsEnding())
          Tell(features, supports);
      });
}

// Gathers the selected features and their supports over the states. One that is selected in two
// states counts once, null supports are skipped, and with nothing selected the set is empty but
// present.
std::optional<VEXKySelectionBaseStateCommand::Known> VEXKySelectionBaseStateCommand::GetSelected() const {
  Known selected;
  for (const StateSelection& selection : _selections) {
    Features features, supports;
    selection.manager->GetSelection(features);
    selection.manager->GetSupports(supports);
    for (const Features& list : {features, supports})
      for (const VEXISpecObject_var& feature : list)
        if (feature)
          selected.insert(feature->GetImpl());
  }
  return selected;
}

/// New elements stand where those stood that they replace, with their supports.
void VEXKySelectionBaseStateCommand::TakePlaces(Features& left, Features& features, Features& supports) const {
  // With A, B, C selected, A replaced by A2, and C, A2, D left, this gives A2, C. B is dropped as
  // it is no longer left, and D stays in left for the caller to append.
  Features before, supportsBefore;
  GetSelection(_stateBeforeConversion, before, supportsBefore);
  // A copy, because a replacement is used up by the first feature that it fits, while the member
  // stays whole.
  std::vector<Replacement> replacements = _replacements;
  for (int i = 1; i <= before.Size(); ++i) {
    VEXISpecObject_var feature = before[i];
    const VEXIMfBRep_var part(feature);
    const bool isUntouched = part && !_convertedParts.Locate(feature);
    // A converted cell is looked up by its whole feature, since that is what was put through the
    // conversion in its place or can be named as former.
    if (part && !isUntouched)
      feature = part->GetFeature();
    const auto replaced = std::ranges::find(replacements, feature, &Replacement::former);
    if (replaced != replacements.end()) {
      feature = replaced->present;
      replacements.erase(replaced);
    }
    const int position = left.Locate(feature);
    if (!position && !isUntouched)
      continue;
    left.RemovePosition(position);
    features.Append(feature);
    supports.Append(supportsBefore[i]);
  }
}
