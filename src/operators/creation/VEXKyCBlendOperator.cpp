/*
 * Joins two picked edges with a blend curve and gives that curve a wire body. TransformToGeometry
 * works out where the blend leaves the edges and fills _places, the setters fill _wishes, and
 * Compute hands both to a VEXBlendCurve that it creates when there is none. That blend is kept
 * between runs, so dragging an end rewrites the same result. Reset drops it; the next Compute then
 * starts afresh and leaves the earlier curve and body to the caller.
 */
#include "VEXKyCBlendOperator.h"

#include "VEXDistanceMin.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

namespace {

constexpr const char* continuityKeys[] = {"FirstCrvContinuity", "SecondCrvContinuity"};

/// How an edge starts out from one of its vertices, along its first curve.
VEXMathVector DirectionAt(VEXEdge* edge, const VEXVertex* vertex) {
  VEXCurve* curve = edge ? GetFirstCurve(edge) : nullptr;
  VEXCrvParam start, end;
  // The zero vector stands for no direction. UnitOf later replaces it, since it can't be
  // normalized.
  if (!curve || !GetLimitsOfEdge(edge, curve, start, end))
    return {0, 0, 0};
  return curve->EvalFirstDeriv(edge->GetStartVertex() == vertex ? start : end);
}

VEXMathVector UnitOf(VEXMathVector direction) {
  if (direction.Norm() == 0)
    return {1, 0, 0};
  direction.Normalize();
  return direction;
}

} // namespace

VEXKyCBlendOperator::VEXKyCBlendOperator(VEXGeoFactory* factory)
    : _factory(factory), _settings(VEXSettingRepository::GetRepository("VEXKyCrvBlend")) {
  // Without a repository the continuities stay at their default of 8 and are not kept.
  if (!_settings)
    return;
  for (const int i : {0, 1})
    _settings->ReadSetting(continuityKeys[i], &_wishes[i].continuity);
  _settings->SaveRepository();
}

VEXKyCBlendOperator::~VEXKyCBlendOperator() {
  if (!_settings)
    return;
  for (const int i : {0, 1})
    _settings->WriteSetting(continuityKeys[i], &_wishes[i].continuity);
  _settings->SaveRepository();
}

/// The end of an edge that lies nearer to a point, or null.
VEXVertex* VEXKyCBlendOperator::Pick(const VEXEdge* edge, const VEXMathPoint& point, Place& place) {
  VEXVertex *start = edge->GetStartVertex(), *end = edge->GetEndVertex();
  if (!edge->GetCurve() || !start || !end)
    return nullptr;
  // A point equally far from both ends picks the start.
  const bool isStart = start->GetMathPoint().DistanceTo(point) <= end->GetMathPoint().DistanceTo(point);
  const VEXKyEdgeEnd picked = GetEdgeEnd(edge, isStart), other = GetEdgeEnd(edge, !isStart);
  // The limits are put in order because the picked end may have the higher parameter: 7 picked and
  // 2 at the other end give 2 to 7.
  place = {picked, {std::min(picked.at, other.at), std::max(picked.at, other.at)}};
  return isStart ? start : end;
}

int VEXKyCBlendOperator::TransformToGeometry(VEXEdge_var& edge1, VEXEdge_var& edge2, VEXMathPoint& point1,
                                             VEXMathPoint& point2, VEXBody_var& body1, VEXBody_var& body2) {
  const double tolerance = _factory ? 10 * _factory->GetResolution() : 0;
  if (!edge1 || !edge2 || !_factory || point1.DistanceTo(point2) <= tolerance)
    return 1;
  // Filled aside and copied at the end, so a failure on the way leaves the earlier places
  // untouched.
  Place places[2];
  VEXVertex* vertices[] = {Pick(edge1, point1, places[0]), Pick(edge2, point2, places[1])};
  if (!vertices[0] || !vertices[1])
    return 1;
  // Where the edges meet, a blend between their ends would have no length. The ends then move to
  // the feet of the picked points on the curves, held within the limits of the edges.
  if (vertices[0]->GetMathPoint().DistanceTo(vertices[1]->GetMathPoint()) < tolerance) {
    const VEXMathPoint* const picks[] = {&point1, &point2};
    const auto putAtPicks = [&] {
      for (const int i : {0, 1}) {
        const std::unique_ptr<VEXDistanceMinPtCrv> foot(VEXCreateDistanceMin(_factory, *picks[i], places[i].curve, 1));
        foot->SetLimits(places[i].limits);
        foot->Run();
        places[i].at = foot->GetParam();
      }
    };
    if (!VEXXHContext::Run(putAtPicks))
      return 1;
  } else {
    // The neighbouring edge gives the direction at this end. When the neighbour is the other edge
    // to be joined, or there is none, the direction stays zero.
    if (VEXEdge* next = FindContiguousEdge(vertices[0], edge1, body1); next != edge2)
      places[0].direction = DirectionAt(next, vertices[0]);
    if (VEXEdge* next = FindContiguousEdge(vertices[1], edge2, body2); next != edge1)
      places[1].direction = DirectionAt(next, vertices[1]);
  }
  std::copy(places, places + 2, _places);
  // The old blend was set up on the former curves, so it can't serve the new places.
  Reset();
  return 0;
}

void VEXKyCBlendOperator::SetTension(double tension, int type, int end) {
  if (end != 0 && end != 1)
    return;
  tension = std::clamp(tension, 0.0, 1.0);
  // Two straight pieces that meet at 1 for an even 0.5: 0 gives 0.2, 0.5 gives 1.6 * 0.5 + 0.2 =
  // 1, and 1 gives 8 - 3 = 5.
  _wishes[end].tension = tension > 0.5 ? 8 * tension - 3 : 1.6 * tension + 0.2;
  // The turn waits for the next Compute. Several calls before it turn the end once, and a later
  // call with another type cancels it.
  _wishes[end].isToTurn = type == 2;
}

int VEXKyCBlendOperator::UpdateSupportDefinition(const VEXCurve* given, const VEXCrvParam& at, int end) {
  if (end != 1 && end != 2)
    return 1;
  Place& place = _places[end - 1];
  auto* curve = const_cast<VEXCurve*>(given);
  // Must come before the new curve and parameter are stored, as it compares with the old ones.
  // Opposite derivatives flip the way, so the blend still leaves on the same side; a way of 0
  // stays 0.
  if (curve && place.curve && curve != place.curve) // it may run the other way
    place.way *= curve->EvalFirstDeriv(at) * place.curve->EvalFirstDeriv(place.at) < 0 ? -1 : 1;
  place.curve = curve;
  place.at = at;
  if (_blend && curve)
    _blend->SetSupport(end, curve, at);
  return 0;
}

void VEXKyCBlendOperator::GetSupport(int end, const VEXCurve** curve, VEXCrvParam& param) const {
  if (end != 0 && end != 1)
    return;
  if (curve)
    *curve = _places[end].curve;
  param = _places[end].at;
}

VEXCrvParam VEXKyCBlendOperator::VerifyEndsPosition(const VEXCrvParam& param, int end) const {
  if (end != 0 && end != 1)
    return param;
  const auto& [own, other] = std::pair(_places[end], _places[1 - end]);
  VEXCrvParam allowed = param;
  if (own.limits.GetStatus() == 0)
    allowed = std::clamp(param, own.limits.GetLow(), own.limits.GetHigh());
  // An end dropped onto the other one would leave no room for a curve, so it stays where it was.
  // With limits 0 to 10 and the end at 3, a drag to 12 gives 10, or 3 if the other end lies at
  // that point.
  const bool isTaken =
      own.curve && other.curve &&
      own.curve->EvalPoint(allowed).DistanceTo(other.curve->EvalPoint(other.at)) <= _factory->GetResolution();
  return isTaken ? own.at : allowed;
}

int VEXKyCBlendOperator::VerifyBreakPosition(const VEXCrvParam& param, int end) const {
  if (end != 0 && end != 1)
    return 0;
  const VEXCrvLimits& limits = _places[end].limits;
  // An exact comparison is enough for values from VerifyEndsPosition, because clamping returns the
  // limit itself.
  return param != limits.GetLow() && param != limits.GetHigh();
}

void VEXKyCBlendOperator::StartBlend() {
  _blend.reset(VEXPGMCreateBlendCurve(_factory, _places[0].curve, _places[0].at, _places[1].curve, _places[1].at, 1));
  _result = nullptr;
  _body = nullptr;
}

int VEXKyCBlendOperator::Compute() {
  if (!_places[0].curve || !_places[1].curve)
    return 0;
  if (!_factory)
    return 1;
  if (!_blend)
    StartBlend();
  // Clearing the mark while reading it makes a turn happen once; otherwise the next run would turn
  // the end back.
  for (Wish& wish : _wishes)
    if (std::exchange(wish.isToTurn, false))
      wish.orientation = -wish.orientation;
  _blend->SetOrientations(_wishes[0].orientation, _wishes[1].orientation, 1);
  for (const int i : {0, 1}) {
    const Wish& wish = _wishes[i];
    if (_places[i].way != 0)
      _blend->SetWay(i + 1, _places[i].way * wish.orientation);
    // The codes 1, 2 and 8 become the orders 0, 1 and 2.
    if (wish.continuity == 1 || wish.continuity == 2 || wish.continuity == 8)
      _blend->SetContinuity(i + 1, wish.continuity == 8 ? 2 : wish.continuity - 1);
    _blend->SetTension(i + 1, wish.tension);
  }
  _blend->SetEndDirections(UnitOf(_places[0].direction), UnitOf(_places[1].direction));
  _blend->SetSoftwareConfiguration(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  _result = nullptr;
  if (!VEXXHContext::Run([this] { _blend->Run(); }))
    return 1;
  // A body that is still in place is kept, as later runs rewrite the curve under it.
  // GetResultCurve comes first because it fills _result, which GiveBody reads.
  if (GetResultCurve() && (!_body || !_body->GetContainer())) // it may have been removed since
    GiveBody();
  return 0;
}

/// A curve too short for an edge is thrown away.
void VEXKyCBlendOperator::GiveBody() {
  const VEXKyTopologicalContext context;
  VEXMathBox box;
  // The box is measured inside the protected run too, so a failure there also leads to the
  // clean-up below.
  const bool isBody = VEXXHContext::Run([&] {
    VEXCrvLimits limits;
    _result->GetLimits(limits);
    VEXCurve* curve = _result;
    short orientation = 1;
    const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(_factory, context, 1, &curve, &limits, &orientation));
    wire->Run();
    _body = wire->GetResult();
    _body->GetBoundingBox(box);
  });
  if (isBody && !box.IsEmpty() && box.GetDiagonal() >= _factory->GetResolution())
    return;
  // The body goes before the curve it is built on. The blend is then reset because its result no
  // longer exists.
  if (_body)
    EraseBody(_body);
  _factory->Remove(_result);
  _result = nullptr;
  _body = nullptr;
  Reset();
}

VEXCurve* VEXKyCBlendOperator::GetResultCurve() {
  // The last curve in the blend's chain of results is the one that counts.
  if (!_result && _blend)
    for (VEXCurve* next = _blend->GetNextResult(); next; next = _blend->GetNextResult(next))
      _result = next;
  return _result;
}

int VEXKyCBlendOperator::Reset() {
  const bool was = _blend != nullptr;
  // _result and _body stay readable until StartBlend lets go of them.
  _blend.reset();
  return was;
}
