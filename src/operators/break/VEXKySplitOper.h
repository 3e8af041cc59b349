#pragma once

#include "VEXBody.h"
#include "VEXTopData.h"

/// Why a surface or a curve cannot be parted as a whole along a cut. Callers read the values as numbers.
enum VEXKyBreakTypeError {
  VEXKyNoBreakTypeError = 0,
  VEXKySeveralCellsToBreak = 1,
  VEXKySeveralCuttingEdges = 2,
  VEXKyEdgeIsNotWholeCurve = 3,
  VEXKyFaceOnPlane = 4,
  VEXKyFaceNotBasic = 5,
  VEXKyFaceWithManyBorders = 6,
  VEXKyFaceBorderNotIsoparametric = 7,
  VEXKyFaceBorderInsideSurface = 8,
  VEXKyNoNurbsToBreak = 9,
  VEXKyCutDoesNotCross = 10
};

/// The cuts that a person makes while picking bodies. Results are new bodies, the caller's; nothing else stays behind.
/// Failures give null and, where a diagnostic goes out, its reason:
/// 1 none, 2 a copy on the support stands for the projection, 3 the wires do not meet, 6 they run along each other,
/// 7 they meet more than twice, 8 a side is in several pieces, 9 a side is missing, 107 the projection failed, 108 the
/// wire separates nothing, 109 it misses the shell.
class VEXKySplitOper {
public:
  VEXKySplitOper(VEXGeoFactory*, VEXTopData*);
  virtual ~VEXKySplitOper();

  /// Along a direction, or along the normal without one. Of several pieces the one nearest to the picked point stays;
  /// of a projected point, the one nearest to that. The point moves onto the result.
  VEXBody* CreateProjectionBodyOnBody(VEXBody* support, VEXBody* projected, VEXMathDirection*, VEXMathPoint&,
                                      int& diagnostic);
  /// One wire of the picked sides of two wires. Where they meet twice a side lies between the meetings, or outside.
  VEXBody* TrimWires(VEXBody* wires[2], VEXMathPoint picked[2], VEXMathPoint meetings[2], int& numberOfMeetings,
                     unsigned int& diagnostic);
  /// Both sides of a body, in a new[] array that is the caller's, and the way from the first to the second. The break
  /// type is that of GetBreakType.
  VEXBody** SplitBodyByBody(VEXBody*, VEXBody* cutting, unsigned int breakType, int order, VEXMathPoint*, int& count,
                            int& diagnostic, VEXMathVector& way);
  /// 1 the surface is parted along any curve, 2 along a line of constant parameter, or a curve at a point, 4 only the
  /// topology can be split, 0 nothing.
  unsigned int GetBreakType(VEXBody*, VEXBody* cutting, VEXKyBreakTypeError&);
  int GetClosestBody(VEXBody** bodies, int number, VEXMathPoint&); // from 0

  void SetAutoExtrapolationMode(unsigned char mode) {
    _extrapolates = mode;
  } // wires that stop short go on; on at first
  void RelaxTangencyImposition(int relaxes) { _relaxesTangency = relaxes != 0; }

private:
  VEXVar<VEXGeoFactory> _factory;
  int _relaxesTangency = 0;
  unsigned char _extrapolates = 1;
  VEXTopData* _data;
};
