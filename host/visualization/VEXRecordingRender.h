/*
 * Overrides the drawing calls of a render to gather figures as VEXDrawnItem values, which
 * TakeItems hands over once the drawing is done.
 */
#pragma once

#include "VEXDrawnItem.h"
#include "VEXRender.h"

/// Makes a drawing.
class VEXRecordingRender : public VEXClass<VEXRecordingRender, VEXRender> {
public:
  using VEXClass::VEXClass;
  // Moves the list out, so call it once, after the last figure.
  std::vector<VEXDrawnItem> TakeItems() { return std::move(_items); }

  void DrawFace(const VEX3DFaceGP&) override;
  void DrawPolyline(const float* points, int n, int = 0) override;
  void DrawLines(const float* points, int n, int = 0, int = 0) override;
  void DrawMarkers(const float* points, int n, int symbol) override;

protected:
  void DrawText(const Box&, const VEXUnicodeString&, float size, int background) override;

private:
  // A caller has to test for null before it fills in the rest of the item.
  VEXDrawnItem* Add(int kind, std::vector<VEXMathPoint> pixels); // null when some of it lies behind the eye
  std::vector<VEXMathPoint> ToPixels(const float* points, int n) const;

  std::vector<VEXDrawnItem> _items;
};
