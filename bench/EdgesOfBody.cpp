/*
 * Times the walk from the edges of a plate to their curves and faces, once through the body's own
 * topology and once through the kernel's. The edges and their kernel shapes are gathered first in
 * two lists of the same order, so index i means the same edge in both. Before the timing, each
 * edge must have a curve and as many faces as the kernel's map gives it.
 */
#include "Measure.h"

#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>

#include <memory>
#include <vector>

#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXKyTopologyServices.h"
#include "host/modeler/topology/Bodies.h"

namespace {

/// The first curve of every edge of a body of some hundred faces, and the faces around it, against the kernel's map of
/// edges and faces, built once.
void CurvesAndFacesOfEdges(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  VEXBody* body = VEXBodyOf(&factory, bodies::Plate(8, 8));
  TopTools_IndexedDataMapOfShapeListOfShape facesAt;
  // Unique ancestors count a face once even where it meets an edge twice, as at a seam.
  TopExp::MapShapesAndUniqueAncestors(VEXShape(body), TopAbs_EDGE, TopAbs_FACE, facesAt);
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, 1);
  std::vector<VEXEdge*> edges;
  std::vector<TopoDS_Edge> shapes;
  for (VEXCell* cell : cells) {
    edges.push_back(static_cast<VEXEdge*>(cell));
    shapes.push_back(TopoDS::Edge(VEXShape(cell)));
  }
  const auto ownFaces = [body](VEXEdge* edge) {
    int count = 0;
    // The array belongs to the caller; the pointer frees it on return, and only the count outlives
    // the call.
    const std::unique_ptr<VEXFace*[]> faces(GetFaces(edge, body, count));
    return count;
  };
  for (std::size_t i = 0; i < edges.size(); ++i)
    Demand(GetFirstCurve(edges[i]) && ownFaces(edges[i]) == facesAt.FindFromKey(shapes[i]).Extent(),
           "not the same faces");
  Compare(
      state, "curves and faces of all edges of a body", TimesOther(3),
      [&](int) {
        for (VEXEdge* edge : edges) {
          benchmark::DoNotOptimize(GetFirstCurve(edge));
          benchmark::DoNotOptimize(ownFaces(edge));
        }
      },
      [&](int) {
        for (const TopoDS_Edge& edge : shapes) {
          double low, high;
          benchmark::DoNotOptimize(BRep_Tool::Curve(edge, low, high));
          benchmark::DoNotOptimize(facesAt.FindFromKey(edge).Extent());
        }
      });
  state.counters["edges"] = static_cast<double>(edges.size());
}
VEX_BENCHMARK(CurvesAndFacesOfEdges);

} // namespace
