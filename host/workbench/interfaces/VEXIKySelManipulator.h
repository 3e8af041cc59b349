#pragma once

#include "VEXClass.h"
#include "VEXKySelManipulatorType.h"
#include "VEXMathPoint.h"

class VEXMathGridOfPoints;

/// Tells agents which points of a component the mouse is on.
class VEXIKySelManipulator : public VEXClass<VEXIKySelManipulator, VEXBaseUnknown> {
public:
  virtual HRESULT GetManipulatorSelType(VEXKySelManipulatorType&) = 0;
  virtual HRESULT SetManipulatorSelType(VEXKySelManipulatorType) = 0;
  virtual HRESULT GetSelPosition(int& row, int& column) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint*& points, int& count) = 0; // a new array
  virtual HRESULT GetSelPosition(VEXMathGridOfPoints&) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint& first, VEXMathPoint& second) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint&) = 0;
};
using VEXIKySelManipulator_var = VEXVar<VEXIKySelManipulator>;
