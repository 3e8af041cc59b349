/*
 * Keeps a list of primitives, each paired with its own attributes, and draws them in the order
 * they were added. Setting colour or attributes on the rep also overwrites those of the entries
 * present at that time; entries added later keep what they came with.
 */
#include "VEX3DCustomRep.h"

#include <set>

#include "VEXRender.h"

void VEX3DCustomRep::AddGP(VEXGraphicPrimitive* gp, const VEXGraphicAttributeSet& attributes) {
  if (gp)
    _entries.push_back({gp, attributes});
}

void VEX3DCustomRep::RemoveGP(VEXGraphicPrimitive* gp) {
  // Drops every entry of this primitive without freeing it, so the caller has to see to its end.
  std::erase_if(_entries, [gp](const Entry& entry) { return entry.primitive == gp; });
}

VEXGraphicPrimitive* VEX3DCustomRep::GetGP(int i) const {
  return i >= 0 && i < GetGPSize() ? _entries[i].primitive : nullptr;
}

// An index out of range throws std::out_of_range here, whereas GetGP answers null. Adding or
// removing entries can invalidate the reference.
VEXGraphicAttributeSet& VEX3DCustomRep::GetGPAttributes(int i) { return _entries.at(i).attributes; }

void VEX3DCustomRep::EmptyGPs() {
  // The set keeps each pointer once, so a primitive listed twice is not destroyed twice.
  std::set<VEXGraphicPrimitive*> once;
  for (const Entry& entry : _entries)
    once.insert(entry.primitive);
  // Emptied before the primitives end, so the list never holds pointers to freed ones.
  _entries.clear();
  for (VEXGraphicPrimitive* gp : once)
    VEXGraphicPrimitive::Destroy(gp);
}

void VEX3DCustomRep::SetGraphicAttributeSet(const VEXGraphicAttributeSet& attributes) {
  VEXRep::SetGraphicAttributeSet(attributes);
  for (Entry& entry : _entries)
    entry.attributes = attributes;
}

void VEX3DCustomRep::SetColor(unsigned index) {
  VEXRep::SetColor(index);
  for (Entry& entry : _entries)
    entry.attributes.SetColor(index);
}

void VEX3DCustomRep::SetColorRGBA(unsigned r, unsigned g, unsigned b, unsigned a) {
  VEXRep::SetColorRGBA(r, g, b, a);
  for (Entry& entry : _entries)
    entry.attributes.SetColorRGBA(r, g, b, a);
}

void VEX3DCustomRep::DrawShading(VEXRender& render, int) {
  if (!render.IsVisible3D(GetGraphicAttributeSet(), GetBoundingElement(), this))
    return;
  // The render takes the attributes before the primitive draws; if it declines them, the entry is
  // skipped.
  for (const Entry& entry : _entries)
    if (render.TakeAttributes(entry.attributes))
      entry.primitive->Draw(render);
}
