#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "VEXCell.h"
#include "VEXNearestFollower.h"

struct VEXFootOnCells {
  VEXMathPoint point;
  double distance = -1;
};

/// Cells whose nearest place is asked for, at points one beside the other.
class VEXNearestCells {
public:
  void Add(const VEXCell*);
  bool IsEmpty() const { return _all.empty(); }
  VEXFootOnCells Find(const VEXMathPoint&);

private:
  struct Box {
    VEXMathBox box;
  };
  struct Target {
    const VEXCell* cell;
    std::optional<VEXNearestFollower> follower; // on a face
    std::unique_ptr<VEXNearestCells> borders;   // likewise, when they are needed
  };
  static double GetLeastDistance(const VEXCell&, const VEXMathPoint&); // that it can have
  static VEXFootOnCells FindOn(Target&, const VEXMathPoint&);
  static VEXFootOnCells FindOnFace(Target&, const VEXMathPoint&);

  std::vector<Target> _all;
  std::size_t _last = 0; // the nearest one
};
