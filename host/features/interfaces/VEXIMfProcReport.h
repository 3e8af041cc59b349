#pragma once

#include "VEXBody.h"
#include "VEXHDKJournal.h"

class VEXSoftwareConfiguration;

/// Carries a result, with what became of each cell, into a feature that has no build of its own.
class VEXIMfProcReport : public VEXClass<VEXIMfProcReport, VEXBaseUnknown> {
public:
  virtual void SetSoftwareConfiguration(VEXSoftwareConfiguration*) = 0;
  virtual VEXHDKJournalList* GetJournal() = 0; // no reference added; the caller fills it
  /// With option 7 the next update of the feature takes the body, its cells named by the journal.
  virtual void StoreBody(VEXBody*, int option) = 0;
  virtual void Reset() = 0; // empties both
};
using VEXIMfProcReport_var = VEXVar<VEXIMfProcReport>;
