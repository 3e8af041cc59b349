/*
 * Keeps one child for each grid point and chooses how to draw them. Modify reuses or refills the
 * children as symbols or crosses, then hands the colour on and forgets the line attributes and
 * picking runs that belonged to the earlier state. DrawShading first hands on changed line
 * attributes, then leaves the drawing to the base class, draws runs of like points, or, during
 * picking, draws just the children found under the mouse.
 */
#include "VEXKy3DGridRep.h"

#include "VEXKy3DCrossRep.h"
#include "VEXKy3DPointRep.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyLightOff.h"
#include "VEXPalette.h"

VEXKy3DGridRep::VEXKy3DGridRep(const VEXMathGridOfPoints& grid, float area) : _area(area) {
  SetInheritanceMode(Colour | Thickness | LineType);
  Modify(grid);
}

void VEXKy3DGridRep::Modify(const VEXMathGridOfPoints& grid) {
  if (grid.IsEmpty())
    return;
  _rows = grid.GetNbRows();
  _columns = grid.GetNbColumns();
  // Only the number counts: from 2 by 6 to 3 by 4 the twelve children stay.
  if (GetNbChildren() != _rows * _columns)
    RemoveChildren();
  _symbols.clear();
  if (_symbol)
    ModifyPoints(grid);
  else
    ModifyCrosses(grid);
  PassColourOn();
  // The primitives may be new, so what the old ones were given no longer counts.
  _handedOn = {};
  _runs.Forget();
}

/// Primitives have a thickness and a type of their own.
void VEXKy3DGridRep::HandLinesOn() {
  // Comparing first spares the walk through the primitives when nothing has changed.
  const VEXGraphicAttributeSet& wanted = GetGraphicAttributeSet();
  if (wanted.GetThickness() == _handedOn.GetThickness() && wanted.GetLineType() == _handedOn.GetLineType())
    return;
  _handedOn = wanted;
  for (int k = 0; k < GetNbChildren(); ++k)
    if (auto* point = dynamic_cast<VEX3DCustomRep*>(GetChild(k)))
      for (int i = 0; i < point->GetGPSize(); ++i) {
        point->GetGPAttributes(i).SetThickness(wanted.GetThickness());
        point->GetGPAttributes(i).SetLineType(wanted.GetLineType());
      }
}

void VEXKy3DGridRep::ModifyPoints(const VEXMathGridOfPoints& grid) {
  const VEXMathPoint* points = grid.GetPointArray();
  for (int k = 0; k < _rows * _columns; ++k) {
    // One place for each child in the same order, since DrawTogether uses the child's index here.
    _symbols.emplace_back(points[k]);
    if (k == GetNbChildren())
      AddChild(new VEXKy3DPointRep(points[k], _symbol, _area));
    else if (auto* point = dynamic_cast<VEXKy3DPointRep*>(GetChild(k)); point && point->GetPosition() != points[k]) {
      // Only a point that has moved is changed.
      point->Modify(points[k], _symbol, _area);
      point->SetAbsolutePosition(points[k]);
    }
  }
}

void VEXKy3DGridRep::ModifyCrosses(const VEXMathGridOfPoints& grid) {
  const auto part = GetCurrentGeoFactory();
  std::vector<VEXMathPoint> neighbours;
  std::vector<VEXMathVector> directions;
  for (int i = 0; i < _rows; ++i)
    for (int j = 0; j < _columns; ++j) {
      neighbours.clear();
      directions.clear();
      const VEXMathPoint& point = grid(i, j);
      // GetPoint refuses places outside the grid: in a 3 by 3 grid a corner keeps two of these
      // four, the middle all.
      const int around[][2] = {{i - 1, j}, {i + 1, j}, {i, j - 1}, {i, j + 1}};
      for (const auto& [row, column] : around)
        if (VEXMathPoint neighbour; grid.GetPoint(row, column, neighbour)) {
          neighbours.push_back(neighbour);
          directions.push_back(VEXMathDirection(neighbour - point));
        }
      // With 5 columns, row 2 and column 3 give child 13.
      const int k = i * _columns + j;
      if (k == GetNbChildren())
        AddChild(new VEXKy3DCrossRep(_area));
      if (auto* cross = dynamic_cast<VEXKy3DCrossRep*>(GetChild(k))) {
        // The kind of list decides what the length means: a part of the way for points,
        // millimetres for directions.
        if (_isReaching)
          cross->Modify(point, _crossLength, neighbours, part);
        else
          cross->Modify(point, _crossLength, directions, part);
      }
    }
}

void VEXKy3DGridRep::RemoveChildren() {
  // The loop relies on Destroy taking the child out of the grid.
  while (GetNbChildren() > 0)
    GetChild(GetNbChildren() - 1)->Destroy();
}

// Old children have to go, because ModifyPoints leaves a point that hasn't moved as it is, with
// its old symbol.
void VEXKy3DGridRep::SetSymbolType(VEXSymbolType symbol) {
  if (symbol != _symbol)
    RemoveChildren();
  _symbol = symbol;
}

// Index -1 runs from 0 to the count and index 2 from 2 to 3. An index past the end, or below -1,
// gives an empty range.
template <class F> void VEXKy3DGridRep::ForEachOf(int row, int column, F f) const {
  const auto from = [](int index) { return std::max(index, 0); };
  const auto to = [](int index, int count) { return index == -1 ? count : std::min(index + 1, count); };
  for (int i = from(row); i < to(row, _rows); ++i)
    for (int j = from(column); j < to(column, _columns); ++j)
      if (VEXRep* child = GetChild(i * _columns + j))
        f(*child);
}

void VEXKy3DGridRep::SetSelected(int row, int column, unsigned char on) {
  ForEachOf(row, column, [on](VEXRep& child) { child.SetHighlightMode(on != 0, 0); });
}

unsigned char VEXKy3DGridRep::IsSelected(int row, int column) const {
  // An empty range counts as selected.
  bool all = true;
  ForEachOf(row, column, [&all](const VEXRep& child) { all = all && child.IsHighlighted(); });
  return all;
}

void VEXKy3DGridRep::SetColorOfPoints(unsigned r, unsigned g, unsigned b, unsigned a) {
  for (int k = 0; k < GetNbChildren(); ++k) {
    GetChild(k)->SetColor(VEXPalette::ByParts);
    GetChild(k)->SetColorRGBA(r, g, b, a);
  }
}

namespace {

bool LookAlike(const VEXRep& a, const VEXRep& b) {
  return a.GetGraphicAttributeSet() == b.GetGraphicAttributeSet() && a.IsHighlighted() == b.IsHighlighted() &&
         a.IsLowlighted() == b.IsLowlighted() && a.IsHidden() == b.IsHidden();
}

} // namespace

/// Points that follow each other and look alike are one figure: tens of thousands would take longer than a frame.
void VEXKy3DGridRep::DrawTogether(VEXRender& render) const {
  const int count = GetNbChildren();
  for (int first = 0, end; first < count; first = end) {
    const VEXRep& look = *GetChild(first);
    // Stops at the first child that looks different: looks A, A, B give the runs 0 to 2 and 2 to
    // 3. The first child of a run draws all its places.
    for (end = first + 1; end < count && LookAlike(look, *GetChild(end));)
      ++end;
    if (auto* point = dynamic_cast<VEXKy3DPointRep*>(GetChild(first)))
      point->DrawFor(&_symbols[static_cast<std::size_t>(first)], end - first, render);
  }
}

void VEXKy3DGridRep::DrawShading(VEXRender& render, int second) {
  constexpr int dense = 1000;
  HandLinesOn();
  const VEXKyLightOff lightOff(render);
  // Crosses leave _symbols empty, so they don't qualify however many they are. Equal sizes also
  // keep the index of a run within _symbols.
  const bool isTogether = GetNbChildren() >= dense && _symbols.size() == static_cast<std::size_t>(GetNbChildren());
  // The base class draws the grids that don't qualify. The other two ways go round it and so ask
  // for visibility themselves.
  if (!render.IsPicking() && !isTogether)
    VEXClass::DrawShading(render, second);
  else if (!IsSeenBy(render))
    return;
  else if (!render.IsPicking())
    DrawTogether(render);
  else
    for (const int i : _runs.FindUnderMouse(*this, _columns, render).children)
      render.DrawRep(GetChild(i));
}
