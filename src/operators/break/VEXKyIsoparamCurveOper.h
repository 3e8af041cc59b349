#pragma once

#include "VEXTopOperator.h"

/// The line of constant parameter through a point of a body: on the face that holds the point, and on over its
/// neighbours until the body ends. It runs in u or in v, whichever is closer to the direction, in transverse mode
/// across it.
class VEXKyIsoparamCurveOper : public VEXTopOperator {
public:
  VEXKyIsoparamCurveOper(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}

  // E_FAIL for null; what was set before stays.
  virtual HRESULT SetSupport(VEXBody*) = 0;
  virtual HRESULT SetPoint(const VEXMathPoint&) = 0;
  virtual HRESULT SetPointBody(VEXBody*) = 0; // its first vertex is the point, for one run
  virtual HRESULT SetDirection(const VEXMathDirection&) = 0;
  virtual HRESULT SetTransverseMode(const unsigned char&) = 0;
  virtual HRESULT SetTransverseCells(const VEXListPtrVEXCell&) = 0; // faces on which the line turns off
  virtual HRESULT SetReferenceCell(VEXFace*) = 0;                   // on which the point has to lie
};

/// Run answers 1 when there is a line, and throws a VEXInputError for a point or a direction that gives none. Whoever
/// calls GetResult owns the body.
VEXKyIsoparamCurveOper* VEXCreateKyIsoparamCurveOper(VEXGeoFactory*, VEXTopData*);
