#pragma once

#include "VEXTopOperator.h"

class VEXCldBody;
class VEXKySetOfPlanes;

/// Cuts a cloud by planes. Run answers 1 when there is a section. All sections together are one body, the caller's,
/// with a wire for each: straight from point to point, or smooth curves through the points.
class VEXKyCloudCuttingPlanesOper : public VEXTopOperator {
public:
  VEXKyCloudCuttingPlanesOper(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}
  virtual HRESULT SetCloudBody(VEXCldBody*) = 0;    // of a cloud with points and facets only the points are cut
  virtual HRESULT AddPlanes(VEXKySetOfPlanes*) = 0; // to those that are there; the set must outlive the run
  virtual HRESULT SetCurveMode(unsigned char) = 0;  // 0 straight, else smooth
};

VEXKyCloudCuttingPlanesOper* VEXCreateTopKyCloudCuttingPlanesOper(VEXGeoFactory*, VEXTopData*); // null without either
