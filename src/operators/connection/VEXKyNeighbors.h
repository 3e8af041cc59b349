#pragma once

#include "VEXKyConnectionOper.h"

/// A body with the finders that tell of its connections. It owns none of them.
class VEXKyNeighbors {
public:
  explicit VEXKyNeighbors(VEXBody* mainBody) : _body(mainBody) {}
  VEXKyNeighbors(const VEXKyNeighbors&) = delete;
  VEXKyNeighbors& operator=(const VEXKyNeighbors&) = delete;
  virtual ~VEXKyNeighbors() = default;

  void AddPair(VEXKyConnectionOper*);   // once
  int RemovePair(VEXKyConnectionOper*); // 1 when it was there
  VEXKyConnectionOper* GetLastPair() const { return _pairs[_pairs.Size()]; }
  VEXKyConnectionOper* GetNextPair(); // one after the other; null after the last, then it begins anew
  void InitCounter() { _next = 1; }
  void GetMainBody(VEXBody*& body) const { body = _body; }
  HRESULT ReplaceBody(VEXBody*); // E_FAIL for null

private:
  VEXBody_var _body;
  VEXListPtrVEXKyConnectionOper _pairs;
  int _next = 1;
};
using VEXListPtrVEXKyNeighbors = VEXListPtr<VEXKyNeighbors>;
