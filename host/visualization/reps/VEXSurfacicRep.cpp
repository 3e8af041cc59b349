/*
 * Keeps primitives in one array per kind, and draws them with their own attributes or the rep's.
 * Painting is put off: SetMaterial only clears _isMapped, and the next drawing that is not a pick
 * maps the faces. Rep and material refer to each other, so the rep must leave the material's list
 * before it goes.
 */
#include "VEXSurfacicRep.h"

#include "VEX3DFaceGP.h"
#include "VEXRender.h"

VEXSurfacicRep::~VEXSurfacicRep() {
  if (_material)
    std::erase(_material->_reps, this);
  for (const std::vector<Element>& elements : _elements)
    for (const Element& element : elements)
      VEXGraphicPrimitive::Destroy(element.primitive);
}

const std::vector<VEXSurfacicRep::Element>* VEXSurfacicRep::ElementsOf(int kind) const {
  // Kinds -1 to 8 become places 0 to 9; others have no array.
  return kind >= Face && kind < kinds + Face ? &_elements[kind - Face] : nullptr;
}

VEXSurfacicRep::Element* VEXSurfacicRep::Find(int kind, int i) {
  // An unknown kind counts 0 elements, so the test of the index also guards the access to the
  // array.
  return i >= 0 && i < GeomNumberOfElt(kind) ? &_elements[kind - Face][i] : nullptr;
}

int VEXSurfacicRep::GeomNumberOfElt(int kind) const {
  const std::vector<Element>* elements = ElementsOf(kind);
  return elements ? static_cast<int>(elements->size()) : 0;
}

VEXGraphicPrimitive* VEXSurfacicRep::GeomElt(int kind, int i) const {
  return i >= 0 && i < GeomNumberOfElt(kind) ? (*ElementsOf(kind))[i].primitive : nullptr;
}

VEXGraphicAttributeSet* VEXSurfacicRep::GeomEltAttribut(int kind, int i) {
  Element* element = Find(kind, i);
  // Points into the array: adding another element of this kind may move it.
  return element && element->own ? &*element->own : nullptr;
}

void VEXSurfacicRep::AddGeomElt(VEXGraphicPrimitive* gp, int kind, const VEXGraphicAttributeSet* own) {
  if (!gp || !ElementsOf(kind))
    return;
  _elements[kind - Face].push_back({gp, own ? std::optional(*own) : std::nullopt});
  // Only a new face under a material clears the flag; lines, points and faces with their own
  // colours need no mapping.
  _isMapped &= kind != Face || !_material;
}

void VEXSurfacicRep::AddBoundingElement(const VEX3DBoundingSphere& sphere) {
  VEX3DBoundingSphere all = GetBoundingElement();
  all.Unite(sphere);
  SetBoundingElement(all);
}

void VEXSurfacicRep::SetMaterial(VEXMaterial* material) {
  // Leaving first keeps the entry single when the same material is set again.
  if (_material)
    std::erase(_material->_reps, this);
  _material = material;
  if (_material)
    _material->_reps.push_back(this);
  _isMapped = false;
  TellChange();
}

void VEXSurfacicRep::Destroy() {
  // Comes before the base call, which leaves the lists: after that, TellChange would reach nobody.
  // The material forgets the rep now, not only at its deletion.
  if (_material)
    SetMaterial(nullptr);
  VEXClass::Destroy();
}

void VEXSurfacicRep::MapFaces() {
  _isMapped = true;
  // Primitives that are not a VEX3DFaceGP are passed over and keep their look.
  for (int i = 0; i < GeomNumberOfFaces(); ++i)
    if (auto* face = dynamic_cast<VEX3DFaceGP*>(GeomFace(i)))
      _material ? _material->Map(*face) : face->SetTexture(nullptr);
}

void VEXSurfacicRep::MapAgain() {
  // Saves the work for a rep that is hidden or was not painted yet; DrawShading finds the flag
  // cleared and maps then.
  if (!_isMapped || IsHidden()) { // when it is drawn next
    _isMapped = false;
    return;
  }
  MapFaces();
  TellChange();
}

void VEXSurfacicRep::HighlightObject(VEXBaseUnknown* modelObject, int on) {
  // Goes through all kinds, since several primitives may show the same object; null matches none.
  for (std::vector<Element>& elements : _elements)
    for (Element& element : elements)
      if (modelObject && modelObject->IsEqual(element.primitive->GetModelObject()))
        element.highlighted = on != 0;
}

void VEXSurfacicRep::TakeHighlightsOf(const VEXRep& other) {
  VEXRep::TakeHighlightsOf(other);
  const auto* surfacic = dynamic_cast<const VEXSurfacicRep*>(&other);
  if (!surfacic)
    return;
  // Without a material in the other rep, this one keeps its own.
  if (surfacic->_material)
    SetMaterial(surfacic->_material);
  // Carried over by model object, not by index, as the two reps may hold different primitives.
  for (const std::vector<Element>& elements : surfacic->_elements)
    for (const Element& element : elements)
      if (element.highlighted)
        HighlightObject(element.primitive->GetModelObject(), 1);
}

void VEXSurfacicRep::DrawShading(VEXRender& render, int) {
  if (!_isMapped && !render.IsPicking()) // outside the window as well: a mapping may compare them all
    MapFaces();
  if (!render.IsVisible3D(GetGraphicAttributeSet(), GetBoundingElement(), this))
    return;
  VEXGraphicAttributeSet common;
  render.GetAttributes(common);
  // Starts at -1, so the faces are drawn before the lines and points.
  for (int kind = Face; kind < kinds + Face; ++kind)
    for (int i = 0; i < GeomNumberOfElt(kind); ++i) {
      const Element& element = _elements[kind - Face][i];
      // Own attributes replace the common ones as a whole. It is a copy, so the highlight below
      // does not stay in the element.
      VEXGraphicAttributeSet attributes = element.own.value_or(common);
      if (element.highlighted)
        attributes.SetHighlight(1);
      render.SetElement(kind, i);
      if (render.TakeAttributes(attributes))
        element.primitive->Draw(render);
    }
}
