#include "VEXFaceGrid.h"

#include <BRep_Tool.hxx>
#include <BSplCLib.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <math_Matrix.hxx>

#include <algorithm>
#include <cmath>

#include "VEXControlPoints.h"
#include "VEXKernelBridge.h"

namespace {

constexpr std::size_t MostPoints = 4'000'000; // a grid beyond this is no help
constexpr int MostParts = 1000;               // between two knots

/// The knots of a surface along U or V.
struct Axis {
  int degree;
  const TColStd_Array1OfReal& flat;
  double low, high;

  double Knot(int i) const { return flat.Value(flat.Lower() + i); }
  int Count() const { return flat.Length() - degree - 1; } // control points
  bool IsAt(double t, double end) const { return std::abs(t - end) <= 1e-7 * (high - low); }
};

/// The control points of a surface.
struct Net {
  VEXMathGridOfPoints points;
  VEXMathGrid<double> weights; // empty: all the same
};

Net NetOf(const VEXNurbsSurface& nurbs, const Geom_BSplineSurface& surface) {
  Net net;
  VEXReadControlPoints(nurbs, net.points);
  if (!nurbs.IsRational())
    return net;
  net.weights.Resize(net.points.GetNbRows(), net.points.GetNbColumns());
  for (int i = 0; i < net.points.GetNbRows(); ++i)
    for (int j = 0; j < net.points.GetNbColumns(); ++j)
      net.weights(i, j) = surface.Weight(i + 1, j + 1);
  return net;
}

/// How much a surface bends along one axis, for each control point there: no point between them bends more.
struct Bending {
  std::vector<double> second; // largest second derivative
  std::vector<double> turn;   // largest turn of the tangent in a unit of the parameter
  std::vector<double> twist;  // largest mixed derivative
};

/// At(i, j) gives the control points, i along the axis.
template <class At> Bending BendingAlong(const Axis& axis, const Axis& across, At at) {
  const int n = axis.Count(), m = across.Count(), p = axis.degree, q = across.degree;
  Bending bending{std::vector<double>(n), std::vector<double>(n), std::vector<double>(n)};
  const auto perSpan = [](double factor, double span) { return span > 0 ? factor / span : 0; };
  std::vector<double> perColumn(m);
  for (int j = 0; j + 1 < m; ++j)
    perColumn[j] = perSpan(q, across.Knot(j + q + 1) - across.Knot(j + 1));
  for (int i = 0; i + 1 < n; ++i) {
    const double first = perSpan(p, axis.Knot(i + p + 1) - axis.Knot(i + 1));
    const bool hasNext = i + 2 < n && p > 1;
    const double next = hasNext ? perSpan(p, axis.Knot(i + p + 2) - axis.Knot(i + 2)) : 0;
    const double second = hasNext ? perSpan(p - 1, axis.Knot(i + p + 1) - axis.Knot(i + 2)) : 0;
    double bend = 0, twist = 0, straightness = 1; // the cosine squared, with its sign
    VEXMathVector before;
    for (int j = 0; j < m; ++j) {
      const VEXMathVector here = (at(i + 1, j) - at(i, j)) * first;
      if (j > 0)
        twist = std::max(twist, (here - before).SquareNorm() * perColumn[j - 1] * perColumn[j - 1]);
      before = here;
      if (!hasNext)
        continue;
      const VEXMathVector there = (at(i + 2, j) - at(i + 1, j)) * next;
      bend = std::max(bend, (there - here).SquareNorm());
      const double cosine = here * there, lengths = here.SquareNorm() * there.SquareNorm();
      if (lengths > 1e-30)
        straightness = std::min(straightness, cosine * std::abs(cosine) / lengths);
    }
    const double cosine = std::copysign(std::sqrt(std::abs(straightness)), straightness);
    bending.second[i] = std::sqrt(bend) * second;
    bending.turn[i] = std::acos(std::clamp(cosine, -1.0, 1.0)) * second;
    bending.twist[i] = std::sqrt(twist);
  }
  return bending;
}

/// Likewise with weights. Weighted points and weights are polynomial, and a flat triangle stays one in projection: it
/// is as far off as both together, seen from the middle, over the least weight.
template <class At, class WeightAt>
Bending BendingAlong(const Axis& axis, const Axis& across, At at, WeightAt weightAt) {
  VEXMathBox box;
  double least = weightAt(0, 0);
  for (int i = 0; i < axis.Count(); ++i)
    for (int j = 0; j < across.Count(); ++j) {
      box.Add(at(i, j));
      least = std::min(least, weightAt(i, j));
    }
  const VEXMathPoint middle = box.GetLow() + (box.GetHigh() - box.GetLow()) * 0.5;
  const double reach = box.GetDiagonal() / 2;
  Bending bending = BendingAlong(axis, across, at);
  const Bending weighted =
      BendingAlong(axis, across, [&](int i, int j) { return VEXMathPoint() + (at(i, j) - middle) * weightAt(i, j); });
  const Bending weights =
      BendingAlong(axis, across, [&](int i, int j) { return VEXMathPoint(reach * weightAt(i, j), 0, 0); });
  for (int i = 0; i < axis.Count(); ++i) {
    bending.second[i] = (weighted.second[i] + weights.second[i]) / least;
    bending.twist[i] = (weighted.twist[i] + weights.twist[i]) / least;
  }
  return bending;
}

/// How many grid lines the sag and the angle ask for in a unit of the parameter, from a knot to the next. Twist counts
/// with the share that the other axis leaves to this one.
std::vector<double> Densities(const Axis& axis, const Bending& bending, double share, double sag, double angle) {
  std::vector<double> densities(axis.Count());
  for (int span = axis.degree; span < axis.Count(); ++span) {
    double second = 0, turn = 0, twist = 0;
    for (int i = span - axis.degree; i < span; ++i) {
      twist = std::max(twist, bending.twist[i]);
      if (i + 1 < span) {
        second = std::max(second, bending.second[i]);
        turn = std::max(turn, bending.turn[i]);
      }
    }
    // A triangle is off by at most an eighth of (uu du du + 2 uv du dv + vv dv dv).
    densities[span] = std::max(std::sqrt((second + share * twist) / (4 * std::max(sag, 1e-9))), turn / angle);
  }
  return densities;
}

/// Parameters of the grid lines: where borders end, where the surface has a crease, and as many as it takes between
/// them. None: too many.
std::vector<double> Lines(const Axis& axis, const std::vector<double>& densities, std::vector<double> ends) {
  for (int i = axis.degree; i <= axis.Count(); ++i)
    if (i == axis.degree || i == axis.Count() || axis.Knot(i) == axis.Knot(i + axis.degree - 1))
      ends.push_back(axis.Knot(i));
  std::sort(ends.begin(), ends.end());
  const double least = 1e-9 * (axis.high - axis.low);
  std::vector<double> lines = {axis.low};
  int span = axis.degree;
  for (const double end : ends)
    while (end - lines.back() > least) {
      const double start = lines.back();
      const auto endOf = [&](int of) { return std::min(axis.Knot(of + 1), end); };
      while (axis.Knot(span + 1) - start <= least)
        ++span;
      double densest = densities[span], next = endOf(span);
      const double wanted = (next - start) * densest;
      if (wanted > MostParts)
        return {};
      for (int k = 1, parts = static_cast<int>(std::ceil(wanted)); k < parts; ++k)
        lines.push_back(start + (next - start) * k / parts);
      if (wanted <= 1) // on over the knots, as far as it is straight enough
        for (int on = span + 1; next < end; ++on) {
          densest = std::max(densest, densities[on]);
          if ((endOf(on) - start) * densest > 1)
            break;
          next = endOf(on);
        }
      lines.push_back(next);
    }
  lines.back() = axis.high;
  return lines;
}

/// The basis functions that are not zero at a parameter, and their first derivatives.
struct Basis {
  int first; // control point
  std::vector<double> value, slope;
};

std::vector<Basis> BasesAt(const Axis& axis, const std::vector<double>& lines) {
  std::vector<Basis> bases;
  const int order = axis.degree + 1;
  math_Matrix functions(1, 2, 1, order);
  for (const double t : lines) {
    int first = 0;
    if (BSplCLib::EvalBsplineBasis(1, order, axis.flat, t, first, functions) != 0)
      throw VEXError("A surface could not be evaluated");
    Basis basis{first - 1, {}, {}};
    for (int k = 1; k <= order; ++k) {
      basis.value.push_back(functions(1, k));
      basis.slope.push_back(functions(2, k));
    }
    bases.push_back(std::move(basis));
  }
  return bases;
}

struct Grid {
  std::vector<double> u, v;
  int At(std::size_t i, std::size_t j) const { return static_cast<int>(i * v.size() + j); }
};

/// Where a surface is pinched to a point it has no normal: the next point of the grid that has one lends its own.
void MendNormals(const Grid& grid, const std::vector<double>& areas, std::vector<VEXMathDirection>& normals) {
  const double least = 1e-18 * *std::max_element(areas.begin(), areas.end());
  const auto rows = static_cast<int>(grid.u.size()), columns = static_cast<int>(grid.v.size());
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j) {
      if (areas[grid.At(i, j)] > least)
        continue;
      for (const auto& [k, l] : {std::pair(i, j + 1), std::pair(i, j - 1), std::pair(i + 1, j), std::pair(i - 1, j)})
        if (k >= 0 && k < rows && l >= 0 && l < columns && areas[grid.At(k, l)] > least) {
          normals[grid.At(i, j)] = normals[grid.At(k, l)];
          break;
        }
    }
}

/// A point times its weight, and the weight.
struct Weighted {
  VEXMathVector place;
  double weight = 0;
  void Add(const Weighted& other, double factor) {
    place += other.place * factor;
    weight += other.weight * factor;
  }
};

/// First along U for a whole line, then along V for each of its points.
void Evaluate(const Net& net, const Axis& u, const Axis& v, const Grid& grid, short sense, VEXFaceMesh& mesh) {
  const std::vector<Basis> alongU = BasesAt(u, grid.u), alongV = BasesAt(v, grid.v);
  const std::size_t count = grid.u.size() * grid.v.size();
  mesh.points.reserve(count);
  mesh.normals.reserve(count);
  mesh.params.reserve(count);
  std::vector<double> areas; // squared
  areas.reserve(count);
  std::vector<Weighted> line(v.Count()), slopes(v.Count());
  for (std::size_t i = 0; i < grid.u.size(); ++i) {
    const Basis& a = alongU[i];
    for (int j = 0; j < v.Count(); ++j) {
      line[j] = slopes[j] = {};
      for (int k = 0; k <= u.degree; ++k) {
        const VEXMathPoint& pole = net.points(a.first + k, j);
        const double weight = net.weights.IsEmpty() ? 1 : net.weights(a.first + k, j);
        const Weighted weighted{VEXMathVector(pole.x, pole.y, pole.z) * weight, weight};
        line[j].Add(weighted, a.value[k]);
        slopes[j].Add(weighted, a.slope[k]);
      }
    }
    for (std::size_t j = 0; j < grid.v.size(); ++j) {
      const Basis& b = alongV[j];
      Weighted at, du, dv;
      for (int k = 0; k <= v.degree; ++k) {
        at.Add(line[b.first + k], b.value[k]);
        du.Add(slopes[b.first + k], b.value[k]);
        dv.Add(line[b.first + k], b.slope[k]);
      }
      const VEXMathVector point = at.place / at.weight;
      const VEXMathVector normal = (du.place - point * du.weight) ^ (dv.place - point * dv.weight);
      mesh.points.emplace_back(point.x, point.y, point.z);
      mesh.normals.emplace_back(normal * sense);
      mesh.params.emplace_back(grid.u[i], grid.v[j]);
      areas.push_back(normal.SquareNorm());
    }
  }
  MendNormals(grid, areas, mesh.normals);
}

void Connect(const Grid& grid, short sense, VEXFaceMesh& mesh) {
  const auto add = [&mesh, sense](int a, int b, int c) {
    const auto apart = [&](int p, int q) { return (mesh.points[p] - mesh.points[q]).SquareNorm() > 1e-18; };
    if (apart(a, b) && apart(b, c) && apart(c, a)) // at a pole a side is only a point
      mesh.triangles.push_back({a, sense > 0 ? b : c, sense > 0 ? c : b});
  };
  mesh.triangles.reserve(2 * mesh.points.size());
  for (std::size_t i = 0; i + 1 < grid.u.size(); ++i)
    for (std::size_t j = 0; j + 1 < grid.v.size(); ++j) {
      add(grid.At(i, j), grid.At(i + 1, j), grid.At(i + 1, j + 1));
      add(grid.At(i, j), grid.At(i + 1, j + 1), grid.At(i, j + 1));
    }
}

/// A border along a side of the surface, from its low to its high parameter.
struct Side {
  VEXEdge* edge;
  bool alongU;
  bool atLow; // of the other axis
  double from, to;
};

/// The side on which a curve runs straight on, if any.
std::optional<Side> SideOf(VEXEdge* edge, const Geom2dAdaptor_Curve& curve, const Axis& u, const Axis& v) {
  std::vector<gp_Pnt2d> way = {curve.Value(curve.FirstParameter()), curve.Value(curve.LastParameter())};
  if (curve.GetType() == GeomAbs_BSplineCurve) {
    const Handle(Geom2d_BSplineCurve) spline = curve.BSpline();
    for (int i = 2; i < spline->NbPoles(); ++i)
      way.insert(way.end() - 1, spline->Pole(i));
  } else if (curve.GetType() != GeomAbs_Line)
    return {};
  for (const bool alongU : {true, false})
    for (const bool atLow : {true, false}) {
      const Axis &along = alongU ? u : v, &other = alongU ? v : u;
      const auto place = [alongU](const gp_Pnt2d& p) { return alongU ? p.X() : p.Y(); };
      const bool isThere = std::all_of(way.begin(), way.end(), [&](const gp_Pnt2d& p) {
        return other.IsAt(alongU ? p.Y() : p.X(), atLow ? other.low : other.high);
      });
      const auto rises = [&](const gp_Pnt2d& p, const gp_Pnt2d& q) { return place(p) < place(q); };
      const auto falls = [&](const gp_Pnt2d& p, const gp_Pnt2d& q) { return place(p) > place(q); };
      if (isThere && !along.IsAt(place(way.front()), place(way.back())) &&
          (std::is_sorted(way.begin(), way.end(), rises) || std::is_sorted(way.begin(), way.end(), falls)))
        return Side{edge, alongU, atLow, place(way.front()), place(way.back())};
    }
  return {};
}

/// The borders of a face when they run round the whole surface and no other face has one of them; else nothing.
std::vector<Side> SidesOf(const VEXFace* cell, const TopoDS_Face& face, const Axis& u, const Axis& v) {
  std::vector<Side> sides;
  if (cell->GetNumberOfDomains() != 1)
    return {};
  for (TopExp_Explorer border(face, TopAbs_EDGE); border.More(); border.Next()) {
    const TopoDS_Edge edge = TopoDS::Edge(border.Current());
    auto* known = static_cast<VEXEdge*>(VEXKnownCell(cell->GetHome(), edge));
    double low, high;
    const Handle(Geom2d_Curve) curve = BRep_Tool::CurveOnSurface(edge, face, low, high);
    if (!known || curve.IsNull())
      return {};
    const std::vector<VEXCell*> users = known->GetUserCells();
    const std::optional<Side> side = SideOf(known, Geom2dAdaptor_Curve(curve, low, high), u, v);
    if (!side || std::any_of(users.begin(), users.end(), [cell](const VEXCell* user) { return user != cell; }))
      return {};
    sides.push_back(*side);
  }
  return sides;
}

VEXFaceMesh::Border BorderOn(const Side& side, const Grid& grid) {
  const std::vector<double>& lines = side.alongU ? grid.u : grid.v;
  const auto nearest = [&lines](double t) {
    const auto after = std::lower_bound(lines.begin(), lines.end(), t);
    const auto i = static_cast<std::size_t>(after - lines.begin());
    return i > 0 && (after == lines.end() || t - lines[i - 1] < *after - t) ? i - 1 : i;
  };
  const auto [first, last] = std::minmax({nearest(side.from), nearest(side.to)});
  VEXFaceMesh::Border border{side.edge, {}};
  for (std::size_t i = first; i <= last; ++i)
    border.points.push_back(side.alongU ? grid.At(i, side.atLow ? 0 : grid.v.size() - 1)
                                        : grid.At(side.atLow ? 0 : grid.u.size() - 1, i));
  if (side.from > side.to)
    std::reverse(border.points.begin(), border.points.end());
  return border;
}

} // namespace

std::optional<VEXFaceMesh> VEXMeshFaceByGrid(const VEXFace* cell, double sag, double angle) {
  short sense = 1;
  const auto* nurbs = dynamic_cast<const VEXNurbsSurface*>(cell->GetSurface(&sense));
  const auto surface = Handle(Geom_BSplineSurface)::DownCast(nurbs ? VEXKernelSurface(nurbs) : nullptr);
  if (surface.IsNull() || surface->IsUPeriodic() || surface->IsVPeriodic())
    return {};
  Axis u{surface->UDegree(), surface->UKnotSequence(), 0, 0}, v{surface->VDegree(), surface->VKnotSequence(), 0, 0};
  surface->Bounds(u.low, u.high, v.low, v.high);
  const std::vector<Side> sides = SidesOf(cell, TopoDS::Face(VEXShape(cell)), u, v);
  if (sides.empty())
    return {};
  std::vector<double> endsU, endsV; // where a border ends there is a point
  for (const Side& side : sides)
    for (const double end : {side.from, side.to})
      (side.alongU ? endsU : endsV)
          .push_back(std::clamp(end, side.alongU ? u.low : v.low, side.alongU ? u.high : v.high));

  const Net net = NetOf(*nurbs, *surface);
  const auto bendingAlong = [&](const Axis& axis, const Axis& across, bool isU) {
    const auto at = [&](const auto& items) {
      return [&items, isU](int i, int j) { return isU ? items(i, j) : items(j, i); };
    };
    return net.weights.IsEmpty() ? BendingAlong(axis, across, at(net.points))
                                 : BendingAlong(axis, across, at(net.points), at(net.weights));
  };
  const Bending alongU = bendingAlong(u, v, true), alongV = bendingAlong(v, u, false);
  const double share = (v.high - v.low) / (u.high - u.low);
  const Grid grid{Lines(u, Densities(u, alongU, share, sag, angle), endsU),
                  Lines(v, Densities(v, alongV, 1 / share, sag, angle), endsV)};
  if (grid.u.empty() || grid.v.empty() || grid.u.size() * grid.v.size() > MostPoints)
    return {};
  VEXFaceMesh mesh;
  Evaluate(net, u, v, grid, sense, mesh);
  Connect(grid, sense, mesh);
  for (const Side& side : sides)
    mesh.borders.push_back(BorderOn(side, grid));
  return mesh;
}
