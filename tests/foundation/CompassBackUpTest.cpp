/*
 * Saves the driver's compass in a record, changes the compass, and checks that a duplicate of the
 * record puts position, plane and state back.
 */
#include <gtest/gtest.h>

#include <memory>

#include "VEXDriver.h"
#include "VEXKyCompassBackUp.h"

TEST(CompassBackUpTest, PutsTheCompassBack) {
  VEXKyCompassBackUp without; // no editor
  without.Refresh();
  VEXDriver driver;
  const VEXI3DCompass_var compass = driver.Editor()->Get3DCompass();
  const VEXMathAxis place({1, 2, 3}, {0, 1, 0}, {0, 0, 1}, {1, 0, 0});
  for (int plane = 0; plane < 3; ++plane) {
    compass->SetPosition(place);
    compass->SetPlaneIndex(plane);
    compass->SetState(4);
    VEXKyCompassBackUp record;
    const std::unique_ptr<VEXKyBackUp> copy(record.Duplicate());
    compass->SetPosition(VEXMathOIJK);
    compass->SetPlaneIndex((plane + 1) % 3);
    compass->SetState(1);
    copy->Refresh();
    VEXMathAxis now;
    compass->GetPosition(now);
    EXPECT_EQ(now.GetOrigin(), place.GetOrigin());
    // SetPlaneIndex counts from 0 but GetPrivilegedPlane from 1, so index 2 reads back as 3.
    EXPECT_EQ(compass->GetPrivilegedPlane(), plane + 1);
    EXPECT_EQ(compass->GetState(), 4);
  }
}
