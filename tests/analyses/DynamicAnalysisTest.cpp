/*
 * These tests drive a dynamic analysis through real document, model and view events and check when
 * it computes anew and when it keeps still. A small subclass of the analysis stands in for a real
 * one: its refreshes go into a string log, and most tests wrap an action in During and compare
 * what was written. The inputs come either straight from Follow or from an attribute list read by
 * the TIE object. The fixture supplies a driver, a feature and the analysis on it; sheets are bent
 * to set events off, and undo, redo, pasting and closing the view test its life cycle.
 */
#include <gtest/gtest.h>

#include "../../examples/CurveDistance.h"
#include "LifeCycleObject.h"
#include "VEXBRepDecode.h"
#include "VEXCallbackManager.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXFillDictionary.h"
#include "VEXFrmWindow.h"
#include "VEXIDescendants.h"
#include "VEXIDocEvents.h"
#include "VEXIFeaturize.h"
#include "VEXIKyDynAnalysis.h"
#include "VEXIModelEvents.h"
#include "VEXISpecAttrAccess.h"
#include "VEXIVisProperties.h"
#include "VEXKyDynAnalysisBaseImpl.h"
#include "VEXModelNotifications.h"
#include "VEXPartContainer.h"

namespace {

// Initialised at namespace scope, before the tests run, so the type is declared by the time the
// fixture creates a feature of it.
VEXStartUp& analysisType =
    VEXStartUp::Declare("TestAnalysis", "Test.feat").Attribute("ChildrenList", 25, 0).Attribute("Inputs", 25, 1);

/// Writes down what it is to compute anew, in brackets when coarsely.
class LoggingAnalysis : public VEXClass<LoggingAnalysis, VEXKyDynAnalysisBaseImpl> {
public:
  // Repeats the name under which the type is declared above; change both together.
  static constexpr const char* Extends = "TestAnalysis";

  // The log shows the input's place in the list, counted from 1, or "all" for a null or unknown
  // input. Fine entries end with a space and coarse ones do not, so two coarse refreshes and a
  // fine one read "(all)(all)all ".
  HRESULT Refresh(const VEXISpecObject_var& input) override {
    std::string name = "all";
    for (int i = 1; i <= inputs.Size(); ++i)
      if (input && inputs[i] == input)
        name = std::to_string(i);
    log += GetComputationQuality() == VEXKyCoarse ? "(" + name + ")" : name + " ";
    return S_OK;
  }
  std::pair<int, int> Follow(std::initializer_list<VEXISpecObject_var> wanted) { // how many are new, and gone
    VEXListValVEXISpecObject_var list, added, removed;
    for (const VEXISpecObject_var& input : wanted) {
      list.Append(input);
      // Inputs are added once and stay here even after the analysis has let go of them. So an
      // input keeps its number through later calls: after Follow({sheet, face, part}) and then
      // Follow({face}), the face still logs "2 ".
      if (!inputs.Locate(input))
        inputs.Append(input);
    }
    SetListAndCB(list, added, removed);
    return {added.Size(), removed.Size()};
  }
  template <class Act> std::string During(Act act) {
    // Drops what earlier steps logged, so the result covers this act alone.
    log.clear();
    act();
    return log;
  }
  bool CanCompute() const { return _configuration && _topData; }
  const VEXMathAxis& GetViewingAxis() const { return _viewingAxis; }

  VEXListValVEXISpecObject_var inputs;
  std::string log;
};

class InputsOfAnalysis : public VEXTIE<VEXIKyDynAnalysis, LoggingAnalysis> {
public:
  using VEXTIE::VEXTIE;
  static VEXBaseUnknown* Create(VEXBaseUnknown* analysis) { return new InputsOfAnalysis(analysis); }
  // Only set 1 has inputs. For another set the list is left as it came and the call still
  // succeeds.
  HRESULT GetInputElements(VEXListValVEXISpecObject_var& inputs, int set) override {
    const VEXISpecAttrAccess_var attributes(this);
    VEXISpecAttrKey* key = attributes->GetKey("Inputs");
    for (int i = 1; set == 1 && i <= attributes->GetListSize(key); ++i)
      inputs.Append(attributes->GetSpecObject(key, i));
    return S_OK;
  }
  HRESULT GetInputMode(int& mode) override { return mode = 1, S_OK; }
};
// The second entry pairs the analysis class and the interface with the function that makes the TIE
// object for them.
const VEXFillDictionary bound[]{
    {LoggingAnalysis::MetaObject(), LoggingAnalysis::MetaObject()},
    {LoggingAnalysis::MetaObject(), VEXIKyDynAnalysis::MetaObject(), &InputsOfAnalysis::Create},
};

class DynamicAnalysis : public testing::Test {
protected:
  // A flat square of 10 by 10 at height 0. The grid counts from 0, so its last pole (1, 1) is the
  // control point (2, 2) that Bend lifts.
  VEXISpecObject_var Sheet() {
    VEXMathGridOfPoints poles(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        poles(i, j) = {10.0 * i, 10.0 * j, 0};
    return hand.AddSurface(poles);
  }
  // Takes the first cell of dimension 2, the list counting from 1, and makes a feature of the
  // access to it. The result stands for a face of the sheet, so bending the sheet reaches whoever
  // follows the face.
  VEXISpecObject_var FaceOf(const VEXISpecObject_var& sheet) {
    VEXListPtrVEXCell faces;
    VEXIGeometricalElement_var(sheet)->GetBody()->GetAllCells(faces, 2);
    const VEXBaseUnknown_var access = VEXBRepDecode(VEXCell_var(faces[1]), VEXIGeometricalElement_var(sheet));
    return VEXIFeaturize_var(access)->Featurize(MfLastFeatureSupport | MfPermanentBody);
  }
  static void Bend(const VEXISpecObject_var& sheet) {
    // Shared by all calls and tests and raised each time, so a bend gives the corner a height it
    // did not have before, even on a sheet bent earlier.
    static double height = 0;
    VEXVar<VEXNurbsSurface>(sheet)->SetOneControlPoint(2, 2, VEXMathPoint(10, 10, ++height));
    VEXIGeometricalElement_var(sheet)->GeometryChanged();
  }
  template <class Event> static void Tell(const VEXISpecObject_var& feature) {
    Event event(feature, VEXISpecObject::ClassId());
    VEXIModelEvents_var(feature)->Dispatch(event);
  }

  VEXDriver hand;
  // Must stay below the driver, whose document it is created in, and above the analysis, which is
  // taken from it. Members are initialised in the order of their declaration.
  VEXISpecObject_var feature =
      VEXISpecObject_var(hand.Document()->GetPartContainer()->Create(analysisType, "Analysis"));
  VEXVar<LoggingAnalysis> analysis = feature;
};

} // namespace

TEST_F(DynamicAnalysis, IsRefreshedOnceForEachChangeOfTheShapeOfAnInput) {
  // The face belongs to the second sheet, which is not followed itself; that is why bending that
  // sheet logs the face, number 2.
  const VEXISpecObject_var sheet = Sheet(), other = Sheet(), face = FaceOf(other);
  const VEXISpecObject_var part(hand.Document()->GetPart());
  using Counts = std::pair<int, int>;
  EXPECT_EQ(analysis->Follow({sheet, face, part}), Counts(3, 0)); // the part hears of the others too
  EXPECT_EQ(analysis->Follow({sheet, face, part}), Counts(0, 0));
  EXPECT_EQ(analysis->During([&] { Bend(sheet); }), "1 ");
  EXPECT_EQ(analysis->During([&] { Bend(other); }), "2 ");
  // Changes of colour, of visibility and of the analysis's own child leave the shape of the inputs
  // alone, so nothing is logged.
  EXPECT_EQ(analysis->During([&] {
    Tell<VEXModifyVisProperties>(sheet);
    VEXModifyShowAttribut hidden(sheet, VEXHidden, VEXShown);
    VEXIModelEvents_var(sheet)->Dispatch(hidden);
    analysis->SetChild(other); // an attribute of the analysis itself
  }),
            "");
  // The sheet and the part go, which makes two removed and none added. From here a bend of the
  // first sheet is not heard.
  EXPECT_EQ(analysis->Follow({face}), Counts(0, 2));
  EXPECT_EQ(analysis->During([&] { Bend(sheet), Bend(other); }), "2 ");
}

TEST_F(DynamicAnalysis, HearsOfAllInputsThroughItsFatherWhereThatIsWanted) {
  // Set after the fixture has made the analysis but before Follow hands over the inputs.
  setenv("VEXKySOVisuEventsOpt_DEPRECATED", "1", 1);
  const VEXISpecObject_var sheet = Sheet(), other = Sheet(), stranger = Sheet();
  analysis->Follow({sheet, other});
  EXPECT_EQ(analysis->During([&] { Bend(sheet), Bend(stranger), Bend(other); }), "1 2 ");
  // The batch is given the addresses of these events, so they are declared before it and outlive
  // it.
  VEXModify first(sheet, VEXISpecObject::ClassId()), second(other, VEXISpecObject::ClassId());
  VEXSOVisuEvents batch;
  batch.Add(&first), batch.Add(&second);
  EXPECT_EQ(analysis->During([&] { VEXIModelEvents_var(hand.Document()->GetPart())->Dispatch(batch); }), "1 2 ");
  analysis->Follow({});
  EXPECT_EQ(analysis->During([&] { Bend(sheet); }), "");
  // The environment belongs to the whole process, so the variable has to go before the next test.
  // The checks above are EXPECTs, which do not leave the function early.
  unsetenv("VEXKySOVisuEventsOpt_DEPRECATED");
}

TEST_F(DynamicAnalysis, FollowsTheViewCoarselyWhileItTurnsAndUntilItCloses) {
  hand.Look({0, 1, 0}, {0, 0, 1});
  // Only a change of state succeeds: the analysis starts inactive, so making it inactive fails, as
  // does making it active twice.
  EXPECT_EQ(analysis->SetViewerActivity(VEXKyInactive), E_FAIL);
  EXPECT_EQ(analysis->SetViewerActivity(VEXKyActive), S_OK);
  EXPECT_EQ(analysis->SetViewerActivity(VEXKyActive), E_FAIL);
  EXPECT_NEAR(analysis->GetViewingAxis().GetThirdDirection().y, 1, 1e-6);
  const std::string log = analysis->During([&] { hand.Turn({0, 0, 1}, 90); });
  // At least two coarse refreshes come during the turn. What follows the last closing bracket must
  // be a single fine one, made when the view has come to rest.
  EXPECT_EQ(log.substr(0, 10), "(all)(all)");
  EXPECT_EQ(log.substr(log.rfind(')') + 1), "all ");
  const VEXMathAxis axis = analysis->GetViewingAxis();
  // A quarter turn about z takes the sight from y to x. The sign depends on the sense of the turn
  // and is left open.
  EXPECT_NEAR(std::abs(axis.GetThirdDirection().x), 1, 1e-6);
  EXPECT_NEAR(axis.GetSecondDirection().z, 1, 1e-6);
  // The triple product is 1 only for a right-handed set of unit directions at right angles; a
  // mirrored one would give -1.
  EXPECT_NEAR((axis.GetFirstDirection() ^ axis.GetSecondDirection()) * axis.GetThirdDirection(), 1, 1e-6);
  hand.CloseView();
  EXPECT_EQ(analysis->GetViewerActivity(), VEXKyInactive);
  EXPECT_EQ(analysis->SetViewerActivity(VEXKyActive), E_FAIL); // no view is left
}

TEST_F(DynamicAnalysis, ComesAndGoesWithTheStepThatMadeIt) {
  const auto prototype = VEXISpecObject_var::Take(feature->GetReferenceObject());
  const VEXVar<LoggingAnalysis> ofPrototype = prototype;
  // Init on the reference object must not set it computing, unlike on a feature in the document.
  ofPrototype->Init();
  EXPECT_FALSE(ofPrototype->CanCompute());
  // The rows run in order on one analysis. Undoing a deletion counts like a creation and undoing a
  // creation like a deletion. The last row starts from the state the redone deletion left, so it
  // still cannot compute, yet it logs a refresh of everything.
  const struct {
    VEXKyUndoRedo direction;
    VEXKyUndoRedoType type;
    bool canCompute;
    const char* refreshed;
  } steps[] = {{VEXKyRedoSide, VEXKyCreation, true, ""},
               {VEXKyUndoSide, VEXKyCreation, false, ""},
               {VEXKyUndoSide, VEXKyDeletion, true, ""},
               {VEXKyRedoSide, VEXKyDeletion, false, ""},
               {VEXKyUndoSide, VEXKyModification, false, "all "}};
  const VEXISpecObject_var sheet = Sheet();
  analysis->Follow({sheet});
  for (const auto& step : steps) {
    EXPECT_EQ(analysis->During([&] { analysis->UndoRedo(step.direction, step.type); }), step.refreshed);
    EXPECT_EQ(analysis->CanCompute(), step.canCompute);
    EXPECT_EQ(analysis->During([&] { Bend(sheet); }), step.canCompute ? "1 " : "");
  }
}

TEST_F(DynamicAnalysis, RestsWhileItsFeatureIsOutOfTheDocument) {
  const VEXISpecObject_var sheet = Sheet();
  const auto expect = [&](bool isAwake) {
    EXPECT_EQ(analysis->CanCompute(), isAwake);
    EXPECT_EQ(analysis->During([&] { Bend(sheet); }), isAwake ? "1 " : "");
  };
  // Each act gets its own transaction, so one Undo or Redo moves over exactly that act. The event
  // scope closes when the lambda returns.
  const auto step = [](auto act) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    act();
  };
  step([&] { // its creation
    // Replaces the fixture's feature and analysis; the lambda above reads the members when called
    // and so checks the new ones.
    feature = hand.Document()->GetPartContainer()->Create(analysisType, "Made");
    analysis = feature;
    analysis->Init();
    analysis->Follow({sheet});
  });
  step([&] { LifeCycleObject_var(feature)->remove(); });
  expect(false);
  // Each round goes back over deletion and creation and forward again, ending deleted as it began.
  // The second round shows that waking and resting can be repeated.
  for (int times = 0; times < 2; ++times) {
    hand.Undo(); // the deletion
    expect(true);
    hand.Undo(); // the creation
    expect(false);
    hand.Redo();
    expect(true);
    hand.Redo();
    expect(false);
  }
  // Clean is called while the feature is back in the document. Deleting it again and undoing that
  // must then not wake the analysis.
  hand.Undo();
  analysis->Clean(0); // it was given up, and stays so
  hand.Redo();
  hand.Undo();
  EXPECT_FALSE(analysis->CanCompute());
}

TEST_F(DynamicAnalysis, TakesItsDrawingAlongWhenItIsDeletedAndBringsItBack) {
  const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {40, 30, 0}, {80, -10, 0}, {120, 20, 0}}),
                           other = hand.AddCurve({{0, 40, 0}, {40, 55, 0}, {80, 30, 0}, {120, 50, 0}});
  hand.Look({0, 0, -1}, {0, 1, 0});
  feature = hand.Document()->GetPartContainer()->Create(CurveDistance::type, "Distance");
  const VEXVar<CurveDistance> measured = feature;
  measured->Begin(hand.Editor(), curve, other);
  VEXIKyDynDistance_var distance = feature;
  auto* owner = new VEXCommand;
  auto* diagram = new VEXKyDynDist2DDiagram(owner, distance);
  measured->ShowIn(diagram);
  // Draws first, then joins the written items of the view, so an empty string means that no label
  // is shown.
  const auto readLabels = [&] {
    std::string all;
    hand.View()->Draw();
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        all += item.text.ConvertToChar();
    return all;
  };
  // Moves the third control point, which began at y = 30, so lift(30) restores the curve and with
  // it the first labels.
  const auto lift = [&](double y) {
    VEXVar<VEXNurbsCurve>(other)->SetOneControlPoint(3, {80, y, 0});
    VEXIGeometricalElement_var(other)->GeometryChanged();
  };
  const auto remove = [](const VEXISpecObject_var& one) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    LifeCycleObject_var(one)->remove();
  };
  const std::string before = readLabels();
  EXPECT_NE(before, "");
  // Losing either curve must clear the labels, and undoing the removal must bring back the same
  // text.
  for (const VEXISpecObject_var& end : {curve, other}) {
    remove(end);
    EXPECT_EQ(readLabels(), "");
    hand.Undo();
    EXPECT_EQ(readLabels(), before);
  }
  remove(feature);
  // The curve changes while the distance is deleted. After the undo there are labels again but
  // with other text, so they were computed from the lifted curve and not merely shown again.
  lift(75);
  EXPECT_EQ(readLabels(), "");
  EXPECT_EQ(diagram->GetShowMode(), 0);
  hand.Undo();
  EXPECT_NE(readLabels(), "");
  EXPECT_NE(readLabels(), before);
  lift(30);
  EXPECT_EQ(readLabels(), before);
  EXPECT_EQ(diagram->GetShowMode(), 1);
  // The distance lets go of the diagram before the command that owns it is destroyed.
  measured->ShowIn(nullptr);
  owner->RequestDelayedDestruction();
}

TEST_F(DynamicAnalysis, IsRefreshedWhenUndoTouchesItAndOnceWhenSomethingWasPasted) {
  const VEXISpecObject_var sheet = Sheet();
  analysis->Init();
  analysis->Follow({sheet});
  const VEXISpecAttrAccess_var attributes(feature);
  {
    // Writes to the feature itself in a transaction of its own, which gives Undo something to take
    // back there.
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    attributes->SetSpecObject(attributes->GetKey("Inputs"), sheet);
  }
  EXPECT_EQ(analysis->During([&] { hand.Undo(); }), "all ");
  const VEXIDocEvents_var events(hand.Document());
  const auto paste = [&] {
    VEXNotification pasted;
    events->GetCallbackManager()->DispatchCallbacks(events->GetPasteEvent(), &pasted);
  };
  EXPECT_EQ(analysis->During(paste), "");
  analysis->SetRefreshOnPaste(1);
  EXPECT_EQ(analysis->During([&] { Tell<VEXModifyVisProperties>(sheet); }), "");
  // The wish to refresh lasts for one paste: the first uses it up and the second logs nothing. The
  // change of display before it neither logs nor uses it up.
  EXPECT_EQ(analysis->During([&] { paste(), paste(); }), "all ");
  analysis->Clean(0);
  // Asking again after Clean has no effect.
  analysis->SetRefreshOnPaste(1);
  EXPECT_EQ(analysis->During(paste), "");
}

TEST_F(DynamicAnalysis, KnowsItsChildrenAndWhetherItIsSeen) {
  VEXListValVEXBaseUnknown_var* children = nullptr;
  EXPECT_EQ(analysis->GetChildren(children), S_OK);
  // Without a child the call succeeds and leaves the pointer null. Otherwise it hands over a list
  // that the caller deletes.
  EXPECT_EQ(children, nullptr);
  const VEXISpecObject_var sheet = Sheet();
  analysis->SetChild(sheet);
  analysis->GetChildren(children);
  ASSERT_NE(children, nullptr);
  EXPECT_EQ((*children)[1], sheet);
  delete children;

  EXPECT_EQ(analysis->GetVisuMode(), VEXShown);
  VEXVisPropertiesValues hidden;
  hidden.SetShow(VEXHidden);
  // Hides the part and not the analysis, whose own mode must follow. Init afterwards leaves the
  // computation inactive because it finds the part hidden.
  VEXIVisProperties_var(hand.Document()->GetPart())->SetPropertiesAtt(hidden, VEXIVisProperties::Show);
  EXPECT_EQ(analysis->GetVisuMode(), VEXHidden);
  analysis->Init();
  EXPECT_EQ(analysis->GetComputationActivity(), VEXKyInactive);
}
