#include "VEXFeatureFace.h"
#include "VEXIKyDirection.h"
#include "VEXIKyFeature.h"
#include "VEXIKyPlane.h"
#include "VEXIKyPoint.h"
#include "VEXIKyPointOnCloud.h"
#include "VEXIKyPointOnCurve.h"
#include "VEXIKyPointOnSurface.h"
#include "VEXIPHKPointOnCurve.h"
#include "VEXPlane.h"

// What shape design makes is also what the workbench calls a point, a direction, a plane.

namespace {

constexpr char Point[] = "VEXPHKPoint", Direction[] = "VEXPHKDirection", Datum[] = "VEXDatum",
               PointOnCurve[] = "VEXPHKPointOnCurve", PointOnSurface[] = "VEXPHKPointOnSurface",
               PointOnCloud[] = "VEXCldPointOnCloud", FeatureSuperType[] = "KyFeatureSuperType";

template <class Interface, const char* Type> class Tag : public VEXFeatureFace<Tag<Interface, Type>, Interface> {
public:
  static constexpr const char* Extends = Type;
};

class SupportOfPoint : public VEXFeatureFace<SupportOfPoint, VEXIKyPointOnCurve> {
public:
  static constexpr const char* Extends = PointOnCurve;
  VEXISpecObject_var GetSupport() override { return VEXIPHKPointOnCurve_var(&Feature())->GetCurve(); }
};

/// A datum is a plane as long as its body is one.
VEXBaseUnknown* AnswerForPlanes(VEXBaseUnknown* tag) {
  if (!VEXVar<VEXPlane>(tag))
    return nullptr;
  tag->AddRef();
  return tag;
}

const VEXStartUp& superType = VEXStartUp::Declare(FeatureSuperType, "VEXKyFeaturesStartUps.feat");
const VEXFillDictionary bound[]{
    VEXBind<Tag<VEXIKyPoint, Point>, VEXIKyPoint>(),
    VEXBind<Tag<VEXIKyDirection, Direction>, VEXIKyDirection>(),
    {Tag<VEXIKyPlane, Datum>::MetaObject(), VEXIKyPlane::MetaObject(), &AnswerForPlanes},
    VEXBind<SupportOfPoint, VEXIKyPointOnCurve>(),
    VEXBind<Tag<VEXIKyPointOnSurface, PointOnSurface>, VEXIKyPointOnSurface>(),
    VEXBind<Tag<VEXIKyPointOnCloud, PointOnCloud>, VEXIKyPointOnCloud>(),
    VEXBind<Tag<VEXIKyFeature, FeatureSuperType>, VEXIKyFeature>(),
};

} // namespace
