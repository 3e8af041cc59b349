/*
 * Finds the wire ends of a cut that stop short on the body, sorted by the cutting they come from.
 * SetCuttings marks all cuttings as reaching (1). ComputeReport then tests the wires of the cut
 * against the shells of the body, and AddEnd sets a cutting to 0 and collects its end points for
 * GetExtrapolationNeed. The journal in the data ties a wire to its cutting, so without one no end
 * is recorded.
 */
#include "VEXKyExtrapolationReport.h"

#include "VEXKyBreakServices.h"
#include "VEXTopologicalOperator.h"

HRESULT VEXKyExtrapolationReport::SetInputs(const VEXBody_var& cut, const VEXBody_var& body) {
  _cut = cut;
  _body = body;
  return S_OK;
}

HRESULT VEXKyExtrapolationReport::SetCuttings(const VEXListPtrVEXBody& cuttings) {
  _cuttings = cuttings;
  _ends.assign(cuttings.Size(), std::nullopt);
  _values.RemoveAll();
  for (int i = 1; i <= cuttings.Size(); ++i)
    _values.Append(1);
  return S_OK;
}

HRESULT VEXKyExtrapolationReport::SetData(const VEXTopData* data) {
  _data = data ? *data : VEXTopData();
  return S_OK;
}

HRESULT VEXKyExtrapolationReport::ComputeReport() {
  VEXGeoFactory* factory = _cut ? _cut->GetContainer() : nullptr;
  if (!factory || !_body)
    return E_FAIL;
  VEXTopData context(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  VEXTopologicalOperator tools(factory, &context);
  if (VEXKyBreakServices::GetDimension(_body) == 2 && VEXKyBreakServices::GetDimension(_cut) == 1 &&
      tools.BodyDisconnectable(_body, _cut))
    return E_FAIL;
  for (int i = 1; i <= _cut->GetNumberOfDomains(); ++i) {
    auto* wire = dynamic_cast<VEXWire*>(_cut->GetDomain(i));
    const int cutting = wire ? GetCorrespondingCutting(wire) : 0;
    // A domain that is no wire, or a wire without a cutting, leaves cutting at 0 and the loop
    // never starts.
    for (int k = 1; cutting > 0 && k <= _body->GetNumberOfDomains(); ++k) {
      auto* shell = dynamic_cast<VEXShell*>(_body->GetDomain(k));
      // Both flags begin at 1, so an end counts as short only if the test sets its flag to 0.
      int start = 1, end = 1;
      if (!shell || tools.ShellDisconnectable(shell, wire, start, end))
        continue;
      VEXVertex *first = nullptr, *last = nullptr;
      wire->GetExtremities(first, last);
      if (!start)
        AddEnd(cutting, first);
      if (!end)
        AddEnd(cutting, last);
    }
  }
  return E_FAIL;
}

void VEXKyExtrapolationReport::AddEnd(int cutting, const VEXVertex* end) {
  // The vertex's own place stands unless the journal leads to an older vertex, which is why the
  // answer of the next call can be ignored.
  VEXMathPoint point = end->GetMathPoint();
  GetCorrespondingPosition(end, point);
  // Cuttings count from 1 and so does _values, but _ends counts from 0.
  std::optional<VEXMathSetOfPointsND>& ends = _ends[cutting - 1];
  if (!ends)
    ends.emplace(3);
  ends->AddPoint(point);
  _values[cutting] = 0;
}

HRESULT VEXKyExtrapolationReport::GetExtrapolationNeed(int cutting, VEXMathSetOfPointsND*& points) const {
  points = nullptr;
  if (cutting < 1 || cutting > _cuttings.Size() || !_ends[cutting - 1])
    return E_FAIL;
  points = new VEXMathSetOfPointsND(*_ends[cutting - 1]);
  return S_OK;
}

int VEXKyExtrapolationReport::GetCorrespondingCutting(const VEXDomain* wire) const {
  if (!_data.GetJournal())
    return 0;
  // The first cell with an edge of some cutting among its origins decides.
  for (const VEXCell* cell : wire->Collect(-1)) {
    VEXListPtrVEXGeometry origins;
    _data.GetJournal()->FindFirsts(cell, origins);
    for (int i = 1; i <= _cuttings.Size(); ++i)
      for (const VEXGeometry* origin : origins)
        if (const auto* edge = dynamic_cast<const VEXEdge*>(origin);
            edge && _cuttings[i] && edge->BelongsTo(_cuttings[i]))
          return i;
  }
  return 0;
}

HRESULT VEXKyExtrapolationReport::GetCorrespondingPosition(const VEXVertex* vertex, VEXMathPoint& point) const {
  VEXListPtrVEXGeometry origins;
  if (_data.GetJournal())
    _data.GetJournal()->FindFirsts(vertex, origins);
  for (const VEXGeometry* origin : origins)
    if (const auto* from = dynamic_cast<const VEXVertex*>(origin)) {
      point = from->GetMathPoint();
      return S_OK;
    }
  return E_FAIL;
}
