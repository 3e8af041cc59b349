/*
 * Checks which names notifications answer to, how they travel from a component to its father, and
 * that copies and clones keep their contents. Father stores the value of what it hears, so that
 * the choice and order of deliveries can be compared.
 */
#include <gtest/gtest.h>

#include "VEXCommand.h"
#include "VEXKyModifyDressUpProp.h"
#include "VEXKyNotifications.h"
#include "VEXKyTransitionNotification.h"

namespace {

struct Father : VEXClass<Father, VEXCommand> {
  std::vector<int> heard;
  // The cast is unchecked, so subscribe this method only to classes derived from
  // VEXKyNotification.
  void Hear(VEXCommand*, VEXNotification* n, void*) { heard.push_back(static_cast<VEXKyNotification*>(n)->GetValue()); }
};

} // namespace

TEST(Notifications, LightOnesKnowTheirNameAndTheHostsAlone) {
  const VEXKyColorScaleModifyNotification light;
  const VEXKyGlobalFeatureRefreshNotif described;
  const VEXKyAngleModification plain;
  // The light notification answers to its own name and to VEXNotification, but not to
  // VEXKyNotification; the described one answers to that too. A null name matches nothing.
  struct {
    const VEXNotification& notification;
    const char* name;
    int kind;
  } const cases[] = {{light, "VEXKyColorScaleModifyNotification", 1},
                     {light, "VEXKyNotification", 0},
                     {light, "VEXNotification", 1},
                     {light, nullptr, 0},
                     {described, "VEXKyGlobalFeatureRefreshNotif", 1},
                     {described, "VEXKyNotification", 1},
                     {described, "VEXNotification", 1},
                     {plain, "VEXKyAngleModification", 1},
                     {plain, "VEXKyTensionModification", 0},
                     {plain, nullptr, 0}};
  for (const auto& c : cases)
    EXPECT_EQ(c.notification.IsAKindOf(c.name), c.kind) << c.notification.IsA() << " " << (c.name ? c.name : "null");
}

TEST(Notifications, ReachTheFatherWhoSubscribedByClassOrName) {
  Father father;
  VEXCommand component(&father);
  VEXKyTransitionNotification transition;
  VEXKyCompassResetNotif reset;
  father.AddAnalyseNotificationCB(&component, VEXKyTransitionNotification::ClassName(), &Father::Hear);
  father.AddAnalyseNotificationCB(&component, &reset, &Father::Hear);
  transition.SetValue(2);
  reset.SetValue(7);
  // Sent like the others but never subscribed to, so no third value may be heard.
  VEXKySetCompassOrientNotif other;
  for (VEXNotification* n : {static_cast<VEXNotification*>(&transition), static_cast<VEXNotification*>(&reset),
                             static_cast<VEXNotification*>(&other)})
    component.SendNotification(&father, n);
  EXPECT_EQ(father.heard, (std::vector{2, 7}));
}

TEST(Notifications, CarryTheirValuesAndCopyThem) {
  int data = 5, state = -1;
  VEXKyLinkOrderChkBNotification linked;
  EXPECT_EQ(linked.GetValue(), 0);
  EXPECT_EQ(linked.GetData(), nullptr);
  linked.SetData(&data);
  // The check state is kept apart from the value, which stays 0 below.
  linked.SetChkBState(1);
  const VEXKyLinkOrderChkBNotification copy(linked);
  copy.GetChkBState(state);
  EXPECT_EQ(state, 1);
  EXPECT_EQ(copy.GetValue(), 0);
  EXPECT_EQ(copy.GetData(), &data);
}

TEST(Notifications, DressUpEventsAreClonedWithObjectAndKind) {
  VEXBaseUnknown object;
  const VEXKyModifyDressUpProp changed(&object, 3);
  // Cloned through the base class: were only a VEXModify made, the dynamic_cast below would throw.
  const std::unique_ptr<VEXModify> clone(static_cast<const VEXModify&>(changed).Clone());
  EXPECT_EQ(clone->GetObject(), &object);
  EXPECT_TRUE(clone->IsAKindOf("VEXModify"));
  EXPECT_EQ(dynamic_cast<VEXKyModifyDressUpProp&>(*clone).GetDressUpName(), 3);
}
