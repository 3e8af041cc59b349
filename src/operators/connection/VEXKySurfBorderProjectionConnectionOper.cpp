/*
 * Searches for free borders of the first body that run along a face of the second. Once two shells
 * prove near enough, Run projects each border onto the second body and also compares it with the
 * free borders of that body. Both ways end in Compare, which alone adds to _found. The entries may
 * point into projected bodies, which _projections holds for that reason.
 */
#include "VEXKySurfBorderProjectionConnectionOper.h"

#include <algorithm>

#include "VEXHybProject.h"
#include "VEXKyBoxTest.h"
#include "VEXKyPairOfBorders.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

bool VEXKySurfBorderProjectionConnectionOper::AreNear() const {
  for (int i = 1; i <= _bodies[0]->GetNumberOfDomains(); ++i)
    for (int k = 1; k <= _bodies[1]->GetNumberOfDomains(); ++k) {
      const VEXDomain *shell = _bodies[0]->GetDomain(i), *other = _bodies[1]->GetDomain(k);
      if (shell->GetDimension() == 2 && other->GetDimension() == 2 &&
          VEXKyMayMeet(shell, other, _mode == 1 ? _tolerance : 0))
        return true;
    }
  return false;
}

void VEXKySurfBorderProjectionConnectionOper::Run() {
  _found.clear();
  _areNeighbors = 0;
  // HasBodies has to come first, because AreNear uses both bodies unchecked.
  if (!HasBodies() || _mode != 1 || !AreNear())
    return;
  VEXListPtrVEXCell borders, others;
  VEXTopBodyTools::GetDomainBoundingCells(_bodies[0], 1, borders);
  VEXTopBodyTools::GetDomainBoundingCells(_bodies[1], 1, others);
  for (VEXCell* border : borders) {
    // The projection goes first: if it already yields an entry for a face, Compare drops a border
    // of the same face that lies beside it.
    VEXXHContext::Run([&] { Project(static_cast<VEXEdge*>(border)); });
    for (VEXCell* other : others)
      VEXXHContext::Run([&] { CompareWithBorder(static_cast<VEXEdge*>(border), static_cast<VEXEdge*>(other)); });
  }
  _areNeighbors = !_found.empty();
}

namespace {

VEXFace* GetFirstFace(const VEXCell* cell, const VEXBody* body) {
  VEXListPtrVEXCell users;
  cell->GetUsers(body, users);
  return dynamic_cast<VEXFace*>(users[1]);
}

} // namespace

void VEXKySurfBorderProjectionConnectionOper::Project(VEXEdge* border) {
  VEXGeoFactory* factory = border->GetContainer();
  VEXBody* alone = nullptr;
  CreateBodyFromCell(factory, border, 0, alone);
  const VEXTemporary<VEXBody> wire(alone);
  const std::unique_ptr<VEXHybProject> projection(VEXCreateTopProject(factory, nullptr, wire, _bodies[1]));
  projection->Run();
  VEXBody* projected = projection->GetResult();
  if (!projected)
    return;
  // Found entries point to edges of this body, so it has to outlive this method and stays until
  // the operator itself goes.
  _projections.emplace_back(projected, 1);
  VEXListPtrVEXCell edges;
  projected->GetAllCells(edges, 1);
  for (VEXCell* edge : edges) {
    VEXListPtrVEXCell carriers;
    edge->GetSupportCells(_bodies[1], carriers);
    auto* face = dynamic_cast<VEXFace*>(carriers[1]);
    // A projected edge may also lie on a cell of the second body that is no face, such as an edge;
    // a face that uses that cell then stands in.
    if (!face && carriers[1])
      face = GetFirstFace(carriers[1], _bodies[1]);
    Compare({border, face, static_cast<VEXEdge*>(edge), GetFirstFace(border, _bodies[0])});
  }
}

/// Just beside a face nothing can be projected onto it.
void VEXKySurfBorderProjectionConnectionOper::CompareWithBorder(VEXEdge* border, VEXEdge* other) {
  Compare({border, GetFirstFace(other, _bodies[1]), other, GetFirstFace(border, _bodies[0])});
}

void VEXKySurfBorderProjectionConnectionOper::Compare(const Found& found) {
  // Only border and face identify an entry. A border that falls on one face in three parts is
  // listed once, with the first part that passes; a part that was rejected does not block the
  // next.
  const auto isSame = [&](const Found& other) { return other.border == found.border && other.face == found.face; };
  if (std::any_of(_found.begin(), _found.end(), isSame) || !VEXKyMayMeet(found.border, found.projected, _tolerance))
    return;
  const auto pair = VEXKyCreatePairOfBorders(found.border, found.ofBorder, found.projected, found.face, _tolerance);
  if (pair && VEXKyRunTogether(*pair, nullptr))
    _found.push_back(found);
}

unsigned char VEXKySurfBorderProjectionConnectionOper::GetNextPairOfEdgeAndFace(VEXEdge*& border, VEXFace*& face,
                                                                                VEXEdge** projected,
                                                                                VEXFace** ofBorder) const {
  auto next = _found.begin();
  // The position is looked up by border and face, which is enough as Compare admits each such
  // couple once. A couple that is not listed answers 0 and stays unchanged.
  if (border && face) {
    next = std::find_if(_found.begin(), _found.end(),
                        [&](const Found& found) { return found.border == border && found.face == face; });
    if (next == _found.end())
      return 0;
    if (++next == _found.end())
      border = nullptr, face = nullptr;
  }
  if (next == _found.end())
    return 0;
  border = next->border;
  face = next->face;
  // Both pointers are needed; with just one of them neither is written.
  if (projected && ofBorder) {
    *projected = next->projected;
    *ofBorder = next->ofBorder;
  }
  return 1;
}
