/*
 * Drags the faces of a box by their handles and checks which face is reported and what box
 * results. The scene collects a face number and the latest box from each box notification, and the
 * tests compare these with the expected corners. Linked faces, a minimum thickness, typed
 * positions and the fixed and cleaned states are covered too. The last test needs no hand: it asks
 * a notification directly for the axes of its faces.
 */
#include "PointHand.h"
#include "VEXKyy3DUIBoxTool.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A box of 100 x 60 x 40 mm round the origin of an axis system that is turned by 90 degrees: its x goes up in the
/// view.
struct BoxHand : PointHand {
  explicit BoxHand(const VEXMathTransformation& placement = {}) : PointHand(placement) {
    hand.Look(placement * -VEXMathK, placement * VEXMathJ);
    hand.Scale(0.5);
    hand.Centre({0, 0, 0});
    box = new VEXKyy3DUIBoxTool(&ear);
    // Other notifications reach the same callback, so the cast picks out those of the box. The
    // checks inside run for each one, in all tests that use this scene.
    ear.Then([this](VEXCommand*, VEXNotification* told) {
      if (const auto* changed = dynamic_cast<VEXKyy3DUIBoxNotif*>(told)) {
        faces.push_back(changed->GetAxis());
        last = changed->GetBox();
        EXPECT_EQ(changed->GetModify(), 1);
        EXPECT_EQ(changed->GetTranslation() + changed->GetRotation(), 0);
      }
    });
    box->Create();
    // Box x is the view's vertical and box y runs against its horizontal. So the face at box x =
    // 50 is taken at (0, 50, 0), and the one at box y = -30 at (30, 0, 0).
    box->SetBox(whole, {{0, 0, 0}, VEXMathJ, -VEXMathI, VEXMathK});
  }
  // Hands over the faces and empties the list, so each check sees just what came since the last
  // call.
  std::vector<int> Faces() { return std::exchange(faces, {}); }

  const VEXMathBox whole{{-50, -30, -20}, {50, 30, 20}};
  VEXKyy3DUIBoxTool* box;
  VEXMathBox last;
  std::vector<int> faces;
};

void ExpectBox(const VEXMathBox& box, const VEXMathPoint& low, const VEXMathPoint& high) {
  ExpectAt(box.GetLow(), low, 0.02);
  ExpectAt(box.GetHigh(), high, 0.02);
}

} // namespace

TEST(BoxTest, AFaceFollowsItsHandleAndNothingElseMoves) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    BoxHand scene(placement);
    // Of the way (15, 20) only the 20 along the face's normal counts: high x goes from 50 to 70.
    // Two steps give two reports of face 3.
    scene.hand.Drag({0, 50, 0}, {15, 70, 0}, VEXNoKey, 2);
    EXPECT_THAT(scene.Faces(), ElementsAre(3, 3));
    ExpectBox(scene.last, {-50, -30, -20}, {70, 30, 20});
    // Box x now runs from -50 to 70, so its middle is 10. Going from 30 to 40 horizontally takes
    // box y from -30 to -40.
    scene.hand.Drag({30, 10, 0}, {40, 0, 0}, VEXNoKey, 1); // in the middle of the new face
    EXPECT_THAT(scene.Faces(), ElementsAre(4));
    ExpectBox(scene.last, {-50, -40, -20}, {70, 30, 20});
  }
}

TEST(BoxTest, OppositeFacesMayMoveTogether) {
  BoxHand scene;
  scene.box->SetSyncronizm(1);
  scene.hand.Drag({0, 50, 0}, {0, 60, 0}, VEXNoKey, 1);
  ExpectBox(scene.last, {-60, -30, -20}, {60, 30, 20});
}

TEST(BoxTest, ABoxIsNeverPressedFlat) {
  BoxHand scene;
  scene.box->SetBox({{-0.5, -30, -20}, {0.5, 30, 20}});
  scene.hand.Scale(0.01);
  // Leaves a thickness of 0.15 mm, which is accepted. The next drag would leave 0.05 and is
  // refused without a notification.
  scene.hand.Drag({0, 0.5, 0}, {0, -0.35, 0}, VEXNoKey, 1);
  ExpectBox(scene.last, {-0.5, -30, -20}, {-0.35, 30, 20});
  scene.Faces();
  scene.hand.Drag({0, -0.35, 0}, {0, -0.45, 0}, VEXNoKey, 1);
  EXPECT_THAT(scene.Faces(), IsEmpty());
  scene.hand.Drag({0, -0.35, 0}, {0, 0.2, 0}, VEXNoKey, 1); // the handle has gone back
  ExpectBox(scene.last, {-0.5, -30, -20}, {0.2, 30, 20});
}

TEST(BoxTest, ATypedPositionMovesTheFaceToo) {
  BoxHand scene;
  const auto type = [&scene](const char* value) {
    scene.hand.RightClick({0, 50, 0});
    scene.hand.Choose("PointTranslatorItem0");
    scene.hand.Type("SpinnerY", value);
    scene.hand.Close();
  };
  // The refused value leaves the handle at 50, where the next call looks for it.
  type("-60");
  EXPECT_THAT(scene.Faces(), IsEmpty()) << "beyond the other side";
  type("65");
  ExpectBox(scene.last, {-50, -30, -20}, {65, 30, 20});
}

TEST(BoxTest, AFixedBoxHasNoHandles) {
  BoxHand scene;
  scene.box->SetFix(1);
  scene.hand.Drag({0, 50, 0}, {0, 60, 0});
  EXPECT_THAT(scene.Faces(), IsEmpty());
  scene.box->SetFix(0);
  scene.hand.Drag({0, 50, 0}, {0, 60, 0}, VEXNoKey, 1);
  ExpectBox(scene.last, {-50, -30, -20}, {60, 30, 20});
  scene.Faces();
  scene.box->CleanDependencies();
  // Starts at 60, where the last drag left the handle, so silence comes from the cleaning and not
  // from a missed grip.
  scene.hand.Drag({0, 60, 0}, {0, 70, 0});
  EXPECT_THAT(scene.Faces(), IsEmpty());
}

TEST(BoxTest, FacesLookOutOfTheBoxAndNeverFallTogether) {
  VEXKyy3DUIBoxNotif notification;
  // This box has no thickness in y, yet its two y faces are expected 0.1 apart, at 4.95 and 5.05.
  notification.SetBox({{0, 5, 0}, {10, 5, 20}});
  const struct {
    VEXMathPoint centre;
    VEXMathVector out;
  } faces[] = {{{5, 5, 0}, {0, 0, -1}},  {{5, 5, 20}, {0, 0, 1}},     {{0, 5, 10}, {-1, 0, 0}},
               {{10, 5, 10}, {1, 0, 0}}, {{5, 4.95, 10}, {0, -1, 0}}, {{5, 5.05, 10}, {0, 1, 0}}};
  for (int i = 0; i < 6; ++i) {
    VEXMathAxis face, opposite;
    notification.GetAxis(i, face);
    ExpectAt(face.GetOrigin(), faces[i].centre, 1e-9);
    EXPECT_EQ(face.GetThirdDirection(), faces[i].out);
    // Faces are numbered in pairs, low side first: 0 and 1 for z, 2 and 3 for x, 4 and 5 for y.
    // Flipping the last bit gives the partner, whose opposite is face i again.
    notification.GetOppositeAxis(i ^ 1, opposite);
    EXPECT_EQ(opposite.GetOrigin(), face.GetOrigin());
  }
  // A number outside 0 to 5 leaves the caller's axis as it was.
  for (const int outside : {-1, 6}) {
    VEXMathAxis untouched({1, 2, 3}, VEXMathI, VEXMathJ, VEXMathK);
    notification.GetAxis(outside, untouched);
    notification.GetOppositeAxis(outside, untouched);
    ExpectAt(untouched.GetOrigin(), {1, 2, 3}, 1e-12);
  }
}
