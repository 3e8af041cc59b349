#include <gtest/gtest.h>

#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXIKyInteractor.h"
#include "VEXIKyParallelCommand.h"
#include "VEXIKyParallelCommandDialogBox.h"
#include "VEXIKyParallelCommandManipulator.h"
#include "VEXKyDlgComponentCommandOper.h"
#include "VEXStateCommand.h"

namespace {

/// What a command that runs beside others says of its panel and its handle, and what these are told.
struct {
  unsigned long panel = 2, visibility = 2, sensitivity = 8;
  VEXListPtrVEXCommand handles;
  VEXDlgDialog* dialog = nullptr;
  std::string told;
} theCommand;

struct CommandBeside : VEXClass<CommandBeside, VEXStateCommand> {
  using VEXClass::VEXClass;
};
struct BesideParallel : VEXClass<BesideParallel, VEXIKyParallelCommand> {
  static constexpr const char* Extends = "CommandBeside";
  HRESULT GetDialog(VEXDialog*& dialog) override { return dialog = theCommand.dialog, S_OK; }
  HRESULT GetComponents(VEXListPtrVEXCommand& handles) override { return handles = theCommand.handles, S_OK; }
};
struct BesidePanel : VEXClass<BesidePanel, VEXIKyParallelCommandDialogBox> {
  static constexpr const char* Extends = "CommandBeside";
  HRESULT GetVisibility(unsigned long& value) override { return value = theCommand.panel, S_OK; }
};
struct BesideHandles : VEXClass<BesideHandles, VEXIKyParallelCommandManipulator> {
  static constexpr const char* Extends = "CommandBeside";
  HRESULT GetVisibility(unsigned long& value) override { return value = theCommand.visibility, S_OK; }
  HRESULT GetSensitivity(unsigned long& value) override { return value = theCommand.sensitivity, S_OK; }
};
struct HandleBeside : VEXClass<HandleBeside, VEXCommand> {
  HRESULT CleanDependencies() { return S_OK; }
  HRESULT Enable(VEXCommand*, VEXNotification*) { return theCommand.told += "enabled ", S_OK; }
  HRESULT Disable(VEXCommand*, VEXNotification*) { return theCommand.told += "disabled ", S_OK; }
  HRESULT SetShowMode(unsigned char mode) { return theCommand.told += mode ? "shown " : "hidden ", S_OK; }
};
const VEXFillDictionary boundPanels[]{
    {BesideParallel::MetaObject(), VEXIKyParallelCommand::MetaObject()},
    {BesidePanel::MetaObject(), VEXIKyParallelCommandDialogBox::MetaObject()},
    {BesideHandles::MetaObject(), VEXIKyParallelCommandManipulator::MetaObject()},
    {HandleBeside::MetaObject(), VEXIKyInteractor::MetaObject(), TIEVEXIKyInteractor<HandleBeside>::Create}};

} // namespace

TEST(PanelBesideOthers, PanelAndHandlesFollowTheCommand) {
  const VEXDriver hand;
  CommandBeside command("Beside");
  VEXKyDlgComponentCommandOper follower(&command);
  HandleBeside handle;
  VEXCommand noHandle;
  theCommand.dialog = new VEXDlgDialog(nullptr, "Panel");
  theCommand.handles.Append(&handle);
  theCommand.handles.Append(nullptr);
  const auto update = [&](unsigned long panel, unsigned long visibility, unsigned long sensitivity) {
    theCommand.panel = panel;
    theCommand.visibility = visibility;
    theCommand.sensitivity = sensitivity;
    EXPECT_EQ(follower.UpdateDialogBoxVisibility(), S_OK);
    EXPECT_EQ(follower.UpdateManipulatorsVisibility(), S_OK);
    EXPECT_EQ(follower.UpdateManipulatorsSensitivity(), S_OK);
    return std::exchange(theCommand.told, "");
  };
  EXPECT_EQ(update(VEXDlgShow, VEXDlgShow, VEXDlgEnable), "shown enabled ");
  EXPECT_EQ(theCommand.dialog->GetVisibility(), VEXDlgShow);
  EXPECT_EQ(update(7, 7, 7), "");
  EXPECT_EQ(theCommand.dialog->GetVisibility(), VEXDlgShow);
  EXPECT_EQ(update(VEXDlgHide, VEXDlgHide, VEXDlgDisable), "hidden disabled ");
  EXPECT_EQ(theCommand.dialog->GetVisibility(), VEXDlgHide);
  theCommand.handles.Append(&noHandle);
  EXPECT_TRUE(FAILED(follower.UpdateManipulatorsVisibility())) << "the last component is no handle";
  theCommand.dialog->RequestDelayedDestruction();

  VEXStateCommand alone("Alone");
  EXPECT_TRUE(FAILED(VEXKyDlgComponentCommandOper(&alone).UpdateDialogBoxVisibility()));
  EXPECT_EQ(VEXKyDlgComponentCommandOper(nullptr).UpdateManipulatorsVisibility(), E_FAIL);
}
