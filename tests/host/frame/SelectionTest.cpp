/*
 * Checks the editor's sets of objects and what the views show of them. Hovering fills the PSO,
 * clicks fill the CSO, and the HSO keeps selected objects highlighted after the pointer has left.
 * Further tests work on sets directly, to check how members are matched and walked, and on the
 * interactive sets, whose members are drawn in every view. While a command runs, mouse events go
 * to it and leave the selection alone.
 */
#include "Office.h"
#include "VEX3DPointRep.h"
#include "VEXCompanion.h"
#include "VEXVisManager.h"

namespace {

/// Something shown that belongs to no document.
struct Mark : VEXClass<Mark, VEXI3DGeoVisu> {
  // Both GiveRep and GetRep hand out this member, so a test can swap the representation without
  // anyone being told until the set is updated.
  VEXVar<VEXRep> rep = VEXVar<VEXRep>::Take(new VEX3DPointRep({0, 40, 0}));
  VEXRep* GiveRep() override { return rep; }
  VEXRep* GetRep() override { return rep; }
  int ModifyRep(const VEXNotification&) override { return 1; }
  void UnreferenceRep() override {}
};

// Adds nothing of its own: that it is running is what the test needs.
struct WaitingCommand : VEXClass<WaitingCommand, VEXCommand> {};

// Compares addresses, so a representation that was replaced counts as gone even if the new one
// looks alike.
bool IsDrawn(VEXFrmWindow* window, const VEXRep* rep) {
  const std::vector<VEXDrawnItem>& items = window->GetViewer()->GetCore()->GetDrawnItems();
  return std::any_of(items.begin(), items.end(), [rep](const VEXDrawnItem& item) { return item.rep == rep; });
}

} // namespace

using SelectionTest = Office;

TEST_F(SelectionTest, HoveringAndClickingFillTheSets) {
  // The order is PSO, HSO, CSO and then the highlighted items in the window, read afresh at each
  // call.
  const auto sizes = [&] {
    return std::vector{editor->GetPSO()->GetSize(), editor->GetHSO()->GetSize(), editor->GetCSO()->GetSize(),
                       CountHighlighted(window)};
  };
  using Sizes = std::vector<int>;
  Move(window, 320, 300);
  EXPECT_EQ(sizes(), (Sizes{1, 0, 0, 1}));
  Move(window, 400, 300);
  EXPECT_EQ(sizes(), (Sizes{0, 0, 0, 0}));
  Click(window, 320, 300);
  // The left plate is in all three sets, but its one face is lit once.
  EXPECT_EQ(sizes(), (Sizes{1, 1, 1, 1}));
  Move(window, 480, 300); // the selected one stays highlighted
  EXPECT_EQ(sizes(), (Sizes{1, 1, 1, 2}));
  Click(window, 480, 300, 4);
  EXPECT_EQ(sizes(), (Sizes{1, 2, 2, 2}));
  Click(window, 400, 300, 4); // nothing there, but Control keeps what is selected
  EXPECT_EQ(sizes(), (Sizes{0, 2, 2, 2}));
  // The second click with Control takes the right plate out again. It is still under the pointer,
  // so two faces stay lit: the left one selected, the right one hovered.
  Click(window, 480, 300, 4);
  EXPECT_EQ(sizes(), (Sizes{1, 1, 1, 2}));
  Click(window, 400, 300);
  EXPECT_EQ(sizes(), (Sizes{0, 0, 0, 0}));
}

TEST_F(SelectionTest, AnEditedObjectStaysHighlighted) {
  Click(window, 320, 300);
  const VEXI3DGeoVisu_var shown(left);
  // Holding the old representation keeps its address from being used again, so the comparison
  // below really shows that a new one was built.
  const VEXVar<VEXRep> former = shown->GetRep();
  VEXVisManager::GetVisManager()->Inform(VEXModify(left, VEXBaseUnknown::ClassId()));
  EXPECT_EQ(CountHighlighted(window), 1);
  EXPECT_NE(shown->GetRep(), static_cast<VEXRep*>(former));
  // The light must also go out on the new representation, which was not there when the plate was
  // selected.
  Click(window, 400, 300);
  EXPECT_EQ(CountHighlighted(window), 0);
}

TEST_F(SelectionTest, WhatIsShownLaterIsHighlightedIfItIsSelected) {
  const VEXI3DGeoVisu_var shown(left);
  const auto path = VEXPathElement_var::Take(new VEXPathElement({model->part, left}));
  for (int times = 0; times < 2; ++times) { // the plate, then its face
    {
      const VEXEventScope act;
      const VEXVar<VEXRep> former = shown->GetRep();
      // The order matters: the plate gives up its representation, the path joins the set while
      // there is nothing to light, and the one built afterwards must come up highlighted.
      shown->UnreferenceRep();
      editor->GetHSO()->AddElement(path);
      shown->GiveRep()->TakePlaceOf(former);
      // Destroyed last, since the new representation has to take its place first.
      former->Destroy();
    }
    EXPECT_EQ(CountHighlighted(window), 1);
    editor->GetHSO()->Empty();
    // The path grows by the face after the set was emptied, so the second round adds it as a path
    // of three elements.
    path->AddChild(left->face);
  }
}

TEST_F(SelectionTest, DragsAndSecondPressesSelectNothing) {
  VEXViewer* viewer = window->GetViewer();
  viewer->UserMouse(VEXMousePress, 320, 300, 0);
  // Ten pixels further is still on the plate, which reaches to 340, so it is the drag and not a
  // miss that selects nothing.
  viewer->UserMouse(VEXMouseMove, 330, 300, 0);
  viewer->UserMouse(VEXMouseRelease, 330, 300, 0);
  EXPECT_EQ(editor->GetCSO()->GetSize(), 0);
  Click(window, 320, 300, 4);
  // With Control held, a second click that counted would take the plate out again and leave 0.
  viewer->UserMouse(VEXMouseSecondPress, 320, 300, 4);
  viewer->UserMouse(VEXMouseRelease, 320, 300, 4);
  EXPECT_EQ(editor->GetCSO()->GetSize(), 1) << "the second click of a double click toggles nothing";
}

TEST_F(SelectionTest, ARunningCommandHasTheMouseToItself) {
  frame.UserStart(new WaitingCommand);
  Click(window, 320, 300);
  editor->UserPickInTree(left, 0);
  // Sizes are not negative, so a sum of 0 means that both sets are empty.
  EXPECT_EQ(editor->GetPSO()->GetSize() + editor->GetCSO()->GetSize(), 0);
  frame.UserCancel();
  editor->UserPickInTree(left, 0);
  ASSERT_EQ(editor->GetCSO()->GetSize(), 1);
  EXPECT_FALSE(VEXVar<VEXGraphicPathElement>(editor->GetCSO()->GetElement(1)));
  // Part and plate: a pick in the tree does not reach down to the face.
  EXPECT_EQ(editor->GetCSO()->GetElement(1)->GetSize(), 2);
  EXPECT_EQ(CountHighlighted(window), 1);
}

TEST_F(SelectionTest, MembersMayGoWhileTheSetIsWalked) {
  VEXSO set;
  // The casts give the list one common type, as plates and model differ.
  for (VEXBaseUnknown* object :
       {static_cast<VEXBaseUnknown*>(left), static_cast<VEXBaseUnknown*>(right), static_cast<VEXBaseUnknown*>(model)})
    set.Append(VEXPathElement_var::Take(new VEXPathElement(object)));
  std::vector<VEXBaseUnknown*> seen;
  set.InitElementList();
  while (VEXPathElement* path = set.NextElement()) {
    // Read before the removal, because the set may hold the last reference to the path.
    seen.push_back(path->GetElement(1));
    set.RemoveElement(path);
  }
  // Each member is seen once and in order, so removing the current one neither skips the next nor
  // ends the walk.
  EXPECT_EQ(seen, (std::vector<VEXBaseUnknown*>{left, right, model}));
  EXPECT_EQ(set.GetSize(), 0);
}

TEST_F(SelectionTest, MembersAreKnownByWhatTheyHoldNow) {
  VEXSO set;
  // Makes a new path each time, so a match can come from the elements alone and not from the
  // address.
  const auto path = [](VEXBaseUnknown* object) { return VEXPathElement_var::Take(new VEXPathElement(object)); };
  const VEXPathElement_var first = path(left), second = path(right);
  set.AddElement(first);
  set.AddElement(second);
  EXPECT_TRUE(set.IsMember(path(left)));
  // Changes a path that is already in the set. The member now reads model, left, so a path of the
  // left plate alone no longer matches it.
  first->AddFather(model);
  const VEXPathElement_var longer = path(left);
  EXPECT_FALSE(set.IsMember(longer));
  longer->AddFather(model);
  EXPECT_TRUE(set.IsMember(longer));
  first->RemoveElement(model);
  first->RemoveElement(left);
  // Both members now hold just the right plate. One removal takes out one of them, so another is
  // needed before the set is empty.
  first->AddChild(right); // as the other now
  set.RemoveElement(path(right));
  EXPECT_TRUE(set.IsMember(path(right)));
  set.RemoveElement(path(right));
  EXPECT_EQ(set.GetSize(), 0);
}

TEST_F(SelectionTest, InteractiveSetsShowTheirMembersInAllViews) {
  VEXFrmWindow* second = OpenWindow(editor);
  const auto mark = VEXVar<Mark>::Take(new Mark);
  VEXISO* set = editor->GetISO();
  set->AddElement(mark);
  // Added twice but held once: the single removal further down takes it out of this set.
  set->AddElement(mark);
  // Opened after the mark was added, so it has to catch up with what the set already holds.
  VEXFrmWindow* third = OpenWindow(editor);
  for (VEXFrmWindow* view : {window, second, third})
    EXPECT_TRUE(IsDrawn(view, mark->rep));

  // The old representation is kept alive so that the views can be asked whether they still draw
  // it.
  const VEXVar<VEXRep> former = std::exchange(mark->rep, VEXVar<VEXRep>::Take(new VEX3DPointRep({0, -40, 0})));
  set->UpdateElement(mark);
  for (VEXFrmWindow* view : {window, second, third}) {
    EXPECT_TRUE(IsDrawn(view, mark->rep));
    EXPECT_FALSE(IsDrawn(view, former));
  }

  editor->GetSecondISO()->AddElement(mark);
  set->RemoveElement(mark);
  EXPECT_TRUE(IsDrawn(window, mark->rep)); // the other set still has it
  editor->GetSecondISO()->RemoveElement(mark);
  // Updating an object that is no longer a member must not bring it back into the views.
  set->UpdateElement(mark);
  set->RemoveElement(left); // a stranger
  for (VEXFrmWindow* view : {window, second, third})
    EXPECT_FALSE(IsDrawn(view, mark->rep));
}

TEST_F(SelectionTest, ARunningCommandHearsWhatIsDoneToObjectsAndToTheBackground) {
  struct Picking : VEXClass<Picking, VEXCommand> {
    explicit Picking(std::vector<std::string>& heard) : heard(heard) {}
    VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification* event) override {
      const auto path = VEXGetCompanion<VEXPathElement>(sender, event);
      // Skipping three characters drops the VEX prefix, so VEXSelector is written as Selector. The
      // size of the path follows if the event has one.
      heard.push_back(std::string(sender->IsA() + 3) + " " + (event->IsA() + 3) +
                      (path ? " " + std::to_string(path->GetSize()) : ""));
      // The notification ends here and is not passed on to another command.
      return VEXNotifDontTransmit;
    }
    // The list belongs to the test, so it can be read whatever becomes of the command.
    std::vector<std::string>& heard;
  };
  std::vector<std::string> heard;
  frame.UserStart(new Picking(heard));
  Move(window, 320, 300);
  Move(window, 321, 300);
  Move(window, 480, 300); // each object is met anew
  Click(window, 400, 300);
  // The first move meets the left plate and the second stays on it. The third leaves it for the
  // right one, and the click's own move leaves that for empty ground, which ends without a path.
  // From there on the indicator speaks for the background, through the press and the release.
  EXPECT_EQ(heard, (std::vector<std::string>{"Selector Preactivate 3", "Selector Move 3", "Selector EndPreactivate 3",
                                             "Selector Preactivate 3", "Selector EndPreactivate",
                                             "3DIndicator Preactivate", "3DIndicator Activate",
                                             "3DIndicator BeginManipulate", "3DIndicator EndManipulate"}));
  EXPECT_EQ(editor->GetCSO()->GetSize(), 0);
}
