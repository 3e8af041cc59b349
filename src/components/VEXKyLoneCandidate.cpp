/*
 * Singles out one candidate by switching the visibility of features and the membership in
 * highlight sets, and notes what it switched so that this can be undone. Show first ends what an
 * earlier call left and then fills the notes; End, which the destructor calls too, plays them
 * back. Only real changes are noted, so a feature that was hidden beforehand stays hidden
 * afterwards. A separate table gives the places of texts round a point.
 */
#include "VEXKyLoneCandidate.h"

#include <span>

#include "VEXFrmEditor.h"
#include "VEXKyFeatureShow.h"
#include "VEXKyModelServices.h"
#include "VEXKyStillThere.h"

void VEXKyLoneCandidate::Show(const std::vector<VEXPathElement_var>& candidates, VEXPathElement* one,
                              const VEXHSO_var& highlighted) {
  End();
  _one = one;
  _highlighted = highlighted;
  const VEXISpecObject_var chosen(one);
  for (const VEXPathElement_var& candidate : candidates)
    if (const VEXISpecObject_var feature(candidate);
        feature && !(feature == chosen) && VEXKyReadShow(feature) == VEXShown) {
      HideSpec(feature);
      _hidden.push_back(feature);
    }
  if (chosen && VEXKyReadShow(chosen) == VEXHidden) {
    ShowSpec(chosen);
    _shown = chosen;
  }
  Highlight(candidates);
}

void VEXKyLoneCandidate::End() {
  if (!_one)
    return;
  // This has to come before _one is cleared, because it takes _one out of the highlighted set.
  RestoreHighlight();
  if (_shown)
    HideSpec(_shown);
  for (const VEXISpecObject_var& feature : _hidden)
    ShowSpec(feature);
  _hidden.clear();
  _shown = nullptr;
  _one = nullptr;
}

/// Several may be parts of one feature, which stays visible. They may be lit as hovered and as picked before.
void VEXKyLoneCandidate::Highlight(const std::vector<VEXPathElement_var>& candidates) {
  if (!_highlighted)
    return;
  if (const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor())
    for (const VEXHSO_var& lit : {VEXHSO_var(editor->GetHSO()), VEXHSO_var(editor->GetPSO())})
      for (const VEXPathElement_var& candidate : candidates)
        if (lit->IsMember(candidate)) {
          // The set is kept with the candidate, so one that is lit in both sets gets two entries
          // and returns to both.
          _litBefore.emplace_back(lit, candidate);
          lit->RemoveElement(candidate);
        }
  _highlighted->AddElement(_one);
  _highlighted->EndOfChanges();
}

void VEXKyLoneCandidate::RestoreHighlight() {
  const auto litBefore = std::exchange(_litBefore, {});
  if (!_highlighted)
    return;
  // Taken out before the old entries return: if _highlighted is itself one of those sets and _one
  // was lit there, the loop puts it back.
  _highlighted->RemoveElement(_one);
  for (const auto& [lit, candidate] : litBefore)
    if (VEXKyIsStillThere(candidate))
      lit->AddElement(candidate);
  _highlighted->EndOfChanges();
}

std::optional<VEXKyCirclePlace> VEXKyGetCirclePlace(int position, int count) {
  static const VEXKyCirclePlace few[] = {{{2, 1}, VEXMiddleLeft, 1}, {{2, -1}, VEXMiddleLeft, 1}};
  static const VEXKyCirclePlace many[] = {{{1, 1}, VEXMiddleLeft, 1},    {{1, 0}, VEXMiddleLeft, 0},
                                          {{1, -1}, VEXMiddleLeft, 0},   {{0, -1}, VEXTopCenter, 0},
                                          {{-1, -1}, VEXMiddleRight, 0}, {{-1, 0}, VEXMiddleRight, 0},
                                          {{-1, 1}, VEXMiddleRight, 0}};
  std::span<const VEXKyCirclePlace> places = many;
  if (count < 3)
    places = few;
  // A negative position becomes a huge index and finds no place. Position 3 of 5 is straight
  // below, {0, -1}; position 2 of 2 has none.
  const auto index = static_cast<std::size_t>(position);
  return index < places.size() ? std::optional(places[index]) : std::nullopt;
}
