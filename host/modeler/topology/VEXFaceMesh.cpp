/*
 * Turns faces into triangles and curves into rows of parameters, within a given sag, angle and, if
 * positive, longest step. A face first goes to the grid mesher and falls back on the kernel's
 * mesher when that declines. Refinement then splits long sides, adding points and parameters but
 * no normals, so Follow has to run after it to compute the normals anew from the parameters.
 */
#include "VEXFaceMesh.h"

#include <BRepMesh_IncrementalMesh.hxx>
#include <BRepTools.hxx>
#include <BRep_Tool.hxx>
#include <GCPnts_TangentialDeflection.hxx>
#include <GeomLib.hxx>
#include <Poly_PolygonOnTriangulation.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <map>
#include <set>

#include "VEXFaceGrid.h"
#include "VEXKernelBridge.h"

namespace {

/// Halves every side that is longer than the step, on both of its triangles alike.
class Refinement {
public:
  Refinement(VEXFaceMesh& mesh, const VEXSurface* surface, double step) : _mesh(mesh), _surface(surface), _step(step) {}

  // Each round halves the sides that are too long, triangles first and then borders, which find
  // the same middles in the map. A flat, evenly parametrised side of 10 with a step of 1 shrinks
  // to 5, 2.5, 1.25 and 0.625, and the fifth round finds nothing to do. Twelve rounds bound the
  // work.
  void Run() {
    for (int round = 0; round < 12; ++round) {
      _middles.clear();
      std::vector<std::array<int, 3>> divided;
      for (const auto& triangle : _mesh.triangles)
        Divide(triangle, divided);
      _mesh.triangles = std::move(divided);
      for (VEXFaceMesh::Border& border : _mesh.borders) {
        std::vector<int> points = {border.points.front()};
        for (std::size_t i = 1; i < border.points.size(); ++i) {
          if (const int middle = Middle(border.points[i - 1], border.points[i]); middle >= 0)
            points.push_back(middle);
          points.push_back(border.points[i]);
        }
        border.points = std::move(points);
      }
      if (_middles.empty())
        return;
    }
  }

private:
  int Middle(int a, int b) { // -1: this side is short enough
    if (_mesh.points[a].DistanceTo(_mesh.points[b]) <= _step)
      return -1;
    // The key is ordered, so a side met as (a, b) and as (b, a) gets one point and no crack opens
    // between neighbours. The index is that of the point appended below.
    const auto [place, isNew] = _middles.emplace(std::minmax(a, b), static_cast<int>(_mesh.points.size()));
    if (isNew) {
      // The middle is halved in the parameters and then evaluated, so it lies on the surface
      // rather than on the chord.
      const VEXMathPoint2D p = _mesh.params[a], q = _mesh.params[b], middle((p.x + q.x) / 2, (p.y + q.y) / 2);
      _mesh.params.push_back(middle);
      _mesh.points.push_back(_surface->EvalPoint({0, middle.x, 0, middle.y}));
    }
    return place->second;
  }

  // Yields one, two, three or four triangles for zero to three cut sides, all turning the same way
  // as the original.
  void Divide(const std::array<int, 3>& t, std::vector<std::array<int, 3>>& out) {
    const int m[3] = {Middle(t[0], t[1]), Middle(t[1], t[2]), Middle(t[2], t[0])};
    const int cuts = (m[0] >= 0) + (m[1] >= 0) + (m[2] >= 0);
    if (cuts == 0) {
      out.push_back(t);
    } else if (cuts == 3) {
      out.insert(out.end(), {{t[0], m[0], m[2]}, {m[0], t[1], m[1]}, {m[2], m[1], t[2]}, {m[0], m[1], m[2]}});
    } else {
      for (int i = 0; i < 3; ++i) { // turned so that side 0 is cut, and side 2 is not unless both others are
        const int a = t[i], b = t[(i + 1) % 3], c = t[(i + 2) % 3], ab = m[i], bc = m[(i + 1) % 3], ca = m[(i + 2) % 3];
        if (cuts == 1 && ab >= 0)
          out.insert(out.end(), {{a, ab, c}, {ab, b, c}});
        else if (cuts == 2 && ab >= 0 && bc >= 0)
          out.insert(out.end(), {{ab, b, bc}, {a, ab, bc}, {a, bc, c}});
        else
          continue;
        (void)ca;
        return;
      }
    }
  }

  VEXFaceMesh& _mesh;
  const VEXSurface* _surface;
  double _step;
  std::map<std::pair<int, int>, int> _middles;
};

} // namespace

// Places every point on the surface at its parameters and derives its normal there, turned by the
// sense of the face. The parameters must be complete; points and normals are resized to match
// them.
void VEXFaceMesh::Follow(const VEXFace* face) {
  const Handle(Geom_Surface) surface = VEXKernelSurface(face->GetSurface());
  short sense = 1;
  face->GetSurface(&sense);
  points.resize(params.size());
  normals.resize(params.size());
  gp_Pnt p;
  gp_Vec su, sv;
  for (std::size_t i = 0; i < params.size(); ++i) {
    surface->D1(params[i].x, params[i].y, p, su, sv);
    points[i] = VEXFromKernel(p);
    gp_Vec normal = su ^ sv;
    // Where the derivatives vanish or run parallel, as at a pole, their product gives no
    // direction, so the kernel estimates one; a result of 2 or more counts as none.
    if (gp_Dir atPole; normal.SquareMagnitude() < 1e-20 &&
                       GeomLib::NormEstim(surface, {params[i].x, params[i].y}, 1e-10, atPole) < 2)
      normal = atPole;
    normals[i] = VEXFromKernel(normal) * sense;
  }
}

VEXFaceMesh VEXMeshFace(const VEXFace* cell, double sag, double angle, double step) {
  return VEXGuard([&] {
    angle = std::clamp(angle, 0.02, 1.5);
    if (std::optional<VEXFaceMesh> whole = VEXMeshFaceByGrid(cell, sag, angle)) {
      if (step > 0) {
        Refinement(*whole, cell->GetSurface(), step).Run();
        whole->Follow(cell);
      }
      return *std::move(whole);
    }
    VEXFaceMesh mesh;
    const TopoDS_Face face = TopoDS::Face(VEXShape(cell));
    // Drops triangles left from an earlier call, which the mesher might otherwise reuse although
    // sag or angle differ.
    BRepTools::Clean(face);
    BRepMesh_IncrementalMesh mesher(face, sag, false, angle, false);
    TopLoc_Location at;
    const Handle(Poly_Triangulation) triangulation = BRep_Tool::Triangulation(face, at);
    // Refinement and Follow both work from the parameters of the nodes, so triangles without them
    // are of no use.
    if (triangulation.IsNull() || !triangulation->HasUVNodes())
      throw VEXError("This face cannot be dissolved into triangles");
    for (int i = 1; i <= triangulation->NbNodes(); ++i) {
      const gp_Pnt2d uv = triangulation->UVNode(i);
      mesh.params.emplace_back(uv.X(), uv.Y());
      mesh.points.push_back(VEXFromKernel(triangulation->Node(i)));
    }
    short sense = 1;
    cell->GetSurface(&sense);
    for (int i = 1; i <= triangulation->NbTriangles(); ++i) {
      int a, b, c;
      triangulation->Triangle(i).Get(a, b, c);
      // A face against its surface has its triangles turned: nodes 4, 7, 9 become 3, 8, 6, counted
      // from zero.
      if (sense < 0)
        std::swap(b, c);
      mesh.triangles.push_back({a - 1, b - 1, c - 1});
    }
    // A seam edge is met twice, once in each orientation, and so gives two borders with the points
    // of its own side. Edges without a known cell are left out.
    for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next()) {
      const Handle(Poly_PolygonOnTriangulation) polygon = BRep_Tool::PolygonOnTriangulation(TopoDS::Edge(edge.Current()), triangulation, at);
      auto* known = static_cast<VEXEdge*>(VEXKnownCell(cell->GetHome(), edge.Current()));
      if (polygon.IsNull() || !known)
        continue;
      VEXFaceMesh::Border border{known, {}};
      for (int i = 1; i <= polygon->NbNodes(); ++i)
        border.points.push_back(polygon->Node(i) - 1);
      mesh.borders.push_back(std::move(border));
    }
    if (step > 0)
      Refinement(mesh, cell->GetSurface(), step).Run();
    mesh.Follow(cell);
    return mesh;
  });
}

// Returns rising parameters from low to high, both included, when low is below high. The kernel
// spaces them by sag and angle, and the step then divides what is still too long.
std::vector<double> VEXMeshCurve(const VEXCurve* curve, double low, double high, double sag, double angle, double step) {
  return VEXGuard([&] {
    std::vector<double> coarse, params;
    GCPnts_TangentialDeflection points(*VEXAdaptor(curve), low, high, std::clamp(angle, 0.02, 1.5), std::max(sag, 1e-6), 2, 1e-9);
    for (int i = 1; i <= points.NbPoints(); ++i)
      coarse.push_back(points.Parameter(i));
    if (coarse.size() < 2)
      coarse = {low, high};
    for (std::size_t i = 0; i + 1 < coarse.size(); ++i) {
      const double length = curve->EvalPoint({coarse[i], 0, 0}).DistanceTo(curve->EvalPoint({coarse[i + 1], 0, 0}));
      // The length is that of the chord, and the parts are even in the parameter. A chord of 10
      // over 0 to 4 with a step of 3 gives four parts: 0, 1, 2, 3.
      const int parts = step > 0 ? std::clamp(static_cast<int>(std::ceil(length / step)), 1, 100000) : 1;
      for (int k = 0; k < parts; ++k)
        params.push_back(coarse[i] + (coarse[i + 1] - coarse[i]) * k / parts);
    }
    // Each stretch adds its start only, so the last end is still to be added, exactly as given.
    params.push_back(high);
    return params;
  });
}
