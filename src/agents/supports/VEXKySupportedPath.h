#pragma once

#include <memory>

#include "l_VEXFeatAndSupp.h"

/// What paths of elements with their supports have in common.
class VEXKySupportedPath {
public:
  HRESULT GetAllSupports(VEXSO*&);                     // the path's own set, with a reference
  HRESULT GetCorrespondingSupports(VEXCell*, VEXSO*&); // those that a cell lies on; the set is made when null
  HRESULT GetListOfSupportedCell(VEXListPtrVEXCell&);  // each with a reference
  HRESULT GetSupportPath(VEXPathElement*& support);    // of a sole one, with a reference
  HRESULT SetChosenSupport(VEXPathElement* support);   // the only one from now on
  unsigned char HasOneSupport() const { return _supports->HasOneSupport(); }
  HRESULT HasOneSupport(unsigned char& one) const { return one = HasOneSupport(), S_OK; }
  unsigned char IsAmbiguous() const { return _supports->IsAmbiguous(); }
  HRESULT IsAmbiguous(unsigned char& ambiguous) const { return ambiguous = IsAmbiguous(), S_OK; }

protected:
  VEXKySupportedPath(VEXPathElement* self, VEXElemAndSuppAcquType type, unsigned options)
      : _supports(std::make_unique<l_VEXFeatAndSupp>(self, type, options)) {}
  VEXKySupportedPath(VEXPathElement* self, const VEXKySupportedPath& other)
      : _supports(std::make_unique<l_VEXFeatAndSupp>(self, *other._supports)) {}
  ~VEXKySupportedPath() = default;

private:
  std::unique_ptr<l_VEXFeatAndSupp> _supports;
};
