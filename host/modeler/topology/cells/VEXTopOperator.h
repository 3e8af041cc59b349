#pragma once

#include "VEXBody.h"
#include "VEXGeoOperator.h"
#include "VEXTopData.h"

/// Base of the operators on bodies. It keeps a copy of the context it was given, never changes its inputs and hands
/// over its result. What it did is written into a journal when the result is first taken.
class VEXTopOperator : public VEXHDKOperator {
public:
  VEXTopOperator(VEXGeoFactory*, VEXTopData*, int freeze = 1, void* extension = nullptr);

  virtual int Run() { return 0; } // 0 done
  virtual VEXBody* GetResult() { return GetResult(nullptr); }
  virtual VEXBody* GetResult(VEXHDKJournalList*); // null: the journal of the context
  VEXTopData* GetTopData() { return &_data; }
  void SetTopData(VEXTopData* data) { _data = data ? *data : VEXTopData(); }
  void SetResult(VEXBody* result) { _result = result, _reported = false; }
  void SetFreezeMode(int) {}
  void WriteReport(VEXHDKJournalList* journal) { Report(journal); }

protected:
  virtual void Report(VEXHDKJournalList*) {}
  VEXGeoFactory* GetFactory() const { return _factory; }
  VEXBody* Result() const { return _result; }

private:
  VEXGeoFactory* _factory;
  VEXTopData _data;
  VEXBody_var _result;
  bool _reported = false;
};

template <class Operator> Operator* VEXReadyTop(std::unique_ptr<Operator> made, VEXSkillValue skill) {
  if (skill == 0)
    made->Run();
  return made.release();
}
