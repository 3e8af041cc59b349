#pragma once

#include "VEXHDKJournal.h"

/// The context of a topological computation: levels and journal, neither of them owned.
class VEXTopData {
public:
  explicit VEXTopData(VEXSoftwareConfiguration* configuration = nullptr, VEXHDKJournalList* journal = nullptr)
      : _configuration(configuration), _journal(journal) {}
  VEXSoftwareConfiguration* GetSoftwareConfiguration() const { return _configuration; }
  VEXHDKJournalList* GetJournal() const { return _journal; }
  void SetJournal(VEXHDKJournalList* journal) { _journal = journal; } // the old one is the caller's

private:
  VEXSoftwareConfiguration_var _configuration;
  VEXHDKJournalList* _journal;
};
using VEXListPtrVEXTopData = VEXListPtr<VEXTopData>;
