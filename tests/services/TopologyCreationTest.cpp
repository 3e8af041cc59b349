/*
 * Tests the functions that make bodies from geometry, copy or extract cells of existing bodies,
 * and read the curves back from an edge. The tests take an object count, make bodies, check
 * whether these share their source's geometry or stand on copies, erase them and expect the old
 * count again. The extraction test also follows the journal, which must stay empty for a shared
 * cell and lead from the old face to the new one for a copy.
 */
#include "Model.h"

#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>

#include "VEXKyJournalServices.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyTopologyServices.h"
#include "VEXMathTransformation.h"

namespace {

class TopologyCreation : public Model {
protected:
  // Only the four inner control points are raised, so the border stays a flat square of 30 by 30.
  VEXNurbsSurface* Patch(double bulge = 3) {
    VEXMathGridOfPoints grid(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        grid(i, j) = {10.0 * i, 10.0 * j, i % 3 && j % 3 ? bulge : 0};
    return factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, grid, nullptr);
  }
  static int CountOrders(const VEXHDKJournalList& journal) {
    int count = 0;
    for (VEXHDKJournal* order = journal.Next(); order; order = journal.Next(order))
      ++count;
    return count;
  }
};

// The normal as the shell sees it: the surface normal at the middle, turned round if the domain
// holds the face with orientation -1. The first cell of the first domain must be a face.
VEXMathDirection NormalOf(const VEXBody* body) {
  const VEXDomain* shell = body->GetDomain(1);
  const auto* face = static_cast<VEXFace*>(shell->GetCell(1));
  VEXMathDirection normal;
  face->EvalNormal(face->GetSurface()->CreateParam(0.5, 0.5), normal);
  return normal * shell->GetCellOrientation(1);
}

} // namespace

TEST_F(TopologyCreation, GeometryBecomesBodiesThatGoWithoutATrace) {
  const int before = factory.GetNumberOfObjects();
  VEXFace* face = nullptr;
  VEXNurbsSurface* surface = Patch();
  VEXBody* skin = CreateFaceFromSurface(&factory, surface, face);
  ASSERT_TRUE(skin);
  EXPECT_EQ(face->GetSurface(), surface);
  EXPECT_EQ(All<VEXEdge>(skin).size(), 4u);
  GProp_GProps area;
  BRepGProp::SurfaceProperties(VEXShape(skin), area);
  // Flat, the patch would measure 30 × 30 = 900, so the bulge must add something.
  EXPECT_GT(area.Mass(), 900);

  VEXPLine* diagonal = factory.CreatePLine(surface, {0, 0.2, 0, 0.2}, {0, 0.8, 0, 0.7});
  VEXEdge* edge = nullptr;
  VEXBody* laid = CreateEdgeFromCurve(&factory, diagonal, edge, skin);
  ASSERT_TRUE(laid);
  ASSERT_TRUE(edge);
  EXPECT_TRUE(edge->BelongsTo(laid)); // not the one that was laid down
  EXPECT_NE(edge->GetCurve()->GetCurveOn(surface), nullptr);
  VEXBody* wire = CreateEdgeFromCurve(&factory, diagonal, edge, laid); // a wire carries nothing
  EXPECT_EQ(GetFirstCurve(edge), diagonal);

  VEXPoint* point = factory.CreatePoint({1, 2, 3});
  VEXBody* vertex = CreateVertexFromPoint(point);
  EXPECT_EQ(GetPointFromBody(vertex), point);
  // The bodies go before the curve and the point they stand on, and the surface goes last because
  // the diagonal lies on it.
  for (VEXBody* body : {vertex, wire, laid, skin})
    EraseBody(body);
  for (VEXGeometry* held : {static_cast<VEXGeometry*>(diagonal), static_cast<VEXGeometry*>(point)})
    factory.Remove(held, 1);
  factory.Remove(surface);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);

  EXPECT_EQ(CreateEdgeFromCurve(&factory, nullptr, edge), nullptr);
  EXPECT_EQ(CreateFaceFromSurface(&factory, nullptr, face), nullptr);
  EXPECT_EQ(CreateVertexFromPoint(nullptr), nullptr);
  EraseBody(nullptr);
}

TEST_F(TopologyCreation, WiresStandOnCopiesOfTheirCurves) {
  VEXFace* face = nullptr;
  VEXBody* skin = CreateFaceFromSurface(&factory, Patch(), face);
  const int before = factory.GetNumberOfObjects();
  for (VEXEdge* edge : All<VEXEdge>(skin))
    for (VEXFace* on : {face, static_cast<VEXFace*>(nullptr)}) {
      VEXBody* wire = CreateWireFromEdge(nullptr, edge, on);
      ASSERT_TRUE(wire);
      VEXMathPoint middle, copied;
      edge->GetCentre(middle);
      All<VEXEdge>(wire)[0]->GetCentre(copied);
      EXPECT_LE(middle.DistanceTo(copied), 1e-9);
      // The wire has a curve of its own, yet erasing the wire brings the count back, so the copy
      // must go with it.
      EXPECT_NE(GetFirstCurve(All<VEXEdge>(wire)[0]), GetFirstCurve(edge));
      EraseBody(wire);
      EXPECT_EQ(factory.GetNumberOfObjects(), before);
    }
  VEXMathTransformation up({1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {0, 0, 7});
  VEXBody* moved = CreateCloneFromBody(skin, &up);
  VEXMathPoint here, there;
  GetCenter(face->GetSurface(), here);
  GetCenter(GetSurfaceFromBody(moved), there);
  EXPECT_LE(there.DistanceTo(here + VEXMathVector(0, 0, 7)), 1e-9);
  EraseBody(moved);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  // Stretching y alone by 3 changes shapes, not just place or size; the clone is refused and
  // leaves no objects.
  VEXMathTransformation distorted({1, 0, 0}, {0, 3, 0}, {0, 0, 1}, {0, 0, 0});
  EXPECT_EQ(CreateCloneFromBody(skin, &distorted), nullptr);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(TopologyCreation, CellsAreExtractedOrShared) {
  VEXBody* solid = BodyOf(BRepPrimAPI_MakeBox(1, 2, 3).Shape());
  VEXBody* shell = factory.CreateBody();
  VEXDomain* domain = shell->CreateDomain(2);
  // The faces enter the shell reversed, so its normals are opposite to those of the solid. This is
  // what lets the later checks tell the shell's side from the face's own.
  for (VEXFace* face : All<VEXFace>(solid))
    domain->AddCell(face, 1, -1);
  shell->AddDomain(domain);
  VEXFace* face = All<VEXFace>(shell)[0];
  VEXHDKJournalList journal;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), &journal);

  VEXBody* shared = nullptr;
  EXPECT_EQ(CreateBodyFromCell(&factory, face, 0, shared, &data), 1);
  EXPECT_TRUE(face->BelongsTo(shared));
  EXPECT_EQ(CountOrders(journal), 0);

  VEXBody* own = nullptr;
  // With 1 the cell is copied and the journal leads from the old face to the copy; with 0, above,
  // the body holds the same face and nothing is written.
  EXPECT_EQ(CreateBodyFromCell(&factory, face, 1, own, &data, shell), 1);
  ASSERT_TRUE(own);
  EXPECT_FALSE(face->BelongsTo(own));
  EXPECT_GT(NormalOf(own) * NormalOf(shell), 0.9); // it looks where the shell looks
  VEXListPtrVEXGeometry lasts;
  journal.FindLasts(face, lasts);
  ASSERT_EQ(lasts.Size(), 1);
  EXPECT_EQ(lasts[1], All<VEXFace>(own)[0]);

  // An old computation leaves the face as it lies on its surface.
  const VEXSoftwareConfiguration_var old = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  old->SetModificationLevel(ModifExtractFace, 1);
  VEXTopData oldData(old);
  VEXBody* asItLies = nullptr;
  EXPECT_EQ(CreateBodyFromCell(&factory, face, 1, asItLies, &oldData, shell), 1);
  EXPECT_LT(NormalOf(asItLies) * NormalOf(shell), -0.9);

  VEXBody* edge = nullptr;
  EXPECT_EQ(CreateBodyFromCell(&factory, All<VEXEdge>(solid)[0], 1, edge), 1);
  EXPECT_EQ(All<VEXEdge>(edge).size(), 1u);
  // For a vertex the call returns 1 but sets the body to null, so the return value alone does not
  // tell whether there is a body.
  EXPECT_EQ(CreateBodyFromCell(&factory, All<VEXVertex>(solid)[0], 1, edge), 1);
  EXPECT_EQ(edge, nullptr);
  EXPECT_EQ(CreateBodyFromCell(&factory, nullptr, 1, edge), 0);
}

TEST_F(TopologyCreation, CurvesOfAnEdgeIncludeThoseThatTheyMerge) {
  const auto line = [&](double x) {
    const VEXMathPoint ends[] = {{x, 0, 0}, {x, 10, 0}};
    return factory.CreateNurbsCurve(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, ends), nullptr);
  };
  VEXListPtrVEXCurve members;
  VEXRawCollint senses;
  const auto merge = [&](const std::vector<VEXCurve*>& curves) {
    members.RemoveAll(), senses.RemoveAll();
    for (VEXCurve* curve : curves) {
      members.Append(curve);
      senses.Append(1);
    }
    const auto merged = VEXEdgeCurve_var::Take(new VEXEdgeCurve);
    merged->SetCurves(members, nullptr, senses);
    return factory.Hold<VEXEdgeCurve>(merged);
  };
  VEXCurve *a = line(0), *b = line(0.1), *c = line(0.2), *stranger = line(5);
  // A merged curve within a merged curve: reading the edge's curves has to open up the inner one
  // and give a, b, c in order, without the inner curve itself.
  VEXEdgeCurve* inner = merge({b, c});
  VEXEdge* edge = nullptr;
  ASSERT_TRUE(CreateEdgeFromCurve(&factory, merge({a, inner}), edge));
  int count = 0;
  const std::unique_ptr<VEXCurve*[]> curves(GetCurves(edge, count));
  EXPECT_EQ(std::vector(curves.get(), curves.get() + count), (std::vector<VEXCurve*>{a, b, c}));
  EXPECT_EQ(GetNumberOfSupports(edge), 3);
  EXPECT_EQ(GetFirstCurve(edge), a);
  // The last entry is null, and the lines below evaluate on it, so the call has to put a curve of
  // the edge in its place. The bound of 0.21 allows for c, which runs 0.2 beside a.
  for (VEXCurve* on : {a, b, c, static_cast<VEXCurve*>(inner), static_cast<VEXCurve*>(nullptr)}) {
    VEXCrvParam start, end;
    EXPECT_EQ(GetLimitsOfEdge(edge, on, start, end), 1);
    EXPECT_LE(on->EvalPoint(start).DistanceTo(edge->GetStartVertex()->GetMathPoint()), 0.21);
    EXPECT_LE(on->EvalPoint(end).DistanceTo(edge->GetEndVertex()->GetMathPoint()), 0.21);
  }
  VEXCrvParam start(-1, 0, 0), end(-1, 0, 0);
  // A curve that is not part of the edge gives 0 and leaves the limits as they were.
  EXPECT_EQ(GetLimitsOfEdge(edge, stranger, start, end), 0);
  EXPECT_EQ(start.GetParam(), -1);
  EXPECT_EQ(GetCurves(nullptr, count), nullptr);
  EXPECT_EQ(count, 0);
}
