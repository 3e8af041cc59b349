#pragma once

#include <optional>

#include "VEX3DRep.h"
#include "VEXGraphicPrimitive.h"
#include "VEXMaterial.h"

/// Shows a body: its faces, and by kind the lines and points on them. It owns the primitives.
class VEXSurfacicRep : public VEXClass<VEXSurfacicRep, VEX3DRep> {
public:
  /// 4 to 7 are free.
  enum Kind { Face = -1, FaceBorder = 0, IsoCurveU = 1, IsoCurveV = 2, Point = 3, WireEdge = 8 };

  VEXSurfacicRep() = default;
  VEXSurfacicRep(const VEXSurfacicRep& other) : VEXClass(other) {} // without primitives
  ~VEXSurfacicRep() override;

  // Indices from 0. Without attributes of its own a primitive has those of the rep.
  int GeomNumberOfFaces() const { return GeomNumberOfElt(Face); }
  VEXGraphicPrimitive* GeomFace(int i) const { return GeomElt(Face, i); }
  VEXGraphicAttributeSet* GeomFaceAttribut(int i) { return GeomEltAttribut(Face, i); }
  void AddGeomFace(VEXGraphicPrimitive* gp, const VEXGraphicAttributeSet* own = nullptr) { AddGeomElt(gp, Face, own); }
  int GeomNumberOfElt(int kind) const;
  VEXGraphicPrimitive* GeomElt(int kind, int i) const;
  VEXGraphicAttributeSet* GeomEltAttribut(int kind, int i); // null: none of its own
  void AddGeomElt(VEXGraphicPrimitive*, int kind, const VEXGraphicAttributeSet* own = nullptr);
  void AddBoundingElement(const VEX3DBoundingSphere&); // unites

  /// Paints its faces, those of a rep that takes its place as well; null: they have their own colours again.
  void SetMaterial(VEXMaterial*);
  void MapAgain(); // if they were painted already

  void HighlightObject(VEXBaseUnknown* modelObject, int on); // the primitives that show it
  void DrawShading(VEXRender&, int) override;
  void Destroy() override;

protected:
  void TakeHighlightsOf(const VEXRep&) override;

private:
  struct Element {
    VEXGraphicPrimitive* primitive;
    std::optional<VEXGraphicAttributeSet> own;
    bool highlighted = false;
  };
  static constexpr int kinds = 10; // faces first
  Element* Find(int kind, int i);
  const std::vector<Element>* ElementsOf(int kind) const;
  void MapFaces();

  std::vector<Element> _elements[kinds];
  VEXMaterial_var _material;
  bool _isMapped = true; // the faces have their colours, at first their own
};
