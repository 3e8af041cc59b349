/*
 * Right-clicks a symmetry field in a panel, chooses from its menu and checks what follows. The
 * fixture listens to the field's notifications and copies the status out of each opening of the
 * menu into a member, which the tests read afterwards. The witness's list is read once before a
 * choice, so that the next reading holds the events of that choice alone.
 */
#include "VEXKyDlgSelectorNotifications.h"
#include "VEXKyEditor.h"
#include "VEXPlane.h"
#include "widgets/Panel.h"

namespace {

struct SymmetryPlaneField : Panel {
  SymmetryPlaneField() {
    witness.Then([this](VEXCommand*, VEXNotification* event) {
      if (const auto* opened = dynamic_cast<VEXKyDlgSelectorCtxMenuActivationEventNotification*>(event))
        opened->GetCtxMenuActivationStatus(status);
    });
  }
  VEXKyEditor* field = new VEXKyEditor(panel, "SymmetryEditor");
  // Neither 1 nor 0, the two values expected below, so a notification that does not come fails the
  // test.
  unsigned char status = 9;
};

} // namespace

TEST_F(SymmetryPlaneField, OffersPlanesAndToFindOne) {
  driver.RightClick("SymmetryEditor");
  EXPECT_EQ(status, 1);
  EXPECT_EQ(driver.Menu().size(), 9u);
  witness.Heard();
  driver.Choose("Automatic");
  EXPECT_EQ(witness.Heard(), Events{"SymmetryEditor VEXKyCPAutoSymmetryNotification"});
  driver.RightClick("SymmetryEditor");
  EXPECT_EQ(driver.Menu().size(), 9u) << "the items don't pile up";
  witness.Heard();
  driver.Choose("Create plane");
  EXPECT_EQ(witness.Heard(), Events{"SymmetryEditor VEXKyDlgSelectorCtxItemSelectionEventNotification"});
  EXPECT_EQ(field->GetFeature(), nullptr);
}

TEST_F(SymmetryPlaneField, TakesThePlanesOfThePart) {
  std::vector<VEXISpecObject_var> chosen;
  for (const char* title : {"YZ plane", "ZX plane", "YZ plane"}) {
    driver.RightClick("SymmetryEditor");
    driver.Choose(title);
    chosen.push_back(field->GetFeature());
    const VEXVar<VEXPlane> plane(chosen.back());
    ASSERT_TRUE(plane);
    // The first letter decides: the YZ plane has its normal along X, the ZX plane along Y.
    EXPECT_TRUE(plane->GetMathPlane().GetNormal().IsParallel(title[0] == 'Y' ? VEXMathI : VEXMathJ)) << title;
    EXPECT_EQ(Text(field->GetEditor()->GetLine(0)), title);
  }
  EXPECT_EQ(chosen[2], chosen[0]) << "the part has it already";
}

TEST_F(SymmetryPlaneField, OutOfUseItFindsNothing) {
  field->SetSensitivity(VEXDlgDisable);
  field->ContextualMenuActivation(nullptr, nullptr, nullptr);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(field->GetContextualMenu()->GetChildren().size(), 8u);
}
