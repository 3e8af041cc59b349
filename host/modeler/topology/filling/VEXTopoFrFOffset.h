#pragma once

#include "VEXTopOperator.h"

/// The offset of faces, one polynomial patch each. The offsets belong to the corners (low u, low v), (high u, low v),
/// (low u, high v) and (high u, high v); a positive one goes along the normal of the face. Nothing results when the
/// degrees cannot hold the tolerance.
class VEXTopoFrFOffset : public VEXTopOperator {
public:
  VEXTopoFrFOffset(VEXGeoFactory*, VEXTopData*, VEXBody*, const double* offsets, double tolerance);
  void SetMaxDegree(int u, int v); // 0: as it is
  void SetOffsetValues(const double* four) { std::copy(four, four + 4, _offsets); }
  void SetTolerance(double tolerance) { _tolerance = tolerance; }
  int Run() override;
  VEXSurface* GetSurface();                          // of the first face alone, new; null when there is none
  double GetDeviation() const { return _deviation; } // the largest of what was made last

protected:
  void Report(VEXHDKJournalList*) override;

private:
  VEXSurface_var Offset(const VEXFace*);

  VEXBody_var _body;
  double _offsets[4], _tolerance, _deviation = 0;
  int _degreeU = 5, _degreeV = 5;
  std::vector<std::pair<VEXCell_var, VEXCell_var>> _made;
};

VEXTopoFrFOffset* VEXCreateTopoFrFOffset(VEXGeoFactory*, VEXTopData*, VEXBody*, double* offsets, double tolerance, int,
                                         VEXSkillValue);
