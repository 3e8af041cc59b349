/*
 * Times how fast the section of a wavy surface follows a moving plane, after checking at nine
 * positions that its length agrees with the kernel's. Both sides take their plane from the same
 * function of the step number, so they cut at the same place. The planes and the section object
 * live on through the steps and are updated in that order, whereas the kernel's intersection is
 * built anew each time.
 */
#include "Measure.h"

#include <GCPnts_AbscissaPoint.hxx>
#include <GeomAPI_IntSS.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <Geom_Plane.hxx>

#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXKyPlaneSurfIntersection.h"
#include "VEXMassProperties1D.h"
#include "WavySurface.h"

namespace {

/// A plane that a hand drags through a surface of 100 by 100 control points, against the kernel's own sections.
void SectionOfSurface(benchmark::State& state) {
  const VEXEventScope act;
  WavySurface wavy;
  VEXKyPlaneSurfIntersection sections(wavy.feature);
  VEXKySetOfPlanes planes;
  VEXRawColldouble here;
  here.Append(0);
  // Step 0 gives the origin (500, 500, 0) and the direction (1, 0.3, 0); later the origin's x
  // swings between 200 and 800.
  const auto place = [](int i) {
    return VEXMathPlane({500 + 300 * std::sin(i * 0.07), 500, 0}, VEXMathDirection(1, 0.3, 0.2 * std::sin(i * 0.11)));
  };
  const auto ours = [&](int i) {
    planes.Update(place(i), here);
    sections.Update(&planes);
  };
  const auto theirs = [&](int i) {
    const VEXMathPlane at = place(i);
    return GeomAPI_IntSS(VEXKernelSurface(wavy.surface),
                         new Geom_Plane(VEXToKernel(at.GetOrigin()), VEXToKernel(at.GetNormal())), 1e-5);
  };
  for (int i = 0; i < 60; i += 7) {
    const GeomAPI_IntSS kernel = theirs(i);
    // The kernel's lengths are added and the own ones subtracted, so what remains is the
    // difference of the two totals.
    double length = 0;
    for (int k = 1; k <= kernel.NbLines(); ++k)
      length += GCPnts_AbscissaPoint::Length(GeomAdaptor_Curve(kernel.Line(k)));
    ours(i);
    for (VEXPCurve* curve : *sections.GetCurves())
      length -= VEXMassProperties1D(curve, nullptr).GetLength();
    Demand(std::abs(length) < 0.1, "the section has another length");
  }
  Compare(state, "plane dragged through a surface", TimesOther(0.1), ours,
          [&](int i) { benchmark::DoNotOptimize(theirs(i).NbLines()); });
}
VEX_BENCHMARK(SectionOfSurface);

} // namespace
