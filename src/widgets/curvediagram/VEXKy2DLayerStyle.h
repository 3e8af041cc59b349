#pragma once

#include "VEXGraphicAttributeSet.h"
#include "VEXSymbolType.h"

/// How a layer of a diagram is drawn. It belongs to its layer; what is set shows at the next build.
class VEXKy2DLayerStyle {
public:
  enum PlotType : int {
    Line,
    Set, // a marker at each point
    NoPlot,
    Comb // half of the points are the base, the others the tips
  };

  virtual ~VEXKy2DLayerStyle() = default;
  VEXKy2DLayerStyle(const VEXKy2DLayerStyle&) = default;
  VEXKy2DLayerStyle& operator=(const VEXKy2DLayerStyle&) = default;

  int GetRed() const { return _red; }
  int GetGreen() const { return _green; }
  int GetBlue() const { return _blue; }
  unsigned GetColor() const; // RGBA
  VEXGraphicAttributeSet& GetGraphicAttribute() { return _attributes; }
  PlotType& GetPlotType() { return _plotType; }
  VEXSymbolType& GetPointType() { return _pointType; }

  // Of the three components, blue comes last: it makes them count.
  void SetRed(int red) { _red = red; }
  void SetGreen(int green) { _green = green; }
  void SetBlue(int blue) { _blue = blue, UpdateAttribute(); }
  void SetColor(unsigned rgba);
  void SetPlotType(PlotType type) { _plotType = type; }
  void SetPointType(VEXSymbolType type) { _pointType = type; }
  void UpdateAttribute();

private:
  friend class VEXKy2DLayer;
  VEXKy2DLayerStyle() = default;

  VEXGraphicAttributeSet _attributes;
  PlotType _plotType = Set;
  VEXSymbolType _pointType = VEXSymbolPoint;
  int _red = 0, _green = 0, _blue = 0;
};
