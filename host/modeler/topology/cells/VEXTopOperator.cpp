/*
 * Hands over the result and reports it once.
 */
#include "VEXTopOperator.h"

VEXTopOperator::VEXTopOperator(VEXGeoFactory* factory, VEXTopData* data, int, void*)
    : _factory(factory), _data(data ? *data : VEXTopData()) {}

VEXBody* VEXTopOperator::GetResult(VEXHDKJournalList* journal) {
  if (!journal)
    journal = _data.GetJournal();
  // Without a journal the flag stays unset, so a later call that brings one still reports.
  if (journal && _result && !_reported) {
    _reported = true;
    Report(journal);
  }
  return _result;
}
