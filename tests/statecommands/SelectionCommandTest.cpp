#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Circ.hxx>

#include "VEXApplicationFrame.h"
#include "VEXCommandSelector.h"
#include "VEXDlgDialog.h"
#include "VEXDomain.h"
#include "VEXDriver.h"
#include "VEXError.h"
#include "VEXFace.h"
#include "VEXGeoFactory.h"
#include "VEXIDescendants.h"
#include "VEXIFeaturize.h"
#include "VEXKernelBridge.h"
#include "VEXKyCPServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDlgSelectorNotifications.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyModelServices.h"
#include "VEXKySelectionBaseStateCommand.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyTransitionNotification.h"
#include "VEXPartContainer.h"
#include "VEXRevolution.h"
#include "VEXSurface.h"

namespace {

using Features = VEXListValVEXISpecObject_var;
using Command = VEXKySelectionBaseStateCommand;

std::string InOrder(std::initializer_list<std::string> told) { // a sum may be made in any order
  std::string all;
  for (const std::string& each : told)
    all += each;
  return all;
}

/// Tells what it hears: the state, what is selected there, and why.
struct Picking : Command {
  explicit Picking(unsigned flags = 0, std::uint64_t behaviour = 0) : Command("Picking", behaviour, VEXCommandMode(3)) {
    _agentFlags = WithOKAndCancel | flags;
    _panel = new VEXDlgDialog(nullptr, "Panel", VEXDlgDiaOK | VEXDlgDiaCancel);
    _panel->SetFather(this);
    InitCommand();
  }
  void BuildGraph() override {
    CreateSelectionStates(2, nullptr);
    Command::BuildGraph();
  }
  HRESULT GetSelectionType(short state, VEXListValVEXString& types) override {
    types.Append(state == 1 ? "VEXIMfMonoDimResult" : "VEXIMfBiDimResult");
    return S_OK;
  }
  unsigned char IsTransitionOK(short, short) override { return mayLeave; }
  unsigned char IsFeatureToBeApproximated(const VEXISpecObject_var&) override { return Fail("choice") == S_OK; }
  void OkModification() override {
    Fail("ok");
    Command::OkModification();
  }
  HRESULT FeatureSelected(const Features& features, const Features& supports) override {
    EXPECT_EQ(features.Size(), supports.Size());
    int state = 0;
    GetPseudoState(state);
    told += std::to_string(state) + letters(features) + (IsFeatureSelectedCalledFromUndoRedo() ? "* " : " ");
    return Fail("selected");
  }
  HRESULT StateChanged(short state) override {
    told += "to" + std::to_string(state) + (IsStateChangedFromUndo() ? "u " : IsStateChangedFromRedo() ? "r " : " ");
    return Fail("state");
  }
  std::function<std::string(const Features&)> letters;
  std::string told;
  bool mayLeave = true;
  const char* failing = ""; // the next time

private:
  void RetrieveSubElements() override { Fail("conversion"); }
  HRESULT Fail(const char* where) {
    if (std::string_view(where) == failing) {
      failing = "";
      throw VEXError("No sweep along this one");
    }
    return S_OK;
  }
};

/// Curves a to c at y = 0, 10, 20, of which c is a line and no spline, and the sheet s below them.
struct SelectionCommandTest : testing::Test {
  SelectionCommandTest() {
    for (const double y : {0.0, 10.0})
      elements.push_back(hand.AddCurve({{0, y, 0}, {5, y + 1, 0}, {10, y, 0}}));
    VEXLine* line = hand.Factory()->CreateLine(VEXMathPoint(0, 20, 0), VEXMathPoint(10, 20, 0));
    line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(10)));
    elements.push_back(hand.Add(line));
    VEXMathGridOfPoints poles(2, 2);
    for (int n = 0; n < 4; ++n)
      poles.SetPoint(n / 2, n % 2, {10.0 * (n / 2), -20 + 10.0 * (n % 2), 0});
    elements.push_back(hand.AddSurface(poles));
    hand.Scale(0.1);
    hand.Centre({5, 0, 0});
  }
  template <class Started = Picking, class... Arguments> void Start(Arguments... arguments) {
    command = new Started(arguments...);
    command->letters = [this](const Features& features) { return Letters(features); };
    hand.Start(command);
  }
  std::string Letters(const Features& features) const { // n: a new one
    std::string letters;
    for (const VEXISpecObject_var& one : features) {
      const auto found = std::ranges::find(elements, one);
      letters += found == elements.end() ? 'n' : "abcs"[found - elements.begin()];
    }
    return letters;
  }
  std::string Told() { return std::exchange(command->told, ""); }
  std::string Pick(char letter, VEXKeys keys = VEXNoKey) { // . is the background
    const VEXMathPoint spots[] = {{5, 0.5, 0}, {5, 10.5, 0}, {5, 20, 0}, {5, -15, 0}, {5, 5, 0}};
    hand.Click(spots[std::string("abcs.").find(letter)], keys);
    return Told();
  }
  std::string Undo() { return hand.Undo(), Told(); }
  std::string Redo() { return hand.Redo(), Told(); }
  template <class Notification> std::string Send(const std::function<void(Notification&)>& fill = {}) {
    const auto notification = VEXVar<Notification>::Take(new Notification);
    if (fill)
      fill(*notification);
    VEXCommand field(command, "Field"); // somewhere in the panel
    field.SendNotification(command, notification);
    return Told();
  }
  std::string AskFor(int state) {
    return Send<VEXKyTransitionNotification>([state](auto& wish) { wish.SetValue(state); });
  }
  Features Selected() const {
    Features selected;
    for (const VEXPathElement_var& path : hand.Editor()->GetCSO()->GetElements())
      selected.Append(GetFeature(path));
    return selected;
  }
  static double HeightOf(const VEXISpecObject_var& curve) {
    VEXMathGridOfPoints poles;
    VEXKyCPServices::DecodeSpecGrid(curve, poles, 1, 0);
    return poles(0, 0).z;
  }
  static void Raise(const VEXISpecObject_var& curve, double height) {
    VEXMathGridOfPoints poles;
    VEXKyCPServices::DecodeSpecGrid(curve, poles, 1, 0);
    for (int i = 0; i < poles.GetNbRows(); ++i)
      poles(i, 0).z += height;
    const VEXKnotVector arc(poles.GetNbRows() - 1);
    VEXKyCPServices::ModifyGeometry(curve, poles, &arc, nullptr, 0, nullptr, 1, 0);
  }
  int CountElements() { return VEXIDescendants_var(hand.Document()->GetPart())->GetNumberOfChildren(); }

  VEXDriver hand;
  std::vector<VEXISpecObject_var> elements;
  Picking* command = nullptr;
};

} // namespace

TEST_F(SelectionCommandTest, EachPickIsOneStepBackAndForth) {
  Start();
  EXPECT_EQ(InOrder({Pick('a'), Pick('b'), Pick('a', VEXControl), Pick('b', VEXControl)}), "1a 1b 1ba 1a ");
  EXPECT_EQ(InOrder({Pick('.', VEXControl), Pick('s'), Pick('.')}), "1 ") << "neither Control nor a sheet empties it";
  EXPECT_EQ(InOrder({Undo(), Undo(), Undo(), Undo(), Undo()}), "1a* 1ba* 1b* 1a* 1* ");
  EXPECT_THROW(Undo(), std::runtime_error) << "what was there before the command stays";
  EXPECT_EQ(InOrder({Redo(), Redo(), Pick('c'), Undo()}), "1a* 1b* 1c 1b* ");
}

TEST_F(SelectionCommandTest, StatesFollowTheFieldsAndUndo) {
  Start();
  EXPECT_EQ(InOrder({AskFor(1), AskFor(3), Pick('a'), AskFor(2), Pick('a'), Pick('s')}), "1a to2 2s ");
  EXPECT_EQ(GetFeature(hand.Editor()->GetCSO()->GetElement(1)), elements[3]);
  EXPECT_EQ(InOrder({Undo(), Undo()}), "2* to1u ");
  EXPECT_EQ(GetFeature(hand.Editor()->GetCSO()->GetElement(1)), elements[0]);
  EXPECT_EQ(InOrder({Pick('b'), Undo(), Redo()}), "1b 1a* 1b* ");
  EXPECT_EQ(InOrder({AskFor(2), Undo(), Redo()}), "to2 to1u to2r ");
  Features other;
  other.Append(elements[3]);
  EXPECT_EQ(command->SetSelection(1, other, {}), S_OK);
  EXPECT_EQ(hand.Editor()->GetCSO()->GetSize(), 0) << "that of another state is not shown";
  command->mayLeave = false;
  EXPECT_EQ(AskFor(1), "to2 ");
  command->mayLeave = true;
  EXPECT_EQ(AskFor(1), "to1 ");
}

TEST_F(SelectionCommandTest, ItsListAddsReplacesAndRemoves) {
  Start();
  Pick('a');
  Send<VEXKyDlgSelectorOpenEventNotification>();
  EXPECT_EQ(Pick('b'), "1ab ");
  Send<VEXKyDlgSelectorReplaceElemEventNotification>([](auto& replaced) { replaced.SetReplacedElementPosition(1); });
  EXPECT_EQ(InOrder({Pick('c'), Undo(), Redo(), Pick('a')}), "1cb 1ab* 1cb* 1cba ");
  const auto keep = [this](const std::vector<int>& kept) {
    return Send<VEXKyDlgSelectorRemoveElemEventNotification>([&](auto& removed) {
      Features list;
      for (const int i : kept)
        list.Append(elements[static_cast<std::size_t>(i)]);
      removed.SetListOfSpecToKeep(list);
    });
  };
  EXPECT_EQ(InOrder({keep({2, 0}), keep({}), Undo(), Undo()}), "1ca 1 1ca* 1cba* ");
  Send<VEXKyDlgSelectorCloseEventNotification>();
  EXPECT_EQ(Pick('b'), "1b ");
}

TEST_F(SelectionCommandTest, APickThatMustBeConvertedIsOneStepAndKeepsItsPlace) {
  Start(Picking::WithApproximation);
  EXPECT_EQ(InOrder({Pick('a'), Pick('b', VEXControl)}), "1a 1ab ");
  Send<VEXKyDlgSelectorReplaceElemEventNotification>([](auto& replaced) { replaced.SetReplacedElementPosition(1); });
  EXPECT_EQ(Pick('c'), "1nb ");
  EXPECT_EQ(CountElements(), 5);
  EXPECT_EQ(Undo(), "1ab* ");
  EXPECT_EQ(CountElements(), 4);
  EXPECT_EQ(Redo(), "1nb* ");
  EXPECT_EQ(CountElements(), 5);

  Undo();
  hand.Answer(2); // no new element is wanted
  EXPECT_EQ(Pick('c'), "1ab* ");
  EXPECT_EQ(CountElements(), 4);
  EXPECT_EQ(InOrder({Redo(), Undo()}), "1ab* 1ab* ") << "nor is it taken by a redo";
  EXPECT_EQ(Pick('a'), "1a ") << "it hears picks again";
}

/// Another element takes the place of one whose copy was worked on.
TEST_F(SelectionCommandTest, OriginalsTakeOverWhatWasDoneBeforeOtherPicks) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetKeepOriginal(1, 1);
  Start(Picking::WithApproximation | Picking::KeepsOriginals);
  Pick('a');
  Raise(Selected()[1], 7);
  Pick('b');
  EXPECT_EQ(CountElements(), 6);
  settings->SetKeepOriginal(0, 1);
  hand.OK("Panel");
  EXPECT_EQ(CountElements(), 4);
  EXPECT_EQ(Letters(Selected()), "b");
  EXPECT_EQ(HeightOf(elements[0]), 7);
}

/// A was taken out of the selection and added again: its copy has a copy.
TEST_F(SelectionCommandTest, AnOriginalTakesOverTheWorkOnACopyOfItsCopy) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetKeepOriginal(1, 1);
  Start(Picking::WithApproximation | Picking::KeepsOriginals);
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

TEST_F(SelectionCommandTest, WhatFailsInItIsToldAndItGoesOn) {
  const struct {
    unsigned flags; // with approximation c is converted first
    const char *failing, *undone;
  } cases[] = {{0, "selected", "1c* 1a* "},
               {Picking::WithApproximation, "selected", "1n* 1a* "},
               {Picking::WithApproximation, "choice", "1a* 1* "}, // c was never taken
               {Picking::WithApproximation, "conversion", "1a* 1* "}};
  for (const auto& [flags, failing, undone] : cases) {
    Start(flags);
    Pick('a');
    hand.Messages();
    command->failing = failing;
    Pick('c');
    ASSERT_FALSE(hand.Messages().empty());
    EXPECT_EQ(Pick('b'), "1b ");
    EXPECT_EQ(InOrder({Undo(), Undo()}), undone);
    command->failing = "state";
    AskFor(2);
    EXPECT_EQ(Pick('s'), "2s ");
    command->failing = "ok";
    hand.OK("Panel");
    EXPECT_TRUE(VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand()) << "nothing put in is lost";
    hand.OK("Panel");
    EXPECT_FALSE(VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand());
  }
}

TEST_F(SelectionCommandTest, CopiesThatServeNobodyGoAtTheEnd) {
  Start(Picking::WithApproximation);
  Pick('c'), Undo(), Redo();
  Pick('a');
  hand.OK("Panel");
  EXPECT_EQ(CountElements(), 4) << "the line was picked by mistake";
  Start(Picking::WithApproximation);
  Pick('c');
  Raise(Selected()[1], 1);
  Pick('a');
  hand.OK("Panel");
  EXPECT_EQ(CountElements(), 5) << "somebody has worked on it";
}

TEST_F(SelectionCommandTest, AConversionTakenBackWhileItsPanelWaitsIsOver) {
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
  const VEXUnicodeString& prompt = VEXApplicationFrame::GetFrame()->GetPrompt();
  EXPECT_EQ(prompt, "Modify the options / accept or exit the approximation");
  EXPECT_EQ(Undo(), "2* ");
  EXPECT_EQ(prompt, "");
  EXPECT_EQ(Redo(), "2* ") << "it is not begun again";
  EXPECT_EQ(Selected().Size(), 0);
  EXPECT_EQ(Undo(), "2* ");
  EXPECT_EQ(InOrder({AskFor(1), Pick('b'), Undo()}), "to1 1b 1a* ");
  EXPECT_EQ(CountElements(), 5);
  AskFor(2);
  hand.Click({5, -32, 0});
  EXPECT_NE(prompt, "");
  hand.Escape();
  EXPECT_EQ(prompt, "");
}

TEST_F(SelectionCommandTest, NothingStaysHighlightedAndAKeptCommandBeginsAnew) {
  constexpr std::uint64_t keptAfterEnd = 0x20;
  Start(0, keptAfterEnd);
  Pick('a');
  command->SetStartMode(1);
  AskFor(2);
  Pick('s');
  hand.OK("Panel");
  EXPECT_EQ(hand.Editor()->GetHSO()->GetSize(), 0);
  ASSERT_EQ(VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand(), nullptr);
  hand.Start(command);
  Told();
  EXPECT_EQ(Pick('b'), "1b ");
}

/// Takes faces by an agent of its own.
struct PickingFaces : Picking {
  PickingFaces() : Picking(WithApproximation) {}
  void BuildGraph() override {
    const int flags[] = {ConvertsPicks};
    CreateSelectionStates(1, flags);
    EXPECT_EQ(AddSelectionAgent(2, faces), E_FAIL);
    EXPECT_EQ(AddSelectionAgent(1, faces), S_OK);
    Command::BuildGraph();
  }
  unsigned char IsFeatureToBeApproximated(const VEXISpecObject_var&) override { return isToBeApproximated; }
  unsigned char ConvertObjects(Features* excluded) override {
    return RunObjectsConversion(excluded, 0, WithCurvesOnFaces | In3D | Unasked);
  }
  VEXKyFeatureImportAgent* const faces =
      new VEXKyFeatureImportAgent("Faces", nullptr, 0x40000, MfLastFeatureSupport, nullptr, 0);
  bool isToBeApproximated = true;
};

TEST_F(SelectionCommandTest, OneFaceOfSeveralBecomesAnElementOfItsOwn) {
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
  both->GetDomain(1)->AddCell(facesOf(hand.AddSurface(poles))[1]);
  const VEXISpecObject_var pair = hand.Add(both);
  Start<PickingFaces>();
  const auto features = [this] { return hand.Document()->GetPartContainer()->GetFeatures().size(); };
  const std::size_t before = features();
  hand.Click({15, -15, 0});
  EXPECT_EQ(Told(), "1n ");
  EXPECT_EQ(features(), before + 1) << "what stood for the face is gone";
  Features selected, supports;
  command->GetSelection(1, selected, supports);
  EXPECT_EQ(facesOf(selected[1]).Size(), 1);
  EXPECT_EQ(facesOf(pair).Size(), 2);
  EXPECT_EQ(Undo(), "1* ");
  EXPECT_EQ(features(), before);
}

TEST_F(SelectionCommandTest, APickedBorderOfASheetBecomesACurve) {
  const gp_Circ circle(gp_Ax2(gp_Pnt(5, 35, 0), gp::DZ()), 5);
  const VEXISpecObject_var disc = hand.Add(VEXBodyOf(
      hand.Factory(), BRepBuilderAPI_MakeFace(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(circle))).Face()));
  hand.Scale(0.2);
  Start<PickingFaces>();
  for (const VEXMathPoint& spot : {VEXMathPoint(0, 35, 0), VEXMathPoint(5, -20, 0)}) {
    hand.Click(spot);
    EXPECT_EQ(Told(), "1n ");
    VEXListPtrVEXCell faces;
    FindBodyInSpec(Selected()[1])->GetAllCells(faces, 2);
    EXPECT_EQ(faces.Size(), 0);
  }
}
