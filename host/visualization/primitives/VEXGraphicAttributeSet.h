#pragma once

#include <algorithm>
#include <cstdint>

/// How something is drawn: two words, copied whole.
class VEXGraphicAttributeSet {
public:
  constexpr VEXGraphicAttributeSet() = default; // a thin solid line, near black
  explicit constexpr VEXGraphicAttributeSet(std::uint32_t codes, std::uint32_t rgba = 0x000000FF)
      : _codes(codes), _rgba(rgba) {}

  void SetColor(unsigned index) { Put(24, 8, index); } // of the palette; 255: the colour given by its parts
  unsigned GetColor() const { return Get(24, 8); }
  void SetColorRGBA(unsigned r, unsigned g, unsigned b, unsigned a = 255) { // in force with index 255
    _rgba = std::min(r, 255u) << 24 | std::min(g, 255u) << 16 | std::min(b, 255u) << 8 | std::min(a, 255u);
  }
  void GetColorRGBA(unsigned& r, unsigned& g, unsigned& b, unsigned& a) const {
    r = _rgba >> 24, g = _rgba >> 16 & 255, b = _rgba >> 8 & 255, a = _rgba & 255;
  }
  void SetThickness(unsigned thickness) { Put(18, 4, thickness); } // 1 to 15
  unsigned GetThickness() const { return Get(18, 4); }
  void SetLineType(unsigned type) { Put(10, 4, type); } // 1 solid, 2 dashed, 3 dotted, 6 fine dots
  unsigned GetLineType() const { return Get(10, 4); }
  void SetType(unsigned type) { Put(4, 6, type); }
  unsigned GetType() const { return Get(4, 6); }

  // Of what lies on one spot, the higher priority is picked.
  void RaisePriority(int steps) { Put(14, 4, std::clamp(static_cast<int>(GetPriority()) + steps, 0, 15)); }
  unsigned GetPriority() const { return Get(14, 4); }

  void SetNoPick(int on) { Put(0, 1, on != 0); }
  int IsNoPick() const { return Get(0, 1); }
  void SetHighlight(int on) { Put(1, 1, on != 0); }
  int IsHighlight() const { return Get(1, 1); }
  void SetLowlight(int on) { Put(2, 1, on != 0); }
  int IsLowlight() const { return Get(2, 1); }
  void SetNoShow(int on) { Put(3, 1, on != 0); }
  int IsNoShow() const { return Get(3, 1); }

  friend constexpr bool operator==(const VEXGraphicAttributeSet&, const VEXGraphicAttributeSet&) = default;

private:
  unsigned Get(int from, int bits) const { return _codes >> from & ((1u << bits) - 1); }
  void Put(int from, int bits, unsigned value) {
    const unsigned most = (1u << bits) - 1;
    _codes = (_codes & ~(most << from)) | std::min(value, most) << from;
  }

  std::uint32_t _codes = 0xFD040400, _rgba = 0x000000FF;
};
