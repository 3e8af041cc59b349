#pragma once

#include <vector>

#include "VEXClass.h"

/// A change of an algorithm, with the level at which new computations run it. Static objects.
class VEXSoftwareModification {
public:
  VEXSoftwareModification(const GUID& id, unsigned short level) : _id(id), _level(level) {}
  const GUID& GetId() const { return _id; }
  unsigned short GetCurrentLevel() const { return _level; }
  void SetCurrentLevel(unsigned short level) { _level = level; } // for every later computation of the process

private:
  GUID _id;
  unsigned short _level;
};

/// The levels of one computation. A modification is recorded with its current level when it is first added and never
/// overwritten: a computation that is replayed brings its old levels.
class VEXSoftwareConfiguration : public VEXClass<VEXSoftwareConfiguration, VEXBaseUnknown> {
public:
  void AddModification(const VEXSoftwareModification&);
  int GetModificationLevel(const VEXSoftwareModification&) const; // 0 when never added
  void SetModificationLevel(const VEXSoftwareModification&, int level);

private:
  struct Entry {
    GUID id;
    int level;
  };
  std::vector<Entry> _levels;
};

using VEXSoftwareConfiguration_var = VEXVar<VEXSoftwareConfiguration>;
