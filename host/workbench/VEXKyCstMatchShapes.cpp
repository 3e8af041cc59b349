#include "VEXAnalyticMatchSurface.h"
#include "VEXError.h"
#include "VEXFeatureOf.h"
#include "VEXKyCstMatch.h"
#include "VEXMatchCurve.h"
#include "VEXPartContainer.h"
#include "VEXSpecTransaction.h"
#include "VEXTemporary.h"

/// A border of a surface, from corner to corner.
struct VEXKyCstMatch::Border {
  struct Corner { // 0 low, 1 high, -1 between
    int u, v;
    bool operator==(const Corner&) const = default;
  };
  /// Where a control point lies, counted from 0: away from the border, and along it up to the last one.
  struct Place {
    int across, along, last;
  };
  Place Locate(int i, int j, int nu, int nv) const {
    const auto count = [](int high, int index, int number) { return high ? number - index : index - 1; };
    return from.u == to.u ? Place{count(from.u, i, nu), count(from.v, j, nv), nv - 1}
                          : Place{count(from.v, j, nv), count(from.u, i, nu), nu - 1};
  }
  VEXNurbsSurface* surface;
  VEXSurParam start, end;
  Corner from, to; // the same
};

std::optional<VEXKyCstMatch::Border> VEXKyCstMatch::FindBorder() const {
  const VEXVar<VEXEdge> edge = Find<VEXEdge>(First);
  const VEXVar<VEXFace> face = Find<VEXFace>(SourceSupport);
  auto* surface = face ? dynamic_cast<VEXNurbsSurface*>(face->GetSurface()) : nullptr;
  VEXCrvParam ends[2];
  const VEXPCurve* line = edge && surface ? edge->GetPCurve(face, 0, &ends[0], &ends[1]) : nullptr;
  if (!line)
    return std::nullopt;
  Border border{surface, {}, {}, {}, {}};
  line->EvalParam(ends[0], border.start);
  line->EvalParam(ends[1], border.end);
  VEXSurLimits limits;
  surface->GetLimits(limits);
  double u[2], v[2];
  limits.GetExtremities(u[0], v[0], u[1], v[1]);
  const auto side = [](double at, const double range[2]) {
    const double ratio = (at - range[0]) / (range[1] - range[0]);
    return std::abs(ratio) <= 1e-6 ? 0 : std::abs(ratio - 1) <= 1e-6 ? 1 : -1;
  };
  border.from = {side(border.start.GetU(), u), side(border.start.GetV(), v)};
  border.to = {side(border.end.GetU(), u), side(border.end.GetV(), v)};
  return border;
}

/// The curve whose end is matched; null where that isn't a NURBS curve.
VEXNurbsCurve* VEXKyCstMatch::FindCurve() const {
  const VEXVar<VEXEdge> edge = Find<VEXEdge>(SourceSupport);
  VEXCurve* curve = edge ? edge->GetCurve() : nullptr;
  return curve ? dynamic_cast<VEXNurbsCurve*>(curve->GetReferenceCurve()) : nullptr;
}

VEXGeoFactory& VEXKyCstMatch::Factory() const {
  VEXPartContainer* container = Feature().GetPartContainer();
  if (!container || !container->GetGeoFactory())
    throw VEXError("The constraint is in no document.");
  return *container->GetGeoFactory();
}

namespace {

VEXNurbsSurface* Copy(VEXGeoFactory& factory, const VEXNurbsSurface* like) { return factory.CreateNurbsSurface(like); }
VEXNurbsCurve* Copy(VEXGeoFactory& factory, const VEXNurbsCurve* like) { return factory.CreateNurbsCurve(like); }

bool IsSame(const VEXNurbsSurface& a, const VEXNurbsSurface& b) { return a.IsEqualTo(&b); }
bool IsSame(const VEXNurbsCurve& a, const VEXNurbsCurve& b) {
  if (!(*a.GetKnotVector() == *b.GetKnotVector()))
    return false;
  for (int i = 1; i <= a.GetKnotVector()->GetNumberOfVertices(); ++i) {
    VEXMathPoint p, q;
    a.GetOneControlPoint(i, p);
    b.GetOneControlPoint(i, q);
    if (p.DistanceTo(q) > 1e-6)
      return false;
  }
  return true;
}

/// A copy that is in no factory.
template <class Nurbs> VEXVar<Nurbs> KeepShape(const Nurbs* source) {
  return VEXVar<Nurbs>(static_cast<Nurbs*>(VEXTemporary<Nurbs>(Copy(*source->GetHome(), source))));
}

} // namespace

/// When the constraint is taken back, the source gets the shape that it had before it was matched.
void VEXKyCstMatch::RecordShape() {
  VEXSpecTransaction* step = VEXSpecTransaction::GetCurrent(Feature().GetPartContainer());
  const auto record = [&]<class Nurbs>(Nurbs* source) {
    if (step && source)
      step->Record(*VEXOwnerOf(VEXBaseUnknown_var(Read(First))),
                   [source = VEXVar<Nurbs>(source), former = KeepShape(source)]() mutable {
                     const VEXVar<Nurbs> now = KeepShape<Nurbs>(source);
                     source->Set(former->GetKernel());
                     former = now;
                   });
  };
  const std::optional<Border> border = FindBorder();
  record(border ? border->surface : nullptr);
  record(FindCurve());
}

namespace {

/// Kept with a source: how it was left by the last constraint, and how often somebody else has written it since.
struct LeftByMatches {
  std::uint64_t at = 0;
  int edits = 0;
};

} // namespace

/// What the constraints do to a source doesn't add up: each starts from its shape as somebody else has left it, and
/// lays what it decides on over what the others have decided since.
template <class Nurbs>
void VEXKyCstMatch::Rework(Nurbs* source, const std::function<void(VEXGeoFactory&, Nurbs*)>& match,
                           const std::function<bool(const Nurbs& now, Nurbs& matched)>& keepOthers) {
  VEXGeoFactory& factory = Factory();
  LeftByMatches& left = source->template Keep<LeftByMatches>();
  if (left.at != source->GetChangeCount())
    ++left.edits;
  const auto start = [&] {
    _start = VEXGeometry_var(KeepShape(source));
    _isShared = false;
  };
  if (!(_source == source) || _edits != left.edits)
    start();
  else
    _isShared |= _seen != source->GetChangeCount();
  const auto run = [&] {
    VEXTemporary<Nurbs> trial(Copy(factory, VEXVar<Nurbs>(_start)));
    match(factory, trial);
    return trial;
  };
  VEXTemporary<Nurbs> trial = run();
  if (_isShared && !keepOthers(*source, *trial.operator->())) {
    start();
    trial = run();
  }
  if (!IsSame(*trial.operator->(), *source))
    source->Set(trial->GetKernel());
  _source = source;
  _edits = left.edits;
  _seen = left.at = source->GetChangeCount();
}

namespace {

VEXCrvLimits Ordered(const VEXCrvParam& a, const VEXCrvParam& b) {
  return a < b ? VEXCrvLimits(a, b) : VEXCrvLimits(b, a);
}

VEXAnalyticMatchSurface* MatchWithEdge(VEXGeoFactory& factory, VEXPLine* border, const VEXEdge& target,
                                       const VEXFace* face) {
  VEXCrvParam start, end;
  VEXCurve* curve = target.GetPCurve(face, 0, &start, &end);
  if (!curve) {
    curve = target.GetCurve();
    target.GetParams(start, end);
  }
  return VEXPGMCreateAnalyticMatchSurface(&factory, nullptr, border, curve, Ordered(start, end), 1);
}

} // namespace

void VEXKyCstMatch::MatchBorder() {
  const std::optional<Border> border = FindBorder();
  if (!border)
    throw VEXError("Only a border of a NURBS surface can be matched.");
  const VEXVar<VEXEdge> target = Find<VEXEdge>(Second);
  const VEXVar<VEXFace> targetFace = Find<VEXFace>(target ? TargetSupport : Second);
  auto* plane = targetFace ? dynamic_cast<VEXPlane*>(targetFace->GetSurface()) : nullptr;
  if (!target && !plane)
    throw VEXError("The target of the match is gone.");

  bool isHeldAtStart = false, isHeldAtEnd = false; // the border beside it
  for (const VEXKyCstMatch* other : GetOthers())
    if (const std::optional<Border> held = other->FindBorder(); held && held->surface == border->surface) {
      const auto reaches = [&](const Border::Corner& corner) { return held->from == corner || held->to == corner; };
      isHeldAtStart |= reaches(border->from) && !reaches(border->to);
      isHeldAtEnd |= reaches(border->to) && !reaches(border->from);
    }

  const auto keepOthers = [&](const VEXNurbsSurface& now, VEXNurbsSurface& matched) {
    if (!(*now.GetKnotVectorU() == *matched.GetKnotVectorU()) || !(*now.GetKnotVectorV() == *matched.GetKnotVectorV()))
      return false;
    const int nu = now.GetKnotVectorU()->GetNumberOfVertices(), nv = now.GetKnotVectorV()->GetNumberOfVertices();
    for (int i = 1; i <= nu; ++i)
      for (int j = 1; j <= nv; ++j) {
        const auto [across, along, last] = border->Locate(i, j, nu, nv);
        const bool isHeldBeside = (isHeldAtStart && along == 0) || (isHeldAtEnd && along == last);
        if (VEXMathPoint pole; across > GetLevel() || (across > 0 && isHeldBeside)) {
          now.GetOneControlPoint(i, j, pole);
          matched.SetOneControlPoint(i, j, pole);
        }
      }
    return true;
  };
  const auto match = [&](VEXGeoFactory& factory, VEXNurbsSurface* trial) {
    const VEXTemporary<VEXPLine> line(factory.CreatePLine(trial, border->start, border->end));
    const std::unique_ptr<VEXAnalyticMatchSurface> match(
        target ? MatchWithEdge(factory, line, *target, targetFace)
               : VEXPGMCreateAnalyticMirrorMatch(&factory, line, plane, nullptr, 1));
    match->SetContinuity(GetLevel());
    match->SetOppositeConstraint(1, GetLevelAcross());
    match->SetSideConstraints(isHeldAtStart, isHeldAtEnd);
    match->Run();
  };
  Rework<VEXNurbsSurface>(border->surface, match, keepOthers);
}

void VEXKyCstMatch::MatchEnd() {
  const VEXVar<VEXEdge> edge = Find<VEXEdge>(SourceSupport);
  VEXNurbsCurve* curve = FindCurve();
  const VEXVar<VEXVertex> target = Find<VEXVertex>(Second);
  if (!curve || !target)
    throw VEXError(curve ? "The target of the match is gone." : "Only an end of a NURBS curve can be matched.");
  VEXCrvParam onEdge, end, anchor;
  Find<VEXVertex>(First)->GetParam(edge, onEdge);
  edge->GetCurve()->GetParamOn(curve, onEdge, end);
  const VEXVar<VEXEdge> targetEdge = Find<VEXEdge>(TargetSupport);
  VEXCurve* targetCurve = targetEdge ? target->GetParam(targetEdge, anchor) : nullptr;

  const auto match = [&](VEXGeoFactory& factory, VEXNurbsCurve* trial) {
    const VEXTemporary<VEXPointOnCurve> at(factory.CreatePointOnCurve(trial, trial->CreateParam(end.GetParam())));
    const std::unique_ptr<VEXMatchCurve> match(
        targetCurve ? VEXPGMCreateMatchCurve(&factory, at, trial, targetCurve, anchor, 1)
                    : VEXPGMCreateMatchCurve(&factory, at, trial, target->GetPoint(), 1));
    match->SetMatchedContinuity(std::min(GetLevel(), 2) + 1);
    match->SetFixedContinuity(std::min(GetLevelAcross(), 2) + 1);
    match->Run();
  };
  // All of a curve gives way for one end, so what was done to the other one counts as its shape.
  Rework<VEXNurbsCurve>(curve, match, [](const VEXNurbsCurve&, VEXNurbsCurve&) { return false; });
}
