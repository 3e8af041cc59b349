/*
 * Cuts the faces of a shell along given edges and then parts them there, so that pieces on both
 * sides of a cut no longer share its edges. The constructor does all the cutting: Split runs the
 * kernel's splitter and fills the pieces, the set of cut edges and the sources of each edge, then
 * Separate gives the faces along the cut edges and vertices of their own. GetGroups and MakeBody
 * only read that result. Cut edges and sources are keyed by the address of the kernel's shape, so
 * a step that replaces an edge must also enter the new one in both.
 */
#include "VEXShellParting.h"

#include <BOPAlgo_Builder.hxx>
#include <BOPAlgo_BuilderFace.hxx>
#include <BOPTools_AlgoTools.hxx>
#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepGProp.hxx>
#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <IntTools_Context.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

#include <algorithm>

#include "VEXEdgeParts.h"
#include "VEXEdgeSearch.h"
#include "VEXFaceStretches.h"
#include "VEXFaceTurns.h"
#include "VEXKernelBridge.h"
#include "VEXNearestCells.h"
#include "VEXPartsWhere.h"
#include "VEXTouchingGroups.h"

namespace {

// Leaves out orientation and location: an edge has the same id in both faces that share it, which
// is how the code below tells whether faces hang together.
const void* IdOf(const TopoDS_Shape& shape) { return shape.TShape().get(); }

std::vector<TopoDS_Edge> EdgesOf(const TopoDS_Shape& shape) { // each once
  std::vector<TopoDS_Edge> edges;
  std::set<const void*> seen;
  // A seam turns up twice in its face, once in each orientation; only the first is taken. All
  // edges come out FORWARD, so the way a face runs along them is lost here.
  for (TopExp_Explorer edge(shape, TopAbs_EDGE); edge.More(); edge.Next())
    if (seen.insert(IdOf(edge.Current())).second)
      edges.push_back(TopoDS::Edge(edge.Current().Oriented(TopAbs_FORWARD)));
  return edges;
}

/// Without the ends of cuts that stop inside.
TopoDS_Shape DropInnerEdges(const TopoDS_Shape& face) {
  BRep_Builder builder;
  // The copy has the surface but no wires; the ones worth keeping are added below.
  TopoDS_Shape clean = face.EmptyCopied();
  bool hasInner = false;
  for (TopoDS_Iterator wire(face.Oriented(TopAbs_FORWARD)); wire.More(); wire.Next()) {
    if (wire.Value().ShapeType() != TopAbs_WIRE || wire.Value().Orientation() == TopAbs_INTERNAL) {
      hasInner = true;
      continue;
    }
    // The iterator has already applied the wire's orientation to its edges, so they can go into a
    // new forward wire and still bound the same side.
    std::vector<TopoDS_Shape> edges;
    for (TopoDS_Iterator edge(wire.Value()); edge.More(); edge.Next())
      if (edge.Value().Orientation() == TopAbs_INTERNAL)
        hasInner = true;
      else
        edges.push_back(edge.Value());
    // A wire made up of inner edges alone leaves nothing behind, not even an empty wire.
    if (edges.empty())
      continue;
    TopoDS_Wire kept;
    builder.MakeWire(kept);
    for (const TopoDS_Shape& edge : edges)
      builder.Add(kept, edge);
    // The builder doesn't set this flag when edges are added.
    kept.Closed(true);
    builder.Add(clean, kept);
  }
  // With nothing to drop, the face itself is returned, so its id stays the same and it can still
  // be recognized as unchanged.
  return hasInner ? clean.Oriented(face.Orientation()) : face;
}

/// What became of an edge, also where the kernel left out the faces beside it; nothing when it stayed as it was.
std::vector<TopoDS_Edge> PartsOf(const TopoDS_Shape& edge, const BRepAlgoAPI_Splitter& splitter) {
  std::vector<TopoDS_Edge> parts;
  if (const TopTools_ListOfShape* images = splitter.Builder()->Images().Seek(edge))
    for (const TopoDS_Shape& image : *images)
      if (!image.IsSame(edge))
        parts.push_back(TopoDS::Edge(image));
  return parts;
}

/// The borders of a face as they are after the cut.
TopTools_ListOfShape BordersOf(const TopoDS_Face& face, const BRepAlgoAPI_Splitter& splitter) {
  TopTools_ListOfShape borders;
  const Handle(IntTools_Context) context = new IntTools_Context;
  // No edge is skipped as seen before: a seam has to come twice, once for each side, or the border
  // wouldn't close when the face is built from this list.
  for (TopExp_Explorer it(face, TopAbs_EDGE); it.More(); it.Next()) {
    const std::vector<TopoDS_Edge> parts = PartsOf(it.Current(), splitter);
    if (parts.empty())
      borders.Append(it.Current());
    for (const TopoDS_Edge& part : parts) {
      // A part may run against the edge it comes from. It first takes that edge's orientation and
      // is turned round if their directions differ. A degenerated edge has no curve in space to
      // compare, so it is left as it is.
      const TopoDS_Shape along = part.Oriented(it.Current().Orientation());
      const bool isAgainst =
          !BRep_Tool::Degenerated(part) && BOPTools_AlgoTools::IsSplitToReverse(along, it.Current(), context);
      borders.Append(isAgainst ? along.Reversed() : along);
    }
  }
  return borders;
}

/// Whether all of a face lies within the tolerance of one of its corners: it is no more than that. A cut along a border
/// may leave it there.
bool IsCrumb(const TopoDS_Shape& face) {
  // The length of the border is enough to decide: on a closed border no point is farther from a
  // corner than half its length. Two edges of 0.0004 each give 0.0008, and half of that, 0.0004,
  // lies within a corner tolerance of 0.0005.
  GProp_GProps border;
  BRepGProp::LinearProperties(face, border);
  for (TopExp_Explorer it(face, TopAbs_VERTEX); it.More(); it.Next())
    if (border.Mass() / 2 <= BRep_Tool::Tolerance(TopoDS::Vertex(it.Current())))
      return true;
  return false;
}

/// Where a cut that runs along a border of a face leaves it: the kernel doesn't see these places.
std::vector<VEXMathPoint> FindWaysOffBorders(const VEXEdge* cut, const VEXFace* face, double near) {
  // Without a curve on this face's surface, the cut has no way along its borders to look at.
  const VEXPCurve* on = cut->GetCurve()->GetCurveOn(face->GetSurface());
  if (!on)
    return {};
  const auto [low, high] = VEXRangeOf(cut);
  std::vector<double> bounds = VEXFindCrossings(VEXKernelCurve2d(on), low, high, face); // of its stretches
  bounds.insert(bounds.begin(), low);
  bounds.push_back(high);
  VEXNearestCells borders;
  for (const auto& border : face->GetBorders())
    borders.Add(border.cell);
  const auto runsAlong = [&](std::size_t stretch) {
    // The middle stands for the whole stretch, since the bounds themselves lie on a border and
    // would tell nothing.
    return borders.Find(on->EvalPoint({(bounds[stretch] + bounds[stretch + 1]) / 2, 0, 0})).distance <= near;
  };
  std::vector<VEXMathPoint> places;
  // Only bounds between two stretches count, never the ends of the cut. With bounds 0, 4 and 10,
  // the middles 2 and 7 are tested; if only 2 is near a border, the place at 4 is returned.
  // Without crossings there is a single stretch and no place.
  for (std::size_t i = 1; i + 1 < bounds.size(); ++i)
    if (runsAlong(i - 1) != runsAlong(i))
      places.push_back(on->EvalPoint({bounds[i], 0, 0}));
  return places;
}

/// Where a cut that runs along another one meets and leaves it: the kernel doesn't see these places, either.
std::vector<VEXMathPoint> FindEndsOfCommonWays(const VEXEdge* cut, const VEXEdge* other, double near) {
  // The boxes spare the search along the curve for edges that are nowhere near each other.
  VEXMathBox box, boxOfOther;
  cut->GetBoundingBox(box);
  other->GetBoundingBox(boxOfOther);
  if (!box.IsIntersecting(boxOfOther, near))
    return {};
  const auto at = [curve = cut->GetCurve()](double t) { return curve->EvalPoint({t, 0, 0}); };
  const auto runsAlong = [&](double t) { return VEXSearch(other).Find(at(t)).distance <= near; };
  const auto [low, high] = VEXRangeOf(cut);
  std::vector<VEXMathPoint> places;
  // The length of a common part is judged from its start to its middle. With a resolution of 0.001
  // these must be more than 0.1 apart; a crossing, where the cut is near the other edge only
  // briefly, gives no vertices.
  for (const auto& [from, to] : VEXPartsWhere(runsAlong, low, high))
    if (at((from + to) / 2).DistanceTo(at(from)) > 100 * near) // else they only cross
      places.insert(places.end(), {at(from), at(to)});
  return places;
}

struct Corner { // of a face, where a cut has a vertex
  const void* face;
  TopoDS_Vertex vertex;
  std::vector<const void*> uncut; // its edges there
};

std::vector<Corner> FindCorners(const std::vector<VEXShellParting::Piece>& pieces, const std::set<const void*>& cut) {
  // Gathered over all pieces first, because a face may touch the cut in a single vertex without
  // having a cut edge of its own, and it needs a corner there too.
  std::set<const void*> onCut;
  for (const VEXShellParting::Piece& piece : pieces)
    for (const TopoDS_Edge& edge : EdgesOf(piece.face))
      for (TopoDS_Iterator vertex(edge); vertex.More() && cut.contains(IdOf(edge)); vertex.Next())
        onCut.insert(IdOf(vertex.Value()));
  std::vector<Corner> corners;
  for (const VEXShellParting::Piece& piece : pieces) {
    // Made anew for each piece, so a vertex gives one corner per face, however many edges of that
    // face meet in it.
    std::map<const void*, std::size_t> numbers; // of its corners, by vertex
    for (const TopoDS_Edge& edge : EdgesOf(piece.face))
      for (TopoDS_Iterator it(edge); it.More(); it.Next()) {
        if (!onCut.contains(IdOf(it.Value())))
          continue;
        // The number offered is the index that the next corner will get; if the vertex is already
        // known, emplace leaves the earlier number in place. When no uncut edge is found there,
        // the corner's list stays empty and nothing links it to other faces.
        const auto [number, isNew] = numbers.emplace(IdOf(it.Value()), corners.size());
        if (isNew)
          corners.push_back({IdOf(piece.face), TopoDS::Vertex(it.Value().Oriented(TopAbs_FORWARD)), {}});
        if (!cut.contains(IdOf(edge)))
          corners[number->second].uncut.push_back(IdOf(edge));
      }
  }
  return corners;
}

/// The vertex that a face has from now on, by face and former vertex. Round each vertex of a cut, the faces that are
/// joined by other edges form a fan: the first fan keeps that vertex, each further one gets its own.
std::map<std::pair<const void*, const void*>, TopoDS_Shape>
FindVertices(const std::vector<VEXShellParting::Piece>& pieces, const std::set<const void*>& cut) {
  using Fan = std::vector<Corner>;
  using Joint = std::pair<const void*, const void*>; // an edge at a vertex
  // Where a cut runs on through a vertex, the faces on its two sides form two fans, and the second
  // gets a new vertex. Where a cut stops within the shell, the faces are still linked round its
  // end; they form one fan and go on sharing the vertex.
  std::set<const void*> taken;
  std::map<std::pair<const void*, const void*>, TopoDS_Shape> vertices;
  // The key holds the vertex as well as the edge: an uncut edge with both ends on the cut would
  // otherwise merge the fans at its two ends.
  for (const Fan& fan : VEXTouchingGroups<Fan, Joint>(FindCorners(pieces, cut), [](const Corner&corner, auto add) {
         for (const void* edge : corner.uncut)
           add({edge, IdOf(corner.vertex)});
       })) {
    TopoDS_Vertex vertex = fan[0].vertex;
    if (!taken.insert(IdOf(vertex)).second)
      BRep_Builder().MakeVertex(vertex, BRep_Tool::Pnt(vertex), BRep_Tool::Tolerance(vertex));
    // Entered under the former vertex, by which Renew looks it up while the edges still have their
    // old ends.
    for (const Corner& corner : fan)
      vertices[{corner.face, IdOf(corner.vertex)}] = vertex;
  }
  return vertices;
}

} // namespace

VEXShellParting::VEXShellParting(VEXGeoFactory* factory, const VEXDomain* shell, const VEXListPtrVEXCell& cuts)
    : _factory(factory) {
  VEXGuard([&] {
    std::vector<VEXFace*> faces;
    const TopoDS_Shape whole = VEXShape(shell);
    for (int i = 1; i <= shell->GetNumberOfCells(); ++i)
      faces.push_back(static_cast<VEXFace*>(shell->GetCell(i)));
    // The explorer gives each face the orientation it has within the shell, and Divide hands that
    // on to the parts. The pieces must be there before Split, which works through them.
    for (TopExp_Explorer face(whole, TopAbs_FACE); face.More(); face.Next())
      _pieces.push_back({static_cast<VEXFace*>(VEXKnownCell(factory, face.Current())), TopoDS::Face(face.Current())});
    Split(faces, cuts);
    Separate();
  });
}

void VEXShellParting::Split(const std::vector<VEXFace*>& faces, const VEXListPtrVEXCell& cuts) {
  TopoDS_Compound whole; // the faces of one argument don't cut each other
  BRep_Builder().MakeCompound(whole);
  TopTools_ListOfShape arguments, tools;
  for (const VEXFace* face : faces)
    BRep_Builder().Add(whole, VEXShape(face));
  arguments.Append(whole);
  const double near = _factory->GetResolution();
  const auto addVertices = [&](const std::vector<VEXMathPoint>& places) {
    for (const VEXMathPoint& place : places)
      tools.Append(BRepBuilderAPI_MakeVertex(VEXToKernel(place)).Vertex());
  };
  std::vector<const VEXEdge*> before;
  for (const VEXCell* cell : cuts) {
    const auto* cut = static_cast<const VEXEdge*>(cell);
    tools.Append(VEXShape(cut));
    for (const VEXFace* face : faces)
      addVertices(FindWaysOffBorders(cut, face, near));
    for (const VEXEdge* other : before) // once for each pair: else two vertices lie side by side at a corner
      addVertices(FindEndsOfCommonWays(cut, other, near));
    before.push_back(cut);
  }
  // Until something is divided, each border is its own source. This stands when there are no cuts
  // or when they separate nothing; otherwise FindSources starts afresh.
  for (const VEXFace* face : faces)
    for (const auto& border : face->GetBorders())
      _sources[border.cell->GetShape().Get()] = {{VEXHDKJournal::Keeping, border.cell}};
  if (tools.IsEmpty())
    return;
  BRepAlgoAPI_Splitter splitter;
  splitter.SetArguments(arguments);
  splitter.SetTools(tools);
  // The shapes given to the splitter belong to existing cells, which must not be changed by the
  // cut.
  splitter.SetNonDestructive(true);
  splitter.SetFuzzyValue(_factory->GetResolution());
  splitter.Build();
  if (!splitter.IsDone() || splitter.HasErrors())
    throw VEXError("These faces cannot be cut along this wire");

  // Each cut is entered whole and then by its parts, as PartsOf gives nothing for one that wasn't
  // split. Two cuts with a common part enter it once each, so both become its sources.
  std::vector<CutPart> cutParts;
  for (VEXCell* cut : cuts) {
    const TopoDS_Shape shape = VEXShape(cut);
    cutParts.push_back({cut, TopoDS::Edge(shape)});
    for (const TopoDS_Edge& part : PartsOf(shape, splitter))
      cutParts.push_back({cut, part});
  }
  for (const CutPart& part : cutParts)
    _cut.insert(IdOf(part.edge));
  // Divide comes first because it may add shifted copies to the parts, and FindSources has to see
  // them. If nothing is divided, the empty set makes Separate leave the faces alone.
  if (Divide(splitter, cutParts))
    FindSources(splitter, faces, cutParts);
  else
    _cut.clear();
}

/// Puts the parts in the place of the faces, unless the cut separates nothing.
bool VEXShellParting::Divide(BRepAlgoAPI_Splitter& splitter, std::vector<CutPart>& cuts) {
  std::vector<Piece> pieces;
  bool isDivided = false;
  for (const Piece& whole : _pieces) {
    std::vector<TopoDS_Shape> parts;
    // The face is divided as FORWARD, and its parts get its own orientation back afterwards.
    for (const TopoDS_Shape& part : DivideFace(TopoDS::Face(whole.face.Oriented(TopAbs_FORWARD)), splitter, cuts))
      parts.push_back(DropInnerEdges(part).Oriented(whole.face.Orientation()));
    // Only among several parts: a face that was tiny from the start must not vanish.
    if (parts.size() > 1)
      std::erase_if(parts, IsCrumb);
    if (parts.empty())
      parts.push_back(whole.face);
    isDivided |= parts.size() > 1;
    for (const TopoDS_Shape& part : parts) {
      // Two faces cut along their common edge stay in one part each, yet the shell is to come
      // apart there. A cut that ends inside a face doesn't count, because its edge has been
      // dropped from the part by now.
      for (const TopoDS_Edge& edge : EdgesOf(part)) // a cut along a border between faces
        isDivided |= IsBorderOfCut(edge) && parts.size() == 1;
      pieces.push_back({whole.from, TopoDS::Face(part)});
    }
  }
  if (isDivided)
    _pieces = std::move(pieces);
  return isDivided;
}

/// Where the kernel took a cut to lie on another turn of the face, its parts are made anew.
TopTools_ListOfShape VEXShellParting::DivideFace(const TopoDS_Face& face, BRepAlgoAPI_Splitter& splitter,
                                                 std::vector<CutPart>& cuts) {
  const VEXFaceTurns turns(face);
  std::vector<CutPart> across, shifted;
  std::map<const void*, TopoDS_Edge> copies;
  // Only pieces of a cut that weren't split further are taken. A shift of zero means that the edge
  // already lies on the right turn: it is used as it is, but still has to bound the new parts.
  for (const CutPart& cut : cuts)
    if (const auto shift = turns.FindShift(cut.edge); shift && PartsOf(cut.edge, splitter).empty()) {
      // An edge that stems from two cuts is copied once and goes into the face once, while the
      // list of shifted parts names it for each of the two cells.
      TopoDS_Edge& copy = copies[IdOf(cut.edge)];
      if (copy.IsNull()) {
        copy = shift->Magnitude() > 0 ? turns.Shift(cut.edge, *shift) : cut.edge;
        across.push_back({cut.cell, copy});
      }
      if (!copy.IsSame(cut.edge))
        shifted.push_back({cut.cell, copy});
    }
  if (shifted.empty())
    return splitter.Modified(face);
  TopTools_ListOfShape edges = BordersOf(face, splitter);
  // A copy, since the other list grows in the loop, and the test is to be against the face's own
  // borders only.
  const TopTools_ListOfShape borders = edges;
  // A cut inside the face bounds a part on either side, so it is given in both orientations. One
  // that is already a border would be there too often.
  for (const CutPart& cut : across)
    if (std::none_of(borders.begin(), borders.end(), [&](const auto& border) { return border.IsSame(cut.edge); }))
      for (const TopAbs_Orientation side : {TopAbs_FORWARD, TopAbs_REVERSED})
        edges.Append(cut.edge.Oriented(side));
  BOPAlgo_BuilderFace builder;
  builder.SetFace(face);
  builder.SetShapes(edges);
  builder.Perform();
  if (builder.HasErrors())
    throw VEXError("These faces cannot be cut along this wire");
  // Added only now that the loop over the cuts is over, since growing the vector could invalidate
  // its iterators.
  for (const CutPart& cut : shifted) {
    _cut.insert(IdOf(cut.edge));
    cuts.push_back(cut);
  }
  return builder.Areas();
}

void VEXShellParting::FindSources(BRepAlgoAPI_Splitter& splitter, const std::vector<VEXFace*>& faces,
                                  const std::vector<CutPart>& cuts) {
  _sources.clear();
  // An edge can have several sources: where a cut runs along a border, the part gets a creation
  // from the cut here and an entry for the border below.
  for (const CutPart& cut : cuts)
    _sources[IdOf(cut.edge)].push_back({VEXHDKJournal::Creation, cut.cell});
  for (const VEXFace* face : faces)
    for (const auto& border : face->GetBorders()) {
      // A border split at one point has two parts, each noted as a division; a single part is a
      // modification. An empty list means the border went through unchanged.
      const TopTools_ListOfShape& parts = splitter.Modified(VEXShape(border.cell));
      for (const TopoDS_Shape& part : parts)
        _sources[IdOf(part)].push_back(
            {parts.Extent() > 1 ? VEXHDKJournal::Division : VEXHDKJournal::Modification, border.cell});
      if (parts.IsEmpty())
        _sources[border.cell->GetShape().Get()].push_back({VEXHDKJournal::Keeping, border.cell});
    }
}

void VEXShellParting::Separate() {
  // The vertices are worked out from the pieces as they are before Renew, because they are keyed
  // by the ids of faces that Renew replaces.
  if (!_cut.empty())
    Renew(FindVertices(_pieces, _cut));
}

/// Each face with its own edges along the cut, and its own vertices there.
void VEXShellParting::Renew(const std::map<std::pair<const void*, const void*>, TopoDS_Shape>& vertices) {
  std::map<const void*, int> uses; // of edges along the cut
  std::map<std::vector<const void*>, TopoDS_Shape> renewed;
  std::set<const void*> cut;
  for (Piece& piece : _pieces) {
    BRepTools_ReShape reshape;
    bool isChanged = false;
    for (const TopoDS_Edge& edge : EdgesOf(piece.face)) {
      const bool isCut = IsBorderOfCut(edge);
      // The first face to use a cut edge gets number 0 and may keep it; the next gets 1 and with
      // it a copy.
      const int copy = isCut ? uses[IdOf(edge)]++ : 0;
      std::vector<TopoDS_Shape> ends;
      // Edge, number and end vertices together decide which new edge is used. Two faces that share
      // an uncut edge with a new end arrive at the same key, get the same new edge and so stay
      // joined.
      std::vector<const void*> key = {IdOf(edge), reinterpret_cast<const void*>(static_cast<std::intptr_t>(copy))};
      bool isNew = copy > 0;
      for (TopoDS_Iterator vertex(edge); vertex.More(); vertex.Next()) {
        const auto own = vertices.find({IdOf(piece.face), IdOf(vertex.Value())});
        // The new vertex takes over the orientation of the old one, which tells the start of the
        // edge from its end.
        ends.push_back(own == vertices.end() ? vertex.Value() : own->second.Oriented(vertex.Value().Orientation()));
        key.push_back(IdOf(ends.back()));
        isNew |= key.back() != IdOf(vertex.Value());
      }
      if (!isNew) {
        if (isCut)
          cut.insert(IdOf(edge));
        continue;
      }
      TopoDS_Shape& made = renewed[key];
      if (made.IsNull()) {
        // Keeps the curves of the edge but not its vertices, so the new ends can be put in.
        made = edge.EmptyCopied();
        for (const TopoDS_Shape& end : ends)
          BRep_Builder().Add(made, end);
        // The new edge inherits the sources of the old one, but as another shape it can no longer
        // count as kept.
        std::vector<Source> sources = _sources[IdOf(edge)];
        for (Source& source : sources)
          if (source.type == VEXHDKJournal::Keeping)
            source.type = VEXHDKJournal::Modification;
        _sources[IdOf(made)] = std::move(sources);
      }
      if (isCut)
        cut.insert(IdOf(made));
      reshape.Replace(edge, made);
      isChanged = true;
    }
    // Applied once, after all edges have been looked at: the face's id is needed until then to
    // find its vertices.
    if (isChanged)
      piece.face = TopoDS::Face(reshape.Apply(piece.face));
  }
  _cut = std::move(cut);
}

// Pieces are linked by common edges, not by a common vertex. As cut edges are no longer shared
// after Renew, the groups come apart there, unless a way round the cut still joins them.
std::vector<std::vector<VEXShellParting::Piece>> VEXShellParting::GetGroups() const {
  return VEXTouchingGroups<std::vector<Piece>>(_pieces, [](const Piece& piece, auto add) {
    for (const TopoDS_Edge& edge : EdgesOf(piece.face))
      add(IdOf(edge));
  });
}

VEXBody* VEXShellParting::MakeBody(const std::vector<Piece>& pieces, VEXCellHistory& history) const {
  return VEXGuard([&] {
    TopoDS_Compound all;
    BRep_Builder builder;
    builder.MakeCompound(all);
    for (const Piece& piece : pieces)
      builder.Add(all, piece.face);
    VEXBody* body = VEXBodyOf(_factory, all);
    std::vector<VEXCell*> faces;
    for (const Piece& piece : pieces) {
      VEXCell* face = VEXKnownCell(_factory, piece.face);
      // Counted over all pieces, not just those of this body: if a face is cut in two and only one
      // half goes in here, that half is still noted as a division.
      const auto parts =
          std::count_if(_pieces.begin(), _pieces.end(), [&](const Piece& other) { return other.from == piece.from; });
      history.Note(face == piece.from ? VEXHDKJournal::Keeping
                   : parts > 1        ? VEXHDKJournal::Division
                                      : VEXHDKJournal::Modification,
                   piece.from, face);
      faces.push_back(face);
      for (const auto& border : face->GetBorders())
        if (const auto sources = _sources.find(border.cell->GetShape().Get()); sources != _sources.end())
          for (const Source& source : sources->second)
            history.Note(border.cell == source.cell ? VEXHDKJournal::Keeping : source.type, source.cell, border.cell);
    }
    history.NoteBorders(faces);
    return body;
  });
}
