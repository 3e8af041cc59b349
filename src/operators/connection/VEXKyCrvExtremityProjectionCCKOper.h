#pragma once

#include "VEXEdge.h"
#include "VEXTopOperator.h"

/// How the end of one curve meets the middle of another. The getters tell of the last run; all answer S_OK.
class VEXKyCrvExtremityProjectionCCKOper : public VEXTopOperator {
public:
  VEXKyCrvExtremityProjectionCCKOper(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}

  virtual HRESULT SetEdges(VEXEdge* first, VEXEdge* second) = 0; // both, or none
  virtual HRESULT SetExtremityVertex(VEXVertex*) = 0;            // of the first edge; it looks for its place on the second
  virtual HRESULT SetPoints(VEXPoint* extremity, VEXPoint* projected) = 0; // both, or none; they go before the vertex
  virtual HRESULT SetTypeOfEvaluation(int) = 0;                            // 7 unless set, 8 more asks for the overlap

  virtual HRESULT GetNormalVector(VEXMathVector&) = 0;
  virtual HRESULT GetDistance(double&) = 0;
  virtual HRESULT GetAngle(double&) = 0;          // degrees, likewise the next two
  virtual HRESULT GetCurvature(double&) = 0;      // deviation, from 0 to 2
  virtual HRESULT GetCurvatureAngle(double&) = 0; // of the rectifying planes
  virtual HRESULT GetCurvatureCombAngle(double&) = 0;
  virtual HRESULT GetOverlap(double&) = 0;
  virtual HRESULT GetPoint(VEXMathPoint&) = 0;               // of the first edge
  virtual HRESULT GetSingularityStatus(unsigned char&) = 0; // 1 once a curve stood still where it meets the other
};

/// Null without factory or data. Run answers 1 when it measured, else 0.
VEXKyCrvExtremityProjectionCCKOper* VEXCreateKyCrvExtremityProjectionCCKOper(VEXGeoFactory*, VEXTopData*);
