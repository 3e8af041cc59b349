#pragma once

#include "VEXClass.h"
#include "VEXKySelManipulatorType.h"
#include "VEXMathPoint.h"

class VEX3DRep;
class VEXMathGridOfPoints;

/// Snaps a point of a component onto a target.
class VEXIKySnapVisu : public VEXClass<VEXIKySnapVisu, VEXBaseUnknown> {
public:
  virtual HRESULT ComputeSnap() = 0;
  virtual HRESULT CreateHighlightSnapRep(VEX3DRep*&) = 0;
  virtual HRESULT CreateSelectSnapRep(VEX3DRep*&) = 0;
  virtual HRESULT FreezeSnapSelection(unsigned char freeze, unsigned char confirm) = 0;
  virtual HRESULT GetSnapMode(unsigned char&) = 0;
  virtual HRESULT SetSnapMode(unsigned char) = 0;
  virtual HRESULT GetManipulatorSelType(VEXKySelManipulatorType&) = 0;
  virtual HRESULT SetManipulatorSelType(VEXKySelManipulatorType) = 0;
  virtual HRESULT GetSelPosition(int& row, int& column) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint*& points, int& count) = 0; // a new array
  virtual HRESULT GetSelPosition(VEXMathGridOfPoints&) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint& first, VEXMathPoint& second) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint&) = 0;
};
using VEXIKySnapVisu_var = VEXVar<VEXIKySnapVisu>;
