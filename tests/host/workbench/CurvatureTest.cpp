/*
 * Checks the curvature analysis against curves whose values can be worked out by hand: circles,
 * straight lines, Bézier arcs with a turn, a tilted circle, a wire. The fixture runs an analysis
 * over a whole curve and leaves the feet and tips of the spikes, their signs and the extreme
 * values in shared members. The next analysis overwrites these, so a test reads them before it
 * starts another. Throughout, flag 2 asks for the curvature and flag 4 for the radius.
 */
#include <gtest/gtest.h>

#include <set>

#include "../modeler/topology/Bodies.h"
#include "VEXKernelBridge.h"
#include "VEXKyCurvatureFunctional.h"
#include "VEXMathSetOfPoints.h"

#include <BRepBuilderAPI_MakeWire.hxx>

namespace {

class Curvature : public testing::Test {
protected:
  VEXGeoFactory factory;
  // The sizes given here do not bound the result. An analysis at density 101 leaves its 100 points
  // in the same sets, so loops go by GetNumberOfPoints or by the density, not by 20.
  VEXMathSetOfPointsND base{3, 20}, end{3, 20};
  VEXMathSetOfLongs signs{20};
  double lowest = 0, highest = 0;

  static VEXKyCurvatureParameters Settings(unsigned flags, int density) { return {flags, density, 10, {}}; }
  // The run way is set before ComputeAnalysis and the extremes are fetched after it. The
  // functional is handed back by value, so a caller can still ask for teeth, positions or lengths,
  // while the points and signs are found in the fixture.
  VEXKyCurvatureFunctional Analyse(VEXCurve* curve, unsigned flags, int density, int way = 1,
                                   const VEXMathPlane* plane = nullptr) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    VEXKyCurvatureFunctional functional(curve, limits, Settings(flags, density), plane);
    functional.SetCurveRunWay(static_cast<VEXKyCurvatureRunWayDef>(way));
    functional.ComputeAnalysis(base, end, signs);
    functional.GetMinMaxExtremums(lowest, highest);
    return functional;
  }
  // The degree is one less than the number of poles, which makes the curve a single Bézier arc:
  // four poles give a cubic, two a straight line. It starts at the first pole and ends at the
  // last, and the others just pull at it.
  VEXCurve* Spline(const std::vector<VEXMathPoint>& poles) {
    return factory.CreateNurbsCurve(VEXKnotVector(static_cast<int>(poles.size()) - 1), 0,
                                    {static_cast<int>(poles.size()), poles.data()}, nullptr);
  }
  VEXMathPoint Point(const VEXMathSetOfPointsND& set, int i) const {
    VEXMathPoint point;
    set.GetPoint(i, point);
    return point;
  }
};

} // namespace

TEST_F(Curvature, SpikesOfACircleStandOutwards) {
  VEXCurve* circle = factory.CreateCircle({}, 10);
  for (const int density : {3, 11}) // the former turns half round between two samples
    for (const bool radius : {false, true}) {
      // A circle of radius 10 has the curvature 1 / 10 = 0.1. Spikes that stand outwards therefore
      // end 10.1 from the centre for the curvature and 20 for the radius.
      const double length = radius ? 10 : 0.1;
      Analyse(circle, radius ? 4 : 2, density);
      ASSERT_EQ(base.GetNumberOfPoints(), density);
      for (int i = 0; i < density; ++i) {
        EXPECT_NEAR(Point(end, i).DistanceTo({}), 10 + length, 1e-9);
        EXPECT_NEAR(Point(end, i).DistanceTo(Point(base, i)), length, 1e-9);
        EXPECT_EQ(signs.GetLong(i), 1);
      }
      EXPECT_NEAR(lowest, length, 1e-9);
      EXPECT_NEAR(highest, length, 1e-9);
    }
}

TEST_F(Curvature, WhereACurveBendsTheOtherWayStandsATooth) {
  // Both curves change their side once. The wave does so at the parameter 0.5, which evenly spaced
  // samples meet at an odd density, and the uneven one at about 0.41.
  VEXCurve* wave = Spline({{0, 0, 0}, {10, 10, 0}, {20, -10, 0}, {30, 0, 0}}); // straight in its middle
  VEXCurve* uneven = Spline({{0, 0, 0}, {10, 4, 0}, {20, -4, 0}, {25, 6, 0}}); // between two samples
  VEXRawCollint teeth;
  VEXRawColldouble positions;
  for (VEXCurve* curve : {wave, uneven})
    for (const int density : {2, 7, 20, 21})
      for (const int way : {1, -1})
        for (const bool radius : {false, true}) {
          const VEXKyCurvatureFunctional functional = Analyse(curve, radius ? 4 : 2, density, way);
          // The turn adds a point of its own to the samples, so the indices run from 0 to density.
          // At density 2 that makes three points: the two ends and the tooth.
          ASSERT_EQ(base.GetNumberOfPoints(), density + 1);
          functional.GetParticulars(teeth, positions);
          ASSERT_EQ(teeth.Size(), 1);
          // The list of teeth counts from 1, but what it holds is an index from 0 into the points
          // and signs.
          const int turn = teeth[1];
          EXPECT_EQ(Point(base, turn).DistanceTo(Point(end, turn)), 0);
          // A tooth has no length for either quantity. Its sign is 0 for the radius, whereas for
          // the curvature it keeps one that is not 0.
          EXPECT_EQ(signs.GetLong(turn) == 0, radius);
          for (int i = 0; i <= density; ++i)
            if (i != turn)
              EXPECT_EQ(signs.GetLong(i), i < turn ? 1 : -1);
          EXPECT_LT(lowest, 0);
          // Positions are told in the direction of the run, while GetResult wants the curve's own
          // parameter from 0 to 1. A turn at 0.41 is told as 0.59 when the curve is run backwards.
          const double parameter = way > 0 ? positions[1] : 1 - positions[1];
          VEXMathPoint foot, tip;
          double bend;
          long before;
          // The curvature is asked for even after an analysis of the radius, because it goes to
          // zero at the turn, where the radius has no end.
          functional.GetResult(parameter, Settings(2, density), foot, tip, bend, before, 0, 0);
          EXPECT_LT(bend, 1e-6);
          EXPECT_NEAR(foot.DistanceTo(Point(base, turn)), 0, 1e-9);
          // Lengths are listed from 1, so the last of the density + 1 points has the index density
          // + 1.
          EXPECT_NEAR(functional.GetCurvAbscissaDiscret()[density + 1], functional.GetCurvLength(), 1e-6);
        }
}

TEST_F(Curvature, ACurveThatWindsThroughSpaceDoesNotTurn) {
  std::vector<VEXMathPoint> poles;
  // The poles climb along a helix of radius 10, one radian and 8 upwards at a time. The plane in
  // which the curve bends keeps changing, and that must not be taken for a change of side: no
  // point is added and no value is negative.
  for (int i = 0; i < 9; ++i)
    poles.push_back({10 * std::cos(i), 10 * std::sin(i), 8.0 * i});
  for (const int density : {3, 50}) {
    Analyse(Spline(poles), 2, density);
    EXPECT_EQ(base.GetNumberOfPoints(), density);
    EXPECT_GT(lowest, 0);
  }
}

TEST_F(Curvature, StraightPartsHaveNoCurvatureAndAnEndlessRadius) {
  Analyse(Spline({{0, 0, 0}, {10, 10, 10}}), 2, 5);
  EXPECT_EQ(lowest, 0);
  EXPECT_EQ(highest, 0);
  Analyse(Spline({{0, 0, 0}, {10, 10, 10}}), 4, 5);
  // The radius of a straight line is exactly VEXMathInfinite, so it can be compared without a
  // tolerance.
  EXPECT_EQ(lowest, VEXMathInfinite);
}

TEST_F(Curvature, ATiltedCircleBendsAsItsProjection) {
  VEXCurve* circle = factory.CreateCircle(
      VEXMathPlane(VEXMathO, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 0.6, 0.8)), 10); // an ellipse from above
  const VEXMathPlane ground;
  // Seen on the ground the half axes are 10 and 10 * 0.6 = 6. An ellipse bends by a / b² = 10 / 36
  // at the ends of its long axis and by b / a² = 6 / 100 at those of its short one. Five samples
  // lie a quarter turn apart and so meet all four ends.
  Analyse(circle, 2, 5, 1, &ground);
  EXPECT_NEAR(highest, 10 / 36.0, 1e-9);
  EXPECT_NEAR(lowest, 6 / 100.0, 1e-9);
}

TEST_F(Curvature, QuickModeMarksTheSameNarrowPlacesForBothQuantities) {
  VEXCurve* bow = Spline({{-5, 0, 0}, {10, 16, 0}, {25, 0, 0}});
  VEXCurve* wave = Spline({{0, 0, 0}, {10, 12, 0}, {20, -12, 0}, {30, 0, 0}}); // straight where it turns
  for (VEXCurve* curve : {bow, wave})
    for (const unsigned quantity : {2u, 4u}) {
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      VEXKyCurvatureParameters settings = Settings(VEXKyCurvatureParameters::QuickMode | quantity, 101);
      // The two limits mean the same places, since a radius of 20 is a curvature of 1 / 20 = 0.05.
      // The bow bends by about 0.071 in its middle and 0.023 at its ends, so it has both marked
      // and unmarked samples.
      settings.SetMinCurvatureValue(0.05);
      settings.SetMaxRadiusValue(20);
      const unsigned colour = curve == bow ? 0x00FF00FF : 0xFF0000FF; // red without a choice
      if (curve == bow)
        settings.SetQuickModeColor(colour);
      VEXRawCollint colours;
      VEXKyCurvatureFunctional functional(curve, limits, settings);
      functional.ComputeAnalysis(base, end, signs, settings, 1, &colours);
      ASSERT_EQ(colours.Size(), base.GetNumberOfPoints());
      int marked = 0;
      for (int i = 0; i < colours.Size(); ++i) {
        double bend = 0;
        VEXMathPoint foot, tip;
        long before;
        // Whichever quantity was analysed, the expected colour comes from the curvature at the
        // same parameter. The lists of parameters and colours count from 1.
        functional.GetResult(functional.GetParamDiscret()[i + 1], Settings(2, 101), foot, tip, bend, before, 0, 0);
        EXPECT_EQ(colours[i + 1], bend > 0.05 ? static_cast<int>(colour) : 0) << foot.x;
        marked += colours[i + 1] != 0;
      }
      EXPECT_GT(marked, 0);
      EXPECT_LT(marked, colours.Size());
    }
}

TEST_F(Curvature, WhereACurveHasNoDirectionThereIsNoValue) {
  VEXCurve* hooked = Spline({{0, 0, 0}, {0, 0, 0}, {10, 10, 0}, {20, 0, 0}}); // sharpest at its start
  for (const int way : {1, -1}) {
    const VEXKyCurvatureFunctional functional = Analyse(hooked, 2, 101, way);
    // The first two poles coincide, so the derivative vanishes at the start and that one sample of
    // 101 is left out.
    EXPECT_EQ(base.GetNumberOfPoints(), 100);
    // The curve bends least at its far end: 3600 / 42.43³ is about 0.0471, and the radius there, 1
    // / 0.0471, is the 21.2 expected below.
    EXPECT_NEAR(lowest, 0.047, 0.001);
    // Run forwards, the last point is the end of the curve and its length is the whole one. Run
    // backwards, the last point kept stops short of the start at the origin, and the gap has to be
    // added.
    EXPECT_NEAR(functional.GetCurvAbscissaDiscret()[100] + (way > 0 ? 0 : Point(base, 99).DistanceTo({})),
                functional.GetCurvLength(), 1e-3);
    Analyse(hooked, 4, 101, way);
    EXPECT_NEAR(highest, 21.2, 0.1);
  }
  Analyse(Spline({{30, 0, 0}, {30.000001, 0.000001, 0}, {30.000002, 0, 0}}), 2, 11); // all but a point
  EXPECT_EQ(base.GetNumberOfPoints(), 0);
  EXPECT_EQ(highest, 0);
}

TEST_F(Curvature, PositionsAreToldAlongTheWholeWire) {
  BRepBuilderAPI_MakeWire wire(BRepBuilderAPI_MakeEdge(gp_Pnt(0, 0, 0), gp_Pnt(30, 0, 0)),
                               BRepBuilderAPI_MakeEdge(gp_Pnt(30, 0, 0), gp_Pnt(30, 10, 0)));
  VEXBody* body = VEXBodyOf(&factory, wire.Shape());
  VEXCurve* second = factory.CreateLine(VEXMathPoint(30, 0, 0), VEXMathPoint(30, 10, 0));
  const VEXCrvLimits limits(second->CreateParam(0), second->CreateParam(10));
  VEXKyCurvatureFunctional functional(second, limits, Settings(2, 3));
  // The second argument is the place of the edge in the wire, counted from 1. The sides measure 30
  // and 10, so the second one runs from 30 / 40 = 0.75 to 1.
  functional.SetWireBody(body, 2);
  functional.ComputeAnalysis(base, end, signs);
  ASSERT_EQ(functional.GetlistGlobalRatio().Size(), 3);
  EXPECT_NEAR(functional.GetlistGlobalRatio()[1], 0.75, 1e-9);
  EXPECT_NEAR(functional.GetlistGlobalRatio()[3], 1, 1e-9);

  // The last side of a triangle ends where the wire does, not where it begins.
  BRepBuilderAPI_MakeWire triangle(BRepBuilderAPI_MakeEdge(gp_Pnt(0, 0, 0), gp_Pnt(30, 0, 0)),
                                   BRepBuilderAPI_MakeEdge(gp_Pnt(30, 0, 0), gp_Pnt(30, 10, 0)),
                                   BRepBuilderAPI_MakeEdge(gp_Pnt(30, 10, 0), gp_Pnt(0, 0, 0)));
  VEXCurve* last = factory.CreateLine(VEXMathPoint(30, 10, 0), VEXMathPoint(0, 0, 0));
  // A line is parametrised by its length, and this side is √(30² + 10²) = √1000 long.
  functional.SetCurve(last, {last->CreateParam(0), last->CreateParam(std::sqrt(1000))}, Settings(2, 2));
  functional.SetWireBody(VEXBodyOf(&factory, triangle.Shape()), 3);
  functional.ComputeAnalysis(base, end, signs);
  EXPECT_NEAR(functional.GetlistGlobalRatio()[2], 1, 1e-9);

  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  functional.SetSoftwareConfiguration(configuration);
  EXPECT_EQ(configuration->GetModificationLevel(ModifCurvatureComputation), 2);
}

TEST(CurvatureParameters, FlagsCompareWithWhatWasAccepted) {
  VEXKyCurvatureParameters settings(2, 10, 10, {});
  settings.AcceptChanges();
  settings.SetFlag(4);
  VEXKyCurvatureParameters copy;
  // Assignment has to carry over what was accepted as well as the current flags, or the copy could
  // not tell that 4 is new.
  copy = settings;
  for (const VEXKyCurvatureParameters& each : {settings, copy}) {
    EXPECT_EQ(each.TestChangesOnFlag(4), 1);
    EXPECT_EQ(each.TestChangesOnFlag(8), 0);
  }
  // A value that was never set is reported by the return value 0, and the argument keeps what it
  // held. The 7 would show any write.
  double radius = 7;
  EXPECT_EQ(settings.GetMaxRadiusValue(radius), 0);
  EXPECT_EQ(radius, 7);
}
