/*
 * Walks gathered points one after another and keeps the use counts of a macro point's members.
 * Append and Remove touch those counts only while the macro point is in a container; Enter and
 * Leave go through the whole list.
 */
#include "VEXPoint.h"

#include <algorithm>

VEXPoint* VEXGatheredPoints::GetNext(VEXPoint* after) const {
  auto place = _points.begin();
  if (after) {
    place = std::find_if(_points.begin(), _points.end(), [after](VEXPoint* point) { return point == after; });
    if (place != _points.end())
      ++place;
  }
  return place == _points.end() ? nullptr : static_cast<VEXPoint*>(*place);
}

void VEXMacroPoint::Append(VEXPoint* point) {
  _points.emplace_back(point);
  if (GetContainer())
    point->AddUse();
  Change();
}

void VEXMacroPoint::Remove(VEXPoint* point) {
  // Holds the point while the list lets go of it, because it is still needed for RemoveUse below.
  const VEXPoint_var kept(point);
  if (std::erase_if(_points, [point](VEXPoint* other) { return other == point; }) && GetContainer())
    kept->RemoveUse();
  Change();
}

void VEXMacroPoint::Enter() {
  for (VEXPoint* point : _points)
    point->AddUse();
}

void VEXMacroPoint::Leave(int mode, VEXHDKJournalList* journal) {
  for (VEXPoint* point : _points)
    point->RemoveUse(mode, journal);
}
