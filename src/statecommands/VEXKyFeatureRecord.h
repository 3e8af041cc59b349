#pragma once

#include "VEXISpecObject.h"
#include "VEXResult.h"
#include "VEXSpecModification.h"

/// A record of one feature in its document's current transaction, which then owns it. Without feature or transaction
/// IsOK fails, and the caller releases it. It goes back and forth by turns, whoever calls.
class VEXKyFeatureRecord : public VEXClass<VEXKyFeatureRecord, VEXSpecModification> {
public:
  HRESULT IsOK() const { return _isRegistered ? S_OK : E_FAIL; }
  void mRedo(int, VEXOsmSetOfVEXISpecObject** touched) override { Turn(false, touched); }
  void mRefuse(VEXOsmSetOfVEXISpecObject** touched) override { Turn(true, touched); }

protected:
  explicit VEXKyFeatureRecord(const VEXISpecObject_var& feature) : _feature(feature) {}
  void Register();
  virtual void GoBack() = 0;
  virtual void GoForth() = 0;

  const VEXISpecObject_var _feature;

private:
  void Turn(bool back, VEXOsmSetOfVEXISpecObject** touched);
  bool _isRegistered = false;
};
