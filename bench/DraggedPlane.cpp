#include "Measure.h"

#include <GeomAPI_IntSS.hxx>
#include <Geom_Plane.hxx>

#include <memory>

#include "VEXIntersectionSurSur.h"
#include "VEXKernel.h"
#include "VEXMassProperties1D.h"
#include "WavySurface.h"

namespace {

/// A plane that a hand drags through a surface of 100 by 100 control points, against the kernel's own sections.
void SectionOfSurface(benchmark::State& state) {
  const VEXEventScope act;
  const WavySurface wavy;
  VEXGeoFactory& factory = *wavy.driver.Factory();
  VEXPlane* plane = factory.CreatePlane({});
  const std::unique_ptr<VEXIntersectionSurSur> cut(
      VEXCreateIntersectionPlnSur(&factory, nullptr, plane, wavy.surface, 1));
  const auto place = [](int i) {
    return VEXMathPlane({500 + 300 * std::sin(i * 0.07), 500, 0}, VEXMathDirection(1, 0.3, 0.2 * std::sin(i * 0.11)));
  };
  const auto ours = [&](int i) {
    plane->SetMathPlane(place(i));
    cut->Run();
    return cut->GetNumberOfCurves();
  };
  const auto theirs = [&](int i) {
    const VEXMathPlane at = place(i);
    return GeomAPI_IntSS(VEXKernelSurface(wavy.surface),
                         new Geom_Plane(VEXToKernel(at.GetOrigin()), VEXToKernel(at.GetNormal())), 1e-5);
  };
  for (int i = 0; i < 60; i += 7) {
    const GeomAPI_IntSS kernel = theirs(i);
    double length = 0;
    for (int k = 1; k <= kernel.NbLines(); ++k)
      length += VEXMassProperties1D(VEXWrap(&factory, kernel.Line(k)), nullptr).GetLength();
    for (int k = ours(i); k > 0; --k)
      length -= VEXMassProperties1D(cut->GetCurve(k, wavy.surface), nullptr).GetLength();
    Demand(std::abs(length) < 0.1, "the section has another length");
  }
  Compare(
      state, "plane dragged through a surface", TimesOther(0.1), [&](int i) { benchmark::DoNotOptimize(ours(i)); },
      [&](int i) { benchmark::DoNotOptimize(theirs(i).NbLines()); });
}
VEX_BENCHMARK(SectionOfSurface);

} // namespace
