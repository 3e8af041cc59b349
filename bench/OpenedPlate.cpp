#include "Measure.h"

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>

#include "VEXEventScope.h"
#include "VEXReadBodies.h"
#include "host/modeler/topology/Bodies.h"

namespace {

/// A plate that one tool has pierced 400 times, read from a file; a process of its own checks it first, so the time
/// that passes counts.
void PatternedHoles(benchmark::State& state) {
  const VEXEventScope act;
  const TopoDS_Shape tool = BRepPrimAPI_MakeCylinder(2, 10).Shape();
  TopTools_ListOfShape plate, holes;
  plate.Append(BRepPrimAPI_MakeBox(200, 200, 5).Shape());
  gp_Trsf move;
  for (int i = 0; i < 400; ++i) {
    move.SetTranslation(gp_Vec(5 + 10 * (i % 20), 5 + 10 * (i / 20), -2));
    holes.Append(tool.Moved(move));
  }
  BRepAlgoAPI_Cut cut;
  cut.SetArguments(plate);
  cut.SetTools(holes);
  cut.Build();
  const bodies::File file(cut.Shape());
  const auto open = [&] {
    const VEXEventScope move;
    VEXGeoFactory factory;
    VEXListPtrVEXCell faces;
    VEXReadBodies(&factory, file.name).front()->GetAllCells(faces, 2);
    return faces.Size();
  };
  Demand(open() == 406, "the plate has other faces");
  Compare(
      state, "plate with 400 patterned holes opened, against the check", TimesOther(5), [&](int) { open(); },
      [&](int) { benchmark::DoNotOptimize(BRepCheck_Analyzer(cut.Shape()).IsValid()); }, Clock::Passing);
}
VEX_BENCHMARK(PatternedHoles);

} // namespace
