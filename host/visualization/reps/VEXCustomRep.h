#pragma once

#include <set>

#include "VEXGraphicPrimitive.h"
#include "VEXRender.h"

/// What custom reps in space and in flat views have in common: they draw primitives, each with attributes of its own,
/// and own them. One listed twice is freed once.
template <class Self, class Base> class VEXCustomRep : public VEXClass<Self, Base> {
public:
  VEXCustomRep() = default;
  VEXCustomRep(const VEXCustomRep& other) : VEXClass<Self, Base>(other) {} // without primitives
  ~VEXCustomRep() override { EmptyGPs(); }

  void AddGP(VEXGraphicPrimitive* gp, const VEXGraphicAttributeSet& attributes) {
    if (gp)
      _entries.push_back({gp, attributes});
  }
  void RemoveGP(VEXGraphicPrimitive* gp) { // it lives on
    std::erase_if(_entries, [gp](const Entry& entry) { return entry.primitive == gp; });
  }
  int GetGPSize() const { return static_cast<int>(_entries.size()); }
  VEXGraphicPrimitive* GetGP(int i) const { // from 0
    return i >= 0 && i < GetGPSize() ? _entries[static_cast<std::size_t>(i)].primitive : nullptr;
  }
  VEXGraphicAttributeSet& GetGPAttributes(int i) { return _entries.at(static_cast<std::size_t>(i)).attributes; }
  void EmptyGPs() {
    std::set<VEXGraphicPrimitive*> once;
    for (const Entry& entry : _entries)
      once.insert(entry.primitive);
    _entries.clear();
    for (VEXGraphicPrimitive* gp : once)
      VEXGraphicPrimitive::Destroy(gp);
  }

  // Attributes and colours of the rep repaint all entries; its line type and thickness do not.
  void SetGraphicAttributeSet(const VEXGraphicAttributeSet& attributes) override {
    VEXRep::SetGraphicAttributeSet(attributes);
    for (Entry& entry : _entries)
      entry.attributes = attributes;
  }
  void SetColor(unsigned index) override {
    VEXRep::SetColor(index);
    for (Entry& entry : _entries)
      entry.attributes.SetColor(index);
  }
  void SetColorRGBA(unsigned r, unsigned g, unsigned b, unsigned a = 255) override {
    VEXRep::SetColorRGBA(r, g, b, a);
    for (Entry& entry : _entries)
      entry.attributes.SetColorRGBA(r, g, b, a);
  }

  void DrawShading(VEXRender& render, int) override {
    if (!this->IsSeenBy(render))
      return;
    for (const Entry& entry : _entries)
      if (render.TakeAttributes(entry.attributes))
        entry.primitive->Draw(render);
  }

private:
  struct Entry {
    VEXGraphicPrimitive* primitive;
    VEXGraphicAttributeSet attributes;
  };
  std::vector<Entry> _entries;
};
