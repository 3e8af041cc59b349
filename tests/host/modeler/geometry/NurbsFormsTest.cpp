/*
 * Checks that NURBS curve and surface forms can be split, restricted, reversed and converted back
 * to geometry without changing shape. A fixture builds the sample curve and surface; each test
 * wraps such geometry in a form, edits or splits it, and evaluates the result against the source
 * at matching parameters. Interior samples get a tolerance of 1e-10, while shared ends and pole
 * rows must coincide exactly.
 */
#include <gtest/gtest.h>

#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXFrFNurbsBipar.h"
#include "VEXFrFNurbsMultiForm.h"

namespace {

class NurbsForms : public testing::Test {
protected:
  // Members are built in this order and destroyed in reverse, so the event scope outlives the
  // factory.
  VEXEventScope act;
  VEXGeoFactory factory;
  // Degree 3 with multiplicities 4 + 1 + 2 + 4 = 11 gives 11 - 3 - 1 = 7 poles, the count both
  // helpers below must supply.
  const VEXKnotVector knots{3, {0, 1, 2, 3}, {4, 1, 2, 4}};

  VEXNurbsSurface* Waves(bool rational = false) { // 4 + 3 poles along U, 5 along V
    VEXMathGridOfPoints grid(7, 5);
    std::vector<double> weights;
    for (int i = 0; i < 7; ++i)
      for (int j = 0; j < 5; ++j) {
        grid(i, j) = {10.0 * i, 12.0 * j, 6 * std::sin(i * 1.3 + j)};
        // Weights cycle through 1, 1.2 and 1.4, so the rational surface really differs from the
        // plain one.
        weights.push_back(1 + 0.2 * ((i + j) % 3));
      }
    return factory.CreateNurbsSurface(knots, VEXKnotVector(3, 0, 2), rational, grid, weights.data());
  }
  VEXNurbsCurve* Curve() {
    const VEXMathPoint poles[] = {{0, 0, 0}, {5, 9, 0}, {12, -4, 3}, {20, 5, 8}, {24, 9, 0}, {31, 0, 0}, {40, 1, 2}};
    return factory.CreateNurbsCurve(knots, 0, {7, poles}, nullptr);
  }
  static VEXMathPoint At(VEXCurve* curve, double t) { return curve->EvalPoint(curve->CreateParam(t)); }
  static VEXMathPoint At(VEXSurface* surface, double u, double v) {
    return surface->EvalPoint(surface->CreateParam(u, v));
  }

  /// Deletes what a form was taken apart into.
  template <class Form> struct Parts {
    Form** forms = nullptr;
    int number = 0;
    ~Parts() {
      std::for_each(forms, forms + number, [](Form* form) { delete form; });
      delete[] forms;
    }
  };
};

} // namespace

TEST_F(NurbsForms, CurvesComeApartIntoPartsThatMeet) {
  VEXNurbsCurve* curve = Curve();
  VEXNurbsSurface* surface = Waves();
  // Four (u, v) pairs, kept inside the surface's 0 to 3 by 0 to 1 domain.
  const double uv[] = {0.1, 0.1, 1, 0.9, 2, 0.2, 2.9, 0.8};
  VEXPNurbs* on = factory.CreatePNurbs(VEXKnotVector(VEXKnotVector(3), 3), 0, uv, nullptr, surface);
  for (VEXCurve* whole : {static_cast<VEXCurve*>(curve), static_cast<VEXCurve*>(on)}) {
    const VEXFrFNurbsMultiForm form(nullptr, whole);
    Parts<VEXFrFNurbsMultiForm> parts;
    // For the space curve, 1 is already a knot while 1.7 falls inside a span. Two cuts yield three
    // parts: 0 to 1, 1 to 1.7 and 1.7 to 3.
    const double cuts[] = {1, 1.7};
    parts.number = form.Explode(cuts, 2, parts.forms);
    ASSERT_EQ(parts.number, 3);
    const double bounds[] = {0, 1, 1.7, 3};
    VEXMathPoint before;
    for (int k = 0; k < 3; ++k) {
      VEXCurve* part = parts.forms[k]->ConvertToNurbsCurve(&factory);
      // A curve on a surface must stay one, not turn into a space curve.
      EXPECT_EQ(part->IsAKindOf(whole->IsA()), 1);
      for (int i = 0; i <= 20; ++i) {
        // Parts keep the parameters of the whole, so the same t serves both.
        const double t = bounds[k] + (bounds[k + 1] - bounds[k]) * i / 20;
        EXPECT_LE(At(part, t).DistanceTo(At(whole, t)), 1e-10);
      }
      const VEXMathPoint start = At(part, bounds[k]);
      if (k > 0) {
        EXPECT_EQ(start.DistanceTo(before), 0);
      }
      before = At(part, bounds[k + 1]);
    }
  }
  EXPECT_THROW(VEXFrFNurbsMultiForm(nullptr, factory.CreateLine(VEXMathO, VEXMathI)), VEXError);
}

TEST_F(NurbsForms, RestrictedCurvesAreWrittenBackInPlace) {
  VEXNurbsCurve* curve = Curve();
  VEXFrFNurbsMultiForm form(nullptr, curve);
  // The bounds are passed high first; the limits read back below must still be ordered.
  form.Restrict(2.5, 0.5);
  // Sampled before the write-back, which overwrites this same curve.
  const VEXMathPoint start = At(curve, 0.5), end = At(curve, 2.5);
  form.SetGlobalNurbsCurve(curve);
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  EXPECT_EQ(limits.GetLow().GetParam(), 0.5);
  EXPECT_EQ(limits.GetHigh().GetParam(), 2.5);
  EXPECT_LE(At(curve, 0.5).DistanceTo(start), 1e-10);
  EXPECT_LE(At(curve, 2.5).DistanceTo(end), 1e-10);
  EXPECT_THROW(form.Restrict(0, 2), VEXError); // beyond the end; nothing has changed
  EXPECT_EQ(form.GetKnotVector()->GetKnot(1), 0.5);
}

TEST_F(NurbsForms, SurfacesComeApartIntoPatchesThatShareTheirRows) {
  for (const bool rational : {false, true}) {
    VEXNurbsSurface* surface = Waves(rational);
    const VEXFrFNurbsBipar form(nullptr, surface);
    for (const int direction : {1, 2}) {
      Parts<VEXFrFNurbsBipar> parts;
      // Direction 1 cuts across U at 1, direction 2 across V at 0.5.
      const double cuts[] = {direction == 1 ? 1 : 0.5};
      parts.number = form.Explode(cuts, 1, direction, parts.forms);
      ASSERT_EQ(parts.number, 2);
      VEXNurbsSurface *first = parts.forms[0]->ConvertToNurbsSurface(&factory),
                      *second = parts.forms[1]->ConvertToNurbsSurface();
      VEXSurLimits limits;
      second->GetLimits(limits);
      EXPECT_EQ(direction == 1 ? limits.GetLow().GetU() : limits.GetLow().GetV(), cuts[0]);
      for (int i = 0; i <= 10; ++i) {
        // Samples cover the second patch only: u from 1 to 3 for a U cut, v from 0.5 to 1 for a V
        // cut.
        const double u = direction == 1 ? 1 + 0.2 * i : 0.3 * i, v = direction == 1 ? 0.1 * i : 0.5 + 0.05 * i;
        EXPECT_LE(At(second, u, v).DistanceTo(At(surface, u, v)), 1e-10);
      }
      const int last = direction == 1 ? first->GetKnotVectorU()->GetNumberOfVertices()
                                      : first->GetKnotVectorV()->GetNumberOfVertices();
      const int across = direction == 1 ? first->GetKnotVectorV()->GetNumberOfVertices()
                                        : first->GetKnotVectorU()->GetNumberOfVertices();
      // Pole indices start at 1, so the first patch's last row is compared with the second's row
      // 1.
      for (int k = 1; k <= across; ++k) {
        VEXMathPoint p, q;
        first->GetOneControlPoint(direction == 1 ? last : k, direction == 1 ? k : last, p);
        second->GetOneControlPoint(direction == 1 ? 1 : k, direction == 1 ? k : 1, q);
        EXPECT_EQ(p.DistanceTo(q), 0);
      }
    }
  }
}

TEST_F(NurbsForms, TurnedAndReversedSurfacesKeepTheirShape) {
  VEXNurbsSurface* surface = Waves();
  VEXFrFNurbsBipar form(nullptr, surface);
  form.ExchangeUV();
  form.InvertV();
  VEXNurbsSurface* turned = form.ConvertToNurbsSurface(&factory);
  // After the exchange, V carries the 7 poles that were along U.
  EXPECT_EQ(form.GetKnotVectorV()->GetNumberOfVertices(), 7);
  for (const double u : {0.0, 0.4, 2.2, 3.0})
    for (const double v : {0.0, 0.7, 1.0})
      EXPECT_LE(At(turned, v, 3 - u).DistanceTo(At(surface, u, v)), 1e-10);
}
