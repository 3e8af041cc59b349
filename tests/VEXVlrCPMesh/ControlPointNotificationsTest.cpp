/*
 * Checks that the control point notifications report their class names and bases, and that their
 * values survive copying and construction.
 */
#include <gtest/gtest.h>

#include "VEXKyControlPointNotifications.h"

TEST(ControlPointNotifications, KnowTheirKind) {
  const VEXKyBeginControlPointModification begin;
  const VEXKyOKCpNotification ok;
  const CPMeshOneShotModificationNotification once(12);
  const VEXKyCPAutoSymmetryNotification automatic;
  const struct {
    // Held by reference, since a copy into the base type would lose the class that IsA has to
    // report. The four objects above therefore have to outlive the table.
    const VEXNotification& told;
    const char *name, *base;
  } cases[] = {{begin, "VEXKyBeginControlPointModification", "VEXNotification"},
               {ok, "VEXKyOKCpNotification", "VEXNotification"},
               {once, "CPMeshOneShotModificationNotification", "VEXNotification"},
               {automatic, "VEXKyCPAutoSymmetryNotification", "VEXKyNotification"}};
  for (const auto& c : cases) {
    EXPECT_STREQ(c.told.IsA(), c.name);
    EXPECT_TRUE(c.told.IsAKindOf(c.name));
    EXPECT_TRUE(c.told.IsAKindOf(c.base));
    // An unrelated name and a null name must both be answered with no.
    EXPECT_FALSE(c.told.IsAKindOf("VEXKyControlPointModification"));
    EXPECT_FALSE(c.told.IsAKindOf(nullptr));
  }
}

TEST(ControlPointNotifications, ACopySaysTheSame) {
  int data = 0;
  VEXKyCPAutoSymmetryNotification told;
  told.SetValue(5);
  told.SetData(&data);
  const VEXKyCPAutoSymmetryNotification copy(told);
  EXPECT_EQ(copy.GetValue(), 5);
  // The copy has to carry the same address, not a copy of what it points to.
  EXPECT_EQ(copy.GetData(), &data);
  EXPECT_EQ(CPMeshOneShotModificationNotification(14).GetOperation(), 14);
}
