#pragma once

#include "VEXBody.h"
#include "VEXISpecObject.h"
#include "VEXMathGridOfPoints.h"

/// Writes control points into the geometry of features.
class VEXIKyCPServices : public VEXClass<VEXIKyCPServices, VEXBaseUnknown> {
public:
  static constexpr GUID Id = VEXGuid("{7B03CDDC-5D99-457F-A22B-191FBB5FA1D1}");

  /// A new surface on the limits that the face's own had before it was extrapolated.
  virtual HRESULT GetDeextrapolatedSurface(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXFace*, void*, void*, void*,
                                           VEXSurface*& out) = 0;
  /// With report 1 host errors pass to the caller, who shows them; else they are mere failures.
  virtual HRESULT ModifySurface(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXFace*, const VEXMathGridOfPoints&,
                                const VEXKnotVector* u, const VEXKnotVector* v, void*, unsigned char* report) = 0;
  virtual HRESULT Unused() = 0;
  virtual HRESULT UpdateDatum(const VEXISpecObject_var&, const VEXBody*,
                              const VEXTopData*) = 0; // no body: written in place
};
using VEXIKyCPServices_var = VEXVar<VEXIKyCPServices>;
inline constexpr const GUID& IID_VEXIKyCPServices = VEXIKyCPServices::Id;
