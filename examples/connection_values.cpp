// Two sheets that all but meet: gap, angle and change of curvature, each written where it is worst, in the units of the
// user; then the same between two curves, where all stand at one place.

#include <string>

#include "VEXDriver.h"
#include "VEXKyConnectCheckerLightOper.h"
#include "VEXKyConnectCheckerLightRep.h"
#include "VEXKyCurveBasedServices.h"

namespace {

/// A sheet on one side of the border x = 0, bent like a roof. The other one lies a little higher, most in the middle;
/// it is steeper at one end and flatter at the other.
VEXMathGridOfPoints MakePoles(int side) {
  constexpr double across[] = {0, 1 / 6.0, 0.5, 5 / 6.0, 1}, squared[] = {0, 0, 1 / 6.0, 2 / 3.0, 1}; // of a parabola
  VEXMathGridOfPoints poles(5, 5);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j) {
      const int row = side < 0 ? 4 - i : i;
      const double x = 80 * across[row], along = j / 4.0;
      const double lift = 0.05 + 0.6 * along * (1 - along) + 0.05 * (1 - along) * x, bend = 30 - 12 * along;
      poles(i, j) = {side * x, 88 * along,
                     7 * std::sin(3 * along) + (side < 0 ? -30 * squared[row] : lift - bend * squared[row])};
    }
  return poles;
}

void Check(const VEXISpecObject_var& one, const VEXISpecObject_var& other, VEXKyCCKLightType type,
           VEXKyConnectCheckerLightRep& labels, VEXMathPoint place) {
  VEXKyConnectCheckerLightOper check(FindBodyInSpec(one), FindBodyInSpec(other));
  check.SetType(type);
  check.Run();
  if (!check.GetExecStatus())
    return; // they are too far apart: all values are 0
  const auto at = [&place](VEXMathPoint* worst) { return worst ? worst : &place; };
  labels.SetType(type);
  labels.SetDisplay(7);
  labels.SetDistance(check.GetDistance(), at(check.GetDistanceMaxLocation()));
  labels.SetAngle(check.GetAngle(), at(check.GetAngleMaxLocation()));
  labels.SetCurvature(100 * check.GetCurvature(), at(check.GetCurvatureMaxLocation()));
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  const VEXISpecObject_var left = driver.AddSurface(MakePoles(-1), 3, 3), right = driver.AddSurface(MakePoles(1), 3, 3);
  const VEXISpecObject_var first = driver.AddCurve({{-80, -40, -15}, {-40, -40, 10}, {0, -40, 0}}),
                           second = driver.AddCurve({{0.1, -40, 0.1}, {30, -40, -10}, {80, -40, -40}});
  driver.Look({-0.3, 0.75, -0.6}, {0, 0, 1});
  VEXKyConnectCheckerLightRep ofSheets, ofCurves;
  Check(left, right, VEXKyCCKSurfaces, ofSheets, {});
  Check(first, second, VEXKyCCKCurves, ofCurves, {0, -40, 0});
  driver.Save(folder + "/connection_values.svg");
}
