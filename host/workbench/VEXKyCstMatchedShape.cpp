#include "VEXKyCstMatchedShape.h"

#include <algorithm>
#include <utility>

#include "VEXDiaNoEngine.h"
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

/// In each sum every number has a factor of its own.
VEXKyCstMatchSums SumUp(const std::vector<double>& numbers) {
  constexpr std::uint32_t steps[] = {2654435769, 1779033703, 3144134277};
  VEXKyCstMatchSums sums{};
  std::uint32_t i = 0;
  for (const double number : numbers) {
    ++i;
    for (std::size_t k = 0; k < sums.size(); ++k)
      sums[k] += number * (i * steps[k] * 0x1p-32);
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

/// Neighbours may have changed without any need for another shape: then several makings have led to it.
template <class Nurbs>
typename VEXKyCstMatchedShape<Nurbs>::Made VEXKyCstMatchedShape<Nurbs>::FindFormer(const VEXKyCstMatchSums& sums,
                                                                                   const Matches& now) const {
  const auto isStillRight = [&now](const Making& making) {
    return std::all_of(making.by.begin(), making.by.end(), [&now](const VEXKyCstMatchSeen& one) {
      return std::all_of(now.begin(), now.end(), [&one](const VEXKyCstMatchSeen& match) {
        return match.constraint != one.constraint || match == one;
      });
    });
  };
  Made found;
  for (const auto& [step, former] : _former)
    if (AreNear(former.sums, sums) && (!found || isStillRight(*former.made)))
      found = former.made;
  return found;
}

template <class Nurbs>
void VEXKyCstMatchedShape<Nurbs>::Follow(const Nurbs& source, const std::function<Matches()>& see) {
  if (std::exchange(_seen, source.GetChangeCount()) == _seen)
    return;
  _refused.clear();
  KeepLatest();
  _made = FindFormer(SumUp(NumbersOf(source)), see());
  if (!_made)
    _made = std::make_shared<Making>(Making{Copy(source), {}, nullptr});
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
  if (!hold(_made->by))
    _made = std::make_shared<Making>(Making{Copy(source), {}, _made});
  else
    while (_made->before && hold(_made->before->by))
      _made = _made->before;
  return _made->start;
}

template <class Nurbs> void VEXKyCstMatchedShape<Nurbs>::KeepLatest() {
  if (_latest.shape)
    _former[_latest.step] = {VEXKySumUp(*_latest.shape.operator->()), _latest.made};
  _latest = {};
}

template <class Nurbs>
void VEXKyCstMatchedShape<Nurbs>::Write(const Matches& matches, const Nurbs& made, Nurbs& source) {
  const int step = VEXDiaNoEngine::GetNoEngine()->GetNumberAtWork();
  if (step != _latest.step)
    KeepLatest();
  if (!IsSame(made, source))
    source.Set(made.GetKernel());
  _seen = source.GetChangeCount();
  _made = std::make_shared<Making>(Making{_made->start, matches, _made->before});
  _latest = {Copy(source), _made, step};
}

template <class Nurbs> bool VEXKyCstMatchedShape<Nurbs>::HasRefused(const VEXKyCstMatchSeen& match) const {
  const auto found = _refused.find(match.constraint);
  return found != _refused.end() && found->second == match;
}

template class VEXKyCstMatchedShape<VEXNurbsSurface>;
template class VEXKyCstMatchedShape<VEXNurbsCurve>;
