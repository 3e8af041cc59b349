/*
 * Measures how well one border meets another by sampling. The constructor does all the work: it
 * wraps both borders as Line, walks 61 even places along the first and searches the second for the
 * point nearest to each. The fields keep the largest values found, which may come from different
 * places. Swapping the arguments can change the answer, since the places are taken on the first
 * border alone.
 */
#pragma once

#include <algorithm>

#include "VEXKernel.h"

/// How far a border is from its target, and the surfaces there from each other: the worst of many places, each against
/// the nearest one of the target. Angles in radians, curvatures across the border.
struct BorderGaps {
  double distance = 0, angle = 0, curvature = 0;

  BorderGaps(const VEXPCurve* border, const VEXPCurve* target) {
    const Line own(border), other(target);
    for (int i = 0; i <= 60; ++i) {
      const gp_Pnt2d here = own.At(i / 60.0);
      const gp_Pnt p = own.surface->Value(here.X(), here.Y());
      const auto gap = [&](double ratio) {
        const gp_Pnt2d uv = other.At(ratio);
        return p.Distance(other.surface->Value(uv.X(), uv.Y()));
      };
      double at = 0, step = 1 / 400.0;
      for (int k = 0; k <= 400; ++k)
        if (gap(k * step) < gap(at))
          at = k * step;
      // Halves the step from 1/400 down to 1e-12 and moves only to a nearer point, so the search
      // refines the best coarse place and stays within 0 to 1.
      for (; step > 1e-12; step /= 2)
        for (const double next : {at - step, at + step})
          if (next >= 0 && next <= 1 && gap(next) < gap(at))
            at = next;
      const gp_Pnt2d there = other.At(at);
      const gp_Vec normal = other.Normal(there), ownNormal = own.Normal(here);
      const gp_Vec across = ownNormal.Crossed(own.Along(i / 60.0));
      distance = std::max(distance, gap(at));
      // The sine ignores which way the normals look, so a fold by pi counts as 0 and a right angle
      // is the most; min keeps rounding from handing asin more than 1.
      angle = std::max(angle, std::asin(std::min(1.0, ownNormal.Crossed(normal).Magnitude())));
      // Both curvatures are taken along one direction and one normal, so their signs can be
      // compared even if the surfaces are oriented differently.
      curvature =
          std::max(curvature, std::abs(own.Curvature(here, across, normal) - other.Curvature(there, across, normal)));
    }
  }

private:
  struct Line {
    explicit Line(const VEXPCurve* line)
        : surface(VEXKernelSurface(line->GetSurface())), curve(VEXKernelCurve2d(line)) {
      VEXCrvLimits limits;
      line->GetLimits(limits);
      limits.GetExtremities(low, high);
    }
    gp_Pnt2d At(double ratio) const { return curve->Value(low + ratio * (high - low)); }
    gp_Vec Along(double ratio) const {
      const gp_Pnt2d uv = At(ratio);
      const gp_Vec2d way = curve->DN(low + ratio * (high - low), 1);
      return surface->DN(uv.X(), uv.Y(), 1, 0) * way.X() + surface->DN(uv.X(), uv.Y(), 0, 1) * way.Y();
    }
    gp_Vec Normal(const gp_Pnt2d& uv) const {
      return surface->DN(uv.X(), uv.Y(), 1, 0).Crossed(surface->DN(uv.X(), uv.Y(), 0, 1)).Normalized();
    }
    /// Of the normal section in a direction, counted along a given normal.
    double Curvature(const gp_Pnt2d& uv, const gp_Vec& direction, const gp_Vec& normal) const {
      gp_Pnt p;
      gp_Vec du, dv, duu, dvv, duv;
      surface->D2(uv.X(), uv.Y(), p, du, dv, duu, dvv, duv);
      const double e = du * du, f = du * dv, g = dv * dv, a = du * direction, b = dv * direction, det = e * g - f * f;
      // Solves direction = x * du + y * dv from its products with du and dv; this needs det other
      // than 0, so du and dv must not be parallel.
      const double x = (g * a - f * b) / det, y = (e * b - f * a) / det;
      return (duu * normal * x * x + 2 * (duv * normal) * x * y + dvv * normal * y * y) / direction.SquareMagnitude();
    }
    Handle(Geom_Surface) surface;
    Handle(Geom2d_Curve) curve;
    double low, high;
  };
};
