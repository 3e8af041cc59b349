/*
 * Compares NURBS surfaces and curves by knots, weights and control points. Knots and weights must
 * be exactly equal, while control points may differ by a tiny distance. The surface comparison is
 * built on the count of moved points.
 */
#include "VEXKyNurbsComparison.h"

namespace {
constexpr double hairsBreadth = 1e-6;
} // namespace

bool VEXKyHaveSameFrame(const VEXNurbsSurface& a, const VEXNurbsSurface& b) {
  const VEXKnotVector &u = *a.GetKnotVectorU(), &v = *a.GetKnotVectorV();
  if (!(u == *b.GetKnotVectorU()) || !(v == *b.GetKnotVectorV()))
    return false;
  // If neither surface is rational there are no weights to tell them apart.
  const bool haveWeights = a.IsRational() || b.IsRational();
  for (int i = 1; haveWeights && i <= u.GetNumberOfVertices(); ++i)
    for (int j = 1; j <= v.GetNumberOfVertices(); ++j)
      if (a.GetOneWeight(i, j) != b.GetOneWeight(i, j))
        return false;
  return true;
}

int VEXKyCountMoved(const VEXNurbsSurface& a, const VEXNurbsSurface& b, int most) {
  // Equal knots also mean equal numbers of control points, so the loops may index b by the counts
  // of a.
  if (!VEXKyHaveSameFrame(a, b))
    return most;
  int moved = 0;
  VEXMathPoint p, q;
  for (int i = 1; i <= a.GetKnotVectorU()->GetNumberOfVertices(); ++i)
    for (int j = 1; j <= a.GetKnotVectorV()->GetNumberOfVertices(); ++j) {
      a.GetOneControlPoint(i, j, p);
      b.GetOneControlPoint(i, j, q);
      if (p.DistanceTo(q) > hairsBreadth && ++moved == most)
        return most;
    }
  return moved;
}

// With a limit of 1 the count stops at the first moved point, and differing frames return 1 as
// well.
bool VEXKyIsSame(const VEXNurbsSurface& a, const VEXNurbsSurface& b) { return VEXKyCountMoved(a, b, 1) == 0; }
bool VEXKyIsSame(const VEXNurbsCurve& a, const VEXNurbsCurve& b) {
  if (!(*a.GetKnotVector() == *b.GetKnotVector()))
    return false;
  VEXMathPoint p, q;
  for (int i = 1; i <= a.GetKnotVector()->GetNumberOfVertices(); ++i) {
    a.GetOneControlPoint(i, p);
    b.GetOneControlPoint(i, q);
    if (p.DistanceTo(q) > hairsBreadth || a.GetOneWeight(i) != b.GetOneWeight(i))
      return false;
  }
  return true;
}
