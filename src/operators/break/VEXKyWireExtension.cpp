#include <algorithm>
#include <cmath>

#include "VEXHybProject.h"
#include "VEXKyBodyTools.h"
#include "VEXKyBreakServices.h"
#include "VEXKyExtendCurveOp.h"
#include "VEXKyWireExtension.h"
#include "VEXLayDownOperator.h"
#include "VEXTopBoundary.h"
#include "VEXTopExtrapolWireOpe.h"
#include "VEXTopMeasures.h"

namespace {

constexpr int ByCurve = 4;            // the mode in which a curve goes on as it runs, not straight
constexpr double LongestCurve = 1e5;  // that it can go on by
constexpr double Coincidence = 0.001; // between points
constexpr int MostSteps = 100;        // to a border that a straight way may never reach

VEXVertex* EndOf(const VEXDomain* domain, bool atEnd) { // null when closed
  VEXVertex *start = nullptr, *end = nullptr;
  if (const auto* wire = dynamic_cast<const VEXWire*>(domain))
    wire->GetExtremities(start, end);
  return atEnd ? end : start;
}

void AddPoint(VEXVertex* vertex, VEXBody* to) {
  VEXDomain* domain = to->CreateDomain(0);
  domain->AddCell(vertex);
  to->AddDomain(domain);
}

} // namespace

VEXTemporary<VEXBody> VEXKyWireExtension::Isolate(VEXDomain* domain) {
  Temporary body = NewBody();
  body->AddDomain(domain);
  return body;
}

double VEXKyWireExtension::DistanceTo(VEXBody* other, VEXVertex* vertex) {
  const Temporary point = NewBody();
  AddPoint(vertex, point);
  const std::unique_ptr<VEXDistanceMinBodyBody> distance(
      VEXCreateDistanceMinTopo(_factory, &_context, point, other, VEXSkillValue(1)));
  distance->Run();
  return distance->GetDistance();
}

/// The free ends of the wire that comes nearest to another body, the nearer one first.
std::vector<VEXKyWireExtension::WireEnd> VEXKyWireExtension::FindNearestEnds(const VEXBody* wires, VEXBody* other) {
  std::vector<WireEnd> nearest;
  double least = VEXMathInfinite;
  for (int i = 1; i <= wires->GetNumberOfDomains(); ++i) {
    VEXVertex *start = EndOf(wires->GetDomain(i), false), *end = EndOf(wires->GetDomain(i), true);
    if (!start)
      continue;
    const double fromStart = DistanceTo(other, start), fromEnd = DistanceTo(other, end);
    if (std::min(fromStart, fromEnd) > least)
      continue;
    least = std::min(fromStart, fromEnd);
    nearest = {{i, fromEnd < fromStart}, {i, !(fromEnd < fromStart)}};
  }
  return nearest;
}

template <class Limit>
VEXBody* VEXKyWireExtension::Extrapolate(VEXBody* wire, VEXBody* surface, VEXVertex* end, const Limit& limit) {
  const std::unique_ptr<VEXTopExtrapolWireOpe> extension(
      VEXCreateTopExtrapolWireOpe(_factory, &_context, wire, surface));
  extension->SetMode(_settings.mode);
  extension->SetLimit(end, limit);
  extension->Run();
  return extension->GetResult();
}

/// Null when the wire can't be made longer there.
VEXBody* VEXKyWireExtension::Lengthen(VEXBody* wire, VEXVertex* end, double length) {
  VEXBody* longer = nullptr;
  const bool isDone = VEXXHContext::Run([&] {
    if (_settings.mode == ByCurve) {
      VEXKyExtendCurveOp* made = nullptr;
      VEXCreateTopKyExtendCurveOp(_factory, &_context, wire, end, 1, made);
      const std::unique_ptr<VEXKyExtendCurveOp> extension(made);
      extension->SetStartLength(std::min(length, LongestCurve));
      extension->Run();
      longer = extension->GetResult();
    } else {
      longer = Extrapolate(wire, nullptr, end, length);
    }
  });
  if (!isDone)
    _settings.noteFailure();
  return longer;
}

/// The body with one of its wires longer than the part is wide.
VEXBody* VEXKyWireExtension::LengthenFar(const VEXBody* wires, WireEnd which) {
  VEXVertex* end = EndOf(wires->GetDomain(which.domain), which.atEnd);
  if (!end)
    return nullptr;
  const Temporary alone = Isolate(wires->GetDomain(which.domain));
  const Temporary longer = Hold(Lengthen(alone, end, 0.9 * _factory->GetInfinite()));
  if (!longer)
    return nullptr;
  VEXBody* whole = _factory->CreateBody();
  for (int i = 1; i <= wires->GetNumberOfDomains(); ++i)
    whole->AddDomain(i == which.domain ? longer->GetDomain(1) : wires->GetDomain(i));
  return whole;
}

bool VEXKyWireExtension::Meets(const VEXBody* body, const VEXBody* cutting) {
  return Hold(_settings.cut(body, cutting)) != nullptr;
}

/// A cutting wire that grew until it meets its target, or null.
VEXBody* VEXKyWireExtension::LengthenCutting(const VEXBody* cutting, int side, VEXBody* target) {
  if (VEXKyBreakServices::GetDimension(cutting) != 1)
    return nullptr;
  const std::vector<WireEnd> ends = FindNearestEnds(cutting, target);
  if (ends.empty())
    return nullptr;
  VEXKyCuttingTrial trial(_context);
  if (side == 2) {
    const Temporary longer = Hold(LengthenFar(cutting, {ends[0].domain, false}));
    Temporary both = Hold(LengthenFar(longer ? longer : cutting, {ends[0].domain, true}));
    return trial.End(both && Meets(target, both) ? both.Keep() : nullptr);
  }
  for (const WireEnd& end : ends)
    if (side == 0 || (side == 1) == end.atEnd) {
      Temporary longer = Hold(LengthenFar(cutting, end));
      if (longer && Meets(target, longer))
        return trial.End(longer.Keep());
    }
  return nullptr;
}

/// Makes a wire and what it misses meet. What grew of the wire stays for the next cutting elements; the answer is the
/// cutting element when that had to grow, or null.
VEXBody* VEXKyWireExtension::MakeMeet(const Wire& wire, const Wire& cutting, Growth& growth) {
  const auto& [cut, cuttingSide] = cutting;
  const int side = wire.side;
  const auto current = [&]() -> VEXBody* { return growth.body ? growth.body : wire.body; };
  const auto grow = [&](Temporary longer, WireEnd end) {
    growth.body = std::move(longer);
    growth.domain = end.domain;
    growth.ends[end.atEnd] = true;
  };
  if (side != 0 && !growth.body)
    if (const std::vector<WireEnd> ends = FindNearestEnds(current(), cut); !ends.empty())
      for (const bool atEnd : {false, true})
        if (const WireEnd end{ends[0].domain, atEnd}; side == 2 || (side == 1) == atEnd)
          if (Temporary longer = Hold(LengthenFar(current(), end)); longer)
            grow(std::move(longer), end);
  if (Meets(current(), cut))
    return nullptr;
  if (side != 0 || growth.body)
    if (VEXBody* longer = LengthenCutting(cut, cuttingSide, current()); longer || side != 0)
      return longer;
  for (const WireEnd& end : FindNearestEnds(current(), cut)) {
    if (growth.body && (growth.domain != end.domain || growth.ends[end.atEnd]))
      continue;
    Temporary longer = Hold(LengthenFar(current(), end));
    if (!longer)
      continue;
    VEXBody* longerCut = Meets(longer, cut) ? nullptr : LengthenCutting(cut, cuttingSide, longer);
    if (longerCut || Meets(longer, cut)) {
      grow(std::move(longer), end);
      return longerCut;
    }
  }
  return nullptr;
}

/// Where no cut lies beyond it, a wire that grew ends as before. False when it has no cut at all.
bool VEXKyWireExtension::CutAtOldEnds(const VEXBody* body, const Growth& growth, VEXBody* cut) {
  const Temporary wire = Isolate(growth.body->GetDomain(growth.domain));
  const auto ratioOf = [&](const VEXVertex* vertex) {
    double ratio = 0;
    VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(wire, &_context, vertex->GetMathPoint(), ratio);
    return ratio;
  };
  double first = VEXMathInfinite, last = -VEXMathInfinite;
  for (VEXCell* point : GetCells(cut, 0))
    if (auto* vertex = static_cast<VEXVertex*>(point); DistanceTo(wire, vertex) <= _factory->GetResolution()) {
      first = std::min(first, ratioOf(vertex));
      last = std::max(last, ratioOf(vertex));
    }
  if (first > last)
    return false;
  for (const bool atEnd : {false, true}) {
    VEXVertex* old = EndOf(body->GetDomain(growth.domain), atEnd);
    if (growth.ends[atEnd] && (atEnd ? ratioOf(old) > last : ratioOf(old) < first))
      AddPoint(old, cut);
  }
  return true;
}

/// Wires that lie on a surface, or above it, go on to its border. Null when none does.
VEXBody* VEXKyWireExtension::LengthenOnSurface(const VEXBody* wires, VEXBody* surface, bool mayLieOff) {
  const std::unique_ptr<VEXTopBoundary> borders(
      VEXCreateTopBoundary(_factory, &_context, surface, nullptr, nullptr, 0));
  if (!VEXXHContext::Run([&] { borders->Run(); }))
    return nullptr;
  const Temporary border = Hold(borders->GetResult());
  Temporary whole = NewBody();
  bool isLonger = false;
  for (int i = 1; border && i <= wires->GetNumberOfDomains(); ++i) {
    const Temporary alone = Isolate(wires->GetDomain(i));
    const Temporary longer = Hold(LengthenToBorder(alone, surface, border, mayLieOff));
    AddDomains(longer ? longer : alone, whole);
    isLonger |= longer != nullptr;
  }
  if (!isLonger)
    _settings.noteFailure();
  return isLonger ? whole.Keep() : nullptr;
}

/// Step by step, at either end. When the border is not reached the nearest place stands.
VEXBody* VEXKyWireExtension::LengthenToBorder(VEXBody* wire, VEXBody* surface, VEXBody* border, bool mayLieOff) {
  const bool isAlong = !mayLieOff || (_settings.mode != ByCurve && LiesOn(wire, surface));
  std::vector<Temporary> reached; // by the ends
  for (const bool atEnd : {false, true}) {
    std::vector<Temporary> steps;
    std::size_t nearest = 0;
    double least = VEXMathInfinite;
    while (steps.size() < MostSteps) {
      VEXBody* current = !steps.empty() ? steps.back() : !reached.empty() ? reached.back() : wire;
      VEXVertex* end = EndOf(current->GetDomain(1), atEnd);
      VEXBody* longer = !end      ? nullptr
                        : isAlong ? _settings.mode == ByCurve ? nullptr : GoOnAlong(current, surface, border, end)
                                  : GoOnAbove(current, surface, border, end);
      if (!longer)
        break;
      steps.push_back(Hold(longer));
      if (const double distance = DistanceTo(border, EndOf(longer->GetDomain(1), atEnd)); distance < least) {
        least = distance;
        nearest = steps.size() - 1;
      }
    }
    const auto isOff = [&](const Temporary& step) {
      return DistanceTo(surface, EndOf(step->GetDomain(1), atEnd)) > _factory->GetResolution();
    };
    const bool isLeft = steps.empty() || (steps.size() > 1 && isOff(steps.end()[-2])); // the last may lie beyond it
    if (!isAlong && isLeft && LiesOn(wire, surface)) { // a bent surface turned away from it
      VEXBody* before = !reached.empty() ? reached.back() : wire;
      if (VEXBody* longer = GoOnAlong(before, surface, border, EndOf(before->GetDomain(1), atEnd))) {
        reached.push_back(Hold(longer));
        continue;
      }
    }
    if (!steps.empty())
      reached.push_back(std::move(steps.size() < MostSteps ? steps.back() : steps[nearest]));
  }
  return reached.empty() ? nullptr : reached.back().Keep();
}

bool VEXKyWireExtension::LiesOn(VEXBody* wire, VEXBody* surface) {
  int diagnostic = 301;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXLayDownOperator> laying(VEXCreateTopLayDown(_factory, nullptr, wire, surface));
    laying->Run();
    diagnostic = laying->GetDiagnostic();
    if (VEXBody* laid = laying->GetResult(); laid && laid != wire)
      _factory->Remove(laid, 1);
  });
  return diagnostic == 302 || diagnostic == 303;
}

/// Along the surface, straight on in its parameters.
VEXBody* VEXKyWireExtension::GoOnAlong(VEXBody* wire, VEXBody* surface, VEXBody* border, VEXVertex* end) {
  return DistanceTo(border, end) > _factory->GetResolution()
             ? TryToMake([&] { return Extrapolate(wire, surface, end, border); })
             : nullptr;
}

/// In space, by about as much as the border is away from the foot of the end.
VEXBody* VEXKyWireExtension::GoOnAbove(VEXBody* wire, VEXBody* surface, VEXBody* border, VEXVertex* end) {
  const Temporary point = NewBody();
  AddPoint(end, point);
  const Temporary foot = Hold(TryToMake([&] {
    const std::unique_ptr<VEXHybProject> projection(
        VEXCreateTopProject(_factory, &_context, point, surface, _settings.direction));
    projection->Run();
    return projection->GetResult();
  }));
  auto* place = foot ? static_cast<VEXVertex*>(GetCells(foot, 0)[1]) : nullptr;
  const double distance = place ? DistanceTo(border, place) : 0;
  if (distance <= Coincidence)
    return nullptr;
  const bool mayCut = _settings.direction || place->GetMathPoint().DistanceTo(end->GetMathPoint()) <= 2 * Coincidence;
  const double along = _settings.mode != ByCurve && mayCut ? MeasureWayToBorder(wire, surface, border, place) : 0;
  return Lengthen(wire, end, std::max({distance, 100 * _factory->GetResolution(), along}));
}

/// How long the way is from the foot of an end to the border, if the wire went on along the surface.
double VEXKyWireExtension::MeasureWayToBorder(VEXBody* wire, VEXBody* surface, VEXBody* border, const VEXVertex* foot) {
  const Temporary onSurface = Hold(_settings.cut(surface, wire));
  for (int i = 1; onSurface && i <= onSurface->GetNumberOfDomains(); ++i)
    for (const bool atEnd : {false, true}) {
      VEXVertex* end = EndOf(onSurface->GetDomain(i), atEnd);
      if (!end || end->GetMathPoint().DistanceTo(foot->GetMathPoint()) > Coincidence)
        continue;
      const Temporary alone = Isolate(onSurface->GetDomain(i));
      const Temporary longer = Hold(GoOnAlong(alone, surface, border, end));
      return longer ? VEXMassProperties3D(longer).GetLength() - VEXMassProperties3D(alone).GetLength() : 0;
    }
  return 0;
}
