/*
 * Cuts a surface by a plane, with a fast way first and a slow one behind it. Find adds samples at
 * the summits that the tracing reports, shifts the plane onto a surface that it just misses, and
 * traces. If the result is doubtful, it halves the samples and traces once more, and after that
 * leaves the work to the kernel. The prepared samples stay as they are for the next plane: what is
 * added goes into a copy.
 */
#include "VEXPlaneCut.h"

#include <Geom2dConvert.hxx>
#include <GeomInt_IntSS.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>

#include <algorithm>
#include <optional>

#include "VEXKernelGuard.h"
#include "VEXPlaneCutTracing.h"

namespace {

/// The plane, or where a surface on one side of it comes as near as the tolerance, one that touches that truly.
VEXMathPlane MoveToSurface(const VEXSurfaceSamples& samples, const VEXMathPlane& plane, double tolerance) {
  const VEXMathPoint *first = samples.GetPoints(), *last = first + samples.GetU().Size() * samples.GetV().Size();
  const VEXMathPoint origin = plane.GetOrigin();
  const VEXMathVector normal = plane.GetNormal();
  double low = VEXMathInfinite, high = -VEXMathInfinite;
  // Ends as soon as there are points on both sides, since then the plane stays where it is.
  for (const VEXMathPoint* point = first; point != last && !(low < 0 && high > 0); ++point) {
    const double height = (*point - origin) * normal;
    low = std::min(low, height);
    high = std::max(high, height);
  }
  // With heights from 0.002 to 5 and a tolerance of 0.005 the plane moves up by 0.002; with
  // heights from -5 to -0.002 it moves down by as much.
  const double gap = low > 0 ? low : std::min(high, 0.0);
  return gap == 0 || std::abs(gap) > tolerance ? plane : VEXMathPlane(origin + normal * gap, plane.GetNormal());
}

} // namespace

/// By the kernel, which takes twenty times as long.
std::vector<Handle(Geom2d_BSplineCurve)> VEXPlaneCut::FindSlowly(const VEXMathPlane& plane, double tolerance) const {
  const GeomInt_IntSS cut(
      new Geom_RectangularTrimmedSurface(_surface, _range.uLow, _range.uHigh, _range.vLow, _range.vHigh),
      new Geom_Plane(VEXToKernel(plane.GetOrigin()), VEXToKernel(plane.GetNormal())), 0.01 * tolerance, true, true,
      false);
  std::vector<Handle(Geom2d_BSplineCurve)> curves;
  for (int i = 1; cut.IsDone() && i <= cut.NbLines(); ++i)
    if (cut.HasLineOnS1(i))
      curves.push_back(Geom2dConvert::CurveToBSplineCurve(cut.LineOnS1(i)));
  return curves;
}

std::vector<Handle(Geom2d_BSplineCurve)> VEXPlaneCut::Find(const VEXMathPlane& wanted, double tolerance) const {
  return VEXGuard([&] {
    VEXMathPlane plane = wanted;
    std::optional<VEXSurfaceSamples> more;
    // Reads plane and more at each call, so a tracing made after a change works with the new ones.
    const auto trace = [&] { return Tracing(_surface, more ? *more : _samples, plane, tolerance); };
    std::vector<double> u, v;
    if (trace().FindSummits(u, v))
      more.emplace(_samples).Insert(u, v);
    // Half of the tolerance is the most that the shift may use up.
    plane = MoveToSurface(more ? *more : _samples, wanted, tolerance / 2);
    for (const bool isLast : {false, true}) {
      Tracing tracing = trace();
      auto curves = tracing.Trace();
      if (!tracing.IsDoubtful())
        return curves;
      if (!isLast)
        (more ? *more : more.emplace(_samples)).Halve();
    }
    return FindSlowly(plane, tolerance);
  });
}
