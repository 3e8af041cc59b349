#pragma once

#include "VEXMathGridOfPoints.h"
#include "VEXSpecModification.h"

/// Control points that a hand had made and nobody had written into their feature when a step began that changed it.
/// They stand in that step: once it is taken back, they can be shown again.
class VEXKyUnwrittenNet : public VEXClass<VEXKyUnwrittenNet, VEXSpecModification> {
public:
  VEXKyUnwrittenNet(const VEXISpecObject_var& feature, const VEXMathGridOfPoints& net) : _feature(feature), _net(net) {}

  /// True once after each time that the step was taken back.
  bool ComesBack() { return std::exchange(_comesBack, false); }
  const VEXMathGridOfPoints& GetNet() const { return _net; }

  void mRefuse(VEXOsmSetOfVEXISpecObject** features) override { Turn(true, features); }
  void mRedo(int, VEXOsmSetOfVEXISpecObject** features) override { Turn(false, features); }

private:
  void Turn(bool back, VEXOsmSetOfVEXISpecObject** features) {
    _comesBack = back;
    if (features && *features)
      (*features)->Add(_feature);
  }

  VEXISpecObject_var _feature;
  VEXMathGridOfPoints _net;
  bool _comesBack = false;
};
