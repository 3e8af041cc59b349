/*
 * Turns selected features into edges, and sorts the faces of their support by the side of those
 * edges on which they lie. GetAllListsForEdgeFillet drives the whole: edge bodies are joined and
 * split again, the support bodies become one, and the edges of a single resulting chain feed
 * FilletSides, which then tells the side of each face. The same cell may exist in several bodies,
 * so FindIn first translates it into the support; from there on cells are compared by address.
 * Bodies made on the way are temporary, while those in the three result lists go to the caller.
 */
#include "VEXKyTopoFilletServices.h"

#include <deque>
#include <memory>

#include "VEXKyCurveBasedServices.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXScopeExit.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

namespace {

// The first value is both the tolerance for assembling bodies and the distance within which two
// centres mean the same cell. The second is in radians, about 1.15 degrees.
constexpr double joint = 0.001, sharpAngle = 0.02;

template <class List, class Entry> void AppendOnce(List& list, Entry entry) {
  if (entry && !list.Locate(entry))
    list.Append(entry);
}

bool HasBorder(const VEXFace* face, const VEXCell* edge) {
  const auto borders = face->GetBorders();
  return std::any_of(borders.begin(), borders.end(), [edge](const auto& border) { return border.cell == edge; });
}

/// What a selected feature is made of: it has a body of its own, or it stands for cells of another feature.
struct Selected {
  VEXBody* body;
  VEXIMfBRep_var cells;

  explicit Selected(const VEXISpecObject_var& feature) : body(FindBodyInSpec(feature)), cells(feature) {}
  // A body of its own takes precedence over the cells; -1 means that the feature has neither.
  int GetDimension() const { return body ? body->GetDimension() : cells ? cells->GetDimension() : -1; }
  VEXListPtrVEXCell GetSharpEdges() {
    VEXListPtrVEXCell sharp;
    VEXKyTopoFilletServices::GetSharpEdgesFromFace(cells, sharp);
    return sharp;
  }
  VEXListPtrVEXCell GetOwnEdges() const {
    VEXListPtrVEXCell own;
    VEXListPtrVEXEdge edges;
    if (body)
      body->GetAllCells(own, 1);
    else if (cells)
      cells->GetEdges(edges);
    for (VEXEdge* edge : edges)
      own.Append(edge);
    return own;
  }
};

void RemoveAll(const VEXListPtrVEXBody& bodies, VEXTopData* data) {
  for (VEXBody* body : bodies)
    if (VEXGeoFactory* factory = body->GetContainer())
      factory->Remove(body, 0, data ? data->GetJournal() : nullptr);
}

} // namespace

void VEXKyTopoFilletServices::GetSharpEdgesFromFace(VEXIMfBRep_var& reference, VEXListPtrVEXCell& sharp) {
  sharp.RemoveAll();
  if (!reference)
    return;
  VEXListPtrVEXEdge edges;
  VEXListPtrVEXFace faces;
  reference->GetEdges(edges);
  reference->GetFaces(faces);
  const VEXBody* support = FindBodyInSpec(reference->GetSupport());
  for (VEXEdge* edge : edges) {
    // The first of the referenced faces with this edge on its border will do, as the angle is
    // taken between it and its neighbour in the support. An edge without a neighbour there is left
    // out.
    const auto face = std::find_if(faces.begin(), faces.end(), [edge](VEXFace* one) { return HasBorder(one, edge); });
    const VEXFace* neighbour = support && face != faces.end() ? (*face)->GetNeighbour(edge, support) : nullptr;
    if (!neighbour)
      continue;
    VEXCrvParam start, end, at;
    edge->GetParams(start, end);
    // The angle is measured at this one place, 45 % of the way: 6.5 for an edge from 2 to 12. The
    // ends are sorted because start may be the greater one.
    at.SetParam(0.45, std::min(start, end), std::max(start, end));
    if ((*face)->GetAngle(neighbour, edge, at) > sharpAngle)
      sharp.Append(edge);
  }
}

VEXBody* VEXKyTopoFilletServices::CreateBodyFromEdge(VEXGeoFactory* factory, VEXEdge* edge) {
  VEXBody* made = nullptr;
  if (factory && edge)
    VEXXHContext::Run([&] {
      const VEXKyTopologicalContext context;
      VEXTemporary<VEXBody> body(factory->CreateBody(1, "Unknown"));
      VEXListPtrVEXCell cells;
      VEXRawCollint ones;
      VEXListPtrVEXDomain domains;
      cells.Append(edge);
      ones.Append(1);
      const std::unique_ptr<VEXTopCreateDomains> creation(
          VEXCreateTopCreateDomains(body, cells, ones, domains, context));
      creation->SetFreezeMode(0);
      creation->Run();
      for (VEXDomain* domain : domains) {
        body->AddDomain(domain);
        factory->Remove(domain); // it stays with its body
      }
      // Comes last, so that a failure further up leaves the body to its temporary holder and the
      // caller gets null.
      made = body.Keep();
    });
  return made;
}

void VEXKyTopoFilletServices::GetListOfSharpEdgeBodies(const VEXListValVEXISpecObject_var& features,
                                                       VEXGeoFactory* factory, VEXListPtrVEXBody& bodies,
                                                       VEXListPtrVEXBody& edgeBodies,
                                                       VEXListValVEXISpecObject_var& supports,
                                                       VEXListPtrVEXBody& supportBodies) {
  for (const VEXISpecObject_var& feature : features) {
    Selected selected(feature);
    const bool isFace = selected.GetDimension() == 2;
    if (!isFace && selected.body) {
      // This body belongs to the feature. It stays out of edgeBodies, which
      // GetAllListsForEdgeFillet removes when it is done.
      bodies.Append(selected.body);
    } else {
      for (VEXCell* edge : isFace ? selected.GetSharpEdges() : selected.GetOwnEdges())
        if (VEXBody* body = CreateBodyFromEdge(factory, static_cast<VEXEdge*>(edge))) {
          bodies.Append(body);
          edgeBodies.Append(body);
        }
    }
    if (const VEXISpecObject_var support = selected.cells ? selected.cells->GetSupport() : VEXISpecObject_var()) {
      AppendOnce(supports, support);
      AppendOnce(supportBodies, FindBodyInSpec(support));
    }
  }
}

void VEXKyTopoFilletServices::GetListOfMonoDomainBodies(VEXListPtrVEXBody& bodies, VEXGeoFactory* factory,
                                                        VEXTopData* data, VEXListPtrVEXBody& connected) {
  // Assembling first lets edges from different bodies end up in the same part when they meet
  // within the joint tolerance. If it fails, the list of parts stays as it was.
  VEXBody* assembly = nullptr;
  if (!factory || !data || !bodies.Size() || FAILED(GetAssembledBody(factory, data, bodies, assembly, 1, joint)))
    return;
  DisassembleBody(factory, data, assembly, connected, 1);
  factory->Remove(assembly); // its parts have its domains
}

void VEXKyTopoFilletServices::GetSupportBody(VEXListPtrVEXBody& bodies, VEXGeoFactory* factory, VEXTopData* data,
                                             VEXBody_var& support) {
  if (!factory || !data || !bodies.Size())
    return;
  // Lists count from 1. A single body is handed on as it is, not copied, so the caller must not
  // remove it.
  VEXBody* assembly = bodies[1];
  if (bodies.Size() > 1)
    GetAssembledBody(factory, data, bodies, assembly, 1, joint);
  support = assembly;
}

void VEXKyTopoFilletServices::GetSharpEdgesAndSupportBodyFromSpec(VEXListValVEXISpecObject_var& features,
                                                                  VEXListPtrVEXEdge& edges, VEXBody_var& support) {
  if (!features.Size())
    return;
  // Only the first feature decides the support; the others just add edges. An edge shared by two
  // selected faces can be listed twice.
  if (const VEXIMfBRep_var first{features[1]})
    support = FindBodyInSpec(first->GetDesignatedFeature());
  for (const VEXISpecObject_var& feature : features) {
    Selected selected(feature);
    for (VEXCell* edge : selected.GetDimension() >= 2 ? selected.GetSharpEdges() : selected.GetOwnEdges())
      edges.Append(static_cast<VEXEdge*>(edge));
  }
}

// The sides of an edge fillet

namespace {

VEXMathPoint CentreOf(const VEXCell* cell) {
  VEXMathPoint centre;
  cell->GetCentre(centre);
  return centre;
}

/// The cell that stands for another one in an assembly.
template <class Cell> Cell* FindIn(const VEXBody* body, Cell* cell) {
  if (cell->BelongsTo(body))
    return cell;
  // Only dimension and centre are compared, and the first match within the joint distance wins.
  // Callers must expect null.
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, cell->GetDimension());
  const VEXMathPoint centre = CentreOf(cell);
  for (VEXCell* one : cells)
    if (CentreOf(one).DistanceTo(centre) <= joint)
      return static_cast<Cell*>(one);
  return nullptr;
}

/// Sorts the faces of a body by the side of a chain of edges on which they lie.
class FilletSides {
public:
  explicit FilletSides(VEXBody* support) : _support(support) {}

  /// The faces next to the edge come first.
  void TakeEdge(VEXEdge* edge, const VEXListPtrVEXFace& selected) {
    _taken.Append(edge);
    int count = 0;
    const std::unique_ptr<VEXFace*[]> adjacent(GetFaces(edge, _support, count));
    // Filled back to front, then reversed. With F, A and B selected and A and B next to the edge,
    // this gives F, A, B and then B, A, F: for the first edge B opens side 1, A side 2, and F
    // waits.
    VEXListPtrVEXCell faces, ordered;
    for (VEXFace* face : selected)
      if (VEXFace* here = FindIn(_support, face);
          here && std::find(adjacent.get(), adjacent.get() + count, here) == adjacent.get() + count)
        AppendOnce(faces, static_cast<VEXCell*>(here));
    for (int i = 0; i < count; ++i)
      faces.Append(adjacent[static_cast<std::size_t>(i)]);
    GetInvertedList(faces, ordered);
    // The first edge defines which side is which. The faces of a later edge come in no order that
    // would tell their side, so they wait in _undecided until Spread reaches them.
    const bool isFirst = _taken.Size() == 1;
    for (int i = 1; i <= (isFirst ? ordered.Size() : std::min(ordered.Size(), 2)); ++i) {
      if (isFirst && i <= 2)
        _sides[i - 1].Append(ordered[i]);
      else if (!_sides[0].Locate(ordered[i]) && !_sides[1].Locate(ordered[i]))
        AppendOnce(_undecided, ordered[i]);
    }
  }
  bool IsTaken(VEXEdge* edge) const { return _taken.Locate(edge) != 0; }

  /// Along the chain, round its corners, until no face joins a side any more.
  void Spread() {
    std::deque<VEXCell*> waiting(_taken.begin(), _taken.end());
    // An edge that has extended both sides at once is finished; the others queue again, since a
    // face they need may join later. Once more tries in a row have failed than edges are waiting,
    // nothing can change and the loop ends.
    for (std::size_t idle = 0; _undecided.Size() && !waiting.empty() && idle <= waiting.size();) {
      auto* edge = static_cast<VEXEdge*>(waiting.front());
      waiting.pop_front();
      bool extended[2] = {};
      VEXXHContext::Run([&] { SpreadFrom(edge, extended); });
      if (!extended[0] || !extended[1])
        waiting.push_back(edge);
      idle = extended[0] || extended[1] ? 0 : idle + 1;
    }
  }
  int GetSide(VEXCell* face) const { return _sides[0].Locate(face) ? 1 : _sides[1].Locate(face) ? 2 : 0; }

private:
  void SpreadFrom(const VEXEdge* edge, bool extended[2]) {
    for (VEXVertex* vertex : {edge->GetStartVertex(), edge->GetEndVertex()}) {
      VEXListPtrVEXEdge across;
      GetEdges(vertex, _support, across);
      // Crossing an edge of the chain would change sides, so only the others are followed. Take a
      // box with top T, front F and right R, and the chain T/F, T/R: at their corner the edge F/R
      // leads from F to R, which joins the side of F. The inner loop walks a copy because the side
      // grows meanwhile.
      for (VEXEdge* border : across)
        for (int side = 0; side < 2 && !_taken.Locate(border); ++side)
          for (VEXCell* face : VEXListPtrVEXCell(_sides[side]))
            if (HasBorder(static_cast<VEXFace*>(face), border))
              if (VEXCell* next = static_cast<VEXFace*>(face)->GetNeighbour(border, _support);
                  _undecided.Locate(next)) {
                _undecided.RemoveValue(next);
                _sides[side].Append(next);
                extended[side] = true;
              }
    }
  }

  VEXBody* _support;
  VEXListPtrVEXCell _taken, _sides[2], _undecided;
};

} // namespace

void VEXKyTopoFilletServices::GetAllListsForEdgeFillet(const VEXListValVEXISpecObject_var& features,
                                                       VEXGeoFactory*& factory, VEXTopData*& data,
                                                       VEXListPtrVEXBody& side1, VEXListPtrVEXBody& side2,
                                                       VEXListPtrVEXBody& others) {
  VEXListPtrVEXBody bodies, edgeBodies, connected, supportBodies;
  VEXListValVEXISpecObject_var supports;
  // Runs on every way out, also when there is no support. The list named bodies is not removed, as
  // it may hold bodies of the features themselves.
  const VEXScopeExit done([&] {
    RemoveAll(connected, data);
    RemoveAll(edgeBodies, data);
  });
  GetListOfSharpEdgeBodies(features, factory, bodies, edgeBodies, supports, supportBodies);
  GetListOfMonoDomainBodies(bodies, factory, data, connected);
  VEXBody_var support;
  GetSupportBody(supportBodies, factory, data, support);
  if (!support)
    return;
  // Only a support put together from several bodies is temporary. It has to live to the end, since
  // the faces sorted below are its cells.
  const VEXTemporary<VEXBody> assembly(supportBodies.Size() > 1 ? static_cast<VEXBody*>(support) : nullptr);

  FilletSides sides(support);
  const VEXBody* chain = nullptr;
  // The first edge found in a part fixes the chain; edges that lie only in other parts are then
  // ignored.
  const auto isInChain = [&](VEXEdge* edge) {
    for (const VEXBody* one : connected)
      if ((!chain || one == chain) && FindIn(one, edge)) {
        chain = one;
        return true;
      }
    return false;
  };
  for (const VEXISpecObject_var& feature : features) {
    Selected selected(feature);
    VEXListPtrVEXFace faces;
    if (selected.cells)
      selected.cells->GetFaces(faces);
    for (VEXCell* cell :
         selected.GetDimension() == 1 && faces.Size() >= 2 ? selected.GetOwnEdges() : selected.GetSharpEdges()) {
      VEXEdge* edge =
          isInChain(static_cast<VEXEdge*>(cell)) ? FindIn<VEXEdge>(support, static_cast<VEXEdge*>(cell)) : nullptr;
      if (edge && !sides.IsTaken(edge))
        sides.TakeEdge(edge, faces);
    }
  }
  // Needs all edges taken: it starts from them, and the faces still waiting are the only ones it
  // can assign.
  sides.Spread();

  VEXListPtrVEXCell all;
  support->GetAllCells(all, 2);
  // Indexed by GetSide: 0 is a face on neither side, including one that was never reached.
  VEXListPtrVEXBody* lists[] = {&others, &side1, &side2};
  for (VEXCell* face : all) {
    VEXBody* body = nullptr;
    if (CreateBodyFromCell(factory, face, 0, body, data))
      lists[sides.GetSide(face)]->Append(body);
  }
}
