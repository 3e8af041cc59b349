/*
 * Lets a part container make points, directions, lines, planes, datums and extracts, and holds the
 * build functions behind them. A maker usually creates the feature, fills its attributes and
 * extensions, then calls Built, whose Update runs the build function of the type. That function
 * reads the inputs back and gives the feature its body, so whatever it reads has to be set before
 * Built. Datums get their body or cloud directly, and extracts are returned not yet built. The
 * tables at the end register extensions and types while the program loads.
 */
#include "VEXFeatureFace.h"
#include "VEXFeatureTypes.h"
#include "VEXIMfBRep.h"
#include "VEXIPHKDirection.h"
#include "VEXIPHKFactory.h"
#include "VEXLine.h"
#include "VEXPHKPoints.h"
#include "VEXPHKPosition.h"
#include "VEXPHKTypes.h"
#include "VEXSpecTransaction.h"
#include "VEXTangentPropagation.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"

namespace {

/// Runs an operator that makes a body and gives the body to the feature.
template <class Operator> void Take(VEXSpecObject& feature, std::unique_ptr<Operator> made) {
  // The result exists only after the run. The operator itself ends with this function, so the
  // feature has to receive the body here.
  made->Run();
  feature.SetBody(made->GetResult());
}

// Adds no behaviour of its own: the separate class exists to carry its own Extends, which binds
// the coordinates to points as EndsOfLine binds them to lines.
class CoordinatesOfPoint : public VEXClass<CoordinatesOfPoint, VEXPHKCoordinates> {
public:
  static constexpr const char* Extends = "VEXPHKPoint";
};

class DirectionOfFeature : public VEXFeatureFace<DirectionOfFeature, VEXIPHKDirection> {
public:
  static constexpr const char* Extends = "VEXPHKDirection";
  void SetDirection(const VEXMathDirection& direction) override {
    // Recorded before the assignment, while the field still holds the old value.
    VEXSpecTransaction::RecordValue(Feature(), _direction);
    _direction = direction;
    // CreateDirection sets the value before the first update, when the stamp is still 0, and
    // leaves the building to Built. A later change updates the feature at once.
    if (Feature().GetUpdateStamp()) // built already
      Feature().Update();
  }
  VEXMathDirection GetDirection() override { return _direction; }

private:
  VEXMathDirection _direction{0, 0, 1};
};

class ExtractOfFeature : public VEXFeatureFace<ExtractOfFeature, VEXIPHKExtractSolide> {
public:
  static constexpr const char* Extends = "VEXPHKExtract";
  VEXISpecObject_var GetInputElement() override {
    // The element is the only attribute of the type, so the first input is the one wanted; without
    // inputs the handle is null.
    const std::vector<VEXSpecObject*> inputs = Feature().GetInputs();
    return VEXISpecObject_var(inputs.empty() ? nullptr : inputs.front());
  }
  // Unlike SetDirection this does not update the feature, so a new value takes effect at the next
  // build.
  void SetPropagation(VEXIPHKExtractSolidePropag propagation) override {
    VEXSpecTransaction::RecordValue(Feature(), _propagation);
    _propagation = propagation;
  }
  // Only the value 2 spreads the extract to tangent neighbours. With others, including the initial
  // 3, BuildExtract takes just the cells of the element.
  bool FollowsTangentNeighbours() const { return _propagation == 2; }

private:
  VEXIPHKExtractSolidePropag _propagation = 3;
};

void BuildPoint(VEXSpecObject& feature) {
  VEXGeoFactory& factory = VEXPHKTypes::FactoryOf(feature);
  VEXTopData data;
  VEXPoint* point = factory.CreatePoint(VEXPHKCoordinates_var(&feature)->Read());
  Take(feature, std::unique_ptr<VEXTopVertex>(VEXCreateTopVertex(&factory, &data, point)));
  // The point served only as input for the vertex operator, so it is removed once the feature has
  // its body.
  factory.Remove(point);
}

void BuildExtract(VEXSpecObject& feature) {
  const VEXIPHKExtractSolide_var extract(&feature);
  const VEXIMfBRep_var element(extract->GetInputElement());
  VEXListValVEXCell_var cells;
  if (element)
    element->GetCells(VEXISpecObject_var(), cells);
  // The list is also empty when the element is null, so this check has to stay ahead of the call
  // to GetBody.
  if (!cells.Size())
    throw VEXError("The element to be extracted is gone.");
  const auto body = VEXBody_var::Take(element->GetBody());
  std::vector<VEXCell*> taken;
  for (const VEXCell_var& cell : cells)
    taken.push_back(cell);
  // The handle gives the interface first and the cast then goes down to the class. This holds as
  // long as ExtractOfFeature is what implements the interface for this type.
  if (static_cast<ExtractOfFeature*>(static_cast<VEXIPHKExtractSolide*>(extract))->FollowsTangentNeighbours())
    taken = VEXTangentPropagation::Collect(taken, body);
  VEXHDKJournalList journal;
  VEXBody* extracted = VEXTangentPropagation::Extract(VEXPHKTypes::FactoryOf(feature), taken, journal);
  feature.SetBody(extracted, &journal);
}

VEXStartUp& PointType() {
  // The reference is static, so the type is declared once, at the first call. That lets other
  // static objects use it whatever the order in which they are initialised.
  static VEXStartUp& type = VEXStartUp::Declare("VEXPHKPoint", VEXPHKTypes::Catalogue).Build(BuildPoint);
  return type;
}
VEXStartUp& DirectionType() {
  // The build does nothing because a direction has no body; its value is kept in
  // DirectionOfFeature.
  static VEXStartUp& type = VEXStartUp::Declare("VEXPHKDirection", VEXPHKTypes::Catalogue).Build([](VEXSpecObject&) {});
  return type;
}
/// From one distance of the point to another, along the direction.
void BuildLine(VEXSpecObject& feature) {
  const std::vector<VEXSpecObject*> inputs = feature.GetInputs();
  // Unless there are exactly two inputs both handles stay null, and the check below ends the build
  // with an error.
  const VEXPoint_var from(inputs.size() == 2 ? inputs[0] : nullptr);
  const VEXIPHKDirection_var along(inputs.size() == 2 ? inputs[1] : nullptr);
  if (!from || !along)
    throw VEXError("The point or the direction of the line is gone.");
  // Here x is the start distance and y the end distance; z is not used.
  const VEXMathPoint ends = VEXPHKCoordinates_var(&feature)->Read();
  const VEXMathVector direction = along->GetDirection();
  VEXGeoFactory& factory = VEXPHKTypes::FactoryOf(feature);
  const VEXTemporary<VEXLine> line(
      factory.CreateLine(from->GetMathPoint() + direction * ends.x, along->GetDirection()));
  // The line already begins at the start distance, so its limits run from 0 to the difference.
  // With distances 10 and 30 the origin moves by 10 and the limits are 0 and 20.
  line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(ends.y - ends.x)));
  VEXTopData data;
  Take(feature, std::make_unique<VEXEdgeOperator>(&factory, &data, line));
}
class EndsOfLine : public VEXClass<EndsOfLine, VEXPHKCoordinates> {
public:
  static constexpr const char* Extends = "VEXPHKLine";
};
VEXStartUp& LineType() {
  // BuildLine takes its inputs by position, the point first and the direction second, while
  // CreateLine fills them by these names. A change to the attributes has to fit both.
  static VEXStartUp& type = VEXStartUp::Declare("VEXPHKLine", VEXPHKTypes::Catalogue)
                                .Attribute("1 Point", VEXSpecObject::Attribute::Feature, 1)
                                .Attribute("2 Direction", VEXSpecObject::Attribute::Feature, 1)
                                .Build(BuildLine);
  return type;
}

VEXStartUp& ExtractType() {
  static VEXStartUp& type = VEXStartUp::Declare("VEXPHKExtract", VEXPHKTypes::Catalogue)
                                .Attribute("Element", VEXSpecObject::Attribute::Feature, 1)
                                .Build(BuildExtract);
  return type;
}

class ShapeDesignOfContainer : public VEXClass<ShapeDesignOfContainer, VEXIPHKFactory> {
public:
  static constexpr const char* Extends = "VEXPartContainer";

  VEXISpecObject_var CreatePoint(const VEXIPqxParm_var& x, const VEXIPqxParm_var& y,
                                 const VEXIPqxParm_var& z) override {
    const VEXSpecObject_var feature = Make(PointType());
    // The numbers have to be in place before Built, because BuildPoint reads them during the
    // update.
    VEXPHKCoordinates_var(feature)->numbers = {x, y, z};
    return Built(feature);
  }
  VEXISpecObject_var CreateDirection(const VEXIPqxParm_var& x, const VEXIPqxParm_var& y,
                                     const VEXIPqxParm_var& z) override {
    // The coordinates are a local helper that reads the parameters once, with null ones as 0. The
    // feature keeps only the resulting direction, so later changes of the parameters do not reach
    // it.
    VEXPHKCoordinates coordinates;
    coordinates.numbers = {x, y, z};
    const VEXMathPoint end = coordinates.Read();
    const VEXSpecObject_var feature = Make(DirectionType());
    VEXIPHKDirection_var(feature)->SetDirection(VEXMathDirection(end.x, end.y, end.z));
    return Built(feature);
  }
  VEXISpecObject_var CreatePlane(const VEXMathPoint& origin, const VEXMathDirection& u,
                                 const VEXMathDirection& v) override {
    VEXGeoFactory& factory = *OpenContainer().GetGeoFactory();
    VEXTopData data;
    VEXPlane* plane = factory.CreatePlane(VEXMathPlane(origin, u, v));
    VEXSurLimits endless;
    // The plane's own limits are used for the skin, so the face is as large as the plane allows.
    plane->GetLimits(endless);
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(&factory, &data, plane, endless));
    skin->Run();
    // The plane can go only after the run, since the operator works on it.
    factory.Remove(plane);
    return CreateDatum(skin->GetResult());
  }
  VEXISpecObject_var CreatePointOnCurve(const VEXISpecObject_var& curve, const VEXISpecObject_var& reference,
                                        const VEXIPqxParm_var& ratio, int, int) override {
    return MakePoint(VEXPHKPoints::OnCurve(), {{"Curve", curve}, {"Reference", reference}}, ratio);
  }
  VEXISpecObject_var CreatePointOnSurface(const VEXISpecObject_var& surface, const VEXISpecObject_var& reference,
                                          const VEXIPHKDirection_var& direction,
                                          const VEXIPqxParm_var& length) override {
    return MakePoint(VEXPHKPoints::OnSurface(),
                     {{"Surface", surface}, {"Reference", reference}, {"Direction", VEXISpecObject_var(direction)}},
                     length);
  }
  VEXISpecObject_var CreateLine(const VEXISpecObject_var& point, const VEXISpecObject_var& direction,
                                const VEXIPqxParm_var& start, const VEXIPqxParm_var& end, int,
                                const VEXISpecObject_var&) override {
    const VEXSpecObject_var feature = Make(LineType());
    feature->GetAttribute("1 Point")->values = {point};
    feature->GetAttribute("2 Direction")->values = {direction};
    // The third number is a filler, as a line has only two distances.
    VEXPHKCoordinates_var(feature)->numbers = {start, end, VEXPHKNumber()};
    return Built(feature);
  }
  VEXISpecObject_var CreateDatum(VEXBody* body) override {
    constexpr const char* kinds[] = {"Empty", "Point", "Curve", "Surface", "Volume"};
    // The index is the dimension plus 1, with 0 for a null body: a body of dimension 2 gives index
    // 3, "Surface". The table therefore covers dimensions up to 3.
    const VEXSpecObject_var feature = MakeDatum(kinds[body ? body->GetDimension() + 1 : 0]);
    feature->SetBody(body);
    return VEXISpecObject_var(feature);
  }
  VEXISpecObject_var CreateDatum(VEXGeometry* cloud) override {
    const VEXSpecObject_var feature = MakeDatum("Cloud");
    feature->SetCloud(cloud);
    return VEXISpecObject_var(feature);
  }
  VEXIPHKExtractSolide* CreateExtract(const VEXISpecObject_var& element,
                                      VEXIPHKExtractSolidePropag propagation) override {
    const VEXSpecObject_var feature = Make(ExtractType());
    feature->GetAttribute("Element")->values = {element};
    VEXIPHKExtractSolide_var extract(feature);
    // Set before the first update, so that the first build already uses it. Built is not called
    // here, and Give passes the reference on to the caller.
    extract->SetPropagation(propagation);
    return extract.Give();
  }

private:
  // The cast relies on Extends naming VEXPartContainer, which makes that the object behind this
  // extension.
  VEXPartContainer& OpenContainer() const { return static_cast<VEXPartContainer*>(GetImpl())->RequireOpen(); }
  VEXSpecObject_var Make(VEXStartUp& type) { return OpenContainer().Create(type, ""); }
  VEXSpecObject_var MakeDatum(const char* kind) {
    const VEXSpecObject_var feature = OpenContainer().Create(VEXFeatureTypes::Datum(), OpenContainer().NameNext(kind));
    feature->isDatum = 1;
    return feature;
  }
  VEXISpecObject_var MakePoint(VEXStartUp& type, const std::map<const char*, VEXISpecObject_var>& inputs,
                               const VEXIPqxParm_var& position) {
    const VEXSpecObject_var feature = Make(type);
    // The map is keyed by pointer, so its order is arbitrary; that does no harm because attributes
    // are found by name. Null inputs are left out, and the build functions see an empty attribute.
    for (const auto& [attribute, input] : inputs)
      if (input)
        feature->GetAttribute(attribute)->values = {input};
    VEXPHKPosition_var(feature)->number = position;
    return Built(feature);
  }
  // Runs the first build. If it throws a VEXError, the new feature is removed again and the error
  // passed on, so a failed call leaves no unbuilt feature in the part.
  VEXISpecObject_var Built(const VEXSpecObject_var& feature) {
    try {
      feature->Update();
    } catch (const VEXError&) {
      OpenContainer().Remove(*feature);
      throw;
    }
    return VEXISpecObject_var(feature);
  }
};

// These static objects enter each extension under the interface it answers for; without its entry
// a query for that interface would not find it.
const VEXFillDictionary boundDefinitions[]{
    {CoordinatesOfPoint::MetaObject(), VEXPHKCoordinates::MetaObject()},
    {EndsOfLine::MetaObject(), VEXPHKCoordinates::MetaObject()},
    {DirectionOfFeature::MetaObject(), VEXIPHKDirection::MetaObject()},
    {ExtractOfFeature::MetaObject(), VEXIPHKExtractSolide::MetaObject()},
    {ShapeDesignOfContainer::MetaObject(), VEXIPHKFactory::MetaObject()},
};

/// Known by name from the start.
const VEXStartUp* const declaredTypes[]{&PointType(),
                                        &DirectionType(),
                                        &LineType(),
                                        &VEXPHKPoints::OnCurve(),
                                        &VEXPHKPoints::OnSurface(),
                                        &VEXPHKPoints::OnCloud()};

} // namespace
