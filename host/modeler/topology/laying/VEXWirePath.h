#pragma once

#include <vector>

#include "VEXCellHistory.h"

/// A place on a wire.
struct VEXWirePlace {
  int edge = 0; // from 0, along the wire
  double param = 0;
  VEXMathPoint point;
  double distance = -1; // from the point that was looked for
};

/// A wire as a way along its edges.
class VEXWirePath {
public:
  struct Step {
    VEXEdge_var edge;
    short orientation; // as the wire has it
    VEXEdge_var from;  // the edge that it comes from, or itself
    VEXHDKJournal::Type how = VEXHDKJournal::Keeping;
  };
  using Steps = std::vector<Step>;

  explicit VEXWirePath(const VEXDomain* wire);
  static std::vector<VEXWirePath> AllOf(const VEXBody*);
  const Steps& GetSteps() const { return _steps; }
  bool IsClosed() const;
  bool IsRising(int edge) const; // along the wire, the parameters of this edge
  VEXWirePlace Find(const VEXMathPoint&) const;
  double GetRank(const VEXWirePlace&) const; // rises along the wire, by 1 for each edge

  /// The stretches between places, with new edges where one was divided. An open wire has one more than there are
  /// places, and the first or the last may be empty; a closed one as many, beginning at the first place, or itself.
  std::vector<Steps> Part(VEXGeoFactory*, std::vector<VEXWirePlace>) const;

  /// A new body with a wire for each of these, but for empty ones; null without any. What its cells come from is noted.
  static VEXBody* MakeBody(VEXGeoFactory*, const std::vector<Steps>&, VEXCellHistory&);

private:
  class Parting;
  VEXVertex* GetStart(std::size_t edge) const; // as the wire runs
  VEXVertex* GetEnd(std::size_t edge) const;

  Steps _steps;
};
