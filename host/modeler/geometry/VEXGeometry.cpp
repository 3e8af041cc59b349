/*
 * Decides when geometry enters and leaves its factory, by one hold flag and a count of uses. Join
 * takes the factory's reference and announces the object to what it stands on; DepartIfUnused
 * undoes both once neither hold nor use remains.
 */
#include "VEXGeometry.h"

#include <atomic>

#include "VEXEventScope.h"
#include "VEXGeoFactory.h"

VEXGeometry::~VEXGeometry() {
  if (VEXGeoFactory* home = GetHome())
    home->Forget(this);
}

VEXGeoFactory* VEXGeometry::GetHome() const { return _home ? _home->factory : nullptr; }

double VEXGeometry::GetModelSize() const {
  const VEXGeoFactory* home = GetHome();
  return (home ? home->GetToleranceObject() : VEXGetDefaultTolerance()).GetModelSize();
}

int VEXGeometry::IsATypeOf(unsigned code) const {
  const unsigned digits = code & 0xF;
  // A last digit of 3 compares the top three digits, by a shift of 20 bits. Digit 0 is refused, as
  // it would shift by all 32.
  return digits >= 1 && digits <= 8 && (GetTypeCode() ^ code) >> (32 - 4 * digits) == 0;
}

std::uint64_t VEXGeometry::NextStamp() {
  static std::atomic<std::uint64_t> last = 1;
  return ++last;
}

std::shared_ptr<void>& VEXGeometry::PlaceOf(const std::type_info& type) const {
  for (auto& [known, place] : _kept)
    if (*known == type)
      return place;
  // The reference lasts only until another type is added, since the vector may move its slots; the
  // kept objects stay where they are.
  return _kept.emplace_back(&type, nullptr).second;
}

void VEXGeometry::Join() {
  if (_inside || !GetHome())
    return;
  // Marked before Enter, so a call that comes back to Join ends at the test above.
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
  // In mode 1 the end of the last use ends the hold as well, so removal spreads to what only the
  // removed object used.
  if (_uses > 0 && --_uses == 0 && mode == 1)
    _held = false;
  DepartIfUnused(mode, journal);
}
