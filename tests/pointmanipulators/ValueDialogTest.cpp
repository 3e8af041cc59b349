/*
 * Types text into the spinner of the angle or tension dialog and checks the label, the value as
 * limited to the range of its kind, and the notifications that reach the father.
 */
#include "PointHand.h"
#include "VEXKyAngleOrTensionDialog.h"

TEST(ValueDialogTest, ItsFatherHearsEachValueInItsRange) {
  const struct {
    int kind;
    const char *typed, *label;
    double value;
  } cases[] = {{0, "360", "Angle", 0},   {0, "-5", "Angle", 0},      {1, "95", "Angle", 90},
               {2, "1.5", "Tension", 1}, {3, "-200", "Angle", -180}, {2, "0.25", "Tension", 0.25}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.typed);
    VEXDriver hand;
    VEXWitness father;
    auto* dialog = new VEXKyAngleOrTensionDialog(0.5, nullptr, &father, c.kind, nullptr);
    dialog->SetVisibility(VEXDlgShow);
    EXPECT_STREQ(dialog->GetTitle().ConvertToChar(), c.label);
    hand.Type("Spinner", c.typed);
    double value = -1;
    dialog->GetValue(value);
    EXPECT_EQ(value, c.value);
    EXPECT_THAT(father.Heard(), testing::ElementsAre("ValueAcquisition VEXDlgSpinnerModifyNotification"));
    hand.Close();
    // Heard has to give just what came since the previous call, or the spinner notification would
    // show up here again.
    EXPECT_THAT(father.Heard(), testing::ElementsAre("ValueAcquisition VEXDlgWindCloseNotification"));
  }
}
