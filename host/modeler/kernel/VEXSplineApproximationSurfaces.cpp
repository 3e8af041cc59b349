/*
 * Fits spline surfaces to a surface or to a function of points, one direction after the other.
 * Many lines of the surface are joined into one function with very many coordinates, so that the
 * curve fit finds knots that serve them together. FitSurfaceOn then solves for control points
 * along u and, taking these as functions of v, along v. FitBothWays repeats both steps with a
 * smaller share of the tolerance until the measured surface is close enough or no control points
 * are added. SurfaceValues is what the steps share: it answers points, derivatives and weights in
 * a single layout.
 */
#include "VEXSplineApproximation.h"

#include <GeomAdaptor_Surface.hxx>

#include <algorithm>

#include "VEXKernelGuard.h"
#include "VEXSurfaceGrid.h"

namespace {

/// The breaks of a surface in one direction.
std::vector<VEXFitBreak> BreaksAlong(const Adaptor3d_Surface& surface, bool u) {
  // `u` tells the direction in which the parameter runs, so the breaks found are values of u when
  // it is true, and of v otherwise.
  const double low = u ? surface.FirstUParameter() : surface.FirstVParameter();
  const double high = u ? surface.LastUParameter() : surface.LastVParameter();
  return VEXFitBreaksOf(low, high, [&](GeomAbs_Shape shape) {
    TColStd_Array1OfReal bounds(1, (u ? surface.NbUIntervals(shape) : surface.NbVIntervals(shape)) + 1);
    u ? surface.UIntervals(bounds, shape) : surface.VIntervals(bounds, shape);
    return std::vector<double>(bounds.begin(), bounds.end());
  });
}

/// Directions in which the ends of a fit keep the way that the surface runs there.
struct KeptWays {
  bool u = false, v = false;
};

/// A surface as a function, for lines of many of its points at once.
class SurfaceValues {
public:
  using Points = std::function<gp_Pnt(double u, double v)>;
  // Made from points alone, it has no surface to ask for derivatives. GetWaysAcross and GetTwist
  // must not be called then, so fits of this kind keep no ways.
  explicit SurfaceValues(Points points, VEXSurfaceWeights weights = {})
      : _points(std::move(points)), _weights(std::move(weights)) {}
  /// A spline answers many points at once: one by one they lie in another patch each time.
  explicit SurfaceValues(const Handle(Adaptor3d_Surface) & surface, VEXSurfaceWeights weights = {})
      : SurfaceValues([surface](double u, double v) { return surface->Value(u, v); }, std::move(weights)) {
    _surface = surface;
    // Both casts give null for other surfaces, and a single test of `_spline` later chooses the
    // way to evaluate.
    if (const auto known = Handle(GeomAdaptor_Surface)::DownCast(surface))
      _spline = Handle(Geom_BSplineSurface)::DownCast(known->Surface());
  }

  gp_Pnt operator()(double u, double v) const { return _points(u, v); }
  bool HasWeights() const { return _weights != nullptr; }
  // With weights a point is (x w, y w, z w, w). In that form a rational surface is polynomial in
  // each coordinate, so a polynomial fit can follow it.
  int CountCoordinates() const { return _weights ? 4 : 3; } // of the point times its weight, and the weight's own

  /// Along a line of constant u, or v.
  std::vector<double> GetLine(bool isOfU, double constant, const std::vector<double>& at) const {
    std::vector<double> line;
    // The grid answers plain points without weights, so a weighted spline has to take the slower
    // way below.
    if (!_spline.IsNull() && !_weights) {
      // One row or one column: either way the array holds the points in the order of `at`, and can
      // be read straight through.
      const VEXMathGridOfPoints points = isOfU ? GetGrid({constant}, at) : GetGrid(at, {constant});
      for (const VEXMathPoint* p = points.GetPointArray(); line.size() < 3 * at.size(); ++p)
        line.insert(line.end(), {p->x, p->y, p->z});
      return line;
    }
    for (const double t : at) {
      const double u = isOfU ? constant : t, v = isOfU ? t : constant, weight = _weights ? _weights(u, v) : 1;
      const gp_XYZ p = _points(u, v).XYZ() * weight;
      line.insert(line.end(), {p.X(), p.Y(), p.Z()});
      if (_weights)
        line.push_back(weight);
    }
    return line;
  }
  /// The derivatives across such a line. Without weights.
  std::vector<double> GetWaysAcross(bool isOfU, double constant, const std::vector<double>& at) const {
    std::vector<double> ways;
    for (const double t : at) {
      gp_Pnt point;
      gp_Vec du, dv;
      _surface->D1(isOfU ? constant : t, isOfU ? t : constant, point, du, dv);
      // On a line of constant u, the way across it is the derivative by u.
      const gp_Vec& way = isOfU ? du : dv;
      ways.insert(ways.end(), {way.X(), way.Y(), way.Z()});
    }
    return ways;
  }
  /// The second derivative in both directions.
  std::vector<double> GetTwist(double u, double v) const {
    gp_Pnt point;
    gp_Vec du, dv, duu, dvv, duv;
    _surface->D2(u, v, point, du, dv, duu, dvv, duv);
    return {duv.X(), duv.Y(), duv.Z()};
  }
  // These are true points in space, without their weights, as they are needed for measuring and
  // not for solving.
  VEXMathGridOfPoints GetGrid(const std::vector<double>& us, const std::vector<double>& vs) const {
    VEXMathGridOfPoints points(static_cast<int>(us.size()), static_cast<int>(vs.size()));
    if (!_spline.IsNull())
      VEXEvalGrid(_spline, us, vs, &points, nullptr);
    else
      for (int i = 0; i < points.GetNbRows(); ++i)
        for (int j = 0; j < points.GetNbColumns(); ++j)
          points(i, j) = VEXFromKernel(_points(us[static_cast<std::size_t>(i)], vs[static_cast<std::size_t>(j)]));
    return points;
  }
  gp_Pnt GetPoint(const double* coordinates) const {
    const gp_Pnt p(coordinates[0], coordinates[1], coordinates[2]);
    // Divides by the weight again, so that distances are taken between points and not between
    // weighted coordinates.
    return _weights ? gp_Pnt(p.XYZ() / coordinates[3]) : p;
  }
  /// The largest distance between points of two lines.
  double Compare(const std::vector<double>& one, const std::vector<double>& other) const {
    double most = 0;
    // Both lines need the same places and the same number of coordinates.
    for (std::size_t i = 0; i < one.size(); i += static_cast<std::size_t>(CountCoordinates()))
      most = std::max(most, GetPoint(&one[i]).Distance(GetPoint(&other[i])));
    return most;
  }

private:
  Points _points;
  VEXSurfaceWeights _weights;
  Handle(Adaptor3d_Surface) _surface;  // null: only its points are known
  Handle(Geom_BSplineSurface) _spline; // null: any other
};

/// Of many breaks evenly picked ones, both ends included, with at most so many arcs between them.
std::vector<VEXFitBreak> Thin(const std::vector<VEXFitBreak>& breaks, int mostArcs) {
  // Needs at least two breaks and at least one arc, as `kept` divides. Ten arcs thinned to 4 give
  // the breaks 0, 2, 5, 7 and 10; the last index is always the end, since kept * arcs / kept is
  // arcs.
  const std::size_t arcs = breaks.size() - 1, kept = std::min(arcs, static_cast<std::size_t>(mostArcs));
  std::vector<VEXFitBreak> thinned;
  for (std::size_t i = 0; i <= kept; ++i)
    thinned.push_back(breaks[i * arcs / kept]);
  return thinned;
}

/// Lines of a surface as one function, enough of them for so many arcs across.
VEXFitSource SomeLinesAlong(const Handle(Adaptor3d_Surface) & surface, const SurfaceValues& values, bool u,
                            int degreeAcross, int arcsAcross) {
  const std::vector<VEXFitBreak> breaks = Thin(BreaksAlong(*surface, !u), arcsAcross);
  // The lines lie where a fit across would take its samples, so there are enough of them to
  // determine its control points.
  const std::vector<double> across = VEXFitParameters(VEXFitKnots(degreeAcross, breaks));
  // The number of coordinates has to match what GetLine returns: 3 or 4 for each place across. The
  // functions copy `values` and `across`, so the source may outlive this call.
  return {values.CountCoordinates() * static_cast<int>(across.size()), BreaksAlong(*surface, u),
          [=](double at, int derivative) {
            return derivative > 0 ? values.GetWaysAcross(u, at, across) : values.GetLine(u, at, across);
          },
          [=](double at, const std::vector<double>& fitted) {
            // The farthest of the lines counts, so a fit within the tolerance holds it on all of
            // the lines at the same parameter.
            return values.Compare(values.GetLine(u, at, across), fitted);
          }};
}

/// Enough to stand for all of its lines in that direction. Where the surface has more breaks across than its fit can
/// follow, as one along a projected curve does, lines for each of them would only take time.
VEXFitSource LinesAlong(const Handle(Adaptor3d_Surface) & surface, const SurfaceValues& values, bool u,
                        int degreeAcross, int mostArcsAcross) {
  constexpr int fewArcs = 30; // lines for so many are always worth their time
  // With 4 arcs allowed across and 200 breaks there, lines for 30 arcs are taken. With 100 allowed
  // it is lines for 100.
  return SomeLinesAlong(surface, values, u, degreeAcross, std::max(mostArcsAcross, fewArcs));
}

/// Along one direction for all places across at once. Ends keep their values, and perhaps their ways.
std::vector<double> FitRows(const VEXSplineKnots& knots, int dimension, bool keepsWays,
                            const std::function<std::vector<double>(double at, int derivative)>& row) {
  const std::vector<double> at = VEXFitParameters(knots);
  std::vector<double> values;
  for (const double t : at) {
    const std::vector<double> one = row(t, 0);
    values.insert(values.end(), one.begin(), one.end());
  }
  // The result has `dimension` numbers for each control point, one control point after the other.
  return VEXFitPoles(knots, dimension, at, values, VEXHoldEnds(knots, keepsWays ? 1 : 0, row));
}

Handle(Geom_BSplineSurface) FitSurfaceOn(const SurfaceValues& surface, const VEXSplineKnots& u, const VEXSplineKnots& v,
                                         const KeptWays& kept = {}) {
  // The ends are added because FitRows asks for them when it holds the end values along v. Each
  // parameter it asks for there must be found among these places.
  std::vector<double> across = VEXFitParameters(v);
  const double ends[] = {v.at.front(), v.at.back()};
  across.insert(across.begin(), ends[0]);
  across.push_back(ends[1]);
  // Two more places hold the derivatives by v at both ends. They have 3 numbers each, so ways can
  // be kept only without weights.
  const int coordinates = surface.CountCoordinates(), places = static_cast<int>(across.size()) + (kept.v ? 2 : 0),
            n = coordinates * places;
  // Lines of constant u. Behind its points each has the ways across its own ends.
  const std::vector<double> lines = FitRows(u, n, kept.u, [&](double atU, int derivative) {
    std::vector<double> line =
        derivative > 0 ? surface.GetWaysAcross(true, atU, across) : surface.GetLine(true, atU, across);
    for (const double end : ends)
      if (kept.v) {
        // The extra places are derivatives by v, and FitRows wants their derivative by u when it
        // holds the ends along u. That is the mixed second derivative.
        const std::vector<double> way =
            derivative > 0 ? surface.GetTwist(atU, end) : surface.GetWaysAcross(false, end, {atU});
        line.insert(line.end(), way.begin(), way.end());
      }
    return line;
  });
  // The control points of these lines, as functions of v.
  const std::vector<double> columns = FitRows(v, coordinates * u.CountPoles(), kept.v, [&](double atV, int derivative) {
    // Derivatives at the ends lie in the last two places: of 8 places, 6 for the lower end and 7
    // for the upper. The others are found by exact comparison, which works because the same knots
    // give the same parameters both times.
    const auto place = derivative > 0 ? places - (atV == ends[0] ? 2 : 1)
                                      : std::find(across.begin(), across.end(), atV) - across.begin();
    std::vector<double> column;
    // Each step of n goes to the next control point along u, and the slice takes its coordinates
    // at this place in v.
    for (auto line = lines.begin(); line != lines.end(); line += n)
      column.insert(column.end(), line + coordinates * place, line + coordinates * (place + 1));
    return column;
  });
  TColgp_Array2OfPnt poles(1, u.CountPoles(), 1, v.CountPoles());
  TColStd_Array2OfReal weights(1, u.CountPoles(), 1, v.CountPoles());
  const double* p = columns.data();
  // FitRows along v puts all control points along u behind each other for one along v. So j runs
  // outside and i inside.
  for (int j = 1; j <= v.CountPoles(); ++j)
    for (int i = 1; i <= u.CountPoles(); ++i, p += coordinates) {
      poles(i, j) = surface.GetPoint(p);
      weights(i, j) = surface.HasWeights() ? p[3] : 1;
    }
  return new Geom_BSplineSurface(poles, weights, u.GetKnots(), v.GetKnots(), u.GetTimes(), v.GetTimes(), u.degree,
                                 v.degree);
}

double MeasureSurface(const SurfaceValues& surface, const Handle(Geom_BSplineSurface) & fit) {
  const auto distance = [&](double u, double v) { return surface(u, v).Distance(fit->Value(u, v)); };
  const auto grid = [](const TColStd_Array1OfReal& knots, int degree) {
    std::vector<double> at = {knots.First()};
    // A cubic gets 10 samples in each arc. The first knot is put in beforehand and each arc adds
    // its own upper end, so inner knots aren't sampled twice.
    const int n = 2 * (degree + 2);
    for (int i = knots.Lower(); i < knots.Upper(); ++i)
      for (int k = 1; k <= n; ++k)
        at.push_back(knots(i) + (knots(i + 1) - knots(i)) * k / n);
    return at;
  };
  const std::vector<double> us = grid(fit->UKnots(), fit->UDegree()), vs = grid(fit->VKnots(), fit->VDegree());
  double most = 0, u = us.front(), v = vs.front();
  // Only this many rows of points are held at a time, which bounds the memory however many arcs
  // the surface has.
  constexpr std::size_t rows = 64; // at once
  for (std::size_t from = 0; from < us.size(); from += rows) {
    const std::vector<double> some(us.begin() + static_cast<std::ptrdiff_t>(from),
                                   us.begin() + static_cast<std::ptrdiff_t>(std::min(from + rows, us.size())));
    const VEXMathGridOfPoints own = surface.GetGrid(some, vs);
    VEXMathGridOfPoints fitted;
    VEXEvalGrid(fit, some, vs, &fitted, nullptr);
    for (int i = 0; i < own.GetNbRows(); ++i)
      for (int j = 0; j < own.GetNbColumns(); ++j)
        if (const double here = own(i, j).DistanceTo(fitted(i, j)); here > most)
          most = here, u = some[static_cast<std::size_t>(i)], v = vs[static_cast<std::size_t>(j)];
  }
  // From the worst sample to the top of its hill.
  double stepU = us[1] - us[0], stepV = vs[1] - vs[0];
  // Steps begin as wide as the first gap between samples in each direction and are halved each
  // time. The point moves only to a larger distance, so the result is not below the worst sample.
  // It climbs one hill, that of the worst sample.
  for (int step = 0; step < 12; ++step, stepU /= 2, stepV /= 2)
    for (const auto& [du, dv] : {std::pair{stepU, 0.0}, {-stepU, 0.0}, {0.0, stepV}, {0.0, -stepV}}) {
      // A worst sample on the border would otherwise send the search outside of the surface.
      const double atU = std::clamp(u + du, us.front(), us.back()), atV = std::clamp(v + dv, vs.front(), vs.back());
      if (const double here = distance(atU, atV); here > most)
        most = here, u = atU, v = atV;
    }
  return most;
}

/// Each direction takes its part of the tolerance; what both together make of it is measured.
VEXFittedSurface FitBothWays(const SurfaceValues& values, double tolerance, VEXSplineKnots u, VEXSplineKnots v,
                             const KeptWays& kept,
                             const std::function<void(double part, VEXSplineKnots& u, VEXSplineKnots& v)>& refine) {
  // The errors of both directions can add up, hence half for each. With a tolerance of 0.1 the
  // parts are 0.05, 0.025, 0.0125 and so on. Knots are kept from round to round, so refining goes
  // on where it stopped.
  for (double part = tolerance / 2;; part /= 2) {
    const int before = u.CountPoles() + v.CountPoles();
    refine(part, u, v);
    const Handle(Geom_BSplineSurface) made = FitSurfaceOn(values, u, v, kept);
    const double deviation = VEXFinite(MeasureSurface(values, made));
    // An unchanged count means that a smaller part brought nothing new, and further rounds would
    // go on without end. The first round is excepted: its starting knots may already satisfy half
    // the tolerance while a smaller part would still add some.
    if (deviation <= tolerance || (part < tolerance / 2 && u.CountPoles() + v.CountPoles() == before))
      return {made, deviation};
  }
}

VEXSplineKnots WholeOf(const VEXFitSource& source, int degree) {
  return VEXFitKnots(degree, {source.breaks.front(), source.breaks.back()});
}

} // namespace

VEXFittedSurface VEXFitSurface(const Handle(Adaptor3d_Surface) & surface, int degreeU, int degreeV, double tolerance,
                               int mostArcsU, int mostArcsV, const VEXSurfaceWeights& weights, double useless) {
  return VEXGuard([&] {
    const SurfaceValues values(surface, weights);
    const auto fit = [useless](const VEXFitSource& lines, const VEXSplineKnots& start, double part, int mostArcs) {
      const VEXFitted made = VEXFitWithin(lines, start, part, mostArcs);
      // By default `useless` is infinite, and no deviation is larger than that.
      if (made.deviation > useless)
        throw VEXError("This surface cannot be fitted exactly enough");
      return made.knots;
    };
    // Lines that are followed along u are spread over v, so they need the degree and the arcs of
    // v, and the other way round.
    const VEXFitSource alongU = LinesAlong(surface, values, true, degreeV, mostArcsV),
                       alongV = LinesAlong(surface, values, false, degreeU, mostArcsU);
    // A few lines tell in no time what all of them take minutes for: where arcs are needed, and whether any serve.
    const auto fitFew = [&](const VEXFitSource& all, bool isOfU) {
      const VEXFitSource few = SomeLinesAlong(surface, values, isOfU, isOfU ? degreeV : degreeU, 1);
      const VEXSplineKnots whole = WholeOf(all, isOfU ? degreeU : degreeV);
      // When the few lines are no fewer than all of them, trying them first would save nothing,
      // and the fit starts from one arc. Otherwise their knots are only a start: the rounds below
      // still measure all lines. A hopeless surface already fails here, before the long work.
      return few.dimension < all.dimension ? fit(few, whole, tolerance / 2, isOfU ? mostArcsU : mostArcsV) : whole;
    };
    const VEXSplineKnots startU = fitFew(alongU, true), startV = fitFew(alongV, false);
    return FitBothWays(values, tolerance, startU, startV, {}, [&](double part, VEXSplineKnots& u, VEXSplineKnots& v) {
      u = fit(alongU, u, part, mostArcsU);
      v = fit(alongV, v, part, mostArcsV);
    });
  });
}

VEXFittedSurface VEXFitSurfaceSimply(const Handle(Adaptor3d_Surface) & surface, double tolerance, int mostDegreeU,
                                     int mostDegreeV, int mostArcsU, int mostArcsV, int smoothness, bool keepsWays) {
  return VEXGuard([&] {
    const SurfaceValues values(surface);
    VEXFitSource alongU = LinesAlong(surface, values, true, std::min(mostDegreeV, VEXUsualFitDegree), mostArcsV),
                 alongV = LinesAlong(surface, values, false, std::min(mostDegreeU, VEXUsualFitDegree), mostArcsU);
    // Must come before the fits: a break left at continuity 0 would get a knot that lets a corner
    // through, although the surface runs smoothly there. This asks for derivatives, which `values`
    // can give as it was made from a surface.
    if (keepsWays)
      alongU = VEXMendBreaks(std::move(alongU)), alongV = VEXMendBreaks(std::move(alongV));
    alongU.smoothness = alongV.smoothness = smoothness;
    // One arc below degree 3 has too few control points for values and ways at both ends.
    alongU.keepsWays = keepsWays && mostDegreeU >= VEXLeastDegreeForWays;
    alongV.keepsWays = keepsWays && mostDegreeV >= VEXLeastDegreeForWays;
    // Degree 1 is no choice of a degree here. A single arc only sends the first round to
    // VEXFitSimply, which picks its own.
    return FitBothWays(values, tolerance, WholeOf(alongU, 1), WholeOf(alongV, 1), {alongU.keepsWays, alongV.keepsWays},
                       [&](double part, VEXSplineKnots& u, VEXSplineKnots& v) {
                         const auto refine = [part](const VEXFitSource& lines, VEXSplineKnots& knots, int mostDegree,
                                                    int mostArcs) {
                           // While one arc suffices, the degree is chosen anew for each smaller
                           // part. Once there are several arcs the degree stays, and only more
                           // arcs are added, so the knots found so far aren't lost.
                           knots = (knots.CountArcs() > 1 ? VEXFitWithin(lines, knots, part, mostArcs)
                                                          : VEXFitSimply(lines, part, mostDegree, mostArcs))
                                       .knots;
                         };
                         refine(alongU, u, mostDegreeU, mostArcsU);
                         refine(alongV, v, mostDegreeV, mostArcsV);
                       });
  });
}

Handle(Geom_BSplineSurface) VEXFitSurfaceOn(const std::function<gp_Pnt(double u, double v)>& points,
                                            const VEXSplineKnots& u, const VEXSplineKnots& v) {
  // The functions know no derivatives, so no ways are kept, and the deviation isn't measured.
  return VEXGuard([&] { return FitSurfaceOn(SurfaceValues(points), u, v); });
}

VEXFittedSurface VEXFitPatch(const std::function<gp_Pnt(double u, double v)>& points, const double u[2],
                             const double v[2], double tolerance, int mostDegreeU, int mostDegreeV) {
  const auto oneArc = [](int degree, const double ends[2]) {
    // Both ends count degree + 1 times and there is no knot between them, which gives degree + 1
    // control points.
    return VEXSplineKnots{degree, {ends[0], ends[1]}, {degree + 1, degree + 1}};
  };
  return VEXGuard([&] {
    const SurfaceValues values(points);
    VEXFittedSurface best;
    for (int degree = 1; degree <= std::max(mostDegreeU, mostDegreeV); ++degree) {
      // Both degrees rise together until each reaches its own limit. With limits 2 and 5 the
      // patches are 1 by 1, 2 by 2, 2 by 3, 2 by 4 and 2 by 5.
      const Handle(Geom_BSplineSurface) made =
          FitSurfaceOn(values, oneArc(std::min(degree, mostDegreeU), u), oneArc(std::min(degree, mostDegreeV), v));
      const double deviation = VEXFinite(MeasureSurface(values, made));
      // Before the first patch `best` has no deviation, so the null surface is tested first. A
      // higher degree that does worse doesn't replace a better patch.
      if (best.surface.IsNull() || deviation < best.deviation)
        best = {made, deviation};
      if (deviation <= tolerance)
        break;
    }
    return best;
  });
}
