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

namespace {

constexpr char LineType[] = "KyIsoparamCurveFeature", Support[] = "1 Support", Point[] = "2 Point",
               Direction[] = "3 Direction";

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
  return line && (direction = line->EvalFirstDeriv(line->CreateParam(0)), true);
}

void Build(VEXSpecObject& feature) {
  const std::vector<VEXSpecObject*> inputs = feature.GetInputs();
  if (inputs.size() != 3)
    throw VEXError("The curve has no support, point or direction.");
  const VEXVar<VEXPoint> point(inputs[1]);
  VEXMathVector direction;
  const VEXFace* nearest = nullptr;
  double least = 0;
  for (VEXCell* cell : FacesOf(inputs[0])) {
    VEXMathPoint foot;
    const auto* face = static_cast<VEXFace*>(cell);
    if (!point)
      break;
    VEXDistanceMinPtSur distance(face->GetHome(), nullptr, point->GetMathPoint(), face->GetSurface());
    if (!nearest || distance.GetDistance() < least) {
      nearest = face;
      least = distance.GetDistance();
    }
  }
  if (!nearest || !FindDirection(inputs[2], direction))
    throw VEXError("What the curve was made from is gone.");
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
