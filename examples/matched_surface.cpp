// A surface beside its neighbour, then drawn onto it: in place, tangent, with the same curvature. Gap and angle are
// written where they are worst.

#include "ControlPointNet.h"
#include "VEXKyCCKLightRep.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyGeometryAnnouncement.h"
#include "VEXKySurfaceMatchingOper.h"

namespace {

// Six rows 14 apart in x and six columns 16 apart in y, on a shared wave. Lift raises the whole
// sheet, and slope raises each further row: with 12 and 4 the last row stands 32 above the wave.
VEXMathGridOfPoints MakePoles(double from, double lift, double slope) {
  VEXMathGridOfPoints poles(6, 6);
  for (int i = 0; i < 6; ++i)
    for (int j = 0; j < 6; ++j) {
      const double x = from + 14 * i, y = 16 * j;
      poles.SetPoint(i, j, {x, y, lift + slope * i + 8 * std::sin(0.04 * x + 0.02) * std::cos(0.05 * y)});
    }
  return poles;
}

// The first face of the feature's body, in a list that counts from 1.
VEXFace* GetFace(const VEXISpecObject_var& feature) {
  VEXListPtrVEXCell faces;
  FindBodyInSpec(feature)->GetAllCells(faces, 2);
  return static_cast<VEXFace*>(faces[1]);
}

/// The border that runs past a place.
VEXEdge* FindBorder(const VEXISpecObject_var& feature, const VEXMathPoint& place) {
  VEXListPtrVEXCell edges;
  FindBodyInSpec(feature)->GetAllCells(edges, 1);
  const auto distance = [&place](VEXCell* edge) {
    VEXMathPoint middle;
    edge->GetCentre(middle);
    return middle.DistanceTo(place);
  };
  // The feature must have at least one border, since the found position is read without asking.
  return static_cast<VEXEdge*>(
      *std::min_element(edges.begin(), edges.end(), [&](VEXCell* a, VEXCell* b) { return distance(a) < distance(b); }));
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(1000, 600);
  // The target covers x from -70 to 0 and the moved surface from 8 to 78, which leaves a gap of 8
  // between them.
  VEXISpecObject_var target = driver.AddSurface(MakePoles(-70, 0, 0), 3, 3),
                     moved = driver.AddSurface(MakePoles(8, 12, 4), 3, 3);
  VEXKySurfaceMatchingOper match(driver.Factory());
  // Both places are halfway along y, which runs from 0 to 80, at the borders that face each other.
  match.SetBoundaryEdge(FindBorder(moved, {8, 40, 12}), GetFace(moved), moved);
  match.SetTargetEdge(FindBorder(target, {0, 40, 0}), GetFace(target), target);
  match.SetDiffusion(1);
  const auto factory = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr)); // shows what has changed

  driver.Look({-0.3, 0.75, -0.6}, {0, 0, 1});
  for (int step = 0; step < 4; ++step) {
    // The first pass only measures the surfaces as they stand. The next three ask for continuity
    // 0, 1 and 2, each starting from the result before.
    if (step > 0) {
      match.SetTransitionContinuity(step - 1);
      match.Run();
      // The operator has changed the geometry of the feature, so this is announced before the
      // picture is taken.
      VEXKyAnnounceGeometry(moved, factory, 0);
    }
    // Each value comes with the place where it was found; only the first two, gap and angle, are
    // written.
    double values[3];
    VEXMathPoint places[3];
    VEXMathDirection normals[3];
    match.GetCCValues(values, places, normals);
    auto* labels = new VEXKyCCKLightRep;
    labels->SetDisplay(3);
    labels->SetDistance(values[0], &places[0]);
    labels->SetAngle(values[1], &places[1]);
    driver.View()->AddRep(labels, 1);
    const char* names[] = {"apart", "in_place", "tangent", "curved"};
    driver.Save(folder + "/match_" + std::to_string(step + 1) + "_" + names[step] + ".svg");
    labels->Destroy();
  }
}
