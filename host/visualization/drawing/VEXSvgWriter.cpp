/*
 * Writes the ground and the faces of a drawing. AddTriangles turns an item into screen triangles
 * with their light and their place along an image; once VEXHiddenSurfaces has dealt with them,
 * WriteFaces paints them, each in one colour or with a gradient, and lays the outlines over them.
 * WriteGround comes first, because it lies under the rest and sets the ground colour that texts
 * are later compared with. Gradient names join a prefix of the writer with a running number.
 */
#include "VEXSvgWriter.h"

#include <algorithm>
#include <ostream>
#include <set>
#include <unordered_map>

#include "VEXSvgPaint.h"

namespace {
// Ids hold for a whole document, so each writer takes its own prefix, v1-, v2- and so on, and
// pictures put into one page do not use each other's gradients.
std::string NewPrefix() {
  static int pictures = 0;
  return "v" + std::to_string(++pictures) + "-";
}
} // namespace

VEXSvgWriter::VEXSvgWriter(std::ostream& out, const VEXProjector& scene, float width, float height,
                           const VEXLighting& lighting)
    : _out(out), _scene(scene), _width(width), _height(height), _lighting(lighting), _names(NewPrefix()) {}

void VEXSvgWriter::WriteGround(unsigned colour) {
  // 0 stands for the graduated ground; _ground then keeps its initial value, a colour between the
  // two stops.
  if (colour) {
    _ground = VEXColourOfRgba(colour);
    _out << "<rect width=\"" << VEXSvgNumber(_width) << "\" height=\"" << VEXSvgNumber(_height) << "\" fill=\""
         << VEXSvgHex(_ground) << "\"/>\n";
    return;
  }
  _out << "<linearGradient id=\"" << _names
       << "ground\" x2=\"0\" y2=\"1\"><stop stop-color=\"#d3deeb\"/>"
          "<stop offset=\"1\" stop-color=\"#fafcfe\"/></linearGradient>\n<rect width=\""
       << VEXSvgNumber(_width) << "\" height=\"" << VEXSvgNumber(_height) << "\" fill=\"url(#" << _names
       << "ground)\"/>\n";
}

void VEXSvgWriter::AddTriangles(const VEXDrawnItem& item, int index, std::vector<VEXScreenTriangle>& triangles) const {
  const bool translucent = VEXPalette::GetColour(item.attributes).alpha < 255;
  // Three corners make a triangle; one or two left over at the end are passed over. Corners are
  // indices into pixels, and normals and along are read with the same indices.
  for (std::size_t i = 0; i + 2 < item.corners.size(); i += 3) {
    VEXScreenTriangle triangle{{}, {}, index, translucent};
    for (int k = 0; k < 3; ++k) {
      triangle.corners[k] = Flat(item.pixels[item.corners[i + k]]);
      // Without normals the light is 1, which leaves the colour as it is.
      triangle.light[k] =
          item.normals.empty()
              ? 1
              : static_cast<float>(_lighting.GetBrightness(VEXMathVector(item.normals[item.corners[i + k]])));
      if (!item.along.empty())
        triangle.along[k] = item.along[item.corners[i + k]];
    }
    triangles.push_back(triangle);
  }
}

void VEXSvgWriter::WriteFaces(const std::vector<VEXDrawnItem>& items, const VEXHiddenSurfaces& surfaces) {
  // The group paints with currentColor, so a plain triangle needs only a color attribute for both
  // its fill and its border.
  if (surfaces.GetPainted().empty())
    return;
  // Each triangle is drawn a little larger than it is, so that no ground shines through between neighbours.
  _out << "<g fill=\"currentColor\" stroke=\"currentColor\" stroke-width=\".7\" stroke-linejoin=\"round\">\n";
  for (const VEXScreenTriangle& triangle : surfaces.GetPainted())
    WriteTriangle(triangle, items[triangle.item]);
  _out << "</g>\n";
  // A set, so that an item with many painted triangles is outlined once, and one with none not at
  // all. The outlines wait until all faces are written, or later faces would cover them.
  std::set<int> seen;
  for (const VEXScreenTriangle& triangle : surfaces.GetPainted())
    seen.insert(triangle.item);
  for (const int item : seen)
    WriteOutline(items[item], surfaces);
}

/// In its light.
VEXSvgWriter::Shades VEXSvgWriter::ShadesOfLight(const VEXScreenTriangle& triangle, const VEXColour& colour) {
  const auto& light = triangle.light;
  const auto [dark, bright] = std::minmax_element(light.begin(), light.end());
  Shades shades{light, VEXLitColour(colour, (light[0] + light[1] + light[2]) / 3), {}};
  // A difference of 0.012 is about 3 of 255 steps and hardly seen. Below it stops stays empty and
  // WriteTriangle takes the middle colour, which saves a gradient.
  if (*bright - *dark >= 0.012)
    shades.stops = {{0, VEXLitColour(colour, *dark)}, {1, VEXLitColour(colour, *bright)}};
  return shades;
}

/// Painted with an image: the pixels are stripes across it. Many of them are taken together.
VEXSvgWriter::Shades VEXSvgWriter::ShadesOfImage(const VEXScreenTriangle& triangle, const VEXPixelImage& image,
                                                 unsigned char alpha) const {
  constexpr int most = 12;
  const auto& [a, b, c] = triangle.along;
  const double light = (triangle.light[0] + triangle.light[1] + triangle.light[2]) / 3;
  const auto colourAt = [&](double ratio) {
    VEXColour colour = VEXColourOfRgba(image.GetRgbaAlong(ratio));
    colour.alpha = alpha;
    return VEXLitColour(InLight(colour), light);
  };
  int width, height;
  image.GetSize(width, height);
  const double from = std::min({a, b, c}), to = std::max({a, b, c});
  const int first = static_cast<int>(from * width), last = static_cast<int>(to * width);
  // Keeps it to 12 stripes at the most: from pixel 0 to 30 the step is 1 + 30 / 12 = 3, and the 31
  // pixels make 11 stripes.
  const int step = 1 + (last - first) / most;
  Shades shades{triangle.along, colourAt((a + b + c) / 3), {}};
  const auto add = [&](double ratio, const VEXColour& colour) {
    // From a place along the image to one between the least and the greatest corner. The outer
    // stripes may reach beyond the triangle and are clamped. There is no division by zero, as the
    // loop runs only when last > first.
    shades.stops.emplace_back(std::clamp((ratio - from) / (to - from), 0.0, 1.0), colour);
  };
  for (int i = first; i <= last && last > first; i += step) {
    const VEXColour colour = colourAt((i + 0.5 * step) / width);
    // A stripe has a stop of its colour at both ends, which makes sharp borders instead of
    // blending. If the stripe before had the same colour, its end stop is moved on instead.
    if (!shades.stops.empty() && shades.stops.back().second == colour)
      shades.stops.pop_back();
    else
      add(double(i) / width, colour);
    add(double(i + step) / width, colour);
  }
  return shades;
}

/// What changes evenly over a triangle is exact as a gradient across it.
void VEXSvgWriter::WriteTriangle(const VEXScreenTriangle& triangle, const VEXDrawnItem& item) {
  const VEXColour colour = InLight(VEXColourOf(item));
  const auto& [values, middle, stops] =
      item.along.empty() ? ShadesOfLight(triangle, colour) : ShadesOfImage(triangle, *item.image, colour.alpha);
  const auto& [a, b, c] = triangle.corners;
  const auto [least, most] = std::minmax_element(values.begin(), values.end());
  // Twice the area, with a sign that tells which way the corners turn.
  const double area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y), range = *most - *least;
  std::string paint;
  // Under 8 square pixels a gradient is not worth its text, and dividing by an area near zero
  // would be unreliable.
  if (stops.size() < 2 || std::abs(area) < 16)
    paint = " color=\"" + VEXSvgHex(middle) + "\"";
  else {
    const double ab = values[1] - values[0], ac = values[2] - values[0];
    // How much the value grows per pixel to the right and downwards, solved from its growth along
    // the sides ab and ac.
    const double dx = (ab * (c.y - a.y) - ac * (b.y - a.y)) / area, dy = (ac * (b.x - a.x) - ab * (c.x - a.x)) / area;
    const VEXMathPoint& from = triangle.corners[least - values.begin()];
    // Going this many times (dx, dy) from the least corner raises the value by the whole range.
    // With dx 0.01, dy 0 and range 0.5 it is 5000, so the gradient ends 50 pixels to the right.
    const double steps = range / (dx * dx + dy * dy);
    const std::string id = _names + std::to_string(++_gradients), url = "=\"url(#" + id + ")\"";
    _out << "<linearGradient id=\"" << id << "\" gradientUnits=\"userSpaceOnUse\" x1=\"" << VEXSvgNumber(from.x)
         << "\" y1=\"" << VEXSvgNumber(from.y) << "\" x2=\"" << VEXSvgNumber(from.x + dx * steps) << "\" y2=\""
         << VEXSvgNumber(from.y + dy * steps) << "\">";
    for (const auto& [at, stop] : stops)
      _out << "<stop" << (at > 0 ? " offset=\"" + VEXSvgNumber(at) + "\"" : "") << " stop-color=\"" << VEXSvgHex(stop)
           << "\"/>";
    _out << "</linearGradient>";
    // A translucent triangle gets its stroke attribute below, and an attribute may stand only once
    // in an element.
    paint = " fill" + url + (triangle.translucent ? "" : " stroke" + url);
  }
  if (triangle.translucent) // exactly as large as it is, or the borders would be seen
    paint +=
        " stroke=\"none\" shape-rendering=\"crispEdges\" fill-opacity=\"" + VEXSvgNumber(colour.alpha / 255.0) + "\"";
  else if (std::abs(area) < 2) // it stands for those beside it that share its pixel
    paint += " stroke-width=\"1.2\"";
  _out << "<path d=\"M" << VEXSvgAt(a) << "L" << VEXSvgAt(b) << "L" << VEXSvgAt(c) << "z\"" << paint << "/>\n";
}

// Draws the sides at which two triangles of the item turn opposite ways on the screen. Sides that
// belong to one triangle only are not drawn, and neighbours are recognised only if they share
// their corner indices.
void VEXSvgWriter::WriteOutline(const VEXDrawnItem& item, const VEXHiddenSurfaces& scene) {
  constexpr double edgeOn = 1e-3;
  std::unordered_map<std::uint64_t, bool> sides; // by their ends: which way the first triangle there turns
  std::string path;
  for (std::size_t i = 0; i + 2 < item.corners.size(); i += 3) {
    const int* corner = &item.corners[i];
    const VEXMathPoint &a = item.pixels[corner[0]], &b = item.pixels[corner[1]], &c = item.pixels[corner[2]];
    const double area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    // Seen from the edge, the sign of the area is mere rounding and would yield false outlines.
    if (std::abs(area) < edgeOn)
      continue;
    for (int k = 0; k < 3; ++k) {
      // The smaller index goes first, so that 7 to 3 and 3 to 7 are the same side whichever
      // triangle names it.
      const auto [from, to] = std::minmax(corner[k], corner[(k + 1) % 3]);
      const auto [side, isFirst] = sides.try_emplace(std::uint64_t(from) << 32 | std::uint64_t(to), area > 0);
      bool open = false;
      if (!isFirst && side->second != (area > 0))
        path += SeenPart(Flat(item.pixels[from]), Flat(item.pixels[to]), &scene, open, true);
    }
  }
  if (!path.empty())
    _out << "<path d=\"" << path << "\" fill=\"none\" stroke=\"" << VEXSvgHex(VEXLitColour(VEXColourOf(item), 0.3))
         << "\" stroke-width=\"1\" stroke-linecap=\"round\"/>\n";
}
