#pragma once

#include "VEXPick.h"
#include "VEXRender.h"

/// Finds what lies under the pointer: faces right under it, lines, texts and markers within three pixels.
class VEXPickingRender : public VEXClass<VEXPickingRender, VEXRender> {
public:
  VEXPickingRender(float width, float height, float mmInSupportUnit, double x, double y);
  std::vector<VEXPick> TakePicks(); // the best one first

  void DrawFace(const VEX3DFaceGP&) override;
  void DrawPolyline(const float* points, int n, int = 0) override;
  void DrawLines(const float* points, int n, int = 0, int = 0) override;
  void DrawMarkers(const float* points, int n, int symbol) override;

protected:
  void DrawText(const Box&, const VEXUnicodeString&, float size, int background) override;
  bool IsPicking() const override { return true; }

private:
  struct Hit {
    VEXPick pick;
    Layer layer;
    unsigned priority;
    double rank; // the depth, less what lines and points have over faces

    bool IsSameThingAs(const Hit&) const;
    bool IsBetterThan(const Hit&) const;
  };
  struct Found { // on a chain of segments
    double distance;
    VEXMathPoint point;
  };

  void Add(const VEXMathPoint& point, double advantage);
  void Try(const float* from, const float* to, Found&) const;

  double _x, _y;
  std::vector<Hit> _hits;
};
