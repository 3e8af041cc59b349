#include "VEXGeometry.h"

#include "VEXEventScope.h"
#include "VEXGeoFactory.h"

VEXGeometry::~VEXGeometry() {
  if (VEXGeoFactory* home = GetHome())
    home->Forget(this);
}

VEXGeoFactory* VEXGeometry::GetHome() const { return _home ? _home->factory : nullptr; }

int VEXGeometry::IsATypeOf(unsigned code) const {
  const unsigned digits = code & 0xF;
  return digits >= 1 && digits <= 8 && (GetTypeCode() ^ code) >> (32 - 4 * digits) == 0;
}

void VEXGeometry::Join() {
  if (_inside || !GetHome())
    return;
  _inside = true;
  AddRef(); // the factory's
  GetHome()->_members.insert(this);
  Enter();
}

void VEXGeometry::DepartIfUnused(int mode, VEXHDKJournalList* journal) {
  if (!_inside || _held || _uses > 0)
    return;
  _inside = false;
  if (VEXGeoFactory* home = GetHome())
    home->_members.erase(this);
  Leave(mode, journal);
  VEXEventScope::AtEnd([this] { Release(); }); // raw pointers stay good until the event is over
}

void VEXGeometry::AddUse() {
  ++_uses;
  Join();
}

void VEXGeometry::RemoveUse(int mode, VEXHDKJournalList* journal) {
  if (_uses > 0 && --_uses == 0 && mode == 1)
    _held = false;
  DepartIfUnused(mode, journal);
}
