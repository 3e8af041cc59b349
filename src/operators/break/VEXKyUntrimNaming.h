#pragma once

#include "VEXBody.h"
#include "VEXTopData.h"

/// Reports an untrimmed body of an older level in the journal, by the numbers that features name its cells with.
class VEXKyUntrimNaming {
public:
  VEXKyUntrimNaming(VEXTopData* data, int level, bool isGlobal) : _data(data), _level(level), _isGlobal(isGlobal) {}
  void Report(const VEXBody* input, VEXBody* result) const;

private:
  void ReportWire(const VEXBody* input, const VEXBody* result) const;
  void ReportFace(const VEXBody* input, VEXBody* result) const;
  bool TurnLike(const VEXBody* input, VEXBody* result) const; // true when it had to be turned
  VEXListPtrVEXCell GetOuterBorders(const VEXBody* input) const;
  VEXListPtrVEXCell ChooseCells(const VEXBody* input, const VEXBody* result, VEXListPtrVEXCell& edges,
                                VEXCell*& start) const;

  VEXTopData* _data;
  int _level;
  bool _isGlobal;
};
