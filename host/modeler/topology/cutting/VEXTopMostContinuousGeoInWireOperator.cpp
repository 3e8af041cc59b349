/*
 * Replaces runs of smoothly connected edges in the wires of a section by single B-spline edges.
 * Run gathers the edges of each wire into chains with FindChain, which grows a chain in both
 * directions through FindNext. If no chain has more than one edge, the section itself remains the
 * result. Otherwise Join makes one edge of each longer chain, and a new body is built from these,
 * the single edges and the cells of the domains that are no wires.
 */
#include "VEXTopMostContinuousGeoInWireOperator.h"

#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GeomConvert_CompCurveToBSplineCurve.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <Precision.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXKernelBridge.h"
#include "VEXSmoothness.h"

namespace {

/// Edges one after the other, each with the vertex at which it begins.
struct SmoothChain {
  struct Step {
    VEXEdge* edge;
    VEXVertex* from;
    // The vertex at which the step is left, whichever way the edge itself runs.
    VEXVertex* GetEnd() const { return edge->GetStartVertex() == from ? edge->GetEndVertex() : edge->GetStartVertex(); }
  };
  std::vector<Step> steps;

  bool Holds(const VEXEdge* edge) const {
    return std::any_of(steps.begin(), steps.end(), [edge](const Step& step) { return step.edge == edge; });
  }
};

/// The edge that alone goes on smoothly after another one, or null.
VEXEdge* FindNext(const VEXEdge* edge, const VEXVertex* at, const std::vector<VEXCell*>& wire) {
  VEXEdge* next = nullptr;
  for (VEXCell* cell : wire) {
    auto* other = static_cast<VEXEdge*>(cell);
    if (other == edge || (other->GetStartVertex() != at && other->GetEndVertex() != at))
      continue;
    // Where three or more edges meet, the way on is ambiguous, so the chain stops there even if
    // one of them is smooth.
    if (next)
      return nullptr;
    next = other;
  }
  // A closed edge begins and ends at this vertex and would lead nowhere else.
  const bool isLoop = next && next->GetStartVertex() == next->GetEndVertex();
  return next && !isLoop && VEXGoesOnSmoothly(edge, next, at) ? next : nullptr;
}

SmoothChain FindChain(VEXEdge* edge, const std::vector<VEXCell*>& wire) {
  // The first edge is walked from its start vertex; this fixes the direction of the whole chain,
  // also for the edges put before it later.
  SmoothChain chain{{{edge, edge->GetStartVertex()}}};
  if (edge->GetStartVertex() == edge->GetEndVertex())
    return chain;
  while (VEXEdge* next = FindNext(chain.steps.back().edge, chain.steps.back().GetEnd(), wire)) {
    // Back at an edge of the chain, the ring is complete. Without this test the loop would not
    // end, and going backwards would add the same edges again.
    if (chain.Holds(next)) // all round
      return chain;
    chain.steps.push_back({next, chain.steps.back().GetEnd()});
  }
  // The steps put in front must lead towards the chain, so each begins at the vertex that it does
  // not share with the old front.
  while (VEXEdge* before = FindNext(chain.steps.front().edge, chain.steps.front().from, wire)) {
    VEXVertex* end = chain.steps.front().from;
    chain.steps.insert(chain.steps.begin(),
                       {before, before->GetStartVertex() == end ? before->GetEndVertex() : before->GetStartVertex()});
  }
  return chain;
}

TopoDS_Edge Join(const SmoothChain& chain, double tolerance) {
  GeomConvert_CompCurveToBSplineCurve joined;
  for (const SmoothChain::Step& step : chain.steps) {
    double low, high;
    const Handle(Geom_Curve) whole = BRep_Tool::Curve(TopoDS::Edge(VEXShape(step.edge)), low, high);
    if (whole.IsNull())
      throw VEXError("This edge has no curve");
    // A trimmed curve holds a copy of its basis, so Reverse below leaves the curve of the old edge
    // as it is.
    const Handle(Geom_BoundedCurve) part = new Geom_TrimmedCurve(whole, low, high);
    // The curve must run the way the chain is walked. It is turned when just one of two things is
    // the case: the edge is walked from its end, or its sense is against the curve. Walked from
    // the start with sense -1, true != false turns it; walked from the end with sense -1, false !=
    // false leaves it.
    if ((step.edge->GetStartVertex() == step.from) != (VEXSenseOf(step.edge) > 0))
      part->Reverse();
    // The last argument puts a part behind the others where it would fit at both ends, as the last
    // one of a ring does.
    if (!joined.Add(part, 10 * tolerance, true))
      throw VEXError("These edges do not follow one another");
  }
  const TopoDS_Vertex from = TopoDS::Vertex(VEXShape(chain.steps.front().from)),
                      to = TopoDS::Vertex(VEXShape(chain.steps.back().GetEnd()));
  const Handle(Geom_BSplineCurve) curve = joined.BSplineCurve();
  const BRep_Builder builder;
  TopoDS_Edge edge;
  // The old end vertices are used again, so that the new edge stays connected to its neighbours.
  // In a ring both are the same vertex, added once in each orientation.
  builder.MakeEdge(edge, curve, Precision::Confusion());
  builder.Add(edge, from.Oriented(TopAbs_FORWARD));
  builder.Add(edge, to.Oriented(TopAbs_REVERSED));
  builder.Range(edge, curve->FirstParameter(), curve->LastParameter());
  builder.UpdateVertex(from,
                       BRep_Tool::Pnt(from).Distance(curve->StartPoint()) + 1e-9); // they may lie a little beside it
  builder.UpdateVertex(to, BRep_Tool::Pnt(to).Distance(curve->EndPoint()) + 1e-9);
  return edge;
}

} // namespace

int VEXTopMostContinuousGeoInWireOperator::Run() {
  _made = {};
  SetResult(_section);
  std::vector<SmoothChain> chains;
  std::vector<const VEXCell*> others; // that stay
  bool isShorter = false;
  for (int i = 1; i <= _section->GetNumberOfDomains(); ++i) {
    const VEXDomain* domain = _section->GetDomain(i);
    if (domain->GetDimension() != 1) {
      for (int k = 1; k <= domain->GetNumberOfCells(); ++k)
        others.push_back(domain->GetCell(k));
      continue;
    }
    const std::vector<VEXCell*> wire = domain->Collect(1);
    // Kept as an index, since push_back may move the chains and make iterators invalid. Only the
    // chains of this wire are searched for an edge.
    const std::size_t before = chains.size();
    for (VEXCell* cell : wire) {
      auto* edge = static_cast<VEXEdge*>(cell);
      const auto from = chains.begin() + static_cast<std::ptrdiff_t>(before);
      if (std::none_of(from, chains.end(), [edge](const SmoothChain& chain) { return chain.Holds(edge); }))
        chains.push_back(FindChain(edge, wire));
    }
    // Each edge is in one of the chains, so fewer chains than edges means that something was
    // joined: 5 edges in 3 chains, for example.
    isShorter |= chains.size() - before < wire.size();
  }
  if (!isShorter)
    return 0;
  VEXGuard([&] {
    TopoDS_Compound all;
    BRep_Builder builder;
    builder.MakeCompound(all);
    for (const VEXCell* cell : others)
      builder.Add(all, VEXShape(cell));
    // Points into chains, which must not grow from here on.
    std::vector<std::pair<TopoDS_Shape, const SmoothChain*>> made;
    for (const SmoothChain& chain : chains) {
      // A chain of one edge puts its own shape into the new body instead of a copy of its curve.
      made.emplace_back(
          chain.steps.size() > 1 ? Join(chain, GetFactory()->GetResolution()) : VEXShape(chain.steps[0].edge), &chain);
      builder.Add(all, made.back().first);
    }
    SetResult(VEXBodyOf(GetFactory(), all));
    std::vector<VEXCell*> edges;
    for (const auto& [shape, chain] : made) {
      edges.push_back(VEXKnownCell(GetFactory(), shape));
      // All edges of a joined chain are noted as merged into the same new one: three steps give
      // three notes.
      for (const SmoothChain::Step& step : chain->steps)
        if (chain->steps.size() > 1)
          _made.Note(VEXHDKJournal::Merge, step.edge, edges.back());
        else
          _made.Keep(step.edge);
    }
    _made.NoteBorders(edges);
  });
  return 0;
}

VEXTopMostContinuousGeoInWireOperator* VEXPGMCreateTopMostContinuousGeoInWireOperator(VEXGeoFactory* factory,
                                                                                      VEXTopData* data,
                                                                                      VEXBody* section, VEXBody*,
                                                                                      VEXBody*) {
  return new VEXTopMostContinuousGeoInWireOperator(factory, data, section);
}
