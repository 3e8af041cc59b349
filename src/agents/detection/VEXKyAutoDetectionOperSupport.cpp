/*
 * Brings a detected position onto a chosen support, which is a line or plane, or a face or edge of
 * a body. SetSupport comes first and clears the support before it; DecodeOnSupport then relates
 * _elementPosition to it. With a body it first looks whether the picked cell already belongs to
 * the support, and projects only where that doesn't settle the request. The outcome is left in
 * _supportPosition, _reference, _referenceMode and the OTF point, while failures go through
 * HasNoSolution.
 */
#include <memory>

#include "VEXKyAutoDetectionOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXTemporary.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

namespace {
constexpr unsigned OntoSupport = 2, OntoItsBorders = 4;
}

// The support. Its use keeps a line or plane alive that only a point found before still stands on.

void VEXKyAutoDetectionOper::ResetSupport() {
  // Gives back the use that SetSupport added; the two must stay paired.
  if (_supportGeometry)
    _supportGeometry->RemoveUse();
  _supportGeometry = nullptr;
  _supportBody = nullptr;
  _supportFaces.clear();
  _supportEdges.clear();
  _supportVertices.clear();
}

void VEXKyAutoDetectionOper::SetSupport(VEXGeometry* geometry) {
  if (geometry)
    geometry->AddUse(); // it may be the one that is reset
  ResetSupport();
  _supportGeometry = geometry;
}

void VEXKyAutoDetectionOper::SetSupport(VEXBody* body, VEXFace* face) {
  ResetSupport();
  // With a null body or face no support is left, and DecodeOnSupport then returns 0 with the
  // position unmoved.
  if (!body || !face)
    return;
  _supportBody = body;
  _supportFaces = {face};
  std::vector<VEXEdge*> edges;
  for (const VEXCellIterator::Entry& border : face->GetBorders())
    edges.push_back(static_cast<VEXEdge*>(border.cell));
  _supportEdges.assign(edges.begin(), edges.end());
  int count = 0;
  // The array passes to the caller, so the unique_ptr frees it once its vertices are copied.
  const std::unique_ptr<VEXVertex*[]> vertices(GetVertices(edges.data(), static_cast<int>(edges.size()), count));
  _supportVertices.assign(vertices.get(), vertices.get() + count);
}

void VEXKyAutoDetectionOper::SetSupport(VEXBody* body, VEXEdge* edge) {
  ResetSupport();
  if (!body || !edge)
    return;
  _supportBody = body;
  // _supportFaces stays empty here, which is how the projections tell an edge from a face.
  _supportEdges = {edge};
  _supportVertices = {edge->GetStartVertex(), edge->GetEndVertex()};
}

// Relating a position to it

int VEXKyAutoDetectionOper::DecodeOnSupport(const unsigned* options) {
  // Only bits 2 and 4 count: options[1] = 7 gives flags 6, which goes onto the support, as that
  // bit is tested first below. Null options ask for nothing.
  const unsigned flags = options ? options[1] & (OntoSupport | OntoItsBorders) : 0;
  _supportPosition = _elementPosition;
  if (!_supportBody)
    return _supportGeometry ? ProjectOnGeometry(flags) : 0;
  FindReference();
  constexpr unsigned onControlPoint = 8; // which lies beside its element
  const bool isOnBorder = _reference.edge || _reference.vertex;
  // A picked face settles OntoSupport only: with flags 4 the position still has to go to the
  // borders. A picked edge or vertex settles either.
  if (_remoteMode != onControlPoint && ((isOnBorder && flags) || (_reference.face && flags & OntoSupport)))
    return 0;
  if (flags & OntoSupport)
    return _supportFaces.size() == 1 ? ProjectOnSupportFace() : ProjectOnSupportEdges(OntoSupport);
  return flags & OntoItsBorders ? ProjectOnSupportEdges(OntoItsBorders) : HasNoSolution();
}

int VEXKyAutoDetectionOper::ProjectOnGeometry(unsigned flags) {
  auto* line = dynamic_cast<VEXLine*>(static_cast<VEXGeometry*>(_supportGeometry));
  const auto* plane = dynamic_cast<VEXPlane*>(static_cast<VEXGeometry*>(_supportGeometry));
  if (!line && !plane)
    return HasNoSolution();
  if (!flags)
    return 0;
  VEXPoint* foot = nullptr;
  if (line) {
    // Without a foot, _supportPosition keeps the element's position that DecodeOnSupport gave it.
    foot = CreateProjectionOnCrv(line, _elementPosition);
    if (foot)
      _supportPosition = foot->GetMathPoint();
  } else {
    _supportPosition = plane->GetMathPlane().Project(_elementPosition);
    if (_factory)
      foot = _factory->CreatePoint(_supportPosition);
  }
  SetOTFPoint(foot);
  _referenceMode = OntoSupport;
  return 0;
}

/// What was picked may belong to the support.
void VEXKyAutoDetectionOper::FindReference() {
  const auto find = [](const auto& cells, const auto& picked) {
    return picked && std::find(cells.begin(), cells.end(), picked) != cells.end() ? picked
                                                                                  : std::decay_t<decltype(picked)>();
  };
  _reference.face = find(_supportFaces, _remote.face);
  _reference.edge = find(_supportEdges, _remote.edge);
  _reference.vertex = find(_supportVertices, _remote.vertex);
  // An edge or vertex of a face support brings its face along, though the face itself wasn't
  // picked.
  if ((_reference.edge || _reference.vertex) && _supportFaces.size() == 1)
    _reference.face = _supportFaces.front();
}

int VEXKyAutoDetectionOper::ProjectOnSupportFace() {
  VEXFace* face = _supportFaces.front();
  VEXTemporary<VEXPointOnSurface> foot;
  VEXXHContext::Run([&] {
    VEXSurLimits limits;
    face->GetLimits(limits);
    foot = VEXTemporary<VEXPointOnSurface>(CreateProjectionOnSur(face->GetSurface(), _elementPosition, limits));
  });
  if (!foot)
    return HasNoSolution();
  if (!_factory)
    return 0;
  // Set ahead of the border test because ProjectOnSupportEdges fills in only the edge and the
  // vertex.
  _reference.face = face;
  // The surface can reach beyond the face, so a foot on it may miss the face. Any answer but -1
  // moves the position to the closest edge instead.
  if (VEXTopologicalOperator::CalculatePosition(foot->GetParam(), face) != -1)
    return ProjectOnSupportEdges(OntoSupport);
  _supportPosition = foot->GetMathPoint();
  SetOTFPoint(foot.Keep());
  _referenceMode = OntoSupport;
  return 0;
}

/// On its edges, on their curves on its face.
int VEXKyAutoDetectionOper::ProjectOnSupportEdges(unsigned mode) {
  std::vector<VEXEdge*> edges(_supportEdges.begin(), _supportEdges.end());
  VEXFace* face = _supportFaces.empty() ? nullptr : _supportFaces.front();
  VEXEdge* edge = nullptr;
  VEXVertex* vertex = nullptr;
  VEXPointOnCurve* point = nullptr;
  if (CreatePointOnClosestEdge(face, edges.data(), static_cast<int>(edges.size()), _elementPosition, edge, vertex,
                               point) != 0)
    return HasNoSolution();
  // The point is read only when there is no vertex, so it must exist then.
  _supportPosition = vertex ? vertex->GetMathPoint() : point->GetMathPoint();
  SetOTFPoint(point);
  _reference.edge = edge;
  _reference.vertex = vertex;
  _referenceMode = mode;
  return 0;
}
