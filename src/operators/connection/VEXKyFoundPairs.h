#pragma once

#include <iterator>
#include <memory>
#include <vector>

/// The pairs that a finder hands out. What a further search drops stays readable until the finder ends.
template <class Pair> class VEXKyFoundPairs {
public:
  using List = std::vector<std::unique_ptr<Pair>>;

  bool IsEmpty() const { return _pairs.empty(); }
  Pair* GetLast() const { return _pairs.back().get(); }
  void Add(std::unique_ptr<Pair> pair) { _pairs.push_back(std::move(pair)); }
  void Add(List pairs) { std::move(pairs.begin(), pairs.end(), std::back_inserter(_pairs)); }
  void DropAll() {
    std::move(_pairs.begin(), _pairs.end(), std::back_inserter(_dropped));
    _pairs.clear();
  }

  /// Null asks for the first, a given one for that after it. 0 past the last, and for a stranger; then it stays as it was.
  int GetNext(Pair*& pair) const {
    std::size_t next = 0;
    for (bool isFound = !pair; !isFound && next < _pairs.size();)
      isFound = _pairs[next++].get() == pair;
    if (next >= _pairs.size())
      return 0;
    pair = _pairs[next].get();
    return 1;
  }

private:
  List _pairs, _dropped;
};
