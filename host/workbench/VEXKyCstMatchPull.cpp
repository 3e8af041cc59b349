#include "VEXKyCstMatchPull.h"

#include <algorithm>

#include "VEXKyCstMatchedShape.h"

namespace {

constexpr double little = 0.2; // of a pull: it goes elsewhere

/// Control points that somebody pulls, on a surface on which they have gone as far as they could until now.
class Pull {
public:
  Pull(const VEXNurbsSurface& from, const std::vector<VEXKyMatchedBorder>&);
  bool Take(const VEXNurbsSurface& to); // false if others have moved than those that are held
  VEXVar<VEXNurbsSurface> Stop();

private:
  struct Hold {      // of a control point
    int row, column; // of that beside it on the borders
    int borders = 0, rows = 0;
    bool isFirm = false; // it lies on one itself
  };
  struct Neighbour { // that is held, too
    int i, j;        // from here
    double least;    // of the room between the neighbours on both sides: so much stays on this one
  };
  struct Pole {
    int row, column;
    VEXMathVector way;
    std::vector<Neighbour> neighbours;
  };
  Hold FindHold(int row, int column) const;
  VEXMathPoint Get(int row, int column) const; // beyond the net the last one
  VEXMathVector GetAlong(const Hold&, const VEXMathVector& pull) const;
  std::vector<Neighbour> FindNeighbours(int row, int column, const Hold&) const;
  bool IsStopped(const Pole&) const;
  void MoveBy(double share);
  double GetFreeShare(double most);

  const std::vector<VEXKyMatchedBorder>& _borders;
  const VEXVar<VEXNurbsSurface> _surface;
  const VEXKnotVector &_u = *_surface->GetKnotVectorU(), &_v = *_surface->GetKnotVectorV();
  std::vector<Pole> _poles;
};

Pull::Pull(const VEXNurbsSurface& from, const std::vector<VEXKyMatchedBorder>& borders)
    : _borders(borders), _surface(VEXKyCstMatchedShape<VEXNurbsSurface>::Copy(from)) {}

bool Pull::Take(const VEXNurbsSurface& to) {
  constexpr double hair = 1e-6;
  for (int i = 1; i <= _u.GetNumberOfVertices(); ++i)
    for (int j = 1; j <= _v.GetNumberOfVertices(); ++j) {
      VEXMathPoint pulled;
      to.GetOneControlPoint(i, j, pulled);
      const VEXMathVector pull = pulled - Get(i, j);
      if (pull.Norm() <= hair)
        continue;
      const Hold hold = FindHold(i, j);
      if (hold.borders == 0)
        return false;
      const VEXMathVector along = GetAlong(hold, pull);
      if (!hold.isFirm && along.Norm() > little * pull.Norm())
        _poles.push_back({i, j, along, FindNeighbours(i, j, hold)});
    }
  return true;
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

VEXMathPoint Pull::Get(int row, int column) const {
  VEXMathPoint pole;
  _surface->GetOneControlPoint(std::clamp(row, 1, _u.GetNumberOfVertices()),
                               std::clamp(column, 1, _v.GetNumberOfVertices()), pole);
  return pole;
}

/// Matches would take back what goes off the surface.
VEXMathVector Pull::GetAlong(const Hold& hold, const VEXMathVector& pull) const {
  const VEXSurParam at = _surface->CreateParam(_u.ParameterAssociatedToVertexRank(hold.row),
                                               _v.ParameterAssociatedToVertexRank(hold.column));
  VEXMathDirection normal;
  return _surface->EvalNormal(at, normal) ? pull - VEXMathVector(normal) * (pull * normal) : pull;
}

/// Short arcs bring control points near by themselves. In corners they keep more room, so that nets stay small.
std::vector<Pull::Neighbour> Pull::FindNeighbours(int row, int column, const Hold& hold) const {
  const double least = hold.borders == 1 ? 0.4 : 1 - 1.0 / (hold.rows + 1); // of the room that the knots give
  std::vector<Neighbour> neighbours;
  for (const auto& [i, j] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}}) {
    const VEXKnotVector& knots = i ? _u : _v;
    const auto knot = [&, own = i ? row : column](int by) {
      return knots.ParameterAssociatedToVertexRank(std::clamp(own + by, 1, knots.GetNumberOfVertices()));
    };
    if (FindHold(row + i, column + j).borders > 0)
      neighbours.push_back({i, j, least * (knot(i + j) - knot(0)) / (knot(i + j) - knot(-i - j))});
  }
  return neighbours;
}

/// Whether it is as near as it may come to a neighbour.
bool Pull::IsStopped(const Pole& pole) const {
  const auto& [row, column, way, neighbours] = pole;
  return std::any_of(neighbours.begin(), neighbours.end(), [&](const Neighbour& at) {
    const VEXMathPoint neighbour = Get(row + at.i, column + at.j);
    const VEXMathVector room = neighbour - Get(row - at.i, column - at.j), left = neighbour - Get(row, column);
    return way * room > little * way.Norm() * room.Norm() && left * room < at.least * room.SquareNorm();
  });
}

void Pull::MoveBy(double share) {
  for (const Pole& pole : _poles)
    _surface->SetOneControlPoint(pole.row, pole.column, Get(pole.row, pole.column) + pole.way * share);
}

/// The least that stops one of them, if that is not the most.
double Pull::GetFreeShare(double most) {
  constexpr double hair = 1e-5;
  const auto stops = [this](double share) {
    MoveBy(share);
    const bool isStopped =
        std::any_of(_poles.begin(), _poles.end(), [this](const Pole& pole) { return IsStopped(pole); });
    MoveBy(-share);
    return isStopped;
  };
  if (!stops(most))
    return most;
  double free = 0;
  while (most - free > hair) {
    const double middle = (free + most) / 2;
    (stops(middle) ? most : free) = middle;
  }
  return most;
}

VEXVar<VEXNurbsSurface> Pull::Stop() {
  for (double left = 1; left > 0;) {
    std::erase_if(_poles, [this](const Pole& pole) { return IsStopped(pole); });
    if (_poles.empty())
      break;
    const double share = GetFreeShare(left);
    MoveBy(share);
    left -= share;
  }
  return _surface;
}

} // namespace

VEXVar<VEXNurbsSurface> VEXKyStopPull(const VEXNurbsSurface& from, const VEXNurbsSurface& to,
                                      const std::vector<VEXKyMatchedBorder>& borders) {
  Pull pull(from, borders);
  return pull.Take(to) ? pull.Stop() : VEXVar<VEXNurbsSurface>();
}
