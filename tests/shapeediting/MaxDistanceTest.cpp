/*
 * Checks the measurement of the greatest distance between a surface and a body, and the text that
 * marks the worst place in the view. Each test sets up a component, calls Run with a quality, and
 * then reads the distance, the number of points used or the drawn writing. The geometry is chosen
 * so that the right answer follows by simple arithmetic. Options such as the kind of deviation or
 * the step size are set before Run, which takes them into account.
 */
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_NurbsConvert.hxx>
#include <gp_Sphere.hxx>
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXFrmEditor.h"
#include "VEXKernelBridge.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyMaxDistanceComp.h"
#include "VEXKyTopologyServices.h"
#include "VEXViewer.h"

namespace {

/// A sheet of 30 by 30 leans from 1 to 4 above a flat one.
class MaxDistance : public testing::Test {
protected:
  VEXDriver hand;
  VEXGeoFactory* factory = hand.Factory();
  VEXNurbsSurface* flat = Sheet(0, 0);
  // Members are initialised in the order of their declaration. The face must come before the body,
  // whose initialiser passes it on; declared later, it would be set back to null afterwards.
  VEXFace* face = nullptr;
  VEXBody* leaning = CreateFaceFromSurface(factory, Sheet(1, 4), face);

  VEXNurbsSurface* Sheet(double from, double to) {
    VEXMathGridOfPoints grid(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {30.0 * i, 30.0 * j, i ? to : from};
    // Only the first index changes the height, so the sheet climbs along x and is highest on the
    // whole border x = 30.
    return factory->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
  }
  std::vector<VEXDrawnItem> Writings() {
    std::vector<VEXDrawnItem> all;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        all.push_back(item);
    return all;
  }
};

} // namespace

TEST_F(MaxDistance, TheWorstPlaceIsMeasuredAndShown) {
  // The model is shown 100 further along x, yet the worst point must still be reported at x = 30,
  // in the coordinates of the model.
  VEXMathTransformation moved = VEXMathTransformation(VEXMathVector(100, 0, 0));
  VEXFrmEditor::GetCurrentEditor()->SetModelTransformation(moved);
  auto deviation = std::make_unique<VEXKyMaxDistanceComp>(flat, leaning);
  for (const auto quality : {VEXKyCoarseQuality, VEXKyFineQuality, VEXKyFinestQuality}) {
    deviation->Run(quality);
    EXPECT_TRUE(deviation->HasMeasured());
    EXPECT_NEAR(deviation->GetMaxDistance(), 4, 1e-6);
    EXPECT_NEAR(deviation->GetMaxDistancePoint().x, 30, 1e-6);
  }
  // Three runs leave one text: each replaces the one before.
  ASSERT_EQ(Writings().size(), 1u);
  EXPECT_EQ(Writings()[0].text, VEXUnicodeString("Max=4"));
  constexpr unsigned ofTheWorst = 253;
  deviation->SetColor(ofTheWorst);
  EXPECT_EQ(Writings()[0].attributes.GetColor(), ofTheWorst);
  deviation->Hide(0);
  EXPECT_TRUE(Writings().empty());
  deviation->Run(VEXKyFineQuality); // hidden
  EXPECT_FALSE(deviation->HasMeasured());
  // The run while hidden measured nothing, but showing the component brings the text back.
  deviation->Show(1);
  EXPECT_EQ(Writings().size(), 1u);
  deviation->Hide(1);
  EXPECT_TRUE(Writings().empty());
  deviation->Show(1);
  deviation.reset();
  EXPECT_TRUE(Writings().empty());
}

TEST_F(MaxDistance, ThePolesOfABallAreNotTheNearestPlaceOfAll) {
  const auto part = [&](double from, double to) {
    // Longitudes run as asked and latitudes from pole to pole. At a pole a whole border of the
    // surface shrinks to one point, which makes the search for the nearest place delicate there.
    const TopoDS_Shape cap = BRepBuilderAPI_MakeFace(gp_Sphere(gp::XOY(), 10), from, to, -VEXPIBY2, VEXPIBY2).Face();
    return VEXBodyOf(factory, BRepBuilderAPI_NurbsConvert(cap).Shape());
  };
  VEXListPtrVEXCell faces;
  part(0, VEX2PI)->GetAllCells(faces, 2);
  // Lists count from 1. Both faces lie on the same sphere, so any real distance found would be an
  // error of the search.
  VEXKyMaxDistanceComp deviation(static_cast<VEXFace*>(faces[1])->GetSurface(), part(0.3, 0.3 + VEXPI));
  deviation.Run(VEXKyCoarseQuality);
  ASSERT_TRUE(deviation.HasMeasured());
  EXPECT_LT(deviation.GetMaxDistance(), 1e-6);
}

TEST_F(MaxDistance, ANarrowFaceIsMeasuredBetweenItsBordersToo) {
  VEXMathGridOfPoints strip(2, 2), arch(3, 2);
  for (int j = 0; j < 2; ++j) {
    for (int i = 0; i < 2; ++i)
      strip(i, j) = {1.0 * i, 100.0 * j, 0};
    // The middle control point at height 0.5 lifts the arch to half of that, 0.25, at the centre,
    // while its long borders touch the strip. Points on the borders alone would give 0.
    for (int i = 0; i < 3; ++i)
      arch(i, j) = {0.5 * i, 100.0 * j, i == 1 ? 0.5 : 0};
  }
  const auto surface = [&](int degree, const VEXMathGridOfPoints& grid) {
    return factory->CreateNurbsSurface(VEXKnotVector(degree), VEXKnotVector(1), 0, grid, nullptr);
  };
  VEXKyMaxDistanceComp deviation(surface(2, arch), CreateFaceFromSurface(factory, surface(1, strip), face));
  deviation.Run(VEXKyFineQuality);
  EXPECT_NEAR(deviation.GetMaxDistance(), 0.25, 0.02);
}

TEST_F(MaxDistance, NeitherHugeBodiesNorTheirNarrowFacesTakeCountlessPoints) {
  const auto count = [&](double width, double length) {
    VEXMathGridOfPoints grid(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {width * i, length * j, 0};
    VEXNurbsSurface* sheet = factory->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
    VEXKyMaxDistanceComp deviation(sheet, CreateFaceFromSurface(factory, sheet, face));
    deviation.Run(VEXKyFineQuality);
    EXPECT_TRUE(deviation.HasMeasured());
    return deviation.GetNumberOfDiscretPoints();
  };
  EXPECT_LT(count(20000, 20000), 200000); // with a fiftieth of a metre between them they are millions
  // A step taken from the width of 0.1 would need a thousand rows along the length of 100.
  EXPECT_LT(count(0.1, 100), 20000);
  EXPECT_LT(count(8, 100), 1000); // has points between its borders as it is
}

TEST_F(MaxDistance, ADeviationFromAWantedDistanceIsMarkedWhenItIsCritical) {
  // Distances run from 1 to 4, so from the wanted 2 they differ by at most 2. That stays below 2.5
  // but exceeds 1.5, and only then the text gets colour 240.
  for (const double critical : {2.5, 1.5}) {
    VEXKyMaxDistanceComp deviation(flat, leaning);
    deviation.SetDeviationType(VEXKyDeviationFromReference);
    deviation.SetReferenceValue(2);
    deviation.SetCriticalDeviation(critical);
    deviation.Run(VEXKyFineQuality);
    ASSERT_EQ(Writings().size(), 1u);
    EXPECT_EQ(Writings()[0].text, VEXUnicodeString("Dev=2"));
    EXPECT_EQ(Writings()[0].attributes.GetColor() == 240, critical < 2);
  }
}

TEST_F(MaxDistance, TheStepFollowsQualityAndSize) {
  VEXKyMaxDistanceComp deviation(flat, leaning);
  const auto count = [&](double size, int mode, VEXKyQualityOptions quality) {
    deviation.ImposeTriangleSize(size, mode);
    deviation.Run(quality);
    return deviation.GetNumberOfDiscretPoints();
  };
  const double coarse = count(0, 0, VEXKyCoarseQuality), fine = count(0, 0, VEXKyFineQuality);
  EXPECT_GT(fine, 2 * coarse);
  // With mode 1 a size of 25 cannot make the step coarser than the quality asks for; with mode 0,
  // below, it replaces that step.
  EXPECT_EQ(count(25, 1, VEXKyFineQuality), fine);   // the finer one of both
  EXPECT_EQ(count(25, 1, VEXKyFinestQuality), fine); // of a face
  EXPECT_LT(count(25, 0, VEXKyFineQuality), coarse);
}

TEST_F(MaxDistance, WithoutGeometryTheFormerDistanceStays) {
  VEXKyMaxDistanceComp deviation(flat, leaning);
  deviation.Run(VEXKyFineQuality);
  // Without a surface the run measures nothing and takes its text away, but the last distance can
  // still be read.
  deviation.SetInitialSurface(nullptr);
  deviation.Run(VEXKyFineQuality);
  EXPECT_FALSE(deviation.HasMeasured());
  EXPECT_NEAR(deviation.GetMaxDistance(), 4, 1e-6);
  EXPECT_TRUE(Writings().empty());
}
