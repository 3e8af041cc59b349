// A surface with its control points, its patches and the comb of its curvature along a line, from two sides, whole and
// near by: words and arrows keep their size.

#include <algorithm>
#include <string>

#include "VEX3DCustomRep.h"
#include "VEXDriver.h"
#include "VEXKy3DCombGP.h"
#include "VEXKyControlPointsRep.h"
#include "VEXKyMultiPatchSurfaceRep.h"
#include "VEXLocalAnalysis.h"
#include "VEXPqxSettings.h"
#include "WavySheet.h"

namespace {

/// How the surface bends along a line of constant v. The teeth stand outside of the bend.
VEX3DCustomRep* MakeComb(VEXSurface* surface, double v) {
  constexpr int teeth = 81;
  VEXMathSetOfPointsND feet(3), tips(3);
  VEXMathSetOfLongs signs;
  double least = VEXMathInfinite, greatest = -VEXMathInfinite, before = 0;
  for (int i = 0; i < teeth; ++i) {
    const VEXSurParam at = surface->CreateParam(i / (teeth - 1.0), v);
    const double bend = VEXLocalAnalysis2D(surface, at).GetNormalCurvature(1, 0);
    VEXMathDirection normal;
    surface->EvalNormal(at, normal);
    const VEXMathPoint foot = surface->EvalPoint(at);
    feet.AddPoint(foot);
    tips.AddPoint(foot - normal * bend);
    signs.AddLong(bend * before < 0 ? 0 : bend < 0 ? -1 : 1); // 0: it turns here
    least = std::min(least, bend);
    greatest = std::max(greatest, bend);
    before = bend;
  }
  VEXMathBox box;
  surface->GetBoundingBox(box);
  auto* comb = new VEXKy3DCombGP("Min", "Max", "min", "max", "inflection");
  comb->Set(&feet, &tips, box, least, greatest, static_cast<const unsigned*>(nullptr));
  comb->SetSigns(&signs);
  comb->SetReferenceMaxValue(std::max(greatest, -least));
  comb->SetResolution(1e-6);
  comb->SetState(VEXKyCombTeeth | VEXKyCombEnvelope | VEXKyCombAutomaticScale | VEXKyCombCurvatures |
                     VEXKyCombGlobalExtremes | VEXKyCombInflections,
                 1);
  comb->ComputeValuesAndText();
  auto* rep = new VEX3DCustomRep;
  rep->AddGP(comb, VEXGraphicAttributeSet());
  return rep;
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXPqxSettings::SetCurrentUnit("LENGTH", "cm"); // which the comb's labels follow
  VEXNurbsSurface* surface = MakeSurface(driver.Factory());
  driver.Add(surface);
  constexpr double line = 0.75;        // the comb's
  constexpr int patchesInWords = 0x44; // outside the borders
  VEXRep* const displays[] = {new VEXKyControlPointsRep(surface, VEXSymbolFullCircle, 0),
                              new VEXKyMultiPatchSurfaceRep(surface, patchesInWords), MakeComb(surface, line)};
  for (VEXRep* display : displays)
    driver.View()->AddRep(display, 1);
  const struct {
    const char* name;
    VEXMathDirection sight;
  } sides[] = {{"front", {-0.35, 0.6, -0.7}}, {"back", {0.6, -0.7, -0.4}}};
  for (const auto& side : sides) {
    driver.Look(side.sight, {0, 0, 1});
    driver.Save(folder + "/surface_from_" + side.name + ".svg");
    driver.Centre(surface->EvalPoint(surface->CreateParam(0.4, line)));
    driver.Scale(0.1);
    driver.Save(folder + "/surface_from_" + side.name + "_near.svg");
  }
  for (VEXRep* display : displays)
    display->Destroy();
}
