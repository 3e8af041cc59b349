/*
 * Keeps of some wires what lies in given faces and makes new edges of it on the parameter curves
 * of those faces. The constructor does the cutting: CutEdge gives the parts of an edge in the
 * order of the wire, and Link joins touching parts into chains, wire by wire. On the way it clears
 * the flags that tell whether everything lay in the faces and had a curve there. MakeBody then
 * reads the chains and makes a wire of each.
 */
#include "VEXWiresInFaces.h"

#include <Geom2d_Curve.hxx>

#include <algorithm>

#include "VEXEdgeParts.h"
#include "VEXFaceStretches.h"
#include "VEXKernel.h"

namespace {

using RangeInFace = std::pair<double, double>;

/// What of a stretch is not in any of the others.
std::vector<RangeInFace> Without(const RangeInFace& whole, const std::vector<RangeInFace>& others) {
  // From 0 to 10 without 2 to 4 and 6 to 12, there remain 0 to 2 and 4 to 6. The strict
  // comparisons keep empty ranges out.
  std::vector<RangeInFace> rest = {whole};
  for (const auto& [low, high] : others) {
    std::vector<RangeInFace> next;
    for (const auto& [from, to] : rest) {
      if (from < std::min(to, low))
        next.emplace_back(from, std::min(to, low));
      if (std::max(from, high) < to)
        next.emplace_back(std::max(from, high), to);
    }
    rest = std::move(next);
  }
  return rest;
}

/// Of a short part.
double LengthOf(const VEXCurve* curve, const RangeInFace& part) {
  // Measured over the middle, since the ends of a closed part coincide and a single chord would
  // give 0.
  const VEXMathPoint middle = curve->EvalPoint({(part.first + part.second) / 2, 0, 0});
  return curve->EvalPoint({part.first, 0, 0}).DistanceTo(middle) +
         middle.DistanceTo(curve->EvalPoint({part.second, 0, 0}));
}

} // namespace

VEXWiresInFaces::VEXWiresInFaces(VEXGeoFactory* factory, const VEXBody* wires, const std::vector<VEXFace*>& faces)
    : _factory(factory) {
  for (int i = 1; i <= wires->GetNumberOfDomains(); ++i) {
    const VEXDomain* wire = wires->GetDomain(i);
    std::vector<Part> parts;
    for (int k = 1; k <= wire->GetNumberOfCells(); ++k)
      if (auto* edge = dynamic_cast<VEXEdge*>(wire->GetCell(k))) {
        const std::vector<Part> some = CutEdge(edge, wire->GetCellOrientation(k) * edge->GetSense() > 0, faces);
        parts.insert(parts.end(), some.begin(), some.end());
      } else {
        _isAll = _hasAllCurves = false;
      }
    Link(parts);
  }
}

std::vector<VEXWiresInFaces::Part> VEXWiresInFaces::CutEdge(VEXEdge* edge, bool isForward,
                                                            const std::vector<VEXFace*>& faces) {
  const auto [low, high] = VEXRangeOf(edge);
  const double near = _factory->GetResolution();
  std::vector<Part> parts;
  std::vector<RangeInFace> found;
  bool hasCurve = false;
  for (const VEXFace* face : faces)
    if (VEXPCurve* on = edge->GetCurve() ? edge->GetCurve()->GetCurveOn(face->GetSurface()) : nullptr) {
      hasCurve = true;
      // What an earlier face has already taken is left out, so the order of the faces decides who
      // gets a common border. Parts no longer than the resolution are dropped.
      for (const RangeInFace& stretch : VEXFindStretches(VEXKernelCurve2d(on), low, high, face))
        for (const RangeInFace& part : Without(stretch, found)) // along a common border it lies in both
          if (LengthOf(on, part) > near) {
            parts.push_back({edge, on, part.first, part.second, isForward});
            found.push_back(part);
          }
    }
  _hasAllCurves = _hasAllCurves && hasCurve;
  // Gaps up to the resolution are forgiven, which covers the short parts dropped above.
  for (const RangeInFace& rest : Without({low, high}, found))
    _isAll = _isAll && LengthOf(edge->GetCurve(), rest) <= near;
  // The parts were found face by face; Link needs them as the wire runs, with falling parameters
  // on a backward edge.
  std::sort(parts.begin(), parts.end(),
            [isForward](const Part& a, const Part& b) { return isForward ? a.low < b.low : a.low > b.low; });
  return parts;
}

bool VEXWiresInFaces::Touch(const Part& before, const Part& after) const {
  return before.GetEnd(true).DistanceTo(after.GetEnd(false)) <= _factory->GetResolution();
}

void VEXWiresInFaces::Link(const std::vector<Part>& parts) {
  // Chains of earlier wires lie before this index and are not joined to.
  const std::size_t first = _chains.size();
  for (const Part& part : parts) {
    if (_chains.size() == first || !Touch(_chains.back().back(), part))
      _chains.emplace_back();
    _chains.back().push_back(part);
  }
  // A wire may start in the middle of a stretch. If chain C touches A at the front, A, B, C become
  // C with A, and B. A single chain that closes is left to MakeBody.
  if (_chains.size() > first + 1 && Touch(_chains.back().back(), _chains[first].front())) { // a ring with a gap
    _chains[first].insert(_chains[first].begin(), _chains.back().begin(), _chains.back().end());
    _chains.pop_back();
  }
}

VEXEdge_var VEXWiresInFaces::MakeEdge(const Part& part, VEXVertex* start, VEXVertex* end) const {
  // The vertices come in the order of the wire. A backward part begins at its high parameter, so
  // they are swapped and the sense is -1; the new edge then runs with the wire and is added
  // without an orientation.
  const auto made = VEXEdge_var::Take(new VEXEdge(part.isForward ? start : end, part.isForward ? end : start, part.low,
                                                  part.high, part.isForward ? 1 : -1));
  _factory->Adopt(made);
  const VEXCurve_var curve = VEXLineOf(made, part.on);
  VEXListPtrVEXCurve members;
  members.Append(curve);
  made->SetMembers(members);
  return made;
}

VEXBody* VEXWiresInFaces::MakeBody(VEXCellHistory& history) const {
  if (_chains.empty())
    return nullptr;
  VEXBody* body = _factory->CreateBody();
  std::vector<VEXCell*> cells;
  for (const Chain& chain : _chains) {
    std::vector<VEXVertex_var> vertices;
    const bool isClosed = Touch(chain.back(), chain.front());
    // An open chain of 3 parts gets 4 vertices, a closed one 3 and then the first again, so that i
    // + 1 is valid below for both and the ring shares its vertex.
    for (std::size_t i = 0; i + isClosed <= chain.size(); ++i) {
      vertices.push_back(VEXVertex_var::Take(new VEXVertex));
      _factory->Adopt(vertices.back());
    }
    if (isClosed)
      vertices.push_back(vertices.front());
    VEXDomain* wire = body->CreateDomain(1);
    for (std::size_t i = 0; i < chain.size(); ++i) {
      const VEXEdge_var edge = MakeEdge(chain[i], vertices[i], vertices[i + 1]);
      wire->AddCell(edge);
      history.Note(VEXHDKJournal::Creation, chain[i].edge, edge);
      cells.push_back(edge);
    }
    body->AddDomain(wire);
  }
  history.NoteBorders(cells);
  return body;
}
