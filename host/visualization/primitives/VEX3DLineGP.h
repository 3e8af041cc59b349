#pragma once

#include "VEX3DPointsGP.h"

/// Segments (kind 0, the points two by two) or one chain (kind 1).
class VEX3DLineGP : public VEXClass<VEX3DLineGP, VEX3DPointsGP> {
public:
  VEX3DLineGP(const float* points, int n, int = 1, int kind = 0) : VEXClass(points, n), _kind(kind) {}
  int GetLineKind() const { return _kind; }

protected:
  void DrawOn(VEXRender& render) override {
    if (_kind == 0)
      render.DrawLines(GetPoints(), GetNbPoints());
    else
      render.DrawPolyline(GetPoints(), GetNbPoints());
  }

private:
  int _kind;
};
