#pragma once

#include <optional>

#include "VEXKyScreenGP.h"
#include "VEXKyTextPosition.h"
#include "VEXPixelImage.h"
#include "VEXUnicodeString.h"

/// An image at a point of the model, as large on the screen as it has pixels. It may be pushed aside by millimetres of
/// the screen, then with an arrow back to its point on demand, and have a caption of several lines.
class VEXKy3DPixelImageGP : public VEXKyScreenGP {
public:
  VEXKy3DPixelImageGP(const VEXMathPoint& location, const VEXPixelImage* image, int toTheRight, int upwards) {
    Modify(location, image, toTheRight, upwards);
  }
  VEXKy3DPixelImageGP(const VEXMathPoint& location, const VEXPixelImage* image, const VEXMathDirection* way,
                      int length) {
    Modify(location, image, way, length);
  }

  void Modify(const VEXMathPoint& location, const VEXPixelImage*, int toTheRight, int upwards);
  /// Pushed along a direction of the model, as seen; null leaves the millimetres to the right and upwards.
  void Modify(const VEXMathPoint& location, const VEXPixelImage*, const VEXMathDirection* way, int length);
  void SetText(const VEXString& catalogue, const VEXString& key, VEXKyTextPosition, int background);
  void SetText(const VEXUnicodeString&, VEXKyTextPosition, int background); // lines end with a line feed
  void ShowArrow(unsigned char show) { _hasArrow = show != 0; }
  void GetLocation(VEXMathPoint& location) const { location = _location; }
  /// How far from its point something of it can be hit, in millimetres.
  float GetReach() const;

  void ImmediateDraw(VEXRender&, const VEXViewpoint*, const VEXViewport*) override;

protected:
  VEXMathPointf GetAnchor() const override { return VEXMathPointf(_location); }
  void DrawFigure(VEXRender&, const VEXKyScreenFrame&) override;

private:
  void Take(const VEXMathPoint& location, const VEXPixelImage*);
  VEXMathVector2Df GetHalfZone() const; // that can be hit, in millimetres
  VEXMathVector2Df FindOffset(const VEXKyScreenFrame&) const;
  void DrawZone(VEXRender&, const VEXKyScreenFrame&, const VEXMathVector2Df& offset) const;
  void DrawCaption(VEXRender&, const VEXKyScreenFrame&, const VEXMathVector2Df& offset) const;

  VEXMathPoint _location;
  VEXVar<VEXPixelImage> _image;
  std::optional<VEXMathDirection> _way; // none: the shift counts
  int _length = 0;
  VEXMathVector2Df _shift;
  bool _hasArrow = false;
  VEXUnicodeString _text;
  VEXKyTextPosition _textPosition = VEXKyBelowCentre;
  int _textBackground = 0;
};
