// Three sheets lie under the mouse: a circle of texts asks which of them was meant, and shows one alone while the mouse
// is on its text.

#include <memory>
#include <string>

#include "VEXDriver.h"
#include "VEXFeatureTypes.h"
#include "VEXKyCircleTextMenu.h"
#include "VEXKyModelServices.h"
#include "VEXPartContainer.h"
#include "VEXTopCreation.h"
#include "VEXViewer.h"

namespace {

/// A flat sheet with a name in the tree, by which people know it.
VEXISpecObject_var AddSheet(VEXDriver& driver, const char* name, double height) {
  VEXMathGridOfPoints poles(2, 2);
  for (int k = 0; k < 4; ++k)
    poles.SetPoint(k / 2, k % 2, VEXMathPoint(k / 2 ? 60 : -60, k % 2 ? 50 : -50, height));
  VEXSurface* surface = driver.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr);
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXTopData data;
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(driver.Factory(), &data, surface, limits));
  skin->Run();
  const VEXSpecObject_var sheet = driver.Document()->GetPartContainer()->Create(VEXFeatureTypes::Datum(), name);
  sheet->SetBody(skin->GetResult());
  return VEXISpecObject_var(sheet);
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  const auto candidates = VEXSO_var::Take(new VEXSO);
  int height = 0;
  for (const char* name : {"Lower sheet", "Middle sheet", "Upper sheet"})
    candidates->AddElement(VEXPathElement_var::Take(BuildPathFromSpec(AddSheet(driver, name, height += 20))));
  driver.Look({-0.3, 0.8, -0.5}, {0, 0, 1});
  const auto menu = VEXVar<VEXKyCircleTextMenu>::Take(new VEXKyCircleTextMenu("Candidates"));
  menu->SetPositionAndSupports({0, 0, 60}, candidates);
  menu->AddExplicitButton("Another one...");
  menu->ShowMenu();
  driver.Save(folder + "/which_candidate_1_asked.svg");
  for (const VEXDrawnItem& item : driver.View()->GetCore()->GetDrawnItems())
    if (item.text == "Middle sheet/Part") {
      driver.Move({item.pixels[0].x + 3, item.pixels[0].y});
      break;
    }
  driver.Save(folder + "/which_candidate_2_shown_alone.svg");
  menu->CleanUpDependencies();
}
