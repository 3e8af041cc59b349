/*
 * Keeps a record for each body added and the finders that have found connections, and updates both
 * as bodies come and go. A new body gets its record first, is then compared with other bodies, and
 * last searched for connections among its own cells. The vector of finders owns them while the
 * records hold plain pointers, so removing a finder also takes it out of the records. When a
 * search fails, the new record goes again with its finders.
 */
#include "VEXKyConnectionTopologyManager.h"

#include <algorithm>

#include "VEXKyCrvConnectionOper.h"
#include "VEXKyErrorManager.h"
#include "VEXKySurCrvConnectionOper.h"
#include "VEXKySurfConnectionOper.h"
#include "VEXMsgCatalog.h"
#include "VEXScopeExit.h"
#include "VEXXHContext.h"

VEXKyConnectionTopologyManager::VEXKyConnectionTopologyManager(VEXGeoFactory*, VEXDocument*, VEXTopData* data)
    : _data(data) {}
VEXKyConnectionTopologyManager::~VEXKyConnectionTopologyManager() = default;

// Records

VEXKyNeighbors* VEXKyConnectionTopologyManager::GetRecord(int position) const {
  // Positions run from 1, so position 2 reads _records[1]. Callers pass unchecked positions, such
  // as the 0 of LocateBody for an absent body, and test for null.
  return position >= 1 && position <= GetNumberOfElements() ? _records[static_cast<std::size_t>(position - 1)].get()
                                                            : nullptr;
}

void VEXKyConnectionTopologyManager::GetBody(int position, VEXBody*& body) const {
  if (const VEXKyNeighbors* record = GetRecord(position))
    record->GetMainBody(body);
}

int VEXKyConnectionTopologyManager::LocateBody(VEXBody* body) const {
  for (int i = 1; body && i <= GetNumberOfElements(); ++i) {
    VEXBody* kept = nullptr;
    GetBody(i, kept);
    if (kept == body)
      return i;
  }
  return 0;
}

// With two bodies the counter goes 1, 2, 3, 1. At 3 the caller's pointer stays as it was, so it
// has to be cleared before each call to notice the end.
void VEXKyConnectionTopologyManager::GetNextElement(VEXBody*& body) {
  GetBody(_nextElement, body);
  _nextElement = _nextElement <= GetNumberOfElements() ? _nextElement + 1 : 1;
}

VEXKyConnectionOper* VEXKyConnectionTopologyManager::GetNextPairRelatedToElement(int position) {
  VEXKyNeighbors* record = GetRecord(position);
  return record ? record->GetNextPair() : nullptr;
}

void VEXKyConnectionTopologyManager::InitInternalCounter(int position) {
  if (VEXKyNeighbors* record = GetRecord(position))
    record->InitCounter();
}

// Takes positions from 1 to one past the last. The records are held by pointer, so the one
// returned stays valid when the vector grows or shifts.
VEXKyNeighbors* VEXKyConnectionTopologyManager::AddRecord(VEXBody* body, int position) {
  return _records.insert(_records.begin() + position - 1, std::make_unique<VEXKyNeighbors>(body))->get();
}

// Each finder leaves the neighbours' records as well, else these would keep pointers to destroyed
// finders. The loop ends because RemoveFinder also shortens the list of this record.
void VEXKyConnectionTopologyManager::RemoveRecord(VEXKyNeighbors* record) {
  while (VEXKyConnectionOper* finder = record->GetLastPair())
    RemoveFinder(finder);
  std::erase_if(_records, [record](const auto& each) { return each.get() == record; });
}

// Finders

VEXKyConnectionOper* VEXKyConnectionTopologyManager::GetConnectionOper(int position) const {
  return position >= 1 && position <= GetNumberOfPairs() ? _finders[static_cast<std::size_t>(position - 1)].get()
                                                         : nullptr;
}

void VEXKyConnectionTopologyManager::RemoveFinder(VEXKyConnectionOper* finder) {
  for (const auto& record : _records)
    record->RemovePair(finder);
  std::erase_if(_finders, [finder](const Finder& each) { return each.get() == finder; });
}

HRESULT VEXKyConnectionTopologyManager::RemoveConnectionOper(int position, VEXKyConnectionOper*& finder) {
  if (_finders.empty() || !finder || !GetRecord(position))
    return E_FAIL;
  RemoveFinder(finder);
  finder = nullptr;
  return S_OK;
}

void VEXKyConnectionTopologyManager::Clean() {
  _finders.clear();
  _records.clear();
}

int VEXKyConnectionTopologyManager::GetNumberOfAnalyses() const {
  int number = 0;
  for (const Finder& finder : _finders) {
    if (const auto* curves = dynamic_cast<VEXKyCrvConnectionOper*>(finder.get()))
      for (VEXKyPairOfVertices* pair = nullptr; curves->GetNextPairOfVertices(pair);)
        ++number;
    else if (const auto* surfaces = dynamic_cast<VEXKySurfConnectionOper*>(finder.get()))
      for (VEXKyPairOfCurves* pair = nullptr; surfaces->GetNextPairOfCurves(pair);)
        ++number;
    else if (const auto* both = dynamic_cast<VEXKySurCrvConnectionOper*>(finder.get())) {
      VEXEdge* edge = nullptr;
      for (VEXFace* face = nullptr; both->GetNextPair(face, edge);)
        ++number;
    }
  }
  return number;
}

// Bodies that come and go

/// Whether it has the dimension that the connections are between.
bool VEXKyConnectionTopologyManager::IsComparable(const VEXBody* body) const {
  // A dimension of 1 or 2 is compared with that of the first domain, so a body without domains
  // fails; 0 and 3 let every body through.
  const VEXDomain* first = body->GetDomain(1);
  return _dimension == 0 || _dimension == 3 || (first && first->GetDimension() == _dimension);
}

bool VEXKyConnectionTopologyManager::Keep(Finder finder, VEXKyNeighbors* record, VEXKyNeighbors* other) {
  if (!finder)
    return false;
  record->AddPair(finder.get());
  if (other)
    other->AddPair(finder.get());
  _finders.push_back(std::move(finder));
  return true;
}

bool VEXKyConnectionTopologyManager::ConnectWithOthers(VEXBody* body, VEXKyNeighbors* record) {
  bool isConnected = false;
  for (std::size_t i = 0; i < _records.size() && IsComparable(body); ++i) {
    VEXBody* other = nullptr;
    _records[i]->GetMainBody(other);
    if (other && other != body)
      isConnected |= Keep(FindBetween(other, body), record, _records[i].get());
  }
  return isConnected;
}

bool VEXKyConnectionTopologyManager::ConnectWithin(VEXBody* body, VEXKyNeighbors* record) {
  // The finders read _dimension, so it is set before the search. If the search throws, the guard
  // puts the old value back; if it succeeds, the local has taken the new value by then. A first
  // surface thus turns 0 into 2, and wires are no longer compared afterwards.
  short dimension = _dimension;
  const VEXScopeExit orElse([&] { _dimension = dimension; }); // a body that can't be analysed tells none
  if (const VEXDomain* first = body->GetDomain(1);
      _dimension == 0 && first && (first->GetDimension() == 1 || first->GetDimension() == 2)) // not that of a solid
    _dimension = first->GetDimension();
  VEXListPtrVEXCell bounding, inner;
  // For surfaces these are the free edges and, after the removal below, the inner ones; for wires
  // the same with vertices. A solid while the dimension is 0, or a dimension of 3, leaves both
  // lists empty.
  if (_dimension == 1 || _dimension == 2) {
    VEXTopBodyTools::GetDomainBoundingCells(body, _dimension - 1, bounding);
    body->GetAllCells(inner, _dimension - 1);
    for (VEXCell* cell : bounding)
      inner.RemoveValue(cell);
  }
  // Collected first and kept only after both searches, so a failure leaves none of them behind.
  std::vector<Finder> found;
  if (_analysis != VEXKyCCKNoInnerConnections)
    FindInside(body, inner, found);
  if (_analysis != VEXKyCCKNoOuterConnections)
    FindOutside(body, bounding, found);
  dimension = _dimension;
  for (Finder& finder : found)
    Keep(std::move(finder), record);
  return !found.empty();
}

namespace {

void ShowFailure() {
  constexpr const char* catalogue = "VEXKyConnectionTopologyManager";
  const VEXUnicodeString text =
      VEXMsgCatalog::BuildMessage(catalogue, "VEXKyConnectionTopologyManager.ConnectionAnalysisFailureError");
  const VEXKyErrorManager shown(text, MessageType::Error);
}

} // namespace

int VEXKyConnectionTopologyManager::AddBody(VEXBody* body) {
  if (!body)
    return 0;
  // Read before the record is added, since the list is never empty afterwards.
  bool isConnected = _records.empty();
  VEXKyNeighbors* record = AddRecord(body, GetNumberOfElements() + 1);
  // Unkept before the error is passed on or shown
  const auto forget = [&](const VEXError&) { RemoveRecord(record); };
  try {
    isConnected |= ConnectWithOthers(body, record);
  } catch (const VEXError& error) {
    forget(error);
    throw;
  }
  // A failure here is shown and gives 0, whereas one in the comparison with other bodies is thrown
  // to the caller.
  if (VEXXHContext::Run([&] { isConnected |= ConnectWithin(body, record); }, forget))
    return isConnected;
  ShowFailure();
  return 0;
}

unsigned char VEXKyConnectionTopologyManager::InsertBody(VEXBody* body, int position) {
  if (!body || !GetRecord(position))
    return 0;
  VEXKyNeighbors* record = AddRecord(body, position);
  try {
    const bool hasNeighbors = ConnectWithOthers(body, record);
    // ConnectWithin stands first because || would skip it for a body that already has neighbours.
    return ConnectWithin(body, record) || hasNeighbors;
  } catch (const VEXError&) {
    RemoveRecord(record);
    throw;
  }
}

HRESULT VEXKyConnectionTopologyManager::AnalyzeBody(VEXBody*& body, VEXListPtrVEXBody& others) {
  if (!body || others.Size() == 0)
    return E_FAIL;
  bool isConnected = false;
  // The finders are linked to this record alone, not to those of the others. The body stays in the
  // map even if E_FAIL says that nothing was found; only a failed search takes it out.
  VEXKyNeighbors* record = AddRecord(body, GetNumberOfElements() + 1);
  const auto forget = [&](const VEXError&) { RemoveRecord(record); };
  try {
    if (IsComparable(body))
      for (VEXBody* other : others)
        if (other && other != body)
          isConnected |= Keep(FindBetween(other, body), record);
  } catch (const VEXError& error) {
    forget(error);
    throw;
  }
  if (VEXXHContext::Run([&] { isConnected |= ConnectWithin(body, record); }, forget))
    return isConnected ? S_OK : E_FAIL;
  ShowFailure();
  return E_FAIL;
}

void VEXKyConnectionTopologyManager::RemoveBody(VEXBody* body) {
  if (VEXKyNeighbors* record = GetRecord(LocateBody(body)))
    RemoveRecord(record);
}

HRESULT VEXKyConnectionTopologyManager::ReplaceBody(int position, VEXBody* oldBody, VEXBody* newBody) {
  VEXKyNeighbors* record = GetRecord(position);
  VEXBody* kept = nullptr;
  GetBody(position, kept);
  if (!record || !newBody || newBody == oldBody || kept != oldBody)
    return E_FAIL;
  // These finders were made for the old body, so they go, from the neighbours' records too; the
  // record keeps its position.
  while (VEXKyConnectionOper* finder = record->GetLastPair())
    RemoveFinder(finder);
  return record->ReplaceBody(newBody);
}
