/*
 * Draws the shaft as a line of the model and the head as a filled triangle in the plane of the
 * screen.
 */
#include "VEXKy3DArrowGP.h"

#include "VEX3DFaceGP.h"
#include "VEXGeoFactory.h"
#include "VEXKyDocumentServices.h"
#include "VEXRender.h"

void VEXKy3DArrowGP::DrawFigure(VEXRender& render, const VEXKyScreenFrame& frame) {
  if (render.IsPicking())
    return;
  // The part gives the tolerance, so without one nothing is drawn; a shorter way has no usable
  // direction.
  const auto part = GetCurrentGeoFactory();
  const VEXMathVectorf way = _end - _start;
  if (!part || way.Norm() <= part->GetToleranceObject().GetLengthTolerance())
    return;
  const VEXMathPointf shaft[] = {_start, _end};
  render.DrawLines(&shaft[0].x, 2);

  constexpr float length = 4, halfWidth = 2; // millimetres
  const VEXMathVector2Df back = -frame.GetSeenStretched(VEXMathDirectionf(way));
  // Back turned by a quarter: (-1, 0) gives (0, -1). It is normalised by itself, so the width
  // doesn't depend on the length of back.
  VEXMathVector2Df across(-back.y, back.x);
  across.Normalize();
  const VEXMathPointf head[] = {_end, frame.GetPoint(back * length + across * halfWidth),
                                frame.GetPoint(back * length - across * halfWidth)};
  // Offsets into the coordinates, three for a point.
  const int triangle[] = {0, 3, 6};
  const VEXMathVectorf towardsEye = -frame.sight;
  VEX3DPlanarFaceGP face(&head[0].x, 9, &towardsEye.x, 3, triangle, 1);
  render.DrawPrimitive(&face);
}
