/*
 * Replaces several edges of a wire, or two neighbouring faces, by one cell with a single fitted
 * spline geometry. The shared base class leaves the fitting to Join, which returns the new body,
 * its deviation and the cells it came from. GetThreshold makes a trial join to learn how much
 * deformation is needed, and Run makes the real one and refuses it beyond the threshold.
 */
#include "VEXTopConcatenation.h"

#include <algorithm>

#include "VEXBorderWay.h"
#include "VEXKernelBridge.h"
#include "VEXPointSurface.h"
#include "VEXTopCreation.h"
#include "VEXWholeSkin.h"

int VEXTopConcatenation::GetThreshold(double& least) {
  const double exact = GetFactory()->GetResolution() / 100;
  // The trial asks for far more exactness than the resolution, and its body is removed at once, as
  // the deformation is all that is wanted.
  const Joined joined = Join(exact);
  GetFactory()->Remove(joined.body, 1);
  // The small margin keeps rounding from refusing the value when it is handed back as threshold: a
  // deformation of 0.02 gives 0.02002.
  least = std::max(1.001 * joined.deformation, exact);
  return 0;
}

int VEXTopConcatenation::Run() {
  _made = {};
  SetResult(nullptr);
  const Joined joined = Join(_threshold);
  // Stored before the check, so it is set even when Run throws.
  _deformation = joined.deformation;
  if (joined.deformation > _threshold) {
    GetFactory()->Remove(joined.body, 1);
    throw VEXError("One cell in place of these deforms them more than is allowed");
  }
  SetResult(joined.body);
  VEXListPtrVEXCell cells;
  // Edges are looked for if edges were joined, faces if faces were. The lists count from 1, so
  // cells[1] is the one new cell.
  joined.body->GetAllCells(cells, joined.from.front()->GetDimension());
  for (VEXCell* from : joined.from)
    _made.Note(VEXHDKJournal::Merge, from, cells[1]);
  _made.NoteBorders({cells[1]});
  return 0;
}

VEXTopConcatenation::Joined VEXTopConcatenateCrvOperator::Join(double tolerance) {
  VEXListPtrVEXCell edges;
  _wire->GetAllCells(edges, 1);
  if (edges.Size() == 0 || _wire->GetNumberOfDomains() != 1)
    throw VEXError("Only the edges of one wire become one");
  const VEXBorderWay way(_wire->GetDomain(1), true);
  // The breaks are the two ends alone, so the fit passes over the vertices between the edges and
  // rounds corners there; this shows in the deviation. It is measured between points at the same
  // parameter and so is never less than the distance to the nearest point of the wire.
  const VEXFitSource source{3,
                            {{0, 0}, {1, 0}},
                            [&way](double at, int) {
                              const VEXMathPoint point = way.GetPoint(at);
                              return std::vector<double>{point.x, point.y, point.z};
                            },
                            [&way](double at, const std::vector<double>& fitted) {
                              return way.GetPoint(at).DistanceTo({fitted[0], fitted[1], fitted[2]});
                            }};
  const VEXFitted fit = VEXFitWithin(source, VEXFitKnots(5, source.breaks), tolerance, 8 * edges.Size());
  VEXEdgeOperator edge(GetFactory(), nullptr, VEXWrap(GetFactory(), Handle(Geom_Curve)(VEXMakeSpline(fit))));
  edge.Run();
  Joined joined{edge.GetResult(), fit.deviation, {}};
  for (VEXCell* from : edges)
    joined.from.emplace_back(from);
  return joined;
}

namespace {

/// A face that covers a rectangle of parameters, seen from one of its sides: along it from 0 to 1, and away from it.
class Rectangle {
public:
  // Leaves _across at -1 unless the face has one domain of four cells and the side runs along a
  // full border of its parameter box. In a box of u 0 to 2 and v 0 to 5, a side from (2,0) to
  // (2,5) gives _across 0, _near 2 and _far 0.
  Rectangle(const VEXFace* face, const VEXEdge* side) : _surface(face->GetSurface()), _curve(side->GetPCurve(face)) {
    VEXSurLimits box;
    face->GetLimits(box);
    double low[2], high[2];
    box.GetExtremities(low[0], low[1], high[0], high[1]);
    VEXCrvParam start, end;
    side->GetParams(start, end);
    _start = start.GetParam();
    _end = end.GetParam();
    VEXSurParam first, last;
    if (!_curve || face->GetNumberOfDomains() != 1 || face->GetDomain(1)->GetNumberOfCells() != 4)
      return;
    _curve->EvalParam(start, first);
    _curve->EvalParam(end, last);
    const double from[] = {first.GetU(), first.GetV()}, to[] = {last.GetU(), last.GetV()};
    // Compares relative to the extent of the box, as u and v may have quite different scales.
    const auto isAt = [&](int i, double a, double b) { return std::abs(a - b) <= 1e-6 * (high[i] - low[i]); };
    for (const int across : {0, 1}) {
      const int along = 1 - across;
      const bool isWhole = isAt(across, from[across], to[across]) &&
                           ((isAt(along, from[along], low[along]) && isAt(along, to[along], high[along])) ||
                            (isAt(along, from[along], high[along]) && isAt(along, to[along], low[along])));
      if (!isWhole || !(isAt(across, from[across], low[across]) || isAt(across, from[across], high[across])))
        continue;
      _across = across;
      _near = isAt(across, from[across], low[across]) ? low[across] : high[across];
      // Mirrors _near within the box, which gives the opposite bound whichever of the two _near
      // is.
      _far = low[across] + high[across] - _near;
    }
    // The other sides must run along the rectangle too.
    for (int i = 1; _across >= 0 && i <= 4; ++i) {
      const auto* edge = static_cast<const VEXEdge*>(face->GetDomain(1)->GetCell(i));
      const VEXPCurve* on = edge->GetPCurve(face);
      VEXCrvParam one, other, middle;
      edge->GetParams(one, other);
      middle.SetParam(0.5, one, other);
      VEXSurParam at;
      if (on)
        on->EvalParam(middle, at);
      // Judged by the middle of the edge, which must lie on one of the four bounds.
      const double place[] = {at.GetU(), at.GetV()};
      const auto isOnSide = [&](int k) { return isAt(k, place[k], low[k]) || isAt(k, place[k], high[k]); };
      if (!on || !(isOnSide(0) || isOnSide(1)))
        _across = -1;
    }
  }
  bool IsWhole() const { return _across >= 0; }

  // The curve of the side supplies the parameter along it, and the one across is replaced by a
  // value between _near and _far. So away 0 is the side itself and 1 the opposite border.
  VEXMathPoint At(double along, double away) const {
    VEXSurParam at;
    _curve->EvalParam({_start + along * (_end - _start), 0, 0}, at);
    const double to = _near + away * (_far - _near);
    return _surface->EvalPoint(_across == 0 ? _surface->CreateParam(to, at.GetV()) : _surface->CreateParam(at.GetU(), to));
  }
  double GetWidth() const { // in the middle
    double width = 0;
    for (int i = 0; i < 10; ++i)
      width += At(0.5, i / 10.0).DistanceTo(At(0.5, (i + 1) / 10.0));
    return width;
  }

private:
  VEXSurface* _surface;
  const VEXPCurve* _curve;
  int _across = -1; // 0 u, 1 v; less: the edge is no whole side
  double _start, _end, _near = 0, _far = 0;
};

// Null when the faces share no edge or more than one, since the join needs one definite seam.
VEXEdge* FindCommonEdge(const VEXFace* first, const VEXFace* second) {
  VEXListPtrVEXCell common;
  first->GetCommonBorder(second, common);
  VEXEdge* found = nullptr;
  for (VEXCell* cell : common)
    if (cell->GetDimension() == 1) {
      if (found)
        return nullptr;
      found = static_cast<VEXEdge*>(cell);
    }
  return found;
}

} // namespace

// Returns 0 when the faces can be joined, 1 without a single common edge, and 2 when that edge is
// no whole side of a rectangle on both faces.
int VEXTopConcatenateSurOperator::Check() const {
  const VEXEdge* edge = FindCommonEdge(_faces[0], _faces[1]);
  if (!edge)
    return 1;
  return Rectangle(_faces[0], edge).IsWhole() && Rectangle(_faces[1], edge).IsWhole() ? 0 : 2;
}

VEXTopConcatenation::Joined VEXTopConcatenateSurOperator::Join(double tolerance) {
  if (Check() != 0)
    throw VEXError("These faces cannot become one");
  const VEXEdge* edge = FindCommonEdge(_faces[0], _faces[1]);
  // Both take their parameter along from the same edge, so equal values meet at the same point of
  // the seam.
  const Rectangle first(_faces[0], edge), second(_faces[1], edge);
  const double before = first.GetWidth(), behind = second.GetWidth();
  // The seam lies at across 0, and widths as range keep the speed across similar on both faces.
  // With widths 30 and 10 the range is -30 to 10, and -15 is halfway into the first face.
  const auto points = [&](double along, double across) {
    return VEXToKernel(across < 0 ? first.At(along, -across / before) : second.At(along, across / behind));
  };
  const VEXFittedSurface fit = VEXFitSurface(new VEXPointSurface(points, {0, 1}, {-before, behind}), 5, 5, tolerance, 20, 20);
  return {VEXMakeWholeSkin(GetFactory(), fit.surface), fit.deviation, {_faces[0], _faces[1]}};
}

VEXTopConcatenateCrvOperator* VEXCreateTopConcatenateCrvOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire) {
  return new VEXTopConcatenateCrvOperator(factory, data, wire);
}
VEXTopConcatenateSurOperator* VEXCreateTopConcatenateSurOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body,
                                                                 VEXFace* first, VEXFace* second) {
  return new VEXTopConcatenateSurOperator(factory, data, body, first, second);
}
