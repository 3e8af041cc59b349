/*
 * Saves the variables of a command and puts them back by means of paired functions. Name files a
 * variable under its role with a function that copies the value and answers another one that
 * writes the copy back. Save calls the first for each slot and stacks the answers as a state;
 * Restore moves _current and calls the second. Slots and states hold plain addresses, so a
 * variable has to exist for as long as it is named.
 */
#include "VEXKyStateBackup.h"

#include <cstdarg>
#include <memory>

#include "VEXKyEndComponent.h"
#include "VEXKySetOfFlipArrow.h"

namespace {

// Reads on until a null pointer, which the caller has to pass last. If first is null, no further
// argument is read.
template <class T> std::vector<T*> ReadPointers(T* first, va_list& others) {
  std::vector<T*> pointers;
  for (T* one = first; one; one = va_arg(others, T*))
    pointers.push_back(one);
  return pointers;
}

/// What is only pointed to can still be read while this is there.
std::vector<VEXBaseUnknown_var> Keep(const auto& objects) { return {objects.begin(), objects.end()}; }

/// Hidden; ends with the last state that has it.
std::shared_ptr<VEXVar<VEXKyFlipArrow>> CopyOf(const VEXKyFlipArrow& shown) {
  // The deleter ends the component before it deletes the handle, once no state shares the copy.
  const std::shared_ptr<VEXVar<VEXKyFlipArrow>> copy(new VEXVar<VEXKyFlipArrow>(new VEXKyFlipArrow(shown)),
                                                     [](auto* arrow) {
                                                       VEXKyEndComponent(*arrow);
                                                       delete arrow;
                                                     });
  (*copy)->SetShowMode(VEXKyFlipArrow::Hidden);
  return copy;
}

} // namespace

// What is saved

void VEXKyStateBackup::Name(Role role, const void* variable, std::function<PutBack()> save) {
  // A null variable gives up the role. States saved earlier keep their entry, but Restore passes
  // over it.
  if (variable)
    _slots[role] = {variable, std::move(save)};
  else
    _slots.erase(role);
}

template <class List> void VEXKyStateBackup::NameList(Role role, List* list) {
  // The list is copied when saved, not when named. kept is not read anywhere; it holds references
  // for as long as the state lasts.
  Name(role, list, [list] { return [list, saved = *list, kept = Keep(*list)] { *list = saved; }; });
}

template <class T> void VEXKyStateBackup::NameArray(Role role, T* items, int* count) {
  Name(role, items, [items, count] {
    // Without a count one element is saved, and a negative count is taken as 0. If 3 were saved
    // and there are 5 now, going back sets the count to 3 and writes the first three; the other
    // two keep their contents.
    const std::vector<T> saved(items, items + (count ? std::max(*count, 0) : 1));
    return [items, count, saved, kept = Keep(saved)] {
      if (count)
        *count = static_cast<int>(saved.size());
      std::copy(saved.begin(), saved.end(), items);
    };
  });
}

template <class T> void VEXKyStateBackup::NameAll(Role role, const std::vector<T*>& variables) {
  // The address of the first variable stands for the whole group, and Restore compares just that
  // one.
  Name(role, variables.empty() ? nullptr : variables.front(), [variables] {
    std::vector<T> saved;
    for (const T* variable : variables)
      saved.push_back(*variable);
    return [variables, saved] {
      for (std::size_t i = 0; i < variables.size(); ++i)
        *variables[i] = saved[i];
    };
  });
}

void VEXKyStateBackup::SetSelection(VEXSO** selection) {
  // Goes through the outer pointer each time, so the command may put another VEXSO there in
  // between. A null one is saved as empty and is left null when going back.
  Name(Selection, selection, [selection] {
    const auto saved = VEXSO_var::Take(new VEXSO);
    if (*selection)
      saved->Gather(*selection);
    return [selection, saved] {
      if (*selection) {
        (*selection)->Empty();
        (*selection)->Gather(saved);
      }
    };
  });
}

void VEXKyStateBackup::SetSelection(VEXListPtrVEXBody* bodies, VEXListPtrVEXGeometry* geometries,
                                    VEXListPtrVEXCell* cells, VEXListValVEXISpecObject_var* features) {
  NameList(Bodies, bodies);
  NameList(Geometries, geometries);
  NameList(Cells, cells);
  NameList(Features, features);
}

void VEXKyStateBackup::SetStatSelection(VEXBody** bodies, int* bodyCount, VEXGeometry** geometries, int* geometryCount,
                                        VEXCell_var* cells1, int* cellCount1, VEXCell_var* cells2, int* cellCount2,
                                        VEXISpecObject_var* features, int* featureCount) {
  NameArray(FixedBodies, bodies, bodyCount);
  NameArray(FixedGeometries, geometries, geometryCount);
  NameArray(FixedCells1, cells1, cellCount1);
  NameArray(FixedCells2, cells2, cellCount2);
  NameArray(FixedFeatures, features, featureCount);
}

void VEXKyStateBackup::SetOrientation(VEXKySetOfFlipArrow* set, unsigned char) {
  Name(Orientation, set, [set] {
    std::vector<std::shared_ptr<VEXVar<VEXKyFlipArrow>>> saved;
    for (int i = 1; i <= set->GetNbArrows(); ++i)
      saved.push_back(CopyOf(*set->GetArrow(i)));
    // The set gets copies of the saved arrows, which stay with the state so that it can be
    // restored again.
    return [set, saved] {
      set->RemoveAll();
      for (const auto& arrow : saved)
        set->Add(new VEXKyFlipArrow(**arrow));
    };
  });
}

void VEXKyStateBackup::SetStatDoubleData(double* first, ...) {
  va_list others;
  va_start(others, first);
  // A call that names nothing leaves no slot behind, so the next one still counts as the first.
  if (!_slots.count(Doubles))
    NameAll(Doubles, ReadPointers(first, others));
  va_end(others);
}

void VEXKyStateBackup::SetStatIntData(int* first, ...) {
  va_list others;
  va_start(others, first);
  if (!_slots.count(Integers))
    NameAll(Integers, ReadPointers(first, others));
  va_end(others);
}

void VEXKyStateBackup::SetDynDoubleData(VEXRawColldouble* first, ...) {
  va_list others;
  va_start(others, first);
  // erase answers 1 if there was a slot, so calls take turns: the first names, the second forgets,
  // a third names again.
  if (!_slots.erase(DoubleLists))
    NameAll(DoubleLists, ReadPointers(first, others));
  va_end(others);
}

void VEXKyStateBackup::SetDynIntData(VEXRawCollint* first, ...) {
  va_list others;
  va_start(others, first);
  if (!_slots.erase(IntegerLists))
    NameAll(IntegerLists, ReadPointers(first, others));
  va_end(others);
}

// States

void VEXKyStateBackup::Save() {
  // Cuts off the states that were taken back. With three states and _current at 1, the second and
  // third go and the new one becomes the second.
  _states.resize(_current);
  std::vector<Saved>& state = _states.emplace_back();
  for (const auto& [role, slot] : _slots)
    state.push_back({role, slot.variable, slot.save()});
  ++_current;
}

void VEXKyStateBackup::Restore(VEXKyState where) {
  // Nothing lies beyond either end. After two saves _current is 2; going back puts back the first
  // state, going back again reaches 0 and changes nothing, and going forward from there puts back
  // the first.
  if (where == PreviousState ? _current == 0 : _current == _states.size())
    return;
  _current += where == PreviousState ? -1 : 1;
  if (!_current)
    return;
  const std::vector<Saved> state = _states[_current - 1]; // an emptied selection may cause a save
  // Skips variables that are no longer named, or whose role now belongs to another address.
  for (const auto& [role, variable, putBack] : state)
    if (const auto slot = _slots.find(role); slot != _slots.end() && slot->second.variable == variable)
      putBack();
}

void VEXKyStateBackup::Reset() { *this = VEXKyStateBackup(); }
