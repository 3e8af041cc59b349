/*
 * Compares, at each control point, a normal worked out from the edges of the mesh with the normal
 * of the surface, and draws an arrow where the two do not lie along one line. Refresh evaluates
 * the surface once for the whole grid, then goes through the points; FindMeshNormal builds each
 * mesh normal from two Passages, one along the column and one along the row.
 * ComputeNormalAtControlPoint answers for a single point, with the same parameters.
 */
#include "VEXKyCPInflexionRep.h"

#include "VEXFace.h"
#include "VEXKyCPLine.h"
#include "VEXKyFixedArrowRep.h"
#include "VEXPalette.h"
#include "VEXXHContext.h"

namespace {

constexpr double straight = 1e-6; // radians

/// How a line of the mesh passes a control point: its edges before and after, of length 1, null where there is none.
struct Passage {
  Passage(const VEXMathGridOfPoints& grid, const VEXKyCPLine& line, int place)
      : before(GetEdge(grid, line, place - 1)), after(GetEdge(grid, line, place)),
        isInner(place > 0 && place + 1 < line.GetLength(grid)) {}
  // The edges have length 1, so the norm is the sine of the angle between them. A missing edge or
  // one of no length is null and counts as straight, and so does a line that folds back on itself.
  bool IsStraight() const { return (after ^ before).Norm() <= straight; }
  VEXMathVector GetTangent() const { return before + after; }
  // Edges (1, 0, 0) and then (0, 1, 0) turn towards the upper left; the result is (1, -1, 0), on
  // the outer side.
  VEXMathVector GetBend() const { return (after ^ before) ^ GetTangent(); } // away from the hollow side

  VEXMathVector before, after;
  bool isInner;

private:
  static VEXMathVector GetEdge(const VEXMathGridOfPoints& grid, const VEXKyCPLine& line, int from) {
    if (from < 0 || from + 1 >= line.GetLength(grid))
      return {};
    const VEXMathVector edge = line.At(grid, from + 1) - line.At(grid, from);
    const double length = edge.Norm();
    return length > 0 ? edge / length : VEXMathVector();
  }
};

/// False where the mesh has no normal.
bool FindMeshNormal(const VEXMathGridOfPoints& grid, int row, int column, VEXMathVector& normal) {
  // The first passage follows the column, so its place is the row; the second follows the row.
  const Passage passages[] = {{grid, {2, column}, row}, {grid, {1, row}, column}};
  // At a corner neither line has an edge on both sides, so no bend can be measured.
  if (!passages[0].isInner && !passages[1].isInner)
    return false;
  normal = passages[0].GetTangent() ^ passages[1].GetTangent();
  // A single line of points has no second tangent to cross with, so its own bend serves as the
  // normal.
  if (grid.GetNbColumns() == 1 || grid.GetNbRows() == 1)
    normal = passages[grid.GetNbRows() == 1].GetBend();
  bool isTurned = false;
  for (const Passage& passage : passages)
    if (passage.isInner) {
      if (passage.IsStraight())
        return false;
      // One bend against the normal is enough to turn it. Where both lines bend to the same side,
      // it ends up pointing away from the hollow; where they bend to opposite sides, the cross
      // product is always reversed.
      isTurned = isTurned || normal * passage.GetBend() < 0;
    }
  const double length = isTurned ? -normal.Norm() : normal.Norm();
  if (length == 0)
    return false;
  normal /= length;
  return true;
}

VEXSurface* GetSurface(const VEXBody_var& support) {
  VEXListPtrVEXCell faces;
  if (support)
    support->GetAllCells(faces, 2);
  // The list counts from 1, and only the first face is looked at.
  const auto* face = faces.Size() > 0 ? dynamic_cast<VEXFace*>(faces[1]) : nullptr;
  return face ? face->GetSurface() : nullptr;
}

/// Where the control points of a direction have most weight.
std::vector<double> GetParams(const VEXKnotVector* knots) {
  std::vector<double> params;
  for (int rank = 1; knots && rank <= knots->GetNumberOfVertices(); ++rank)
    params.push_back(knots->ParameterAssociatedToVertexRank(rank));
  return params;
}

/// At all control points; empty when the support has no such surface.
VEXMathGridOfVectors GetNormals(const VEXBody_var& support) {
  VEXMathGridOfVectors normals;
  VEXXHContext::Run([&] {
    // Parameters along U belong to the rows and those along V to the columns, so the normals have
    // the same indices as the control points.
    if (const VEXSurface* surface = GetSurface(support); surface && surface->GetKnotVectorU())
      surface->EvalGrid(GetParams(surface->GetKnotVectorU()), GetParams(surface->GetKnotVectorV()), nullptr, &normals);
  });
  return normals;
}

bool IsSameLine(const VEXMathVector& a, const VEXMathVector& b, double tolerance) {
  // The sense does not matter: for (0, 0, 1) and (0, 0, -1) the product is negative, so the sum is
  // taken and the gap is null.
  const VEXMathVector gap = a * b < 0 ? a + b : a - b;
  return std::max({std::abs(gap.x), std::abs(gap.y), std::abs(gap.z)}) <= tolerance;
}

} // namespace

HRESULT VEXKyCPInflexionRep::Refresh(const VEXMathGridOfPoints& grid, const VEXBody_var& support) {
  unsigned char active;
  GetActive(active);
  if (!active)
    return E_FAIL;
  if (!GetBag())
    return S_OK;
  Empty();
  PlaceBag();
  const VEXMathGridOfVectors normals = GetNormals(support);
  for (int row = grid.GetNbRows() - 1; row >= 0; --row)
    for (int column = grid.GetNbColumns() - 1; column >= 0; --column) {
      VEXMathVector ofMesh, ofSurface;
      // A point without a surface normal still gets its arrow, as long as the mesh has a normal
      // there.
      if (!FindMeshNormal(grid, row, column, ofMesh) ||
          (normals.GetVector(row, column, ofSurface) && IsSameLine(ofMesh, ofSurface, _tolerance)))
        continue;
      auto* arrow = new VEXKyFixedArrowRep(VEXMathPointf(grid(row, column)), VEXMathDirectionf(VEXMathVectorf(ofMesh)),
                                           20, 3, 17, 0, 1);
      arrow->SetColor(VEXPalette::Indigo);
      GetBag()->AddChild(arrow);
    }
  return S_OK;
}

HRESULT VEXKyCPInflexionRep::ComputeNormalAtControlPoint(const VEXBody_var& support, int row, int column,
                                                         VEXMathVector& normal) const {
  HRESULT result = E_FAIL;
  VEXXHContext::Run([&] {
    const VEXSurface* surface = GetSurface(support);
    const std::vector<double> u = GetParams(surface ? surface->GetKnotVectorU() : nullptr),
                              v = GetParams(surface ? surface->GetKnotVectorV() : nullptr);
    const auto isIn = [](int index, const std::vector<double>& params) {
      return index >= 0 && index < static_cast<int>(params.size());
    };
    VEXMathDirection found;
    // Without a surface both lists are empty, so isIn fails before the surface is used. On failure
    // the caller's normal is left untouched.
    if (isIn(row, u) && isIn(column, v) && surface->EvalNormal(surface->CreateParam(u[row], v[column]), found)) {
      normal = found;
      result = S_OK;
    }
  });
  return result;
}
