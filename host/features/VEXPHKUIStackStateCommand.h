#pragma once

#include "VEXMMUIStateCommand.h"
#include "VEXPHKUIStateCmdInfo.h"

class VEXDlgDialog;
class VEXGuiCommandStackInfo;
class VEXPathElement;

/// A command that makes or edits a feature with a panel. When a field of the panel asks for a feature that is still to
/// be made, or for the editor of one, that command runs on top of this one, which then comes back.
class VEXPHKUIStackStateCommand : public VEXClass<VEXPHKUIStackStateCommand, VEXMMUIStateCommand> {
public:
  VEXPHKUIStackStateCommand(const VEXString& name, std::uint64_t behaviour = 0,
                            VEXCommandMode mode = VEXCommandMsgUndefined, int = 0, VEXPathElement* = nullptr,
                            VEXPathElement* = nullptr, VEXPHKUIStateCmdInfo* info = nullptr)
      : VEXClass(name, behaviour, mode), _info(info) {}

  virtual VEXDlgDialog* GiveMyPanel() { return nullptr; }
  virtual const char* GiveMyClassName() { return IsA(); } // as people read it
  virtual const char* GiveMyClassIconName() { return ""; }
  virtual const char* GetResourceFilename(int level) const; // where the texts of its states stand; from 0

  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) override;

  VEXPathElement* AddInCSO(const VEXISpecObject_var&); // its path, with a reference; null when it can't be selected
  void SetActiveObject(const VEXISpecObject_var&) {}   // people go on in the part
  /// The state in which features are updated before the command goes on: there is none.
  void RemoveUpdateState() {}

protected:
  VEXISpecObject_var _editedFeature;
  VEXPHKUIStateCmdInfo* _info; // its maker's; null possible

private:
  static VEXCommand* MakeCommand(const VEXGuiCommandStackInfo&);
};
using VEXPHKUIStackStateCommand_var = VEXVar<VEXPHKUIStackStateCommand>;
