/*
 * Times the making of a face's complete picture against the kernel's mesher at the same sag. The
 * picture is first checked for its parts, one face and four borders, and for its precision, by
 * measuring from the middle of each triangle to the surface. Only then are both sides timed, each
 * throwing away its former result so that it has to work again.
 */
#include "Measure.h"

#include <BRepMesh_IncrementalMesh.hxx>
#include <BRepTools.hxx>

#include "VEX3DFaceGP.h"
#include "VEXDistanceMin.h"
#include "VEXI3DGeoVisu.h"
#include "VEXKernelBridge.h"
#include "VEXSurfacicRep.h"
#include "WavySurface.h"

namespace {

/// How far the drawn triangles stray from the surface in their middles.
double Deviation(const VEX3DFaceGP& drawn, VEXGeoFactory* factory, VEXSurface* surface) {
  // The start point is a mere placeholder: SetPoint replaces it for each triangle, and the object
  // is made once.
  const std::unique_ptr<VEXDistanceMinPtSur> distance(VEXCreateDistanceMin(factory, VEXMathPoint(), surface));
  const std::vector<float>& xyz = drawn.GetVertices();
  double largest = 0;
  drawn.ForEachTriangle([&](int a, int b, int c) {
    // The corners a, b and c are offsets into the flat list of coordinates, and k = 0, 1, 2 picks
    // x, y or z. The sum is taken in double to keep float rounding out of the measured distance.
    const auto mean = [&](int k) { return (double(xyz[a + k]) + xyz[b + k] + xyz[c + k]) / 3; };
    distance->SetPoint(VEXMathPoint(mean(0), mean(1), mean(2)));
    largest = std::max(largest, distance->GetDistance());
  });
  return largest;
}

/// The whole picture of an untrimmed face, triangles, normals and borders, against the kernel's mesher, which makes the
/// triangles alone.
void UntrimmedFace(benchmark::State& state) {
  WavySurface scene;
  const VEXI3DGeoVisu_var visu(scene.feature);
  VEXMathBox box;
  scene.body->GetBoundingBox(box);
  const double sag = box.GetDiagonal() / 1000, angle = 0.2; // as features are shown
  const auto* rep = dynamic_cast<VEXSurfacicRep*>(visu->GiveRep());
  Demand(rep && rep->GeomNumberOfFaces() == 1 && rep->GeomNumberOfElt(VEXSurfacicRep::FaceBorder) == 4,
         "a face and its four borders are not all there");
  const auto& drawn = dynamic_cast<const VEX3DFaceGP&>(*rep->GeomFace(0));
  Demand(Deviation(drawn, scene.driver.Factory(), scene.surface) <= sag, "the triangles stray from the surface");
  // Read before the timing, whose runs destroy the old picture that drawn refers to.
  const std::size_t points = drawn.GetVertices().size() / 3;
  const TopoDS_Shape face = VEXShape(scene.face);
  Compare(
      state, "display of an untrimmed face", TimesOther(1.0 / 50),
      [&](int) {
        VEXRep* old = visu->GetRep();
        visu->UnreferenceRep();
        benchmark::DoNotOptimize(visu->GiveRep());
        old->Destroy();
      },
      [&](int) {
        // Without this the mesher would find the triangles of the run before, fine enough already,
        // and have nothing to do.
        BRepTools::Clean(face);
        BRepMesh_IncrementalMesh(face, sag, false, angle, false);
      });
  state.counters["points"] = static_cast<double>(points);
}
VEX_BENCHMARK(UntrimmedFace);

} // namespace
