/*
 * Turns figures into drawn items whose points are already pixels with a depth. Most figures pass
 * through Add, which drops one entirely when a point of it lies behind the eye; faces and markers
 * settle that themselves and go straight to AddSeen. There the item takes its attributes, rep and
 * layer from the walk's present state, so a figure must arrive while its rep is being drawn. The
 * caller then fills in what is special to the kind, such as corners, text or an image.
 */
#include "VEXRecordingRender.h"

#include <set>

#include "VEXPalette.h"

std::vector<VEXMathPoint> VEXRecordingRender::ToPixels(const float* points, int n) const {
  std::vector<VEXMathPoint> pixels(n);
  for (int i = 0; i < n; ++i)
    pixels[i] = GetFrame().projector.ToPixel(VEXMathPointf(points + 3 * i));
  return pixels;
}

VEXDrawnItem* VEXRecordingRender::Add(int kind, std::vector<VEXMathPoint> pixels) {
  for (const VEXMathPoint& pixel : pixels)
    if (GetFrame().projector.IsBehindEye(pixel))
      return nullptr;
  return AddSeen(kind, std::move(pixels));
}

VEXDrawnItem* VEXRecordingRender::AddSeen(int kind, VEXSharedRow<VEXMathPoint> pixels) {
  if (VEXPalette::GetColour(GetState().attributes).alpha == 0)
    return nullptr; // to be picked only
  VEXDrawnItem& item = _items.emplace_back();
  item.kind = kind;
  item.pixels = std::move(pixels);
  // The colour map works on a copy; the walk's own attributes stay unmapped for the next figures.
  item.attributes = _colours.Apply(GetState().attributes);
  item.rep = GetPath().back();
  item.overScene = GetState().layer != Scene;
  item.isFlat = IsFlat();
  return &item;
}

void VEXRecordingRender::DrawFace(const VEX3DFaceGP& face) {
  const VEX3DFaceGP::Seen& seen = face.See(GetFrame().projector);
  if (seen.reachesBehindEye)
    return;
  if (VEXDrawnItem* item = AddSeen(VEXDrawnItem::Faces, seen.pixels)) {
    if (GetState().lit)
      item->normals = seen.normals;
    item->corners = seen.corners;
    if (face.GetTexture())
      Paint(*item, *face.GetTexture(), face.GetTextureCoordinates());
    if (face.GetTexture() && item->attributes.IsHighlight()) {
      // Only the item loses its highlight. The state keeps it, and the outline, which takes its
      // attributes from there, is still lit. The item is not touched after that call, since a new
      // item may move it in memory.
      item->attributes.SetHighlight(0); // its colours stay
      LightOutline(seen);
    }
  }
}

/// Of a rep that is lit as a whole the borders are lit anyway.
void VEXRecordingRender::LightOutline(const VEX3DFaceGP::Seen& seen) {
  if (GetState().highlighted)
    return;
  std::set<std::pair<int, int>> open; // sides of one triangle only
  for (std::size_t i = 0; i + 2 < seen.corners.size(); i += 3)
    for (int k = 0; k < 3; ++k) {
      // Ordered ends make a side the same whichever way a triangle runs through it. Triangles 0 1
      // 2 and 0 2 3 share 0-2: the first inserts it, the second erases it, and 0-1, 1-2, 2-3 and
      // 0-3 remain as the border.
      const std::pair<int, int> side = std::minmax(int(seen.corners[i + k]), int(seen.corners[i + (k + 1) % 3]));
      if (!open.insert(side).second)
        open.erase(side);
    }
  std::vector<VEXMathPoint> ends;
  for (const auto& [from, to] : open)
    ends.insert(ends.end(), {seen.pixels[from], seen.pixels[to]});
  AddSeen(VEXDrawnItem::Lines, std::move(ends));
}

// The pixels must be in the item already, for their number says how many coordinates are read.
void VEXRecordingRender::Paint(VEXDrawnItem& item, VEXPixelImage& image, const float* coordinates) {
  item.image = &image;
  for (std::size_t i = 0; i < item.pixels.size(); ++i) {
    // Of three floats per point only the first is used, held within 0 and 1: 1.4 becomes 1 and
    // -0.2 becomes 0. A NaN fails the comparison and becomes 0 too.
    const float along = coordinates[3 * i] >= 0 ? std::min(coordinates[3 * i], 1.f) : 0; // whatever a mapping says
    item.along.push_back(along);
    item.colors.push_back(image.GetRgbaAlong(along));
  }
}

void VEXRecordingRender::DrawPolyline(const float* points, int n, int) {
  Add(VEXDrawnItem::Polyline, ToPixels(points, n));
}

void VEXRecordingRender::DrawLines(const float* points, int n, int, int) {
  Add(VEXDrawnItem::Lines, ToPixels(points, n));
}

void VEXRecordingRender::DrawMarkers(const float* points, int n, int symbol) {
  std::vector<VEXMathPoint> pixels = ToPixels(points, n); // each is seen by itself
  // Points behind the eye are taken out before AddSeen, which does not look for them.
  std::erase_if(pixels, [this](const VEXMathPoint& pixel) { return GetFrame().projector.IsBehindEye(pixel); });
  if (pixels.empty())
    return;
  if (VEXDrawnItem* item = AddSeen(VEXDrawnItem::Markers, std::move(pixels)))
    item->symbol = symbol;
}

void VEXRecordingRender::DrawTriangles(const float* points, int n, const std::vector<int>& corners,
                                       const unsigned* colours) {
  if (VEXDrawnItem* item = Add(VEXDrawnItem::Faces, ToPixels(points, n))) {
    item->corners = corners;
    // One colour for a point, not for a corner, so n is the length here as well.
    if (colours)
      item->colors.assign(colours, colours + n);
  }
}

void VEXRecordingRender::DrawPicture(const Box& box, const VEXPixelImage& image) {
  const double depth = box.position.z;
  if (VEXDrawnItem* item = Add(VEXDrawnItem::Image, {{box.left, box.top, depth}, {box.right, box.bottom, depth}}))
    item->image = VEXVar<VEXPixelImage>(const_cast<VEXPixelImage*>(&image));
}

void VEXRecordingRender::DrawText(const Box& box, const VEXUnicodeString& text, float size, int background) {
  const double depth = box.position.z;
  // The pixels are, in this order, the anchored point, the upper left and the lower right corner,
  // all at the depth of the point.
  if (VEXDrawnItem* item =
          Add(VEXDrawnItem::Writing, {box.position, {box.left, box.top, depth}, {box.right, box.bottom, depth}})) {
    item->text = text;
    item->size = size;
    item->background = background;
    for (const VEXGraphicAttributeSet* part : {box.fill, box.border})
      if (part)
        item->colors.push_back(VEXPalette::GetRgba(_colours.Apply(*part)));
  }
}
