// A wire on a face, before and after its ends went on: its own part stays on the face.

#include "EdgeLines.h"
#include "VEXDriver.h"
#include "VEXKyExtendCurveOp.h"
#include "VEXKyTopologyServices.h"
#include "WavySheet.h"

namespace {

VEXBody* MakeWire(VEXGeoFactory* factory, VEXSurface* surface) {
  // Four pairs of u and v, the poles of one cubic span. The curve is made in the surface's
  // parameters, which is why it lies on the surface.
  const double uv[] = {0.25, 0.3, 0.4, 0.8, 0.6, 0.1, 0.8, 0.6};
  VEXEdge* edge = nullptr;
  return CreateEdgeFromCurve(factory, factory->CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, surface), edge);
}

// The lengths must be set before Run, and the result fetched before the operator is removed. The
// longer wire is a body of its own to the caller.
VEXBody* Lengthen(VEXGeoFactory* factory, VEXBody* wire, double atStart, double atEnd) {
  VEXTopData data;
  VEXKyExtendCurveOp* extension = nullptr;
  VEXCreateTopKyExtendCurveOp(factory, &data, wire, nullptr, 0, extension);
  extension->SetStartLength(atStart);
  extension->SetEndLength(atEnd);
  extension->Run();
  VEXBody* longer = extension->GetResult();
  Remove(extension);
  return longer;
}

/// What lies on the face is blue, what has left it red.
void Save(VEXDriver& driver, VEXBody* wire, const std::string& file) {
  auto* lines = new VEX3DCustomRep;
  VEXListPtrVEXCell edges;
  wire->GetAllCells(edges, 1);
  for (VEXCell* cell : edges) {
    auto* edge = static_cast<VEXEdge*>(cell);
    // A curve held in the parameters of a surface lies on that surface. For an edge with another
    // kind of curve the cast gives null, and it is painted red.
    const bool isOnFace = dynamic_cast<VEXPCurve*>(GetFirstCurve(edge));
    AddEdge(*lines, edge, isOnFace ? Paint(30, 60, 200, 4) : Paint(200, 30, 40, 4));
  }
  driver.View()->AddRep(lines, 1);
  driver.View()->Draw();
  driver.Save(file);
  // Taken out of the view before it is destroyed, so the second picture does not show the first
  // one's lines.
  driver.View()->RemoveRep(lines);
  lines->Destroy();
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXSurface* surface = MakeSurface(driver.Factory());
  driver.Add(surface);
  driver.Look({-0.35, 0.6, -0.7}, {0, 0, 1});
  VEXBody* wire = MakeWire(driver.Factory(), surface);
  Save(driver, wire, folder + "/wire_on_face.svg");
  Save(driver, Lengthen(driver.Factory(), wire, 25, 40), folder + "/longer_wire.svg");
}
