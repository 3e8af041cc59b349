#include "VEXPHKPoints.h"

#include "VEXCloudPoints.h"
#include "VEXDistanceMin.h"
#include "VEXError.h"
#include "VEXFeatureFace.h"
#include "VEXFeatureOf.h"
#include "VEXICldFactory.h"
#include "VEXIPHKDirection.h"
#include "VEXIPHKPointOnCurve.h"
#include "VEXPGMStaticGlobalRatio.h"
#include "VEXPHKPosition.h"
#include "VEXPartContainer.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"

namespace {

constexpr const char* Catalogue = "VEXShapeDesignStartUps.feat";

VEXSpecObject* InputOf(const VEXSpecObject& feature, const char* attribute) {
  const std::vector<VEXISpecObject_var>& values = feature.GetAttribute(attribute)->values;
  return values.empty() ? nullptr : VEXFeatureOf(values.front());
}

/// The reference point, if there is one.
bool FindReference(const VEXSpecObject& feature, VEXMathPoint& at) {
  const VEXVar<VEXPoint> point(InputOf(feature, "Reference"));
  if (point)
    at = point->GetMathPoint();
  return point;
}

void Take(VEXSpecObject& feature, const VEXMathPoint& at) {
  VEXGeoFactory* factory = feature.GetPartContainer() ? feature.GetPartContainer()->GetGeoFactory() : nullptr;
  if (!factory)
    throw VEXError("The point is in no document.");
  VEXTopData data;
  const VEXTemporary<VEXCartesianPoint> point(factory->CreatePoint(at));
  const std::unique_ptr<VEXTopVertex> vertex(VEXCreateTopVertex(factory, &data, point));
  vertex->Run();
  feature.SetBody(vertex->GetResult());
}

void BuildOnCurve(VEXSpecObject& feature) {
  const VEXSpecObject* curve = InputOf(feature, "Curve");
  const VEXBody* wire = curve ? curve->GetBody() : nullptr;
  double start = 0;
  VEXMathPoint at;
  if (FindReference(feature, at))
    VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(wire, nullptr, at, start);
  const double ratio = start + VEXPHKPosition_var(&feature)->Read() * (1 - start);
  if (!wire || !VEXPGMStaticGlobalRatio::VEXMathPointFromGR(wire, nullptr, ratio, at))
    throw VEXError("The curve of the point is gone.");
  Take(feature, at);
}

void BuildOnSurface(VEXSpecObject& feature) {
  const VEXSpecObject* support = InputOf(feature, "Surface");
  if (!support)
    return; // it is still to come
  VEXListPtrVEXCell faces;
  if (support->GetBody())
    support->GetBody()->GetAllCells(faces, 2);
  const auto* face = dynamic_cast<VEXFace*>(faces[1]);
  if (!face)
    throw VEXError("The surface of the point is gone.");
  VEXMathPoint at;
  if (!FindReference(feature, at))
    face->GetCentre(at);
  if (const VEXIPHKDirection_var direction(InputOf(feature, "Direction")); direction)
    at += direction->GetDirection() * VEXPHKPosition_var(&feature)->Read();
  const std::unique_ptr<VEXDistanceMinPtSur> foot(VEXCreateDistanceMin(face->GetHome(), at, face->GetSurface(), 1, 0));
  Take(feature, foot->GetMathPoint());
}

void BuildOnCloud(VEXSpecObject& feature) {
  const VEXSpecObject* support = InputOf(feature, "Cloud");
  if (!support)
    return;
  std::vector<VEXMathPoint> points;
  VEXVisitPoints(support->GetCloud(), [&](const VEXMathPoint& point) { points.push_back(point); });
  VEXMathPoint reference;
  FindReference(feature, reference);
  int nearest = -1;
  reference.DistanceTo(points.data(), static_cast<int>(points.size()), nearest);
  if (nearest < 0)
    throw VEXError("The cloud of the point is gone.");
  Take(feature, points[static_cast<std::size_t>(nearest)]);
}

VEXStartUp& Declare(const char* type, std::initializer_list<const char*> inputs, void (*build)(VEXSpecObject&)) {
  VEXStartUp::Declare(VEXPHKPosition::Extends, Catalogue);
  VEXStartUp& declared = VEXStartUp::Declare(type, Catalogue, VEXPHKPosition::Extends);
  for (const char* input : inputs)
    declared.Attribute(input, VEXSpecObject::Attribute::Feature, 1);
  return declared.Build(build);
}

class CurveOfPoint : public VEXFeatureFace<CurveOfPoint, VEXIPHKPointOnCurve> {
public:
  static constexpr const char* Extends = "VEXPHKPointOnCurve";
  VEXISpecObject_var GetCurve() override { return VEXISpecObject_var(InputOf(Feature(), "Curve")); }
};

class CloudFactory : public VEXClass<CloudFactory, VEXICldFactory> {
public:
  static constexpr const char* Extends = "VEXPartContainer";
  VEXISpecObject_var CreatePointOnCloud() override {
    auto& container = *static_cast<VEXPartContainer*>(GetImpl());
    return container.GetDocument() ? VEXISpecObject_var(container.Create(VEXPHKPoints::OnCloud(), ""))
                                   : VEXISpecObject_var();
  }
};

const VEXStartUp* const types[] = {&VEXPHKPoints::OnCurve(), &VEXPHKPoints::OnSurface(), &VEXPHKPoints::OnCloud()};
const VEXFillDictionary bound[]{
    VEXBind<VEXPHKPosition, VEXPHKPosition>(),
    VEXBind<CurveOfPoint, VEXIPHKPointOnCurve>(),
    {CloudFactory::MetaObject(), VEXICldFactory::MetaObject()},
};

} // namespace

VEXStartUp& VEXPHKPoints::OnCurve() {
  static VEXStartUp& type = Declare("VEXPHKPointOnCurve", {"Curve", "Reference"}, BuildOnCurve);
  return type;
}
VEXStartUp& VEXPHKPoints::OnSurface() {
  static VEXStartUp& type = Declare("VEXPHKPointOnSurface", {"Surface", "Reference", "Direction"}, BuildOnSurface);
  return type;
}
VEXStartUp& VEXPHKPoints::OnCloud() {
  static VEXStartUp& type = Declare("VEXCldPointOnCloud", {"Cloud", "Reference"}, BuildOnCloud);
  return type;
}
