#pragma once

#include <vector>

#include "VEXGraphicAttributeSet.h"
#include "VEXMathPoint.h"
#include "VEXUnicodeString.h"

class VEXRep;

/// One figure of a drawing.
struct VEXDrawnItem {
  enum Kind { Faces, Polyline, Lines, Markers, Writing };

  int kind = Faces;
  std::vector<VEXMathPoint>
      pixels; // from the upper left corner; z = depth. Of a text its position, then two corners of its box
  VEXGraphicAttributeSet attributes;
  VEXUnicodeString text;
  int background = 0; // of a text: 1 = opaque
  VEXRep* rep = nullptr;

  bool overScene = false;              // nothing hides it
  int symbol = 0;                      // of markers
  float size = 0;                      // of a text, in pixels
  std::vector<int> corners;            // of faces: three pixels a triangle, from 0
  std::vector<VEXMathVectorf> normals; // of faces, one a pixel: to the right, up, towards the eye
};
