/*
 * Builds points from curves, surfaces and clouds in a part document and compares their positions
 * with coordinates worked out by hand. The features come from the part container's factories, the
 * raw geometry from its geometry factory. Some inputs are written after creation, either in place
 * or through attributes, to see that the points follow or wait for what they lack.
 */
#include <gtest/gtest.h>

#include "VEXCloudOfPoints.h"
#include "VEXDocument.h"
#include "VEXError.h"
#include "VEXICldFactory.h"
#include "VEXIGeometricalElement.h"
#include "VEXIPHKFactory.h"
#include "VEXIPHKPointOnCurve.h"
#include "VEXISpecAttrAccess.h"
#include "VEXTopCreation.h"

namespace {

class PointsTest : public testing::Test {
protected:
  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  VEXGeoFactory* factory = document->GetGeoFactory();
  VEXIPHKFactory_var shapes{document->GetPartContainer()};
  VEXIPqxParmFactory_var parms{document->GetPartContainer()};

  // Callers think in millimetres while the parameter takes a thousandth of that: 10 is passed on
  // as 0.01. The positions read back in ExpectAt are in millimetres again.
  VEXIPqxParm_var Length(double millimetres) { return parms->CreateLength("", millimetres / 1000); }
  VEXISpecObject_var Point(double x, double y, double z) {
    return shapes->CreatePoint(Length(x), Length(y), Length(z));
  }
  // A feature without a built point converts to null. The ASSERT then leaves this helper but not
  // the calling test, which goes on.
  static void ExpectAt(const VEXISpecObject_var& feature, const VEXMathPoint& at) {
    const VEXVar<VEXPoint> point(feature);
    ASSERT_TRUE(point);
    EXPECT_LE(point->GetMathPoint().DistanceTo(at), 1e-6);
  }
  // Writes the attribute and no more; the tests call Update() afterwards to have the point built.
  static void Set(const VEXISpecObject_var& feature, const char* attribute, const VEXISpecObject_var& value) {
    const VEXISpecAttrAccess_var attributes(feature);
    attributes->SetSpecObject(attributes->GetKey(attribute), value);
  }
};

} // namespace

TEST_F(PointsTest, APointOnACurveFollowsItsRatio) {
  VEXNurbsCurve* curve = factory->CreateNurbsCurve(
      VEXKnotVector(1), 0, {2, std::vector<VEXMathPoint>{{0, 0, 0}, {100, 0, 0}}.data()}, nullptr);
  VEXTopData data;
  VEXEdgeOperator edge(factory, &data, curve);
  edge.Run();
  const VEXISpecObject_var wire = shapes->CreateDatum(edge.GetResult());
  const VEXIPqxParm_var ratio = parms->CreateReal("", 0.25);
  const VEXISpecObject_var point = shapes->CreatePointOnCurve(wire, {}, ratio, 1, 0);
  ExpectAt(point, {25, 0, 0});
  // Measured from a reference point, the ratio applies to what is left of the curve: 25 + 0.2 *
  // (100 - 25) = 40.
  ExpectAt(shapes->CreatePointOnCurve(wire, point, parms->CreateReal("", 0.2), 1, 0), {40, 0, 0});
  ratio->SetValue(0.5);
  // Poles count from 1, so this moves the end of the line. The ratio of 0.5 then gives (0, 100,
  // 0).
  curve->SetOneControlPoint(2, {0, 200, 0});
  // The curve was written in place behind the feature's back, so the feature has to be told before
  // the point can follow.
  VEXIGeometricalElement_var(wire)->GeometryChanged();
  ExpectAt(point, {0, 100, 0});
  EXPECT_EQ(VEXIPHKPointOnCurve_var(point)->GetCurve(), wire);
  const std::size_t count = document->GetPartContainer()->GetFeatures().size();
  // A refused creation must not leave a half-made feature in the container, hence the count before
  // and after.
  EXPECT_THROW(shapes->CreatePointOnCurve({}, {}, ratio, 1, 0), VEXError);
  EXPECT_EQ(document->GetPartContainer()->GetFeatures().size(), count);
}

TEST_F(PointsTest, PointsWaitForTheirSurfaceOrCloud) {
  const VEXISpecObject_var along = shapes->CreateDirection(Length(1), Length(0), Length(0));
  const VEXISpecObject_var point =
      shapes->CreatePointOnSurface({}, Point(10, 20, 30), VEXIPHKDirection_var(along), Length(5));
  EXPECT_FALSE(VEXVar<VEXPoint>(point));
  // The reference (10, 20, 30) falls onto the plane at (10, 20, 7), and 5 along x gives (15, 20,
  // 7).
  Set(point, "Surface", shapes->CreatePlane({0, 0, 7}, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0)));
  point->Update();
  ExpectAt(point, {15, 20, 7});

  const VEXISpecObject_var measured = VEXICldFactory_var(document->GetPartContainer())->CreatePointOnCloud();
  VEXMathSetOfPointsND points(3);
  points.AddPoint({1, 1, 1});
  points.AddPoint({9, 9, 9});
  const auto cloud = VEXCloudOfPoints_var::Take(new VEXCloudOfPoints(points));
  Set(measured, "Cloud", shapes->CreateDatum(factory->Hold<VEXCloudOfPoints>(cloud)));
  // The cloud's point nearest to the reference is wanted: (9, 9, 9) is about 1.7 away, (1, 1, 1)
  // about 15.6.
  Set(measured, "Reference", Point(10, 10, 10));
  measured->Update();
  ExpectAt(measured, {9, 9, 9});
}
