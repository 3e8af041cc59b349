#pragma once

#include "VEXBody.h"
#include "VEXHDKJournal.h"

class VEXISpecObject;
using VEXISpecObject_var = VEXVar<VEXISpecObject>;

/// Which objects of an order are meant.
enum VEXKyJournalObjects { VEXKyFirstObjects = 2, VEXKyLastObjects = 4 };

/// Filters, combines and completes journals. A kept object counts as its own result.
class VEXKyJournalServices {
public:
  HRESULT GetObjects(const VEXHDKJournalList*, int objects, VEXListPtrVEXGeometry&, int excludedType) const;
  /// One journal after the other.
  HRESULT GetAddition(const VEXHDKJournalList* first, const VEXHDKJournalList* second, VEXHDKJournalList* sum) const;
  /// The second journal told from the results of the first.
  HRESULT GetSubstraction(const VEXHDKJournalList* first, const VEXHDKJournalList* second,
                          VEXHDKJournalList* difference) const;
  HRESULT Inverse(const VEXHDKJournalList*, VEXHDKJournalList* inverse) const;

  /// A new journal, the caller's, of the orders that each made one cell of the output. Parents that are no cells of the
  /// input are left out; if wanted, those of another dimension as well.
  HRESULT GetCleanJournal(const VEXHDKJournalList*, const VEXBody_var& input, const VEXBody_var& output,
                          unsigned char checkDimensions, VEXHDKJournalList*& clean) const;
  HRESULT GetCleanJournal(const VEXHDKJournalList*, const VEXBody_var& output, VEXHDKJournalList*& clean) const;
  /// 1 when every cell of the bodies asked for is mentioned.
  unsigned char IsValid(const VEXHDKJournalList*, const VEXBody_var& input, const VEXBody_var& output,
                        int objects) const;

  /// Cells beyond the body that this one bounds come and go, so that orders about them lead back to the body.
  HRESULT InsertBoundedCellsOrders(VEXHDKJournalList*, const VEXCell*, const VEXBody*) const;

  // The cells reported anew, with the numbers by which features name them.
  HRESULT CreateGenericNamingReportFromReferenceBody(VEXHDKJournalList*&, VEXBody*& result, VEXBody*& reference) const;
  HRESULT CreateGenericNamingReportFromSpec(VEXHDKJournalList*&, VEXISpecObject_var&) const;
};
