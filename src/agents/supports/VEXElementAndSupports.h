#pragma once

#include "VEXIBRepAccess.h"
#include "VEXSO.h"

/// What is looked at: a point, which curves carry, or a curve, which surfaces carry.
enum VEXElementSupportAcqDim : unsigned { VEXCurvesOfPoint = 0, VEXSurfacesOfCurve = 1 };

/// An element and what carries it, looked up when first asked for.
class VEXElementAndSupports : public VEXClass<VEXElementAndSupports, VEXBaseUnknown> {
public:
  /// In datum mode the geometry of what has no history counts as well.
  VEXElementAndSupports(VEXPathElement* element, VEXElementSupportAcqDim, unsigned char datumMode);
  VEXElementAndSupports(const VEXElementAndSupports&);
  VEXElementAndSupports& operator=(const VEXElementAndSupports&);

  void SetAnalysedElement(VEXPathElement*);
  void GetAllSupports(VEXSO*&); // its own set, with a reference
  void GetCorrespondingSupports(VEXCell*, VEXSO*&, int);
  void GetListOfSupportedCell(VEXListPtrVEXCell&); // each with a reference
  unsigned char HasOneSupport();
  unsigned char IsAmbiguous();
  unsigned char SetChoosenSupport(VEXPathElement*); // the only one until another element is looked at

private:
  void Analyse(int depth);
  void AnalyseWhenNeeded();

  VEXPathElement_var _element;
  VEXElementSupportAcqDim _dimension;
  unsigned char _datumMode;
  bool _isAnalysed = false;
  VEXSO_var _supports = VEXSO_var::Take(new VEXSO);
};
using VEXListPtrVEXElementAndSupports = VEXListPtr<VEXElementAndSupports>;
