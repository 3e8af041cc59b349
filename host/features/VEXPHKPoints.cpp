/*
 * Builds points that are recomputed from a curve, a surface or a cloud at each update. Each build
 * function reads its inputs by attribute name, works out a position, brings it onto the support
 * and hands it to Take, which wraps it in a vertex body. VEXPHKPosition holds the ratio or length,
 * and may also hold an aimed position that takes precedence over it. A feature without its surface
 * or cloud input is left unbuilt without an error, while a support that yields no geometry throws.
 */
#include "VEXPHKPoints.h"

#include <algorithm>

#include "VEXCloudPoints.h"
#include "VEXDistanceMin.h"
#include "VEXEdgeCurve.h"
#include "VEXFeatureFace.h"
#include "VEXFeatureOf.h"
#include "VEXICldFactory.h"
#include "VEXIPHKDirection.h"
#include "VEXIPHKPointOnCurve.h"
#include "VEXPGMStaticGlobalRatio.h"
#include "VEXPHKPosition.h"
#include "VEXPHKTypes.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"

namespace {

// The attribute has to be declared for the type, since its result is used unchecked. An attribute
// without values gives null.
VEXSpecObject* InputOf(const VEXSpecObject& feature, const char* attribute) {
  const std::vector<VEXISpecObject_var>& values = feature.GetAttribute(attribute)->values;
  return values.empty() ? nullptr : VEXFeatureOf(values.front());
}

/// The reference point, if there is one.
bool FindReference(const VEXSpecObject& feature, VEXMathPoint& at) {
  const VEXVar<VEXPoint> point(InputOf(feature, "Reference"));
  if (point)
    at = point->GetMathPoint();
  // Without a reference `at` keeps what the caller put there, and callers rely on this for their
  // defaults.
  return point;
}

void Take(VEXSpecObject& feature, VEXPoint* made) {
  // The temporary holds the point until the vertex has been made and its body given to the
  // feature.
  const VEXTemporary<VEXPoint> point(made);
  VEXTopData data;
  const std::unique_ptr<VEXTopVertex> vertex(VEXCreateTopVertex(&VEXPHKTypes::FactoryOf(feature), &data, point));
  vertex->Run();
  feature.SetBody(vertex->GetResult());
}

/// The cells that a support is or stands for.
VEXListPtrVEXCell CellsOf(VEXSpecObject* support, int dimension) {
  VEXListPtrVEXCell cells;
  // A feature that stands for cells of another body is asked for those cells first; the whole body
  // is searched only for other features.
  if (const VEXIMfBRep_var part(support); part) {
    VEXListValVEXCell_var own;
    part->GetCells(VEXISpecObject_var(), own);
    for (const VEXCell_var& cell : own)
      if (cell->GetDimension() == dimension)
        cells.Append(cell);
  } else if (support && support->GetBody()) {
    support->GetBody()->GetAllCells(cells, dimension);
  }
  return cells;
}

/// The wire that a support is; edges that it stands for are put into one for the time being.
class Wire {
public:
  Wire(VEXSpecObject* support, VEXGeoFactory* factory) : _body(support ? support->GetBody() : nullptr) {
    // Edges are gathered only when the support has no body of its own. If there are none either,
    // the body stays null.
    const VEXListPtrVEXCell edges = _body ? VEXListPtrVEXCell() : CellsOf(support, 1);
    if (!edges.Size())
      return;
    _made = VEXTemporary<VEXBody>(factory->CreateBody());
    VEXDomain* wire = _made->CreateDomain(1);
    for (VEXCell* edge : edges)
      wire->AddCell(edge);
    _made->AddDomain(wire);
    // This points to the temporary body, so the result of GetBody must not be used after the Wire
    // is gone.
    _body = _made;
  }
  const VEXBody* GetBody() const { return _body; }

private:
  VEXTemporary<VEXBody> _made;
  const VEXBody* _body;
};

/// The point of an edge, on the curve that people drew.
VEXPoint* PointOn(const VEXEdge& edge, const VEXMathPoint& at, VEXGeoFactory* factory) {
  VEXCurve* curve = edge.GetCurve()->GetNext();
  VEXCrvLimits limits;
  // The edge may cover only part of the underlying curve, so its limits are carried over to keep
  // the nearest point within the edge.
  edge.GetCurve()->GetMemberLimits(curve, limits);
  VEXDistanceMinPtCrv foot(factory, nullptr, at, curve);
  foot.SetLimits(limits);
  return foot.GetPointOnCurve();
}

void BuildOnCurve(VEXSpecObject& feature) {
  VEXGeoFactory* factory = &VEXPHKTypes::FactoryOf(feature);
  const Wire wire(InputOf(feature, "Curve"), factory);
  const VEXPHKPosition_var position(&feature);
  double start = 0;
  VEXMathPoint at;
  if (FindReference(feature, at))
    VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(wire.GetBody(), nullptr, at, start);
  // Turns an aimed position into a ratio of the stretch from the reference to the end. With start
  // 0.2 and aim 0.6 it writes 0.4 / 0.8 = 0.5, from which the line below gets 0.6 again. A start
  // of 1 is excluded because it would divide by zero. The aim is then dropped, so later builds
  // follow the number.
  if (double aimed = 0; position->aim && start < 1 &&
                        VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(wire.GetBody(), nullptr, *position->aim, aimed)) {
    position->number.Write((aimed - start) / (1 - start));
    position->aim.reset();
  }
  const double ratio = start + position->number.Read() * (1 - start);
  VEXEdge* edge = nullptr;
  double local = 0;
  // The edge is looked up with the ratio held between 0 and 1, so a ratio of 1.2 still finds the
  // edge at the end.
  if (!VEXPGMStaticGlobalRatio::VEXMathPointFromGR(wire.GetBody(), nullptr, ratio, at) ||
      !VEXPGMStaticGlobalRatio::VEXLocaleFromGR(wire.GetBody(), std::clamp(ratio, 0.0, 1.0), edge, local))
    throw VEXError("The curve of the point is gone.");
  Take(feature, PointOn(*edge, at, factory));
}

/// The nearest of the faces.
VEXPoint* PointOn(const VEXListPtrVEXCell& faces, const VEXMathPoint& at, VEXGeoFactory* factory) {
  std::unique_ptr<VEXDistanceMinPtSur> nearest;
  for (VEXCell* cell : faces) {
    const auto* face = static_cast<VEXFace*>(cell);
    std::unique_ptr<VEXDistanceMinPtSur> foot(VEXCreateDistanceMin(factory, at, face->GetSurface(), 1, 0));
    // The first of equally near faces wins. The list must not be empty, or there would be no
    // result to read; the caller checks that.
    if (!nearest || foot->GetDistance() < nearest->GetDistance())
      nearest = std::move(foot);
  }
  return nearest->GetPointOnSurface();
}

void BuildOnSurface(VEXSpecObject& feature) {
  VEXSpecObject* support = InputOf(feature, "Surface");
  if (!support)
    return; // it is still to come
  const VEXListPtrVEXCell faces = CellsOf(support, 2);
  if (!faces.Size())
    throw VEXError("The surface of the point is gone.");
  const VEXPHKPosition_var position(&feature);
  VEXMathPoint at;
  // An aimed position comes first, then the reference, then the centre of the first face, as lists
  // count from 1.
  if (position->aim)
    at = *position->aim;
  else if (!FindReference(feature, at))
    faces[1]->GetCentre(at);
  // The length moves the start point before it is brought onto the nearest face: from (0, 0, 0)
  // along z with 10 it becomes (0, 0, 10). An aimed position is already the target and is not
  // moved.
  if (const VEXIPHKDirection_var direction(InputOf(feature, "Direction")); direction && !position->aim)
    at += direction->GetDirection() * position->number.Read();
  Take(feature, PointOn(faces, at, &VEXPHKTypes::FactoryOf(feature)));
}

void BuildOnCloud(VEXSpecObject& feature) {
  const VEXSpecObject* support = InputOf(feature, "Cloud");
  if (!support)
    return;
  std::vector<VEXMathPoint> points;
  VEXVisitPoints(support->GetCloud(), [&](const VEXMathPoint& point) { points.push_back(point); });
  VEXMathPoint reference;
  FindReference(feature, reference);
  // Stays negative when the cloud gave no points, which the check below turns into an error.
  int nearest = -1;
  reference.DistanceTo(points.data(), static_cast<int>(points.size()), nearest);
  if (nearest < 0)
    throw VEXError("The cloud of the point is gone.");
  Take(feature, VEXPHKTypes::FactoryOf(feature).CreatePoint(points[static_cast<std::size_t>(nearest)]));
}

VEXStartUp& Declare(const char* type, std::initializer_list<const char*> inputs, void (*build)(VEXSpecObject&)) {
  // The common parent type has to be known before a type can be derived from it by name. This runs
  // once for each of the three types, so the declaration is repeated.
  VEXStartUp::Declare(VEXPHKPosition::Extends, VEXPHKTypes::Catalogue);
  VEXStartUp& declared = VEXStartUp::Declare(type, VEXPHKTypes::Catalogue, VEXPHKPosition::Extends);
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
    // The feature is returned without inputs and without an update; the caller sets the cloud and
    // then updates it. A container without a document gives a null handle.
    return container.GetDocument() ? VEXISpecObject_var(container.Create(VEXPHKPoints::OnCloud(), ""))
                                   : VEXISpecObject_var();
  }
};

const VEXFillDictionary boundPoints[]{
    VEXBind<VEXPHKPosition, VEXPHKPosition>(),
    VEXBind<CurveOfPoint, VEXIPHKPointOnCurve>(),
    {CloudFactory::MetaObject(), VEXICldFactory::MetaObject()},
};

} // namespace

// Declared at the first call, so static tables elsewhere can ask for the type while the program is
// still loading.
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
