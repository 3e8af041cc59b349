/*
 * Moves the ends of wires that lie on a parabola and checks where they land and how long the wire
 * has become. The fixture cuts pieces from the curve and reads their ends back, while Along gives
 * the exact arc length to compare with. Other tests cover the tangent strip, a path of several
 * edges, and who owns a result when operators are copied. Most checks run with the wire laid both
 * along and against its curve, or at both of its ends, since neither may change the outcome.
 */
#include "VEXHybAssemble.h"
#include "VEXKyExtendOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

/// The parabola y = x² / 10, with x = 10 t, and sheets that stand on it.
class Extend : public TopOperators {
protected:
  Extend() {
    VEXMathSetOfPoints poles(3);
    poles.SetPoint(0, {0, 0, 0}), poles.SetPoint(1, {5, 0, 0}), poles.SetPoint(2, {10, 10, 0});
    parabola = factory.CreateNurbsCurve(VEXKnotVector(2), 0, poles, nullptr);
  }
  // The piece covers the same stretch whichever way it runs; with along at -1 the wire runs
  // against the curve.
  VEXBody* Part(double from, double to, short along = 1) {
    VEXCurve* curve = parabola;
    VEXCrvLimits limits(curve->CreateParam(from), curve->CreateParam(to));
    return Run(VEXCreateTopWire(&factory, &data, 1, &curve, &limits, &along));
  }
  /// The ends of a wire, left one first, by their x; nothing when it isn't a single piece of the parabola.
  static std::vector<double> Reach(const VEXBody* wire) {
    std::vector<double> ends;
    VEXListPtrVEXCell vertices;
    if (wire)
      VEXTopBodyTools::GetDomainBoundingCells(wire->GetDomain(1), 0, vertices);
    for (const VEXCell* vertex : vertices) {
      const VEXMathPoint at = static_cast<const VEXVertex*>(vertex)->GetMathPoint();
      EXPECT_NEAR(at.y, at.x * at.x / 10, 1e-3);
      ends.push_back(at.x);
    }
    std::sort(ends.begin(), ends.end());
    return ends;
  }
  static double LengthOf(const VEXBody* wire) {
    double length = 0;
    for (const VEXCell* edge : All(wire, 1))
      length += static_cast<const VEXEdge*>(edge)->GetLength();
    return length;
  }
  static double Tell(const VEXKyExtendOper& op) {
    const std::unique_ptr<double> length(op.GetLength());
    return length ? *length : -1;
  }

  VEXCurve* parabola;
};

// The arc length of the parabola from the origin to x, which is the integral of sqrt(1 + (x /
// 5)²). It is about 14.79 at 10 and negative left of the origin, so a difference of two values
// also holds for a wire that begins at -4.
double Along(double x) { return 2.5 * (x / 5 * std::sqrt(1 + x * x / 25) + std::asinh(x / 5)); }

} // namespace

TEST_F(Extend, TheEndThatIsPointedAtMovesAndTheOtherStays) {
  // Values count from the ends of the whole curve, not from those of the piece: for the piece from
  // 0.2 to 0.7, 0.4 at the right end leads to parameter 1.4, thus x = 14. A negative value is a
  // percentage back from there, so -90 leads to 0.1, which is before the start at 0.2, and nothing
  // is left.
  const struct {
    double from, to;
    double value, at; // of type 1
    std::vector<double> reach;
  } cases[] = {{0, 1, 0.4, 1, {0, 14}},       {0, 1, 0.4, 0, {-4, 10}},
               {0, 1, -10, 0.05, {1, 10}},    {0, 1, 0, 1, {0, 10}},
               {0, 1, -100, 1, {}},           {0.2, 0.7, 0.4, 0.7, {2, 14}},
               {0.2, 0.7, 0.4, 0.2, {-4, 7}}, {0.1, 0.4, 0.4, 0.4, {1, 14}}, // though the start of the curve is nearer
               {0.2, 0.7, -90, 0.7, {}},      {0, 1, NAN, 1, {}}};
  for (const auto& c : cases)
    for (const short along : {short(1), short(-1)}) {
      VEXBody* wire = Part(c.from, c.to, along);
      const int before = factory.GetNumberOfObjects();
      VEXCrvParam at = parabola->CreateParam(c.at);
      VEXKyExtendOper op(&factory, wire, 1, c.value, &at, 1);
      op.Run();
      VEXBody* result = op.GetResult();
      const std::vector<double> reach = Reach(result);
      ASSERT_EQ(reach.size(), c.reach.size()) << c.from << ' ' << c.value;
      if (!reach.empty()) {
        EXPECT_NEAR(reach[0], c.reach[0], 1e-3);
        EXPECT_NEAR(reach[1], c.reach[1], 1e-3);
        EXPECT_NEAR(LengthOf(result), Along(reach[1]) - Along(reach[0]), 1e-3);
        EXPECT_EQ(op.GetResult(), result);
        auto* made = static_cast<VEXWire*>(result->GetDomain(1)); // it runs as before
        // Extremity 1 is the right end of a wire that runs along the curve, extremity 0 that of
        // one that runs against it.
        EXPECT_NEAR(GetExtremity(made, along > 0 ? 1 : 0)->GetMathPoint().x, reach[1], 1e-3);
      }
      factory.Remove(result, 1);
      EXPECT_EQ(factory.GetNumberOfObjects(), before);
      // The wire that was given must not change.
      EXPECT_NEAR(LengthOf(wire), Along(10 * c.to) - Along(10 * c.from), 1e-6);
    }
}

TEST_F(Extend, ALengthIsTrueAndTellsWhatLiesBeyondTheOrigin) {
  for (const int side : {1, 2}) {
    VEXCrvParam at = parabola->CreateParam(side - 1);
    VEXKyExtendOper op(&factory, Part(0, 1), 5, &at, side, 7, 0, 1), other(&factory, Part(0, 1), 5, &at, side, 7, 1, 1);
    op.Run(), other.Run();
    // The 7 are measured along the curve, not in its parameter.
    EXPECT_NEAR(LengthOf(op.GetResult()), Along(10) + 7, 1e-3);
    EXPECT_NEAR(LengthOf(other.GetResult()), Along(10) + 14, 1e-3); // both sides
    EXPECT_EQ(Tell(op), 7);
  }
  VEXCrvParam end = parabola->CreateParam(1);
  VEXKyExtendOper op(&factory, Part(0, 1), 1, 0.3, &end, 2);
  // With the origin at 0 to 1, the told length is only that of the arc past parameter 1: from x =
  // 10 to 13, about 7.53.
  op.SetWOriginParams(0, 1);
  op.Run();
  EXPECT_NEAR(Tell(op), Along(13) - Along(10), 1e-3);
}

TEST_F(Extend, TheTangentLeavesTheWireWhicheverWayItRuns) {
  for (const short along : {short(1), short(-1)}) {
    VEXCrvParam end = parabola->CreateParam(1);
    VEXKyExtendOper op(&factory, Part(0, 1, along), 0, 5, &end, 1);
    op.Run();
    VEXMathBox box;
    op.GetResult()->GetBoundingBox(box);
    EXPECT_NEAR(box.GetLow().x, 10, 1e-3);
    // At x = 10 the slope is 2, so 5 along the tangent rise by 5 * 2 / sqrt(5), to about 14.47.
    // The low x of 10 shows that the strip leads away from the wire and doesn't contain it.
    EXPECT_NEAR(box.GetHigh().y, 10 + 5 * 2 / std::sqrt(5), 1e-3);
  }
}

TEST_F(Extend, OfSeveralEdgesOnlyTheLastOneChanges) {
  VEXListPtrVEXBody parts;
  parts.Append(Part(0, 1, -1));
  VEXEdge* edge = nullptr;
  VEXMathSetOfPoints poles(2);
  poles.SetPoint(0, {-20, 0, 0}), poles.SetPoint(1, {0, 0, 0});
  VEXCurve* straight = factory.CreateNurbsCurve(VEXKnotVector(1), 0, poles, nullptr);
  parts.Append(CreateEdgeFromCurve(&factory, straight, edge));
  VEXBody* path = Run(VEXCreateTopAssemble(&factory, &data, parts));
  const int before = factory.GetNumberOfObjects();
  // The two edges meet at the origin, so each case moves a free end of the path. On the straight
  // one of length 20, 0.4 adds 8 and takes the end from -20 to -28.
  const struct {
    VEXCurve* on;
    double at, gain, x;
  } cases[] = {{parabola, 1, Along(14) - Along(10), 14}, {straight, 0, 8, -28}};
  for (const auto& c : cases) {
    VEXCrvParam end = c.on->CreateParam(c.at);
    VEXKyExtendOper op(&factory, path, 1, 0.4, &end, 1);
    op.Run();
    VEXBody* result = op.GetResult();
    // Still two edges and three vertices: the edge itself grows, no further one is attached.
    EXPECT_EQ(All(result, 1).Size(), 2);
    EXPECT_EQ(All(result, 0).Size(), 3);
    EXPECT_NEAR(LengthOf(result), Along(10) + 20 + c.gain, 1e-3);
    VEXMathBox box;
    result->GetBoundingBox(box);
    EXPECT_NEAR(c.x > 0 ? box.GetHigh().x : box.GetLow().x, c.x, 1e-2);
    factory.Remove(result, 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}

TEST_F(Extend, CopiesShareAResultUntilSomebodyTakesIt) {
  VEXBody* wire = Part(0, 1);
  const int before = factory.GetNumberOfObjects();
  VEXCrvParam end = parabola->CreateParam(1);
  auto first = std::make_unique<VEXKyExtendOper>(&factory, wire, 1, 0.4, &end, 0);
  first->Run();
  auto second = std::make_unique<VEXKyExtendOper>(*first);
  first.reset();
  // The result outlives the operator that made it, because the copy still holds it.
  EXPECT_GT(factory.GetNumberOfObjects(), before);
  VEXKyExtendOper third(*second);
  second.reset();
  EXPECT_EQ(Reach(third.GetResult()).size(), 2u);
  VEXBody* result = third.GetResult();
  third.Run(); // the one that was taken stays
  EXPECT_TRUE(result->GetContainer());
  { VEXKyExtendOper untaken(third); }
  // The second run made a body of its own, so two bodies have to go before the count is right. The
  // copy that went untaken must not have removed the one that the third still holds.
  factory.Remove(result, 1);
  factory.Remove(third.GetResult(), 1);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}
