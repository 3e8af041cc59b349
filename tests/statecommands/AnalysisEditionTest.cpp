#include <gtest/gtest.h>

#include "SweepCommand.h"
#include "VEXApplicationFrame.h"
#include "VEXCommandSelector.h"
#include "VEXFillDictionary.h"
#include "VEXIDescendants.h"
#include "VEXIEdit.h"
#include "VEXIKyDynAnalysis.h"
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
  VEXCommand* Activate(VEXPathElement*) override { return ++opened, new VEXCommand(nullptr, "Editor"); }
};
struct EditorOfWorkbench : VEXClass<EditorOfWorkbench, VEXIEdit> {
  static constexpr const char* Extends = "VEXPart_VEXKyDRQ";
  VEXCommand* Activate(VEXPathElement*) override { return ++opened, nullptr; }
};
const VEXStartUp* const analysisTypes[]{&VEXStartUp::Declare("AnalysisTested", "Tests.feat"),
                                        &VEXStartUp::Declare("AnalysisWithEditor", "Tests.feat", "AnalysisTested")};
const VEXFillDictionary boundAnalyses[]{{AnalysisOfTests::MetaObject(), VEXIKyDynAnalysis::MetaObject()},
                                        {EditorOfItsOwn::MetaObject(), VEXIEdit::MetaObject()},
                                        {EditorOfWorkbench::MetaObject(), VEXIEdit::MetaObject()}};

} // namespace

TEST(AnalysisEdition, APickedAnalysisOpensItsEditorOnTopOfTheCommand) {
  VEXDriver hand;
  const auto make = [&](const char* type) {
    VEXISpecObject_var made;
    VEXOsmSUHandler(type, "", "Tests.feat").Instanciate(made, hand.Document()->GetPartContainer(), type);
    VEXIDescendants_var(hand.Document()->GetPart())->Append(made);
    return made;
  };
  const VEXISpecObject_var own = make("AnalysisWithEditor"), late = make("AnalysisTested");
  auto* command = new SweepCommand(SweepCommand::WithEditFeatureAgent);
  hand.Start(command);
  const auto pick = [&](const VEXISpecObject_var& analysis) {
    hand.PickInTree(analysis);
    return std::exchange(opened, 0);
  };
  const VEXCommandSelector& selector = *VEXCommandSelector::GetCommandSelectorInstance();
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(pick(own), 1);
    EXPECT_EQ(selector.GetRunningCommand()->GetName(), "Editor");
    hand.Escape();
    EXPECT_EQ(selector.GetRunningCommand(), command);
  }
  for (const int expected : {1, 0, 1})
    EXPECT_EQ(pick(late), expected) << "the second pick is a double click";
  VEXApplicationFrame::GetFrame()->GetCurrentWorkbench()->SetName("Other");
  EXPECT_EQ(pick(late), 0) << "another workbench has no editor for it";
}
