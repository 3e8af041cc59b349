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
  if (auto* on = dynamic_cast<VEXPCurve*>(copy))
    on->SetSurface(static_cast<VEXPCurve*>(curve)->GetSurface());
  return copy;
}

/// What a ring leaves free belongs to both ends alike.
void ShareGap(VEXCurve* ring, double first, double last) {
  VEXCrvLimits whole;
  ring->GetMaxLimits(whole);
  double low, high;
  whole.GetExtremities(low, high);
  const double half = (high - low - std::abs(last - first)) / 2;
  whole.SetExtremities(std::min(first, last) - half, std::max(first, last) + half, whole.GetLow());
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
  if (isStart(0) == isStart(1))
    return;
  _curve = CopyOf(_factory, own);
  if (_curve->IsPeriodic())
    ShareGap(_curve, ends[0].GetParam(), ends[1].GetParam());
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  for (const Side side : {Start, End}) {
    const int i = isStart(0) == (side == Start) ? 0 : 1;
    const bool isHigh = ends[i] > ends[1 - i];
    const VEXCrvParam limit = isHigh ? limits.GetHigh() : limits.GetLow();
    const double existing = std::abs(Measure(_curve, ends[i], limit));
    _sides[side] = {vertices[i], isHigh, ends[i], limit, 0, existing > near ? existing : 0};
  }
}

double VEXKyExtendCurveEngine::Measure(VEXCurve* curve, const VEXCrvParam& from, const VEXCrvParam& to) const {
  return VEXMassProperties1D(curve, nullptr).GetLengthFromParams(from, to);
}

void VEXKyExtendCurveEngine::SetLengths(double start, double end) {
  _sides[Start].length = start;
  _sides[End].length = end;
}

void VEXKyExtendCurveEngine::LeaveSomething(Side yielding) {
  const double least = 1000 * _factory->GetResolution();
  const double length = std::abs(Measure(_curve, _sides[Start].end, _sides[End].end));
  if (length < least) {
    for (SideData& side : _sides)
      side.length = std::max(side.length, 0.0);
    return;
  }
  double& gives = _sides[yielding].length;
  const double other = std::min(_sides[1 - yielding].length, 0.0);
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

namespace {

VEXCrvParam LimitOf(const VEXCurve* curve, bool high) {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  return high ? limits.GetHigh() : limits.GetLow();
}

} // namespace

void VEXKyExtendCurveEngine::Grow(SideData& side) {
  VEXNurbsCurve* longer = nullptr;
  VEXXHContext::Run([&] {
    if (!_longer)
      ConvertToNurbs();
    if (_longer)
      longer = _isParametric ? ExtendEndParametrically(side) : ExtrapolateEnd(side);
  });
  double gained = 0;
  if (longer) {
    gained = std::abs(Measure(longer, LimitOf(_longer, side.isHigh), LimitOf(longer, side.isHigh)));
    _factory->Remove(std::exchange(_longer, longer));
  }
  if (std::abs(gained - side.GetDelta()) > _factory->GetResolution())
    side.length = side.existing + gained;
}

VEXNurbsCurve* VEXKyExtendCurveEngine::ExtrapolateEnd(const SideData& side) const {
  const std::unique_ptr<VEXFrFExtrapolNurbsCrv> extrapolation(VEXCreateFrFExtrapolNurbsCrv(
      _factory, nullptr, _longer, LimitOf(_longer, side.isHigh), side.isHigh ? 2 : 1, side.GetDelta()));
  extrapolation->Init();
  extrapolation->SetOneSide();
  extrapolation->Run();
  return extrapolation->GetCurve();
}

VEXNurbsCurve* VEXKyExtendCurveEngine::ExtendEndParametrically(const SideData& side) const {
  // Steps that double run past the length; the parameter that is just right lies on the way.
  const VEXTemporary<VEXNurbsCurve> trial(_factory->CreateNurbsCurve(_longer));
  const VEXCrvParam from = LimitOf(_longer, side.isHigh);
  double reached = 0;
  for (double step = 1; reached < side.GetDelta(); step *= 2) {
    const std::unique_ptr<VEXCrvParametricExtend> further(
        VEXCreateCrvParametricExtend(nullptr, trial, LimitOf(trial, side.isHigh), step, 1));
    const double before = reached;
    if (further->Run() == 0)
      reached = std::abs(Measure(trial, from, LimitOf(trial, side.isHigh)));
    if (!(reached > before))
      return nullptr;
  }
  const VEXCrvParam to =
      VEXMassProperties1D(trial, nullptr).GetParamFromLength(from, side.isHigh ? side.GetDelta() : -side.GetDelta());
  VEXFrFNurbsMultiForm form(nullptr, _longer);
  if (form.ParametricExtend(side.isHigh ? _longer->GetNumberOfArcs() : 1, to.GetParam()) != 0)
    return nullptr;
  return static_cast<VEXNurbsCurve*>(form.ConvertToNurbsCurve(_factory));
}

// Cutting

/// What stays of a curve on which the edge has these ends. Ends that would pass each other stay where they were.
VEXCrvLimits VEXKyExtendCurveEngine::TrimEnds(VEXCurve* on, const VEXCrvParam (&ends)[2]) {
  VEXCrvLimits limits;
  on->GetLimits(limits);
  VEXCrvParam low = limits.GetLow(), high = limits.GetHigh();
  const auto moveTo = [&](const SideData& side, const VEXCrvParam& to) { (side.isHigh ? high : low) = to; };
  const bool isTrimmed = VEXXHContext::Run([&] {
    for (const Side at : {Start, End})
      if (const SideData& side = _sides[at]; side.GetDelta() < 0)
        moveTo(side,
               VEXMassProperties1D(on, nullptr).GetParamFromLength(ends[at], side.isHigh ? side.length : -side.length));
  });
  if (!isTrimmed || Measure(on, low, high) <= _factory->GetResolution())
    for (const Side at : {Start, End})
      if (SideData& side = _sides[at]; side.length < 0) {
        side.length = 0;
        moveTo(side, ends[at]);
      }
  return VEXCrvLimits(low, high);
}

/// Whether a curve in space that was cut ends where the wire does.
bool VEXKyExtendCurveEngine::EndsWithWire() const {
  const auto isCut = [](const SideData& side) { return side.GetDelta() < 0; };
  const auto isCutIntoCurve = [](const SideData& side) { return side.GetDelta() < 0 && side.length >= 0; };
  return _isParametric && std::any_of(_sides, _sides + 2, isCut) && std::none_of(_sides, _sides + 2, isCutIntoCurve);
}

VEXBody* VEXKyExtendCurveEngine::ApplyLengths() {
  for (SideData& side : _sides)
    if (side.GetDelta() > 0)
      Grow(side);
  const bool staysOnSurface = !_longer || dynamic_cast<VEXPNurbs*>(_curve);
  VEXCurve* main = staysOnSurface ? _curve : _longer;
  const bool endsWithWire = EndsWithWire();
  const VEXCrvParam own[] = {_sides[Start].end, _sides[End].end};
  std::vector<VEXCurve*> curves = {main};
  std::vector<VEXCrvLimits> limits = {TrimEnds(main, staysOnSurface ? own : _endsOnLonger)};
  VEXTemporary<VEXCurve> part(endsWithWire && dynamic_cast<VEXNurbsCurve*>(main)
                                  ? VEXFrFNurbsMultiForm(nullptr, main, &limits[0]).ConvertToNurbsCurve(_factory)
                                  : nullptr);
  if (part)
    curves[0] = part;
  if (staysOnSurface && _longer) // what is new has left the surface
    for (const bool high : {false, true})
      if (const VEXCrvParam from = LimitOf(_curve, high), to = LimitOf(_longer, high); from != to) {
        curves.insert(high ? curves.end() : curves.begin(), _longer);
        limits.insert(high ? limits.end() : limits.begin(), VEXCrvLimits(std::min(from, to), std::max(from, to)));
      }
  std::vector<short> senses(curves.size(), _edge->GetSense());
  if (_edge->GetSense() < 0) {
    std::reverse(curves.begin(), curves.end());
    std::reverse(limits.begin(), limits.end());
  }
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
  const auto isMain = [&](VEXCell* edge) {
    return edges.Size() == 1 || dynamic_cast<VEXPCurve*>(GetFirstCurve(static_cast<VEXEdge*>(edge)));
  };
  for (VEXCell* edge : edges)
    if (isMain(edge))
      journal->ReportCreation(_edge, edge);
  VEXVertex* ends[2];
  domain->GetExtremities(ends[0], ends[1]);
  for (const SideData& side : _sides) {
    if (&side == &_sides[End] && !withEnd)
      continue;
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
