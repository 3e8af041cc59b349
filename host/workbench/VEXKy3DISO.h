#pragma once

#include "VEXRep.h"

/// A member of an interactive set that owns what it shows. It ends its rep unless that stands in another bag; whoever
/// has ended the rep before does no harm.
class VEXKy3DISO : public VEXClass<VEXKy3DISO, VEXBaseUnknown> {
public:
  explicit VEXKy3DISO(VEXRep* rep = nullptr) : _rep(rep) {}
  ~VEXKy3DISO() override {
    if (_rep && _rep->GetNbParents() == 0)
      _rep->Destroy();
  }

  VEXRep* GetRep() const { return _rep; }
  void SetRep(VEXRep* rep) { _rep = rep; } // the former one is the caller's again

private:
  VEXVar<VEXRep> _rep;
};
using VEXKy3DISO_var = VEXVar<VEXKy3DISO>;
