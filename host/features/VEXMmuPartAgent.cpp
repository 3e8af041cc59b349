/*
 * Filters and decodes picks against a context path, which SetSelectionContext has to set before
 * picks are checked or an import manager is looked up.
 */
#include "VEXMmuPartAgent.h"

#include "VEXFrmEditor.h"
#include "VEXIFeaturize.h"

bool VEXMmuPartAgent::Featurizes() const { return _mode && !(_mode & MfNoFeaturization); }

VEXPathElement* VEXMmuPartAgent::DecodePath(VEXPathElement* picked) {
  // With external selection off, an element outside the context is refused before the base class
  // decodes it.
  if (!_takesExternal && !ElementInContext(picked))
    return nullptr;
  return VEXMmuIntraPartAgent::DecodePath(picked);
}

void VEXMmuPartAgent::ComputeTransformation(VEXPathElement*, VEXMathTransformation& transformation) {
  transformation = {}; // only the edited part can be picked
}

void VEXMmuPartAgent::SetSelectionContext(VEXFrmEditor* editor) {
  _context = editor ? editor->GetUIActivePath() : VEXPathElement();
}

VEXISpecImportManager_var VEXMmuPartAgent::GetImportManager() const {
  return VEXISpecImportManager_var(_context.Search(VEXISpecImportManager::ClassId()));
}
