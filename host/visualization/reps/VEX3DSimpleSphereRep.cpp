/*
 * Builds a ball from rings of points between two poles and joins each pair of neighbouring rings
 * by a strip. The base class takes over the finished primitive.
 */
#include "VEX3DSimpleSphereRep.h"

#include <cmath>

#include "VEX3DFaceGP.h"

VEX3DSimpleSphereRep::VEX3DSimpleSphereRep(const VEXMathPointf& centre, float radius, int parts) {
  // 32 parts give 32 columns and 16 rows; 3 parts still give 2 rows.
  const int columns = std::clamp(parts, 3, 256), rows = std::max(2, columns / 2);
  std::vector<float> points, normals;
  std::vector<int> strips;
  // Both ends count: the last column repeats the place of the first, which closes the ring.
  for (int i = 0; i <= rows; ++i)
    for (int j = 0; j <= columns; ++j) {
      const double height = VEXPI * i / rows, around = VEX2PI * j / columns;
      const VEXMathVectorf normal(
          VEXMathVector(std::sin(height) * std::cos(around), std::sin(height) * std::sin(around), std::cos(height)));
      const VEXMathPointf point = centre + normal * radius;
      points.insert(points.end(), {point.x, point.y, point.z});
      normals.insert(normals.end(), {normal.x, normal.y, normal.z});
      // An index is the offset of a point's first float: with 32 columns, row 1 begins at 3 * 33 =
      // 99.
      if (i > 0)
        for (const int row : {i - 1, i})
          strips.push_back(3 * (row * (columns + 1) + j));
    }
  const std::vector<int> sizes(static_cast<std::size_t>(rows), 2 * (columns + 1));
  const int floats = static_cast<int>(points.size());
  Show(new VEX3DFaceGP(points.data(), floats, normals.data(), floats, nullptr, 0, strips.data(), rows, sizes.data()));
  SetBoundingElement({centre, radius});
}
