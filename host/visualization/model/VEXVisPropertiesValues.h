/*
 * Carries colour, opacity, symbol, line type and visibility as one plain value. The setters store
 * without checking ranges, and the getters fill their arguments and report S_OK whatever was set,
 * so a caller can't tell a default from a chosen value.
 */
#pragma once

#include "VEXResult.h"

enum VEXShowAttribut { VEXShown = 0, VEXHidden = 1 };

/// How an object wants to be seen.
class VEXVisPropertiesValues {
public:
  void SetColor(unsigned r, unsigned g, unsigned b, int = 0) { _red = r, _green = g, _blue = b; }
  HRESULT GetColor(unsigned& r, unsigned& g, unsigned& b) const { return r = _red, g = _green, b = _blue, S_OK; }
  void SetOpacity(unsigned opacity) { _opacity = opacity; } // 0 to 254; 255: none of its own
  HRESULT GetOpacity(unsigned& opacity) const { return opacity = _opacity, S_OK; }
  void SetSymbolType(unsigned type) { _symbolType = type; }
  HRESULT GetSymbolType(unsigned& type) const { return type = _symbolType, S_OK; }
  void SetLineType(unsigned type, int = 0) { _lineType = type; }
  HRESULT GetLineType(unsigned& type) const { return type = _lineType, S_OK; }
  void SetShow(VEXShowAttribut show) { _show = show; }
  HRESULT GetShow(VEXShowAttribut& show) const { return show = _show, S_OK; }
  HRESULT GetShowAttr(VEXShowAttribut& show) const { return GetShow(show); }

  // Compares every field, also those of kinds that the caller didn't set.
  friend bool operator==(const VEXVisPropertiesValues&, const VEXVisPropertiesValues&) = default;

private:
  // Until set: black, no opacity of its own, line type 1, shown.
  unsigned _red = 0, _green = 0, _blue = 0, _opacity = 255, _symbolType = 0, _lineType = 1;
  VEXShowAttribut _show = VEXShown;
};
