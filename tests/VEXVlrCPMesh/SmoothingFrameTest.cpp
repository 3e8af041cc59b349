/*
 * Checks a frame that smooths the control points of a curve, a surface or a body in place, by its
 * button, by a new factor or through Run. Where a single pole stands out, it is read back from the
 * same geometry, and a lower pole means that smoothing took place. The witness collects what the
 * frame tells its father.
 */
#include "VEXFace.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySmoothOperator.h"
#include "VEXNurbs.h"
#include "VEXSettingRepository.h"
#include "widgets/Panel.h"

namespace {

struct SmoothingFrame : Panel {
  /// Straight but for its middle, 10 mm high.
  VEXNurbsCurve* Bump() {
    VEXMathSetOfPoints points(7);
    for (int i = 0; i < 7; ++i)
      points.SetPoint(i, VEXMathPoint(10 * i, 0, i == 3 ? 10 : 0));
    return driver.Factory()->CreateNurbsCurve({3, 0, 4}, 0, points, nullptr);
  }
  // Control points count from 1 here, so 4 is the pole that Bump raises at i == 3. The result is
  // the height of the pole, not of the curve.
  static double HeightOf(const VEXNurbsCurve* curve) {
    VEXMathPoint summit;
    curve->GetOneControlPoint(4, summit);
    return summit.z;
  }
  VEXKySmoothOperator* Make(VEXGeometry* geometry, int mode = 0) {
    return new VEXKySmoothOperator(panel, "Smoothing", geometry, static_cast<SmoothOperatorMode>(mode), 0, 1);
  }
};

} // namespace

TEST_F(SmoothingFrame, TheButtonSmoothsOnceMoreAndAnotherFactorAnew) {
  VEXNurbsCurve* curve = Bump();
  VEXKySmoothOperator* frame = Make(curve);
  const double before = HeightOf(curve);
  driver.Push("Smoothing.ButtonSmooth");
  const double once = HeightOf(curve);
  EXPECT_LT(once, before);
  EXPECT_EQ(frame->GetTypeOfAction(), VEXKySmoothButton);
  EXPECT_EQ(witness.Heard(), Events{"Smoothing VEXKyNotification"});
  driver.Push("Smoothing.ButtonSmooth");
  EXPECT_LT(HeightOf(curve), once);
  const double twice = HeightOf(curve);
  driver.Type("Smoothing.SliderSmooth", "50");
  EXPECT_EQ(frame->GetTypeOfAction(), VEXKySmoothFactor);
  EXPECT_EQ(frame->GetSmoothValue(), 50);
  EXPECT_LT(HeightOf(curve), twice);
  // A new factor redoes the last smoothing from where that began instead of adding to it, so going
  // back to 1 gives the height after the second push.
  driver.Type("Smoothing.SliderSmooth", "1");
  EXPECT_NEAR(HeightOf(curve), twice, 1e-9); // the second smoothing with the old factor
}

TEST_F(SmoothingFrame, OnlyChosenPointsMove) {
  VEXNurbsCurve* curve = Bump();
  VEXKySmoothOperator* frame = Make(curve);
  const VEXMathMxNFullMatrix none(7, 1), tooMany(9, 9);
  frame->SetControlPointToSmooth(nullptr);
  frame->SetControlPointToSmooth(&none);
  driver.Push("Smoothing.ButtonSmooth");
  EXPECT_EQ(HeightOf(curve), 10);
  frame->SetControlPointToSmooth(&tooMany);
  EXPECT_EQ(frame->Run(0), E_FAIL);
  frame->SetGeometry(driver.Factory()->CreateLine(VEXMathPoint(), VEXMathPoint(1, 0, 0))); // it has no control points
  EXPECT_EQ(frame->Run(0), E_FAIL);
  // Setting the geometry drops the earlier choice of points; with the 9 by 9 matrix still in
  // force, Run would fail again on a curve of seven poles.
  frame->SetGeometry(curve);
  EXPECT_EQ(frame->Run(0), S_OK);
  EXPECT_LT(HeightOf(curve), 10);
  frame->CleanUp();
  driver.Push("Smoothing.ButtonSmooth");
  EXPECT_EQ(frame->Run(1), E_FAIL);
}

TEST_F(SmoothingFrame, ABodyIsSmoothedAsASurfaceAndWithAnotherModeNotAtAll) {
  VEXMathGridOfPoints grid(5, 5);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j)
      grid(i, j) = {10. * i, 10. * j, i == 2 && j == 2 ? 10. : 0.};
  VEXBody_var body;
  GetBodyFromSpec(driver.AddSurface(grid), body);
  VEXListPtrVEXCell faces;
  body->GetAllCells(faces, 2);
  // The surface is looked up in the face on each call, so one that smoothing puts there anew is
  // seen too. The cast throws if it is no NURBS surface.
  const auto height = [&] {
    VEXMathPoint summit;
    dynamic_cast<VEXNurbsSurface&>(*static_cast<VEXFace*>(faces[1])->GetSurface()).GetOneControlPoint(3, 3, summit);
    return summit.z;
  };
  VEXKySmoothOperator* frame = Make(body, 1);
  driver.Push("Smoothing.ButtonSmooth");
  // In mode 1 the button only tells the father, and the smoothing waits for Run.
  EXPECT_EQ(height(), 10);
  EXPECT_EQ(witness.Heard().size(), 1u);
  EXPECT_EQ(frame->Run(1), S_OK);
  EXPECT_LT(height(), 10);
}

TEST_F(SmoothingFrame, TheFactorStaysInItsRange) {
  // NaN fails every ordered comparison, so a check that only looks for values below or above the
  // limits would let it through.
  const struct { double stored, shown; } cases[] = {{0, 1}, {-3, 1}, {2000, 1}, {NAN, 1}, {250, 250}};
  for (const auto& [stored, shown] : cases) {
    VEXSettingRepository::GetRepository("VEXKySmoothOperator")->WriteSetting("FactorU", &stored);
    VEXKySmoothOperator* frame = Make(nullptr);
    EXPECT_EQ(frame->GetSmoothValue(), shown) << stored;
    EXPECT_EQ(driver.Widget<VEXDlgSpinner>("Smoothing.SliderSmooth")->GetValue(), shown);
    frame->RequestDelayedDestruction();
  }
  VEXKySmoothOperator* frame = Make(nullptr);
  // The last pass stored 250 and this frame starts from it, so 250 afterwards shows that each
  // value was refused.
  for (const double refused : {0., -1., 1000.5, static_cast<double>(NAN)})
    frame->SetSmoothValue(refused);
  EXPECT_EQ(frame->GetSmoothValue(), 250);
  frame->SetSmoothValue(1000);
  EXPECT_EQ(frame->GetSmoothValue(), 1000);
  EXPECT_TRUE(witness.Heard().empty());
}

TEST_F(SmoothingFrame, AClosedSurfaceStaysClosed) {
  VEXMathGridOfPoints tube(4, 9);
  // The remainder makes column 8 an exact copy of column 0. The computed sine of a full turn is
  // not quite 0, and the exact comparison of the seam would fail.
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 9; ++j)
      tube(i, j) = {10. * i, 20 * std::cos(j % 8 * VEXPI / 4), 20 * std::sin(j % 8 * VEXPI / 4)};
  VEXNurbsSurface* surface = driver.Factory()->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(8), 0, tube, nullptr);
  Make(surface);
  driver.Push("Smoothing.ButtonSmooth");
  for (int i = 1; i <= 4; ++i) {
    VEXMathPoint first, last;
    surface->GetOneControlPoint(i, 1, first);
    surface->GetOneControlPoint(i, 9, last);
    // The seam starts at y = 20 and also has to move inwards, so holding it in place would not be
    // enough to pass.
    EXPECT_EQ(first, last);
    EXPECT_LT(first.y, 20 - 1e-3);
  }
}
