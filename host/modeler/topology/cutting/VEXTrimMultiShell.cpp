/*
 * Cuts shell bodies along the wires that come near them and puts the pieces to be kept into one
 * body. For each body, Run finds the cutting edges, parts the two-dimensional domains into groups
 * of connected pieces, and chooses among these by their distance to the given places. The partings
 * and groups stay in the operator after that, so that every piece can still be handed out as a
 * body of its own. Run must therefore come before the pieces of a shell are asked for.
 */
#include "VEXTrimMultiShell.h"

#include <BOPTools_AlgoTools3D.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <IntTools_Context.hxx>

#include <set>

#include "VEXKernel.h"
#include "VEXShellParting.h"
#include "VEXTemporary.h"

using ShellPieces = std::vector<VEXShellParting::Piece>;

struct VEXTrimMultiShell::Shell {
  struct Group {
    // An index into partings and not a pointer, because that vector grows while groups are added.
    std::size_t parting;
    ShellPieces pieces;
    // The number of the shell, from 1, and a point inside the first face of the group. Handed back
    // as a piece to keep, it leads to this group again.
    VEXPieceToKeep place;
  };
  std::vector<VEXShellParting> partings; // of its domains
  std::vector<Group> groups;

  std::vector<const Group*> Choose(const std::vector<VEXPieceToKeep>& places, int number) const;
};

namespace {

VEXMathPoint PointIn(const TopoDS_Face& face) {
  gp_Pnt inside;
  gp_Pnt2d uv;
  const Handle(IntTools_Context) context = new IntTools_Context;
  if (BOPTools_AlgoTools3D::PointInFace(face, inside, uv, context) != 0)
    throw VEXError("No point was found inside a piece");
  return VEXFromKernel(inside);
}

// Stays infinite when no distance could be computed, and Choose then passes the group over.
double DistanceTo(const ShellPieces& pieces, const VEXMathPoint& point) {
  double least = VEXMathInfinite;
  for (const VEXShellParting::Piece& piece : pieces) {
    const BRepExtrema_DistShapeShape distance(piece.face, BRepBuilderAPI_MakeVertex(VEXToKernel(point)).Vertex());
    if (distance.IsDone())
      least = std::min(least, distance.Value());
  }
  return least;
}

} // namespace

/// The pieces nearest to the places that are to be kept, or all when nothing was said.
std::vector<const VEXTrimMultiShell::Shell::Group*>
VEXTrimMultiShell::Shell::Choose(const std::vector<VEXPieceToKeep>& places, int number) const {
  std::set<std::size_t> kept; // each once, in their order
  for (std::size_t i = 0; i < groups.size() && places.empty(); ++i)
    kept.insert(i);
  // Once a place is given, shells without one contribute nothing: with a single place on shell 2,
  // shell 1 disappears from the result. Two places nearest to the same group keep it once.
  for (const VEXPieceToKeep& piece : places) {
    double least = VEXMathInfinite;
    std::size_t nearest = 0;
    for (std::size_t i = 0; i < groups.size() && piece.GetShellIndex() == number; ++i)
      if (const double distance = DistanceTo(groups[i].pieces, piece.GetPoint()); distance < least)
        least = distance, nearest = i;
    if (least < VEXMathInfinite)
      kept.insert(nearest);
  }
  std::vector<const Group*> chosen;
  // These pointers hold as long as groups is not changed.
  for (const std::size_t i : kept)
    chosen.push_back(&groups[i]);
  return chosen;
}

VEXTrimMultiShell::VEXTrimMultiShell(VEXGeoFactory* factory, VEXTopData* data, const VEXListPtrVEXBody& wires,
                                     const VEXListPtrVEXBody& shells)
    : VEXTopOperator(factory, data), _wires(wires.begin(), wires.end()), _bodies(shells.begin(), shells.end()) {}
VEXTrimMultiShell::~VEXTrimMultiShell() = default;

void VEXTrimMultiShell::SetPiecesToKeep(const VEXListPtrVEXPieceToKeep& pieces) {
  _toKeep.clear();
  for (const VEXPieceToKeep* piece : pieces)
    if (piece)
      _toKeep.push_back(*piece);
}

int VEXTrimMultiShell::Run() {
  // A second run starts anew, which also ends the life of the records that GetResult gave out
  // before.
  _made = {};
  _shells.clear();
  SetResult(nullptr);
  VEXTemporary<VEXBody> result(GetFactory()->CreateBody());
  for (std::size_t i = 0; i < _bodies.size(); ++i) {
    // A null body gets an empty entry too, so that shell number n stays at index n - 1.
    Shell& shell = *_shells.emplace_back(std::make_unique<Shell>());
    if (!_bodies[i])
      continue;
    const int number = static_cast<int>(i) + 1;
    Part(_bodies[i], number, shell);
    for (const Shell::Group* group : shell.Choose(_toKeep, number)) {
      const VEXTemporary<VEXBody> part(shell.partings[group->parting].MakeBody(group->pieces, _made));
      for (int d = 1; d <= part->GetNumberOfDomains(); ++d)
        result->AddDomain(part->GetDomain(d));
    }
  }
  // When nothing is kept the result stays null, and the return value is 0 all the same.
  if (result->GetNumberOfDomains() > 0)
    SetResult(result.Keep());
  return 0;
}

void VEXTrimMultiShell::Part(const VEXBody* body, int number, Shell& shell) const {
  const VEXListPtrVEXCell cuts = FindCuts(body);
  VEXGuard([&] {
    for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
      if (body->GetDomain(i)->GetDimension() == 2) {
        shell.partings.emplace_back(GetFactory(), body->GetDomain(i), cuts);
        // The parting added last is the one these groups belong to. Domains that are not
        // two-dimensional get no parting and so never reach the result.
        for (ShellPieces& group : shell.partings.back().GetGroups())
          shell.groups.push_back({shell.partings.size() - 1, group, {number, PointIn(group.front().face)}});
      }
  });
}

/// The edges of the wires that come near a body.
VEXListPtrVEXCell VEXTrimMultiShell::FindCuts(const VEXBody* body) const {
  VEXMathBox box;
  body->GetBoundingBox(box);
  VEXListPtrVEXCell cuts;
  for (const VEXBody* wire : _wires) {
    VEXMathBox ofWire;
    wire->GetBoundingBox(ofWire);
    // Wires whose box is further away than the resolution cannot touch the body, and leaving them
    // out spares the parting needless edges.
    if (!box.IsIntersecting(ofWire, GetFactory()->GetResolution()))
      continue;
    VEXListPtrVEXCell edges;
    wire->GetAllCells(edges, 1);
    cuts.Append(edges);
  }
  return cuts;
}

// The bodies are built anew at each call, and their history goes straight to the journal, apart
// from that of Run. The places point into the groups, so they last until the next Run or the end
// of the operator. A number out of range leaves both lists empty.
void VEXTrimMultiShell::GetResult(int number, VEXListPtrVEXBody& bodies, VEXListPtrVEXPieceToKeep& places) {
  bodies.RemoveAll();
  places.RemoveAll();
  if (number < 1 || number > static_cast<int>(_shells.size()))
    return;
  Shell& shell = *_shells[static_cast<std::size_t>(number - 1)];
  VEXCellHistory made;
  for (Shell::Group& group : shell.groups) {
    bodies.Append(shell.partings[group.parting].MakeBody(group.pieces, made));
    places.Append(&group.place);
  }
  made.Write(GetTopData()->GetJournal());
}

VEXTrimMultiShell* VEXPGMCreateTrimMultiShellByWires(VEXGeoFactory* factory, VEXTopData* data, VEXListPtrVEXBody& wires,
                                                     VEXListPtrVEXBody& shells) {
  return new VEXTrimMultiShell(factory, data, wires, shells);
}
