#include "VEXKyLoneCandidate.h"

#include <span>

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
  RestoreHighlight();
  if (_shown)
    HideSpec(_shown);
  for (const VEXISpecObject_var& feature : _hidden)
    ShowSpec(feature);
  _hidden.clear();
  _shown = nullptr;
  _one = nullptr;
}

/// Several may be parts of one feature, which stays visible.
void VEXKyLoneCandidate::Highlight(const std::vector<VEXPathElement_var>& candidates) {
  if (!_highlighted)
    return;
  for (const VEXPathElement_var& candidate : candidates)
    if (_highlighted->IsMember(candidate)) {
      _litBefore.push_back(candidate);
      _highlighted->RemoveElement(candidate);
    }
  _highlighted->AddElement(_one);
  _highlighted->EndOfChanges();
}

void VEXKyLoneCandidate::RestoreHighlight() {
  const std::vector<VEXPathElement_var> lit = std::exchange(_litBefore, {});
  if (!_highlighted)
    return;
  _highlighted->RemoveElement(_one);
  for (const VEXPathElement_var& candidate : lit)
    if (VEXKyIsStillThere(candidate))
      _highlighted->AddElement(candidate);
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
  const auto index = static_cast<std::size_t>(position);
  return index < places.size() ? std::optional(places[index]) : std::nullopt;
}
