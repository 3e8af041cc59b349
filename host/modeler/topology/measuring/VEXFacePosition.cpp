/*
 * Tells whether parameters lie inside, outside or on the border of a face, using a kernel
 * classifier that is derived once for a face and then kept with it. VEXPositionOnFace answers for
 * one place, and the operator for a list with its own coding of the border. Both treat an endless
 * face as inside everywhere, without asking the classifier.
 */
#include "VEXFacePosition.h"

#include <BRepAdaptor_Surface.hxx>
#include <IntTools_FClass2d.hxx>
#include <TopoDS.hxx>

#include "VEXKernelBridge.h"
#include "VEXPartTolerance.h"

namespace {

/// Up to date; to be asked at once.
IntTools_FClass2d& ClassifierOf(const VEXFace* face) {
  // The result is dropped: the call has to come before the kept classifier is asked for.
  VEXShape(face);
  return const_cast<IntTools_FClass2d&>(face->Derive<IntTools_FClass2d>([face] {
    const TopoDS_Face shape = TopoDS::Face(VEXShape(face));
    const BRepAdaptor_Surface surface(shape, false);
    const double near = VEXToleranceOf(face).GetResolution();
    // The tolerance in space is turned into one in parameters. The smaller of the two directions
    // is taken, so that it is not exceeded in either, but at least 1e-12.
    return std::make_shared<const IntTools_FClass2d>(
        shape, std::max(1e-12, std::min(surface.UResolution(near), surface.VResolution(near))));
  }));
}

int PositionOf(IntTools_FClass2d& classifier, double u, double v) {
  const TopAbs_State state = classifier.Perform(gp_Pnt2d(u, v));
  // Every state but IN and ON counts as outside, an unknown one included.
  return state == TopAbs_IN ? -1 : state == TopAbs_ON ? 0 : 1;
}

} // namespace

int VEXPositionOnFace(const VEXFace* face, double u, double v) {
  return face->IsInfinite() ? -1 : VEXGuard([&] { return PositionOf(ClassifierOf(face), u, v); });
}

VEXPositionPtFaceOperator::VEXPositionPtFaceOperator(VEXSoftwareConfiguration* configuration,
                                                     std::vector<VEXSurParam> params, VEXFace* face)
    : VEXGeoOperator(configuration), _params(std::move(params)), _face(face) {}

int VEXPositionPtFaceOperator::Run() {
  _locations.clear();
  VEXGuard([&] {
    // Fetched once for all parameters; null stands for an endless face.
    IntTools_FClass2d* classifier = _face->IsInfinite() ? nullptr : &ClassifierOf(_face);
    for (const VEXSurParam& param : _params) {
      const int position = classifier ? PositionOf(*classifier, param.GetU(), param.GetV()) : -1;
      // Inside, -1 wraps to 65535 and becomes -1 again in GetLocation. The border is stored as 2
      // instead of 0.
      _locations.push_back(static_cast<unsigned short>(position == 0 ? 2 : position));
    }
  });
  return 0;
}

VEXPositionPtFaceOperator* VEXCreatePositionPtFaceOperator(VEXGeoFactory*, VEXSoftwareConfiguration* configuration,
                                                           int n, VEXSurParam* params, VEXFace* face) {
  // The parameters are copied, so the caller's array need not outlive this call.
  return new VEXPositionPtFaceOperator(configuration, std::vector<VEXSurParam>(params, params + n), face);
}
VEXPositionPtFaceOperator* VEXCreatePositionPtFaceOperator(VEXGeoFactory*, VEXSoftwareConfiguration* configuration,
                                                           const VEXSurParam& param, VEXFace* face) {
  return new VEXPositionPtFaceOperator(configuration, {param}, face);
}
