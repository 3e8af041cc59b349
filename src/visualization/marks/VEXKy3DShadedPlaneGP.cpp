/*
 * Draws a square around the origin of a plane, sized in millimetres of the screen. The frame
 * converts that size anew at each draw, and the outline follows the fill so that it lies on top.
 */
#include "VEXKy3DShadedPlaneGP.h"

#include "VEXKyRectangle.h"
#include "VEXPalette.h"

VEXKy3DShadedPlaneGP::VEXKy3DShadedPlaneGP(const VEXMathPlane& plane, float size, unsigned char filled,
                                           unsigned char outlined, unsigned char)
    : _plane(plane), _size(size), _isFilled(filled != 0), _isOutlined(outlined != 0) {
  _outline.SetColor(VEXPalette::Indigo);
  _outline.SetThickness(1);
}

void VEXKy3DShadedPlaneGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  const float half = _size / 2 * frame.millimetre;
  const VEXKyRectangle square(frame.at, frame.Squeeze(VEXMathVectorf(_plane.GetFirstDirection()) * half),
                              frame.Squeeze(VEXMathVectorf(_plane.GetSecondDirection()) * half));
  if (_isFilled)
    square.Fill(render);
  // If the render refuses the attributes, the outline is left out.
  if (_isOutlined && render.TakeAttributes(_outline))
    square.DrawOutline(render);
}
