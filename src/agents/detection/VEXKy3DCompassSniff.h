#pragma once

#include <optional>

#include "VEXI3DCompassSniff.h"
#include "VEXKySniffer.h"

/// While a hand drags the compass over an element, it stops level with the point found there, turns towards it or aims
/// at it. What the host gives and gets is in the scene, all else in the edited part.
class VEXKy3DCompassSniff : public VEXClass<VEXKy3DCompassSniff, VEXI3DCompassSniff, VEXBaseUnknown> {
public:
  static constexpr const char* Extends = "VEXKyDRQ_Move";

  HRESULT Start() override { return S_OK; }
  HRESULT SniffLine(VEXPathElement*, const VEXMathDirection*, VEXMathAxis*, void*) override;
  HRESULT Reset() override;
  HRESULT IsActive(int* flag) override;
  HRESULT SniffManipulation(VEXPathElement* under, const VEXMathDirection* sight, const VEXMathAxis* eye,
                            const int* mode, VEXMathAxis* compass, int* changed, void*) override;
  HRESULT End() override { return Reset(); }

private:
  bool FindFactory();
  VEXGeometry* MakeSupport(int mode, const VEXMathAxis& compass) const;
  /// Where the compass goes, with the figure that says why; none when it stays.
  std::optional<VEXMathAxis> Place(int mode, const VEXMathAxis& compass, VEX3DBagRep& figure);
  std::optional<VEXMathAxis> Orient(const VEXMathAxis& compass, VEX3DBagRep& figure);

  VEXGeoFactory_var _factory;
  std::optional<VEXKySniffer> _sniffer;
  bool _snaps = false, _isAsked = false; // by the user's setting, by the compass
};
