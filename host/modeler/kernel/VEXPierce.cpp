/*
 * Finds where a line meets a surface. For a spline, a pyramid of boxes is built once; Find goes
 * down it from the single top box to the patches whose boxes the line crosses, and Search runs
 * Newton's method on these in a view along the line, where a hit is a place seen at the origin.
 * Other surfaces go to the kernel's own intersection. Both ways fill the same kind of list, which
 * Find then cuts to the wanted lengths and sorts. One Search serves all patches of a line, so that
 * a hit on a shared edge is taken once.
 */
#include "VEXPierce.h"

#include <ElSLib.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_Line.hxx>
#include <IntCurveSurface_HInter.hxx>

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

#include "VEXKernelGuard.h"
#include "VEXMathBox.h"

namespace {

constexpr double near = 1e-7; // a point of the line

/// The line seen along itself: there it is the origin.
struct View {
  gp_Pnt origin;
  // x and y span the view across the line. Distances in it, and the t of a hit, are true lengths
  // as long as along has length one.
  gp_Vec along, x, y;

  explicit View(const VEXMathLine& line)
      : origin(VEXToKernel(line.GetOrigin())), along(VEXToKernel(VEXMathVector(line.GetDirection()))) {
    const gp_Dir direction(along);
    x = gp_Vec(gp_Ax2(origin, direction).XDirection());
    y = along.Crossed(x);
  }
  std::array<double, 2> operator()(const gp_Pnt& p) const {
    const gp_Vec from(origin, p);
    return {from * x, from * y};
  }
  // A derivative is a difference already, so the origin is not taken off.
  std::array<double, 2> operator()(const gp_Vec& v) const { return {v * x, v * y}; }
};

/// The stretch between two knots, and the poles that shape it.
struct Span {
  int knot, firstPole; // the knot from 1, the pole from 0
  double low, high;
};

// Multiplicities add up to the last pole that shapes a span. With degree 3 and multiplicities 4,
// 1, 4 the first span ends at pole 3 and begins at 0, the second ends at 4 and begins at 1.
template <class Knot, class Multiplicity>
std::vector<Span> SpansOf(int firstKnot, int lastKnot, int degree, Knot knot, Multiplicity multiplicity) {
  std::vector<Span> spans;
  int last = -1; // pole of the span
  for (int i = 1; i < lastKnot; ++i) {
    last += multiplicity(i);
    if (i >= firstKnot) // those before only shape the beginning
      spans.push_back({i, last - degree, knot(i), knot(i + 1)});
  }
  return spans;
}

/// The region of the view that some poles take up.
struct Box {
  // Starts inside out, so that the first Add sets both ends and an empty box does not hold the
  // origin.
  double low[2] = {std::numeric_limits<double>::max(), std::numeric_limits<double>::max()};
  double high[2] = {std::numeric_limits<double>::lowest(), std::numeric_limits<double>::lowest()};

  void Add(const Box& other) {
    for (int k = 0; k < 2; ++k) {
      low[k] = std::min(low[k], other.low[k]);
      high[k] = std::max(high[k], other.high[k]);
    }
  }
  // Half of the longer side is added all round: 2 by 1 becomes 4 by 3. Going by the longer side
  // also gives width to a cell that is seen edge on.
  void Grow() {
    const double by = std::max(high[0] - low[0], high[1] - low[1]) / 2;
    for (int k = 0; k < 2; ++k) {
      low[k] -= by;
      high[k] += by;
    }
  }
  bool HoldsOrigin() const { return low[0] <= near && high[0] >= -near && low[1] <= near && high[1] >= -near; }
};

// See fills _poles for the patch at hand, and MayMeet and IsMetOnce read them, so it has to run
// before both. _found grows from patch to patch until Take moves it out.
class Search {
public:
  Search(const Geom_BSplineSurface& surface, const VEXMathLine& line) : _surface(surface), _view(line) {}
  void SearchPatch(const Span& u, const Span& v);
  std::vector<VEXPiercing> Take() { return std::move(_found); }

private:
  void See(const Span& u, const Span& v);
  bool MayMeet() const;
  bool IsMetOnce() const;
  bool Descend(const Span& u, const Span& v, double atU, double atV);

  const Geom_BSplineSurface& _surface;
  View _view;
  std::vector<std::array<double, 2>> _poles; // of a patch, as they are seen, row by row
  std::vector<VEXPiercing> _found;
};

// Weights are left out: as long as they are positive, a rational patch lies between its poles as
// well.
void Search::See(const Span& u, const Span& v) {
  const TColgp_Array2OfPnt& poles = _surface.Poles();
  _poles.clear();
  for (int i = 0; i <= _surface.UDegree(); ++i)
    for (int j = 0; j <= _surface.VDegree(); ++j)
      _poles.push_back(_view(poles(poles.LowerRow() + u.firstPole + i, poles.LowerCol() + v.firstPole + j)));
}

/// The poles of a patch hold it between them.
bool Search::MayMeet() const {
  Box box;
  for (const std::array<double, 2>& at : _poles)
    box.Add({{at[0], at[1]}, {at[0], at[1]}});
  return box.HoldsOrigin();
}

/// Whether all steps along U turn the same way to all steps along V, and by more than a little: then no two places of
/// the patch are seen at one, and there is one way to the line.
bool Search::IsMetOnce() const {
  // The derivatives of a rational patch are not made of the steps between its poles alone, so the
  // test below would prove nothing.
  if (_surface.IsURational() || _surface.IsVRational())
    return false;
  const int rows = _surface.UDegree() + 1, columns = _surface.VDegree() + 1;
  const auto step = [&](int from, int to) {
    return std::array{_poles[static_cast<std::size_t>(to)][0] - _poles[static_cast<std::size_t>(from)][0],
                      _poles[static_cast<std::size_t>(to)][1] - _poles[static_cast<std::size_t>(from)][1]};
  };
  int turns = 0;
  // Each step along U is held against each along V: for degree 3 both ways these are 12 by 12
  // pairs.
  for (int i = 0; i + 1 < rows; ++i)
    for (int j = 0; j < columns; ++j)
      for (int k = 0; k < rows; ++k)
        for (int l = 0; l + 1 < columns; ++l) {
          const auto alongU = step(i * columns + j, (i + 1) * columns + j),
                     alongV = step(k * columns + l, k * columns + l + 1);
          const double area = alongU[0] * alongV[1] - alongU[1] * alongV[0];
          const int turn = area > 0 ? 1 : -1;
          const double lengths = std::hypot(alongU[0], alongU[1]) * std::hypot(alongV[0], alongV[1]);
          // The area over the lengths is the sine of the angle between the steps, so less than
          // about 11.5 degrees fails. Poles that coincide give 0 against 0 and fail too, hence the
          // "not greater" in the comparison.
          if (std::abs(area) <= 0.2 * lengths || (turns != 0 && turn != turns))
            return false;
          turns = turn;
        }
  return true;
}

/// The patch is dissolved into cells so small that each is met at most once; those near the line are searched.
void Search::SearchPatch(const Span& u, const Span& v) {
  See(u, v);
  // One descent from the middle is enough when the patch is met at most once and the descent came
  // to a clear end. If it got stuck on the way, the cells below offer other starts.
  if (!MayMeet() || (IsMetOnce() && Descend(u, v, (u.low + u.high) / 2, (v.low + v.high) / 2)))
    return;
  // Twice the degree each way makes 6 by 6 cells of a patch of degree 3.
  const int nu = 2 * _surface.UDegree(), nv = 2 * _surface.VDegree();
  const auto at = [](const Span& span, double i, int n) { return span.low + (span.high - span.low) * i / n; };
  std::vector<Box> corners;
  gp_Pnt p;
  for (int i = 0; i <= nu; ++i)
    for (int j = 0; j <= nv; ++j) {
      // Naming the knots keeps the evaluation on the polynomial of this span, also at its ends,
      // where the next span begins.
      _surface.LocalD0(at(u, i, nu), at(v, j, nv), u.knot, u.knot + 1, v.knot, v.knot + 1, p);
      const std::array<double, 2> seen = _view(p);
      corners.push_back({{seen[0], seen[1]}, {seen[0], seen[1]}});
    }
  for (int i = 0; i < nu; ++i)
    for (int j = 0; j < nv; ++j) {
      Box cell;
      // Corners lie row by row, nv + 1 to a row. With nv = 6, cell 1, 2 takes the corners 9, 10,
      // 16 and 17.
      for (const int k : {i * (nv + 1) + j, (i + 1) * (nv + 1) + j})
        for (const int next : {0, 1})
          cell.Add(corners[static_cast<std::size_t>(k + next)]);
      cell.Grow(); // it may bulge
      // The result does not matter here: several cells may lead to one place, and Descend drops
      // what it knows already.
      if (cell.HoldsOrigin())
        Descend(u, v, at(u, i + 0.5, nu), at(v, j + 0.5, nv));
    }
}

/// Newton's way to the line, on the patch and a little beyond. False: it ended on the way.
bool Search::Descend(const Span& u, const Span& v, double atU, double atV) {
  const double uWidth = u.high - u.low, vWidth = v.high - v.low;
  gp_Pnt p;
  gp_Vec du, dv;
  double off = 0, slope = 0; // of the surface against the line; 0: the line is tangent
  bool leadsOut = false;
  for (int step = 0; step < 40; ++step) {
    _surface.LocalD1(atU, atV, u.knot, u.knot + 1, v.knot, v.knot + 1, p, du, dv);
    const auto [x, y] = _view(p);
    const auto [xu, yu] = _view(du);
    const auto [xv, yv] = _view(dv);
    const double area = du.Crossed(dv).Magnitude();
    // before is the distance one step ago. In the first step it is 0, which would pass for no
    // progress; that is why the test below asks for step > 0.
    const double before = std::exchange(off, std::hypot(x, y));
    // The parallelogram of the derivatives as seen, over its true area: the sine of the angle
    // between line and surface. Where the derivatives vanish or are parallel it counts as tangent.
    slope = area > 0 ? std::abs(xu * yv - xv * yu) / area : 0;
    // Least squares, slightly damped: there is a way also where the line runs along the surface.
    const double damping = 1e-13 * (xu * xu + yu * yu + xv * xv + yv * yv);
    // The normal equations of the step to the origin. Seen at (4, 1) with du seen as (2, 0) and dv
    // as (0, 1), they are a = 4, b = 0, c = 1, gu = 8, gv = 1, and the step is -2 in u and -1 in
    // v, damping aside.
    const double a = xu * xu + yu * yu + damping, b = xu * xv + yu * yv, c = xv * xv + yv * yv + damping;
    const double gu = xu * x + yu * y, gv = xv * x + yv * y, determinant = a * c - b * b;
    // Below 1e-10 it goes on only while a step more than halves the distance: from 3e-11 to 1e-11
    // it continues, at 2e-11 it stops.
    const bool isAsNearAsCanBe = off < 1e-12 || (step > 0 && off < 1e-3 * near && off >= before / 2);
    // Written as a negation so that a determinant that is not a number ends the loop as well.
    if (isAsNearAsCanBe || !(determinant > 0))
      break;
    // A tenth of the span beyond either end is allowed, so that a hit on the edge can be
    // approached from both sides; a span from 0 to 1 is searched from -0.1 to 1.1.
    const double nextU = std::clamp(atU + (b * gv - c * gu) / determinant, u.low - uWidth / 10, u.high + uWidth / 10);
    const double nextV = std::clamp(atV + (b * gu - a * gv) / determinant, v.low - vWidth / 10, v.high + vWidth / 10);
    const bool still = std::abs(nextU - atU) <= 1e-13 * uWidth && std::abs(nextV - atV) <= 1e-13 * vWidth;
    if (still) {
      const auto isAtEnd = [](double t, const Span& span) { return t < span.low || t > span.high; };
      // Standing still beyond the edge means that the way leaves the patch, which is a clear
      // answer. Standing still inside, away from the line, is not, and the caller tries other
      // starts.
      leadsOut = isAtEnd(atU, u) || isAtEnd(atV, v);
      break;
    }
    atU = nextU;
    atV = nextV;
  }
  const auto isWithin = [](double t, const Span& span) {
    return std::abs(t - std::clamp(t, span.low, span.high)) <= 1e-9 * (span.high - span.low);
  };
  const VEXMathPoint point = VEXFromKernel(p);
  // Neighbouring patches both find a hit on their common edge. They are compared in space, so one
  // point with two pairs of parameters, as on a seam, counts once too.
  const bool known = std::any_of(_found.begin(), _found.end(),
                                 [&](const VEXPiercing& other) { return other.point.DistanceTo(point) <= near; });
  if (off <= near && isWithin(atU, u) && isWithin(atV, v) && !known)
    _found.push_back({gp_Vec(_view.origin, p) * _view.along, std::clamp(atU, u.low, u.high),
                      std::clamp(atV, v.low, v.high), point, slope <= 1e-6});
  // A hit that was known already counts as an arrival as well.
  return off <= near || leadsOut;
}

/// For a line parallel to it.
double DistanceTo(const GeomAdaptor_Surface& surface, const gp_Pnt& point) {
  double u = 0, v = 0;
  if (surface.GetType() == GeomAbs_Plane)
    ElSLib::Parameters(surface.Plane(), point, u, v);
  else if (surface.GetType() == GeomAbs_Cylinder)
    ElSLib::Parameters(surface.Cylinder(), point, u, v);
  else if (surface.GetType() == GeomAbs_Cone)
    ElSLib::Parameters(surface.Cone(), point, u, v);
  return surface.Surface()->Value(u, v).Distance(point);
}

std::vector<VEXPiercing> PierceByKernel(const Handle(Geom_Surface) & surface, const VEXMathLine& line, double low,
                                        double high) {
  const Handle(GeomAdaptor_Surface) adaptor = new GeomAdaptor_Surface(surface);
  IntCurveSurface_HInter meeting;
  meeting.Perform(
      new GeomAdaptor_Curve(new Geom_Line(VEXToKernel(line.GetOrigin()), VEXToKernel(line.GetDirection())), low, high),
      adaptor);
  std::vector<VEXPiercing> found;
  // When the kernel fails, the loop does not run and the list has no points from it.
  for (int i = 1; meeting.IsDone() && i <= meeting.NbPoints(); ++i) {
    const IntCurveSurface_IntersectionPoint& hit = meeting.Point(i);
    found.push_back({hit.W(), hit.U(), hit.V(), VEXFromKernel(hit.Pnt()), hit.Transition() == IntCurveSurface_Tangent});
  }
  // A line that runs within the surface has no single points, so its origin stands for it, with t,
  // u and v left at 0. Marked as touching, it outlasts the cut to the range in Find.
  if (const VEXMathPoint start = line.GetOrigin();
      meeting.IsParallel() && DistanceTo(*adaptor, VEXToKernel(start)) <= near)
    found.push_back({0, 0, 0, start, true});
  return found;
}

} // namespace

/// Boxes round the patches of a spline, and round more and more of them together.
struct VEXPierce::Patches {
  struct Level {
    int rows, columns;
    std::vector<VEXMathBox> boxes; // row by row
  };
  std::vector<Span> us, vs;
  std::vector<Level> levels; // the patches first, one box for all last

  explicit Patches(const Geom_BSplineSurface& s)
      : us(SpansOf(
            s.FirstUKnotIndex(), s.LastUKnotIndex(), s.UDegree(), [&](int i) { return s.UKnot(i); },
            [&](int i) { return s.UMultiplicity(i); })),
        vs(SpansOf(
            s.FirstVKnotIndex(), s.LastVKnotIndex(), s.VDegree(), [&](int i) { return s.VKnot(i); },
            [&](int i) { return s.VMultiplicity(i); })) {
    const TColgp_Array2OfPnt& poles = s.Poles();
    // Each row of poles is boxed once per stretch and then shared by the spans along u that it
    // shapes, instead of going over the same poles for each patch.
    std::vector<std::vector<VEXMathBox>> rows; // of each row of poles, the boxes of its stretches along v
    for (int i = poles.LowerRow(); i <= poles.UpperRow(); ++i) {
      std::vector<VEXMathBox>& stretches = rows.emplace_back(vs.size());
      for (std::size_t b = 0; b < vs.size(); ++b)
        for (int k = 0; k <= s.VDegree(); ++k)
          stretches[b].Add(VEXFromKernel(poles(i, poles.LowerCol() + vs[b].firstPole + k)));
    }
    Level patches{static_cast<int>(us.size()), static_cast<int>(vs.size()), {}};
    // Gives thickness to the box of a flat patch, and lets in lines that pass it within the
    // tolerance.
    const VEXMathVector margin(near, near, near);
    for (const Span& u : us)
      for (std::size_t b = 0; b < vs.size(); ++b) {
        VEXMathBox box;
        for (int k = 0; k <= s.UDegree(); ++k)
          box.Add(rows[static_cast<std::size_t>(u.firstPole + k)][b]);
        patches.boxes.emplace_back(box.GetLow() - margin, box.GetHigh() + margin);
      }
    levels.push_back(std::move(patches));
    // Two by two boxes become one, rounded up: 5 by 3 patches give 3 by 2, then 2 by 1, then 1 by
    // 1.
    while (levels.back().boxes.size() > 1) {
      // A reference into levels, which the push_back below may move; it must not be used after
      // that.
      const Level& below = levels.back();
      Level level{(below.rows + 1) / 2, (below.columns + 1) / 2, {}};
      level.boxes.resize(static_cast<std::size_t>(level.rows) * level.columns);
      for (int i = 0; i < below.rows; ++i)
        for (int j = 0; j < below.columns; ++j)
          level.boxes[static_cast<std::size_t>(i / 2) * level.columns + j / 2].Add(
              below.boxes[static_cast<std::size_t>(i) * below.columns + j]);
      levels.push_back(std::move(level));
    }
  }

  template <class Visit> void Meet(const VEXMathLine& line, std::size_t level, int i, int j, const Visit& visit) const {
    const Level& here = levels[level];
    // Where a level has an odd number of rows or columns, the last box has no second child, and
    // the index falls outside.
    if (i >= here.rows || j >= here.columns || !line.Cross(here.boxes[static_cast<std::size_t>(i) * here.columns + j]))
      return;
    if (level == 0)
      return visit(us[i], vs[j]);
    for (const int k : {2 * i, 2 * i + 1})
      for (const int l : {2 * j, 2 * j + 1})
        Meet(line, level - 1, k, l, visit);
  }
};

VEXPierce::VEXPierce(const Handle(Geom_Surface) & surface) : _surface(surface) {
  if (const auto spline = Handle(Geom_BSplineSurface)::DownCast(surface))
    VEXGuard([&] { _patches = std::make_shared<const Patches>(*spline); });
}

std::vector<VEXPiercing> VEXPierce::Find(const VEXMathLine& line, double low, double high) const {
  return VEXGuard([&] {
    std::vector<VEXPiercing> found;
    if (_patches) {
      // The cast holds because _patches is set for splines alone.
      Search search(static_cast<const Geom_BSplineSurface&>(*_surface), line);
      _patches->Meet(line, _patches->levels.size() - 1, 0, 0,
                     [&](const Span& u, const Span& v) { search.SearchPatch(u, v); });
      found = search.Take();
    } else
      found = PierceByKernel(_surface, line, low, high);
    // The search on a spline knows nothing of the range, so its hits are cut here. Touching ones
    // stay at whatever length they lie.
    std::erase_if(found,
                  [&](const VEXPiercing& hit) { return !hit.touches && (hit.t < low - near || hit.t > high + near); });
    std::sort(found.begin(), found.end(), [](const VEXPiercing& a, const VEXPiercing& b) { return a.t < b.t; });
    return found;
  });
}
