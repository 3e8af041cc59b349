/*
 * Makes bodies from cells, curves, surfaces, points and edges, copies and removes them, and reads
 * the curves and limits of an edge. Creation goes through topological operators that share one
 * context, either the caller's or a private one, and the result is taken from the operator after
 * its Run. Extraction adds journal orders before the base class runs and may turn the result round
 * afterwards. The functions on edge curves walk an edge curve and the curves merged into it, and
 * the creation of a wire from an edge relies on them for its limits.
 */
#include <memory>

#include "VEXKyArray.h"
#include "VEXKyCloneManager.h"
#include "VEXKyJournalServices.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXLayDownOperator.h"
#include "VEXTopCreation.h"
#include "VEXTopExtract.h"
#include "VEXXHContext.h"

namespace {

// Lists of cells count from 1. Callers take null as the sign that the body has no cell of this
// dimension.
VEXCell* FirstCell(const VEXBody* body, int dimension) {
  VEXListPtrVEXCell cells;
  if (body)
    body->GetAllCells(cells, dimension);
  return cells[1];
}

// Faces come first, so a shell answers with a face and a wire with an edge.
VEXCell* FirstFaceOrEdge(const VEXBody* body) {
  VEXCell* face = FirstCell(body, 2);
  return face ? face : FirstCell(body, 1);
}

/// Where the first face of a body looks, or its first edge goes.
VEXMathVector DirectionOf(const VEXBody* body) {
  const VEXCell* cell = FirstFaceOrEdge(body);
  short sense = 1;
  VEXGeometry* geometry = cell ? cell->GetGeometry(&sense) : nullptr;
  // The sense of the geometry in the cell and the orientation of the cell in the first domain
  // combine: sense 1 with orientation -1 gives -1, and two reversals cancel out. The result is
  // multiplied into the normal or the tangent below.
  const short orientation = cell ? body->GetDomain(1)->GetCellOrientation(cell) : short(0);
  if (orientation < 0)
    sense = static_cast<short>(-sense);
  if (auto* surface = dynamic_cast<VEXSurface*>(geometry)) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    VEXSurParam middle;
    middle.SetParam(0.5, 0.5, limits);
    VEXMathDirection normal;
    if (surface->EvalNormal(middle, normal))
      return normal * sense;
  } else if (const auto* curve = dynamic_cast<VEXCurve*>(geometry)) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    return curve->EvalFirstDeriv(limits.GetLow()) * sense;
  }
  // Reached without a cell, with other geometry or where the normal cannot be evaluated, so
  // callers get a fixed direction instead of an error.
  return VEXMathI;
}

/// Extracts an edge, and tells where the faces beyond the body that holds it come from.
class VEXKyExtractEdgeOper : public VEXTopExtractEdge {
public:
  VEXKyExtractEdgeOper(VEXGeoFactory* factory, VEXTopData* data, VEXEdge* edge, const VEXBody* holder)
      : VEXTopExtractEdge(factory, data, edge, 0), _edge(edge), _holder(holder) {}

  // The orders must be in the journal before the base class runs. They are added from level 1 of
  // the modification on; at lower levels the extraction runs plain.
  int Run() override {
    if (VEXKyGetLevel(GetTopData()->GetSoftwareConfiguration(), ModifExtractEdge) >= 1)
      VEXKyJournalServices().InsertBoundedCellsOrders(GetTopData()->GetJournal(), _edge, _holder);
    return VEXTopExtractEdge::Run();
  }

private:
  VEXEdge* _edge;
  const VEXBody* _holder;
};

/// Extracts a face that looks where the body looks that holds it.
class VEXKyExtractFaceOper : public VEXTopExtractFace {
public:
  VEXKyExtractFaceOper(VEXGeoFactory* factory, VEXTopData* data, VEXFace* face, const VEXBody* holder)
      : VEXTopExtractFace(factory, data, face, 0), _face(face), _holder(holder) {}

  // The level works in steps: from 1 on the journal gets its orders, from 2 on the direction is
  // compared as well. Normals (0, 0, 1) and (0, 0, -1) have the product -1, so the result is
  // reversed; a product of 0 leaves it. The code returned is that of the extraction, also after a
  // reversal.
  int Run() override {
    const int level = VEXKyGetLevel(GetTopData()->GetSoftwareConfiguration(), ModifExtractFace);
    if (level >= 1)
      VEXKyJournalServices().InsertBoundedCellsOrders(GetTopData()->GetJournal(), _face, _holder);
    const int done = VEXTopExtractFace::Run();
    if (level >= 2 && _holder && Result() && DirectionOf(_holder) * DirectionOf(Result()) < 0)
      Reverse();
    return done;
  }

private:
  // Replaces the result by a body made from its first domain. Both bodies are temporaries: the old
  // one goes at the end of the block, and the new one survives because Keep releases it, so it
  // would not stay behind if the duplication threw.
  void Reverse() {
    const VEXTemporary<VEXBody> extracted(Result());
    VEXTemporary<VEXBody> reversed(GetFactory()->CreateBody());
    VEXListPtrVEXDomain domains;
    VEXDomain* domain = extracted->GetDomain(1);
    domains.Append(domain);
    const std::unique_ptr<VEXTopDuplicateDomains> duplicate(VEXPGMCreateTopToolsDuplicateDomains(
        extracted, domain->GetDimension(), domain->GetOrientation(), domains, GetTopData(), reversed, 1));
    duplicate->Run();
    SetResult(reversed.Keep());
  }

  VEXFace* _face;
  const VEXBody* _holder;
};

// Null for a cell that is neither edge nor face; the caller then leaves its body null.
std::unique_ptr<VEXTopExtract> CreateExtraction(VEXGeoFactory* factory, VEXTopData* data, VEXCell* cell,
                                                const VEXBody* holder) {
  if (auto* edge = dynamic_cast<VEXEdge*>(cell))
    return std::make_unique<VEXKyExtractEdgeOper>(factory, data, edge, holder);
  if (auto* face = dynamic_cast<VEXFace*>(cell))
    return std::make_unique<VEXKyExtractFaceOper>(factory, data, face, holder);
  return nullptr;
}

// The cell itself goes into the new body, without extraction or copy, so it is shared with
// whatever body already holds it. The temporary removes the half-built body if a step throws.
VEXBody* PutIntoBody(VEXGeoFactory* factory, VEXCell* cell) {
  VEXTemporary<VEXBody> body(factory->CreateBody(1, "Unknown"));
  VEXDomain* domain = body->CreateDomain(cell->GetDimension(), 3, 3);
  body->AddDomain(domain, 3);
  domain->AddCell(cell, 1);
  return body.Keep();
}

} // namespace

// The answer tells whether the run went through, not whether a body was made: a vertex to be
// extracted leaves the body null. Callers must therefore look at the body as well. Without
// extraction the cell is wrapped directly and nothing is reported to the journal.
int CreateBodyFromCell(VEXGeoFactory* factory, VEXCell_var cell, unsigned char extract, VEXBody*& body,
                       VEXTopData* data, const VEXBody* holder) {
  body = nullptr;
  if (!factory || !cell)
    return 0;
  const VEXKyTopologicalContext context(data);
  return VEXXHContext::Run([&] {
    if (!extract) {
      body = PutIntoBody(factory, cell);
      return;
    }
    if (const auto extraction = CreateExtraction(factory, context, cell, holder)) {
      extraction->Run();
      body = extraction->GetResult();
    }
    // A private context has no journal, so a creation is reported only when the caller's data
    // brings one. The report links the source cell to the first face or edge made.
    if (VEXHDKJournalList* journal = static_cast<VEXTopData*>(context)->GetJournal())
      journal->ReportCreation(cell, FirstFaceOrEdge(body));
  });
}

VEXBody* CreateEdgeFromCurve(VEXGeoFactory* factory, VEXCurve* curve, VEXEdge*& edge, VEXBody* support,
                             VEXTopData* data) {
  edge = nullptr;
  if (!factory || !curve)
    return nullptr;
  const VEXKyTopologicalContext context(data);
  VEXBody* body = nullptr;
  // Shared by both operators below, so that body and edge are always set together from the same
  // result.
  const auto take = [&](VEXTopOperator& made) {
    made.Run();
    body = made.GetResult();
    edge = static_cast<VEXEdge*>(FirstCell(body, 1));
  };
  VEXXHContext::Run([&] {
    VEXEdgeOperator onCurve(factory, context, curve);
    take(onCurve);
  });
  // Laying down needs a support whose first domain is a shell and a curve that lies on a surface.
  // In other cases the plain edge is the answer.
  const VEXDomain* shell = support ? support->GetDomain(1) : nullptr;
  if (!body || !shell || shell->GetDimension() != 2 || !dynamic_cast<VEXPCurve*>(curve))
    return body;
  // From here on the first body is only an input. Body and edge are cleared because they still
  // refer to it, so a failed lay-down returns null and no pointer into a removed body.
  VEXTemporary<VEXBody> unlaid(body);
  body = nullptr;
  edge = nullptr;
  VEXXHContext::Run([&] {
    VEXLayDownOperator laid(factory, context, unlaid, support, 1);
    take(laid);
  });
  // The operator may hand back its input as the result; it must then be kept, or the returned body
  // would be removed on leaving.
  if (body == unlaid)
    unlaid.Keep();
  return body;
}

VEXBody* CreateFaceFromSurface(VEXGeoFactory* factory, VEXSurface* surface, VEXFace*& face, VEXBody*,
                               unsigned char freeze, VEXTopData* data) {
  if (!factory || !surface)
    return nullptr;
  face = nullptr;
  const VEXKyTopologicalContext context(data);
  VEXBody* body = nullptr;
  VEXXHContext::Run([&] {
    // The face covers the surface up to its present limits.
    VEXSurLimits limits;
    surface->GetLimits(limits);
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, context, surface, limits));
    if (!freeze)
      skin->SetFreezeMode(0);
    skin->Run();
    body = skin->GetResult();
    face = static_cast<VEXFace*>(FirstCell(body, 2));
  });
  return body;
}

VEXBody* CreateVertexFromPoint(VEXPoint* point) {
  VEXGeoFactory* factory = point ? point->GetContainer() : nullptr;
  if (!factory)
    return nullptr;
  const VEXKyTopologicalContext context;
  const std::unique_ptr<VEXTopVertex> vertex(VEXCreateTopVertex(factory, context, point));
  vertex->Run();
  return vertex->GetResult();
}

// With a face, the curve and limits come from the edge's curve on that face; without one, from its
// first curve, with limits converted by GetLimitsOfEdge.
VEXBody* CreateWireFromEdge(VEXBody*, VEXEdge* edge, VEXFace* face) {
  VEXGeoFactory* factory = edge ? edge->GetContainer() : nullptr;
  if (!factory)
    return nullptr;
  VEXCrvParam start, end;
  VEXCurve* curve = face ? edge->GetPCurve(face, edge->GetSide(face), &start, &end) : GetFirstCurve(edge);
  if (!curve || (!face && !GetLimitsOfEdge(edge, curve, start, end)))
    return nullptr;
  VEXBody* wire = nullptr;
  VEXXHContext::Run([&] {
    // Limits are set on a copy, because setting them on the curve itself would also change it for
    // the edge that uses it.
    VEXKyCloneManager clones(factory, nullptr, 1);
    clones.Add(curve);
    clones.Run();
    const VEXTemporary<VEXCurve> copy(static_cast<VEXCurve*>(clones.ReadImage(curve)));
    copy->SetLimits(VEXCrvLimits(start, end, 1));
    VEXEdge* made = nullptr;
    wire = CreateEdgeFromCurve(factory, copy, made);
  });
  return wire;
}

// Without a transformation a default one is used, which makes a plain copy in place. Null when the
// body has no container or the transfer fails.
VEXBody* CreateCloneFromBody(VEXBody* body, VEXMathTransformation* transformation) {
  VEXGeoFactory* factory = body ? body->GetContainer() : nullptr;
  if (!factory)
    return nullptr;
  VEXBody* clone = nullptr;
  VEXXHContext::Run([&] {
    VEXTransfoManager moved(transformation ? *transformation : VEXMathTransformation(), factory, 10);
    moved.Add(body);
    moved.Run();
    clone = static_cast<VEXBody*>(moved.ReadImage(body));
  });
  return clone;
}

// The context is a temporary of the statement and so lives until RemoveBody has returned. A null
// body is ignored.
void EraseBody(VEXBody* body) {
  if (VEXGeoFactory* factory = body ? body->GetContainer() : nullptr)
    VEXTopologicalOperator(factory, VEXKyTopologicalContext()).RemoveBody(body);
}

// Curves of an edge

namespace {

// The cast is unchecked: it rests on the rule that a curve whose reference is another curve is an
// edge curve.
const VEXEdgeCurve* AsMerged(VEXCurve* curve) { // null for a curve that is its own reference
  return curve->GetReferenceCurve() == curve ? nullptr : static_cast<const VEXEdgeCurve*>(curve);
}

/// Calls for each curve that an edge merges, those of merged curves in place of these, until a call answers true.
template <class Call> void ForEachSupport(const VEXEdge* edge, Call call) {
  // If an edge merges A and M, and M merges B and C, the calls are for A, B and C. An answer of
  // true from inside M ends the whole walk, not just the inner loop. Without an edge or an edge
  // curve there are no calls.
  const VEXEdgeCurve* whole = edge ? edge->GetCurve() : nullptr;
  for (VEXCurve* curve = whole ? whole->GetNext() : nullptr; curve; curve = whole->GetNext(curve)) {
    const VEXEdgeCurve* merged = AsMerged(curve);
    if (!merged && call(curve))
      return;
    for (VEXCurve* own = merged ? merged->GetNext() : nullptr; own; own = merged->GetNext(own))
      if (call(own))
        return;
  }
}

/// The parameter on an edge curve, on a member of it or on a member of such a member; 0 for a stranger.
int FindParamOn(const VEXEdgeCurve* whole, const VEXCurve* curve, const VEXCrvParam& own, VEXCrvParam& on) {
  if (curve == whole) {
    on = own;
    return 1;
  }
  if (whole->GetParamOn(curve, own, on))
    return 1;
  for (VEXCurve* member = whole->GetNext(); member; member = whole->GetNext(member))
    if (const VEXEdgeCurve* merged = AsMerged(member)) {
      VEXCrvParam between;
      // The parameter is first carried over to the merged curve and then searched from there: 5 on
      // the whole may be 2 on the merged curve and 0.3 on its member. Passing 5 straight on would
      // read it on the wrong curve.
      whole->GetParamOn(merged, own, between);
      if (FindParamOn(merged, curve, between, on))
        return 1;
    }
  return 0;
}

} // namespace

int GetNumberOfSupports(VEXEdge* edge) {
  int count = 0;
  ForEachSupport(edge, [&count](VEXCurve*) { return ++count, false; });
  return count;
}

// The array is new and belongs to the caller, who frees it with delete[]; the curves in it stay
// with the edge.
VEXCurve** GetCurves(VEXEdge* edge, int& count) {
  std::vector<VEXCurve*> curves;
  ForEachSupport(edge, [&curves](VEXCurve* curve) { return curves.push_back(curve), false; });
  return VEXKyNewArray(curves, count);
}

VEXCurve* GetFirstCurve(VEXEdge* edge) {
  VEXCurve* first = nullptr;
  ForEachSupport(edge, [&first](VEXCurve* curve) { return first = curve, true; });
  return first;
}

// The curve goes in and out: a null one is replaced by the edge curve itself. An edge lacking a
// start or end vertex gives 0, as does a curve that does not belong to it. On 0 the start may
// already be written, so neither limit is to be used.
unsigned char GetLimitsOfEdge(VEXEdge* edge, VEXCurve*& curve, VEXCrvParam& start, VEXCrvParam& end) {
  VEXEdgeCurve* own = edge ? edge->GetCurve() : nullptr;
  if (!own || !edge->GetStartVertex() || !edge->GetEndVertex())
    return 0;
  if (!curve)
    curve = own;
  VEXCrvParam ownStart, ownEnd;
  edge->GetParams(ownStart, ownEnd);
  return FindParamOn(own, curve, ownStart, start) && FindParamOn(own, curve, ownEnd, end);
}
