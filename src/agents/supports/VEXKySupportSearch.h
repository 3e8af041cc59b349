#pragma once

#include "VEXElemAndSuppAcquType.h"
#include "VEXIBRepAccess.h"
#include "VEXSO.h"

class VEXEdgeCurve;

/// Looks for what carries an element among the features it was made from. Who searches says how features hang together.
class VEXKySupportSearch {
public:
  /// What is found goes into the set. Without inputs the geometry itself may stand in for them.
  VEXKySupportSearch(VEXElemAndSuppAcquType type, VEXSO& supports, bool takesGeometry)
      : _type(type), _supports(supports), _takesGeometry(takesGeometry) {}
  virtual ~VEXKySupportSearch() = default;

  virtual void SearchInputs(const VEXISpecObject_var&, int depth);
  bool Carries(const VEXISpecObject_var& feature) const { return GetDimension(feature) == GetWantedDimension(); }
  bool Add(const VEXISpecObject_var&);                // false: it has been removed
  bool AddOrigins(const VEXBaseUnknown_var& element); // of a picked cell; whether there were any
  void KeepRelated(VEXIBRepAccess&);                  // drops supports that have nothing to do with the picked cell

protected:
  virtual VEXListValVEXISpecObject_var GetInputs(const VEXISpecObject_var&) const = 0;
  virtual VEXPathElement_var GetWholePath(const VEXISpecObject_var&) const = 0;
  virtual int GetDimension(const VEXISpecObject_var&) const; // -1 unknown
  virtual bool LeadsOn(const VEXISpecObject_var& input) const {
    return GetDimension(input) == GetWantedDimension() - 1;
  }
  virtual void Offer(const VEXISpecObject_var& /*user*/, const VEXISpecObject_var& support, int /*depth*/) {
    Add(support);
  }

  int GetWantedDimension() const { return _type == VEXCurveOnSurfaces ? 2 : 1; }
  const VEXElemAndSuppAcquType _type;
  VEXSO& _supports;

private:
  void AddGeometry(const VEXISpecObject_var&);
  const bool _takesGeometry;
};

// Cells of a picked element
bool VEXKyLiesOnSurface(const VEXEdgeCurve*);
/// The edges of an element that lie on a surface, each with a reference.
void VEXKyListSupportedCells(VEXPathElement* element, VEXElemAndSuppAcquType, VEXListPtrVEXCell&);
/// The supports that have to do with a cell. The set is made when there is none.
void VEXKyFindSupportsOf(VEXCell*, VEXPathElement* element, VEXSO* supports, VEXSO*& found);
