#include "VEXKyCstMatchedShape.h"

#include <algorithm>
#include <random>
#include <utility>

#include "VEXDiaNoEngine.h"
#include "VEXFeatureChange.h"
#include "VEXSurfaceChange.h"
#include "VEXTemporary.h"

namespace {

VEXNurbsSurface* CopyIn(VEXGeoFactory* factory, const VEXNurbsSurface* like) {
  return factory->CreateNurbsSurface(like);
}
VEXNurbsCurve* CopyIn(VEXGeoFactory* factory, const VEXNurbsCurve* like) { return factory->CreateNurbsCurve(like); }

void Append(std::vector<double>& numbers, const VEXKnotVector& knots) {
  numbers.push_back(knots.GetDegree());
  for (int i = 1; i <= knots.GetNumberOfKnots(); ++i)
    numbers.insert(numbers.end(), {knots.GetKnot(i), double(knots.GetKnotMultiplicity(i))});
}

void Append(std::vector<double>& numbers, const VEXMathPoint& pole) {
  numbers.insert(numbers.end(), {pole.x, pole.y, pole.z});
}

/// All but the control points.
std::vector<double> FrameOf(const VEXNurbsSurface& surface) {
  const VEXKnotVector &u = *surface.GetKnotVectorU(), &v = *surface.GetKnotVectorV();
  std::vector<double> numbers;
  Append(numbers, u);
  Append(numbers, v);
  for (int i = 1; surface.IsRational() && i <= u.GetNumberOfVertices(); ++i)
    for (int j = 1; j <= v.GetNumberOfVertices(); ++j)
      numbers.push_back(surface.GetOneWeight(i, j));
  return numbers;
}
std::vector<double> FrameOf(const VEXNurbsCurve&) { return {}; }

/// All that make up a shape there.
std::vector<double> NumbersOf(const VEXNurbsSurface& surface, int fromU, int toU, int fromV, int toV) {
  std::vector<double> numbers;
  numbers.reserve(static_cast<std::size_t>((toU - fromU + 1) * (toV - fromV + 1) * 4));
  Append(numbers, *surface.GetKnotVectorU());
  Append(numbers, *surface.GetKnotVectorV());
  const int isRational = surface.IsRational();
  VEXMathPoint pole;
  for (int i = fromU; i <= toU; ++i)
    for (int j = fromV; j <= toV; ++j) {
      surface.GetOneControlPoint(i, j, pole);
      Append(numbers, pole);
      if (isRational)
        numbers.push_back(surface.GetOneWeight(i, j));
    }
  return numbers;
}
std::vector<double> NumbersOf(const VEXNurbsCurve& curve) {
  std::vector<double> numbers;
  Append(numbers, *curve.GetKnotVector());
  VEXMathPoint pole;
  for (int i = 1; i <= curve.GetKnotVector()->GetNumberOfVertices(); ++i) {
    curve.GetOneControlPoint(i, pole);
    Append(numbers, pole);
    numbers.push_back(curve.GetOneWeight(i));
  }
  return numbers;
}

bool IsSame(const VEXNurbsSurface& a, const VEXNurbsSurface& b) {
  const VEXKnotVector &u = *a.GetKnotVectorU(), &v = *a.GetKnotVectorV();
  if (!(u == *b.GetKnotVectorU()) || !(v == *b.GetKnotVectorV()))
    return false;
  VEXMathPoint p, q;
  for (int i = 1; i <= u.GetNumberOfVertices(); ++i)
    for (int j = 1; j <= v.GetNumberOfVertices(); ++j) {
      a.GetOneControlPoint(i, j, p);
      b.GetOneControlPoint(i, j, q);
      if (p.DistanceTo(q) > 1e-6 || a.GetOneWeight(i, j) != b.GetOneWeight(i, j))
        return false;
    }
  return true;
}
bool IsSame(const VEXNurbsCurve& a, const VEXNurbsCurve& b) {
  if (!(*a.GetKnotVector() == *b.GetKnotVector()))
    return false;
  VEXMathPoint p, q;
  for (int i = 1; i <= a.GetKnotVector()->GetNumberOfVertices(); ++i) {
    a.GetOneControlPoint(i, p);
    b.GetOneControlPoint(i, q);
    if (p.DistanceTo(q) > 1e-6 || a.GetOneWeight(i) != b.GetOneWeight(i))
      return false;
  }
  return true;
}

/// In each sum every number has a factor of its own, none near 0. They follow no rule, as what people do often does.
VEXKyCstMatchSums SumUp(const std::vector<double>& numbers) {
  std::minstd_rand random;
  VEXKyCstMatchSums sums{};
  for (const double number : numbers) {
    double factor = 0.5 + static_cast<double>(random()) / std::minstd_rand::max();
    for (double& sum : sums) {
      sum += number * factor;
      factor *= factor;
    }
  }
  return sums;
}

} // namespace

VEXKyCstMatchSums VEXKySumUp(const VEXNurbsSurface& surface) {
  return SumUp(NumbersOf(surface, 1, surface.GetKnotVectorU()->GetNumberOfVertices(), 1,
                         surface.GetKnotVectorV()->GetNumberOfVertices()));
}
VEXKyCstMatchSums VEXKySumUp(const VEXNurbsSurface& surface, const VEXSurfaceSide& side, int rows) {
  const int nu = surface.GetKnotVectorU()->GetNumberOfVertices(), nv = surface.GetKnotVectorV()->GetNumberOfVertices();
  const int across = side.isAlongU ? nv : nu, count = std::min(rows, across);
  const int from = side.isHigh ? across - count + 1 : 1, to = from + count - 1;
  return SumUp(side.isAlongU ? NumbersOf(surface, 1, nu, from, to) : NumbersOf(surface, from, to, 1, nv));
}
bool VEXKyCstMatchSeen::operator==(const VEXKyCstMatchSeen& other) const {
  constexpr double hair = 1e-5;
  return constraint == other.constraint &&
         std::equal(target.begin(), target.end(), other.target.begin(), other.target.end(),
                    [](double a, double b) { return std::abs(a - b) <= hair; });
}

VEXKyCstMatchSums VEXKySumUp(const VEXNurbsCurve& curve) { return SumUp(NumbersOf(curve)); }

template <class Nurbs> VEXVar<Nurbs> VEXKyCstMatchedShape<Nurbs>::Copy(const Nurbs& shape) {
  return VEXVar<Nurbs>(static_cast<Nurbs*>(VEXTemporary<Nurbs>(CopyIn(shape.GetHome(), &shape))));
}

/// What is done without a step belongs to the one that comes next, or to none if undo or redo comes before that.
template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::ForgetGone() {
  const int last = VEXDiaNoEngine::GetNoEngine()->GetOutcomeAtWork()->number;
  std::erase_if(_changes, [last](const auto& one) {
    const auto outcome = one.second.step.lock();
    return !outcome || (outcome->stands && outcome->number > last);
  });
}

template <class Nurbs> typename VEXKyCstMatchedShape<Nurbs>::Change& VEXKyCstMatchedShape<Nurbs>::GetChangeAtWork() {
  const VEXDiaNoEngine& engine = *VEXDiaNoEngine::GetNoEngine();
  const auto step = engine.GetOutcomeAtWork();
  if (const auto found = _changes.find(step->number); found != _changes.end())
    return found->second;
  ForgetGone();
  return _changes[step->number] = {engine.IsReplaying() ? State() : _latest, {}, step};
}

/// Neighbours may have changed without any need for another shape: then several steps have led to it, and the last one
/// that stands counts.
template <class Nurbs>
typename VEXKyCstMatchedShape<Nurbs>::State VEXKyCstMatchedShape<Nurbs>::FindFormer(const Nurbs& source) const {
  const auto isUndone = [](const Step& step) {
    const auto outcome = step.lock();
    return outcome && !outcome->stands;
  };
  for (const bool undone : {false, true})
    for (auto one = _changes.rbegin(); one != _changes.rend(); ++one)
      for (const State& state : {one->second.after, one->second.before})
        if (state.shape && isUndone(one->second.step) == undone && IsSame(*state.shape.operator->(), source))
          return state;
  return {};
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::TakeBackHeld(const IsHeld& isHeld, Nurbs& source) {
  if constexpr (IsSurface) {
    if (_seen == source.GetChangeCount() || !_latest.shape || _latest.origin->frame != FrameOf(source))
      return;
    const Nurbs& left = *_latest.shape.operator->();
    VEXMathPoint p, q;
    for (int i = 1; i <= source.GetKnotVectorU()->GetNumberOfVertices(); ++i)
      for (int j = 1; j <= source.GetKnotVectorV()->GetNumberOfVertices(); ++j) {
        left.GetOneControlPoint(i, j, p);
        source.GetOneControlPoint(i, j, q);
        if (p.DistanceTo(q) > 1e-6 && !isHeld(i, j))
          return;
      }
    source.Set(Copy(left)->GetKernel());
  }
}

/// A change that began with somebody else's work doesn't know what was before.
template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::Follow(const Nurbs& source) {
  if (std::exchange(_seen, source.GetChangeCount()) == _seen)
    return;
  _latest = {};
  GetChangeAtWork();
  _latest = FindFormer(source);
  if (_latest.origin)
    _origin = _latest.origin;
  else if (IsSurface && _origin && _origin->frame == FrameOf(source)) {
    Matches unseen = _origin->matches;
    for (VEXKyCstMatchSeen& match : unseen)
      match.target.clear();
    _origin = std::make_shared<Origin>(Origin{_origin->start, unseen, nullptr, {}, Copy(source), {}});
  } else
    _origin = std::make_shared<Origin>(Origin{Copy(source), {}, nullptr, {}, {}, {}});
}

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::Contain(const Matches& all, const Matches& matches) {
  return std::all_of(matches.begin(), matches.end(), [&](const VEXKyCstMatchSeen& match) {
    return std::find(all.begin(), all.end(), match) != all.end();
  });
}

template <class Nurbs>
const Nurbs* VEXKyCstMatchedShape<Nurbs>::GetStartFor(const Matches& matches, const Nurbs& source) {
  const auto hold = [&matches](const Matches& former) {
    return std::all_of(former.begin(), former.end(), [&](const VEXKyCstMatchSeen& one) {
      return std::any_of(matches.begin(), matches.end(),
                         [&](const VEXKyCstMatchSeen& match) { return match.constraint == one.constraint; });
    });
  };
  _untried = _origin;
  if (!hold(_origin->matches))
    _origin = std::make_shared<Origin>(Origin{Copy(source), {}, _origin, {}, {}, {}});
  while (_origin->earlier && hold(_origin->earlier->matches)) { // which has made another shape
    const Origin& earlier = *_origin->earlier;
    _origin = std::make_shared<Origin>(Origin{earlier.start, {}, earlier.earlier, {}, earlier.changed, earlier.change});
  }
  return _origin->start;
}

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::AddChange(Nurbs& made) {
  if constexpr (IsSurface) {
    if (_origin->changed) {
      const auto known = std::make_shared<Origin>(*_origin);
      known->changed = {};
      known->change = VEXChangeBetween(&made, _origin->changed, made.GetHome()->GetResolution(0));
      if (!known->change.Get())
        known->start = _origin->changed;
      _origin = known;
      if (!known->change.Get())
        return made.Set(Copy(*known->start.operator->())->GetKernel()), true;
    }
    if (_origin->change.Get())
      return VEXAddChange(_origin->change, &made), true;
  }
  return false;
}

template <class Nurbs>
bool VEXKyCstMatchedShape<Nurbs>::IsToMove(const Matches& matches, const Nurbs& source, const Nurbs& made, double gap,
                                           bool closesOnly) {
  if (IsSame(made, source))
    return false;
  const int change = VEXFeatureChange::GetNumber();
  if (std::exchange(_change, change) != change)
    _gaps.clear();
  std::vector<int> movers;
  for (const VEXKyCstMatchSeen& match : matches)
    movers.push_back(match.constraint);
  const auto [last, isFirst] = _gaps.try_emplace({movers, closesOnly}, VEXMathInfinite);
  return isFirst || (gap > VisibleGap && gap < 0.8 * std::exchange(last->second, gap));
}

template <class Nurbs>
void VEXKyCstMatchedShape<Nurbs>::Write(const Matches& matches, const Nurbs* made, Nurbs& source) {
  Change& change = GetChangeAtWork();
  if (made) {
    source.Set(made->GetKernel());
    _latest.shape = {};
  }
  _seen = source.GetChangeCount();
  _origin = std::make_shared<Origin>(
      Origin{_origin->start, matches, _origin->earlier, FrameOf(source), _origin->changed, _origin->change});
  for (const VEXKyCstMatchSeen& match : matches)
    _refused.erase(match.constraint);
  _latest = {_latest.shape ? _latest.shape : Copy(source), _origin}; // steps that leave it as it is share one
  if (!change.after.shape || !VEXDiaNoEngine::GetNoEngine()->IsReplaying())
    change.after = _latest;
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::GoBack(Nurbs& source) {
  ForgetGone();
  const int last = VEXDiaNoEngine::GetNoEngine()->GetOutcomeAtWork()->number;
  if (_changes.empty() || source.GetChangeCount() != _seen)
    return;
  const auto next = _changes.upper_bound(last);
  State state;
  if (next != _changes.end())
    state = next->second.before;
  if (!state.shape && next != _changes.begin() && (std::prev(next)->first == last || next == _changes.end()))
    state = std::prev(next)->second.after;
  if (!state.shape)
    return;
  const Nurbs& shape = *state.shape.operator->();
  if (!IsSame(shape, source))
    source.Set(Copy(shape)->GetKernel());
  _seen = source.GetChangeCount();
  _latest = state;
  _origin = state.origin;
  _refused.clear();
}

template <class Nurbs>
void VEXKyCstMatchedShape<Nurbs>::Refuse(int constraint, const Matches& holders, const VEXUnicodeString& reason) {
  _origin = _untried;
  _refused[constraint] = {_origin->start, holders, reason};
}

template <class Nurbs>
const VEXUnicodeString* VEXKyCstMatchedShape<Nurbs>::GetRefusal(int constraint, const Matches& holders) const {
  const auto found = _refused.find(constraint);
  const bool isSo =
      found != _refused.end() && found->second.start == _origin->start && found->second.holders == holders;
  return isSo ? &found->second.reason : nullptr;
}

template class VEXKyCstMatchedShape<VEXNurbsSurface>;
template class VEXKyCstMatchedShape<VEXNurbsCurve>;
