/*
 * Computes where the cutting elements meet a body. CutByEach takes the elements one at a time and
 * gathers what they leave on the body, while CutByAll joins them into one wire first. Both come
 * down to Intersect, which chooses between meeting in space and meeting as seen along a direction,
 * and notes a miss. When extrapolation is on, wires are lengthened through GetExtension before
 * they cut.
 */
#include "VEXApplicationFrame.h"
#include "VEXDlgNotify.h"
#include "VEXFrmWindow.h"
#include "VEXKyBodyTools.h"
#include "VEXKyBreakServices.h"
#include "VEXKyGlobalBreakOperImpl.h"
#include "VEXKyProjectionReport.h"
#include "VEXMsgCatalog.h"
#include "VEXTopologicalOperator.h"

namespace {

/// Elements that repeat each other are mostly a mistake.
void PointOutDoubledEdges() {
  VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  VEXDialog* window = frame ? frame->GetMainWindow() : nullptr;
  // Without a main window there is nobody to tell, and the operator goes on silently.
  if (!window)
    return;
  const VEXString catalogue = "VEXKyGlobalBreakOperImpl";
  auto* const panel = new VEXDlgNotify(window, "Warning", 0x100000);
  panel->DisplayBlocked(VEXMsgCatalog::BuildMessage(catalogue, "Warning.Message"),
                        VEXMsgCatalog::BuildMessage(catalogue, "Warning.Title"));
  panel->RequestDelayedDestruction();
}

} // namespace

VEXBody* VEXKyGlobalBreakOperImpl::Intersect(const VEXBody* body, const VEXBody* cutting, bool isNoted) {
  const int ofBody = VEXKyBreakServices::GetDimension(body), ofCutting = VEXKyBreakServices::GetDimension(cutting);
  const bool areWires = ofBody == 1 && ofCutting == 1;
  const bool mayBeSeen = (ofBody == 1 && ofCutting <= 1) || (ofBody == 2 && ofCutting == 1);
  // Two wires need mode 1 and a direction to be seen along it. A point on a wire or a wire on a
  // surface needs only a mode other than 0, and the direction handed over may then be null.
  const bool isSeen = mayBeSeen && (areWires ? _seesAlong == 1 && _direction : _seesAlong != 0);
  VEXBody *onCutting = nullptr, *onBody = nullptr;
  VEXKyBreakServices::DefineIntersectionObject(
      _factory, &_context, isSeen, isSeen && _direction ? &*_direction : nullptr, cutting, body, onCutting, onBody);
  if (!onBody && isNoted) {
    // Two wires that miss in space have a diagnostic of their own only while extrapolation is off.
    if (_seesAlong != 0)
      Note(areWires ? WiresMissedAlongDirection : MissedAlongDirection);
    else
      Note(areWires && _extrapolation == 0 ? WiresMissedInSpace : MissedInSpace);
  }
  return onBody;
}

VEXKyWireExtension VEXKyGlobalBreakOperImpl::GetExtension() {
  // Trial cuts made by the extension pass false, so their misses don't become the diagnostic. The
  // callbacks and the direction point into this operator, so the extension must not outlive it.
  return VEXKyWireExtension(_factory, _context,
                            {.mode = _extrapolation,
                             .direction = _direction ? &*_direction : nullptr,
                             .cut = [this](auto* body, auto* cutting) { return Intersect(body, cutting, false); },
                             .noteFailure = [this] { Note(NotExtended); }});
}

/// An element that can't cut costs the others nothing.
VEXBody* VEXKyGlobalBreakOperImpl::CutByEach(int number, Growth* growth) {
  Temporary cut = NewBody();
  // Each element runs in its own context: when one breaks off, the miss is noted and the loop goes
  // on with the next.
  for (int i = 1; i <= _cuttings.Size(); ++i)
    if (_cuttings[i] && !VEXXHContext::Run([&] { AddDomains(Hold(CutOneBy(number, i, growth)), cut); }))
      Note(MissedInSpace);
  // A grown body also needs cuts where it used to end. If they can't be made, the grown body is
  // given up.
  if (growth && growth->body && !GetExtension().CutAtOldEnds(_bodies[number], *growth, cut))
    growth->body = {};
  return cut.Keep();
}

VEXBody* VEXKyGlobalBreakOperImpl::CutOneBy(int number, int cutting, Growth* growth) {
  VEXBody *body = _bodies[number], *element = _cuttings[cutting];
  const int ofBody = VEXKyBreakServices::GetDimension(body), ofCutting = VEXKyBreakServices::GetDimension(element);
  if (_extrapolation == 0)
    return Intersect(body, element, true);
  if (ofBody == 1) {
    const Temporary longer =
        Hold(growth ? GetExtension().MakeMeet({body, _bodySides[number]}, {element, _cuttingSides[cutting]}, *growth)
                    : nullptr);
    // Must follow MakeMeet, which may have grown the body. The growth is shared by all cuttings of
    // this body, so a later one meets the body as already grown.
    return Intersect(growth && growth->body ? growth->body : body, longer ? longer : element, true);
  }
  VEXKyCuttingTrial trial(_context);
  const Temporary longer =
      Hold(ofBody == 2 && ofCutting == 1 ? GetExtension().LengthenOnSurface(element, body, true) : nullptr);
  Temporary cut = Hold(Intersect(body, longer ? longer : element, true));
  // Two surfaces meet in a wire that may end inside the body, so it is lengthened on the body. If
  // that fails, the wire goes out as it was found.
  VEXBody* toBorder =
      cut && ofBody == 2 && ofCutting == 2 ? GetExtension().LengthenOnSurface(cut, body, false) : nullptr;
  return trial.End(toBorder ? toBorder : cut.Keep());
}

/// Surfaces give wires, which are joined with the others first.
VEXBody* VEXKyGlobalBreakOperImpl::CutByAll(VEXBody* body, VEXKyReportStack& reports) {
  {
    // These cuts serve the report alone and go at the end of the block; the cut that counts is
    // made below.
    std::vector<Temporary> cuts; // the report needs them
    for (const VEXBody* cutting : _cuttings)
      if (cutting)
        cuts.push_back(Hold(Intersect(body, cutting, true)));
    AddCuttingReport<VEXKyProjectionReport>(reports);
  }
  VEXListPtrVEXBody wires, surfaces;
  // Points are left out, as they can't be joined into a wire.
  for (VEXBody* cutting : _cuttings)
    if (const int dimension = VEXKyBreakServices::GetDimension(cutting); dimension == 1 || dimension == 2)
      (dimension == 1 ? wires : surfaces).Append(cutting);
  const Temporary joined = Hold(surfaces.Size() > 1 ? Assemble(surfaces, 100) : nullptr);
  const Temporary ofSurfaces =
      Hold(surfaces.Size() > 0 ? Intersect(body, joined ? joined : surfaces[1], true) : nullptr);
  // The wire left by the surfaces counts as one more: two wires and two surfaces make three wires
  // to join.
  if (ofSurfaces)
    wires.Append(ofSurfaces);
  const Temporary joinedWires = Hold(wires.Size() > 1 ? JoinWires(wires) : nullptr);
  VEXBody* wire = joinedWires ? joinedWires : wires[1];
  const Temporary longer =
      Hold(wire && _extrapolation != 0 ? GetExtension().LengthenOnSurface(wire, body, true) : nullptr);
  return wire ? Intersect(body, longer ? longer : wire, true) : nullptr;
}

VEXBody* VEXKyGlobalBreakOperImpl::JoinWires(VEXListPtrVEXBody& wires) {
  int edges = 0;
  for (const VEXBody* wire : wires)
    edges += GetCells(wire, 1).Size();
  VEXBody* joined = Assemble(wires, 100);
  // Assembling merges edges that coincide. Wires of 3 and 2 edges that share one come out with 4
  // instead of 5, and the user is told.
  if (joined && GetCells(joined, 1).Size() < edges)
    PointOutDoubledEdges();
  return joined;
}

/// The wires of a cut, domain by domain of the body that they lie on.
VEXBody* VEXKyGlobalBreakOperImpl::FollowBody(VEXBody* cut, VEXBody* body) {
  // The first domain speaks for the whole cut; a cut made of points has no wires to follow.
  if (cut->GetNumberOfDomains() == 0 || cut->GetDomain(1)->GetDimension() != 1)
    return nullptr;
  Temporary wires = NewBody();
  VEXTopCutting::ActivateCutting(cut, body, 0);
  // A failure inside ends only this block, so the cutting is deactivated in either case. Wires
  // made up to then are not handed out.
  const bool isDone = VEXXHContext::Run([&] {
    VEXTopologicalOperator tools(_factory, &_context);
    for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
      tools.CreateWiresFromCuttings(body, body->GetDomain(i), wires, 1);
  });
  VEXTopCutting::DesactivateCutting(cut);
  return isDone ? wires.Keep() : nullptr;
}
