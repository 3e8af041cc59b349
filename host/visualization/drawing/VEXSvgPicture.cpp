#include "VEXSvgPicture.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <ostream>
#include <set>
#include <string>
#include <unordered_map>

#include "VEXHiddenSurfaces.h"
#include "VEXPalette.h"
#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

namespace {

std::string Number(double value) { // at most two decimals
  char text[32];
  const auto [end, error] = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, 2);
  std::string number(text, error == std::errc() ? end : text);
  number.erase(number.find_last_not_of('0') + 1);
  if (number.ends_with('.'))
    number.pop_back();
  return number == "-0" || number.empty() ? "0" : number;
}

std::string At(const VEXMathPoint& p) { return Number(p.x) + " " + Number(p.y); }

std::string Hex(const VEXColour& colour) {
  char text[8];
  std::snprintf(text, sizeof text, "#%02x%02x%02x", colour.red, colour.green, colour.blue);
  return text;
}

VEXColour OfRgba(unsigned rgba) {
  return {static_cast<unsigned char>(rgba >> 24), static_cast<unsigned char>(rgba >> 16),
          static_cast<unsigned char>(rgba >> 8), static_cast<unsigned char>(rgba)};
}

VEXColour Mix(const VEXColour& from, const VEXColour& to, double share) {
  const auto mix = [share](unsigned char a, unsigned char b) {
    return static_cast<unsigned char>(std::lround(a + (b - a) * std::clamp(share, 0.0, 1.0)));
  };
  return {mix(from.red, to.red), mix(from.green, to.green), mix(from.blue, to.blue), from.alpha};
}

VEXColour ColourOf(const VEXDrawnItem& item) {
  const VEXColour colour = VEXPalette::GetColour(item.attributes);
  return item.attributes.IsLowlight() ? Mix(colour, {226, 231, 238}, 0.6) : colour;
}

// Light

VEXColour Lit(const VEXColour& colour, double light) {
  return light < 1 ? Mix({0, 0, 0, colour.alpha}, colour, light) : Mix(colour, {255, 255, 255}, light - 1);
}

// Lines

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

double WidthOf(const VEXGraphicAttributeSet& attributes) { return 0.5 + 0.6 * std::max(attributes.GetThickness(), 1u); }

/// The part of a segment inside the window, as parameters; false when there is none.
bool Clip(const VEXMathPoint& a, const VEXMathPoint& b, double width, double height, double& from, double& to) {
  from = 0, to = 1;
  const auto cut = [&](double start, double end, double low, double high) {
    if (start == end)
      return low <= start && start <= high;
    const auto [enter, leave] = std::minmax({(low - start) / (end - start), (high - start) / (end - start)});
    from = std::max(from, enter);
    to = std::min(to, leave);
    return from <= to;
  };
  return cut(a.x, b.x, -20, width + 20) && cut(a.y, b.y, -20, height + 20);
}

// Markers

struct Symbol {
  const char* path; // from its middle
  bool filled;
};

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
  return symbols[type >= 0 && type < 18 ? type : 8];
}

std::string NewPrefix() {
  static int pictures = 0;
  return "v" + std::to_string(++pictures) + "-";
}

/// Writes a drawing, part by part.
class Writer {
public:
  Writer(std::ostream& out, const VEXProjector& scene, float width, float height, const VEXLighting& lighting)
      : _out(out), _scene(scene), _width(width), _height(height), _lighting(lighting) {}

  void WriteGround(unsigned colour);
  void WriteFaces(const std::vector<VEXDrawnItem>& items, const VEXHiddenSurfaces&);
  void WriteFigure(const VEXDrawnItem&, const VEXHiddenSurfaces* scene); // anything but faces in space
  void AddTriangles(const VEXDrawnItem&, int index, std::vector<VEXScreenTriangle>&) const;

private:
  VEXColour InLight(const VEXColour& colour) const {
    const auto part = [&](unsigned char of, std::size_t i) {
      return static_cast<unsigned char>(std::lround(of * _lighting.colour[i]));
    };
    return {part(colour.red, 0), part(colour.green, 1), part(colour.blue, 2), colour.alpha};
  }
  VEXMathPoint Flat(const VEXMathPoint& pixel) const { return {pixel.x, pixel.y, _scene.GetFlatDepth(pixel.z)}; }
  /// How a triangle is coloured: by something that changes evenly from corner to corner.
  struct Shades {
    std::array<float, 3> values;
    VEXColour middle;
    std::vector<std::pair<double, VEXColour>> stops; // from the least value, 0, to the greatest, 1; none: all the same
  };
  static Shades ShadesOfLight(const VEXScreenTriangle&, const VEXColour&);
  Shades ShadesOfImage(const VEXScreenTriangle&, const VEXPixelImage&, unsigned char alpha) const;
  void WriteTriangle(const VEXScreenTriangle&, const VEXDrawnItem&);
  void WriteOutline(const VEXDrawnItem&, const VEXHiddenSurfaces&); // of a face, where it turns away from the eye
  void WriteLine(const VEXDrawnItem&, const VEXHiddenSurfaces*);
  std::string SeenPart(const VEXMathPoint& a, const VEXMathPoint& b, const VEXHiddenSurfaces*, bool& open,
                       bool outline = false) const;
  void WriteMarkers(const VEXDrawnItem&, const VEXHiddenSurfaces*);
  void WriteText(const VEXDrawnItem&);
  void WriteImage(const VEXDrawnItem&);
  void WriteFlat(const VEXDrawnItem&);

  std::ostream& _out;
  VEXProjector _scene;
  float _width, _height;
  const VEXLighting& _lighting;
  int _gradients = 0;
  std::string _names = NewPrefix(); // several views may stand in one picture
};

void Writer::WriteGround(unsigned colour) {
  if (colour) {
    _out << "<rect width=\"" << Number(_width) << "\" height=\"" << Number(_height) << "\" fill=\""
         << Hex(OfRgba(colour)) << "\"/>\n";
    return;
  }
  _out << "<linearGradient id=\"" << _names
       << "ground\" x2=\"0\" y2=\"1\"><stop stop-color=\"#d3deeb\"/>"
          "<stop offset=\"1\" stop-color=\"#fafcfe\"/></linearGradient>\n<rect width=\""
       << Number(_width) << "\" height=\"" << Number(_height) << "\" fill=\"url(#" << _names << "ground)\"/>\n";
}

void Writer::AddTriangles(const VEXDrawnItem& item, int index, std::vector<VEXScreenTriangle>& triangles) const {
  const bool translucent = VEXPalette::GetColour(item.attributes).alpha < 255;
  for (std::size_t i = 0; i + 2 < item.corners.size(); i += 3) {
    VEXScreenTriangle triangle{{}, {}, index, translucent};
    for (int k = 0; k < 3; ++k) {
      triangle.corners[k] = Flat(item.pixels[item.corners[i + k]]);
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

void Writer::WriteFaces(const std::vector<VEXDrawnItem>& items, const VEXHiddenSurfaces& surfaces) {
  if (surfaces.GetPainted().empty())
    return;
  // Each triangle is drawn a little larger than it is, so that no ground shines through between neighbours.
  _out << "<g fill=\"currentColor\" stroke=\"currentColor\" stroke-width=\".7\" stroke-linejoin=\"round\">\n";
  for (const VEXScreenTriangle& triangle : surfaces.GetPainted())
    WriteTriangle(triangle, items[triangle.item]);
  _out << "</g>\n";
  std::set<int> seen;
  for (const VEXScreenTriangle& triangle : surfaces.GetPainted())
    seen.insert(triangle.item);
  for (const int item : seen)
    WriteOutline(items[item], surfaces);
}

/// In its light.
Writer::Shades Writer::ShadesOfLight(const VEXScreenTriangle& triangle, const VEXColour& colour) {
  const auto& light = triangle.light;
  const auto [dark, bright] = std::minmax_element(light.begin(), light.end());
  Shades shades{light, Lit(colour, (light[0] + light[1] + light[2]) / 3), {}};
  if (*bright - *dark >= 0.012)
    shades.stops = {{0, Lit(colour, *dark)}, {1, Lit(colour, *bright)}};
  return shades;
}

/// Painted with an image: the pixels are stripes across it. Many of them are taken together.
Writer::Shades Writer::ShadesOfImage(const VEXScreenTriangle& triangle, const VEXPixelImage& image,
                                     unsigned char alpha) const {
  constexpr int most = 12;
  const auto& [a, b, c] = triangle.along;
  const double light = (triangle.light[0] + triangle.light[1] + triangle.light[2]) / 3;
  const auto colourAt = [&](double ratio) {
    VEXColour colour = OfRgba(image.GetRgbaAlong(ratio));
    colour.alpha = alpha;
    return Lit(InLight(colour), light);
  };
  int width, height;
  image.GetSize(width, height);
  const double from = std::min({a, b, c}), to = std::max({a, b, c});
  const int first = static_cast<int>(from * width), last = static_cast<int>(to * width);
  const int step = 1 + (last - first) / most;
  Shades shades{triangle.along, colourAt((a + b + c) / 3), {}};
  const auto add = [&](double ratio, const VEXColour& colour) {
    shades.stops.emplace_back(std::clamp((ratio - from) / (to - from), 0.0, 1.0), colour);
  };
  for (int i = first; i <= last && last > first; i += step) {
    const VEXColour colour = colourAt((i + 0.5 * step) / width);
    if (!shades.stops.empty() && shades.stops.back().second == colour)
      shades.stops.pop_back();
    else
      add(double(i) / width, colour);
    add(double(i + step) / width, colour);
  }
  return shades;
}

/// What changes evenly over a triangle is exact as a gradient across it.
void Writer::WriteTriangle(const VEXScreenTriangle& triangle, const VEXDrawnItem& item) {
  const VEXColour colour = InLight(ColourOf(item));
  const auto& [values, middle, stops] =
      item.along.empty() ? ShadesOfLight(triangle, colour) : ShadesOfImage(triangle, *item.image, colour.alpha);
  const auto& [a, b, c] = triangle.corners;
  const auto [least, most] = std::minmax_element(values.begin(), values.end());
  const double area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y), range = *most - *least;
  std::string paint;
  if (stops.size() < 2 || std::abs(area) < 16)
    paint = " color=\"" + Hex(middle) + "\"";
  else {
    const double ab = values[1] - values[0], ac = values[2] - values[0];
    const double dx = (ab * (c.y - a.y) - ac * (b.y - a.y)) / area, dy = (ac * (b.x - a.x) - ab * (c.x - a.x)) / area;
    const VEXMathPoint& from = triangle.corners[least - values.begin()];
    const double steps = range / (dx * dx + dy * dy);
    const std::string id = _names + std::to_string(++_gradients), url = "=\"url(#" + id + ")\"";
    _out << "<linearGradient id=\"" << id << "\" gradientUnits=\"userSpaceOnUse\" x1=\"" << Number(from.x) << "\" y1=\""
         << Number(from.y) << "\" x2=\"" << Number(from.x + dx * steps) << "\" y2=\"" << Number(from.y + dy * steps)
         << "\">";
    for (const auto& [at, stop] : stops)
      _out << "<stop" << (at > 0 ? " offset=\"" + Number(at) + "\"" : "") << " stop-color=\"" << Hex(stop) << "\"/>";
    _out << "</linearGradient>";
    paint = " fill" + url + (triangle.translucent ? "" : " stroke" + url);
  }
  if (triangle.translucent) // exactly as large as it is, or the borders would be seen
    paint += " stroke=\"none\" shape-rendering=\"crispEdges\" fill-opacity=\"" + Number(colour.alpha / 255.0) + "\"";
  _out << "<path d=\"M" << At(a) << "L" << At(b) << "L" << At(c) << "z\"" << paint << "/>\n";
}

void Writer::WriteOutline(const VEXDrawnItem& item, const VEXHiddenSurfaces& scene) {
  constexpr double edgeOn = 1e-3;
  std::unordered_map<std::uint64_t, bool> sides; // by their ends: which way the first triangle there turns
  std::string path;
  for (std::size_t i = 0; i + 2 < item.corners.size(); i += 3) {
    const int* corner = &item.corners[i];
    const VEXMathPoint &a = item.pixels[corner[0]], &b = item.pixels[corner[1]], &c = item.pixels[corner[2]];
    const double area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (std::abs(area) < edgeOn)
      continue;
    for (int k = 0; k < 3; ++k) {
      const auto [from, to] = std::minmax(corner[k], corner[(k + 1) % 3]);
      const auto [side, isFirst] = sides.try_emplace(std::uint64_t(from) << 32 | std::uint64_t(to), area > 0);
      bool open = false;
      if (!isFirst && side->second != (area > 0))
        path += SeenPart(Flat(item.pixels[from]), Flat(item.pixels[to]), &scene, open, true);
    }
  }
  if (!path.empty())
    _out << "<path d=\"" << path << "\" fill=\"none\" stroke=\"" << Hex(Lit(ColourOf(item), 0.3))
         << "\" stroke-width=\"1\" stroke-linecap=\"round\"/>\n";
}

void Writer::WriteFigure(const VEXDrawnItem& item, const VEXHiddenSurfaces* scene) {
  switch (item.kind) {
  case VEXDrawnItem::Faces:
    return item.isFlat ? WriteFlat(item) : void();
  case VEXDrawnItem::Image:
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
std::string Writer::SeenPart(const VEXMathPoint& a, const VEXMathPoint& b, const VEXHiddenSurfaces* scene, bool& open,
                             bool outline) const {
  double from, to;
  if (!Clip(a, b, _width, _height, from, to)) {
    open = false;
    return {};
  }
  const auto at = [&](double t) { return a + (b - a) * t; };
  open = open && from == 0;
  const int steps = scene ? std::max(1, static_cast<int>(std::hypot(b.x - a.x, b.y - a.y) * (to - from))) : 1;
  std::string path;
  for (int i = 0; i < steps; ++i) {
    const double start = from + (to - from) * i / steps, end = from + (to - from) * (i + 1) / steps;
    const bool seen = !scene || !scene->IsCovered(at((start + end) / 2), outline);
    if (seen && !open)
      path += "M" + At(at(start));
    if (!seen && open && i > 0)
      path += "L" + At(at(start));
    open = seen;
  }
  if (open)
    path += "L" + At(at(to));
  open = open && to == 1;
  return path;
}

void Writer::WriteLine(const VEXDrawnItem& item, const VEXHiddenSurfaces* scene) {
  std::string path;
  bool open = false;
  const std::size_t step = item.kind == VEXDrawnItem::Lines ? 2 : 1;
  for (std::size_t i = 0; i + 1 < item.pixels.size(); i += step) {
    open = open && step == 1;
    path += SeenPart(Flat(item.pixels[i]), Flat(item.pixels[i + 1]), scene, open);
  }
  if (path.empty())
    return;
  const VEXColour colour = ColourOf(item);
  const LineStyle style = StyleOf(item.attributes.GetLineType());
  _out << "<path d=\"" << path << "\" fill=\"none\" stroke=\"" << Hex(colour) << "\" stroke-width=\""
       << Number(WidthOf(item.attributes)) << "\" stroke-linejoin=\"round\"";
  if (style.round)
    _out << " stroke-linecap=\"round\"";
  if (*style.dashes)
    _out << " stroke-dasharray=\"" << style.dashes << "\"";
  if (colour.alpha < 255)
    _out << " stroke-opacity=\"" << Number(colour.alpha / 255.0) << "\"";
  _out << "/>\n";
}

void Writer::WriteMarkers(const VEXDrawnItem& item, const VEXHiddenSurfaces* scene) {
  const Symbol symbol = SymbolOf(item.symbol);
  std::string path;
  for (const VEXMathPoint& pixel : item.pixels)
    if (!scene || !scene->IsCovered(Flat(pixel)))
      path += "M" + At(pixel) + symbol.path;
  if (path.empty())
    return;
  const std::string colour = Hex(ColourOf(item));
  _out << "<path d=\"" << path << "\" ";
  if (symbol.filled) // a light rim sets it off from lines and faces
    _out << "fill=\"" << colour << "\" stroke=\"white\" stroke-width=\".8\"/>\n";
  else
    _out << "fill=\"none\" stroke=\"" << colour << "\" stroke-width=\"" << Number(WidthOf(item.attributes)) << "\"/>\n";
}

void Writer::WriteText(const VEXDrawnItem& item) {
  const VEXMathPoint &corner = item.pixels[1], &opposite = item.pixels[2];
  if (!item.colors.empty())
    _out << "<rect x=\"" << Number(corner.x - 3) << "\" y=\"" << Number(corner.y - 1) << "\" width=\""
         << Number(opposite.x - corner.x + 6) << "\" height=\"" << Number(opposite.y - corner.y + 2) << "\" fill=\""
         << Hex(OfRgba(item.colors.front())) << "\" stroke=\"" << Hex(OfRgba(item.colors.back())) << "\"/>\n";
  else if (item.background)
    _out << "<rect x=\"" << Number(corner.x - 3) << "\" y=\"" << Number(corner.y - 1) << "\" width=\""
         << Number(opposite.x - corner.x + 6) << "\" height=\"" << Number(opposite.y - corner.y + 2)
         << "\" rx=\"2\" fill=\"white\" fill-opacity=\".88\" stroke=\"#90a4ae\" stroke-width=\".8\"/>\n";
  std::string style = "style=\"font-size:" + Number(item.size) + "px\" fill=\"" + Hex(ColourOf(item)) + "\"";
  if (opposite.x > corner.x) // as wide as it was measured, whatever font the reader has
    style += " textLength=\"" + Number(opposite.x - corner.x) + "\" lengthAdjust=\"spacingAndGlyphs\"";
  VEXSvg::WriteText(_out, corner.x, opposite.y - 0.3 * item.size, item.text.ConvertToChar(), style.c_str());
}

/// Runs of one colour, row by row.
void Writer::WriteImage(const VEXDrawnItem& item) {
  int width = 0, height = 0;
  item.image->GetSize(width, height);
  const VEXMathPoint &corner = item.pixels[0], &opposite = item.pixels[1];
  const double across = (opposite.x - corner.x) / width, down = (opposite.y - corner.y) / height;
  const auto at = [&](int x, int y) { return OfRgba(item.image->GetRgba(x, y)); };
  _out << "<g shape-rendering=\"crispEdges\">\n";
  for (int y = 0; y < height; ++y)
    for (int x = 0, end = 0; x < width; x = end) {
      const VEXColour colour = at(x, y);
      while (end < width && at(end, y) == colour)
        ++end;
      if (colour.alpha)
        _out << "<rect x=\"" << Number(corner.x + x * across) << "\" y=\"" << Number(corner.y + y * down)
             << "\" width=\"" << Number((end - x) * across) << "\" height=\"" << Number(down) << "\" fill=\""
             << Hex(colour) << "\"/>\n";
    }
  _out << "</g>\n";
}

void Writer::WriteFlat(const VEXDrawnItem& item) {
  const auto write = [&](const std::string& path, const VEXColour& colour) {
    _out << "<path d=\"" << path << "\" fill=\"" << Hex(colour) << "\" stroke=\"" << Hex(colour)
         << "\" stroke-width=\".4\"/>\n";
  };
  std::string path;
  for (std::size_t i = 0; i + 2 < item.corners.size(); i += 3) {
    const int* corner = &item.corners[i];
    path +=
        "M" + At(item.pixels[corner[0]]) + "L" + At(item.pixels[corner[1]]) + "L" + At(item.pixels[corner[2]]) + "z";
    if (!item.colors.empty())
      write(std::exchange(path, {}), OfRgba(item.colors[corner[1]]));
  }
  if (!path.empty())
    write(path, ColourOf(item));
}

} // namespace

void VEXSvgPicture::Write(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  out << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" << Number(_width) << "\" height=\"" << Number(_height)
      << "\">\n";
  Writer writer(out, _scene, _width, _height, _lighting);
  writer.WriteGround(_ground);
  for (const bool overScene : {false, true}) {
    std::vector<VEXScreenTriangle> triangles;
    for (std::size_t i = 0; i < _items.size(); ++i)
      if (_items[i].overScene == overScene && _items[i].kind == VEXDrawnItem::Faces && !_items[i].isFlat)
        writer.AddTriangles(_items[i], static_cast<int>(i), triangles);
    const VEXHiddenSurfaces surfaces(std::move(triangles), static_cast<int>(std::ceil(_width)),
                                     static_cast<int>(std::ceil(_height)));
    writer.WriteFaces(_items, surfaces);
    for (const VEXDrawnItem& item : _items)
      if (item.overScene == overScene)
        writer.WriteFigure(item, overScene || item.isFlat ? nullptr : &surfaces);
  }
  out << "</svg>\n";
}
