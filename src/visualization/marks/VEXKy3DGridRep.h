#pragma once

#include "VEXKyColouredBagRep.h"
#include "VEXKyRunsOfReps.h"
#include "VEXMathGridOfPoints.h"
#include "VEXSymbolType.h"

class VEXGeoFactory;

/// A grid of points: one child a point, row by row, either a symbol or a cross towards the neighbours. Children stay,
/// and stay selected, as long as the grid has the same number of points.
class VEXKy3DGridRep : public VEXClass<VEXKy3DGridRep, VEXKyColouredBagRep, VEX3DBagRep> {
public:
  VEXKy3DGridRep(const VEXMathGridOfPoints&, float areaInMillimetres); // crosses
  void Modify(const VEXMathGridOfPoints&);                             // one without points changes nothing

  // Settings that count from the next Modify on.
  void SetCrossLength(float length) { _crossLength = length; }
  void SetFixedMode(unsigned char reaching) { _isReaching = reaching != 0; } // a part of the way to the neighbours
  /// 0: crosses. Another symbol than before empties the grid at once.
  void SetSymbolType(VEXSymbolType);

  // -1: all rows, all columns.
  void SetSelected(int row, int column, unsigned char on);
  unsigned char IsSelected(int row, int column) const;

  /// Until the next Modify, or another colour of the grid.
  void SetColorOfPoints(unsigned r, unsigned g, unsigned b, unsigned a);

  void DrawShading(VEXRender&, int) override;

private:
  void ModifyCrosses(const VEXMathGridOfPoints&);
  void ModifyPoints(const VEXMathGridOfPoints&);
  void RemoveChildren();
  void HandLinesOn();
  void DrawTogether(VEXRender&) const;
  template <class F> void ForEachOf(int row, int column, F) const;

  const float _area;
  VEXKyRunsOfReps _runs;
  std::vector<VEXMathPointf> _symbols; // where they stand; none for crosses
  VEXGraphicAttributeSet _handedOn;    // what lines the points have
  int _rows = 0, _columns = 0;
  bool _isReaching = false;
  float _crossLength = 5;
  VEXSymbolType _symbol{};
};
