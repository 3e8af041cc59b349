// A point is dragged over the faces of a body: it goes on over each edge and never leaves the body.

#include <cmath>

#include "VEX3DCustomRep.h"
#include "VEX3DPolylineGP.h"
#include "VEXDriver.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyIsoParamPointTranslator.h"
#include "VEXKyModelServices.h"
#include "VEXPalette.h"
#include "VEXViewer.h"
#include "VEXWitness.h"

namespace {

/// A roof of strips that share their long edges.
VEXBody* BuildRoof(VEXDriver& driver) {
  constexpr int strips = 5;
  // Neighbouring strips get their common corners from the same formula, so these agree exactly and
  // the strips can be joined. The heights for i from 0 to 2 are 0, about 17.6 and about 28.5.
  const auto ridge = [](int i) { return VEXMathPoint(40 * i, 0, 30 * std::sin(i * M_PI / strips)); };
  VEXTopData data;
  VEXListPtrVEXBody parts;
  for (int i = 0; i < strips; ++i) {
    VEXMathGridOfPoints poles(2, 2);
    // k / 2 chooses the near or far ridge point and k % 2 the side, at y 0 or 100. For the first
    // strip k = 3 gives (40, 100, 17.6).
    for (int k = 0; k < 4; ++k)
      poles.SetPoint(k / 2, k % 2, ridge(i + k / 2) + VEXMathVector(0, 100 * (k % 2), 0));
    parts.Append(FindBodyInSpec(driver.AddSurface(poles)));
  }
  VEXBody* roof = nullptr;
  GetAssembledBody(driver.Factory(), &data, parts, roof, 1, 0);
  return roof;
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXWitness owner;
  VEXBody* roof = BuildRoof(driver);
  driver.Look({0.35, 0.6, -0.7}, {0, 0, 1});

  auto* point = new VEXKyIsoParamPointTranslator(&owner, roof);
  VEXListPtrVEXCell faces;
  roof->GetAllCells(faces, 2);
  point->SetGeometry(faces[1], nullptr, 1);
  point->Set(static_cast<VEXFace*>(faces[1])->GetSurface()->CreateParam(0.5, 0.5), nullptr, nullptr, 0, 1);

  // The way that it leaves behind
  std::vector<VEXMathPointf> way{VEXMathPointf(point->GetPosition())};
  // Adds a position only when the translator tells of a change. The start is already in the list,
  // so it is never empty when the line is drawn.
  owner.Then([&](VEXCommand*, VEXNotification* told) {
    if (told->IsAKindOf(VEXKyPointTranslatorModification::ClassName()))
      way.emplace_back(point->GetPosition());
  });
  driver.Save(folder + "/point_over_faces_1_taken.svg");
  // The pointer has to be on the point before the button goes down, to take hold of it.
  driver.Move(point->GetPosition());
  driver.Down();
  // In the middle of the fourth strip, at x 140. The height follows the sine, about 24.3, while
  // the flat strip is at about 23.1 there, so the target lies slightly above the roof.
  const VEXMathPoint target(140, 70, 30 * std::sin(3.5 * M_PI / 5));
  const VEXMathPoint start = point->GetPosition();
  for (int i = 1; i <= 40; ++i)
    driver.Move(start + (target - start) * (i / 40.0));
  auto* trace = new VEX3DCustomRep;
  VEXGraphicAttributeSet look;
  look.SetColor(VEXPalette::Highlight);
  look.SetThickness(3);
  // The points are read as one run of floats, so VEXMathPointf must hold its three coordinates and
  // nothing else. The count is in points, not floats.
  trace->AddGP(new VEX3DPolylineGP(&way[0].x, static_cast<int>(way.size())), look);
  driver.View()->AddRep(trace, 1);
  driver.View()->Draw();
  driver.Save(folder + "/point_over_faces_2_on_its_way.svg");
  driver.Up();
  trace->Destroy();
}
