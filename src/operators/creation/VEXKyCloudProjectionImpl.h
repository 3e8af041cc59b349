/*
 * Keeps a cloud, its mean plane and a geometry factory ready for projecting edges and points. The
 * setters take what they get, null included, and answer S_OK. The plane is copied, but cloud and
 * factory stay plain pointers, so they must outlive their use here.
 */
#pragma once

#include "VEXIKyCloudProjection.h"

class VEXKyCloudProjectionImpl : public VEXClass<VEXKyCloudProjectionImpl, VEXIKyCloudProjection> {
public:
  HRESULT SetCldBody(VEXCldBody* cloud) override { return _cloud = cloud, S_OK; }
  HRESULT SetMeanPlaneOfCldBody(VEXMathPlane& plane) override { return _meanPlane = plane, S_OK; }
  HRESULT SetGeoFactory(VEXGeoFactory* factory) override { return _factory = factory, S_OK; }
  HRESULT ProjectEdgeOnCldBody(VEXEdge*, VEXCurve*& result) override;
  HRESULT ProjectPointOnCldBody(VEXMathPoint&, VEXMathVector& direction, VEXMathPoint& result) override;

private:
  VEXMathVector GetWayToMeanPlane(const VEXEdge&) const;
  VEXCurve* CreatePolyline(const VEXCldCell&) const;

  VEXCldBody* _cloud = nullptr;
  VEXGeoFactory* _factory = nullptr;
  VEXMathPlane _meanPlane;
};

VEXBaseUnknown* CreateBOAVEXIKyCloudProjectionVEXKyCloudProjectionImpl(VEXBaseUnknown*);
VEXBaseUnknown* fctCreateVEXKyCloudProjectionImpl();
