/*
 * Lengthens or shortens an edge at its two ends and builds a wire from the result. Measuring
 * copies the edge's curve and notes for each side its vertex, its parameter and how much curve
 * already exists beyond it. Growing replaces a second, longer spline one side at a time, and
 * trimming then finds the limits. The lengths belong before ApplyLengths, which corrects them to
 * what was reached; the journal needs the finished wire. If measuring fails there is no curve to
 * work on.
 */
#include "VEXKyExtendCurveEngine.h"

#include <cmath>
#include <vector>

#include "VEXCrvFittingToNurbsCrv.h"
#include "VEXCrvParametricExtend.h"
#include "VEXFrFExtrapolNurbsCrv.h"
#include "VEXFrFNurbsMultiForm.h"
#include "VEXKyCloneManager.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

VEXKyExtendCurveEngine::VEXKyExtendCurveEngine(VEXGeoFactory* factory, VEXEdge* edge, const VEXMathPoint& start,
                                               bool isParametric)
    : _factory(factory), _edge(edge), _isParametric(isParametric) {
  Measure(start);
}

VEXKyExtendCurveEngine::~VEXKyExtendCurveEngine() {
  // Both curves are made by the engine, never the edge's own, and so are removed with it.
  _factory->Remove(_longer);
  _factory->Remove(_curve);
}

// Measuring

namespace {

/// A copy that lies on the same surface.
VEXCurve* CopyOf(VEXGeoFactory* factory, VEXCurve* curve) {
  if (const auto* spline = dynamic_cast<VEXPNurbs*>(curve))
    return factory->CreatePNurbs(spline);
  VEXKyCloneManager copies(factory, nullptr, 1);
  copies.Add(curve);
  copies.Run();
  auto* copy = static_cast<VEXCurve*>(copies.ReadImage(curve));
  // The copy is set back on the surface of the original, as the wire has to lie on that one.
  if (auto* on = dynamic_cast<VEXPCurve*>(copy))
    on->SetSurface(static_cast<VEXPCurve*>(curve)->GetSurface());
  return copy;
}

VEXCrvParam LimitOf(const VEXCurve* curve, bool high) {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  return high ? limits.GetHigh() : limits.GetLow();
}

/// What a ring leaves free, in these parts, belongs to both ends.
void ShareGap(VEXCurve* ring, double first, double last, double ofFirst) {
  VEXCrvLimits whole;
  ring->GetMaxLimits(whole);
  double low, high;
  whole.GetExtremities(low, high);
  // With a ring from 0 to 10 and an edge from 2 to 8 the gap is 4. If a quarter belongs to the
  // first end, the limits become 1 and 11: once round, with the seam inside the gap.
  const double gap = high - low - (last - first);
  whole.SetExtremities(first - ofFirst * gap, last + (1 - ofFirst) * gap, whole.GetLow());
  ring->SetLimits(whole);
}

} // namespace

void VEXKyExtendCurveEngine::Measure(const VEXMathPoint& start) {
  VEXCurve* own = GetFirstCurve(_edge);
  VEXCrvParam ends[2];
  if (!own || !GetLimitsOfEdge(_edge, own, ends[0], ends[1]))
    return;
  VEXVertex* const vertices[] = {_edge->GetStartVertex(), _edge->GetEndVertex()};
  const double near = _factory->GetResolution();
  const auto isStart = [&](int i) { return vertices[i]->GetMathPoint().DistanceTo(start) <= near; };
  // Exactly one vertex must lie at the start point. With both there, as on a closed edge, or
  // neither, the sides can't be told apart, and the curve stays null.
  if (isStart(0) == isStart(1))
    return;
  _curve = CopyOf(_factory, own);
  if (!_curve->IsPeriodic()) { // the edge may run beyond the limits
    const auto [low, high] = std::minmax(ends[0], ends[1]);
    _curve->SetLimits(VEXCrvLimits(std::min(low, LimitOf(_curve, false)), std::max(high, LimitOf(_curve, true))));
  }
  for (const Side side : {Start, End}) {
    // If the start point lies at the edge's end vertex, the start side takes index 1 and the end
    // side index 0. Which side is high depends on the parameters alone, not on this order.
    const int i = isStart(0) == (side == Start) ? 0 : 1;
    _sides[side] = {vertices[i], ends[i] > ends[1 - i], ends[i]};
  }
  MeasureLimits();
}

/// Of a ring each end has the part of the gap that it asks for.
void VEXKyExtendCurveEngine::MeasureLimits() {
  // First is the side at the low parameter, whichever end of the edge that is.
  const SideData &first = _sides[_sides[Start].isHigh], &last = _sides[!_sides[Start].isHigh];
  const double asked = std::max(first.length, 0.0) + std::max(last.length, 0.0);
  // Lengths of 1 and 3 give the first side a quarter of the gap; if neither side asks for more,
  // each gets half. The split depends on the lengths, so it is made anew whenever they are set.
  if (_curve->IsPeriodic())
    ShareGap(_curve, first.end.GetParam(), last.end.GetParam(), asked > 0 ? std::max(first.length, 0.0) / asked : 0.5);
  for (SideData& side : _sides) {
    side.limit = LimitOf(_curve, side.isHigh);
    const double existing = std::abs(Measure(_curve, side.end, side.limit));
    // A remainder within the resolution counts as none, so that no tiny piece of curve is taken
    // for room to grow.
    side.existing = existing > _factory->GetResolution() ? existing : 0;
  }
}

double VEXKyExtendCurveEngine::Measure(VEXCurve* curve, const VEXCrvParam& from, const VEXCrvParam& to) const {
  return from == to ? 0 : VEXMassProperties1D(curve, nullptr).GetLengthFromParams(from, to);
}

void VEXKyExtendCurveEngine::SetLengths(double start, double end) {
  _sides[Start].length = start;
  _sides[End].length = end;
  if (_curve)
    MeasureLimits();
}

void VEXKyExtendCurveEngine::LeaveSomething(Side yielding) {
  // Only a negative length shortens the edge, so without one there is nothing to hold back.
  if (std::min(_sides[Start].length, _sides[End].length) >= 0)
    return;
  const double least = 1000 * _factory->GetResolution();
  const double length = std::abs(Measure(_curve, _sides[Start].end, _sides[End].end));
  // An edge that is too short already isn't shortened at all, though it may still grow.
  if (length < least) {
    for (SideData& side : _sides)
      side.length = std::max(side.length, 0.0);
    return;
  }
  double& gives = _sides[yielding].length;
  const double other = std::min(_sides[1 - yielding].length, 0.0);
  // With a length of 10, a least of 1 and the other side at -4, this is -5. A side that asked for
  // -8 then gets -5, which leaves just 1.
  const double most = least - (length + other); // by which the side may be shortened
  if (gives < 0 && most < 0)
    gives = std::max(gives, most);
}

// Growing

/// The whole curve as a spline in space, with the same parameters at its limits.
void VEXKyExtendCurveEngine::ConvertToNurbs() {
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  if (auto* spline = dynamic_cast<VEXNurbsCurve*>(_curve)) {
    _longer = static_cast<VEXNurbsCurve*>(VEXFrFNurbsMultiForm(nullptr, spline, &limits).ConvertToNurbsCurve(_factory));
    // This conversion keeps the parameters, so the ends carry over. After the fitting below they
    // must be translated, as it has parameters of its own between the limits.
    for (const Side side : {Start, End})
      _endsOnLonger[side] = _sides[side].end;
    return;
  }
  const std::unique_ptr<VEXCrvFittingToNurbsCrv> fitting(VEXCreateCrvFittingToNurbsCrv(
      _factory, nullptr, _curve, limits.GetLow(), limits.GetHigh(), _factory->GetResolution(), 0, 1));
  fitting->Set3DMode();
  fitting->Run();
  _longer = dynamic_cast<VEXNurbsCurve*>(fitting->GetCurve());
  for (const Side side : {Start, End})
    if (_longer)
      _endsOnLonger[side] = _longer->CreateParam(fitting->GetCorrespondingParam(_sides[side].end));
}

/// False when nothing was gained.
bool VEXKyExtendCurveEngine::Grow(SideData& side) {
  if (side.GetDelta() <= 0)
    return false;
  VEXNurbsCurve* longer = nullptr;
  VEXXHContext::Run([&] {
    if (!_longer)
      ConvertToNurbs();
    if (_longer && _isParametric)
      longer = ExtendEndParametrically(side);
    // Extrapolation also serves as the way out when the parametric extension gives null.
    if (_longer && !longer)
      longer = ExtrapolateEnd(side);
  });
  double gained = 0;
  if (longer) {
    // Measured from the old limit to the new one on the longer curve, which works because
    // lengthening leaves the old parameters in place.
    gained = std::abs(Measure(longer, LimitOf(_longer, side.isHigh), LimitOf(longer, side.isHigh)));
    // The former spline goes only now, after measuring, and the second side grows on the result of
    // the first.
    _factory->Remove(std::exchange(_longer, longer));
  }
  if (std::abs(gained - side.GetDelta()) > _factory->GetResolution())
    side.length = side.existing + gained;
  return gained > 0;
}

VEXNurbsCurve* VEXKyExtendCurveEngine::ExtrapolateEnd(const SideData& side) const {
  const std::unique_ptr<VEXFrFExtrapolNurbsCrv> extrapolation(VEXCreateFrFExtrapolNurbsCrv(
      _factory, nullptr, _longer, LimitOf(_longer, side.isHigh), side.isHigh ? 2 : 1, side.GetDelta()));
  extrapolation->Init();
  extrapolation->SetOneSide();
  extrapolation->Run();
  return extrapolation->GetCurve();
}

/// Null when the formula doesn't lead so far: an arc of a circle ends before half a turn.
VEXNurbsCurve* VEXKyExtendCurveEngine::ExtendEndParametrically(const SideData& side) const {
  // Steps that double run past the length; the parameter that is just right lies on the way.
  const VEXTemporary<VEXNurbsCurve> trial(_factory->CreateNurbsCurve(_longer));
  const VEXCrvParam from = LimitOf(_longer, side.isHigh);
  double reached = 0;
  // Each success doubles the step and each failure divides it by four. From 1, five failures in a
  // row bring it below 0.001 and end the search. A step that succeeds without adding length ends
  // it too, or the loop would never finish.
  for (double step = 1; reached < side.GetDelta();) {
    const std::unique_ptr<VEXCrvParametricExtend> further(
        VEXCreateCrvParametricExtend(nullptr, trial, LimitOf(trial, side.isHigh), step, 1));
    const double before = reached;
    const bool isLonger = further->Run() == 0;
    if (isLonger)
      reached = std::abs(Measure(trial, from, LimitOf(trial, side.isHigh)));
    step *= isLonger ? 2 : 0.25;
    if (step < 1e-3 || (isLonger && !(reached > before)))
      return nullptr;
  }
  // The trial has run too far and serves only to find this parameter. The length is negative at
  // the low end because it runs against the parameter.
  const VEXCrvParam to =
      VEXMassProperties1D(trial, nullptr).GetParamFromLength(from, side.isHigh ? side.GetDelta() : -side.GetDelta());
  VEXFrFNurbsMultiForm form(nullptr, _longer);
  // The high end continues the last arc, the low end the first.
  if (form.ParametricExtend(side.isHigh ? _longer->GetNumberOfArcs() : 1, to.GetParam()) != 0)
    return nullptr;
  return static_cast<VEXNurbsCurve*>(form.ConvertToNurbsCurve(_factory));
}

// Cutting

/// What stays of a curve. Ends that would pass each other stay where they were.
VEXCrvLimits VEXKyExtendCurveEngine::TrimEnds(VEXCurve* on) {
  const VEXMassProperties1D along(on, nullptr);
  VEXCrvParam low = LimitOf(on, false), high = LimitOf(on, true);
  const auto move = [&](Side at) { // VEXError when the curve ends before
    const SideData& side = _sides[at];
    // The ends are known on both curves, and a fitted spline may have other parameters for them
    // than the edge's curve.
    const VEXCrvParam& from = on == _longer ? _endsOnLonger[at] : side.end;
    (side.isHigh ? high : low) = along.GetParamFromLength(from, side.isHigh ? side.length : -side.length);
  };
  bool isTooShort = false;
  // A side that is to grow or stay keeps the limit of the curve; only one that falls short of it
  // is moved.
  for (const Side at : {Start, End})
    if (_sides[at].GetDelta() < 0)
      isTooShort |= !VEXXHContext::Run([&] { move(at); });
  const bool isShorter = std::min(_sides[Start].length, _sides[End].length) < 0;
  if (isTooShort || (isShorter && Measure(on, low, high) <= _factory->GetResolution()))
    for (const Side at : {Start, End})
      if (_sides[at].length < 0) {
        // The length is changed for good, and the end goes back to the vertex of the edge. A side
        // with a length of zero or more isn't touched.
        _sides[at].length = 0;
        move(at);
      }
  return VEXCrvLimits(low, high);
}

/// Whether a spline that was cut ends where the wire does.
bool VEXKyExtendCurveEngine::EndsWithWire() const {
  const auto isCut = [](const SideData& side) { return side.GetDelta() < 0; };
  const auto runsOn = [](const SideData& side) { return side.GetDelta() < 0 && side.length >= 0; };
  // One side at least must be cut, and none of the cut ones may end at or beyond its vertex: there
  // the curve is left running on past the wire.
  return _isParametric && std::any_of(_sides, _sides + 2, isCut) && std::none_of(_sides, _sides + 2, runsOn);
}

// The new wire

VEXBody* VEXKyExtendCurveEngine::ApplyLengths() {
  // Both calls stand before the test on purpose: joined directly by the or, a success at the start
  // would keep the end from growing.
  const bool atStart = Grow(_sides[Start]), atEnd = Grow(_sides[End]), hasGrown = atStart || atEnd;
  if (hasGrown && dynamic_cast<VEXPNurbs*>(_curve))
    return FinishCurveOnSurface();
  VEXCurve* whole = hasGrown ? _longer : _curve;
  // Trimming has to come before the question below, since it may set lengths back to zero and so
  // change the answer.
  const VEXCrvLimits limits = TrimEnds(whole);
  if (!EndsWithWire() || !dynamic_cast<VEXNurbsCurve*>(whole))
    return CreateWire({{whole, limits}});
  const VEXTemporary<VEXCurve> part(VEXFrFNurbsMultiForm(nullptr, whole, &limits).ConvertToNurbsCurve(_factory));
  return CreateWire({{part, limits}});
}

/// The curve keeps its own part there; only what is new leaves the surface.
VEXBody* VEXKyExtendCurveEngine::FinishCurveOnSurface() {
  std::vector<Stretch> stretches = {{_curve, TrimEnds(_curve)}};
  // The two curves share their parameters outside the edge's curve, so they can be compared. A
  // curve from 0 to 1 and a spline from -0.2 to 1.5 give three stretches: -0.2 to 0, 0 to 1 and 1
  // to 1.5. A side that didn't grow adds none.
  if (const VEXCrvParam from = LimitOf(_longer, false), to = LimitOf(_curve, false); from < to)
    stretches.insert(stretches.begin(), {_longer, VEXCrvLimits(from, to)});
  if (const VEXCrvParam from = LimitOf(_curve, true), to = LimitOf(_longer, true); from < to)
    stretches.push_back({_longer, VEXCrvLimits(from, to)});
  return CreateWire(std::move(stretches));
}

VEXBody* VEXKyExtendCurveEngine::CreateWire(std::vector<Stretch> stretches) const {
  // The stretches come in rising parameters. On a reversed edge the order turns round, so that
  // they follow each other in the direction of the wire.
  if (_edge->GetSense() < 0)
    std::reverse(stretches.begin(), stretches.end());
  std::vector<VEXCurve*> curves;
  std::vector<VEXCrvLimits> limits;
  for (const Stretch& stretch : stretches) {
    curves.push_back(stretch.curve);
    limits.push_back(stretch.limits);
  }
  std::vector<short> senses(stretches.size(), _edge->GetSense());
  const VEXKyTopologicalContext context;
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(_factory, context, static_cast<int>(curves.size()),
                                                          curves.data(), limits.data(), senses.data()));
  wire->Run();
  return wire->GetResult();
}

void VEXKyExtendCurveEngine::ReportJournal(VEXHDKJournalList* journal, const VEXBody* wire, bool withEnd) const {
  const auto* domain = dynamic_cast<VEXWire*>(wire->GetDomain(1));
  VEXListPtrVEXCell edges;
  wire->GetAllCells(edges, 1);
  // The main edge continues the old one: the only edge, or among several the one still on a
  // surface. The others are new pieces at the ends.
  const auto isMain = [&](VEXCell* edge) {
    return edges.Size() == 1 || dynamic_cast<VEXPCurve*>(GetFirstCurve(static_cast<VEXEdge*>(edge)));
  };
  for (VEXCell* edge : edges)
    if (isMain(edge))
      journal->ReportCreation(_edge, edge);
  VEXVertex* ends[2];
  domain->GetExtremities(ends[0], ends[1]);
  for (const SideData& side : _sides) {
    // Leaves out both the vertex at the end side and the new edge next to it.
    if (&side == &_sides[End] && !withEnd)
      continue;
    // The wire runs in the sense of the edge, so its first extremity belongs to the edge's start
    // vertex, even where the engine's start side is the other one.
    VEXVertex* end = ends[side.vertex == _edge->GetStartVertex() ? 0 : 1];
    journal->ReportCreation(side.vertex, end);
    VEXListPtrVEXGeometry from;
    from.Append(side.vertex);
    from.Append(_edge);
    for (VEXCell* edge : edges)
      if (!isMain(edge) && end->GetSide(static_cast<VEXEdge*>(edge)) != 0)
        journal->ReportCreation(from, edge);
  }
}
