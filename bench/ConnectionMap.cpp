#include "Measure.h"

#include <BRepBuilderAPI_Copy.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <Geom_Surface.hxx>

#include <cmath>

#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXKernelBridge.h"
#include "VEXKyConnectionTopologyManager.h"
#include "VEXKyTopologyServices.h"

namespace {

/// 99 loose faces, 9 in a row, each a curved patch; every joint between them is found, against the kernel's sewing.
void LooseFaces(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  std::vector<VEXBody*> bodies;
  std::vector<TopoDS_Shape> shapes;
  for (int row = 0; row < 11; ++row)
    for (int column = 0; column < 9; ++column) {
      VEXMathGridOfPoints grid(4, 4);
      for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j) {
          const double x = 30.0 * row + 10 * i, y = 30.0 * column + 10 * j;
          grid(i, j) = {x, y, 20 * std::sin(0.02 * x) * std::cos(0.03 * y)};
        }
      VEXFace* face = nullptr;
      bodies.push_back(CreateFaceFromSurface(
          &factory, factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, grid, nullptr), face));
      shapes.push_back(BRepBuilderAPI_Copy(VEXShape(face)).Shape());
    }
  const auto connect = [&] {
    VEXKyConnectionTopologyManager map(&factory, nullptr, &data);
    map.SetNeighborsTolerance(0.01);
    for (VEXBody* body : bodies)
      map.AddBody(body);
    return map.GetNumberOfPairs();
  };
  const auto sew = [&] {
    BRepBuilderAPI_Sewing sewing(0.01);
    for (const TopoDS_Shape& shape : shapes)
      sewing.Add(shape);
    sewing.Perform();
    return sewing.NbContigousEdges();
  };
  Demand(sew() == 10 * 9 + 11 * 8, "the faces are sewn otherwise");
  Demand(connect() == 10 * 9 + 11 * 8, "not just the joints are found");
  Compare(
      state, "99 loose faces connected, against sewing them", TimesOther(5),
      [&](int) {
        const VEXEventScope event;
        connect();
      },
      [&](int) { sew(); });
}
VEX_BENCHMARK(LooseFaces);

} // namespace
