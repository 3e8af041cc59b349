/*
 * Turns points, curves and ways over surfaces into one polyline primitive with a bounding sphere.
 * The Modify overloads sample their source into a list of points and hand it to Build, which
 * applies the transformation and passes the result to Show. A list that is too short still goes to
 * Build, because that is what clears the old line. The constructor from raw coordinates calls Show
 * directly.
 */
#include "VEXKy3DPolylineRep.h"

#include "VEXDistanceMin.h"
#include "VEXKyRoundAxis.h"
#include "VEXRender.h"

namespace {

/// Of a way straight from one parameter to another, ends included, as seen in an axis. With rounds, one each for U and
/// V, it may lead over a seam.
void AddWay(const VEXSurface& surface, const VEXSurParam& from, const VEXSurParam& to, const VEXMathAxis* axis, int n,
            std::vector<VEXMathPoint>& points, const VEXKyRoundAxis* rounds = nullptr) {
  const VEXMathTransformation toAxis = axis ? VEXMathTransformation(*axis, VEXMathOIJK) : VEXMathTransformation();
  const double du = to.GetU() - from.GetU(), dv = to.GetV() - from.GetV();
  for (int i = 0; i < n; ++i) {
    // Divides by n - 1 so that both ends are hit, hence callers must pass at least 2: with n = 5
    // the ratios are 0, 0.25, 0.5, 0.75 and 1.
    const double ratio = static_cast<double>(i) / (n - 1);
    const double u = from.GetU() + ratio * du, v = from.GetV() + ratio * dv;
    const VEXSurParam at = surface.CreateParam(rounds ? rounds[0].BringIn(u) : u, rounds ? rounds[1].BringIn(v) : v);
    points.push_back(toAxis * surface.EvalPoint(at));
  }
}

} // namespace

VEXKy3DPolylineRep::VEXKy3DPolylineRep(const float* coordinates, int n) {
  if (!coordinates || n < 1)
    return;
  std::vector<VEXMathPoint> points;
  for (int i = 0; i < n; ++i)
    points.emplace_back(VEXMathPointf(coordinates + 3 * i));
  // Goes past Build, which would reject a single point.
  Show(points);
}

void VEXKy3DPolylineRep::Modify(const VEXMathPoint* points, int n) {
  // A negative count becomes an empty list, which clears the line.
  if (points)
    Build({points, points + std::max(0, n)});
}

void VEXKy3DPolylineRep::Modify(const VEXCurve* curve, int n) {
  if (!curve)
    return;
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  Modify(curve, limits, n);
}

void VEXKy3DPolylineRep::Modify(const VEXCurve* curve, const VEXCrvLimits& limits, int n) {
  if (!curve)
    return;
  std::vector<VEXMathPoint> points;
  if (n >= 2) {
    std::vector<VEXCrvEvalResult> results(n);
    curve->Eval(limits, n, EvalPoint, results.data());
    for (const VEXCrvEvalResult& result : results)
      points.push_back(result.GetPoint());
  }
  Build(points);
}

void VEXKy3DPolylineRep::Modify(const VEXSurface* surface, const VEXSurParam& from, const VEXSurParam& to,
                                const VEXMathAxis* axis, int n) {
  if (!surface)
    return;
  std::vector<VEXMathPoint> points;
  if (n >= 2)
    AddWay(*surface, from, to, axis, n, points);
  Build(points);
}

void VEXKy3DPolylineRep::Modify(const VEXSurface* surface, const VEXMathPoint* through, int n, const VEXMathAxis* axis,
                                int perSegment) {
  if (!surface)
    return;
  std::vector<VEXMathPoint> points;
  if (through && n >= 2 && perSegment >= 2) {
    const std::unique_ptr<VEXDistanceMinPtSur> nearest(
        VEXCreateDistanceMin(surface->GetHome(), through[0], const_cast<VEXSurface*>(surface), 1, 1));
    nearest->Run();
    VEXSurParam from = nearest->GetParam();
    const VEXKyRoundAxis rounds[] = {{*surface, true}, {*surface, false}};
    for (int i = 1; i < n; ++i) {
      nearest->SetPoint(through[i]);
      nearest->Run();
      const VEXSurParam to = nearest->GetParam();
      // Shifts the target next to the start so that the segment takes the short way round. With a
      // period of 360, going from 350 to 10 becomes 350 to 370, and AddWay brings what lies past
      // the seam back in.
      const VEXSurParam near = surface->CreateParam(rounds[0].BringNear(to.GetU(), from.GetU()),
                                                    rounds[1].BringNear(to.GetV(), from.GetV()));
      // Each segment includes both its ends, so inner joints occur twice: 3 points with 5 per
      // segment give 10.
      AddWay(*surface, from, near, axis, perSegment, points, rounds);
      // Continues from the unshifted parameter, so shifts do not add up along the way.
      from = to;
    }
  }
  Build(points);
}

void VEXKy3DPolylineRep::Build(const std::vector<VEXMathPoint>& points) {
  // Dropped before the size check, so that too few points leave nothing of the old line.
  Hold<VEX3DPolylineGP>(nullptr);
  if (points.size() < 2)
    return;
  std::vector<VEXMathPoint> moved;
  for (const VEXMathPoint& point : points)
    moved.push_back(_transformation * point);
  Show(moved);
}

// Needs at least one point, which both callers check first.
void VEXKy3DPolylineRep::Show(const std::vector<VEXMathPoint>& points) {
  std::vector<VEXMathPointf> drawn;
  VEXMathVector sum;
  double length = 0;
  for (const VEXMathPoint& point : points) {
    drawn.emplace_back(point);
    sum += point - points[0];
    // The current point is already in drawn, so size - 2 is the index of the one before it; the
    // first is measured against itself and adds 0.
    length += point.DistanceTo(points[drawn.size() < 2 ? 0 : drawn.size() - 2]);
  }
  const VEXMathPoint mean = points[0] + sum / static_cast<double>(points.size());
  // Slightly more than half the length: two points 10 apart give 5.13, where the mean is 5 from
  // either. The loop below enlarges it if a point lies farther out.
  double radius = length / 1.95;
  for (const VEXMathPoint& point : points)
    radius = std::max(radius, mean.DistanceTo(point));
  Hold(new VEX3DPolylineGP(&drawn[0].x, static_cast<int>(drawn.size())));
  SetBoundingElement({VEXMathPointf(mean), static_cast<float>(radius)});
}

void VEXKy3DPolylineRep::DrawShading(VEXRender& render, int second) {
  if (!_forPicksOnly || render.IsPicking())
    VEXClass::DrawShading(render, second);
}
