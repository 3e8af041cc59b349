#pragma once

#include "VEX3DBagRep.h"
#include "VEXGeometry.h"
#include "VEXISpecObject.h"
#include "VEXMathGridOfPoints.h"

class VEXSurface;

/// The lines of a mesh in one direction: a line for each row (0) or each column (1). They follow the surface on which
/// the points must lie, if there is one. Around either end of each segment lies a zone where it can be picked.
///
/// Each line has two children: what is seen of it, and the bag of its zones.
class VEXKy3DMeshLinesRep : public VEXClass<VEXKy3DMeshLinesRep, VEX3DBagRep> {
public:
  /// Rows that nothing snaps to are picked by their zones alone, if these have a size.
  VEXKy3DMeshLinesRep(const VEXMathGridOfPoints&, int direction, float radiusInMillimetres, unsigned char isSnapRep);
  void Modify(const VEXMathGridOfPoints&, int direction);

  // What the points must lie on. The feature counts before the geometry.
  void SetSpec(const VEXISpecObject_var&);
  void SetGeometry(VEXGeometry*);

  /// Who aims right at the place where a segment is taken gets it, whatever label lies over it.
  void SetOverLabels(bool);
  void HighlightLine(int line, unsigned char on);                              // from 0
  void SetColorOfPoints(unsigned r, unsigned g, unsigned b, unsigned a = 255); // until the next change

  void DrawShading(VEXRender&, int) override;

private:
  void Update(const VEXMathGridOfPoints* before);
  void AddLine();
  void UpdateLine(int line, VEXSurface*, const VEXMathGridOfPoints* before);

  const float _radius;
  VEXISpecObject_var _feature;
  VEXGeometry_var _geometry;
  VEXMathGridOfPoints _grid;
  int _direction;
  const unsigned char _isSnapRep;
  bool _isOverLabels = false;
};
