#include <set>

#include "VEXAnalyticMatchSurface.h"
#include "VEXError.h"
#include "VEXFeatureChange.h"
#include "VEXFeatureOf.h"
#include "VEXKyCstMatch.h"
#include "VEXMatchCurve.h"
#include "VEXPartContainer.h"
#include "VEXSpecTransaction.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

VEXPLine* VEXKyCstMatch::Border::CreateLine(VEXGeoFactory& factory, VEXSurface* on) const {
  const auto [from, to] = side.GetCorners(on);
  return factory.CreatePLine(on, from, to);
}

double VEXKyCstMatch::Border::GetSpan() const {
  const auto [from, to] = side.GetCorners(surface);
  return surface->EvalPoint(from).DistanceTo(surface->EvalPoint(to));
}

template <class Cell, class Carrier>
VEXKyCstMatch::Carried<Cell, Carrier> VEXKyCstMatch::FindCarried(const char* element, const char* support) const {
  const std::vector<VEXVar<Cell>> pieces = FindPieces<Cell>(element);
  for (const VEXVar<Carrier>& carrier : FindPieces<Carrier>(support))
    for (const VEXCellIterator::Entry& border : carrier->GetBorders())
      if (std::find(pieces.begin(), pieces.end(), border.cell) != pieces.end())
        return {VEXVar<Cell>(border.cell), carrier};
  return {pieces.empty() ? VEXVar<Cell>() : pieces.front(), {}};
}

/// Of the edges that meet in the target, the one that runs most nearly as the curve does that is matched there.
VEXEdge* VEXKyCstMatch::FindStraightOn(const VEXListPtrVEXEdge& edges) const {
  const auto [end, own] = FindCarried<VEXVertex, VEXEdge>(First, SourceSupport);
  const VEXVar<VEXVertex> target = Find<VEXVertex>(Second);
  if (!own || !target)
    return edges[1];
  const auto wayOf = [](const VEXVar<VEXVertex>& vertex, const VEXEdge* edge) {
    VEXCrvParam at;
    const VEXCurve* curve = vertex->GetParam(edge, at);
    const VEXMathVector way = curve ? curve->EvalFirstDeriv(at) : VEXMathVector();
    return way / std::max(way.Norm(), 1e-9); // an edge without length has none
  };
  const VEXMathVector way = wayOf(end, own);
  return *std::max_element(edges.begin(), edges.end(), [&](const VEXEdge* a, const VEXEdge* b) {
    return std::abs(wayOf(target, a) * way) < std::abs(wayOf(target, b) * way);
  });
}

std::optional<VEXKyCstMatch::Border> VEXKyCstMatch::FindBorder(const char* element) const {
  if (!_found)
    return LookForBorder(element);
  const auto [border, isNew] = _found->borders.try_emplace({this, element});
  if (isNew)
    border->second = LookForBorder(element);
  return border->second;
}

std::optional<VEXKyCstMatch::Border> VEXKyCstMatch::LookForBorder(const char* element) const {
  const auto [edge, face] = FindCarried<VEXEdge, VEXFace>(element, element == First ? SourceSupport : TargetSupport);
  VEXCrvParam ends[2];
  const VEXPCurve* line = face ? edge->GetPCurve(face, 0, &ends[0], &ends[1]) : nullptr;
  if (!line)
    return std::nullopt;
  VEXSurParam from, between, to;
  line->EvalParam(ends[0], from);
  line->EvalParam(ends[1], to);
  ends[1].SetParam(0.5, ends[0], ends[1]);
  line->EvalParam(ends[1], between); // it may leave the side there
  VEXSurface* surface = face->GetSurface();
  const std::optional<VEXSurfaceSide> side = VEXSurfaceSide::Find(surface, from, to);
  return side && VEXSurfaceSide::Find(surface, from, between) ? std::optional(Border{surface, *side}) : std::nullopt;
}

VEXNurbsSurface* VEXKyCstMatch::FindSurface() const {
  const std::optional<Border> border = FindBorder(First);
  return border && (border->side.isWhole || !_meansPieceOfSource) ? dynamic_cast<VEXNurbsSurface*>(border->surface)
                                                                  : nullptr;
}

/// The curve whose end is matched; null where that isn't a NURBS curve.
VEXNurbsCurve* VEXKyCstMatch::FindCurve() const {
  const VEXVar<VEXEdge> edge = FindCarried<VEXVertex, VEXEdge>(First, SourceSupport).by;
  VEXCurve* curve = edge ? edge->GetCurve() : nullptr;
  return curve ? dynamic_cast<VEXNurbsCurve*>(curve->GetReferenceCurve()) : nullptr;
}

VEXGeometry* VEXKyCstMatch::FindSource() const {
  VEXNurbsSurface* surface = FindSurface();
  return surface ? surface : static_cast<VEXGeometry*>(FindCurve());
}

/// Of the source.
bool VEXKyCstMatch::IsOnBorderOf(const VEXKyCstMatch& other) const {
  const std::optional<Border> own = FindBorder(First), its = other.FindBorder(First);
  return own && its ? own->side.IsSameAs(its->side) : Find<VEXCell>(First) == other.Find<VEXCell>(First);
}

VEXGeoFactory& VEXKyCstMatch::Factory() const {
  VEXPartContainer* container = Feature().GetPartContainer();
  if (!container || !container->GetGeoFactory())
    throw VEXError("The constraint is in no document.");
  return *container->GetGeoFactory();
}

/// When the step is taken back in which the constraint gets its source, this has the shape again that it had before it
/// was matched. It may have been built anew meanwhile.
void VEXKyCstMatch::RecordShape() {
  if (std::exchange(_hasSource, FindSource() != nullptr))
    return;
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
  if (VEXNurbsSurface* surface = FindSurface(); surface)
    ReworkUntilItRests(surface);
  else if (VEXNurbsCurve* curve = FindCurve(); curve)
    ReworkUntilItRests(curve);
  else
    throw VEXError(Find<VEXFace>(SourceSupport) ? "Only a whole side of a NURBS surface can be matched."
                                                : "Only an end of a NURBS curve can be matched.");
}

/// One that follows itself moves its own target.
template <class Nurbs> void VEXKyCstMatch::ReworkUntilItRests(Nurbs* source) {
  constexpr int mostTurns = 20;
  const Matches holders = GetHolders(source);
  const bool followsItself = std::any_of(holders.begin(), holders.end(), [](const VEXKyCstMatch* match) {
    return match->GetOwner(First) == match->GetOwner(Second);
  });
  for (int turn = 0; turn < mostTurns; ++turn) {
    const auto before = source->GetChangeCount();
    Rework(source);
    if (!followsItself || source->GetChangeCount() == before)
      return;
  }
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

void AddPointsOn(const VEXEdge& edge, std::vector<double>& numbers) {
  const VEXEdgeCurve* curve = edge.GetCurve();
  VEXCrvParam start, end;
  edge.GetParams(start, end);
  constexpr int n = 8;
  for (int i = 0; i <= n; ++i) {
    const double at = start.GetParam() + (end.GetParam() - start.GetParam()) * i / n;
    const VEXMathPoint point = curve->EvalPoint(curve->CreateParam(at));
    numbers.insert(numbers.end(), {point.x, point.y, point.z});
  }
}

/// Numbers that are the same again when an undo has brought the cell back.
void AddNumbersOf(const VEXCell& cell, std::vector<double>& numbers) {
  if (const auto* vertex = dynamic_cast<const VEXVertex*>(&cell); vertex) {
    const VEXMathPoint at = vertex->GetMathPoint();
    numbers.insert(numbers.end(), {at.x, at.y, at.z});
    return;
  }
  const auto* edge = dynamic_cast<const VEXEdge*>(&cell);
  VEXEdgeCurve* curve = edge ? edge->GetCurve() : nullptr;
  const VEXGeometry* shape = curve ? curve->GetReferenceCurve() : cell.GetGeometry();
  if (const auto* on = dynamic_cast<const VEXPCurve*>(shape); on) {
    numbers.push_back(static_cast<double>(on->VEXGeometry::GetChangeCount())); // its own
    shape = on->GetSurface();
  }
  if (!AddSums<VEXNurbsSurface>(shape, numbers) && !AddSums<VEXNurbsCurve>(shape, numbers))
    numbers.push_back(static_cast<double>(cell.GetChangeCount()));
  if (curve)
    AddPointsOn(*edge, numbers);
}

} // namespace

/// Of a sheet that is followed at one of its sides, only what lies beside that counts.
VEXKyCstMatchSeen VEXKyCstMatch::See() const {
  VEXKyCstMatchSeen seen{_number, {}};
  const std::optional<Border> border = FindBorder(Second);
  if (const auto* sheet = border ? dynamic_cast<const VEXNurbsSurface*>(border->surface) : nullptr; sheet) {
    const VEXKyCstMatchSums sums = VEXKySumUp(*sheet, border->side, GetLevel() + 2);
    seen.target.assign(sums.begin(), sums.end());
    if (_meansPieceOfTarget)
      AddPointsOn(*Find<VEXEdge>(Second), seen.target);
    return seen;
  }
  for (const char* attribute : {Second, TargetSupport})
    if (const VEXVar<VEXCell> cell = Find<VEXCell>(attribute); cell)
      AddNumbersOf(*cell.operator->(), seen.target);
  return seen;
}

/// How far the source is from where these constraints want its borders. An open angle counts like a gap.
double VEXKyCstMatch::GetGap(const Matches& running, const VEXNurbsSurface& source, const VEXNurbsSurface& made) {
  constexpr int samples = 8;
  double widest = 0;
  for (const VEXKyCstMatch* match : running) {
    const VEXSurfaceSide side = match->FindBorder(First)->side;
    for (int i = 0; i <= samples; ++i) {
      const auto read = [&side, along = double(i) / samples](const VEXNurbsSurface& surface, VEXMathDirection& normal) {
        VEXSurLimits limits;
        surface.GetLimits(limits);
        VEXSurParam at;
        at.SetParam(side.isAlongU ? along : side.isHigh, side.isAlongU ? side.isHigh : along, limits);
        surface.EvalNormal(at, normal);
        return surface.EvalPoint(at);
      };
      VEXMathDirection former, wanted;
      widest = std::max(widest, read(source, former).DistanceTo(read(made, wanted)));
      if (match->GetLevel() > 0)
        widest = std::max(widest, (former ^ wanted).Norm());
    }
  }
  return widest;
}

double VEXKyCstMatch::GetGap(const Matches&, const VEXNurbsCurve& source, const VEXNurbsCurve& made) {
  VEXCrvLimits from, to;
  source.GetLimits(from);
  made.GetLimits(to);
  return std::max(source.EvalPoint(from.GetLow()).DistanceTo(made.EvalPoint(to.GetLow())),
                  source.EvalPoint(from.GetHigh()).DistanceTo(made.EvalPoint(to.GetHigh())));
}

/// Whether matches leave a control point of their surface no way to go: it lies on a border of theirs, or beside two
/// that meet in a corner.
bool VEXKyCstMatch::IsHeld(const Matches& holders, int row, int column) {
  bool isBeside[2] = {}; // a border along v, along u
  for (const VEXKyCstMatch* match : holders) {
    const std::optional<Border> border = match->FindBorder(First);
    const bool isReplaced =
        std::any_of(holders.begin(), holders.end(), [&](const auto* other) { return match->IsReplacedBy(other); });
    if (!border || isReplaced || match->Feature().GetError() || match->Find<VEXFace>(Second)) // on a plane it can slide
      continue;
    const auto* surface = static_cast<VEXNurbsSurface*>(border->surface);
    const bool isAlongU = border->side.isAlongU;
    const VEXKnotVector* across = isAlongU ? surface->GetKnotVectorV() : surface->GetKnotVectorU();
    const int place = isAlongU ? column : row;
    const int rank = border->side.isHigh ? across->GetNumberOfVertices() - place : place - 1;
    if (rank == 0)
      return true;
    isBeside[isAlongU] |= rank <= match->GetLevel();
  }
  return isBeside[0] && isBeside[1];
}

/// Another constraint that cannot be kept is left out, and gets a turn of its own, in which it tells of it. So it stays
/// until something changes that may help, or somebody asks for an update.
template <class Nurbs> void VEXKyCstMatch::Rework(Nurbs* source) {
  auto& shape = source->template Keep<VEXKyCstMatchedShape<Nurbs>>();
  if (VEXFeatureChange::IsGoingBack())
    return shape.GoBack(*source);
  Matches holders = GetHolders(source);
  std::vector<VEXKyCstMatchSeen> all;
  for (const VEXKyCstMatch* match : holders)
    all.push_back(match->See());
  shape.TakeBackHeld([&](int row, int column) { return IsHeld(holders, row, column); }, *source);
  shape.Follow(*source);
  if (const VEXUnicodeString* reason = shape.GetRefusal(_number, all);
      reason && VEXFeatureChange::IsFollowing(&Feature()))
    throw VEXError(*reason);
  std::erase_if(holders,
                [&](const VEXKyCstMatch* match) { return match != this && shape.GetRefusal(match->_number, all); });
  Matches able = holders;
  std::erase_if(able, [](const VEXKyCstMatch* match) { return match->IsPassedOver(); });
  for (;;) {
    Matches running;
    std::vector<VEXKyCstMatchSeen> seenAll, seen; // of all that are able, and of those that run
    for (const VEXKyCstMatch* match : able) {
      seenAll.push_back(match->See());
      seenAll.back().target.push_back(match->GetLevelAcross(holders, 0)); // a new follower may close a circle
      for (const VEXKyCstMatch* holder : holders)                         // at corners they may have met halfway
        seenAll.back().target.push_back(holder->_number);
      if (std::any_of(able.begin(), able.end(), [&](const auto* other) { return match->IsReplacedBy(other); }))
        continue;
      running.push_back(match);
      seen.push_back(seenAll.back());
    }
    const Nurbs* start = shape.GetStartFor(seenAll, *source);
    if (shape.IsMadeBy(seen) || running.empty())
      return;
    const VEXVar<Nurbs> trial = shape.Copy(*start);
    const VEXKyCstMatch* failed = nullptr;
    const auto pass = [&](const VEXError& error) {
      if (failed)
        shape.Refuse(failed->_number, all, error.GetText());
      if (!failed || failed == this)
        throw;
      VEXFeatureChange::Ask(failed->Feature());
    };
    const auto match = [&] {
      MatchTogether(running, holders, trial, failed, highest);
      if (shape.AddChange(*trial.operator->()))
        MatchTogether(running, holders, trial, failed, highest);
    };
    if (shape.IsStartMadeBy(seen) || VEXXHContext::Run(match, pass)) {
      for (const VEXKyCstMatch* kept : running)
        if (kept != this && kept->Feature().GetError()) // it is right again
          VEXFeatureChange::Ask(kept->Feature());
      const auto isToMove = [&](const Nurbs& made, double gap, bool closesOnly) {
        return shape.IsToMove(seen, *source, made, gap, closesOnly);
      };
      const double gap = GetGap(running, *source, *trial.operator->());
      if (isToMove(*trial.operator->(), gap, false))
        return shape.Write(seen, trial, *source);
      // What sheets want may go round a corner without an end. Then their borders close, and nothing else moves.
      const VEXVar<Nurbs> closed = shape.Copy(*source);
      const bool isClosed = gap > shape.VisibleGap &&
                            VEXXHContext::Run([&] { MatchTogether(running, holders, closed, failed, 0); }) &&
                            isToMove(*closed.operator->(), GetGap(running, *source, *closed.operator->()), true);
      return shape.Write(seen, isClosed ? closed.operator->() : nullptr, *source);
    }
    std::erase(holders, failed);
    std::erase(able, failed);
  }
}

void VEXKyCstMatch::MatchTogether(const Matches& running, const Matches& holders, VEXNurbsSurface* trial,
                                  const VEXKyCstMatch*& failed, int mostLevel) {
  std::vector<std::unique_ptr<VEXAnalyticMatchSurface>> owned;
  std::vector<VEXMatchSurface*> matches;
  for (const VEXKyCstMatch* match : running) {
    failed = match;
    matches.push_back(owned.emplace_back(match->MakeMatch(trial, holders, mostLevel)).get());
  }
  std::size_t atFault = 0;
  const auto tell = [&](const VEXError&) {
    failed = running[atFault];
    throw;
  };
  VEXXHContext::Run([&] { VEXMatchSurface::RunTogether(matches, atFault); }, tell);
}

/// Whether an element of another constraint is the border, or the end, across from the one that is matched here.
bool VEXKyCstMatch::IsAcross(const VEXKyCstMatch& other, const char* element) const {
  if (const std::optional<Border> own = FindBorder(First); own) {
    const std::optional<Border> its = other.FindBorder(element);
    return its && its->surface == own->surface && its->side.IsOppositeTo(own->side);
  }
  const char* support = element == First ? SourceSupport : TargetSupport;
  const auto its = other.FindCarried<VEXVertex, VEXEdge>(element, support);
  VEXCurve* curve = its.by ? its.by->GetCurve() : nullptr; // which may have several edges
  return curve && curve->GetReferenceCurve() == FindCurve() && its.cell != Find<VEXVertex>(First);
}

/// The continuity that the source has to keep there; some it keeps anyway. In a circle, what moves one of its ends must
/// not move the other: those that follow one another would never come to rest.
int VEXKyCstMatch::GetLevelAcross(const Matches& holders, int kept) const {
  int level = 0;
  for (const VEXKyCstMatch* other : holders)
    if (IsAcross(*other, First))
      level = std::max(level, other->GetLevel());
  for (const VEXKyCstMatch* other : GetMatchesOf(GetOwner(First)))
    if (other->GetLevel() > std::max(level, kept) && IsAcross(*other, Second) && IsLedBy(other->GetOwner(First)))
      level = other->GetLevel();
  return level;
}

std::unique_ptr<VEXAnalyticMatchSurface> VEXKyCstMatch::MakeMatch(VEXNurbsSurface* trial, const Matches& holders,
                                                                  int mostLevel) const {
  const Border border = *FindBorder(First);
  const VEXTemporary<VEXPLine> line(border.CreateLine(Factory(), trial));
  std::unique_ptr<VEXAnalyticMatchSurface> match(MakeMatch(line));
  match->SetContinuity(std::min(GetLevel(), mostLevel));
  match->SetTangencyVariant(1); // what is tangent already stays as it is
  const VEXKnotVector* across = border.side.isAlongU ? trial->GetKnotVectorV() : trial->GetKnotVectorU();
  match->SetOppositeConstraint(1, GetLevelAcross(holders, across->GetNumberOfVertices() - GetLevel() - 2));
  return match;
}

void VEXKyCstMatch::RefuseTarget(const char* reason) const {
  throw VEXError(Find<VEXCell>(Second) ? reason : "The target of the match is gone.");
}

VEXAnalyticMatchSurface* VEXKyCstMatch::MakeMatch(VEXPLine* line) const {
  if (const auto [curve, limits] = FindTarget(); curve)
    return VEXPGMCreateAnalyticMatchSurface(&Factory(), nullptr, line, curve, limits, 1);
  const VEXVar<VEXFace> mirror = Find<VEXFace>(Second);
  auto* plane = mirror ? dynamic_cast<VEXPlane*>(mirror->GetSurface()) : nullptr;
  if (!plane)
    RefuseTarget("A border can only follow an edge or a plane.");
  return VEXPGMCreateAnalyticMirrorMatch(&Factory(), line, plane, nullptr, 1);
}

double VEXKyCstMatch::Stretch::GetSpan() const {
  return curve->EvalPoint(limits.GetLow()).DistanceTo(curve->EvalPoint(limits.GetHigh()));
}

VEXKyCstMatch::Stretch VEXKyCstMatch::FindBetweenPieces(const char* element) const {
  const auto [edge, face] = FindCarried<VEXEdge, VEXFace>(element, element == First ? SourceSupport : TargetSupport);
  if (!edge)
    return {};
  const auto curveOf = [carrier = face](const VEXEdge& one) {
    VEXCurve* curve = carrier ? one.GetPCurve(carrier) : nullptr;
    return curve ? curve : one.GetCurve();
  };
  const VEXVar<VEXCurve> curve = curveOf(*edge);
  std::set<VEXCrvParam> ends;
  for (const VEXVar<VEXEdge>& piece : FindPieces<VEXEdge>(element)) {
    VEXCrvParam start, end;
    piece->GetParams(start, end);
    if (curveOf(*piece) == curve)
      ends.insert({start, end});
  }
  return {curve, VEXCrvLimits(*ends.begin(), *ends.rbegin())};
}

/// Openings may have cut a side, and cut it again: it stays the side that it is.
VEXKyCstMatch::Stretch VEXKyCstMatch::FindTarget() const {
  const std::optional<Border> border = FindBorder(Second);
  if (_meansPieceOfTarget || !border || border->side.isWhole)
    return FindBetweenPieces(Second);
  const VEXTemporary<VEXPLine> whole(border->CreateLine(Factory(), border->surface));
  VEXCrvLimits limits;
  whole->GetLimits(limits);
  return {VEXVar<VEXCurve>(static_cast<VEXPLine*>(whole)), limits};
}

/// Short sheets may stand side by side along a long border, or at a part of a ring. Of two that belong together the
/// ends are as far apart, and only what is closed goes all round a ring.
void VEXKyCstMatch::SeeWhatIsMeant() {
  const std::optional<Border> source = FindBorder(First);
  if (!source)
    return;
  _meansPieceOfTarget = IsPieceMeant(Second, source->GetSpan());
  if (const Stretch target = FindTarget(); target.curve)
    _meansPieceOfSource = IsPieceMeant(First, target.GetSpan());
}

/// Where openings have cut a side, what shows the match has to take the surface below, too.
void VEXKyCstMatch::GetBasicSurface(unsigned char& isBasic) {
  const std::optional<Border> source = FindBorder(First), target = FindBorder(Second);
  const bool areSides = source && (target || Find<VEXFace>(Second)) && !_meansPieceOfSource && !_meansPieceOfTarget;
  if (areSides && !(source->side.isWhole && (!target || target->side.isWhole)))
    isBasic = 1;
}

bool VEXKyCstMatch::IsPieceMeant(const char* element, double span) const {
  const std::optional<Border> border = FindBorder(element);
  if (!border || border->side.isWhole)
    return false;
  const double whole = border->GetSpan(), near = Factory().GetResolution();
  return (whole <= near && span > near) ||
         std::abs(FindBetweenPieces(element).GetSpan() - span) < std::abs(whole - span);
}

void VEXKyCstMatch::MatchTogether(const Matches& running, const Matches& holders, VEXNurbsCurve* trial,
                                  const VEXKyCstMatch*& failed, int mostLevel) {
  for (const VEXKyCstMatch* match : running) {
    failed = match;
    match->Match(trial, holders, mostLevel);
  }
}

void VEXKyCstMatch::Match(VEXNurbsCurve* trial, const Matches& holders, int mostLevel) const {
  const auto [vertex, edge] = FindCarried<VEXVertex, VEXEdge>(First, SourceSupport);
  const auto [target, targetEdge] = FindCarried<VEXVertex, VEXEdge>(Second, TargetSupport);
  if (!target)
    RefuseTarget("An end of a curve can only follow a vertex.");
  VEXCrvParam onEdge, end, anchor;
  vertex->GetParam(edge, onEdge);
  edge->GetCurve()->GetParamOn(FindCurve(), onEdge, end);
  VEXCurve* targetCurve = targetEdge ? target->GetParam(targetEdge, anchor) : nullptr;
  VEXGeoFactory& factory = Factory();
  const VEXTemporary<VEXPointOnCurve> at(factory.CreatePointOnCurve(trial, trial->CreateParam(end.GetParam())));
  const std::unique_ptr<VEXMatchCurve> match(targetCurve
                                                 ? VEXPGMCreateMatchCurve(&factory, at, trial, targetCurve, anchor, 1)
                                                 : VEXPGMCreateMatchCurve(&factory, at, trial, target->GetPoint(), 1));
  match->SetMatchedContinuity(std::min({GetLevel(), mostLevel, 2}) + 1);
  match->SetFixedContinuity(std::min(GetLevelAcross(holders, 0), 2) + 1);
  match->Run();
}
