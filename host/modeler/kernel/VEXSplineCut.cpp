/*
 * Cuts B-spline curves and surfaces at given parameters, makes splines end in their control
 * points, and thins out the inner knots of a surface. VEXOpen changes the spline it is given; the
 * other functions work on copies and return new objects. Cutting apart checks the cuts, puts all
 * of them as knots into one copy, and then takes the parts from that copy, so that neighbours draw
 * on the same control points. Dropping knots tries a quick pass first, measures its result as a
 * whole, and starts again knot by knot if that strayed too far.
 */
#include "VEXSplineCut.h"

#include <algorithm>

#include "VEXKernelGuard.h"

namespace {

constexpr double roundingError = 1e-9; // of the range

struct CutRange {
  double low, high;
  // In units of the parameter: a range from 0 to 10 gives 1e-8.
  double Near() const { return roundingError * (high - low); }
};

/// The part between two bounds, which are put on the ends for a rounding error.
CutRange Inside(const CutRange& whole, double low, double high) {
  // The bounds may come in either order.
  if (low > high)
    std::swap(low, high);
  // Asked as a negation so that a bound that is not a number, which fails every comparison, is
  // refused too. On a range from 0 to 10 a low bound of -5e-9 passes and becomes 0 below, while
  // -2e-8 throws.
  if (!(low >= whole.low - whole.Near() && high <= whole.high + whole.Near()))
    throw VEXError("A spline cannot be cut beyond its ends");
  const CutRange part = {std::max(low, whole.low), std::min(high, whole.high)};
  // Measured by the whole range, not by the part, and only after the bounds were put on the ends.
  if (part.high - part.low <= whole.Near())
    throw VEXError("A part of a spline needs two different bounds");
  return part;
}

// Every part must come out longer than the rounding error, or Inside would refuse it later. So a
// cut on an end, a repeated cut and a falling one all throw; no cuts at all are fine.
void CheckCuts(const CutRange& whole, const std::vector<double>& cuts) {
  double before = whole.low;
  for (const double cut : cuts) {
    if (!(cut - before > whole.Near() && whole.high - cut > whole.Near()))
      throw VEXError("A spline is cut apart at rising parameters between its ends");
    before = cut;
  }
}

// The kernel's own copy comes back as plain geometry, hence the cast to the type it had.
template <class Curve> opencascade::handle<Curve> Copy(const opencascade::handle<Curve>& spline) {
  return opencascade::handle<Curve>::DownCast(spline->Copy());
}

template <class Curve>
opencascade::handle<Curve> Cut(const opencascade::handle<Curve>& spline, double low, double high) {
  const CutRange whole = {spline->FirstParameter(), spline->LastParameter()}, part = Inside(whole, low, high);
  return VEXGuard([&] {
    const auto cut = Copy(spline);
    // Segment works in place, hence the copy. A bound that lies this near to a knot counts as that
    // knot, which avoids slivers of arcs.
    cut->Segment(part.low, part.high, whole.Near());
    return cut;
  });
}

/// With the knots that let every part keep its control points as they are: the parts then share those between them.
template <class Insert> void InsertCuts(const std::vector<double>& cuts, int degree, double near, Insert insert) {
  if (cuts.empty())
    return;
  const int n = static_cast<int>(cuts.size());
  TColStd_Array1OfReal knots(1, n);
  TColStd_Array1OfInteger times(1, n);
  std::copy(cuts.begin(), cuts.end(), knots.begin());
  // A knot that counts as often as the degree puts a control point on the curve there, so a cubic
  // needs three. The count is the one to reach, not one to add.
  times.Init(degree);
  insert(knots, times, near);
}

// Cuts at 3 and 7 on a range from 0 to 10 give 0 to 3, 3 to 7 and 7 to 10. Neighbours get the very
// same number as their bound, and without cuts the whole range is the one part.
std::vector<CutRange> PartsOf(const CutRange& whole, const std::vector<double>& cuts) {
  std::vector<CutRange> parts;
  double low = whole.low;
  for (const double cut : cuts) {
    parts.push_back({low, cut});
    low = cut;
  }
  parts.push_back({low, whole.high});
  return parts;
}

template <class Curve>
std::vector<opencascade::handle<Curve>> CutApart(const opencascade::handle<Curve>& spline,
                                                 const std::vector<double>& cuts) {
  const CutRange whole = {spline->FirstParameter(), spline->LastParameter()};
  CheckCuts(whole, cuts);
  return VEXGuard([&] {
    const auto prepared = Copy(spline);
    InsertCuts(cuts, spline->Degree(), whole.Near(),
               [&](const auto& knots, const auto& times, double near) { prepared->InsertKnots(knots, times, near); });
    std::vector<opencascade::handle<Curve>> parts;
    // New knots leave the range as it is, so the parts still fit the bounds that were checked
    // before.
    for (const CutRange& part : PartsOf(whole, cuts))
      parts.push_back(Cut(prepared, part.low, part.high));
    return parts;
  });
}

template <class Curve> void Open(const opencascade::handle<Curve>& spline) {
  VEXGuard([&] {
    if (spline->IsPeriodic())
      spline->SetNotPeriodic();
    // An end lies in a control point if its knot counts once more than the degree, four times for
    // a cubic. Cutting to the full range adds what is missing; the counts are read only after the
    // spline has stopped being periodic.
    if (const int full = spline->Degree() + 1;
        spline->Multiplicity(1) < full || spline->Multiplicity(spline->NbKnots()) < full)
      spline->Segment(spline->FirstParameter(), spline->LastParameter());
  });
}

} // namespace

void VEXOpen(const Handle(Geom_BSplineCurve) & spline) { Open(spline); }
void VEXOpen(const Handle(Geom2d_BSplineCurve) & spline) { Open(spline); }

void VEXOpen(const Handle(Geom_BSplineSurface) & spline) {
  VEXGuard([&] {
    spline->SetUNotPeriodic();
    spline->SetVNotPeriodic();
    const int u = spline->UDegree() + 1, v = spline->VDegree() + 1;
    // One end that falls short is enough to need the cut below, which treats both directions
    // together.
    if (spline->UMultiplicity(1) == u && spline->UMultiplicity(spline->NbUKnots()) == u &&
        spline->VMultiplicity(1) == v && spline->VMultiplicity(spline->NbVKnots()) == v)
      return;
    double u0, u1, v0, v1;
    spline->Bounds(u0, u1, v0, v1);
    spline->Segment(u0, u1, v0, v1);
  });
}

Handle(Geom_BSplineCurve) VEXCut(const Handle(Geom_BSplineCurve) & spline, double low, double high) {
  return Cut(spline, low, high);
}

Handle(Geom2d_BSplineCurve) VEXCut(const Handle(Geom2d_BSplineCurve) & spline, double low, double high) {
  return Cut(spline, low, high);
}

Handle(Geom_BSplineSurface) VEXCut(const Handle(Geom_BSplineSurface) & spline, const double u[2], const double v[2]) {
  CutRange wholeU, wholeV;
  spline->Bounds(wholeU.low, wholeU.high, wholeV.low, wholeV.high);
  const CutRange partU = Inside(wholeU, u[0], u[1]), partV = Inside(wholeV, v[0], v[1]);
  return VEXGuard([&] {
    const auto cut = Copy(spline);
    // Each direction has its own rounding error, as their ranges can differ widely: 0 to 1 gives
    // 1e-9, 0 to 1000 gives 1e-6.
    cut->Segment(partU.low, partU.high, partV.low, partV.high, wholeU.Near(), wholeV.Near());
    return cut;
  });
}

std::vector<Handle(Geom_BSplineCurve)> VEXCutApart(const Handle(Geom_BSplineCurve) & spline,
                                                   const std::vector<double>& cuts) {
  return CutApart(spline, cuts);
}

std::vector<Handle(Geom2d_BSplineCurve)> VEXCutApart(const Handle(Geom2d_BSplineCurve) & spline,
                                                     const std::vector<double>& cuts) {
  return CutApart(spline, cuts);
}

std::vector<Handle(Geom_BSplineSurface)> VEXCutApart(const Handle(Geom_BSplineSurface) & spline,
                                                     const std::vector<double>& cuts, bool alongU) {
  CutRange u, v;
  spline->Bounds(u.low, u.high, v.low, v.high);
  const CutRange& whole = alongU ? u : v;
  CheckCuts(whole, cuts);
  return VEXGuard([&] {
    const auto prepared = Copy(spline);
    InsertCuts(cuts, alongU ? spline->UDegree() : spline->VDegree(), whole.Near(),
               [&](const auto& knots, const auto& times, double near) {
                 // The false makes the kernel raise a knot to the given count instead of adding to
                 // it: one that a cubic already has once at a cut gets two more, not three.
                 if (alongU)
                   prepared->InsertUKnots(knots, times, near, false);
                 else
                   prepared->InsertVKnots(knots, times, near, false);
               });
    std::vector<Handle(Geom_BSplineSurface)> parts;
    for (const CutRange& part : PartsOf(whole, cuts)) {
      // Across the cuts each part keeps the full range. VEXCut wants u before v, so the two pairs
      // change places with the direction.
      const double along[2] = {part.low, part.high}, across[2] = {alongU ? v.low : u.low, alongU ? v.high : u.high};
      parts.push_back(VEXCut(prepared, alongU ? along : across, alongU ? across : along));
    }
    return parts;
  });
}

namespace {

/// Between two surfaces, the second of which has fewer knots: on the knots of the first the control points tell it.
double Deviation(const Handle(Geom_BSplineSurface) & from, const Handle(Geom_BSplineSurface) & fewer) {
  const Handle(Geom_BSplineSurface) refined = Copy(fewer);
  // Brings the second surface to the knots and counts of the first without changing its shape, so
  // that control points with the same indices belong together.
  refined->InsertUKnots(from->UKnots(), from->UMultiplicities(), 0, false);
  refined->InsertVKnots(from->VKnots(), from->VMultiplicities(), 0, false);
  double most = 0;
  for (int i = 1; i <= from->NbUPoles(); ++i)
    for (int j = 1; j <= from->NbVPoles(); ++j) {
      const double w = from->Weight(i, j), change = std::abs(refined->Weight(i, j) / w - 1);
      if (change > 1e-9)
        return std::numeric_limits<double>::infinity(); // with other weights the control points tell nothing
      // With equal weights a point of the difference is a weighted mean of these distances, so the
      // largest of them bounds how far the surfaces part at the same parameters.
      most = std::max(most, from->Pole(i, j).Distance(refined->Pole(i, j)));
    }
  return most;
}

/// Each knot that alone changes little.
Handle(Geom_BSplineSurface) DropAtOnce(const Handle(Geom_BSplineSurface) & spline, double tolerance) {
  const Handle(Geom_BSplineSurface) kept = Copy(spline);
  // Goes downwards, since a knot that vanishes shifts the indices of those above it. The first and
  // last knots stay. A knot that counts twice is asked to go to one and then to none, until the
  // kernel refuses.
  for (int knot = kept->NbUKnots() - 1; knot > 1; --knot)
    for (int times = kept->UMultiplicity(knot); times > 0 && kept->RemoveUKnot(knot, times - 1, tolerance); --times)
      ;
  for (int knot = kept->NbVKnots() - 1; knot > 1; --knot)
    for (int times = kept->VMultiplicity(knot); times > 0 && kept->RemoveVKnot(knot, times - 1, tolerance); --times)
      ;
  return kept;
}

// Each step is measured against the surface given, not against the step before, so small changes
// cannot add up unseen: with a tolerance of 0.01, a second change that brings 0.006 to 0.012 is
// turned down.
Handle(Geom_BSplineSurface) DropOneByOne(const Handle(Geom_BSplineSurface) & spline, double tolerance) {
  Handle(Geom_BSplineSurface) kept = Copy(spline);
  for (const bool alongU : {true, false})
    for (int knot = (alongU ? kept->NbUKnots() : kept->NbVKnots()) - 1; knot > 1; --knot)
      for (int times = alongU ? kept->UMultiplicity(knot) : kept->VMultiplicity(knot); times > 0; --times) {
        // Tried on a copy, as a removal that strays too far is simply thrown away with it.
        const Handle(Geom_BSplineSurface) tried = Copy(kept);
        const bool removed =
            alongU ? tried->RemoveUKnot(knot, times - 1, tolerance) : tried->RemoveVKnot(knot, times - 1, tolerance);
        if (!removed || Deviation(spline, tried) > tolerance)
          break;
        kept = tried;
      }
  return kept;
}

} // namespace

/// Mostly what each knot changes doesn't add up.
Handle(Geom_BSplineSurface) VEXDropKnots(const Handle(Geom_BSplineSurface) & spline, double tolerance) {
  return VEXGuard([&] {
    const Handle(Geom_BSplineSurface) kept = DropAtOnce(spline, tolerance);
    // The second way starts from the given surface again, not from what the quick pass left. An
    // infinite deviation, from changed weights, leads there too.
    return Deviation(spline, kept) <= tolerance ? kept : DropOneByOne(spline, tolerance);
  });
}
