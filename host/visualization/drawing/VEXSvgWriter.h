#pragma once

#include <array>
#include <iosfwd>
#include <string>
#include <vector>

#include "VEXDrawnItem.h"
#include "VEXHiddenSurfaces.h"
#include "VEXLighting.h"
#include "VEXPalette.h"
#include "VEXProjector.h"

/// Writes a drawing, part by part.
class VEXSvgWriter {
public:
  VEXSvgWriter(std::ostream&, const VEXProjector& scene, float width, float height, const VEXLighting&);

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
  VEXColour _ground{230, 237, 244}; // the middle of the graduated one
  const VEXLighting& _lighting;
  int _gradients = 0;
  std::string _names; // several views may stand in one picture
};
