#pragma once

#include <memory>
#include <span>
#include <vector>

#include "VEXKyBackUp.h"

enum VEXKyBackUpType { VEXKyBackUpInteger, VEXKyBackUpDouble, VEXKyBackUpRecord };
/// Reapply: a restored record also refreshes the object it belongs to.
enum VEXKyBackUpRefreshMode { VEXKyBackUpReapply, VEXKyBackUpCopyOnly };
enum VEXKyBackUpStackMode { VEXKyBackUpNextLevel, VEXKyBackUpSameLevel };

/// The history of a set of variables of the caller, in levels from 1, the state found at construction. The variables
/// stay the caller's; records are read anew at each save and kept as duplicates.
///
/// A move answers 0, or says why it changed nothing.
class VEXKyBackUpStack {
public:
  VEXKyBackUpStack() : VEXKyBackUpStack(0, nullptr, 0, nullptr, 0, nullptr) {}
  VEXKyBackUpStack(int integerCount, int* integers, int doubleCount, double* doubles, int recordCount,
                   VEXKyBackUp** records);
  virtual ~VEXKyBackUpStack();
  VEXKyBackUpStack(const VEXKyBackUpStack&) = delete;
  VEXKyBackUpStack& operator=(const VEXKyBackUpStack&) = delete;

  int Save(VEXKyBackUpStackMode); // a new level, or the current one again; levels above it are dropped
  /// Next level: one back; same level: two back. 1: nothing to undo, 2: not two levels.
  int Undo(VEXKyBackUpRefreshMode, VEXKyBackUpStackMode);
  int Redo(VEXKyBackUpRefreshMode);               // 1: nothing to redo
  int Restore(int level, VEXKyBackUpRefreshMode); // 1: no such level
  /// Whether the last move changed a variable, counted from 0; -1 when there is none.
  int IsChanged(VEXKyBackUpType, int index) const;

private:
  struct Level {
    std::vector<int> integers;
    std::vector<double> doubles;
    std::vector<std::unique_ptr<VEXKyBackUp>> records;
  };
  Level Read() const;
  int MoveTo(int level, VEXKyBackUpRefreshMode);

  std::span<int> _integers;
  std::span<double> _doubles;
  std::span<VEXKyBackUp*> _records;
  Level _before; // what the last move replaced
  std::vector<std::shared_ptr<const Level>> _levels;
  int _current = 0;
};
