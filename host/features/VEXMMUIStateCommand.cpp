/*
 * Finds the edited part by searching the active path of the command's editor.
 */
#include "VEXMMUIStateCommand.h"

#include "VEXFrmEditor.h"
#include "VEXIPrtPart.h"

VEXISpecObject_var VEXMMUIStateCommand::GetPart() const {
  const VEXFrmEditor* editor = GetEditor();
  return editor ? VEXISpecObject_var(editor->GetUIActivePath().Search(VEXIPrtPart::ClassId())) : VEXISpecObject_var();
}
