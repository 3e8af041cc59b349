// A click on a face with holes: the lines of constant parameter through that point, in both directions.

#include "EdgeLines.h"
#include "VEX3DMarkerGP.h"
#include "VEXDriver.h"
#include "VEXKyIsoparamCurveOper.h"
#include "VEXKyModelServices.h"
#include "WavySheet.h"

namespace {

// The data is declared before the operator that holds its address, so it is destroyed after it.
// The operator goes on return, and the body passes to the caller.
VEXBody* MakeLine(VEXGeoFactory* factory, VEXBody* support, const VEXMathPoint& point, bool isTransverse) {
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  const std::unique_ptr<VEXKyIsoparamCurveOper> line(VEXCreateKyIsoparamCurveOper(factory, &data));
  line->SetSupport(support);
  line->SetPoint(point);
  line->SetDirection(VEXMathI);
  // The two calls differ only in this: the direction stays the same, and the transverse mode asks
  // for the other family of lines.
  line->SetTransverseMode(isTransverse);
  line->Run();
  return line->GetResult();
}

// Draws each edge of the wire, as a line that crosses holes can come in several pieces.
void AddWire(VEX3DCustomRep& rep, const VEXBody* wire, const VEXGraphicAttributeSet& paint) {
  VEXListPtrVEXCell edges;
  wire->GetAllCells(edges, 1);
  for (VEXCell* edge : edges)
    AddEdge(rep, static_cast<VEXEdge*>(edge), paint);
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXSurface* surface = MakeSurface(driver.Factory());
  driver.Add(MakeHoledFace(driver.Factory(), surface));
  driver.Look({-0.35, 0.6, -0.7}, {0, 0, 1});

  // Evaluated on the surface itself, so the click, both lines and the marker share one point that
  // lies on it.
  const VEXMathPoint spot = surface->EvalPoint(surface->CreateParam(0.3, 0.62));
  driver.Click(spot);
  VEXCell_var face;
  VEXBody_var body;
  // The support is the body that the click has selected, so the click must come first.
  GetBodyAndCellFromPath(driver.Editor()->GetCSO()->GetElement(1), face, body);

  auto* lines = new VEX3DCustomRep;
  AddWire(*lines, MakeLine(driver.Factory(), body, spot, false), Paint(200, 30, 40, 4));
  AddWire(*lines, MakeLine(driver.Factory(), body, spot, true), Paint(30, 60, 200, 4));
  const float place[] = {static_cast<float>(spot.x), static_cast<float>(spot.y), static_cast<float>(spot.z)};
  lines->AddGP(new VEX3DMarkerGP(place, 1, VEXSymbolFullCircle), Paint(20, 20, 20));
  driver.View()->AddRep(lines, 1);
  driver.Save(folder + "/isoparametric_lines.svg");
  lines->Destroy();
}
