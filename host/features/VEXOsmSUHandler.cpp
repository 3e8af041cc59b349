/*
 * Creates a feature by type name, but only in a part container with a document and only when the
 * type's catalogue matches; on failure `made` stays unchanged.
 */
#include "VEXOsmSUHandler.h"

#include "VEXPartContainer.h"

HRESULT VEXOsmSUHandler::Instanciate(VEXISpecObject_var& made, VEXIContainer* container, const VEXUnicodeString& name) {
  VEXStartUp* type = VEXStartUp::Find(_type);
  auto* part = container ? dynamic_cast<VEXPartContainer*>(container->GetImpl()) : nullptr;
  if (!part || !part->GetDocument() || !type || _catalogue != type->GetCatalogue().c_str())
    return E_FAIL;
  made = VEXISpecObject_var(part->Create(*type, name));
  return S_OK;
}
