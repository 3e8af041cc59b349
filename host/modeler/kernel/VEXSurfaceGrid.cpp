/*
 * Fills grids with points and unit normals of a surface at all crossings of the given parameters.
 * For a non-periodic spline the basis functions are worked out once for each u and v, the control
 * points in use are copied to a net, and EvalRows sums this along U into a line and then along V
 * into points. Plain and WeightedPoint offer it the same operations, so splines without weights
 * skip the division. Other surfaces are asked point by point. VEXUnitNormal decides in both cases
 * whether there is a normal.
 */
#include "VEXSurfaceGrid.h"

#include <BSplCLib.hxx>
#include <Geom_BSplineSurface.hxx>
#include <math_Matrix.hxx>

#include <algorithm>

#include "VEXKernelGuard.h"

namespace {

/// The basis functions that are not zero at some parameters, and their slopes.
struct GridBases {
  int order;
  std::vector<int> first; // control point, from 0
  std::vector<double> value, slope;

  GridBases(int degree, const TColStd_Array1OfReal& knots, const std::vector<double>& params) : order(degree + 1) {
    math_Matrix functions(1, 2, 1, order);
    for (const double t : params) {
      int from = 0;
      if (BSplCLib::EvalBsplineBasis(1, order, knots, t, from, functions) != 0)
        throw VEXError("A surface could not be evaluated");
      first.push_back(from - 1);
      for (int k = 1; k <= order; ++k) {
        // Both arrays hold order numbers for each parameter: with a cubic, those of the third
        // parameter start at index 8.
        value.push_back(functions(1, k));
        slope.push_back(functions(2, k));
      }
    }
  }
  const double* Values(std::size_t i) const { return &value[i * static_cast<std::size_t>(order)]; }
  const double* Slopes(std::size_t i) const { return &slope[i * static_cast<std::size_t>(order)]; }
};

/// A point times its weight, and the weight.
struct WeightedPoint {
  VEXMathVector place;
  double weight = 0;
  void Add(const WeightedPoint& other, double factor) {
    place += other.place * factor;
    weight += other.weight * factor;
  }
  VEXMathVector Point() const { return place / weight; }
  // The quotient rule: where the weight changes along the line, its share is taken off the slope
  // before dividing.
  static VEXMathVector Slope(const WeightedPoint& at, const VEXMathVector& point, const WeightedPoint& slope) {
    return (slope.place - point * slope.weight) / at.weight;
  }
};

/// The same without weights.
struct Plain {
  VEXMathVector place;
  void Add(const Plain& other, double factor) { place += other.place * factor; }
  const VEXMathVector& Point() const { return place; }
  // The reference leads to the caller's own item, so nothing is copied and it stays valid after
  // the return.
  static const VEXMathVector& Slope(const Plain&, const VEXMathVector&, const Plain& slope) { return slope.place; }
};

/// First along U for a whole line, then along V for each of its points.
template <class Item>
void EvalRows(const std::vector<Item>& net, int columns, const GridBases& alongU, const GridBases& alongV,
              VEXMathGridOfPoints* points, VEXMathGridOfVectors* normals) {
  // Without normals slopes is empty, and the loops over it do nothing.
  std::vector<Item> line(static_cast<std::size_t>(columns)), slopes(normals ? line.size() : 0);
  for (std::size_t i = 0; i < alongU.first.size(); ++i) {
    std::fill(line.begin(), line.end(), Item());
    std::fill(slopes.begin(), slopes.end(), Item());
    for (int k = 0; k < alongU.order; ++k) {
      // The row counts within the net that TakePart narrowed, not within the whole spline.
      const Item* row = &net[static_cast<std::size_t>(alongU.first[i] + k) * line.size()];
      const double value = alongU.Values(i)[k], slope = alongU.Slopes(i)[k];
      for (std::size_t j = 0; j < line.size(); ++j)
        line[j].Add(row[j], value);
      for (std::size_t j = 0; j < slopes.size(); ++j)
        slopes[j].Add(row[j], slope);
    }
    // U is dealt with by now, so a point needs only order sums. For 100 by 100 points of a bicubic
    // spline over 10 columns that makes 4,000 sums for the lines and 40,000 for the points, where
    // single points would take 160,000.
    for (std::size_t j = 0; j < alongV.first.size(); ++j) {
      const double *values = alongV.Values(j), *rises = alongV.Slopes(j);
      const auto from = static_cast<std::size_t>(alongV.first[j]);
      Item at, du, dv;
      for (std::size_t k = 0; k < static_cast<std::size_t>(alongV.order); ++k) {
        at.Add(line[from + k], values[k]);
        if (normals) {
          du.Add(slopes[from + k], values[k]);
          dv.Add(line[from + k], rises[k]);
        }
      }
      const VEXMathVector point = at.Point();
      if (points)
        (*points)(static_cast<int>(i), static_cast<int>(j)) = VEXMathPoint(point.x, point.y, point.z);
      if (normals)
        (*normals)(static_cast<int>(i), static_cast<int>(j)) =
            VEXUnitNormal(Item::Slope(at, point, du), Item::Slope(at, point, dv));
    }
  }
}

/// From the first control point in use, from 0, to behind the last; then the bases count from there.
std::pair<int, int> TakePart(GridBases& along) {
  // The parameters may come in any order, but there must be at least one. Cubic bases that start
  // at 3 to 5 use control points 3 to 8, so the part is (3, 9) and the starts become 0 to 2.
  const auto [least, most] = std::minmax_element(along.first.begin(), along.first.end());
  // Taken as copies before the shift below, which changes the very numbers that least and most
  // point to.
  const std::pair<int, int> part(*least, *most + along.order);
  for (int& first : along.first)
    first -= part.first;
  return part;
}

void EvalSpline(const Geom_BSplineSurface& spline, const std::vector<double>& u, const std::vector<double>& v,
                VEXMathGridOfPoints* points, VEXMathGridOfVectors* normals) {
  GridBases alongU(spline.UDegree(), spline.UKnotSequence(), u), alongV(spline.VDegree(), spline.VKnotSequence(), v);
  const auto [row0, row1] = TakePart(alongU);
  const auto [column0, column1] = TakePart(alongV);
  const int columns = column1 - column0;
  const auto eval = [&](auto net, const auto& itemAt) {
    net.reserve(static_cast<std::size_t>((row1 - row0) * columns));
    for (int i = row0; i < row1; ++i)
      for (int j = column0; j < column1; ++j)
        net.push_back(itemAt(i, j));
    EvalRows(net, columns, alongU, alongV, points, normals);
  };
  const TColgp_Array2OfPnt& poles = spline.Poles();
  const auto placeAt = [&](int i, int j) {
    return VEXFromKernel(gp_Vec(poles(poles.LowerRow() + i, poles.LowerCol() + j).XYZ()));
  };
  if (!spline.IsURational() && !spline.IsVRational())
    return eval(std::vector<Plain>(), [&](int i, int j) { return Plain{placeAt(i, j)}; });
  // Must stay behind the test above, as Weights() is null for a spline that is not rational.
  const TColStd_Array2OfReal& weights = *spline.Weights();
  eval(std::vector<WeightedPoint>(), [&](int i, int j) {
    const double weight = weights(weights.LowerRow() + i, weights.LowerCol() + j);
    return WeightedPoint{placeAt(i, j) * weight, weight};
  });
}

} // namespace

VEXMathVector VEXUnitNormal(const VEXMathVector& du, const VEXMathVector& dv) {
  const VEXMathVector normal = du ^ dv;
  const double length = normal.Norm();
  // The length is that of du times that of dv times the sine between them. The first bound finds a
  // derivative that has all but vanished, as at a pole: lengths of 1e-10 and 1 at a right angle
  // give 1e-10, below 1e-9. The second keeps the division off lengths near zero. The last wants a
  // sine of at least 0.001, about 0.06 degrees.
  const bool exists = length > 1e-9 * std::max(du.SquareNorm(), dv.SquareNorm()) && length > 1e-200 &&
                      length >= 1e-3 * du.Norm() * dv.Norm(); // where they are parallel, rounding alone tells it
  return exists ? normal / length : VEXMathVector();
}

void VEXEvalGrid(const Handle(Geom_Surface) & surface, const std::vector<double>& u, const std::vector<double>& v,
                 VEXMathGridOfPoints* points, VEXMathGridOfVectors* normals) {
  const int rows = static_cast<int>(u.size()), columns = static_cast<int>(v.size());
  // Sized before the early return, so that the grids have the right shape even when there is
  // nothing to evaluate.
  if (points)
    *points = VEXMathGridOfPoints(rows, columns);
  if (normals)
    *normals = VEXMathGridOfVectors(rows, columns);
  if (u.empty() || v.empty() || (!points && !normals))
    return;
  VEXGuard([&] {
    const auto spline = Handle(Geom_BSplineSurface)::DownCast(surface);
    // EvalSpline copies one unbroken block of control points, which would not do where they wrap
    // around.
    if (spline && !spline->IsUPeriodic() && !spline->IsVPeriodic())
      return EvalSpline(*spline, u, v, points, normals);
    gp_Pnt p;
    gp_Vec du, dv;
    for (int i = 0; i < rows; ++i)
      for (int j = 0; j < columns; ++j) {
        const double atU = u[static_cast<std::size_t>(i)], atV = v[static_cast<std::size_t>(j)];
        if (normals) {
          // D1 yields the point along with the derivatives, so p is set on either branch.
          surface->D1(atU, atV, p, du, dv);
          (*normals)(i, j) = VEXUnitNormal(VEXFromKernel(du), VEXFromKernel(dv));
        } else
          surface->D0(atU, atV, p);
        if (points)
          (*points)(i, j) = VEXFromKernel(p);
      }
  });
}
