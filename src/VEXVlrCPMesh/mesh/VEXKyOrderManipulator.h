#pragma once

#include "VEXKyCPURTransaction.h"
#include "VEXKyDegreeModification.h"
#include "VEXKyGeometryReading.h"

class VEXUndoRequest;

/// The order tags of a net of control points: what people choose is written into its feature.
class VEXKyOrderManipulator : public VEXClass<VEXKyOrderManipulator, VEXKyDegreeModification, VEXKyBaseComponent> {
public:
  VEXKyOrderManipulator(VEXCommand* father, unsigned char linkOption);
  VEXKyOrderManipulator(const VEXCommand* father, const VEXString& name, unsigned char linkOption);
  ~VEXKyOrderManipulator() override;
  HRESULT CleanDependencies();

  /// E_FAIL for one without geometry, and for a modelled feature of several cells.
  HRESULT SetSupport(const VEXISpecObject_var&);
  HRESULT GetSupport(VEXISpecObject_var& feature) const {
    feature = _feature;
    return S_OK;
  }
  HRESULT StackURTransactions(unsigned char stack) { // each change can be undone
    _stackTransactions = stack;
    return S_OK;
  }
  void SetConstraintAutoApplyMode(unsigned char apply) { _applyConstraints = apply; } // 0: matches sleep meanwhile
  HRESULT SetRefreshMethod() { return E_NOTIMPL; }

  void ManageSpecModification(const VEXISpecObject_var&, int what) override;

protected:
  void BeforeDegreesChange() override;
  void AfterDegreesChange() override;

private:
  bool IsRefused(const VEXISpecObject_var&) const;
  HRESULT ReadSupport();
  void CopyGeometry();
  VEXBody* CopySupport() const;
  void WriteIntoModel() const;

  unsigned char _stackTransactions = 0, _applyConstraints = 1;
  std::unique_ptr<VEXKyGeometryReading> _reading;
  VEXTemporary<VEXGeometry> _clone;     // of a modelled feature,
  VEXTemporary<VEXBody> _cloneSurface;  // or of a surface: made for a change, until it is written
  VEXUndoRequest* _step = nullptr;      // of the change that is going on
  VEXVar<VEXKyCPURTransaction> _record; // null when nothing is recorded
};
