// Two sheets that lie apart, and the blend between their borders. The lines show how it takes over their curvature.

#include "EdgeLines.h"
#include "VEXDriver.h"
#include "VEXKyBlendOper.h"
#include "VEXKyTopologyServices.h"

namespace {

// One side of the blend: the sheet, its border edge as a body of its own, and the parameters at
// that edge's ends.
struct Sheet {
  VEXBody_var body, border;
  VEXCrvParam ends[2];
};

/// 60 long from its border at x, in the direction of the sign.
Sheet MakeSheet(VEXGeoFactory* factory, double x, double height, int sign) {
  // Row 0 is the border and strays up to 3 from x; row 3 lies 60 further out. The search below
  // relies on this.
  VEXMathGridOfPoints poles(4, 5);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 5; ++j)
      poles.SetPoint(
          i, j, {x + sign * (20.0 * i + 3 * std::sin(j * 1.3)), 25.0 * j, height + 9 * std::sin(i * 0.9 + j * 0.5)});
  VEXFace* face = nullptr;
  Sheet sheet{CreateFaceFromSurface(
      factory, factory->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3, 0, 2), 0, poles, nullptr), face)};
  VEXListPtrVEXCell edges;
  sheet.body->GetAllCells(edges, 1);
  VEXEdge *border = nullptr, *made = nullptr;
  // Picks the edge whose centre is closest to x. For x = 50 the centres lie near 50, 80, 80 and
  // 110.
  for (VEXCell* edge : edges) {
    VEXMathPoint centre, nearest;
    edge->GetCentre(centre);
    if (border)
      border->GetCentre(nearest);
    // On the first turn nearest is not filled in yet, and the test of border keeps it from being
    // read.
    if (!border || std::abs(centre.x - x) < std::abs(nearest.x - x))
      border = static_cast<VEXEdge*>(edge);
  }
  sheet.border = CreateEdgeFromCurve(factory, GetRefCurve(border, face->GetSurface()), made);
  VEXCurve* curve = nullptr;
  // Taken from the new edge and not from the sheet's, because the new one is what the blend gets
  // as its support.
  GetLimitsOfEdge(made, curve, sheet.ends[0], sheet.ends[1]);
  return sheet;
}

/// Where a surface is cut across its borders.
void AddLines(VEX3DCustomRep& rep, const VEXBody* body, bool alongU, const VEXGraphicAttributeSet& paint) {
  const VEXSurface* surface = GetSurfaceFromBody(const_cast<VEXBody*>(body));
  VEXSurLimits limits;
  surface->GetLimits(limits);
  for (int line = 0; line <= 8; ++line) {
    std::vector<float> points;
    for (int i = 0; i <= 40; ++i) {
      VEXSurParam at;
      at.SetParam(alongU ? i / 40.0 : line / 8.0, alongU ? line / 8.0 : i / 40.0, limits);
      const VEXMathPoint point = surface->EvalPoint(at);
      for (const double coordinate : {point.x, point.y, point.z})
        points.push_back(static_cast<float>(coordinate));
    }
    // 41 is the number of points from the inner loop and has to change with it.
    rep.AddGP(new VEX3DPolylineGP(points.data(), 41), paint);
  }
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(1000, 600);
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  // The borders face each other at 0 and 50, and the sheets reach away from there, to about -60
  // and 110.
  Sheet sheets[] = {MakeSheet(driver.Factory(), 0, 0, -1), MakeSheet(driver.Factory(), 50, 25, 1)};
  VEXKyBlendOper blend(driver.Factory(), &data);
  auto* lines = new VEX3DCustomRep;
  for (const int i : {0, 1}) {
    driver.Add(sheets[i].body);
    AddLines(*lines, sheets[i].body, true, Paint(90, 90, 90));
    VEXListPtrVEXCell border;
    // The body holds the single edge made in MakeSheet, and the list counts from 1.
    sheets[i].border->GetAllCells(border, 1);
    AddEdge(*lines, static_cast<VEXEdge*>(border[1]), Paint(200, 30, 40, 4));
    blend.UpdateSupport(i, sheets[i].border, sheets[i].ends, sheets[i].body, 0);
  }
  blend.SetBlendType(1);
  if (blend.Compute() != 0 || !blend.GetResult())
    return 1;
  driver.Add(blend.GetResult());
  AddLines(*lines, blend.GetResult(), false, Paint(30, 60, 200));
  driver.View()->AddRep(lines, 1);
  driver.Look({-0.25, 0.6, -0.7}, {0, 0, 1});
  driver.Save(folder + "/blended_surfaces.svg");
  // Not before the picture is saved, as the view still draws them.
  lines->Destroy();
}
