// A vaulted shell with a hole of five sides, filled first so that the borders are only met, then in line with the
// shell. Gap and angle stand at each border; what only comes from rounding counts as nothing.

#include <cstdio>

#include "EdgeLines.h"
#include "VEX3DAnnotationTextGP.h"
#include "VEXDriver.h"
#include "VEXKyAdvFillOperator.h"
#include "VEXKyBorderOper.h"
#include "VEXKyModelServices.h"
#include "VEXKyPairOfBorders.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopCreation.h"

namespace {

constexpr int NumberOfSides = 5;

// The grid is centred on the origin: with nine poles 18 apart, x and y run from -72 to 72, and i =
// 4 gives 0.
VEXSurface* MakeVault(VEXGeoFactory* factory) {
  constexpr int n = 9;
  VEXMathGridOfPoints poles(n, n);
  for (int i = 0; i < n; ++i)
    for (int j = 0; j < n; ++j) {
      const double x = 18.0 * (i - 4), y = 18.0 * (j - 4);
      poles.SetPoint(i, j, {x, y, 26 * std::cos(x / 20) * std::cos(y / 26)});
    }
  // Nine poles of degree 3 make six spans, hence n - 3.
  return factory->CreateNurbsSurface(VEXKnotVector(3, 0, n - 3), VEXKnotVector(3, 0, n - 3), 0, poles, nullptr);
}

/// The piece of the vault outside one side of the hole.
VEXBody* MakePiece(VEXGeoFactory* factory, VEXSurface* vault, int side) {
  // Corners are placed round the middle of the vault's parameters, not in space. Corner 5 falls on
  // corner 0 again, a full turn on, so the last piece closes the ring. With 0.48 the parameters
  // stay between 0.02 and 0.98.
  const auto at = [&](int corner, double distance) {
    const double angle = 2 * M_PI * corner / NumberOfSides + 0.3;
    return vault->CreateParam(0.5 + distance * std::cos(angle), 0.5 + distance * std::sin(angle));
  };
  // Inner, outer, outer, inner: in this order the four corners go round the piece, and the line
  // from the last to the first is the side of the hole.
  const VEXSurParam corners[] = {at(side, 0.2), at(side, 0.48), at(side + 1, 0.48), at(side + 1, 0.2)};
  VEXPCurve* borders[4];
  for (int i = 0; i < 4; ++i)
    borders[i] = factory->CreatePLine(vault, corners[i], corners[(i + 1) % 4]);
  // The operator is deleted on return, while the body it made goes to the caller.
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, nullptr, vault, 4, borders, nullptr, nullptr));
  skin->Run();
  return skin->GetResult();
}

// The list counts from 1, so this is the first face; the body must have one.
VEXFace* FaceOf(const VEXBody* body) {
  VEXListPtrVEXCell faces;
  body->GetAllCells(faces, 2);
  return static_cast<VEXFace*>(faces[1]);
}

/// The border whose middle is nearest to a point.
VEXEdge* FindBorder(const VEXBody* body, const VEXMathPoint& point) {
  VEXListPtrVEXCell edges;
  body->GetAllCells(edges, 1);
  VEXEdge* nearest = nullptr;
  double least = 0;
  for (VEXCell* edge : edges) {
    VEXMathPoint middle;
    edge->GetCentre(middle);
    // The first edge is taken whatever its distance, and on a tie the earlier one stays. A body
    // without edges gives null.
    if (const double distance = middle.DistanceTo(point); !nearest || distance < least)
      nearest = static_cast<VEXEdge*>(edge), least = distance;
  }
  return nearest;
}

// One point picks the border in both bodies, so it has to lie near the middle of the edge that
// they share.
std::string MeasureBorder(VEXBody* filled, VEXBody* piece, const VEXMathPoint& middle) {
  const auto pair = VEXKyCreatePairOfBorders(FindBorder(filled, middle), FaceOf(filled), FindBorder(piece, middle),
                                             FaceOf(piece), 0.3);
  VEXKyBorderOper border(pair.get());
  double gap = 0, angle = 0;
  // Gap and angle are read only after a run that succeeded; otherwise their zeros would look like
  // a perfect joint.
  if (!border.Run())
    return "not measured";
  border.GetMaxGap(gap);
  border.GetMaxAngle(angle);
  char text[80];
  std::snprintf(text, sizeof text, "%.3f mm, %.2f deg", gap, angle);
  return text;
}

// Takes over the lines and destroys them after saving, so each picture needs a representation of
// its own.
void Draw(VEXDriver& driver, VEX3DRep* lines, const std::string& file) {
  driver.View()->AddRep(lines, 1);
  driver.Look({-0.1, 0.5, -0.8}, {0, 0, 1});
  driver.Save(file);
  lines->Destroy();
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 700);
  VEXKyAdvFillOperator fill(driver.Factory());
  VEXSurface* vault = MakeVault(driver.Factory());
  VEXBody_var pieces[NumberOfSides];
  VEXMathPoint middles[NumberOfSides];
  auto* hole = new VEX3DCustomRep;
  for (int i = 0; i < NumberOfSides; ++i) {
    pieces[i] = MakePiece(driver.Factory(), vault, i);
    driver.Add(pieces[i]);
    // The side of the hole is the border nearest to the middle of the vault.
    VEXEdge_var border = FindBorder(pieces[i], vault->EvalPoint(vault->CreateParam(0.5, 0.5)));
    border->GetCentre(middles[i]);
    AddEdge(*hole, border, Paint(200, 30, 40, 4));
    // The sides go in one after the other round the hole, and the program gives up at the first
    // that does not connect.
    fill.TransformToGeometry(border, pieces[i], middles[i]);
    if (!fill.IsConnexeEdge())
      return 1;
  }
  Draw(driver, hole, folder + "/shell_1_with_hole.svg");
  // Whether the loop is closed can only be asked once all the sides are in. Compute answers 0 on
  // success.
  if (!fill.IsLoopClosed() || !fill.Compute(0))
    return 1;
  EraseBody(fill.GetResultBody()); // the codes of the borders are known from now on
  // The first pair is written out so that its type also serves the braced one after it.
  for (const auto& [code, picture] : {std::pair(1, "shell_2_met"), {4, "shell_3_tangent"}}) {
    for (int i = 0; i < NumberOfSides; ++i)
      fill.SetContinuity(code, i);
    fill.Compute(0);
    // Kept so that this filling can be hidden at the end of the pass; otherwise it would still
    // stand in the next picture.
    const VEXISpecObject_var shown = driver.Add(fill.GetResultBody());
    auto* labels = new VEX3DCustomRep;
    for (int i = 0; i < NumberOfSides; ++i) {
      const std::string text = MeasureBorder(fill.GetResultBody(), pieces[i], middles[i]);
      std::printf("%s, border %d: %s\n", picture, i + 1, text.c_str());
      labels->AddGP(new VEX3DAnnotationTextGP(VEXMathPointf(middles[i]), text.c_str(), VEXMiddleCenter, 0, 1),
                    Paint(0, 0, 0));
    }
    Draw(driver, labels, folder + "/" + picture + ".svg");
    HideSpec(shown);
  }
}
