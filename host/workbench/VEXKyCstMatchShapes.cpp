#include "VEXAnalyticMatchSurface.h"
#include "VEXError.h"
#include "VEXFeatureOf.h"
#include "VEXKyCstMatch.h"
#include "VEXMatchCurve.h"
#include "VEXPartContainer.h"
#include "VEXSpecTransaction.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

/// A border of a surface, from corner to corner.
struct VEXKyCstMatch::Border {
  struct Corner { // 0 low, 1 high, -1 between
    int u, v;
    bool operator==(const Corner&) const = default;
  };
  bool Reaches(const Corner& corner) const { return from == corner || to == corner; }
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

VEXGeometry* VEXKyCstMatch::FindSource() const {
  const std::optional<Border> border = FindBorder();
  return border ? border->surface : static_cast<VEXGeometry*>(FindCurve());
}

VEXGeoFactory& VEXKyCstMatch::Factory() const {
  VEXPartContainer* container = Feature().GetPartContainer();
  if (!container || !container->GetGeoFactory())
    throw VEXError("The constraint is in no document.");
  return *container->GetGeoFactory();
}

/// When the constraint is taken back, the source gets the shape that it had before it was matched. It may have been
/// built anew meanwhile.
void VEXKyCstMatch::RecordShape() {
  VEXSpecTransaction* step = VEXSpecTransaction::GetCurrent(Feature().GetPartContainer());
  const auto record = [&]<class Nurbs>(const Nurbs* source) {
    if (step && source)
      step->Record(
          *VEXOwnerOf(VEXBaseUnknown_var(Read(First))),
          [this, kept = VEXSpecObject_var(&Feature()), former = VEXKyCstMatchedShape<Nurbs>::Copy(*source)]() mutable {
            auto* now = dynamic_cast<Nurbs*>(FindSource());
            if (!now)
              return;
            const VEXVar<Nurbs> shape = VEXKyCstMatchedShape<Nurbs>::Copy(*now);
            now->Set(former->GetKernel());
            former = shape;
          });
  };
  record(dynamic_cast<VEXNurbsSurface*>(FindSource()));
  record(dynamic_cast<VEXNurbsCurve*>(FindSource()));
}

void VEXKyCstMatch::MatchSource() {
  if (const std::optional<Border> border = FindBorder(); border)
    Rework(border->surface);
  else if (VEXNurbsCurve* curve = FindCurve(); curve)
    Rework(curve);
  else
    throw VEXError(Find<VEXEdge>(First) ? "Only a border of a NURBS surface can be matched."
                                        : "Only an end of a NURBS curve can be matched.");
}

namespace {

template <class Nurbs> bool AddSums(const VEXGeometry* shape, std::vector<double>& numbers) {
  const auto* nurbs = dynamic_cast<const Nurbs*>(shape);
  if (!nurbs)
    return false;
  const auto& sums = nurbs->template Derive<VEXKyCstMatchSums>(
      [nurbs] { return std::make_shared<VEXKyCstMatchSums>(VEXKySumUp(*nurbs)); });
  numbers.insert(numbers.end(), sums.begin(), sums.end());
  return true;
}

/// Numbers that are the same again when an undo has brought the cell back.
void AddNumbersOf(const VEXCell& cell, std::vector<double>& numbers) {
  const auto* edge = dynamic_cast<const VEXEdge*>(&cell);
  VEXEdgeCurve* curve = edge ? edge->GetCurve() : nullptr;
  const VEXGeometry* shape = curve ? curve->GetReferenceCurve() : cell.GetGeometry();
  if (const auto* on = dynamic_cast<const VEXPCurve*>(shape); on) {
    numbers.push_back(static_cast<double>(on->VEXGeometry::GetChangeCount())); // its own
    shape = on->GetSurface();
  }
  if (!AddSums<VEXNurbsSurface>(shape, numbers) && !AddSums<VEXNurbsCurve>(shape, numbers))
    numbers.push_back(static_cast<double>(cell.GetChangeCount()));
  VEXCrvParam start, end;
  if (curve)
    edge->GetParams(start, end);
  constexpr int n = 8;
  for (int i = 0; curve && i <= n; ++i) {
    const double at = start.GetParam() + (end.GetParam() - start.GetParam()) * i / n;
    const VEXMathPoint point = curve->EvalPoint(curve->CreateParam(at));
    numbers.insert(numbers.end(), {point.x, point.y, point.z});
  }
}

} // namespace

/// Where other constraints come and go, all counts that an undo can bring back; else the stamps of the target will do.
VEXKyCstMatchSeen VEXKyCstMatch::See(bool isShared) const {
  VEXKyCstMatchSeen seen{_number, {}};
  for (const char* attribute : {Second, TargetSupport})
    if (const VEXVar<VEXCell> cell = Find<VEXCell>(attribute); cell && isShared)
      AddNumbersOf(*cell.operator->(), seen.target);
    else if (cell)
      seen.target.push_back(static_cast<double>(cell->GetChangeCount()));
  if (!isShared)
    seen.target.push_back(VEXOwnerOf(VEXBaseUnknown_var(Read(Second)))->GetUpdateStamp());
  return seen;
}

/// Another constraint that cannot be kept is left out, and tells of it when it is updated itself.
template <class Nurbs> void VEXKyCstMatch::Rework(Nurbs* source) {
  auto& shape = source->template Keep<VEXKyCstMatchedShape<Nurbs>>();
  Matches holders = GetHolders(source);
  const auto seeAll = [](const Matches& matches, bool isShared) {
    std::vector<VEXKyCstMatchSeen> seen;
    for (const VEXKyCstMatch* match : matches)
      seen.push_back(match->See(isShared));
    return seen;
  };
  shape.Follow(*source);
  const bool isShared = holders.size() > 1 || shape.IsShared();
  std::erase_if(holders,
                [&](const VEXKyCstMatch* match) { return match != this && shape.HasRefused(match->See(isShared)); });
  Matches able = holders;
  std::erase_if(able, [](const VEXKyCstMatch* match) { return match->IsPassedOver(); });
  const auto see = [&](const Matches& matches) { return seeAll(matches, isShared); };
  for (;;) {
    Matches running = able;
    std::erase_if(running, [&](const VEXKyCstMatch* match) {
      return std::any_of(able.begin(), able.end(), [&](const auto* other) { return match->IsReplacedBy(other); });
    });
    const std::vector<VEXKyCstMatchSeen> seen = see(running);
    if (shape.IsMadeBy(seen))
      return;
    const VEXVar<Nurbs> trial = shape.Copy(*shape.GetStartFor(see(able), *source));
    const VEXKyCstMatch* failed = nullptr;
    const auto pass = [&](const VEXError&) {
      if (failed == this)
        throw;
    };
    if (shape.IsStartMadeBy(seen) || VEXXHContext::Run([&] { MatchTogether(running, holders, trial, failed); }, pass))
      return shape.Write(seen, *trial.operator->(), *source);
    shape.Refuse(failed->See(isShared));
    std::erase(holders, failed);
    std::erase(able, failed);
  }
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

void VEXKyCstMatch::MatchTogether(const Matches& running, const Matches& holders, VEXNurbsSurface* trial,
                                  const VEXKyCstMatch*& failed) {
  std::vector<std::unique_ptr<VEXAnalyticMatchSurface>> owned;
  std::vector<VEXMatchSurface*> matches;
  for (const VEXKyCstMatch* match : running) {
    failed = match;
    matches.push_back(owned.emplace_back(match->MakeMatch(trial, holders)).get());
  }
  std::size_t atFault = 0;
  const auto tell = [&](const VEXError&) {
    failed = running[atFault];
    throw;
  };
  VEXXHContext::Run([&] { VEXMatchSurface::RunTogether(matches, atFault); }, tell);
}

std::unique_ptr<VEXAnalyticMatchSurface> VEXKyCstMatch::MakeMatch(VEXNurbsSurface* trial,
                                                                  const Matches& holders) const {
  const std::optional<Border> border = FindBorder();
  const VEXVar<VEXEdge> target = Find<VEXEdge>(Second);
  const VEXVar<VEXFace> targetFace = Find<VEXFace>(target ? TargetSupport : Second);
  auto* plane = targetFace ? dynamic_cast<VEXPlane*>(targetFace->GetSurface()) : nullptr;
  if (!target && !plane)
    throw VEXError("The target of the match is gone.");

  VEXGeoFactory& factory = Factory();
  const VEXTemporary<VEXPLine> line(factory.CreatePLine(trial, border->start, border->end));
  std::unique_ptr<VEXAnalyticMatchSurface> match(
      target ? MatchWithEdge(factory, line, *target, targetFace)
             : VEXPGMCreateAnalyticMirrorMatch(&factory, line, plane, nullptr, 1));
  match->SetContinuity(GetLevel());
  match->SetTangencyVariant(1); // what is tangent already stays as it is
  for (const VEXKyCstMatch* other : holders)
    if (const std::optional<Border> held = other->FindBorder();
        !held->Reaches(border->from) && !held->Reaches(border->to))
      match->SetOppositeConstraint(1, other->GetLevel());
  return match;
}

void VEXKyCstMatch::MatchTogether(const Matches& running, const Matches& holders, VEXNurbsCurve* trial,
                                  const VEXKyCstMatch*& failed) {
  for (const VEXKyCstMatch* match : running) {
    failed = match;
    match->Match(trial, holders);
  }
}

void VEXKyCstMatch::Match(VEXNurbsCurve* trial, const Matches& holders) const {
  const VEXVar<VEXEdge> edge = Find<VEXEdge>(SourceSupport);
  const VEXVar<VEXVertex> target = Find<VEXVertex>(Second);
  if (!target)
    throw VEXError("The target of the match is gone.");
  VEXCrvParam onEdge, end, anchor;
  Find<VEXVertex>(First)->GetParam(edge, onEdge);
  edge->GetCurve()->GetParamOn(FindCurve(), onEdge, end);
  const VEXVar<VEXEdge> targetEdge = Find<VEXEdge>(TargetSupport);
  VEXCurve* targetCurve = targetEdge ? target->GetParam(targetEdge, anchor) : nullptr;
  int levelAcross = 0;
  for (const VEXKyCstMatch* other : holders)
    if (other != this)
      levelAcross = other->GetLevel();

  VEXGeoFactory& factory = Factory();
  const VEXTemporary<VEXPointOnCurve> at(factory.CreatePointOnCurve(trial, trial->CreateParam(end.GetParam())));
  const std::unique_ptr<VEXMatchCurve> match(targetCurve
                                                 ? VEXPGMCreateMatchCurve(&factory, at, trial, targetCurve, anchor, 1)
                                                 : VEXPGMCreateMatchCurve(&factory, at, trial, target->GetPoint(), 1));
  match->SetMatchedContinuity(std::min(GetLevel(), 2) + 1);
  match->SetFixedContinuity(std::min(levelAcross, 2) + 1);
  match->Run();
}
