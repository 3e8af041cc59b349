/*
 * Tests picks that a selection command converts or copies before it takes them, and what becomes
 * of the copies at the end. The expected strings give the state and the letters of its elements,
 * with n for one that a conversion made and "to2" for a change of state. Converting and picking
 * must form a single step for undo and redo. Where originals are kept, people work on copies; if
 * that setting is off when OK is pressed, the work passes to the originals and copies that are no
 * longer needed go.
 */
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Circ.hxx>

#include "PickingCommand.h"
#include "VEXApplicationFrame.h"
#include "VEXDiaNoEngine.h"
#include "VEXEventScope.h"
#include "VEXGeoFactory.h"
#include "VEXIFeaturize.h"
#include "VEXKernelBridge.h"
#include "VEXKyCPURTransaction.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDlgSelectorNotifications.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyTopologyServices.h"
#include "VEXSurface.h"

namespace {

struct ConvertedPicks : SelectionCommandTest {
  // Like Raise, but as a step of its own that Undo can take back. The poles are read once before
  // the change, for the undo, and once after it, for the redo; the record has to be made in
  // between.
  static void RaiseInAStep(const VEXISpecObject_var& curve, double height) {
    const VEXEventScope act;
    VEXDiaNoEngine::NewTransaction();
    VEXMathGridOfPoints poles;
    VEXKyCPServices::DecodeSpecGrid(curve, poles, 1, 0);
    auto* record = new VEXKyCPURTransaction(curve, poles, nullptr, nullptr, 0, nullptr);
    Raise(curve, height);
    VEXKyCPServices::DecodeSpecGrid(curve, poles, 1, 0);
    record->SetRedoData(poles, nullptr, nullptr, 0, nullptr);
  }
};

/// Takes faces by an agent of its own.
struct PickingFaces : Picking {
  PickingFaces() : Picking(WithApproximation) {}
  void BuildGraph() override {
    const int flags[] = {ConvertsPicks};
    CreateSelectionStates(1, flags);
    // Only one state was created, so adding an agent to a second one must fail. The agent goes in
    // before the inherited part of the graph is built.
    EXPECT_EQ(AddSelectionAgent(2, faces), E_FAIL);
    EXPECT_EQ(AddSelectionAgent(1, faces), S_OK);
    Command::BuildGraph();
  }
  unsigned char IsFeatureToBeApproximated(const VEXISpecObject_var&) override { return isToBeApproximated; }
  unsigned char ConvertObjects(Features* excluded) override {
    // Unasked means that a picked face is converted without the panel, so a test needs no OK after
    // its click.
    return RunObjectsConversion(excluded, 0, WithCurvesOnFaces | In3D | Unasked);
  }
  VEXKyFeatureImportAgent* const faces =
      new VEXKyFeatureImportAgent("Faces", nullptr, 0x40000, MfLastFeatureSupport, nullptr, 0);
  bool isToBeApproximated = true;
};

/// A field of its panel leads on from the first state as soon as it has an element.
struct Leading : Picking {
  Leading() : Picking(WithApproximation) {}
  HRESULT GetSelectionType(short, VEXListValVEXString& types) override {
    types.Append("VEXIMfMonoDimResult");
    types.Append("VEXIMfBiDimResult");
    return S_OK;
  }
  HRESULT FeatureSelected(const Features& features, const Features& supports) override {
    Picking::FeatureSelected(features, supports);
    int state = 0;
    GetPseudoState(state);
    // Only the first state leads on. An undo or redo also reports the selection, and asking for
    // another change of state then would disturb the steps being replayed.
    if (state != 1 || IsFeatureSelectedCalledFromUndoRedo())
      return S_OK;
    // Goes through the panel, as a field of it would do; 2 is the state to change to.
    const auto wish = VEXVar<VEXKyTransitionNotification>::Take(new VEXKyTransitionNotification);
    wish->SetValue(2);
    _panel->SendNotification(this, wish);
    return S_OK;
  }
};

} // namespace

TEST_F(ConvertedPicks, AFieldLeadsOnWithWhatWasConverted) {
  VEXGeoFactory* factory = hand.Factory();
  const VEXMathPoint ends[] = {{0, -30, 0}, {10, -30, 0}};
  VEXCurve* line = factory->CreateNurbsCurve(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, ends), nullptr);
  // The line runs 4 beside the axis, and acos(0) is a quarter turn, so this is a quarter of a
  // cylinder of radius 4.
  hand.Add(factory->CreateRevolution(line, VEXMathLine({0, -34, 0}, VEXMathI), std::acos(0.)));
  hand.Scale(0.2);
  Start<Leading>();
  EXPECT_EQ(InOrder({Pick('c'), Pick('a')}), "1n to2 2a ");
  // The first undo takes back a; the second takes back the change of state together with the
  // converted pick, so it needs no third.
  EXPECT_EQ(InOrder({Undo(), Undo()}), "2* to1u 1* ");
  // Here y = -32 lies between the axis at -34 and the line at -30, so the click falls on the
  // cylinder. This one needs the panel, and nothing is told before its OK.
  hand.Click({5, -32, 0});
  EXPECT_EQ(Told(), "") << "people are asked first";
  hand.OK("ApproxManagerDialogName");
  EXPECT_EQ(InOrder({Told(), Pick('a')}), "1n to2 2a ");
  EXPECT_EQ(InOrder({Undo(), Undo()}), "2* to1u 1* ");
  // The four elements of the start and the cylinder; the converted copies went with the undo.
  EXPECT_EQ(CountElements(), 5);
  EXPECT_EQ(Pick('b'), "1b to2 ");
}

TEST_F(ConvertedPicks, APickWhoseConversionIsGivenUpWasNone) {
  VEXGeoFactory* factory = hand.Factory();
  const VEXMathPoint ends[] = {{0, -30, 0}, {10, -30, 0}};
  VEXCurve* line = factory->CreateNurbsCurve(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, ends), nullptr);
  hand.Add(factory->CreateRevolution(line, VEXMathLine({0, -34, 0}, VEXMathI), std::acos(0.)));
  hand.Scale(0.2);
  Start(Picking::WithApproximation);
  AskFor(2);
  Pick('s');
  // A plain pick would replace s and one with Control would add to it. Given up, both must leave s
  // selected.
  for (const VEXKeys keys : {VEXNoKey, VEXControl}) {
    hand.Click({5, -32, 0}, keys);
    hand.Cancel("ApproxManagerDialogName");
    EXPECT_EQ(Told(), "2s* ");
    EXPECT_EQ(Letters(Selected()), "s");
  }
  // A single undo reaches the pick of s itself.
  EXPECT_EQ(Undo(), "2* ") << "they left no steps";
}

TEST_F(ConvertedPicks, APickThatMustBeConvertedIsOneStepAndKeepsItsPlace) {
  Start(Picking::WithApproximation);
  EXPECT_EQ(InOrder({Pick('a'), Pick('b', VEXControl)}), "1a 1ab ");
  // Marks the first element as the one to be replaced. The next pick therefore gives "nb" and not
  // "bn".
  Send<VEXKyDlgSelectorReplaceElemEventNotification>([](auto& replaced) { replaced.SetReplacedElementPosition(1); });
  EXPECT_EQ(Pick('c'), "1nb ");
  EXPECT_EQ(CountElements(), 5);
  EXPECT_EQ(Undo(), "1ab* ");
  EXPECT_EQ(CountElements(), 4);
  EXPECT_EQ(Redo(), "1nb* ");
  EXPECT_EQ(CountElements(), 5);

  Undo();
  // With this answer the pick is refused: a and b stay, and no copy is made.
  hand.Answer(2); // no new element is wanted
  EXPECT_EQ(Pick('c'), "1ab* ");
  EXPECT_EQ(CountElements(), 4);
  EXPECT_EQ(Redo(), "1ab* ") << "nor is it taken by a redo";
  EXPECT_EQ(CountElements(), 4);
  EXPECT_EQ(Undo(), "1ab* ");
  EXPECT_EQ(Pick('a'), "1a ") << "it hears picks again";
}

/// Another element takes the place of one whose copy was worked on.
TEST_F(ConvertedPicks, OriginalsTakeOverWhatWasDoneBeforeOtherPicks) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetKeepOriginal(1, 1);
  Start(Picking::WithApproximation | Picking::KeepsOriginals);
  Pick('a');
  Raise(Selected()[1], 7);
  Pick('b');
  // Four elements and a copy each of a and b.
  EXPECT_EQ(CountElements(), 6);
  // From here originals are no longer kept, so at OK the height 7 goes from the copy to a,
  // although a is not selected any more, and both copies vanish.
  settings->SetKeepOriginal(0, 1);
  hand.OK("Panel");
  EXPECT_EQ(CountElements(), 4);
  EXPECT_EQ(Letters(Selected()), "b");
  EXPECT_EQ(HeightOf(elements[0]), 7);
}

/// A was taken out of the selection and added again: its copy has a copy.
TEST_F(ConvertedPicks, AnOriginalTakesOverTheWorkOnACopyOfItsCopy) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetKeepOriginal(1, 1);
  Start(Picking::WithApproximation | Picking::KeepsOriginals);
  // Control adds b, then takes a out and adds it once more, so two elements are selected but the
  // work on a sits on a copy of a copy.
  Pick('a'), Pick('b', VEXControl), Pick('a', VEXControl), Pick('a', VEXControl);
  ASSERT_EQ(Selected().Size(), 2);
  for (const VEXISpecObject_var& copy : Selected())
    Raise(copy, 1);
  settings->SetKeepOriginal(0, 1);
  hand.OK("Panel");
  EXPECT_EQ(CountElements(), 4);
  EXPECT_EQ(HeightOf(elements[0]), 1);
  EXPECT_EQ(HeightOf(elements[1]), 1);
}

/// A curve is worked on, let go and picked again, or its copy is. Then originals are no longer to be kept.
TEST_F(ConvertedPicks, NothingThatWasDoneIsLostWhereAnOriginalHasTwoCopies) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  const struct {
    bool isCopyPicked;
    double onSecond, onOriginal, height;
    // How many worked copies are left over. A 0 in the columns before means that nothing is done
    // there. In the second case the first copy is raised by 7 and the second by 3: the curve ends
    // at 3 and the first copy stays, so 1 more.
    int more;
  } cases[] = {{false, 0, 0, 7, 0}, // an untouched copy never wins
               {false, 3, 0, 3, 1}, // of two the last one does
               {false, 0, 5, 5, 1}, // and so does the original
               {false, 3, 5, 5, 2}, {true, 0, 0, 7, 0}, {true, 3, 0, 10, 0}};
  for (const auto& [isCopyPicked, onSecond, onOriginal, height, more] : cases) {
    settings->SetKeepOriginal(1, 1);
    VEXISpecObject_var curve = hand.AddCurve({{0, 50, 0}, {10, 50, 0}});
    const int before = CountElements();
    Start(Picking::WithApproximation | Picking::KeepsOriginals);
    hand.PickInTree(curve);
    const VEXISpecObject_var copy = Selected()[1];
    Raise(copy, 7);
    Pick('.');
    hand.PickInTree(isCopyPicked ? copy : curve);
    // Either pick has made a copy, even where the second one was of a copy.
    ASSERT_EQ(CountElements(), before + 2);
    if (onSecond)
      Raise(Selected()[1], onSecond);
    settings->SetKeepOriginal(0, 1);
    // The setting is already off, so this pick takes the curve itself and the work is done on the
    // original.
    if (onOriginal) {
      hand.PickInTree(curve);
      Raise(curve, onOriginal);
    }
    hand.OK("Panel");
    EXPECT_EQ(HeightOf(curve), height);
    EXPECT_EQ(CountElements(), before + more);
    EXPECT_EQ(Selected()[1], onOriginal ? VEXISpecObject_var() : curve);
    // Keeps the selection of this round from being taken up by the command of the next.
    hand.Editor()->GetCSO()->Empty();
  }
}

/// What the command does to share nothing with others is no work of people.
TEST_F(ConvertedPicks, AnOriginalThatIsPickedOnceMoreStillTakesOverTheWork) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetKeepOriginal(1, 1);
  Start(Picking::WithApproximation | Picking::KeepsOriginals | Picking::Isolates);
  Pick('a');
  Raise(Selected()[1], 7);
  settings->SetKeepOriginal(0, 1);
  // Now the original itself is selected. Nobody has raised it by hand, so the 7 of its copy must
  // still reach it.
  hand.PickInTree(elements[0]);
  hand.OK("Panel");
  EXPECT_EQ(CountElements(), 4);
  EXPECT_EQ(HeightOf(elements[0]), 7);
}

/// The copy of a curve is worked on, then something else is done and taken back.
TEST_F(ConvertedPicks, WorkThatWasTakenBackIsNone) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  // The lambdas hold this by reference, so they work on the curve that each round puts here.
  VEXISpecObject_var curve;
  // Lets the first copy go, makes a second one by picking the curve again, and raises it by 3 in a
  // step that can be undone.
  const auto workOnAnotherCopy = [&] {
    Pick('.');
    hand.PickInTree(curve);
    RaiseInAStep(Selected()[1], 3);
  };
  const struct {
    const char* what;
    std::function<void()> act;
    double height;
  } cases[] = {{"another copy", [&] { workOnAnotherCopy(), hand.Undo(); }, 7},
               {"the first copy", [&] { hand.Undo(), workOnAnotherCopy(); }, 3},
               {"the original", [&] { RaiseInAStep(curve, 3), hand.Undo(); }, 7},
               {"a pick of the original",
                [&] {
                  // Switched off before the pick, so that it takes the original instead of making
                  // one more copy.
                  settings->SetKeepOriginal(0, 1);
                  hand.PickInTree(curve);
                  hand.Undo();
                },
                7}};
  for (const auto& [what, act, height] : cases) {
    settings->SetKeepOriginal(1, 1);
    curve = hand.AddCurve({{0, 50, 0}, {10, 50, 0}});
    const int before = CountElements();
    Start(Picking::WithApproximation | Picking::KeepsOriginals | Picking::Isolates);
    hand.PickInTree(curve);
    RaiseInAStep(Selected()[1], 7);
    act();
    settings->SetKeepOriginal(0, 1);
    hand.OK("Panel");
    EXPECT_EQ(HeightOf(curve), height) << what;
    // The curve alone remains, as no case leaves two copies with work that still counts.
    EXPECT_EQ(CountElements(), before) << what;
    hand.Editor()->GetCSO()->Empty();
  }
}

TEST_F(ConvertedPicks, ACopyStaysWhenOnlyItsOrderHasChanged) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetKeepOriginal(1, 1);
  Start(Picking::WithApproximation | Picking::KeepsOriginals);
  Pick('a');
  const VEXISpecObject_var copy = Selected()[1];
  {
    const VEXEventScope act;
    VEXMathGridOfPoints poles;
    VEXKyCPServices::DecodeSpecGrid(copy, poles, 1, 0);
    const VEXKnotVector straight(1, 0, 2);
    // The poles go back as they were read and only the knots differ. A comparison of heights or
    // poles alone would take the copy for untouched and remove it.
    VEXKyCPServices::ModifyGeometry(copy, poles, &straight, nullptr, 0, nullptr, 1, 0);
  }
  Pick('.');
  hand.OK("Panel");
  EXPECT_TRUE(copy->GetContainer());
  // Comes after OK on purpose: switched off earlier, the original would have taken over the work
  // and the copy would not be there to look at.
  settings->SetKeepOriginal(0, 1);
}

TEST_F(ConvertedPicks, CopiesThatServeNobodyGoAtTheEnd) {
  Start(Picking::WithApproximation);
  // The redo brings the copy of c back, and the pick of a then leaves it without use, so OK has to
  // remove it.
  Pick('c'), Undo(), Redo();
  Pick('a');
  hand.OK("Panel");
  EXPECT_EQ(CountElements(), 4) << "the line was picked by mistake";
  // Remembered to show that a cancelled command, which made and dropped a copy, adds nothing to
  // the undo steps.
  const VEXUndoRequest* last = VEXDiaNoEngine::GetNoEngine()->GetLastUndoRequest();
  Start(Picking::WithApproximation);
  Pick('c');
  hand.Cancel("Panel");
  EXPECT_EQ(CountElements(), 4) << "nothing came of it";
  EXPECT_EQ(VEXDiaNoEngine::GetNoEngine()->GetLastUndoRequest(), last);
  Start(Picking::WithApproximation);
  Pick('c');
  // This work is what keeps the copy: it is not selected at OK either, but it stays and makes
  // five.
  Raise(Selected()[1], 1);
  Pick('a');
  hand.OK("Panel");
  EXPECT_EQ(CountElements(), 5) << "somebody has worked on it";
}

TEST_F(ConvertedPicks, AConversionTakenBackWhileItsPanelWaitsIsOver) {
  VEXGeoFactory* factory = hand.Factory();
  const VEXMathPoint ends[] = {{0, -30, 0}, {10, -30, 0}};
  VEXCurve* line = factory->CreateNurbsCurve(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, ends), nullptr);
  VEXSurface* cylinder = factory->CreateRevolution(line, VEXMathLine({0, -34, 0}, VEXMathI), std::acos(0.));
  elements[3] = hand.Add(cylinder);
  hand.Scale(0.2);
  Start(Picking::WithApproximation);
  Pick('a');
  AskFor(2);
  hand.Click({5, -32, 0});
  EXPECT_EQ(Told(), "") << "people are asked first";
  // Held by reference, so the comparisons below see the prompt as it is at that moment.
  const VEXUnicodeString& prompt = VEXApplicationFrame::GetFrame()->GetPrompt();
  EXPECT_EQ(prompt, "Modify the options / accept or exit the approximation");
  // The undo ends the waiting conversion, and its prompt has to go with it.
  EXPECT_EQ(Undo(), "2* ");
  EXPECT_EQ(prompt, "");
  EXPECT_EQ(Redo(), "2* ") << "it is not begun again";
  EXPECT_EQ(Selected().Size(), 0);
  EXPECT_EQ(Undo(), "2* ");
  // The command is still usable after that: it changes its state, takes b, and an undo leads back
  // to a.
  EXPECT_EQ(InOrder({AskFor(1), Pick('b'), Undo()}), "to1 1b 1a* ");
  EXPECT_EQ(CountElements(), 5);
  AskFor(2);
  hand.Click({5, -32, 0});
  EXPECT_NE(prompt, "");
  // This time the command ends while the panel waits, and again no prompt may be left over.
  hand.Escape();
  EXPECT_EQ(prompt, "");
}

TEST_F(ConvertedPicks, OneFaceOfSeveralBecomesAnElementOfItsOwn) {
  const auto facesOf = [](const VEXISpecObject_var& feature) {
    VEXListPtrVEXCell faces;
    FindBodyInSpec(feature)->GetAllCells(faces, 2);
    return faces;
  };
  VEXMathGridOfPoints poles(2, 2);
  for (int n = 0; n < 4; ++n)
    poles.SetPoint(n / 2, n % 2, {10 + 10.0 * (n / 2), -20 + 10.0 * (n % 2), 0});
  VEXBody* both = nullptr;
  CreateBodyFromCell(hand.Factory(), facesOf(elements[3])[1], 0, both, nullptr, nullptr);
  // Adds the square to the domain that holds the first face, so the feature has two faces, of
  // which only one is picked.
  both->GetDomain(1)->AddCell(facesOf(hand.AddSurface(poles))[1]);
  const VEXISpecObject_var pair = hand.Add(both);
  Start<PickingFaces>();
  const auto features = [this] { return hand.Document()->GetPartContainer()->GetFeatures().size(); };
  const std::size_t before = features();
  hand.Click({15, -15, 0});
  EXPECT_EQ(Told(), "1n ");
  // One more and not two: just the converted face may remain of what the pick created.
  EXPECT_EQ(features(), before + 1) << "what stood for the face is gone";
  Features selected, supports;
  command->GetSelection(1, selected, supports);
  EXPECT_EQ(facesOf(selected[1]).Size(), 1);
  // The body with both faces is left whole; the picked face was copied out of it.
  EXPECT_EQ(facesOf(pair).Size(), 2);
  EXPECT_EQ(Undo(), "1* ");
  EXPECT_EQ(features(), before);
}

TEST_F(ConvertedPicks, APickedBorderOfASheetBecomesACurve) {
  const gp_Circ circle(gp_Ax2(gp_Pnt(5, 35, 0), gp::DZ()), 5);
  const VEXISpecObject_var disc = hand.Add(VEXBodyOf(
      hand.Factory(), BRepBuilderAPI_MakeFace(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(circle))).Face()));
  hand.Scale(0.2);
  Start<PickingFaces>();
  // The first spot lies on the circle, as 5 - 5 is 0, so the click meets the border and not the
  // inside of the disc.
  for (const VEXMathPoint& spot : {VEXMathPoint(0, 35, 0), VEXMathPoint(5, -20, 0)}) {
    hand.Click(spot);
    EXPECT_EQ(Told(), "1n ");
    VEXListPtrVEXCell faces;
    FindBodyInSpec(Selected()[1])->GetAllCells(faces, 2);
    // No face at all: what was made of the picked border is a curve, not a piece of the sheet.
    EXPECT_EQ(faces.Size(), 0);
  }
}
