#pragma once

#include "VEXDlgDialog.h"
#include "VEXDriver.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXPathElementAgent.h"

/// A command as libraries write it: one state, a panel, an agent for what is picked. It tells what it is asked for.
class SweepCommand : public VEXKyBaseStateCommand {
public:
  explicit SweepCommand(unsigned flags = WithOKAndCancel, std::uint64_t behaviour = 0, const char* name = "Sweep")
      : VEXKyBaseStateCommand(name, behaviour, VEXCommandMsgUndefined) {
    _agentFlags = flags;
    _panel = new VEXDlgDialog(nullptr, "SweepPanel", VEXDlgDiaOK | VEXDlgDiaCancel);
    _panel->SetFather(this);
    Init();
  }
  ~SweepCommand() override { story += "gone "; }

  void BuildGraph() override {
    VEXDialogState* state = GetInitialState("Main");
    state->AddDialogAgent(picked);
    AddTransition(state, state, IsOutputSetCondition(picked), Action(&SweepCommand::Pick));
    VEXKyBaseStateCommand::BuildGraph();
  }
  void OkModification() override {
    story += "ok ";
    SaveSettings();
  }
  void CancelModification() override { story += "cancel "; }

  static inline std::string story; // of all of them
  static std::string Tell() { return std::exchange(story, ""); }

  VEXPathElementAgent* const picked = new VEXPathElementAgent("Picked", "VEXIMfMonoDimResult", 0x20000);

  // What derived commands reach.
  using VEXKyBaseStateCommand::_editedFeature;
  using VEXKyBaseStateCommand::_editMode;
  using VEXKyBaseStateCommand::GetConversionResult;
  using VEXKyBaseStateCommand::ManageSelection;
  using VEXKyBaseStateCommand::RunObjectsConversion;
  using VEXKyBaseStateCommand::UpdateFeature;

private:
  unsigned char Pick(void*) {
    story += "pick ";
    picked->InitializeAcquisition();
    return 1;
  }
};
