/*
 * Both constructors reduce their input to a corner and two side vectors for Build, which fills the
 * grid and then adds outline, grid lines and lengths. The outline and the grid lines read their
 * points from the grid, so it has to be filled first. Where Build is not reached or gets fewer
 * than two rows or columns, there is no grid, nothing is drawn and both lengths stay zero.
 */
#include "VEXKy3DPatchRep.h"

#include "VEX3DAnnotationTextGP.h"
#include "VEX3DLineGP.h"
#include "VEX3DPolylineGP.h"
#include "VEXKyLabels.h"
#include "VEXKyUnitServices.h"
#include "VEXLineType.h"
#include "VEXPalette.h"

namespace {
constexpr double shortest = 1e-6; // of a side
}

VEXKy3DPatchRep::VEXKy3DPatchRep(const VEXMathPoint& p, const VEXMathPoint& q, const VEXMathPoint& opposite, int rows,
                                 int columns, unsigned char centred, unsigned char withLengths) {
  const VEXMathDirection along = q - p;
  // The second point gives only the direction. With p (0, 0, 0), q (1, 0, 0) and the third point
  // (4, 3, 0) the first side is (4, 0, 0) and the other (0, 3, 0).
  const VEXMathVector first = along * (along * (opposite - p));
  // When the third point falls on the second, the other side is set to exactly zero instead of a
  // rounding remainder.
  const VEXMathVector second = opposite.DistanceTo(q) < shortest ? VEXMathVector() : opposite - p - first;
  if (centred)
    Build(p - second, first, second * 2, rows, columns, withLengths);
  else
    Build(p, first, second, rows, columns, withLengths);
}

VEXKy3DPatchRep::VEXKy3DPatchRep(const VEXMathPoint& p, const VEXMathPoint& q, const VEXMathDirection& first,
                                 const VEXMathDirection& second, int rows, int columns, unsigned char centred,
                                 unsigned char withLengths) {
  constexpr double nearest = 1e-4;
  const VEXMathVector diagonal = q - p;
  // A diagonal that is too short or parallel to a direction spans no patch between the two.
  if (diagonal.Norm() < nearest || diagonal.IsParallel(first) || diagonal.IsParallel(second)) {
    SetColor(VEXPalette::Red);
    return;
  }
  // The projections add up to the diagonal only if the directions are orthogonal and it lies in
  // their plane. A diagonal (4, 3, 0) along x and y gives sides of 4 and 3.
  const VEXMathVector u = first * (first * diagonal), v = second * (second * diagonal);
  if (centred)
    Build(p - diagonal, u * 2, v * 2, rows, columns, withLengths);
  else
    Build(p, u, v, rows, columns, withLengths);
}

void VEXKy3DPatchRep::Build(const VEXMathPoint& corner, const VEXMathVector& first, const VEXMathVector& second,
                            int rows, int columns, bool withLengths) {
  SetColor(VEXPalette::Red);
  // One row or column would make a divisor below zero.
  if (rows < 2 || columns < 2)
    return;
  _grid = std::make_unique<VEXMathGridOfPoints>(rows, columns);
  // Rows advance along the first side, columns along the second. Three rows on a side of 4 lie at
  // 0, 2 and 4.
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j)
      (*_grid)(i, j) = corner + first * i / (rows - 1) + second * j / (columns - 1);
  _firstLength = first.Norm();
  _secondLength = second.Norm();
  AddOutline();
  // Stands between the two calls on purpose: the outline is added with the attributes before this
  // change, the grid lines with those after it.
  SetLineType(VEXLineType::Dotted);
  AddGridLines();
  if (withLengths) {
    AddLength("L1=", _firstLength, corner + first / 2, VEXMiddleRight);
    AddLength("L2=", _secondLength, corner + second / 2, VEXMiddleLeft);
  }
  const VEXMathVector diagonal = first + second;
  // The radius is the whole diagonal, not half. A patch of 4 by 3 gets 5, though its corners are
  // 2.5 from the middle, which leaves room for the labels.
  SetBoundingElement({VEXMathPointf(corner + diagonal / 2), static_cast<float>(diagonal.Norm())});
}

void VEXKy3DPatchRep::AddOutline() {
  // The last indices, one less than the numbers of points.
  const int row = _grid->GetNbRows() - 1, column = _grid->GetNbColumns() - 1;
  const VEXMathPointf outline[] = {VEXMathPointf((*_grid)(0, 0)), VEXMathPointf((*_grid)(row, 0)),
                                   VEXMathPointf((*_grid)(row, column)), VEXMathPointf((*_grid)(0, column)),
                                   VEXMathPointf((*_grid)(0, 0))};
  AddGP(new VEX3DPolylineGP(&outline[0].x, std::size(outline)), GetGraphicAttributeSet());
}

void VEXKy3DPatchRep::AddGridLines() {
  const VEXMathGridOfPoints& grid = *_grid;
  const int row = grid.GetNbRows() - 1, column = grid.GetNbColumns() - 1;
  const auto add = [this](const VEXMathPoint& from, const VEXMathPoint& to) {
    const VEXMathPointf line[] = {VEXMathPointf(from), VEXMathPointf(to)};
    AddGP(new VEX3DLineGP(&line[0].x, 2), GetGraphicAttributeSet());
  };
  // Only inner lines are added, as the outline has the borders: four rows give two. These lines
  // are spread along the first side, so if it has no length they would all coincide and are left
  // out.
  for (int i = 1; i < row && _firstLength > shortest; ++i)
    add(grid(i, 0), grid(i, column));
  for (int j = 1; j < column; ++j)
    add(grid(0, j), grid(row, j));
}

void VEXKy3DPatchRep::AddLength(const char* name, double length, const VEXMathPoint& middle, VEXAnchorPoint anchor) {
  // A side that has shrunk to a point gets no label.
  if (length <= shortest)
    return;
  VEXUnicodeString text;
  GetLengthInCurrentUnit(length, text, VEXKyWithUnitSuffix);
  AddGP(new VEX3DAnnotationTextGP(VEXMathPointf(middle), VEXUnicodeString(name) + text, anchor, 0,
                                  VEXKyGetLabelBackground(1)),
        GetGraphicAttributeSet());
}
