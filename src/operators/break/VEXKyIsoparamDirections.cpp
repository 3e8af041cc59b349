/*
 * Decides in which parameter a line runs on a face, and carries that choice over the border to the
 * next face. ChooseRun compares a direction with the two derivatives of a surface;
 * ComputePointParametersOnFace finds where a point lies on a face; TransferDirection combines the
 * place on the next face with the way the piece arrives and derives a new direction. The level
 * selects the rule at nearly every step, so a change to one branch should leave the results of
 * other levels as they are.
 */
#include "VEXKyIsoparamDirections.h"

#include "VEXDistanceMin.h"
#include "VEXKyTopologyServices.h"
#include "VEXProjection.h"
#include "VEXTemporary.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

VEXMathVector Normalized(VEXMathVector v) { return v.Normalize(); }

/// The angle between two lines, whatever their senses.
double AngleOfLines(const VEXMathVector& a, const VEXMathVector& b) {
  // An angle of 170 degrees between the vectors is one of 10 degrees between their lines.
  const double angle = a.GetAngleTo(b);
  return std::min(angle, VEXPI - angle);
}

/// The one of the two that lies farther from the line of another vector.
VEXMathVector ChooseMorePerpendicular(const VEXMathVector& to, const VEXMathVector& a, const VEXMathVector& b) {
  return AngleOfLines(to, a) > AngleOfLines(to, b) ? a : b;
}

// On false the output stays untouched, so a second attempt can follow. If both are parallel to the
// vector, b is given.
bool ChooseOtherIfParallel(const VEXMathVector& a, const VEXMathVector& b, const VEXMathVector& to,
                           VEXMathVector& other) {
  if (!to.IsParallel(a) && !to.IsParallel(b))
    return false;
  other = Normalized(to.IsParallel(a) ? b : a);
  return true;
}

} // namespace

/// Where a piece ends: its tangent, the surface that it comes from and the one it goes on over.
struct VEXKyIsoparamDirections::Arrival {
  VEXMathVector tangent;               // of its curve
  // Arrive leaves this empty; TransferDirection fills it in from the place on the next face.
  std::optional<VEXMathVector> border; // between the two faces
  int isoType = 0;                     // of its line: 1 runs in v, 2 in u, 0 is none of these
  VEXMathVector dU, dV, nextU, nextV;
};

VEXKyIsoparamDirections::Run VEXKyIsoparamDirections::ChooseParameterDirection(const VEXMathVector& direction,
                                                                               VEXMathVector dU, VEXMathVector dV,
                                                                               bool isTransverse,
                                                                               bool isMismatched) const {
  if (_level <= 20) {
    VEXMathVector along = direction;
    // Below level 18 the lengths of the derivatives weigh in. For the direction (0.8, 0.6, 0) with
    // dU (1, 0, 0) and dV (0, 2, 0) the products are 0.8 and 1.2, which gives v; normalized they
    // are 0.8 and 0.6, which gives u.
    if (_level >= 18) {
      along.Normalize();
      dU.Normalize();
      dV.Normalize();
    }
    const double inU = dU * along, inV = dV * along;
    const bool isAlongU = isTransverse ? std::abs(inU) < std::abs(inV) : std::abs(inU) > std::abs(inV);
    const double step = isAlongU ? inU : inV;
    // A slightly negative step does not reverse the run: with a tolerance of 0.001, -0.0004 gives
    // 0.0008 and stays forward, while -0.001 gives 0.002 and reverses.
    return {isAlongU, step < 0 && 2 * std::abs(step) > _factory->GetToleranceObject().GetLengthTolerance()};
  }
  VEXMathVector along = direction, across = direction;
  // Parallel derivatives have no normal, so the direction is then used as it is, for both senses.
  if (!dU.IsParallel(dV)) {
    const VEXMathVector normal = Normalized(dU ^ dV);
    along = direction - normal * (normal * direction);
    // With dU (1, 0, 0), dV (0, 1, 0) and direction (1, 0, 1), along becomes (1, 0, 0) and across
    // (0, -1, 0). In transverse mode the line runs in v and is reversed; on a mismatch across
    // changes its sign and the line runs forward.
    across = (along ^ normal) * (isMismatched ? -1 : 1);
  }
  along.Normalize();
  across.Normalize();
  dU.Normalize();
  dV.Normalize();
  // On equal products the normal mode takes u and the transverse mode v. Up to level 20 a tie
  // gives v in both.
  const bool isAlongU = (std::abs(dU * along) >= std::abs(dV * along)) != isTransverse;
  return {isAlongU, (isAlongU ? dU : dV) * (isTransverse ? across : along) < 0};
}

bool VEXKyIsoparamDirections::IsParallelWithinTolerance(const VEXMathVector& a, const VEXMathVector& b) const {
  return a.IsParallel(b) || AngleOfLines(a, b) < _factory->GetResolution(1);
}

VEXKyIsoparamDirections::Run VEXKyIsoparamDirections::ChooseRun(const VEXMathVector& direction, const VEXMathVector& dU,
                                                                const VEXMathVector& dV, bool isTransverse,
                                                                bool isMismatched) const {
  if (_level >= 16)
    return ChooseParameterDirection(direction, dU, dV, isTransverse, isMismatched);
  if (_level == 15) {
    if (IsParallelWithinTolerance(direction, dU))
      return {!isTransverse};
    if (IsParallelWithinTolerance(direction, dV))
      return {isTransverse};
    // The signs count at level 15. Products of -5 with dU and 1 with dV choose v here, but u
    // below, where the absolute values are compared.
    const double inU = direction * dU, inV = direction * dV;
    return {isTransverse ? inU < inV : inU > inV};
  }
  const double inU = std::abs(direction * dU), inV = std::abs(direction * dV);
  return {isTransverse ? inU < inV : inU > inV};
}

VEXKyIsoparamDirections::Place VEXKyIsoparamDirections::ComputePointParametersOnFace(const VEXPoint* point,
                                                                                     VEXFace* face) const {
  Place place;
  VEXXHContext::Run([&] {
    const VEXTemporary<VEXPoint> copy(_factory->CreatePoint(point->GetMathPoint()));
    const VEXTemporary<VEXBody> vertex(_factory->CreateBody());
    vertex->AddVertex(copy);
    VEXBody* made = nullptr;
    // The face is measured in a body of its own, so that neighbouring faces cannot attract the
    // point.
    if (!CreateBodyFromCell(_factory, face, 0, made, _data))
      return;
    const VEXTemporary<VEXBody> alone(made);
    const std::unique_ptr<VEXDistanceMinBodyBody> between(VEXCreateDistanceMinTopo(_factory, _data, alone, vertex, 1));
    between->SetPointComputationMode(1);
    between->Run();
    // A point farther away than the resolution leaves the place not found, which the caller has to
    // check.
    if (!(between->GetDistance() <= _factory->GetResolution()))
      return;
    VEXPoint *onFace = nullptr, *there = nullptr;
    between->GetPoints(onFace, there);
    const VEXTemporary<VEXPoint> nearest(onFace), unused(there);
    if (const auto* inside = dynamic_cast<const VEXPointOnSurface*>(onFace)) {
      place = {true, inside->GetParam().GetU(), inside->GetParam().GetV()};
      return;
    }
    // A point on the border has no surface parameters of its own. The tangent of the border is
    // kept for the transfer, and the parameters come from a projection onto the surface.
    if (const auto* onBorder = dynamic_cast<const VEXPointOnCurve*>(onFace))
      place.border = onBorder->GetCurve()->EvalFirstDeriv(onBorder->GetParam());
    VEXSurface* surface = face->GetSurface();
    VEXSurLimits limits;
    if (_level < 20)
      surface->GetLimits(limits);
    else
      face->GetLimits(limits);
    const std::unique_ptr<VEXProjection> feet(
        VEXCreateProjection(_factory, _data->GetSoftwareConfiguration(), onFace, surface, nullptr, 1));
    feet->SetLimits(limits);
    feet->Run();
    // Negative means that no foot has been taken yet. For feet at distances 0.3, 0.1 and 0.2,
    // levels below 7 keep the first and later ones the second.
    double least = -1;
    for (int i = 1; i <= feet->GetNumberOfSolutions(); ++i) {
      VEXSurParam foot;
      feet->GetParam(i, foot);
      const double distance = surface->EvalPoint(foot).DistanceTo(onFace->GetMathPoint());
      if (least >= 0 && (_level < 7 || distance >= least))
        continue;
      least = distance;
      place = {true, foot.GetU(), foot.GetV(), place.border};
    }
  });
  return place;
}

/// The curve of an edge on the surface that it comes from, not the one that it has on the next.
const VEXPCurve* VEXKyIsoparamDirections::ChooseLeaf(VEXEdgeCurve* curve, const VEXSurface* next) const {
  VEXEdgeCurveIterator leaves(curve);
  leaves.SetLeafScan(1);
  const auto* first = dynamic_cast<const VEXPCurve*>(leaves.Next());
  // From level 11 on a first curve that lies on the next surface is passed over for the second. If
  // there is no second, level 13 and later return to the first, while 11 and 12 give null and the
  // transfer fails.
  if (_level < 11 || !first || first->GetSurface() != next)
    return first;
  const VEXCurve* second = leaves.Next();
  return second || _level < 13 ? dynamic_cast<const VEXPCurve*>(second) : first;
}

// The edges must not be empty, which TransferDirection makes sure of. The tangent follows the
// sense of the curve, and the derivatives are those of the surface that the piece comes from.
std::optional<VEXKyIsoparamDirections::Arrival>
VEXKyIsoparamDirections::Arrive(VEXVertex* end, const std::vector<VEXEdge*>& edges, VEXFace* next) const {
  Arrival arrival;
  VEXCrvParam at, on;
  auto* curve = static_cast<VEXEdgeCurve*>(end->GetParam(edges.front(), at));
  const VEXPCurve* leaf = curve ? ChooseLeaf(curve, next->GetSurface()) : nullptr;
  if (!leaf || !curve->GetParamOn(leaf, at, on))
    return std::nullopt;
  arrival.tangent = curve->EvalFirstDeriv(at);
  if (dynamic_cast<const VEXPLine*>(leaf))
    arrival.isoType = leaf->GetIsoType();
  VEXSurParam place;
  leaf->EvalParam(on, place);
  leaf->GetSurface()->EvalFirstDeriv(place, arrival.dU, arrival.dV);
  return arrival;
}

// On E_FAIL the direction is untouched, but the place may already have been overwritten. What the
// direction held before plays no part in the result.
HRESULT VEXKyIsoparamDirections::TransferDirection(VEXVertex* end, VEXFace* next, VEXBody* piece, Place& place,
                                                   VEXMathVector& direction) const {
  if (!end || !next || !piece)
    return E_FAIL;
  VEXListPtrVEXCell cells;
  piece->GetAllCells(cells, 1);
  std::vector<VEXEdge*> edges; // that end there
  for (VEXCell* cell : cells)
    if (auto* edge = static_cast<VEXEdge*>(cell); end->GetSide(edge) != 0)
      edges.push_back(edge);
  const VEXPoint* point = edges.empty() ? nullptr
                          : _level < 12 ? end->GetPoint()
                                        : end->GetPointOnEdge(edges.back(), end->GetSide(edges.back()));
  if (!point)
    return E_FAIL;
  place = ComputePointParametersOnFace(point, next);
  // Below level 6 the nearest place on the whole surface replaces the one on the face and counts
  // as found, even if the point lies off the face. The border is kept.
  if (_level < 6)
    VEXXHContext::Run([&] {
      const std::unique_ptr<VEXDistanceMinPtSur> foot(
          VEXCreateDistanceMin(_factory, _data->GetSoftwareConfiguration(), point, next->GetSurface(), 1, 0));
      place = {true, foot->GetParam().GetU(), foot->GetParam().GetV(), place.border};
    });
  std::optional<Arrival> arrival = Arrive(end, edges, next);
  if (!arrival || !place.isFound)
    return E_FAIL;
  arrival->border = place.border;
  next->GetSurface()->EvalFirstDeriv(next->GetSurface()->CreateParam(place.u, place.v), arrival->nextU, arrival->nextV);
  if (_level >= 19)
    TransferAtLevel19(*arrival, direction);
  else if (_level >= 17)
    TransferByDerivatives(*arrival, direction);
  else
    TransferBelowLevel17(*arrival, direction);
  return S_OK;
}

/// The line goes on in the parameter that crosses the border, with the sense of the piece.
void VEXKyIsoparamDirections::TransferAtLevel19(const Arrival& from, VEXMathVector& direction) const {
  // A line that runs in u is crossed by dV, one in v by dU. For other curves the derivative
  // farther from the tangent stands in.
  const VEXMathVector across =
      Normalized(from.isoType == 2   ? from.dV
                 : from.isoType == 1 ? from.dU
                                     : ChooseMorePerpendicular(from.tangent, from.dU, from.dV));
  // The crossing derivative is tried first, then the border, then the closest match. With tangent
  // (1, 0, 0), across (0, 1, 0), nextU (0, 2, 0) and nextV (-3, 0, 0), nextU is parallel to
  // across, so nextV is taken as (-1, 0, 0) and turned to (1, 0, 0) below.
  if (!ChooseOtherIfParallel(from.nextU, from.nextV, across, direction) &&
      !(from.border && ChooseOtherIfParallel(from.nextU, from.nextV, *from.border, direction)))
    direction = Normalized(ChooseMorePerpendicular(across, from.nextU, from.nextV));
  if (direction.GetAngleTo(from.tangent) > direction.GetAngleTo(-from.tangent))
    direction = -direction;
}

// Looks for the derivative of the next surface that continues the crossing one and takes the
// other. The sign is that of the crossing pair, not of the tangent: for dV (0, 1, 0), nextU (0,
// -1, 0) and nextV (1, 0, 0) the crossing pair is opposed, and the direction becomes (-1, 0, 0).
void VEXKyIsoparamDirections::TransferByDerivatives(const Arrival& from, VEXMathVector& direction) const {
  const VEXMathVector dU = Normalized(from.dU), dV = Normalized(from.dV);
  const bool takesV = from.isoType == 2 || (from.isoType != 1 && from.tangent * dU > from.tangent * dV);
  const Run run = ChooseParameterDirection(takesV ? dV : dU, from.nextU, from.nextV, false, false);
  direction = Normalized((run.isAlongU ? from.nextV : from.nextU) * (run.isReversed ? -1 : 1)); // across what crosses
}

void VEXKyIsoparamDirections::TransferBelowLevel17(const Arrival& from, VEXMathVector& direction) const {
  if (_level == 16) {
    // Level 16 compares the tangent itself, so the derivative closest to it is taken, turned to
    // its sense.
    const Run run = ChooseParameterDirection(Normalized(from.tangent), from.nextU, from.nextV, false, false);
    direction = Normalized((run.isAlongU ? from.nextU : from.nextV) * (run.isReversed ? -1 : 1));
    return;
  }
  // Below 15 the direction lies across the line, and the next face is entered in transverse mode.
  VEXMathVector carried;
  if (from.isoType == 1 || from.isoType == 2) {
    // At level 15 a line in u carries dU, the derivative along it; below that it carries dV, the
    // one across. For a line in v the two change places.
    carried = Normalized((from.isoType == 2) == (_level >= 15) ? from.dU : from.dV);
  } else {
    const VEXMathVector dU = _level >= 10 ? Normalized(from.dU) : from.dU,
                        dV = _level >= 10 ? Normalized(from.dV) : from.dV;
    carried = Normalized(std::abs(dU * from.tangent) <= std::abs(dV * from.tangent) ? dU : dV);
  }
  const auto fits = [&](const VEXMathVector& v) {
    return _level < 15 ? v.IsParallel(from.nextU) || v.IsParallel(from.nextV)
                       : IsParallelWithinTolerance(v, from.nextU) || IsParallelWithinTolerance(v, from.nextV);
  };
  // Below level 15 the border is the second candidate if it is known, else the tangent. A
  // candidate fits when it is parallel to a derivative of the next surface, and the carried one
  // goes first.
  const VEXMathVector second = _level < 15 && from.border ? *from.border : from.tangent;
  if (fits(carried) || fits(second)) {
    direction = fits(carried) ? carried : Normalized(second);
    return;
  }
  const VEXMathVector nextU = Normalized(from.nextU), nextV = Normalized(from.nextV);
  const double inU = carried * nextU, inV = carried * nextV;
  // Nothing fits, so the closer derivative is taken with its own sense. Products of -0.9 and 0.3
  // give nextU below level 15, but nextV at 15, where the sign counts.
  direction = (_level < 15 ? std::abs(inU) > std::abs(inV) : inU > inV) ? nextU : nextV;
}
