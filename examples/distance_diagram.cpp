// How far a curve is from its neighbour: an analysis that follows both, with a comb between them and a diagram, whose
// cursor leads a mark along the comb. Before and after a control point has been moved.

#include <string>

#include "CurveDistance.h"
#include "VEXDriver.h"
#include "VEXIGeometricalElement.h"
#include "VEXKy2DDiagram.h"
#include "VEXPartContainer.h"

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(800, 500);
  const VEXISpecObject_var curve = driver.AddCurve({{0, 0, 0}, {40, 30, 0}, {80, -10, 0}, {120, 20, 0}});
  const VEXISpecObject_var other = driver.AddCurve({{0, 40, 0}, {40, 55, 0}, {80, 30, 0}, {120, 50, 0}});
  driver.Look({0, 0, -1}, {0, 1, 0});
  driver.Scale(0.22); // with room for the labels
  driver.Centre({60, 30, 0});

  const VEXISpecObject_var feature(driver.Document()->GetPartContainer()->Create(CurveDistance::type, "Distance"));
  const VEXVar<CurveDistance> analysis = feature;
  analysis->Begin(driver.Editor(), curve, other);
  VEXIKyDynDistance_var distance = feature;
  auto* owner = new VEXCommand;
  auto* diagram = new VEXKyDynDist2DDiagram(owner, distance);
  analysis->ShowIn(diagram);

  auto* window = dynamic_cast<VEXKy2DDiagram*>(diagram->GetCommandList().front());
  window->UserMoveCursor(65);
  driver.Save(folder + "/distance_diagram_1_before.svg");
  VEXVar<VEXNurbsCurve>(other)->SetOneControlPoint(3, {80, 75, 0});
  VEXIGeometricalElement_var(other)->GeometryChanged();
  window->UserMoveCursor(65);
  driver.Save(folder + "/distance_diagram_2_after.svg");
  analysis->ShowIn(nullptr);
  owner->RequestDelayedDestruction();
}
