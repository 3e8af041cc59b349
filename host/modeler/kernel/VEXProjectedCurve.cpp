#include "VEXProjectedCurve.h"

#include <BndLib_Add3dCurve.hxx>
#include <BndLib_AddSurface.hxx>
#include <Bnd_Box.hxx>
#include <ElSLib.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomInt_IntSS.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_TrimmedCurve.hxx>

#include <algorithm>
#include <optional>

#include "VEXKernelGuard.h"
#include "VEXSplineApproximation.h"

namespace {

using Limits = VEXNearestOnSurface::Limits;
constexpr int mostArcs = 500;

struct Foot {
  double t, u, v, distance;
};

/// Where points of a curve come to lie on a surface: anywhere, or next to a known place.
struct Finder {
  std::function<std::optional<Foot>(double t)> find;
  std::function<std::optional<Foot>(double t, const Foot& next)> follow;
  std::function<gp_Pnt(double u, double v)> place;
};

/// Follows the feet of a curve, in steps so small that no jump is taken for a stretch.
class Trace {
public:
  Trace(const Finder& finder, const Limits& limits, double low, double high)
      : _finder(finder), _width(limits.uHigh - limits.uLow), _height(limits.vHigh - limits.vLow),
        _least(1e-10 * (high - low)) {}

  std::vector<std::vector<Foot>> Run(const std::vector<double>& at) const;

private:
  bool IsStep(const Foot& from, const Foot& to) const;
  bool Reach(std::vector<Foot>& run, double to) const; // false: the run ends before

  const Finder& _finder;
  double _width, _height, _least;
};

/// Halfway the foot lies near the middle of both: closer, the shorter the step. Over a jump it lies at either side.
bool Trace::IsStep(const Foot& from, const Foot& to) const {
  const std::optional<Foot> middle = _finder.follow((from.t + to.t) / 2, from);
  if (!middle)
    return false;
  const auto apart = [this](double du, double dv) { return std::hypot(du / _width, dv / _height); };
  const double off = apart(middle->u - (from.u + to.u) / 2, middle->v - (from.v + to.v) / 2);
  return off <= 0.2 * apart(to.u - from.u, to.v - from.v) + 1e-9;
}

bool Trace::Reach(std::vector<Foot>& run, double to) const {
  double step = to - run.back().t;
  while (run.back().t != to) {
    const double next = std::abs(to - run.back().t) <= std::abs(step) ? to : run.back().t + step;
    const std::optional<Foot> foot = _finder.follow(next, run.back());
    if (foot && IsStep(run.back(), *foot)) {
      run.push_back(*foot);
      step *= 2;
    } else if (std::abs(step /= 2) < _least) {
      return false;
    }
  }
  return true;
}

std::vector<std::vector<Foot>> Trace::Run(const std::vector<double>& at) const {
  std::vector<std::vector<Foot>> runs;
  bool continues = false;
  for (std::size_t i = 0; i < at.size(); ++i) {
    continues = continues && Reach(runs.back(), at[i]);
    const std::optional<Foot> foot = continues ? std::nullopt : _finder.find(at[i]);
    if (!foot)
      continue;
    std::vector<Foot> back = {*foot}; // it began since the last place
    if (i > 0)
      Reach(back, at[i - 1]);
    std::reverse(back.begin(), back.end());
    runs.push_back(std::move(back));
    continues = true;
  }
  std::erase_if(runs, [this](const std::vector<Foot>& run) { return run.back().t - run.front().t <= 1e3 * _least; });
  return runs;
}

VEXProjectedCurve FitRun(const std::vector<Foot>& run, const std::vector<VEXFitBreak>& breaks, const Finder& finder,
                         double tolerance) {
  VEXFitSource source;
  source.dimension = 2;
  source.breaks = {{run.front().t, 2}};
  for (const VEXFitBreak& one : breaks)
    if (one.at > run.front().t && one.at < run.back().t)
      source.breaks.push_back(one);
  source.breaks.push_back({run.back().t, 2});
  const auto footAt = [&](double t) { // searched from between its neighbours: near a pole the way turns fast
    const auto after =
        std::lower_bound(run.begin(), run.end(), t, [](const Foot& foot, double at) { return foot.t < at; });
    const Foot& next = after == run.end() ? run.back() : *after;
    if (next.t == t || after == run.begin() || after == run.end())
      return next;
    const Foot& last = *(after - 1);
    const double part = (t - last.t) / (next.t - last.t);
    const Foot between{t, last.u + part * (next.u - last.u), last.v + part * (next.v - last.v), next.distance};
    return finder.follow(t, between).value_or(between);
  };
  source.eval = [&](double t, int) {
    const Foot foot = footAt(t);
    return std::vector<double>{foot.u, foot.v};
  };
  source.distance = [&](double t, const std::vector<double>& fitted) {
    const Foot foot = footAt(t);
    return finder.place(foot.u, foot.v).Distance(finder.place(fitted[0], fitted[1]));
  };
  const VEXFitted fit = VEXFitWithin(source, VEXFitKnots(3, source.breaks), tolerance, mostArcs);
  return {VEXMakeSpline2d(fit), footAt((run.front().t + run.back().t) / 2).distance};
}

/// Each smooth piece of the curve in as many steps as it may turn.
std::vector<double> StepsAlong(const std::vector<VEXFitBreak>& breaks) {
  constexpr int least = 32;
  const int pieces = static_cast<int>(breaks.size()) - 1, parts = std::max(4, (least + pieces - 1) / pieces);
  std::vector<double> at = {breaks.front().at};
  for (std::size_t i = 0; i + 1 < breaks.size(); ++i)
    for (int k = 1; k <= parts; ++k)
      at.push_back(k == parts ? breaks[i + 1].at : breaks[i].at + (breaks[i + 1].at - breaks[i].at) * k / parts);
  return at;
}

std::vector<VEXProjectedCurve> Follow(const Handle(Adaptor3d_Curve) & curve, const Finder& finder, const Limits& limits,
                                      double tolerance) {
  const std::vector<VEXFitBreak> breaks = VEXFitSourceOf(curve).breaks;
  const Trace trace(finder, limits, breaks.front().at, breaks.back().at);
  std::vector<VEXProjectedCurve> curves;
  for (const std::vector<Foot>& run : trace.Run(StepsAlong(breaks)))
    curves.push_back(FitRun(run, breaks, finder, tolerance));
  return curves;
}

} // namespace

std::vector<VEXProjectedCurve> VEXProjectAcross(const Handle(Adaptor3d_Curve) & curve, const VEXNearestOnSurface& onto,
                                                const Limits& limits, double tolerance) {
  using Answer = VEXNearestOnSurface::Answer;
  const auto pointAt = [&](double t) { return VEXFromKernel(curve->Value(t)); };
  const auto toFoot = [](double t, const Answer& answer) { return Foot{t, answer.u, answer.v, answer.distance}; };
  Finder finder;
  finder.find = [&](double t) -> std::optional<Foot> {
    const std::vector<Answer> feet = onto.FindFeet(pointAt(t), tolerance, &limits);
    return feet.empty() ? std::nullopt : std::optional(toFoot(t, feet[0]));
  };
  finder.follow = [&](double t, const Foot& next) -> std::optional<Foot> {
    const VEXMathPoint point = pointAt(t);
    const Answer answer = onto.FindFrom(point, next.u, next.v, &limits);
    return onto.IsFoot(point, answer, tolerance) ? std::optional(toFoot(t, answer)) : std::nullopt;
  };
  finder.place = [&](double u, double v) { return onto.GetSurface().Value(u, v); };
  return VEXGuard([&] { return Follow(curve, finder, limits, tolerance); });
}

namespace {

std::vector<VEXProjectedCurve> ProjectOntoPlane(const Handle(Adaptor3d_Curve) & curve, const gp_Dir& along,
                                                const gp_Pln& plane, const Limits& limits, double tolerance) {
  const gp_Dir normal = plane.Axis().Direction();
  const double slope = normal * along;
  if (std::abs(slope) < 1e-9)
    return {};
  Finder finder;
  finder.find = [&](double t) -> std::optional<Foot> {
    const gp_Pnt point = curve->Value(t);
    const double way = gp_Vec(point, plane.Location()) * gp_Vec(normal) / slope;
    Foot foot{t, 0, 0, std::abs(way)};
    ElSLib::Parameters(plane, point.Translated(way * gp_Vec(along)), foot.u, foot.v);
    const bool inside =
        foot.u >= limits.uLow && foot.u <= limits.uHigh && foot.v >= limits.vLow && foot.v <= limits.vHigh;
    return inside ? std::optional(foot) : std::nullopt;
  };
  finder.follow = [&](double t, const Foot&) { return finder.find(t); };
  finder.place = [&](double u, double v) { return ElSLib::Value(u, v, plane); };
  return Follow(curve, finder, limits, tolerance);
}

Handle(Geom_Curve) ToSpaceCurve(const Handle(Adaptor3d_Curve) & curve, double tolerance) {
  if (const auto own = Handle(GeomAdaptor_Curve)::DownCast(curve))
    return new Geom_TrimmedCurve(own->Curve(), curve->FirstParameter(), curve->LastParameter());
  const VEXFitSource source = VEXFitSourceOf(curve);
  const VEXFitted fit = VEXFitWithin(source, VEXFitKnots(5, source.breaks), tolerance / 10, mostArcs);
  return VEXMakeSpline(fit);
}

} // namespace

std::vector<VEXProjectedCurve> VEXProjectAlong(const Handle(Adaptor3d_Curve) & curve, const VEXMathDirection& direction,
                                               const Handle(Geom_Surface) & surface, const Limits& limits,
                                               double tolerance) {
  return VEXGuard([&] {
    const gp_Dir along = VEXToKernel(direction);
    if (const auto plane = Handle(Geom_Plane)::DownCast(surface))
      return ProjectOntoPlane(curve, along, plane->Pln(), limits, tolerance);
    // What the curve sweeps, as far as the surface may reach, is cut with the surface.
    const Handle(GeomAdaptor_Surface) onto =
        new GeomAdaptor_Surface(surface, limits.uLow, limits.uHigh, limits.vLow, limits.vHigh);
    Bnd_Box box;
    BndLib_AddSurface::Add(*onto, 0, box);
    BndLib_Add3dCurve::Add(*curve, 0, box);
    const double reach = std::sqrt(box.SquareExtent()) + 1;
    const Handle(GeomAdaptor_Surface) swept =
        new GeomAdaptor_Surface(new Geom_SurfaceOfLinearExtrusion(ToSpaceCurve(curve, tolerance), along),
                                curve->FirstParameter(), curve->LastParameter(), -reach, reach);
    GeomInt_IntSS cut;
    cut.Perform(onto, swept, tolerance / 10, true, true, true);
    if (!cut.IsDone())
      throw VEXError("This curve cannot be projected onto the surface");
    std::vector<VEXProjectedCurve> curves;
    for (int i = 1; i <= cut.NbLines(); ++i) {
      if (!cut.HasLineOnS1(i) || !cut.HasLineOnS2(i))
        continue;
      const Handle(Geom2d_Curve)& on = cut.LineOnS1(i), &way = cut.LineOnS2(i);
      curves.push_back({on, std::abs(way->Value((way->FirstParameter() + way->LastParameter()) / 2).Y())});
    }
    return curves;
  });
}
