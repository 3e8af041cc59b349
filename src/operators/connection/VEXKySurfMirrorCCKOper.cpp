/*
 * Measures how a surface continues into its mirror image across a border on the plane. The setters
 * only store their input; Run mirrors the border, merges it with its image into one edge curve and
 * has a connect checker run along that. The base class keeps the readings, and its getters hand
 * them out after Run.
 */
#include "VEXKySurfMirrorCCKOper.h"

#include "VEXConnectCheckerInterfaceOfSurfaces.h"
#include "VEXKyMirroredBorder.h"
#include "VEXTryConfusionCrvCrv.h"
#include "VEXXHContext.h"

namespace {

class VEXKySurfMirrorCCKOperImpl : public VEXKySurfMirrorCCKOper {
public:
  using VEXKySurfMirrorCCKOper::VEXKySurfMirrorCCKOper;
  HRESULT SetBorderPCurve(VEXPCurve* border) override {
    _border = border;
    return S_OK;
  }
  HRESULT SetMirrorPlane(VEXPlane* plane) override {
    _plane = plane;
    return S_OK;
  }
  HRESULT SetFace(VEXFace* face) override {
    _face = face;
    return S_OK;
  }
  HRESULT SetNeighborsTolerance(double tolerance) override {
    _tolerance = tolerance;
    return S_OK;
  }

  int Run() override {
    // Comes before the inputs are tested, so that a run that stops early does not leave the
    // readings of the one before.
    ForgetReadings();
    if (!_border || !_plane || !GetFactory())
      return 0;
    const VEXKyMirroredBorder mirrored = VEXKyMirrorBorder(_border, _plane, _face);
    bool isMeasured = false;
    if (mirrored.image.border)
      VEXXHContext::Run([&] { isMeasured = Compare(mirrored.own.border, mirrored.image.border); });
    return isMeasured;
  }

private:
  bool Compare(VEXPCurve* own, VEXPCurve* image) {
    VEXSoftwareConfiguration* configuration = GetTopData()->GetSoftwareConfiguration();
    const std::unique_ptr<VEXEdgeCurveComputation> common(
        VEXCreateEdgeCurveComputation(GetFactory(), configuration, own, image));
    common->SetTolerance(_tolerance);
    VEXCrvParam from, to;
    const VEXTemporary<VEXEdgeCurve> merged(common->GetEdgeCurve(from, to));
    // Without a common edge curve within the tolerance there is nothing to measure along, and Run
    // answers 0.
    if (!merged)
      return false;
    const VEXTemporary<VEXPointOnCurve> start(GetFactory()->CreatePointOnCurve(merged, from)),
        end(GetFactory()->CreatePointOnCurve(merged, to));
    // Declared last and so destroyed first, before the points and the merged curve it was made
    // from. RunOperator has to take over the readings while all of them still exist.
    const std::unique_ptr<VEXConnectCheckerInterfaceOfSurfaces> checker(VEXCreateConnectChecker(
        GetFactory(), configuration, merged, own->GetSurface(), image->GetSurface(),
        static_cast<VEXPointOnEdgeCurve*>(static_cast<VEXPointOnCurve*>(start)),
        static_cast<VEXPointOnEdgeCurve*>(static_cast<VEXPointOnCurve*>(end)), own, image, 1, 1));
    return SUCCEEDED(RunOperator(checker.get()));
  }

  VEXPCurve_var _border;
  VEXVar<VEXPlane> _plane;
  VEXFace_var _face;
  double _tolerance = 0.3;
};

} // namespace

HRESULT VEXCreateKySurfMirrorCCKOper(VEXGeoFactory* factory, VEXTopData* data, VEXKySurfMirrorCCKOper*& made) {
  made = new VEXKySurfMirrorCCKOperImpl(factory, data);
  return S_OK;
}
