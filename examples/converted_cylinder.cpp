// A cylinder becomes a spline before it is edited: as exact as the part, then within a tolerance, then of a low order,
// which takes more segments. Lines show these, tags the continuity that is kept at the borders, and the panel tells the
// greatest deviation.

#include "VEXDriver.h"
#include "VEXGeoFactory.h"
#include "VEXKyApproxManager.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXWitness.h"

namespace {

/// Half of one: a line turned about an axis.
VEXBody* AddCylinder(VEXDriver& driver) {
  VEXGeoFactory* factory = driver.Factory();
  const VEXMathPoint ends[] = {{0, 40, 0}, {120, 40, 0}};
  VEXCurve* line = factory->CreateNurbsCurve(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, ends), nullptr);
  const VEXMathLine axis(VEXMathO, VEXMathDirection(1, 0, 0));
  return FindBodyInSpec(driver.Add(factory->CreateRevolution(line, axis, M_PI)));
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(1000, 650);
  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetToleranceDevValue(5, 1);
  settings->SetSingleSegmentMode(0, 1);
  VEXListPtrVEXBody bodies;
  bodies.Append(AddCylinder(driver));
  driver.Look({-0.45, 0.6, -0.65}, {0, 0, 1});

  VEXWitness command;
  auto* manager = new VEXKyApproxManager(&command, 1, nullptr);
  manager->SetElementsToConvert(bodies, {});
  manager->Run();
  manager->SetPanelVisibility(VEXDlgShow);
  driver.Push("PushMORE");
  driver.Push("InformationCheck");
  driver.Save(folder + "/converted_cylinder_1_open.svg");

  driver.Push("TolerCheck");
  driver.Type("TolerSpinner", "0.5");
  driver.Save(folder + "/converted_cylinder_2_tolerance.svg");

  driver.Push("OrdersCheck");
  driver.Type("OrderUSpinner", "4");
  driver.Type("OrderVSpinner", "4");
  driver.Save(folder + "/converted_cylinder_3_orders.svg");
  manager->RequestDelayedDestruction();
}
