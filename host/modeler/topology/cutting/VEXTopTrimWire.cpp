/*
 * Cuts two wires where they meet and joins one part of each into a single wire. Meet finds the one
 * or two meeting points and tells crossings from a common stretch. Keep then picks the steps of
 * each wire by the mode; if both would bring the stretch, KeepBesidesStretch takes the second wire
 * without it. Run connects the ends of the chosen edges and notes which old edge each one comes
 * from. Only the first domain of each wire body is used.
 */
#include "VEXTopTrimWire.h"

#include <BRep_Builder.hxx>
#include <TopoDS_Iterator.hxx>

#include "VEXEdgeShapes.h"
#include "VEXHybIntersect.h"
#include "VEXKernelBridge.h"
#include "VEXTemporary.h"

VEXTopTrimWire::Meeting VEXTopTrimWire::Meet() const {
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
  if (points.empty() || points.size() > 2)
    throw VEXError(points.empty() ? "The wires do not meet" : "The wires meet more than twice");
  // Two points are the ends of a stretch if VEXFindBodyContacts finds nothing, otherwise two
  // separate crossings.
  return {points, points.size() == 2 && !VEXFindBodyContacts(_wires[0], _wires[1], GetFactory()->GetResolution())};
}

VEXWirePath::Steps VEXTopTrimWire::Keep(int wire, const std::vector<VEXMathPoint>& crossings) const {
  const VEXWirePath path(_wires[wire]->GetDomain(1));
  std::vector<VEXWirePlace> places;
  for (const VEXMathPoint& crossing : crossings)
    places.push_back(path.Find(crossing));
  const std::vector<VEXWirePath::Steps> sides = path.Part(GetFactory(), places);
  VEXWirePath::Steps kept;
  for (std::size_t k = 0; k < sides.size(); ++k) {
    // An open path cut once has the parts 0 (before) and 1 (behind); cut twice, 0, 1 (between) and
    // 2, so that minus keeps both 0 and 2. In a closed path part 0 is the one between.
    const bool isBehind = path.IsClosed() ? k == 0 : k == 1; // or between
    // A path that was not divided stays whole, whatever the mode.
    if (isBehind == IsPlus(wire) || sides.size() == 1)
      kept.insert(kept.end(), sides[k].begin(), sides[k].end());
  }
  return kept;
}

/// With what it keeps from the beginning of the stretch on.
bool VEXTopTrimWire::KeepsStretch(int wire, const Meeting& meeting) const {
  const VEXWirePath path(_wires[wire]->GetDomain(1));
  // The second wire may run through the stretch the other way, so the ranks of the two ends are
  // compared on each path.
  const double begin = path.GetRank(path.Find(meeting.points[0])), end = path.GetRank(path.Find(meeting.points[1]));
  // Cut where the stretch begins, an open path has it behind the cut if its end ranks higher. With
  // ranks 1.5 and 3.2, plus keeps it and minus does not.
  return path.IsClosed() || (end > begin) == IsPlus(wire);
}

/// Of the second wire, when the first has the stretch already.
VEXWirePath::Steps VEXTopTrimWire::KeepBesidesStretch(const Meeting& meeting) const {
  const VEXWirePath first(_wires[0]->GetDomain(1)), path(_wires[1]->GetDomain(1));
  // Cut at the far end of the stretch instead of its beginning, the same side of the path no
  // longer contains it.
  if (!path.IsClosed())
    return Keep(1, {meeting.points[1]});
  for (const VEXWirePath::Steps& side :
       path.Part(GetFactory(), {path.Find(meeting.points[0]), path.Find(meeting.points[1])})) {
    // A ring has two parts between the points, and the one wanted leaves the first wire. The
    // centre of its middle edge is tested, since the ends of both parts lie on the first wire.
    VEXMathPoint centre;
    side[side.size() / 2].edge->GetCentre(centre);
    if (first.Find(centre).distance > GetFactory()->GetResolution())
      return side;
  }
  return {};
}

int VEXTopTrimWire::Run() {
  _made = {};
  SetResult(nullptr);
  const Meeting meeting = Meet();
  const bool isDoubled = meeting.isStretch && KeepsStretch(0, meeting) && KeepsStretch(1, meeting);
  // Over a stretch both wires are cut at its beginning only.
  const std::vector<VEXMathPoint> crossings = meeting.isStretch ? std::vector{meeting.points[0]} : meeting.points;
  VEXWirePath::Steps kept = Keep(0, crossings);
  const VEXWirePath::Steps ofSecond = isDoubled ? KeepBesidesStretch(meeting) : Keep(1, crossings);
  kept.insert(kept.end(), ofSecond.begin(), ofSecond.end());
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
    // The edges in the compound and the steps in kept are walked side by side, so there must be
    // one edge for each step, in the same order.
    for (TopoDS_Iterator edge(all); edge.More(); edge.Next(), ++step) {
      VEXCell* cell = VEXKnownCell(GetFactory(), edge.Value());
      // An edge that came through as the same cell is noted as kept, any other as modified.
      _made.Note(cell == step->from ? VEXHDKJournal::Keeping : VEXHDKJournal::Modification, step->from, cell);
      cells.push_back(cell);
    }
    _made.NoteBorders(cells);
  });
  return 0;
}

VEXTopTrimWire* VEXCreateTopTrimWire(VEXGeoFactory* factory, VEXTopData* data, VEXBody* first, VEXBody* second,
                                     int mode) {
  return new VEXTopTrimWire(factory, data, first, second, mode);
}
