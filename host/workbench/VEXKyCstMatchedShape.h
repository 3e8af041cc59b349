#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "VEXNurbs.h"

/// Sums that tell one shape from another.
using VEXKyCstMatchSums = std::array<double, 3>;
VEXKyCstMatchSums VEXKySumUp(const VEXNurbsSurface&);
VEXKyCstMatchSums VEXKySumUp(const VEXNurbsCurve&);

/// A match constraint, and what it is matched with.
struct VEXKyCstMatchSeen {
  int constraint;
  std::vector<double> target; // numbers that are the same again only when it is
  bool operator==(const VEXKyCstMatchSeen&) const = default;
};

/// Kept with a curve or surface that is matched: what its shape was made from. Constraints start from the shape that
/// somebody else has left, so that what they do doesn't add up. A shape that comes back, by undo or by hand, brings its
/// start along.
template <class Nurbs> class VEXKyCstMatchedShape {
public:
  using Matches = std::vector<VEXKyCstMatchSeen>;
  static VEXVar<Nurbs> Copy(const Nurbs&); // which is in no factory

  /// The source may have been written by somebody else. Its constraints are seen only then.
  void Follow(const Nurbs& source, const std::function<Matches()>& see);
  /// Several constraints have made it, so that one can go and the others stay.
  bool IsShared() const { return _made->by.size() > 1 || _made->before; }
  bool IsMadeBy(const Matches& matches) const { return Contain(_made->by, matches); }
  /// What a constraint has done that holds no longer stays, until it holds again.
  const Nurbs* GetStartFor(const Matches&, const Nurbs& source);
  /// It was made by these, and others, when it became the start.
  bool IsStartMadeBy(const Matches& matches) const { return _made->before && Contain(_made->before->by, matches); }
  void Write(const Matches&, const Nurbs& made, Nurbs& source);

  // Constraints that couldn't be kept. Until the source is written or their targets change, they can't.
  void Refuse(const VEXKyCstMatchSeen& match) { _refused[match.constraint] = match; }
  bool HasRefused(const VEXKyCstMatchSeen&) const;

private:
  struct Making {
    VEXVar<Nurbs> start;
    Matches by;
    std::shared_ptr<const Making> before; // when others held it, too
  };
  using Made = std::shared_ptr<const Making>;
  static bool Contain(const Matches& all, const Matches&);
  struct Former {
    VEXKyCstMatchSums sums;
    Made made;
  };

  struct Latest {
    VEXVar<Nurbs> shape; // until its sums are needed
    Made made;
    int step = 0;
  };
  void KeepLatest();
  Made FindFormer(const VEXKyCstMatchSums&, const Matches& now) const;

  std::uint64_t _seen = 0; // the change count
  Made _made;
  Latest _latest;
  std::map<int, Former> _former; // the last one of each step that can be undone
  std::map<int, VEXKyCstMatchSeen> _refused;
};
