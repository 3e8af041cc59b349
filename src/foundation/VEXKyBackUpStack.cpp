/*
 * Copies the caller's variables into numbered levels and writes a chosen level back into them.
 * Save reads the variables and cuts off the levels above; Undo, Redo and Restore check their
 * target and meet in MoveTo. MoveTo first keeps what it replaces, which IsChanged later compares
 * with the variables. The caller's arrays have to outlive the stack, since only spans of them are
 * held.
 */
#include "VEXKyBackUpStack.h"

#include <algorithm>
#include <cmath>

namespace {

// A null array or a negative count gives an empty span, so the other methods need no test for it.
template <class T> std::span<T> Variables(int count, T* first) {
  return {first, static_cast<std::size_t>(first ? std::max(count, 0) : 0)};
}

/// The state as a record of its own. Some kinds of record have none to give.
std::unique_ptr<VEXKyBackUp> StateOf(const VEXKyBackUp* record) {
  return std::unique_ptr<VEXKyBackUp>(record ? record->Duplicate() : nullptr);
}

} // namespace

// Read in the initializer needs the three spans, so they must stay declared before _before. The
// Save then makes level 1.
VEXKyBackUpStack::VEXKyBackUpStack(int integerCount, int* integers, int doubleCount, double* doubles, int recordCount,
                                   VEXKyBackUp** records)
    : _integers(Variables(integerCount, integers)), _doubles(Variables(doubleCount, doubles)),
      _records(Variables(recordCount, records)), _before(Read()) {
  Save(VEXKyBackUpNextLevel);
}

VEXKyBackUpStack::~VEXKyBackUpStack() = default;

VEXKyBackUpStack::Level VEXKyBackUpStack::Read() const {
  Level level{{_integers.begin(), _integers.end()}, {_doubles.begin(), _doubles.end()}, {}};
  for (const VEXKyBackUp* record : _records)
    level.records.push_back(StateOf(record));
  return level;
}

int VEXKyBackUpStack::Save(int mode) {
  Level now = Read();
  if (mode == VEXKyBackUpNextLevel || _current == 0)
    ++_current;
  // With five levels and the third current, a next level keeps three and becomes the fourth; the
  // same level keeps two and becomes the third again.
  _levels.resize(static_cast<std::size_t>(_current - 1));
  _levels.push_back(std::make_shared<const Level>(std::move(now)));
  return 0;
}

int VEXKyBackUpStack::Undo(int refresh, int mode) {
  const int steps = mode == VEXKyBackUpSameLevel ? 2 : 1;
  if (_current < 2)
    return 1;
  // Two steps need at least level 3: from 3 the move goes to 1, from 2 the answer is 2.
  if (_current <= steps)
    return 2;
  return MoveTo(_current - steps, refresh);
}

int VEXKyBackUpStack::Redo(int refresh) { return Restore(_current + 1, refresh); }

int VEXKyBackUpStack::Restore(int level, int refresh) {
  return level < 1 || level > static_cast<int>(_levels.size()) ? 1 : MoveTo(level, refresh);
}

int VEXKyBackUpStack::MoveTo(int number, int refresh) {
  // Set before the refreshes, so that a save made by one of them starts from the level restored.
  _current = number;
  const std::shared_ptr<const Level> kept = _levels[static_cast<std::size_t>(number - 1)];
  const Level& level = *kept; // a refreshed object may cause a save in its place
  std::ranges::copy(_integers, _before.integers.begin());
  std::ranges::copy(_doubles, _before.doubles.begin());
  for (std::size_t i = 0; i < _records.size(); ++i)
    if (_records[i] && _before.records[i])
      _before.records[i]->Copy(_records[i]);
    else if (_records[i])
      _before.records[i] = StateOf(_records[i]);

  std::ranges::copy(level.integers, _integers.begin());
  std::ranges::copy(level.doubles, _doubles.begin());
  std::vector<VEXKyBackUp*> restored;
  for (std::size_t i = 0; i < _records.size(); ++i)
    if (_records[i] && level.records[i]) {
      // A record without a counterpart in the level keeps its present state and is not refreshed.
      _records[i]->Copy(level.records[i].get());
      restored.push_back(level.records[i].get());
    }
  // Refreshes run only after all variables are written, so none meets a half-restored set. They
  // run on the level's own records, which kept holds alive.
  if (refresh == VEXKyBackUpReapply)
    for (VEXKyBackUp* record : restored)
      record->Refresh();
  return 0;
}

int VEXKyBackUpStack::IsChanged(int type, int index) const {
  const auto is = [index](const auto& variables) { return index >= 0 && index < static_cast<int>(variables.size()); };
  // Used only after the range test, as a negative index would turn into a huge number.
  const auto i = static_cast<std::size_t>(index);
  if (type == VEXKyBackUpInteger && is(_integers))
    return _integers[i] != _before.integers[i];
  if (type == VEXKyBackUpDouble && is(_doubles))
    return _doubles[i] != _before.doubles[i]; // true for what is no number
  if (type == VEXKyBackUpRecord && is(_records))
    return !_records[i] || _records[i]->IsEqual(_before.records[i].get()) == 0;
  return -1;
}
