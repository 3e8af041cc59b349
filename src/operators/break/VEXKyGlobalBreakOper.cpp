/*
 * Keeps the settings of the break operator and hands out its results, with the rules of who owns
 * them. SetElementsToBreak makes one empty result for each body, and the getters mark a result as
 * taken when they give out its bodies. Bodies not marked are removed from the factory by
 * DropUntakenResults. Records of pieces stay with the operator, whoever has seen them.
 */
#include <algorithm>

#include "VEXKyGlobalBreakOperImpl.h"

VEXKyGlobalBreakOperImpl::~VEXKyGlobalBreakOperImpl() { DropUntakenResults(); }

void VEXKyGlobalBreakOperImpl::DropUntakenResults() {
  for (Result& result : _results) {
    if (!result.isTaken)
      for (VEXBody* body : result.bodies)
        _factory->Remove(body, 1, GetTopData()->GetJournal());
    // The emptied entry makes a second call harmless, and taken bodies are merely forgotten.
    result = {};
  }
}

void VEXKyGlobalBreakOperImpl::Note(Diagnostic problem) {
  // The first problem stays; later ones don't replace it.
  if (_diagnostic == NoProblem)
    _diagnostic = problem;
}

/// A body that was divided after all.
void VEXKyGlobalBreakOperImpl::ForgetShortCuts() {
  if (_diagnostic == CutTooShort || _diagnostic == NotExtended)
    _diagnostic = NoProblem;
}

HRESULT VEXKyGlobalBreakOperImpl::SetCuttingElements(const VEXListPtrVEXBody& cuttings) {
  _heldCuttings.assign(cuttings.begin(), cuttings.end());
  return Set(_cuttings, cuttings);
}

HRESULT VEXKyGlobalBreakOperImpl::SetElementsToBreak(const VEXListPtrVEXBody& bodies) {
  // Has to come before the new assignment, which would otherwise lose track of bodies that nobody
  // took.
  DropUntakenResults();
  _heldBodies.assign(bodies.begin(), bodies.end());
  _bodies = bodies;
  _results.assign(bodies.Size(), {});
  _madePieces.clear();
  return S_OK;
}

HRESULT VEXKyGlobalBreakOperImpl::SetDirection(const VEXMathDirection* direction) {
  // Keeps a copy, so the caller's direction may go; null clears it.
  _direction = direction ? std::optional(*direction) : std::nullopt;
  return S_OK;
}

HRESULT VEXKyGlobalBreakOperImpl::SetOrders(int u, int v) {
  _orderU = u;
  _orderV = v;
  return S_OK;
}

HRESULT VEXKyGlobalBreakOperImpl::SetExtrapolationSides(const VEXRawCollint& bodies, const VEXRawCollint& cuttings) {
  _bodySides = bodies;
  _cuttingSides = cuttings;
  return S_OK;
}

/// Records may come back that the operator has already.
HRESULT VEXKyGlobalBreakOperImpl::SetPiecesToKeep(const VEXListPtrVEXPieceToKeep& pieces) {
  // A record that comes back is released by its old holder, or clear would delete it while the new
  // list still uses it. One that doesn't come back is deleted by clear, so the results must let go
  // of it first.
  for (std::unique_ptr<VEXPieceToKeep>& old : _piecesToKeep)
    if (pieces.Locate(old.get()))
      static_cast<void>(old.release());
    else
      for (Result& result : _results)
        result.pieces.RemoveValue(old.get());
  _piecesToKeep.clear();
  VEXListPtrVEXPieceToKeep once = pieces;
  // A record given twice would otherwise get two owners and be deleted twice.
  once.RemoveDuplicates();
  for (VEXPieceToKeep* piece : once)
    _piecesToKeep.emplace_back(piece);
  // Records made by the operator itself change owner here when they are handed back in, and leave
  // an empty holder behind.
  for (std::unique_ptr<VEXPieceToKeep>& made : _madePieces)
    if (once.Locate(made.get()))
      static_cast<void>(made.release());
  return S_OK;
}

VEXKyGlobalBreakOperImpl::Result* VEXKyGlobalBreakOperImpl::Find(int body) {
  // With two bodies, 1 and 2 give entries 0 and 1, while 0 and 3 give null.
  return body >= 1 && body <= static_cast<int>(_results.size()) ? &_results[body - 1] : nullptr;
}

HRESULT VEXKyGlobalBreakOperImpl::GetResultsAndPieces(VEXListPtrVEXBody& bodies, VEXListPtrVEXPieceToKeep& pieces) {
  for (Result& result : _results) {
    bodies.Append(result.bodies);
    pieces.Append(result.pieces);
    result.isTaken = true;
  }
  // Fails only when there are no bodies to break; a body without results is no failure.
  return _results.empty() ? E_FAIL : S_OK;
}

HRESULT VEXKyGlobalBreakOperImpl::GetResults(VEXListPtrVEXBody& bodies) {
  VEXListPtrVEXPieceToKeep pieces;
  return GetResultsAndPieces(bodies, pieces);
}

HRESULT VEXKyGlobalBreakOperImpl::GetResultAndPieces(int body, VEXListPtrVEXBody& bodies,
                                                     VEXListPtrVEXPieceToKeep& pieces) {
  Result* result = Find(body);
  if (!result)
    return E_FAIL;
  bodies = result->bodies;
  pieces = result->pieces;
  result->isTaken = true;
  return S_OK;
}

HRESULT VEXKyGlobalBreakOperImpl::GetResult(int body, VEXListPtrVEXBody& bodies) {
  VEXListPtrVEXPieceToKeep pieces;
  return GetResultAndPieces(body, bodies, pieces);
}

HRESULT VEXKyGlobalBreakOperImpl::GetReport(int body, VEXBaseUnknown*& report) {
  report = nullptr;
  if (body < 1 || body > static_cast<int>(_reports.size()))
    return E_FAIL;
  // The temporary handle takes a reference of its own and passes it to the caller, so the one in
  // _reports stays.
  report = VEXBaseUnknown_var(_reports[body - 1]).Give();
  return S_OK;
}

HRESULT VEXKyGlobalBreakOperImpl::GetMaxDeviation(double& distance, VEXMathPoint& place) {
  distance = _greatest.distance;
  place = _greatest.place;
  return S_OK;
}

HRESULT VEXKyGlobalBreakOperImpl::GetRelimitationDeviation(double& distance, VEXMathPoint& place) {
  distance = _ofRelimitation.distance;
  place = _ofRelimitation.place;
  return S_OK;
}

VEXKyGlobalBreakOper* VEXCreateTopKyGlobalBreakOp(VEXGeoFactory* factory, VEXTopData* data) {
  return factory && data ? new VEXKyGlobalBreakOperImpl(factory, data) : nullptr;
}
