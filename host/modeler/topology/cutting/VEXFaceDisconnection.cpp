/*
 * Cuts a face along the edges of a wire and puts the pieces in its place. The kernel's splitter
 * gets the face together with the other cells of its domains, so that a border cut at an end of
 * the wire is cut for the neighbours too. Run then records where the resulting edges come from,
 * gives pieces their own copies of cut edges, swaps the cells and writes the journal. The splitter
 * and the edge maps are never reset, so an object serves for one Run.
 */
#include "VEXFaceDisconnection.h"

#include <BRepTools_ReShape.hxx>
#include <BRep_Builder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS_Iterator.hxx>

#include <algorithm>

#include "VEXEdgeParts.h"
#include "VEXKernelBridge.h"

VEXFaceDisconnection::VEXFaceDisconnection(VEXGeoFactory* factory, VEXFace* face, VEXBody* wire)
    : _factory(factory), _face(face), _faces{face} {
  for (const VEXDomain* domain : face->GetDomains())
    for (int i = 1; i <= domain->GetNumberOfCells(); ++i)
      if (std::find(_faces.begin(), _faces.end(), domain->GetCell(i)) == _faces.end())
        _faces.emplace_back(domain->GetCell(i));
  wire->GetAllCells(_edges, 1);
}

int VEXFaceDisconnection::Run(VEXHDKJournalList* journal) {
  Split();
  VEXCellHistory history;
  // The splitter lists no successors for a shape that it left alone, so 0 and 1 both mean that
  // nothing came apart. No cell has been replaced yet, and the body stays as it was.
  if (_splitter.Modified(VEXShape(_face)).Extent() < 2) {
    history.Keep(_face);
    history.NoteBorders({_face});
    history.Write(journal);
    return 1;
  }
  // Must come before Part, which looks up the cut edges and copies their sources.
  FindSources();
  int pieces = 0;
  std::vector<VEXCell*> made;
  for (VEXCell* face : _faces) {
    const std::vector<VEXCell_var> parts = Part(face);
    if (face == _face)
      pieces = static_cast<int>(parts.size());
    // A neighbour that the cut doesn't reach has no parts and keeps its cell.
    if (parts.empty())
      continue;
    VEXPutInPlaceOf(face, parts);
    for (VEXCell* part : parts) {
      history.Note(parts.size() > 1 ? VEXHDKJournal::Division : VEXHDKJournal::Modification, face, part);
      NoteSources(history, part);
      made.push_back(part);
    }
  }
  history.NoteBorders(made);
  history.Write(journal);
  return pieces;
}

void VEXFaceDisconnection::Split() {
  TopoDS_Compound whole; // the faces of one argument don't cut each other
  BRep_Builder().MakeCompound(whole);
  TopTools_ListOfShape arguments, tools;
  for (const VEXCell* face : _faces)
    BRep_Builder().Add(whole, VEXShape(face));
  arguments.Append(whole);
  for (const VEXCell* edge : _edges)
    tools.Append(VEXShape(edge));
  _splitter.SetArguments(arguments);
  _splitter.SetTools(tools);
  _splitter.SetNonDestructive(true);
  _splitter.Build();
  if (!_splitter.IsDone() || _splitter.HasErrors())
    throw VEXError("The face cannot be cut along this wire");
}

void VEXFaceDisconnection::FindSources() {
  for (VEXCell* edge : _edges) {
    const TopoDS_Shape shape = VEXShape(edge);
    // An edge that was split is found again by its pieces, one that wasn't by itself, so both are
    // noted.
    _cut.insert(shape.TShape().get());
    for (const TopoDS_Shape& piece : _splitter.Modified(shape))
      _cut.insert(piece.TShape().get());
    AddSource(edge, true);
  }
  for (const VEXCell* face : _faces)
    for (const VEXCellIterator::Entry& border : face->GetBorders())
      AddSource(border.cell, false);
}

std::vector<VEXCell_var> VEXFaceDisconnection::Part(const VEXCell* face) {
  std::vector<VEXCell_var> parts;
  for (const TopoDS_Shape& piece : _splitter.Modified(VEXShape(face)))
    parts.push_back(VEXCellOf(_factory, TakeOwnEdges(piece)));
  return parts;
}

/// The first piece keeps an edge of the cut, every other gets its own.
TopoDS_Shape VEXFaceDisconnection::TakeOwnEdges(const TopoDS_Shape& piece) {
  BRepTools_ReShape apart;
  // Edges are told apart by their TShape, which is the same in whatever direction a piece uses
  // them. With two pieces along one edge, the first insert succeeds and leaves it; the second
  // fails and leads to a copy.
  for (TopExp_Explorer edge(piece, TopAbs_EDGE); edge.More(); edge.Next())
    if (const void* id = edge.Current().TShape().get(); _cut.contains(id) && !_taken.insert(id).second) {
      const TopoDS_Shape forward = edge.Current().Oriented(TopAbs_FORWARD);
      // EmptyCopied takes the curves along but not the vertices, which are added again.
      TopoDS_Shape own = forward.EmptyCopied();
      for (TopoDS_Iterator vertex(forward); vertex.More(); vertex.Next())
        BRep_Builder().Add(own, vertex.Value());
      apart.Replace(forward, own);
      AddCopy(forward, own);
    }
  return apart.Apply(piece);
}

/// A border is replaced by its pieces; an edge that cuts stays what it is.
void VEXFaceDisconnection::AddSource(VEXCell* edge, bool cuts) {
  const TopTools_ListOfShape& pieces = _splitter.Modified(VEXShape(edge));
  const VEXHDKJournal::Type how = cuts                  ? VEXHDKJournal::Creation
                                  : pieces.Extent() > 1 ? VEXHDKJournal::Division
                                                        : VEXHDKJournal::Modification;
  // Without pieces the edge itself is in the result and is its own source. A border split in two
  // gets a Division under each piece instead.
  if (pieces.IsEmpty())
    _sources[edge->GetShape().Get()].push_back({VEXHDKJournal::Keeping, edge});
  for (const TopoDS_Shape& piece : pieces)
    _sources[piece.TShape().get()].push_back({how, edge});
}

void VEXFaceDisconnection::AddCopy(const TopoDS_Shape& of, const TopoDS_Shape& copy) {
  // The copy inherits the sources of its model, but it is a new edge, so what was kept there
  // counts as created here.
  auto& sources = _sources[copy.TShape().get()] = _sources[of.TShape().get()];
  for (auto& [type, edge] : sources)
    type = type == VEXHDKJournal::Keeping ? VEXHDKJournal::Creation : type;
}

void VEXFaceDisconnection::NoteSources(VEXCellHistory& history, VEXCell* face) const {
  for (const VEXCellIterator::Entry& border : face->GetBorders())
    if (const auto known = _sources.find(border.cell->GetShape().Get()); known != _sources.end())
      for (const auto& [type, edge] : known->second)
        history.Note(type, edge, border.cell);
}
