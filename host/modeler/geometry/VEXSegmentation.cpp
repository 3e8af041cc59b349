/*
 * Turns curves into polynomial splines, either with a wanted number of arcs or with as few as a
 * tolerance allows. Breaks are planned first from the ends, the caller's cuts and the joints of
 * the source. A polynomial spline whose joints fit that plan only gets further knots and stays
 * exact; other curves are fitted. Run treats each source by itself and keeps one result for each,
 * in the same order, and the getters start it when there are no results yet.
 */
#include "VEXSegmentation.h"

#include <limits>

#include "VEXSplines.h"
#include "VEXXHContext.h"

// A number of arcs above 0 decides the way of working and leaves the tolerance unused; 0 means
// that the tolerance counts.
VEXSegmentation::VEXSegmentation(VEXGeoFactory* factory, const VEXListPtrVEXCurve& curves, int arcs, double tolerance,
                                 std::vector<double> cuts)
    : _factory(factory), _sources(curves.begin(), curves.end()), _arcs(arcs), _tolerance(tolerance),
      _cuts(std::move(cuts)) {}

namespace {

/// The degree of a polynomial spline, else 0.
int PolynomialDegree(const VEXKernelRef& kernel) {
  const Handle(Standard_Transient) spline = kernel.Get();
  if (const auto inSpace = Handle(Geom_BSplineCurve)::DownCast(spline))
    return inSpace->IsRational() ? 0 : inSpace->Degree();
  const auto onSurface = Handle(Geom2d_BSplineCurve)::DownCast(spline);
  // Rational splines and curves that are no spline give 0 alike, and so get fitted instead of
  // taking knots.
  return onSurface.IsNull() || onSurface->IsRational() ? 0 : onSurface->Degree();
}

/// The ends, the cuts, and, if there is room for all of a kind, the corners and joints of the source.
std::vector<VEXFitBreak> PlanBreaks(const VEXFitSource& source, const std::vector<double>& cuts, int arcs) {
  // Breaks closer than a billionth of the whole length count as one.
  const double near = 1e-9 * (source.breaks.back().at - source.breaks.front().at);
  // The two ends stay at places 0 and 1 until the sort at the end; the test of the cuts below
  // relies on that.
  std::vector<VEXFitBreak> plan = {source.breaks.front(), source.breaks.back()};
  const auto isPlanned = [&](double at) {
    return std::any_of(plan.begin(), plan.end(), [&](const VEXFitBreak& one) { return std::abs(one.at - at) <= near; });
  };
  for (const double cut : cuts) {
    const auto joint = std::find_if(source.breaks.begin(), source.breaks.end(),
                                    [&](const VEXFitBreak& one) { return std::abs(one.at - cut) <= near; });
    // Cuts on or beyond an end and repeated ones are dropped. A cut on a joint takes over the
    // joint itself, with its exact place and continuity; one elsewhere gets continuity 2.
    if (cut > plan[0].at && cut < plan[1].at && !isPlanned(cut))
      plan.push_back(joint != source.breaks.end() ? *joint : VEXFitBreak{cut, 2});
  }
  // Goes from the sharpest joints to the smoothest and takes a kind whole or not at all. For 4
  // arcs, one corner gives 2 arcs and is taken; three joints of continuity 1 would then make 5, so
  // planning stops there, and smoother kinds are not tried.
  for (const int continuity : {0, 1, 2, 3}) {
    std::vector<VEXFitBreak> kind;
    std::copy_if(source.breaks.begin(), source.breaks.end(), std::back_inserter(kind),
                 [&](const VEXFitBreak& one) { return one.continuity == continuity && !isPlanned(one.at); });
    if (static_cast<int>(plan.size() + kind.size()) - 1 > arcs)
      break;
    plan.insert(plan.end(), kind.begin(), kind.end());
  }
  std::sort(plan.begin(), plan.end(), [](const VEXFitBreak& a, const VEXFitBreak& b) { return a.at < b.at; });
  return plan;
}

/// Further breaks, evenly within each stretch, until there are so many arcs.
std::vector<VEXFitBreak> Divide(const std::vector<VEXFitBreak>& plan, int arcs) {
  // Counts the equal parts of each stretch between planned breaks, starting with one each.
  std::vector<int> parts(plan.size() - 1, 1);
  const auto length = [&](std::size_t i) { return (plan[i + 1].at - plan[i].at) / parts[i]; };
  // Each round splits the stretch whose parts are longest at present. Stretches 0..6 and 6..10
  // with 4 arcs wanted: the first is halved to 3 and 3, then the second to 2 and 2, giving 0, 3,
  // 6, 8, 10. A plan that has enough arcs stays as it is.
  for (int made = static_cast<int>(parts.size()); made < arcs; ++made) {
    std::size_t longest = 0;
    for (std::size_t i = 1; i < parts.size(); ++i)
      if (length(i) > length(longest) * (1 + 1e-9))
        longest = i;
    ++parts[longest];
  }
  std::vector<VEXFitBreak> divided;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    divided.push_back(plan[i]);
    for (int k = 1; k < parts[i]; ++k)
      divided.push_back({plan[i].at + k * length(i), 2});
  }
  divided.push_back(plan.back());
  return divided;
}

// Inserting knots does not change the shape of a spline, which is why the caller can report a
// deviation of 0.
template <class Curve>
VEXKernelRef WithKnots(const opencascade::handle<Curve>& spline, const std::vector<VEXFitBreak>& plan) {
  TColStd_Array1OfReal knots(1, static_cast<int>(plan.size()));
  std::transform(plan.begin(), plan.end(), knots.begin(), [](const VEXFitBreak& one) { return one.at; });
  TColStd_Array1OfInteger times(1, knots.Length());
  times.Init(1);
  // Works on a copy, because the spline may be shared with the source curve.
  const auto copy = opencascade::handle<Curve>::DownCast(spline->Copy());
  copy->InsertKnots(knots, times, 1e-9 * (knots.Last() - knots.First()), false); // those that it has already stay
  return VEXKernelRef(copy.get());
}

VEXKernelRef WithKnots(const VEXKernelRef& kernel, const std::vector<VEXFitBreak>& plan) {
  const Handle(Standard_Transient) spline = kernel.Get();
  return VEXGuard([&] {
    if (const auto inSpace = Handle(Geom_BSplineCurve)::DownCast(spline))
      return WithKnots(inSpace, plan);
    return WithKnots(Handle(Geom2d_BSplineCurve)::DownCast(spline), plan);
  });
}

// Compares exactly, which works because PlanBreaks copies the joints of the source unchanged. A
// joint that is missing from the plan would remain as an extra arc after the knots are inserted.
bool HasAllBreaks(const std::vector<VEXFitBreak>& plan, const VEXFitSource& source) {
  return std::all_of(source.breaks.begin(), source.breaks.end(), [&](const VEXFitBreak& joint) {
    return std::any_of(plan.begin(), plan.end(), [&](const VEXFitBreak& one) { return one.at == joint.at; });
  });
}

} // namespace

// Works within the present limits of the curve, in space or, for a curve on a surface, in its
// parameters. It throws when the tolerance cannot be reached, which Run counts as a failure.
VEXSegmentation::Result VEXSegmentation::Segment(const VEXCurve* curve) const {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  double low, high;
  limits.GetExtremities(low, high);
  const bool inSpace = !VEXIsOnSurface(curve);
  VEXFitSource source = VEXFitSourceOf(curve, low, high, inSpace);
  source.keepsWays = true;
  const VEXKernelRef exact = VEXExactSpline(curve, low, high, inSpace);
  const int ownDegree = PolynomialDegree(exact),
            degree = std::max(ownDegree, VEXUsualFitDegree); // a high one saves arcs
  const bool isPolynomial = ownDegree > 0;
  const auto result = [&](const VEXKernelRef& spline, double deviation) {
    return Result{VEXWrapSpline(VEXFactoryFor(_factory, curve), spline, curve), deviation};
  };
  // With a fixed number of arcs the deviation is whatever the fit yields; it is reported and not
  // checked.
  if (_arcs > 0) {
    const std::vector<VEXFitBreak> plan = Divide(PlanBreaks(source, _cuts, _arcs), _arcs);
    if (isPolynomial && HasAllBreaks(plan, source)) // it stays as it is
      return result(WithKnots(exact, plan), 0);
    const VEXFitted fit = VEXFitOn(source, VEXFitKnots(degree, plan));
    return result(VEXSplineOf(fit), fit.deviation);
  }
  // Planned for a single arc, so the fit starts from the ends and cuts alone and adds arcs only as
  // the tolerance asks for them.
  const VEXFitted fit =
      VEXFitWithin(source, VEXFitKnots(degree, PlanBreaks(source, _cuts, 1)), _tolerance, VEXMostFitArcs);
  // Without a bound on the arcs, the joints of every kind go in, which is the least the exact
  // spline needs.
  const std::vector<VEXFitBreak> own = PlanBreaks(source, _cuts, std::numeric_limits<int>::max());
  // The exact spline is preferred when it takes no more arcs than the fit: with 3 of its own
  // against 3 fitted it is kept. This comes before the tolerance check, so it can still serve
  // where the fit falls short.
  if (isPolynomial && static_cast<int>(own.size()) - 1 <= fit.knots.CountArcs())
    return result(WithKnots(exact, own), 0);
  if (fit.deviation > _tolerance)
    throw VEXError("The curve cannot be cut into polynomial arcs within this tolerance");
  return result(VEXSplineOf(fit), fit.deviation);
}

int VEXSegmentation::Run() {
  _results.clear();
  int failed = 0;
  for (const VEXCurve_var& curve : _sources) {
    // The place is made before the attempt, so a curve that fails leaves an empty result and the
    // later ones keep their index.
    _results.emplace_back();
    if (!VEXXHContext::Run([&] { _results.back() = Segment(curve); }))
      ++failed;
  }
  // Tells how many curves failed, 0 when all went well.
  return failed;
}

void VEXSegmentation::Need() {
  if (_results.empty())
    Run();
}

VEXCurve** VEXSegmentation::GetCurves() {
  Need();
  // The caller gets the array and has to free it with delete[]. It holds one entry for each
  // source, null where the segmentation failed.
  auto** curves = new VEXCurve*[_results.size()];
  std::transform(_results.begin(), _results.end(), curves, [&](const Result& result) -> VEXCurve* {
    // Each curve is held by the factory it was made in, which need not be the same for all.
    return result.curve ? result.curve->GetHome()->Hold<VEXCurve>(result.curve) : nullptr;
  });
  return curves;
}

double VEXSegmentation::GetDeviation(const int& index) {
  Need();
  // Counts from 0; an index out of range gives 0 instead of an error.
  return index >= 0 && index < GetNumberOfCurves() ? _results[static_cast<std::size_t>(index)].deviation : 0;
}

namespace {

VEXListPtrVEXCurve One(VEXCurve* curve) {
  VEXListPtrVEXCurve list;
  list.Append(curve);
  return list;
}

std::vector<double> Numbers(int n, const VEXCrvParam* params) {
  std::vector<double> numbers;
  std::transform(params, params + n, std::back_inserter(numbers),
                 [](const VEXCrvParam& one) { return one.GetParam(); });
  return numbers;
}

VEXSegmentation* Create(VEXGeoFactory* factory, const VEXListPtrVEXCurve& curves, int arcs, double tolerance,
                        VEXSkillValue skill, std::vector<double> cuts = {}) {
  return VEXReady(std::make_unique<VEXSegmentation>(factory, curves, arcs, tolerance, std::move(cuts)), skill);
}

} // namespace

VEXSegmentation* CreateSegmentation(VEXGeoFactory* factory, VEXCurve* curve, int arcs, VEXSkillValue skill) {
  // At least 1, because 0 arcs would switch to working by tolerance.
  return Create(factory, One(curve), std::max(arcs, 1), 0, skill);
}

VEXSegmentation* CreateSegmentation(VEXGeoFactory* factory, VEXCurve* curve, const double& tolerance,
                                    VEXSkillValue skill) {
  // The 0 for the arcs selects the tolerance.
  return Create(factory, One(curve), 0, tolerance, skill);
}

VEXSegmentation* CreateSegmentation(VEXGeoFactory* factory, const VEXListPtrVEXCurve& curves, int arcs,
                                    VEXSkillValue skill) {
  return Create(factory, curves, std::max(arcs, 1), 0, skill);
}

VEXSegmentation* CreateSegmentation(VEXGeoFactory* factory, const VEXListPtrVEXCurve& curves, const double& tolerance,
                                    VEXSkillValue skill) {
  return Create(factory, curves, 0, tolerance, skill);
}

VEXSegmentation* CreateSegmentation(VEXGeoFactory* factory, VEXCurve* curve, int arcs, const int& n,
                                    const VEXCrvParam* cuts, VEXSkillValue skill) {
  // The cuts go in as bare numbers, without arc or mark, and may come in any order, since the plan
  // is sorted later.
  return Create(factory, One(curve), std::max(arcs, 1), 0, skill, Numbers(n, cuts));
}

VEXSegmentation* CreateSegmentation(VEXGeoFactory* factory, VEXCurve* curve, const double& tolerance, const int& n,
                                    const VEXCrvParam* cuts, VEXSkillValue skill) {
  return Create(factory, One(curve), 0, tolerance, skill, Numbers(n, cuts));
}
