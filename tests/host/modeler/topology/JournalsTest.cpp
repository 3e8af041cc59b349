/*
 * Checks what the journal says about the origin of cells after a topological operator has run. The
 * fixture holds one square face, one line across it and a data object that points to a shared
 * journal, through which the operators report. A test runs an operator on these bodies and then
 * asks the journal either for the origins of a new cell or for the successors of an old one. Where
 * an operator changes a body in place, the old cells are collected first, since they can't be told
 * from the new ones later.
 */
#include <gtest/gtest.h>

#include <set>

#include "Bodies.h"
#include "VEXCloneManager.h"
#include "VEXEventScope.h"
#include "VEXHybAssemble.h"
#include "VEXHybIntersect.h"
#include "VEXHybProject.h"
#include "VEXKernelBridge.h"
#include "VEXLayDownOperator.h"
#include "VEXTopBoundary.h"
#include "VEXTopoFrFOffset.h"
#include "VEXTopologicalOperator.h"

namespace {

using Geometries = std::vector<VEXGeometry*>;

// Members are built in the order of their declaration, and they depend on it: data takes the
// address of journal, square and across need factory, and cutting is read from across. Cell lists
// count from 1, hence the [1] for the one edge of the line.
class Journals : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXHDKJournalList journal;
  VEXTopData data{nullptr, &journal};
  // The square spans 0 to 10 in x and y. The line runs at x = 4 from y = -3 to y = 13, so the
  // square's borders divide it into lengths of 3, 10 and 3.
  VEXBody* square = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(), 0, 10, 0, 10).Shape());
  VEXBody* across = Line(gp_Pnt(4, -3, 0), gp_Pnt(4, 13, 0)); // goes beyond the square on both sides
  VEXCell* cutting = All(across, 1)[1];

  VEXBody* Line(const gp_Pnt& from, const gp_Pnt& to) {
    return VEXBodyOf(&factory, BRepBuilderAPI_MakeEdge(from, to).Shape());
  }
  static VEXListPtrVEXCell All(const VEXBody* body, int dimension) {
    VEXListPtrVEXCell cells;
    body->GetAllCells(cells, dimension);
    return cells;
  }
  // The result is a plain vector so that a test can compare it whole: the number of origins and
  // their order both count.
  Geometries FirstsOf(const VEXCell* cell) const {
    VEXListPtrVEXGeometry firsts;
    journal.FindFirsts(cell, firsts);
    return {firsts.begin(), firsts.end()};
  }
  int CountLasts(const VEXCell* cell) const {
    VEXListPtrVEXGeometry lasts;
    journal.FindLasts(cell, lasts);
    return lasts.Size();
  }
};

} // namespace

TEST_F(Journals, WhatIsLaidOrPosedComesFromTheWireAndTheFaceBelow) {
  VEXLayDownOperator lay(&factory, &data, across, square);
  VEXHybProject pose(&factory, &data, across, square);
  for (VEXTopOperator* put : {static_cast<VEXTopOperator*>(&lay), static_cast<VEXTopOperator*>(&pose)}) {
    put->Run();
    // Running alone must write nothing. The orders are expected only once GetResult has been
    // called, so this check has to stand before it.
    EXPECT_EQ(journal.Next(), nullptr) << "before anybody has taken the result";
    const VEXBody* laid = put->GetResult();
    for (const int dimension : {0, 1})
      for (const VEXCell* cell : All(laid, dimension))
        EXPECT_EQ(FirstsOf(cell), (Geometries{cutting, All(square, 2)[1]}));
    // Both operators share the journal. Unless the orders of the first are put out of use, Next()
    // would still find them and the check for an empty journal would fail for the second.
    for (VEXHDKJournal* order = journal.Next(); order; order = journal.Next())
      journal.Deactivate(order);
  }
}

TEST_F(Journals, BordersAreStillThoseOfTheBody) {
  VEXTopBoundary border(&factory, &data, square, square->GetDomain(1), nullptr, 0);
  border.Run();
  VEXListPtrVEXCell cells;
  border.GetResult()->GetAllCells(cells);
  // Four corners and four sides make eight. Each must be given as its own origin, not as something
  // derived from the face.
  EXPECT_EQ(cells.Size(), 8);
  for (VEXCell* cell : cells)
    EXPECT_EQ(FirstsOf(cell), Geometries{cell});
}

TEST_F(Journals, PiecesOfEdgesComeFromTheWhole) {
  // The edge and its two ends are noted before the split, because afterwards the body also returns
  // the vertices made where the line crosses the square.
  const VEXCell_var whole = cutting;
  const VEXListPtrVEXCell ends = All(across, 0);
  VEXCell** parts = nullptr;
  short* codes = nullptr;
  const int count = VEXTopologicalOperator(&factory, &data)
                        .SplitWire(static_cast<VEXWire*>(across->GetDomain(1)),
                                   static_cast<VEXFace*>(All(square, 2)[1]), parts, codes);
  ASSERT_EQ(count, 3);
  for (int i = 0; i < count; ++i)
    EXPECT_EQ(FirstsOf(parts[i]), Geometries{whole});
  // A vertex that was there before is its own origin. One made at a crossing, at y = 0 or y = 10,
  // comes from the whole edge.
  for (VEXCell* vertex : All(across, 0))
    EXPECT_EQ(FirstsOf(vertex), (Geometries{ends.Locate(vertex) ? vertex : static_cast<VEXCell*>(whole)}));
  // SplitWire hands over both arrays, and the caller has to free them.
  delete[] parts;
  delete[] codes;
}

TEST_F(Journals, ACutFaceNamesAllItsCellsAndWhatCutIt) {
  const VEXCell_var face = All(square, 2)[1];
  // These lists must be filled before the cut, which changes square itself: afterwards the same
  // calls return the new cells as well.
  const VEXListPtrVEXCell corners = All(square, 0), borders = All(square, 1);
  ASSERT_EQ(
      VEXTopologicalOperator(&factory, &data, square).DisconnectFace(static_cast<VEXFace*>(All(square, 2)[1]), across),
      2);
  VEXListPtrVEXCell cells;
  square->GetAllCells(cells);
  for (VEXCell* cell : cells)
    EXPECT_FALSE(FirstsOf(cell).empty()) << cell->GetDimension();
  EXPECT_EQ(CountLasts(face), 2);
  int fromCutting = 0;
  for (VEXCell* edge : All(square, 1))
    fromCutting += FirstsOf(edge) == Geometries{cutting};
  EXPECT_EQ(fromCutting, 2); // one for each side
  for (VEXCell* corner : corners)
    EXPECT_EQ(FirstsOf(corner), Geometries{corner});
  // The line crosses the borders at y = 0 and y = 10, and each of them falls in two. Those at x =
  // 0 and x = 10 stay whole, so two of the four count.
  int divided = 0;
  for (const VEXCell* border : borders)
    divided += CountLasts(border) >= 2;
  EXPECT_EQ(divided, 2);
}

TEST_F(Journals, CornersOfJoinedFacesComeFromTheirCorners) {
  VEXListPtrVEXBody bodies;
  bodies.Append(square);
  bodies.Append(VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(), 10, 20, 0, 10).Shape()));
  VEXHybAssemble join(&factory, &data, bodies);
  join.Run();
  // The faces meet along x = 10, where one corner of the result may stand for a corner of each
  // face. So all origins are looked at, and each must be a vertex at exactly the same point.
  for (VEXCell* corner : All(join.GetResult(), 0)) {
    const Geometries firsts = FirstsOf(corner);
    ASSERT_FALSE(firsts.empty());
    for (VEXGeometry* first : firsts)
      EXPECT_EQ(dynamic_cast<VEXVertex*>(first)->GetMathPoint(), static_cast<VEXVertex*>(corner)->GetMathPoint());
  }
}

TEST_F(Journals, BordersOfAnOffsetFaceComeFromThoseAtTheirPlace) {
  const double by[4] = {5, 5, 5, 5};
  VEXTopoFrFOffset offset(&factory, &data, square, by, 0.001);
  ASSERT_EQ(offset.Run(), 0);
  // The centre of the face has to move by 5 just like those of its borders. Growth within the
  // plane would leave it at (5, 5, 0), so this tells a parallel face from a larger one.
  for (const int dimension : {1, 2})
    for (VEXCell* cell : All(offset.GetResult(), dimension)) {
      ASSERT_EQ(FirstsOf(cell).size(), 1u);
      VEXMathPoint was, is;
      dynamic_cast<VEXCell*>(FirstsOf(cell)[0])->GetCentre(was);
      cell->GetCentre(is);
      EXPECT_NEAR(is.DistanceTo(was), 5, 1e-3);
    }
  // A set drops equal entries, so four entries mean that no two corners have the same list of
  // origins.
  std::set<Geometries> corners;
  for (VEXCell* corner : All(offset.GetResult(), 0))
    corners.insert(FirstsOf(corner));
  EXPECT_EQ(corners.size(), 4u); // each from the two edges that meet there
}

TEST_F(Journals, SurfacesAndCurvesAreFollowedThroughTheirCells) {
  VEXCloneManager copies(&factory, 1);
  copies.Add(square);
  copies.Run();
  copies.WriteReport(&journal);
  const auto* face = static_cast<VEXFace*>(All(square, 2)[1]);
  const auto* edge = static_cast<VEXEdge*>(All(square, 1)[1]);
  // Neither a surface nor a curve on a surface is a cell. The question is asked forwards and then
  // backwards, and must lead to the copy and back to the start.
  for (VEXGeometry* geometry : Geometries{face->GetSurface(), edge->GetPCurve(face)}) {
    VEXListPtrVEXGeometry lasts, firsts;
    journal.FindLasts(geometry, lasts);
    ASSERT_EQ(lasts.Size(), 1);
    EXPECT_EQ(lasts[1], copies.ReadImage(geometry));
    journal.FindFirsts(lasts[1], firsts);
    ASSERT_EQ(firsts.Size(), 1);
    EXPECT_EQ(firsts[1], geometry);
  }
}

TEST_F(Journals, RemovalTellsOfAllCells) {
  // Four corners, four sides and the face are kept in handles, because the journal is asked about
  // them after the body has been removed.
  std::vector<VEXCell_var> cells;
  for (int dimension = 0; dimension <= 2; ++dimension)
    for (VEXCell* cell : All(square, dimension))
      cells.emplace_back(cell);
  VEXTopologicalOperator(&factory, &data).RemoveBody(square);
  for (const VEXCell* cell : cells) {
    VEXListPtrVEXHDKJournal orders;
    journal.GetOrders(cell, orders);
    ASSERT_EQ(orders.Size(), 1) << cell->GetDimension();
    EXPECT_EQ(dynamic_cast<VEXHDKJournalItem*>(orders[1])->GetType(), VEXHDKJournal::Deletion);
  }
}

TEST_F(Journals, EachRunIsReported) {
  VEXBody* upright =
      VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(4, 0, 0), gp::DX()), -9, 9, -20, 20).Shape());
  VEXHybIntersect meet(&factory, &data, square, upright);
  // The same operator runs twice. The edge of the second run must name both faces too, so a report
  // made for the first run alone isn't enough.
  for (int run = 0; run < 2; ++run) {
    meet.Run();
    const VEXListPtrVEXCell edges = All(meet.GetResult(), 1);
    ASSERT_EQ(edges.Size(), 1);
    EXPECT_EQ(FirstsOf(edges[1]).size(), 2u) << run;
  }
}
