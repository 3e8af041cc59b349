#pragma once

#include "VEXKyWireFrameRep.h"

/// With line types of the caller's choice. A count of -1 is the order of the surface in that direction, and another
/// mode than the two shows nothing. Faces are cut in their own part, whatever factory is named.
class VEXKy3DWireSurfaceVisuRep : public VEXKyWireFrameRep {
public:
  VEXKy3DWireSurfaceVisuRep(VEXGeoFactory*, VEXBody* body, int isoU, int isoV, VEXKy3DWireSurfaceMode mode,
                            int isoLineType, int borderLineType)
      : VEXKy3DWireSurfaceVisuRep(isoLineType, borderLineType) {
    Modify(body, isoU, isoV, mode);
  }
  VEXKy3DWireSurfaceVisuRep(VEXGeoFactory*, VEXFace* face, int isoU, int isoV, VEXKy3DWireSurfaceMode mode,
                            int isoLineType, int borderLineType)
      : VEXKy3DWireSurfaceVisuRep(isoLineType, borderLineType) {
    Modify(face, isoU, isoV, mode);
  }
  VEXKy3DWireSurfaceVisuRep(VEXGeoFactory*, const VEXSurface* surface, const VEXSurLimits* limits, int isoU, int isoV,
                            VEXKy3DWireSurfaceMode mode, int isoLineType, int borderLineType)
      : VEXKy3DWireSurfaceVisuRep(isoLineType, borderLineType) {
    Modify(surface, limits, isoU, isoV, mode);
  }

  /// The line types wait for the next attribute set, and show on what is built after that.
  virtual void SetTypeLnAttribute(int borderLineType, int isoLineType) {
    _nextBorderLineType = borderLineType, _nextIsoLineType = isoLineType;
  }
  void SetGraphicAttributeSet(const VEXGraphicAttributeSet& attributes) override {
    VEXKyWireFrameRep::SetGraphicAttributeSet(attributes);
    SetLineTypes(_nextIsoLineType, _nextBorderLineType);
  }

protected:
  std::vector<double> GetBorders(const VEXKyParameterLines& lines, VEXKyParameterLines::Constant constant,
                                 VEXKy3DWireSurfaceMode mode) const override {
    const bool isKnown = mode == VEXKyWiresAlongLimits || mode == VEXKyWiresAlongKnots;
    return isKnown ? VEXKyWireFrameRep::GetBorders(lines, constant, mode) : std::vector<double>();
  }
  int GetCount(int asked, const VEXKnotVector* knots) const override {
    return asked == -1 && knots ? knots->GetDegree() + 1 : VEXKyWireFrameRep::GetCount(asked, knots);
  }

private:
  VEXKy3DWireSurfaceVisuRep(int isoLineType, int borderLineType)
      : VEXKyWireFrameRep(isoLineType, borderLineType), _nextIsoLineType(isoLineType),
        _nextBorderLineType(borderLineType) {}

  int _nextIsoLineType, _nextBorderLineType;
};
