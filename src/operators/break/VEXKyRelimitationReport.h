#pragma once

#include "VEXBody.h"
#include "VEXKyReport.h"

/// Some pieces of a body could not get a geometry that ends with them. The report has the pieces as they were before,
/// and removes them at its end when it knows their factory. It may outlive the part.
class VEXKyRelimitationReport : public VEXClass<VEXKyRelimitationReport, VEXKyReport> {
public:
  VEXKyRelimitationReport() = default;
  VEXKyRelimitationReport(const VEXKyRelimitationReport&); // without the factory: it removes nothing
  VEXKyRelimitationReport& operator=(const VEXKyRelimitationReport&);
  ~VEXKyRelimitationReport() override;

  HRESULT SetInputs(const VEXBody*); // one more
  HRESULT SetRelimitInputs(const VEXListPtrVEXBody& pieces);
  void HandOutAll() { _handsOutAll = true; } // none of the pieces has got a geometry of its own
  HRESULT SetData(const VEXTopData*, const VEXGeoFactory*);
  HRESULT ComputeReport() override; // always E_FAIL
  /// Adds the pieces; unless all are asked for, without the plain ones: an edge, a face of four sides.
  HRESULT GetRelimitBody(VEXListPtrVEXBody&) const;

private:
  void RemovePieces();

  VEXListValVEXBody_var _inputs, _pieces;
  bool _handsOutAll = false;
  VEXTopData _data;
  VEXGeoFactory_var _factory;
};
