#pragma once

#include "VEXMathAxis.h"
#include "VEXPathElement.h"

/// Lets the compass snap to what lies under the mouse while it is dragged. All is in the coordinates of the scene.
class VEXI3DCompassSniff : public VEXClass<VEXI3DCompassSniff, VEXBaseUnknown> {
public:
  virtual HRESULT Start() = 0; // of a drag
  virtual HRESULT SniffLine(VEXPathElement*, const VEXMathDirection*, VEXMathAxis*, void*) = 0;
  virtual HRESULT Reset() = 0;
  virtual HRESULT IsActive(int* flag) = 0; // sets 1, never 0
  /// At each move: the mouse line runs from the origin of the eye in the direction of the sight. Changed gets 1 with an
  /// axis to take.
  virtual HRESULT SniffManipulation(VEXPathElement* under, const VEXMathDirection* sight, const VEXMathAxis* eye,
                                    const int* mode, VEXMathAxis* compass, int* changed, void*) = 0;
  virtual HRESULT End() = 0;
};
using VEXI3DCompassSniff_var = VEXVar<VEXI3DCompassSniff>;
