/*
 * Times the colouring of a surface by its mean curvature, first as bare texture coordinates for
 * many vertices and then as a whole edit, from a changed control point to the drawn picture. Both
 * benchmarks share one scale, set by SetLevels, which turns a curvature into a place between 0 and
 * 1 along an image. The first checks these places against curvatures computed one by one, the
 * second checks that the extreme curvature lies near the moved point.
 */
#include "Measure.h"

#include "VEX3DFaceGP.h"
#include "VEXEventScope.h"
#include "VEXI3DGeoVisu.h"
#include "VEXKyCPServices.h"
#include "VEXKySurfCurvMap.h"
#include "VEXKyTopologicalContext.h"
#include "VEXLocalAnalysis.h"
#include "VEXMaterial.h"
#include "VEXSurfacicRep.h"
#include "WavySurface.h"

namespace {

/// The scale of a surface's mean curvature, ten levels spread evenly over the image.
void SetLevels(VEXKySurfCurvMap& map) {
  double levels[10];
  float places[10];
  // Levels go from -0.009 to 0.009 and places from 1/11 to 10/11. In an image of 11 pixels these
  // places are the borders between neighbouring pixels.
  for (int i = 0; i < 10; ++i) {
    levels[i] = 0.002 * i - 0.009;
    places[i] = (static_cast<float>(i) + 1) / 11;
  }
  map.SetCurvatureAnalysisType(VEXKySurfCurvMap::Mean, 0);
  map.ChangeValues(10, levels, places, 0, 0);
}

/// The colours of 40,000 vertices against a plain look at the curvatures there.
void ManyVertices(benchmark::State& state) {
  constexpr int lines = 200, count = lines * lines;
  WavySurface scene;
  VEXSurLimits limits;
  scene.surface->GetLimits(limits);
  const double endU = limits.GetHigh().GetU(), endV = limits.GetHigh().GetV();
  // The points stay at zero, so the check below rests on the parameters in uvs and on the surface.
  std::vector<float> uvs, points(3 * count), places(3 * count);
  for (int i = 0; i < lines; ++i)
    for (int j = 0; j < lines; ++j)
      uvs.insert(uvs.end(), {static_cast<float>(endU * i / (lines - 1)), static_cast<float>(endV * j / (lines - 1))});
  const float up[] = {0, 0, 1};
  VEXKySurfCurvMap map;
  SetLevels(map);
  const auto colour = [&](int) {
    map.ComputeTextureCoordinates(points.data(), count, up, 1, uvs.data(), count, places.data(), scene.surface);
  };
  // The sum is handed to DoNotOptimize at the end, which keeps the compiler from dropping the loop
  // in look.
  double k1, k2, sum = 0;
  const auto look = [&](int) {
    for (std::size_t i = 0; i < uvs.size(); i += 2) {
      VEXLocalAnalysis2D(scene.surface, scene.surface->CreateParam(uvs[i], uvs[i + 1])).GetMinMaxCurvature(k1, k2);
      sum += k1 + k2;
    }
  };
  colour(0);
  // A step of 998 numbers is 499 vertices, and being even it lands on a u each time. Vertex i / 2
  // has its three coordinates from i / 2 * 3 on: i = 998 reads places[1497].
  for (std::size_t i = 0; i < uvs.size(); i += 998) {
    VEXLocalAnalysis2D(scene.surface, scene.surface->CreateParam(uvs[i], uvs[i + 1])).GetMinMaxCurvature(k1, k2);
    // The reverse of the scale: a mean curvature of 0 gives (4.5 + 1) / 11 = 0.5. Values off the
    // scale are clamped, so -0.02 gives 0 and not -0.41.
    const double place = ((-(k1 + k2) / 2 + 0.009) / 0.002 + 1) / 11; // seen from above
    Demand(std::abs(places[i / 2 * 3] - std::clamp(place, 0.0, 1.0)) < 0.01,
           "a vertex has the colour of another curvature");
  }
  Compare(state, "curvature colours of 40 000 vertices; as many curvatures", TimesOther(1.0 / 3), colour, look);
  benchmark::DoNotOptimize(sum);
}
VEX_BENCHMARK(ManyVertices);

/// A control point of a coloured face moves under a hand, from the write-back to the finished drawing.
void MovedPoleInColours(benchmark::State& state) {
  WavySurface scene;
  scene.driver.Look(VEXMathDirection(1, 1, -2), VEXMathDirection(0, 0, 1));
  const auto map = VEXVar<VEXKySurfCurvMap>::Take(new VEXKySurfCurvMap);
  SetLevels(*map);
  // Three bytes for each of the 11 pixels.
  std::vector<unsigned char> pixels(33);
  for (std::size_t i = 0; i < pixels.size(); ++i)
    pixels[i] = static_cast<unsigned char>(7 * i);
  const auto image = VEXVar<VEXPixelImage>::Take(new VEXPixelImage(11, 1, 2, pixels.data(), 2));
  const auto rep = [&scene] { return dynamic_cast<VEXSurfacicRep*>(VEXI3DGeoVisu_var(scene.feature)->GiveRep()); };
  rep()->SetMaterial(VEXMaterial_var::Take(new VEXMaterial(map, image)));
  VEXMathGridOfPoints poles = WavyGrid();
  const auto move = [&](int i) {
    // The height changes on each call, so no step can get by without new geometry.
    poles(70, 70).z = i % 2 ? 300 : 200;
    {
      // The block ends the event before DrawMarked is called, so the drawing comes after the
      // finished change.
      const VEXEventScope event;
      map->ResetMinMaxValues();
      // The knots are copied, as pointers to them are passed while the surface they come from is
      // being modified.
      const VEXKnotVector u = *scene.surface->GetKnotVectorU(), v = *scene.surface->GetKnotVectorV();
      VEXIKyCPServices* services = nullptr;
      VEXCreateKyCPServices(services);
      unsigned char report = 1;
      Demand(SUCCEEDED(VEXIKyCPServices_var::Take(services)->ModifySurface(
                 scene.driver.Factory(), VEXKyTopologicalContext(), scene.body, scene.face, poles, &u, &v, nullptr,
                 &report)),
             "the control points were refused");
    }
    VEXVizViewer::DrawMarked();
  };
  const auto summit = [&] {
    double least, greatest, first[2], second[2];
    VEXMathPoint low, high;
    VEXMathDirection down, up;
    map->LocateMinMax(least, greatest, low, high, down, up, first, second);
    // Either extreme may be the bump, since the sign of the curvature depends on the side from
    // which the surface is seen.
    return high.DistanceTo({700, 700, 0}) < 150 || low.DistanceTo({700, 700, 0}) < 150;
  };
  move(0);
  Demand(summit(), "the bump is not where the surface bends most");
  const auto* face = dynamic_cast<VEX3DFaceGP*>(rep()->GeomFace(0));
  Demand(face && face->GetTexture(), "the face has lost its colours");
  Measure(state, "a control point moved on a face in curvature colours", Milliseconds(16), move);
  state.counters["vertices"] = static_cast<double>(face->GetVertices().size() / 3);
}
VEX_BENCHMARK(MovedPoleInColours);

} // namespace
