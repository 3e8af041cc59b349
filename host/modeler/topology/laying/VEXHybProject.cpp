/*
 * Projects the vertices or edges of one body onto the faces or wires of another, along a direction
 * or, without one, to the nearest place. Run gathers pieces, each a point or a range of a curve on
 * a face, drops those that are too short or too far away, and builds the resulting body from the
 * rest. On the way it fills the history for Report and the distances for GetDistance, so both tell
 * of the last run. An operator made for laying down skips all this and goes through LayDown
 * instead.
 */
#include "VEXHybProject.h"

#include <BRep_Builder.hxx>

#include <algorithm>
#include <array>

#include "VEXEdgeParts.h"
#include "VEXEdgeShapes.h"
#include "VEXFacePosition.h"
#include "VEXFaceStretches.h"
#include "VEXKernelBridge.h"
#include "VEXLayDownOperator.h"
#include "VEXMassProperties1D.h"
#include "VEXNearestParts.h"
#include "VEXPartsWhere.h"
#include "VEXProjection.h"
#include "VEXSearch.h"
#include "VEXTemporary.h"
#include "VEXWiresInFaces.h"

/// A point, or a part of a curve on a face.
struct VEXHybProject::Piece {
  // The cell that was projected; the history names it as the origin of what is made from this
  // piece.
  VEXCell_var from;
  double distance;
  VEXPoint_var point;
  VEXPCurve_var curve;
  // A range of the curve's parameters. KeepNearest and IsCovered also read it as a range of the
  // projected edge, so both curves have to share their parameters.
  double low = 0, high = 0;
};

VEXHybProject::VEXHybProject(VEXGeoFactory* factory, VEXTopData* data, VEXBody* what, VEXBody* onto,
                             const VEXMathDirection* along)
    : VEXTopOperator(factory, data), _what(what), _onto(onto) {
  if (along)
    _along = *along;
}
// Defaulted here, where the type behind _laid is complete, as deleting it needs.
VEXHybProject::~VEXHybProject() = default;

std::vector<VEXFace*> VEXHybProject::GetFaces() const {
  // A single covered face stands in for all those of the target.
  if (_covered)
    return {_covered};
  VEXListPtrVEXCell cells;
  _onto->GetAllCells(cells, 2);
  std::vector<VEXFace*> faces;
  for (VEXCell* cell : cells)
    faces.push_back(static_cast<VEXFace*>(cell));
  return faces;
}

void VEXHybProject::ProjectPointOntoWires(VEXVertex* vertex, std::vector<Piece>& pieces) const {
  const VEXMathPoint point = vertex->GetMathPoint();
  VEXListPtrVEXCell edges;
  _onto->GetAllCells(edges, 1);
  // A negative distance means that nothing has been found yet. A vertex without any foot adds no
  // piece.
  Piece nearest{vertex, -1};
  for (VEXCell* cell : edges) {
    const auto* edge = static_cast<VEXEdge*>(cell);
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    VEXProjection projection(GetFactory(), nullptr, point, edge->GetCurve()->GetReferenceCurve(),
                             _along ? &*_along : nullptr);
    // An edge may run against its curve, so its parameters are put in order first.
    projection.SetLimits(VEXCrvLimits(std::min(start, end), std::max(start, end)));
    if (projection.GetNumberOfSolutions() == 0 ||
        (nearest.distance >= 0 && projection.GetDistance() >= nearest.distance))
      continue;
    nearest.distance = projection.GetDistance();
    nearest.point = projection.GetPointOnCurve();
    GetFactory()->Remove(nearest.point); // a vertex will use it
  }
  if (!_along) { // a corner between edges may be nearer than all of their feet
    VEXListPtrVEXCell corners;
    _onto->GetAllCells(corners, 0);
    for (const VEXCell* corner : corners) {
      VEXListPtrVEXCell users;
      corner->GetUsers(_onto, users);
      const double distance = static_cast<const VEXVertex*>(corner)->GetMathPoint().DistanceTo(point);
      // Only a corner that more than one cell uses counts, so a point beyond a free end gets
      // nothing from here. Take edges from (-10, 0) and (0, -10) that join at (0, 0), and a point
      // at (3, 4): its feet (3, 0) and (0, 4) are off both edges, and the corner at distance 5 is
      // taken. A foot that is as near within the resolution is preferred.
      if (users.Size() > 1 && (nearest.distance < 0 || distance < nearest.distance - GetFactory()->GetResolution())) {
        nearest.distance = distance;
        nearest.point = GetFactory()->CreatePoint(static_cast<const VEXVertex*>(corner)->GetMathPoint());
        GetFactory()->Remove(nearest.point);
      }
    }
  }
  if (nearest.distance >= 0)
    pieces.push_back(nearest);
}

void VEXHybProject::ProjectPointOntoFaces(VEXVertex* vertex, std::vector<Piece>& all) const {
  const VEXMathPoint point = vertex->GetMathPoint();
  // Kept apart from the pieces of other vertices, so that two vertices with the same foot each
  // keep their own.
  std::vector<Piece> pieces;
  for (const VEXFace* face : GetFaces()) {
    VEXProjection projection(GetFactory(), nullptr, point, face->GetSurface(), _along ? &*_along : nullptr);
    projection.SetMode(1);
    for (int i = 1; i <= projection.GetNumberOfSolutions(); ++i) {
      VEXSurParam at;
      projection.GetParam(i, at);
      // Solutions are for the whole surface; those outside the face are left out, those on its
      // border stay.
      if (VEXPositionOnFace(face, at.GetU(), at.GetV()) > 0)
        continue;
      VEXPointOnSurface* foot = GetFactory()->CreatePointOnSurface(face->GetSurface(), at);
      const Piece piece{vertex, projection.GetDistance(i), foot};
      GetFactory()->Remove(foot);
      const bool isKnown = std::any_of(pieces.begin(), pieces.end(), [&](const Piece& other) { // on a common border
        return other.point->GetMathPoint().DistanceTo(piece.point->GetMathPoint()) <= GetFactory()->GetResolution();
      });
      if (!isKnown)
        pieces.push_back(piece);
    }
  }
  // Along a direction every foot stays, as on the front and the back of a solid; without one a
  // vertex has a single nearest foot.
  if (!_along && !pieces.empty())
    pieces = {*std::min_element(pieces.begin(), pieces.end(),
                                [](const Piece& a, const Piece& b) { return a.distance < b.distance; })};
  all.insert(all.end(), pieces.begin(), pieces.end());
}

/// Where an edge has feet on several faces, or several on one, the nearest counts.
void VEXHybProject::KeepNearest(const VEXEdge* edge, std::vector<Piece>& pieces) const {
  std::vector<VEXDistantPart> parts;
  for (const Piece& piece : pieces)
    parts.push_back({piece.low, piece.high, [edge, on = piece.curve](double t) {
                       return on->EvalPoint({t, 0, 0}).DistanceTo(edge->GetCurve()->EvalPoint({t, 0, 0}));
                     }});
  const auto left = VEXNearestParts(parts, GetFactory()->GetResolution() / 10);
  std::vector<Piece> nearest;
  for (std::size_t i = 0; i < pieces.size(); ++i)
    for (const auto& [low, high] : left[i]) {
      // A piece may come back in several parts, or in none when others are nearer all along. A
      // part that was cut gets its distance anew from its middle: of 0 to 10 cut to 0 to 4, at 2.
      // An uncut one keeps the distance it had.
      Piece piece = pieces[i];
      if (low != piece.low || high != piece.high)
        piece.distance = parts[i].distance((low + high) / 2);
      piece.low = low, piece.high = high;
      nearest.push_back(piece);
    }
  pieces = std::move(nearest);
}

/// The parts of an edge that come near enough to a face. Its surface alone doesn't tell them: pieces share it.
std::vector<std::pair<double, double>> VEXHybProject::FindNearParts(const VEXEdge* edge, const VEXFace* face) const {
  const auto [low, high] = VEXRangeOf(edge);
  // Without a limit there is nothing to cut away, and along a direction the nearest distance
  // doesn't tell how far the foot is.
  if (!_farthest || _along)
    return {{low, high}};
  VEXSurLimits limits;
  face->GetLimits(limits);
  const VEXNearestOnSurface::Limits box = VEXRange(limits);
  const VEXNearestOnSurface& surface = VEXSearch(face->GetSurface());
  const VEXEdgeCurve* curve = edge->GetCurve();
  return VEXPartsWhere(
      [&](double t) {
        const VEXMathPoint point = curve->EvalPoint({t, 0, 0});
        // The surface may go on past the face. With a limit of 2 and a flat face up to u = 10, a
        // point 1 above u = 15 passes the first test, but is about 5.1 from the box and fails the
        // second. The box takes no notice of holes; VEXFindStretches cuts those out later.
        return surface.Find(point).distance <= *_farthest && surface.Find(point, &box).distance <= *_farthest;
      },
      low, high);
}

void VEXHybProject::ProjectEdge(VEXEdge* edge, VEXFace* face, std::vector<Piece>& pieces) const {
  const auto [low, high] = VEXRangeOf(edge);
  const double near = GetFactory()->GetResolution();
  // Known means that points at 0.5, 0.2 and 0.8 of the new range all lie on one and the same
  // earlier piece. So a short piece within a longer one is dropped, but a long one that only
  // partly runs along a short one stays.
  const auto isKnown = [&](const VEXPCurve* curve, double first, double last) { // along a common border
    return std::any_of(pieces.begin(), pieces.end(), [&](const Piece& other) {
      const VEXNearestOnCurve::Range part{other.low, other.high};
      return std::ranges::all_of(std::array{0.5, 0.2, 0.8}, [&](double ratio) {
        const VEXMathPoint point = curve->EvalPoint({first + ratio * (last - first), 0, 0});
        return VEXSearch(other.curve).Find(point, &part).distance <= near;
      });
    });
  };
  // Each stretch within the face becomes a piece of its own, with the distance of the whole
  // projection. As pieces grows here, isKnown also sees the stretches of faces handled before.
  const auto cut = [&](const VEXPCurve_var& curve, double from, double to, double distance) {
    for (const auto& [first, last] : VEXFindStretches(VEXKernelCurve2d(curve), from, to, face))
      if (!isKnown(curve, first, last))
        pieces.push_back({edge, distance, nullptr, curve, first, last});
  };
  // The edge already lies on this surface, so its own curve is cut at distance 0 and neither the
  // direction nor the limit matters.
  if (VEXPCurve* own = edge->GetCurve()->GetCurveOn(face->GetSurface()))
    return cut(own, low, high, 0);
  VEXSurLimits box;
  face->GetLimits(box);
  for (const auto& [from, to] : FindNearParts(edge, face)) {
    if (to <= from)
      continue;
    const std::unique_ptr<VEXProjection> projection(
        VEXCreateProjection(GetFactory(), nullptr, edge->GetCurve(), VEXCrvLimits({from, 0, 0}, {to, 0, 0}),
                            face->GetSurface(), box, _along ? &*_along : nullptr, 1));
    projection->SetMode(1);
    for (int i = 1; i <= projection->GetNumberOfSolutions(); ++i) {
      const VEXPCurve_var curve(projection->GetCurve(i));
      GetFactory()->Remove(curve);
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      // Near parts were chosen by nearest distance to the box, so the distance of the projection
      // itself is checked as well.
      if (!_farthest || projection->GetDistance(i) <= *_farthest)
        cut(curve, limits.GetLow().GetParam(), limits.GetHigh().GetParam(), projection->GetDistance(i));
    }
  }
}

void VEXHybProject::MakePoints(const std::vector<Piece>& pieces, VEXBody* body) {
  for (const Piece& piece : pieces)
    if (piece.point) {
      VEXVertex* vertex = body->AddVertex(piece.point);
      // The vertex just added is in the last domain, so the distance has to be stored before the
      // next one is added.
      _distances[body->GetDomain(body->GetNumberOfDomains())] = piece.distance;
      _made.Note(VEXHDKJournal::Creation, piece.from, vertex);
    }
}

namespace {

/// Joined edges share their vertices also where their ends don't quite meet.
void KeepJoints(const VEXBody* wires, VEXCorners& corners) {
  // The first end seen at a vertex stands for it. If a second edge ends 0.002 away from there at
  // the same vertex, its end is entered together with the first point, and the corners can bring
  // both to one vertex.
  std::map<const VEXVertex*, VEXMathPoint> firstEnds;
  VEXListPtrVEXCell edges;
  wires->GetAllCells(edges, 1);
  for (const VEXCell* cell : edges) {
    const auto* edge = static_cast<const VEXEdge*>(cell);
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    for (const auto& [vertex, param] : {std::pair(edge->GetStartVertex(), start), {edge->GetEndVertex(), end}}) {
      const VEXMathPoint point = edge->GetCurve()->EvalPoint(param);
      corners.Add(point, firstEnds.emplace(vertex, point).first->second);
    }
  }
}

} // namespace

void VEXHybProject::MakeWires(const std::vector<Piece>& pieces, VEXBody* body) {
  VEXGuard([&] {
    TopoDS_Compound all;
    BRep_Builder().MakeCompound(all);
    VEXCorners corners(GetFactory()->GetResolution());
    // Has to come before any edge shape is made, since those take their ends from the corners.
    KeepJoints(_what, corners);
    std::vector<std::pair<TopoDS_Edge, const Piece*>> edges;
    for (const Piece& piece : pieces)
      if (piece.curve) {
        edges.emplace_back(VEXMakeEdgeShape(piece.curve, piece.low, piece.high, corners), &piece);
        BRep_Builder().Add(all, edges.back().first);
      }
    std::vector<VEXCell*> cells;
    for (const VEXDomain_var& wire : VEXDomainsOf(GetFactory(), all)) {
      body->AddDomain(wire);
      // A wire of several pieces is as far away as its farthest piece: 1, 3 and 2 give 3.
      double& distance = _distances.emplace(wire, 0).first->second;
      for (const auto& [shape, piece] : edges)
        if (VEXCell* cell = VEXKnownCell(GetFactory(), shape); wire->GetCellOrientation(cell) != 0) {
          distance = std::max(distance, piece->distance);
          _made.Note(VEXHDKJournal::Creation, piece->from, cell);
          cells.push_back(cell);
        }
    }
    // Borders are noted once for the cells of all wires, after each has its own entry.
    _made.NoteBorders(cells);
  });
}

/// What lies there already keeps its curve.
void VEXHybProject::LayDown() {
  _laid.reset();
  if (_what->GetDimension() == 1) {
    const VEXWiresInFaces own(GetFactory(), _what, GetFaces());
    // When the wires are in the faces already, their body is made directly and _laid stays null,
    // which makes Report write _made.
    if (own.IsAll() || (_covered && own.HasAllCurves())) {
      SetResult(own.MakeBody(_made));
      return;
    }
  }
  // The operator takes a body, so a single covered face is put into a shell of its own.
  VEXTemporary<VEXBody> alone(_covered ? GetFactory()->CreateBody() : nullptr);
  if (_covered) {
    VEXDomain* shell = alone->CreateDomain(2);
    shell->AddCell(_covered);
    alone->AddDomain(shell);
  }
  VEXTopData silent(GetTopData()->GetSoftwareConfiguration());
  _laid = std::make_unique<VEXLayDownOperator>(GetFactory(), &silent, _what,
                                               _covered ? alone : static_cast<VEXBody*>(_onto));
  _laid->Run();
  SetResult(_laid->GetResult());
}

void VEXHybProject::Report(VEXHDKJournalList* journal) {
  if (_laid)
    _laid->WriteReport(journal);
  else
    _made.Write(journal);
}

/// An edge that lies on some of the faces as a whole has no nearer foot on the others.
void VEXHybProject::ProjectEdgeOntoFaces(VEXEdge* edge, std::vector<Piece>& pieces) const {
  std::vector<VEXFace*> faces = GetFaces();
  // Faces whose surface carries a curve of the edge come first; both groups keep their order.
  const auto others = std::stable_partition(faces.begin(), faces.end(), [edge](const VEXFace* face) {
    return edge->GetCurve()->GetCurveOn(face->GetSurface()) != nullptr;
  });
  for (auto face = faces.begin(); face != others; ++face)
    ProjectEdge(edge, *face, pieces);
  // Along a direction the other faces are hit as well, however well the edge is covered.
  if (_along || !IsCovered(edge, pieces))
    for (auto face = others; face != faces.end(); ++face)
      ProjectEdge(edge, *face, pieces);
}

// Sweeps over the pieces by rising start; they are passed by value because they get sorted. For a
// range of 0 to 10, {0, 4} and {4, 10} reach 10 and cover it. With {0, 4} and {5, 10} the sweep
// stops at 4, unless the points at 4 and 5 are within 1e-6 of each other.
bool VEXHybProject::IsCovered(const VEXEdge* edge, std::vector<Piece> pieces) const {
  std::sort(pieces.begin(), pieces.end(), [](const Piece& a, const Piece& b) { return a.low < b.low; });
  const auto isNothing = [&](double from, double to) {
    const VEXEdgeCurve* curve = edge->GetCurve();
    return to <= from || curve->EvalPoint({from, 0, 0}).DistanceTo(curve->EvalPoint({to, 0, 0})) <= 1e-6;
  };
  auto [reached, end] = VEXRangeOf(edge);
  for (const Piece& piece : pieces)
    if (isNothing(reached, piece.low))
      reached = std::max(reached, piece.high);
  return !pieces.empty() && isNothing(reached, end);
}

int VEXHybProject::Run() {
  _made = {};
  _distances.clear();
  SetResult(nullptr);
  // The distances are already cleared here, so GetDistance gives -1 for all domains of a laid
  // result.
  if (_isLaid) {
    LayDown();
    return 0;
  }
  std::vector<Piece> pieces;
  VEXListPtrVEXCell cells;
  const int dimension = _what->GetDimension();
  // A body of any other dimension leaves no cells, and the result stays null.
  if (dimension == 0 || dimension == 1)
    _what->GetAllCells(cells, dimension);
  for (VEXCell* cell : cells)
    if (auto* vertex = dynamic_cast<VEXVertex*>(cell)) {
      _onto->GetDimension() == 1 ? ProjectPointOntoWires(vertex, pieces) : ProjectPointOntoFaces(vertex, pieces);
    } else {
      auto* edge = static_cast<VEXEdge*>(cell);
      std::vector<Piece> ofEdge;
      ProjectEdgeOntoFaces(edge, ofEdge);
      // Done per edge, so that pieces of different edges don't displace each other.
      if (!_along && ofEdge.size() > 1)
        KeepNearest(edge, ofEdge);
      std::erase_if(ofEdge, [this](const Piece& piece) { // a point may have been the nearest
        return VEXMassProperties1D(piece.curve, nullptr).GetLengthFromParams({piece.low, 0, 0}, {piece.high, 0, 0}) <=
               GetFactory()->GetResolution();
      });
      pieces.insert(pieces.end(), ofEdge.begin(), ofEdge.end());
    }
  // Checked again for all, since points had no limit so far and KeepNearest may have measured new
  // distances.
  if (_farthest)
    std::erase_if(pieces, [this](const Piece& piece) { return piece.distance > *_farthest; });
  // The nearest piece comes first, and equal distances keep the order in which they were found.
  if (_context == 2)
    std::stable_sort(pieces.begin(), pieces.end(),
                     [](const Piece& a, const Piece& b) { return a.distance < b.distance; });
  if (pieces.empty())
    return 0;
  // Held as a temporary until both steps are through; only then does Keep hand it over as the
  // result.
  VEXTemporary<VEXBody> body(GetFactory()->CreateBody());
  MakePoints(pieces, body);
  MakeWires(pieces, body);
  SetResult(body.Keep());
  return 0;
}

// Gives -1 for a domain that the last run didn't measure; 0 is a real distance, of what lies on
// its target.
double VEXHybProject::GetDistance(const VEXDomain* domain) const {
  const auto known = _distances.find(domain);
  return known == _distances.end() ? -1 : known->second;
}

VEXHybProject* VEXCreateTopProject(VEXGeoFactory* factory, VEXTopData* data, VEXBody* what, VEXBody* onto,
                                   const VEXMathDirection* along) {
  return new VEXHybProject(factory, data, what, onto, along);
}

VEXHybProject* VEXCreateTopPoseSur(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXBody* support) {
  auto* pose = new VEXHybProject(factory, data, wire, support);
  // Makes Run take the way through LayDown; no direction is passed, as none is used there.
  pose->_isLaid = true;
  return pose;
}
