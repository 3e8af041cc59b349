/*
 * Places two tags on a curve and fills them according to the role for which the curve is picked.
 * Positions come from ratios of the curve's length, texts and the continuity permission from a
 * table indexed by the role. The constructor does it all once, on top of the base class, which has
 * already made the tags by then.
 */
#include "VEXKyCurveIdentificator.h"

#include "VEXIGeometricalElement.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXKyTopologicalContext.h"
#include "VEXMsgCatalog.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

struct Role {
  const char* shown[2]; // plain, dominant
  const char* items[2];
  bool hasContinuity;
};
// Indexed by the value of VEXKyCurveId, so both must keep the same order. Keys left out are null,
// and Read skips them: a sweep profile gives one shown text and no menu items.
constexpr Role roles[] = {
    {{"ContextProfileForLoft", "ContextDomProfileForLoft"}, {"ShortProfileForLoft", "ShortDomProfileForLoft"}, true},
    {{"ContextGuideForLoft", "ContextDomGuideForLoft"}, {"ShortGuideForLoft", "ShortDomGuideForLoft"}, true},
    {{"ProfileForSweep"}, {}, true},
    {{"SpineForSweep"}, {}, true},
    {{"GuideForSweep"}, {}, true},
    {{"RefProfilesForSweep"}, {}, false},
    {{"SpineForFillet"}, {}, true},
    {{"FirstCrvOnSrfForFillet"}, {}, true},
    {{"SecondCrvOnSrfForFillet"}, {}, true},
};

std::vector<VEXUnicodeString> Read(const char* const (&keys)[2]) {
  std::vector<VEXUnicodeString> texts;
  for (const char* key : keys)
    if (key)
      texts.push_back(VEXMsgCatalog::BuildMessage("VEXKyCurveIdentificator", key));
  return texts;
}

/// The point at this part of the length, and the way out of the plane in which the curve bends there.
HRESULT PlaceOnCurve(const VEXISpecObject_var& feature, double ratio, VEXMathPoint& point,
                     VEXMathDirection& direction) {
  const VEXIGeometricalElement_var element(feature);
  const VEXBody_var body = element && VEXIMfMonoDimResult_var(feature) ? element->GetBody() : nullptr;
  if (!body)
    return E_FAIL;
  const VEXKyTopologicalContext context;
  VEXMathPoint start, end, middle;
  const auto find = [&](double at, VEXMathPoint& found) {
    return VEXPGMStaticGlobalRatio::VEXMathPointFromGR(body, context, at, found) == 1;
  };
  bool isFound = false;
  // Stays false unless all three points are found; the search stops at the first that fails.
  VEXXHContext::Run([&] { isFound = find(ratio, middle) && find(0, start) && find(1, end); });
  if (!isFound)
    return E_FAIL;
  const VEXMathVector toStart = start - middle, toEnd = end - middle;
  point = middle;
  // The cross product is normal to both chords: with the middle at the origin, start (-1,1,0) and
  // end (1,1,0) give (0,0,-2). On a straight line, or a closed curve whose ends coincide, the
  // chords are parallel and define no plane, so the default direction is returned.
  direction = toStart.IsParallel(toEnd) ? VEXMathDirection() : VEXMathDirection(toStart ^ toEnd);
  return S_OK;
}

} // namespace

VEXKyCurveIdentificator::VEXKyCurveIdentificator(VEXCommand* father, const VEXISpecObject_var& feature,
                                                 const VEXKyCurveId& role)
    : VEXKyIdentificator(father, feature, 0) {
  VEXMathPoint point;
  VEXMathDirection direction;
  if (SUCCEEDED(ComputeIdTagPosition(feature, point, direction)))
    SetIdTagPosition(point, direction);
  if (FAILED(ComputeContTagPosition(feature, point, direction)))
    return;
  SetContTagPosition(point, direction);
  // Unsigned, so that one comparison rejects both ends of the range: -1 becomes a huge number.
  const auto number = static_cast<unsigned>(role);
  if (number >= std::size(roles))
    return;
  const std::vector<VEXUnicodeString> shown = Read(roles[number].shown), items = Read(roles[number].items);
  const int backgrounds[] = {0, 1};
  SetIdentificator(shown.data(), backgrounds, static_cast<int>(shown.size()), items.data(),
                   static_cast<int>(items.size()));
  SetContinuityAuthorizationMode(roles[number].hasContinuity);
}

HRESULT VEXKyCurveIdentificator::ComputeIdTagPosition(const VEXISpecObject_var& feature, VEXMathPoint& point,
                                                      VEXMathDirection& direction) {
  // At 0.3 of the length, the label stays clear of the continuity tag at 0.5.
  return PlaceOnCurve(feature, 0.3, point, direction);
}

HRESULT VEXKyCurveIdentificator::ComputeContTagPosition(const VEXISpecObject_var& feature, VEXMathPoint& point,
                                                        VEXMathDirection& direction) {
  return PlaceOnCurve(feature, 0.5, point, direction);
}
