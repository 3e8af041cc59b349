#pragma once

#include "VEXFillDictionary.h"

class VEXSO;

/// An agent whose selection can be read.
class VEXIKyBaseClassAgent : public VEXClass<VEXIKyBaseClassAgent, VEXBaseUnknown> {
public:
  virtual HRESULT GetSelection(VEXSO*&) = 0; // a new set
  virtual HRESULT GetModifierKey(int&) = 0;  // held at the last pick
};
using VEXIKyBaseClassAgent_var = VEXVar<VEXIKyBaseClassAgent>;

/// Answers the interface on an agent with the same operations.
template <class Agent> class TIEVEXIKyBaseClassAgent : public VEXTIE<VEXIKyBaseClassAgent, Agent> {
public:
  using VEXTIE<VEXIKyBaseClassAgent, Agent>::VEXTIE;
  HRESULT GetSelection(VEXSO*& selected) override { return this->Self()->GetSelection(selected); }
  HRESULT GetModifierKey(int& key) override { return this->Self()->GetModifierKey(key); }
  static VEXBaseUnknown* Create(VEXBaseUnknown* agent) { return new TIEVEXIKyBaseClassAgent(agent); }
};
