/*
 * Measures the junction of two curve ends with two operators, a short one that works at a chosen
 * level and a full one that adds angles between the curvature directions. The fixture draws each
 * curve as a wire, possibly backwards, and packs vertices, edges, curves and points into a pair
 * that both operators read through a pointer, so the pair must outlive their runs. One table of
 * expected values serves the four combinations of drawing directions. The other tests cover a
 * curve without speed at its end and pairs that cannot be measured.
 */
#include "VEXKyOneVertexOper.h"
#include "VEXKyVertexOper.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

using Poles = std::vector<VEXMathPoint>;

class Ends : public TopOperators {
protected:
  VEXEdge* Draw(Poles poles, bool isBack) {
    if (isBack)
      std::reverse(poles.begin(), poles.end());
    const int number = static_cast<int>(poles.size());
    // One degree less than the number of poles gives a single Bezier span: two poles make a line,
    // three a parabola. The curve starts and ends at its outer poles and is tangent there to the
    // polygon.
    VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(number - 1), 0, {number, poles.data()}, nullptr);
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    short along = 1;
    return dynamic_cast<VEXEdge*>(All(Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &along)), 1)[1]);
  }
  /// Where the first line ends and the second one starts, each perhaps drawn backwards.
  VEXKyPairOfVertices Meet(const Poles& first, const Poles& second, int turn = 0) {
    // Bit 0 of turn draws the first curve backwards and bit 1 the second, so 0 to 3 covers the
    // four combinations.
    VEXEdge *a = Draw(first, turn & 1), *b = Draw(second, turn & 2);
    // On a curve drawn backwards the meeting end is the other vertex. Choosing it here keeps the
    // junction in the same place whatever the turn.
    VEXVertex *end = turn & 1 ? a->GetStartVertex() : a->GetEndVertex(),
              *start = turn & 2 ? b->GetEndVertex() : b->GetStartVertex();
    VEXKyPairOfVertices pair(end->GetPointOnEdge(a, end->GetSide(a)), start->GetPointOnEdge(b, start->GetSide(b)));
    pair.SetEdgeCurve1(a->GetCurve()), pair.SetEdgeCurve2(b->GetCurve());
    pair.SetVertexAndEdge1(end, a), pair.SetVertexAndEdge2(start, b);
    return pair;
  }
};

// The curvature at the end of a parabola is half the height of the far pole over the square of the
// last leg: 5 / 5² / 2 = 0.1.
const Poles line{{-10, 0, 0}, {0, 0, 0}}, bend{{-10, 5, 0}, {-5, 0, 0}, {0, 0, 0}}; // curvature 0.1 where it ends

} // namespace

TEST_F(Ends, AreMeasuredWhicheverWayTheLinesAreDrawn) {
  const double leaning = 40 / VEXRadianToDegree;
  const struct {
    const char* name;
    // The curvature value is the difference of the curvatures over their mean: 0 against 0.1 gives
    // 0.1 / 0.05 = 2, and the S with 0.1 against -0.1 gives 0.2 / 0.1 = 2. The leaning curve bends
    // equally hard, so its value is 0 and only the comb angle of 40 shows the difference. Side by
    // side, the distance of 5 comes from 3 back and 4 up.
    Poles first, second;
    double distance, angle, curvature, comb, beside, overlap; // beside: at level 0
  } cases[] = {{"straight on", line, {{0, 0, 0}, {9, 0, 0}}, 0, 0, 0, 0, -1, 0},
               {"with a step", line, {{0, 0, 0.5}, {9, 0, 0.5}}, 0.5, 0, 0, 0, -1, 0},
               {"a corner", line, {{0, 0, 0}, {0, 0, 10}}, 0, 90, 0, 0, -1, 0},
               {"side by side", line, {{-3, 0, 4}, {9, 0, 4}}, 5, 0, 0, 0, 1, 0},
               {"back again", line, {{0, 0, 0.5}, {-9, 0, 0.5}}, 0.5, 180, 0, 0, -1, 1},
               {"into a bend", line, {{0, 0, 0}, {5, 0, 0}, {10, 5, 0}}, 0, 0, 2, 0, -1, 0},
               {"one bend", bend, {{0, 0, 0}, {5, 0, 0}, {10, 5, 0}}, 0, 0, 0, 0, -1, 0},
               {"an S", bend, {{0, 0, 0}, {5, 0, 0}, {10, -5, 0}}, 0, 0, 2, 180, -1, 0},
               {"leaning",
                bend,
                {{0, 0, 0}, {5, 0, 0}, {10, 5 * std::cos(leaning), 5 * std::sin(leaning)}},
                0,
                0,
                0,
                40,
                -1,
                0}};
  for (const auto& c : cases)
    for (int turn = 0; turn < 4; ++turn) {
      VEXKyPairOfVertices pair = Meet(c.first, c.second, turn);
      const int before = factory.GetNumberOfObjects();
      VEXKyOneVertexOper vertex(&pair);
      VEXKyVertexOper full(&pair);
      vertex.SetTypeOfEvaluation(15), full.SetTypeOfEvaluation(15);
      for (short level = 0; level < 2; ++level) {
        vertex.SetLevelModifCrvCCKOpe(level);
        ASSERT_EQ(vertex.Run(), 1) << c.name;
        EXPECT_NEAR(vertex.GetDistance(), c.distance, 1e-9) << c.name;
        EXPECT_NEAR(vertex.GetAngle(), c.angle, 1e-6) << c.name;
        // Level 0 gives the curvature in percent, 200 where level 1 gives 2.
        EXPECT_NEAR(vertex.GetCurvature(), c.curvature * (level ? 1 : 100), 1e-6) << c.name << level;
        // The levels see different overlaps: level 0 answers 1 where the second curve starts 3
        // behind the end of the first, level 1 where it runs back over it at 180 degrees.
        EXPECT_EQ(vertex.GetOverlap(), level ? c.overlap : c.beside) << c.name << level;
        EXPECT_NEAR(vertex.GetPoint()->DistanceTo(VEXMathO), 0, 1e-9);
      }
      ASSERT_EQ(full.Run(), 1) << c.name;
      EXPECT_NEAR(full.GetDistance(), c.distance, 1e-9) << c.name;
      EXPECT_NEAR(full.GetAngle(), c.angle, 1e-6) << c.name;
      EXPECT_NEAR(full.GetCurvature(), c.curvature, 1e-6) << c.name;
      EXPECT_EQ(full.GetOverlap(), c.overlap) << c.name;
      EXPECT_NEAR(full.GetCurveCombAngle(), c.comb, 1e-6) << c.name;
      EXPECT_NEAR(full.GetOsulatorPlaneAngle(), c.comb, 1e-6) << c.name;
      EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.name;
    }
}

TEST_F(Ends, ACurveThatStandsStillAtItsEndIsTold) {
  for (int turn = 0; turn < 4; ++turn) {
    // The doubled first pole makes the first derivative 0 at the start. The tangent has to come
    // from the next derivative, which points along x and gives the angle of 0.
    VEXKyPairOfVertices pair = Meet(line, {{0, 0, 0}, {0, 0, 0}, {5, 0, 0}, {10, 0, 0}}, turn),
                        smooth = Meet(line, line, 2);
    VEXKyOneVertexOper vertex(&pair);
    VEXKyVertexOper full(&pair);
    vertex.SetLevelModifCrvCCKOpe(1);
    unsigned char status = 9;
    // Before a run the getter writes 0 over the 9, so the variable is filled even without a
    // result.
    vertex.GetSingularityStatus(status);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(vertex.Run(), 1);
    EXPECT_EQ(full.Run(), 1);
    EXPECT_NEAR(vertex.GetAngle(), 0, 1e-6);
    vertex.SetPairOfVertices(&smooth);
    vertex.Run();
    vertex.GetSingularityStatus(status);
    EXPECT_EQ(status, 1); // and stays
    // Clears the variable on the way in, so the 1 must come from the full operator and not from
    // the check before.
    full.GetSingularityStatus(status = 0);
    EXPECT_EQ(status, 1);
  }
}

TEST_F(Ends, OnlyPointsOfEdgeCurvesAreMeasured) {
  VEXKyPairOfVertices pair = Meet(line, {{0, 0, 0}, {9, 0, 0}});
  // Replaces the point on the edge's curve by a free one at the same place. The position is
  // unchanged, so it is the kind of point that makes each level refuse.
  pair.SetPoint1(factory.CreatePoint({0, 0, 0}));
  for (short level = 0; level < 3; ++level) {
    VEXKyOneVertexOper vertex(&pair);
    vertex.SetLevelModifCrvCCKOpe(level);
    EXPECT_EQ(vertex.Run(), 0);
  }
  EXPECT_EQ(VEXKyVertexOper(&pair).Run(), 0);
  EXPECT_EQ(VEXKyVertexOper(nullptr).Run(), 0);
  VEXKyCrvCrvOper curves(&factory, nullptr, nullptr, nullptr, 1, 1, nullptr, nullptr, nullptr, nullptr);
  EXPECT_EQ(curves.Run(), 0);
  // The angle reads 90 after a failed run, so the answer of Run has to be looked at first.
  EXPECT_EQ(curves.GetAngle(), 90);
}
