/*
 * Samples the cells of one body, measures how far each sample lies from the nearest cell of the
 * other, and climbs from the best samples to a local maximum. A Survey holds the cells measured
 * against and the farthest place so far; its looks all end in Measure, which updates that record,
 * and the record in turn decides whether a sampled cell is worth a climb. VEXFindDeviation looks
 * at the cells first, then at their borders and moved control points. If the dimensions agree and
 * the borders have moved, a second Survey runs the other way round, with the first result as its
 * threshold.
 */
#include "VEXBodyDeviation.h"

#include <functional>
#include <memory>

#include "VEXEdgeParts.h"
#include "VEXFaceOutline.h"
#include "VEXNearestCells.h"
#include "VEXSearch.h"

namespace {

// A solid is represented by its faces, since the dimension is capped at 2. A negative dimension
// gives an empty list.
VEXListPtrVEXCell CellsOf(const VEXBody* body) {
  VEXListPtrVEXCell cells;
  if (body->GetDimension() >= 0)
    body->GetAllCells(cells, std::min(body->GetDimension(), 2));
  return cells;
}

// For an edge v stays 0 in places and steps alike, which lets Climb treat edges and faces the same
// way.
struct Place { // on a cell; an edge has no v
  double u = 0, v = 0;
};

/// A cell of the body that is measured.
struct Ground {
  std::function<VEXMathPoint(const Place&)> pointAt;
  std::function<bool(const Place&)> contains;
};

class Survey {
public:
  /// What lies no farther than a distance already known doesn't count.
  explicit Survey(const VEXBody* from, double known = -1) {
    // With the default of -1 even a distance of 0 is recorded. With a known distance the points
    // stay unset until something farther turns up, so a caller must compare distances before using
    // them.
    _farthest.distance = known;
    for (const VEXCell* cell : CellsOf(from))
      _targets.Add(cell);
  }
  bool HasTargets() const { return !_targets.IsEmpty(); }
  const VEXBodyDeviation& GetFarthest() const { return _farthest; }

  void Look(const VEXFace&, int density);
  void Look(const VEXEdge&, int number);
  void Look(const VEXVertex& vertex) { Measure(vertex.GetMathPoint()); }
  /// Along the borders of the cells, and up from the control points that lie farthest from those of the others.
  void LookRound(const VEXListPtrVEXCell&, const VEXListPtrVEXCell& others, int density);

private:
  // Returns the distance of this very point, not the record, so that callers can compare places
  // within one cell.
  double Measure(const VEXMathPoint&);
  void LookAt(const Ground&, const std::vector<Place>&, const Place& step);
  void Climb(const Ground&, Place, double height, Place step);
  /// Up from the place where control points have moved most, if they still are as many.
  void FollowControlPoints(const VEXFace&, const VEXFace& other);

  VEXNearestCells _targets;
  VEXBodyDeviation _farthest;
};

double Survey::Measure(const VEXMathPoint& point) {
  const VEXFootOnCells foot = _targets.Find(point);
  // Among equal distances the first one found stays, as only a greater one replaces it.
  if (VEXFinite(foot.distance) > _farthest.distance)
    _farthest = {point, foot.point, foot.distance};
  return foot.distance;
}

void Survey::LookAt(const Ground& ground, const std::vector<Place>& places, const Place& step) {
  Place highest;
  double height = -1;
  for (const Place& place : places)
    if (const double here = Measure(ground.pointAt(place)); here > height) {
      highest = place;
      height = here;
    }
  // Measure has already raised the record to at least this height, so the test holds only if the
  // best sample of this cell equals the record. Cells that stay below it are spared the climb.
  if (height >= _farthest.distance)
    Climb(ground, highest, height, step);
}

// Tries the four neighbours at one step's distance, moves to the highest of them, and halves the
// step when none is higher. It ends at the sixth halving, so the finest step tried is 1/32 of the
// first, or after 40 rounds, in which rounds that only halve count too.
void Survey::Climb(const Ground& ground, Place at, double height, Place step) {
  constexpr int halvings = 6, mostSteps = 40;
  for (int halved = 0, steps = 0; halved < halvings && steps < mostSteps; ++steps) {
    // All four neighbours are taken from this fixed place, while the best of them moves on in the
    // loop.
    const Place before = at;
    for (const Place& to : {Place{before.u + step.u, before.v}, Place{before.u - step.u, before.v},
                            Place{before.u, before.v + step.v}, Place{before.u, before.v - step.v}}) {
      // A step of 0 in v, as on edges, leads back to the same place and is skipped, as is what
      // lies outside the cell.
      if ((to.u == before.u && to.v == before.v) || !ground.contains(to))
        continue;
      // The relative margin keeps rounding on level ground from passing for a rise and using up
      // the rounds.
      if (const double here = Measure(ground.pointAt(to)); here > height * (1 + 1e-9)) {
        at = to;
        height = here;
      }
    }
    if (at.u == before.u && at.v == before.v) {
      step = {step.u / 2, step.v / 2};
      ++halved;
    }
  }
}

// The outline is captured by reference and must outlive the Ground; both callers keep it as a
// local beside it.
Ground GroundOf(const VEXFace& face, const VEXFaceOutline& outline) {
  return {
      [surface = VEXAdaptor(face.GetSurface())](const Place& at) { return VEXFromKernel(surface->Value(at.u, at.v)); },
      [&outline](const Place& at) { return outline.Contains(at.u, at.v); }};
}

void Survey::Look(const VEXFace& face, int density) {
  const VEXFaceOutline outline(face);
  if (outline.GetPoints().empty())
    return; // without end
  const auto& [uLow, uHigh, vLow, vHigh] = outline.GetBox();
  // Samples sit in the middle of the fields of a grid over the outline's box: for u from 0 to 10
  // and a density of 5 the step is 2 and the samples lie at 1, 3, 5, 7 and 9. The climb starts
  // with half of that step, 1.
  const Place step = {(uHigh - uLow) / density, (vHigh - vLow) / density};
  std::vector<Place> places;
  for (int i = 0; i < density; ++i)
    for (int k = 0; k < density; ++k) { // there and back, so that each lies beside the one before
      const int j = i % 2 ? density - 1 - k : k;
      if (const Place at = {uLow + (i + 0.5) * step.u, vLow + (j + 0.5) * step.v}; outline.Contains(at.u, at.v))
        places.push_back(at);
    }
  LookAt(GroundOf(face, outline), places, {step.u / 2, step.v / 2});
}

void Survey::Look(const VEXEdge& edge, int number) {
  const auto [low, high] = VEXRangeOf(&edge);
  std::vector<Place> places;
  // Both ends are included: for a range from 0 to 1 and a number of 4 the samples are 0, 0.25,
  // 0.5, 0.75 and 1, and the climb starts with a step of 0.125.
  for (int i = 0; i <= number; ++i)
    places.push_back({low + (high - low) * i / number});
  const Ground ground = {
      [curve = VEXAdaptor(edge.GetCurve())](const Place& at) { return VEXFromKernel(curve->Value(at.u)); },
      [low = low, high = high](const Place& at) { return at.u >= low && at.u <= high; }};
  LookAt(ground, places, {(high - low) / number / 2});
}

void Survey::LookRound(const VEXListPtrVEXCell& cells, const VEXListPtrVEXCell& others, int density) {
  for (int i = 1; i <= cells.Size(); ++i) {
    for (const auto& border : cells[i]->GetBorders())
      if (const auto* edge = dynamic_cast<const VEXEdge*>(border.cell))
        Look(*edge, density / 3);
      else if (const auto* vertex = dynamic_cast<const VEXVertex*>(border.cell))
        Look(*vertex);
    const auto* face = dynamic_cast<const VEXFace*>(cells[i]);
    // Faces are paired by their position in the two lists, so this helps only where both bodies
    // list their cells in the same order. Cells beyond the end of the other list have no partner.
    const auto* other = i <= others.Size() ? dynamic_cast<const VEXFace*>(others[i]) : nullptr;
    if (face && other)
      FollowControlPoints(*face, *other);
  }
}

// A small bulge can lie between the samples of the grid. The control point that has moved most
// tells where to look for it, which needs two spline surfaces with equally many poles in both
// directions.
void Survey::FollowControlPoints(const VEXFace& face, const VEXFace& other) {
  const auto now = Handle(Geom_BSplineSurface)::DownCast(VEXKernelSurface(face.GetSurface())),
             then = Handle(Geom_BSplineSurface)::DownCast(VEXKernelSurface(other.GetSurface()));
  if (!now || !then || now->NbUPoles() != then->NbUPoles() || now->NbVPoles() != then->NbVPoles())
    return;
  const TColgp_Array2OfPnt &to = now->Poles(), &from = then->Poles();
  int row = 0, column = 0;
  double most = 0;
  for (int i = 1; i <= now->NbUPoles(); ++i)
    for (int j = 1; j <= now->NbVPoles(); ++j)
      if (const double move = to(i, j).SquareDistance(from(i, j)); move > most) {
        most = move;
        row = i;
        column = j;
      }
  // Ranks start at 1, so 0 means that no pole has moved.
  if (row == 0)
    return;
  const VEXKnotVector &u = *face.GetSurface()->GetKnotVectorU(), &v = *face.GetSurface()->GetKnotVectorV();
  // Half the way between the parameters of the two neighbouring ranks: neighbours at 0.2 and 0.6
  // give 0.2. At the first and last rank the clamp puts the rank itself in place of the missing
  // neighbour.
  const auto stretch = [](const VEXKnotVector& knots, int rank) { // between neighbours
    return (knots.ParameterAssociatedToVertexRank(std::min(rank + 1, knots.GetNumberOfVertices())) -
            knots.ParameterAssociatedToVertexRank(std::max(rank - 1, 1))) /
           2;
  };
  const VEXFaceOutline outline(face);
  const auto& [uLow, uHigh, vLow, vHigh] = outline.GetBox();
  // Moves a parameter a millionth of the way towards the middle of the box: 0 in a range from 0 to
  // 10 becomes 0.000005.
  const auto drawIn = [](double at, double low, double high) { // a border may count as outside
    constexpr double part = 1e-6;
    return at + part * ((low + high) / 2 - at);
  };
  const Place at = {drawIn(u.ParameterAssociatedToVertexRank(row), uLow, uHigh),
                    drawIn(v.ParameterAssociatedToVertexRank(column), vLow, vHigh)};
  // The pole may belong to a part of the surface that the face has trimmed away.
  if (!outline.Contains(at.u, at.v))
    return;
  const Ground ground = GroundOf(face, outline);
  // Unlike in LookAt, the climb starts even if this place lies below the record, since a peak
  // between the samples may still rise above it.
  Climb(ground, at, Measure(ground.pointAt(at)), {stretch(u, row) / 2, stretch(v, column) / 2});
}

/// So many to each edge round a face, and the ends of a wire.
std::vector<VEXMathPoint> PointsOnBorders(const VEXListPtrVEXCell& cells, int number) {
  // The order follows the cells and their borders, because HaveBordersMoved compares two such
  // lists point by point.
  std::vector<VEXMathPoint> points;
  for (const VEXCell* cell : cells)
    for (const auto& border : cell->GetBorders())
      if (const auto* edge = dynamic_cast<const VEXEdge*>(border.cell)) {
        const auto [low, high] = VEXRangeOf(edge);
        const auto curve = VEXAdaptor(edge->GetCurve());
        for (int i = 0; i <= number; ++i)
          points.push_back(VEXFromKernel(curve->Value(low + (high - low) * i / number)));
      } else if (const auto* vertex = dynamic_cast<const VEXVertex*>(border.cell)) {
        points.push_back(vertex->GetMathPoint());
      }
  return points;
}

/// Whether borders have moved farther than a distance, or are others now.
bool HaveBordersMoved(const VEXListPtrVEXCell& cells, const VEXListPtrVEXCell& before, double distance, int density) {
  constexpr double rounding = 1e-9; // by which a border that stays may move
  // Some slack is allowed beyond the distance found: 8 at a density of 8 gives 9. At a distance of
  // 0 the rounding remains as the limit.
  const double most = std::max(distance * (1 + 1. / density), rounding);
  const auto stays = [most](const VEXMathPoint& now, const VEXMathPoint& then) { return now.DistanceTo(then) <= most; };
  // Lists of different length are unequal as well, so an added or lost border edge counts as
  // moved.
  return !std::ranges::equal(PointsOnBorders(cells, density), PointsOnBorders(before, density), stays);
}

} // namespace

std::optional<VEXBodyDeviation> VEXFindDeviation(const VEXBody* body, const VEXBody* from, int density) {
  return VEXGuard([&]() -> std::optional<VEXBodyDeviation> {
    Survey survey(from);
    if (!survey.HasTargets())
      return {};
    const VEXListPtrVEXCell cells = CellsOf(body), before = CellsOf(from);
    for (int i = 1; i <= cells.Size(); ++i)
      if (const auto* face = dynamic_cast<const VEXFace*>(cells[i]))
        survey.Look(*face, density);
      else if (const auto* edge = dynamic_cast<const VEXEdge*>(cells[i]))
        survey.Look(*edge, density * density);
      else
        survey.Look(static_cast<const VEXVertex&>(*cells[i]));
    survey.LookRound(cells, before, density);
    VEXBodyDeviation farthest = survey.GetFarthest();
    // Still negative if no point of the body was measured.
    if (farthest.distance < 0)
      return {};
    // A body that has drawn back lies within one of its kind, but leaves some of its border.
    if (body->GetDimension() == from->GetDimension() && HaveBordersMoved(cells, before, farthest.distance, density)) {
      // Starts from the distance found, so that only a farther place on the other body counts.
      // Just its borders and moved control points are looked at, not the inside of its faces.
      Survey back(body, farthest.distance);
      back.LookRound(before, cells, density);
      // In this survey the point lies on the other body and the foot on the measured one, so the
      // two are swapped back for the result.
      if (const VEXBodyDeviation& left = back.GetFarthest(); left.distance > farthest.distance)
        farthest = {left.foot, left.point, left.distance};
    }
    return farthest;
  });
}
