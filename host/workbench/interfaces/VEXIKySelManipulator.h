/*
 * Declares how a selected position is reported in five forms: row and column, a new array with its
 * count, a grid, a pair of points or a single point. A selection type can be read and set beside
 * them. The template forwards each call to the object it wraps.
 */
#pragma once

#include "VEXFillDictionary.h"
#include "VEXKySelManipulatorType.h"
#include "VEXMathPoint.h"

class VEXMathGridOfPoints;

/// Tells agents which points of a component the mouse is on.
class VEXIKySelManipulator : public VEXClass<VEXIKySelManipulator, VEXBaseUnknown> {
public:
  virtual HRESULT GetManipulatorSelType(VEXKySelManipulatorType&) = 0;
  virtual HRESULT SetManipulatorSelType(VEXKySelManipulatorType) = 0;
  // The argument types alone choose the form: two int variables get row and column, two points get
  // the pair, and a point pointer with an int gets the array.
  virtual HRESULT GetSelPosition(int& row, int& column) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint*& points, int& count) = 0; // a new array
  virtual HRESULT GetSelPosition(VEXMathGridOfPoints&) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint& first, VEXMathPoint& second) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint&) = 0;
};
using VEXIKySelManipulator_var = VEXVar<VEXIKySelManipulator>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKySelManipulator : public VEXTIE<VEXIKySelManipulator, Class> {
public:
  using VEXTIE<VEXIKySelManipulator, Class>::VEXTIE;
  HRESULT GetManipulatorSelType(VEXKySelManipulatorType& type) override {
    return this->Self()->GetManipulatorSelType(type);
  }
  HRESULT SetManipulatorSelType(VEXKySelManipulatorType type) override {
    return this->Self()->SetManipulatorSelType(type);
  }
  HRESULT GetSelPosition(int& row, int& column) override { return this->Self()->GetSelPosition(row, column); }
  // The array goes from the wrapped object straight to the caller, who then has to free it.
  HRESULT GetSelPosition(VEXMathPoint*& points, int& count) override {
    return this->Self()->GetSelPosition(points, count);
  }
  HRESULT GetSelPosition(VEXMathGridOfPoints& grid) override { return this->Self()->GetSelPosition(grid); }
  HRESULT GetSelPosition(VEXMathPoint& first, VEXMathPoint& second) override {
    return this->Self()->GetSelPosition(first, second);
  }
  HRESULT GetSelPosition(VEXMathPoint& point) override { return this->Self()->GetSelPosition(point); }
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKySelManipulator(object); }
};
