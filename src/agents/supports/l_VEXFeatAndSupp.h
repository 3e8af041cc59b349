#pragma once

#include "VEXElemAndSuppAcquType.h"
#include "VEXIBRepAccess.h"
#include "VEXSO.h"

/// What carries the element at the end of a path, looked up once. The path owns it.
class l_VEXFeatAndSupp {
public:
  enum Options : unsigned {
    SearchFeatures = 1, // what the element was made from
    SearchCells = 2,    // the faces round a picked edge
    SearchGeometry = 4, // also of what has no history
    LastAbsorbing = 32  // in a shape body
  };

  l_VEXFeatAndSupp(VEXPathElement* owner, VEXElemAndSuppAcquType, unsigned options);
  l_VEXFeatAndSupp(VEXPathElement* owner, const l_VEXFeatAndSupp&);
  l_VEXFeatAndSupp(const l_VEXFeatAndSupp&) = delete;
  l_VEXFeatAndSupp& operator=(const l_VEXFeatAndSupp&) = delete;
  virtual ~l_VEXFeatAndSupp() = default;

  void GetAllSupports(VEXSO*&); // its own set, with a reference
  void GetCorrespondingSupports(VEXCell*, VEXSO*&, int);
  void GetListOfSupportedCell(VEXListPtrVEXCell&);
  unsigned char HasOneSupport() const { return _supports->GetSize() == 1; }
  unsigned char IsAmbiguous() const { return _supports->GetSize() > 1; }
  unsigned char SetChosenSupport(VEXPathElement*); // the only one from now on

private:
  void Analyse(int depth);
  void AddFaces(VEXIBRepAccess&, const VEXISpecObject_var&);
  VEXPathElement_var ExtractWholePathElement(const VEXBaseUnknown_var& featureOrCell) const;
  void GetLastInverseMainInputForAllSupport();

  VEXPathElement* _owner;
  VEXSO_var _supports;
  unsigned _options;
  VEXElemAndSuppAcquType _type;
};
