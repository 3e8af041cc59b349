/*
 * Tries out the direction tool and the light source command as a person would use them. The driver
 * supplies the view and carries out drags, clicks, menu choices and entries in panels, while the
 * witness is the father of what is tested and records its notifications. Most tests begin with
 * Start or StartCommand, act at pixels computed from directions, and read the result from the tool
 * or command, the lights of the view or the widgets. The pixels rest on a middle at {400, 300},
 * with y counted downwards, so a change of the view's size or radius affects the numbers
 * throughout.
 */
#include <gtest/gtest.h>

#include "VEX3DLightSourceRep.h"
#include "VEXDlgEditor.h"
#include "VEXDlgRadioButton.h"
#include "VEXDlgSlider.h"
#include "VEXDlgSpinner.h"
#include "VEXDlgWindow.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKy3DDirectionTool.h"
#include "VEXKyLightSourceCommand.h"
#include "VEXViewer.h"
#include "VEXWitness.h"

namespace {

/// A view of 800 by 600 pixels along -Z: the sphere round its middle has a radius of 240.
class LightSourceTest : public testing::Test {
protected:
  ~LightSourceTest() override {
    const VEXEventScope act;
    // Whichever of the two was started is asked to go while the driver and the witness still
    // exist, as members are destroyed only after this body. A test that ends one itself must reset
    // its pointer.
    for (VEXCommand* started : {static_cast<VEXCommand*>(tool), static_cast<VEXCommand*>(command)})
      if (started)
        started->RequestDelayedDestruction();
  }
  void Start(const VEXMathDirection& direction) {
    const VEXEventScope act;
    tool = new VEXKy3DDirectionTool(&ear, "DirectionTool", 1);
    tool->SetDirection(direction, 0);
  }
  void StartCommand() {
    const VEXEventScope act;
    command = new VEXKyLightSourceCommand(&ear);
  }
  /// The first light of the current view.
  const VEX3DLightSourceRep& Light() const {
    // The view must have a first light, since the pointer is dereferenced. The light is looked up
    // on each call, so it belongs to the view that is current then.
    VEX3DLightSourceRep *first = nullptr, *second = nullptr;
    driver.View()->GetLightSourceReps(first, second);
    return *first;
  }
  static VEXMathDirectionf DirectionOf(const VEX3DLightSourceRep& light) {
    VEXMathPointf origin;
    VEXMathDirectionf direction;
    light.GetLocationParameters(origin, direction);
    return direction;
  }
  static void ExpectAlong(const VEXMathDirection& direction, const VEXMathDirection& expected) {
    // For unit vectors, a difference of 0.002 is about 0.1 degrees.
    EXPECT_LT((VEXMathVector(direction) - expected).Norm(), 2e-3)
        << direction.x << ' ' << direction.y << ' ' << direction.z;
  }
  /// Beside the upright: positive to the left.
  static VEXSpot At(double degrees, double radius = 240) {
    // The sine is subtracted to go left and the cosine to go up, as pixel rows count downwards.
    // At(0) is {400, 60} and At(90) is {160, 300}.
    const double angle = degrees * VEXDegreeToRadian;
    return {400 - radius * std::sin(angle), 300 - radius * std::cos(angle)};
  }
  void ExpectUpright(double degrees) {
    // Uses the same sense as At: 90 degrees stands for {-1, 0, 0}. The direction must also stay in
    // the plane of the view.
    const double angle = degrees * VEXDegreeToRadian;
    const VEXMathDirection d = tool->GetDirection(0);
    EXPECT_NEAR(d.x, -std::sin(angle), 2e-3);
    EXPECT_NEAR(d.y, std::cos(angle), 2e-3);
    EXPECT_NEAR(d.z, 0, 2e-3);
  }
  int CountHeard(const char* what) {
    int count = 0;
    // Only the end of each entry is compared; a blank at the start of `what` makes sure that a
    // whole word matches.
    for (const std::string& event : ear.Heard())
      count += event.ends_with(what);
    return count;
  }
  /// From the menu of the arrow.
  void Choose(const char* item) {
    // Needs a started tool or command; the tool goes first if there is one.
    const VEXMathDirection d = tool ? tool->GetDirection(0) : command->GetDirection(0);
    // The click lands on the arrow at 0.9 of the radius, 216 of 240 pixels: {0, 1, 0} gives {400,
    // 84}.
    driver.RightClick({400 + 216 * d.x, 300 - 216 * d.y});
    driver.Choose(item);
  }

  VEXDriver driver;
  VEXWitness ear;
  VEXKy3DDirectionTool* tool = nullptr;
  VEXKyLightSourceCommand* command = nullptr;
};

} // namespace

TEST_F(LightSourceTest, AnArcTurnsTheLightAsFarAsItIsDraggedWhereverThePartIs) {
  driver.Place(VEXMathTransformation(VEXMathLine({}, VEXMathDirection(1, 1, 0)), 40) *
               VEXMathTransformation(VEXMathVector(30, 10, 0)));
  Start(VEXMathDirection(0, 1, 0));
  // The grip is 5 degrees beside the arrow, on the arc. What counts is the angle between the two
  // ends of the drag, 30 degrees, and not where the hand ends.
  driver.Drag(At(5), At(35));
  ExpectUpright(30);
  driver.Drag(At(35), At(5), VEXNoKey, 7);
  ExpectUpright(0);
}

TEST_F(LightSourceTest, WithControlItTurnsInStepsFromWhereItStood) {
  Start(VEXMathDirection(0, 1, 0));
  // The numbers fit steps of 10 degrees: 18 dragged degrees turn it by 20, the next 3 backwards by
  // none, and the last 47 by 50, from 20 to 70.
  driver.Drag(At(5), At(23), VEXControl, 3);
  ExpectUpright(20);
  driver.Drag(At(25), At(22), VEXControl);
  ExpectUpright(20);
  driver.Drag(At(25), At(72), VEXControl, 1);
  ExpectUpright(70);
}

TEST_F(LightSourceTest, AClickOnTheArrowReversesIt) {
  Start(VEXMathDirection(0, 1, 0));
  // At a radius of 210 the click meets the arrow itself, short of its end.
  driver.Click(At(0, 210));
  ExpectUpright(180);
}

TEST_F(LightSourceTest, ALightFromBehindFollowsTheHandToo) {
  for (const VEXSpot& grip : {VEXSpot(400, 300), VEXSpot(421, 300), VEXSpot(400, 321)}) { // the arrow's end, two arcs
    // The arrow points away from the viewer, so its end appears in the middle of the view.
    Start(VEXMathDirection(0, 0, -1));
    driver.Drag(grip, {grip.pixel.x + 40., grip.pixel.y});
    const bool turns = grip.pixel.y == 300; // the other arc only leads upwards
    // A drag of 40 pixels on a radius of 240 gives x = 0.167. The z is then about -0.986, so the
    // light must still be behind.
    EXPECT_NEAR(tool->GetDirection(0).x, turns ? 40. / 240 : 0, 5e-3) << grip.pixel.x;
    EXPECT_LT(tool->GetDirection(0).z, -0.9);
    const VEXEventScope act;
    // Emptying the pointer keeps the fixture from ending the same tool again; the next round
    // starts a new one.
    std::exchange(tool, nullptr)->RequestDelayedDestruction();
  }
}

TEST_F(LightSourceTest, AboutAnAxisEachDragOnTheGroundCounts) {
  Start(VEXMathDirection(0, 1, 0));
  Choose("ZRotation");
  ear.Heard();
  driver.Drag(VEXSpot(100, 200), VEXSpot(100, 250), VEXNoKey, 3); // of 600: 30 degrees
  ExpectUpright(30);
  EXPECT_EQ(CountHeard(" VEXKyLightSourceModifyDirectionNotification"), 2); // in the middle, and in the end
  // The same drag now has no effect, since the ground turns the light only while an axis is
  // chosen.
  Choose("FreeManipulation");
  driver.Drag(VEXSpot(100, 200), VEXSpot(100, 250));
  ExpectUpright(30);
}

TEST_F(LightSourceTest, AboutAnAxisItIsTurnedOverABodyToo) {
  VEXMathGridOfPoints plate(2, 2);
  // The index gives the row by division and the column by remainder, so 0 to 3 make the corners
  // (-500, -500), (-500, 500), (500, -500) and (500, 500).
  for (int i = 0; i < 4; ++i)
    plate.SetPoint(i / 2, i % 2, {i / 2 ? 500. : -500., i % 2 ? 500. : -500., 0});
  driver.AddSurface(plate);
  Start(VEXMathDirection(0, 1, 0));
  Choose("ZRotation");
  driver.Drag(VEXSpot(100, 200), VEXSpot(100, 250), VEXNoKey, 3);
  ExpectUpright(30);
  Choose("FreeManipulation"); // the arrow still has its menu
  driver.Drag(VEXSpot(100, 200), VEXSpot(100, 250));
  ExpectUpright(30);
}

TEST_F(LightSourceTest, ALockedArcLeavesTheGroundToTheOtherOne) {
  Start(VEXMathDirection(0, 1, 0));
  driver.RightClick(At(5)); // the arc in the plane of the view
  driver.Choose("LockManipulator");
  driver.Drag(VEXSpot(100, 200), VEXSpot(100, 250));
  EXPECT_NEAR(tool->GetDirection(0).x, 0, 1e-3); // out of that plane
  // The drag again turns by 30 degrees, but about the other arc: z becomes sin 30 = 0.5 in size
  // while x stays 0. Either sign is accepted.
  EXPECT_NEAR(std::abs(tool->GetDirection(0).z), 0.5, 1e-3);
}

TEST_F(LightSourceTest, TheViewerShowsWhatThePanelsSay) {
  StartCommand();
  Choose("EditParamItem");
  driver.Push("RGBModeRdBt");
  driver.Type("DiffuseRed", "999");
  float diffuse[4];
  Light().GetColorParameters(nullptr, diffuse, nullptr);
  // 999 is beyond the 255 of a full colour part and is cut down to full intensity, 1.
  EXPECT_FLOAT_EQ(diffuse[0], 1);
  driver.Push("WhiteModeRdBt");
  driver.Slide("AmbientSld", 0.25);
  float r, g, b;
  driver.View()->GetGlobalAmbientLight(r, g, b);
  EXPECT_FLOAT_EQ(g, 0.25f);

  driver.Push("GlobalModeRdButton");
  ear.Heard();
  // Noted before the button is pushed again: if the mode were applied twice, the direction would
  // be converted twice. The product of two unit vectors is 1 only if they agree.
  const VEXMathDirection fixed = command->GetDirection(1);
  driver.Push("GlobalModeRdButton"); // it is that already
  EXPECT_NEAR(fixed * command->GetDirection(1), 1, 1e-9);
  EXPECT_EQ(Light().GetMode(), VEXGlobalLight);
}

TEST_F(LightSourceTest, TypedNumbersStayAsTheyAreUntilTheyMakeTheDirection) {
  Start(VEXMathDirection(1, 0, 0));
  Choose("EditLightDir");
  // After this entry the fields read 0, 0, 0, which is no direction; the next one makes it {0, 1,
  // 0}.
  driver.Type("XSpn", "0");
  driver.Type("YSpn", "1");
  ExpectAlong(tool->GetDirection(0), {0, 1, 0});
  driver.Type("XSpn", "0.3");
  driver.Type("YSpn", "0.4");
  driver.Type("ZSpn", "0.5");
  ExpectAlong(tool->GetDirection(0), {0.3, 0.4, 0.5});
  // The direction has length 1, so its x is 0.3 / 0.707 = 0.424, yet the field must keep the 0.3
  // that was typed.
  EXPECT_EQ(driver.Widget<VEXDlgSpinner>("XSpn")->GetText(), "0.3");
  driver.Push("MinusZDir");
  EXPECT_EQ(driver.Widget<VEXDlgSpinner>("XSpn")->GetText(), "0");
  driver.Drag({400, 300}, {520, 300}); // by half of the radius
  EXPECT_EQ(driver.Widget<VEXDlgSpinner>("XSpn")->GetText().ConvertToChar()[0], '0');
  EXPECT_NEAR(driver.Widget<VEXDlgSpinner>("XSpn")->GetValue(), 0.5, 0.01);
}

TEST_F(LightSourceTest, AnIntensityKeepsTheColourAndTheFieldsFollowIt) {
  StartCommand();
  Choose("EditParamItem");
  const auto expect = [&](const char* kind, std::array<int, 3> wanted) {
    float diffuse[4], specular[4];
    Light().GetColorParameters(nullptr, diffuse, specular);
    constexpr const char* parts[] = {"Red", "Green", "Blue"};
    for (std::size_t i = 0; i < 3; ++i) {
      // The first letter of the kind selects the colour, D for diffuse and otherwise specular.
      // Light and field are compared on the scale of 255, give or take 1.
      EXPECT_NEAR((*kind == 'D' ? diffuse : specular)[i] * 255, wanted[i], 1) << kind << parts[i];
      EXPECT_NEAR(driver.Widget<VEXDlgEditor>((std::string(kind) + parts[i]).c_str())->GetValue(), wanted[i], 1);
    }
  };
  for (const std::string kind : {"Diffuse", "Specular"}) {
    driver.Push("RGBModeRdBt");
    driver.Type((kind + "Red").c_str(), "200");
    driver.Type((kind + "Green").c_str(), "60");
    driver.Type((kind + "Blue").c_str(), "0");
    driver.Type((kind + "Red").c_str(), "abc"); // no number: the former one stays
    expect(kind.c_str(), {200, 60, 0});
    // The slider shows the mean of the largest and the smallest part: (200 + 0) / 2 = 100 of 255.
    EXPECT_NEAR(driver.Widget<VEXDlgSlider>((kind + "Sld").c_str())->GetCurrentValue(), 100. / 255, 1e-3);
    driver.Push("WhiteModeRdBt");
    // White and black have no hue of their own, so the colour must be remembered across both ends.
    for (const double end : {1., 0.})
      driver.Slide((kind + "Sld").c_str(), end);
    // 0.4 of 255 is 102, so the largest part becomes 204, and the green follows in proportion: 60
    // × 204 / 200 = 61.
    driver.Slide((kind + "Sld").c_str(), 0.4);
    expect(kind.c_str(), {204, 61, 0});
    driver.Push("RGBModeRdBt");
    // Only blue is typed; red and green must come from the scaled colour, 204 and 61, not from the
    // 200 and 60 typed before.
    driver.Type((kind + "Blue").c_str(), "10");
    expect(kind.c_str(), {204, 61, 10});
  }
}

TEST_F(LightSourceTest, ASecondLightStays) {
  VEXViewer* const view = driver.View();
  const auto make = [](float x) {
    return new VEX3DLightSourceRep(0, VEXLocalLight, VEXMathPointf(), VEXMathDirectionf(x, 0, 0), 180);
  };
  view->SetLightSourceReps(make(1), make(-1));
  const VEXEventScope act;
  // The command is a temporary, gone at the end of this statement. Neither its work on the first
  // light nor its end may remove the second one.
  VEXKyLightSourceCommand(&ear).BackToAttachedToViewpoint();
  VEX3DLightSourceRep *first = nullptr, *second = nullptr;
  view->GetLightSourceReps(first, second);
  // Stops the test here, as a missing light would be dereferenced below.
  ASSERT_TRUE(second);
  VEXMathPointf origin;
  VEXMathDirectionf direction;
  second->GetLocationParameters(origin, direction);
  EXPECT_EQ(direction.x, -1);
}

TEST_F(LightSourceTest, PanelsOutliveTheViewThatIsClosed) {
  StartCommand();
  Choose("EditLightDir");
  driver.CloseView();
  const VEXMathTransformation step(VEXMathLine({}, VEXMathDirection(1, 0, 0)), 10);
  // Computed before the button is pushed, because afterwards the command returns the new
  // direction. The button has to turn by 10 degrees about x although the view is closed.
  const VEXMathDirection turned = step * command->GetDirection(0);
  driver.Push("XPlus");
  ExpectAlong(command->GetDirection(0), turned);
  driver.Push("GlobalModeRdButton");
  EXPECT_EQ(driver.Widget<VEXDlgRadioButton>("GlobalModeRdButton")->GetState(), VEXDlgCheck);
}

TEST_F(LightSourceTest, ItGoesOnToTheNextViewAndItsLight) {
  const auto make = [](float x, float y, float z) {
    return new VEX3DLightSourceRep(0, VEXLocalLight, VEXMathPointf(), VEXMathDirectionf(x, y, z), 180);
  };
  driver.View()->SetLightSourceReps(make(0, 1, 0), nullptr);
  driver.OpenView();
  driver.View()->SetLightSourceReps(make(1, 0, 0), nullptr);
  StartCommand();
  Choose("EditLightDir");
  ExpectAlong(command->GetDirection(0), {1, 0, 0});
  // The view with the light along x goes, and the command has to take up the remaining view, whose
  // light points upwards.
  driver.CloseView();
  // The first round uses the view that is left; the second closes that one too and opens a new
  // one, so for a moment there is none.
  for (const bool isNew : {false, true}) {
    if (isNew) {
      driver.CloseView();
      driver.OpenView();
    }
    ExpectAlong(command->GetDirection(1), VEXMathDirection(VEXMathVector(DirectionOf(Light()))));
    EXPECT_NEAR(driver.Widget<VEXDlgSpinner>("YSpn")->GetValue(), command->GetDirection(0).y, 1e-3);
    driver.Push("MinusXDir");
    ExpectAlong(VEXMathDirection(VEXMathVector(DirectionOf(Light()))), {-1, 0, 0});
    const VEXMathDirection d = command->GetDirection(0);
    // Grips the arrow at its very end, on the full radius, and draws it to the top, which is {0,
    // 1, 0}.
    driver.Drag({400 + 240 * d.x, 300 - 240 * d.y}, At(0));
    ExpectAlong(VEXMathDirection(VEXMathVector(DirectionOf(Light()))), {0, 1, 0});
  }
}

TEST(LightSourceEndTest, ItMayOutliveTheApplicationWithAllItsPanels) {
  {
    VEXWitness ear;
    // Declared after the witness, so the driver and its application end first, while the command's
    // father still exists.
    VEXDriver driver;
    const VEXKyLightSourceCommand* command = nullptr;
    {
      const VEXEventScope act;
      command = new VEXKyLightSourceCommand(&ear); // it ends with its father
    }
    for (const char* panel : {"EditLightDir", "EditParamItem", "SaveDirItem"}) {
      const VEXMathDirection d = command->GetDirection(0);
      driver.RightClick({400 + 216 * d.x, 300 - 216 * d.y});
      driver.Choose(panel);
    }
  }
  { const VEXEventScope next; } // in which it goes
  EXPECT_TRUE(VEXDlgWindow::GetWindows().empty());
}
