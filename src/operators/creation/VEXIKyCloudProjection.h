#pragma once

#include "VEXCldBody.h"
#include "VEXEdge.h"
#include "VEXMathPlane.h"

/// Projects onto a cloud. Answers 0, or E_FAIL when an input is missing or nothing is met; the result is then as it
/// was.
class VEXIKyCloudProjection : public VEXClass<VEXIKyCloudProjection, VEXBaseUnknown> {
public:
  static constexpr GUID Id = VEXGuid("{15F9B81D-EA86-4F6F-9BCD-8A4B53756A3F}");

  // The cloud and the factory are not counted.
  virtual HRESULT SetCldBody(VEXCldBody*) = 0;
  virtual HRESULT SetMeanPlaneOfCldBody(VEXMathPlane&) = 0;
  virtual HRESULT SetGeoFactory(VEXGeoFactory*) = 0;
  /// Towards the mean plane, as a polyline that is the caller's.
  virtual HRESULT ProjectEdgeOnCldBody(VEXEdge*, VEXCurve*& result) = 0;
  virtual HRESULT ProjectPointOnCldBody(VEXMathPoint&, VEXMathVector& direction, VEXMathPoint& result) = 0;
};
using VEXIKyCloudProjection_var = VEXVar<VEXIKyCloudProjection>;
inline constexpr const GUID& IID_VEXIKyCloudProjection = VEXIKyCloudProjection::Id;

/// With a reference for the caller. E_INVALIDARG when the result was not null.
HRESULT VEXCreateKyCloudProjection(VEXCldBody*, VEXGeoFactory*, VEXMathPlane& meanPlane,
                                   VEXIKyCloudProjection*& result);
