#pragma once

#include <Adaptor3d_Surface.hxx>

#include <memory>
#include <vector>

#include "VEXMathPoint.h"

/// The point of a surface that is nearest to another, borders included. Samples are kept, so further questions are
/// cheap.
class VEXNearestOnSurface {
public:
  struct Answer {
    double u = 0, v = 0;
    VEXMathPoint point;
    double distance = -1;
  };
  struct Limits {
    double uLow, uHigh, vLow, vHigh;
  };

  explicit VEXNearestOnSurface(const Handle(Adaptor3d_Surface) & surface);
  /// The same search for another thread, which needs an adaptor of its own.
  VEXNearestOnSurface(const VEXNearestOnSurface& other, const Handle(Adaptor3d_Surface) & surface)
      : VEXNearestOnSurface(other) {
    _surface = surface;
  }

  // Within the whole surface, or within a part of it.
  Answer Find(const VEXMathPoint&, const Limits* within = nullptr) const;
  Answer FindFrom(const VEXMathPoint&, double u, double v,
                  const Limits* within = nullptr) const; // the local one next to a start
  /// Whether no sample speaks for a nearer place elsewhere than around a local answer.
  bool IsNearest(const VEXMathPoint&, const Answer&) const;
  /// Perpendicular ones, and borders that the point touches; nearest first.
  std::vector<Answer> FindFeet(const VEXMathPoint&, double tolerance, const Limits* within = nullptr) const;
  bool IsFoot(const VEXMathPoint&, const Answer&, double tolerance) const; // is the answer one of these?
  /// How fast the distance grows beside a foot, to the side where it does so least: 1 on a plane, 0 where the surface
  /// bends round the point, less where it bends more closely.
  double GetRise(const VEXMathPoint&, const Answer& foot) const;
  /// Whether a foot is perpendicular only because the surface bends round the point more closely: a search that starts
  /// there stays, though all that lies beside it is nearer.
  bool IsFarthest(const VEXMathPoint&, const Answer& foot) const;
  const Limits& GetLimits() const { return _limits; }
  const Adaptor3d_Surface& GetSurface() const { return *_surface; }

private:
  struct Turn { // a part of some limits, moved by whole turns to where the surface has its samples
    Limits part;
    double u, v; // by which it was moved
  };
  std::vector<Turn> TurnsOf(const Limits&) const;
  Answer Descend(const VEXMathPoint&, double u, double v, const Limits& patch) const;
  Answer DescendAcross(const VEXMathPoint&, double u, double v, const Limits& within) const;
  std::vector<std::pair<double, double>> LowPlacesOnBorders(const VEXMathPoint&, const Limits&) const;
  struct Cell {   // between four samples, with the index of the first
    float reach;  // how far the surface goes there from the middle between the first and the last
    float stray;  // and from the two triangles between the samples
    bool isSharp; // whether it bends so much next to one of them that there may be a foot on either side
  };
  struct CellFoot {
    int i, j;
    double u, v, distance, stray;
  };
  VEXMathPoint CentreOfCell(std::size_t i, std::size_t j) const {
    const VEXMathPoint* first = &_samples[i * _vs.size() + j];
    return *first + (first[_vs.size() + 1] - *first) / 2;
  }
  void MakeCells();
  void MakeTiles();
  CellFoot FindCellFoot(const VEXMathPoint&, int i, int j) const;
  std::vector<CellFoot> KeepLowest(const std::vector<CellFoot>&) const;
  template <class Visit> void VisitCells(const VEXMathPoint&, const double& reach, const Visit&) const;
  std::vector<CellFoot> FindNearestCells(const VEXMathPoint&, const Limits& part) const;
  static constexpr std::size_t few = 8; // places from which the nearest one is searched
  Answer FindNearest(const VEXMathPoint&, const Limits& part) const;
  std::vector<Answer> LocalAnswers(const VEXMathPoint&, std::size_t most, const Limits* within) const;
  std::vector<Answer> AnswersWithin(const VEXMathPoint&, std::size_t most, const Limits* within) const;

  Handle(Adaptor3d_Surface) _surface;
  Limits _limits;
  std::vector<double> _uBreaks, _vBreaks; // of the smooth patches, ends included
  std::vector<double> _us, _vs;
  std::shared_ptr<const VEXMathPoint[]> _samples; // row by row, v fastest; those of all threads
  bool _uClosed = false, _vClosed = false;

  std::shared_ptr<const std::vector<Cell>> _cells; // row by row, v fastest
  struct Tile { // cells side by side, up to the second index of each direction, and a ball around them
    int i0, i1, j0, j1;
    VEXMathPoint centre;
    double radius;
  };
  struct Block { // tiles side by side, up to the last one, and a ball around them
    std::size_t first, last;
    VEXMathPoint centre;
    double radius;
  };
  Tile MakeTile(int i0, int i1, int j0, int j1) const;
  std::vector<Tile> _tiles;
  std::vector<Block> _blocks;
};
