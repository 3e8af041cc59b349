#pragma once

#include "VEX3DRep.h"
#include "VEXGraphicPrimitive.h"

/// Draws primitives, each with attributes of its own. It owns them: one listed twice is freed once.
class VEX3DCustomRep : public VEXClass<VEX3DCustomRep, VEX3DRep> {
public:
  VEX3DCustomRep() = default;
  VEX3DCustomRep(const VEX3DCustomRep& other) : VEXClass(other) {} // without primitives
  ~VEX3DCustomRep() override { EmptyGPs(); }

  void AddGP(VEXGraphicPrimitive*, const VEXGraphicAttributeSet&);
  void RemoveGP(VEXGraphicPrimitive*); // it lives on
  int GetGPSize() const { return static_cast<int>(_entries.size()); }
  VEXGraphicPrimitive* GetGP(int i) const; // from 0
  VEXGraphicAttributeSet& GetGPAttributes(int i);
  void EmptyGPs();

  // These repaint all entries; the line type and the thickness of the rep do not.
  void SetGraphicAttributeSet(const VEXGraphicAttributeSet&) override;
  void SetColor(unsigned index) override;
  void SetColorRGBA(unsigned r, unsigned g, unsigned b, unsigned a = 255) override;

  void DrawShading(VEXRender&, int) override;

private:
  struct Entry {
    VEXGraphicPrimitive* primitive;
    VEXGraphicAttributeSet attributes;
  };
  std::vector<Entry> _entries;
};
