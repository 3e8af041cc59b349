#pragma once

#include <memory>

#include "VEX3DCustomRep.h"
#include "VEXMathGridOfPoints.h"

/// Previews a flat patch before it is made: its outline, the lines of its grid and, on demand, the lengths of its
/// sides.
class VEXKy3DPatchRep : public VEX3DCustomRep {
public:
  /// The first side goes from the first point towards the second, as far as the third one reaches; that one gives the
  /// other side. Centred, the patch lies on both sides of the first.
  VEXKy3DPatchRep(const VEXMathPoint&, const VEXMathPoint&, const VEXMathPoint&, int rows, int columns,
                  unsigned char centred, unsigned char withLengths);
  /// The points are opposite corners, or the middle and a corner when centred. Empty when the line between them is
  /// parallel to one of the directions.
  VEXKy3DPatchRep(const VEXMathPoint&, const VEXMathPoint&, const VEXMathDirection& first,
                  const VEXMathDirection& second, int rows, int columns, unsigned char centred,
                  unsigned char withLengths);
  VEXKy3DPatchRep(const VEXKy3DPatchRep&) = delete;

  VEXMathGridOfPoints* GetPatchGrid() const { return _grid.get(); } // null when it is empty
  void GetPatchLengths(double& first, double& second) const { first = _firstLength, second = _secondLength; }

private:
  void Build(const VEXMathPoint& corner, const VEXMathVector& first, const VEXMathVector& second, int rows, int columns,
             bool withLengths);
  void AddOutline();
  void AddGridLines();
  void AddLength(const char* name, double length, const VEXMathPoint& middle, VEXAnchorPoint);

  std::unique_ptr<VEXMathGridOfPoints> _grid;
  double _firstLength = 0, _secondLength = 0;
};
