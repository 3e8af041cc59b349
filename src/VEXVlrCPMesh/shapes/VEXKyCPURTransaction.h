#pragma once

#include "VEXKyGridBackUp.h"
#include "VEXSpecModification.h"

enum VEXKyUndoRedo { VEXKyUndoSide = 0, VEXKyRedoSide = 1 };

/// Makes a change of a feature's control points undoable. It is made with the state before the change, and gets the one
/// after it; the feature's current transaction then owns it. Without one IsOK fails, and the caller releases it.
class VEXKyCPURTransaction : public VEXClass<VEXKyCPURTransaction, VEXSpecModification> {
public:
  VEXKyCPURTransaction(const VEXISpecObject_var& feature, const VEXMathGridOfPoints&, const VEXKnotVector* u,
                       const VEXKnotVector* v, unsigned char rational, const double* weights);
  HRESULT SetRedoData(const VEXMathGridOfPoints&, const VEXKnotVector* u, const VEXKnotVector* v,
                      unsigned char rational, const double* weights);
  /// Of one side, once; later calls change nothing.
  HRESULT BackupGeometry(VEXKyUndoRedo side, const VEXMathGridOfPoints&, const VEXKnotVector* u, const VEXKnotVector* v,
                         unsigned char rational, const double* weights);
  HRESULT UpdateGeometry(VEXKyUndoRedo side); // writes that side into the feature
  HRESULT IsOK() const { return _isRegistered ? S_OK : E_FAIL; }

  void mRedo(int, VEXOsmSetOfVEXISpecObject**) override;
  void mRefuse(VEXOsmSetOfVEXISpecObject**) override;

private:
  static constexpr unsigned undone = 1; // of the state
  void Turn(VEXKyUndoRedo side, VEXOsmSetOfVEXISpecObject**);

  VEXISpecObject_var _feature;
  std::optional<VEXKyGridBackUp> _sides[2];
  bool _isRegistered = false;
};
