#pragma once

#include "VEXString.h"

/// The workbench that people work in.
class VEXFrmWorkbench {
public:
  const VEXString& GetName() const { return _name; } // may be empty
  void SetName(const VEXString& name) { _name = name; }

private:
  VEXString _name = "VEXKyDRQ";
};
