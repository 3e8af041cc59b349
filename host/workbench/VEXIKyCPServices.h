/*
 * Declares an abstract interface, found by its Id, through which callers read the surface of a
 * face and write a changed grid of points back, with the outcome in an HRESULT.
 */
#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

class VEXBody;
class VEXFace;
class VEXGeoFactory;
class VEXKnotVector;
class VEXMathGridOfPoints;
class VEXSurface;
class VEXTopData;

/// Reads and writes the control points of features, for the control-point grids of the library.
class VEXIKyCPServices : public VEXClass<VEXIKyCPServices, VEXBaseUnknown> {
public:
  static constexpr GUID Id = VEXGuid("{7B03CDDC-5D99-457F-A22B-191FBB5FA1D1}");

  virtual HRESULT GetDeextrapolatedSurface(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXFace*, void*, void*, void*,
                                           VEXSurface*&) = 0; // a new one
  virtual HRESULT ModifySurface(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXFace*, const VEXMathGridOfPoints&,
                                const VEXKnotVector* u, const VEXKnotVector* v, void*, unsigned char* report) = 0;
  // Has to keep its place: without it UpdateDatum would move to another slot of the table of
  // virtual methods.
  virtual HRESULT Unused() = 0;
  virtual HRESULT UpdateDatum(const VEXISpecObject_var&, const VEXBody*, const VEXTopData*) = 0;
};
using VEXIKyCPServices_var = VEXVar<VEXIKyCPServices>;
