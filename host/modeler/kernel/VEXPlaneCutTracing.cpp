/*
 * Traces the curves that a surface and a plane have in common, as cubic splines in the surface's
 * parameters. Trace turns the samples into heights above the plane, settles on which side each
 * counts, and gets contours between them. Follow walks one contour: Meet finds exact places on it,
 * Join lays arcs between these and splits them where they stray, and MakeSpline strings the arcs
 * together. _heights, _contour and _arcs hand the state from step to step, so they must be set in
 * that order. Places are in scaled parameters, and are divided by the scale before the surface is
 * asked.
 */
#include "VEXPlaneCutTracing.h"

#include <algorithm>

#include "VEXKernelGuard.h"

namespace {

// The marks between the ends tell two curves apart that share both ends.
constexpr double marks[] = {0, 0.3, 0.6, 1}; // along a curve

gp_Pnt2d PointAt(const Geom2d_BSplineCurve& curve, double ratio) {
  return curve.Value(curve.FirstParameter() + ratio * (curve.LastParameter() - curve.FirstParameter()));
}

/// Whether two curves are one: where a plane touches a surface along a line, the samples show it from either side.
bool AreOne(const Geom2d_BSplineCurve& a, const Geom2d_BSplineCurve& b) {
  // Measured to the middle, since on a closed curve the distance between the ends would be 0.
  const double near = 1e-6 * PointAt(a, 0).Distance(PointAt(a, 0.5));
  const auto match = [&](bool isTurned) {
    return std::all_of(std::begin(marks), std::end(marks),
                       [&](double at) { return PointAt(a, at).Distance(PointAt(b, isTurned ? 1 - at : at)) <= near; });
  };
  return match(false) || match(true);
}

} // namespace

// Samples

VEXSampledValues VEXPlaneCut::Tracing::GetHeights() const {
  VEXSampledValues heights{_u.Size(), _v.Size(), {}, {}};
  const VEXMathPoint* point = _points;
  heights.values.reserve(static_cast<std::size_t>(heights.rows) * static_cast<std::size_t>(heights.columns));
  for (int i = heights.rows * heights.columns; i > 0; --i)
    heights.values.push_back(HeightOf(*point++));
  return heights;
}

/// A border in the plane is a section as well, and so is a line where the surface only touches it: there the samples
/// count as on the other side than those next to them. Where a surface closes that holds for one side of the seam.
bool VEXPlaneCut::Tracing::CountsAsAbove(const VEXSampledValues& heights, int i, int j) const {
  const auto height = [&](int row, int column) { return heights.values[heights.At(row, column)]; };
  // A height of 0, or a rounding error below it, counts as above.
  const auto isAbove = [&](int row, int column) { return height(row, column) > -1e-9; };
  const auto isInPlane = [&](int row, int column) {
    return row >= 0 && column >= 0 && row < heights.rows && column < heights.columns &&
           std::abs(height(row, column)) <= _tolerance;
  };
  if (!isInPlane(i, j))
    return isAbove(i, j);
  // On an open border the sample gets the side opposite to the row next to it, so that a contour
  // runs between them. At the far side of a seam it gets the same side instead, or the line would
  // come out twice.
  if (_u.HasBorderAt(i) && (isInPlane(i, j - 1) || isInPlane(i, j + 1)))
    return isAbove(i == 0 ? 1 : i - 1, j) == (_u.isClosed && i > 0);
  if (_v.HasBorderAt(j) && (isInPlane(i - 1, j) || isInPlane(i + 1, j)))
    return isAbove(i, j == 0 ? 1 : j - 1) == (_v.isClosed && j > 0);
  // di, dj point across the line and dj, di along it. Both neighbours across must be out of the
  // plane on the same side, and at least one along must be in it. The contour then passes on both
  // sides of the line, and Trace drops the second curve.
  const auto isTouched = [&](int di, int dj) { // along a line of samples, with the surface on one side of the plane
    const int i0 = i - di, j0 = j - dj, i1 = i + di, j1 = j + dj;
    return i0 >= 0 && j0 >= 0 && i1 < heights.rows && j1 < heights.columns && !isInPlane(i0, j0) &&
           !isInPlane(i1, j1) && isAbove(i0, j0) == isAbove(i1, j1) &&
           (isInPlane(i - dj, j - di) || isInPlane(i + dj, j + di));
  };
  if (isTouched(1, 0))
    return !isAbove(i - 1, j);
  if (isTouched(0, 1))
    return !isAbove(i, j - 1);
  return isAbove(i, j);
}

// Looks for places where the surface may reach the plane between samples that all lie on one side.
// side turns the heights round below the plane, so that one search for the lowest sample serves
// both cases.
bool VEXPlaneCut::Tracing::FindSummits(std::vector<double>& u, std::vector<double>& v) {
  const VEXSampledValues heights = GetHeights();
  for (int i = 0; i < heights.rows; ++i)
    for (int j = 0; j < heights.columns; ++j) {
      const double height = heights.values[heights.At(i, j)], side = height < 0 ? -1 : 1;
      const int i0 = std::max(i - 1, 0), i1 = std::min(i + 1, heights.rows - 1), j0 = std::max(j - 1, 0),
                j1 = std::min(j + 1, heights.columns - 1);
      double rise = 0;
      bool isLowest = true;
      for (int k = i0; k <= i1 && isLowest; ++k)
        for (int l = j0; l <= j1 && isLowest; ++l) {
          const double higher = side * (heights.values[heights.At(k, l)] - height);
          isLowest = higher >= 0;
          rise = std::max(rise, higher);
        }
      // A sample is worth a descent if the plane is no further off than the neighbours rise: at
      // height 2 with a neighbour at 5 it is tried, at height 4 with the same neighbour it is not.
      // Samples within the tolerance have been met already.
      if (!isLowest || side * height > rise || side * height <= _tolerance)
        continue;
      if (const auto summit = Descend(PlaceOf(i, j), PlaceOf(i0, j0), PlaceOf(i1, j1), side)) {
        u.push_back(summit->X() / _u.scale);
        v.push_back(summit->Y() / _v.scale);
      }
    }
  return !u.empty();
}

/// To a place on the other side of the plane, or where the surface touches it; nothing when there is none.
std::optional<gp_Pnt2d> VEXPlaneCut::Tracing::Descend(const gp_Pnt2d& from, const gp_Pnt2d& low, const gp_Pnt2d& high,
                                                      double side) const {
  const double u = _u.scale, v = _v.scale;
  gp_Pnt2d place = from;
  for (int step = 0; step < 8; ++step) {
    gp_Pnt p;
    gp_Vec du, dv, duu, dvv, duv;
    _surface.D2(place.X() / u, place.Y() / v, p, du, dv, duu, dvv, duv);
    const auto along = [&](const gp_Vec& vector) { return side * (VEXFromKernel(vector) * _normal); };
    // Once across the plane by more than the tolerance the place will do as a sample, and the
    // lowest point itself is not needed.
    if (side * HeightOf(VEXFromKernel(p)) < -_tolerance)
      return place;
    // Places are parameters times the scale, so first derivatives are divided by it once and
    // second ones twice.
    const double x = along(du) / u, y = along(dv) / v, xx = along(duu) / (u * u), yy = along(dvv) / (v * v),
                 xy = along(duv) / (u * v), determinant = xx * yy - xy * xy;
    gp_Vec2d way; // where the ground is flat in one direction, down in the other
    // Newton's step leads to a lowest point only where the ground curves upwards in all
    // directions. Otherwise each direction goes by itself, and one that does not curve upwards
    // stands still.
    if (determinant > 1e-9 * (xx * xx + yy * yy) && xx > 0)
      way = {(xy * y - yy * x) / determinant, (xy * x - xx * y) / determinant};
    else
      way = {xx > 0 ? -x / xx : 0, yy > 0 ? -y / yy : 0};
    // Held between the neighbouring samples, so that the descent does not run off to another
    // summit.
    const gp_Pnt2d next(std::clamp(place.X() + way.X(), low.X(), high.X()),
                        std::clamp(place.Y() + way.Y(), low.Y(), high.Y()));
    // At rest, either at the lowest point or at the edge of the cell; it counts if the surface
    // comes within the tolerance of the plane there.
    if (next.Distance(place) <= 1e-9 * low.Distance(high))
      return side * HeightOf(VEXFromKernel(p)) <= _tolerance ? std::optional(place) : std::nullopt;
    place = next;
  }
  return {};
}

// Places

VEXPlaneCut::Tracing::Value VEXPlaneCut::Tracing::At(const gp_Pnt2d& place) const {
  gp_Pnt p;
  gp_Vec du, dv;
  const double u = _u.scale, v = _v.scale;
  _surface.D1(place.X() / u, place.Y() / v, p, du, dv);
  return {HeightOf(VEXFromKernel(p)), {VEXFromKernel(du) * _normal / u, VEXFromKernel(dv) * _normal / v}};
}

gp_Pnt2d VEXPlaneCut::Tracing::Keep(const gp_Pnt2d& place) const {
  return {std::clamp(place.X(), _u.Place(0), _u.Place(_u.Size() - 1)),
          std::clamp(place.Y(), _v.Place(0), _v.Place(_v.Size() - 1))};
}

/// The way of the curve at a place on it.
gp_Vec2d VEXPlaneCut::Tracing::AlongAt(const gp_Pnt2d& place) const {
  const gp_Vec2d slope = At(place).slope;
  const double length = slope.Magnitude();
  // Where the plane is tangent there is no one way. The null vector says so, and MakeArc takes the
  // chord instead.
  if (length < 1e-12)
    return {};
  // Rising along Y, a slope of (0, 1) gives (-1, 0), and the right of that is where Y grows. The
  // contour may run the other way round, hence the turn below.
  const gp_Vec2d along(-slope.Y() / length, slope.X() / length); // what is higher lies to its right
  return _contour->isHigherRight ? along : -along;
}

/// Where the surface pierces the plane between two places on either side of it.
gp_Pnt2d VEXPlaneCut::Tracing::MeetBetween(const gp_Pnt2d& a, const gp_Pnt2d& b, double atA, double atB) const {
  // Also reached when both heights have one sign, as happens where CountsAsAbove has changed the
  // side of a sample; then the nearer end is taken.
  if (atA * atB >= 0) // one of them lies in the plane
    return std::abs(atA) <= std::abs(atB) ? a : b;
  const gp_Vec2d way(a, b);
  // Starts where a straight line between the heights would cross: 3 and -1 give t = 0.75.
  double low = 0, high = 1, t = atA / (atA - atB);
  for (int step = 0; step < 50 && high - low > 1e-15; ++step) {
    const gp_Pnt2d place = a.Translated(way * t);
    const Value value = At(place);
    if (std::abs(value.height) <= 1e-3 * _tolerance)
      return place;
    (value.height * atA > 0 ? low : high) = t;
    // Newton's step along the way, taken only if it stays between the ends known to lie on either
    // side. If not, or if the division by a slope of 0 gives no usable number, the interval is
    // halved.
    const double next = t - value.height / (value.slope * way);
    t = next > low && next < high ? next : (low + high) / 2;
  }
  return a.Translated(way * t);
}

VEXPlaneCut::Tracing::Knot VEXPlaneCut::Tracing::Meet(std::size_t rank) const {
  const auto ends = [&](const VEXContourPoint& point) {
    return std::pair(PlaceOf(point.i, point.j), PlaceOf(point.i + point.isAlongFirst, point.j + !point.isAlongFirst));
  };
  const VEXContourPoint& point = _contour->points[rank];
  const auto [a, b] = ends(point);
  const gp_Pnt2d at =
      MeetBetween(a, b, _heights.values[_heights.At(point.i, point.j)],
                  _heights.values[_heights.At(point.i + point.isAlongFirst, point.j + !point.isAlongFirst)]);
  // Without a bend, the curve arrives and leaves in the same direction.
  if (!IsSharp(point)) {
    const gp_Vec2d along = AlongAt(at);
    return {at, along, along};
  }
  // At a sharp point the slope differs between the two sides of the sample line. It is taken a
  // millionth of the way towards the neighbour, and straight across that line, as a part along it
  // would not lead to the other side.
  const auto beside = [&](std::size_t neighbour) { // a little on that side of the edge
    const auto [from, to] = ends(_contour->points[neighbour]);
    gp_Vec2d way(at, gp_Pnt2d((from.XY() + to.XY()) / 2));
    way = point.isAlongFirst ? gp_Vec2d(0, way.Y()) : gp_Vec2d(way.X(), 0);
    return AlongAt(at.Translated(way * 1e-6));
  };
  const std::size_t last = _contour->points.size() - 1;
  // A closed contour has its first point again at the end, so the one before the first is last - 1
  // and the one after the last is 1. At the end of an open one the single neighbour serves for
  // both directions.
  return {at,
          beside(rank > 0             ? rank - 1
                 : _contour->isClosed ? last - 1
                                      : 1),
          beside(rank < last          ? rank + 1
                 : _contour->isClosed ? 1
                                      : last - 1)};
}

/// The nearest place on the curve; nothing when it is further away than that.
std::optional<VEXPlaneCut::Tracing::Knot> VEXPlaneCut::Tracing::MeetBeside(const gp_Pnt2d& from, double reach) const {
  gp_Pnt2d place = from;
  for (int step = 0; step < 10; ++step) {
    const Value value = At(place);
    if (std::abs(value.height) <= 1e-3 * _tolerance) {
      const gp_Vec2d along = AlongAt(place);
      return Knot{place, along, along};
    }
    // Each step goes straight up or down the slope by height over steepness: a height of 0.02 on a
    // slope of (0.1, 0) moves by -0.2. Where it is almost flat that step would be boundless, so
    // the search gives up.
    const double square = value.slope.SquareMagnitude();
    if (square < 1e-20)
      return {};
    place = Keep(place.Translated(value.slope * (-value.height / square)));
    if (place.Distance(from) > reach)
      return {};
  }
  return {};
}

// Curves

std::vector<Handle(Geom2d_BSplineCurve)> VEXPlaneCut::Tracing::Trace() {
  _heights = GetHeights();
  std::vector<Handle(Geom2d_BSplineCurve)> curves;
  // A surface within the plane has no curves, and the rules for borders and touching lines would
  // make some up.
  if (std::all_of(_heights.values.begin(), _heights.values.end(),
                  [this](double height) { return std::abs(height) <= _tolerance; }))
    return curves;
  for (int i = 0; i < _heights.rows; ++i)
    for (int j = 0; j < _heights.columns; ++j)
      _heights.isAbove.push_back(CountsAsAbove(_heights, i, j));
  for (const VEXContour& contour : VEXFindContours(_heights)) {
    const Handle(Geom2d_BSplineCurve) curve = Follow(contour);
    const auto isSame = [&](const Handle(Geom2d_BSplineCurve) & other) { return AreOne(*curve, *other); };
    // Curves are dropped when they have no arcs, shrink to a point in space, or repeat one found
    // before.
    if (!curve.IsNull() && IsLong(*curve) && std::none_of(curves.begin(), curves.end(), isSame))
      curves.push_back(curve);
  }
  return curves;
}

Handle(Geom2d_BSplineCurve) VEXPlaneCut::Tracing::Follow(const VEXContour& contour) {
  // Meet and AlongAt read the contour through this pointer, so it is set before the first Meet.
  _contour = &contour;
  _arcs.clear();
  const std::size_t last = contour.points.size() - 1;
  std::vector<std::size_t> stops = {0};
  // An arc cannot follow a sharp bend, so it has to end there. A closed contour also stops
  // halfway, as its ends coincide and give no chord: with 9 points and no bends the stops are 0, 4
  // and 8.
  for (std::size_t k = 1; k < last; ++k)
    if (IsSharp(contour.points[k]) || (contour.isClosed && k == last / 2))
      stops.push_back(k);
  stops.push_back(last);
  Knot from = Meet(0);
  for (std::size_t k = 0; k + 1 < stops.size(); ++k) {
    const Knot to = Meet(stops[k + 1]);
    Join(stops[k], stops[k + 1], from, to);
    from = to;
  }
  return _arcs.empty() ? Handle(Geom2d_BSplineCurve)() : MakeSpline();
}

// The ends must lie apart, which Join sees to: the directions are set against the chord, and it
// may be divided by its length.
VEXPlaneCut::Tracing::Arc VEXPlaneCut::Tracing::MakeArc(const Knot& from, const Knot& to) {
  const gp_Vec2d chord(from.at, to.at);
  gp_Vec2d start = from.behind, end = to.before;
  const double straight = chord.Magnitude();
  if (start.SquareMagnitude() == 0) // where two curves cross there is no one way
    start = chord / straight;
  if (end.SquareMagnitude() == 0)
    end = chord / straight;
  if (start * chord < 0 && end * chord < 0) { // along an edge of the surface that touches the plane from either side
    start.Reverse();
    end.Reverse();
  }
  const double turn = std::acos(std::clamp(start * end, -1.0, 1.0));
  // Close to the length of a circular arc over this chord: for a quarter turn the factor is about
  // 1.103, where the circle has 1.111. With poles a third of it from the ends, the arc starts and
  // ends at speed one when its knots are that length apart.
  const double length = straight * (1 + turn * turn / 24);
  return {{from.at, from.at.Translated(start * (length / 3)), to.at.Translated(end * (-length / 3)), to.at},
          length,
          start,
          end};
}

bool VEXPlaneCut::Tracing::Holds(const Arc& arc, std::size_t checks) const {
  const gp_Vec2d chord(arc.poles[0], arc.poles[3]);
  const double least = 0.5 * chord.Magnitude();
  // Turned by more than 60 degrees from the chord at either end, an arc is refused before the
  // surface is asked.
  if (arc.start * chord < least || arc.end * chord < least)
    return false;
  for (std::size_t k = 0; k < checks; ++k) {
    // Checked in the middle of equal parts, since the ends are on the curve already: three checks
    // fall at 1/6, 1/2 and 5/6.
    const Value value = At(Keep(arc.At((static_cast<double>(k) + 0.5) / static_cast<double>(checks))));
    const double off = std::abs(value.height); // on a flat surface that is far from the curve
    // Height over slope tells how far off the curve is in parameters, and that may be about 100
    // tolerances. On a slope of 0.001 the height may thus be a tenth of the tolerance; a
    // thousandth of it passes on any slope.
    if (off > _tolerance || off > std::max(1e-3 * _tolerance, 100 * _tolerance * value.slope.Magnitude()))
      return false;
  }
  return true;
}

/// Arcs between two points of the contour, as long as they stay in the plane.
void VEXPlaneCut::Tracing::Join(std::size_t from, std::size_t to, const Knot& start, const Knot& end, int depth) {
  const bool isStep = to - from <= 1;
  const double distance = start.at.Distance(end.at);
  // Neighbouring points of the contour can fall on one place, as where it passes round a sample
  // that lies in the plane. They need no arc.
  if (isStep && distance <= 1e-9)
    return;
  if (distance > 1e-9) {
    const Arc arc = MakeArc(start, end);
    // Ends the splitting: so short or so deep a piece is taken without a check.
    const bool isShort = isStep && (distance <= _tolerance || depth > 12);
    if (isShort || Holds(arc, std::max<std::size_t>(3, to - from))) {
      _arcs.push_back(arc);
      return;
    }
    // Between neighbouring points the contour has none left to split at, so a place on the curve
    // is sought beside the middle of the arc. Without one the arc is kept, but the whole result
    // becomes doubtful and Find tries finer samples.
    if (isStep) {
      if (const auto between = MeetBeside(arc.At(0.5), distance / 2)) {
        Join(from, to, start, *between, depth + 1);
        Join(from, to, *between, end, depth + 1);
        return;
      }
      _isDoubtful = true;
      _arcs.push_back(arc);
      return;
    }
  }
  // Several steps are halved at a point of the contour, 0 to 5 at 2, so a long arc is kept where
  // one passes and many short ones come only where the curve needs them.
  const std::size_t middle = (from + to) / 2;
  const Knot between = Meet(middle);
  Join(from, middle, start, between);
  Join(middle, to, between, end);
}

Handle(Geom2d_BSplineCurve) VEXPlaneCut::Tracing::MakeSpline() const {
  // Scaling and back leaves rounding errors. A place on the border gets the exact end of the
  // range, so that the curve does not stop just short of it or reach beyond.
  const auto unscaled = [](const VEXSampleLines& lines, double at) {
    const double param = at / lines.scale, near = 1e-9 * (lines.high - lines.low);
    return std::abs(param - lines.at.front()) <= near  ? lines.low
           : std::abs(param - lines.at.back()) <= near ? lines.high
                                                       : param;
  };
  std::vector<gp_Pnt2d> poles;
  std::vector<double> knots = {0};
  std::vector<int> times = {4};
  const auto add = [&](const gp_Pnt2d& pole) { poles.emplace_back(unscaled(_u, pole.X()), unscaled(_v, pole.Y())); };
  add(_arcs[0].poles[0]);
  for (std::size_t k = 0; k < _arcs.size(); ++k) {
    const bool isLast = k + 1 == _arcs.size();
    // Where the direction goes on, the shared pole is left out and the knot counts twice; at a
    // corner it stays and the knot counts three times. Two arcs thus have 6 or 7 poles, with
    // multiplicities 4, 2, 4 or 4, 3, 4.
    const bool isSmooth = !isLast && (_arcs[k].end - _arcs[k + 1].start).Magnitude() <= 1e-9;
    add(_arcs[k].poles[1]);
    add(_arcs[k].poles[2]);
    if (!isSmooth)
      add(_arcs[k].poles[3]);
    // Knots as far apart as the arcs are long give both sides of a joint speed one. Without that
    // the pole left out would not lie where the spline passes.
    knots.push_back(knots.back() + _arcs[k].length);
    times.push_back(isLast ? 4 : isSmooth ? 2 : 3);
  }
  return new Geom2d_BSplineCurve(TColgp_Array1OfPnt2d(poles[0], 1, static_cast<int>(poles.size())),
                                 TColStd_Array1OfReal(knots[0], 1, static_cast<int>(knots.size())),
                                 TColStd_Array1OfInteger(times[0], 1, static_cast<int>(times.size())), 3);
}

/// In space it may be a point all the same.
bool VEXPlaneCut::Tracing::IsLong(const Geom2d_BSplineCurve& curve) const {
  const auto point = [&](double ratio) {
    const gp_Pnt2d at = PointAt(curve, ratio);
    return _surface.Value(at.X(), at.Y());
  };
  // A curve can be long in parameters and still be one point, as along the pole of a sphere. The
  // marks between the ends keep a closed curve, whose ends coincide.
  return std::any_of(std::begin(marks), std::end(marks),
                     [&](double at) { return point(0).Distance(point(at)) > 100 * _tolerance; });
}
