#include "VEXKyStateBackup.h"

#include <cstdarg>

#include "VEXKyEndComponent.h"
#include "VEXKySetOfFlipArrow.h"

namespace {

template <class T> std::vector<T*> ReadPointers(T* first, va_list& others) {
  std::vector<T*> pointers;
  for (T* one = first; one; one = va_arg(others, T*))
    pointers.push_back(one);
  return pointers;
}

template <class T> void Read(const T* variable, std::optional<T>& saved) {
  if (variable)
    saved = *variable;
}
template <class T> void Write(T* variable, const std::optional<T>& saved) {
  if (variable && saved)
    *variable = *saved;
}

template <class T> void Read(const std::vector<T*>& variables, std::vector<T>& saved) {
  for (const T* variable : variables)
    saved.push_back(*variable);
}
template <class T> void Write(const std::vector<T*>& variables, const std::vector<T>& saved) {
  for (std::size_t i = 0; i < std::min(variables.size(), saved.size()); ++i)
    *variables[i] = saved[i];
}

} // namespace

template <class T> void VEXKyStateBackup::Array<T>::Read(std::optional<std::vector<T>>& saved) const {
  if (items)
    saved.emplace(items, items + (count ? std::max(*count, 0) : 1));
}

template <class T> void VEXKyStateBackup::Array<T>::Write(const std::optional<std::vector<T>>& saved) const {
  if (!items || !saved)
    return;
  if (count)
    *count = static_cast<int>(saved->size());
  std::copy_n(saved->begin(), count ? saved->size() : std::min<std::size_t>(saved->size(), 1), items);
}

// What is saved

void VEXKyStateBackup::SetSelection(VEXListPtrVEXBody* bodies, VEXListPtrVEXGeometry* geometries,
                                    VEXListPtrVEXCell* cells, VEXListValVEXISpecObject_var* features) {
  _bodies = bodies;
  _geometries = geometries;
  _cells = cells;
  _features = features;
}

void VEXKyStateBackup::SetStatSelection(VEXBody** bodies, int* bodyCount, VEXGeometry** geometries, int* geometryCount,
                                        VEXCell_var* cells1, int* cellCount1, VEXCell_var* cells2, int* cellCount2,
                                        VEXISpecObject_var* features, int* featureCount) {
  _fixedBodies = {bodies, bodyCount};
  _fixedGeometries = {geometries, geometryCount};
  _fixedCells1 = {cells1, cellCount1};
  _fixedCells2 = {cells2, cellCount2};
  _fixedFeatures = {features, featureCount};
}

void VEXKyStateBackup::SetOrientation(VEXKySetOfFlipArrow* set, unsigned char) { _orientation = set; }

void VEXKyStateBackup::SetStatDoubleData(double* first, ...) {
  va_list others;
  va_start(others, first);
  if (_doubles.empty())
    _doubles = ReadPointers(first, others);
  va_end(others);
}

void VEXKyStateBackup::SetStatIntData(int* first, ...) {
  va_list others;
  va_start(others, first);
  if (_integers.empty())
    _integers = ReadPointers(first, others);
  va_end(others);
}

void VEXKyStateBackup::SetDynDoubleData(VEXRawColldouble* first, ...) {
  va_list others;
  va_start(others, first);
  _doubleLists = _doubleLists.empty() ? ReadPointers(first, others) : std::vector<VEXRawColldouble*>();
  va_end(others);
}

void VEXKyStateBackup::SetDynIntData(VEXRawCollint* first, ...) {
  va_list others;
  va_start(others, first);
  _integerLists = _integerLists.empty() ? ReadPointers(first, others) : std::vector<VEXRawCollint*>();
  va_end(others);
}

// States

void VEXKyStateBackup::Save() {
  State state;
  SaveSelection(state);
  Read(_doubles, state.doubles);
  Read(_integers, state.integers);
  Read(_doubleLists, state.doubleLists);
  Read(_integerLists, state.integerLists);
  SaveOrientation(state);
  _states.resize(_current);
  _states.push_back(std::move(state));
  ++_current;
}

void VEXKyStateBackup::Restore(VEXKyState where) {
  if (where == PreviousState ? _current == 0 : _current == _states.size())
    return;
  _current += where == PreviousState ? -1 : 1;
  if (!_current)
    return;
  const State state = _states[_current - 1]; // an emptied selection may cause a save
  RestoreSelection(state);
  Write(_doubles, state.doubles);
  Write(_integers, state.integers);
  Write(_doubleLists, state.doubleLists);
  Write(_integerLists, state.integerLists);
  RestoreOrientation(state);
}

void VEXKyStateBackup::Reset() { *this = VEXKyStateBackup(); }

void VEXKyStateBackup::SaveSelection(State& state) const {
  if (_selection) {
    state.selection = VEXSO_var::Take(new VEXSO);
    if (*_selection)
      state.selection->Gather(*_selection);
  }
  Read(_bodies, state.bodies);
  Read(_geometries, state.geometries);
  Read(_cells, state.cells);
  Read(_features, state.features);
  _fixedBodies.Read(state.fixedBodies);
  _fixedGeometries.Read(state.fixedGeometries);
  _fixedCells1.Read(state.fixedCells1);
  _fixedCells2.Read(state.fixedCells2);
  _fixedFeatures.Read(state.fixedFeatures);
  KeepReadable(state);
}

void VEXKyStateBackup::KeepReadable(State& state) const {
  const auto keep = [&state](const auto& objects) {
    if (objects)
      state.kept.insert(state.kept.end(), objects->begin(), objects->end());
  };
  keep(state.bodies);
  keep(state.geometries);
  keep(state.cells);
  keep(state.fixedBodies);
  keep(state.fixedGeometries);
}

void VEXKyStateBackup::RestoreSelection(const State& state) const {
  if (_selection && *_selection && state.selection) {
    (*_selection)->Empty();
    (*_selection)->Gather(state.selection);
  }
  Write(_bodies, state.bodies);
  Write(_geometries, state.geometries);
  Write(_cells, state.cells);
  Write(_features, state.features);
  _fixedBodies.Write(state.fixedBodies);
  _fixedGeometries.Write(state.fixedGeometries);
  _fixedCells1.Write(state.fixedCells1);
  _fixedCells2.Write(state.fixedCells2);
  _fixedFeatures.Write(state.fixedFeatures);
}

void VEXKyStateBackup::SaveOrientation(State& state) const {
  if (!_orientation)
    return;
  state.arrows.emplace();
  for (int i = 1; i <= _orientation->GetNbArrows(); ++i) {
    const Arrow copy(new VEXVar<VEXKyFlipArrow>(new VEXKyFlipArrow(*_orientation->GetArrow(i))), [](auto* arrow) {
      VEXKyEndComponent(*arrow);
      delete arrow;
    });
    (*copy)->SetShowMode(VEXKyFlipArrow::Hidden);
    state.arrows->push_back(copy);
  }
}

void VEXKyStateBackup::RestoreOrientation(const State& state) const {
  if (!_orientation || !state.arrows)
    return;
  _orientation->RemoveAll();
  for (const Arrow& arrow : *state.arrows)
    _orientation->Add(new VEXKyFlipArrow(**arrow));
}
