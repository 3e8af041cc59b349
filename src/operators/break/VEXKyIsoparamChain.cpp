/*
 * Grows a connected chain out of the wires that arrive piece by piece. Start picks one wire and
 * puts the rest of the first piece aside; every Add puts its wires aside too and then moves over
 * whatever touches the chain. Wires of the first piece that touch the start therefore join at the
 * first Add, not before.
 */
#include "VEXKyIsoparamChain.h"

#include "VEXDistanceMin.h"
#include "VEXTemporary.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

double VEXKyIsoparamChain::GetDistance(const VEXDomain* wire, const VEXMathPoint& point) {
  double least = std::numeric_limits<double>::infinity();
  for (int i = 1; i <= wire->GetNumberOfCells(); ++i) {
    const auto* edge = static_cast<const VEXEdge*>(wire->GetCell(i));
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    VEXDistanceMinPtCrv foot(nullptr, nullptr, point, edge->GetCurve());
    // The limits must run upwards, whatever the sense of the edge. A wire without cells keeps the
    // infinite distance.
    foot.SetLimits(start < end ? VEXCrvLimits(start, end) : VEXCrvLimits(end, start));
    least = std::min(least, foot.GetDistance());
  }
  return least;
}

void VEXKyIsoparamChain::Start(const VEXBody* piece, const VEXMathPoint& point) {
  // A closed wire has no end vertices, so its distance to the point counts instead.
  const auto distanceOfEnds = [&point](const VEXDomain* wire) {
    VEXVertex *start = nullptr, *end = nullptr;
    static_cast<const VEXWire*>(wire)->GetExtremities(start, end);
    return start ? std::min(start->GetMathPoint().DistanceTo(point), end->GetMathPoint().DistanceTo(point))
                 : GetDistance(wire, point);
  };
  VEXDomain* first = nullptr;
  for (int i = 1; i <= piece->GetNumberOfDomains() && !first; ++i)
    if (GetDistance(piece->GetDomain(i), point) <= _factory->GetResolution())
      first = piece->GetDomain(i);
  for (int i = 1; i <= piece->GetNumberOfDomains(); ++i)
    _others.emplace_back(piece->GetDomain(i));
  // When a wire passes through the point, the comparison ranks it before the others and treats
  // those as equal.
  const auto start = std::min_element(_others.begin(), _others.end(), [&](VEXDomain* a, VEXDomain* b) {
    return first ? a == first && b != first : distanceOfEnds(a) < distanceOfEnds(b);
  });
  if (start == _others.end())
    return;
  _chain.push_back(*start);
  _others.erase(start);
}

void VEXKyIsoparamChain::Add(const VEXBody* piece) {
  for (int i = 1; i <= piece->GetNumberOfDomains(); ++i)
    _others.emplace_back(piece->GetDomain(i));
  MoveTouchingDomains();
}

/// What joins the chain may touch others in its turn.
void VEXKyIsoparamChain::MoveTouchingDomains() {
  // The chain grows during the loop. With A in the chain and C, B aside, where B touches A and C
  // touches B, the first round moves B and the second, for B, moves C.
  for (std::size_t i = 0; i < _chain.size(); ++i)
    for (std::size_t k = 0; k < _others.size();)
      if (Touch(_chain[i], _others[k])) {
        _chain.push_back(_others[k]);
        _others.erase(_others.begin() + static_cast<std::ptrdiff_t>(k));
      } else {
        ++k;
      }
}

bool VEXKyIsoparamChain::Touch(VEXDomain* a, VEXDomain* b) const {
  const double near = _factory->GetResolution();
  VEXMathBox boxA, boxB;
  a->GetBoundingBox(boxA);
  b->GetBoundingBox(boxB);
  // Wires whose boxes are farther apart than the resolution cannot touch, which saves the costly
  // measurement.
  if (!boxA.IsIntersecting(boxB, near))
    return false;
  bool touch = false;
  VEXXHContext::Run([&] {
    const VEXTemporary<VEXBody> first(_factory->CreateBody(1, "Unknown")), second(_factory->CreateBody(1, "Unknown"));
    first->AddDomain(a, 3);
    second->AddDomain(b, 3);
    const std::unique_ptr<VEXDistanceMinBodyBody> between(VEXCreateDistanceMinTopo(_factory, _data, first, second, 1));
    between->SetPointComputationMode(1);
    between->Run();
    touch = between->GetDistance() <= near;
  });
  return touch;
}

VEXBody* VEXKyIsoparamChain::MakeBody() const {
  VEXBody* body = _factory->CreateBody(1, "Unknown");
  for (VEXDomain* wire : _chain)
    body->AddDomain(wire, 3);
  return body;
}
