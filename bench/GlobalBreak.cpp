/*
 * Times the breaking of bodies by other bodies: a zigzag wire by points, and a wavy face by a
 * wire. Each benchmark first breaks once with measuring and compares the sizes of the pieces with
 * what geometry demands, then times the same break without measuring. The wire is held to a fixed
 * time; the face is compared with the two operators, laying down and disconnecting, run by hand.
 * Bodies and operators of a benchmark share the one factory of its scene.
 */
#include "Measure.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "VEXEventScope.h"
#include "VEXHybAssemble.h"
#include "VEXHybDisconnect.h"
#include "VEXKyGlobalBreakOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXLayDownOperator.h"
#include "VEXTopCreation.h"
#include "VEXTopMeasures.h"
#include "WavySurface.h"

namespace {

// The factory is declared after the event scope and so is destroyed before it.
struct Scene {
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXSoftwareConfiguration_var levels = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);

  VEXBody* Wire(VEXCurve* curve) {
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(&factory, curve, edge);
  }
  VEXBody* Line(const VEXMathPoint& from, const VEXMathPoint& to) {
    VEXMathSetOfPoints ends(2);
    ends.SetPoint(0, from);
    ends.SetPoint(1, to);
    // The two ends are the only control points of the curve, which makes it a straight segment.
    return Wire(factory.CreateNurbsCurve(VEXKnotVector(1), 0, ends, nullptr));
  }
  /// The sizes of the pieces, which go with the operator.
  std::vector<double> Break(const VEXListPtrVEXBody& bodies, const VEXListPtrVEXBody& cuttings, bool isMeasured) {
    const VEXEventScope move;
    VEXHDKJournalList journal;
    VEXTopData data(levels, &journal);
    const std::unique_ptr<VEXKyGlobalBreakOper> oper(VEXCreateTopKyGlobalBreakOp(&factory, &data));
    oper->SetElementsToBreak(bodies);
    oper->SetCuttingElements(cuttings);
    Demand(oper->Run() == 1 && oper->GetDiagnostic() == 8, "the body isn't broken");
    VEXListPtrVEXBody pieces;
    std::vector<double> sizes;
    // The timed runs leave here with an empty list, so neither fetching nor measuring the pieces
    // is counted.
    if (!isMeasured)
      return sizes;
    oper->GetResult(1, pieces);
    for (VEXBody* piece : pieces) {
      const VEXMassProperties3D mass(piece);
      // Faces are compared by area and wires by length, so one function serves both benchmarks.
      sizes.push_back(piece->GetDimension() == 2 ? mass.GetArea() : mass.GetLength());
      // The size is already taken; removing the piece keeps it from staying behind in the factory.
      factory.Remove(piece, 1);
    }
    return sizes;
  }
};

/// Each edge in its middle.
void WireByPoints(benchmark::State& state) {
  Scene scene;
  VEXListPtrVEXBody edges, points, wires;
  for (int i = 0; i < 10; ++i) {
    // Edge 0 runs from (0, 0) to (10, 10) and edge 1 from (10, 10) to (20, 0): each begins where
    // the last one ended, so that they can be joined into one wire.
    const VEXMathPoint from(10.0 * i, i % 2 ? 10 : 0, 0), to(10.0 * i + 10, i % 2 ? 0 : 10, 0);
    edges.Append(scene.Line(from, to));
    // The middle of edge 0, for example, is (5, 5).
    const std::unique_ptr<VEXTopVertex> vertex(
        VEXCreateTopVertex(&scene.factory, nullptr, scene.factory.CreatePoint(from + 0.5 * (to - from))));
    vertex->Run();
    points.Append(vertex->GetResult());
  }
  const std::unique_ptr<VEXHybAssemble> joining(VEXCreateTopAssemble(&scene.factory, nullptr, edges));
  joining->Run();
  wires.Append(joining->GetResult());
  const std::vector<double> lengths = scene.Break(wires, points, true);
  const double edge = std::hypot(10, 10);
  Demand(lengths.size() == 11, "the wire doesn't fall into eleven pieces");
  // Ten cuts leave eleven pieces. Pieces 0 and 10 are half edges of about 7.07; those between join
  // two halves around a corner and measure about 14.14. The test expects the pieces in their order
  // along the wire, with the half ones first and last.
  for (std::size_t i = 0; i < lengths.size(); ++i)
    Demand(std::abs(lengths[i] - (i % 10 ? edge : edge / 2)) < 1e-3, "a piece doesn't end at its cuts");
  Measure(state, "wire of 10 edges broken by 10 points", Milliseconds(5),
          [&](int) { scene.Break(wires, points, false); });
}
VEX_BENCHMARK(WireByPoints);

/// A wavy face of 100 by 100 control points.
void FaceByAWire(benchmark::State& state) {
  Scene scene;
  VEXNurbsSurface* surface = scene.factory.CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, WavyGrid(), nullptr);
  VEXFace* face = nullptr;
  VEXListPtrVEXBody faces, wires;
  faces.Append(CreateFaceFromSurface(&scene.factory, surface, face));
  // The line is straight in the parameters, from (0, 0.3) to (1, 0.6), and so leaves 0.45 of the
  // parameter square on one side. This is why the smaller piece can be asked to exceed 0.4 of the
  // area.
  wires.Append(
      scene.Wire(scene.factory.CreatePLine(surface, surface->CreateParam(0, 0.3), surface->CreateParam(1, 0.6))));
  const std::vector<double> areas = scene.Break(faces, wires, true);
  const double whole = VEXMassProperties3D(faces[1]).GetArea();
  // The sum alone would also hold for a sliver and the rest, so the share of the smaller piece is
  // tested next.
  Demand(areas.size() == 2 && std::abs((areas[0] + areas[1]) / whole - 1) < 1e-4, "the pieces aren't the whole face");
  Demand(std::min(areas[0], areas[1]) > 0.4 * whole, "the face isn't broken along the wire");
  Compare(
      state, "face broken by a wire, against laying and splitting alone", TimesOther(1.5),
      [&](int) { scene.Break(faces, wires, false); },
      [&](int) {
        const VEXEventScope move;
        VEXTopData data(scene.levels);
        const std::unique_ptr<VEXLayDownOperator> laying(
            VEXCreateTopLayDown(&scene.factory, &data, wires[1], faces[1]));
        laying->Run();
        VEXBody* laid = laying->GetResult();
        const std::unique_ptr<VEXHybDisconnect> parting(
            VEXCreateTopDisconnect(&scene.factory, &data, faces[1], wires[1], laid));
        parting->Run();
        scene.factory.Remove(parting->GetResult(), 1);
        // Laying may hand back the wire itself, which the next run still needs; only a new body is
        // removed.
        if (laid != wires[1])
          scene.factory.Remove(laid, 1);
      });
}
VEX_BENCHMARK(FaceByAWire);

} // namespace
