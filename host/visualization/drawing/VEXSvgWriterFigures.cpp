// Lines, points, texts and images, and what lies flat on the picture.

#include <algorithm>
#include <ostream>

#include "VEXSvg.h"
#include "VEXSvgPaint.h"
#include "VEXSvgWriter.h"

namespace {

// The dashes go unchanged into stroke-dasharray: lengths drawn and left out by turns. Round ends
// add half the line width at both ends of a dash, so that a length of 0.1 is seen as a dot.
struct LineStyle {
  const char* dashes;
  bool round;
};

LineStyle StyleOf(unsigned lineType) {
  switch (lineType) {
  case 2:
    return {"7 4", false};
  case 3:
    return {"0.1 4", true};
  case 4:
    return {"9 3 1.5 3", false};
  case 5:
    return {"9 3 1.5 3 1.5 3", false};
  case 6:
    return {"0.1 2.5", true};
  case 7:
    return {"14 5", false};
  default:
    return {"", true};
  }
}

// Thickness 0 counts as 1, giving 1.1 pixels; 3 gives 2.3.
double WidthOf(const VEXGraphicAttributeSet& attributes) { return 0.5 + 0.6 * std::max(attributes.GetThickness(), 1u); }

/// The part of a segment inside the window, as parameters; false when there is none.
bool Clip(const VEXMathPoint& a, const VEXMathPoint& b, double width, double height, double& from, double& to) {
  // Each axis narrows the range that the other left. The window is taken 20 pixels larger on all
  // sides, so that the cut ends of thick lines stay out of sight. With width 100, a line from x
  // -60 to 140 is kept from 0.2 to 0.9.
  from = 0, to = 1;
  const auto cut = [&](double start, double end, double low, double high) {
    // Parallel to these borders it is wholly between them or wholly outside, and the division
    // below would be by zero.
    if (start == end)
      return low <= start && start <= high;
    // A segment running towards smaller coordinates meets the high border first, hence the
    // sorting.
    const auto [enter, leave] = std::minmax({(low - start) / (end - start), (high - start) / (end - start)});
    from = std::max(from, enter);
    to = std::min(to, leave);
    return from <= to;
  };
  return cut(a.x, b.x, -20, width + 20) && cut(a.y, b.y, -20, height + 20);
}

struct Symbol {
  const char* path; // from its middle
  bool filled;
};

// The type is the place in the table, so the order of the rows must stay. Each path starts with a
// relative move, so it can follow any absolute one to the marker's middle.
Symbol SymbolOf(int type) {
  static constexpr Symbol symbols[] = {
      {"m-1 0a1 1 0 1 0 2 0a1 1 0 1 0-2 0z", true},                                                     // 0 dot
      {"m-3-3l6 6m0-6l-6 6", false},                                                                    // 1 cross
      {"m-3.5 0h7m-3.5-3.5v7", false},                                                                  // 2 plus
      {"m-3 0a3 3 0 1 0 6 0a3 3 0 1 0-6 0z", false},                                                    // 3 circle
      {"m-3.5 0a3.5 3.5 0 1 0 7 0a3.5 3.5 0 1 0-7 0zm2 0a1.5 1.5 0 1 0 3 0a1.5 1.5 0 1 0-3 0z", false}, // 4 two circles
      {"m-3 0a3 3 0 1 0 6 0a3 3 0 1 0-6 0z", true},                                                     // 5 full circle
      {"m-3-3h6v6h-6z", true},                                                                          // 6 full square
      {"m-3.5 0h7m-3.5-3.5v7m-2.5-6l5 5m0-5l-5 5", false},                                              // 7 star
      {"m-2.3 0a2.3 2.3 0 1 0 4.6 0a2.3 2.3 0 1 0-4.6 0z", true},                                       // 8 point
      {"m-1.5-1.5h3v3h-3z", true},                                                        // 9 small square
      {"m0-4l4 4l-4 4l-4-4z", false},                                                     // 10 diamond
      {"m0-4l4 4l-4 4l-4-4z", true},                                                      // 11 full diamond
      {"m-4.5 0a4.5 4.5 0 1 0 9 0a4.5 4.5 0 1 0-9 0zm4.5-7v4m0 6v4m-7-7h4m6 0h4", false}, // 12 detected point
      {"m-3.5 3h7l-3.5-6.5z", true},                                                      // 13 triangle
      {"m-3-3h6v6h-6z", false},                                                           // 14 square
      {"m-5 0h9m-4-3.5l4 3.5l-4 3.5", false},                                             // 15 arrow to the right
      {"m0 5v-9m-3.5 4l3.5-4l3.5 4", false},                                              // 16 arrow upwards
      {"m5 0h-9m4-3.5l-4 3.5l4 3.5", false},                                              // 17 arrow to the left
  };
  // Types outside the table are drawn as the point, 8.
  return symbols[type >= 0 && type < 18 ? type : 8];
}

} // namespace

// Without a scene nothing hides the figure. Faces in space are passed over here, because
// WriteFaces has painted them.
void VEXSvgWriter::WriteFigure(const VEXDrawnItem& item, const VEXHiddenSurfaces* scene) {
  switch (item.kind) {
  case VEXDrawnItem::Faces:
    return item.isFlat ? WriteFlat(item) : void();
  case VEXDrawnItem::Image:
    // One pixel decides for the whole image, as it does for a text below: it is written entirely
    // or not at all.
    return !scene || !scene->IsCovered(Flat(item.pixels[0])) ? WriteImage(item) : void();
  case VEXDrawnItem::Polyline:
  case VEXDrawnItem::Lines:
    return WriteLine(item, scene);
  case VEXDrawnItem::Markers:
    return WriteMarkers(item, scene);
  case VEXDrawnItem::Writing:
    if (!scene || !scene->IsCovered(Flat(item.pixels[0])))
      WriteText(item);
  }
}

/// Path commands for what is seen of a segment. Open: the path stands at a.
std::string VEXSvgWriter::SeenPart(const VEXMathPoint& a, const VEXMathPoint& b, const VEXHiddenSurfaces* scene,
                                   bool& open, bool outline) const {
  double from, to;
  if (!Clip(a, b, _width, _height, from, to)) {
    open = false;
    return {};
  }
  const auto at = [&](double t) { return a + (b - a) * t; };
  // If the start was cut off, the path does not stand where the seen part begins and has to move
  // there.
  open = open && from == 0;
  // About one step for each pixel inside the window: 30.7 pixels, half of them inside, make 15.
  // With nothing to hide it, one step does.
  const int steps = scene ? std::max(1, static_cast<int>(std::hypot(b.x - a.x, b.y - a.y) * (to - from))) : 1;
  std::string path;
  for (int i = 0; i < steps; ++i) {
    const double start = from + (to - from) * i / steps, end = from + (to - from) * (i + 1) / steps;
    // The middle of a step speaks for all of it. Of ten steps with the fifth and sixth covered,
    // the path runs from 0 to 0.4 and from 0.6 to 1.
    const bool seen = !scene || !scene->IsCovered(at((start + end) / 2), outline);
    if (seen && !open)
      path += "M" + VEXSvgAt(at(start));
    // A run is written only when it ends, so many seen steps give one line. In the first step the
    // path still stands at a and there is nothing to draw yet.
    if (!seen && open && i > 0)
      path += "L" + VEXSvgAt(at(start));
    open = seen;
  }
  if (open)
    path += "L" + VEXSvgAt(at(to));
  // The next segment may go on from b only if b itself was reached.
  open = open && to == 1;
  return path;
}

void VEXSvgWriter::WriteLine(const VEXDrawnItem& item, const VEXHiddenSurfaces* scene) {
  std::string path;
  bool open = false;
  // Lines takes its pixels in pairs, each a segment of its own; in a polyline each pixel but the
  // first and last ends one segment and begins the next.
  const std::size_t step = item.kind == VEXDrawnItem::Lines ? 2 : 1;
  for (std::size_t i = 0; i + 1 < item.pixels.size(); i += step) {
    // Carried from segment to segment, open lets a polyline go on without a new move, so that its
    // corners are joined and its dashes run on around them.
    open = open && step == 1;
    path += SeenPart(Flat(item.pixels[i]), Flat(item.pixels[i + 1]), scene, open);
  }
  if (path.empty())
    return;
  const VEXColour colour = VEXColourOf(item);
  const LineStyle style = StyleOf(item.attributes.GetLineType());
  _out << "<path d=\"" << path << "\" fill=\"none\" stroke=\"" << VEXSvgHex(colour) << "\" stroke-width=\""
       << VEXSvgNumber(WidthOf(item.attributes)) << "\" stroke-linejoin=\"round\"";
  if (style.round)
    _out << " stroke-linecap=\"round\"";
  if (*style.dashes)
    _out << " stroke-dasharray=\"" << style.dashes << "\"";
  if (colour.alpha < 255)
    _out << " stroke-opacity=\"" << VEXSvgNumber(colour.alpha / 255.0) << "\"";
  _out << "/>\n";
}

void VEXSvgWriter::WriteMarkers(const VEXDrawnItem& item, const VEXHiddenSurfaces* scene) {
  const Symbol symbol = SymbolOf(item.symbol);
  std::string path;
  // All markers of an item share one path and thus one element. Each is tested at its middle only
  // and drawn whole or not at all.
  for (const VEXMathPoint& pixel : item.pixels)
    if (!scene || !scene->IsCovered(Flat(pixel)))
      path += "M" + VEXSvgAt(pixel) + symbol.path;
  if (path.empty())
    return;
  const std::string colour = VEXSvgHex(VEXColourOf(item));
  _out << "<path d=\"" << path << "\" ";
  if (symbol.filled) // a light rim sets it off from lines and faces
    _out << "fill=\"" << colour << "\" stroke=\"white\" stroke-width=\".8\"/>\n";
  else
    _out << "fill=\"none\" stroke=\"" << colour << "\" stroke-width=\"" << VEXSvgNumber(WidthOf(item.attributes))
         << "\"/>\n";
}

// Needs three pixels: the first was tested for being covered, the other two are the upper left and
// lower right corners of the text's box.
void VEXSvgWriter::WriteText(const VEXDrawnItem& item) {
  const VEXMathPoint &corner = item.pixels[1], &opposite = item.pixels[2];
  // The plate reaches 3 pixels beyond the text on the left and right and 1 above and below.
  const auto writePlate = [&](const std::string& look) {
    _out << "<rect x=\"" << VEXSvgNumber(corner.x - 3) << "\" y=\"" << VEXSvgNumber(corner.y - 1) << "\" width=\""
         << VEXSvgNumber(opposite.x - corner.x + 6) << "\" height=\"" << VEXSvgNumber(opposite.y - corner.y + 2)
         << "\" " << look << "/>\n";
  };
  // The text colour is made readable against what is chosen here: the plate if there is one,
  // otherwise the ground of the picture.
  VEXColour ground = _ground;
  if (!item.colors.empty()) {
    // The first colour fills the plate and the last frames it; a single one does both. Given
    // colours take precedence over the plain white background.
    ground = VEXColourOfRgba(item.colors.front());
    writePlate("fill=\"" + VEXSvgHex(ground) + "\" stroke=\"" + VEXSvgHex(VEXColourOfRgba(item.colors.back())) + "\"");
  } else if (item.background) {
    ground = {255, 255, 255};
    writePlate("rx=\"2\" fill=\"white\" stroke=\"#90a4ae\" stroke-width=\".8\"");
  }
  std::string style = "style=\"font-size:" + VEXSvgNumber(item.size) + "px\" fill=\"" +
                      VEXSvgHex(VEXReadableColour(VEXColourOf(item), ground)) + "\"";
  if (opposite.x > corner.x) // as wide as it was measured, whatever font the reader has
    style += " textLength=\"" + VEXSvgNumber(opposite.x - corner.x) + "\" lengthAdjust=\"spacingAndGlyphs\"";
  // The text stands on its baseline, put 0.3 of its size above the lower edge to leave room for
  // descenders: 6 pixels at size 20.
  VEXSvg::WriteText(_out, corner.x, opposite.y - 0.3 * item.size, item.text.ConvertToChar(), style.c_str());
}

/// Runs of one colour, row by row.
void VEXSvgWriter::WriteImage(const VEXDrawnItem& item) {
  int width = 0, height = 0;
  item.image->GetSize(width, height);
  const VEXMathPoint &corner = item.pixels[0], &opposite = item.pixels[1];
  // The size of one image pixel on the screen, as the image is stretched between its two corners.
  const double across = (opposite.x - corner.x) / width, down = (opposite.y - corner.y) / height;
  const auto at = [&](int x, int y) { return VEXColourOfRgba(item.image->GetRgba(x, y)); };
  _out << "<g shape-rendering=\"crispEdges\">\n";
  for (int y = 0; y < height; ++y)
    for (int x = 0, end = 0; x < width; x = end) {
      const VEXColour colour = at(x, y);
      // Takes in at least the pixel at x, so the loop moves on. A row of red, red, blue gives two
      // rectangles, 2 and 1 pixels wide.
      while (end < width && at(end, y) == colour)
        ++end;
      // Fully transparent pixels are left out, and what was drawn before shows there.
      if (colour.alpha)
        _out << "<rect x=\"" << VEXSvgNumber(corner.x + x * across) << "\" y=\"" << VEXSvgNumber(corner.y + y * down)
             << "\" width=\"" << VEXSvgNumber((end - x) * across) << "\" height=\"" << VEXSvgNumber(down)
             << "\" fill=\"" << VEXSvgHex(colour) << "\"/>\n";
    }
  _out << "</g>\n";
}

void VEXSvgWriter::WriteFlat(const VEXDrawnItem& item) {
  const auto write = [&](const std::string& path, const VEXColour& colour) {
    // The thin border in the same colour closes the fine gaps between neighbouring triangles.
    _out << "<path d=\"" << path << "\" fill=\"" << VEXSvgHex(colour) << "\" stroke=\"" << VEXSvgHex(colour)
         << "\" stroke-width=\".4\"/>\n";
  };
  std::string path;
  for (std::size_t i = 0; i + 2 < item.corners.size(); i += 3) {
    const int* corner = &item.corners[i];
    path += "M" + VEXSvgAt(item.pixels[corner[0]]) + "L" + VEXSvgAt(item.pixels[corner[1]]) + "L" +
            VEXSvgAt(item.pixels[corner[2]]) + "z";
    // With colours each triangle is written by itself, in the colour of its second corner. The
    // exchange empties the path, so it is not written again at the end; without colours all
    // triangles gather into one path.
    if (!item.colors.empty())
      write(std::exchange(path, {}), VEXColourOfRgba(item.colors[corner[1]]));
  }
  if (!path.empty())
    write(path, VEXColourOf(item));
}
