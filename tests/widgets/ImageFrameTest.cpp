/*
 * Moves and clicks the pointer over square shapes in a frame of 300 by 100 pixels, and checks what
 * the frame tells, selects and highlights. The later tests put such shapes on numbered pages, as
 * buttons and as displayers of backgrounds. Told keeps the events of the frame itself without
 * their sender and empties the witness, so a bare call discards what came before. Shapes are known
 * by their index, which moves down when an earlier one is removed.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "Panel.h"
#include "VEX2DPolygonRep.h"
#include "VEX2DViewer.h"
#include "VEXKyZarvik.h"

namespace {

using testing::ElementsAre;

/// A square of 20 pixels that stands round this X.
VEX2DRep* Square(float x) {
  // The square stands between y = 40 and 60, round the height at which Click hits by default.
  // Squares at 50 and 150 leave (100, 50) free, where the tests rest the pointer.
  const float corners[] = {x - 10, 40, x + 10, 40, x + 10, 60, x - 10, 60};
  return new VEX2DPolygonRep(corners, 4, 1);
}

struct ImageFrame : Panel {
  template <class Frame> Frame* Make() {
    // The last argument locks the view, so that a shape stays at the pixels where it was put.
    auto* frame = new Frame(panel, "Picture", 0, 300, 100, 0, 1);
    driver.In(frame->GetViewer());
    return frame;
  }
  void Click(float x, float y = 50) { driver.Click({x, y}); }
  /// What the frame itself has told.
  Events Told() {
    Events told;
    for (const std::string& event : witness.Heard())
      if (event.starts_with("Picture "))
        told.push_back(event.substr(event.find(' ') + 1));
    return told;
  }
};

} // namespace

TEST_F(ImageFrame, TellsWhatThePointerDoes) {
  auto* frame = Make<VEXKySensitiveImageFrame>();
  EXPECT_EQ(frame->AddSensitiveRep(nullptr), -1);
  EXPECT_EQ(frame->AddSensitiveRep(Square(50)), 0);
  EXPECT_EQ(frame->AddSensitiveRep(Square(150)), 1);
  EXPECT_EQ(frame->GetSelectedRepIndex(), -1);
  frame->SetHighlightLookOfRep(0, 1);
  Click(150);
  EXPECT_EQ(frame->GetSelectedRepIndex(), 1);
  EXPECT_TRUE(frame->GetSensitiveRep(1)->IsHighlighted());
  driver.Move({50, 50});
  driver.Move({100, 50});
  // (100, 50) lies over no shape. Shape 1 has lost its highlight although it was clicked; shape 0
  // keeps it after SetHighlightLookOfRep.
  EXPECT_FALSE(frame->GetSensitiveRep(1)->IsHighlighted());
  EXPECT_TRUE(frame->GetSensitiveRep(0)->IsHighlighted());
  EXPECT_THAT(Told(), ElementsAre("VEXKyImagePreactivateNotif", "VEXKyNotification", "VEXKyImageEndPreactivateNotif",
                                  "VEXKyImagePreactivateNotif", "VEXKyImageEndPreactivateNotif"));
  driver.RightClick({150, 50});
  EXPECT_THAT(Told(), ElementsAre("VEXKyImagePreactivateNotif", "VEXContext", "VEXEndContext",
                                  "VEXKyImageEndPreactivateNotif"));
  EXPECT_FALSE(frame->GetSensitiveRep(1)->IsHighlighted());
  EXPECT_EQ(frame->GetSelectedRepIndex(), 1);
}

TEST_F(ImageFrame, IndicesFollowRemovedReps) {
  auto* frame = Make<VEXKySensitiveImageFrame>();
  for (const float x : {50.f, 150.f, 250.f})
    frame->AddSensitiveRep(Square(x));
  driver.Move({150, 50});
  // Passing over shape 1 has already selected it. With shape 0 gone the same shape has index 0,
  // and the one at 250 has index 1.
  frame->RemoveSensitiveRep(0);
  EXPECT_EQ(frame->GetSelectedRepIndex(), 0);
  Click(250);
  EXPECT_EQ(frame->GetSelectedRepIndex(), 1);
  frame->RemoveSensitiveRep(1);
  EXPECT_EQ(frame->GetSelectedRepIndex(), -1);

  // The first event of the click already removes the shapes, in the middle of its handling.
  witness.Then([frame](VEXCommand*, VEXNotification*) { frame->RemoveAllSensitiveReps(); });
  Click(150);
  EXPECT_FALSE(frame->GetSensitiveRep(0));
  witness.Then({});
  Told();
  Click(150);
  EXPECT_TRUE(Told().empty());
}

TEST_F(ImageFrame, ALockedViewStaysWhereItIs) {
  for (const unsigned char locked : {1, 0}) {
    auto* frame = new VEXKySensitiveImageFrame(panel, "Picture", 0, 300, 100, 0, locked);
    driver.In(frame->GetViewer());
    const VEX2DViewpoint* view = frame->GetViewer()->GetMain2DViewpoint();
    const VEXMathPoint2D origin = view->GetOrigin();
    driver.Pan(20, 10);
    EXPECT_EQ(view->GetOrigin() == origin, locked == 1);
    driver.Zoom(2);
    EXPECT_EQ(view->GetZoom(), locked ? 1 : 2);
  }
}

namespace {

/// Pages -2, -1, 1, 2 and 3; the title stands above, the ways to the pages beside it below.
struct Pages : ImageFrame {
  // The second list runs upwards like the first: N1 is page -2 and N2 page -1. There is no page 0,
  // so N2 comes right before P1.
  Pages() : pages(Make<VEXKyZarvik>()) { pages->SetPagesTitle(Titles({"P1", "P2", "P3"}), Titles({"N1", "N2"})); }

  static VEXListValVEXUnicodeString Titles(std::initializer_list<const char*> texts) {
    VEXListValVEXUnicodeString titles;
    for (const char* text : texts)
      titles.Append(text);
    return titles;
  }
  static VEXListPtrVEX2DRep Squares(std::initializer_list<float> places) {
    VEXListPtrVEX2DRep squares;
    for (const float x : places)
      squares.Append(Square(x));
    return squares;
  }
  Events Seen() {
    Events texts;
    for (const VEXDrawnItem& item : pages->GetViewer()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        texts.push_back(Text(item.text));
    return texts;
  }
  // Back and Ahead hit the lower corners, below the squares that end at 60, so turning a page
  // presses no button.
  void Back() { Click(10, 94); }
  void Ahead() { Click(290, 94); }

  VEXKyZarvik* pages;
};

} // namespace

TEST_F(Pages, AreTurnedByTheirTexts) {
  EXPECT_THAT(Seen(), ElementsAre("- P1 PAGE -", "<< N2", "P2 >>"));
  for (const VEXDrawnItem& item : pages->GetViewer()->GetDrawnItems())
    EXPECT_EQ(item.attributes.GetColor(), 210U) << "on black ground";
  Back();
  EXPECT_THAT(Seen(), ElementsAre("- N2 PAGE -", "<< N1", "P1 >>"));
  Back();
  EXPECT_THAT(Seen(), ElementsAre("- N1 PAGE -", "N2 >>"));
  Back();
  EXPECT_THAT(Seen(), ElementsAre("- N1 PAGE -", "N2 >>"));
  // New titles lead back to page 1, from which two pages ahead is C. From page -2, where the frame
  // stood, it would be A.
  pages->SetPagesTitle(Titles({"A", "B", "C"}), Titles({"Y", "Z"}));
  Ahead();
  Ahead();
  EXPECT_THAT(Seen(), ElementsAre("- C PAGE -", "<< B"));
}

TEST_F(Pages, ButtonsKeepTheirStates) {
  const int check = pages->AddCheckButton(Square(50), 1), push = pages->AddPushButton(Square(50), 2);
  VEXRawCollint radios, others;
  pages->AddRadioButton(Squares({100, 150, 200}), 1, &radios);
  pages->AddRadioButton(Squares({250}), 1, &others);
  EXPECT_EQ(pages->AddPushButton(nullptr, 1), 0);
  EXPECT_EQ(pages->AddRadioButton(Squares({}), 1, nullptr), -1);
  const auto states = [&] {
    std::string on;
    // One digit for each: the check button, the three radio buttons, then the other group. The
    // check button and the first of a group start on, hence 11001.
    for (const int index : {check, radios[1], radios[2], radios[3], others[1]})
      on += pages->GetButtonState(index) == VEXDlgCheck ? '1' : '0';
    return on;
  };
  EXPECT_EQ(states(), "11001");
  Click(50);
  Click(150);
  EXPECT_EQ(states(), "00101");
  Click(50);
  EXPECT_EQ(states(), "10101");
  EXPECT_TRUE(pages->GetSensitiveRep(push)->IsHidden());
  Ahead();
  Click(50);
  EXPECT_EQ(pages->GetSelectedRepIndex(), push);
  EXPECT_EQ(states(), "10101");

  // Made on page 2, which is shown now, it starts on. Removing check moves it down by one, and the
  // click must still switch off this button.
  const int last = pages->AddCheckButton(Square(150), 2);
  pages->RemoveSensitiveRep(check);
  Click(150);
  EXPECT_EQ(pages->GetButtonState(last - 1), VEXDlgUncheck);
}

TEST_F(Pages, OtherCountsDropAllItems) {
  pages->AddCheckButton(Square(50), 1);
  // Leaves no pages below zero, so adding to page -1 gives 0.
  pages->SetPageNumber(0, 2);
  EXPECT_FALSE(pages->GetSensitiveRep(0));
  EXPECT_EQ(pages->AddPushButton(Squares({})[1], 1), 0);
  EXPECT_EQ(pages->AddCheckButton(Square(50), -1), 0);
  Click(50);
  EXPECT_EQ(pages->GetButtonState(0), VEXDlgUncheck);
}

TEST_F(Pages, ADisplayerShowsItsBackground) {
  namespace fs = std::filesystem;
  const fs::path folder = fs::temp_directory_path() / ("backgrounds" + std::to_string(getpid()));
  fs::create_directory(folder);
  VEXListValVEXString names;
  for (const int width : {1, 2}) { // black pixels side by side
    // A header of 54 bytes, then one row of pixels at 3 bytes each, filled up to a multiple of 4:
    // one pixel takes 4 bytes and two take 8, so 8 do for both.
    std::string file(54 + 8, '\0');
    file.replace(0, 2, "BM");
    file[10] = 54, file[14] = 40, file[18] = static_cast<char>(width), file[22] = 1, file[26] = 1, file[28] = 24;
    names.Append((folder / (std::to_string(width) + ".bmp")).c_str());
    // The list counts from 1, so width is also the place of the name just added. The stream is a
    // temporary and closes the file at the end of the statement.
    std::ofstream(names[width].ConvertToChar(), std::ios::binary) << file;
  }
  const auto width = [this] {
    int w = 0, h = 0;
    for (const VEXDrawnItem& item : pages->GetViewer()->GetDrawnItems())
      if (item.image)
        item.image->GetSize(w, h);
    return w;
  };
  VEXRawCollint displayers;
  pages->SetPageBackgrounds(names, Squares({50, 150}), 1, &displayers);
  EXPECT_EQ(width(), 1);
  Told();
  Click(50);
  // The first background is shown already, so choosing it again is not told as a change.
  EXPECT_THAT(Told(), ElementsAre("VEXKyImagePreactivateNotif"));
  Click(150);
  EXPECT_THAT(Told(), testing::Contains("VEXKyNotification"));
  EXPECT_EQ(width(), 2);
  EXPECT_EQ(pages->GetCurrentBackground(), 2);
  // The displayer of the shown background keeps its highlight when the pointer has gone.
  driver.Move({100, 50});
  EXPECT_FALSE(pages->GetSensitiveRep(displayers[1])->IsHighlighted());
  EXPECT_TRUE(pages->GetSensitiveRep(displayers[2])->IsHighlighted());
  pages->SetCurrentBackground(3);
  EXPECT_EQ(pages->GetCurrentBackground(), 2);
  pages->SetCurrentBackground(1);
  EXPECT_EQ(width(), 1);
  fs::remove_all(folder);
}
