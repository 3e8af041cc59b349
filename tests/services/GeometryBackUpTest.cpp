/*
 * Checks that a curve's shape can be saved and put back, once by hand and once as a history of
 * steps, and that the control points of two surfaces yield a common mirror plane. The curve tests
 * share one cubic curve and the feature that owns it; they change the height of one control point
 * and read it back to tell which state is in force.
 */
#include <gtest/gtest.h>

#include <memory>

#include "VEXDriver.h"
#include "VEXKyBackUpStack.h"
#include "VEXKyCPSymmetryServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGeoBackUp.h"
#include "VEXKyGeometryBackUp.h"

namespace {

class GeometryBackUpTest : public testing::Test {
protected:
  VEXDriver driver;
  VEXISpecObject_var feature =
      driver.AddCurve({{0, 0, 0}, {10, 0, 0}, {20, 10, 0}, {30, 0, 0}, {40, 0, 0}, {50, 5, 0}}, 3);
  // Members are built in the order they are declared: the curve comes from the feature, and the
  // feature from the driver.
  VEXNurbsCurve* curve = [this] {
    VEXGeometry* geometry = nullptr;
    GetGeometryFromSpec(feature, geometry);
    return dynamic_cast<VEXNurbsCurve*>(geometry);
  }();
  double Height() const {
    VEXMathPoint point;
    curve->GetOneControlPoint(2, point);
    return point.z;
  }
  void Raise(double z) { curve->SetOneControlPoint(2, {10, 0, z}); }
};

} // namespace

TEST_F(GeometryBackUpTest, StatesArePutBackAndTheFeatureHears) {
  VEXKyGeometryBackUp saved(curve, feature);
  Raise(5);
  const int stamp = feature->GetUpdateStamp();
  // The duplicate holds the curve as it is now, at height 5, while saved still holds 0.
  const std::unique_ptr<VEXKyBackUp> now(saved.Duplicate());
  saved.Refresh();
  EXPECT_EQ(Height(), 0);
  EXPECT_GT(feature->GetUpdateStamp(), stamp);
  now->Refresh();
  EXPECT_EQ(Height(), 5);
  now->Copy(&saved); // the saved state, not the present one
  now->Refresh();
  EXPECT_EQ(Height(), 0);
  const VEXISpecObject_var other = driver.AddCurve({{0, 0, 0}, {0, 0, 9}});
  VEXGeometry* line = nullptr;
  GetGeometryFromSpec(other, line);
  saved.CopyGeometryFrom(line);
  EXPECT_EQ(curve->GetKnotVector()->GetNumberOfVertices(), 2);
}

TEST_F(GeometryBackUpTest, TheHistoryGoesBackAndForth) {
  VEXKyGeoBackUp history(curve, feature, nullptr);
  for (const double z : {1.0, 2.0}) {
    Raise(z);
    history.Save(0);
  }
  EXPECT_NEAR((*history.GetArrayOfPoints(1))(1, 0).z, 1, 1e-12);
  EXPECT_EQ(history.GetArrayOfPoints(3), nullptr);
  const auto expect = [&](double z) { EXPECT_NEAR(Height(), z, 1e-12); };
  history.Undo(0), expect(1);
  history.Undo(0), expect(0);
  history.Undo(0), expect(0);
  history.Redo(), expect(1);
  // The history stands at height 1 with 2 still ahead; saving 7 leaves 0, 1 and 7, so Redo has
  // nowhere to go.
  Raise(7);
  history.Save(0); // drops what was undone
  history.Redo(), expect(7);
  history.Undo(1), expect(1);
  history.Restore(), expect(0);
}

TEST_F(GeometryBackUpTest, SymmetryOfControlPointsIsFound) {
  const auto surface = [&](double off, double shift) {
    VEXMathGridOfPoints grid(3, 4);
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 4; ++j)
        grid.SetPoint(i, j, {10.0 * i + shift, 7.0 * j, i == 1 ? 3.0 * j : 0.0});
    grid.SetPoint(1, 2, {10 + shift + off, 14, 6});
    return driver.AddSurface(grid);
  };
  struct Case {
    double off, shift;
    HRESULT result;
  };
  // Both surfaces mirror about x = 10 in the first case. One pole moved by 0.002 breaks that, and
  // a shift of 1 puts the second mirror at x = 11, so no plane serves both.
  for (const Case& c : {Case{0, 0, S_OK}, {0.002, 0, E_FAIL}, {0, 1, E_FAIL}}) {
    VEXListValVEXISpecObject_var features;
    features.Append(surface(0, 0));
    features.Append(surface(c.off, c.shift));
    VEXMathPlane plane;
    EXPECT_EQ(VEXKyCPSymmetryServices::ComputeSymmetryPlane(features, plane), c.result) << c.off << " " << c.shift;
    if (c.result == S_OK) {
      EXPECT_NEAR(plane.GetOrigin().x, 10, 1e-9);
      EXPECT_NEAR(std::abs(plane.GetNormal().x), 1, 1e-9);
    }
  }
  VEXMathPlane plane;
  EXPECT_EQ(VEXKyCPSymmetryServices::ComputeSymmetryPlane(VEXListValVEXISpecObject_var(), plane), E_FAIL);
}
