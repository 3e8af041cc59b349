/*
 * Exercises a manipulator that slides along a line and shows its signed distance from an origin as
 * text. The tests set the value by call, drag, panel or arrow, then compare the value, the
 * position and the text drawn in the view. The length unit is a global setting, so tests that
 * change it put millimetres back before they end. The last test runs without a part or a hand.
 */
#include "PointHand.h"
#include "VEXDlgSpinner.h"
#include "VEXDlgWindow.h"
#include "VEXKyDistanceManipulator.h"
#include "VEXPqxSettings.h"
#include "VEXViewer.h"

namespace {

struct Distance : PointHand {
  explicit Distance(const VEXMathTransformation& placement = {}) : PointHand(placement), placement(placement) {
    VEXString suffix("OfTest");
    distance = new VEXKyDistanceManipulator(&ear, suffix);
  }
  VEXMathPoint At() const { return static_cast<VEXKyPointTranslator*>(distance)->GetPosition(); }
  void Edit() {
    hand.RightClick(At());
    hand.Choose("PointTranslatorItem0");
  }
  /// The text beside its point, empty when there is none.
  std::string Text() {
    // Subtracting the placed origin leaves only the turned offset, which is laid out from pixel
    // (400, 300) at one pixel per millimetre. Pixel y runs downwards, hence the minus. The depth
    // is copied from the item, so it does not count in the 60 pixels allowed.
    const VEXMathVector way = placement * At() - placement * VEXMathO;
    std::string found;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (!item.text.IsEmpty()) {
        found += item.text.ConvertToChar();
        EXPECT_LT(item.pixels[0].DistanceTo({400 + way.x, 300 - way.y, item.pixels[0].z}), 60);
      }
    return found;
  }
  // Looks through all open windows, so a second panel opened by mistake would be counted too.
  static int CountPanels() {
    const auto windows = VEXDlgWindow::GetWindows();
    return static_cast<int>(std::ranges::count_if(windows, [](auto* w) { return w->GetName() == "EditorDlg"; }));
  }
  VEXMathTransformation placement;
  VEXKyDistanceManipulator* distance;
};

} // namespace

TEST(DistanceTest, ItSlidesToBothSidesOfItsOriginAndReadsItsWay) {
  for (const VEXMathTransformation& placement : placements) {
    Distance s(placement);
    s.distance->SetValue(50);
    ExpectAt(s.At(), {50, 0, 0}, 1e-9);
    // Only the part of the way along the line counts: x becomes 82.5 and the 35 sideways is
    // dropped.
    s.hand.Drag({50, 0, 0}, {82.5, 35, 0});
    EXPECT_NEAR(s.distance->GetValue(), 82.5, 0.01);
    EXPECT_EQ(s.Text().substr(0, 4), "82.5");
    s.hand.Drag(s.At(), {-30, 0, 0});
    EXPECT_NEAR(s.distance->GetValue(), -30, 0.01);
    // The hand covers 16 mm, from -6 to 10, but with Shift the value goes up by just 1, from -30
    // to -29.
    s.hand.Drag(s.At() + VEXMathVector(24, 0, 0), {10, 0, 0}, VEXShift); // a step, not a leap along an endless line
    EXPECT_NEAR(s.distance->GetValue(), -29, 0.01);
    VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
    // The value stays in millimetres whatever the unit; only the text is converted, 75 to 7.5 cm.
    s.distance->SetValue(75);
    EXPECT_EQ(s.Text().substr(0, 3), "7.5");
    VEXPqxSettings::SetCurrentUnit("LENGTH", "mm");
  }
}

TEST(DistanceTest, ItIsTakenByItsTextToo) {
  for (const VEXMathTransformation& placement : placements) {
    Distance s(placement);
    s.distance->SetValue(50);
    const VEXMathVector along = placement * VEXMathI;
    for (const VEXDrawnItem& item : s.hand.View()->GetCore()->GetDrawnItems())
      if (!item.text.IsEmpty()) {
        const double x = item.pixels[0].x + 3, y = item.pixels[0].y;
        // The grip is 3 pixels inside the text. Moving 30 pixels along the placed direction takes
        // 50 to 80, and leaving the loop keeps a further text from adding another 30.
        s.hand.Drag({x, y}, {x + 30 * along.x, y - 30 * along.y});
        break;
      }
    EXPECT_NEAR(s.distance->GetValue(), 80, 0.01);
  }
}

TEST(DistanceTest, ItStaysWhenOriginAndDirectionChange) {
  Distance s;
  s.distance->SetValue(-3);
  const int objects = s.hand.Factory()->GetNumberOfObjects();
  s.distance->SetOrigin({10, 20, 5});
  ExpectAt(s.At(), {7, 20, 5}, 1e-9);
  // The length of the direction does not scale the value: -3 from y = 20 gives 17, not 14.
  s.distance->SetDirection({0, 2, 0});
  ExpectAt(s.At(), {10, 17, 5}, 1e-9);
  s.hand.Drag(s.At(), {30, 60, 5});
  ExpectAt(s.At(), {10, 60, 5});
  // A null direction is taken as x. The last drag left the value at 40, so the point goes to 10 +
  // 40 = 50.
  s.distance->SetDirection({0, 0, 0});
  ExpectAt(s.At(), {50, 20, 5});
  // Neither NaN nor a huge number may change the value or the origin.
  for (const double bad : {std::nan(""), 1e12})
    s.distance->SetValue(bad), s.distance->SetOrigin({bad, 0, 0});
  ExpectAt(s.At(), {50, 20, 5});
  // Changing origin and direction must not pile up objects in the factory; cleaning then takes
  // away exactly one.
  EXPECT_EQ(s.hand.Factory()->GetNumberOfObjects(), objects);
  s.distance->CleanDependencies();
  EXPECT_EQ(s.hand.Factory()->GetNumberOfObjects(), objects - 1);
}

TEST(DistanceTest, ItIsTypedInOnePanelWhichFollowsTheHand) {
  Distance s;
  s.distance->SetValue(50);
  s.Edit();
  s.Edit();
  EXPECT_EQ(Distance::CountPanels(), 1);
  s.Heard();
  s.hand.Type("DistanceSpn", "120");
  EXPECT_EQ(s.distance->GetValue(), 120);
  // A typed value is told as a single move, without the begin and end that go with a drag.
  EXPECT_EQ(s.Heard(), std::vector{moves});
  s.hand.Drag({120, 0, 0}, {-40, 0, 0}); // which the panel cannot show
  EXPECT_NEAR(s.distance->GetValue(), -40, 0.01);
  s.hand.Cancel();
  EXPECT_EQ(Distance::CountPanels(), 0);
  s.Edit();
  s.distance->CleanDependencies();
  // A second cleaning finds the panel closed already and must change nothing.
  s.distance->CleanDependencies();
  EXPECT_EQ(Distance::CountPanels(), 0);
}

TEST(DistanceTest, ItsPanelShowsWhatItsOwnerSets) {
  Distance s;
  VEXPqxSettings::SetCurrentUnit("LENGTH", "in");
  s.distance->SetValue(101.6);
  s.Edit();
  // The open panel has to follow a value set by call: 25.4 mm reads as 1in.
  s.distance->SetValue(25.4);
  EXPECT_EQ(s.hand.Widget<VEXDlgSpinner>("DistanceSpn")->GetText(), "1in");
  s.hand.Arrow("DistanceSpn", 1);
  // One arrow step adds 1 mm even while inches are shown.
  EXPECT_NEAR(s.distance->GetValue(), 26.4, 1e-9);
  VEXPqxSettings::SetCurrentUnit("LENGTH", "mm");
}

TEST(DistanceTest, ItsTextFollowsThePanelOfAnotherPoint) {
  Distance s;
  s.distance->SetValue(50);
  VEXString suffix("OfTest");
  auto* other = new VEXKyPointTranslator(&s.ear, suffix, VEXSymbolType(5), 1, 0);
  other->Set(VEXMathPoint(-100, 100, 0), &VEXMathI, &VEXMathJ, nullptr, nullptr, 1);
  s.hand.RightClick({-100, 100, 0});
  s.hand.Choose("PointTranslatorItem0");
  // Passing over the distance hands it the panel that was opened for the other point, so what is
  // typed next goes to the distance.
  s.hand.Move({50, 0, 0});
  s.hand.Type("SpinnerX", "0.5"); // half of a line that runs both ways
  EXPECT_NEAR(s.distance->GetValue(), 0, 1e-6);
  EXPECT_EQ(s.Text().substr(0, 1), "0");
}

TEST(DistanceTest, ItsTextHidesWithIt) {
  Distance s;
  s.distance->SetValue(50);
  EXPECT_EQ(s.Text().substr(0, 2), "50");
  s.distance->SetShowMode(0);
  EXPECT_EQ(s.Text(), "");
  // A new value must not bring the hidden text back; it appears once the manipulator is shown
  // again.
  s.distance->SetValue(60);
  EXPECT_EQ(s.Text(), "");
  s.distance->SetShowMode(1);
  EXPECT_EQ(s.Text().substr(0, 2), "60");
  s.distance->Disable(nullptr, nullptr);
  EXPECT_EQ(s.Text(), "");
  s.distance->SetShowMode(1, 0x10, 1, 1); // by force
  EXPECT_EQ(s.Text().substr(0, 2), "60");
}

TEST(DistanceTest, ItWorksWithoutAPart) {
  VEXWitness ear;
  VEXString suffix;
  auto* distance = new VEXKyDistanceManipulator(&ear, suffix);
  distance->SetOrigin({0, 0, 10});
  // Again the length 3 is ignored, so -4 leads to y = -4 and not -12.
  distance->SetDirection({0, 3, 0});
  distance->SetValue(-4);
  EXPECT_NEAR(distance->GetValue(), -4, 1e-9);
  ExpectAt(static_cast<VEXKyPointTranslator*>(distance)->GetPosition(), {0, -4, 10}, 1e-9);
}
