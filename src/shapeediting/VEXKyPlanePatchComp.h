#pragma once

#include "VEXISO.h"
#include "VEXKy3DISO.h"
#include "VEXMathGridOfPoints.h"

class VEX3DBagRep;

/// The preview of a planar patch while a person sizes it: its borders, the lines between them in another line type and,
/// on request, its length and width. It stands in the view of the current editor as long as this object lives.
class VEXKyPlanePatchComp {
public:
  VEXKyPlanePatchComp(VEXMathGridOfPoints* grid, unsigned char withTexts); // the grid stays the caller's
  ~VEXKyPlanePatchComp();
  VEXKyPlanePatchComp(const VEXKyPlanePatchComp&) = delete; // both would take the preview away
  VEXKyPlanePatchComp& operator=(const VEXKyPlanePatchComp&) = delete;

  void DrawPlaneRep(unsigned char withTexts); // anew, as the grid is now
  VEXMathGridOfPoints* GetPatchGrid() const { return _grid; }

private:
  VEXMathPoint At(int row, int column) const;
  void DrawLine(const VEXMathPoint& from, const VEXMathPoint& to, unsigned lineType);
  void DrawLines();
  void DrawTexts();
  void RemovePreview();

  VEXMathGridOfPoints* _grid;
  VEXISO_var _set;
  VEXKy3DISO_var _shown;
  VEX3DBagRep* _preview = nullptr; // within what is shown
};
