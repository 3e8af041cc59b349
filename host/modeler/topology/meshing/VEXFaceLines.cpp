/*
 * Lays the lines in u and v between which a face is meshed. The borders give the box on the
 * surface, the bends of the surface give a density for each stretch of an axis, and the densities
 * are turned into lines with one at every crease. Lines are kept on the face and made anew when
 * the limits or a change count differ, but an equal result keeps the old object. A second, coarser
 * path boxes the control points of a spline surface that belong to the face.
 */
#include "VEXFaceLines.h"

#include <BndLib_Add2dCurve.hxx>
#include <Bnd_Box2d.hxx>
#include <Geom_BSplineSurface.hxx>

#include <algorithm>
#include <cmath>

#include "VEXEdgeParts.h"
#include "VEXKernel.h"
#include "VEXSurfaceBends.h"

namespace {

constexpr double MostPoints = 5e5; // a mesh beyond this shows no more, and takes seconds

/// The part of the surface that the borders of a face enclose.
VEXSurfaceBends::Box BoxOf(const VEXFace& face) {
  Bnd_Box2d all;
  for (const auto& border : face.GetBorders()) {
    const auto& edge = static_cast<const VEXEdge&>(*border.cell);
    const auto [low, high] = VEXRangeOf(&edge);
    for (const short side : {1, -1}) // a seam has two curves
      if (const VEXPCurve* on = edge.GetPCurve(&face, side))
        BndLib_Add2dCurve::Add(VEXKernelCurve2d(on), low, high, 0, all);
  }
  if (all.IsVoid())
    throw VEXError("This face has no borders on its surface");
  double uLow, vLow, uHigh, vHigh, u0, u1, v0, v1;
  all.Get(uLow, vLow, uHigh, vHigh);
  const Handle(Geom_Surface) surface = VEXKernelSurface(face.GetSurface());
  surface->Bounds(u0, u1, v0, v1);
  // An end within a ten-millionth of the extent from the surface's bound is put right on it.
  // Others are clipped, unless the axis is periodic, where a face may run past the seam. On bounds
  // 0 to 1 without a period, -0.002 to 0.7 becomes 0 to 0.7.
  const auto keepIn = [](double& low, double& high, double first, double last, bool isClosed) {
    const double near = 1e-7 * (high - low);
    if (!isClosed || std::abs(low - first) <= near)
      low = std::abs(low - first) <= near ? first : std::max(low, first);
    if (!isClosed || std::abs(high - last) <= near)
      high = std::abs(high - last) <= near ? last : std::min(high, last);
  };
  keepIn(uLow, uHigh, u0, u1, surface->IsUPeriodic());
  keepIn(vLow, vHigh, v0, v1, surface->IsVPeriodic());
  // Written with negations so that a value that is not a number is refused as well.
  if (!(uLow < uHigh) || !(vLow < vHigh))
    throw VEXError("This face has no extent on its surface");
  return {uLow, uHigh, vLow, vHigh};
}

/// One axis of the box.
class Rows {
public:
  // Turns each stretch into a density, the number of parts per unit of parameter. The strictest of
  // sag, angle and step decides. The bends are held by reference and must outlive this object.
  Rows(const VEXBends& bends, double low, double high, double share, const VEXMeshLimits& limits)
      : _bends(bends), _low(low), _high(high) {
    for (const VEXBends::Stretch& stretch : bends.stretches) {
      // A triangle is off by at most an eighth of (uu du du + 2 uv du dv + vv dv dv). Twist counts with the share that
      // the other axis leaves to this one.
      const double bent = std::sqrt((stretch.second + share * stretch.twist) / (4 * limits.sag));
      // Legs of step / sqrt(2) keep the diagonal of a square cell at the step. A step of zero or
      // less sets no limit.
      const double sides = limits.step > 0 ? M_SQRT2 * stretch.speed / limits.step : 0;
      _densities.push_back(std::max({bent, stretch.turn / limits.angle, sides}));
    }
  }

  /// About how many parts there are.
  double Count() const {
    // Only the overlap with the box counts. Stretches 0 to 2 of density 3 and 2 to 5 of density 1,
    // in a box from 1 to 4, give 1 + 3 + 2 = 6.
    double count = 1, start = _bends.start;
    for (std::size_t i = 0; i < _densities.size(); start = _bends.stretches[i++].end)
      count += std::max(0.0, std::min(_bends.stretches[i].end, _high) - std::max(start, _low)) * _densities[i];
    return count;
  }
  void Thin(double factor) {
    for (double& density : _densities)
      density *= factor;
  }

  /// From one crease to the next as many lines as it takes.
  std::vector<double> Lines() const {
    const double least = 1e-9 * (_high - _low);
    std::vector<double> lines = {_low}, ends;
    std::copy_if(_bends.creases.begin(), _bends.creases.end(), std::back_inserter(ends),
                 [&](double t) { return t > _low + least && t < _high - least; });
    ends.push_back(_high);
    std::size_t at = 0;
    for (const double end : ends)
      while (end - lines.back() > least) {
        const double start = lines.back();
        // Passes the stretches that end at or before the current line. The last one is never left,
        // and endOf lets it reach to the end.
        while (at + 1 < _densities.size() && _bends.stretches[at].end - start <= least)
          ++at;
        const auto endOf = [&](std::size_t of) {
          return of + 1 < _densities.size() ? std::min(_bends.stretches[of].end, end) : end;
        };
        double densest = _densities[at], next = endOf(at);
        const double wanted = (next - start) * densest;
        // A stretch from 0 to 1 with density 3.2 is cut into 4 parts: lines at 0.25, 0.5 and 0.75
        // here, and 1 below.
        for (int k = 1, parts = static_cast<int>(std::ceil(wanted)); k < parts; ++k)
          lines.push_back(start + (next - start) * k / parts);
        if (wanted <= 1) // on over the stretches, as far as it is straight enough
          for (std::size_t on = at + 1; next < end && on < _densities.size(); ++on) {
            // The whole span is judged by its densest stretch. For unit stretches of 0.3, 0.4 and
            // 0.4, two give 2 * 0.4 = 0.8 and are joined, while three give 1.2, so the line comes
            // at 2.
            densest = std::max(densest, _densities[on]);
            if ((endOf(on) - start) * densest > 1)
              break;
            next = endOf(on);
          }
        lines.push_back(next);
      }
    // The loop may stop a hair short of the end, and the last line has to be the border of the box
    // exactly.
    lines.back() = _high;
    return lines;
  }

private:
  const VEXBends& _bends;
  double _low, _high;
  std::vector<double> _densities;
};

// How close to a line a point counts as on it. It is a small part of the narrowest gap, so it
// can't reach the next line: 0, 0.5 and 2 give 0.00005. With no line inside, the extent is the
// measure.
double NearOf(const std::vector<double>& lines) {
  double least = lines.back() - lines.front();
  if (lines.size() == 2)
    return 1e-7 * least;
  for (std::size_t i = 1; i < lines.size(); ++i)
    least = std::min(least, lines[i] - lines[i - 1]);
  return 1e-4 * least;
}

VEXFaceLines LinesOf(const VEXFace& face, const VEXMeshLimits& limits) {
  const VEXSurface* surface = face.GetSurface();
  const VEXSurfaceBends::Box box = BoxOf(face);
  const bool isSpline = dynamic_cast<const VEXNurbsSurface*>(surface);
  const auto read = [&] { return std::make_shared<const VEXSurfaceBends>(surface, box); };
  // Owns the bends of a surface that is no spline, and so has to live as long as the rows that
  // refer to them.
  const std::shared_ptr<const VEXSurfaceBends> part = isSpline ? nullptr : read();
  const VEXSurfaceBends& bends = isSpline ? surface->Derive<VEXSurfaceBends>(read) : *part;
  // Converts a step in u into the matching one in v for the twist. A box 2 wide in u and 6 in v
  // gives 3 for u and a third for v.
  const double share = (box.vHigh - box.vLow) / (box.uHigh - box.uLow);
  Rows u(bends.u, box.uLow, box.uHigh, share, limits), v(bends.v, box.vLow, box.vHigh, 1 / share, limits);
  // The root shares the cut between both axes: 2e6 points give a factor of 0.5 for each, so their
  // product falls to about 5e5.
  if (const double all = u.Count() * v.Count(); all > MostPoints)
    for (Rows* rows : {&u, &v})
      rows->Thin(std::sqrt(MostPoints / all));
  VEXFaceLines lines{u.Lines(), v.Lines(), 0, 0};
  lines.nearU = NearOf(lines.u);
  lines.nearV = NearOf(lines.v);
  return lines;
}

struct KeptLines {
  std::uint64_t at = 0; // the change count
  VEXMeshLimits limits;
  std::shared_ptr<const VEXFaceLines> lines;
};

} // namespace

// The greatest count among the face, its surface, its domains, its border edges and their curves
// on it. The calls name the base class so that an override in a derived class is not used.
std::uint64_t VEXChangesOnSurface(const VEXFace* face) {
  std::uint64_t count = std::max(face->VEXGeometry::GetChangeCount(), face->GetSurface()->GetChangeCount());
  const auto take = [&count](const VEXGeometry* one) {
    if (one)
      count = std::max(count, one->VEXGeometry::GetChangeCount());
  };
  for (int i = 1; i <= face->GetNumberOfDomains(); ++i)
    take(face->GetDomain(i));
  for (const auto& border : face->GetBorders()) {
    const auto* edge = static_cast<const VEXEdge*>(border.cell);
    take(edge);
    for (const short side : {1, -1}) // a seam has two curves
      take(edge->GetPCurve(face, side));
  }
  return count;
}

std::shared_ptr<const VEXFaceLines> VEXLinesOf(const VEXFace* face, const VEXMeshLimits& limits) {
  auto& kept = face->Keep<KeptLines>();
  if (!kept.lines || kept.at != VEXChangesOnSurface(face) || !(kept.limits == limits)) {
    VEXFaceLines lines = VEXGuard([&] { return LinesOf(*face, limits); });
    // Equal lines keep their object, which lets the meshes of the edges round the face stay valid
    // too.
    if (!kept.lines || !(*kept.lines == lines))
      kept.lines = std::make_shared<const VEXFaceLines>(std::move(lines));
    kept.at = VEXChangesOnSurface(face);
    kept.limits = limits;
  }
  return kept.lines;
}

namespace {

struct PolesRound {
  VEXMathBox box;
};

/// Where on its axis a control point pulls most.
double PlaceOf(int pole, int degree, const TColStd_Array1OfReal& knots) {
  double sum = 0;
  for (int i = 1; i <= degree; ++i)
    sum += knots(knots.Lower() + pole + i - 1);
  return sum / degree;
}

std::shared_ptr<PolesRound> PolesIn(const VEXFace& face) {
  const auto round = std::make_shared<PolesRound>();
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(VEXKernelSurface(face.GetSurface()));
  // The box stays empty for these surfaces, and also when no control point has its place within
  // the face's box, so callers must expect that.
  if (spline.IsNull() || spline->IsUPeriodic() || spline->IsVPeriodic())
    return round;
  const VEXSurfaceBends::Box box = BoxOf(face);
  const TColStd_Array1OfReal &u = spline->UKnotSequence(), &v = spline->VKnotSequence();
  for (int i = 1; i <= spline->NbUPoles(); ++i) {
    const double atU = PlaceOf(i, spline->UDegree(), u);
    // The place in u is tested in the loop's condition, so a row outside the box ends before its
    // first pole.
    for (int j = 1; atU >= box.uLow && atU <= box.uHigh && j <= spline->NbVPoles(); ++j)
      if (const double atV = PlaceOf(j, spline->VDegree(), v); atV >= box.vLow && atV <= box.vHigh)
        round->box.Add(VEXFromKernel(spline->Pole(i, j)));
  }
  return round;
}

} // namespace

const VEXMathBox& VEXRoughBoxOf(const VEXFace* face) {
  return face->Derive<PolesRound>([face] { return PolesIn(*face); }).box;
}
