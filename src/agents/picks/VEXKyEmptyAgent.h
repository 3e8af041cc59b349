#pragma once

#include "VEXPathElementAgent.h"

/// Valued by a click where nothing is, without Control. What is picked it leaves to others.
class VEXKyEmptyAgent : public VEXClass<VEXKyEmptyAgent, VEXPathElementAgent> {
public:
  explicit VEXKyEmptyAgent(const VEXString& name);

  void SetActivityStatus(unsigned char active) { _isActive = active; } // 0: refuses everything
  void* DecodeNotification(VEXCommand* sender, VEXNotification*) override;
  HRESULT GetSelection(VEXSO*&); // a new set, always empty
  HRESULT GetModifierKey(int&);

private:
  unsigned char _isActive = 1;
};
using VEXKyEmptyAgent_var = VEXVar<VEXKyEmptyAgent>;
