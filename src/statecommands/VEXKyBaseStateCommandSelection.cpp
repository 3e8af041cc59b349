// What a command selects, and what it has made of that.

#include "VEXFrmEditor.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXKyModelServices.h"
#include "VEXLine.h"
#include "VEXMouseEvent.h"
#include "VEXPathElementAgent.h"
#include "VEXPlane.h"

namespace {

// Faces are tried before edges, and the first kind found settles the answer: a path with a planar
// face is refused without a look at its edges. A path with neither is not editable.
bool IsEditable(VEXPathElement* path) {
  VEXISpecObject_var feature;
  VEXBody_var body;
  VEXCell_var cell;
  for (const VEXKyTypeOfGeometry kind : {VEXKyFaceKind, VEXKyEdgeKind}) {
    VEXListPtrVEXGeometry geometries;
    if (FindGeometryInPath(path, feature, body, cell, geometries, kind) > 0)
      return !dynamic_cast<VEXPlane*>(geometries[1]) && !dynamic_cast<VEXLine*>(geometries[1]);
  }
  return false;
}

} // namespace

void VEXKyBaseStateCommand::ManageSelection(VEXPathElementAgent* agent) {
  VEXCSO* const selected = GetCSO();
  if (!agent || !selected)
    return;
  const auto picked = VEXSO_var::Take(new VEXSO);
  if (const VEXSO* values = agent->GetListOfValues())
    for (const VEXPathElement_var& path : values->GetElements())
      if (IsEditable(path))
        picked->AddElement(path);
  const bool isAdded = agent->GetModifier() & VEXControl;
  // Must come before AddSO, since deleting creations calls EmptySO. Without Control this happens
  // even when nothing editable was picked.
  if (!isAdded)
    CancelCreations();
  selected->AddSO(picked, !isAdded);
}

void VEXKyBaseStateCommand::CancelCreations() {
  // Answers whether there was anything to delete. Without a factory the list stays as it is, so a
  // later call can still delete its features.
  const auto remove = [this](VEXListValVEXISpecObject_var& made) {
    if (!_datumFactory || !made.Size())
      return false;
    EmptySO();
    for (const VEXISpecObject_var& feature : made)
      if (feature)
        _datumFactory->Delete(feature);
    made.RemoveAll();
    return true;
  };
  _originals.RecallFormer();
  remove(_createdDatums);
  _originalFeatures.RemoveAll();
  // The journals go only together with the copies; if no copy was deleted they stay.
  if (remove(_keepOriginalCopies))
    _originals.RemoveJournals();
}
