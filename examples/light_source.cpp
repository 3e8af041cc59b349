// A body before and after a hand has dragged its light to the other side.

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKyLightSourceCommand.h"
#include "VEXWitness.h"
#include "WavySheet.h"

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  driver.Add(MakeSurface(driver.Factory()));
  driver.Look({-0.3, 0.7, -0.65}, {0, 0, 1});
  VEXWitness owner;
  VEXKyLightSourceCommand* light = nullptr;
  {
    const VEXEventScope act;
    light = new VEXKyLightSourceCommand(&owner);
  }
  driver.Save(folder + "/light_before.svg");
  const auto end = [](double right, double up) { return VEXSpot(450 + 240 * right, 300 - 240 * up); }; // of its arrow
  const VEXMathDirection from = light->GetDirection(1);
  driver.Drag(end(from.x, from.y), end(0.5, -0.3), VEXNoKey, 8);
  driver.Save(folder + "/light_after.svg");
  const VEXEventScope act;
  light->RequestDelayedDestruction();
  return light->GetDirection(1).x > 0.4 ? 0 : 1;
}
