#pragma once

#include <algorithm>
#include <cmath>

#include "VEXKyCPCodes.h"
#include "VEXMathPoint.h"

/// Gives a ratio of squared distances the shape of a law: 0 stays 0, 1 stays 1.
class VEXKyCPShape {
public:
  /// Fixed: the tension doesn't count.
  static VEXKyCPShape Make(int law, double tension, bool isFixed);
  /// The laws of another level. They have an exponent where the panel offers factors, else 0.
  static VEXKyCPShape MakeAdjusted(int law, double exponent);

  double operator()(double ratio) const { return _kind == Root ? std::sqrt(ratio) : Bend(ratio); }

private:
  enum Kind { Plain, Root, Power, Complement, Gain, Wave };
  constexpr VEXKyCPShape(Kind kind, double exponent = 1) : _kind(kind), _exponent(exponent) {}
  double Bend(double ratio) const;

  Kind _kind;
  double _exponent;
};

/// Weighs points by how far they lie from the hand towards the two limits of what moves: 1 under the hand, 0 at a
/// limit.
class VEXKyCPReach {
public:
  enum Side { Nearer = -1, TowardsFirst = 0, TowardsSecond = 1 };

  VEXKyCPReach(const VEXMathPoint& hand, const VEXMathPoint& first, const VEXMathPoint& second)
      : _hand(hand), _limits{first, second}, _reach{(hand - first).SquareNorm(), (hand - second).SquareNorm()},
        _part{1 / _reach[0], 1 / _reach[1]} {}

  double Weigh(const VEXMathPoint& point, Side side, const VEXKyCPShape& shape) const {
    const double toFirst = (point - _limits[0]).SquareNorm(), toSecond = (point - _limits[1]).SquareNorm();
    if ((point - _hand).SquareNorm() < least)
      return 1;
    if (toFirst < least || toSecond < least)
      return 0;
    return shape(std::min(GetRatio(side, toFirst, toSecond), 1.)); // on a line that curls back none runs ahead
  }

private:
  static constexpr double least = 1e-6; // of squared distances that are told apart

  double GetRatio(Side side, double toFirst, double toSecond) const {
    const bool isFirst = side == TowardsFirst || (side == Nearer && toSecond >= toFirst);
    const double ahead = isFirst ? toFirst : toSecond, behind = isFirst ? toSecond : toFirst;
    const int towards = isFirst ? 0 : 1, away = 1 - towards;
    if (_reach[towards] < least) // the hand is at that limit
      return side != TowardsSecond && _reach[away] >= least && _reach[away] >= behind ? behind * _part[away] : 0;
    if (side != Nearer || _reach[towards] >= ahead)
      return ahead * _part[towards];
    return _reach[away] < least ? 0 : std::min(behind * _part[away], ahead * _part[towards]);
  }

  VEXMathPoint _hand, _limits[2];
  double _reach[2]; // squared, from the hand to the limits
  double _part[2];  // of it, for one of distance
};
