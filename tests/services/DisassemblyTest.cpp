/*
 * Tests how bodies are taken apart: into faces, edges, vertices or domains, and NURBS surfaces and
 * curves into patches and arcs. The fixture supplies a wire, a surface with a chosen number of
 * arcs, and top data with a journal that links source cells to their copies. Splitting into cells
 * or domains is tried through both a plain function and an operator, which must be run before its
 * result is taken. Bodies taken as a result belong to the test, which erases them wherever it
 * compares the factory's object count.
 */
#include "Model.h"

#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>

#include "VEXIProgressTaskUI.h"
#include "VEXKyDeassembleBodyOper.h"
#include "VEXKyExplodeMultiArcCurveOper.h"
#include "VEXKyExplodeMultiPatchSurfaceOper.h"
#include "VEXKyExplodeMultiSegmentBodyOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopCreation.h"

namespace {

// Keeps the upper end of the range and the positions in the order reported, to be checked after
// the run.
struct Task : VEXClass<Task, VEXIProgressTaskUI> {
  int last = -1;
  std::vector<int> positions;
  void SetRange(int, int to) override { last = to; }
  void SetPosition(int position) override { positions.push_back(position); }
};

class Disassembly : public Model {
protected:
  // Declared before the data, which receives its address on construction, so the journal is also
  // the last to go.
  VEXHDKJournalList journal;
  VEXTopData data{VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), &journal};

  static double AreaOf(const TopoDS_Shape& shape) {
    GProp_GProps area;
    BRepGProp::SurfaceProperties(shape, area, 1e-7);
    return area.Mass();
  }
  /// Three edges in a row.
  VEXBody* Wire() {
    // The lines lie end to end from x = 0 to x = 30, so neighbouring edges meet at x = 10 and x =
    // 20.
    VEXCurve* lines[3];
    for (int i = 0; i < 3; ++i)
      lines[i] = factory.CreateLine(VEXMathPoint(i * 10.0, 0, 0), VEXMathPoint(i * 10.0 + 10, 0, 0));
    VEXCrvLimits limits[3];
    for (int i = 0; i < 3; ++i)
      limits[i] = VEXCrvLimits(lines[i]->CreateParam(0), lines[i]->CreateParam(10));
    short along[3] = {1, 1, 1};
    const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(&factory, nullptr, 3, lines, limits, along));
    wire->Run();
    for (VEXCurve* line : lines)
      factory.Remove(line);
    return wire->GetResult();
  }
  // The knot vectors set the size of the pole grid. The heights vary so that the surface is not
  // flat: pole (1, 2) is at (10, 20, 3).
  VEXNurbsSurface* Surface(int arcsU, int arcsV) {
    const VEXKnotVector u(2, 0, arcsU), v(2, 0, arcsV);
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        grid(i, j) = {10.0 * i, 10.0 * j, i % 2 + j % 3 * 1.0};
    return factory.CreateNurbsSurface(u, v, 0, grid, nullptr);
  }
};

} // namespace

TEST_F(Disassembly, EveryFaceOfARealBodyGetsItsOwnBody) {
  VEXBody* plate = BodyOf(bodies::Plate(3, 3));
  const std::vector<VEXFace*> faces = All<VEXFace>(plate);
  const int before = factory.GetNumberOfObjects();
  // The function and the operator work on the same plate in turn; both must give one body per
  // face, in the order in which the faces are listed.
  for (const bool byOperator : {false, true}) {
    VEXListPtrVEXBody bodies;
    VEXListPtrVEXGeometry failed;
    const VEXVar<Task> task = VEXVar<Task>::Take(new Task);
    if (byOperator) {
      const std::unique_ptr<VEXKyDeassembleBodyOper> take(
          VEXCreateTopKyDeassembleBodyOper(&factory, &data, plate, 0, task));
      EXPECT_EQ(take->Run(), 1);
      // This hands the bodies over: the operator is destroyed at the end of the block, yet they
      // are still used and erased below.
      EXPECT_EQ(take->GetResult(bodies, &failed), S_OK);
    } else {
      EXPECT_EQ(DeassembleBody(plate, &bodies, 0, task, &failed, &data), 1);
    }
    ASSERT_EQ(bodies.Size(), static_cast<int>(faces.size()));
    EXPECT_EQ(failed.Size(), 0);
    // Progress counts from 0, so the last of n bodies is position n - 1. Positions may repeat but
    // must not go back.
    EXPECT_EQ(task->last, bodies.Size() - 1);
    EXPECT_EQ(task->positions.back(), bodies.Size() - 1);
    EXPECT_TRUE(std::is_sorted(task->positions.begin(), task->positions.end()));
    for (int i = 1; i <= bodies.Size(); ++i) {
      EXPECT_NEAR(AreaOf(VEXShape(bodies[i])), AreaOf(VEXShape(faces[i - 1])), 1e-6);
      VEXListPtrVEXGeometry lasts;
      journal.FindLasts(faces[i - 1], lasts);
      // The journal serves both passes, so the new face need only be among the successors of the
      // source face.
      EXPECT_TRUE(lasts.Locate(All<VEXFace>(bodies[i])[0]));
      EraseBody(bodies[i]);
    }
    EXPECT_EQ(factory.GetNumberOfObjects(), before); // and the source is whole
    EXPECT_EQ(All<VEXFace>(plate), faces);
  }
}

TEST_F(Disassembly, EdgesAndVerticesComeApartWhereThereAreNoFaces) {
  VEXBody* wire = Wire();
  VEXBody* points = factory.CreateBody();
  // Every vertex gets a domain of its own. Three edges in a row share their inner ends, which
  // leaves 4 vertices and so 4 pieces.
  for (VEXVertex* vertex : All<VEXVertex>(wire)) {
    VEXDomain* domain = points->CreateDomain(0);
    domain->AddCell(vertex);
    points->AddDomain(domain);
  }
  const struct {
    VEXBody* body;
    int pieces, dimension;
  } cases[] = {{wire, 3, 1}, {points, 4, 0}};
  for (const auto& c : cases) {
    VEXListPtrVEXBody bodies;
    EXPECT_EQ(DeassembleBody(c.body, &bodies, 0), 1);
    ASSERT_EQ(bodies.Size(), c.pieces);
    for (VEXBody* body : bodies)
      EXPECT_EQ(body->GetDimension(), c.dimension);
    const std::unique_ptr<VEXKyDeassembleBodyOper> take(
        VEXCreateTopKyDeassembleBodyOper(&factory, &data, c.body, 0, nullptr));
    EXPECT_EQ(take->Run(), 1);
    // The list still holds the pieces from the call above, so the size check shows that it is
    // filled afresh and not added to.
    EXPECT_EQ(take->GetResult(bodies, nullptr), S_OK);
    EXPECT_EQ(bodies.Size(), c.pieces);
  }
}

// Asked for domains, the function gives each body a copy, while the operator puts the source's own
// domain into it.
TEST_F(Disassembly, DomainsAreCopiedOrShared) {
  TopoDS_Compound boxes;
  BRep_Builder().MakeCompound(boxes);
  // Shells are added, not solids, and the boxes stand apart, so the body gets three domains of six
  // faces each.
  for (const double x : {0.0, 5.0, 10.0})
    for (TopExp_Explorer shell(BRepPrimAPI_MakeBox(gp_Pnt(x, 0, 0), 1, 2, 3).Shape(), TopAbs_SHELL); shell.More();
         shell.Next())
      BRep_Builder().Add(boxes, shell.Current());
  VEXBody* three = BodyOf(boxes);
  ASSERT_EQ(three->GetNumberOfDomains(), 3);
  const int before = factory.GetNumberOfObjects();

  VEXListPtrVEXBody bodies;
  EXPECT_EQ(DeassembleBody(three, &bodies, 1, nullptr, nullptr, &data), 1);
  ASSERT_EQ(bodies.Size(), 3);
  for (int i = 1; i <= 3; ++i) {
    ASSERT_EQ(bodies[i]->GetNumberOfDomains(), 1);
    EXPECT_NE(bodies[i]->GetDomain(1), three->GetDomain(i));
    EXPECT_EQ(All<VEXFace>(bodies[i]).size(), 6u);
    VEXListPtrVEXGeometry lasts;
    journal.FindLasts(three->GetDomain(i)->GetCell(2), lasts);
    // Only one journalled split has run so far, so the cell has exactly one successor: the one
    // with the same index in the copy.
    ASSERT_EQ(lasts.Size(), 1);
    EXPECT_EQ(lasts[1], bodies[i]->GetDomain(1)->GetCell(2));
    EraseBody(bodies[i]);
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);

  const std::unique_ptr<VEXKyDeassembleBodyOper> take(
      VEXCreateTopKyDeassembleBodyOper(&factory, &data, three, 1, nullptr));
  EXPECT_EQ(take->Run(), 1);
  EXPECT_EQ(take->GetResult(bodies, nullptr), S_OK);
  for (int i = 1; i <= 3; ++i) {
    EXPECT_EQ(bodies[i]->GetDomain(1), three->GetDomain(i));
    // This body shares its domain with the source, so erasing it must leave the domain alone; the
    // 3 × 6 = 18 faces counted below depend on that.
    EraseBody(bodies[i]);
  }
  EXPECT_EQ(All<VEXFace>(three).size(), 18u);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(Disassembly, WhatIsNotTakenGoes) {
  VEXBody* wire = Wire();
  const int before = factory.GetNumberOfObjects();
  {
    const std::unique_ptr<VEXKyDeassembleBodyOper> take(
        VEXCreateTopKyDeassembleBodyOper(&factory, &data, wire, 0, nullptr));
    take->Run();
    const int once = factory.GetNumberOfObjects();
    EXPECT_GT(once, before);
    // A repeated run must not build a second set of bodies.
    take->Run();
    EXPECT_EQ(factory.GetNumberOfObjects(), once);
  }
  // The result was never taken, so the bodies still belonged to the operator and went with it at
  // the end of the block.
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  // Without top data no operator is made. The function reports a null body or a null list with 0.
  EXPECT_FALSE(VEXCreateTopKyDeassembleBodyOper(&factory, nullptr, wire, 0, nullptr));
  VEXListPtrVEXBody bodies;
  EXPECT_EQ(DeassembleBody(nullptr, &bodies, 0), 0);
  EXPECT_EQ(DeassembleBody(wire, nullptr, 0), 0);
}

TEST_F(Disassembly, ASurfaceComesApartIntoPatches) {
  // With 3 by 2 arcs, cutting both ways gives 6 patches, cutting in u alone 3 and in v alone 2. A
  // direction with a single arc adds no cut, so 1 by 4 cut in u stays in one piece.
  const struct {
    int arcsU, arcsV;
    VEXKyExplodeMode mode;
    int patches;
  } cases[] = {{3, 2, VEXKyExplodeUV, 6}, {3, 2, VEXKyExplodeU, 3}, {3, 2, VEXKyExplodeV, 2},
               {1, 4, VEXKyExplodeUV, 4}, {1, 4, VEXKyExplodeU, 1}, {1, 1, VEXKyExplodeUV, 1}};
  for (const auto& c : cases) {
    VEXNurbsSurface* surface = Surface(c.arcsU, c.arcsV);
    VEXFace* face = nullptr;
    VEXBody* body = CreateFaceFromSurface(&factory, surface, face);
    // Counted after the source face is made, because that stays in the factory; only the patches
    // are erased below.
    const int before = factory.GetNumberOfObjects();
    VEXKyExplodeMultiSegmentBodyOper explode(&factory, body, c.mode);
    explode.Run();
    VEXListPtrVEXBody patches;
    EXPECT_EQ(explode.GetResult(patches), 1);
    ASSERT_EQ(patches.Size(), c.patches);
    double area = 0;
    for (int i = 1; i <= patches.Size(); ++i) {
      const VEXFace* patch = All<VEXFace>(patches[i])[0];
      area += AreaOf(VEXShape(patch));
      if (c.patches == 6) { // those along v one after the other
        // The patches advance in v first. The fourth has u = 3 / 2 = 1 and v = 3 % 2 = 1, so its
        // low corner is the source's point at (1/3, 1/2).
        const int u = (i - 1) / 2, v = (i - 1) % 2;
        const VEXMathPoint corner = surface->EvalPoint(surface->CreateParam(u / 3.0, v / 2.0));
        VEXSurLimits limits;
        patch->GetSurface()->GetLimits(limits);
        EXPECT_LE(patch->GetSurface()->EvalPoint(limits.GetLow()).DistanceTo(corner), 1e-9);
      }
      // This holds for an uncut surface too: its one patch still gets a surface of its own.
      EXPECT_NE(patch->GetSurface(), surface);
    }
    // The areas must add up to the whole, so a missing or doubled patch would show.
    EXPECT_NEAR(area, AreaOf(VEXShape(face)), 1e-4 * area);
    for (VEXBody* patch : patches)
      EraseBody(patch);
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}

TEST_F(Disassembly, ACurveComesApartIntoArcs) {
  for (const int arcs : {1, 3}) {
    // The parameters run from 0 to the number of arcs, so arc i covers i - 1 to i; the end point
    // checks below rely on this.
    const VEXKnotVector knots(3, 0, arcs, 0, arcs);
    VEXMathSetOfPoints points(knots.GetNumberOfVertices());
    // The points leave any one plane, so the curve bends in space: point 3 is (15, 3, 1.8).
    for (int i = 0; i < points.GetNumberOfPoints(); ++i)
      points.SetPoint(i, {5.0 * i, i % 2 * 3.0, i * i * 0.2});
    VEXNurbsCurve* curve = factory.CreateNurbsCurve(knots, 0, points, nullptr);
    VEXEdge* edge = nullptr;
    VEXBody* body = CreateEdgeFromCurve(&factory, curve, edge);
    VEXKyExplodeMultiArcCurveOper explode(&factory, body);
    explode.Run();
    VEXListPtrVEXBody wires;
    EXPECT_EQ(explode.GetResult(wires), 1);
    ASSERT_EQ(wires.Size(), arcs);
    for (int i = 1; i <= arcs; ++i) {
      const VEXEdge* arc = All<VEXEdge>(wires[i])[0];
      EXPECT_EQ(arc->GetStartVertex()->GetMathPoint(), curve->EvalPoint(curve->CreateParam(i - 1)));
      EXPECT_LE(arc->GetEndVertex()->GetMathPoint().DistanceTo(curve->EvalPoint(curve->CreateParam(i))), 1e-9);
      // Even a curve of one arc is given back on a new curve. The cast is there because
      // GetFirstCurve takes a non-const edge.
      EXPECT_NE(GetFirstCurve(const_cast<VEXEdge*>(arc)), curve);
    }
  }
}

// The box has six faces and the wire three edges; the sphere is one face, but its surface is no
// NURBS; the empty body and null offer nothing to cut. All must report 0 and leave the list empty.
TEST_F(Disassembly, WhatIsNoSingleNurbsStaysWhole) {
  VEXListPtrVEXBody results;
  for (VEXBody* body : {BodyOf(BRepPrimAPI_MakeBox(1, 2, 3).Shape()), Wire(), BodyOf(BRepPrimAPI_MakeSphere(2).Shape()),
                        factory.CreateBody(), static_cast<VEXBody*>(nullptr)}) {
    VEXKyExplodeMultiSegmentBodyOper explode(&factory, body, VEXKyExplodeUV);
    explode.Run();
    EXPECT_EQ(explode.GetResult(results), 0);
    EXPECT_EQ(results.Size(), 0);
  }
}
