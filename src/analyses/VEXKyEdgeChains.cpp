/*
 * Sorts loose pieces into chains by walking from each unused piece in both directions until no
 * single unused neighbour follows. Used pieces are marked as the walk goes, so each piece lands in
 * exactly one chain.
 */
#include "VEXKyEdgeChains.h"

#include <algorithm>
#include <optional>

namespace {

struct End {
  int piece, side; // 0 the first end
};

class Search {
public:
  // The pieces and groups are kept by reference and must outlive the search.
  Search(const std::vector<std::array<VEXMathPoint, 2>>& pieces, const std::vector<int>& groups, double tolerance)
      : _pieces(pieces), _groups(groups), _tolerance(tolerance), _isUsed(pieces.size()) {}

  std::vector<VEXKyChain> Run() {
    std::vector<VEXKyChain> chains;
    for (int i = 0; i < static_cast<int>(_pieces.size()); ++i)
      if (!_isUsed[i]) {
        // Marked before the walk, so that a ring stops when it comes back here.
        _isUsed[i] = true;
        const VEXKyChain after = Follow({i, 1}), before = Follow({i, 0}); // round a closed one the first comes back
        VEXKyChain chain;
        // This walk led away from the first piece, so its order and directions are turned round.
        // With piece 0 from A to B and piece 1 from C to A, the walk notes piece 1 as reversed;
        // turned, the chain runs C, A, B.
        for (auto link = before.rbegin(); link != before.rend(); ++link)
          chain.push_back({link->piece, !link->isReversed});
        chain.push_back({i, false});
        chain.insert(chain.end(), after.begin(), after.end());
        chains.push_back(std::move(chain));
      }
    return chains;
  }

private:
  const VEXMathPoint& At(const End& end) const { return _pieces[end.piece][end.side]; }
  bool Meet(const End& one, const End& other) const {
    return _groups[one.piece] == _groups[other.piece] && At(one).DistanceTo(At(other)) <= _tolerance;
  }

  /// The only other end that lies there.
  std::optional<End> FindOther(const End& end) const {
    std::optional<End> found;
    for (int piece = 0; piece < static_cast<int>(_pieces.size()); ++piece)
      for (const int side : {0, 1}) {
        const End other{piece, side};
        if ((piece == end.piece && side == end.side) || !Meet(end, other))
          continue;
        // A second candidate makes the continuation ambiguous, so the chain ends here. The piece's
        // own far end counts as a candidate too.
        if (found)
          return std::nullopt;
        found = other;
      }
    return found;
  }

  /// From an end onwards, as far as unused pieces lead.
  VEXKyChain Follow(End end) {
    VEXKyChain chain;
    for (std::optional<End> next = FindOther(end); next && !_isUsed[next->piece]; next = FindOther(end)) {
      _isUsed[next->piece] = true;
      chain.push_back({next->piece, next->side == 1});
      // Entered at one end, the piece is left at its other one.
      end = {next->piece, 1 - next->side};
    }
    return chain;
  }

  const std::vector<std::array<VEXMathPoint, 2>>& _pieces;
  const std::vector<int>& _groups;
  const double _tolerance;
  std::vector<bool> _isUsed;
};

} // namespace

std::vector<VEXKyChain> VEXKyFindChains(const std::vector<std::array<VEXMathPoint, 2>>& pieces,
                                        const std::vector<int>& groups, double tolerance) {
  return Search(pieces, groups, tolerance).Run();
}
