/*
 * Checks who keeps a surface or curve alive when the body that uses it is removed from the
 * factory. Each source makes a body in a different way, GeometryOf takes hold of its geometry, and
 * the body is removed. The geometry must then be outside the factory yet still readable, and must
 * come back for as long as something built by WaysToBuildOn stands on it. The object count of the
 * factory is the measure throughout, so each step has to leave it as it found it.
 */
#include <BRepBuilderAPI_MakeFace.hxx>
#include <gp_Pln.hxx>

#include "TopOperators.h"
#include "VEXCloneManager.h"
#include "VEXHybIntersect.h"
#include "VEXHybProject.h"
#include "VEXKernelBridge.h"
#include "VEXLayDownOperator.h"
#include "VEXTopBlend.h"
#include "VEXTopExtract.h"
#include "VEXTopoFrFOffset.h"

namespace {

/// Geometry is taken from a body that goes, read, and built upon.
class BorrowedGeometry : public TopOperators {
protected:
  VEXBody* square = Square(0);
  // It stands in the plane x = 4 and so crosses the square, which gives the intersection source an
  // edge.
  VEXBody* upright =
      VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(4, 0, 0), gp::DX()), -9, 9, -20, 20).Shape());

  VEXBody *wire = Line({2, 5, 0}, {8, 5, 0}), *beside = Line({2, 5, 9}, {8, 5, 9});

  struct Source {
    const char* name;
    std::function<VEXBody*()> make;
  };
  // The makers are called more than once, and each call has to give a new body. They hold the
  // fixture by pointer and must not outlive it.
  std::vector<Source> GetSources() {
    return {{"clone",
             [this] {
               VEXCloneManager clones(&factory, 1);
               clones.Add(square);
               clones.Run();
               return static_cast<VEXBody*>(clones.ReadImage(square));
             }},
            {"extracted face",
             [this] { return Run(new VEXTopExtractFace(&factory, &data, static_cast<VEXFace*>(All(square, 2)[1]))); }},
            {"extracted edge",
             [this] { return Run(new VEXTopExtractEdge(&factory, &data, static_cast<VEXEdge*>(All(square, 1)[1]))); }},
            {"intersection", [this] { return Run(new VEXHybIntersect(&factory, &data, square, upright)); }},
            {"offset",
             [this] {
               const double by[4] = {5, 5, 5, 5};
               return Run(new VEXTopoFrFOffset(&factory, &data, square, by, 0.001));
             }},
            {"projection", [this] { return Run(VEXCreateTopProject(&factory, &data, wire, square)); }},
            {"wire laid down", [this] { return Run(VEXCreateTopLayDown(&factory, &data, wire, square)); }},
            {"blend", [this] { return Run(VEXCreateTopBlend(&factory, &data, wire, beside, nullptr, nullptr)); }}};
  }
  // Faces come before edges, so the first entry is a surface wherever the body has a face. The
  // handles keep the geometry readable after the body is gone.
  static std::vector<VEXGeometry_var> GeometryOf(const VEXBody* body) {
    std::vector<VEXGeometry_var> all;
    for (VEXCell* face : All(body, 2))
      all.emplace_back(face->GetGeometry());
    for (VEXCell* cell : All(body, 1)) {
      const VEXEdgeCurve* curve = static_cast<VEXEdge*>(cell)->GetCurve();
      all.emplace_back(cell->GetGeometry());
      // An edge curve bundles the curves that describe one edge. They are taken one by one as
      // well, since each may be built upon alone.
      for (VEXCurve* member = curve->GetNext(); member; member = curve->GetNext(member))
        all.emplace_back(member);
    }
    return all;
  }
  /// What may stand on a surface or a curve.
  std::vector<std::function<VEXGeometry*()>> WaysToBuildOn(VEXGeometry* geometry) {
    // Whatever is not a surface is taken for a curve without a check. Limits are read here and
    // copied into the makers, which run after this method has returned.
    if (auto* surface = dynamic_cast<VEXSurface*>(geometry)) {
      VEXSurLimits limits;
      surface->GetLimits(limits);
      return {[=, this] { return Run(VEXCreateTopSkin(&factory, &data, surface, limits)); },
              [=, this] { return factory.CreatePLine(surface, limits.GetLow(), limits.GetHigh()); },
              [=, this] { return factory.CreatePointOnSurface(surface, limits.GetLow()); }};
    }
    auto* curve = dynamic_cast<VEXCurve*>(geometry);
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    // The operator wants pointers to things it may change, while the captured copies are constant
    // inside the lambda, hence the local ones.
    return {[=, this] {
              VEXCurve* one = curve;
              VEXCrvLimits part = limits;
              short along = 1;
              return Run(VEXCreateTopWire(&factory, &data, 1, &one, &part, &along));
            },
            [=, this] { return factory.CreatePointOnCurve(curve, limits.GetLow()); }};
  }
};

} // namespace

TEST_F(BorrowedGeometry, LeavesWithItsLastBodyAndReturnsWithWhatIsBuiltOnIt) {
  for (const Source& source : GetSources())
    for (const int mode : {0, 1}) {
      source.make(); // the operands have all that they make at first need
      // Counted after the first body, which stays in the factory, so that only the second body and
      // what is built later can make a difference.
      const int before = factory.GetNumberOfObjects();
      VEXBody* body = source.make();
      ASSERT_TRUE(body) << source.name;
      const std::vector<VEXGeometry_var> taken = GeometryOf(body);
      ASSERT_FALSE(taken.empty()) << source.name;
      VEXMathBox was, is;
      taken[0]->GetBoundingBox(was);
      factory.Remove(body, mode);
      // The handles in taken still hold the geometry here, so the count shows that holding alone
      // does not keep it in the factory.
      EXPECT_EQ(factory.GetNumberOfObjects(), before) << source.name << mode;
      for (VEXGeometry* geometry : taken) {
        EXPECT_FALSE(geometry->GetContainer()) << source.name;
        for (const auto& build : WaysToBuildOn(geometry)) {
          VEXGeometry* built = build();
          // A wire built on an edge curve brings back the first member, whereas a point on it is
          // no body and brings back the edge curve itself.
          const auto* several = dynamic_cast<VEXEdgeCurve*>(geometry); // a new edge stands on its members
          const VEXGeometry* used = several && dynamic_cast<VEXBody*>(built) ? several->GetNext() : geometry;
          EXPECT_EQ(used->GetContainer(), &factory) << source.name << " " << geometry->IsA();
          // With the last user gone the geometry has to leave again, which also gives the next way
          // of building the same start.
          factory.Remove(built, mode);
          EXPECT_EQ(factory.GetNumberOfObjects(), before) << source.name << " " << geometry->IsA();
        }
      }
      taken[0]->GetBoundingBox(is);
      EXPECT_LE(is.GetLow().DistanceTo(was.GetLow()), 1e-9) << source.name;
    }
}

TEST_F(BorrowedGeometry, ACurveOfItsOwnOutlivesBodiesMadeOnIt) {
  // This line was asked of the factory directly and not made for a body, so removing what stands
  // on it must not take it along.
  VEXCurve* line = factory.CreateLine(VEXMathPoint(0, 0, 0), VEXMathPoint(10, 0, 0));
  for (const auto& build : WaysToBuildOn(line)) {
    factory.Remove(build());
    EXPECT_EQ(line->GetContainer(), &factory);
  }
}
