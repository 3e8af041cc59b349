/*
 * Saves the state, axis and plane index of the current editor's compass and puts them back on
 * Refresh. The constructor looks the compass up and takes a first snapshot; a later update takes a
 * new one. Duplicate and Copy pass on these three values only, so each object stays tied to the
 * compass that its own constructor found.
 */
#include "VEXKyCompassBackUp.h"

#include "VEXFrmEditor.h"

namespace {

bool AreSame(const VEXMathDirection& a, const VEXMathDirection& b) {
  return (VEXMathVector(a) - VEXMathVector(b)).Norm() < 0.0001;
}

} // namespace

VEXKyCompassBackUp::VEXKyCompassBackUp() {
  if (const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor())
    _compass = editor->Get3DCompass();
  UpdateWithCurrentCompassPosition();
}

void VEXKyCompassBackUp::UpdateWithCurrentCompassPosition() {
  if (!_compass)
    return;
  _state = _compass->GetState();
  _compass->GetPosition(_axis);
  VEXMathPlane plane;
  _compass->GetPlane(plane);
  const VEXMathDirection directions[] = {_axis.GetFirstDirection(), _axis.GetSecondDirection(),
                                         _axis.GetThirdDirection()};
  // The index is the i for which the plane's two directions match axis directions i and i + 1,
  // counted round: third and first give 2. Without a match the earlier index stays.
  for (int i = 0; i < 3; ++i)
    if (AreSame(plane.GetFirstDirection(), directions[i]) &&
        AreSame(plane.GetSecondDirection(), directions[(i + 1) % 3])) {
      _planeIndex = i;
      return;
    }
}

void VEXKyCompassBackUp::GetCompassParameters(VEXCompassState& state, VEXMathAxis& axis, int& planeIndex) const {
  state = _state, axis = _axis, planeIndex = _planeIndex;
}

void VEXKyCompassBackUp::SetCompassParameters(VEXCompassState state, const VEXMathAxis& axis, int planeIndex) {
  _state = state, _axis = axis, _planeIndex = planeIndex;
}

void VEXKyCompassBackUp::Refresh() {
  if (!_compass)
    return;
  _compass->SetState(0);
  _compass->SetPosition(_axis);
  _compass->SetPlaneIndex(_planeIndex);
  // Comes last, so that the saved state replaces the 0 set above.
  _compass->SetState(_state);
}

VEXKyBackUp* VEXKyCompassBackUp::Duplicate() const {
  // The constructor takes a snapshot of the live compass, which the saved values then overwrite.
  auto* copy = new VEXKyCompassBackUp;
  copy->SetCompassParameters(_state, _axis, _planeIndex);
  return copy;
}

void VEXKyCompassBackUp::Copy(const VEXKyBackUp* other) {
  const auto* same = dynamic_cast<const VEXKyCompassBackUp*>(other);
  // A subclass passes the cast, but is copied only if it has the same class name.
  if (same && same->ClassName() == ClassName())
    SetCompassParameters(same->_state, same->_axis, same->_planeIndex);
}
