/*
 * Makes shape design features answer the workbench's own interfaces. Some faces are mere tags that
 * add an interface without methods, while others place a point, set its support or give it back.
 * Setting coordinates records the former value for undo, writes the new one and updates the
 * feature. All of it takes effect through the table at the end, which ties each face to its
 * feature type.
 */
#include "VEXFeatureFace.h"
#include "VEXIKyDirection.h"
#include "VEXIKyFeature.h"
#include "VEXIKyPlane.h"
#include "VEXIKyPoint.h"
#include "VEXIKyPointOnCloud.h"
#include "VEXIKyPointOnCurve.h"
#include "VEXIKyPointOnSurface.h"
#include "VEXIPHKPointOnCurve.h"
#include "VEXISpecAttrAccess.h"
#include "VEXPHKPosition.h"
#include "VEXPlane.h"
#include "VEXSpecTransaction.h"
#include "VEXXHContext.h"

// What shape design makes is also what the workbench calls a point, a direction, a plane.

namespace {

// Named arrays rather than literals, because a string literal can't be a template argument and the
// faces below take their type as one.
constexpr char PointType[] = "VEXPHKPoint", DirectionType[] = "VEXPHKDirection", Datum[] = "VEXDatum",
               PointOnCurve[] = "VEXPHKPointOnCurve", PointOnSurface[] = "VEXPHKPointOnSurface",
               PointOnCloud[] = "VEXCldPointOnCloud", FeatureSuperType[] = "KyFeatureSuperType";

template <class Interface, const char* Type> class Tag : public VEXFeatureFace<Tag<Interface, Type>, Interface> {
public:
  static constexpr const char* Extends = Type;
};

/// What a point is made with changes; undo brings it back.
template <class Numbers, class Value>
void Change(VEXSpecObject& feature, const VEXVar<Numbers>& numbers, const Value& value) {
  if (VEXSpecTransaction* step = VEXSpecTransaction::GetCurrent(feature.GetPartContainer()))
    step->Record(feature, [numbers, former = numbers->Read()]() mutable {
      const auto now = numbers->Read();
      numbers->Write(former);
      former = now;
    });
  numbers->Write(value);
}

/// A change builds the point anew, which fails as long as it has no support.
template <const char* Type> class PlaceOfPoint : public VEXFeatureFace<PlaceOfPoint<Type>, VEXIKyPoint> {
public:
  static constexpr const char* Extends = Type;
  HRESULT SetCoordinates(const VEXMathPoint& point) override {
    VEXSpecObject& feature = this->Feature();
    if (const VEXPHKCoordinates_var coordinates(&feature); coordinates)
      Change(feature, coordinates, point);
    else if (const VEXPHKPosition_var position(&feature); position)
      Change(feature, position, std::pair(position->number.Read(), std::optional(point)));
    // The new value stays written even if the update fails, so coordinates may be given before the
    // support.
    return VEXXHContext::Run([&] { feature.Update(); }) ? S_OK : E_FAIL;
  }
  HRESULT SetSupport(const VEXISpecObject_var& support) override {
    const VEXISpecAttrAccess_var attributes(&this->Feature());
    // The attribute that the feature has decides: GetKey gives null for the other name, and the
    // loop goes on.
    for (const char* name : {"Curve", "Surface"})
      if (VEXISpecAttrKey* key = attributes->GetKey(name)) {
        attributes->SetSpecObject(key, support);
        return S_OK;
      }
    return E_FAIL; // a free point has none
  }
};

class SupportOfPoint : public VEXFeatureFace<SupportOfPoint, VEXIKyPointOnCurve> {
public:
  static constexpr const char* Extends = PointOnCurve;
  VEXISpecObject_var GetSupport() override { return VEXIPHKPointOnCurve_var(&Feature())->GetCurve(); }
};

/// A datum is a plane as long as its body is one.
VEXBaseUnknown* AnswerForPlanes(VEXBaseUnknown* tag) {
  // Returning null denies the interface. The test is made when the interface is asked for, not
  // when the face is bound, since the body of a datum can change.
  if (!VEXVar<VEXPlane>(tag))
    return nullptr;
  // The caller receives a reference of its own to the tag.
  tag->AddRef();
  return tag;
}

const VEXStartUp& superType = VEXStartUp::Declare(FeatureSuperType, "VEXKyFeaturesStartUps.feat");
// PlaceOfPoint is bound once for each of three point types, as a face extends a single type. The
// datum's entry is written out because it needs AnswerForPlanes as its condition.
const VEXFillDictionary boundFaces[]{
    VEXBind<PlaceOfPoint<PointType>, VEXIKyPoint>(),
    VEXBind<PlaceOfPoint<PointOnCurve>, VEXIKyPoint>(),
    VEXBind<PlaceOfPoint<PointOnSurface>, VEXIKyPoint>(),
    VEXBind<Tag<VEXIKyDirection, DirectionType>, VEXIKyDirection>(),
    {Tag<VEXIKyPlane, Datum>::MetaObject(), VEXIKyPlane::MetaObject(), &AnswerForPlanes},
    VEXBind<SupportOfPoint, VEXIKyPointOnCurve>(),
    VEXBind<Tag<VEXIKyPointOnSurface, PointOnSurface>, VEXIKyPointOnSurface>(),
    VEXBind<Tag<VEXIKyPointOnCloud, PointOnCloud>, VEXIKyPointOnCloud>(),
    VEXBind<Tag<VEXIKyFeature, FeatureSuperType>, VEXIKyFeature>(),
};

} // namespace
