#include <algorithm>

#include "VEXAnalyticMatchSurface.h"
#include "VEXBorderError.h"
#include "VEXError.h"
#include "VEXFeatureChange.h"
#include "VEXKyCstMatch.h"
#include "VEXKyCstMatchRest.h"
#include "VEXKyNurbsComparison.h"
#include "VEXXHContext.h"

/// In its turn a constraint makes the source anew, together with all others that hold it.
template <class Nurbs> class VEXKyCstMatch::Turn {
public:
  Turn(const VEXKyCstMatch& own, Nurbs& source, const Matches& all)
      : _own(own), _source(source), _shape(source.template Keep<VEXKyCstMatchedShape<Nurbs>>()),
        _rest(source.template Keep<VEXKyCstMatchRest>()), _all(all), _holders(own.GetHolders(all, &source)) {}
  void Run();

private:
  void GoBack();
  std::vector<VEXKyCstMatchSeen> SeeHolders() const;
  std::vector<VEXKyMatchedBorder> FindBorders() const;
  static bool IsReplaced(const VEXKyCstMatch*, const Matches& by);
  void LeaveOutRefused();
  bool ChooseRunning();
  bool IsInCircle() const;
  bool Make(Nurbs& made);
  void Match(VEXNurbsSurface& made, int mostLevel, VEXNurbsSurface* kept = nullptr);
  void Match(VEXNurbsCurve& made, int mostLevel);
  void MatchInCircle(VEXNurbsSurface& made);
  static int Count(const VEXNurbsSurface&); // of control points
  bool HasManyControlPoints(const VEXNurbsSurface& made) const;
  Matches FindFollowersRound() const;
  void Take(const Nurbs& made);
  double GetGap(const VEXNurbsSurface& made) const;
  double GetGap(const VEXNurbsCurve& made) const;

  static constexpr int position = 0, tangency = 1, highest = 3; // levels of continuity
  const VEXKyCstMatch& _own;
  Nurbs& _source;
  VEXKyCstMatchedShape<Nurbs>& _shape;
  VEXKyCstMatchRest& _rest;
  const Matches& _all;                  // that hold the feature of the source, or follow it
  Matches _holders;                     // but for those that are refused
  Matches _running;                     // of these, those that neither pause nor are replaced
  std::vector<VEXKyCstMatchSeen> _seen; // by these
  const Nurbs* _start = nullptr;
  const VEXKyCstMatch* _failed = nullptr;
};

namespace {
constexpr const char* TornOff = "It would be torn off its neighbours in the same shape.";
}

void VEXKyCstMatch::MatchSource(const Matches& all) {
  if (FindSource() && HasNeighboursThere())
    throw VEXError(TornOff);
  if (VEXNurbsSurface* surface = FindSurface(); surface)
    MatchUntilItRests(*surface, all);
  else if (VEXNurbsCurve* curve = FindCurve(); curve)
    MatchUntilItRests(*curve, all);
  else
    throw VEXError(Find<VEXFace>(SourceSupport) ? "Only a whole side of a NURBS surface can be matched."
                                                : "Only an end of a NURBS curve can be matched.");
}

/// One that follows itself moves its own target.
template <class Nurbs> void VEXKyCstMatch::MatchUntilItRests(Nurbs& source, const Matches& all) {
  constexpr int mostTurns = 20;
  const Matches holders = GetHolders(all, &source);
  for (const VEXKyCstMatch* match : holders)
    match->SeeSenseOfPart();
  const bool followsItself = std::any_of(holders.begin(), holders.end(), [](const VEXKyCstMatch* match) {
    return match->GetOwner(First) == match->GetOwner(Second);
  });
  for (int turn = 0; turn < mostTurns; ++turn) {
    const auto before = source.GetChangeCount();
    Turn<Nurbs>(*this, source, all).Run();
    if (!followsItself || source.GetChangeCount() == before)
      return;
  }
}

template <class Nurbs> void VEXKyCstMatch::Turn<Nurbs>::Run() {
  if (VEXFeatureChange::IsGoingBack())
    return GoBack();
  _shape.StopPull([this] { return FindBorders(); }, _source);
  _shape.Follow(_source, SeeHolders());
  LeaveOutRefused();
  while (ChooseRunning()) {
    const VEXVar<Nurbs> made = _shape.Copy(*_start);
    if (_shape.IsStartMadeBy(_seen) || Make(*made)) {
      Take(*made);
      break;
    }
    std::erase(_holders, _failed);
  }
  _shape.Accept(_own._number);
}

/// One that couldn't be kept then is in error until it follows again.
template <class Nurbs> void VEXKyCstMatch::Turn<Nurbs>::GoBack() {
  _shape.GoBack(_source);
  if (const VEXUnicodeString reason = _shape.GetReason(_own._number); !reason.IsEmpty())
    throw VEXError(reason);
}

template <class Nurbs> std::vector<VEXKyCstMatchSeen> VEXKyCstMatch::Turn<Nurbs>::SeeHolders() const {
  std::vector<VEXKyCstMatchSeen> seen;
  for (const VEXKyCstMatch* match : _holders)
    seen.push_back(match->See());
  return seen;
}

/// Beside which nobody can pull control points as he likes.
template <class Nurbs> std::vector<VEXKyMatchedBorder> VEXKyCstMatch::Turn<Nurbs>::FindBorders() const {
  Matches holding = _holders;
  std::erase_if(holding, [](const auto* match) { return match->IsPassedOver() || match->Feature().GetError(); });
  std::vector<VEXKyMatchedBorder> borders;
  for (const VEXKyCstMatch* match : holding) {
    const std::optional<Border> border = match->FindBorder(First);
    const bool canSlide = match->Find<VEXFace>(Second) != nullptr; // on a plane
    // A circle keeps no more for certain.
    const int certain = match->IsLedBy(match->GetOwner(First)) ? tangency : highest;
    if (border && !canSlide && !IsReplaced(match, holding))
      borders.push_back({border->side, std::min(match->GetLevel(), certain)});
  }
  return borders;
}

template <class Nurbs> bool VEXKyCstMatch::Turn<Nurbs>::IsReplaced(const VEXKyCstMatch* match, const Matches& by) {
  return std::any_of(by.begin(), by.end(), [match](const auto* other) { return match->IsReplacedBy(other); });
}

/// One that cannot be kept gets a turn of its own, in which it tells of it. So it stays until something changes that
/// may help, or somebody asks for an update.
template <class Nurbs> void VEXKyCstMatch::Turn<Nurbs>::LeaveOutRefused() {
  if (_shape.IsRefused(_own._number) && VEXFeatureChange::IsFollowing(&_own.Feature())) {
    _shape.Leave(_source);
    throw VEXError(_shape.GetReason(_own._number));
  }
  std::erase_if(_holders,
                [this](const VEXKyCstMatch* match) { return match != &_own && _shape.IsRefused(match->_number); });
}

/// False if they have made the source already, or there are none.
template <class Nurbs> bool VEXKyCstMatch::Turn<Nurbs>::ChooseRunning() {
  Matches able = _holders;
  std::erase_if(able, [](const VEXKyCstMatch* match) { return match->IsPassedOver(); });
  _running.clear();
  _seen.clear();
  std::vector<VEXKyCstMatchSeen> seenAll; // of all that are able
  for (const VEXKyCstMatch* match : able) {
    VEXKyCstMatchSeen& seen = seenAll.emplace_back(match->See());
    seen.target.push_back(match->GetLevelAcross(_all, _holders, 0)); // a new follower may close a circle
    for (const VEXKyCstMatch* holder : _holders)                     // at corners they may have met halfway
      seen.target.push_back(holder->_number);
    if (IsReplaced(match, able))
      continue;
    _running.push_back(match);
    _seen.push_back(seen);
  }
  _start = &_shape.TakeStartFor(seenAll, _source);
  return !_running.empty() && !_shape.IsMadeBy(_seen);
}

/// Whether what the source does comes back to it.
template <class Nurbs> bool VEXKyCstMatch::Turn<Nurbs>::IsInCircle() const {
  return std::any_of(_running.begin(), _running.end(),
                     [](const VEXKyCstMatch* match) { return match->IsLedBy(match->GetOwner(First)); });
}

/// False if one of the others cannot be kept.
template <class Nurbs> bool VEXKyCstMatch::Turn<Nurbs>::Make(Nurbs& made) {
  _failed = nullptr;
  const auto match = [&] {
    if constexpr (std::is_same_v<Nurbs, VEXNurbsSurface>)
      if (_shape.IsHeldAsBefore(_seen) && IsInCircle())
        return MatchInCircle(made);
    _shape.MatchStart(_seen, made, [&] { Match(made, highest); });
    if (const VEXVar<Nurbs> start = _shape.GetStartForEdit(made);
        start && VEXXHContext::Run([&] { Match(*start, highest); }))
      made.Set(start->GetKernel());
    if (_shape.AddEdit(made))
      Match(made, highest);
  };
  const auto refuse = [this](const VEXError& error) {
    if (_failed)
      _shape.Refuse(_failed->_number, error.GetText(), _source);
    if (_failed && _failed != &_own)
      return VEXFeatureChange::Ask(_failed->Feature());
    for (const VEXKyCstMatch* other : _holders) // they go on without it
      if (other != &_own && !other->Feature().GetError())
        VEXFeatureChange::Ask(other->Feature());
    throw;
  };
  const auto matchWritten = [&](const VEXError&) { // which may lie far from the start
    if (!_shape.StartFromWritten(made))
      throw;
    match();
  };
  const auto matchBesideNeighbours = [&] {
    VEXXHContext::Run(match, matchWritten);
    if constexpr (std::is_same_v<Nurbs, VEXNurbsSurface>)
      if (_own.LeavesNeighbours(made)) {
        _failed = &_own;
        throw VEXError(TornOff);
      }
  };
  return VEXXHContext::Run(matchBesideNeighbours, refuse);
}

/// What sheets want of one another may go round a circle without an end and grow on its way, curvature most of all. So
/// a sheet goes on from what it is, and once it has moved, borders that others follow stay. It takes the curvature,
/// too, where that leaves these borders alone. Neither holds where it can't be, or needs many control points.
template <class Nurbs> void VEXKyCstMatch::Turn<Nurbs>::MatchInCircle(VEXNurbsSurface& made) {
  const auto goOn = [&](VEXNurbsSurface* kept) {
    _shape.GoOn(_source, made);
    Match(made, tangency, kept);
  };
  const bool canKeep =
      _rest.HasMoved(_seen) && VEXXHContext::Run([&] { goOn(&_source); }) && !HasManyControlPoints(made);
  if (!canKeep)
    goOn(nullptr);
  if (std::all_of(_running.begin(), _running.end(), [](const auto* match) { return match->GetLevel() <= tangency; }))
    return;
  const VEXVar<VEXNurbsSurface> bent = VEXKyCstMatchedShape<VEXNurbsSurface>::Copy(made);
  if (VEXXHContext::Run([&] { Match(*bent, highest, &made); }) &&
      (!HasManyControlPoints(*bent) || Count(*bent) <= Count(made)))
    made.Set(bent->GetKernel());
}

template <class Nurbs> int VEXKyCstMatch::Turn<Nurbs>::Count(const VEXNurbsSurface& surface) {
  return surface.GetKnotVectorU()->GetNumberOfVertices() * surface.GetKnotVectorV()->GetNumberOfVertices();
}

template <class Nurbs> bool VEXKyCstMatch::Turn<Nurbs>::HasManyControlPoints(const VEXNurbsSurface& made) const {
  constexpr int few = 3; // times as many as it started with
  return Count(made) > few * Count(*_start);
}

/// Through whom it comes back what the sheet does at other borders: one for each.
template <class Nurbs> VEXKyCstMatch::Matches VEXKyCstMatch::Turn<Nurbs>::FindFollowersRound() const {
  Matches followers;
  for (const VEXKyCstMatch* match : _all) {
    const std::optional<Border> border = match->FindBorder(Second);
    const auto isMatched = [&](const VEXKyCstMatch* other) {
      const VEXSurfaceSide side = other->FindBorder(First)->side;
      return side.IsSameAs(border->side) || side.IsOppositeTo(border->side);
    };
    const auto isFollowed = [&](const auto* other) { return other->FindBorder(Second)->side.IsSameAs(border->side); };
    const auto isLed = [&](const VEXKyCstMatch* other) { return other->IsLedBy(match->GetOwner(First)); };
    if (border && border->surface == &_source && std::none_of(_running.begin(), _running.end(), isMatched) &&
        std::none_of(followers.begin(), followers.end(), isFollowed) &&
        std::any_of(_running.begin(), _running.end(), isLed))
      followers.push_back(match);
  }
  return followers;
}

/// Borders that others follow in a circle stay as they are on the kept shape, where there is one.
template <class Nurbs>
void VEXKyCstMatch::Turn<Nurbs>::Match(VEXNurbsSurface& made, int mostLevel, VEXNurbsSurface* kept) {
  std::vector<std::unique_ptr<VEXAnalyticMatchSurface>> owned;
  std::vector<VEXMatchSurface*> matches;
  for (const VEXKyCstMatch* match : _running) {
    _failed = match;
    matches.push_back(owned.emplace_back(match->MakeMatch(&made, _all, _holders, mostLevel)).get());
  }
  if (kept)
    for (const VEXKyCstMatch* follower : FindFollowersRound())
      matches.push_back(owned.emplace_back(follower->KeepTarget(&made, kept, mostLevel)).get());
  const auto tell = [&](const VEXError& error) { // what fails for all of them at once is told of the first
    const auto* one = dynamic_cast<const VEXBorderError*>(&error);
    _failed = _running[one ? std::min(one->border, _running.size() - 1) : 0];
    throw;
  };
  VEXXHContext::Run([&] { VEXMatchSurface::RunTogether(matches); }, tell);
}

template <class Nurbs> void VEXKyCstMatch::Turn<Nurbs>::Match(VEXNurbsCurve& made, int mostLevel) {
  for (const VEXKyCstMatch* match : _running) {
    _failed = match;
    match->MatchEnd(&made, _all, _holders, mostLevel);
  }
}

/// What sheets want may go round a corner without an end. Then their borders close, and nothing else moves.
template <class Nurbs> void VEXKyCstMatch::Turn<Nurbs>::Take(const Nurbs& made) {
  for (const VEXKyCstMatch* match : _holders)
    if (match != &_own && match->Feature().GetError()) // it can be kept again, or need not be
      VEXFeatureChange::Ask(match->Feature());
  const auto isToMove = [this](const Nurbs& to, double far, bool closesOnly) {
    return !VEXKyIsSame(to, _source) && _rest.IsToMove(_seen, far, closesOnly, [this] { return IsInCircle(); });
  };
  const double gap = GetGap(made);
  if (isToMove(made, gap, false))
    return _shape.Write(_seen, &made, _source);
  VEXVar<Nurbs> closed;
  const auto close = [&] {
    closed = _shape.Copy(_source);
    Match(*closed, position);
  };
  const bool isToClose = gap > _rest.VisibleGap && VEXXHContext::Run(close) && isToMove(*closed, GetGap(*closed), true);
  _shape.Write(_seen, isToClose ? &*closed : nullptr, _source);
}

/// How far the source is from where the constraints want its borders. An open angle counts like a gap.
template <class Nurbs> double VEXKyCstMatch::Turn<Nurbs>::GetGap(const VEXNurbsSurface& made) const {
  constexpr int samples = 8;
  double widest = 0;
  for (const VEXKyCstMatch* match : _running) {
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
      widest = std::max(widest, read(_source, former).DistanceTo(read(made, wanted)));
      if (match->GetLevel() > 0)
        widest = std::max(widest, (former ^ wanted).Norm());
    }
  }
  return widest;
}

template <class Nurbs> double VEXKyCstMatch::Turn<Nurbs>::GetGap(const VEXNurbsCurve& made) const {
  VEXCrvLimits from, to;
  _source.GetLimits(from);
  made.GetLimits(to);
  return std::max(_source.EvalPoint(from.GetLow()).DistanceTo(made.EvalPoint(to.GetLow())),
                  _source.EvalPoint(from.GetHigh()).DistanceTo(made.EvalPoint(to.GetHigh())));
}
