#pragma once

#include <GeomAdaptor_Surface.hxx>

#include <optional>

#include "VEXContours.h"
#include "VEXPlaneCut.h"

/// One plane on its way through the surface. Places are parameters times their scales.
class VEXPlaneCut::Tracing {
public:
  Tracing(const Handle(Geom_Surface) & surface, const VEXSurfaceSamples& samples, const VEXMathPlane& plane,
          double tolerance)
      : _surface(surface), _u(samples.GetU()), _v(samples.GetV()), _points(samples.GetPoints()),
        _origin(plane.GetOrigin()), _normal(plane.GetNormal()), _tolerance(tolerance) {}

  /// Places near to which the surface passes the plane by between samples: parameters of both kinds.
  bool FindSummits(std::vector<double>& u, std::vector<double>& v);
  std::vector<Handle(Geom2d_BSplineCurve)> Trace();
  bool IsDoubtful() const { return _isDoubtful; } // the samples lie too far apart to follow all curves

private:
  struct Value {
    double height; // over the plane
    gp_Vec2d slope;
  };
  struct Knot {
    gp_Pnt2d at;
    gp_Vec2d before, behind; // unit vectors along the curve; at an edge of the surface they differ
  };
  struct Arc {
    gp_Pnt2d poles[4];
    double length;
    gp_Vec2d start, end;
    gp_Pnt2d At(double t) const {
      const double s = 1 - t;
      return gp_Pnt2d(poles[0].XY() * (s * s * s) + poles[1].XY() * (3 * s * s * t) + poles[2].XY() * (3 * s * t * t) +
                      poles[3].XY() * (t * t * t));
    }
  };

  double HeightOf(const VEXMathPoint& point) const { return (point - _origin) * _normal; }
  VEXSampledValues GetHeights() const;
  bool CountsAsAbove(const VEXSampledValues&, int i, int j) const;
  std::optional<gp_Pnt2d> Descend(const gp_Pnt2d& from, const gp_Pnt2d& low, const gp_Pnt2d& high, double side) const;

  Value At(const gp_Pnt2d&) const;
  gp_Pnt2d Keep(const gp_Pnt2d&) const; // within the samples
  gp_Pnt2d PlaceOf(int i, int j) const { return {_u.Place(i), _v.Place(j)}; }
  gp_Vec2d AlongAt(const gp_Pnt2d&) const;
  bool IsSharp(const VEXContourPoint& point) const {
    return point.isAlongFirst ? _v.IsSharpAt(point.j) : _u.IsSharpAt(point.i);
  }

  Handle(Geom2d_BSplineCurve) Follow(const VEXContour&);
  Knot Meet(std::size_t point) const;
  gp_Pnt2d MeetBetween(const gp_Pnt2d&, const gp_Pnt2d&, double, double) const;
  void Join(std::size_t from, std::size_t to, const Knot&, const Knot&, int depth = 0);
  std::optional<Knot> MeetBeside(const gp_Pnt2d&, double reach) const;
  static Arc MakeArc(const Knot&, const Knot&);
  bool Holds(const Arc&, std::size_t checks) const;
  Handle(Geom2d_BSplineCurve) MakeSpline() const;
  bool IsLong(const Geom2d_BSplineCurve&) const;

  GeomAdaptor_Surface _surface;
  const VEXSampleLines &_u, &_v;
  const VEXMathPoint* _points;
  const VEXMathPoint _origin;
  const VEXMathVector _normal;
  const double _tolerance;
  VEXSampledValues _heights;

  const VEXContour* _contour = nullptr; // that is followed
  std::vector<Arc> _arcs;               // of it
  bool _isDoubtful = false;
};
