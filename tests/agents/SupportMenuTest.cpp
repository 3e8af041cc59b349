/*
 * Picks a curve that has two sheets as supports and checks how these are offered as texts in the
 * view, shown, chosen and given up. SupportMenuScene builds the sheets and the curve, sets up the
 * view so that pixels can be foretold, and starts PickingWithMenu. Its only state leads back to
 * itself, so one command can take several picks. The tests move and click with the hand, then read
 * taken and value from the command and the drawn and highlighted elements from the view and the
 * editor.
 */
#include <gtest/gtest.h>

#include <set>

#include <BRepPrimAPI_MakeBox.hxx>

#include "LifeCycleObject.h"
#include "SupportedCurves.h"
#include "VEXDialogState.h"
#include "VEXElementAndSupportSelAgent.h"
#include "VEXFeatAndSuppGraphicPath.h"
#include "VEXKernelBridge.h"
#include "VEXMsgCatalog.h"
#include "VEXStateCommand.h"

namespace {

// Round a point in the middle of the view, where a pixel is a quarter of a millimetre.
const VEXSpot first(445, 286), secondSupport(445, 314), otherSupport(400, 252), farAway(100, 100);

class PickingWithMenu : public VEXStateCommand {
public:
  explicit PickingWithMenu(unsigned options)
      : VEXStateCommand("PickingWithMenu"),
        agent(new VEXElementAndSupportSelAgent("Element", VEXCurveOnSurfaces, options, 0x100000, 0x820000, 0)) {}
  void BuildGraph() override {
    VEXDialogState* state = GetInitialState("Element");
    state->AddDialogAgent(agent);
    // Leading back to the same state lets the next pick begin as soon as Take is done.
    AddTransition(state, state, IsOutputSetCondition(agent), Action(&PickingWithMenu::Take));
  }
  int Take(void*) {
    ++taken;
    // The value is kept before the acquisition starts anew, because the agent is then ready for
    // another pick and the tests look at the value only later.
    value = agent->GetValue();
    agent->InitializeAcquisition();
    return 1;
  }
  VEXElementAndSupportSelAgent* agent;
  VEXPathElement_var value;
  int taken = 0;
};

struct SupportMenuScene : SupportedCurves {
  // The members below are built before this body runs, so the command starts with all sheets and
  // the curve in place.
  explicit SupportMenuScene(unsigned options, const VEXMathTransformation& placement = {}) {
    hand.Place(placement);
    // The view turns with the placement, so the same pixels show the same places of the part
    // wherever it stands.
    hand.Look(placement * VEXMathDirection(0, 0, -1), placement * VEXMathDirection(0, 1, 0));
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    hand.Start(command = new PickingWithMenu(options));
  }
  /// The sheets that are drawn.
  std::string Seen() const {
    std::string seen;
    for (int i = 0; i < 2; ++i)
      for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
        if (item.kind == VEXDrawnItem::Faces && item.rep && sheets[i]->IsEqual(item.rep->GetId().GetObject())) {
          // One digit for each sheet, however many items draw its faces; "12" means that both are
          // seen. The carrier is not told.
          seen += static_cast<char>('1' + i);
          break;
        }
    return seen;
  }
  // As a set, a text that is drawn more than once counts once.
  std::set<std::string> Texts() const {
    std::set<std::string> texts;
    for (const VEXDrawnItem& item : hand.View()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        texts.insert(item.text.ConvertToChar());
    return texts;
  }
  // Empty if nothing was picked or if the value is not a path with supports.
  VEXISpecObject_var Support() const {
    const auto* picked = dynamic_cast<VEXFeatAndSuppGraphicPath*>(static_cast<VEXPathElement*>(command->value));
    VEXPathElement_var support;
    if (picked)
      const_cast<VEXFeatAndSuppGraphicPath*>(picked)->GetSupportPath(*support.Out());
    return VEXISpecObject_var(support);
  }

  VEXISpecObject_var sheets[2] = {AddSheet(-300, -300, 100), AddSheet(-300, 0, 100)};
  VEXISpecObject_var carrier = AddSheet(-400, -400, 800);
  // Needs the sheets and the carrier, so it has to be declared after them. The carrier reaches
  // from -400 to 400, which puts the line at x = -400 + 0.5 * 800 = 0; 0.75 gives x = 200. The two
  // sheets are its supports by its history alone, as they lie elsewhere.
  VEXISpecObject_var curve = Make(LineOn(carrier, 0.5), {sheets[0], sheets[1]});
  PickingWithMenu* command;
};

/// Has one curve taken for otherSupport, and only with its last support.
struct Preferring : VEXClass<Preferring, VEXIKyAgentExtraFilter> {
  VEXISpecObject_var wanted;
  HRESULT FilterPicked(VEXPathElement*, VEXPathElement*& instead) override {
    // Until a curve is wanted, null is given instead of the pick, which refuses it.
    instead = wanted ? BuildPathFromSpec(wanted) : nullptr;
    return S_OK;
  }
  HRESULT FilterWrapped(VEXPathElement* withSupports, VEXPathElement*& instead) override {
    auto* path = dynamic_cast<VEXKySupportedPath*>(withSupports);
    VEXSO_var supports;
    path->GetAllSupports(*supports.Out());
    // The set counts from 1, so its size is the index of the last support.
    path->SetChosenSupport(supports->GetElement(supports->GetSize()));
    instead = VEXPathElement_var(withSupports).Give();
    return S_OK;
  }
};

} // namespace

TEST(SupportMenuTest, AFilterMayExchangeThePickAndItsSupports) {
  SupportMenuScene scene(1);
  const auto filter = VEXVar<Preferring>::Take(new Preferring);
  EXPECT_EQ(scene.command->agent->SetAgentFilter(filter), S_OK);
  scene.hand.Click({0, 0, 0});
  EXPECT_EQ(scene.command->taken, 0) << "refused";
  // The supports are in the opposite order to those of the scene's curve, so the last one, which
  // the filter chooses, is sheets[0].
  filter->wanted = scene.Make(scene.LineOn(scene.carrier, 0.75), {scene.sheets[1], scene.sheets[0]});
  scene.hand.Click({0, 0, 0});
  ASSERT_EQ(scene.command->taken, 1);
  EXPECT_TRUE(VEXISpecObject_var(scene.command->value) == filter->wanted);
  VEXPathElement_var support;
  dynamic_cast<VEXKySupportedPath&>(*scene.command->value).GetSupportPath(*support.Out());
  EXPECT_TRUE(VEXISpecObject_var(support) == scene.sheets[0]);
}

TEST(SupportMenuTest, TheOnePointedAtIsSeenAloneAndAClickChoosesIt) {
  for (const VEXMathTransformation& placement :
       {VEXMathTransformation(), VEXMathTransformation(VEXMathVector(40, 30, 20)) *
                                     VEXMathTransformation(VEXMathLine(VEXMathO, VEXMathDirection(1, 0, 0)), 30)}) {
    SupportMenuScene scene(1, placement);
    HideSpec(scene.carrier);
    // One sheet is hidden beforehand, so pointing at its text has to show it, and the choice has
    // to hide it again.
    HideSpec(scene.sheets[1]);
    scene.hand.RightClick({0, 0, 0});
    EXPECT_TRUE(scene.hand.Menu().empty());
    scene.hand.Move(secondSupport);
    EXPECT_EQ(scene.Seen(), "2");
    scene.hand.Move(first);
    EXPECT_EQ(scene.Seen(), "1");
    scene.hand.Click(secondSupport);
    EXPECT_EQ(scene.command->taken, 1);
    EXPECT_TRUE(scene.Support() == scene.sheets[1]);
    EXPECT_EQ(scene.Seen(), "1") << "as before";
    EXPECT_EQ(scene.hand.Editor()->GetPSO()->GetSize(), 0);
  }
}

TEST(SupportMenuTest, AClickElsewhereOrTheEndOfTheCommandRemovesItUnderTheMouse) {
  for (const bool ends : {false, true}) {
    SupportMenuScene scene(1);
    const std::size_t shown = scene.hand.Editor()->GetISO()->GetElements().size();
    scene.hand.RightClick({0, 0, 0});
    // One text for each of the two supports.
    EXPECT_EQ(scene.hand.Editor()->GetISO()->GetElements().size(), shown + 2);
    scene.hand.Move(first);
    if (ends)
      scene.hand.Escape();
    else
      scene.hand.Click(farAway);
    EXPECT_EQ(scene.Seen(), "12");
    EXPECT_EQ(scene.hand.Editor()->GetPSO()->GetSize(), 0);
    // A click elsewhere takes away the menu alone, while the end of the command leaves nothing
    // behind at all.
    EXPECT_EQ(scene.hand.Editor()->GetISO()->GetElements().size(), ends ? 0 : shown);
  }
}

TEST(SupportMenuTest, WhatWasRemovedMeanwhileIsNeitherChosenNorGiven) {
  for (const bool isElement : {false, true}) {
    SupportMenuScene scene(1);
    scene.hand.RightClick({0, 0, 0});
    scene.hand.Move(first);
    // The text is already pointed at when its sheet or the curve goes, so the click must find out
    // for itself that the object is gone.
    LifeCycleObject_var(isElement ? scene.curve : scene.sheets[0])->remove();
    scene.hand.Click(first);
    EXPECT_EQ(scene.command->taken, 0);
  }
}

TEST(SupportMenuTest, AnotherSupportCanBePickedInTheView) {
  SupportMenuScene scene(1 | 8);
  scene.hand.RightClick({0, 0, 0});
  // Asks for a support that is not in the menu. The curve stays picked meanwhile, and nothing
  // counts as taken before a surface is given.
  scene.hand.Click(otherSupport);
  EXPECT_EQ(scene.command->taken, 0);
  scene.hand.Click({0, 100, 0}); // a curve is no support
  EXPECT_EQ(scene.command->taken, 0);
  // Only the carrier lies here: the sheets end at x = -200 and the curve runs at x = 0.
  scene.hand.Click({150, 150, 0});
  ASSERT_EQ(scene.command->taken, 1);
  EXPECT_TRUE(scene.Support() == scene.carrier);
  EXPECT_TRUE(VEXISpecObject_var(scene.command->value) == scene.curve);
  scene.hand.Click({150, 150, 0});
  EXPECT_EQ(scene.command->taken, 1) << "surfaces are supports only";
}

TEST(SupportMenuTest, ASoleSupportIsOfferedOnlyOnRequest) {
  for (const unsigned options : {1u, 1u | 8u}) {
    SupportMenuScene scene(options);
    scene.Make(scene.LineOn(scene.carrier, 0.75), {scene.sheets[0]});
    const std::size_t shown = scene.hand.Editor()->GetISO()->GetElements().size();
    scene.hand.RightClick({200, 0, 0});
    // With 8 among the options there are two texts, the sole support and the entry for another
    // one; without it no menu is opened.
    EXPECT_EQ(scene.hand.Editor()->GetISO()->GetElements().size() - shown, options & 8 ? 2 : 0);
  }
}

TEST(SupportMenuTest, WhatIsPickedComesWithItsSupportsHighlighted) {
  SupportMenuScene scene(1);
  scene.hand.Move({0, 0, 0});
  // The curve and its two supports, although the mouse is over the curve alone.
  EXPECT_EQ(scene.hand.Editor()->GetPSO()->GetSize(), 3);
  scene.hand.Click({0, 0, 0});
  EXPECT_EQ(scene.command->taken, 1);
  EXPECT_EQ(scene.hand.Editor()->GetHSO()->GetSize(), 3);
}

TEST(SupportMenuTest, AClickOnATextPicksNothingBelowIt) {
  {
    SupportMenuScene scene(1);
    // The line is at x = -400 + 445 = 45, which is column 445 on the screen, the one of first. It
    // has another support than the one expected, so a click that fell through would show in the
    // checks.
    scene.Make(scene.LineOn(scene.carrier, 445. / 800), {scene.sheets[1]}); // below the first text
    scene.hand.RightClick({0, 0, 0});
    scene.hand.Click(first);
    EXPECT_EQ(scene.command->taken, 1);
    EXPECT_TRUE(VEXISpecObject_var(scene.command->value) == scene.curve);
    EXPECT_TRUE(scene.Support() == scene.sheets[0]);
  }
  SupportMenuScene scene(1 | 8);
  scene.hand.Look({0, 0, -1}, {1, 0, 0}); // the curve goes sideways, so the text lies over the sheet alone
  scene.hand.Scale(1);
  scene.hand.Centre({0, 0, 0});
  scene.hand.RightClick({0, 0, 0});
  scene.hand.Click(otherSupport);
  // The carrier is under this text. A click that went through would give it as the support and
  // count at once.
  EXPECT_EQ(scene.command->taken, 0);
  scene.hand.Click({150, 150, 0});
  EXPECT_EQ(scene.command->taken, 1);
  EXPECT_TRUE(scene.Support() == scene.carrier);
}

TEST(SupportMenuTest, AnUndoEndsTheQuestionForASupport) {
  for (const bool asksForAnother : {false, true}) {
    SupportMenuScene scene(1 | 8);
    // Gives the undo a step to take back before the menu is opened.
    scene.hand.Click({0, 0, 0});
    scene.hand.RightClick({0, 0, 0});
    if (asksForAnother)
      scene.hand.Click(otherSupport);
    scene.hand.Undo();
    // The first pick has counted already, so the count starts again for the clicks after the undo.
    scene.command->taken = 0;
    // Another curve would be refused if the question for a support were still open, so taking it
    // shows that the question has ended.
    scene.hand.Click({0, 100, 0});
    EXPECT_EQ(scene.command->taken, 1);
    scene.hand.Click({150, 150, 0}); // a support alone is nothing
    EXPECT_EQ(scene.command->taken, 1);
  }
}

TEST(SupportMenuTest, TheFacesOfOneSolidAreToldApart) {
  SupportMenuScene scene(2);
  // The box reaches from (100, -50, 0) to (200, 50, 100), and the view is centred on its edge at x
  // = 200, z = 100, between the top and a side.
  scene.hand.Add(VEXBodyOf(scene.hand.Factory(), BRepPrimAPI_MakeBox(gp_Pnt(100, -50, 0), 100, 100, 100).Solid()));
  scene.hand.Look({-1, 0, -1}, {0, 1, 0});
  scene.hand.Scale(1);
  scene.hand.Centre({200, 0, 100});
  const auto countLitFaces = [&scene] {
    const auto& items = scene.hand.View()->GetDrawnItems();
    return std::count_if(items.begin(), items.end(), [](const VEXDrawnItem& item) {
      return item.kind == VEXDrawnItem::Faces && item.attributes.IsHighlight();
    });
  };
  // The second round starts with the edge already picked, and what is highlighted from that must
  // not change the number of lit faces.
  for (const bool wasPicked : {false, true}) {
    if (wasPicked)
      scene.hand.Click({200, 0, 100});
    scene.hand.RightClick({200, 0, 100});
    EXPECT_EQ(scene.Texts().size(), 2u);
    EXPECT_EQ(countLitFaces(), 2);
    for (const VEXSpot& text : {first, secondSupport}) {
      scene.hand.Move(text);
      EXPECT_EQ(countLitFaces(), 1);
    }
    scene.hand.Move(farAway);
    EXPECT_EQ(countLitFaces(), 2) << "as before";
    // Closes the menu, so that the next round opens its own.
    scene.hand.Click(farAway);
  }
}

TEST(SupportMenuTest, BesideABorderOfTheViewItStandsInside) {
  for (const VEXMathPoint& corner :
       {VEXMathPoint(-398, 0, 0), VEXMathPoint(398, 0, 0), VEXMathPoint(0, 298, 0), VEXMathPoint(0, -298, 0)}) {
    SupportMenuScene scene(1 | 8);
    // The centre goes the opposite way, so the origin lands beside a border: for (-398, 0, 0) it
    // is at column 400 - 398 = 2.
    scene.hand.Centre(VEXMathPoint() - (corner - VEXMathPoint()));
    scene.hand.RightClick({0, 0, 0});
    // The two supports and the entry for another one.
    EXPECT_EQ(scene.Texts().size(), 3u);
    // Items other than texts give an empty row, so only the pixels of texts have to stay within
    // the 800 by 600 of the view.
    for (const VEXDrawnItem& item : scene.hand.View()->GetDrawnItems())
      for (const VEXMathPoint& pixel :
           item.kind == VEXDrawnItem::Writing ? item.pixels : VEXSharedRow<VEXMathPoint>()) {
        EXPECT_TRUE(pixel.x >= 0 && pixel.x <= 800 && pixel.y >= 0 && pixel.y <= 600) << pixel.x << ' ' << pixel.y;
      }
  }
}

TEST(SupportMenuTest, TheMessageNamesSupportsAsTheMenuDoes) {
  SupportMenuScene scene(1 | 4 | 8);
  scene.hand.Add(scene.LineOn(scene.carrier, 0.75)); // without a history
  scene.hand.Move({200, 0, 0});
  // Read before the menu opens, while the message still belongs to the curve under the mouse.
  const VEXUnicodeString message = VEXApplicationFrame::GetFrame()->GetPrompt();
  scene.hand.RightClick({200, 0, 0});
  for (const std::string& text : scene.Texts())
    if (text.find("...") == std::string::npos) { // another one
      EXPECT_NE(std::string(message.ConvertToChar()).find(text), std::string::npos) << text;
    }
}
