#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "../modeler/topology/Bodies.h"
#include "VEXDriver.h"
#include "VEXError.h"
#include "VEXIRSur.h"
#include "VEXISubElements.h"
#include "VEXMathAxis.h"
#include "VEXSpecObject.h"

namespace {
const VEXBody* BodyOf(const VEXISpecObject_var& feature) { return static_cast<VEXSpecObject*>(feature->GetImpl())->GetBody(); }
} // namespace

TEST(DriverTest, ThereIsAnEditorOnlyWhileItWorks) {
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), nullptr);
  {
    VEXDriver driver;
    EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), driver.Editor());
    EXPECT_EQ(VEXViewer::GetCurrentViewer(), driver.View());
    EXPECT_THROW(VEXDriver(), std::runtime_error);
    driver.OpenView();
    driver.CloseView();
    EXPECT_EQ(VEXViewer::GetCurrentViewer(), driver.View());
  }
  EXPECT_EQ(VEXFrmEditor::GetCurrentEditor(), nullptr);
  EXPECT_EQ(VEXViewer::GetCurrentViewer(), nullptr);
  EXPECT_TRUE(VEXDlgWindow::GetWindows().empty());
}

TEST(DriverTest, ClicksSelectFacesAlsoWhereThePartIsShownMoved) {
  for (const VEXMathTransformation& placement :
       {VEXMathTransformation(), VEXMathTransformation(VEXMathOIJK, VEXMathAxis({100, 0, 0}, {0, 1, 0}, {-1, 0, 0}, {0, 0, 1}))}) {
    VEXDriver driver;
    const bodies::File file(bodies::Plate(1, 1));
    const std::vector<VEXISpecObject_var> features = driver.Open(file.name);
    ASSERT_EQ(features.size(), 1u);
    driver.Place(placement);
    driver.Look({0, 0, -1}, {0, 1, 0});
    driver.Move(VEXSpot(2, 2, 5)); // on top of the plate, beside the stud
    EXPECT_EQ(driver.Editor()->GetPSO()->GetSize(), 1);
    EXPECT_EQ(driver.Editor()->GetCSO()->GetSize(), 0);
    driver.Click(VEXSpot(2, 2, 5));
    ASSERT_EQ(driver.Editor()->GetCSO()->GetSize(), 1);
    const VEXPathElement_var path(driver.Editor()->GetCSO()->GetElement(1));
    EXPECT_EQ(path->GetSize(), 3);
    EXPECT_TRUE(VEXIRSur_var(path));
    EXPECT_TRUE(VEXVar<VEXPlane>(path));
    EXPECT_TRUE(path->GetElement(2)->IsEqual(features[0]));

    driver.Click(VEXSpot(10, 10, 10), VEXControl);
    EXPECT_EQ(driver.Editor()->GetCSO()->GetSize(), 2);
    driver.Click(VEXSpot(2, 2, 5), VEXControl);
    EXPECT_EQ(driver.Editor()->GetCSO()->GetSize(), 1);
    driver.Click(VEXSpot(1, 1)); // nothing there
    EXPECT_EQ(driver.Editor()->GetCSO()->GetSize(), 0);
  }
}

TEST(DriverTest, ARealBodyAnswersTheSameTwiceAndLeavesNothingBehind) {
  const bodies::File file(bodies::Plate(6, 6));
  VEXGeoFactory_var factory;
  {
    VEXDriver driver;
    factory = driver.Factory();
    const std::vector<VEXISpecObject_var> features = driver.Open(file.name);
    ASSERT_EQ(features.size(), 1u);
    const VEXBody* body = BodyOf(features[0]);
    const VEXISubElements_var parts(features[0]);
    const auto ask = [&] {
      std::vector<const void*> answers;
      VEXListPtrVEXCell cells;
      body->GetAllCells(cells);
      EXPECT_GT(cells.Size(), 300);
      for (VEXCell* cell : cells) {
        for (const auto& border : cell->GetBorders())
          answers.push_back(border.cell);
        VEXListPtrVEXCell users;
        cell->GetUsers(body, users);
        answers.insert(answers.end(), users.begin(), users.end());
        answers.push_back(cell->GetGeometry());
        VEXMathBox box;
        cell->GetBoundingBox(box);
        EXPECT_FALSE(box.IsEmpty());
        answers.push_back(VEXBaseUnknown_var::Take(parts->GetSubElement(cell)));
      }
      return answers;
    };
    EXPECT_EQ(ask(), ask());
    EXPECT_GT(driver.View()->GetCore()->GetDrawnItems().size(), 100u);
  }
  EXPECT_EQ(factory->GetNumberOfObjects(), 0);
}

TEST(DriverTest, BadFilesAreRefusedAndAddNothing) {
  VEXDriver driver;
  const bodies::File whole(bodies::Plate(1, 1));
  std::ifstream in(whole.name);
  const std::string text((std::istreambuf_iterator<char>(in)), {});
  const std::string name = (std::filesystem::temp_directory_path() / ("bad-" + std::to_string(getpid()) + ".brep")).string();
  for (const std::string& content : {text.substr(0, text.size() / 2), std::string("Dear reader"), std::string()}) {
    std::ofstream(name) << content;
    EXPECT_THROW(driver.Open(name), VEXError);
    EXPECT_EQ(driver.Factory()->GetNumberOfObjects(), 0);
  }
  std::filesystem::remove(name);
  EXPECT_THROW(driver.Open(name), VEXError);
}

TEST(DriverTest, PanelsGetTheAnswersLaidOut) {
  VEXDriver driver;
  driver.Answer(2);
  VEXDlgNotify panel(nullptr, "Ask", 0x200000);
  EXPECT_EQ(panel.DisplayBlocked("Go on?", "Question"), 2);
  EXPECT_EQ(panel.DisplayBlocked("Really?", "Question"), 1);
  const std::vector<VEXDlgNotifyRecord> messages = driver.Messages();
  ASSERT_EQ(messages.size(), 2u);
  EXPECT_EQ(messages[1].message, VEXUnicodeString("Really?"));
  EXPECT_TRUE(driver.Messages().empty());
}
