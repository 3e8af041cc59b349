#pragma once

#include <iosfwd>
#include <vector>

#include "VEXDrawnItem.h"
#include "VEXLighting.h"
#include "VEXProjector.h"

/// A drawing as SVG: faces lit, in front of one another as they are seen, lines and points
/// hidden where faces cover them. What is flat covers what was drawn before.
class VEXSvgPicture {
public:
  VEXSvgPicture(const std::vector<VEXDrawnItem>& items, const VEXProjector& scene, float width, float height,
                unsigned ground = 0, // 0xRRGGBBAA; 0: graduated
                VEXLighting lighting = {})
      : _items(items), _scene(scene), _width(width), _height(height), _ground(ground), _lighting(std::move(lighting)) {}
  void Write(std::ostream&) const;

private:
  const std::vector<VEXDrawnItem>& _items;
  VEXProjector _scene;
  float _width, _height;
  unsigned _ground;
  VEXLighting _lighting;
};
