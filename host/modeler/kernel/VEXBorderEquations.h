#pragma once

#include <gp_Mat.hxx>

#include <optional>

#include "VEXBorderLine.h"
#include "VEXEnvelopeSystem.h"

/// The equations of all matched borders on one net. Unknown is how the rows of control points beside them move.
class VEXBorderEquations {
public:
  enum class Way {
    Rough, // near to where each border would put its rows alone: so a net goes along with targets that are far away
    Exact, // as the targets demand, and the net moves as little as it can
  };
  VEXBorderEquations(const Handle(Geom_BSplineSurface) & net, const std::vector<VEXBorderLine>&, Way);

  void Solve(); // once more, for what is still missing
  Handle(Geom_BSplineSurface) GetMoved() const;

private:
  /// The control points that may move, numbered. A side that is a single point is one of them.
  class Numbers {
  public:
    Numbers(const Geom_BSplineSurface& net, const std::vector<VEXBorderLine>&);
    int GetCount() const { return _count; }
    int Get(const std::pair<int, int>& at) const { return _numbers[Place(at)]; } // -1: it stays

  private:
    std::size_t Place(const std::pair<int, int>& at) const {
      return static_cast<std::size_t>(at.first * _columns + at.second);
    }
    int _columns, _count = 0;
    std::vector<int> _numbers;
  };
  /// A place where a border is asked: its point and its derivatives follow from the moves of control points.
  struct Place {
    double at;
    VEXBorderMoves yielded;
    VEXBorderJet own;
    std::array<double, 4> weights;
    std::vector<std::array<double, 4>> shares; // of the control points, for each order
    VEXBorderDemands demands{};
    std::array<double, 8> missing{}; // of each demand
    VEXBorderValues change{};        // by the last moves
    gp_Vec side{};                   // to which the surface is to leave its target, if that counts
    gp_Vec GetTurnAhead() const;
  };
  struct Point {
    int number;
    std::size_t row; // beside the border: lower derivatives don't see it
  };
  /// Between two knots of a border the same control points count everywhere.
  struct Arc {
    std::size_t line, orders;
    std::vector<Point> points;
    std::vector<Place> places;
  };
  /// Where a control point is to go: the matrix has the weights of all directions.
  struct Wish {
    gp_Mat weights;
    gp_Vec force;
  };

  void AddWishes(const VEXBorderLine&, const Handle(Geom_BSplineSurface) & turned);
  void AddArcs(std::size_t line, const Geom_BSplineSurface& turned);
  void LetFollow(const VEXBorderLine&, const std::vector<std::vector<double>>& across);
  std::vector<Point> FindPoints(const VEXBorderLine&, int first, int last) const;
  std::array<double, 4> GetWeights(const VEXBorderLine&, double ratio) const;
  void Factorize();
  void KeepShape();
  void AddToSystem(const Arc&);
  std::vector<double> GetForces() const;
  void GoAlong();
  double GetBestLength() const;
  static VEXBorderValues GetChange(const Arc&, const Place&, const std::vector<double>& moves);
  void Ask(const VEXBorderLine&, Place&);
  static void Miss(Place&);
  static gp_Vec GetMove(const std::vector<double>& moves, int point);

  Handle(Geom_BSplineSurface) _net;
  const std::vector<VEXBorderLine>& _lines;
  Way _way;
  Numbers _numbers;
  std::vector<Wish> _wishes;
  std::vector<double> _still; // weights: control points move as little as they can, unless their borders know better
  std::vector<Arc> _arcs;
  std::optional<VEXEnvelopeSystem> _system;
  std::vector<double> _moves; // so far
  double _length = 0;         // of the last ones, in parts of what was solved
};
