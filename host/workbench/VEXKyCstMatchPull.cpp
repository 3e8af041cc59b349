#include "VEXKyCstMatchPull.h"

#include <algorithm>
#include <limits>
#include <map>

#include "VEXKyCstMatchedShape.h"

namespace {

/// Control points that matches hold while somebody pulls them, on a surface on which all others are there already.
class Pull {
public:
  Pull(const VEXNurbsSurface& from, const VEXNurbsSurface& to, const std::vector<VEXKyMatchedBorder>&);
  VEXVar<VEXNurbsSurface> Stop(); // null: none is held, or the whole surface has moved

private:
  struct Hold {      // of a control point
    int row, column; // of that beside it on the borders
    int borders = 0, rows = 0;
    bool isFirm = false; // it lies on one itself
  };
  using Place = std::pair<int, int>; // row and column
  struct Neighbour {                 // that is held, too, and lies ahead
    Place place;
    VEXMathVector direction;
    double least; // distance
  };
  struct Slide {
    VEXMathVector way;
    std::vector<Neighbour> neighbours;
  };
  Hold FindHold(int row, int column) const;
  VEXMathPoint Get(const VEXNurbsSurface&, int row, int column) const; // beyond the net the last one
  VEXMathVector GetAlong(const Hold&, const VEXMathVector& pull) const;
  VEXMathVector GetRoom(int row, int column, int i, int j, const Hold&) const;
  void Take(int row, int column, const VEXMathVector& pull, const Hold&);
  double GetFreeShare(const Place&, const Slide&) const;
  void MoveBy(double share);

  const VEXNurbsSurface& _from;
  const std::vector<VEXKyMatchedBorder>& _borders;
  const VEXKnotVector &_u = *_from.GetKnotVectorU(), &_v = *_from.GetKnotVectorV();
  const VEXVar<VEXNurbsSurface> _surface;
  std::map<Place, Slide> _sliding;
  bool _hasHeld = false, _hasResting = false;
};

Pull::Pull(const VEXNurbsSurface& from, const VEXNurbsSurface& to, const std::vector<VEXKyMatchedBorder>& borders)
    : _from(from), _borders(borders), _surface(VEXKyCstMatchedShape<VEXNurbsSurface>::Copy(to)) {
  constexpr double hair = 1e-6;
  for (int i = 1; i <= _u.GetNumberOfVertices(); ++i)
    for (int j = 1; j <= _v.GetNumberOfVertices(); ++j) {
      const VEXMathPoint before = Get(from, i, j);
      const VEXMathVector pull = Get(to, i, j) - before;
      if (pull.Norm() <= hair) {
        _hasResting = true;
      } else if (const Hold hold = FindHold(i, j); hold.borders > 0) {
        _hasHeld = true;
        _surface->SetOneControlPoint(i, j, before);
        if (!hold.isFirm)
          Take(i, j, pull, hold);
      }
    }
}

Pull::Hold Pull::FindHold(int row, int column) const {
  Hold hold{row, column};
  for (const auto& [side, rows] : _borders) {
    const int own = side.isAlongU ? column : row;
    const int end = side.isHigh ? (side.isAlongU ? _v : _u).GetNumberOfVertices() : 1, rank = std::abs(end - own);
    if (rank > rows)
      continue;
    (side.isAlongU ? hold.column : hold.row) = end;
    ++hold.borders;
    hold.rows = std::max(hold.rows, rows);
    hold.isFirm = hold.isFirm || rank == 0;
  }
  return hold;
}

VEXMathPoint Pull::Get(const VEXNurbsSurface& surface, int row, int column) const {
  VEXMathPoint pole;
  surface.GetOneControlPoint(std::clamp(row, 1, _u.GetNumberOfVertices()),
                             std::clamp(column, 1, _v.GetNumberOfVertices()), pole);
  return pole;
}

/// Matches would take back what goes off the surface.
VEXMathVector Pull::GetAlong(const Hold& hold, const VEXMathVector& pull) const {
  const VEXSurParam at =
      _from.CreateParam(_u.ParameterAssociatedToVertexRank(hold.row), _v.ParameterAssociatedToVertexRank(hold.column));
  VEXMathDirection normal;
  return _from.EvalNormal(at, normal) ? pull - VEXMathVector(normal) * (pull * normal) : pull;
}

/// From one neighbour to the other. Beside a single border it is at right angles to the line of the net that crosses
/// there: nets may be askew.
VEXMathVector Pull::GetRoom(int row, int column, int i, int j, const Hold& hold) const {
  const auto span = [&](int di, int dj) {
    return Get(_from, row + di, column + dj) - Get(_from, row - di, column - dj);
  };
  const VEXMathVector room = span(i, j), crossing = span(j, i);
  const bool isStraight = hold.borders > 1 || crossing.Norm() == 0;
  return isStraight ? room : room - crossing * (room * crossing / crossing.SquareNorm());
}

/// Short arcs bring control points near by themselves. In corners they keep more room, so that nets stay small.
void Pull::Take(int row, int column, const VEXMathVector& pull, const Hold& hold) {
  constexpr double little = 0.2; // of a pull: it goes elsewhere
  const VEXMathVector way = GetAlong(hold, pull);
  if (way.Norm() <= little * pull.Norm())
    return;
  Slide slide{way, {}};
  const double least = hold.borders == 1 ? 0.4 : 1 - 1.0 / (hold.rows + 1); // of the room that the knots give
  for (const auto& [i, j] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}}) {
    const VEXMathVector room = GetRoom(row, column, i, j, hold);
    if (FindHold(row + i, column + j).borders == 0 || way * room <= little * way.Norm() * room.Norm())
      continue;
    const VEXKnotVector& knots = i ? _u : _v;
    const auto knot = [&, own = i ? row : column](int by) {
      return knots.ParameterAssociatedToVertexRank(std::clamp(own + by, 1, knots.GetNumberOfVertices()));
    };
    const double share = (knot(i + j) - knot(0)) / (knot(i + j) - knot(-i - j));
    slide.neighbours.push_back({{row + i, column + j}, room / room.Norm(), least * share * room.Norm()});
  }
  _sliding[{row, column}] = slide;
}

/// How much of the pull it can go on until it is as near as it may come to a neighbour.
double Pull::GetFreeShare(const Place& place, const Slide& slide) const {
  const VEXMathPoint own = Get(*_surface, place.first, place.second);
  double free = std::numeric_limits<double>::infinity();
  for (const Neighbour& it : slide.neighbours) {
    const auto other = _sliding.find(it.place);
    const VEXMathVector nearer = other == _sliding.end() ? slide.way : slide.way - other->second.way;
    const double room = (Get(*_surface, it.place.first, it.place.second) - own) * it.direction - it.least;
    if (const double speed = nearer * it.direction; speed > 0)
      free = std::min(free, std::max(room / speed, 0.0));
  }
  return free;
}

void Pull::MoveBy(double share) {
  for (const auto& [place, slide] : _sliding) {
    const auto [row, column] = place;
    _surface->SetOneControlPoint(row, column, Get(*_surface, row, column) + slide.way * share);
  }
}

VEXVar<VEXNurbsSurface> Pull::Stop() {
  constexpr double hair = 1e-5;
  if (!_hasHeld || !_hasResting)
    return {};
  for (double left = 1; left > 0 && !_sliding.empty();) {
    std::map<Place, double> free;
    double share = left;
    for (const auto& [place, slide] : _sliding)
      share = std::min(share, free[place] = GetFreeShare(place, slide));
    MoveBy(share);
    std::erase_if(_sliding, [&](const auto& one) { return free[one.first] <= share + hair; });
    left -= share;
  }
  return _surface;
}

} // namespace

VEXVar<VEXNurbsSurface> VEXKyStopPull(const VEXNurbsSurface& from, const VEXNurbsSurface& to,
                                      const std::vector<VEXKyMatchedBorder>& borders) {
  return Pull(from, to, borders).Stop();
}
