/*
 * Closes the contour with curves that the operator makes itself. Two picked edges are completed by
 * moved copies of themselves, a contour on surfaces by one blend between the neighbours of its two
 * free ends. Both ways end in AddClosingSide, which builds a changed copy of the contour and hands
 * it to Accept. The copies build on each other: the moves found for edge 0 are stored in the
 * contour and serve edge 1 as well.
 */
#include "VEXBlendCurve.h"
#include "VEXCrvFittingToNurbsCrv.h"
#include "VEXKyAdvFillOperator.h"
#include "VEXKyEdgeEnds.h"

int VEXKyAdvFillOperator::CreateClosingEdge(int mode, int index) {
  return IsFull() ? 0 : mode == 1 ? CloseByCopy(index) : CloseByBlend();
}

/// The curve belongs to the new side.
void VEXKyAdvFillOperator::AddClosingSide(VEXCurve* curve) {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  Contour next = _contour;
  const VEXMathPoint from = next.sides.back().curve->EvalPoint(next.freeEnd);
  // The new curve may run either way, so the end farther from the old free end becomes the new
  // one.
  const bool runsBackwards =
      curve->EvalPoint(limits.GetHigh()).DistanceTo(from) < curve->EvalPoint(limits.GetLow()).DistanceTo(from);
  next.freeEnd = runsBackwards ? limits.GetLow() : limits.GetHigh();
  next.pick.SetParam(0.5, limits);
  next.last = {};
  // There is no support. The owner is shared because contours are copied whole, so the curve lives
  // as long as one of them holds it.
  next.sides.push_back(
      {curve, nullptr, limits.GetLow(), limits.GetHigh(), std::make_shared<VEXTemporary<VEXCurve>>(curve)});
  Accept(std::move(next));
}

// Copies of two edges

/// Each edge is moved by the way that the other one leads.
bool VEXKyAdvFillOperator::FindMoves() {
  const auto ends = [](const Side& side, const VEXCrvParam& free) { // the joint, the free end
    const bool isLowFree = free == side.low;
    return std::pair(side.curve->EvalPoint(isLowFree ? side.high : side.low),
                     side.curve->EvalPoint(isLowFree ? side.low : side.high));
  };
  const auto [joint0, start] = ends(_contour.sides[0], _contour.start);
  const auto [joint1, end] = ends(_contour.sides[1], _contour.freeEnd);
  const double near = 0.01 * _contour.shortest;
  const auto touch = [near](const VEXMathPoint& a, const VEXMathPoint& b) { return a.DistanceTo(b) <= near; };
  // Edges that already meet at both ends, in either pairing, leave nothing to close.
  if ((touch(joint0, joint1) && touch(start, end)) || (touch(joint0, end) && touch(start, joint1)))
    return false;
  // With edge 0 from (0,0) to (1,0) and edge 1 on to (1,2), the moves are (0,2) and (-1,0). The
  // copies then run from (0,2) to (1,2) and from (0,0) to (0,2), which completes the rectangle.
  _contour.moves = {{end - joint1, start - joint0}};
  return true;
}

int VEXKyAdvFillOperator::CloseByCopy(int index) {
  const auto isPicked = [](const Side& side) { return !side.made; };
  // Index 0 needs just the two picked edges, index 1 these and one made side, on which the free
  // end then lies.
  if (index < 0 || index > 1 || static_cast<int>(_contour.sides.size()) != 2 + index ||
      std::count_if(_contour.sides.begin(), _contour.sides.end(), isPicked) != 2)
    return 0;
  if (!_contour.moves && !FindMoves())
    return 2;
  const Side& side = _contour.sides[static_cast<std::size_t>(index)];
  // As exact as the contour is to be closed.
  const std::unique_ptr<VEXCrvFittingToNurbsCrv> fitting(VEXCreateCrvFittingToNurbsCrv(
      _factory, nullptr, side.curve, side.low, side.high, _factory->GetResolution(), 0, 1));
  fitting->Set3DMode();
  auto* copy = dynamic_cast<VEXNurbsCurve*>(fitting->GetCurve());
  if (!copy)
    return 0;
  // Poles count from 1. One shift for all of them moves a NURBS curve without changing its shape.
  for (int i = 1; i <= copy->GetKnotVector()->GetNumberOfVertices(); ++i) {
    VEXMathPoint pole;
    copy->GetOneControlPoint(i, pole);
    copy->SetOneControlPoint(i, pole + (*_contour.moves)[static_cast<std::size_t>(index)]);
  }
  AddClosingSide(copy);
  return 1;
}

// A curve between the neighbours

int VEXKyAdvFillOperator::CloseByBlend() {
  const auto isOnSurface = [](const Side& side) { return side.IsOnSurface(); };
  if (_contour.sides.empty() || !std::all_of(_contour.sides.begin(), _contour.sides.end(), isOnSurface))
    return 0;
  const auto neighbour = [](const Picked& picked, const VEXCrvParam& free) {
    // The nearer parameter tells which vertex is the free end; the start wins a tie.
    const bool isStart =
        std::abs(picked.start.GetParam() - free.GetParam()) <= std::abs(picked.end.GetParam() - free.GetParam());
    VEXVertex* vertex = isStart ? picked.edge->GetStartVertex() : picked.edge->GetEndVertex();
    const VEXEdge* next = FindContiguousEdge(vertex, picked.edge, picked.body);
    return GetEdgeEnd(next, next && next->GetStartVertex() == vertex);
  };
  const VEXKyEdgeEnd from = neighbour(_contour.first, _contour.start), to = neighbour(_contour.last, _contour.freeEnd);
  if (!from.curve || !to.curve)
    return 1;
  const std::unique_ptr<VEXBlendCurve> blend(VEXPGMCreateBlendCurve(_factory, from.curve, from.at, to.curve, to.at, 1));
  blend->SetWay(1, from.way);
  blend->SetWay(2, to.way);
  blend->Run();
  AddClosingSide(blend->GetNextResult());
  return 1;
}
