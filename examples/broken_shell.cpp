// A shell of three faces and a wire that stops short on it. The wire goes on to the border, and the shell falls apart.

#include "EdgeLines.h"
#include "VEXCloneManager.h"
#include "VEXDriver.h"
#include "VEXHybAssemble.h"
#include "VEXHybProject.h"
#include "VEXKyGlobalBreakOper.h"
#include "VEXKyTopologyServices.h"

namespace {

constexpr int NumberOfFaces = 3;
// Width is that of one face, so the shell measures 120 by 90.
constexpr double Width = 40, Depth = 90;

// Depends on the place alone, so neighbours agree where they meet. The second term is 0 at both
// ends of y and 10.125 in the middle.
double HeightAt(double x, double y) { return 10 * std::sin(x / 25) + y * (Depth - y) / 200; }

/// Faces side by side that share their borders.
VEXBody* MakeShell(VEXGeoFactory* factory) {
  VEXListPtrVEXBody faces;
  for (int k = 0; k < NumberOfFaces; ++k) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        // The last row of one face and the first of the next coincide: k = 0, i = 3 and k = 1, i =
        // 0 both give x = 40. Without that the faces could not be joined there.
        const double x = Width * (k + i / 3.0), y = Depth * j / 3;
        poles.SetPoint(i, j, {x, y, HeightAt(x, y)});
      }
    VEXFace* face = nullptr;
    faces.Append(CreateFaceFromSurface(
        factory, factory->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr), face));
  }
  const std::unique_ptr<VEXHybAssemble> joining(VEXCreateTopAssemble(factory, nullptr, faces));
  joining->Run();
  return joining->GetResult();
}

/// On the shell, from its left border into the third face, where it stops.
VEXBody* MakeWire(VEXGeoFactory* factory, VEXBody* shell) {
  // The poles have x = -5, 30, 65 and 100: the curve starts outside the shell and ends within the
  // third face, which runs from 80 to 120. At 50 it is well above the shell, which stays below 21,
  // so it can be projected straight down.
  VEXMathSetOfPoints poles(4);
  for (int i = 0; i < 4; ++i)
    poles.SetPoint(i, {35.0 * i - 5, i % 2 ? 60.0 : 30.0, 50});
  VEXEdge* edge = nullptr;
  VEXBody* above = CreateEdgeFromCurve(factory, factory->CreateNurbsCurve(VEXKnotVector(3), 0, poles, nullptr), edge);
  const VEXMathDirection down(0, 0, -1);
  const std::unique_ptr<VEXHybProject> projection(VEXCreateTopProject(factory, nullptr, above, shell, &down));
  projection->Run();
  return projection->GetResult();
}

VEXListPtrVEXBody ListOf(VEXBody* body) {
  VEXListPtrVEXBody list;
  list.Append(body);
  return list;
}

// Gives back a moved copy, which is looked up by the body it was made from; that works after Run.
VEXBody* Move(VEXGeoFactory* factory, VEXBody* body, const VEXMathVector& by) {
  VEXTransfoManager copies(VEXMathTransformation(by), factory, 1);
  copies.Add(body);
  copies.Run();
  return static_cast<VEXBody*>(copies.ReadImage(body));
}

void AddEdges(VEX3DCustomRep& rep, const VEXBody* body, const VEXGraphicAttributeSet& paint) {
  VEXListPtrVEXCell edges;
  body->GetAllCells(edges, 1);
  for (const VEXCell* edge : edges)
    AddEdge(rep, static_cast<const VEXEdge*>(edge), paint);
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(1100, 600);
  VEXGeoFactory* factory = driver.Factory();
  VEXBody *shell = MakeShell(factory), *wire = MakeWire(factory, shell);

  // Declared before data, which keeps its address, so that it is destroyed later.
  VEXHDKJournalList journal;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), &journal);
  const std::unique_ptr<VEXKyGlobalBreakOper> breaking(VEXCreateTopKyGlobalBreakOp(factory, &data));
  breaking->SetElementsToBreak(ListOf(shell));
  breaking->SetCuttingElements(ListOf(wire));
  // The wire ends at x = 100, inside a face. It has to be led on to the border to cut that face in
  // two.
  breaking->SetExtrapolationMode(1);
  breaking->Run();
  VEXListPtrVEXBody pieces;
  breaking->GetResult(1, pieces);

  auto* lines = new VEX3DCustomRep;
  driver.Add(shell);
  AddEdges(*lines, shell, Paint(60, 60, 60, 2));
  AddEdges(*lines, wire, Paint(200, 30, 40, 5));
  const VEXGraphicAttributeSet colours[] = {Paint(30, 60, 200, 3), Paint(20, 130, 60, 3)};
  for (int i = 1; i <= pieces.Size(); ++i) {
    // 150 clears the shell, which is 120 wide. The first piece goes 12 one way and the second 12
    // the other, so they move 24 apart.
    VEXBody* beside = Move(factory, pieces[i], {150, i == 1 ? -12.0 : 12.0, 0});
    driver.Add(beside);
    // Piece 1 takes colour 1, green, and piece 2 colour 0, blue.
    AddEdges(*lines, beside, colours[i % 2]);
  }
  driver.View()->AddRep(lines, 1);
  driver.Look({-0.15, 0.6, -0.8}, {0, 0, 1});
  driver.Save(folder + "/broken_shell.svg");
  lines->Destroy();
}
