/*
 * Tests a colour ramp with five cursors, whose values, colours and text editors are changed by
 * dragging, typing or calls. Make builds a ramp and points the driver at its viewer, At turns ramp
 * coordinates into pixels, and the other helpers read or type values. Cursors 0 and 4 are the ends
 * of the range, and a cursor between them that was taken out reads -1. A ramp fresh from Make
 * ignores the mouse; SetMinMaxValues spreads the cursors evenly and enables it.
 */
#include <gmock/gmock.h>

#include "Panel.h"
#include "VEX2DViewer.h"
#include "VEXDlgEditor.h"
#include "VEXKyColorRamp.h"
#include "VEXPixelImage.h"

namespace {

constexpr double Line = -50; // there a placed cursor has the line to its editor

struct ColorRamp : Panel {
  VEXKyColorRamp* Make(double minimum, double maximum, int keepOrder = 0, VEXKyUnitType unit = VEXKyNumberValues) {
    ramp = new VEXKyColorRamp(minimum, maximum, 0, panel, "Ramp", 0, keepOrder, unit);
    driver.In(dynamic_cast<VEX2DViewer*>(ramp->GetChildren().front()));
    return ramp;
  }
  // Pixel rows run downwards, so the height is subtracted. At(510, -50) is about (209.2, 53.2),
  // from 525 * 0.3985 and 32.5 + 52 * 0.3985.
  static VEXSpot At(double x, double y) { // the view shows x from -15 to 1039 and y = 2 in its middle
    constexpr double scale = 420 / 1054.;
    return {(x + 15) * scale, 32.5 - (y - 2) * scale};
  }
  void Drag(double x, double y, double dx, double dy) { driver.Drag(At(x, y), At(x + dx, y + dy)); }
  // Indexed by cursor, while Texts is indexed by editor; the two orders differ once a cursor has
  // passed another.
  std::vector<double> Values() const {
    std::vector<double> values(5);
    ramp->GetRampParameters(nullptr, nullptr, nullptr, values.data());
    return values;
  }
  std::vector<std::string> Texts() const {
    std::vector<std::string> texts;
    for (VEXDialog* editor : ramp->GetChildren()[1]->GetChildren())
      texts.push_back(Text(dynamic_cast<VEXDlgEditor&>(*editor).GetText()));
    return texts;
  }
  void Type(std::size_t editor, const char* text) {
    dynamic_cast<VEXDlgEditor&>(*ramp->GetChildren()[1]->GetChildren()[editor]).UserType(text);
  }
  std::vector<unsigned> Colour(double value) const {
    // Starts from 9 so that a call that writes nothing cannot pass for black.
    unsigned red = 9, green = 9, blue = 9;
    ramp->GetColor(value, red, green, blue);
    return {red, green, blue};
  }

  VEXKyColorRamp* ramp = nullptr;
};

using testing::DoubleEq;
using testing::DoubleNear;
using testing::ElementsAre;
using Colours = std::vector<unsigned>;

} // namespace

TEST_F(ColorRamp, RangesAreNeverEmptyOrReversed) {
  // An empty range is widened by 1 on both sides; reversed ends, as in the next case, are
  // exchanged.
  Make(5, 5);
  EXPECT_THAT(Values(), ElementsAre(4, 4.5, 5, 5.5, 6));
  Make(7, 2);
  EXPECT_THAT(Values(), ElementsAre(2, 3.25, 4.5, 5.75, 7));
}

TEST_F(ColorRamp, CursorsMoveOnlyWhenTheRampIsEnabled) {
  Make(0, 1);
  // The range spans 1023 units of the view, so 102.3 would move the cursor by a tenth if the ramp
  // were enabled.
  Drag(510, Line, 102.3, 0);
  EXPECT_EQ(Values()[2], 0.5);
  ramp->SetSensitivity(VEXDlgEnable);
  Drag(510, Line, 51.15, 0);
  EXPECT_NEAR(Values()[2], 0.55, 1e-6);
  ramp->SetMinMaxValues(0, 1, 0);
  Drag(510, Line, 102.3, 0);
  EXPECT_NEAR(Values()[2], 0.6, 1e-6);
  // Unlike the constructor, this call keeps an empty range: the cursors between are taken out and
  // cannot be pulled back in.
  ramp->SetMinMaxValues(3, 3, 0);
  EXPECT_THAT(Values(), ElementsAre(3, -1, -1, -1, 3));
  Drag(510, -68, 0, 25);
  EXPECT_TRUE(ramp->IsCursorDisable(2));
}

TEST_F(ColorRamp, ADraggedCursorStopsBesideAnotherOnItsOwnSide) {
  Make(0, 1)->SetMinMaxValues(0, 1, 0);
  // Aims exactly at cursor 1 on 0.25. The dragged one stops 0.000625 of the range before it, on
  // the side it came from.
  Drag(510, Line, -0.25 * 1023, 0);
  EXPECT_NEAR(Values()[2], 0.250625, 1e-6);
  Drag(765, Line, 2000, 0);
  EXPECT_NEAR(Values()[3], 0.999375, 1e-9);
  Drag(255, Line, -2000, 0);
  EXPECT_NEAR(Values()[1], 0.000625, 1e-9);
}

TEST_F(ColorRamp, ACursorTakenOutSidewaysComesBackWhereItRests) {
  Make(0, 1)->SetMinMaxValues(0, 1, 0);
  Drag(510, Line, 150, -25);
  EXPECT_THAT(Values(), ElementsAre(0, 0.25, -1, 0.75, 1));
  EXPECT_THAT(Texts(), ElementsAre("0.000", "0.250", "", "0.750", "1.000"));
  // The cursor rests below its old place at 510, not where it was dropped. Lifting it by 6 is too
  // little, by 25 is enough.
  Drag(510, -68, 0, 6);
  EXPECT_TRUE(ramp->IsCursorDisable(2));
  Drag(510, -68, 0, 25);
  // The value comes from the place of the pointer, about 0.4985, and not from the 0.5 it had
  // before.
  EXPECT_NEAR(Values()[2], 510 / 1023., 1e-6);
}

/// Whoever passes another cursor exchanges editors with it.
TEST_F(ColorRamp, EditorsShowTheValuesInTheirOrder) {
  Make(0, 1)->SetMinMaxValues(0, 1, 0);
  // 0.25 + 0.35 = 0.6 lies past cursor 2 at 0.5. Cursor 1 then has the third editor, so typing
  // there changes Values()[1].
  Drag(255, Line, 0.35 * 1023, 0);
  EXPECT_THAT(Texts(), ElementsAre("0.000", "0.500", "0.600", "0.750", "1.000"));
  Type(2, "0.7");
  EXPECT_THAT(Values(), ElementsAre(0, DoubleNear(0.7, 1e-9), 0.5, 0.75, 1));
}

TEST_F(ColorRamp, TypedValues) {
  // Each case starts from 0, 2.5, 5, 7.5, 10. With keepOrder 0 cursor 1 may pass its neighbour and
  // go to 6. 99 is cut to 9.99375, which is 0.000625 of the range before the end. Editors 0 and 4
  // move the ends themselves.
  const struct {
    const char* text;
    std::size_t editor;
    int keepOrder;
    std::vector<double> values;
  } cases[] = {
      {"3", 1, 0, {0, 3, 5, 7.5, 10}},        {"6", 1, 0, {0, 6, 5, 7.5, 10}},
      {"6", 1, 1, {0, 2.5, 5, 7.5, 10}},                                         // not past its neighbour
      {"-1", 1, 0, {0, -1, 5, 7.5, 10}},                                         // taken out
      {"99", 3, 0, {0, 2.5, 5, 9.99375, 10}}, {"5", 1, 0, {0, 2.5, 5, 7.5, 10}}, // on another one
      {"high", 1, 0, {0, 2.5, 5, 7.5, 10}},   {"2", 0, 0, {2, 2.5, 5, 7.5, 10}},
      {"2.5", 0, 0, {0, 2.5, 5, 7.5, 10}}, // too near to the next one
      {"-2", 0, 1, {0, 2.5, 5, 7.5, 10}},  // outside the given range
      {"8", 4, 1, {0, 2.5, 5, 7.5, 8}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.text);
    Make(0, 10, c.keepOrder)->SetMinMaxValues(0, 10, 0);
    // Drops what came before, so the notice checked below stems from the typing; it comes even
    // where the text is refused.
    witness.Heard();
    Type(c.editor, c.text);
    EXPECT_THAT(Values(), testing::Pointwise(DoubleNear(1e-9), c.values));
    EXPECT_THAT(witness.Heard(), testing::Contains("Ramp VEXKyCRModifNotif"));
  }
}

TEST_F(ColorRamp, ATypedNumberKeepsAllItsDigits) {
  Make(-200, 200)->SetMinMaxValues(-200, 200, 0);
  Type(1, "-123.456");
  EXPECT_NEAR(Values()[1], -123.456, 1e-9);
}

TEST_F(ColorRamp, TheRangeShrinksFreelyWithoutCursorsBetween) {
  Make(0, 10);
  for (const int cursor : {1, 2, 3})
    ramp->SetCursorDisable(cursor, 0);
  ramp->SetCursorPosition(0, 2, 0);
  // 1 would lie below the lower end, which is now 2, so the upper end stays at 10.
  ramp->SetCursorPosition(4, 1, 0);
  EXPECT_THAT(Values(), ElementsAre(2, -1, -1, -1, 10));
}

TEST_F(ColorRamp, MinusOneIsAValueWhereItLiesInTheRange) {
  Make(0, 1);
  // In the first set -1 lies within -2 to 2 and is a plain value; in the second it lies below 0
  // and takes the cursor out.
  const double inside[] = {-2, -1, 0, 1, 2}, outside[] = {0, -1, 1, 2, 4}, empty[] = {3, 3, 3, 3, 3};
  ramp->SetAllCursorsPosition(inside);
  EXPECT_THAT(Values(), ElementsAre(-2, -1, 0, 1, 2));
  EXPECT_FALSE(ramp->IsCursorDisable(1));
  ramp->SetAllCursorsPosition(outside);
  EXPECT_TRUE(ramp->IsCursorDisable(1));
  EXPECT_THAT(Values(), ElementsAre(0, -1, 1, 2, 4));
  ramp->SetAllCursorsPosition(empty);
  EXPECT_THAT(Values(), ElementsAre(3, -1, -1, -1, 3));

  ramp->SetMinMaxValues(-2, 2, 0);
  ramp->EnableNegativeValue();
  Type(1, "-1");
  EXPECT_FALSE(ramp->IsCursorDisable(1));
  // The typed -1 lands 0.00002 beside itself, which keeps it apart from the mark of a cursor taken
  // out.
  EXPECT_NEAR(Values()[1], -1.00002, 1e-9);
}

TEST_F(ColorRamp, LengthsAreShownAndTypedInTheUsersUnit) {
  VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
  Make(0, 40, 0, VEXKyLengthValues)->SetMinMaxValues(0, 40, 0);
  // The values stay in millimetres: 10 is shown as 1.000, and 1.5 typed becomes 15.
  EXPECT_EQ(Texts()[1], "1.000");
  Type(1, "1.5");
  EXPECT_NEAR(Values()[1], 15, 1e-9);
  // None of these formats takes just one floating number, so the one in use stays.
  for (const char* foul : {"%d", "%s", "%*f", "%f%f", "none"})
    ramp->SetPrecision(foul);
  EXPECT_EQ(Texts()[1], "1.500");
  ramp->SetPrecision("%.1f");
  EXPECT_EQ(Texts()[1], "1.5");
  ramp->SetCursorPosition(1, 12.3, 0);
  // 12.3 is shown as 1.2; reading that text back would turn the value into 12.
  Type(1, "1.2"); // Enter on what is shown
  EXPECT_NEAR(Values()[1], 12.3, 1e-9);
  ramp->SetMinMaxValues(-40, 40, 0);
  ramp->EnableNegativeValue();
  Type(1, "-0.1");
  EXPECT_NEAR(Values()[1], -1, 1e-4) << "of millimetres";
  EXPECT_FALSE(ramp->IsCursorDisable(1));
}

TEST_F(ColorRamp, ColoursBetweenTheCursors) {
  Make(0, 4);
  // The cursors at 0 to 4 are red, yellow, green, cyan and blue. Type 0 blends, 1 takes the cursor
  // below, 2 the nearest one, with a tie going below, and 3 the one above. Outside the range, or
  // with type 4, the result is black.
  const struct {
    int interpolation;
    double value;
    Colours colour;
  } cases[] = {{0, 0.5, {255, 127, 0}}, {1, 0.6, {255, 0, 0}},  {2, 0.5, {255, 0, 0}}, {2, 0.6, {255, 255, 0}},
               {3, 0.4, {255, 255, 0}}, {0, 4, {0, 0, 255}},    {0, 4.1, {0, 0, 0}},   {0, -0.1, {0, 0, 0}},
               {4, 1, {0, 0, 0}},       {0, 2.5, {0, 255, 127}}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.interpolation << " at " << c.value);
    ramp->SetInterpolationType(c.interpolation, 0);
    EXPECT_EQ(Colour(c.value), c.colour);
  }
  ramp->SetInterpolationType(0, 0);
  // Without yellow, 1 is halfway between red at 0 and green at 2, so both give 127.
  ramp->SetCursorDisable(1, 0);
  EXPECT_EQ(Colour(1), (Colours{127, 127, 0}));

  VEXPixelImage* made = nullptr;
  ramp->GetPixelImage(made, 3);
  const auto image = VEXVar<VEXPixelImage>::Take(made);
  EXPECT_THAT(image->GetPixels(), ElementsAre(255, 0, 0, 0, 255, 0, 0, 0, 255));
  ramp->GetPixelImage(made, 1);
  EXPECT_THAT(made->GetPixels(), ElementsAre(255, 0, 0));
}

TEST_F(ColorRamp, TheLastChangeGoesBackAndForth) {
  Make(0, 1)->SetMinMaxValues(0, 1, 0);
  ramp->Undo();
  EXPECT_TRUE(witness.Heard().empty());
  Drag(510, Line, 102.3, 0);
  // One change is remembered: the second Undo or Redo in a row does nothing.
  for (int i = 0; i < 2; ++i) {
    ramp->Undo();
    ramp->Undo();
    EXPECT_EQ(Values()[2], 0.5);
    ramp->Redo();
    ramp->Redo();
    EXPECT_NEAR(Values()[2], 0.6, 1e-6);
  }
  ramp->SetCursorColor(0, 1, 2, 3, 0);
  // Puts the cursors back but keeps the colour, and is itself a change that Undo takes back.
  ramp->Reset();
  EXPECT_EQ(Values()[2], 0.5);
  EXPECT_EQ(Colour(0), (Colours{1, 2, 3}));
  ramp->Undo();
  EXPECT_NEAR(Values()[2], 0.6, 1e-6);
}

TEST_F(ColorRamp, ADoubleClickChoosesTheColourOfACursor) {
  Make(0, 1)->SetMinMaxValues(0, 1, 0);
  driver.DoubleClick(At(510, Line));
  driver.Pick(10, 20, 30);
  driver.Apply("Color_Chooser");
  EXPECT_EQ(Colour(0.5), (Colours{10, 20, 30}));
  // Apply took the first colour and left the chooser open; closing it drops this second pick.
  driver.Pick(1, 1, 1);
  driver.Close("Color_Chooser");
  EXPECT_EQ(Colour(0.5), (Colours{10, 20, 30}));
  driver.DoubleClick(At(0, Line));
  driver.Pick(40, 50, 60);
  driver.OK("Color_Chooser");
  EXPECT_EQ(Colour(0), (Colours{40, 50, 60}));
  ramp->Undo();
  EXPECT_EQ(Colour(0), (Colours{255, 0, 0}));

  driver.DoubleClick(At(0, Line));
  // Takes the open chooser away too, so there is no window left in which to press OK.
  ramp->CleanDependancies();
  EXPECT_THROW(driver.OK("Color_Chooser"), std::runtime_error);
  EXPECT_THAT(Values(), ElementsAre(0, 0.25, 0.5, 0.75, 1));
}
