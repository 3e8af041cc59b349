/*
 * Holds a range on a wire as two ratios of its length, each with a translator that the hand can
 * drag. Setters change the ratios and let ModifyManipulators pass them on to the translators. A
 * drag goes the other way: ModifyTranslatorCB reads the translators, lets ChooseEnd swap them if
 * need be, then accepts both ratios or puts ends back. Once _factory is null, neither way does
 * anything to the translators.
 */
#include "VEXKyLimitPoints.h"

#include <algorithm>
#include <cmath>

#include "VEXIMfBRep.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyModelSize.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

VEXKyLimitPoints::VEXKyLimitPoints(VEXCommand* father, const VEXISpecObject_var& support)
    : VEXCommand(father, "VEXKyLimitPoints"), _factory(GetCurrentGeoFactory()) {
  for (End* end : {&_first, &_second}) {
    end->translator = VEXVar<VEXKyPointTranslator>(new VEXKyPointTranslator(this, 0, 0, VEXSymbolType(5), 1, 0));
    AddAnalyseNotificationCB(end->translator, VEXKyPointTranslator::GetModifyNotification(),
                             &VEXKyLimitPoints::ModifyTranslatorCB);
  }
  SetSupport(support);
}

VEXKyLimitPoints::~VEXKyLimitPoints() {
  CleanDependencies();
  for (const End* end : {&_first, &_second})
    end->translator->RequestDelayedDestruction();
}

void VEXKyLimitPoints::CleanDependencies() {
  for (const End* end : {&_first, &_second})
    end->translator->CleanDependencies();
  _factory = nullptr;
}

VEXBody_var VEXKyLimitPoints::GetWire() const {
  VEXBody_var body;
  const VEXIMfBRep_var cells(_support);
  if (!cells || !VEXXHContext::Run([&] { body = VEXBody_var::Take(cells->GetBody()); }))
    body = VEXBody_var::Take(GetBodyFromSpec(_support));
  // A body whose domain 1 is not a wire counts as none, so callers need only test for null.
  return body && dynamic_cast<VEXWire*>(body->GetDomain(1)) ? body : nullptr;
}

// Setting

void VEXKyLimitPoints::SetSupport(const VEXISpecObject_var& support) {
  _support = support;
  if (GetWire()) {
    // Limits of 1 for the first end and 0 for the second hold nothing inside the range, so each
    // end is stopped only by the other.
    _first.ratio = _highLimit = 0;
    _second.ratio = _lowLimit = 1;
  }
  ModifyManipulators();
  // This has to follow ModifyManipulators, which has just placed the ends at 0 and 1 and read
  // their points.
  _isClosed = _factory && _first.point.DistanceTo(_second.point) <= _factory->GetResolution();
}

void VEXKyLimitPoints::SetLimits(double low, double high) {
  if (!std::isfinite(low) || !std::isfinite(high))
    return;
  _lowLimit = std::max(low, 0.);
  _highLimit = std::min(high, 1.);
  // The range grows where it must: ends at 0.4 and 0.6 go to 0.3 and 0.7 for these limits.
  _first.ratio = std::min(_first.ratio, _lowLimit);
  _second.ratio = std::max(_second.ratio, _highLimit);
  ModifyManipulators();
}

void VEXKyLimitPoints::SetPosition(const VEXMathPoint& first, const VEXMathPoint& second) {
  const VEXMathPoint points[] = {first, second};
  const VEXBody_var wire = VEXKyAreInModel(points, 2) ? GetWire() : nullptr;
  VEXTopData data;
  double ratios[2] = {};
  // Both points must be found on the wire; otherwise the ends stay as they were.
  bool areFound = wire != nullptr;
  if (VEXXHContext::Run([&] {
        for (int i = 0; areFound && i < 2; ++i)
          areFound = VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(wire, &data, points[i], ratios[i]);
      }) &&
      areFound)
    SetPosition(ratios[0], ratios[1]);
}

void VEXKyLimitPoints::SetPosition(double first, double second) {
  if (!std::isfinite(first) || !std::isfinite(second))
    return;
  // Clamped, then sorted: 1.4 and 0.25 give 0.25 for the first end and 1 for the second.
  std::tie(_first.ratio, _second.ratio) = std::minmax({std::clamp(first, 0., 1.), std::clamp(second, 0., 1.)});
  ModifyManipulators();
}

void VEXKyLimitPoints::SetShowMode(int visible) {
  _isShown = visible != 0;
  for (const End* end : {&_first, &_second})
    if (end->canMove)
      end->Show(_isShown);
}

void VEXKyLimitPoints::ModifyManipulators() {
  if (!_factory)
    return;
  const VEXBody_var wire = GetWire();
  const double resolution = _factory->GetResolution();
  _first.canMove = wire && _first.ratio < _lowLimit - resolution;
  _second.canMove = wire && _second.ratio > _highLimit + resolution;
  for (End* end : {&_first, &_second}) {
    if (wire) {
      end->translator->SetGeometry(wire, nullptr, 0);
      end->PutBack();
    }
    end->Show(_isShown && end->canMove);
  }
}

void VEXKyLimitPoints::End::Show(bool shown) const { translator->SetState(VEXKyPointTranslator::IsVisible, shown, 1); }

// Under the hand

double VEXKyLimitPoints::End::GetRatio() const {
  double now = ratio;
  translator->GetPosition(now);
  return now;
}

void VEXKyLimitPoints::End::Accept() {
  ratio = GetRatio();
  point = translator->GetPosition();
}

void VEXKyLimitPoints::End::PutBack() {
  translator->Set(ratio, 0);
  point = translator->GetPosition();
}

VEXNotifPropagationMode VEXKyLimitPoints::AnalyseNotification(VEXCommand* sender, VEXNotification* notification) {
  // Counted from the seam, forwards for the first end and backwards for the second: 0.05 stays
  // 0.05, while 0.95 becomes -0.05.
  if (notification == VEXKyPointTranslator::GetBeginModifyNotification())
    _way = sender == _first.translator ? _first.GetRatio() : _second.GetRatio() - 1;
  return VEXNotifTransmit;
}

/// How far the hand has turned since the button went down tells which end it draws.
void VEXKyLimitPoints::ChooseEnd(const VEXCommand* translator) {
  const bool wasFirst = translator == _first.translator;
  End &left = wasFirst ? _first : _second, &other = wasFirst ? _second : _first;
  // At the seam the ratio jumps by almost 1, which rounding detects. A first end drawn back from
  // 0.05 to 0.95 gives round(-0.9), so turns is -1 and _way goes on to -0.05.
  const double hand = left.GetRatio(), turns = std::round(_way - hand);
  _way = hand + turns;
  const bool holdsNothing = _lowLimit > _highLimit; // then each turn makes it the other end
  const bool isFirst = holdsNothing ? std::fmod(turns, 2) == 0 : turns >= 0;
  const double seam = wasFirst ? 0 : 1; // the other one's new side of it
  if (isFirst == wasFirst || !_isClosed || other.ratio != 1 - seam || !_first.canMove || !_second.canMove)
    return;
  if (std::abs(hand - seam) > 2 * _factory->GetResolution()) { // else the range would be empty
    // The dragged translator now belongs to the other end. The one that rested at the seam takes
    // over this end, and PutBack sets it to the seam's other ratio, 0 instead of 1 if the first
    // was dragged.
    std::swap(_first.translator, _second.translator);
    left.ratio = seam;
  }
  left.PutBack();
}

void VEXKyLimitPoints::ModifyTranslatorCB(VEXCommand* sender, VEXNotification*, void*) {
  if (!_factory)
    return;
  ChooseEnd(sender);
  const double first = _first.GetRatio(), second = _second.GetRatio();
  if (first > _lowLimit) {
    _first.PutBack();
  } else if (second < _highLimit) {
    _second.PutBack();
  } else if (first + 2 * _factory->GetResolution() >= second) {
    // Ends closer than twice the resolution would leave no range, so both return to their last
    // accepted ratios.
    _first.PutBack();
    _second.PutBack();
  } else {
    _first.Accept();
    _second.Accept();
  }
  SendNotification(GetFather(), _modified);
}
