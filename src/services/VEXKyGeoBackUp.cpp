/*
 * Keeps a history of buffers for undo and redo. Read captures the present values, Apply writes a
 * state back and announces the geometry if a feature and factory are known. The constructors
 * record the first state, so the history is never empty and state 0 can always be restored.
 */
#include "VEXKyGeoBackUp.h"

#include "VEXKyDocumentServices.h"
#include "VEXKyGeometryAnnouncement.h"

VEXKyGeoBackUp::VEXKyGeoBackUp(VEXGeometry* geometry, VEXISpecObject_var feature, int* integer)
    : _geometry(geometry), _integer(integer), _feature(feature),
      _factory(feature ? VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr)) : VEXIKyDatumFactory_var()) {
  _history.push_back(Read());
}

VEXKyGeoBackUp::VEXKyGeoBackUp(VEXMathAxis* axis, VEXSurParam* param) : _axis(axis), _param(param) {
  _history.push_back(Read());
}

VEXKyGeoBackUp::Buffer VEXKyGeoBackUp::Read() const {
  return _geometry ? std::make_unique<VEXKyBufferOfGeometry>(_geometry, _integer)
                   : std::make_unique<VEXKyBufferOfGeometry>(_axis, _param);
}

// With four states and the second present, a plain save drops the last two and appends a third.
// Replacing drops just the last state, whichever is present.
void VEXKyGeoBackUp::Save(int replaceLast) {
  _history.resize(replaceLast ? _history.size() - 1 : _present + 1);
  _history.push_back(Read());
  _present = _history.size() - 1;
}

// Stops at the first state, which is then applied again.
void VEXKyGeoBackUp::Undo(int fromLast) {
  const std::size_t from = fromLast == 1 ? _history.size() - 1 : _present;
  _present = from ? from - 1 : 0;
  Apply(_present);
}

void VEXKyGeoBackUp::Redo() {
  if (_present + 1 < _history.size())
    ++_present;
  Apply(_present);
}

void VEXKyGeoBackUp::Restore() { Apply(0); }

void VEXKyGeoBackUp::Apply(std::size_t state) {
  _history[state]->Apply();
  if (_feature && _factory)
    VEXKyAnnounceGeometry(_feature, _factory, 1);
}

// Counts back from the end of the history, not from the present state, so undoing doesn't change
// the answer.
const VEXKyBufferOfGeometry* VEXKyGeoBackUp::Find(int which) const {
  const auto fromLast = static_cast<std::size_t>(which);
  if (!_geometry || which < 0 || which > 2 || (which && _history.size() <= fromLast))
    return nullptr;
  return which ? _history[_history.size() - 1 - fromLast].get() : _history.front().get();
}

const VEXMathGridOfPoints* VEXKyGeoBackUp::GetArrayOfPoints(int which) const {
  const VEXKyBufferOfGeometry* buffer = Find(which);
  return buffer ? buffer->GetArrayOfPoints() : nullptr;
}

const VEXSurParam* VEXKyGeoBackUp::GetArrayOfParams(int which) const {
  const VEXKyBufferOfGeometry* buffer = Find(which);
  return buffer ? buffer->GetArrayOfParams() : nullptr;
}
