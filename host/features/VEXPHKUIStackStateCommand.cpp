/*
 * Lets a command answer requests from its panel to make or edit a feature. AnalyseNotification
 * takes such a request, MakeCommand turns it into a command, and the selector starts that one;
 * other notifications go to the base class. AddInCSO puts the path of a feature into the
 * selection.
 */
#include "VEXPHKUIStackStateCommand.h"

#include "VEXCommandSelector.h"
#include "VEXFrmEditor.h"
#include "VEXGuiCommandStackNotification.h"
#include "VEXIEdit.h"
#include "VEXIPathAccess.h"
#include "VEXStartUp.h"

const char* VEXPHKUIStackStateCommand::GetResourceFilename(int level) const {
  const VEXMetaClass* of = GetMetaObject();
  // Level 0 gives the class itself and each further level goes one base up; past the root the name
  // is empty.
  for (; of && level > 0; --level)
    of = of->GetBase();
  return of ? of->GetName() : "";
}

VEXNotifPropagationMode VEXPHKUIStackStateCommand::AnalyseNotification(VEXCommand* sender,
                                                                       VEXNotification* notification) {
  const auto* asked = dynamic_cast<VEXGuiCommandStackNotification*>(notification);
  const VEXGuiCommandStackInfo* info = asked ? asked->GetInfo() : nullptr;
  if (!info)
    return VEXMMUIStateCommand::AnalyseNotification(sender, notification);
  VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  if (VEXCommand* command = selector ? MakeCommand(*info) : nullptr)
    selector->StartCommand(command);
  // The request ends here even if no command could be made.
  return VEXNotifDontTransmit;
}

VEXCommand* VEXPHKUIStackStateCommand::MakeCommand(const VEXGuiCommandStackInfo& info) {
  if (info.GetCreationMode() == VEXGuiCommandStackInfo::Creation) {
    const VEXStartUp* type = VEXStartUp::Find(info.GetStartUp());
    return type && type->GetCreationCommand() ? type->GetCreationCommand()() : nullptr;
  }
  const VEXIEdit_var editor(info.GetFeature());
  const VEXIPathAccess_var place(info.GetFeature());
  return editor && place ? editor->Activate(VEXPathElement_var::Take(place->GetPath())) : nullptr;
}

VEXPathElement* VEXPHKUIStackStateCommand::AddInCSO(const VEXISpecObject_var& feature) {
  const VEXIPathAccess_var place(feature);
  VEXCSO* selected = GetCSO();
  if (!place || !selected)
    return nullptr;
  auto path = VEXPathElement_var::Take(place->GetPath());
  selected->AddElement(path);
  // Give passes the reference held here on, so the caller has to release the path.
  return path.Give();
}
