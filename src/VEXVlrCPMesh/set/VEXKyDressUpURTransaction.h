#pragma once

#include "VEXModelNotifications.h"
#include "VEXPathElement.h"
#include "VEXSpecModification.h"

/// Makes it undoable that a feature's display of its control points or segments was switched. The feature's current
/// transaction then owns the record. Without one IsOK fails, and the caller releases it.
class VEXKyDressUpURTransaction : public VEXClass<VEXKyDressUpURTransaction, VEXSpecModification> {
public:
  VEXKyDressUpURTransaction(const VEXISpecObject_var& feature, VEXVisuModeType mode, VEXPathElement* path,
                            const unsigned char& controlPointsSwitched, const unsigned char& segmentSwitched);
  HRESULT IsOK() const { return _isRegistered ? S_OK : E_FAIL; }
  void UpdateDressUpShowMode(VEXVisuModeType); // switches again what was switched

  void mRedo(int, VEXOsmSetOfVEXISpecObject**) override;
  void mRefuse(VEXOsmSetOfVEXISpecObject**) override;

private:
  static constexpr unsigned undone = 1; // of the state
  void Turn(VEXVisuModeType, VEXOsmSetOfVEXISpecObject**);

  const VEXISpecObject_var _feature;
  const VEXVisuModeType _mode;
  const VEXVar<VEXPathElement> _path;
  const unsigned char _segmentSwitched, _controlPointsSwitched;
  bool _isRegistered = false;
};
