#pragma once

#include <optional>
#include <vector>

#include "VEXKyBaseStateCommand.h"
#include "VEXTopData.h"

/// Base of the commands that work on several bodies at once. Each input has, at its position from 1, a context with a
/// journal of what the command does to it, so that references to its cells hold when it gets its result.
class VEXKyReportBaseStateCommand : public VEXClass<VEXKyReportBaseStateCommand, VEXKyBaseStateCommand> {
public:
  VEXKyReportBaseStateCommand(const VEXString& name, std::uint64_t behaviour, VEXCommandMode mode)
      : VEXClass(name, behaviour, mode, nullptr) {}

  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;

protected:
  using VEXKyBaseStateCommand::UpdateFeature;
  /// With what this journal tells; null: with what the input's context tells since the last update.
  void UpdateFeature(unsigned char emptySelection, const VEXBody_var&, int index, const VEXHDKJournalList*);
  /// A copy to work on, which the context tells of. Who makes it keeps it in _duplicatedBodies.
  HRESULT DuplicateInitialBody(const VEXBody*, VEXBody*& copy, int index, VEXTopData*);
  using VEXKyBaseStateCommand::GetTopData;
  VEXTopData* GetTopData(int index);      // an unknown input gets the next context; null after the end
  HRESULT CleanDuplicatedBody(int index); // and all that is known of that input

  VEXListPtrVEXBody _duplicatedBodies; // removed at the end

private:
  struct Context : VEXTopData {
    using VEXTopData::VEXTopData;
    ~Context() { delete GetJournal(); }
  };
  void CleanDuplicatedBodies();
  void CleanTopDataJournal(int index);
  const VEXHDKJournalList* GetPreviousJournal(int index) const; // null outside
  bool ReturnToOriginal(int index) override;

  std::optional<std::vector<std::unique_ptr<Context>>> _contexts{std::in_place};
  std::vector<std::unique_ptr<VEXHDKJournalList>> _previousJournals; // of the last update; null entries possible
};
