#pragma once

#include <vector>

#include "VEXGraphicAttributeSet.h"
#include "VEXMathPoint.h"
#include "VEXPixelImage.h"
#include "VEXSharedRow.h"
#include "VEXUnicodeString.h"

class VEXRep;

/// One figure of a drawing.
struct VEXDrawnItem {
  enum Kind { Faces, Polyline, Lines, Markers, Writing, Image };

  int kind = Faces;
  /// From the upper left corner; z = depth. Of a text its position, then two corners of its box; of an image two
  /// corners.
  VEXSharedRow<VEXMathPoint> pixels;
  VEXGraphicAttributeSet attributes;
  std::vector<unsigned> colors; // 0xRRGGBBAA, one a pixel, of faces painted so; of a text those of its box and border
  std::vector<float> along;     // of faces painted with an image: where along it each pixel lies, 0 to 1
  VEXUnicodeString text;
  int background = 0; // of a text: 1 = opaque
  VEXVar<VEXPixelImage> image;
  VEXRep* rep = nullptr;

  bool overScene = false;               // nothing hides it
  bool isFlat = false;                  // in a flat view: it covers what was drawn before
  int symbol = 0;                       // of markers
  float size = 0;                       // of a text, in pixels
  VEXSharedRow<int> corners;            // of faces: three pixels a triangle, from 0
  VEXSharedRow<VEXMathVectorf> normals; // of faces, one a pixel: to the right, up, towards the eye; none: not lit
};
