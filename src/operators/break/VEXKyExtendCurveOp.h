#pragma once

#include "VEXTopOperator.h"

/// Moves the ends of an open wire along its curve: outwards by a length above 0, inwards by one below. Where the curve
/// runs on beyond the wire, that part serves first. A wire of several edges only grows; a curve on a surface keeps its
/// own part there. Run answers 0, and throws a VEXInputError for a wire whose first edge has no length.
class VEXKyExtendCurveOp : public VEXTopOperator {
public:
  VEXKyExtendCurveOp(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}

  // 0 until set, and below ten times the resolution; E_FAIL for what is no number.
  virtual HRESULT SetStartLength(const double&) = 0;
  virtual HRESULT SetEndLength(const double&) = 0;
  /// Which end gives way when next to nothing would be left of the wire: 1 the end, 2 the start.
  virtual HRESULT SetExtensionType(const int&) = 0;
  // After Run: by how much the ends did move.
  virtual HRESULT GetStartLength(double&) = 0;
  virtual HRESULT GetEndLength(double&) = 0;
};

/// The start is the end of the wire that lies at the vertex, without one its first. It goes on by the formula of its
/// last arc when it is parametric, else smoothly.
HRESULT VEXCreateTopKyExtendCurveOp(VEXGeoFactory*, VEXTopData*, VEXBody* wire, VEXVertex* start,
                                    unsigned char isParametric, VEXKyExtendCurveOp*&);
void Remove(VEXKyExtendCurveOp*);
