/*
 * Tests how handles are placed, dragged and hovered in a part that may be shown moved and turned.
 * A Part scene joins the driver that plays the mouse with a witness that serves as father of the
 * handles. The tests give positions in part coordinates and compare what a handle reports with
 * what its base class holds in the scene. Others follow the styles object that may be attached to
 * a handle, and which handle of a chain was last under the mouse.
 */
#include "Placement.h"
#include "VEXDriver.h"
#include "VEXKy3DManipulator.h"
#include "VEXKy3DPointRep.h"
#include "VEXKy3DStyleManipulator.h"
#include "VEXKy3DVisuHandle.h"
#include "VEXWitness.h"

namespace {

using Geometry = VEXManipulationGeometry;

struct Part {
  explicit Part(const VEXMathTransformation& placement = {}) {
    hand.Place(placement);
    hand.Scale(1);
    hand.Centre({0, 0, 0});
  }
  // Only a handle directly under the witness is put into the ISO; one with another handle as
  // father is left out of it. With inPart 1 positions are given in the part, with 0 in the scene.
  VEXKy3DVisuHandle* AddHandle(Geometry::ManipulationStyle style, int inPart, VEXManipulator* styles = nullptr,
                               VEXCommand* father = nullptr) {
    auto* rep = new VEXKy3DPointRep(VEXMathPoint(), VEXSymbolType(5), 10);
    auto* handle = new VEXKy3DVisuHandle(father ? father : &ear, "Handle", 1, 1, 1, rep, style, inPart, styles);
    if (!father)
      hand.Editor()->GetISO()->AddElement(handle);
    return handle;
  }
  VEXDriver hand;
  VEXWitness ear;
};

VEXMathAxis At(const VEXMathPoint& origin) { return {origin, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}; }

} // namespace

TEST(HandleTest, ItIsPlacedAndLedInThePartWhereverThatIsShown) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    Part part(placement);
    VEXKy3DVisuHandle* handle = part.AddHandle(Geometry::InPlane, 1);
    handle->SetPosition(At({10, 20, 0}), 1);
    handle->SetTranslationPlane(VEXMathPlane(), 1);
    part.hand.Drag({10, 20, 0}, {40, 35, 0});
    ExpectNear(handle->GetPosition().GetOrigin(), {40, 35, 0}, 0.01);
    // The qualified call goes past the override and reads the base class, which holds the scene
    // position: the part's (40, 35, 0) moved by the placement.
    ExpectNear(handle->VEX3DVisuHandle::GetPosition().GetOrigin(), placement * VEXMathPoint(40, 35, 0), 0.01);
    part.hand.Move({40, 35, 0}); // where it is seen
    EXPECT_EQ(handle->GetCurrentHandle(), handle);
    EXPECT_NE(handle->GetCurrentRep(), nullptr);
    handle->UnreferenceCurrentRep();
    EXPECT_EQ(handle->GetCurrentRep(), nullptr);

    handle->SetTranslationDirection({0, 1, 0}, 1);
    const VEXMathDirection inScene = placement * VEXMathDirection(0, 1, 0);
    // The argument picks the frame of the answer: 0 for the scene, 1 for the part.
    EXPECT_LT((handle->GetTranslationDirection(0) - inScene).Norm(), 1e-9);
    EXPECT_LT((handle->GetTranslationDirection(1) - VEXMathVector(0, 1, 0)).Norm(), 1e-9);
    handle->SetTranslationPlane(VEXMathPlane({1, 2, 3}, VEXMathDirection(0, 1, 0), VEXMathDirection(0, 0, 1)), 1);
    // From the origin (1, 2, 3), one step along Y and one along Z lead to (1, 3, 4).
    ExpectNear(handle->GetTranslationPlane(0).EvalPoint(1, 1), placement * VEXMathPoint(1, 3, 4));
    ExpectNear(handle->GetTranslationPlane(1).EvalPoint(1, 1), {1, 3, 4});
  }
}

TEST(HandleTest, WithoutThePartItStaysInTheScene) {
  Part part(ShownTurned());
  VEXKy3DVisuHandle* handle = part.AddHandle(Geometry::InPlane, 0);
  handle->SetPosition(At({1, 2, 3}), 1);
  ExpectNear(handle->GetPosition().GetOrigin(), {1, 2, 3});
  ExpectNear(handle->VEX3DVisuHandle::GetPosition().GetOrigin(), {1, 2, 3});
  EXPECT_TRUE(handle->GetRep()->GetMatrix().IsIdentity());

  VEXKy3DManipulator manipulator(&part.ear, "Manipulator", nullptr, Geometry::InPlane, Geometry::NoManipulation);
  // The manipulator gets no flag for the part, yet its own position is in the part and that of its
  // base class in the scene.
  manipulator.SetPosition(At({1, 2, 3}));
  ExpectNear(manipulator.GetPosition().GetOrigin(), {1, 2, 3});
  ExpectNear(manipulator.VEX3DManipulator::GetPosition().GetOrigin(), ShownTurned() * VEXMathPoint(1, 2, 3));
}

TEST(HandleTest, StylesThatHaveEndedCountAsNone) {
  Part part;
  VEXCommand owner;
  auto* styles = new VEXKy3DStyleManipulator(&owner, "Styles", nullptr, Geometry::AboutLine, Geometry::AboutLine);
  VEXKy3DVisuHandle* handle = part.AddHandle(Geometry::InPlane, 1, styles);
  handle->SetPosition(At({10, 20, 0}), 1);
  handle->SetTranslationPlane(VEXMathPlane(), 1);
  // These styles turn about a line, while the handle's own style moves in a plane. The drag below
  // can reach (40, 35, 0) only if the ended styles are passed over.
  styles->RequestDelayedDestruction();
  part.hand.Drag({10, 20, 0}, {40, 35, 0});
  ExpectNear(handle->GetPosition().GetOrigin(), {40, 35, 0}, 0.01);
  EXPECT_EQ(handle->GetManipulator(), nullptr);
}

TEST(HandleTest, ItIsSwitchedOffAndWakesUpWithItsFirstStyle) {
  Part part;
  VEXCommand owner;
  auto* styles = new VEXKy3DStyleManipulator(&owner, "Styles", nullptr, Geometry::InPlane, Geometry::AboutLine);
  VEXKy3DVisuHandle* handle = part.AddHandle(Geometry::NoManipulation, 1, styles);
  const auto expectStyles = [&](int first, int second) {
    Geometry::ManipulationStyle one, two;
    EXPECT_EQ(styles->GetStyles(one, two), S_OK);
    EXPECT_EQ(one, first);
    EXPECT_EQ(two, second);
    EXPECT_EQ(handle->GetSecondStyle(two), S_OK);
    EXPECT_EQ(two, second);
  };
  expectStyles(Geometry::InPlane, Geometry::AboutLine);
  EXPECT_EQ(handle->Desactivate(), S_OK);
  expectStyles(0, 0);
  // A style set while switched off is kept but not yet in force. Activate then brings back the
  // first one alone, so the second stays 0 until SetStyle is called again.
  EXPECT_EQ(handle->SetStyle(Geometry::AlongDirection, Geometry::InPlane), S_OK);
  expectStyles(0, 0);
  EXPECT_EQ(handle->Activate(), S_OK);
  expectStyles(Geometry::AlongDirection, 0);
  EXPECT_EQ(handle->SetStyle(Geometry::InPlane, Geometry::AboutPoint), S_OK);
  expectStyles(Geometry::InPlane, Geometry::AboutPoint);
  Geometry::ManipulationStyle first;
  EXPECT_EQ(handle->GetFirstStyle(first), S_OK);
  EXPECT_EQ(first, Geometry::InPlane);

  // With no styles object to ask or change, each of these calls has to fail.
  VEXKy3DVisuHandle* plain = part.AddHandle(Geometry::InPlane, 1);
  EXPECT_EQ(plain->Activate(), E_FAIL);
  EXPECT_EQ(plain->Desactivate(), E_FAIL);
  EXPECT_EQ(plain->SetStyle(first, first), E_FAIL);
  EXPECT_EQ(plain->GetFirstStyle(first), E_FAIL);
}

TEST(HandleTest, ItKnowsWhichOfItsChainWasMeant) {
  Part part;
  VEXKy3DVisuHandle* main = part.AddHandle(Geometry::InPlane, 1);
  VEXKy3DVisuHandle* inner = part.AddHandle(Geometry::InPlane, 1, nullptr, main);
  main->SetPosition(At({0, 0, 0}), 1);
  inner->SetPosition(At({100, 0, 0}), 1);
  part.hand.Move({0, 0, 0});
  EXPECT_EQ(main->GetCurrentHandle(), main);
  VEX3DRep* own = main->GetCurrentRep();
  EXPECT_NE(own, nullptr);
  // The inner handle has the main one as its father, so the main one is told of the hover and
  // names the inner one as current.
  part.hand.Move({100, 0, 0});
  EXPECT_EQ(main->GetCurrentHandle(), inner);
  EXPECT_EQ(main->GetCurrentRep(), own) << "a part of it changes nothing";

  // A sender that is no handle clears the current one. The calls with a null sender and a null
  // notification have no expectation after them: they only have to return.
  VEXCommand stranger;
  VEXMove move;
  main->InterpretNotification(&stranger, &move, nullptr);
  EXPECT_EQ(main->GetCurrentHandle(), nullptr);
  main->InterpretNotification(nullptr, &move, nullptr);
  main->InterpretNotification(&stranger, nullptr, nullptr);
}
