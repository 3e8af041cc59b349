/*
 * Projects one body onto another, trims two wires to their picked sides and finds the body closest
 * to a point. The operators run inside VEXXHContext::Run or TryToMake, so that a failure ends as a
 * null, a diagnostic or a skipped body. Intermediate bodies sit in Body temporaries, which remove
 * them at the end of their scope; a result outlives its scope through Keep or by not being put
 * into one. Projection and meeting both work in two runs: a second one with another setting
 * follows when the first finds several pieces or a common stretch.
 */
#include "VEXKySplitOper.h"

#include <algorithm>
#include <limits>
#include <memory>

#include "VEXDistanceMin.h"
#include "VEXHybIntersect.h"
#include "VEXHybProject.h"
#include "VEXKyBodyTools.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "VEXTopTrimWire.h"
#include "VEXXHContext.h"

VEXKySplitOper::VEXKySplitOper(VEXGeoFactory* factory, VEXTopData* data) : _factory(factory), _data(data) {}
VEXKySplitOper::~VEXKySplitOper() = default;

namespace {

using Body = VEXTemporary<VEXBody>;

Body MakePointBody(VEXGeoFactory* factory, const VEXMathPoint& at) {
  const VEXTemporary<VEXPoint> point(factory->CreatePoint(at));
  return Body(CreateVertexFromPoint(point), 1);
}

/// What touches is one piece; several pieces come nearest first.
VEXBody* Project(VEXGeoFactory* factory, VEXTopData* data, VEXBody* what, VEXBody* onto,
                 const VEXMathDirection* along) {
  const auto run = [&](VEXHybProjectionContext context) {
    const std::unique_ptr<VEXHybProject> projection(VEXCreateTopProject(factory, data, what, onto, along));
    if (context)
      projection->SetContext(context);
    projection->Run();
    return projection->GetResult();
  };
  VEXBody* result = run(0);
  if (!result || result->GetNumberOfDomains() < 2)
    return result;
  // The first result is removed at the end of this scope, after the second run has made the one
  // that is returned.
  const Body several(result, 1);
  return run(2);
}

double DistanceTo(const VEXDomain* domain, const VEXMathPoint& from) {
  // Cells that are neither vertices nor edges do not count, so a domain without either stays
  // infinitely far away and cannot become the nearest.
  double least = std::numeric_limits<double>::infinity();
  for (int i = 1; i <= domain->GetNumberOfCells(); ++i)
    if (const auto* vertex = dynamic_cast<VEXVertex*>(domain->GetCell(i))) {
      least = std::min(least, vertex->GetMathPoint().DistanceTo(from));
    } else if (const auto* edge = dynamic_cast<VEXEdge*>(domain->GetCell(i))) {
      VEXCrvParam start, end;
      edge->GetParams(start, end);
      VEXDistanceMinPtCrv distance(edge->GetHome(), nullptr, from, edge->GetCurve());
      // An edge may run against its curve, so its parameters are sorted before they serve as
      // limits.
      distance.SetLimits(VEXCrvLimits(std::min(start, end), std::max(start, end)));
      least = std::min(least, distance.GetDistance());
    }
  return least;
}

/// Of equal ones the first stays.
void KeepNearestDomain(VEXBody* body, const VEXMathPoint& to) {
  VEXDomain* nearest = nullptr;
  double least = std::numeric_limits<double>::infinity();
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    if (const double distance = DistanceTo(body->GetDomain(i), to); distance < least) {
      least = distance;
      nearest = body->GetDomain(i);
    }
  // Counting down keeps the indexes still to be visited valid while domains go. Without a nearest
  // domain nothing is removed, so the body is not emptied.
  for (int i = body->GetNumberOfDomains(); nearest && i >= 1; --i)
    if (body->GetDomain(i) != nearest)
      body->RemoveDomain(body->GetDomain(i));
}

VEXEdge* GetOnlyEdge(const VEXBody* body) {
  const VEXDomain* first = body ? body->GetDomain(1) : nullptr;
  return first && first->GetNumberOfCells() == 1 ? dynamic_cast<VEXEdge*>(first->GetCell(1)) : nullptr;
}

/// A wire that lies on a surface like the one it was projected on is taken as it is, on that surface. Null otherwise.
VEXBody* CopyOntoSupportOf(VEXBody* projected, const VEXBody* result, double near) {
  VEXEdge *own = GetOnlyEdge(projected), *made = GetOnlyEdge(result);
  auto* curve = dynamic_cast<VEXPCurve*>(own ? GetFirstCurve(own) : nullptr);
  auto* on = dynamic_cast<VEXPCurve*>(made ? GetFirstCurve(made) : nullptr);
  if (!curve || !on || result->GetNumberOfDomains() != 1)
    return nullptr;
  // Both ends of the result must lie near an end of the original, in whichever direction it runs;
  // otherwise the projection has moved or shortened the wire and a copy would be wrong.
  for (const int end : {0, 1}) {
    const VEXMathPoint point = GetExtremityPosition(made, end);
    if (point.DistanceTo(GetExtremityPosition(own, 0)) > near && point.DistanceTo(GetExtremityPosition(own, 1)) > near)
      return nullptr;
  }
  VEXSurface* support = on->GetSurface();
  if (curve->GetSurface() != support && !AreConfusedSurfaces(curve->GetSurface(), support))
    return nullptr;
  VEXBody* copy = CreateCloneFromBody(projected, nullptr);
  if (auto* moved = dynamic_cast<VEXPCurve*>(copy ? GetFirstCurve(GetOnlyEdge(copy)) : nullptr)) {
    // The clone's surface is noted before SetSurface replaces it, and is removed at the end of the
    // scope, when the curve no longer lies on it. If it is the support itself, nothing may be
    // removed.
    const VEXTemporary<VEXSurface> former(moved->GetSurface() == support ? nullptr : moved->GetSurface());
    moved->SetSurface(support);
  }
  return copy;
}

/// The foot of a point on a wire; where it has none, the nearer end.
VEXMathPoint FindPlaceOn(VEXBody* wire, const VEXMathPoint& point) {
  VEXGeoFactory* factory = wire->GetContainer();
  const Body at = MakePointBody(factory, point);
  // A separate VEXTopData keeps this auxiliary projection out of the caller's data.
  VEXTopData silent;
  const Body foot(Project(factory, &silent, at, wire, nullptr), 1);
  if (const VEXPoint* found = foot ? GetPointFromBody(foot) : nullptr)
    return found->GetMathPoint();
  auto* first = dynamic_cast<VEXWire*>(wire->GetDomain(1));
  const VEXVertex *start = GetExtremity(first, 0), *end = GetExtremity(first, 1);
  if (!start || !end)
    return point;
  const VEXMathPoint ends[] = {start->GetMathPoint(), end->GetMathPoint()};
  // At equal distances the second end wins.
  return ends[ends[1].DistanceTo(point) <= ends[0].DistanceTo(point) ? 1 : 0];
}

} // namespace

VEXBody* VEXKySplitOper::CreateProjectionBodyOnBody(VEXBody* support, VEXBody* projected, VEXMathDirection* along,
                                                    VEXMathPoint& point, int& diagnostic) {
  diagnostic = 1;
  if (!_factory || !support || !projected)
    return nullptr;
  VEXBody* result = nullptr;
  const bool isDone = VEXXHContext::Run([&] {
    Body made(Project(_factory, _data, projected, support, along), 1);
    if (!made)
      return;
    // The projection is made even when a copy will replace it, because its curve tells which
    // surface of the support it landed on. The unused projection then goes with its temporary.
    result = CopyOntoSupportOf(projected, made, _factory->GetResolution());
    if (result) {
      diagnostic = 2;
      return;
    }
    if (made->GetNumberOfDomains() > 1) {
      // For a projected point the pick plays no part: its own position decides which piece stays.
      const VEXPoint* own = DimensionOf(projected) == 0 ? GetPointFromBody(projected) : nullptr;
      KeepNearestDomain(made, own ? own->GetMathPoint() : point);
    }
    result = made.Keep();
  });
  if (!isDone) {
    diagnostic = 107;
    return nullptr;
  }
  // A point result moves the pick exactly onto it, while a wire result moves it to the nearest
  // place on the wire. If that second search fails, the pick keeps its old position.
  if (const VEXPoint* made = result && DimensionOf(result) == 0 ? GetPointFromBody(result) : nullptr)
    point = made->GetMathPoint();
  else if (DimensionOf(result) == 1)
    VEXXHContext::Run([&] { point = FindPlaceOn(result, point); });
  return result;
}

// Two wires

namespace {

/// The points where two wires meet, one a domain; of a common stretch its ends.
VEXBody* Meet(VEXGeoFactory* factory, VEXTopData* data, VEXBody* const wires[2], bool& isStretch) {
  const auto run = [&](int ends) {
    const std::unique_ptr<VEXHybIntersect> meeting(VEXCreateTopIntersect(factory, data, wires[0], wires[1]));
    meeting->SetBoundaryResultMode(ends);
    meeting->Run();
    return meeting->GetResult();
  };
  isStretch = false;
  VEXBody* points = run(0);
  // A domain that is not a point means that the wires share a stretch. Its ends are then fetched
  // by the second run, and the first result is removed.
  for (int i = 1; points && !isStretch && i <= points->GetNumberOfDomains(); ++i)
    isStretch = points->GetDomain(i)->GetDimension() != 0;
  if (!isStretch)
    return points;
  const Body stretch(points, 1);
  return run(1);
}

/// Whether a picked point lies behind the meeting, or between two.
bool IsBehind(VEXTopData* data, const VEXBody* wire, const VEXMathPoint& picked, const VEXMathPoint* meetings,
              int count) {
  // Places are compared as ratios of length along the wire. A ratio that cannot be computed stays
  // 0.
  double at[2] = {}, ratio = 0;
  VEXXHContext::Run([&] {
    for (int i = 0; i < count; ++i)
      VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(wire, data, meetings[i], at[i]);
    VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(wire, data, picked, ratio);
  });
  // The clamp keeps a pick at an end on the side that has some length. With the meeting at ratio 0
  // a pick at 0 counts as 0.001 and lies behind it; with the meeting at 1 a pick at 1 counts as
  // 0.9999 and lies before it.
  if (count == 1)
    return std::clamp(ratio, 0.001, 0.9999) >= at[0];
  // The meetings may come in either order along this wire: with 0.6 and 0.2, a pick at 0.4 lies
  // between them.
  return ratio >= std::min(at[0], at[1]) && ratio <= std::max(at[0], at[1]);
}

} // namespace

VEXBody* VEXKySplitOper::TrimWires(VEXBody* wires[2], VEXMathPoint picked[2], VEXMathPoint meetings[2],
                                   int& numberOfMeetings, unsigned int& diagnostic) {
  numberOfMeetings = 0;
  diagnostic = 1;
  if (!_factory || !wires[0] || !wires[1])
    return nullptr;
  VEXBody* met = nullptr;
  bool isStretch = false;
  VEXXHContext::Run([&] { met = Meet(_factory, _data, wires, isStretch); });
  const Body points(met, 1);
  if (!points) {
    diagnostic = 3;
    return nullptr;
  }
  const int domains = points->GetNumberOfDomains();
  if (domains > 2) {
    diagnostic = 7;
    return nullptr;
  }
  // The ends of a common stretch count as one meeting, and the first of them stands for it.
  const int count = isStretch ? 1 : domains;
  for (int i = 0; i < count; ++i) {
    const VEXDomain* domain = points->GetDomain(i + 1);
    if (domain->GetDimension() != 0) {
      diagnostic = 6;
      return nullptr;
    }
    const auto* vertex = domain->GetNumberOfCells() == 1 ? dynamic_cast<VEXVertex*>(domain->GetCell(1)) : nullptr;
    if (!vertex)
      return nullptr;
    meetings[i] = vertex->GetMathPoint();
  }
  // The count goes out only once the positions are filled in, so after an earlier failure the
  // caller sees 0 meetings.
  numberOfMeetings = count;
  const bool first = IsBehind(_data, wires[0], picked[0], meetings, count),
             second = IsBehind(_data, wires[1], picked[1], meetings, count);
  return TryToMake([&] {
    // The code joins both answers: 1 when both picks lie behind or between, 2 for the second wire
    // alone, 3 for the first alone, 4 for neither.
    const std::unique_ptr<VEXTopTrimWire> trim(
        VEXCreateTopTrimWire(_factory, _data, wires[0], wires[1], second ? (first ? 1 : 2) : (first ? 3 : 4)));
    trim->Run();
    return trim->GetResult();
  });
}

int VEXKySplitOper::GetClosestBody(VEXBody** bodies, int number, VEXMathPoint& point) {
  // Index 0 is also the answer when there is nothing to measure, so it does not prove that a body
  // was found.
  int nearest = 0;
  double least = std::numeric_limits<double>::infinity();
  if (!_factory || !bodies)
    return nearest;
  const Body at = MakePointBody(_factory, point);
  // Each body is measured in a run of its own, so a failure skips that body and the search goes
  // on. Of equally close ones the first stays.
  for (int i = 0; i < number; ++i)
    VEXXHContext::Run([&] {
      if (!bodies[i])
        return;
      const std::unique_ptr<VEXDistanceMinBodyBody> distance(
          VEXCreateDistanceMinTopo(_factory, nullptr, at, bodies[i]));
      if (distance->GetDistance() < least) {
        least = distance->GetDistance();
        nearest = i;
      }
    });
  return nearest;
}
