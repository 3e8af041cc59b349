/*
 * Records a switch of a feature's points or segments, so that undo reverts it and redo repeats it.
 * The constructor registers the record with the current transaction. Undo and redo both go through
 * Turn, which tells the viewers and flips the undone bit that keeps either from acting twice in a
 * row.
 */
#include "VEXKyDressUpURTransaction.h"

#include "VEXIKyCtrlPointsVisu.h"
#include "VEXIKySegmentVisu.h"
#include "VEXIModelEvents.h"
#include "VEXSpecObjServices.h"
#include "VEXVisManager.h"

VEXKyDressUpURTransaction::VEXKyDressUpURTransaction(const VEXISpecObject_var& feature, VEXVisuModeType mode,
                                                     VEXPathElement* path, const unsigned char& controlPointsSwitched,
                                                     const unsigned char& segmentSwitched)
    : _feature(feature), _mode(mode), _path(path), _segmentSwitched(segmentSwitched),
      _controlPointsSwitched(controlPointsSwitched) {
  // Without a path the viewers could be told nothing later, so such a record isn't registered.
  VEXSpecTransaction* transaction = path && feature ? VEXSpecObjServices::GetCurrentTransaction(feature) : nullptr;
  if (!transaction)
    return;
  transaction->Register(this);
  _isRegistered = true;
}

void VEXKyDressUpURTransaction::UpdateDressUpShowMode(VEXVisuModeType mode) {
  const VEXIModelEvents_var events(_feature);
  if (!events || !_path)
    return;
  VEXModifyVisuMode controlPoints(_feature, VEXIKyCtrlPointsVisu::ClassName(), mode, _path);
  VEXModifyVisuMode segments(_feature, VEXIKySegmentVisu::ClassName(), mode, _path);
  // The batch gets pointers to the two local events, so it has to be dispatched before they go out
  // of scope.
  VEXSOVisuEvents batch;
  if (_controlPointsSwitched)
    batch.Add(&controlPoints);
  if (_segmentSwitched)
    batch.Add(&segments);
  if (!batch.GetSize())
    return;
  events->Dispatch(batch);
  VEXVisManager::GetVisManager()->Commit();
}

void VEXKyDressUpURTransaction::Turn(VEXVisuModeType mode, VEXOsmSetOfVEXISpecObject** features) {
  UpdateDressUpShowMode(mode);
  _state ^= undone;
  if (features && *features)
    (*features)->Add(_feature);
}

void VEXKyDressUpURTransaction::mRefuse(VEXOsmSetOfVEXISpecObject** features) {
  // The record of a switch to off sends on here, and the other way round.
  if (_feature && !(_state & undone))
    Turn(_mode == VEXVisuModeOn ? VEXVisuModeOff : VEXVisuModeOn, features);
}

void VEXKyDressUpURTransaction::mRedo(int, VEXOsmSetOfVEXISpecObject** features) {
  if (_feature && _state & undone)
    Turn(_mode, features);
}
