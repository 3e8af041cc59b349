#pragma once

#include "VEXBody.h"
#include "VEXISpecObject.h"
#include "VEXTopData.h"

/// Geometry may reach beyond the cell that stands on it, so that the cell can be extended later. This makes a body
/// whose geometry is cut back.
class VEXKyGeomFilter {
public:
  VEXKyGeomFilter(VEXGeoFactory*, VEXTopData*);
  VEXKyGeomFilter(const VEXKyGeomFilter&) = delete;
  VEXKyGeomFilter& operator=(const VEXKyGeomFilter&) = delete;
  virtual ~VEXKyGeomFilter();

  HRESULT SetBody(const VEXBody*, const VEXCell*);  // a null cell: all
  HRESULT SetSpecObject(const VEXISpecObject_var&); // comes before a body
  HRESULT SetIsolateMode(unsigned char);
  HRESULT UseOriginalLimits(unsigned char); // also beyond the cell, as far as the geometry went at first

  virtual HRESULT Run();              // E_FAIL also when nothing is extrapolated
  HRESULT GetFilteredBody(VEXBody*&); // the caller's from then on

  unsigned char IsExtrapolated(const VEXBody*, const VEXCell*, VEXListPtrVEXCell* extrapolated) const;
  /// What the journal of the context knows to come from a geometry.
  HRESULT GetCorrespondingGeometry(const VEXGeometry*, VEXListPtrVEXGeometry&);

private:
  HRESULT DecodeInputData(VEXBody_var&, VEXCell*&) const;
  HRESULT DesextrapolateBody(VEXBody*, VEXCell*, VEXBody*&) const;
  void RemoveUntaken();

  VEXGeoFactory_var _factory;
  VEXTopData* _data;
  unsigned char _isolate = 0, _originalLimits = 0;
  VEXISpecObject_var _feature;
  VEXBody_var _body;
  VEXCell_var _cell;
  VEXBody_var _filtered;
  bool _taken = false;
};
