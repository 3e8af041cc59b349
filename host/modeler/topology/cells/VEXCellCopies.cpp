/*
 * Copies cells and domains into a factory and remembers which copy belongs to which source. A cell
 * is copied as a whole kernel shape, then source and copy are walked side by side to pair their
 * borders, curves, surfaces, loops and points. Domains are rebuilt from the copies of their cells.
 * Both ways look into the map of pairs before they copy, so what two owners share gets one copy as
 * long as both are copied through the same object.
 */
#include "VEXCellCopies.h"

#include <BRep_Tool.hxx>
#include <TopoDS.hxx>

#include "VEXNurbs.h"

void VEXCellCopies::Note(const VEXGeometry* source, VEXGeometry* copy) {
  // A null on either side is skipped, so callers may hand on a lookup that found nothing.
  if (!source || !copy)
    return;
  // The first copy noted for a source stays: emplace leaves an existing entry alone.
  _copies.emplace(source, copy);
  VEXCopyMargins(source, copy);
}

/// Turned borders come first: whatever they bound counts its orientations against their sense.
void VEXCellCopies::CopyTurnedBorders(VEXGeoFactory* into, const VEXCell* source) {
  for (const auto& border : source->GetBorders()) {
    // A face is searched for turned borders of its own before it is copied itself, so the
    // innermost are done first.
    if (border.cell->GetDimension() == 2)
      CopyTurnedBorders(into, border.cell);
    if (VEXSenseOf(border.cell) < 0)
      Copy(into, border.cell);
  }
}

VEXCell_var VEXCellCopies::Copy(VEXGeoFactory* into, const VEXCell* source) {
  if (VEXGeometry* known = Find(source))
    return static_cast<VEXCell*>(known);
  CopyTurnedBorders(into, source);
  const TopoDS_Shape shape = VEXGuard([&] { return _copier.Copy(VEXShape(source)); });
  const VEXCell_var copy = VEXCellOf(into, shape);
  // The kernel lists borders of a copy in the same order.
  const std::function<void(const VEXCell*, VEXCell*)> note = [&](const VEXCell* from, VEXCell* to) {
    // An edge between two faces is reached twice by this walk, but it is noted and listed in
    // _cells once.
    if (!_copies.emplace(from, to).second)
      return;
    _cells.emplace_back(const_cast<VEXCell*>(from), to);
    // Borders are paired before the face, because NoteFace looks up the copies of its edges.
    for (const auto& border : from->GetBorders())
      if (VEXCell* next = VEXKnownCell(into, _copier.Find(VEXShapeOf(border.cell->GetShape(), TopAbs_SHAPE))))
        note(border.cell, next);
    if (const auto* face = dynamic_cast<const VEXFace*>(from)) {
      to->SetExact(from->IsExact());
      NoteFace(face, static_cast<VEXFace*>(to));
    } else if (const auto* edge = dynamic_cast<const VEXEdge*>(from)) {
      static_cast<VEXEdge*>(to)->SetSense(edge->GetSense());
      Note(edge->GetCurve(), static_cast<VEXEdge*>(to)->GetCurve());
      const VEXEdgeCurve *mine = edge->GetCurve(), *its = static_cast<VEXEdge*>(to)->GetCurve();
      VEXCurve* b = its ? its->GetNext() : nullptr;
      for (VEXCurve* a = mine && edge->GetUserCells().empty() ? mine->GetNext() : nullptr; a && b;
           a = mine->GetNext(a), b = its->GetNext(b)) // those on faces are noted with these
        Note(a, b);
    } else if (const auto* vertex = dynamic_cast<const VEXVertex*>(from)) {
      static_cast<VEXVertex*>(to)->NeedOwnPoint();
      Note(vertex->GetPoint(), static_cast<VEXVertex*>(to)->GetPoint());
    }
  };
  note(source, copy);
  return copy;
}

void VEXCellCopies::NoteFace(const VEXFace* from, VEXFace* to) {
  Note(from->GetSurface(), to->GetSurface());
  for (const auto& border : from->GetBorders())
    if (const auto* copied = static_cast<VEXEdge*>(Find(border.cell)))
      for (const bool isForwards : {true, false})
        Note(static_cast<VEXEdge*>(border.cell)->FindCurve(from->GetSurface(), isForwards),
             copied->FindCurve(to->GetSurface(), isForwards));
  // Loops are paired by content and not by number: the partner of a source loop is the one that
  // holds the copy of its first cell.
  for (int i = 1; i <= from->GetNumberOfDomains(); ++i)
    for (int k = 1; k <= to->GetNumberOfDomains(); ++k)
      if (VEXLoop* copied = to->GetDomain(k);
          copied->GetCellOrientation(static_cast<VEXCell*>(Find(from->GetDomain(i)->GetCell(1)))) != 0)
        Note(from->GetDomain(i), copied);
  if (VEXSenseOf(from) > 0)
    return;
  // The source face has a negative sense, so its copy is turned too: each loop is inverted and the
  // surface is set with -1.
  for (int k = 1; k <= to->GetNumberOfDomains(); ++k)
    to->GetDomain(k)->Invert();
  to->SetSurface(to->GetSurface(), -1);
  to->ShapeSeen() = to->GetChangeCount(); // which is the same
}

VEXDomain_var VEXCellCopies::Copy(VEXGeoFactory* into, const VEXDomain* source) {
  if (VEXGeometry* known = Find(source))
    return static_cast<VEXDomain*>(known);
  const VEXDomain_var copy = VEXDomain_var::Take(source->GetDimension() == 0   ? new VEXVertexInVolume
                                                 : source->GetDimension() == 1 ? static_cast<VEXDomain*>(new VEXWire)
                                                 : source->GetDimension() == 2 ? new VEXShell
                                                                               : new VEXDomain(3));
  into->Adopt(copy);
  // A face between two domains is copied for the first and found in the map for the second, yet
  // each domain gives it its own orientation.
  for (int i = 1; i <= source->GetNumberOfCells(); ++i)
    copy->AddCell(Copy(into, source->GetCell(i)), 1, source->GetCellOrientation(i));
  Note(source, copy);
  return copy;
}

VEXGeometry* VEXCellCopies::Find(const VEXGeometry* source) const {
  const auto found = _copies.find(source);
  return found == _copies.end() ? nullptr : static_cast<VEXGeometry*>(found->second);
}

void VEXCellCopies::Report(VEXHDKJournalList* journal, const VEXHDKJournalInfo* info) const {
  if (journal)
    for (const auto& [source, copy] : _cells)
      journal->ReportCreation(source, copy, info);
}
