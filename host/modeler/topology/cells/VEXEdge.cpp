/*
 * Implements an edge: a range of parameters on a curve between two vertices, with a sense that
 * tells whether it runs along that curve or against it. The curve gathers members, among them
 * curves on the surfaces of faces, all limited to the same range. GetCurve first lets FollowKnots
 * carry the range over to changed knots, so a method must ask for the curve before it reads the
 * range. The vertices list their edges in return, and Enter, Leave, SetMembers and SetEnds keep
 * the use counts in step.
 */
#include "VEXBody.h"

#include <algorithm>

#include "VEXCurveLength.h"
#include "VEXKernel.h"
#include "VEXMargins.h"
#include "VEXNurbs.h"
#include "VEXPartTolerance.h"

VEXEdge::VEXEdge(VEXVertex* atLow, VEXVertex* atHigh, double low, double high, short sense) : _sense(sense) {
  _ends[0].vertex = atLow;
  _ends[0].param = low;
  _ends[1].vertex = atHigh;
  _ends[1].param = high;
  // A closed edge has the same vertex at both ends and is entered in its list once.
  for (VEXVertex* vertex : {atLow, atHigh})
    if (vertex && !std::count(vertex->_edges.begin(), vertex->_edges.end(), this))
      vertex->_edges.push_back(this);
}

VEXEdge::~VEXEdge() {
  for (End& end : _ends)
    if (end.vertex)
      std::erase(end.vertex->_edges, this);
}

void VEXEdge::SetMembers(const VEXListPtrVEXCurve& members, std::vector<const VEXCurve*> passedBackwards) {
  std::vector<VEXCrvLimits> limits;
  VEXRawCollint senses;
  for (int i = 1; i <= members.Size(); ++i) {
    // Each member gets the range of the edge, so one parameter must mean the same place on all of
    // them.
    limits.emplace_back(VEXCrvParam(_ends[0].param, 0, 0), VEXCrvParam(_ends[1].param, 0, 0));
    senses.Append(1);
  }
  const bool first = !_curve;
  if (first) {
    _curve = VEXVar<VEXSimCurve>::Take(new VEXSimCurve);
    if (VEXGeoFactory* home = GetHome())
      home->Adopt(_curve);
  }
  _curve->SetCurves(members, limits.data(), senses);
  // An edge that entered its container without a curve could not count this use in Enter, so it is
  // made up for here; Leave takes it back.
  if (first && GetContainer())
    _curve->AddUse();
  _passedBackwards = std::move(passedBackwards);
  // The next FollowKnots takes the knots of the new members as its starting point.
  _knots.reset();
}

bool VEXEdge::IsPassedBackwards(const VEXCurve* member) const {
  return std::count(_passedBackwards.begin(), _passedBackwards.end(), member) > 0;
}

VEXPCurve* VEXEdge::FindCurve(const VEXSurface* surface, bool isPassedForwards) const {
  std::vector<VEXPCurve*> found;
  const VEXEdgeCurve* curve = GetCurve();
  for (VEXCurve* member = curve ? curve->GetNext() : nullptr; member; member = curve->GetNext(member))
    if (auto* on = dynamic_cast<VEXPCurve*>(member); on && on->GetSurface() == surface)
      found.push_back(on);
  // A single curve serves both directions, whatever was asked for.
  if (found.size() < 2)
    return found.empty() ? nullptr : found[0];
  // Where an edge passes a face twice, one of two curves is chosen. If only the first is passed
  // backwards, forwards gives index 1 and backwards 0; in the other cases forwards gives 0 and
  // backwards 1.
  const bool firstIsBackwards = IsPassedBackwards(found[0]) && !IsPassedBackwards(found[1]);
  return found[isPassedForwards == firstIsBackwards];
}

namespace {

/// Cut back to what an edge shows of it, or put back with the margins that it hides, a curve has its points where they
/// were.
bool KeepsParameters(const VEXCurve* curve, const std::pair<double, double>& whole, double low, double high) {
  const double near = 1e-9 * (whole.second - whole.first);
  if (std::abs(low - whole.first) <= near && std::abs(high - whole.second) <= near)
    return true;
  const auto hidesTheRest = [&](const auto* nurbs) {
    VEXCrvLimits initial;
    if (!VEXHidesMargins(nurbs))
      return false;
    nurbs->GetInitialLimits(initial);
    return initial.GetLow().GetParam() <= low + near && initial.GetHigh().GetParam() >= high - near;
  };
  return hidesTheRest(dynamic_cast<const VEXNurbsCurve*>(curve)) || hidesTheRest(dynamic_cast<const VEXPNurbs*>(curve));
}

} // namespace

/// An edge stands on a curve that was written again on other knots: it keeps its part of it.
void VEXEdge::FollowKnots() const {
  const VEXKnotVector* knots = _curve ? _curve->GetKnotVector() : nullptr;
  // With more than one member the range stays, as new knots on one of them say nothing about the
  // others.
  if (!knots || _curve->GetNext(_curve->GetNext()))
    return;
  const std::pair now(knots->GetKnots().front(), knots->GetKnots().back());
  // On the first call there is nothing to compare with: the present knots are stored and the range
  // stays.
  const std::pair before = _knots.value_or(now);
  _knots = now;
  if (before == now || KeepsParameters(_curve->GetNext(), now, _ends[0].param, _ends[1].param))
    return;
  const auto follow = [&](double t) {
    // The range keeps its share of the knots: when 0 to 1 became 0 to 10, a part from 0.2 to 0.5
    // becomes 2 to 5.
    return now.first + (t - before.first) / (before.second - before.first) * (now.second - now.first);
  };
  const_cast<VEXEdge*>(this)->SetRange(follow(_ends[0].param), follow(_ends[1].param));
  VEXListPtrVEXCurve members;
  members.Append(_curve->GetNext());
  const_cast<VEXEdge*>(this)->SetMembers(members);
  // Both calls above forget the knots, so they are stored again.
  _knots = now;
}

VEXEdgeCurve* VEXEdge::GetCurve(short* sense) const {
  FollowKnots();
  if (sense)
    *sense = _sense;
  return _curve;
}

void VEXEdge::GetParams(VEXCrvParam& start, VEXCrvParam& end) const {
  // This may move the range in _ends, so it has to come before the ends are read.
  const VEXEdgeCurve* curve = GetCurve();
  const auto param = [curve](const End& at) {
    return curve ? curve->CreateParam(at.param) : VEXCrvParam(at.param, 1, 0);
  };
  start = param(GetEnd(1));
  end = param(GetEnd(-1));
}

void VEXEdge::SetRange(double low, double high) {
  _ends[0].param = low;
  _ends[1].param = high;
  // The new range refers to the knots as they are now and must not be converted from earlier ones.
  _knots.reset();
  Change();
}

double VEXEdge::GetLength() const {
  const VEXEdgeCurve* curve = GetCurve();
  return curve ? VEXLengthBetween(*VEXAdaptor(curve), _ends[0].param, _ends[1].param) : 0;
}

VEXMathVector VEXEdge::GetTangent(const VEXCrvParam& param) const {
  const VEXEdgeCurve* curve = GetCurve();
  // The derivative follows the curve; the sense turns it into the direction of the edge.
  return curve ? curve->EvalFirstDeriv(param) * _sense : VEXMathVector();
}

short VEXEdge::GetSide(const VEXFace* face) const {
  for (const VEXDomain* domain : _domains)
    if (face && domain->GetOwner() == face)
      return domain->GetCellOrientation(this);
  return 0;
}

namespace {

bool Passes(const VEXEdge& edge, const VEXFace* face, short side) {
  // Each pass is looked at by itself, since an edge can occur twice in the domains of a face, once
  // on either side.
  for (const VEXDomain* domain : edge.GetDomains())
    for (int i = 1; domain->GetOwner() == face && i <= domain->GetNumberOfCells(); ++i)
      if (domain->GetCell(i) == &edge && domain->GetCellOrientation(i) == side)
        return true;
  return false;
}

} // namespace

VEXPCurve* VEXEdge::GetPCurve(const VEXFace* face, short side, VEXCrvParam* start, VEXCrvParam* end) const {
  const short first = GetSide(face);
  if (first == 0)
    return nullptr;
  // A side on which the edge does not pass falls back to the one that GetSide found. Side and
  // sense together give the direction along the curve: -1 and -1 mean forwards, -1 and 1
  // backwards.
  const bool isForwards = (Passes(*this, face, side) ? side : first) * _sense > 0;
  VEXPCurve* found = FindCurve(face->GetSurface(), isForwards);
  if (!found)
    return nullptr;
  if (start)
    *start = found->CreateParam(GetEnd(1).param);
  if (end)
    *end = found->CreateParam(GetEnd(-1).param);
  return found;
}

void VEXEdge::SetPCurve(VEXFace* face, VEXPCurve* curve, short side) {
  VEXListPtrVEXCurve members;
  VEXPCurve* old = GetPCurve(face, side);
  // The new curve takes the position of the old one. If there was none, nothing matches here and
  // it is appended below.
  for (VEXCurve* member = _curve ? _curve->GetNext() : nullptr; member; member = _curve->GetNext(member))
    members.Append(member == old ? curve : member);
  if (!members.Locate(curve))
    members.Append(curve);
  // The new curve inherits the direction in which the old one was passed, so FindCurve goes on
  // choosing it for the same side.
  std::vector<const VEXCurve*> backwards = _passedBackwards;
  std::replace(backwards.begin(), backwards.end(), static_cast<const VEXCurve*>(old),
               static_cast<const VEXCurve*>(curve));
  // Holds the old curve while SetMembers lets go of it.
  const VEXCurve_var kept(old);
  SetMembers(members, std::move(backwards));
  Change();
}

/// Exchanges vertices; those that nothing else uses leave.
void VEXEdge::SetEnds(VEXVertex* atLow, VEXVertex* atHigh) {
  const VEXVertex_var former[] = {_ends[0].vertex, _ends[1].vertex}, now[] = {atLow, atHigh};
  for (int i = 0; i < 2; ++i) {
    // New vertices are counted before former ones are released, so a vertex that stays never drops
    // to no use in between. Counting goes by end, as in Enter: a closed edge uses its vertex
    // twice.
    if (GetContainer())
      now[i]->AddUse();
    std::erase(former[i]->_edges, this);
    // The parameter stays, while the other two fields belonged to the former vertex and are
    // emptied.
    _ends[i] = {now[i], _ends[i].param, nullptr, 0};
  }
  for (VEXVertex* vertex : now)
    if (!std::count(vertex->_edges.begin(), vertex->_edges.end(), this))
      vertex->_edges.push_back(this);
  for (int i = 0; i < 2; ++i)
    if (former[i] != now[i]) { // both have other edges than before
      former[i]->Change();
      now[i]->Change();
    }
  for (VEXVertex* vertex : former)
    if (GetContainer())
      vertex->RemoveUse();
}

void VEXEdge::SetCurve(VEXCurve* curve, short sense, VEXVertex* start, VEXVertex* end) {
  _sense = sense;
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  double low, high;
  limits.GetExtremities(low, high);
  // The ends are ordered by parameter and not by direction: with sense -1 on a curve from 0 to 10,
  // the end vertex stands at 0 and the start vertex at 10.
  SetEnds(sense > 0 ? start : end, sense > 0 ? end : start);
  _ends[0].param = low;
  _ends[1].param = high;
  VEXListPtrVEXCurve members;
  members.Append(curve);
  // This replaces all members, so curves on faces are gone as well and have to be set again with
  // SetPCurve.
  SetMembers(members);
  Change();
}

void VEXEdge::GetBox(const VEXFace* face, VEXSurLimits& box) const {
  VEXPCurve* curve = GetPCurve(face);
  if (!curve)
    throw VEXError("This edge has no curve on that face");
  VEXCrvLimits before;
  curve->GetLimits(before);
  // The box is taken over the range of the edge alone; afterwards the curve gets its own limits
  // back.
  curve->SetLimits(VEXCrvLimits(curve->CreateParam(_ends[0].param), curve->CreateParam(_ends[1].param)));
  curve->GetBox(box);
  curve->SetLimits(before);
}

int VEXEdge::GetContinuity(const VEXEdge* other, const VEXVertex* vertex, double angle) const {
  // 0 means that the edges do not meet at this vertex, 1 that they meet at an angle, 2 that one
  // continues the other within the given angle.
  if (!other || !vertex || vertex->GetSide(this) == 0 || vertex->GetSide(other) == 0)
    return 0;
  for (const VEXEdge* edge : {this, other}) // a tip has no direction
    if (edge->GetStartVertex() == edge->GetEndVertex() && edge->GetLength() <= VEXToleranceOf(this).GetResolution())
      return 1;
  VEXCrvParam here, there;
  vertex->GetParam(this, here);
  vertex->GetParam(other, there);
  // Away from the vertex on either side: straight on when they are opposite.
  const VEXMathVector away = GetTangent(here) * vertex->GetSide(this),
                      on = other->GetTangent(there) * vertex->GetSide(other);
  return (-away).GetAngleTo(on) <= angle ? 2 : 1;
}

void VEXEdge::GetCentre(VEXMathPoint& point) const {
  const VEXEdgeCurve* curve = GetCurve();
  if (!curve)
    throw VEXError("This edge has no curve");
  // The middle of the parameters, not of the length: a range from 2 to 6 is evaluated at 4.
  point = curve->EvalPoint({(_ends[0].param + _ends[1].param) / 2, 0, 0});
}

void VEXEdge::GetBoundingBox(VEXMathBox& box) const {
  const VEXEdgeCurve* curve = GetCurve();
  if (!curve)
    throw VEXError("This edge has no curve");
  box = Derive<VEXMathBox>([&] {
    VEXMathBox made;
    curve->GetBoundingBox(VEXCrvLimits({_ends[0].param, 0, 0}, {_ends[1].param, 0, 0}), made);
    return std::make_shared<const VEXMathBox>(made);
  });
}

std::uint64_t VEXEdge::GetChangeCount() const {
  // A change of the curve counts as a change of the edge, so results kept under an older count are
  // seen to be outdated.
  return _curve ? std::max(VEXGeometry::GetChangeCount(), _curve->GetChangeCount()) : VEXGeometry::GetChangeCount();
}

std::vector<VEXCellIterator::Entry> VEXEdge::GetBorders() const {
  std::vector<VEXCellIterator::Entry> borders = {{GetStartVertex(), nullptr}};
  // A closed edge has one border, not the same vertex twice.
  if (GetEndVertex() != GetStartVertex())
    borders.push_back({GetEndVertex(), nullptr});
  return borders;
}

void VEXEdge::Enter() {
  if (_curve)
    _curve->AddUse();
  // Uses are counted by end, so a closed edge adds two to its vertex; Leave goes through the ends
  // in the same way.
  for (End& end : _ends)
    end.vertex->AddUse();
}

void VEXEdge::Leave(int mode, VEXHDKJournalList* journal) {
  if (_curve)
    _curve->RemoveUse(mode, journal);
  for (End& end : _ends)
    end.vertex->LoseUser(mode, journal);
}
