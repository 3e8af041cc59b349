/*
 * Checks the operators that look for ends of wires, or borders of faces, that lie close enough
 * together to be connected. Apart from the mirror test, which runs its finder itself, the tests
 * build small bodies, choose a tolerance mode or impose cells where needed, and let Count run the
 * finder and walk through the pairs. What is set takes effect with the next run. The gaps lie on
 * both sides of a limit, so a shifted limit is noticed.
 */
#include "Joint.h"
#include "VEXHybAssemble.h"
#include "VEXKyCrvConnectionOper.h"
#include "VEXKySurfConnectionOper.h"

namespace {

class Finders : public Joint {
protected:
  // Runs the finder anew and walks its pairs. Null asks for the first pair, an answer of 0 ends
  // the walk, and AreNeighbors has to agree with what was found.
  static int Count(VEXKyCrvConnectionOper& finder) {
    finder.Run();
    int count = 0;
    for (VEXKyPairOfVertices* pair = nullptr; finder.GetNextPairOfVertices(pair);)
      ++count;
    EXPECT_EQ(finder.AreNeighbors(), count > 0);
    return count;
  }
  static int Count(VEXKySurfConnectionOper& finder) {
    finder.Run();
    int count = 0;
    for (VEXKyPairOfCurves* pair = nullptr; finder.GetNextPairOfCurves(pair);)
      ++count;
    EXPECT_EQ(finder.AreNeighbors(), count > 0);
    return count;
  }
  VEXBody* Join(std::initializer_list<VEXBody*> parts) {
    VEXListPtrVEXBody bodies;
    for (VEXBody* part : parts)
      bodies.Append(part);
    auto* assembly = VEXCreateTopAssemble(&factory, &data, bodies);
    assembly->SetTolerance(0.001);
    return Run(assembly);
  }
};

} // namespace

TEST_F(Finders, FreeEndsMeetWithinADistanceOrATenthOfTheirEdge) {
  // Mode 0 allows a tenth of the shorter edge: with lengths of 10 and 50 that is 1, so 0.9 pairs
  // and 1.1 doesn't. Mode 1 has a fixed limit between 0.2 and 0.4, and mode 2 refuses even 0.01.
  const struct {
    double gap;
    int mode, pairs;
  } cases[] = {{0.2, 1, 1}, {0.4, 1, 0}, {0.9, 0, 1}, {1.1, 0, 0}, {0, 2, 1}, {0.01, 2, 0}};
  for (const auto& c : cases) {
    VEXBody *first = Line({0, 0, 0}, {10, 0, 0}), *second = Line({60 + c.gap, 0, 0}, {10 + c.gap, 0, 0});
    VEXKyCrvConnectionOper finder(first, second), ofCells(All(first, 1)[1], All(second, 1)[1]);
    for (VEXKyCrvConnectionOper* each : {&finder, &ofCells}) {
      each->SetToleranceMode(c.mode);
      EXPECT_EQ(Count(*each), c.pairs) << c.gap;
    }
  }
  // Where two edges of one wire are joined is no end of it
  VEXBody* angle = Join({Line({0, 0, 0}, {10, 0, 0}), Line({10, 0, 0}, {10, 10, 0})});
  VEXKyCrvConnectionOper atCorner(angle, Line({10, 0, 0}, {20, 0, 0})), atEnd(angle, Line({10, 10, 0}, {20, 0, 0}));
  EXPECT_EQ(Count(atCorner), 0);
  EXPECT_EQ(Count(atEnd), 1);
  // A pair that the finder didn't make has no successor, so the walk ends instead of starting
  // over.
  VEXKyPairOfVertices stranger(nullptr, nullptr), *pair = &stranger;
  EXPECT_EQ(atEnd.GetNextPairOfVertices(pair), 0);
}

TEST_F(Finders, OnlyImposedEndsAreLookedAt) {
  VEXBody* angle = Join({Line({0, 0, 0}, {10, 0, 0}), Line({10, 0, 0}, {10, 0.1, 0})});
  const VEXListPtrVEXCell edges = All(angle, 1), vertices = All(angle, 0);
  VEXListPtrVEXCell common;
  edges[1]->GetCommonBorder(edges[2], common);
  ASSERT_EQ(common.Size(), 1);
  // Given the edges themselves, even the joined corner counts as an end: it pairs with itself at
  // distance 0 and with the far end of the short edge at 0.1.
  VEXKyCrvConnectionOper finder(edges[1], edges[2]);
  EXPECT_EQ(Count(finder), 2);
  finder.ImposeCommonSubCell(common[1]);
  EXPECT_EQ(Count(finder), 1);
  finder.ImposeCommonSubCell(nullptr);
  finder.ImposeCorrespondingSubCells(edges[1], edges[2]); // no ends: all are
  EXPECT_EQ(Count(finder), 2);
}

TEST_F(Finders, BordersRunTogetherOverATwentiethAtLeast) {
  // The common stretch is measured against the shorter border: 0.6 of 10 is 6 percent and enough,
  // though only 1 percent of 60, while 0.2 of 10 is too little.
  const struct {
    Shape second;
    int pairs;
  } cases[] = {{{}, 1},
               {{.lift = 0.2}, 1},
               {{.lift = 0.4}, 0},
               {{.start = 9, .length = 20}, 1},
               {{.start = 9.4, .length = 60}, 1},   // 0.6 of 10
               {{.start = 9.8, .length = 60}, 0}};
  for (const auto& c : cases)
    for (int turn = 0; turn < 8; ++turn) {
      Shape shape = c.second;
      shape.turn = turn;
      const Sheet first = Make({.away = -1}), second = Make(shape);
      const int before = factory.GetNumberOfObjects();
      VEXKySurfConnectionOper finder(first.face, second.face, &data);
      EXPECT_EQ(Count(finder), c.pairs) << c.second.start << ' ' << turn;
      VEXKyPairOfCurves* pair = nullptr;
      VEXEdge* edge = nullptr;
      if (finder.GetNextPairOfCurves(pair))
        pair->GetEdge2(edge);
      EXPECT_EQ(edge, c.pairs ? second.edge : nullptr);
      EXPECT_EQ(factory.GetNumberOfObjects(), before);
    }
}

/// Surfaces as large as these may be 10 / 45 apart.
TEST_F(Finders, BordersBelongTogetherByTheSizeOfTheirSurfaces) {
  const struct {
    double gap;
    bool isForBlend;
    int pairs;
  } cases[] = {{0.0001, false, 1}, {0.2, false, 1}, {0.25, false, 0}, {0.25, true, 1}};
  for (const auto& c : cases) {
    VEXKySurfConnectionOper finder(Square(0), Square(10 + c.gap), nullptr);
    finder.SetToleranceMode(0);
    if (c.isForBlend)
      finder.SetMatchBlendOption();
    EXPECT_EQ(finder.GetMeanAngle(), 180);
    for (int again = 0; again < 2; ++again) // the best of one run doesn't hold in the next
      EXPECT_EQ(Count(finder) > 0, c.pairs > 0) << c.gap;
    if (c.pairs && !c.isForBlend) {
      EXPECT_NEAR(finder.GetMeanAngle(), 0, 1e-6);
    }
  }
}

TEST_F(Finders, ABorderMeetsItsImageInAPlaneNearby) {
  const Sheet sheet = Make({});
  // The distance to the plane counts, not that to the image: at 0.2 the image is 0.4 away, which
  // is too far between two sheets.
  for (const double off : {0.2, 0.4}) {
    VEXPlane* plane = factory.CreatePlane({VEXMathPoint(10 - off, 0, 0), VEXMathDirection(1, 0, 0)});
    const int before = factory.GetNumberOfObjects();
    {
      VEXKySurfConnectionOper finder(sheet.face, nullptr, nullptr);
      finder.SetPairOfNeighboringCells(sheet.edge, nullptr);
      finder.SetMirrorPlane(plane);
      finder.Run();
      EXPECT_EQ(finder.AreNeighbors(), off < 0.3);
      VEXKyPairOfCurves* pair = nullptr;
      EXPECT_EQ(finder.GetNextPairOfCurves(pair), 0);
      VEXPLine* border = nullptr;
      finder.GetBorder(border);
      EXPECT_TRUE(border);
    }
    // Counted only once the finder is gone, since the border it hands out may live as long as it
    // does.
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}
