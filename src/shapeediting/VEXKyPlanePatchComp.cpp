/*
 * Draws a grid of points as red lines, with optional size texts, and puts them into the ISO set of
 * an editor. The constructor fetches that set and draws at once. Each DrawPlaneRep takes the
 * former element out of the set, fills a new bag through DrawLines and DrawTexts, and adds it
 * again. Only points on the grid's rim are read, so a change of an inner point alone does not
 * alter the picture.
 */
#include "VEXKyPlanePatchComp.h"

#include "VEX3DBagRep.h"
#include "VEX3DLineRep.h"
#include "VEXFrmEditor.h"
#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKyShowInPart.h"
#include "VEXKyUnitServices.h"
#include "VEXPalette.h"

namespace {

constexpr unsigned ofBorders = 1, ofInnerLines = 3;
constexpr double shortest = 1e-6; // side with a text

} // namespace

VEXKyPlanePatchComp::VEXKyPlanePatchComp(VEXMathGridOfPoints* grid, unsigned char withTexts) : _grid(grid) {
  // The set is fetched this once, so later redraws go to the same editor even when another is in
  // front. Without an editor the reps are built but added to no set.
  if (const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor())
    _set = editor->GetISO();
  DrawPlaneRep(withTexts);
}

VEXKyPlanePatchComp::~VEXKyPlanePatchComp() { RemovePreview(); }

void VEXKyPlanePatchComp::RemovePreview() {
  if (_set && _shown)
    _set->RemoveElement(_shown);
  _shown = nullptr; // with its reps
}

void VEXKyPlanePatchComp::DrawPlaneRep(unsigned char withTexts) {
  RemovePreview();
  _preview = new VEX3DBagRep;
  _preview->SetPickMode(1);
  _preview->SetColor(VEXPalette::Red);
  // DrawLine and DrawTexts set no colour of their own; the red comes from this bag.
  _preview->SetInheritanceMode(VEXRep::Colour);
  DrawLines();
  if (withTexts)
    DrawTexts();
  auto* holder = new VEX3DBagRep;
  holder->AddChild(_preview);
  VEXKyShowInPart(holder);
  _shown = VEXKy3DISO_var::Take(new VEXKy3DISO(holder));
  if (_set)
    _set->AddElement(_shown);
}

VEXMathPoint VEXKyPlanePatchComp::At(int row, int column) const {
  VEXMathPoint point; // the origin where there is none
  if (_grid)
    _grid->GetPoint(row, column, point);
  return point;
}

void VEXKyPlanePatchComp::DrawLine(const VEXMathPoint& from, const VEXMathPoint& to, unsigned lineType) {
  auto* line = new VEX3DLineRep(VEXMathPointf(from), VEXMathPointf(to));
  line->SetLineType(lineType);
  _preview->AddChild(line);
}

void VEXKyPlanePatchComp::DrawLines() {
  // These are indices, one less than the counts: 4 rows and 3 columns give lastRow 3 and
  // lastColumn 2, hence inner lines at rows 1 and 2 and at column 1. Without a grid both are 0,
  // and the four borders shrink to the origin.
  const int lastRow = _grid ? _grid->GetNbRows() - 1 : 0, lastColumn = _grid ? _grid->GetNbColumns() - 1 : 0;
  const VEXMathPoint corners[] = {At(0, 0), At(0, lastColumn), At(lastRow, lastColumn), At(lastRow, 0)};
  // The remainder closes the outline: the last pass, i = 3, joins corner 3 to corner 0.
  for (int i = 0; i < 4; ++i)
    DrawLine(corners[i], corners[(i + 1) % 4], ofBorders);
  for (int row = 1; row < lastRow; ++row)
    DrawLine(At(row, 0), At(row, lastColumn), ofInnerLines);
  for (int column = 1; column < lastColumn; ++column)
    DrawLine(At(0, column), At(lastRow, column), ofInnerLines);
}

/// The longer side is the length; of a square that is the first column.
void VEXKyPlanePatchComp::DrawTexts() {
  const VEXMathPoint corner = At(0, 0);
  const VEXMathPoint ends[] = {At(0, _grid ? _grid->GetNbColumns() - 1 : 0), At(_grid ? _grid->GetNbRows() - 1 : 0, 0)};
  const double sizes[] = {corner.DistanceTo(ends[0]), corner.DistanceTo(ends[1])};
  // Used as an index: 0 is the first row, 1 the first column. A row of 30 and a column of 20 give
  // 0, so the row gets "L=" and the column "W=".
  const int longer = sizes[1] >= sizes[0];
  const VEXAnchorPoint anchors[] = {VEXMiddleLeft, VEXMiddleRight};
  for (int side : {0, 1}) {
    // Without a grid both sizes are 0, so no text is made.
    if (sizes[side] <= shortest)
      continue;
    VEXUnicodeString size;
    GetLengthInCurrentUnit(sizes[side], size, static_cast<VEXKyUnitSuffixDisplay>(0));
    const VEXMathDirection* noShift = nullptr;
    _preview->AddChild(new VEXKy3DAnnotationTextRep(corner + (ends[side] - corner) / 2,
                                                    VEXUnicodeString(side == longer ? "L=" : "W=") + size,
                                                    anchors[side], noShift, 0, 1, 0));
  }
}
