#pragma once

#include "VEXKyCPURTransaction.h"
#include "VEXKyDegreeModification.h"
#include "VEXKyGeometryReading.h"
#include "VEXKyUnwrittenNet.h"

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
  /// What is shown of the control points, kept by the caller. Where the feature hasn't got them yet, a change of order
  /// brings them along.
  void SetShownNet(const VEXMathGridOfPoints* net) { _shownNet = net; }
  /// What was shown before a change that has just been undone; false: the feature's own control points were.
  bool TakeFormerNet(VEXMathGridOfPoints&);
  HRESULT SetRefreshMethod() { return E_NOTIMPL; }

  void ManageSpecModification(const VEXISpecObject_var&, int what) override;

protected:
  void BeforeDegreesChange() override;
  void AfterDegreesChange() override;

private:
  bool IsRefused(const VEXISpecObject_var&) const;
  HRESULT ReadSupport();
  void CopyGeometry();
  void RecordChange();
  void PutShownNetIn();
  VEXBody* CopySupport() const;
  void WriteIntoModel() const;

  unsigned char _stackTransactions = 0, _applyConstraints = 1;
  std::unique_ptr<VEXKyGeometryReading> _reading;
  VEXTemporary<VEXGeometry> _clone;     // of a modelled feature,
  VEXTemporary<VEXBody> _cloneSurface;  // or of a surface: made for a change, until it is written
  VEXUndoRequest* _step = nullptr;      // of the change that is going on
  VEXVar<VEXKyCPURTransaction> _record; // null when nothing is recorded
  const VEXMathGridOfPoints* _shownNet = nullptr;
  std::vector<VEXVar<VEXKyUnwrittenNet>> _unwritten; // of all changes that can be undone
};
