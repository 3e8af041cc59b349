/*
 * Turns the mesh points and two opposite corners of the rectangle into coordinates along the
 * plane's directions and compares them there. Plane, corners and mesh must be set before Run, in
 * whatever order; GetResult then gives what the last Run found.
 */
#include "VEXKyCPTrapOnPlane.h"

namespace {

class TrapOnPlane : public VEXKyCPTrapOnPlane {
public:
  void SetPlane(const VEXMathPlane& plane) override {
    _origin = plane.GetOrigin();
    plane.GetDirections(_first, _second);
  }
  void SetTrapPoints(const VEXMathSetOfPointsND& points) override { _trap = points; }
  void SetGrid(const VEXMathGridOfPoints& grid) override { _grid = grid; }
  void GetResult(VEXRawCollint& rows, VEXRawCollint& columns) const override { rows = _rows, columns = _columns; }

  HRESULT Run() override {
    // Emptied first, so a run that fails leaves no result of an earlier one.
    _rows.RemoveAll();
    _columns.RemoveAll();
    if (_grid.IsEmpty() || _trap.GetNumberOfPoints() == 0)
      return E_FAIL;
    // A drag that has only its first corner catches nothing, which is no failure.
    if (_trap.GetNumberOfPoints() < 4)
      return S_OK;
    VEXMathPoint corner, opposite;
    _trap.GetPoint(0, corner);
    _trap.GetPoint(2, opposite);
    // The drag may go in any direction: corners (5, 1) and (2, 4) give low (2, 1) and high (5, 4).
    // Points on the border are caught too.
    const VEXMathPoint2D a = Project(corner), c = Project(opposite), low(std::min(a.x, c.x), std::min(a.y, c.y)),
                         high(std::max(a.x, c.x), std::max(a.y, c.y));
    for (int i = 0; i < _grid.GetNbRows(); ++i)
      for (int j = 0; j < _grid.GetNbColumns(); ++j)
        if (const VEXMathPoint2D at = Project(_grid(i, j));
            at.x >= low.x && at.x <= high.x && at.y >= low.y && at.y <= high.y) {
          _rows.Append(i);
          _columns.Append(j);
        }
    return S_OK;
  }

private:
  VEXMathPoint2D Project(const VEXMathPoint& point) const {
    // The distance from the plane drops out, so points before and behind it count alike.
    return {(point - _origin) * _first, (point - _origin) * _second};
  }

  VEXMathPoint _origin;
  VEXMathDirection _first, _second{0, 1, 0};
  VEXMathSetOfPointsND _trap{3};
  VEXMathGridOfPoints _grid;
  VEXRawCollint _rows, _columns;
};

} // namespace

VEXKyCPTrapOnPlane* VEXKyCPTrapOnPlane::Create() { return new TrapOnPlane; }
