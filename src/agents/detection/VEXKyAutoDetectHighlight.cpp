/*
 * Keeps one 3D object in the set of an editor, made of a mark for points and, once an edge is
 * detected, a red polyline. The setters change what the object shows, while DisplayHighlights and
 * HideHighlights switch the whole bag on and off. CleanUpDependencies takes the object out of the
 * set and destroys the bag, and later calls then have no effect.
 */
#include "VEXKyAutoDetectHighlight.h"

#include "VEX3DCustomRep.h"
#include "VEXFrmEditor.h"
#include "VEXKyShowInPart.h"
#include "VEXKyTopologyServices.h"
#include "VEXPalette.h"

namespace {
constexpr unsigned Thickness = 2;
} // namespace

VEXKyAutoDetectHighlight::VEXKyAutoDetectHighlight(VEXKyAutoDetectAcquType type, VEXFrmEditor* editor)
    : _type(type), _mark(new VEXKyAutoDetectionGP(type)) {
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(VEXPalette::Red);
  attributes.SetThickness(Thickness);
  auto* rep = new VEX3DCustomRep;
  rep->AddGP(_mark, attributes);
  _bag = new VEX3DBagRep;
  _bag->AddChild(rep);
  VEX3DBoundingSphere everywhere;
  everywhere.SetState(2);
  for (VEX3DRep* each : {static_cast<VEX3DRep*>(rep), static_cast<VEX3DRep*>(_bag)})
    each->SetBoundingElement(everywhere);
  _bag->SetPickMode(1); // what lies below is picked
  // Starts hidden: 1 hides and 0 shows, which is why SetVisible negates its argument.
  _bag->SetShowMode(1);
  _object = VEXKy3DISO_var::Take(new VEXKy3DISO(_bag));
  if (editor)
    _set = editor->GetISO();
  if (_set)
    _set->AddElement(_object);
}

// May run twice, as the destructor calls it again after an explicit call. The object leaves the
// set before its bag is destroyed. The mark goes with the bag but its pointer is not cleared, so
// the setters ask for the object before they touch it.
void VEXKyAutoDetectHighlight::CleanUpDependencies() {
  if (_set)
    _set->RemoveElement(_object);
  _set = nullptr;
  if (_bag)
    _bag->Destroy();
  _object = nullptr;
  _bag = nullptr;
  _line = nullptr;
  _edge = nullptr;
}

void VEXKyAutoDetectHighlight::Update() {
  if (_set)
    _set->UpdateElement(_object);
}

void VEXKyAutoDetectHighlight::SetVisible(bool isVisible) {
  _bag->SetShowMode(!isVisible);
  Update();
}

void VEXKyAutoDetectHighlight::DisplayHighlights() {
  if (!_bag)
    return;
  VEXKyShowInPart(_bag);
  SetVisible(true);
}

void VEXKyAutoDetectHighlight::HideHighlights() {
  if (_bag && !_bag->IsHidden())
    SetVisible(false);
}

void VEXKyAutoDetectHighlight::SetAutoDirectHighlightData(const VEXMathPoint& point, unsigned char isPoint,
                                                          const VEXMathTransformation& toPart) {
  if (!_object)
    return;
  _mark->Modify(toPart * point, isPoint);
  Update();
}

// Makes no update by itself; DisplayHighlights, called afterwards, makes one.
void VEXKyAutoDetectHighlight::SetSnapOnVertexHighlightData(const VEXMathPoint& picked, const VEXMathPoint& detected,
                                                            const VEXMathTransformation& toPart) {
  if (_object)
    _mark->Modify(toPart * picked, toPart * detected, OnCorner);
}

void VEXKyAutoDetectHighlight::SetSnapOnBorderHighlightData(const VEXMathPoint& picked, const VEXMathPoint& detected,
                                                            const VEXMathTransformation& toPart) {
  if (_object)
    _mark->Modify(toPart * picked, toPart * detected, OnBorder);
}

void VEXKyAutoDetectHighlight::SetWireHighlightData(const VEXMathPoint& picked, const VEXMathPoint& detected,
                                                    const VEXEdge_var& edge, const VEXMathTransformation& toPart) {
  if (!_object)
    return;
  _mark->Modify(toPart * picked, toPart * detected);
  // A move along the same unchanged edge only moves the mark. The polyline is computed again for
  // another edge or when the change count differs.
  if (!edge || (edge == _edge && edge->GetChangeCount() == _edgeAt))
    return;
  _edge = edge;
  _edgeAt = edge->GetChangeCount();
  ShowEdge(toPart);
}

void VEXKyAutoDetectHighlight::ShowEdge(const VEXMathTransformation& toPart) {
  constexpr int points = 25;
  VEXCurve* curve = nullptr;
  VEXCrvParam start, end;
  if (!GetLimitsOfEdge(_edge, curve, start, end))
    return;
  const VEXCrvLimits limits(start, end);
  // One polyline serves all edges: it is made for the first, and Modify gives it the curve and
  // limits of each later one.
  if (!_line) {
    _line = new VEXKy3DPolylineRep(curve, limits, points, 0);
    _line->SetColor(VEXPalette::Red);
    _line->SetThickness(Thickness);
    _bag->AddChild(_line);
  }
  _line->SetTransformation(toPart);
  _line->Modify(curve, limits, points);
}
