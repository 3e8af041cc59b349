/*
 * Keeps both sides of the tie in step: _reps here and _lists in each rep. A change climbs from a
 * list to its father and on to the father's lists, until a list without a father calls _changed.
 */
#include "VEXRepList.h"

#include <algorithm>

#include "VEXRep.h"

namespace {
bool Holds(const std::vector<VEXRepList*>& lists, const VEXRepList* list) {
  return std::find(lists.begin(), lists.end(), list) != lists.end();
}
} // namespace

bool VEXRepList::Add(VEXRep* rep) {
  if (!rep || rep == _father || Holds(rep->_lists, this))
    return false;
  rep->_lists.push_back(this);
  _reps.push_back(rep);
  TellChange();
  return true;
}

bool VEXRepList::Remove(VEXRep* rep) {
  const auto place = std::find(_reps.rbegin(), _reps.rend(), rep); // most often the last one
  if (place == _reps.rend())
    return false;
  // A reverse iterator's base lies one further on, hence the step: for the last rep it gives end()
  // - 1.
  _reps.erase(std::next(place).base());
  std::erase(rep->_lists, this);
  TellChange();
  return true;
}

void VEXRepList::Replace(VEXRep* old, VEXRep* now) {
  const auto place = std::find(_reps.begin(), _reps.end(), old);
  if (place == _reps.end())
    return;
  // A rep stands in a list once, so if the new one is there already, the old one just leaves.
  if (!now || Holds(now->_lists, this)) {
    Remove(old);
    return;
  }
  std::erase(old->_lists, this);
  now->_lists.push_back(this);
  *place = now;
  TellChange();
}

void VEXRepList::Clear() {
  Drop();
  TellChange();
}

void VEXRepList::TellChange() const {
  if (_father)
    _father->TellChange();
  else if (_changed)
    _changed();
}

// Tells nobody, as the destructor uses it too; Clear tells afterwards.
void VEXRepList::Drop() {
  for (VEXRep* rep : _reps)
    std::erase(rep->_lists, this);
  _reps.clear();
}
