/*
 * Drives a curve diagram as a user would and checks what it reports to the command that owns it.
 * The owner turns every notification into a piece of text, so that a whole sequence of actions can
 * be compared as one string. Curves are added or replaced through the owner, the User methods play
 * the hand, and the drawn picture is read back as SVG from the window.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "VEXDlgWindow.h"
#include "VEXKy2DDiagram.h"
#include "VEXPqxSettings.h"

namespace {

/// Writes down what a diagram sends, and ends it when asked to.
class Owner : public VEXClass<Owner, VEXCommand> {
public:
  VEXKy2DDiagram* diagram = new VEXKy2DDiagram(this, VEXKy2DDiagram::Curvature);
  std::ostringstream heard;
  bool endsIt = false;

  // The exit notification is recognised by its identity, the others by their type. The separator
  // is written in any case, so a notification of an unexpected kind would still show as an empty
  // entry.
  VEXNotifPropagationMode AnalyseNotification(VEXCommand*, VEXNotification* event) override {
    if (auto* cursor = dynamic_cast<VEXKy2DDiagramRunningPointNotification*>(event))
      heard << "at " << cursor->GetXValue() << (cursor->IsPercentage() ? "%" : "");
    else if (auto* drop = dynamic_cast<VEXKy2DDiagramDropPointNotification*>(event))
      heard << "drop " << drop->GetXValue() << " on " << drop->GetCurveId();
    else if (auto* color = dynamic_cast<VEXKy2DDiagramColorNotification*>(event))
      heard << "colour " << color->GetMode() << ' ' << color->GetCurveId() << ' ' << color->GetColor();
    else if (auto* highlight = dynamic_cast<VEXKy2DDiagramHighlightNotification*>(event))
      heard << "on " << highlight->GetCurveId();
    else if (auto* noHighlight = dynamic_cast<VEXKy2DDiagramNoHighlightNotification*>(event))
      heard << "off " << noHighlight->GetCurveId();
    else if (event == diagram->GetExitNotification())
      heard << "exit";
    heard << "; ";
    // The request comes while the diagram is still sending, which is the hardest moment for it to
    // be ended.
    if (endsIt)
      diagram->RequestDelayedDestruction();
    return VEXNotifDontTransmit;
  }
  // With number 0 the data become the next curve, otherwise they replace the curve of that number.
  // The values are pairs of x and y, so four of them make two points. The 99 comes back as the
  // colour when the feature colours are asked for.
  void Add(std::vector<float> xy, unsigned colour = 1, int number = 0) {
    const auto data = VEXKy2DDiagramCurveData_var::Take(
        new VEXKy2DDiagramCurveData(xy.data(), static_cast<int>(xy.size() / 2), nullptr, 0, colour, 99,
                                    number ? number : diagram->GetNbCurves() + 1, 0, 0));
    number ? diagram->ModifyData(data) : diagram->AddData(data);
  }
};

class Diagram : public testing::Test {
protected:
  ~Diagram() override { owner->RequestDelayedDestruction(); }
  Owner* owner = new Owner;
  VEXKy2DDiagram* diagram = owner->diagram;
};

} // namespace

TEST_F(Diagram, TellsWhatAHandDoes) {
  owner->Add({0, 1, 2, 3});
  owner->Add({0, 1, 4, 3});
  EXPECT_FALSE(diagram->UserMoveCursor(1)); // nobody sees it yet
  diagram->SetVisibility(2);
  diagram->UserMoveCursor(1.5f);
  diagram->UserDrop(0.5, 0);
  diagram->UserHighlight(1, true);
  diagram->UserHighlight(1, false);
  diagram->UserColor(0, 7);
  // Curve ids in these calls and in the notifications count from 0. With two curves, 2 does not
  // exist: the call is refused and nothing is heard.
  EXPECT_FALSE(diagram->UserColor(2, 7));
  diagram->UserFeatureColors();
  // Once stretched, the diagram tells cursor positions as a percentage, hence "4%" below.
  diagram->UserStretch(true);
  diagram->UserMoveCursor(4);
  diagram->Active2DCursor(0);
  EXPECT_FALSE(diagram->UserMoveCursor(5));
  diagram->UserClose();
  EXPECT_EQ(owner->heard.str(), "at 1.5; drop 0.5 on 0; on 1; off 1; colour 0 0 7; colour 1 0 99; at 4%; exit; ");
  EXPECT_EQ(diagram->GetVisibility(), 4u);
}

TEST_F(Diagram, KeepsTheColourOfACurveUntilItsDataAreReplaced) {
  owner->Add({0, 1, 2, 3}, 5);
  diagram->SetVisibility(2);
  diagram->UserColor(0, 7);
  EXPECT_EQ(diagram->GetCurveColor(1), 7u);
  // Six values make three points. As the number is 1, the count of curves stays at one, and the
  // colour that came with the new data takes the place of the user's choice. GetCurveColor and
  // GetData count from 1.
  owner->Add({0, 1, 2, 3, 4, 5}, 8, 1);
  EXPECT_EQ(diagram->GetCurveColor(1), 8u);
  EXPECT_EQ(diagram->GetNbCurves(), 1);
  EXPECT_EQ(diagram->GetData(1)->GetNumberOfPoints(), 3);
  EXPECT_EQ(diagram->GetData(2), nullptr);
}

TEST_F(Diagram, LeavesOutWhatHasNoEndAndWritesTheUsersUnit) {
  VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
  diagram->SetXLabel("Length", "s", "cm");
  diagram->SetYLabel("Curvature", "k", "cm-1");
  // The second point has an infinite height and must neither be written nor stretch the scale. The
  // x values end at 4 and are labelled 0.4 in cm, and the greatest finite height, 3, becomes 30
  // per cm.
  owner->Add({0, 1, 1, INFINITY, 2, 3, 4, 2});
  diagram->Draw();
  diagram->SetVisibility(2);
  std::ostringstream picture;
  VEXDlgWindow::GetWindows().back()->WriteSvg(picture);
  EXPECT_EQ(picture.str().find("inf"), std::string::npos);
  EXPECT_NE(picture.str().find(">0.4</text>"), std::string::npos); // the end and the highest
  EXPECT_NE(picture.str().find(">30</text>"), std::string::npos);
  VEXPqxSettings::SetCurrentUnit("LENGTH", "in"); // the labels stay as they are until somebody writes others
  std::ostringstream later;
  VEXDlgWindow::GetWindows().back()->WriteSvg(later);
  EXPECT_EQ(later.str(), picture.str());
  // The unit is a setting for the whole program and would otherwise reach the tests that run
  // later.
  VEXPqxSettings::Reset();
}

TEST_F(Diagram, IsGoneAtOnceWhenItsOwnerEndsIt) {
  diagram->SetVisibility(2);
  owner->endsIt = true;
  // The owner ends the diagram inside this call, so the pointer must not be used afterwards. The
  // fixture's destructor turns to the owner alone.
  EXPECT_TRUE(diagram->UserClose());
  EXPECT_TRUE(VEXDlgWindow::GetWindows().empty());
}
