// Bodies: copies, parts, joints, and the curves of their edges.

#include <memory>
#include <set>

#include "VEXBRepDecode.h"
#include "VEXBrpScope.h"
#include "VEXConvertCrvToNurbsCrv.h"
#include "VEXFrFNurbsMultiForm.h"
#include "VEXHybAssemble.h"
#include "VEXIBorderREdge.h"
#include "VEXIntersection.h"
#include "VEXKyArray.h"
#include "VEXKyCloneManager.h"
#include "VEXKyDeassembleBodyOper.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMfBRepServices.h"
#include "VEXMfGNServices.h"
#include "VEXScopeExit.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

namespace {

/// The edge or face that is all of a body, with its borders.
VEXCell* OnlyCellOf(const VEXBody* body) {
  // Stays empty for several domains or another dimension, so the size test covers those cases too.
  // A body of two joined faces has two cells and gives null.
  VEXListPtrVEXCell cells;
  if (body->GetNumberOfDomains() == 1 && (body->GetDimension() == 1 || body->GetDimension() == 2))
    body->GetAllCells(cells, body->GetDimension());
  return cells.Size() == 1 ? cells[1] : nullptr;
}

// Moves the caller's geometry to the one that the cell carries. A null geometry means that none is
// wanted and stays null; a failed decoding changes nothing.
void FollowGeometry(VEXCell* cell, VEXGeometry*& geometry) {
  VEXListPtrVEXGeometry carried;
  if (cell && geometry && DecodeGeometryInTopology(cell, carried))
    geometry = carried[1];
}

} // namespace

void DuplicateBody(VEXGeoFactory* factory, VEXBody*& body, VEXCell*& cell, VEXGeometry*& geometry, VEXTopData* data) {
  if (!factory || !body)
    return;
  const VEXKyTopologicalContext context(data);
  VEXCell* const whole = OnlyCellOf(body);
  VEXXHContext::Run([&] {
    // An inexact body of one edge or face is built anew from that cell; others are cloned. A cell
    // that is a mere border, such as an edge of the face, has to go through the clone, whose
    // images lead from an old cell to the new one.
    if (whole && (!cell || cell == whole) && !body->IsExact()) {
      VEXBody* const holder = body;
      CreateBodyFromCell(factory, VEXCell_var(whole), 1, body, context, holder);
      if (cell && body != holder)
        cell = OnlyCellOf(body);
    } else if (body->GetDimension() >= 0) {
      VEXKyCloneManager clone(factory, context, 100);
      clone.Add(body);
      clone.Run();
      body = static_cast<VEXBody*>(clone.ReadImage(body));
      if (cell)
        cell = static_cast<VEXCell*>(clone.ReadImage(cell));
    }
    // Comes last, when cell already points into the copy; before that, the geometry would still be
    // that of the source.
    FollowGeometry(cell, geometry);
  });
}

HRESULT DisassembleBody(VEXGeoFactory* factory, VEXTopData* data, VEXBody*& body, VEXListPtrVEXBody& bodies,
                        unsigned char mode) {
  bodies.RemoveAll();
  if (!factory || !data || !body)
    return E_FAIL;
  const bool done = VEXXHContext::Run([&] {
    const std::unique_ptr<VEXKyDeassembleBodyOper> parts(
        VEXCreateTopKyDeassembleBodyOper(factory, data, body, mode, nullptr));
    parts->Run();
    parts->GetResult(bodies, nullptr);
  });
  // A run that breaks off may have filled part of the list, so it is emptied: the caller gets
  // either the parts or nothing.
  if (!done)
    bodies.RemoveAll();
  return done ? S_OK : E_FAIL;
}

HRESULT GetAssembledBody(VEXGeoFactory* factory, VEXTopData* data, VEXListPtrVEXBody& bodies, VEXBody*& result,
                         unsigned char useResolution, double tolerance) {
  result = nullptr;
  if (!factory || !data || !bodies.Size())
    return E_FAIL;
  const bool done = VEXXHContext::Run([&] {
    const std::unique_ptr<VEXHybAssemble> assembly(VEXCreateTopAssemble(factory, data, bodies));
    assembly->SetTolerance(useResolution == 1 ? factory->GetResolution() : tolerance);
    assembly->Run();
    result = assembly->GetResult();
  });
  return done ? S_OK : E_FAIL;
}

HRESULT RemoveBody(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body) {
  if (!body || !factory || !data || !data->GetJournal())
    return E_FAIL;
  factory->Remove(body, 0, data->GetJournal());
  return S_OK;
}

HRESULT GetInvertedList(VEXListPtrVEXCell& cells, VEXListPtrVEXCell& reversed) {
  // Copied before reversed is emptied, so that a caller may pass the same list twice: a, b, c
  // becomes c, b, a in place.
  const std::vector<VEXCell*> backwards(std::make_reverse_iterator(cells.end()),
                                        std::make_reverse_iterator(cells.begin()));
  reversed.RemoveAll();
  for (VEXCell* cell : backwards)
    reversed.Append(cell);
  return S_OK;
}

namespace {

/// A spline between the ends of an edge, as its own curve runs on the face; null when that is one already.
VEXPCurve* MakeSpline(VEXGeoFactory* factory, VEXPCurve* own, VEXSurface* surface, const VEXCrvParam& start,
                      const VEXCrvParam& end) {
  if (dynamic_cast<VEXPLine*>(own)) {
    VEXSurParam from, to;
    own->EvalParam(start, from);
    own->EvalParam(end, to);
    return CreatePNurbsCurve(factory, from, to, surface, 5);
  }
  VEXCrvLimits whole;
  own->GetLimits(whole);
  const auto isEnd = [&](const VEXCrvParam& param) { return param == whole.GetLow() || param == whole.GetHigh(); };
  // A spline used from end to end can stay. One that runs from 0 to 10 while the edge uses 2 to 5
  // is converted, so that the new curve ends with the edge.
  if (dynamic_cast<VEXPNurbs*>(own) && isEnd(start) && isEnd(end))
    return nullptr;
  // A closed curve may start anywhere, so the conversion has to know the ends.
  own->SetLimits(VEXCrvLimits(start, end));
  const VEXScopeExit restore([&] { own->SetLimits(whole); });
  VEXConvertCrvToNurbsCrv* conversion = CreateConvertCrvToNurbsCrv(factory, own, 1);
  // The guards end in reverse order: the conversion goes first, then the curve gets its full
  // limits back, also when Run fails.
  const VEXScopeExit done([&] { Remove(conversion); });
  conversion->SetOption(-2);
  conversion->Run();
  const std::unique_ptr<VEXFrFNurbsMultiForm> form(conversion->GetNurbs());
  return form ? dynamic_cast<VEXPCurve*>(form->ConvertToNurbsCurve(factory)) : nullptr;
}

} // namespace

// Gives the edge a single curve on the face and returns 1, or 0 when it leaves the edge as it is.
// Without a given curve a spline is made, and start and end are filled from the vertices; with
// one, the caller sets them as the part to use, start below end.
int ReplaceEdgeCurve(VEXGeoFactory* factory, VEXFace* face, VEXEdge* edge, VEXCrvParam& start, VEXCrvParam& end,
                     VEXPCurve* given) {
  auto* edgeCurve = dynamic_cast<VEXSimCurve*>(factory && face && edge ? edge->GetCurve() : nullptr);
  const VEXVar<VEXPCurve> own(edgeCurve ? edgeCurve->GetNext() : nullptr);
  VEXVertex *first = edgeCurve ? edge->GetStartVertex() : nullptr, *last = edgeCurve ? edge->GetEndVertex() : nullptr;
  // A second curve on a surface belongs to another face, or to the other side of a seam.
  if (!own || !first || !last || edgeCurve->GetNext(own))
    return 0;
  int replaced = 0;
  VEXXHContext::Run([&] {
    // Read before the curves change, to be passed back with the new one.
    const short side = edge->GetSide(face);
    VEXPCurve* curve = given;
    if (!given) {
      first->GetParam(edge, start, 1);
      last->GetParam(edge, end, -1);
      curve = MakeSpline(factory, own, face->GetSurface(), start, end);
    }
    // The edge keeps its direction, so the curve has to run along it.
    if (!curve || curve->GetSurface() != face->GetSurface() || (given && !(start < end)))
      return;
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    if (given)
      limits = VEXCrvLimits(start, end);
    VEXListPtrVEXCurve members;
    members.Append(curve);
    VEXRawCollint along;
    along.Append(1);
    edgeCurve->SetCurves(members, &limits, along);
    edge->SetPCurve(face, curve, side);
    // The vertices move to the new curve with its parameters. A given curve from 0 to 10 used from
    // 2 to 5 has them at 2 and 5, a made spline at its own limits.
    first->SetPointOnEdge(edge, 1, curve, given ? start : limits.GetLow());
    last->SetPointOnEdge(edge, -1, curve, given ? end : limits.GetHigh());
    if (given && !own->IsEqual(given))
      factory->Remove(own, 0);
    replaced = 1;
  });
  return replaced;
}

namespace {

// start and end follow the direction of the edge, while limits are sorted: an edge that runs from
// 5 to 2 has limits 2 to 5.
struct Span {
  VEXCrvParam start, end;
  VEXCrvLimits limits;
  bool IsEnd(const VEXCrvParam& param) const { return param == start || param == end; }
};

Span SpanOf(const VEXEdge* edge) {
  Span span;
  edge->GetParams(span.start, span.end);
  span.limits = VEXCrvLimits(std::min(span.start, span.end), std::max(span.start, span.end));
  return span;
}

/// A single point counts when it lies inside both edges.
bool IsCrossing(VEXIntersection& meeting, const Span& one, const Span& other) {
  const auto factory = GetCurrentGeoFactory();
  const double tolerance = factory ? factory->GetResolution() : 0.001;
  VEXCrvParam here, there;
  meeting.GetParam(1, 1, here);
  meeting.GetParam(1, 2, there);
  return !one.IsEnd(here) && !other.IsEnd(there) && one.limits.IsContaining(here, tolerance) &&
         other.limits.IsContaining(there, tolerance);
}

} // namespace

// Returns -1 for input that cannot be tested, to tell it from 0 crossings.
int GetNumberOfIntersections(VEXGeoFactory* factory, VEXEdge* edge, VEXListPtrVEXEdge* edges) {
  VEXCurve* curve = edge ? edge->GetCurve() : nullptr;
  if (!factory || !edges || !curve || !edge->GetStartVertex() || !edge->GetEndVertex())
    return -1;
  const Span span = SpanOf(edge);
  // Starts with the edge's own curve, so edges on that curve are passed over; of several edges on
  // another curve, the first one listed is tested.
  std::set<VEXCurve*> met{curve};
  int count = 0;
  for (VEXEdge* other : *edges) {
    VEXCurve* crossing = other && other != edge ? other->GetCurve() : nullptr;
    if (!crossing || !met.insert(crossing).second)
      continue;
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    VEXIntersection* meeting = VEXCreateIntersection(factory, configuration, curve, crossing, 0);
    const int points = meeting->GetNumberOfPoints();
    // A lone point is checked against both edges and adds 0 or 1; several points are added without
    // that check, so one crossing inside and a curve met 3 times make 4.
    count += points == 1 ? IsCrossing(*meeting, span, SpanOf(other)) : points;
    Remove(meeting);
  }
  return count;
}

namespace {

bool StandOnOneGeometry(const VEXBody* body, int dimension) {
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, dimension);
  return std::all_of(cells.begin(), cells.end(),
                     [&](const VEXCell* cell) { return cell->GetGeometry() == cells[1]->GetGeometry(); });
}

} // namespace

// Without an edge, the faces must share one surface. With an edge that bounds no face of the body,
// the edges must share one curve; with one that does, the body may have no more than a single
// face. On success error is None.
unsigned char CheckBodyDeformation(VEXBody* body, VEXEdge* edge, ErrorType& error) {
  const auto refuse = [&error](ErrorType why) {
    error = why;
    return 0;
  };
  if (!body)
    return refuse(ErrorType::NoElement);
  error = ErrorType::None;
  if (!edge)
    return StandOnOneGeometry(body, 2) ? 1 : refuse(ErrorType::MultiFacesBodyWithSeveralGeometry);
  int around = 0;
  const std::unique_ptr<VEXFace*[]> faces(GetFaces(edge, body, around));
  if (!around)
    return StandOnOneGeometry(body, 1) ? 1 : refuse(ErrorType::MultiEdgesBodyWithSeveralGeometry);
  VEXListPtrVEXCell all;
  body->GetAllCells(all, 2);
  return all.Size() > 1 ? refuse(ErrorType::EdgeOwnedByAMultiFaceBody) : 1;
}

// The edge itself is counted when it bounds the face, so 1 means that it is alone on its curve
// there and 2 that another border entry uses the curve as well.
int IsEdgeGeometryShared(VEXFace* face, VEXEdge* edge) {
  const VEXCurve* curve = face && edge ? edge->GetCurve() : nullptr;
  int count = 0;
  if (curve)
    for (const VEXCellIterator::Entry& border : face->GetBorders())
      count += border.cell->GetGeometry() == curve;
  return count;
}

HRESULT GetEdgeFilletData(VEXGeoFactory* factory, VEXTopData* data, VEXISpecObject_var fillet,
                          VEXListPtrVEXCell& neighbours, VEXListPtrVEXCell& borders, VEXListPtrVEXDomain& domains) {
  neighbours.RemoveAll(), borders.RemoveAll(), domains.RemoveAll();
  VEXBrpScope* scope = factory && data && fillet ? VEXMfGNServices::GetScope(fillet, nullptr, 0) : nullptr;
  VEXRawCollint ones;
  // Without a scope the loop is skipped: the lists stay empty and the result is still S_OK.
  for (int i = 1; scope && i <= scope->GetNbNodes(); ++i) {
    VEXBrpNode* node = scope->GetNode(i);
    VEXListPtr<VEXBrpNode> parents;
    if (VEXVar<VEXIBorderREdge>(VEXBRepDecode(node, scope)))
      VEXMfGNServices::GetParents(node, parents);
    if (parents.Size() != 1)
      continue;
    // The two lists need not match by place, since either cell may be missing.
    if (VEXCell* neighbour = VEXMfGNServices::GetFirstCell(parents[1]))
      neighbours.Append(neighbour);
    if (VEXCell* border = VEXMfGNServices::GetFirstCell(node)) {
      borders.Append(border);
      // One entry for each border, as the creation of domains takes both lists together.
      ones.Append(1);
    }
  }
  if (borders.Size() > 1)
    VEXXHContext::Run([&] {
      const VEXTemporary<VEXBody> body(factory->CreateBody(1, "Unknown"), 0);
      const std::unique_ptr<VEXTopCreateDomains> creation(
          VEXCreateTopCreateDomains(body, borders, ones, domains, data));
      creation->Run();
    });
  return S_OK;
}

HRESULT RemoveDuplicateCellsWithSameGenericNaming(VEXListPtrVEXCell& cells, VEXListValVEXISpecObject_var& features,
                                                  VEXListPtrVEXCell& kept, VEXListPtrVEXCell& removed) {
  kept = cells;
  removed.RemoveAll();
  // A copy, because cells itself gets shorter inside the loop.
  const std::vector<VEXCell*> backwards(std::make_reverse_iterator(cells.end()),
                                        std::make_reverse_iterator(cells.begin()));
  for (VEXCell* cell : backwards) // the one nearer the end stays
    for (const VEXISpecObject_var& feature : features) {
      VEXListPtrVEXCell alike;
      if (kept.Locate(cell) && cell->GetDimension() > 0) // vertices stay
        VEXMfBRepServices::GetCellsOfSameLabel(feature, cell, alike);
      // For e1, e2, e3 where e1 and e3 bear the same label, e3 has its turn first and e1 goes:
      // kept and cells end as e2, e3. A cell already removed is not in kept and so removes no
      // other.
      for (VEXCell* other : alike)
        if (other != cell && other->GetDimension() == cell->GetDimension() && kept.Locate(other)) {
          kept.RemoveValue(other);
          cells.RemoveValue(other);
          removed.Append(other);
        }
    }
  return S_OK;
}
