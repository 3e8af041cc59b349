#pragma once

#include "VEXISpecObject.h"

/// Makes features of a type from its start-up.
class VEXOsmSUHandler {
public:
  VEXOsmSUHandler(const VEXUnicodeString& type, const VEXUnicodeString& client, const VEXUnicodeString& catalogue)
      : _type(type), _catalogue(catalogue) {}
  HRESULT Instanciate(VEXISpecObject_var& made, VEXIContainer*, const VEXUnicodeString& name);

private:
  VEXUnicodeString _type, _catalogue;
};
