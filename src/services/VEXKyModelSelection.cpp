// The selection and the paths in it.

#include <cstdarg>

#include "VEXBRepDecode.h"
#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXIBRepAccess.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyDynAnalysis.h"
#include "VEXIMechanicalFeature.h"
#include "VEXIMechanicalTool.h"
#include "VEXIMfBRep.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXIMfTriDimResult.h"
#include "VEXIMfZeroDimResult.h"
#include "VEXIPHKTool.h"
#include "VEXIPathAccess.h"
#include "VEXIPrtPart.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyModelServices.h"
#include "VEXXHContext.h"

namespace {

/// Where the user works, without the document.
VEXPathElement ActivePath(const VEXFrmEditor& editor) {
  // Works on a copy, so taking out the document does not alter the editor's own path.
  VEXPathElement path(editor.GetUIActivePath());
  VEXBaseUnknown* top = path.GetElement(1);
  // The top is removed only if it is a document; a path that starts with something else stays
  // whole.
  if (top && top->GetImpl()->IsAKindOf(VEXDocument::ClassName()))
    path.RemoveElement(top);
  return path;
}

void PutBelow(const VEXPathElement& upper, VEXPathElement& path) {
  // Runs from the last element to the first, because each AddFather puts its element on top. With
  // A, B above C the path grows from C to B, C and then to A, B, C.
  for (int i = upper.GetSize(); i >= 1; --i)
    path.AddFather(upper.GetElement(i));
}

// Empty when the object offers no path; the path otherwise belongs to the caller.
VEXPathElement_var PathOf(const VEXBaseUnknown_var& object) {
  const VEXIPathAccess_var access(object);
  return access ? VEXPathElement_var::Take(access->GetPath()) : VEXPathElement_var();
}

VEXIBRepAccess_var AccessIn(VEXPathElement* path) {
  return path ? VEXIBRepAccess_var(path->Search(VEXIBRepAccess::ClassId())) : VEXIBRepAccess_var();
}

// The access must not be null here or in BodyOf; callers test it first.
VEXCell_var CellOf(const VEXIBRepAccess_var& access) { return VEXCell_var::Take(access->GetSelectedCell()); }
VEXBody_var BodyOf(const VEXIBRepAccess_var& access) { return VEXBody_var::Take(access->GetBody()); }

// Turns a dimension into one bit: vertex 1, edge 2, face 4. A null cell or a volume gives 0, which
// fits no mask.
int KindOf(const VEXCell* cell) { return cell && cell->GetDimension() <= 2 ? 1 << cell->GetDimension() : 0; }

// May still be null when there is neither a set nor an editor, which is why the loops over it test
// the set in their condition.
VEXSO* GivenOrSelected(VEXSO* set) {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  return set || !editor ? set : editor->GetCSO();
}

} // namespace

int AddElementToCSO(VEXISpecObject_var& feature, VEXBody* body, VEXCell* cell, int dimension, VEXSO* set,
                    VEXHSO* highlighted) {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  if (!feature || !editor)
    return 0;
  // A result of 1 means that the call was accepted, not that something was added; this case adds
  // nothing.
  if (!VEXIMechanicalFeature_var(feature))
    return 1;
  const VEXIGeometricalElement_var element(feature);
  if (!element)
    return 0;
  // The given set comes first, then the highlighted one, then the current selection.
  VEXSO* target = set ? set : highlighted;
  if (!target)
    target = editor->GetCSO();
  const auto add = [&](const VEXBaseUnknown_var& object) {
    const VEXPathElement_var path = PathOf(object);
    if (!path || !target)
      return;
    // The active path has to be put above the object's own path before adding, so that the entry
    // starts where the editor's paths start.
    PutBelow(ActivePath(*editor), *path);
    target->AddElement(path, 1);
  };
  // A given cell wins over the body. With a negative dimension the body's own is used, capped at
  // 2: a solid adds its faces, a wire its edges.
  VEXListPtrVEXCell cells;
  if (cell)
    cells.Append(cell);
  else if (body)
    body->GetAllCells(cells, dimension < 0 ? std::min(body->GetDimension(), 2) : dimension);
  for (VEXCell* one : cells)
    add(VEXBRepDecode(VEXCell_var(one), element));
  // With neither a cell nor a body the feature itself is added.
  if (!cell && !body)
    add(VEXBaseUnknown_var(feature));
  return 1;
}

int RemoveElementToCSO(VEXPathElement& path) {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  if (!editor || !editor->GetCSO())
    return 0;
  // The result does not tell whether the path was in the selection.
  editor->GetCSO()->RemoveElement(&path, 1);
  return 1;
}

void DumpCSO() {}

VEXPathElement* BuildPathFromSpec(const VEXISpecObject_var& feature, VEXFrmEditor* editor) {
  if (!editor)
    editor = VEXFrmEditor::GetCurrentEditor();
  if (!feature || !editor)
    return nullptr;
  VEXPathElement_var path;
  // An analysis without geometry gets a path made of itself alone, while the kinds below supply
  // their own. For other features the path stays empty and null is returned.
  if (!VEXIGeometricalElement_var(feature) && VEXIKyDynAnalysis_var(feature))
    path = VEXPathElement_var::Take(new VEXPathElement(feature->GetImpl()));
  else if (VEXIGeometricalElement_var(feature) || VEXIMfBRep_var(feature) || VEXIMechanicalTool_var(feature) ||
           VEXIPHKTool_var(feature) || VEXIPrtPart_var(feature))
    path = PathOf(VEXBaseUnknown_var(feature));
  if (path)
    PutBelow(ActivePath(*editor), *path);
  // Ownership passes to the caller, who has to release the path.
  return path.Give();
}

// Also serves Reach, for paths that hold no access to a cell.
VEXISpecObject_var GetFeature(VEXPathElement* path) {
  return path ? VEXISpecObject_var(path->Search(VEXISpecObject::ClassId())) : VEXISpecObject_var();
}

// Gives the body of the feature in the path, which is not read from a picked cell's access as in
// GetBodyAndCellFromPath.
VEXBody_var GetBodyFromPath(VEXPathElement* path) { return VEXBody_var(FindBodyInSpec(GetFeature(path))); }

void GetBodyAndCellFromPath(VEXPathElement* path, VEXCell_var& cell, VEXBody_var& body) {
  // Without an access both outputs keep their values, so callers should pass them in empty.
  if (const VEXIBRepAccess_var access = AccessIn(path); access) {
    cell = CellOf(access);
    body = BodyOf(access);
  }
}

namespace {

int AppendLeaves(VEXEdgeCurve* edgeCurve, VEXListPtrVEXGeometry& geometries) {
  VEXEdgeCurveIterator leaves(edgeCurve);
  // Has to come before the first Next, so that the scan yields the leaf curves from the start.
  leaves.SetLeafScan(1);
  int count = 0;
  for (VEXCurve* curve = leaves.Next(); curve; curve = leaves.Next(), ++count)
    geometries.Append(curve);
  return count;
}

// Returns how many geometries were appended, which need not be one: an edge curve gives its leaf
// curves and a macro point its points, so a vertex joining three points counts 3. A cell without
// geometry gives 0.
int AppendGeometryOf(const VEXCell* cell, VEXListPtrVEXGeometry& geometries) {
  VEXGeometry* geometry = cell->GetGeometry();
  if (!geometry)
    return 0;
  if (auto* edgeCurve = dynamic_cast<VEXEdgeCurve*>(geometry))
    return AppendLeaves(edgeCurve, geometries);
  const auto* points = dynamic_cast<VEXMacroPoint*>(geometry);
  if (!points) {
    geometries.Append(geometry);
    return 1;
  }
  int count = 0;
  for (VEXPoint* point = points->GetNext(); point; point = points->GetNext(point), ++count)
    geometries.Append(point);
  return count;
}

} // namespace

// Goes down from body to domains to cells, adding up the counts. Null or another kind of geometry
// gives 0. Entries are appended without a check for repeats.
int DecodeGeometryInTopology(VEXGeometry* topology, VEXListPtrVEXGeometry& geometries) {
  int count = 0;
  if (const auto* body = dynamic_cast<VEXBody*>(topology))
    for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
      count += DecodeGeometryInTopology(body->GetDomain(i), geometries);
  else if (const auto* domain = dynamic_cast<VEXDomain*>(topology))
    for (const VEXCell* cell : domain->Collect(-1))
      count += AppendGeometryOf(cell, geometries);
  else if (const auto* cell = dynamic_cast<VEXCell*>(topology))
    count = AppendGeometryOf(cell, geometries);
  return count;
}

int DecodeGeometryInPath(VEXPathElement* path, VEXListPtrVEXGeometry& geometries, VEXKyTypeOfDecode) {
  // A picked cell is decoded alone; the feature's whole body is used only when the path has no
  // access. The result is 0 or 1, not the count.
  if (const VEXIBRepAccess_var access = AccessIn(path); access)
    return DecodeGeometryInTopology(CellOf(access), geometries) != 0;
  VEXListPtrVEXCell cells;
  if (const VEXBody_var body = GetBodyFromPath(path); body)
    body->GetAllCells(cells);
  int count = 0;
  for (VEXCell* cell : cells)
    count += DecodeGeometryInTopology(cell, geometries);
  return count != 0;
}

// True also for types derived from the named one, since IsAKindOf is asked.
int IsGeometryInPath(VEXPathElement* path, VEXString typeName) {
  VEXListPtrVEXGeometry geometries;
  DecodeGeometryInPath(path, geometries);
  return std::any_of(geometries.begin(), geometries.end(),
                     [&](const VEXGeometry* geometry) { return geometry->IsAKindOf(typeName.ConvertToChar()); });
}

int FindGeometryInPath(VEXPathElement* path, VEXISpecObject_var& feature, VEXBody_var& body, VEXCell_var& cell,
                       VEXListPtrVEXGeometry& geometries, const VEXKyTypeOfGeometry& kind) {
  feature = VEXISpecObject_var();
  // Accepts a cell of exactly this kind that has geometry, and keeps only the first piece. The
  // comparison is for equality, so kind must be a single bit and not a mask.
  const auto take = [&](VEXCell* candidate) {
    VEXListPtrVEXGeometry own;
    if (KindOf(candidate) != kind || !DecodeGeometryInTopology(candidate, own))
      return false;
    geometries.Append(own[1]);
    return true;
  };
  // An access that is not usable falls through to the search in the feature's body.
  if (const VEXIBRepAccess_var access = AccessIn(path); access && access->IsUsable()) {
    // If the second read fails the body is already set, so both are cleared and the test below
    // ends the call.
    if (!VEXXHContext::Run([&] { body = BodyOf(access), cell = CellOf(access); }))
      body = VEXBody_var(), cell = VEXCell_var();
    if (!body || !cell || KindOf(cell) != kind)
      return 0;
    const int count = take(cell);
    // Set after the tests, so a cell of the wrong kind leaves the feature empty.
    feature = access->GetFeature();
    return count;
  }
  feature = GetFeature(path);
  VEXBody* found = FindBodyInSpec(feature);
  if (!found)
    return 0;
  // Set before a cell is found, so the body may be filled even when the result is 0.
  body = found;
  VEXListPtrVEXCell cells;
  found->GetAllCells(cells);
  // The first fitting cell ends the search: a box asked for a face gives one face, not six.
  for (VEXCell* candidate : cells)
    if (take(candidate)) {
      cell = candidate;
      return 1;
    }
  return 0;
}

int FindGeometryInCSO(VEXSO* given, VEXListValVEXISpecObject_var& features, VEXListPtrVEXBody& bodies,
                      VEXListPtrVEXCell& cells, VEXListPtrVEXGeometry& geometries, int kinds,
                      VEXListPtrVEXPathElement* paths) {
  // The optional paths list is not emptied with the others, so it stays in step only if the caller
  // passes it in empty.
  features.RemoveAll(), bodies.RemoveAll(), cells.RemoveAll(), geometries.RemoveAll();
  const VEXSO* set = GivenOrSelected(given);
  int total = 0;
  // Tries face, edge and vertex in that order and takes the first that fits, so an element adds at
  // most one entry. With faces and edges wanted, a picked edge fails as a face and is found in the
  // second round.
  for (int i = 1; set && i <= set->GetSize(); ++i)
    for (const VEXKyTypeOfGeometry kind : {VEXKyFaceKind, VEXKyEdgeKind, VEXKyVertexKind}) {
      VEXISpecObject_var feature;
      VEXBody_var body;
      VEXCell_var cell;
      VEXListPtrVEXGeometry own; // the lists go in step
      if (!(kinds & kind) || !FindGeometryInPath(set->GetElement(i), feature, body, cell, own, kind) || !feature ||
          !body || !cell)
        continue;
      features.Append(feature);
      bodies.Append(body);
      cells.Append(cell);
      geometries.Append(own[1]);
      if (paths)
        paths->Append(set->GetElement(i));
      ++total;
      break;
    }
  return total;
}

namespace {

// A dimension outside 0 to 3 gives false, so a strict search with it finds nothing.
bool HasResult(const VEXISpecObject_var& feature, int dimension) {
  switch (dimension) {
  case 0:
    return bool(VEXIMfZeroDimResult_var(feature));
  case 1:
    return bool(VEXIMfMonoDimResult_var(feature));
  case 2:
    return bool(VEXIMfBiDimResult_var(feature));
  case 3:
    return bool(VEXIMfTriDimResult_var(feature));
  default:
    return false;
  }
}

} // namespace

int FindTopologyInPath(VEXPathElement* path, VEXISpecObject_var& feature, int dimension, VEXBody_var& body,
                       VEXListPtrVEXCell& cells, int kinds, unsigned char strict) {
  // Without a path the feature is the input; with one it is the output and its old value is not
  // read.
  const VEXISpecObject_var from = path ? GetFeature(path) : feature;
  if (!from || (strict == 1 && !HasResult(from, dimension)))
    return 0;
  if (const VEXIBRepAccess_var access = AccessIn(path); access) {
    const VEXCell_var cell = CellOf(access);
    // Here kinds is a mask: 6 accepts an edge (2) or a face (4) and turns down a vertex (1). No
    // selected cell gives 0 and is turned down too.
    if (!(KindOf(cell) & kinds))
      return 0;
    feature = from;
    body = BodyOf(access);
    cells.Append(cell);
    return 1;
  }
  VEXBody* found = FindBodyInSpec(from);
  if (!found)
    return 0;
  body = found;
  int count = 0;
  // Appends vertices first, then edges, then faces, so the order of the cells does not follow the
  // body's domains.
  for (int cellDimension = 0; cellDimension <= 2; ++cellDimension) {
    VEXListPtrVEXCell own;
    if (kinds & 1 << cellDimension)
      found->GetAllCells(own, cellDimension);
    // With a path the feature is filled once cells are found. The body is set earlier, even if the
    // count ends at 0.
    if (own.Size() && path)
      feature = from;
    cells.Append(own);
    count += own.Size();
  }
  return count;
}

// Adds to the lists without emptying them, unlike FindGeometryInCSO.
int FindTopologyInCSO(VEXSO* given, VEXListPtrVEXPathElement& paths, VEXListValVEXISpecObject_var& features,
                      int dimension, VEXListPtrVEXBody& bodies, VEXListPtrVEXCell& cells, int kinds) {
  const VEXSO* set = GivenOrSelected(given);
  int total = 0;
  for (int i = 1; set && i <= set->GetSize(); ++i) {
    VEXISpecObject_var feature;
    VEXBody_var body;
    VEXListPtrVEXCell own;
    // The last argument makes the search strict, so elements whose feature lacks a result of the
    // wanted dimension are passed over.
    const int count = FindTopologyInPath(set->GetElement(i), feature, dimension, body, own, kinds, 1);
    if (!count || !feature || !body || !own.Size())
      continue;
    // Counts cells, not elements. A box asked for its faces adds 6 here and to cells, but one
    // entry to paths, features and bodies, so cells cannot be matched to those by index.
    total += count;
    paths.Append(set->GetElement(i));
    features.Append(feature);
    bodies.Append(body);
    cells.Append(own);
  }
  return total;
}

int GetListOfObjectsInCSO(VEXSO* given, VEXListPtrVEXGeometry& objects, int n, ...) {
  if (n < 1 || !VEXFrmEditor::GetCurrentEditor())
    return 0;
  std::vector<const GUID*> interfaces;
  va_list rest;
  va_start(rest, n);
  // n must equal the number of GUID pointers that follow, as variable arguments carry neither
  // count nor type.
  for (int i = 0; i < n; ++i)
    interfaces.push_back(va_arg(rest, const GUID*));
  va_end(rest);
  // Comes after the early return, so a call with n below 1 or without an editor leaves the list as
  // it was.
  objects.RemoveAll();
  const VEXSO* set = GivenOrSelected(given);
  for (int i = 1; set && i <= set->GetSize(); ++i)
    for (const GUID* interface : interfaces) {
      // Each interface is searched for separately, so one element can add several objects. A null
      // GUID is skipped.
      const VEXBaseUnknown_var found = interface ? set->GetElement(i)->Search(*interface) : VEXBaseUnknown_var();
      // The list takes what is no geometry too; all objects begin with the same base.
      auto* object = found ? reinterpret_cast<VEXGeometry*>(found->GetImpl()) : nullptr;
      // Compares implementation pointers, so an object reached through two interfaces or two paths
      // is listed once.
      if (object && !objects.Locate(object))
        objects.Append(object);
    }
  return objects.Size();
}
