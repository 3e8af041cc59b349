/*
 * Confirms that callbacks registered under a notification's class name are called for that class
 * alone. A child command sends five notifications to its father, which registered for three names
 * and records the class of each one it hears. The record must hold these three in the order sent.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "VEXCommand.h"
#include "VEXKyPointTranslatorNotifications.h"

namespace {

struct Father : VEXClass<Father, VEXCommand> {
  std::vector<std::string> heard;
  void Hear(VEXCommand*, VEXNotification* n, void*) { heard.push_back(n->IsA()); }
};

} // namespace

TEST(PointNotifications, AreToldApartByClassName) {
  Father father;
  VEXCommand point(&father);
  for (const char* name :
       {VEXKyBeginPointTranslatorModification::ClassName(), VEXKyPointTranslatorModification::ClassName(),
        VEXKyEndPointTranslatorModification::ClassName()})
    father.AddAnalyseNotificationCB(&point, name, &Father::Hear);
  VEXKyBeginPointTranslatorModification begin;
  VEXKyPointTranslatorModification move;
  VEXKyEndPointTranslatorModification end;
  VEXKySelectPointTranslator click;
  VEXKyStepModifiedNotification step;
  // The click and step notifications stand between the others, so a match that is too wide would
  // show up as extra entries.
  for (VEXNotification* n : std::initializer_list<VEXNotification*>{&begin, &move, &click, &step, &end})
    point.SendNotification(&father, n);
  EXPECT_THAT(father.heard,
              testing::ElementsAre("VEXKyBeginPointTranslatorModification", "VEXKyPointTranslatorModification",
                                   "VEXKyEndPointTranslatorModification"));
}
