#pragma once

#include <optional>

#include "VEXBody.h"
#include "VEXKyReport.h"
#include "VEXMathSetOfPointsND.h"

/// Which cutting elements reach far enough to divide a surface, and where the others stop short.
class VEXKyExtrapolationReport : public VEXClass<VEXKyExtrapolationReport, VEXKyReport> {
public:
  HRESULT SetInputs(const VEXBody_var& cut, const VEXBody_var& body); // the cut lies on the body
  HRESULT SetCuttings(const VEXListPtrVEXBody&);                      // all reach far enough until computed
  HRESULT SetData(const VEXTopData*);                                 // its journal leads from the cuttings to the cut
  HRESULT ComputeReport() override;                                   // always E_FAIL
  HRESULT GetExtrapolationNeed(int cutting, VEXMathSetOfPointsND*&) const; // a new set, the caller's

protected:
  int GetCorrespondingCutting(const VEXDomain* wire) const; // 0 when none
  HRESULT GetCorrespondingPosition(const VEXVertex*, VEXMathPoint&) const;

private:
  void AddEnd(int cutting, const VEXVertex*);

  VEXListPtrVEXBody _cuttings;
  VEXBody_var _cut, _body;
  VEXTopData _data;
  std::vector<std::optional<VEXMathSetOfPointsND>> _ends; // for each cutting
};
