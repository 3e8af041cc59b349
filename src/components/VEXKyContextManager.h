#pragma once

#include "VEXBaseUnknown.h"

/// The context in which the workbench is: a code that a command may set and every component may read. One for all who
/// hold it; after the last of them it starts afresh.
class VEXKyContextManager : public VEXBaseUnknown {
public:
  static HRESULT GetContextualManager(VEXKyContextManager*&); // with a reference
  ~VEXKyContextManager() override;

  HRESULT GetContext(unsigned& context) const {
    context = _context;
    return S_OK;
  }
  HRESULT SetContext(unsigned context) {
    _context = context;
    return S_OK;
  }

private:
  VEXKyContextManager() = default;

  unsigned _context = 0;
  static VEXKyContextManager* _shared;
};
