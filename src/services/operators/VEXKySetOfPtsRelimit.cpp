/*
 * Cuts a line on a surface to the blocks of points that lie in a face. Run first turns a curve, if
 * set, into points; RunFromSet then refines them, finds the blocks, carries them on to the border
 * and lets Store write the parameters and block numbers that GetResult hands over. Mode 3 with a
 * curve goes through RunFromCurve instead, which projects the curve onto the face. Blocks are
 * indices into the shared set of points, so points are inserted before the blocks are found, or
 * else the blocks behind them are shifted.
 */
#include "VEXKySetOfPtsRelimit.h"

#include <algorithm>
#include <cmath>

#include "VEXHybProject.h"
#include "VEXIntersection.h"
#include "VEXKyLibraryName.h"
#include "VEXKyPCurveTessStore.h"
#include "VEXKyTopologyServices.h"
#include "VEXMathConstant.h"
#include "VEXPositionPtFaceOperator.h"
#include "VEXStraightWay.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"
#include "VEXVisuSettings.h"
#include "VEXXHContext.h"

namespace {

// The set of points reads and writes both numbers through the address of u, so v must follow
// directly and nothing may come between them. The product of two pairs is the dot product.
struct Pair {
  double u, v;
  friend Pair operator-(Pair a, Pair b) { return {a.u - b.u, a.v - b.v}; }
  friend double operator*(Pair a, Pair b) { return a.u * b.u + a.v * b.v; }
};

Pair PairAt(const VEXMathSetOfPointsND& points, int i) {
  Pair at;
  points.GetPoint(i, &at.u);
  return at;
}

} // namespace

VEXKySetOfPtsRelimit::VEXKySetOfPtsRelimit(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                           VEXFace* face, VEXMathSetOfPointsND* points, VEXMathImplicitSystem* equation,
                                           VEXMathIntervalND* interval)
    : _factory(factory), _data(configuration), _face(face), _points(points), _equation(equation) {
  if (interval)
    _interval = *interval;
}

void VEXKySetOfPtsRelimit::Run(int mode, const VEXSurface* surface) {
  if (!_points || !_factory)
    return;
  // The surface of the face wins over the one passed in, which counts only without a face.
  _surface = _face ? _face->GetSurface() : surface;
  if (!_surface)
    return;
  // Without a curve, mode 3 runs on below and acts like mode 2.
  if (_curve && mode == 3)
    return RunFromCurve();
  if (_curve) {
    VEXCrvLimits limits;
    _curve->GetLimits(limits);
    _points->Reset();
    TesselatePCurve(_curve, limits);
  }
  RunFromSet(mode);
}

void VEXKySetOfPtsRelimit::GetResult(VEXSurParam*& params, VEXRawCollint*& blocks) {
  // Ownership passes to the caller, so a second call without a new run gives null. Null also comes
  // out when the run stopped before Store.
  params = _params.release();
  blocks = _blocks.release();
}

void VEXKySetOfPtsRelimit::TesselatePCurve(VEXPCurve* curve, const VEXCrvLimits& limits) {
  VEXMathBox box;
  curve->GetBoundingBox(limits, box);
  // Without a fixed accuracy the sag follows the size of the curve: a box diagonal of 200 and a
  // proportional value of 0.2 give 200 / 2 * 0.2 * 0.01 = 0.2.
  const double accuracy =
      VEXVisuSettings::Get3DAccuracyMode()
          ? VEXVisuSettings::GetFixed3DAccuracy()
          : box.GetLow().DistanceTo(box.GetHigh()) / 2 * VEXVisuSettings::GetProportional3DAccuracy() * 0.01;
  VEXTessSettings settings(0.1, VEXMathInfinite, VEXPI / 4, 0, 2, 3, VEXKyLibraryName);
  // The floor of ten length tolerances keeps a tiny curve from asking for an endlessly fine
  // tessellation.
  settings.Set1DSag(std::max(10 * _factory->GetToleranceObject().GetLengthTolerance(), accuracy));
  settings.SetMaxAngle(VEXVisuSettings::GetMaximumAngle() / 4);
  VEXXHContext::Run([&] {
    VEXTessellate tessellate(nullptr, &settings, _data.GetSoftwareConfiguration(), VEXKyLibraryName);
    VEXKyPCurveTessStore store(_points, curve);
    tessellate.AddCurve(curve, limits);
    tessellate.Run(store);
    tessellate.GetEdges(store);
  });
}

VEXSurParam VEXKySetOfPtsRelimit::ParamOf(int i) const {
  const Pair at = PairAt(*_points, i);
  return _surface->CreateParam(at.u, at.v);
}

// A line of points

/// One point more near either end.
void VEXKySetOfPtsRelimit::RefineEnds() {
  const int n = _points->GetNumberOfPoints();
  // With two points both halves would fall on the same middle, so quarters are used: 0 and 8
  // become 0, 2, 6, 8. Longer lines take the middle of the first and last stretch.
  const double part = n == 2 ? 0.25 : 0.5;
  auto* withVectors = dynamic_cast<VEXMathSetOfPointsNDWithVectors*>(_points);
  const auto between = [part](Pair end, Pair next) {
    return Pair{(1 - part) * end.u + part * next.u, (1 - part) * end.v + part * next.v};
  };
  const auto vectorAt = [&](int i) {
    Pair vector{};
    if (withVectors)
      withVectors->GetVector(i, &vector.u);
    return vector;
  };
  const Pair first = between(PairAt(*_points, 0), PairAt(*_points, 1));
  const Pair last = between(PairAt(*_points, n - 1), PairAt(*_points, n - 2));
  const Pair alongFirst = between(vectorAt(0), vectorAt(1)), alongLast = between(vectorAt(n - 1), vectorAt(n - 2));
  // The far end goes first, while n - 1 still is the index of the last point. The insertion at 1
  // then pushes this new point on to n, where its vector is set below.
  _points->InsertPoint(n - 1, &last.u);
  _points->InsertPoint(1, &first.u);
  if (withVectors) {
    withVectors->ReplaceVector(1, &alongFirst.u);
    withVectors->ReplaceVector(n, &alongLast.u);
  }
}

void VEXKySetOfPtsRelimit::RunFromSet(int mode) {
  // Not to be used after RefineEnds, as inserting points may move the array. A NaN or infinite
  // coordinate ends the run without a result.
  const double* numbers = _points->GetCoord();
  if (_points->GetNumberOfPoints() < 2 ||
      !std::all_of(numbers, numbers + 2 * _points->GetNumberOfPoints(), [](double at) { return std::isfinite(at); }))
    return;
  RefineEnds();
  // Everything is one block here, the two added points included: a line given by 2 points is
  // stored as 4, 0, 4.
  if (mode < 1 || !_face || IsABasicFace(_face))
    return Store({{0, _points->GetNumberOfPoints()}});
  FindParts();
  if (mode >= 2)
    MarkPartsAndHoles();
  std::vector<Block> blocks = FindBlocks();
  if (mode >= 2)
    ReachBorder(blocks);
  Store(blocks);
}

/// A straight line is cut at the borders as a whole, so that it is placed by few points.
void VEXKySetOfPtsRelimit::FindParts() {
  const int last = _points->GetNumberOfPoints() - 1;
  const Pair start = PairAt(*_points, 0), way = PairAt(*_points, last) - start;
  double before = 0;
  // A line that ends where it starts has no way to measure along and counts as not straight. This
  // also keeps the divisions by way * way here and in RatioOf from dividing by zero.
  _isStraight = way * way > 0;
  for (int i = 1; _isStraight && i <= last; ++i) {
    const Pair here = PairAt(*_points, i) - start;
    const double ratio = here * way / (way * way), aside = here.u * way.v - here.v * way.u;
    // The points must not run backwards, and may lie off the chord by 1e-9 of its length at most.
    // With way (10, 0), the point (4, 0.1) has ratio 0.4 and aside -1, far over the bound of 1e-7,
    // so the line is not straight.
    _isStraight = ratio >= before && std::abs(aside) <= 1e-9 * (way * way);
    before = ratio;
  }
  _parts.clear();
  if (!_isStraight)
    return;
  if (auto parts = VEXPartsOfStraightWay(_face, ParamOf(0), ParamOf(last)))
    _parts = std::move(*parts);
  else
    _isStraight = false;
}

double VEXKySetOfPtsRelimit::RatioOf(int i) const {
  const Pair start = PairAt(*_points, 0), way = PairAt(*_points, _points->GetNumberOfPoints() - 1) - start;
  return (PairAt(*_points, i) - start) * way / (way * way);
}

/// A part or a hole between two points gets one too.
void VEXKySetOfPtsRelimit::MarkPartsAndHoles() {
  std::vector<double> bounds;
  for (const auto& [from, to] : _parts)
    bounds.insert(bounds.end(), {from, to});
  // The bounds of parts in a row enclose parts and holes in turn: 0.1 to 0.2 and 0.6 to 0.9 also
  // give the hole 0.2 to 0.6. A part without a point would be lost in FindBlocks, and a hole
  // without one would join its neighbours into one block.
  for (std::size_t k = 0; k + 1 < bounds.size(); ++k) {
    const double from = bounds[k], to = bounds[k + 1];
    int next = 1;
    while (RatioOf(next) <= from)
      ++next;
    // A point lies strictly between the bounds already. Otherwise the middle is inserted: with
    // points at 0, 0.25, 0.75 and 1, the part 0.3 to 0.4 gets one at 0.35, before index 2.
    if (RatioOf(next) < to)
      continue;
    const Pair start = PairAt(*_points, 0), way = PairAt(*_points, _points->GetNumberOfPoints() - 1) - start;
    const double ratio = (from + to) / 2, at[] = {start.u + ratio * way.u, start.v + ratio * way.v};
    _points->InsertPoint(next, at);
    if (auto* withVectors = dynamic_cast<VEXMathSetOfPointsNDWithVectors*>(_points)) {
      double along[2];
      // On a straight line the vector of the point before will do for the new one.
      withVectors->GetVector(next - 1, along);
      withVectors->ReplaceVector(next, along);
    }
  }
}

bool VEXKySetOfPtsRelimit::IsInPart(int i) const {
  // The margin lets a point right on a bound count as inside despite rounding.
  const double ratio = RatioOf(i), near = 1e-9;
  return std::any_of(_parts.begin(), _parts.end(),
                     [&](const auto& part) { return ratio >= part.first - near && ratio <= part.second + near; });
}

std::vector<VEXKySetOfPtsRelimit::Block> VEXKySetOfPtsRelimit::FindBlocks() {
  constexpr short outside = 1;
  const int number = _points->GetNumberOfPoints();
  // Stays empty for a straight line, whose points are placed by their ratios; the locations are
  // then not read.
  std::vector<VEXSurParam> params;
  for (int i = 0; i < number && !_isStraight; ++i)
    params.push_back(ParamOf(i));
  const std::unique_ptr<VEXPositionPtFaceOperator> position(VEXCreatePositionPtFaceOperator(
      _factory, _data.GetSoftwareConfiguration(), static_cast<int>(params.size()), params.data(), _face));
  position->Run();
  std::vector<Block> blocks;
  bool inside = false;
  for (int i = 0; i < number; ++i) {
    const bool wasInside = inside;
    // Whatever is not plainly outside counts as inside. The answers out, in, in, out, in give the
    // blocks {1, 2} and {4, 1}.
    inside = _isStraight ? IsInPart(i) : static_cast<short>(position->GetLocations()[i]) != outside;
    if (inside && !wasInside)
      blocks.push_back({i, 0});
    if (inside)
      ++blocks.back().count;
  }
  return blocks;
}

/// Where the line leaves the face between one of its points inside and the next one outside.
std::optional<VEXKySetOfPtsRelimit::Hit> VEXKySetOfPtsRelimit::FindBorder(int inside, int outside) const {
  const double near = _factory->GetToleranceObject().GetParametricTolerance();
  const Pair from = PairAt(*_points, inside), to = PairAt(*_points, outside), way = to - from;
  // Points this close have no usable direction between them, and way * way is a divisor below.
  if (way * way <= near * near)
    return std::nullopt;
  const VEXTemporary<VEXPLine> line(_factory->CreatePLine(_face->GetSurface(), ParamOf(inside), ParamOf(outside)));
  std::optional<Hit> nearest;
  // Positions run from 0 at the inside point to 1 at the outside one, so 2 is beaten by any
  // meeting between them. Of meetings at 0.25 and 0.75 the first is kept, as the line leaves the
  // face there.
  double least = 2;
  for (const auto& border : _face->GetBorders()) {
    const auto* edge = static_cast<VEXEdge*>(border.cell);
    VEXCrvParam start, end;
    VEXPCurve* curve = edge->GetPCurve(_face, 0, &start, &end);
    const bool isSeam = edge->GetPCurve(_face, 1) != edge->GetPCurve(_face, -1); // the face goes on behind it
    if (!curve || isSeam)
      continue;
    const std::unique_ptr<VEXIntersection> meeting(
        VEXCreateIntersection(_factory, _data.GetSoftwareConfiguration(), line, curve, 1));
    // The border counts only over the stretch its edge uses, and the limits are put in rising
    // order because an edge may run against its curve.
    meeting->SetLimits(2, start < end ? VEXCrvLimits(start, end) : VEXCrvLimits(end, start));
    meeting->Run();
    for (int i = 1; i <= meeting->GetNumberOfPoints(); ++i) {
      VEXCrvParam at;
      VEXSurParam param;
      meeting->GetParam(i, 1, at);
      line->EvalParam(at, param);
      const Pair hit{param.GetU(), param.GetV()};
      const double along = (hit - from) * way / (way * way);
      if (along < least && (hit - from) * (hit - from) > near * near) { // else the point is on the border already
        least = along;
        nearest = Hit{hit.u, hit.v, {}};
      }
    }
  }
  if (nearest)
    MoveOntoLine(inside, outside, *nearest);
  return nearest;
}

/// Between two points the line itself may run beside the straight way.
void VEXKySetOfPtsRelimit::MoveOntoLine(int inside, int outside, Hit& hit) const {
  if (!_equation || !_interval)
    return;
  const Pair from = PairAt(*_points, inside), to = PairAt(*_points, outside), way = to - from;
  VEXMathSetOfPointsND solutions(2);
  // The way and its product with the hit describe the straight line through the hit at right
  // angles to the way.
  _equation->Solve(*_interval, &way.u, Pair{hit.u, hit.v} * way, solutions);
  for (int i = 0; i < solutions.GetNumberOfPoints(); ++i) {
    const Pair at = PairAt(solutions, i), back = to - at, forth = at - from;
    const double product = back * forth;
    // Keeps a solution only if the path over it turns by 45 degrees at most, so that another
    // branch is not taken. From (0, 0) to (2, 0), the point (1, 0.3) passes with 0.83 against
    // 0.59, while (1, 0.5) fails with 0.56 against 0.78. If none passes, the hit stays on the
    // straight way, without a tangent.
    if (product < 0 || product * product < 0.5 * (back * back) * (forth * forth))
      continue;
    hit = {at.u, at.v, std::array<double, 2>()};
    _equation->GetTangent(&at.u, hit.tangent->data());
    return;
  }
}

void VEXKySetOfPtsRelimit::MovePoint(int i, const Hit& hit) {
  const double to[] = {hit.u, hit.v};
  _points->ReplacePoint(i, to);
  // Without a tangent from the equation the point keeps the vector it had.
  if (auto* withVectors = dynamic_cast<VEXMathSetOfPointsNDWithVectors*>(_points); withVectors && hit.tangent)
    withVectors->ReplaceVector(i, hit.tangent->data());
}

/// Each block goes on to where the line leaves the face. From the last one, since points may be added.
void VEXKySetOfPtsRelimit::ReachBorder(std::vector<Block>& blocks) {
  // Points inserted below do not spoil this count: it is compared with the last index for the last
  // block, before any insertion, and an earlier block ends too far in front to reach it.
  const int number = _points->GetNumberOfPoints();
  for (std::size_t b = blocks.size(); b-- > 0;) {
    Block& block = blocks[b];
    const int end = block.start + block.count;
    // Next to the ends of the line lie extra points: these are moved instead of the ends.
    if (const auto hit = end < number ? FindBorder(end - 1, end) : std::nullopt) {
      // The first point outside is pulled back to the border and joins the block, unless it is the
      // end of the line. Of 6 points, block {2, 2} moves point 4 and grows to 3; block {2, 3}
      // would need point 5, so it moves its own point 4 and stays at 3.
      MovePoint(end == number - 1 ? end - 1 : end, *hit);
      block.count += end == number - 1 ? 0 : 1;
    }
    const auto hit = block.start > 0 ? FindBorder(block.start, block.start - 1) : std::nullopt;
    if (!hit)
      continue;
    // Point 0 is the start of the line and stays, so the added point 1 moves and the block does
    // not grow.
    if (block.start == 1) {
      MovePoint(1, *hit);
      continue;
    }
    // With blocks {0, 3} and {4, 3} only point 3 lies between. The later block gets a new point at
    // index 4 and keeps its start, and the earlier one can still pull point 3 to its own border.
    if (b > 0 && blocks[b - 1].start + blocks[b - 1].count == block.start - 1) { // the block before needs that point
      const double room[] = {hit->u, hit->v};
      _points->InsertPoint(block.start, room);
      if (auto* withVectors = dynamic_cast<VEXMathSetOfPointsNDWithVectors*>(_points)) {
        double along[2];
        withVectors->GetVector(block.start - 1, along);
        withVectors->ReplaceVector(block.start, along);
      }
      // The blocks behind were finished before this insertion and have to move along with their
      // points.
      for (std::size_t later = b + 1; later < blocks.size(); ++later)
        ++blocks[later].start;
    } else {
      --block.start;
    }
    ++block.count;
    MovePoint(block.start, *hit);
  }
  // A single point makes no line. Mode 1 does not come here and keeps such blocks.
  const auto isPoint = [](const Block& block) { return block.count < 2; };
  blocks.erase(std::remove_if(blocks.begin(), blocks.end(), isPoint), blocks.end());
}

void VEXKySetOfPtsRelimit::Store(const std::vector<Block>& blocks) {
  const int number = _points->GetNumberOfPoints();
  _params = std::make_unique<VEXSurParam[]>(static_cast<std::size_t>(number));
  for (int i = 0; i < number; ++i)
    _params[static_cast<std::size_t>(i)] = ParamOf(i);
  _blocks = std::make_unique<VEXRawCollint>();
  // Ten points with blocks {2, 3} and {7, 2} are written as 10, 2, 3, 7, 2. A line wholly outside
  // leaves just the 10, unlike a run that stopped, which leaves null.
  _blocks->Append(number);
  for (const Block& block : blocks) {
    _blocks->Append(block.start);
    _blocks->Append(block.count);
  }
}

// A curve as a whole

void VEXKySetOfPtsRelimit::RunFromCurve() {
  if (!_face)
    return;
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  VEXCurve* curve = _curve;
  short along = 1;
  const std::unique_ptr<VEXTopWire> creation(VEXCreateTopWire(_factory, &_data, 1, &curve, &limits, &along));
  creation->SetFreezeMode(0);
  creation->Run();
  const VEXTemporary<VEXBody> wire(creation->GetResult()), alone(_factory->CreateBody(1, "Unknown"), 1);
  if (!wire)
    return;
  // The face is put into a body of its own so that the curve is projected onto it and not onto its
  // neighbours.
  VEXDomain* shell = alone->CreateDomain(2);
  shell->AddCell(_face);
  alone->AddDomain(shell);
  const std::unique_ptr<VEXHybProject> pose(VEXCreateTopPoseSur(_factory, &_data, wire, alone));
  pose->SetCoveredFaces(_face);
  pose->Run();
  const VEXTemporary<VEXBody> laid(pose->GetResult(), 1);
  if (!laid)
    return;
  // Done only once the projection has given a body, so that a failure before this leaves the
  // caller's points as they were.
  _points->Reset();
  std::vector<Block> blocks;
  VEXListPtrVEXCell edges;
  laid->GetAllCells(edges, 1);
  for (VEXCell* cell : edges) {
    auto* edge = static_cast<VEXEdge*>(cell);
    VEXCurve* on = GetRefCurve(edge, _face->GetSurface());
    VEXCrvParam start, end;
    if (!dynamic_cast<VEXPCurve*>(on) || !GetLimitsOfEdge(edge, on, start, end))
      continue;
    // Tessellating adds to the points already there, so the growth is the length of this block,
    // one for each edge laid down.
    const int before = _points->GetNumberOfPoints();
    TesselatePCurve(static_cast<VEXPCurve*>(on), start < end ? VEXCrvLimits(start, end) : VEXCrvLimits(end, start));
    blocks.push_back({before, _points->GetNumberOfPoints() - before});
  }
  Store(blocks);
}
