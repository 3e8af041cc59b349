/*
 * Builds the edges of a box as separate segments, with a sphere around them.
 */
#include "VEX3DCuboidRep.h"

#include "VEX3DLineGP.h"

void VEX3DCuboidRep::Modify(const VEXMathPointf& corner, const VEXMathVectorf& a, const VEXMathVectorf& b,
                            const VEXMathVectorf& c, float) {
  std::vector<VEXMathPointf> ends;
  const VEXMathVectorf edges[] = {a, b, c};
  // Each direction has four parallel edges, starting at the corners that the other two span: 12
  // edges, 24 points.
  for (int along = 0; along < 3; ++along) {
    const VEXMathVectorf &u = edges[(along + 1) % 3], &v = edges[(along + 2) % 3];
    for (const VEXMathPointf& from : {corner, corner + u, corner + v, corner + u + v})
      ends.insert(ends.end(), {from, from + edges[along]});
  }
  Show(new VEX3DLineGP(&ends[0].x, static_cast<int>(ends.size())));
  const VEXMathVectorf diagonal = a + b + c;
  // In a skewed box the four diagonals differ; half the longest reaches every corner.
  const float radius = std::max({diagonal.Norm(), (a + b - c).Norm(), (a - b + c).Norm(), (b + c - a).Norm()}) / 2;
  SetBoundingElement({corner + diagonal / 2, radius});
}
