// Two sheets that all but meet: gap, angle and change of curvature, each written where it is worst, in the units of the
// user; then the same between two curves, where all stand at one place.

#include <string>

#include "VEXDriver.h"
#include "VEXKyConnectCheckerLightOper.h"
#include "VEXKyConnectCheckerLightRep.h"
#include "VEXKyCurveBasedServices.h"

namespace {

/// A sheet on one side of the border x = 0. The other side lies beside it, turned and bent otherwise.
VEXMathGridOfPoints MakePoles(int side) {
  VEXMathGridOfPoints poles(5, 5);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j) {
      const double x = side < 0 ? 20.0 * i - 80 : 20.0 * i, y = 22.0 * j;
      const double lift = side < 0 ? 0 : 0.06 * x * (j - 1) / 4 + 0.15 + 0.35 * std::sin(0.03 * y);
      poles(i, j) = {x, y, 7 * std::cos(0.03 * x) * std::sin(0.035 * y) + lift + (side < 0 ? 0 : 0.0015 * x * x)};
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
                           second = driver.AddCurve({{0.4, -30, 10}, {35, -30, 0}, {80, -30, 20}});
  driver.Look({-0.3, 0.75, -0.6}, {0, 0, 1});
  VEXKyConnectCheckerLightRep ofSheets, ofCurves;
  Check(left, right, VEXKyCCKSurfaces, ofSheets, {});
  Check(first, second, VEXKyCCKCurves, ofCurves, {0, -30, 10});
  driver.Save(folder + "/connection_values.svg");
}
