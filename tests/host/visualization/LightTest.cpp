/*
 * Gives a 3D viewer one light fixed to the model and one fixed to the view, turns the camera, and
 * checks the directions and brightness that the viewer reports in view axes.
 */
#include <gtest/gtest.h>

#include "VEX3DLightSourceRep.h"
#include "VEX3DViewer.h"
#include "VEXEventScope.h"

TEST(LightTest, ALightOfTheModelMovesInTheViewAndOneOfTheViewDoesNot) {
  VEX3DViewer* viewer = nullptr;
  {
    const VEXEventScope act;
    viewer = new VEX3DViewer(nullptr, "Viewer", 0, 800, 600);
  }
  EXPECT_EQ(viewer->GetLighting().lights.size(), 2u);
  viewer->SetLightSourceReps(new VEX3DLightSourceRep(0, VEXGlobalLight, {}, VEXMathDirectionf(1, 0, 0), 180),
                             new VEX3DLightSourceRep(0, VEXLocalLight, {}, VEXMathDirectionf(1, 0, 0), 180));
  // Seen from +X, the model's X points at the viewer, which is Z in the view. The global light
  // therefore turns to (0, 0, 1), while the local one stays at (1, 0, 0).
  viewer->GetMain3DViewpoint()->SetDirections(VEXMathDirectionf(-1, 0, 0),
                                              VEXMathDirectionf(0, 0, 1)); // from the right
  const VEXLighting lighting = viewer->GetLighting();
  ASSERT_EQ(lighting.lights.size(), 2u);
  EXPECT_NEAR(lighting.lights[0].towards * VEXMathVector(0, 0, 1), 1, 1e-6);
  EXPECT_NEAR(lighting.lights[1].towards * VEXMathVector(1, 0, 0), 1, 1e-6);
  // A face turned up is at right angles to both lights and gets neither.
  EXPECT_GT(lighting.GetBrightness({0, 0, 1}), lighting.GetBrightness({0, 1, 0}) + 0.3);
  // Without lights the ambient part alone remains.
  viewer->SetLightSourceReps(nullptr, nullptr);
  EXPECT_FLOAT_EQ(static_cast<float>(viewer->GetLighting().GetBrightness({0, 0, 1})),
                  VEXGetGlobalAmbientCoefficient()[0]);
  const VEXEventScope act;
  viewer->RequestDelayedDestruction();
}
