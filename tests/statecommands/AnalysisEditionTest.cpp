/*
 * Checks what a running SweepCommand does with analysis features: a pick in the tree can start the
 * editor bound to the feature's type on top of the command, and analyses added while a command
 * runs stay or go when it ends. The feature types and their interface bindings are registered by
 * constants at file level, so they exist before a test body runs. Both editors count their
 * activations in one shared counter, which the first test reads and clears after each pick.
 * Features are made from a catalogue and hung below a father, either the part or its analysis
 * node.
 */
#include <gtest/gtest.h>

#include "SweepCommand.h"
#include "VEXApplicationFrame.h"
#include "VEXCommandSelector.h"
#include "VEXFillDictionary.h"
#include "VEXIDescendants.h"
#include "VEXIEdit.h"
#include "VEXIKyDynAnalysis.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXOsmSUHandler.h"
#include "VEXPartContainer.h"
#include "VEXStartUp.h"

namespace {

int opened = 0;

struct AnalysisOfTests : VEXClass<AnalysisOfTests, VEXIKyDynAnalysis> {
  static constexpr const char* Extends = "AnalysisTested";
  HRESULT GetInputElements(VEXListValVEXISpecObject_var&, int) override { return S_OK; }
  HRESULT GetInputMode(int&) override { return S_OK; }
};
struct EditorOfItsOwn : VEXClass<EditorOfItsOwn, VEXIEdit> {
  static constexpr const char* Extends = "AnalysisWithEditor";
  // The comma counts first and then yields the new command, whose name tests look for on the
  // selector.
  VEXCommand* Activate(VEXPathElement*) override { return ++opened, new VEXCommand(nullptr, "Editor"); }
};
struct EditorOfWorkbench : VEXClass<EditorOfWorkbench, VEXIEdit> {
  static constexpr const char* Extends = "VEXPart_VEXKyDRQ";
  // Returns no command, so the counter is the only trace that this editor was asked.
  VEXCommand* Activate(VEXPathElement*) override { return ++opened, nullptr; }
};
// The second type is declared on the first, yet it has an editor of its own, while the first has
// none.
const VEXStartUp* const analysisTypes[]{&VEXStartUp::Declare("AnalysisTested", "Tests.feat"),
                                        &VEXStartUp::Declare("AnalysisWithEditor", "Tests.feat", "AnalysisTested")};
const VEXFillDictionary boundAnalyses[]{{AnalysisOfTests::MetaObject(), VEXIKyDynAnalysis::MetaObject()},
                                        {EditorOfItsOwn::MetaObject(), VEXIEdit::MetaObject()},
                                        {EditorOfWorkbench::MetaObject(), VEXIEdit::MetaObject()}};

struct AnalysisEdition : testing::Test {
  static VEXISpecObject_var Make(const char* type, const VEXISpecObject_var& father, const char* catalogue) {
    VEXISpecObject_var made;
    VEXOsmSUHandler(type, "", catalogue).Instanciate(made, father->GetContainer(), type);
    // Instanciate only puts the feature into the container; without this step it would not be a
    // child of its father, and IsThere looks for it among the children.
    VEXIDescendants_var(father)->Append(made);
    return made;
  }
  VEXISpecObject_var Make(const char* type) { return Make(type, hand.Document()->GetPart(), "Tests.feat"); }

  VEXDriver hand;
};

/// Analyses as people have them: below the node of the part.
struct Analyses : AnalysisEdition {
  VEXISpecObject_var Add() { return Make("AnalysisTested", node, "Tests.feat"); }
  bool IsThere(const VEXISpecObject_var& analysis) {
    return VEXIDescendants_var(node)->GetPosition(analysis) && analysis->GetContainer();
  }

  // The document comes from hand, a member of the base class, which is constructed before this
  // initializer runs.
  VEXISpecObject_var node =
      Make("KyDynAnalysisRootNodeFeature", hand.Document()->GetPart(), "VEXKyDynAnalysisStartUps.feat");
};

} // namespace

TEST_F(AnalysisEdition, APickedAnalysisOpensItsEditorOnTopOfTheCommand) {
  const VEXISpecObject_var own = Make("AnalysisWithEditor"), late = Make("AnalysisTested");
  auto* command = new SweepCommand(SweepCommand::WithEditFeatureAgent);
  hand.Start(command);
  const auto pick = [&](const VEXISpecObject_var& analysis) {
    hand.PickInTree(analysis);
    // Hands out the count of this pick and sets it back to 0, so that picks don't add up.
    return std::exchange(opened, 0);
  };
  const VEXCommandSelector& selector = *VEXCommandSelector::GetCommandSelectorInstance();
  // The second round shows that after Escape the same analysis opens its editor again, with the
  // first command still running below.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(pick(own), 1);
    EXPECT_EQ(selector.GetRunningCommand()->GetName(), "Editor");
    hand.Escape();
    EXPECT_EQ(selector.GetRunningCommand(), command);
  }
  // This type has no editor of its own, so the one bound to the workbench counts: 1, then 0 for
  // the double click, then 1 again.
  for (const int expected : {1, 0, 1})
    EXPECT_EQ(pick(late), expected) << "the second pick is a double click";
  VEXApplicationFrame::GetFrame()->GetCurrentWorkbench()->SetName("Other");
  EXPECT_EQ(pick(late), 0) << "another workbench has no editor for it";
}

TEST_F(AnalysisEdition, OneOfAnotherPartIsEditedThere) {
  const VEXISpecObject_var analysis = Make("AnalysisWithEditor");
  const auto other = VEXDocument_var::Take(VEXDocument::CreatePart("Other"));
  const auto inFront = VEXFrmEditor_var::Take(new VEXFrmEditor(other, other->GetPart()));
  hand.Start(new SweepCommand(SweepCommand::WithEditFeatureAgent));
  hand.OpenView();
  hand.PickInTree(analysis);
  const VEXCommandSelector& selector = *VEXCommandSelector::GetCommandSelectorInstance();
  EXPECT_EQ(selector.GetRunningCommand()->GetName(), "Editor");
  // The other part was opened last, but the editor command must run in the window of the part that
  // owns the analysis.
  EXPECT_EQ(selector.GetPlaceOf(selector.GetRunningCommand()), hand.Editor());
}

TEST_F(Analyses, OnlyTemporaryOnesEndWithTheCommand) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  const VEXISpecObject_var before = Add();
  hand.Start(new SweepCommand);
  settings->SetTemporyAnalysis(0, 1);
  const VEXISpecObject_var own = Add();
  // What counts is the setting at the moment an analysis is added: it is 0 again before the end,
  // and still only this one goes.
  settings->SetTemporyAnalysis(1, 1);
  const VEXISpecObject_var temporary = Add();
  settings->SetTemporyAnalysis(0, 1);
  const VEXISpecObject_var last = Add();
  hand.Escape();
  EXPECT_TRUE(IsThere(before) && IsThere(own) && IsThere(last));
  EXPECT_FALSE(IsThere(temporary));
}

/// Of a type that the workbench doesn't know.
TEST_F(Analyses, OneThatIsEditedOutlivesTheCommand) {
  for (const unsigned char editMode : {1, 0}) {
    auto* command = new SweepCommand;
    // Feature and mode are set before the start, as the command is to take them for its own. With
    // mode 1 the feature survives Escape, with mode 0 it goes.
    const VEXISpecObject_var edited = command->_editedFeature = Add();
    command->_editMode = editMode;
    hand.Start(command);
    hand.Escape();
    EXPECT_EQ(IsThere(edited), editMode == 1) << "else it was made for the command alone";
  }
}
