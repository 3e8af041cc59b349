#pragma once

#include "VEXKy3DWireSurfaceMode.h"
#include "VEXKyLocalRep.h"
#include "VEXKyParameterLines.h"
#include "VEXMathBox.h"

/// Base of the reps that show a surface, a face or the faces of a body as a net of parameter lines, each a rep of its
/// own: first those of constant u, then those of constant v. Colour and thickness are those of the whole, line types
/// tell borders from what lies between them.
class VEXKyWireFrameRep : public VEXKyLocalRep {
public:
  // The counts are lines between two borders.
  void Modify(VEXBody*, int isoU, int isoV, VEXKy3DWireSurfaceMode);
  void Modify(VEXFace*, int isoU, int isoV, VEXKy3DWireSurfaceMode);
  void Modify(const VEXSurface*, const VEXSurLimits*, int isoU, int isoV, VEXKy3DWireSurfaceMode); // null: its own

protected:
  VEXKyWireFrameRep(int isoLineType, int borderLineType);

  /// The values of those lines that are borders; without any, nothing is shown.
  virtual std::vector<double> GetBorders(const VEXKyParameterLines&, VEXKyParameterLines::Constant,
                                         VEXKy3DWireSurfaceMode) const;
  /// How many lines are meant; the knots may be missing.
  virtual int GetCount(int asked, const VEXKnotVector*) const { return std::max(0, asked); }
  void SetLineTypes(int iso, int border) { _isoLineType = iso, _borderLineType = border; } // of what is built later

private:
  void AddNet(const VEXKyParameterLines&, int isoU, int isoV, VEXKy3DWireSurfaceMode, VEXMathBox&);
  void AddLine(const VEXKyParameterLines::Line&, int lineType, VEXMathBox&);
  void Bound(const VEXMathBox&);

  int _isoLineType, _borderLineType;
};
