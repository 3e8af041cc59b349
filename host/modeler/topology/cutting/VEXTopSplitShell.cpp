/*
 * Parts each shell of a body along a wire and puts the groups of faces on the chosen side into a
 * new body. Run first lengthens the wire if asked to, then lets VEXShellParting divide each shell
 * into groups. SideOf tells for each group whether it lies left or right of the wire, by the
 * direction of the borders that the cut made. The pieces that stay are made into bodies, whose
 * domains are gathered in the result.
 */
#include "VEXTopSplitShell.h"

#include <BRepAdaptor_Curve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include "VEXKernel.h"
#include "VEXShellParting.h"
#include "VEXTemporary.h"
#include "VEXWireOnShell.h"
#include "VEXWirePath.h"

VEXTopSplitShell::VEXTopSplitShell(VEXGeoFactory* factory, VEXTopData* data, VEXBody* shell, VEXBody* wire,
                                   VEXHybSelectionMode mode, int extrapolate)
    : VEXTopOperator(factory, data), _shell(shell), _wire(wire), _mode(mode), _extrapolates(extrapolate != 0) {}

namespace {

/// On which side of the wires a group of faces lies: 1 left, -1 right, 0 when it does not touch them.
int SideOf(const std::vector<VEXShellParting::Piece>& group, const VEXShellParting& parting,
           const std::vector<VEXWirePath>& wires) {
  // Each border edge of the cut votes with the length of its parameter range, and the sign of the
  // sum decides. Ranges of 3 along the wire and 1 against it give 2, so the group lies left.
  double left = 0;
  for (const VEXShellParting::Piece& piece : group)
    for (TopExp_Explorer border(piece.face, TopAbs_EDGE); border.More(); border.Next()) {
      // The other borders of the faces say nothing about the side.
      if (!parting.IsBorderOfCut(border.Current()))
        continue;
      const BRepAdaptor_Curve curve(TopoDS::Edge(border.Current()));
      gp_Pnt middle;
      gp_Vec along;
      curve.D1((curve.FirstParameter() + curve.LastParameter()) / 2, middle, along);
      if (border.Current().Orientation() == TopAbs_REVERSED)
        along.Reverse(); // so that the face lies left of it
      double nearest = -1;
      VEXMathVector ofWire;
      // The direction is taken from the nearest wire, at the place nearest to the middle of the
      // border. The first wire is always accepted, as nearest is still negative.
      for (const VEXWirePath& wire : wires)
        if (const VEXWirePlace place = wire.Find(VEXFromKernel(middle)); nearest < 0 || place.distance < nearest) {
          const VEXWirePath::Step& step = wire.GetSteps()[static_cast<std::size_t>(place.edge)];
          nearest = place.distance;
          // The tangent follows the edge; the orientation of the step turns it into the direction
          // of the wire.
          ofWire = step.edge->GetTangent({place.param, 0, 0}) * step.orientation;
        }
      const double length = curve.LastParameter() - curve.FirstParameter();
      left += VEXFromKernel(along) * ofWire > 0 ? length : -length;
    }
  return left > 0 ? 1 : left < 0 ? -1 : 0;
}

} // namespace

int VEXTopSplitShell::Run() {
  _made = {};
  SetResult(nullptr);
  const VEXTemporary<VEXBody> longer(_extrapolates ? VEXExtendOnShell(GetFactory(), _wire, _shell) : nullptr);
  // Also the given wire when VEXExtendOnShell answers null.
  const VEXBody* cut = longer ? static_cast<VEXBody*>(longer) : static_cast<VEXBody*>(_wire);
  VEXListPtrVEXCell edges;
  cut->GetAllCells(edges, 1);
  const std::vector<VEXWirePath> wires = VEXWirePath::AllOf(cut);
  // The given wire is tested, not the longer one.
  if (wires.empty() || !VEXLiesOn(_wire, _shell, GetFactory()->GetResolution()))
    throw VEXError("The wire misses the surface", 6605);
  bool isParted = false;
  VEXTemporary<VEXBody> result(GetFactory()->CreateBody());
  for (int i = 1; i <= _shell->GetNumberOfDomains(); ++i) {
    if (_shell->GetDomain(i)->GetDimension() != 2)
      continue;
    const VEXShellParting parting(GetFactory(), _shell->GetDomain(i), edges);
    const auto groups = parting.GetGroups();
    // It is enough that one of the shells falls apart; the others may stay whole.
    isParted |= groups.size() > 1;
    std::vector<VEXShellParting::Piece> kept;
    // A group that the cut does not touch stays in either mode. Of the rest, mode 1 keeps side 1,
    // and with mode 2, for example, side -1 stays, since false == false.
    for (const auto& group : groups)
      if (const int side = SideOf(group, parting, wires); side == 0 || (side > 0) == (_mode == 1))
        kept.insert(kept.end(), group.begin(), group.end());
    if (kept.empty())
      continue;
    const VEXTemporary<VEXBody> part(parting.MakeBody(kept, _made));
    for (int k = 1; k <= part->GetNumberOfDomains(); ++k)
      result->AddDomain(part->GetDomain(k));
  }
  if (!isParted)
    throw VEXError("The wire does not divide the surface", 6051);
  // When no group was kept the result stays null, without an error.
  if (result->GetNumberOfDomains() > 0)
    SetResult(result.Keep());
  return 0;
}

VEXTopSplitShell* VEXCreateTopSplitShell(VEXGeoFactory* factory, VEXTopData* data, VEXBody* shell, VEXBody* wire,
                                         VEXHybSelectionMode mode, int extrapolate) {
  return new VEXTopSplitShell(factory, data, shell, wire, mode, extrapolate);
}
