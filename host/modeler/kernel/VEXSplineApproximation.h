#pragma once

#include <Adaptor2d_Curve2d.hxx>
#include <Adaptor3d_Curve.hxx>
#include <Adaptor3d_Surface.hxx>

#include <limits>

#include "VEXSplineFit.h"

// Polynomial splines in place of other geometry. The deviation is measured between points of equal parameter, which are
// never nearer than the shapes themselves.

/// Where a function is less than endlessly smooth: 0 to 2 derivatives run through it, or 3 and more.
struct VEXFitBreak {
  double at;
  int continuity;
};

/// Rising, and of those that lie together the sharpest.
std::vector<VEXFitBreak> VEXSortBreaks(std::vector<VEXFitBreak> breaks);

/// Of anything that answers its intervals of such a smoothness, both ends included.
std::vector<VEXFitBreak> VEXFitBreaksOf(double low, double high,
                                        const std::function<std::vector<double>(GeomAbs_Shape)>& intervals);

/// What is to become a spline.
struct VEXFitSource {
  int dimension;
  std::vector<VEXFitBreak> breaks; // rising, both ends included
  std::function<std::vector<double>(double at, int derivative)> eval;
  std::function<double(double at, const std::vector<double>& fitted)> distance; // from the source to a fitted value
  int smoothness = 2;     // derivatives that run through the knots of a fit
  bool keepsWays = false; // a fit runs the same way at both ends, so that smooth joints stay smooth
};

VEXFitSource VEXFitSourceOf(const Handle(Adaptor3d_Curve) &);
VEXFitSource VEXFitSourceOf(const Handle(Adaptor2d_Curve2d) &,
                            const Handle(Adaptor3d_Surface) &); // in (u, v), distances in space

struct VEXFitted : VEXSpline {
  double deviation; // the largest, searched between the samples too
};

/// Knots at these places, through which a fit is as smooth as its source, up to the second derivative.
VEXSplineKnots VEXFitKnots(int degree, const std::vector<VEXFitBreak>& breaks);

/// On these knots. Both ends keep their values.
VEXFitted VEXFitOn(const VEXFitSource&, const VEXSplineKnots&);

/// From these knots on, the arcs that stray are halved until the tolerance holds or there are too many of them.
VEXFitted VEXFitWithin(const VEXFitSource&, const VEXSplineKnots& start, double tolerance, int mostArcs);

/// A cubic spline through as many points of the source as it takes, where these are dear: with more arcs than a fit,
/// but each point is asked for once. It begins with these parameters, rising, both ends and all breaks included.
VEXSpline VEXPassThrough(const VEXFitSource&, const std::vector<double>& at, double tolerance);

/// The source without breaks that only its knots tell of: a rational circle runs smoothly from arc to arc.
VEXFitSource VEXMendBreaks(VEXFitSource);

constexpr int VEXLeastDegreeForWays = 3; // below, one arc has too few control points to hold the ways at its ends

/// One arc of the least degree that holds the tolerance, else the best one.
VEXFitted VEXFitOneArc(const VEXFitSource&, double tolerance, int mostDegree);

constexpr int VEXUsualFitDegree = 5; // of several arcs: enough for smooth joints, and not more to take in hand
constexpr int VEXMostFitArcs = 500;  // of a curve, when nobody asks for fewer

/// With few control points: one arc of the least degree, else arcs of a moderate one, else of the highest. When none of
/// them holds the tolerance, the best one.
VEXFitted VEXFitSimply(const VEXFitSource&, double tolerance, int mostDegree, int mostArcs);

struct VEXFittedSurface {
  Handle(Geom_BSplineSurface) surface;
  double deviation;
};

/// Of the points of a rational surface.
using VEXSurfaceWeights = std::function<double(double u, double v)>;

/// With at most so many arcs either way; the deviation tells whether that was enough. A surface that was cut out of a
/// rational one takes far fewer of them with its weights: then it becomes a rational one as well. Where a fit that is
/// `useless` far off serves nobody, it fails as soon as it shows that it will be.
VEXFittedSurface VEXFitSurface(const Handle(Adaptor3d_Surface) &, int degreeU, int degreeV, double tolerance,
                               int mostArcsU, int mostArcsV, const VEXSurfaceWeights& = {},
                               double useless = std::numeric_limits<double>::infinity());

/// Likewise with few control points, in each direction for itself. So many derivatives run through its knots.
VEXFittedSurface VEXFitSurfaceSimply(const Handle(Adaptor3d_Surface) &, double tolerance, int mostDegreeU,
                                     int mostDegreeV, int mostArcsU, int mostArcsV, int smoothness = 2,
                                     bool keepsWays = false);

/// On these knots, however well that does.
Handle(Geom_BSplineSurface) VEXFitSurfaceOn(const std::function<gp_Pnt(double u, double v)>& points,
                                            const VEXSplineKnots& u, const VEXSplineKnots& v);

/// One polynomial patch through a surface that is given by its points: of the least degrees that hold the tolerance,
/// else the best one.
VEXFittedSurface VEXFitPatch(const std::function<gp_Pnt(double u, double v)>& points, const double u[2],
                             const double v[2], double tolerance, int mostDegreeU, int mostDegreeV);
