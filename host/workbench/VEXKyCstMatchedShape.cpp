#include "VEXKyCstMatchedShape.h"

#include <algorithm>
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

constexpr double hair = 1e-6;

/// All but the control points.
bool HaveSameFrame(const VEXNurbsSurface& a, const VEXNurbsSurface& b) {
  const VEXKnotVector &u = *a.GetKnotVectorU(), &v = *a.GetKnotVectorV();
  if (!(u == *b.GetKnotVectorU()) || !(v == *b.GetKnotVectorV()))
    return false;
  const bool haveWeights = a.IsRational() || b.IsRational();
  for (int i = 1; haveWeights && i <= u.GetNumberOfVertices(); ++i)
    for (int j = 1; j <= v.GetNumberOfVertices(); ++j)
      if (a.GetOneWeight(i, j) != b.GetOneWeight(i, j))
        return false;
  return true;
}

template <class LeftOut> bool IsSameBut(const VEXNurbsSurface& a, const VEXNurbsSurface& b, LeftOut isLeftOut) {
  if (!HaveSameFrame(a, b))
    return false;
  VEXMathPoint p, q;
  for (int i = 1; i <= a.GetKnotVectorU()->GetNumberOfVertices(); ++i)
    for (int j = 1; j <= a.GetKnotVectorV()->GetNumberOfVertices(); ++j) {
      a.GetOneControlPoint(i, j, p);
      b.GetOneControlPoint(i, j, q);
      if (p.DistanceTo(q) > hair && !isLeftOut(i, j, q - p))
        return false;
    }
  return true;
}

bool IsSame(const VEXNurbsSurface& a, const VEXNurbsSurface& b) {
  return IsSameBut(a, b, [](int, int, const VEXMathVector&) { return false; });
}
bool IsSame(const VEXNurbsCurve& a, const VEXNurbsCurve& b) {
  if (!(*a.GetKnotVector() == *b.GetKnotVector()))
    return false;
  VEXMathPoint p, q;
  for (int i = 1; i <= a.GetKnotVector()->GetNumberOfVertices(); ++i) {
    a.GetOneControlPoint(i, p);
    b.GetOneControlPoint(i, q);
    if (p.DistanceTo(q) > hair || a.GetOneWeight(i) != b.GetOneWeight(i))
      return false;
  }
  return true;
}

template <class Nurbs> void SetTo(Nurbs& shape, const Nurbs& like) {
  shape.Set(VEXKyCstMatchedShape<Nurbs>::Copy(like)->GetKernel());
}

} // namespace

template <class Nurbs> VEXVar<Nurbs> VEXKyCstMatchedShape<Nurbs>::Copy(const Nurbs& shape) {
  return VEXVar<Nurbs>(static_cast<Nurbs*>(VEXTemporary<Nurbs>(CopyIn(shape.GetHome(), &shape))));
}

// What has become of it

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
  return _changes[step->number] = {engine.IsReplaying() ? nullptr : _latest, nullptr, step};
}

/// Neighbours may have changed without any need for another shape: then several steps have led to it, and the last one
/// that stands counts.
template <class Nurbs>
typename VEXKyCstMatchedShape<Nurbs>::SharedOrigin VEXKyCstMatchedShape<Nurbs>::FindFormer(const Nurbs& source) const {
  for (const bool stands : {true, false})
    for (auto one = _changes.rbegin(); one != _changes.rend(); ++one) {
      const auto outcome = one->second.step.lock();
      for (const SharedOrigin& state : {one->second.after, one->second.before})
        if (state && (!outcome || outcome->stands) == stands && IsSame(*state->made, source))
          return state;
    }
  return nullptr;
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::TakeBackHeld(const IsHeld& isHeld, Nurbs& source) {
  if constexpr (IsSurface)
    if (_latest && _seen != source.GetChangeCount() && IsSameBut(*_latest->made, source, isHeld))
      SetTo(source, *_latest->made);
}

/// A change that began with somebody else's work doesn't know what was before.
template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::Follow(const Nurbs& source, const Matches& holders) {
  _holders = holders;
  if (std::exchange(_seen, source.GetChangeCount()) == _seen)
    return;
  _latest = nullptr;
  GetChangeAtWork();
  _latest = FindFormer(source);
  if (_latest) {
    _origin = _latest;
    return;
  }
  if constexpr (IsSurface)
    if (_origin && _origin->made && HaveSameFrame(*_origin->made, source)) {
      Matches unseen = _origin->matches;
      for (VEXKyCstMatchSeen& match : unseen)
        match.target.clear();
      return Begin({.start = _origin->start, .matches = unseen, .changed = Copy(source)});
    }
  Begin({.start = Copy(source)});
}

template <class Nurbs>
typename VEXKyCstMatchedShape<Nurbs>::SharedOrigin VEXKyCstMatchedShape<Nurbs>::FindLast() const {
  const int last = VEXDiaNoEngine::GetNoEngine()->GetOutcomeAtWork()->number;
  const auto next = _changes.upper_bound(last);
  if (next != _changes.end() && next->second.before)
    return next->second.before;
  const bool isKnown = next != _changes.begin() && (std::prev(next)->first == last || next == _changes.end());
  return isKnown ? std::prev(next)->second.after : nullptr;
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::GoBack(Nurbs& source) {
  ForgetGone();
  if (source.GetChangeCount() != _seen)
    return _latest.reset(); // nor is it what they have left last
  const SharedOrigin state = FindLast();
  if (!state)
    return;
  if (!IsSame(*state->made, source))
    SetTo(source, *state->made);
  _seen = source.GetChangeCount();
  _latest = _origin = state;
}

// What it is made from

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::Contain(const Matches& all, const Matches& matches) {
  return std::all_of(matches.begin(), matches.end(), [&](const VEXKyCstMatchSeen& match) {
    return std::find(all.begin(), all.end(), match) != all.end();
  });
}

template <class Nurbs>
const Nurbs& VEXKyCstMatchedShape<Nurbs>::GetStartFor(const Matches& matches, const Nurbs& source) {
  const auto hold = [&matches](const Matches& former) {
    return std::all_of(former.begin(), former.end(), [&](const VEXKyCstMatchSeen& one) {
      return std::any_of(matches.begin(), matches.end(),
                         [&](const VEXKyCstMatchSeen& match) { return match.constraint == one.constraint; });
    });
  };
  _untried = _origin;
  if (!hold(_origin->matches))
    Begin({.start = Copy(source), .earlier = _origin});
  while (_origin->earlier && hold(_origin->earlier->matches)) { // which has made another shape
    const Origin& earlier = *_origin->earlier;
    Begin({.start = earlier.start, .earlier = earlier.earlier, .changed = earlier.changed, .change = earlier.change});
  }
  return *(_tried = _origin->start);
}

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::AddChange(Nurbs& made) {
  if constexpr (IsSurface) {
    if (_origin->changed) {
      Origin known = *_origin;
      known.change = VEXChangeBetween(&made, known.changed, made.GetHome()->GetResolution(0));
      if (!known.change.Get())
        known.start = known.changed;
      known.changed = nullptr;
      Begin(known);
      if (!known.change.Get())
        return SetTo(made, *known.start), true;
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
  if (made)
    source.Set(made->GetKernel());
  _seen = source.GetChangeCount();
  Origin done = *_origin;
  done.matches = matches;
  done.made = made || !_latest ? Copy(source) : _latest->made; // steps that leave it as it is share one
  Begin(done);
  _latest = _origin;
  for (const VEXKyCstMatchSeen& match : matches)
    if (IsRefused(match.constraint))
      _refused.erase(match.constraint);
  if (!VEXDiaNoEngine::GetNoEngine()->IsReplaying())
    change.after = _latest;
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::Refuse(int constraint, const VEXUnicodeString& reason) {
  _origin = _untried;
  _refused[constraint] = {_tried, _holders, reason};
}

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::IsRefused(int constraint) const {
  const auto found = _refused.find(constraint);
  if (found == _refused.end() || found->second.holders != _holders)
    return false;
  const Origin* origin = _origin.get();
  while (origin && origin->start != found->second.start)
    origin = origin->earlier.get();
  return origin;
}

template <class Nurbs> VEXUnicodeString VEXKyCstMatchedShape<Nurbs>::GetReason(int constraint) const {
  const auto found = _refused.find(constraint);
  return found != _refused.end() ? found->second.reason : VEXUnicodeString();
}

template class VEXKyCstMatchedShape<VEXNurbsSurface>;
template class VEXKyCstMatchedShape<VEXNurbsCurve>;
