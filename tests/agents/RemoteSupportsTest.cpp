/*
 * Picks the border of a sheet and checks that the value names this sheet as its only support.
 */
#include "Asking.h"
#include "VEXFeatAndSuppGraphicPath.h"
#include "VEXKyRemoteFeatAndSupportImportAgent.h"

#include <gtest/gtest.h>

TEST(RemoteSupportsTest, APickedEdgeBringsTheSurfaceThatCarriesIt) {
  AgentTable table;
  const VEXISpecObject_var sheet = table.AddSheet({0, 0, 0}, 100);
  auto* agent = new VEXKyRemoteFeatAndSupportImportAgent(table.hand.Factory(), "Edge", 1, 0, VEXEdge::ClassName(), 0,
                                                         0x100000, {}, 0);
  VEXSO_var supports;
  table.Ask<VEXKyRemoteFeatAndSupportImportAgent>(agent, [&](VEXKyRemoteFeatAndSupportImportAgent& valued) {
    // Another type of value leaves supports empty, which the assertion after the click reports.
    if (auto* value = dynamic_cast<VEXFeatAndSuppGraphicPath*>(valued.GetValue()))
      value->GetAllSupports(*supports.Out());
  });
  // The sheet reaches from (0, 0) to (100, 100), so x = 100 is on its border.
  ASSERT_TRUE(table.IsTaken({100, 40, 0}));
  ASSERT_TRUE(supports);
  ASSERT_EQ(supports->GetSize(), 1);
  EXPECT_EQ(VEXISpecObject_var(supports->GetElement(1)), sheet);
}
