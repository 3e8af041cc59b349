/*
 * Tests the colour slider, and the colour frames with the editor panel they open. The slider tests
 * send mouse events straight to its flat viewer and read back its value and notices. The frame
 * tests click a swatch, pick in the panel and compare the swatch's colour, packed as red, green,
 * blue and alpha from the highest byte down.
 */
#include "Panel.h"
#include "VEX2DRep.h"
#include "VEX2DViewer.h"
#include "VEXEventScope.h"
#include "VEXKyColorSlider.h"
#include "VEXKyDlgColorFrame.h"
#include "VEXManipulator.h"
#include "VEXVisColorEditorPanel.h"

namespace {

VEX2DViewer* ViewerOf(const VEXDialog* widget) { return dynamic_cast<VEX2DViewer*>(widget->GetChildren().at(0)); }

/// The colour that a pixel of a flat view shows; 0 where nothing is drawn.
unsigned ColorAt(VEXDialog* widget, float x, float y) {
  unsigned found = 0;
  // Each pick overwrites the one before, so the last in the list decides.
  for (const VEXPick& pick : ViewerOf(widget)->Pick(x, y)) {
    unsigned r, g, b, a;
    pick.reps.back()->GetColorRGBA(r, g, b, a);
    found = r << 24 | g << 16 | b << 8 | a;
  }
  return found;
}

struct ColorSlider : Panel {
  /// A track of 100 pixels with 10 steps: values stand 10 pixels apart, from 6 on.
  ColorSlider() : slider(new VEXKyColorSlider(panel, "Hue", 107, 20)) { slider->SetMinMaxStep(0, 10, 1); }

  double Set(double value, int notify = 0) {
    slider->SetValue(value, notify);
    return slider->GetValue();
  }
  /// What the owner hears of a drag through these places: d while it lasts, m at its end.
  std::string Drag(const std::vector<float>& through) {
    witness.Heard();
    VEX2DViewer* viewer = ViewerOf(slider);
    // 1 presses, 0 moves and 2 releases; the first move goes to the very place of the press.
    viewer->UserMouse(1, through.front(), 10, 0);
    for (const float x : through)
      viewer->UserMouse(0, x, 10, 0);
    viewer->UserMouse(2, through.back(), 10, 0);
    return Told();
  }
  std::string Told() {
    // The prefix looked for below has 16 characters, so event[16] is the first letter after it: D
    // means the drag goes on, anything else counts as its end.
    std::string told;
    for (const std::string& event : witness.Heard())
      if (event.starts_with("Hue VEXDlgSlider"))
        told += event[16] == 'D' ? 'd' : 'm';
    return told;
  }
  VEXKyColorSlider* slider;
};

struct Picture : VEX2DRep {
  // Refers to a flag of the test, which must outlive the picture because the destructor writes to
  // it.
  bool& gone;
  explicit Picture(bool& gone) : gone(gone) {}
  ~Picture() override { gone = true; }
};

} // namespace

TEST_F(ColorSlider, AValueTakesTheNearestStepOfTheNewestRange) {
  EXPECT_EQ(Set(4.6), 5);
  EXPECT_EQ(Set(4.5), 4); // half a step rounds down
  EXPECT_EQ(Set(99, 1), 10);
  EXPECT_EQ(Set(10, 1), 10); // nothing new, nothing told
  EXPECT_EQ(Set(std::nan("")), 10);
  EXPECT_EQ(Told(), "m");
  // A step of 0 and reversed ends are both refused, so 6.4 is still rounded in the range 0 to 10
  // with step 1.
  slider->SetMinMaxStep(0, 10, 0);
  slider->SetMinMaxStep(4, 2, 1);
  EXPECT_EQ(Set(6.4), 6);
  slider->SetMinMaxStep(0, 6, 4);
  // 6 is one and a half steps of 4, and the half rounds down to 4. The 7 below is nearer to 8,
  // which is cut to the end at 6.
  EXPECT_EQ(Set(6, 1), 4);
  EXPECT_EQ(Told(), "m");
  EXPECT_EQ(Set(7), 6); // the end lies beyond the last whole step
}

TEST_F(ColorSlider, ADragTellsEachNewValueAndItsEnd) {
  Set(5);
  // Value v stands at 6 + 10 * v. Starting from 5 at 56, 62 means 5.6 and gives 6, and 82 means
  // 7.6 and gives 8; the other places change nothing.
  EXPECT_EQ(Drag({56, 57, 62, 63, 82, 83}), "ddm");
  EXPECT_EQ(slider->GetValue(), 8);
  EXPECT_EQ(Drag({86, 300}), "dm");
  EXPECT_EQ(slider->GetValue(), 10);
  EXPECT_EQ(Drag({106, 70, 76}), "ddm"); // released where the knob has moved to
  EXPECT_EQ(slider->GetValue(), 7);
  // 79 means 7.3, which is still 7, so neither a new value nor an end is told.
  EXPECT_EQ(Drag({76, 79, 76}), ""); // released where it was taken
}

TEST_F(ColorSlider, ARampRunsInBandsThroughAllColours) {
  slider->SetHueBackground(1, 0.5F);
  std::vector<unsigned> bands; // red, green, blue
  for (const VEXDrawnItem& item : ViewerOf(slider)->GetDrawnItems())
    if (item.image)
      for (std::size_t column = 0; column < 107; ++column) {
        const unsigned char* pixel = &item.image->GetPixels()[column * 3];
        const unsigned color = pixel[0] << 16 | pixel[1] << 8 | pixel[2];
        // Neighbouring pixels of one colour count as one band, so the first row shrinks to its
        // changes of colour.
        if (bands.empty() || bands.back() != color)
          bands.push_back(color);
      }
  ASSERT_EQ(bands.size(), 12U); // eleven hues and the white end
  EXPECT_EQ(bands.front(), 0xFF0000U);
  // Band 5 belongs to value 5 of 0 to 10, halfway round the hues from red, which is cyan.
  EXPECT_EQ(bands[5], 0x00FFFFU);
  EXPECT_EQ(bands.back(), 0xFFFFFFU);
}

TEST_F(ColorSlider, OnlyBackgroundsOfItsOwnEndWithTheirUse) {
  bool owned = false, borrowed = false;
  auto* lent = new Picture(borrowed);
  {
    const VEXEventScope event;
    // With 1 the slider takes the picture over, with 0 it only borrows it; that is why the test
    // destroys lent itself at the end.
    slider->SetBackgroundRep(new Picture(owned), 1);
    slider->SetBackgroundRep(lent, 0);
    slider->SetLumBackground(0, 1);
    slider->SetBackgroundRep(nullptr, 0);
  }
  EXPECT_TRUE(owned);
  EXPECT_FALSE(borrowed);
  const VEXEventScope event;
  lent->Destroy();
}

TEST_F(Panel, OnlyTheColourClickedLastIsBeingChanged) {
  const auto click = [&](const char* name) {
    auto* swatch = new VEXKyDlgColorFrame(panel, name, 1, 20, 20);
    driver.In(ViewerOf(swatch));
    driver.Click({10, 10});
    return swatch;
  };
  const VEXKyDlgColorFrame *first = click("First"), *second = click("Second");
  driver.Widget<VEXVisColorEditorPanel>("ColorEditor")->UserPick(0, 0, 1);
  driver.OK("ColorEditor");
  // One panel served both swatches and the first OK closed it, so a second OK finds none.
  EXPECT_THROW(driver.OK("ColorEditor"), std::runtime_error);
  unsigned colors[2];
  first->GetColor(colors[0]);
  second->GetColor(colors[1]);
  EXPECT_EQ(colors[0], 0xFF0000FFU);
  EXPECT_EQ(colors[1], 0x0000FFFFU);
}

TEST_F(Panel, AClickedColourIsChangedInOnePanel) {
  auto* swatch = new VEXKyDlgColorFrame(panel, "Colour", 1, 20, 20);
  const auto color = [&] {
    unsigned rgba;
    swatch->GetColor(rgba);
    EXPECT_EQ(ColorAt(swatch, 3, 17), rgba); // near a corner of the view
    return rgba;
  };
  const auto editor = [] {
    std::vector<VEXVisColorEditorPanel*> open;
    for (VEXDlgWindow* window : VEXDlgWindow::GetWindows())
      if (auto* found = dynamic_cast<VEXVisColorEditorPanel*>(window))
        open.push_back(found);
    // Null for two open panels as well as for none, so the checks on editor() also catch a second
    // panel.
    return open.size() == 1 ? open[0] : nullptr;
  };
  const auto click = [&] {
    driver.In(ViewerOf(swatch));
    driver.Click({10, 10});
  };
  int clicks = 0;
  const auto count = [&clicks](VEXCommand*, VEXNotification* event) {
    clicks += event->IsAKindOf(VEXManipulator::GetVEXActivate());
  };
  witness.Then(count);
  const std::string edited = "Colour VEXKyNotification";
  EXPECT_EQ(color(), 0xFF0000FF);
  swatch->SetColor(0, 128, 255, 255);
  EXPECT_EQ(color(), 0x0080FFFF);
  // A colour set by program is not told to the owner.
  EXPECT_EQ(witness.Heard(), Events{});

  click();
  ASSERT_TRUE(editor());
  EXPECT_TRUE(editor()->UserPick(1, 0.5F, 0));
  // Half of 255 is cut to 127, or 0x7F, and the swatch shows it before OK is pressed.
  EXPECT_EQ(color(), 0xFF7F00FF);
  click(); // the panel is open already
  ASSERT_TRUE(editor());
  EXPECT_TRUE(editor()->UserPress(VEXDlgDiaOK));
  EXPECT_FALSE(editor());
  // The list was emptied before the first click, so these four notices come from the two clicks,
  // the pick and OK together.
  EXPECT_EQ(std::ranges::count(witness.Heard(), edited), 4);

  click();
  editor()->UserPick(0, 0, 1);
  editor()->UserClose();
  EXPECT_EQ(color(), 0x0000FFFF); // what was tried out stays
  click();
  EXPECT_TRUE(editor());
  // click() ran four times, and each one reached the owner as one activation, whether or not the
  // panel was open.
  EXPECT_EQ(clicks, 4);
}
