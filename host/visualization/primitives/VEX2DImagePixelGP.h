#pragma once

#include "VEXGraphicPrimitive.h"
#include "VEXPixelImage.h"
#include "VEXRender.h"

/// An image in a flat view, from its lower left corner.
class VEX2DImagePixelGP : public VEXClass<VEX2DImagePixelGP, VEXGraphicPrimitive> {
public:
  VEX2DImagePixelGP(const VEXMathPoint2Df& corner, VEXPixelImage* image, int = 3, int = 0, int = 0, int = 0)
      : _corner(corner.x, corner.y, 0), _image(image) {}
  void SetMode(int mode) { _mode = mode; } // 0: it grows with the view; 1: it keeps its size on the screen
  VEXPixelImage* GetImage() const { return _image; }

protected:
  void DrawOn(VEXRender& render) override { render.DrawImageAt(&_corner.x, _image, _mode == 0); }

private:
  VEXMathPointf _corner;
  VEXVar<VEXPixelImage> _image;
  int _mode = 0;
};
