/*
 * Tells for stretches along U and along V how much a surface bends, turns and twists and how fast
 * it runs, and where it has creases. For a spline this comes from the control points: knots are
 * put in where that helps, differences of neighbouring points limit the derivatives, and where
 * there are weights they replace most of these values. Other surfaces are measured at places side
 * by side, so their values are the largest that were met, not limits. Both ways fill the same u
 * and v, in which each stretch starts where the one before ends.
 */
#include "VEXSurfaceBends.h"

#include <GeomAdaptor_Surface.hxx>
#include <TColStd_Array1OfInteger.hxx>
#include <TColStd_Array1OfReal.hxx>

#include <algorithm>
#include <cmath>

#include "VEXControlPoints.h"
#include "VEXKernel.h"

namespace {

/// The knots of a surface along U or V.
struct Axis {
  int degree;
  // Only a reference: the surface that owns the knots has to outlive the axis.
  const TColStd_Array1OfReal& flat;

  double Knot(int i) const { return flat.Value(flat.Lower() + i); }
  // A knot is listed as often as it counts: 8 knots at degree 3 are 4 control points.
  int Count() const { return flat.Length() - degree - 1; } // control points
};

/// The control points of a surface.
struct Net {
  VEXMathGridOfPoints points;
  VEXMathGrid<double> weights; // empty: all the same
};

/// Control points of a high degree, or with weights, tell of far more bend than there is, those of its parts of little
/// more.
Handle(Geom_BSplineSurface) Quarter(const Handle(Geom_BSplineSurface) & surface) {
  constexpr int high = 5, most = 30;
  const bool isRational = surface->IsURational() || surface->IsVRational();
  // Weights count for both axes, the degree only for its own. An axis with more than 30 control
  // points stays as it is, because parting makes many new ones: the 4 of a single cubic span
  // become 6 and then 10.
  const bool isPartedU = (isRational || surface->UDegree() > high) && surface->NbUPoles() <= most,
             isPartedV = (isRational || surface->VDegree() > high) && surface->NbVPoles() <= most;
  if (!isPartedU && !isPartedV)
    return surface;
  // The knots go into a copy, so that the surface handed in stays as it is.
  const auto parts = Handle(Geom_BSplineSurface)::DownCast(surface->Copy());
  const auto halve = [](const TColStd_Array1OfReal& knots, int degree, auto insert) {
    TColStd_Array1OfReal middles(1, knots.Length() - 1);
    for (int i = 1; i <= middles.Length(); ++i)
      middles(i) = (knots(knots.Lower() + i - 1) + knots(knots.Lower() + i)) / 2;
    TColStd_Array1OfInteger times(1, middles.Length());
    times.Init(degree - 1); // once more would be a crease
    insert(middles, times);
  };
  // The second round halves what the first has made, so each span ends up in four parts.
  for (int time = 0; time < 2; ++time) {
    if (isPartedU)
      halve(TColStd_Array1OfReal(parts->UKnots()), parts->UDegree(),
            [&](const auto& knots, const auto& times) { parts->InsertUKnots(knots, times, 0, false); });
    if (isPartedV)
      halve(TColStd_Array1OfReal(parts->VKnots()), parts->VDegree(),
            [&](const auto& knots, const auto& times) { parts->InsertVKnots(knots, times, 0, false); });
  }
  return parts;
}

Net NetOf(const VEXNurbsSurface& nurbs, const Geom_BSplineSurface& surface) {
  Net net;
  VEXReadControlPoints(nurbs, net.points);
  // Knots that were put in change the number of control points, and those of the nurbs would no
  // longer fit the axes. The kernel counts its poles from 1, the net from 0.
  if (surface.NbUPoles() != net.points.GetNbRows() || surface.NbVPoles() != net.points.GetNbColumns()) { // of parts
    net.points.Resize(surface.NbUPoles(), surface.NbVPoles());
    for (int i = 0; i < surface.NbUPoles(); ++i)
      for (int j = 0; j < surface.NbVPoles(); ++j)
        net.points(i, j) = VEXFromKernel(surface.Pole(i + 1, j + 1));
  }
  if (!nurbs.IsRational())
    return net;
  net.weights.Resize(net.points.GetNbRows(), net.points.GetNbColumns());
  for (int i = 0; i < net.points.GetNbRows(); ++i)
    for (int j = 0; j < net.points.GetNbColumns(); ++j)
      net.weights(i, j) = surface.Weight(i + 1, j + 1);
  return net;
}

/// How much a surface bends along one axis, for each control point there: no point between them bends more.
struct Bending {
  std::vector<double> second; // largest second derivative
  std::vector<double> turn;   // largest turn of the tangent in a unit of the parameter
  std::vector<double> twist;  // largest mixed derivative
  std::vector<double> speed;  // largest first derivative
};

/// At(i, j) gives the control points, i along the axis.
template <class At> Bending BendingAlong(const Axis& axis, const Axis& across, At at) {
  const int n = axis.Count(), m = across.Count(), p = axis.degree, q = across.degree;
  Bending bending{std::vector<double>(n), std::vector<double>(n), std::vector<double>(n), std::vector<double>(n)};
  // Between equal knots there is no span: 0 stands in for a division by zero.
  const auto perSpan = [](double factor, double span) { return span > 0 ? factor / span : 0; };
  std::vector<double> perColumn(m);
  for (int j = 0; j + 1 < m; ++j)
    perColumn[j] = perSpan(q, across.Knot(j + q + 1) - across.Knot(j + 1));
  for (int i = 0; i + 1 < n; ++i) {
    // Differences of control points, scaled like this, are the control points of the derivative,
    // and a spline stays within the hull of its control points: so the longest of them is a limit.
    // At degree 2 with the knots 0 0 0 1 1 1, first is 2 / 1 and second is 1 / 1.
    const double first = perSpan(p, axis.Knot(i + p + 1) - axis.Knot(i + 1));
    const bool hasNext = i + 2 < n && p > 1;
    const double next = hasNext ? perSpan(p, axis.Knot(i + p + 2) - axis.Knot(i + 2)) : 0;
    const double second = hasNext ? perSpan(p - 1, axis.Knot(i + p + 1) - axis.Knot(i + 2)) : 0;
    double bend = 0, twist = 0, speed = 0, straightness = 1; // the cosine squared, with its sign
    VEXMathVector before;
    for (int j = 0; j < m; ++j) {
      const VEXMathVector here = (at(i + 1, j) - at(i, j)) * first;
      if (j > 0)
        twist = std::max(twist, (here - before).SquareNorm() * perColumn[j - 1] * perColumn[j - 1]);
      before = here;
      speed = std::max(speed, here.SquareNorm());
      if (!hasNext)
        continue;
      const VEXMathVector there = (at(i + 2, j) - at(i + 1, j)) * next;
      bend = std::max(bend, (there - here).SquareNorm());
      const double cosine = here * there, lengths = here.SquareNorm() * there.SquareNorm();
      // The least cosine belongs to the largest angle. Squared with its sign it needs no root here
      // and still tells 60 degrees, which is 0.25, from 120 degrees, which is -0.25. Differences
      // of almost no length have no direction and are passed over.
      if (lengths > 1e-30)
        straightness = std::min(straightness, cosine * std::abs(cosine) / lengths);
    }
    const double cosine = std::copysign(std::sqrt(std::abs(straightness)), straightness);
    bending.second[i] = std::sqrt(bend) * second;
    // In radians for a unit of the parameter. Rounding can push the cosine a little past 1, where
    // the arc cosine would not be a number, hence the clamp.
    bending.turn[i] = std::acos(std::clamp(cosine, -1.0, 1.0)) * second;
    bending.twist[i] = std::sqrt(twist);
    bending.speed[i] = std::sqrt(speed);
  }
  return bending;
}

/// From a knot to the next.
VEXBends BendsOf(const Axis& axis, const Bending& bending) {
  VEXBends bends;
  bends.start = axis.Knot(axis.degree);
  for (int span = axis.degree; span < axis.Count(); ++span) {
    VEXBends::Stretch stretch{axis.Knot(span + 1), 0, 0, 0, 0};
    if (stretch.end <= axis.Knot(span))
      continue;
    // Only degree + 1 control points reach into a span, the last of them with the number of the
    // span. That leaves as many first differences as the degree, and one second difference fewer:
    // span 5 at degree 3 takes the first ones from 2 to 4 and the second ones 2 and 3.
    for (int i = span - axis.degree; i < span; ++i) {
      stretch.twist = std::max(stretch.twist, bending.twist[i]);
      stretch.speed = std::max(stretch.speed, bending.speed[i]);
      if (i + 1 < span) {
        stretch.second = std::max(stretch.second, bending.second[i]);
        stretch.turn = std::max(stretch.turn, bending.turn[i]);
      }
    }
    bends.stretches.push_back(stretch);
    // As many equal knots as the degree leave the surface connected there but its tangent free to
    // jump. With 0 0 0 0 1 1 1 2 2 2 2 at degree 3, span 3 ends at knot 4, knots 4 to 6 are all 1,
    // and 1 becomes a crease. The end of the last span is the border and no crease.
    if (span + 1 < axis.Count() && axis.Knot(span + 1) == axis.Knot(span + axis.degree))
      bends.creases.push_back(stretch.end);
  }
  return bends;
}

/// How the weighted control points and their weights change, along one axis or both: seen from another place, the
/// points change by what their weights do.
struct Change {
  VEXMathVector point;
  double weight = 0;

  // The first part is the change with the origin moved to the middle, the second what the change
  // of weight does to points up to reach away from it. Without the move, a surface far from the
  // origin would seem to bend by its mere distance.
  double SeenFrom(const VEXMathVector& middle, double reach) const {
    return (point - middle * weight).Norm() + reach * std::abs(weight);
  }
  friend Change operator-(const Change& a, const Change& b) { return {a.point - b.point, a.weight - b.weight}; }
  friend Change operator*(const Change& a, double factor) { return {a.point * factor, a.weight * factor}; }
};

/// With weights. Weighted points and weights are polynomial, and a flat triangle stays one in projection: it is as far
/// off as both together, over the least weight. For each patch its own control points count, seen from their middle.
template <class At, class WeightAt>
void TakeWeightsIn(const Axis& axis, const Axis& across, At at, WeightAt weightAt, VEXBends& bends) {
  const int n = axis.Count(), m = across.Count(), p = axis.degree, q = across.degree;
  const auto perSpan = [](double factor, double span) { return span > 0 ? factor / span : 0; };
  VEXMathGrid<Change> first, second, mixed;
  for (VEXMathGrid<Change>* grid : {&first, &second, &mixed})
    grid->Resize(n, m);
  const auto weighted = [&](int i, int j) {
    return Change{(at(i, j) - VEXMathPoint()) * weightAt(i, j), weightAt(i, j)};
  };
  // The same differences as in BendingAlong, but kept one by one, because each patch looks at them
  // from a middle of its own.
  for (int i = 0; i + 1 < n; ++i)
    for (int j = 0; j < m; ++j)
      first(i, j) = (weighted(i + 1, j) - weighted(i, j)) * perSpan(p, axis.Knot(i + p + 1) - axis.Knot(i + 1));
  for (int i = 0; i + 1 < n; ++i)
    for (int j = 0; j < m; ++j) {
      if (i + 2 < n && p > 1)
        second(i, j) = (first(i + 1, j) - first(i, j)) * perSpan(p - 1, axis.Knot(i + p + 1) - axis.Knot(i + 2));
      if (j + 1 < m)
        mixed(i, j) = (first(i, j + 1) - first(i, j)) * perSpan(q, across.Knot(j + q + 1) - across.Knot(j + 1));
    }

  std::size_t next = 0;
  for (int span = p; span < n; ++span) {
    if (axis.Knot(span + 1) <= axis.Knot(span))
      continue;
    // BendsOf has made one stretch for each span that is not empty, in the same order. The test
    // above has to stay the same as there, or the values go to the wrong stretch. The turn is kept
    // as it was found without weights.
    VEXBends::Stretch& stretch = bends.stretches[next++];
    stretch.second = stretch.twist = stretch.speed = 0;
    for (int other = q; other < m; ++other) {
      if (across.Knot(other + 1) <= across.Knot(other))
        continue;
      VEXMathBox box;
      double least = weightAt(span, other);
      for (int i = span - p; i <= span; ++i)
        for (int j = other - q; j <= other; ++j) {
          box.Add(at(i, j));
          least = std::min(least, weightAt(i, j));
        }
      // With positive weights the patch lies within the box of its control points, so none of its
      // points is further from the middle than half the diagonal.
      const double reach = box.GetDiagonal() / 2;
      const VEXMathVector middle = box.GetLow() + (box.GetHigh() - box.GetLow()) * 0.5 - VEXMathPoint();
      for (int i = span - p; i < span; ++i)
        for (int j = other - q; j <= other; ++j) {
          stretch.speed = std::max(stretch.speed, first(i, j).SeenFrom(middle, reach) / least);
          if (i + 1 < span)
            stretch.second = std::max(stretch.second, second(i, j).SeenFrom(middle, reach) / least);
          if (j < other)
            stretch.twist = std::max(stretch.twist, mixed(i, j).SeenFrom(middle, reach) / least);
        }
    }
  }
}

} // namespace

// The box that the constructor gets plays no part here: the stretches cover the whole range of the
// knots.
void VEXSurfaceBends::ReadSpline(const VEXNurbsSurface& nurbs) {
  const auto surface = Quarter(Handle(Geom_BSplineSurface)::DownCast(VEXKernelSurface(&nurbs)));
  const Axis alongU{surface->UDegree(), surface->UKnotSequence()}, alongV{surface->VDegree(), surface->VKnotSequence()};
  const Net net = NetOf(nurbs, *surface);
  const auto read = [&](const Axis& axis, const Axis& across, bool isU) {
    const auto at = [&](const auto& items) {
      // Swapped indices let the same code read both axes.
      return [&items, isU](int i, int j) { return isU ? items(i, j) : items(j, i); };
    };
    VEXBends bends = BendsOf(axis, BendingAlong(axis, across, at(net.points)));
    if (!net.weights.IsEmpty())
      TakeWeightsIn(axis, across, at(net.points), at(net.weights), bends);
    return bends;
  };
  u = read(alongU, alongV, true);
  v = read(alongV, alongU, false);
}

namespace {

/// A surface seen at places side by side.
class Places {
public:
  Places(const Handle(Geom_Surface) & surface, const VEXSurfaceBends::Box& box)
      : _surface(surface), _adaptor(surface, box.uLow, box.uHigh, box.vLow, box.vHigh),
        _isRuledFlat(_adaptor.GetType() == GeomAbs_Cone) {
    // Between these bounds all derivatives are continuous, so a jump in them falls between two
    // stretches and not within one. There is one bound more than there are intervals.
    TColStd_Array1OfReal us(1, _adaptor.NbUIntervals(GeomAbs_CN) + 1), vs(1, _adaptor.NbVIntervals(GeomAbs_CN) + 1);
    _adaptor.UIntervals(us, GeomAbs_CN);
    _adaptor.VIntervals(vs, GeomAbs_CN);
    _u = Divide(us);
    _v = Divide(vs);
  }

  VEXBends AlongU() { return Along(_u, _v, _creasesU, true); }
  VEXBends AlongV() { return Along(_v, _u, _creasesV, false); }
  // Has to run before AlongU and AlongV, which copy the creases found so far. The first and the
  // last bound are the ends of the surface and no creases: of three intervals, bounds 2 and 3 are
  // taken.
  void FindCreases() {
    const auto read = [](auto number, auto intervals, std::vector<double>& creases) {
      TColStd_Array1OfReal bounds(1, number + 1);
      intervals(bounds);
      for (int i = 2; i <= number; ++i)
        creases.push_back(bounds(i));
    };
    read(
        _adaptor.NbUIntervals(GeomAbs_C1), [&](auto& bounds) { _adaptor.UIntervals(bounds, GeomAbs_C1); }, _creasesU);
    read(
        _adaptor.NbVIntervals(GeomAbs_C1), [&](auto& bounds) { _adaptor.VIntervals(bounds, GeomAbs_C1); }, _creasesV);
  }

private:
  std::vector<double> Divide(const TColStd_Array1OfReal& bounds) const {
    // The kernel lists plane, cylinder, cone, sphere and torus first, up to the torus; these
    // change evenly and need fewer places. With 4 parts the bounds 0, 1, 3 give 0, 0.25, 0.5,
    // 0.75, 1, 1.5, 2, 2.5 and, added after the loop, 3.
    const int parts = _adaptor.GetType() <= GeomAbs_Torus ? 4 : 12;
    std::vector<double> params;
    for (int i = bounds.Lower(); i < bounds.Upper(); ++i)
      for (int k = 0; k < parts; ++k)
        params.push_back(bounds(i) + (bounds(i + 1) - bounds(i)) * k / parts);
    params.push_back(bounds(bounds.Upper()));
    return params;
  }

  VEXBends Along(const std::vector<double>& params, const std::vector<double>& across,
                 const std::vector<double>& creases, bool isU) const {
    VEXBends bends{params.front(), {}, creases};
    VEXBends::Stretch before = At(params.front(), across, isU);
    // A stretch takes the largest values from its start, its middle and its end. Neighbours share
    // the line between them, so 4 stretches need 9 calls of At.
    for (std::size_t i = 1; i < params.size(); ++i) {
      const VEXBends::Stretch middle = At((params[i - 1] + params[i]) / 2, across, isU),
                              after = At(params[i], across, isU);
      const auto most = [&](double VEXBends::Stretch::*value) {
        return std::max({before.*value, middle.*value, after.*value});
      };
      bends.stretches.push_back({params[i], most(&VEXBends::Stretch::second), most(&VEXBends::Stretch::twist),
                                 most(&VEXBends::Stretch::turn), most(&VEXBends::Stretch::speed)});
      before = after;
    }
    return bends;
  }

  VEXBends::Stretch At(double t, const std::vector<double>& across, bool isU) const {
    VEXBends::Stretch most{t, 0, 0, 0, 0};
    gp_Pnt p;
    gp_Vec su, sv, suu, svv, suv;
    for (const double w : across) {
      try {
        _surface->D2(isU ? t : w, isU ? w : t, p, su, sv, suu, svv, suv);
      } catch (const Standard_Failure&) {
        continue; // no derivatives here: its neighbours tell
      }
      const gp_Vec &first = isU ? su : sv, &second = isU ? suu : svv;
      most.second = std::max(most.second, second.Magnitude());
      most.speed = std::max(most.speed, first.Magnitude());
      // Two straight lines of a cone meet at its apex and so lie in one plane: the mixed
      // derivative is not zero, yet the strip between them is not twisted.
      if (!_isRuledFlat)
        most.twist = std::max(most.twist, suv.Magnitude());
      // Only the part of the second derivative across the tangent turns it. On a circle of radius
      // 2, run through by its angle, both derivatives are 2 long, their product is 4, and 4 / 4 is
      // one radian for each unit. Where the surface is pinched to a point there is no tangent to
      // turn.
      if (first.SquareMagnitude() > 1e-20)
        most.turn = std::max(most.turn, first.Crossed(second).Magnitude() / first.SquareMagnitude());
    }
    return most;
  }

  Handle(Geom_Surface) _surface;
  GeomAdaptor_Surface _adaptor;
  bool _isRuledFlat; // although its lines are not parallel
  std::vector<double> _u, _v, _creasesU, _creasesV;
};

} // namespace

void VEXSurfaceBends::ReadPlaces(const VEXSurface& surface, const Box& box) {
  Places places(VEXKernelSurface(&surface), box);
  places.FindCreases();
  u = places.AlongU();
  v = places.AlongV();
}

VEXSurfaceBends::VEXSurfaceBends(const VEXSurface* surface, const Box& box) {
  VEXGuard([&] {
    const auto* nurbs = dynamic_cast<const VEXNurbsSurface*>(surface);
    nurbs ? ReadSpline(*nurbs) : ReadPlaces(*surface, box);
  });
}
