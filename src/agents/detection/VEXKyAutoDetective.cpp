/*
 * Turns a picked element and a mouse position into a result path, a support path and a point, and
 * passes the same finding to the highlight. UpdateData must come first: it brings the position
 * into the feature's space and collects the edges and vertices that the chosen type and snapping
 * style need. GetDetectionResult then searches only those cells. For a point it takes the place
 * itself, the nearest corner or the nearest border; for a wire it takes the nearest edge. Cells
 * found in a body are turned back into paths by ExtractSubElement.
 */
#include "VEXKyAutoDetective.h"

#include <limits>
#include <memory>

#include "VEXBRepDecode.h"
#include "VEXCldGenEntity.h"
#include "VEXDistanceMin.h"
#include "VEXDistanceToBox.h"
#include "VEXFrmEditor.h"
#include "VEXIMfInfiniteResult.h"
#include "VEXIMfPoint.h"
#include "VEXIMfZeroDimResult.h"
#include "VEXIPHKCloudResult.h"
#include "VEXIPathAccess.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDataForNewPoint.h"
#include "VEXKyEquationDistancePtCrv.h"
#include "VEXPartTolerance.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {

// The style that _style starts with: no snapping.
constexpr int Direct = 0;

/// One coordinate of a curve.
class Coordinate : public VEXMathFunctionX {
public:
  // Keeps only a reference, so the curve must outlive this function object.
  Coordinate(const VEXCurve& curve, double VEXMathPoint::*axis) : _curve(curve), _axis(axis) {}
  using VEXMathFunctionX::Eval;
  double Eval(double t) const override { return _curve.EvalPoint(_curve.CreateParam(t)).*_axis; }

private:
  const VEXCurve& _curve;
  double VEXMathPoint::*_axis;
};

/// A round edge about the point: no place on it is nearer than another.
bool IsAround(const VEXMathPoint& point, const VEXCurve& curve, double low, double high) {
  // Compares the distance at the start with eight more, evenly spaced up to the end: for 0 to 4
  // they lie at 0.5, 1, 1.5 and so on. The allowance is relative to the first distance, so it
  // shrinks to nothing for a point on the start of the curve.
  const Coordinate x(curve, &VEXMathPoint::x), y(curve, &VEXMathPoint::y), z(curve, &VEXMathPoint::z);
  const VEXKyEquationDistancePtCrv distance(point, &x, &y, &z);
  constexpr int samples = 8;
  const double first = distance.Eval(low);
  for (int i = 1; i <= samples; ++i)
    if (std::abs(distance.Eval(low + (high - low) * i / samples) - first) > 1e-9 * first)
      return false;
  return true;
}

/// Collected once for all moves over a body that stays as it is.
struct CellsOfBody {
  VEXListPtrVEXCell vertices, edges;
};
// Fills both lists at once, whichever is wanted, so a change of snapping style needs no second
// pass over the body.
const CellsOfBody& CellsOf(const VEXBody* body) {
  return body->Derive<CellsOfBody>([body] {
    const auto cells = std::make_shared<CellsOfBody>();
    body->GetAllCells(cells->vertices, 0);
    body->GetAllCells(cells->edges, 1);
    return cells;
  });
}

VEXPathElement* NewPointPath(VEXKyDataForNewPoint* data) {
  return new VEXPathElement(VEXVar<VEXKyDataForNewPoint>::Take(data));
}

} // namespace

VEXKyAutoDetective::VEXKyAutoDetective(VEXFrmEditor* editor, VEXKyAutoDetectAcquType type)
    : _type(type), _highlight(VEXKyAutoDetectHighlight_var::Take(new VEXKyAutoDetectHighlight(type, editor))) {}

void VEXKyAutoDetective::CleanUpDependencies() {
  _edges.clear();
  _vertices.clear();
  _highlight->CleanUpDependencies();
}

void VEXKyAutoDetective::UpdateData(VEXPathElement* path, const VEXMathPoint& point,
                                    const VEXMathTransformation& toPart) {
  _toPart = toPart;
  // With a toPart that shifts by (10, 0, 0), a point at (12, 0, 0) becomes (2, 0, 0) here, where
  // it can be compared with the feature's cells.
  _picked = toPart.GetInverse() * point;
  if (path)
    _path = path;
  // CollectCells only appends, so the cells of the previous move have to go first, even when the
  // path stays the same.
  _edges.clear();
  _vertices.clear();
  VEXXHContext::Run([this] { CollectCells(GetLeaf()); });
}

void VEXKyAutoDetective::CollectCells(VEXBaseUnknown* element) {
  VEXListPtrVEXCell cells;
  if (const VEXIBRepAccess_var access = element) {
    access->GetCells(cells, 1);
    AddCells(cells);
    if (_type != VEXKyAutoDetectPoint)
      return;
    VEXListPtrVEXCell corners;
    access->GetCells(corners, 0);
    AddCells(corners);
    // A picked edge may bring no corners of its own. The ends of the first edge then stand in, so
    // that snapping to a corner has something to find. A closed edge may add the same vertex
    // twice, which doesn't affect the nearest one.
    if (_vertices.empty() && !_edges.empty())
      for (VEXVertex* end : {_edges.front()->GetStartVertex(), _edges.front()->GetEndVertex()})
        if (end)
          _vertices.emplace_back(end);
    return;
  }
  const VEXISpecObject_var feature = element;
  const bool wantsEdges = _type == VEXKyAutoDetectWire || _style == VEXKyAutoDetectHighlight::OnBorder;
  // A whole feature is searched only when a wire or snapping asks for it; without snapping the
  // position alone is enough.
  if (!feature || !(wantsEdges || _style == VEXKyAutoDetectHighlight::OnCorner))
    return;
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> bodies(feature->GetObjects(VEXBody::ClassName()));
  for (int i = 1; bodies && i <= bodies->Size(); ++i) {
    const CellsOfBody& all = CellsOf(VEXBody_var((*bodies)[i]));
    AddCells(wantsEdges ? all.edges : all.vertices);
  }
}

void VEXKyAutoDetective::AddCells(const VEXListPtrVEXCell& cells) {
  for (VEXCell* cell : cells)
    if (auto* edge = dynamic_cast<VEXEdge*>(cell))
      _edges.emplace_back(edge);
    else if (auto* vertex = dynamic_cast<VEXVertex*>(cell))
      _vertices.emplace_back(vertex);
}

void VEXKyAutoDetective::GetDetectionResult(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint& point) {
  // Cleared up front because several ways out below leave them untouched.
  result = support = nullptr;
  if (_type == VEXKyAutoDetectWire)
    return FindWire(result, support, point);
  if (_type != VEXKyAutoDetectPoint)
    return;
  if (_style == Direct)
    FindPlace(result, support, point);
  else if (_style == VEXKyAutoDetectHighlight::OnCorner)
    FindCorner(result, support, point);
  else if (_style == VEXKyAutoDetectHighlight::OnBorder)
    FindBorder(result, support, point);
  // Wires don't come here: FindWire displays its own marks, as it has a case without any.
  DisplayResult();
}

void VEXKyAutoDetective::FindPlace(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint& point) {
  point = _picked;
  const bool isAPoint = IsAPoint(GetLeaf());
  if (isAPoint) {
    result = GetPath();
  } else {
    // The data carries only the position and the kind of support; the curve and surface stay null.
    result = NewPointPath(new VEXKyDataForNewPoint(point, GetSupportType(GetLeaf())));
    support = GetPath();
  }
  _highlight->SetAutoDirectHighlightData(point, isAPoint, _toPart);
}

void VEXKyAutoDetective::FindCorner(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint& point) {
  VEXVertex* nearest = nullptr;
  // Squared distances order the vertices just as well and spare the roots. On a tie the first
  // collected stays.
  for (VEXVertex* vertex : _vertices)
    if (!nearest ||
        vertex->GetMathPoint().SquareDistanceTo(_picked) < nearest->GetMathPoint().SquareDistanceTo(_picked))
      nearest = vertex;
  if (nearest)
    point = nearest->GetMathPoint();
  result = ExtractSubElement(nearest, false);
  support = GetPath();
  _highlight->SetSnapOnVertexHighlightData(_picked, point, _toPart);
}

void VEXKyAutoDetective::FindBorder(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint& point) {
  const Foot foot = FindNearestEdge();
  if (!foot.edge)
    return;
  point = foot.point;
  auto* data = new VEXKyDataForNewPoint(point, VEXKyPointOnCurve);
  // The parameter belongs to this very curve, so the two are stored together.
  data->SetPointOnCurveDatas(foot.param, foot.edge->GetCurve());
  result = NewPointPath(data);
  support = ExtractSubElement(foot.edge, false);
  _highlight->SetSnapOnBorderHighlightData(_picked, point, _toPart);
}

void VEXKyAutoDetective::FindWire(VEXPathElement*& result, VEXPathElement*& support, VEXMathPoint& point) {
  const Foot foot = FindNearestEdge();
  if (foot.edge)
    point = foot.point;
  // The edge must stand alone in its access, or there is no result and so no support either; the
  // mark is still set.
  result = ExtractSubElement(foot.edge, true);
  if (result) {
    support = GetPath();
    // An infinite result is returned without setting or showing a mark.
    if (VEXIMfInfiniteResult_var(_path))
      return;
  }
  _highlight->SetWireHighlightData(_picked, point, foot.edge, _toPart);
  DisplayResult();
}

void VEXKyAutoDetective::ShowPointOnSpace(const VEXMathPoint& point) {
  // The 0 says that this is no existing point. The transformation is still that of the last
  // UpdateData.
  _highlight->SetAutoDirectHighlightData(point, 0, _toPart);
  DisplayResult();
}

/// The nearest boxes first: most edges needn't be searched.
VEXKyAutoDetective::Foot VEXKyAutoDetective::FindNearestEdge() const {
  std::vector<std::pair<double, VEXEdge*>> order;
  for (VEXEdge* edge : _edges)
    VEXXHContext::Run([&] {
      VEXMathBox box;
      edge->GetBoundingBox(box);
      order.emplace_back(VEXDistanceToBox(_picked, box), edge);
    });
  // A stable sort keeps edges with equal box distances, such as 0 inside several boxes, in the
  // order they were collected, so the choice doesn't waver.
  std::stable_sort(order.begin(), order.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  Foot nearest;
  double least = std::numeric_limits<double>::infinity();
  for (const auto& [atLeast, edge] : order) {
    // No edge is nearer than its box, so nothing after this can win. With boxes at 1, 3 and 7 and
    // a first edge at 4, the second is still searched, but 7 ends the loop.
    if (atLeast >= least)
      break;
    // The edge is copied by name because a lambda in C++17 can't capture a structured binding
    // directly. A return inside skips this edge only, not the loop.
    VEXXHContext::Run([&, edge = edge] {
      if (IsEdgeDegenerate(nullptr, edge, VEXToleranceOf(edge).GetResolution()))
        return; // the pole of a ball is no border
      VEXCrvParam start, end;
      edge->GetParams(start, end);
      // An edge may run against its curve, with its start parameter above its end; the limits need
      // them in rising order.
      const VEXCrvLimits limits(std::min(start, end), std::max(start, end));
      VEXCurve* curve = edge->GetCurve();
      const std::unique_ptr<VEXDistanceMinPtCrv> distance(VEXCreateDistanceMin(edge->GetHome(), _picked, curve, 1));
      distance->SetLimits(limits);
      if (distance->GetDistance() >= least)
        return;
      least = distance->GetDistance();
      nearest = {edge, distance->GetMathPoint(), distance->GetParam()};
    });
  }
  if (nearest.edge) {
    VEXCrvParam start, end;
    nearest.edge->GetParams(start, end);
    const VEXCurve& curve = *nearest.edge->GetCurve();
    // With all places equally near, the search could settle on any of them. The middle of the edge
    // is taken instead: parameters 0 and 6 give 3.
    if (IsAround(_picked, curve, start.GetParam(), end.GetParam())) {
      nearest.param = curve.CreateParam((start.GetParam() + end.GetParam()) / 2);
      nearest.point = curve.EvalPoint(nearest.param);
    }
  }
  return nearest;
}

VEXKyPointType VEXKyAutoDetective::GetSupportType(VEXBaseUnknown* element) {
  int dimension = -1;
  if (const VEXIBRepAccess_var access = element)
    dimension = access->GetDimension();
  else if (const VEXBody* body = FindBodyInSpec(element))
    dimension = body->GetDimension();
  else if (VEXIPHKCloudResult_var(element) || VEXVar<VEXCldGenEntity>(element))
    return VEXKyPointOnCloud;
  // The cast relies on the first values of VEXKyPointType matching dimensions 0 to 2. A solid,
  // with 3, and an element of unknown dimension, still -1, count as another support.
  return dimension >= 0 && dimension <= 2 ? static_cast<VEXKyPointType>(dimension) : VEXKyPointOnOtherSupport;
}

bool VEXKyAutoDetective::IsAPoint(VEXBaseUnknown* element) {
  return VEXIMfPoint_var(element) || VEXPoint_var(element) || VEXVar<VEXIMfZeroDimResult>(element);
}

/// The way to a cell of the picked feature. When it has to be alone, it must stand for itself only.
VEXPathElement* VEXKyAutoDetective::ExtractSubElement(VEXCell* cell, bool isAlone) const {
  const VEXIBRepAccess_var picked = GetLeaf();
  // The picked leaf is either an access to a cell, which knows its feature, or the feature itself.
  const VEXIGeometricalElement_var feature = picked ? picked->GetFeature() : VEXISpecObject_var(GetLeaf());
  const VEXBaseUnknown_var access = cell && feature ? VEXBRepDecode(VEXCell_var(cell), feature) : VEXBaseUnknown_var();
  const VEXIPathAccess_var place = access;
  if (!place)
    return nullptr;
  if (isAlone) {
    VEXListPtrVEXCell cells;
    VEXXHContext::Run([&] { VEXIBRepAccess_var(access)->GetCells(cells); });
    // An access that stands for several cells would select more than the one edge meant.
    if (cells.Size() != 1)
      return nullptr;
  }
  VEXPathElement* path = place->GetPath();
  VEXBaseUnknown* top = path ? path->GetElement(1) : nullptr;
  // The decoded path may start further down than the picked one, so the missing elements are added
  // above its top. If the picked path is A, B, C, D and the new one starts at C, then A and B are
  // added and the loop stops at C. A null path also ends it, as top is null then.
  for (const VEXBaseUnknown_var& above : _path->GetElements()) { // the way to its part
    if (!top || above->IsEqual(top))
      break;
    path->AddFather(above, top);
  }
  return path;
}
