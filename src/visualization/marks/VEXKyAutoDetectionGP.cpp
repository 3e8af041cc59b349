/*
 * Draws the feedback for a detected point. The Modify calls store positions, status and circle
 * flag, and DrawFigure picks line, circle and marker from these and the acquisition type.
 */
#include "VEXKyAutoDetectionGP.h"

#include "VEXSymbolType.h"

// Leaves the status and the circle flag as they were.
void VEXKyAutoDetectionGP::Modify(const VEXMathPoint& pointer, const VEXMathPoint& found) {
  _pointer = VEXMathPointf(pointer);
  _found = VEXMathPointf(found);
}

void VEXKyAutoDetectionGP::Modify(const VEXMathPoint& pointer, const VEXMathPoint& found, int status) {
  Modify(pointer, found);
  _status = status;
  _hasCircle = false;
}

void VEXKyAutoDetectionGP::Modify(const VEXMathPoint& found, unsigned char withCircle) {
  _found = VEXMathPointf(found);
  // This status suppresses the line, so the old pointer position does not show.
  _status = Direct;
  _hasCircle = withCircle != 0;
}

void VEXKyAutoDetectionGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  if (_status != Direct) {
    const VEXMathPointf line[] = {_found, _pointer};
    render.DrawLines(&line[0].x, 2);
  }
  if (_type != VEXKyAutoDetectPoint)
    return;
  // On a vertex or border without the flag, both circle and marker appear.
  if (_status == OnVertex || _status == OnBorder || (_status == Direct && _hasCircle))
    frame.DrawCircle(render, 5);
  if (!_hasCircle)
    render.DrawMarkers(&_found.x, 1, VEXSymbolDetectedPoint);
}
