/*
 * Replaces the edges of a wire by one spline, or two neighbouring faces by one fitted surface, as
 * closely as a tolerance asks. Both operators supply a Join, which builds a body and tells how far
 * it strays and which cells it came from. Finding the threshold and running share that Join: the
 * first throws its trial bodies away, the second keeps one if it is close enough and notes the
 * merge. For faces, each is seen as a rectangle beginning at the common edge, which gives both the
 * same coordinates along it and lets one fit run across.
 */
#include "VEXTopConcatenation.h"

#include <algorithm>
#include <array>

#include "VEXBorderWay.h"
#include "VEXExactSpline.h"
#include "VEXKernelBridge.h"
#include "VEXPointSurface.h"
#include "VEXTopCreation.h"
#include "VEXWholeSkin.h"

// Joins as exactly as can be asked for, and takes what was reached as the first answer. Each trial
// really builds a body, which is removed at once.
int VEXTopConcatenation::GetThreshold(double& least) {
  const auto reach = [this](double tolerance) {
    const Joined joined = Join(tolerance);
    GetFactory()->Remove(joined.body, 1);
    return joined.deformation;
  };
  const double exact = GetFactory()->GetResolution() / 100;
  // The small surplus keeps rounding from failing a later run with this very threshold. If 4e-4
  // was reached, 4.004e-4 is returned, or less if the loop finds it: it tries 2.002e-4 next, and
  // goes on halving while the fit keeps to what was asked.
  least = std::max(1.001 * reach(exact), exact);
  // Where that much can't be reached, the pieces have gathered in the worst places and lack in others.
  while (least > exact && reach(least / 2) <= least / 2)
    least /= 2;
  return 0;
}

int VEXTopConcatenation::Run() {
  // Cleared first, so that a run that throws leaves neither a result nor notes of an earlier one.
  _made = {};
  SetResult(nullptr);
  const Joined joined = Join(_threshold);
  _deformation = joined.deformation;
  // The deformation is stored before this, so it can be read after a refusal too. The body has no
  // owner yet and must be removed here.
  if (joined.deformation > _threshold) {
    GetFactory()->Remove(joined.body, 1);
    throw VEXError("One cell in place of these deforms them more than is allowed");
  }
  SetResult(joined.body);
  VEXListPtrVEXCell cells;
  // The dimension of the sources picks the new cell: an edge for edges, a face for faces. All of
  // them are noted as merged into that one, the first in a list that counts from 1.
  joined.body->GetAllCells(cells, joined.from.front()->GetDimension());
  for (VEXCell* from : joined.from)
    _made.Note(VEXHDKJournal::Merge, from, cells[1]);
  _made.NoteBorders({cells[1]});
  return 0;
}

// Samples the wire as one way from 0 to 1 and fits a spline to it in space.
VEXTopConcatenation::Joined VEXTopConcatenateCrvOperator::Join(double tolerance) {
  VEXListPtrVEXCell edges;
  _wire->GetAllCells(edges, 1);
  if (edges.Size() == 0 || _wire->GetNumberOfDomains() != 1)
    throw VEXError("Only the edges of one wire become one");
  const VEXBorderWay way(_wire->GetDomain(1), true);
  // Two lists are needed: the joints go to the source, while the knots to start from are made of
  // the ends alone.
  std::vector<VEXFitBreak> ends = {{0, 0}, {1, 0}}, breaks = ends;
  for (const double joint : way.GetJoints()) // most is lost there; the new edge is smooth all the same
    breaks.push_back({joint, 3});
  const VEXFitSource source{3, VEXSortBreaks(breaks),
                            [&way](double at, int) {
                              const VEXMathPoint point = way.GetPoint(at);
                              return std::vector<double>{point.x, point.y, point.z};
                            },
                            [&way](double at, const std::vector<double>& fitted) {
                              // Compares points at the same parameter. The nearest point of the
                              // wire can't be farther away, so the deviation is not understated in
                              // such a place.
                              return way.GetPoint(at).DistanceTo({fitted[0], fitted[1], fitted[2]});
                            }};
  // The last number grows with the wire, to 24 for three edges.
  const VEXFitted fit = VEXFitWithin(source, VEXFitKnots(5, ends), tolerance, 8 * edges.Size());
  VEXEdgeOperator edge(GetFactory(), nullptr, VEXWrap(GetFactory(), Handle(Geom_Curve)(VEXMakeSpline(fit))));
  edge.Run();
  Joined joined{edge.GetResult(), fit.deviation, {}};
  for (VEXCell* from : edges)
    joined.from.emplace_back(from);
  return joined;
}

namespace {

/// The rectangle of parameters around a face, seen from one of its sides: along it from 0 to 1, and away from it.
class Rectangle {
public:
  Rectangle(const VEXFace* face, const VEXEdge* side)
      : _face(face), _side(side), _surface(face->GetSurface()), _curve(side->GetPCurve(face)) {
    VEXSurLimits box;
    face->GetLimits(box);
    box.GetExtremities(_low[0], _low[1], _high[0], _high[1]);
    VEXCrvParam start, end;
    side->GetParams(start, end);
    _start = start.GetParam();
    _end = end.GetParam();
    // Without a curve on the face no side can be found; _across stays -1, and HasSide says no.
    if (!_curve)
      return;
    _kernelCurve = VEXKernelCurve2d(_curve);
    _kernelSurface = VEXKernelSurface(_surface);
    const std::array<double, 2> from = PlaceAt(_curve, start), to = PlaceAt(_curve, end);
    // For a side, one parameter stays at a limit while the other runs from limit to limit. With u
    // from 0 to 2 and v from 0 to 1, an edge from (0, 0) to (0, 1) is one: across is u, near is 0,
    // far is 2, and along it v goes from 0 to 1. A slanting edge, or one that stops halfway, fits
    // neither direction.
    for (const int across : {0, 1}) {
      const int along = 1 - across;
      const bool isSide = IsAt(across, from[across], to[across]) && IsOnSide(across, from[across]) &&
                          IsOnSide(along, from[along]) && IsOnSide(along, to[along]) &&
                          !IsAt(along, from[along], to[along]);
      if (!isSide)
        continue;
      _across = across;
      _near = IsAt(across, from[across], _low[across]) ? _low[across] : _high[across];
      // The sum of both limits less the near one is the opposite one, whichever the near one was.
      _far = _low[across] + _high[across] - _near;
      _first = from[along];
      _last = to[along];
    }
  }
  /// Whether the edge is a whole side of it, evenly where something is cut out of the rest.
  bool HasSide() const {
    // AddRims places borders in proportion between the ends of the side, while At follows the
    // parameter of its curve. They agree if that runs evenly, which is tested in the middle. A
    // filled face needs no rims, so it may be uneven.
    VEXCrvParam start(_start, 0, 0), end(_end, 0, 0), middle;
    middle.SetParam(0.5, start, end);
    return _across >= 0 &&
           (IsFilled() || IsAt(1 - _across, PlaceAt(_curve, middle)[1 - _across], (_first + _last) / 2));
  }
  /// Whether the face covers all of it.
  bool IsFilled() const {
    // Four edges in one outline, with the middle of each on a limit of the box, are taken as the
    // full rectangle. A hole adds a domain and rules it out.
    if (_face->GetNumberOfDomains() != 1 || _face->GetDomain(1)->GetNumberOfCells() != 4)
      return false;
    for (int i = 1; i <= 4; ++i) {
      const auto* edge = static_cast<const VEXEdge*>(_face->GetDomain(1)->GetCell(i));
      const VEXPCurve* on = edge->GetPCurve(_face);
      VEXCrvParam one, other, middle;
      edge->GetParams(one, other);
      middle.SetParam(0.5, one, other);
      if (!on || !(IsOnSide(0, PlaceAt(on, middle)[0]) || IsOnSide(1, PlaceAt(on, middle)[1])))
        return false;
    }
    return true;
  }

  // Needs a side to have been found. In the example of the constructor, At(0.5, 0.5) takes (0,
  // 0.5) on the edge, moves u to 1 and gives the surface at (1, 0.5).
  gp_Pnt At(double along, double away) const { // straight from the kernel: a merge asks for many thousands
    const gp_Pnt2d at = _kernelCurve->Value(_start + along * (_end - _start));
    const double to = _near + away * (_far - _near);
    return _across == 0 ? _kernelSurface->Value(to, at.Y()) : _kernelSurface->Value(at.X(), to);
  }
  // Adds up ten straight steps from the side to the far border, so a strongly curved face comes
  // out slightly short.
  double GetWidth() const { // in the middle
    return VEXGuard([this] {
      double width = 0;
      for (int i = 0; i < 10; ++i)
        width += At(0.5, i / 10.0).Distance(At(0.5, (i + 1) / 10.0));
      return width;
    });
  }

  /// Adds the other borders of the face, holes included, as they run along the side and, this wide, away from it.
  void AddRims(double width, std::vector<Handle(Geom2d_BSplineCurve)>& rims) const {
    for (int k = 1; k <= _face->GetNumberOfDomains(); ++k)
      for (VEXCell* cell : _face->GetDomain(k)->Collect(1)) {
        const auto* edge = static_cast<const VEXEdge*>(cell);
        VEXCrvParam start, end;
        // The common side is left out, as it lies inside the merged face and bounds nothing there.
        const VEXPCurve* on = edge == _side ? nullptr : edge->GetPCurve(_face, 0, &start, &end);
        if (!on)
          continue;
        // An edge may run against its curve, so the range is put in order.
        const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
        const Handle(Geom2d_BSplineCurve) rim = VEXExactSpline(VEXKernelCurve2d(on), low, high);
        if (rim.IsNull())
          throw VEXError("These faces cannot become one");
        for (int i = 1; i <= rim->NbPoles(); ++i) {
          const double place[] = {rim->Pole(i).X(), rim->Pole(i).Y()};
          // Shifting and stretching the poles moves the whole spline with them exactly. With a
          // width of -3, a pole halfway across goes to -1.5; the sign puts the first face on the
          // negative side of the common edge.
          rim->SetPole(
              i, {(place[1 - _across] - _first) / (_last - _first), (place[_across] - _near) / (_far - _near) * width});
        }
        rims.push_back(rim);
      }
  }

private:
  static std::array<double, 2> PlaceAt(const VEXPCurve* curve, const VEXCrvParam& t) {
    VEXSurParam at;
    curve->EvalParam(t, at);
    return {at.GetU(), at.GetV()};
  }
  // Relative to the size of the box in that direction, since u and v may have quite different
  // scales.
  bool IsAt(int i, double a, double b) const { return std::abs(a - b) <= 1e-6 * (_high[i] - _low[i]); }
  bool IsOnSide(int i, double a) const { return IsAt(i, a, _low[i]) || IsAt(i, a, _high[i]); }

  const VEXFace* _face;
  const VEXEdge* _side;
  VEXSurface* _surface;
  const VEXPCurve* _curve;
  Handle(Geom2d_Curve) _kernelCurve;
  Handle(Geom_Surface) _kernelSurface;
  double _low[2], _high[2], _start, _end;
  int _across = -1; // 0 u, 1 v; less: the edge is no whole side
  double _near = 0, _far = 0, _first = 0, _last = 0;
};

// Common vertices are passed over. Two edges in common give null just as none does: two halves of
// a tube meet twice, and one rectangle can't be laid across both.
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

// Gives 1 if there is no single common edge, 2 if it isn't a whole side of both faces, and 0 if
// they can be joined.
int VEXTopConcatenateSurOperator::Check() const {
  const VEXEdge* edge = FindCommonEdge(_faces[0], _faces[1]);
  if (!edge)
    return 1;
  return Rectangle(_faces[0], edge).HasSide() && Rectangle(_faces[1], edge).HasSide() ? 0 : 2;
}

VEXTopConcatenation::Joined VEXTopConcatenateSurOperator::Join(double tolerance) {
  if (Check() != 0)
    throw VEXError("These faces cannot become one");
  const VEXEdge* edge = FindCommonEdge(_faces[0], _faces[1]);
  // Both rectangles get the same edge and read its ends in the same order, so equal places along
  // it are the same point in space on either face.
  const Rectangle first(_faces[0], edge), second(_faces[1], edge);
  // Measured in space, as the parameters of the two surfaces needn't have the same scale. With
  // widths of 3 and 2, -1.5 is halfway into the first face and 1 halfway into the second; 0 is the
  // common edge.
  const double before = first.GetWidth(), behind = second.GetWidth();
  const auto points = [&](double along, double across) {
    return across < 0 ? first.At(along, -across / before) : second.At(along, across / behind);
  };
  const VEXFittedSurface fit =
      VEXFitSurface(new VEXPointSurface(points, {0, 1}, {-before, behind}), 5, 5, tolerance, 20, 20);
  // Two full rectangles make a full one, so the surface needs no trimming. Otherwise the remaining
  // borders and holes of both faces are carried over to bound the new one.
  if (first.IsFilled() && second.IsFilled())
    return {VEXMakeWholeSkin(GetFactory(), fit.surface), fit.deviation, {_faces[0], _faces[1]}};
  std::vector<Handle(Geom2d_BSplineCurve)> rims;
  first.AddRims(-before, rims);
  second.AddRims(behind, rims);
  return {VEXMakeSkinWithin(GetFactory(), fit.surface, rims), fit.deviation, {_faces[0], _faces[1]}};
}

VEXTopConcatenateCrvOperator* VEXCreateTopConcatenateCrvOperator(VEXGeoFactory* factory, VEXTopData* data,
                                                                 VEXBody* wire) {
  return new VEXTopConcatenateCrvOperator(factory, data, wire);
}
VEXTopConcatenateSurOperator* VEXCreateTopConcatenateSurOperator(VEXGeoFactory* factory, VEXTopData* data,
                                                                 VEXBody* body, VEXFace* first, VEXFace* second) {
  return new VEXTopConcatenateSurOperator(factory, data, body, first, second);
}
