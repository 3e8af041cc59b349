/*
 * Puts a wire onto the faces of a support, or onto one chosen face. If the wire already has curves
 * on those faces the result is made straight from them; otherwise a lay-down operator does the
 * work. Run clears what both ways leave behind and then fills one of _laid and _made, so Report
 * can write both without telling a thing twice.
 */
#include "VEXHybProject.h"

#include "VEXHybIntersect.h"
#include "VEXTemporary.h"
#include "VEXWiresInFaces.h"

VEXHybProject::VEXHybProject(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXBody* support)
    : VEXTopOperator(factory, data), _wire(wire), _support(support) {}

std::vector<VEXFace*> VEXHybProject::GetFaces() const {
  if (_face)
    return {_face};
  VEXListPtrVEXCell cells;
  _support->GetAllCells(cells, 2);
  std::vector<VEXFace*> faces;
  for (VEXCell* cell : cells)
    faces.push_back(static_cast<VEXFace*>(cell));
  return faces;
}

/// Whether each edge has a curve in the parameters of a face.
bool VEXHybProject::LiesOnSurfaceOf(const VEXFace* face) const {
  VEXListPtrVEXCell edges;
  _wire->GetAllCells(edges, 1);
  return std::all_of(edges.begin(), edges.end(), [face](const VEXCell* cell) {
    const VEXEdgeCurve* curve = static_cast<const VEXEdge*>(cell)->GetCurve();
    return curve && curve->GetCurveOn(face->GetSurface());
  });
}

int VEXHybProject::Run() {
  _laid.reset();
  _made = {};
  SetResult(nullptr);
  if (_wire->GetDimension() == 1) {
    const VEXWiresInFaces own(GetFactory(), _wire, GetFaces());
    // With a chosen face, curves on its surface are enough to take the short way, even if the wire
    // is not wholly accounted for.
    if (own.IsAll() || (_face && LiesOnSurfaceOf(_face))) {
      SetResult(own.MakeBody(_made));
      return 0;
    }
  }
  // The lay-down operator takes a body as support, so a single face is wrapped in a temporary one
  // with a single shell.
  VEXTemporary<VEXBody> alone(_face ? GetFactory()->CreateBody() : nullptr);
  if (_face) {
    VEXDomain* shell = alone->CreateDomain(2);
    shell->AddCell(_face);
    alone->AddDomain(shell);
  }
  // Holds the configuration but is not given the journal; Report later has the operator write into
  // the right one.
  VEXTopData silent(GetTopData()->GetSoftwareConfiguration());
  _laid = std::make_unique<VEXLayDownOperator>(GetFactory(), &silent, _wire,
                                               _face ? alone : static_cast<VEXBody*>(_support));
  _laid->Run();
  SetResult(_laid->GetResult());
  return 0;
}

void VEXHybProject::Report(VEXHDKJournalList* journal) {
  if (_laid)
    _laid->WriteReport(journal);
  _made.Write(journal);
}

VEXHybProject* VEXCreateTopPoseSur(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXBody* support) {
  return new VEXHybProject(factory, data, wire, support);
}
