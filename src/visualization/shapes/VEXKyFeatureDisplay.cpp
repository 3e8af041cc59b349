/*
 * Tells how a feature is seen, climbing from father to father for opacity and show state, and
 * builds extra reps for free borders, iso lines and segmentation. The two queries call themselves
 * with inherited set to 1, so that above the starting feature only objects that give a VEXIPHKTool
 * count. The generators check their arguments, set up new reps and add them as children of the
 * caller's bag.
 */
#include "VEXKyFeatureDisplay.h"

#include "VEX3DBagRep.h"
#include "VEX3DPointRep.h"
#include "VEXIMechanicalFeature.h"
#include "VEXIPHKTool.h"
#include "VEXIVisProperties.h"
#include "VEXKy3DBodyArcVisuRep.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKy3DWireSurfaceVisuRep.h"
#include "VEXLineType.h"
#include "VEXPalette.h"
#include "VEXPartTolerance.h"
#include "VEXTopologicalOperator.h"

namespace {

constexpr int noOpacity = 255;

// Null for what is no mechanical feature, which ends the climb.
VEXISpecObject_var FatherOf(const VEXISpecObject_var& feature) {
  const VEXIMechanicalFeature_var placed(feature);
  return placed ? placed->GetFather() : VEXISpecObject_var();
}

/// Of one kind; the usual when the feature has none of its own.
VEXVisPropertiesValues PropertiesOf(const VEXISpecObject_var& feature, VEXIVisProperties::Kind kind) {
  VEXVisPropertiesValues values;
  if (const VEXIVisProperties_var properties(feature); properties)
    properties->GetPropertiesAtt(values, kind, 0, nullptr, 0);
  return values;
}

VEXGraphicAttributeSet LookOf(const unsigned* rgb, unsigned lineType) {
  VEXGraphicAttributeSet look;
  look.SetLineType(lineType);
  look.SetColorRGBA(rgb[0], rgb[1], rgb[2], 255);
  look.SetColor(VEXPalette::ByParts);
  return look;
}

VEXRep* ShowBorder(VEXCell* cell) {
  if (const auto* vertex = dynamic_cast<VEXVertex*>(cell))
    return new VEX3DPointRep(VEXMathPointf(vertex->GetMathPoint()), VEXSymbolSquare);
  auto* edge = dynamic_cast<VEXEdge*>(cell);
  // A degenerate edge gives null, which the caller skips without counting it as shown.
  if (IsEdgeDegenerate(nullptr, edge, VEXToleranceOf(cell).GetResolution()))
    return nullptr;
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  return new VEXKy3DPolylineRep(edge->GetCurve(), {start, end}, 500, 0);
}

} // namespace

HRESULT GetFeatureOpacityMode(const VEXISpecObject_var& feature, int& opacity, unsigned char inherited) {
  opacity = noOpacity;
  if (!feature)
    return E_FAIL;
  unsigned own = noOpacity;
  const HRESULT result = PropertiesOf(feature, VEXIVisProperties::Opacity).GetOpacity(own);
  // 255 counts as not set: a feature at 255 below a set at 100 yields 100.
  if (own != noOpacity && (!inherited || VEXIPHKTool_var(feature))) {
    opacity = static_cast<int>(own);
    return result;
  }
  // The father's result is dropped, so the caller gets the code of the feature's own reading even
  // when the value comes from above.
  if (const VEXISpecObject_var father = FatherOf(feature))
    GetFeatureOpacityMode(father, opacity, 1);
  return result;
}

HRESULT GetFeatureShowMode(const VEXISpecObject_var& feature, unsigned char& show, unsigned char inherited,
                           VEXISpecObject_var& hidingFather) {
  if (!feature)
    return E_FAIL;
  VEXShowAttribut own = VEXShown;
  PropertiesOf(feature, VEXIVisProperties::Show).GetShowAttr(own);
  if (own != VEXShown && (!inherited || VEXIPHKTool_var(feature))) {
    show = 0;
    return S_OK;
  }
  // Held in a local, because the recursion reads its feature by reference while it overwrites
  // hidingFather.
  const VEXISpecObject_var father = FatherOf(feature);
  // Named before climbing: if this father hides the feature, the recursion returns at once and the
  // name stands; otherwise the next level overwrites it, with null at the top.
  hidingFather = father;
  if (father)
    GetFeatureShowMode(father, show, 1, hidingFather);
  return S_OK;
}

HRESULT GenerateFreeBorderRep(VEX3DBagRep* bag, int dimension, VEXBody* body) {
  if (!bag || !body || dimension < 1 || dimension > 2)
    return E_FAIL;
  VEXListPtrVEXCell borders;
  // Borders are one dimension lower than what they bound: vertices for dimension 1, edges for 2.
  VEXTopBodyTools::GetDomainBoundingCells(body, dimension - 1, borders);
  // Turns to S_OK only when a border is added, so a body without any to draw gives E_FAIL.
  HRESULT result = E_FAIL;
  for (VEXCell* cell : borders)
    if (VEXRep* rep = ShowBorder(cell)) {
      rep->SetPickMode(1);
      rep->SetColor(VEXPalette::Teal);
      rep->SetLineType(VEXLineType::Solid);
      rep->SetThickness(5);
      bag->AddChild(rep);
      result = S_OK;
    }
  return result;
}

HRESULT GenerateIsoCurvesRep(VEX3DBagRep* bag, VEXBody* body, int& isoU, int& isoV, unsigned int& lineType,
                             unsigned int* rgb) {
  // A null body leaves this null too, so one test below covers both.
  VEXGeoFactory* part = body ? body->GetContainer() : nullptr;
  if (!bag || !part)
    return E_FAIL;
  auto* lines = new VEXKy3DWireSurfaceVisuRep(part, body, isoU, isoV, VEXKyWiresAlongLimits, lineType, 1);
  lines->SetGraphicAttributeSet(LookOf(rgb, lineType));
  bag->AddChild(lines);
  return S_OK;
}

HRESULT GenerateSegmentationRep(VEX3DBagRep* bag, int dimension, VEXBody* body, int& isoU, int& isoV,
                                unsigned int& style, unsigned int* rgb) {
  if (!bag || !body || dimension < 1 || dimension > 2)
    return E_FAIL;
  VEXRep* pieces;
  // A style above 9 becomes symbol 0. For surfaces the style is the line type of the borders, with
  // type 2 for the lines between them.
  if (dimension == 1)
    pieces = new VEXKy3DBodyArcVisuRep(*body, static_cast<VEXSymbolType>(style <= 9 ? style : 0));
  else
    pieces = new VEXKy3DWireSurfaceVisuRep(body->GetContainer(), body, isoU, isoV, VEXKyWiresAlongKnots, 2, style);
  // In dimension 1 the style is already spent on the symbol, so the line type is fixed.
  pieces->SetGraphicAttributeSet(LookOf(rgb, dimension == 1 ? 2 : style));
  bag->AddChild(pieces);
  return S_OK;
}
