/*
 * Drives a VEXDriver as a user would and checks the traces it leaves. Mouse and key gestures are
 * read back from selection sets and from an event subscriber, panels from a witness that is their
 * father, commands from a string they write to, and pictures from the saved text. The editor and
 * the current view are global state owned by the driver, so a test holds one driver at a time, and
 * what its callbacks and steps refer to is declared before it or ends with the test. Points with
 * three coordinates are meant in the part, points with two in pixels of the view.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>

#include "../modeler/topology/Bodies.h"
#include "DecimalCommas.h"
#include "VEXDiaNoEngine.h"
#include "VEXDlgDialog.h"
#include "VEXDlgSlider.h"
#include "VEXDlgSpinner.h"
#include "VEXDriver.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXIRSur.h"
#include "VEXKeybdEvent.h"
#include "VEXMathAxis.h"
#include "VEXMouseEvent.h"
#include "VEXWitness.h"

namespace {

// A quarter turn about z with a shift of 100, so that mixing up part and scene coordinates gives
// wrong results, which the identity would hide. The z axis stays as it is, so a view along z still
// faces the part.
const VEXMathTransformation aQuarterTurnAndAShift(VEXMathOIJK,
                                                  VEXMathAxis({100, 0, 0}, {0, 1, 0}, {-1, 0, 0}, {0, 0, 1}));

/// A running command that tells how it ends.
class Work : public VEXClass<Work, VEXCommand> {
public:
  // Only a reference is kept and the destructor writes to it as well, so the string must outlive
  // the command.
  explicit Work(std::string& life) : _life(life) {}
  ~Work() override { _life += " gone"; }
  // The check inside ties down the order of the shutdown: running commands have to be cancelled
  // while there still is a current editor.
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override {
    EXPECT_TRUE(VEXFrmEditor::GetCurrentEditor());
    _life += "cancelled";
    return VEXStatusChangeRCCompleted;
  }

private:
  std::string& _life;
};

/// Writes down what mouse and keys do in a view.
class Ear : public VEXClass<Ear, VEXEventSubscriber> {
public:
  // Mouse and keys go to the same method, so that acts keeps the order between the two kinds of
  // event.
  explicit Ear(VEXViewer* viewer) {
    AddCallback(viewer->GetSupport(), VEXGraphicWindow::DEVICE_ACTION, &Ear::Hear);
    AddCallback(viewer->GetSupport(), VEXGraphicWindow::KEYBD_EVENT, &Ear::Hear);
  }
  std::vector<VEXMathPoint2Df> moves;
  std::string acts;

private:
  void Hear(const char*, void*, VEXNotification* notification, void*, int) {
    if (const auto* key = dynamic_cast<VEXKeybdEvent*>(notification))
      acts += "k" + std::to_string(key->GetCode()) + (key->GetState() ? "+" : "-");
    if (const auto* mouse = dynamic_cast<VEXMouseEvent*>(notification)) {
      // The act is used as an index into the string, so the letters must stand in the order of the
      // act values, with the move first. Only four values have a letter.
      acts += "mpr2"[mouse->GetAct()];
      if (mouse->GetAct() == VEXMouseMove)
        moves.push_back(mouse->GetPosition());
    }
  }
};

} // namespace

TEST(Driver, ThereIsAnEditorOnlyWhileItWorks) {
  // The state before the driver is checked too, since an editor left behind by an earlier test
  // would spoil the checks that follow.
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), nullptr);
  std::string life;
  {
    VEXDriver driver;
    EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), driver.Editor());
    EXPECT_EQ(VEXViewer::GetCurrentViewer(), driver.View());
    EXPECT_TRUE(driver.Editor()->Get3DCompass());
    EXPECT_THROW(VEXDriver(), std::runtime_error);
    // Opening and closing a second view must hand the role of current view back to the driver's
    // own.
    driver.OpenView();
    driver.CloseView();
    EXPECT_EQ(VEXViewer::GetCurrentViewer(), driver.View());
    driver.Start(new Work(life)); // left running, with a panel open
    // Nothing here deletes the panel. The end of the driver has to, as the empty list of windows
    // below shows.
    new VEXDlgWindow(nullptr, "Panel");
  }
  // The exact text shows the order and that each happened once: first cancelled, then destroyed.
  EXPECT_EQ(life, "cancelled gone");
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), nullptr);
  EXPECT_EQ(VEXViewer::GetCurrentViewer(), nullptr);
  EXPECT_TRUE(VEXDlgWindow::GetWindows().empty());
}

TEST(Driver, ClicksSelectFacesAlsoWhereThePartIsShownMoved) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), aQuarterTurnAndAShift}) {
    VEXDriver driver;
    const bodies::File file(bodies::Plate(1, 1));
    const std::vector<VEXISpecObject_var> features = driver.Open(file.name);
    ASSERT_EQ(features.size(), 1u);
    // The points below are the same for both placements because they are given in the part. The
    // driver has to take them through the placement before it finds the pixel.
    driver.Place(placement);
    driver.Look({0, 0, -1}, {0, 1, 0});
    driver.Move({2, 2, 5}); // on top of the plate, beside the stud
    // Moving over the face only fills the preselection; the selection stays empty until the click.
    EXPECT_EQ(driver.Editor()->GetPSO()->GetSize(), 1);
    EXPECT_EQ(driver.Editor()->GetCSO()->GetSize(), 0);
    driver.Click({2, 2, 5});
    ASSERT_EQ(driver.Editor()->GetCSO()->GetSize(), 1);
    // Elements count from 1, here and in the path below, whose second element is the feature that
    // was opened.
    const VEXPathElement_var path(driver.Editor()->GetCSO()->GetElement(1));
    EXPECT_EQ(path->GetSize(), 3);
    EXPECT_TRUE(VEXIRSur_var(path));
    EXPECT_TRUE(VEXVar<VEXPlane>(path));
    EXPECT_TRUE(path->GetElement(2)->IsEqual(features[0]));

    // With Control a click toggles: another face makes two selected, and the first face clicked
    // again leaves one.
    driver.Click({10, 10, 10}, VEXControl);
    EXPECT_EQ(driver.Editor()->GetCSO()->GetSize(), 2);
    driver.Click({2, 2, 5}, VEXControl);
    EXPECT_EQ(driver.Editor()->GetCSO()->GetSize(), 1);
    driver.Click({1, 1}); // nothing there
    EXPECT_EQ(driver.Editor()->GetCSO()->GetSize(), 0);
  }
}

TEST(Driver, ADragBetweenPointsOfThePartHasTheirDistance) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), aQuarterTurnAndAShift})
    for (const int moves : {1, 20}) {
      VEXDriver driver;
      driver.Place(placement);
      // At scale 1 a pixel is one unit of the part, so the distances below can be compared without
      // converting.
      driver.Scale(1);
      driver.Centre({5, 5, 0});
      Ear ear(driver.View());
      driver.Drag({0, 0, 0}, {10, 5, 0}, VEXNoKey, moves);
      // One move before the press, then the moves of the drag, then the release: 1 gives "mpmr",
      // while 20 gives 23 letters.
      EXPECT_EQ(ear.acts, "mp" + std::string(static_cast<std::size_t>(moves), 'm') + "r");
      // The first position is that of the move before the press, where the drag begins; the last
      // is where it ends.
      const VEXMathPoint2Df way = {ear.moves.back().x - ear.moves.front().x, ear.moves.back().y - ear.moves.front().y};
      // A vector is turned but not shifted, so the 100 units of the shift have no part in the
      // expected way.
      const VEXMathVector inScene = placement * VEXMathVector(10, 5, 0);
      EXPECT_NEAR(way.x, inScene.x, 1e-3);
      EXPECT_NEAR(way.y, -inScene.y, 1e-3); // pixels count downwards
    }
}

TEST(Driver, GesturesAreComplete) {
  VEXDriver driver;
  Ear ear(driver.View());
  driver.Click({10, 10});
  driver.DoubleClick({20, 20});
  driver.Key(65);
  driver.Move({30, 30});
  driver.Down();
  driver.Move({-5, 40}); // a drag may leave the view
  driver.Up();
  // Read in pieces: "mpr" is the click, "mpr2r" the double click, "k65+k65-" the key down and up,
  // and "mpmr" the move, press, drag and release made one by one.
  EXPECT_EQ(ear.acts, "mprmpr2rk65+k65-mpmr");
  // A click has to begin inside the view. The same pixel is refused here and accepted once the
  // view is 900 wide.
  EXPECT_THROW(driver.Click({801, 10}), std::runtime_error);
  driver.Resize(900, 600);
  driver.Click({801, 10});
}

TEST(Driver, PanelsGetTheAnswersLaidOut) {
  VEXDriver driver;
  // Answers are laid out before the question and used up by it. The first question takes the 2,
  // and the second finds none left and gets 1.
  driver.Answer(2);
  VEXDlgNotify panel(nullptr, "Ask", 0x200000);
  EXPECT_EQ(panel.DisplayBlocked("Go on?", "Question"), 2);
  EXPECT_EQ(panel.DisplayBlocked("Really?", "Question"), 1);
  const std::vector<VEXDlgNotifyRecord> messages = driver.Messages();
  ASSERT_EQ(messages.size(), 2u);
  EXPECT_EQ(messages[1].message, VEXUnicodeString("Really?"));
  // Reading the messages takes them away, so a second call gives only what came since.
  EXPECT_TRUE(driver.Messages().empty());
}

TEST(Driver, PanelsAreClosedByNameOrFromTheLastShown) {
  VEXDriver driver;
  VEXWitness witness;
  // Declared after the witness, so the panels are destroyed before the command that is their
  // father.
  VEXDlgWindow first(nullptr, "First"), second(nullptr, "Second"), third(nullptr, "Third");
  for (VEXDlgWindow* panel : {&first, &second, &third})
    panel->SetFather(&witness);
  int seen = 0;
  // The comparison adds 1 only when the third panel is the sender, so closing the first one later
  // leaves the sum at 1.
  witness.Then([&](VEXCommand* sender, VEXNotification*) { seen += sender == &third; });
  driver.Close("Third");
  // Hiding and showing again makes this the last shown panel, so that a close without a name takes
  // it and not the second.
  first.SetVisibility(VEXDlgHide);
  first.SetVisibility(VEXDlgShow);
  driver.Close();
  EXPECT_EQ(witness.Heard(),
            (std::vector<std::string>{"Third VEXDlgWindCloseNotification", "First VEXDlgWindCloseNotification"}));
  EXPECT_EQ(seen, 1);
  EXPECT_THROW(driver.Close("First"), std::runtime_error);
  second.SetSensitivity(VEXDlgDisable);
  // The exception is caught by hand because its text matters: it must name the panel that refused.
  // Without the explicit failure, a close that goes through would pass unnoticed.
  try {
    driver.Close();
    ADD_FAILURE() << "a greyed panel was closed";
  } catch (const std::runtime_error& refusal) {
    EXPECT_NE(std::string(refusal.what()).find("Second"), std::string::npos);
  }
  EXPECT_TRUE(witness.Heard().empty());
  second.SetVisibility(VEXDlgHide);
  EXPECT_THROW(driver.Close(), std::runtime_error); // the view is no panel
  EXPECT_TRUE(driver.View());
}

TEST(Driver, ACommandTakesBackItsOwnStepsOnly) {
  struct Letter : VEXUndoItem {
    // Creating the item already does the step. Undo drops the last letter whichever it is, so
    // items have to be undone in reverse order.
    Letter(std::string& text, char letter) : text(text), letter(letter) { text += letter; }
    void Undo() override { text.pop_back(); }
    void Redo() override { text += letter; }
    std::string& text;
    char letter;
  };
  // Declared before the driver because the undo items and the command hold references to them.
  std::string text, life;
  // Opens a transaction for each letter, so that one undo takes back exactly one letter.
  const auto write = [&text](char letter) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    VEXDiaNoEngine::GetNoEngine()->Add(std::make_unique<Letter>(text, letter));
  };
  VEXDriver driver;
  write('a');
  write('b');
  driver.Start(new Work(life));
  write('c');
  driver.Undo();
  EXPECT_EQ(text, "ab");
  // The letters a and b are still there, but they were written before the command started, so it
  // cannot reach them.
  EXPECT_THROW(driver.Undo(), std::runtime_error);
  driver.Redo();
  EXPECT_EQ(text, "abc");
  driver.Escape();
  EXPECT_EQ(life, "cancelled gone");
  // With the command gone the earlier steps are within reach again: c, b and a are taken back in
  // one call.
  driver.Undo(3);
  EXPECT_EQ(text, "");
  EXPECT_THROW(driver.Undo(), std::runtime_error);
}

TEST(Driver, PicturesHoldViewAndPanels) {
  VEXDriver driver;
  VEXDlgNotify panel(nullptr, "Ask");
  panel.SetTitle("Look here");
  const bodies::File file({}); // its name
  driver.Save(file.name);
  std::ifstream in(file.name);
  const std::string picture((std::istreambuf_iterator<char>(in)), {});
  EXPECT_NE(picture.find("Look here"), std::string::npos);
  EXPECT_THROW(driver.Save("/nowhere/picture.svg"), std::runtime_error);
}

/// However many panels are open, the texts of a picture can still be read where it is shown as wide as its view.
TEST(Driver, PicturesAreHardlyWiderThanTheirView) {
  VEXDriver driver(800, 600);
  std::vector<std::unique_ptr<VEXDlgDialog>> panels;
  for (int i = 0; i < 4; ++i) {
    panels.push_back(std::make_unique<VEXDlgDialog>(nullptr, "Panel", VEXDlgDiaOK));
    panels.back()->SetTitle("One of several panels that are open");
    panels.back()->SetVisibility(VEXDlgShow);
  }
  const bodies::File file({}); // its name
  driver.Save(file.name);
  std::ifstream in(file.name);
  const std::string picture((std::istreambuf_iterator<char>(in)), {});
  std::smatch size;
  ASSERT_TRUE(std::regex_search(picture, size, std::regex("width=\"(\\d+)\" height=\"(\\d+)\"")));
  // 1120 is 1.4 times the width of the view, 800. The height must exceed the 600 of the view, so
  // the panels take their room below rather than beside it.
  EXPECT_LE(std::stoi(size[1]), 1120);
  EXPECT_GT(std::stoi(size[2]), 600);
}

TEST(Driver, ReadsAndDrawsTheSameInEveryLanguage) {
  // Sizes with fractions and above a thousand, so that both a decimal comma and a grouping of
  // digits would show up as a difference.
  const bodies::File body(BRepPrimAPI_MakeBox(1234.5, 1500.25, 30).Shape());
  // Each call makes its own driver, so two pictures differ only by what surrounds the call, apart
  // from the running number cut out at the end.
  const auto draw = [&body] {
    VEXDriver driver(1100, 600);
    driver.Open(body.name);
    driver.Look({1, 2, -1}, {0, 0, 1});
    auto* panel = new VEXDlgDialog(nullptr, "Panel");
    panel->SetVisibility(VEXDlgShow);
    auto* slider = new VEXDlgSlider(panel, "Slider");
    slider->SetPrecision(2, 1);
    slider->SetCurrentValue(0.5, 0);
    (new VEXDlgSpinner(panel, "Spinner"))->SetValue(1234.5, 0);
    const std::string name = body.name + ".svg";
    driver.Save(name);
    std::ifstream in(name);
    const std::string picture((std::istreambuf_iterator<char>(in)), {});
    std::filesystem::remove(name);
    return std::regex_replace(picture, std::regex("v[0-9]+-"), "v-"); // pictures are counted
  };
  const std::string usual = draw();
  EXPECT_NE(usual.find(">0.5<"), std::string::npos);
  // Needs a name: a temporary would end with this statement, and the second drawing would be made
  // in the usual language again.
  const DecimalCommas language;
  EXPECT_TRUE(draw() == usual);
  std::filesystem::resize_file(body.name, 0);
  // The number is beyond the range of a double, and it is read while the decimal commas are still
  // in force. Opening must end in a VEXError and not in an infinite size.
  std::ofstream(body.name) << "1.5e999";
  VEXDriver driver;
  EXPECT_THROW(driver.Open(body.name), VEXError);
}
