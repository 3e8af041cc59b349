#pragma once

#include "VEXI3DCompass.h"
#include "VEXKyBackUp.h"

/// Keeps the place of the compass of the current editor.
class VEXKyCompassBackUp : public VEXKyBackUp {
public:
  VEXKyCompassBackUp();
  void UpdateWithCurrentCompassPosition();
  void GetCompassParameters(VEXCompassState&, VEXMathAxis&, int& planeIndex) const;
  void SetCompassParameters(VEXCompassState, const VEXMathAxis&, int planeIndex);

  void Refresh() override;
  VEXKyBackUp* Duplicate() const override;
  void Copy(const VEXKyBackUp* other) override;
  int IsEqual(const VEXKyBackUp*) const override { return -1; } // unknown
  VEXString ClassName() const override { return "VEXKyCompassBackUp"; }

private:
  VEXI3DCompass_var _compass; // null without an editor
  VEXCompassState _state = 0;
  VEXMathAxis _axis;
  int _planeIndex = 0; // 0 between the first and second direction, 1 the second and third, 2 the third and first
};
