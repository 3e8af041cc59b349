/*
 * Times the cutting of a sheet by a plane and compares it with Open CASCADE's splitter on the same
 * shapes. Sheet samples a height function into one or more faces and sews them into a single body,
 * which CutByAPlane then cuts both ways. The two benchmarks differ in where the work lies: one has
 * many simple faces, the other a single face with many waves. Input is built once, and both
 * cutters must leave it unchanged, because each run starts from it again.
 */
#include "Measure.h"

#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS_Face.hxx>
#include <gp_Pln.hxx>

#include <cmath>
#include <functional>
#include <memory>

#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXKyGlobalBreakOper.h"

namespace {

using Height = std::function<double(double x, double y)>;

/// A sheet of 500 by 500 from so many faces along each side, joined, with so many control points each.
VEXBody* Sheet(VEXGeoFactory& factory, int faces, int points, const Height& height) {
  constexpr double size = 500;
  const double width = size / faces;
  BRepBuilderAPI_Sewing sewing(1e-3);
  for (int row = 0; row < faces; ++row)
    for (int column = 0; column < faces; ++column) {
      VEXMathGridOfPoints net(points, points);
      for (int i = 0; i < points; ++i)
        for (int j = 0; j < points; ++j) {
          // The last points of one face have the same x or y as the first of the next, and the
          // height depends on these alone, so the borders meet and can be sewn. Ten faces are 50
          // wide each, with 7 points 8.33 apart.
          const double x = width * (row + i / (points - 1.0)), y = width * (column + j / (points - 1.0));
          net(i, j) = {x, y, height(x, y)};
        }
      const VEXNurbsSurface* surface =
          factory.CreateNurbsSurface({3, 0, points - 3}, {3, 0, points - 3}, 0, net, nullptr);
      sewing.Add(BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 1e-7).Face());
    }
  sewing.Perform();
  return VEXBodyOf(&factory, sewing.SewedShape());
}

/// Against the kernel's splitter on the whole shell.
void CutByAPlane(benchmark::State& state, const char* path, int faces, int points, const Height& height) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  const auto levels = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXListPtrVEXBody sheets, planes;
  sheets.Append(Sheet(factory, faces, points, height));
  // With faces 50 wide, x = 115 lies inside the third row and not on a joint, so whole faces are
  // cut. The plane reaches 900 each way, well past the sheet's 500.
  const TopoDS_Shape plane = BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(115, 0, 0), gp::DX()), -900, 900, -900, 900).Shape();
  planes.Append(VEXBodyOf(&factory, plane));
  const auto cut = [&] {
    const VEXEventScope move;
    VEXHDKJournalList journal;
    VEXTopData data(levels, &journal);
    const std::unique_ptr<VEXKyGlobalBreakOper> oper(VEXCreateTopKyGlobalBreakOp(&factory, &data));
    oper->SetElementsToBreak(sheets);
    oper->SetCuttingElements(planes);
    oper->Run();
    VEXListPtrVEXBody pieces;
    oper->GetResult(1, pieces);
    // The pieces are removed from the factory after each run, so it doesn't grow. The list still
    // has its length afterwards.
    for (VEXBody* piece : pieces)
      factory.Remove(piece, 1);
    return pieces.Size();
  };
  const TopoDS_Shape shell = VEXShape(sheets[1]);
  const auto split = [&] {
    BRepAlgoAPI_Splitter splitter;
    TopTools_ListOfShape arguments, tools;
    arguments.Append(shell);
    tools.Append(plane);
    splitter.SetArguments(arguments);
    splitter.SetTools(tools);
    // Keeps the splitter from changing its arguments, which the next run uses again.
    splitter.SetNonDestructive(true);
    splitter.Build();
    int made = 0;
    // The splitter's result holds the parts of the arguments but not the tools, so only faces of
    // the sheet are counted.
    for (TopExp_Explorer face(splitter.Shape(), TopAbs_FACE); face.More(); face.Next())
      ++made;
    return made;
  };
  Demand(cut() == 2, "the sheet isn't cut into two");
  // A cut face becomes at least two, so more faces than before must come out: over 100 for the
  // shell, over 1 for the single face.
  Demand(split() > faces * faces, "the kernel doesn't cut it");
  Compare(
      state, path, TimesOther(5), [&](int) { cut(); }, [&](int) { split(); });
}

void JoinedFaces(benchmark::State& state) {
  CutByAPlane(state, "shell of 10 by 10 faces cut by a plane, against the splitter", 10, 7,
              [](double x, double y) { return 25 * std::sin(0.02 * x) * std::cos(0.017 * y); });
}
VEX_BENCHMARK(JoinedFaces);

void FinelyWavedFace(benchmark::State& state) {
  // Height is a function of x and y, so dividing by the step gives back the number of the control
  // point: neighbours are 1.3 radians apart one way and 1.1 the other, which makes a wave about
  // every five or six points.
  constexpr double step = 500.0 / 99; // from one control point to the next
  CutByAPlane(state, "finely waved face cut by a plane, against the splitter", 1, 100,
              [](double x, double y) { return 25 * std::sin(1.3 * x / step) * std::cos(1.1 * y / step); });
}
VEX_BENCHMARK(FinelyWavedFace);

} // namespace
