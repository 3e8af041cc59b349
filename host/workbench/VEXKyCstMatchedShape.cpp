#include "VEXKyCstMatchedShape.h"

#include <algorithm>
#include <random>
#include <utility>

#include "VEXDiaNoEngine.h"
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

/// All that make up a shape.
std::vector<double> NumbersOf(const VEXNurbsSurface& surface) {
  const VEXKnotVector &u = *surface.GetKnotVectorU(), &v = *surface.GetKnotVectorV();
  const int nu = u.GetNumberOfVertices(), nv = v.GetNumberOfVertices(), isRational = surface.IsRational();
  std::vector<double> numbers;
  numbers.reserve(static_cast<std::size_t>(nu * nv * 4 + 2 * (nu + nv + 2)));
  Append(numbers, u);
  Append(numbers, v);
  VEXMathPoint pole;
  for (int i = 1; i <= nu; ++i)
    for (int j = 1; j <= nv; ++j) {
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

bool AreNear(const VEXKyCstMatchSums& a, const VEXKyCstMatchSums& b) {
  return std::equal(a.begin(), a.end(), b.begin(), [](double x, double y) { return std::abs(x - y) <= 1e-5; });
}

} // namespace

VEXKyCstMatchSums VEXKySumUp(const VEXNurbsSurface& surface) { return SumUp(NumbersOf(surface)); }
VEXKyCstMatchSums VEXKySumUp(const VEXNurbsCurve& curve) { return SumUp(NumbersOf(curve)); }

template <class Nurbs> VEXVar<Nurbs> VEXKyCstMatchedShape<Nurbs>::Copy(const Nurbs& shape) {
  return VEXVar<Nurbs>(static_cast<Nurbs*>(VEXTemporary<Nurbs>(CopyIn(shape.GetHome(), &shape))));
}

/// Neighbours may have changed without any need for another shape: then several steps have led to it, and the last one
/// that stands counts. A step that is going back may pass through shapes that it has made itself.
template <class Nurbs>
typename VEXKyCstMatchedShape<Nurbs>::SharedOrigin
VEXKyCstMatchedShape<Nurbs>::FindFormer(const VEXKyCstMatchSums& sums) const {
  const auto isUndone = [](const Step& step) {
    const auto outcome = step.lock();
    return outcome && !outcome->stands;
  };
  for (const bool undone : {false, true})
    for (auto one = _former.rbegin(); one != _former.rend(); ++one)
      if (isUndone(one->second.step) == undone && AreNear(one->second.sums, sums))
        return one->second.origin;
  return nullptr;
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::Follow(const Nurbs& source) {
  if (std::exchange(_seen, source.GetChangeCount()) == _seen)
    return;
  _refused.clear();
  KeepLatest();
  if (const SharedOrigin former = FindFormer(SumUp(NumbersOf(source))); former)
    _origin = former;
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

/// Those of steps that nobody can undo or redo go.
template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::KeepLatest() {
  if (!_latest.shape)
    return;
  const Latest left = std::exchange(_latest, {});
  std::erase_if(_former, [](const auto& one) { return one.second.step.expired(); });
  _former[left.number] = {VEXKySumUp(*left.shape.operator->()), left.origin, left.step};
}

template <class Nurbs>
void VEXKyCstMatchedShape<Nurbs>::Write(const Matches& matches, const Nurbs& made, Nurbs& source) {
  const auto step = VEXDiaNoEngine::GetNoEngine()->GetOutcomeAtWork();
  if (step->number != _latest.number)
    KeepLatest();
  if (!IsSame(made, source))
    source.Set(made.GetKernel());
  _seen = source.GetChangeCount();
  _origin = std::make_shared<Origin>(
      Origin{_origin->start, matches, _origin->earlier, FrameOf(source), _origin->changed, _origin->change});
  _latest = {Copy(source), _origin, step, step->number};
}

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::HasRefused(const VEXKyCstMatchSeen& match) const {
  const auto found = _refused.find(match.constraint);
  return found != _refused.end() && found->second == match;
}

template class VEXKyCstMatchedShape<VEXNurbsSurface>;
template class VEXKyCstMatchedShape<VEXNurbsCurve>;
