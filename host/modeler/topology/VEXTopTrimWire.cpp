/*
 * Cuts two wires where they meet and joins the chosen part of each into one body. The crossings
 * come from an intersection of the two, each wire is parted at them, and the mode picks the sides
 * to keep. The kept steps then stay in one order through joining and journal, since edges of the
 * result are matched to their origins by position.
 */
#include "VEXTopTrimWire.h"

#include <BRep_Builder.hxx>
#include <TopoDS_Iterator.hxx>

#include "VEXEdgeShapes.h"
#include "VEXHybIntersect.h"
#include "VEXKernelBridge.h"
#include "VEXTemporary.h"
#include "VEXWirePath.h"

std::vector<VEXMathPoint> VEXTopTrimWire::FindCrossings() const {
  // The intersection gets data of its own, so its journal does not mix with that of this operator.
  VEXTopData silent;
  VEXHybIntersect meeting(GetFactory(), &silent, _wires[0], _wires[1]);
  meeting.SetBoundaryResultMode(1);
  meeting.Run();
  const VEXTemporary<VEXBody> common(meeting.GetResult(), 1);
  std::vector<VEXMathPoint> points;
  VEXListPtrVEXCell vertices;
  if (common)
    common->GetAllCells(vertices, 0);
  for (const VEXCell* vertex : vertices)
    points.push_back(static_cast<const VEXVertex*>(vertex)->GetMathPoint());
  if (points.size() > 1 && !VEXFindBodyContacts(_wires[0], _wires[1], GetFactory()->GetResolution()))
    points.resize(1); // where a common stretch begins
  return points;
}

int VEXTopTrimWire::Run() {
  _made = {};
  SetResult(nullptr);
  const std::vector<VEXMathPoint> crossings = FindCrossings();
  if (crossings.empty() || crossings.size() > 2)
    throw VEXError(crossings.empty() ? "The wires do not meet" : "The wires meet more than twice");
  VEXWirePath::Steps kept;
  for (int i = 0; i < 2; ++i) {
    // Mode 1 keeps the part behind the crossing on both wires, 2 on the second alone, 3 on the
    // first alone, and other modes on neither.
    const bool isPlus = i == 0 ? _mode == 1 || _mode == 3 : _mode == 1 || _mode == 2;
    const VEXWirePath path(_wires[i]->GetDomain(1));
    std::vector<VEXWirePlace> places;
    for (const VEXMathPoint& crossing : crossings)
      places.push_back(path.Find(crossing));
    const std::vector<VEXWirePath::Steps> sides = path.Part(GetFactory(), places);
    for (std::size_t k = 0; k < sides.size(); ++k) {
      // An open wire cut twice has three sides: 1 lies between the crossings, and 0 and 2 are kept
      // together when the other choice is made. A wire left in one piece is kept whole.
      const bool isBehind = path.IsClosed() ? k == 0 : k == 1; // or between
      if (isBehind == isPlus || sides.size() == 1)
        kept.insert(kept.end(), sides[k].begin(), sides[k].end());
    }
  }
  VEXGuard([&] {
    std::vector<TopoDS_Shape> edges;
    for (const VEXWirePath::Step& step : kept)
      edges.push_back(VEXShape(step.edge));
    TopoDS_Compound all;
    BRep_Builder().MakeCompound(all);
    VEXJoinEnds(edges, GetFactory()->GetResolution(), all, new BRepTools_History);
    SetResult(VEXBodyOf(GetFactory(), all));
    std::vector<VEXCell*> cells;
    auto step = kept.begin();
    // Walks the compound and kept side by side, so the joined edges must lie in the compound in
    // the order of the steps. The cells can be looked up because VEXBodyOf has made the body
    // before.
    for (TopoDS_Iterator edge(all); edge.More(); edge.Next(), ++step) {
      VEXCell* cell = VEXKnownCell(GetFactory(), edge.Value());
      _made.Note(cell == step->from ? VEXHDKJournal::Keeping : VEXHDKJournal::Modification, step->from, cell);
      cells.push_back(cell);
    }
    _made.NoteBorders(cells);
  });
  return 0;
}

VEXTopTrimWire* VEXCreateTopTrimWire(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second, int mode) {
  return new VEXTopTrimWire(factory, data, first, second, mode);
}
