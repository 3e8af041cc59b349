// Two sheets that all but meet: gap, angle and change of curvature, each written where it is worst, in the units of the
// user; then the same between two curves, where all stand at one place.

#include <string>

#include "VEXDriver.h"
#include "VEXKyConnectCheckerLightOper.h"
#include "VEXKyConnectCheckerLightRep.h"
#include "VEXKyCurveBasedServices.h"

namespace {

/// A sheet on one side of the border x = 0. Beyond it the other one goes on a little higher, steeper and flatter.
VEXMathGridOfPoints MakePoles(int side) {
  const double lift = side < 0 ? 0 : 0.12, slope = side < 0 ? 0 : 0.03, bend = side < 0 ? 0.0060 : 0.0045;
  VEXMathGridOfPoints poles(5, 5);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j) {
      const double x = 20.0 * i - (side < 0 ? 80 : 0), y = 22.0 * j, along = 0.25 * j;
      poles(i, j) = {x, y, 7 * std::sin(0.035 * y) - bend * x * x + slope * along * x + lift * (1 + along)};
    }
  return poles;
}

void Check(const VEXISpecObject_var& one, const VEXISpecObject_var& other, VEXKyCCKLightType type,
           VEXKyConnectCheckerLightRep& labels, VEXMathPoint place) {
  VEXKyConnectCheckerLightOper check(FindBodyInSpec(one), FindBodyInSpec(other));
  check.SetType(type);
  check.Run();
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
  const VEXISpecObject_var first = driver.AddCurve({{-80, -30, 0}, {-40, -30, 25}, {0, -30, 10}}),
                           second = driver.AddCurve({{0.1, -30, 10.1}, {35, -30, -3}, {80, -30, 20}});
  driver.Look({-0.3, 0.75, -0.6}, {0, 0, 1});
  VEXKyConnectCheckerLightRep ofSheets, ofCurves;
  Check(left, right, VEXKyCCKSurfaces, ofSheets, {});
  Check(first, second, VEXKyCCKCurves, ofCurves, {0, -30, 10});
  driver.Save(folder + "/connection_values.svg");
}
