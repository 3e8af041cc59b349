/*
 * Cuts shells along wires and builds one body from the pieces to keep. Run makes a Shell record
 * for each body given: its domains of dimension 2 are parted, and each resulting group gets a
 * point inside it as its place. The places to keep then select groups by distance. GetResult reads
 * the same records to make a body of each group, kept or not, so Run has to come first.
 */
#include "VEXTrimMultiShell.h"

#include <BOPTools_AlgoTools3D.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <IntTools_Context.hxx>

#include "VEXKernel.h"
#include "VEXShellParting.h"
#include "VEXTemporary.h"

using Pieces = std::vector<VEXShellParting::Piece>;

struct VEXTrimMultiShell::Shell {
  struct Group {
    // An index rather than a pointer, because the vector of partings may move while it grows.
    std::size_t parting;
    Pieces pieces;
    VEXPieceToKeep place;
  };
  std::vector<VEXShellParting> partings; // of its domains
  std::vector<Group> groups;
};

namespace {

VEXMathPoint PointIn(const TopoDS_Face& face) {
  gp_Pnt inside;
  gp_Pnt2d uv;
  const Handle(IntTools_Context) context = new IntTools_Context;
  // The kernel answers 0 when it has found a point.
  if (BOPTools_AlgoTools3D::PointInFace(face, inside, uv, context) != 0)
    throw VEXError("No point was found inside a piece");
  return VEXFromKernel(inside);
}

// The distance to the nearest piece, 0 for a point on one of them, and infinite if no distance
// could be computed.
double DistanceTo(const Pieces& pieces, const VEXMathPoint& point) {
  double least = VEXMathInfinite;
  for (const VEXShellParting::Piece& piece : pieces) {
    const BRepExtrema_DistShapeShape distance(piece.face, BRepBuilderAPI_MakeVertex(VEXToKernel(point)).Vertex());
    if (distance.IsDone())
      least = std::min(least, distance.Value());
  }
  return least;
}

} // namespace

VEXTrimMultiShell::VEXTrimMultiShell(VEXGeoFactory* factory, VEXTopData* data, const VEXListPtrVEXBody& wires,
                                     const VEXListPtrVEXBody& shells)
    : VEXTopOperator(factory, data), _wires(wires.begin(), wires.end()), _bodies(shells.begin(), shells.end()) {}
// Defined here because destroying the records needs the complete Shell type.
VEXTrimMultiShell::~VEXTrimMultiShell() = default;

void VEXTrimMultiShell::SetPiecesToKeep(const VEXListPtrVEXPieceToKeep& pieces) {
  _toKeep.clear();
  for (const VEXPieceToKeep* piece : pieces)
    if (piece)
      _toKeep.push_back(*piece);
}

int VEXTrimMultiShell::Run() {
  _made = {};
  _shells.clear();
  SetResult(nullptr);
  VEXTemporary<VEXBody> result(GetFactory()->CreateBody());
  for (std::size_t i = 0; i < _bodies.size(); ++i) {
    // A null body gets an empty record too, so that the numbers of the shells match their order in
    // the input.
    Shell& shell = *_shells.emplace_back(std::make_unique<Shell>());
    const VEXBody* body = _bodies[i];
    if (!body)
      continue;
    VEXMathBox box;
    body->GetBoundingBox(box);
    VEXListPtrVEXCell cuts;
    for (const VEXBody* wire : _wires) {
      VEXMathBox ofWire;
      VEXListPtrVEXCell edges;
      wire->GetBoundingBox(ofWire);
      wire->GetAllCells(edges, 1);
      // Leaves out wires whose boxes lie clear of the shell.
      if (box.IsIntersecting(ofWire, GetFactory()->GetResolution()))
        cuts.Append(edges);
    }
    const int number = static_cast<int>(i) + 1;
    VEXGuard([&] {
      for (int k = 1; k <= body->GetNumberOfDomains(); ++k)
        if (body->GetDomain(k)->GetDimension() == 2) {
          shell.partings.emplace_back(GetFactory(), body->GetDomain(k), cuts);
          // Any point inside the group would find it again; the first piece supplies it.
          for (Pieces& group : shell.partings.back().GetGroups())
            shell.groups.push_back({shell.partings.size() - 1, group, {number, PointIn(group.front().face)}});
        }
    });
    // With no choice made, everything is kept.
    std::vector<bool> kept(shell.groups.size(), _toKeep.empty());
    for (const VEXPieceToKeep& piece : _toKeep) {
      double least = VEXMathInfinite;
      std::size_t nearest = 0;
      // A place meant for another shell skips the loop, leaves the distance infinite and so marks
      // nothing. Distances of 4, 0 and 2.5 mark the second group; two places may mark the same
      // one.
      for (std::size_t k = 0; k < shell.groups.size() && piece.GetShellIndex() == number; ++k)
        if (const double distance = DistanceTo(shell.groups[k].pieces, piece.GetPoint()); distance < least)
          least = distance, nearest = k;
      if (least < VEXMathInfinite)
        kept[nearest] = true;
    }
    for (std::size_t k = 0; k < shell.groups.size(); ++k)
      if (kept[k]) {
        const Shell::Group& group = shell.groups[k];
        // Only a carrier: its domains pass to the common body and the rest is dropped.
        const VEXTemporary<VEXBody> part(shell.partings[group.parting].MakeBody(group.pieces, _made));
        for (int d = 1; d <= part->GetNumberOfDomains(); ++d)
          result->AddDomain(part->GetDomain(d));
      }
  }
  // If nothing was kept, the result stays null and Run still answers 0.
  if (result->GetNumberOfDomains() > 0)
    SetResult(result.Keep());
  return 0;
}

void VEXTrimMultiShell::GetResult(int number, VEXListPtrVEXBody& bodies, VEXListPtrVEXPieceToKeep& places) {
  bodies.RemoveAll();
  places.RemoveAll();
  if (number < 1 || number > static_cast<int>(_shells.size()))
    return;
  Shell& shell = *_shells[static_cast<std::size_t>(number - 1)];
  // Separate from the history of Run, as these are other bodies made from the same pieces.
  VEXCellHistory made;
  for (Shell::Group& group : shell.groups) {
    bodies.Append(shell.partings[group.parting].MakeBody(group.pieces, made));
    // Points into the record, so it is valid until the next Run or the end of the operator.
    places.Append(&group.place);
  }
  made.Write(GetTopData()->GetJournal());
}

VEXTrimMultiShell* VEXPGMCreateTrimMultiShellByWires(VEXGeoFactory* factory, VEXTopData* data, VEXListPtrVEXBody& wires,
                                                     VEXListPtrVEXBody& shells) {
  return new VEXTrimMultiShell(factory, data, wires, shells);
}
