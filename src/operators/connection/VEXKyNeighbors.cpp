/*
 * Keeps a body and its list of distinct pairs, with one shared position, counted from 1, for
 * walking through them.
 */
#include "VEXKyNeighbors.h"

void VEXKyNeighbors::AddPair(VEXKyConnectionOper* pair) {
  if (pair && !_pairs.Locate(pair))
    _pairs.Append(pair);
}

int VEXKyNeighbors::RemovePair(VEXKyConnectionOper* pair) {
  const int position = pair ? _pairs.Locate(pair) : 0;
  _pairs.RemovePosition(position);
  return position > 0;
}

VEXKyConnectionOper* VEXKyNeighbors::GetNextPair() {
  VEXKyConnectionOper* next = _pairs[_next];
  _next = next ? _next + 1 : 1;
  return next;
}

HRESULT VEXKyNeighbors::ReplaceBody(VEXBody* body) {
  if (!body)
    return E_FAIL;
  _body = body;
  // Only the walk restarts; the listed pairs stay.
  InitCounter();
  return S_OK;
}
