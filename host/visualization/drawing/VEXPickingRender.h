#pragma once

#include <limits>

#include "VEXPick.h"
#include "VEXRender.h"

class VEXVueSender;

/// Finds what lies under the pointer: faces right under it, lines, texts and markers within three pixels.
class VEXPickingRender : public VEXClass<VEXPickingRender, VEXRender> {
public:
  /// Without: what leads to this one is not there.
  VEXPickingRender(float width, float height, float mmInSupportUnit, double x, double y,
                   const VEXVueSender* without = nullptr);
  std::vector<VEXPick> TakePicks(); // the best one first

  void DrawFace(const VEX3DFaceGP&) override;
  void DrawPolyline(const float* points, int n, int = 0) override;
  void DrawLines(const float* points, int n, int = 0, int = 0) override;
  void DrawMarkers(const float* points, int n, int symbol) override;
  void DrawTriangles(const float* points, int n, const std::vector<int>& corners, const unsigned* colours) override;

protected:
  void DrawText(const Box& box, const VEXUnicodeString&, float, int) override { Try(box, reach); }
  void DrawPicture(const Box& box, const VEXPixelImage&) override { Try(box, 0); }
  bool IsPicking() const override { return true; }

private:
  static constexpr double reach = 3; // pixels

  struct Hit {
    VEXPick pick;
    Layer layer;
    bool isHandled; // it leads to a manipulator
    unsigned priority;
    double rank;     // the depth, less what lines and points have over faces
    double distance; // of a line, in pixels; infinite for all else

    bool IsSameThingAs(const Hit&) const;
    bool IsBetterThan(const Hit&) const;
  };
  struct Corner {
    const float* point;
    VEXMathPoint pixel;
  };
  Corner GetCorner(const float* point) const;
  struct Found { // on a chain of segments: the nearest place, of those less than a pixel apart the one in front
    double least = reach, distance = reach, depth = std::numeric_limits<double>::infinity();
    VEXMathPoint point;
  };

  void Add(const VEXMathPoint& point, double advantage, double distance = std::numeric_limits<double>::infinity());
  void PutNearestLineFirst();
  void Try(const Corner& from, const Corner& to, Found&) const;
  void Try(const Box&, double around);

  double _x, _y;
  const VEXVueSender* _without;
  std::vector<Hit> _hits;
};
