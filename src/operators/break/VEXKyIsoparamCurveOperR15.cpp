/*
 * Builds the line with VEXKyIsoparamWalk at level 0 and along the first edge only. The support
 * gives the face to start on and the body the faces to run over; the start is kept as a pair of
 * parameters, into which a point is converted at once. The support therefore has to be set before
 * the body and the point.
 */
#include "VEXKyIsoparamCurveOperR15.h"

#include "VEXDistanceMin.h"
#include "VEXKyIsoparamOwnResult.h"
#include "VEXKyIsoparamWalk.h"
#include "VEXXHContext.h"

namespace {

class VEXKyIsoparamCurveOperR15Impl : public VEXKyIsoparamOwnResult<VEXKyIsoparamCurveOperR15> {
public:
  using VEXKyIsoparamOwnResult::VEXKyIsoparamOwnResult;

  HRESULT SetSupport(VEXGeometry* support) override {
    _support = support;
    return GetSupportFace() ? S_OK : E_FAIL;
  }
  // The body is kept whatever the answer. S_OK needs a support that is itself a body and whose
  // first face also belongs to this one.
  HRESULT SetBody(VEXBody* body) override {
    _body = body;
    VEXListPtrVEXCell faces;
    if (dynamic_cast<const VEXBody*>(static_cast<VEXGeometry*>(_support)) && body)
      body->GetAllCells(faces, 2);
    return GetSupportFace() && faces.Locate(GetSupportFace()) ? S_OK : E_FAIL;
  }
  HRESULT SetParameters(double u, double v) override {
    _u = u;
    _v = v;
    return S_OK;
  }
  HRESULT SetPoint(const VEXMathPoint&) override;
  int Run() override;

private:
  VEXFace* GetSupportFace() const;

  VEXGeometry_var _support;
  VEXBody_var _body;
  double _u = 0, _v = 0;
};

// The face is looked up anew on each call, so it follows the support. Lists count from 1.
VEXFace* VEXKyIsoparamCurveOperR15Impl::GetSupportFace() const {
  VEXGeometry* support = _support;
  const auto* body = dynamic_cast<const VEXBody*>(support);
  if (!body)
    return dynamic_cast<VEXFace*>(support);
  VEXListPtrVEXCell faces;
  body->GetAllCells(faces, 2);
  return dynamic_cast<VEXFace*>(faces[1]);
}

// The parameters belong to the face of this moment, and a support set later does not convert them
// again. Without a face they stay as they were.
HRESULT VEXKyIsoparamCurveOperR15Impl::SetPoint(const VEXMathPoint& point) {
  const VEXFace* face = GetSupportFace();
  HRESULT status = E_FAIL;
  if (face)
    VEXXHContext::Run([&] {
      const std::unique_ptr<VEXDistanceMinPtSur> foot(VEXCreateDistanceMin(
          GetFactory(), GetTopData()->GetSoftwareConfiguration(), point, face->GetSurface(), 1, 0));
      const VEXSurParam at = foot->GetParam();
      status = SetParameters(at.GetU(), at.GetV());
    });
  return status;
}

int VEXKyIsoparamCurveOperR15Impl::Run() {
  DropResult();
  VEXFace* face = GetSupportFace();
  if (!HasContext() || !face)
    return 0;
  VEXKyIsoparamWalk walk(GetFactory(), GetTopData(), _body, 0);
  walk.FollowOnlyFirstEdge();
  VEXBody* result = nullptr;
  const HRESULT status = walk.BuildCurve(face, _u, _v, GetDirection(), IsTransverse(), result);
  SetResult(result);
  return SUCCEEDED(status);
}

} // namespace

VEXKyIsoparamCurveOperR15* VEXCreateKyIsoparamCurveOperR15(VEXGeoFactory* factory, VEXTopData* data) {
  return new VEXKyIsoparamCurveOperR15Impl(factory, data);
}
