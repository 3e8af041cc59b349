#pragma once

#include <map>

#include "VEXBody.h"
#include "VEXHDKJournal.h"

/// What an operation made of which cells, until it is written into a journal.
class VEXCellHistory {
public:
  void Note(VEXHDKJournal::Type, VEXCell* from, VEXCell* to);
  void Keep(VEXCell* cell) { Note(VEXHDKJournal::Keeping, cell, cell); }
  /// Borders of these cells that nothing was noted of: each takes the place of the one that stood there before, else it
  /// was made from what the cells round it came from.
  void NoteBorders(const std::vector<VEXCell*>&);
  bool Knows(VEXCell* result) const { return _sources.contains(result); }
  void Write(VEXHDKJournalList*) const; // null: nowhere

private:
  struct Source {
    VEXHDKJournal::Type type;
    VEXCell_var from;
    bool operator==(const Source& other) const { return type == other.type && from == other.from; }
  };
  void NoteBorder(VEXCell*);

  std::map<VEXCell*, std::vector<Source>> _sources;
  std::vector<VEXCell_var> _results; // in the order in which they were noted
};
