/*
 * Defines the isoparametric curve feature: its start-up with three inputs, the face that fills
 * them and the function that builds its body. SetDefinition only stores the inputs; Build reads
 * them back, looks for the face of the support nearest to the point and lays a parameter line on
 * it through the point along the direction. Inputs that are missing or no longer fit end in a
 * VEXError.
 */
#include "VEXDistanceMin.h"
#include "VEXError.h"
#include "VEXFeatureFace.h"
#include "VEXFeatureOf.h"
#include "VEXIKyIsoparamCurve.h"
#include "VEXIPHKDirection.h"
#include "VEXISpecAttrAccess.h"
#include "VEXLine.h"
#include "VEXParameterLine.h"
#include "VEXPartContainer.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {

constexpr char LineType[] = "KyIsoparamCurveFeature", Support[] = "1 Support", Point[] = "2 Point",
               Direction[] = "3 Direction";

// A support that answers VEXIMfBRep gives just its own faces; for another one every cell of
// dimension 2 in its body is taken. A null support gives an empty list.
VEXListPtrVEXCell FacesOf(VEXSpecObject* support) {
  VEXListPtrVEXCell faces;
  const VEXIMfBRep_var part(support);
  VEXListPtrVEXFace own;
  if (part)
    part->GetFaces(own);
  for (VEXFace* face : own)
    faces.Append(face);
  if (!part && support && support->GetBody())
    support->GetBody()->GetAllCells(faces, 2);
  return faces;
}

/// Of a line, or of a direction by itself.
bool FindDirection(VEXSpecObject* feature, VEXMathVector& direction) {
  if (const VEXIPHKDirection_var given(feature); given)
    return direction = given->GetDirection(), true;
  const VEXVar<VEXLine> line(feature);
  // A line has the same derivative all along, so parameter 0 serves as well as another.
  return line && (direction = line->EvalFirstDeriv(line->CreateParam(0)), true);
}

double GetDistanceToBorder(const VEXMathPoint& point, const VEXFace& face) {
  double least = VEXMathInfinite;
  const std::unique_ptr<VEXCellIterator> borders(face.CreateBoundaryIterator());
  while (const auto* edge = static_cast<VEXEdge*>(borders->Next()))
    VEXXHContext::Run([&] { // one that is but a point can't be searched
      VEXCrvParam start, end;
      edge->GetParams(start, end);
      VEXDistanceMinPtCrv distance(face.GetHome(), nullptr, point, edge->GetCurve());
      // An edge may run against its curve, which makes start the greater parameter, whereas the
      // limits are given from low to high.
      distance.SetLimits(VEXCrvLimits(std::min(start, end), std::max(start, end)));
      least = std::min(least, distance.GetDistance());
    });
  return least;
}

/// Surfaces go on beyond their faces, so the nearest one may belong to another face than the one that holds the point.
const VEXFace* FindNearestFace(VEXSpecObject* support, const VEXMathPoint& point) {
  const VEXFace* nearest = nullptr;
  double least = VEXMathInfinite;
  for (VEXCell* cell : FacesOf(support)) {
    auto* face = static_cast<VEXFace*>(cell);
    VEXDistanceMinPtSur toSurface(face->GetHome(), nullptr, point, face->GetSurface());
    double distance = toSurface.GetDistance();
    // The search along the borders is made only where it can matter: the surface is nearer than
    // the best so far, but its nearest point lies outside the face. Say face A has its surface at
    // 0 and its border at 5, and face B is at 2: A counts as 5, so B wins.
    if (distance < least && VEXTopologicalOperator::CalculatePosition(toSurface.GetParam(), face) == 1)
      distance = GetDistanceToBorder(point, *face);
    if (distance < least) {
      nearest = face;
      least = distance;
    }
  }
  return nearest;
}

void Build(VEXSpecObject& feature) {
  const std::vector<VEXSpecObject*> inputs = feature.GetInputs();
  // The inputs are told apart by their place alone: 0 is the support, 1 the point, 2 the
  // direction, the order in which the attributes are declared below.
  if (inputs.size() != 3)
    throw VEXError("The curve has no support, point or direction.");
  const VEXVar<VEXPoint> point(inputs[1]);
  VEXMathVector direction;
  const VEXFace* nearest = point ? FindNearestFace(inputs[0], point->GetMathPoint()) : nullptr;
  if (!nearest || !FindDirection(inputs[2], direction))
    throw VEXError("What the curve was made from is gone.");
  // Reached only after all the checks, so a build that throws above has not touched the body.
  feature.SetBody(
      VEXCreateParameterLine(feature.GetPartContainer()->GetGeoFactory(), nearest, point->GetMathPoint(), direction));
}

class DefinitionOfCurve : public VEXFeatureFace<DefinitionOfCurve, VEXIKyIsoparamCurve> {
public:
  static constexpr const char* Extends = LineType;
  HRESULT SetDefinition(const VEXISpecObject_var& support, const VEXISpecObject_var& point,
                        const VEXISpecObject_var& direction) override {
    const VEXISpecAttrAccess_var attributes(&Feature());
    attributes->SetSpecObject(attributes->GetKey(Support), support);
    attributes->SetSpecObject(attributes->GetKey(Point), point);
    attributes->SetSpecObject(attributes->GetKey(Direction), direction);
    // All three are stored even if one is null; the result tells whether the definition is
    // complete.
    return support && point && direction ? S_OK : E_FAIL;
  }
};

const VEXStartUp& declaredLine = []() -> VEXStartUp& {
  VEXStartUp::Declare("KyFeatureSuperType", "VEXKyFeaturesStartUps.feat");
  VEXStartUp& declared = VEXStartUp::Declare(LineType, "VEXKyFeaturesStartUps.feat", "KyFeatureSuperType");
  for (const char* input : {Support, Point, Direction})
    declared.Attribute(input, VEXSpecObject::Attribute::Feature, 1);
  return declared.Build(Build);
}();
const VEXFillDictionary boundLine = VEXBind<DefinitionOfCurve, VEXIKyIsoparamCurve>();

} // namespace
