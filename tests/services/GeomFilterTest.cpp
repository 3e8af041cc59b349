#include "Model.h"

#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>

#include "VEXKyGeomFilter.h"
#include "VEXKyTopologyServices.h"
#include "VEXMathGridOfPoints.h"
#include "VEXTopCreation.h"

namespace {

class GeomFilter : public Model {
protected:
  VEXHDKJournalList journal;
  VEXTopData data{VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), &journal};

  /// A face on the middle of a surface, whose margins may be hidden.
  VEXBody* FaceInside(bool hidden, double x = 0, bool rational = false) {
    const VEXKnotVector u(3, 0, 2), v(3, 0, 1);
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    std::vector<double> weights(20, 1.0);
    weights[7] = 2;
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        grid(i, j) = {x + 10.0 * i, 10.0 * j, i * j % 5 * 2.0};
    VEXNurbsSurface* surface = factory.CreateNurbsSurface(u, v, rational, grid, rational ? weights.data() : nullptr);
    const VEXSurLimits limits(surface->CreateParam(0.1, 0), surface->CreateParam(0.8, 0.9));
    if (hidden)
      for (const int side : {0, 1, 3})
        surface->SetExtrapolated(side, limits);
    VEXTopSkin skin(&factory, nullptr, surface, limits);
    skin.Run();
    return skin.GetResult();
  }
  static double AreaOf(const VEXBody* body) {
    GProp_GProps area;
    BRepGProp::SurfaceProperties(VEXShape(body), area, 1e-8);
    return area.Mass();
  }
  static void ExpectEnds(const VEXSurface* surface, double uLow, double vLow, double uHigh, double vHigh) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    double u0, v0, u1, v1;
    limits.GetExtremities(u0, v0, u1, v1);
    EXPECT_NEAR(u0, uLow, 1e-9);
    EXPECT_NEAR(v0, vLow, 1e-9);
    EXPECT_NEAR(u1, uHigh, 1e-9);
    EXPECT_NEAR(v1, vHigh, 1e-9);
  }
};

} // namespace

TEST_F(GeomFilter, HiddenMarginsGoAndTheFaceStays) {
  for (const bool rational : {false, true}) {
    VEXBody* body = FaceInside(true, 0, rational);
    const VEXFace* face = All<VEXFace>(body)[0];
    VEXKyGeomFilter filter(&factory, &data);
    EXPECT_TRUE(filter.IsExtrapolated(body, nullptr, nullptr));
    filter.SetBody(body, nullptr);
    ASSERT_EQ(filter.Run(), S_OK);
    VEXBody* filtered = nullptr;
    ASSERT_EQ(filter.GetFilteredBody(filtered), S_OK);
    const auto* surface = dynamic_cast<VEXNurbsSurface*>(GetSurfaceFromBody(filtered));
    ASSERT_TRUE(surface);
    ExpectEnds(surface, 0.1, 0, 0.8, 0.9);
    EXPECT_EQ(surface->IsRational() != 0, rational);
    EXPECT_NEAR(AreaOf(filtered), AreaOf(body), 1e-6 * AreaOf(body));
    EXPECT_FALSE(filter.IsExtrapolated(filtered, nullptr, nullptr));
    EXPECT_TRUE(filter.IsExtrapolated(body, nullptr, nullptr)) << "the source is as it was";
    VEXListPtrVEXGeometry images;
    EXPECT_EQ(filter.GetCorrespondingGeometry(face, images), S_OK);
    ASSERT_EQ(images.Size(), 1);
    EXPECT_EQ(images[1], All<VEXFace>(filtered)[0]);
  }
}

TEST_F(GeomFilter, ATrimmedFaceGetsTheOriginalLimitsWhenAsked) {
  VEXBody* body = FaceInside(true);
  VEXSurface* surface = GetSurfaceFromBody(body);
  VEXTopSkin skin(&factory, nullptr, surface, {surface->CreateParam(0.3, 0.3), surface->CreateParam(0.5, 0.5)});
  skin.Run();
  for (const bool original : {false, true}) {
    VEXKyGeomFilter filter(&factory, nullptr);
    filter.SetBody(skin.GetResult(), nullptr);
    filter.UseOriginalLimits(original);
    ASSERT_EQ(filter.Run(), S_OK);
    VEXBody* filtered = nullptr;
    filter.GetFilteredBody(filtered);
    if (original)
      ExpectEnds(GetSurfaceFromBody(filtered), 0.1, 0, 0.8, 0.9);
    else
      ExpectEnds(GetSurfaceFromBody(filtered), 0.3, 0.3, 0.5, 0.5);
    EXPECT_NEAR(AreaOf(filtered), AreaOf(skin.GetResult()), 1e-6);
  }
}

TEST_F(GeomFilter, OnlyWhatIsExtrapolatedIsListedAndCut) {
  VEXBody* three = factory.CreateBody();
  for (const bool hidden : {true, false, true})
    three->AddDomain(FaceInside(hidden, 100.0 * three->GetNumberOfDomains())->GetDomain(1));
  VEXKyGeomFilter filter(&factory, nullptr);
  VEXListPtrVEXCell cells;
  EXPECT_TRUE(filter.IsExtrapolated(three, nullptr, &cells));
  ASSERT_EQ(cells.Size(), 2);
  EXPECT_EQ(cells[2], three->GetDomain(3)->GetCell(1));
  EXPECT_FALSE(filter.IsExtrapolated(three, three->GetDomain(2)->GetCell(1), nullptr));
  filter.SetBody(three, nullptr);
  ASSERT_EQ(filter.Run(), S_OK);
  VEXBody* filtered = nullptr;
  filter.GetFilteredBody(filtered);
  EXPECT_EQ(All<VEXFace>(filtered).size(), 3u);
  EXPECT_FALSE(filter.IsExtrapolated(filtered, nullptr, nullptr));
  VEXListPtrVEXGeometry images;
  EXPECT_EQ(filter.GetCorrespondingGeometry(cells[1], images), E_FAIL) << "without a journal";
}

TEST_F(GeomFilter, CurvesAreCutBackToo) {
  VEXMathSetOfPoints points(5);
  for (int i = 0; i < 5; ++i)
    points.SetPoint(i, {10.0 * i, i % 2 * 4.0, 0});
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3, 0, 2), 0, points, nullptr);
  const VEXCrvLimits limits(curve->CreateParam(0), curve->CreateParam(0.7));
  VEXCurve* same = curve;
  VEXCrvLimits part = limits;
  short along = 1;
  VEXTopWire wire(&factory, nullptr, 1, &same, &part, &along);
  wire.Run();
  VEXKyGeomFilter filter(&factory, nullptr);
  filter.SetBody(wire.GetResult(), nullptr);
  EXPECT_EQ(filter.Run(), E_FAIL);
  curve->SetExtrapolated(1, limits);
  ASSERT_EQ(filter.Run(), S_OK);
  VEXBody* filtered = nullptr;
  filter.GetFilteredBody(filtered);
  const VEXCurve* made = GetFirstCurve(All<VEXEdge>(filtered)[0]);
  VEXCrvLimits whole;
  made->GetMaxLimits(whole);
  EXPECT_NEAR(whole.GetHigh().GetParam(), 0.7, 1e-9);
  for (const double t : {0.0, 0.3, 0.7})
    EXPECT_LE(made->EvalPoint(made->CreateParam(t)).DistanceTo(curve->EvalPoint(curve->CreateParam(t))), 1e-9);
}

TEST_F(GeomFilter, WhatIsNotTakenGoes) {
  VEXBody* body = FaceInside(true);
  const int before = factory.GetNumberOfObjects();
  {
    VEXKyGeomFilter filter(&factory, nullptr);
    filter.SetBody(body, nullptr);
    filter.Run();
    const int once = factory.GetNumberOfObjects();
    EXPECT_GT(once, before);
    filter.Run();
    EXPECT_EQ(factory.GetNumberOfObjects(), once);
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(GeomFilter, ASurfaceLosesItsMarginsInPlace) {
  for (const bool rational : {false, true}) {
    VEXBody* body = FaceInside(true, 0, rational);
    VEXFace* face = All<VEXFace>(body)[0];
    auto* surface = static_cast<VEXNurbsSurface*>(face->GetSurface());
    const double area = AreaOf(body);
    const VEXMathPoint inside = surface->EvalPoint(surface->CreateParam(0.4, 0.6));
    EXPECT_EQ(DesextrapolateSurface(&factory, face), 1);
    EXPECT_EQ(face->GetSurface(), surface);
    ExpectEnds(surface, 0.1, 0, 0.8, 0.9);
    EXPECT_LE(surface->EvalPoint(surface->CreateParam(0.4, 0.6)).DistanceTo(inside), 1e-9);
    EXPECT_NEAR(AreaOf(body), area, 1e-6 * area);
    EXPECT_TRUE(IsABasicFace(face));
    EXPECT_EQ(DesextrapolateSurface(&factory, face), 0);
  }
  EXPECT_EQ(DesextrapolateSurface(&factory, All<VEXFace>(FaceInside(false))[0]), 0);
  EXPECT_EQ(DesextrapolateSurface(&factory, nullptr), 0);
}

TEST_F(GeomFilter, LosingMarginsLeavesNothingBehindAndNeedsNoFactory) {
  VEXFace* face = All<VEXFace>(FaceInside(true))[0];
  const int before = factory.GetNumberOfObjects();
  EXPECT_EQ(DesextrapolateSurface(nullptr, face), 1);
  ExpectEnds(face->GetSurface(), 0.1, 0, 0.8, 0.9);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(GeomFilter, LosingMarginsKeepsTheShapeWhilePatchesAreEdited) {
  setenv("VEXKyCPManipulationBezier", "1", 1);
  VEXFace* face = All<VEXFace>(FaceInside(true))[0];
  const VEXSurface* surface = face->GetSurface();
  const VEXMathPoint inside = surface->EvalPoint(surface->CreateParam(0.4, 0.6));
  EXPECT_EQ(DesextrapolateSurface(&factory, face), 1);
  unsetenv("VEXKyCPManipulationBezier");
  ExpectEnds(surface, 0.1, 0, 0.8, 0.9);
  EXPECT_LE(surface->EvalPoint(surface->CreateParam(0.4, 0.6)).DistanceTo(inside), 1e-9);
}
