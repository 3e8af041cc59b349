#pragma once

#include <memory>
#include <span>
#include <vector>

#include "VEXKyBackUp.h"

enum VEXKyBackUpType : int { VEXKyBackUpInteger, VEXKyBackUpDouble, VEXKyBackUpRecord };
/// Reapply: a restored record also refreshes the object it belongs to.
enum VEXKyBackUpRefreshMode : int { VEXKyBackUpReapply, VEXKyBackUpCopyOnly };
enum VEXKyBackUpStackMode : int { VEXKyBackUpNextLevel, VEXKyBackUpSameLevel };

/// The history of a set of variables of the caller, in levels from 1, the state found at construction. The variables
/// stay the caller's; records are read anew at each save and kept as duplicates.
///
/// A move answers 0, or says why it changed nothing. Modes and types may be given as plain numbers.
class VEXKyBackUpStack {
public:
  VEXKyBackUpStack() : VEXKyBackUpStack(0, nullptr, 0, nullptr, 0, nullptr) {}
  VEXKyBackUpStack(int integerCount, int* integers, int doubleCount, double* doubles, int recordCount,
                   VEXKyBackUp** records);
  virtual ~VEXKyBackUpStack();
  VEXKyBackUpStack(const VEXKyBackUpStack&) = delete;
  VEXKyBackUpStack& operator=(const VEXKyBackUpStack&) = delete;

  int Save(int stackMode); // a new level, or the current one again; levels above it are dropped
  /// Next level: one back; same level: two back. 1: nothing to undo, 2: not two levels.
  int Undo(int refreshMode, int stackMode);
  int Redo(int refreshMode);               // 1: nothing to redo
  int Restore(int level, int refreshMode); // 1: no such level
  /// Whether the last move changed a variable, counted from 0; -1 when there is none.
  int IsChanged(int type, int index) const;

private:
  struct Level {
    std::vector<int> integers;
    std::vector<double> doubles;
    std::vector<std::unique_ptr<VEXKyBackUp>> records;
  };
  Level Read() const;
  int MoveTo(int level, int refreshMode);

  std::span<int> _integers;
  std::span<double> _doubles;
  std::span<VEXKyBackUp*> _records;
  Level _before; // what the last move replaced
  std::vector<std::shared_ptr<const Level>> _levels;
  int _current = 0;
};
