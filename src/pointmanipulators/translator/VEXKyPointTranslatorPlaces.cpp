/*
 * Puts a hand-moved point onto its support and keeps handle, directions, panel and reference in
 * step with it. The setters turn their argument into a place and pass it to Put, which lets the
 * support accept or refuse it before anything visible follows. A way instead of a place goes
 * through ComputeLocationOnGeometry, which splits it into _DeltaValues and has the support move
 * the point; it doesn't touch the handle, so Set calls PutBack afterwards. The reference is kept
 * by the support, and the first successful Put sets it if nobody has done so.
 */
#include <algorithm>
#include <cmath>

#include "VEXKyPartsAlong.h"
#include "VEXKyPointTranslator.h"

// What it stands on

void VEXKyPointTranslator::SetGeometry(VEXGeometry* geometry, const VEXGeoFactory*, unsigned char setNow) {
  if (geometry == GetGeometry())
    return;
  // When no support can be made for the geometry, the old one stays in use.
  if (auto support = VEXKyPointSupport::Create(geometry))
    StandOn(std::move(support), setNow);
}

void VEXKyPointTranslator::StandOn(std::unique_ptr<VEXKyPointSupport> support, unsigned char setNow) {
  // This must be settled while _support still holds the old one, as must the handover of the
  // reference below.
  const bool isOther = !support->IsLike(*_support);
  if (!isOther) {
    // A support of the same kind inherits the reference, first brought into the new limits, so
    // relative moves go on counting from it.
    VEXKyPlace reference = _support->GetReference();
    support->BringIntoLimits(reference);
    support->SetReference(*this, reference);
  }
  _support = std::move(support);
  _leftPlace.reset();
  if (!GetGeometry()) {
    // Without geometry the point stays where its axis already is.
    _support->Place(*this, _Axis.GetOrigin());
  } else {
    if (!_support->HasLengths())
      _State &= ~(AlwaysHasLengths | OffersLengths);
    _DirectionMode = _support->GetDirectionMode();
    _Directions2D[0] = VEXMathDirection2D(1, 0);
    _Directions2D[1] = VEXMathDirection2D(0, 1);
    // A support of the same kind got its reference above; one of another kind starts from its own
    // place.
    if (isOther)
      SetReference(_support->GetPlace());
    RefreshPannel(1);
    if (setNow)
      PutBack();
  }
  if (isOther)
    CloseDialog(); // it was made for another kind
}

/// Whole units count; what is no number is nowhere.
unsigned char VEXKyPointTranslator::CheckPositionValidity(const VEXMathPoint& point) {
  // With _ModelSize 1000, a coordinate of 1000.9 is cut to 1000 and passes, while 1001 fails. A
  // NaN fails the comparison. Without _GeoFactory there is no check at all.
  const double size = _ModelSize;
  const auto isInside = [size](double coordinate) { return std::abs(std::trunc(coordinate)) <= size; };
  return !_GeoFactory || (isInside(point.x) && isInside(point.y) && isInside(point.z));
}

unsigned char VEXKyPointTranslator::CheckSurParamValidity(VEXSurParam& param) {
  // The work is done on a copy, so param changes only when all three steps succeed, and then holds
  // the value brought into the limits.
  VEXKyPlace place = param;
  return _support->Fits(place) && _support->BringIntoLimits(place) && Read(place, param);
}

// Reading

template <class T> unsigned char VEXKyPointTranslator::Read(const VEXKyPlace& place, T& value) const {
  // If the place holds another kind, value stays as it was and 0 is returned; asking for a ratio
  // on a support whose place is a surface parameter does just that.
  const T* held = std::get_if<T>(&place);
  if (held)
    value = *held;
  return held != nullptr;
}

unsigned char VEXKyPointTranslator::GetPosition(VEXSurParam& param) const { return Read(_support->GetPlace(), param); }
unsigned char VEXKyPointTranslator::GetPosition(double& ratio) const { return Read(_support->GetPlace(), ratio); }
unsigned char VEXKyPointTranslator::GetPosition(VEXCrvParam& param) const { return Read(_support->GetPlace(), param); }
// The three initial getters drop the result of Read, so callers should set a value beforehand to
// notice that nothing was written.
void VEXKyPointTranslator::GetInitialPosition(VEXSurParam& param) const { Read(_support->GetReference(), param); }
void VEXKyPointTranslator::GetInitialPosition(double& ratio) const { Read(_support->GetReference(), ratio); }
void VEXKyPointTranslator::GetInitialPosition(VEXCrvParam& param) const { Read(_support->GetReference(), param); }

void VEXKyPointTranslator::GetDelta(double& d1, double& d2, double& d3, double& d4) const {
  d1 = _DeltaValues[0], d2 = _DeltaValues[1], d3 = _DeltaValues[2], d4 = _DeltaValues[3];
}

void VEXKyPointTranslator::GetDirections(VEXMathDirection& d1, VEXMathDirection& d2, VEXMathDirection& d3,
                                         VEXMathDirection& d4) const {
  d1 = _Directions[0], d2 = _Directions[1], d3 = _Directions[2], d4 = _Directions[3];
}

void VEXKyPointTranslator::GetDirections(VEXMathDirection2D& d1, VEXMathDirection2D& d2) const {
  d1 = _Directions2D[0], d2 = _Directions2D[1];
}

// Setting

void VEXKyPointTranslator::Put(const VEXKyPlace& place, unsigned char refresh, bool isTurned, bool marksEnd) {
  const auto* point = std::get_if<VEXMathPoint>(&place);
  const bool isValid = !point || CheckPositionValidity(*point); // that may lead it onto a face
  // Asked only after the check above, because the place has to fit the support that is there by
  // then.
  if (!_support->Fits(place))
    return;
  // If the support stops the point, Put ends without touching handle, directions or reference.
  if (GetState(StaysInLimits) && _support->StopAtEnd(place, _ParameterTolerance))
    return RefreshPannel(0);
  // An invalid point is replaced by the present place, so the steps below still run and bring the
  // handle back.
  if (!_support->Place(*this, isValid ? place : _support->GetPlace()))
    return;
  PlaceHandle();
  UpdateDirections(refresh);
  if (isTurned)
    RefreshPannel(1);
  if (!_Manipulating)
    MarkExtremity(_ParameterTolerance, marksEnd);
  // SetReference sets this flag, so later calls leave the reference alone.
  if (!_InitialPositionSet)
    SetReference(_support->GetPlace());
}

void VEXKyPointTranslator::PutBack() { Put(VEXKyPlace(_support->GetPlace())); }

void VEXKyPointTranslator::PlaceHandle() {
  // Has to come first, since the next lines use _Handle and _PointRep without a test.
  CreateHandles();
  _Handle->SetPosition(_Axis, 1);
  _PointRep->SetAbsolutePosition(_Axis.GetOrigin());
}

void VEXKyPointTranslator::Set(const VEXMathPoint& point, const VEXMathDirection* d1, const VEXMathDirection* d2,
                               const VEXMathDirection* d3, const VEXMathDirection* d4, unsigned char refresh) {
  // On a geometry the given directions are ignored here.
  if (!GetGeometry())
    DeriveDirections(d1, d2, d3, d4);
  if (_support->Fits(point))
    return Put(point, refresh && (d1 || GetState(RefreshesItself)), d1 != nullptr);
  // A point that doesn't fit is turned into a way from the present position, and the support moves
  // along that as far as it can follow.
  if (point.DistanceTo(_Axis.GetOrigin()) < VEXMathInfinite) // no number is never less
    ComputeLocationOnGeometry(point - _Axis.GetOrigin(), 0, 0, 0);
  PutBack();
}

void VEXKyPointTranslator::Set(double& ratio, unsigned char showsEnd) { Put(double(ratio), 1, false, showsEnd == 1); }

void VEXKyPointTranslator::Set(const VEXCrvParam& param) { Put(VEXCrvParam(param)); }

void VEXKyPointTranslator::Set(const VEXSurParam& param, const VEXMathDirection2D* d1, const VEXMathDirection2D* d2,
                               unsigned char fourDirections, unsigned char refresh) {
  if (!_support->Fits(param))
    return;
  if (d1) {
    // Both are copied before the first write, because d2 may point to _Directions2D[0].
    const VEXMathDirection2D first = *d1, second = d2 ? *d2 : *d1;
    _Directions2D[0] = first;
    _Directions2D[1] = second;
    // The product of two unit directions is 1 or -1 when they are parallel. (1,0) and (-1,0) give
    // -1, so mode 0; (1,0) and (0,1) give 0, so mode 1, or 2 if four directions are wanted.
    const bool isLine = std::abs(std::abs(first * second) - 1) <= _ParameterTolerance;
    _DirectionMode = isLine ? 0 : fourDirections ? 2 : 1;
  }
  Put(VEXSurParam(param), refresh || GetState(RefreshesItself), d1 != nullptr);
}

void VEXKyPointTranslator::SetDelta(double d1, double d2, double d3, double d4) {
  const double values[] = {d1, d2, d3, d4};
  std::copy(values, values + 4, _DeltaValues);
  // The new deltas stay stored even if the support has no place for them and the point doesn't
  // move.
  if (const auto place = _support->GetPlaceAfter(*this))
    Put(*place);
}

void VEXKyPointTranslator::SetDelta(const VEXMathVector& way) {
  _Delta = way;
  // If the sum doesn't fit the support, ComputeLocationOnGeometry overwrites _Delta with the way
  // really made.
  Set(_Axis.GetOrigin() + way, nullptr, nullptr, nullptr, nullptr, 1);
}

unsigned char VEXKyPointTranslator::ComputeLocationOnGeometry(const VEXMathVector& way, unsigned char byStep,
                                                              short direction, unsigned char fromDialog) {
  const VEXMathPoint before = _Axis.GetOrigin();
  double(&d)[4] = _DeltaValues;
  std::fill(d, d + 4, 0);
  // Directions count from 1 to 4, and 0 means that none was singled out. In mode 2 with 0, all
  // four deltas stay 0.
  if (direction)
    d[direction - 1] = way * _Directions[direction - 1];
  else if (_DirectionMode == 0)
    d[0] = way * _Directions[0];
  else if (_DirectionMode == 1)
    std::tie(d[0], d[1]) = VEXKyGetPartsAlong(way, _Directions[0], _Directions[1]);
  double along = 0; // what these directions have of it
  if (_DirectionMode == 0) {
    // Amounts along the opposite directions are folded into the first. A way of 5 along direction
    // 1, dragged by direction 3, gives d[2] = -5 and so d[0] = 5.
    along = d[0] += d[1] - d[2] - d[3];
    d[1] = d[2] = d[3] = 0;
  } else if (_DirectionMode == 1) {
    d[0] -= d[2];
    d[1] -= d[3];
    d[2] = d[3] = 0;
    along = VEXMathVector2D(d[0], d[1]).Norm();
  }
  _DialogEditionDisplacement = fromDialog != 0;
  _AbsoluteDisplacement = fromDialog && (_DirectionMode == 2 || way.Norm() != along);

  const bool isTyped = fromDialog && !GetGeometry(); // its directions don't bind it then
  // Except for a typed way without geometry, the check is made on the way rebuilt from the folded
  // deltas, not on the raw one.
  const VEXMathPoint wanted = before + (isTyped ? way : GetWayAlongDirections());
  const bool isValid = CheckPositionValidity(wanted);
  if (!isValid)
    std::fill(d, d + 4, 0);
  if (isTyped && isValid)
    _support->Place(*this, wanted);
  else if (byStep)
    _support->Step(*this, _ParametricStep, GetState(StaysInLimits));
  else
    _support->MoveBy(*this, way, GetState(StaysInLimits));
  // Measured from the axis, so it holds what the support really did, limits included. The return
  // value tells only whether there is a geometry, not whether the point moved.
  _Delta = _Axis.GetOrigin() - before;
  return GetGeometry() != nullptr;
}

// The reference

void VEXKyPointTranslator::SetReference(const VEXKyPlace& place) {
  if (!_support->Fits(place))
    return;
  _support->SetReference(*this, place);
  _InitialPositionSet = 1;
  ManageRelativeMode(1);
  // The visit picks the dialog's overload for the kind of place held.
  if (auto* dialog = GetOwnDialog())
    std::visit([dialog](const auto& reference) { dialog->SetInitialPosition(reference); }, place);
  RefreshPannel(0);
}

void VEXKyPointTranslator::SetInitialPosition(double& ratio) {
  if (std::isfinite(ratio))
    SetReference(double(ratio));
}

void VEXKyPointTranslator::SetInitialPosition(const VEXCrvParam& param) { SetReference(VEXCrvParam(param)); }

void VEXKyPointTranslator::SetInitialPosition(const VEXMathPoint& point) {
  // The qualified name calls this class's own check without virtual dispatch.
  if (!VEXKyPointTranslator::CheckPositionValidity(point))
    return;
  if (_support->Fits(point))
    return SetReference(VEXMathPoint(point));
  // Only the initial axis moves; the support's reference, which GetInitialPosition reads, stays.
  _InitialAxis.SetOrigin(point); // beside the geometry
  _InitialPositionSet = 1;
  ManageRelativeMode(1);
}

void VEXKyPointTranslator::SetInitialPosition(const VEXSurParam& param) { SetReference(VEXSurParam(param)); }
