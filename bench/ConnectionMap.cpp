/*
 * Times two searches for common borders. One looks for the joints among many separate faces and is
 * compared with sewing the same faces in Open CASCADE; the other looks for the border between two
 * parts that were cut from a single sheet. Both build their geometry once, check that the search
 * finds what the construction dictates, and then repeat the search with a new operator on each
 * run, so nothing found earlier can be reused.
 */
#include "Measure.h"

#include <BRepBuilderAPI_Copy.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <Geom_Surface.hxx>

#include <cmath>
#include <memory>

#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXKernelBridge.h"
#include "VEXKyConnectionTopologyManager.h"
#include "VEXKyGlobalBreakOper.h"
#include "VEXKySurfBorderProjectionConnectionOper.h"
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
          // Poles are 10 apart and faces 30, so the last row of poles of one face has the places
          // of the first row of the next. Height depends on x and y alone, which makes
          // neighbouring borders coincide.
          const double x = 30.0 * row + 10 * i, y = 30.0 * column + 10 * j;
          grid(i, j) = {x, y, 20 * std::sin(0.02 * x) * std::cos(0.03 * y)};
        }
      VEXFace* face = nullptr;
      bodies.push_back(CreateFaceFromSurface(
          &factory, factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, grid, nullptr), face));
      // The sewing gets copies, so it shares no topology with the bodies that the other search
      // uses.
      shapes.push_back(BRepBuilderAPI_Copy(VEXShape(face)).Shape());
    }
  const auto connect = [&] {
    VEXKyConnectionTopologyManager map(&factory, nullptr, &data);
    // The same tolerance of 0.01 as in the sewing, to keep the comparison fair.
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
    // Counts the edges at which sewn faces meet, which are known only after Perform.
    return sewing.NbContigousEdges();
  };
  // Ten gaps between rows have 9 joints each, and each of the 11 rows has 8 joints inside: 90 + 88
  // = 178.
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

/// Both parts of a bent sheet have the wavy cut as a border.
void PartsOfOneSheet(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  VEXHDKJournalList journal;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), &journal);
  VEXMathGridOfPoints net(7, 7);
  for (int i = 0; i < 7; ++i)
    for (int j = 0; j < 7; ++j)
      net(i, j) = {100 / 6.0 * i, 100 / 6.0 * j, 12 * std::sin(0.8 * i) * std::cos(0.6 * j)};
  VEXNurbsSurface* surface = factory.CreateNurbsSurface({3, 0, 4}, {3, 0, 4}, 0, net, nullptr);
  // Twelve pairs of u and v, one after another, are the poles of the cut. As u goes from 0 to 1
  // the wire crosses the whole sheet, without which it wouldn't part it; v stays between 0.4 and
  // 0.6.
  std::vector<double> uv;
  for (int i = 0; i < 12; ++i)
    uv.insert(uv.end(), {i / 11.0, 0.5 + 0.1 * std::sin(1.9 * i)});
  VEXFace* face = nullptr;
  VEXEdge* edge = nullptr;
  VEXListPtrVEXBody sheets, wires, parts;
  sheets.Append(CreateFaceFromSurface(&factory, surface, face));
  wires.Append(CreateEdgeFromCurve(&factory, factory.CreatePNurbs({3, 0, 9}, 0, uv.data(), nullptr, surface), edge));
  const std::unique_ptr<VEXKyGlobalBreakOper> parting(VEXCreateTopKyGlobalBreakOp(&factory, &data));
  parting->SetElementsToBreak(sheets);
  parting->SetCuttingElements(wires);
  parting->Run();
  parting->GetResult(1, parts);
  Demand(parts.Size() == 2, "the sheet isn't cut into two");
  const auto find = [&] {
    const VEXEventScope event;
    // The parts are numbered from 1. One pair of edge and face is enough to show that the common
    // border was found.
    VEXKySurfBorderProjectionConnectionOper borders(parts[1], parts[2]);
    borders.Run();
    VEXEdge* border = nullptr;
    VEXFace* met = nullptr;
    return borders.GetNextPairOfEdgeAndFace(border, met) != 0;
  };
  Demand(find(), "the common border isn't found");
  Measure(state, "borders found between two parts of one sheet", Milliseconds(20), [&](int) { find(); });
}
VEX_BENCHMARK(PartsOfOneSheet);

} // namespace
