/*
 * Makes curves through point features in a part document and checks how they take up tangents and
 * curvatures, how an undo takes these back, and what they tell about their points. A test joins
 * points to a curve feature, changes it inside an event scope and then evaluates the curve that
 * the feature gives. The document is the state shared by all steps, and the datum factory works in
 * its container.
 */
#include <gtest/gtest.h>

#include "VEXDiaNoEngine.h"
#include "VEXDocument.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXIKy3DCurve.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIKyPointOnCurve.h"
#include "VEXIPHKFactory.h"

namespace {

class CurveThroughPointsTest : public testing::Test {
protected:
  // The body of a destructor runs before the members are destroyed, so Forget is called while the
  // document still exists.
  ~CurveThroughPointsTest() override {
    const VEXEventScope act;
    VEXDiaNoEngine::GetNoEngine()->Forget(nullptr); // there is no editor
  }
  VEXISpecObject_var Join(std::initializer_list<VEXISpecObject_var> points) {
    VEXListValVEXISpecObject_var all;
    for (const VEXISpecObject_var& point : points)
      all.Append(point);
    return VEXIKyFeaturesFactory_var(document->GetPartContainer())->Create3DCurve(all);
  }
  // The ratio runs from 0 at the lower limit to 1 at the upper one, whatever parameters the curve
  // has. The curve is fetched from the feature at each call, so a result shows the latest update.
  static VEXCrvEvalResult At(const VEXISpecObject_var& feature, double ratio) {
    const VEXVar<VEXCurve> curve(feature);
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    const double low = limits.GetLow().GetParam(), high = limits.GetHigh().GetParam();
    VEXCrvEvalResult result;
    curve->Eval(curve->CreateParam(low + ratio * (high - low)), EvalUpToSecondDerivative, result);
    return result;
  }

  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  VEXIKyDatumFactory_var datums{document->GetPartContainer()};
};

} // namespace

TEST_F(CurveThroughPointsTest, TheCurveTakesTheDirectionsThatAreSet) {
  const VEXISpecObject_var first = datums->CreatePoint({0, 0, 0}), last = datums->CreatePoint({30, 0, 0});
  const VEXISpecObject_var feature = Join({first, datums->CreatePoint({10, 10, 0}), last});
  const VEXIKy3DCurve_var curve(feature);
  ASSERT_TRUE(curve);
  EXPECT_EQ(curve->GetNumberOfPoints(), 3);
  EXPECT_TRUE(curve->GetPoint(3) == last);
  // Points count from 1, and a number past the last gives an empty handle instead of an error.
  EXPECT_FALSE(curve->GetTangent(4));
  EXPECT_NEAR(At(feature, 1).point.DistanceTo({30, 0, 0}), 0, 1e-9);

  const VEXIKyDirectionOnGeom_var tangent = curve->GetTangent(1), curvature = curve->GetCurvature(1);
  const VEXMathVector before = At(feature, 0).first, up(0, 0, 2);
  {
    const VEXEventScope event;
    // The transaction begins before the first change, so that the undo below takes back these
    // settings while the curve itself stays.
    VEXDiaNoEngine::NewTransaction();
    for (const auto& [direction, vector] : {std::pair(tangent, up), {curvature, VEXMathVector(0.4, 0, 7)}}) {
      direction->SetVector(vector);
      direction->SetState(1);
      direction->SetActive(1);
    }
    feature->Update();
  }
  const VEXCrvEvalResult held = At(feature, 0);
  EXPECT_LT(held.first.GetAngleTo(up), 1e-6);
  // This is the curvature vector r' × r'' / |r'|³. The part of the set vector along the tangent,
  // 7, drops out of the product. What is left is 0.4 across a tangent of length 2, hence 2 * 0.4 /
  // 2³ = 0.1.
  const VEXMathVector bend = (held.first ^ held.second) / std::pow(held.first.Norm(), 3);
  EXPECT_NEAR(bend.y, 0.1, 1e-6); // 0.4 / 2²

  {
    const VEXEventScope event;
    VEXDiaNoEngine::GetNoEngine()->UserUndo();
  }
  EXPECT_EQ(tangent->GetState(), 0);
  EXPECT_LT(At(feature, 0).first.GetAngleTo(before), 1e-9);
}

TEST_F(CurveThroughPointsTest, APointOnACurveKnowsIt) {
  const VEXISpecObject_var straight = Join({datums->CreatePoint({0, 0, 0}), datums->CreatePoint({10, 0, 0})});
  const VEXISpecObject_var on =
      VEXIPHKFactory_var(document->GetPartContainer())->CreatePointOnCurve(straight, {}, {}, 1, 0);
  const VEXIKy3DCurve_var curve(Join({on, datums->CreatePoint({0, 9, 0})}));
  // The kind of a point is kept: the first still knows the curve it lies on, whereas the plain
  // datum does not answer to that interface.
  EXPECT_TRUE(VEXIKyPointOnCurve_var(curve->GetPoint(1))->GetSupport() == straight);
  EXPECT_FALSE(VEXIKyPointOnCurve_var(curve->GetPoint(2)));
  // One point does not make a curve, and this is told by an exception.
  EXPECT_THROW(Join({on}), VEXError);
}
