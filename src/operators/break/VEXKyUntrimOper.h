#pragma once

#include "VEXBody.h"
#include "VEXTopData.h"

/// Gives a face or a wire back whole, on all of the surface or curve that it lies on. With edges of some loops of a
/// face only these are opened: a hole is filled, an outline goes out to the borders of the surface.
class VEXKyUntrimOper {
public:
  VEXKyUntrimOper(VEXGeoFactory*, VEXTopData*);
  VEXKyUntrimOper(const VEXKyUntrimOper&) = delete;
  VEXKyUntrimOper& operator=(const VEXKyUntrimOper&) = delete;
  virtual ~VEXKyUntrimOper();
  virtual HRESULT Run();

  HRESULT SetBody(const VEXBody*, const VEXListPtrVEXCell&);
  HRESULT GetUntrimmedBody(VEXBody*&);        // the caller's from then on; E_FAIL without one
  int GetErrorCode() const { return _error; } // 1: the body lies on several surfaces or curves
  HRESULT GetSoftwareConfiguration(VEXSoftwareConfiguration*&) const;

private:
  void DropResult();
  HRESULT RunHostOperator();
  HRESULT RunOwnWay(int level);

  VEXGeoFactory_var _factory;
  VEXTopData* _data;
  VEXBody_var _body;
  VEXListPtrVEXCell _cells;
  VEXBody_var _result;
  int _error = 0;
  bool _isTaken = false;
};
