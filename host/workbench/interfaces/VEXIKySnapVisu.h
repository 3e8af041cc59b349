/*
 * Declares the operations of snapping a point: computing the snap, making one rep for the
 * highlight and one for the selection, and freezing the selection, along with a mode that can be
 * read and set. It offers the same selection queries as VEXIKySelManipulator but does not derive
 * from it, so a handle to one interface is no handle to the other. The template forwards each call
 * to the object it wraps.
 */
#pragma once

#include "VEXFillDictionary.h"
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
  // Both parameters are unsigned char, so the order freeze, then confirm, is not checked by the
  // compiler.
  virtual HRESULT FreezeSnapSelection(unsigned char freeze, unsigned char confirm) = 0;
  virtual HRESULT GetSnapMode(unsigned char&) = 0;
  virtual HRESULT SetSnapMode(unsigned char) = 0;
  // From here on the seven signatures equal those of VEXIKySelManipulator, so one class can serve
  // both wrappers with a single set of methods. Changing a signature in only one of the interfaces
  // would end that.
  virtual HRESULT GetManipulatorSelType(VEXKySelManipulatorType&) = 0;
  virtual HRESULT SetManipulatorSelType(VEXKySelManipulatorType) = 0;
  virtual HRESULT GetSelPosition(int& row, int& column) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint*& points, int& count) = 0; // a new array
  virtual HRESULT GetSelPosition(VEXMathGridOfPoints&) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint& first, VEXMathPoint& second) = 0;
  virtual HRESULT GetSelPosition(VEXMathPoint&) = 0;
};
using VEXIKySnapVisu_var = VEXVar<VEXIKySnapVisu>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKySnapVisu : public VEXTIE<VEXIKySnapVisu, Class> {
public:
  using VEXTIE<VEXIKySnapVisu, Class>::VEXTIE;
  HRESULT ComputeSnap() override { return this->Self()->ComputeSnap(); }
  HRESULT CreateHighlightSnapRep(VEX3DRep*& rep) override { return this->Self()->CreateHighlightSnapRep(rep); }
  HRESULT CreateSelectSnapRep(VEX3DRep*& rep) override { return this->Self()->CreateSelectSnapRep(rep); }
  HRESULT FreezeSnapSelection(unsigned char freeze, unsigned char confirm) override {
    return this->Self()->FreezeSnapSelection(freeze, confirm);
  }
  HRESULT GetSnapMode(unsigned char& mode) override { return this->Self()->GetSnapMode(mode); }
  HRESULT SetSnapMode(unsigned char mode) override { return this->Self()->SetSnapMode(mode); }
  HRESULT GetManipulatorSelType(VEXKySelManipulatorType& type) override {
    return this->Self()->GetManipulatorSelType(type);
  }
  HRESULT SetManipulatorSelType(VEXKySelManipulatorType type) override {
    return this->Self()->SetManipulatorSelType(type);
  }
  HRESULT GetSelPosition(int& row, int& column) override { return this->Self()->GetSelPosition(row, column); }
  // As in the other wrapper, only the pointer and the count pass through; the array itself is not
  // copied.
  HRESULT GetSelPosition(VEXMathPoint*& points, int& count) override {
    return this->Self()->GetSelPosition(points, count);
  }
  HRESULT GetSelPosition(VEXMathGridOfPoints& grid) override { return this->Self()->GetSelPosition(grid); }
  HRESULT GetSelPosition(VEXMathPoint& first, VEXMathPoint& second) override {
    return this->Self()->GetSelPosition(first, second);
  }
  HRESULT GetSelPosition(VEXMathPoint& point) override { return this->Self()->GetSelPosition(point); }
  // The forwarding methods are virtual, so making a wrapper needs all thirteen of them compiled: a
  // class that lacks one of the operations fails to compile here, even if nobody calls it.
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKySnapVisu(object); }
};
