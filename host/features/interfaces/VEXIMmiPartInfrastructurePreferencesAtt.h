#pragma once

#include "VEXClass.h"

/// Whether new features keep their history. Answered by "VEXMmuPartInfrastructurePreferencesCtrl", whose objects
/// share the answer: what people chose, 0 with and 1 without history, under what commands ask for meanwhile.
class VEXIMmiPartInfrastructurePreferencesAtt
    : public VEXClass<VEXIMmiPartInfrastructurePreferencesAtt, VEXBaseUnknown> {
public:
  virtual HRESULT GetDatumMode(int&) = 0; // 2: only for the next command
  virtual HRESULT SetTemporaryDatumMode(int mode, int) = 0;
  virtual HRESULT EndTemporaryDatumMode(int) = 0;
  static void UserSetDatumMode(int mode); // by a hand
};
using VEXIMmiPartInfrastructurePreferencesAtt_var = VEXVar<VEXIMmiPartInfrastructurePreferencesAtt>;
