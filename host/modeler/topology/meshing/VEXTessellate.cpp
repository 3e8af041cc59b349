/*
 * Collects faces, free edges and curves, has them dissolved into points, and hands the result to a
 * store on request. Reset and the Add methods fill two lists in the shared state, one of faces and
 * one of lines. Run meshes both and keeps the result in that state, where the three Get methods
 * read it. So Run comes after the last addition and before the first delivery: until then there
 * are no face meshes, and new lines have no points.
 */
#include "VEXTessellate.h"

#include <new>

#include "VEXEdgeParts.h"
#include "VEXError.h"
#include "VEXFaceMesh.h"

int VEXTessPointIter::Next(double xyz[3]) {
  if (_next >= _points.size())
    return 0;
  _points[_next++].GetCoord(xyz);
  return 1;
}

struct VEXTessellate::State {
  VEXTessSettings settings;
  VEXBody_var body;
  std::vector<VEXFace_var> faces;
  struct Line { // an edge of a wire, or a curve alone
    VEXCurve_var curve;
    VEXEdge_var edge;
    double low, high;
    VEXMathSetOfPointsND points{3};
    std::vector<double> params;
  };
  std::vector<Line> lines;
  std::vector<std::pair<VEXFace*, std::shared_ptr<const VEXFaceMesh>>> meshes;
};

VEXTessellate::VEXTessellate(VEXBody* body, VEXTessSettings* settings, VEXSoftwareConfiguration*, const char*)
    : _state(new State{*settings}) {
  Reset(body);
}
VEXTessellate::~VEXTessellate() = default;

// Starts over with the same settings. Faces and curves added by hand go too, because the whole
// state is replaced; a null body leaves it empty.
void VEXTessellate::Reset(VEXBody* body) {
  *_state = State{_state->settings};
  _state->body = body;
  if (!body)
    return;
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, 2);
  for (VEXCell* face : cells)
    AddFace(static_cast<VEXFace*>(face));
  body->GetAllCells(cells, 1);
  for (VEXCell* cell : cells) { // edges that bound no face
    auto* edge = static_cast<VEXEdge*>(cell);
    VEXListPtrVEXCell around;
    edge->GetUsers(body, around);
    // An edge with users is left out here, since GetEdges takes such edges from the borders of the
    // face meshes.
    if (around.Size() > 0 || !edge->GetCurve())
      continue;
    const auto [low, high] = VEXRangeOf(edge);
    _state->lines.push_back({edge->GetCurve(), edge, low, high});
  }
}

void VEXTessellate::AddFace(VEXFace* face) { _state->faces.emplace_back(face); }

void VEXTessellate::AddCurve(VEXCurve* curve, const VEXCrvLimits& limits) {
  // Limits given backwards are put in order: 5 and 2 become low 2 and high 5. The braces select
  // the minmax that returns copies instead of references to temporaries.
  const auto [low, high] = std::minmax({limits.GetLow().GetParam(), limits.GetHigh().GetParam()});
  _state->lines.push_back({curve, nullptr, low, high});
}

void VEXTessellate::Run(VEXTessStore&) {
  const VEXTessSettings& settings = _state->settings;
  try {
    // Emptied first, as are the points of each line below, so that a second Run replaces results
    // instead of adding to them.
    _state->meshes.clear();
    for (VEXFace* face : _state->faces)
      _state->meshes.emplace_back(face,
                                  VEXMeshOf(face, {settings.GetSag(), settings.GetMaxAngle(), settings.GetStep()}));
    for (State::Line& line : _state->lines) {
      line.points.Reset();
      VEXCurveMesh mesh =
          VEXMeshOf(line.curve, line.low, line.high, {settings.Get1DSag(), settings.GetMaxAngle(), settings.GetStep()});
      line.params = std::move(mesh.params);
      for (const VEXMathPoint& point : mesh.points)
        line.points.AddPoint(point);
    }
  } catch (const std::bad_alloc&) {
    throw VEXError::OutOfMemory();
  }
}

void VEXTessellate::GetFaces(VEXTessStore& store) {
  for (const auto& [face, mesh] : _state->meshes) {
    // The iterator refers to the points of the mesh and lives for this one call, so the store has
    // to read it inside AddFace.
    VEXTessPointIter points(mesh->points);
    store.AddFace(face, points);
  }
}

void VEXTessellate::GetEdges(VEXTessStore& store) {
  std::vector<VEXEdge*> done;
  for (const auto& [face, mesh] : _state->meshes)
    for (const VEXFaceMesh::Border& border : mesh->borders) {
      if (std::find(done.begin(), done.end(), border.edge) != done.end())
        continue;
      done.push_back(border.edge);
      std::vector<VEXFace*> faces; // with the same number of points on the edge
      std::vector<const int*> indices;
      // The search also meets the border it started from, so at least one face is delivered. One n
      // serves all the faces: if this border has 9 points, a neighbour's border with 7 is not
      // listed.
      for (const auto& [other, itsMesh] : _state->meshes)
        for (const VEXFaceMesh::Border& its : itsMesh->borders)
          if (its.edge == border.edge && its.points.size() == border.points.size()) {
            faces.push_back(other);
            indices.push_back(its.points.data());
          }
      store.AddEdge(border.edge, static_cast<int>(faces.size()), faces.data(), static_cast<int>(border.points.size()),
                    indices.data());
    }
  for (const State::Line& line : _state->lines) {
    if (store.IsCurvesAsPoints())
      store.AddPoints(line.points.GetNumberOfPoints(), line.points.GetCoord(), line.params.data());
    else if (line.edge)
      store.AddEdge(line.edge, line.points);
    else
      store.AddCurve(line.curve, line.points);
  }
}

void VEXTessellate::GetVertices(VEXTessStore& store) {
  std::vector<VEXVertex*> done;
  for (const auto& [face, mesh] : _state->meshes)
    for (const VEXFaceMesh::Border& border : mesh->borders)
      for (VEXVertex* vertex : {border.edge->GetStartVertex(), border.edge->GetEndVertex()}) {
        // Neighbouring borders share vertices, and a closed edge has the same one at both ends;
        // each is delivered once.
        if (std::find(done.begin(), done.end(), vertex) != done.end())
          continue;
        done.push_back(vertex);
        std::vector<VEXFace*> faces;
        std::vector<int> indices;
        for (const auto& [other, itsMesh] : _state->meshes)
          for (const VEXFaceMesh::Border& its : itsMesh->borders)
            if (its.edge->GetStartVertex() == vertex || its.edge->GetEndVertex() == vertex) {
              const VEXMathPoint at = vertex->GetMathPoint();
              // The vertex gets the index of the nearer end of the border, and the first at equal
              // distance. The border must have at least one point.
              const int first = its.points.front(), last = its.points.back();
              faces.push_back(other);
              indices.push_back(itsMesh->points[first].DistanceTo(at) <= itsMesh->points[last].DistanceTo(at) ? first
                                                                                                              : last);
              // Leaves only the borders of this face: one index for each face, even where two of
              // its borders meet.
              break;
            }
        store.AddVertex(vertex, static_cast<int>(indices.size()), faces.data(), indices.data());
      }
}
