/*
 * Draws the control grid of a geometry as polylines along both grid directions, with one set of
 * markers on top. Modify picks a look from the user's settings or from the kind of geometry, reads
 * the grid in its plain or Bezier form, flattens it to floats and builds the primitives. The
 * symbol in use is kept in _symbol, and SetPointType can change it later without a rebuild.
 */
#include "VEXKyControlPointsRep.h"

#include "VEX3DMarkerGP.h"
#include "VEX3DPolylineGP.h"
#include "VEXKyCPServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXLineType.h"
#include "VEXMathBox.h"
#include "VEXPNurbs.h"
#include "VEXPalette.h"

namespace {

// What both ways of choosing a look hand to Modify; asBezierPatches decides how the grid is
// decoded, not how it is drawn.
struct Look {
  VEXSymbolType symbol;
  VEXGraphicAttributeSet attributes;
  bool asBezierPatches;
};

Look GetOrdinaryLook(const VEXGeometry& geometry, VEXSymbolType symbol) {
  // Stays 0, and the plain grid is read, unless the level manager allows Bezier manipulation.
  int asBezier = 0;
  if (VEXKyRWQLevelManager::GetCPManipulationBezier())
    VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->GetBezierManipulationMode(asBezier);
  Look look{symbol, {}, asBezier == 1};
  look.attributes.SetColor(VEXPalette::Brown);
  if (dynamic_cast<const VEXPNurbs*>(&geometry))
    look.attributes.SetLineType(VEXLineType::Dashed);
  return look;
}

Look GetLookInPassing() {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  unsigned rgb[3], lineType = 1, symbol = 0;
  int asBezier = 0;
  settings->GetFurtiveDisplayCPColor(rgb);
  settings->GetFurtiveDisplayCPLnType(lineType);
  settings->GetFurtiveDisplayCPPtType(symbol);
  settings->GetDisplayCPAsBezierMode(asBezier);
  // Settings 1 to 7 and 9 are taken as symbols; 0, 8 and those above 9 fall back to a point.
  const bool isKnown = (symbol >= 1 && symbol <= 7) || symbol == 9;
  Look look{isKnown ? VEXSymbolType(symbol) : VEXSymbolPoint, {}, asBezier == 1};
  look.attributes.SetColorRGBA(rgb[0], rgb[1], rgb[2]);
  look.attributes.SetColor(VEXPalette::ByParts);
  look.attributes.SetLineType(lineType);
  return look;
}

VEXMathGridOfPoints ReadControlPoints(const VEXGeometry& geometry, bool asBezierPatches) {
  VEXMathGridOfPoints grid;
  int degreeU = 0, degreeV = 0;
  if (asBezierPatches)
    VEXKyCPServices::DecodeBezierGeometryGrid(const_cast<VEXGeometry*>(&geometry), grid, degreeU, degreeV);
  else
    VEXKyCPServices::DecodeGeometryGrid(&geometry, grid);
  return grid;
}

/// A line through so many points, each a step further in the grid than the one before.
VEXGraphicPrimitive* MakeLine(const VEXMathPointf* first, int step, int count) {
  std::vector<VEXMathPointf> line;
  for (int i = 0; i < count; ++i)
    line.push_back(first[i * step]);
  return new VEX3DPolylineGP(&line[0].x, count);
}

} // namespace

void VEXKyControlPointsRep::Modify(const VEXGeometry* geometry) {
  if (!geometry)
    return;
  // Cleared before reading, so that a geometry without control points leaves the rep empty.
  EmptyGPs();
  Look look = _isInPassing ? GetLookInPassing() : GetOrdinaryLook(*geometry, _symbol);
  look.attributes.SetNoPick(1);
  // In passing, the symbol from the settings replaces the one that the constructor or SetPointType
  // gave.
  _symbol = look.symbol;
  const VEXMathGridOfPoints grid = ReadControlPoints(*geometry, look.asBezierPatches);
  const int rows = grid.GetNbRows(), columns = grid.GetNbColumns();
  if (grid.IsEmpty())
    return;

  std::vector<VEXMathPointf> points;
  VEXMathBox box; // control points lie outside the box of their curve
  for (int k = 0; k < rows * columns; ++k) {
    box.Add(grid.GetPointArray()[k]);
    points.emplace_back(grid.GetPointArray()[k]);
  }
  // Points lie row after row, so column j starts at index j: with 2 rows and 3 columns, column 1
  // takes points 1 and 4.
  for (int j = 0; j < columns; ++j)
    AddGP(MakeLine(&points[j], columns, rows), look.attributes);
  // A single column is already drawn whole above, and its rows would be lines of one point.
  for (int i = 0; i < rows && columns > 1; ++i)
    AddGP(MakeLine(&points[i * columns], 1, columns), look.attributes);
  AddGP(new VEX3DMarkerGP(&points[0].x, rows * columns, _symbol), look.attributes);
  // A sphere around the box: one of 2 by 4 by 4 has the diagonal 6 and gets the radius 3.
  const VEXMathPoint middle = box.GetLow() + (box.GetHigh() - box.GetLow()) / 2;
  SetBoundingElement({VEXMathPointf(middle), static_cast<float>(box.GetDiagonal() / 2), 1});
}

void VEXKyControlPointsRep::SetPointType(VEXSymbolType symbol) {
  _symbol = symbol;
  for (int i = 0; i < GetGPSize(); ++i)
    if (auto* markers = dynamic_cast<VEX3DMarkerGP*>(GetGP(i)))
      markers->SetSymbolType(symbol);
}
