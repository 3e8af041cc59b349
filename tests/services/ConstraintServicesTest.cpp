#include <gtest/gtest.h>

#include <memory>

#include "VEXDriver.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIKyLocalMechProperties.h"
#include "VEXIMechanicalProperties.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXNurbs.h"

namespace {

class ConstraintServicesTest : public testing::Test {
protected:
  VEXDriver driver;
  VEXIKyFeaturesFactory_var features{driver.Document()->GetPartContainer()};
  VEXIKyCstFactory_var constraints{driver.Document()->GetPartContainer()};

  /// Over [x, x + 30] x [0, 30].
  VEXISpecObject_var Sheet(double x, double z) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles.SetPoint(i, j, {x + 10 * i, 10.0 * j, z});
    return driver.AddSurface(poles);
  }
  VEXEdge* EdgeAt(const VEXISpecObject_var& sheet, const VEXMathPoint& middle) {
    VEXListPtrVEXCell edges;
    FindBodyInSpec(sheet)->GetAllCells(edges, 1);
    for (VEXCell* edge : edges) {
      VEXMathPoint centre;
      edge->GetCentre(centre);
      if (centre.DistanceTo(middle) < 1)
        return dynamic_cast<VEXEdge*>(edge);
    }
    return nullptr;
  }
  VEXIKyCstMatch_var Match(const VEXISpecObject_var& source, const VEXMathPoint& at, const VEXISpecObject_var& target,
                           const VEXMathPoint& on, int continuity) {
    return VEXIKyCstMatch_var(constraints->CreateMatch(features->CreateBRepFeature(EdgeAt(source, at), source),
                                                       features->CreateBRepFeature(EdgeAt(target, on), target),
                                                       continuity));
  }
  VEXISpecObject_var target = Sheet(0, 0), source = Sheet(32, 2);
  VEXIKyCstMatch_var match = Match(source, {32, 15, 2}, target, {30, 15, 0}, 3);
  double Gap() const {
    const VEXVar<VEXNurbsSurface> from(source), to(target);
    return from->EvalPoint(from->CreateParam(0, 0.4)).DistanceTo(to->EvalPoint(to->CreateParam(1, 0.4)));
  }
};

} // namespace

TEST_F(ConstraintServicesTest, ApplyingOneMovesItsBorderAndLeavesActivityAlone) {
  VEXListValVEXBaseUnknown_var all;
  GetAllMatchConstraints(all);
  EXPECT_EQ(all.Size(), 1);
  const VEXIMechanicalProperties_var activity(match);
  for (const bool network : {false, true}) {
    VEXVar<VEXNurbsSurface>(source)->SetOneControlPoint(1, 2, {40, 10, 9});
    activity->Inactivate();
    EXPECT_EQ(GetCstInactivityStatus(match), 1);
    network ? ApplyNetwork(match) : ApplyConstraint(match);
    EXPECT_EQ(activity->IsInactive(), 1);
    activity->Activate();
    EXPECT_LT(Gap(), 0.001);
  }
  const VEXIKyLocalMechProperties_var local(match);
  local->SetInactive(1);
  EXPECT_EQ(GetCstInactivityStatus(match), 1);
  ApplyConstraint(VEXIKyCstMatch_var());
  EXPECT_EQ(local->IsInactive(), 1); // was so before
}

TEST_F(ConstraintServicesTest, DataNameBothSidesOfTheBorder) {
  VEXEdge *sourceEdge = nullptr, *targetEdge = nullptr;
  VEXFace *sourceFace = nullptr, *targetFace = nullptr;
  VEXPCurve* sourceCurve = nullptr;
  VEXCurve* targetCurve = nullptr;
  GetSurfaceMatchConstraintData(match, sourceEdge, sourceFace, sourceCurve, targetEdge, targetFace, targetCurve, 1);
  EXPECT_EQ(targetEdge, EdgeAt(target, {30, 15, 0}));
  ASSERT_TRUE(sourceFace && targetFace && sourceCurve && targetCurve);
  EXPECT_EQ(sourceCurve->GetSurface(), sourceFace->GetSurface());
  VEXPCurve* source1 = nullptr;
  VEXCurve* target1 = nullptr;
  unsigned char made = 0, madeToo = 0;
  VEXCrvLimits onSource, onTarget;
  GetSurfaceMatchCurvesAndLimits(match, source1, made, onSource, target1, madeToo, onTarget, 1);
  EXPECT_EQ(source1, sourceCurve);
  EXPECT_EQ(made + madeToo, 0);
  EXPECT_NEAR(target1->EvalPoint(onTarget.GetLow()).DistanceTo(target1->EvalPoint(onTarget.GetHigh())), 30, 1e-6);

  int mask = 0, level = 0, side = 0;
  GetConstraintContinuity(match, mask, level, side);
  EXPECT_EQ(mask * 10 + level, 31);
  EXPECT_EQ(GetMatchConstraintType(match), 2);
  EXPECT_EQ(GetCstSourceDimension(match), 2);
  EXPECT_EQ(IsBasicSurfaceNeeded(match), 0);
  EXPECT_EQ(IsInversionPossible(match), 1);
  for (const auto& [bits, highest] : {std::pair(12, 3), {6, 2}, {3, 1}, {1, 0}, {0, -1}})
    EXPECT_EQ(GetMaxContinuity(bits), highest);
}

TEST_F(ConstraintServicesTest, TheOtherSideTellsItsContinuity) {
  const VEXISpecObject_var far = Sheet(64, 0);
  Match(source, {62, 15, 2}, far, {64, 15, 0}, 7);
  int sourceLevel = -9, targetLevel = -9;
  GetOppositeSideConinuity(match, sourceLevel, targetLevel);
  EXPECT_EQ(sourceLevel, 2);
  EXPECT_EQ(targetLevel, -9);
}

TEST_F(ConstraintServicesTest, TensionHandlesPointIntoTheSource) {
  VEXMathPoint middle, start, end;
  VEXMathDirection normal, direction, n1, d1, n2, d2;
  GetGlobalTensionPosition(match, middle, normal, direction);
  GetLocalTensionPosition(match, start, n1, d1, end, n2, d2);
  EXPECT_NEAR(start.DistanceTo(end), 30, 0.1);
  for (const VEXMathDirection& inwards : {direction, d1, d2})
    EXPECT_GT(inwards.x, 0.9);
  const VEXISpecObject_var far = Sheet(64, 0);
  VEXIKyCstMatch_var other = Match(source, {62, 15, 2}, far, {64, 15, 0}, 1);
  GetGlobalTensionPosition(other, middle, normal, direction);
  EXPECT_LT(direction.x, -0.9); // from the upper border
  VEXMathPoint anchor;
  GetVisuAnchorPoint(match, anchor);
  EXPECT_NEAR(anchor.y, 15, 0.1);
}

TEST_F(ConstraintServicesTest, CurvesConnectSmoothlyOrNot) {
  const auto curve = [&](const std::vector<VEXMathPoint>& poles) {
    VEXGeometry* geometry = nullptr;
    GetGeometryFromSpec(driver.AddCurve(poles), geometry);
    return dynamic_cast<VEXCurve*>(geometry);
  };
  VEXCurve* first = curve({{0, 0, 50}, {10, 0, 50}});
  EXPECT_EQ(IsConnectionG1(first, curve({{10, 0, 50}, {20, 0, 50}, {30, 9, 50}})), 1);
  EXPECT_EQ(IsConnectionG1(first, curve({{10, 0, 50}, {20, 5, 50}})), 0);
  EXPECT_EQ(IsConnectionG1(first, curve({{11, 0, 50}, {20, 0, 50}})), 0);
  EXPECT_EQ(IsConnectionG1(first, static_cast<VEXCurve*>(nullptr)), 0);
  VEXCrvLimits limits;
  first->GetLimits(limits);
  VEXCrvParam low = limits.GetLow(), high = limits.GetHigh(), at;
  double length = 0;
  EXPECT_EQ(ComputeLength(first, high, low, length), S_OK);
  EXPECT_NEAR(length, 10, 1e-6);
  EXPECT_EQ(CorrectionInParam(first, 4, low, at), S_OK);
  EXPECT_NEAR(first->EvalPoint(at).x, 4, 1e-6);
  VEXListPtrVEXCell faces;
  FindBodyInSpec(target)->GetAllCells(faces, 2);
  ConvertEdgeRatioIntoMM(EdgeAt(target, {30, 15, 0}), dynamic_cast<VEXFace*>(faces[1]), 1, length);
  EXPECT_NEAR(length, 22.5, 1e-6);
  EXPECT_EQ(IsElementValidForConstraint(faces[1]), 1);
  EXPECT_EQ(IsElementValidForConstraint(EdgeAt(target, {30, 15, 0})), 1);
}

TEST_F(ConstraintServicesTest, CurvesMeetAtTheirEndsOnly) {
  const auto curve = [&](const VEXMathPoint& from, const VEXMathPoint& to) {
    VEXGeometry* geometry = nullptr;
    GetGeometryFromSpec(driver.AddCurve({from, to}), geometry);
    return dynamic_cast<VEXCurve*>(geometry);
  };
  VEXCurve *one = curve({0, 0, 50}, {10, 0, 50}), *other = curve({10, 0, 50}, {10, 9, 50}),
           *apart = curve({5, 0, 50}, {5, 9, 50});
  VEXCrvLimits first, second;
  one->GetLimits(first);
  other->GetLimits(second);
  VEXCrvParam onFirst, onSecond;
  EXPECT_EQ(GetTargetCrvParamAtCommonPoint(one, other, first, second, onFirst, onSecond), S_OK);
  EXPECT_TRUE(onFirst == first.GetHigh() && onSecond == second.GetLow());
  apart->GetLimits(second);
  EXPECT_EQ(GetTargetCrvParamAtCommonPoint(one, apart, first, second, onFirst, onSecond), E_FAIL);
  VEXListPtrVEXCell faces;
  FindBodyInSpec(target)->GetAllCells(faces, 2);
  VEXPCurve* line = nullptr;
  VEXCrvLimits limits;
  GetNormalProjectionCurveAndLimits(driver.Factory(), curve({6, 3, 5}, {6, 27, 5}), dynamic_cast<VEXFace*>(faces[1]),
                                    line, limits);
  ASSERT_TRUE(line);
  EXPECT_NEAR(line->EvalPoint(limits.GetLow()).DistanceTo({6, 3, 0}), 0, 1e-3);
  line = nullptr;
  GetNormalProjectionCurveAndLimits(driver.Factory(), curve({6, 3, 5}, {20, 27, 5}), dynamic_cast<VEXFace*>(faces[1]),
                                    line, limits);
  EXPECT_FALSE(line);
}
