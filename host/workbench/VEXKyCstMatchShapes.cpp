#include <set>

#include "VEXAnalyticMatchSurface.h"
#include "VEXDistanceMin.h"
#include "VEXError.h"
#include "VEXFeatureOf.h"
#include "VEXKyCstMatch.h"
#include "VEXMatchCurve.h"
#include "VEXPartContainer.h"
#include "VEXSpecTransaction.h"
#include "VEXTemporary.h"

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
  const auto [border, isNew] = _found->try_emplace({this, element});
  if (isNew)
    border->second = LookForBorder(element);
  return border->second;
}

namespace {
std::optional<VEXSurfaceSide> FindSide(const VEXEdge& edge, const VEXFace& face) {
  VEXCrvParam ends[2];
  const VEXPCurve* line = edge.GetPCurve(&face, 0, &ends[0], &ends[1]);
  if (!line)
    return std::nullopt;
  VEXSurParam from, between, to;
  line->EvalParam(ends[0], from);
  line->EvalParam(ends[1], to);
  ends[1].SetParam(0.5, ends[0], ends[1]);
  line->EvalParam(ends[1], between); // it may leave the side there
  const VEXSurface* surface = face.GetSurface();
  return VEXSurfaceSide::Find(surface, from, between) ? VEXSurfaceSide::Find(surface, from, to) : std::nullopt;
}
} // namespace

std::optional<VEXKyCstMatch::Border> VEXKyCstMatch::LookForBorder(const char* element) const {
  const auto [edge, face] = FindCarried<VEXEdge, VEXFace>(element, element == First ? SourceSupport : TargetSupport);
  const std::optional<VEXSurfaceSide> side = face ? FindSide(*edge, *face) : std::nullopt;
  return side ? std::optional(Border{face->GetSurface(), *side}) : std::nullopt;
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

/// Whether others in the same body meet the source at a border of it.
bool VEXKyCstMatch::IsShared(const VEXCell* border) const {
  VEXListPtrVEXCell users;
  border->GetUsers(GetOwner(First)->GetBody(), users);
  return std::any_of(users.begin(), users.end(), [source = FindSource()](const VEXCell* user) {
    auto* curve = dynamic_cast<VEXEdgeCurve*>(user->GetGeometry());
    return (curve ? curve->GetReferenceCurve() : user->GetGeometry()) != source;
  });
}

/// Whether a curve would be torn off its neighbours.
bool VEXKyCstMatch::HasNeighboursThere() const {
  const VEXVar<VEXVertex> end = Find<VEXVertex>(First);
  return end && IsShared(end);
}

/// Whether a surface would be.
bool VEXKyCstMatch::LeavesNeighbours(const VEXNurbsSurface& made) const {
  constexpr int places = 9; // of each edge
  const VEXVar<VEXFace> face = FindCarried<VEXEdge, VEXFace>(First, SourceSupport).by;
  const VEXSurface* source = face->GetSurface();
  const auto isLeft = [&](const VEXCellIterator::Entry& border) {
    VEXCrvParam start, end, at;
    const VEXPCurve* line = static_cast<VEXEdge*>(border.cell)->GetPCurve(face, 0, &start, &end);
    for (int i = 0; line && i < places; ++i) {
      VEXSurParam on;
      at.SetParam(i / (places - 1.0), start, end);
      line->EvalParam(at, on);
      const VEXMathPoint now = made.EvalPoint(made.CreateParam(on.GetU(), on.GetV()));
      if (now.DistanceTo(source->EvalPoint(on)) > Factory().GetResolution())
        return true;
    }
    return false;
  };
  const std::vector<VEXCellIterator::Entry> borders = face->GetBorders();
  return std::any_of(borders.begin(), borders.end(),
                     [&](const VEXCellIterator::Entry& border) { return IsShared(border.cell) && isLeft(border); });
}

VEXGeoFactory& VEXKyCstMatch::Factory() const {
  VEXPartContainer* container = Feature().GetPartContainer();
  if (!container || !container->GetGeoFactory())
    throw VEXError("The constraint is in no document.");
  return *container->GetGeoFactory();
}

/// Exchanges the shape that the source has then with the one that it has now. It may have been built anew meanwhile.
std::function<void()> VEXKyCstMatch::KeepShape() const {
  const auto keep = [this]<class Nurbs>(const Nurbs& source) -> std::function<void()> {
    return [this, kept = VEXSpecObject_var(&Feature()), former = VEXKyCstMatchedShape<Nurbs>::Copy(source)]() mutable {
      auto* now = dynamic_cast<Nurbs*>(FindSource());
      if (!now)
        return;
      const VEXVar<Nurbs> shape = VEXKyCstMatchedShape<Nurbs>::Copy(*now);
      now->Set(former->GetKernel());
      former = shape;
    };
  };
  if (const VEXNurbsSurface* surface = FindSurface())
    return keep(*surface);
  const VEXNurbsCurve* curve = FindCurve();
  return curve ? keep(*curve) : [] {};
}

/// When the step is taken back in which the constraint gets its source, this has the shape again that it had before it
/// was matched.
void VEXKyCstMatch::RecordShape() {
  if (std::exchange(_hasSource, FindSource() != nullptr) || !_hasSource)
    return;
  if (VEXSpecTransaction* step = VEXSpecTransaction::GetCurrent(Feature().GetPartContainer()))
    step->Record(*VEXOwnerOf(VEXBaseUnknown_var(Read(First))), KeepShape());
}

/// Of a sheet that is followed at one of its sides, only what lies beside that counts.
VEXKyCstMatchSeen VEXKyCstMatch::See() const {
  VEXKyCstMatchSeen seen{_number, {}};
  const std::optional<Border> border = FindBorder(Second);
  if (const auto* sheet = border ? dynamic_cast<const VEXNurbsSurface*>(border->surface) : nullptr; sheet) {
    seen.AddSide(*sheet, border->side, GetLevel() + 2);
    if (_meansPieceOfTarget)
      seen.AddPointsOn(*Find<VEXEdge>(Second));
    return seen;
  }
  for (const char* attribute : {Second, TargetSupport})
    if (const VEXVar<VEXCell> cell = Find<VEXCell>(attribute); cell)
      seen.Add(*cell);
  return seen;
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
int VEXKyCstMatch::GetLevelAcross(const Matches& all, const Matches& holders, int kept) const {
  int level = 0;
  for (const VEXKyCstMatch* other : holders)
    if (IsAcross(*other, First))
      level = std::max(level, other->GetLevel());
  for (const VEXKyCstMatch* other : all)
    if (other->GetLevel() > std::max(level, kept) && IsAcross(*other, Second) && IsLedBy(other->GetOwner(First)))
      level = other->GetLevel();
  return level;
}

std::unique_ptr<VEXAnalyticMatchSurface> VEXKyCstMatch::MakeMatch(VEXNurbsSurface* trial, const Matches& all,
                                                                  const Matches& holders, int mostLevel) const {
  const Border border = *FindBorder(First);
  const VEXTemporary<VEXPLine> line(border.CreateLine(Factory(), trial));
  std::unique_ptr<VEXAnalyticMatchSurface> match(MakeMatch(line));
  match->SetContinuity(std::min(GetLevel(), mostLevel));
  match->SetTangencyVariant(1); // what is tangent already stays as it is
  if (_part)
    match->SetSenseOfTarget(_part->isReversed == border.side.isReversed ? 1 : -1);
  const VEXKnotVector* across = border.side.isAlongU ? trial->GetKnotVectorV() : trial->GetKnotVectorU();
  match->SetOppositeConstraint(1, GetLevelAcross(all, holders, across->GetNumberOfVertices() - GetLevel() - 2));
  return match;
}

/// The side that is followed stays on a trial as it is on another shape of the same sheet.
std::unique_ptr<VEXAnalyticMatchSurface> VEXKyCstMatch::KeepTarget(VEXNurbsSurface* trial, VEXNurbsSurface* as,
                                                                   int mostLevel) const {
  const Border border = *FindBorder(Second);
  const VEXTemporary<VEXPLine> line(border.CreateLine(Factory(), trial)), target(border.CreateLine(Factory(), as));
  VEXCrvLimits limits;
  target->GetLimits(limits);
  std::unique_ptr<VEXAnalyticMatchSurface> match(
      VEXPGMCreateAnalyticMatchSurface(&Factory(), nullptr, line, target, limits, 1));
  match->SetContinuity(std::min(GetLevel(), mostLevel));
  match->SetTangencyVariant(1);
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

double VEXKyCstMatch::Stretch::GetRatio(const VEXCrvParam& at) const {
  double low, high;
  limits.GetExtremities(low, high);
  return (at.GetParam() - low) / (high - low);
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

/// Openings may have cut a side, and cut it again: it stays the side that it is, and so does a part of it.
VEXKyCstMatch::Stretch VEXKyCstMatch::FindTarget(const std::optional<Part>& part) const {
  const auto cut = [&part](Stretch all) {
    if (!part || !all.curve)
      return all;
    VEXCrvParam from, to;
    from.SetParam(part->from, all.limits);
    to.SetParam(part->to, all.limits);
    return Stretch{all.curve, {from, to}};
  };
  std::optional<Border> border = FindBorder(Second);
  if (_meansPieceOfTarget || !border || (border->side.isWhole && !part))
    return cut(FindBetweenPieces(Second));
  border->side.isReversed = false; // however its edges run
  const VEXTemporary<VEXPLine> whole(border->CreateLine(Factory(), border->surface));
  VEXCrvLimits limits;
  whole->GetLimits(limits);
  return cut({VEXVar<VEXCurve>(static_cast<VEXPLine*>(whole)), limits});
}

/// Several sheets may lie side by side along one line, drawn roughly. None: both ends of the border don't lie on it, or
/// on its own, or it is as long as the line.
std::optional<VEXKyCstMatch::Part> VEXKyCstMatch::FindPartBeside(const Border& source) const {
  constexpr double near = 0.1, exact = 0.01; // of the border's length
  const Stretch all = FindTarget(Part());
  const double span = source.GetSpan(), resolution = Factory().GetResolution();
  if (!all.curve || span <= resolution)
    return std::nullopt;
  double farthest = 0;
  const auto find = [&](double u, double v) {
    const VEXMathPoint point = source.surface->EvalPoint(source.surface->CreateParam(u, v));
    VEXDistanceMinPtCrv foot(&Factory(), nullptr, point, all.curve);
    foot.SetLimits(all.limits);
    farthest = std::max(farthest, foot.GetDistance());
    return all.GetRatio(foot.GetParam());
  };
  const auto [start, end] = source.side.GetCorners(source.surface);
  const double first = find(start.GetU(), start.GetV()), last = find(end.GetU(), end.GetV());
  const auto [from, to] = std::minmax({first, last});
  if (farthest > near * span)
    return std::nullopt;
  const double little = farthest > exact * span ? 0.25 : 0.05; // where less is left out, corners are to meet
  const double left = little * (to - from);
  Part part{from < left ? 0 : from, 1 - to < left ? 1 : to, (last < first) != source.side.isReversed};
  if (all.GetSpan() <= resolution) { // round a ring there are two ways from one end to the other
    const double middle = find((start.GetU() + end.GetU()) / 2, (start.GetV() + end.GetV()) / 2);
    if (middle < part.from || middle > part.to)
      part = part.from == 0 ? Part{part.to, 1, !part.isReversed}
             : part.to == 1 ? Part{0, part.from, !part.isReversed}
                            : Part();
  }
  const auto getMisfit = [span](const Stretch& stretch) { return std::abs(stretch.GetSpan() - span); };
  return getMisfit(FindTarget(part)) < getMisfit(all) ? std::optional(part) : std::nullopt;
}

/// Short sheets may stand side by side along a long border, or at a part of a ring. Of two that belong together the
/// ends are as far apart, and only what is closed goes all round a ring.
void VEXKyCstMatch::SeeWhatIsMeant() {
  const std::optional<Border> source = FindBorder(First);
  if (!source)
    return;
  _meansPieceOfTarget = IsPieceMeant(Second, source->GetSpan());
  _part = FindPartBeside(*source);
  if (const Stretch target = FindTarget(); target.curve)
    _meansPieceOfSource = IsPieceMeant(First, target.GetSpan());
}

/// The target may have been drawn anew the other way round. Else the part stays.
void VEXKyCstMatch::SeeSenseOfPart() const {
  const std::optional<Border> source = _part ? FindBorder(First) : std::nullopt;
  const std::optional<Part> now = source ? FindPartBeside(*source) : std::nullopt;
  if (now && now->isReversed != _part->isReversed)
    _part = now;
}

void VEXKyCstMatch::GetPartly(int& isPartly) {
  if (_part)
    isPartly = 1;
}

void VEXKyCstMatch::GetPartlyParameters(double& first, double& second) {
  if (const Stretch target = _part ? FindTarget() : Stretch(); target.curve)
    target.limits.GetExtremities(first, second);
}

/// Where openings have cut a side, or a part of it is followed, what shows the match has to take the surface below,
/// too.
void VEXKyCstMatch::GetBasicSurface(unsigned char& isBasic) {
  const std::optional<Border> source = FindBorder(First), target = FindBorder(Second);
  const bool areSides = source && (target || Find<VEXFace>(Second)) && !_meansPieceOfSource && !_meansPieceOfTarget;
  if (areSides && !(source->side.isWhole && (!target || (target->side.isWhole && !_part))))
    isBasic = 1;
}

bool VEXKyCstMatch::IsPieceMeant(const char* element, double span) const {
  const std::optional<Border> border = FindBorder(element);
  if (!border || border->side.isWhole)
    return false;
  const double whole = border->GetSpan(), near = Factory().GetResolution();
  constexpr double little = 0.01; // of the side: where nearly all of it is left, that is what has been picked
  return (whole <= near && span > near) ||
         std::abs(FindBetweenPieces(element).GetSpan() - span) < std::abs(whole - span) + little * whole;
}

void VEXKyCstMatch::MatchEnd(VEXNurbsCurve* trial, const Matches& all, const Matches& holders, int mostLevel) const {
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
  match->SetFixedContinuity(std::min(GetLevelAcross(all, holders, 0), 2) + 1);
  match->Run();
}
