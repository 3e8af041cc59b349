/*
 * Times how a face with a hole gets its full surface back. The area before the hole is cut is the
 * yardstick: the holed body must fall more than 5 percent short of it, and the untrimmed one must
 * match it to a millionth.
 */
#include "Measure.h"

#include <cmath>

#include <TopoDS_Face.hxx>

#include "HoledFace.h"
#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyUntrimOper.h"
#include "VEXTopMeasures.h"
#include "WavySurface.h"

namespace {

/// A face with a hole, of 100 by 100 control points, is given back whole.
void WholeFace(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
  VEXFace* face = nullptr;
  const double whole = VEXMassProperties3D(CreateFaceFromSurface(&factory, surface, face)).GetArea();
  VEXBody* holed = VEXBodyOf(&factory, HoledFace(VEXKernelSurface(surface)));
  Demand(VEXMassProperties3D(holed).GetArea() < 0.95 * whole, "the face has no hole");
  const auto untrim = [&] {
    VEXKyUntrimOper oper(&factory, &data);
    oper.SetBody(holed, {});
    // Stays null if the run fails, which the first check catches.
    VEXBody* body = nullptr;
    if (oper.Run() == S_OK)
      oper.GetUntrimmedBody(body);
    return body;
  };
  VEXBody* first = untrim();
  Demand(first && std::abs(VEXMassProperties3D(first).GetArea() / whole - 1) < 1e-6, "the face isn't whole");
  // Results are removed so that the factory doesn't grow from run to run.
  factory.Remove(first, 1);
  Measure(state, "face untrimmed", Milliseconds(2), [&](int) {
    const VEXEventScope move;
    factory.Remove(untrim(), 1);
  });
}
VEX_BENCHMARK(WholeFace);

} // namespace
