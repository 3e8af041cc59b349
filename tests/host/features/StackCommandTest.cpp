/*
 * Runs a command that asks, through a stack notification, for the creation of another type, and
 * follows both through a shared text. The asking command is suspended while the creation runs and
 * resumes when that is cancelled.
 */
#include "VEXPHKUIStackStateCommand.h"

#include <gtest/gtest.h>

#include "VEXApplicationFrame.h"
#include "VEXGuiCommandStackNotification.h"
#include "VEXStartUp.h"

namespace {

// Both commands append here, so the test has to clear it before it starts.
std::string life;

struct Working : VEXClass<Working, VEXPHKUIStackStateCommand> {
  explicit Working(const char* name) : VEXClass(name) {}
  // Writes the name and the type of the start, or -1 when the notification is of another kind.
  VEXStatusChangeRC Activate(VEXCommand* from, VEXNotification* notification) override {
    const auto* start = dynamic_cast<VEXStateActivateNotification*>(notification);
    life += GetName().ConvertToChar() + std::string("+") + std::to_string(start ? start->GetType() : -1) + " ";
    return VEXClass::Activate(from, notification);
  }
  VEXStatusChangeRC Desactivate(VEXCommand* from, VEXNotification* notification) override {
    life += GetName().ConvertToChar() + std::string("- ");
    return VEXClass::Desactivate(from, notification);
  }
};

} // namespace

TEST(StackCommandTest, ACreationThatAFieldAsksForRunsOnTop) {
  life.clear();
  VEXApplicationFrame frame(800, 600);
  VEXStartUp::Declare("StackedSheet", "Tests.feat").CreationCommand([] { return new Working("Sheet"); });
  auto* sweep = new Working("Sweep");
  frame.UserStart(sweep);
  VEXGuiCommandStackInfo info(VEXGuiCommandStackInfo::Creation, {}, "StackedSheet", "");
  VEXGuiCommandStackNotification asked(&info);
  sweep->SendNotification(sweep, &asked);
  frame.UserCancel();
  // Sweep starts with 0 and is suspended, Sheet starts with 0 and is cancelled, and Sweep returns
  // with 1, which tells a resumption from a first start.
  EXPECT_EQ(life, "Sweep+0 Sweep- Sheet+0 Sheet- Sweep+1 ");
  // A type without a declared creation command leaves the asking command running.
  info.SetStartUp("NoSuchType");
  sweep->SendNotification(sweep, &asked);
  EXPECT_EQ(VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand(), sweep);
  EXPECT_STREQ(sweep->GetResourceFilename(1), "VEXPHKUIStackStateCommand");
}
