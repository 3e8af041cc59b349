/*
 * Collects the figures of a walk over reps as a list of drawn items, in the order in which they
 * arrive. Draw with one of the DrawFrom methods first, then fetch the result with TakeItems.
 */
#pragma once

#include "VEX3DFaceGP.h"
#include "VEXColorMap.h"
#include "VEXDrawnItem.h"
#include "VEXRender.h"

/// Makes a drawing.
class VEXRecordingRender : public VEXClass<VEXRecordingRender, VEXRender> {
public:
  // The colour map is kept by reference and must outlive this object.
  VEXRecordingRender(float width, float height, float mmInSupportUnit, const VEXColorMap& colours)
      : VEXClass(width, height, mmInSupportUnit), _colours(colours) {}
  // Moves the list out, so a second call does not give the same items again.
  std::vector<VEXDrawnItem> TakeItems() { return std::move(_items); }

  void DrawFace(const VEX3DFaceGP&) override;
  void DrawPolyline(const float* points, int n, int = 0) override;
  void DrawLines(const float* points, int n, int = 0, int = 0) override;
  void DrawMarkers(const float* points, int n, int symbol) override;
  void DrawTriangles(const float* points, int n, const std::vector<int>& corners, const unsigned* colours) override;

protected:
  void DrawText(const Box&, const VEXUnicodeString&, float size, int background) override;
  void DrawPicture(const Box&, const VEXPixelImage&) override;

private:
  VEXDrawnItem* Add(int kind, std::vector<VEXMathPoint> pixels);      // null when nothing of it is to be seen
  // The pointer leads into _items and holds only until the next item is added, which may move them
  // all.
  VEXDrawnItem* AddSeen(int kind, VEXSharedRow<VEXMathPoint> pixels); // all of it before the eye
  static void Paint(VEXDrawnItem&, VEXPixelImage&, const float* coordinates);
  void LightOutline(const VEX3DFaceGP::Seen&);
  std::vector<VEXMathPoint> ToPixels(const float* points, int n) const;

  const VEXColorMap& _colours;
  std::vector<VEXDrawnItem> _items;
};
