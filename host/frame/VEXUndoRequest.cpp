#include "VEXUndoRequest.h"

#include <algorithm>

#include "VEXCommandSelector.h"
#include "VEXDiaNoEngine.h"
#include "VEXFirstError.h"
#include "VEXFrmEditor.h"

namespace {

int NextNumber() {
  static int last = 0;
  return ++last;
}

int CountStartedCommands() {
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  return selector ? selector->GetNumberOfStarts() : 0;
}

} // namespace

VEXUndoRequest::VEXUndoRequest(const VEXUnicodeString& undoTitle, const VEXUnicodeString& redoTitle, VEXDiaNoEngine*,
                               int)
    : _undoTitle(undoTitle), _redoTitle(redoTitle), _number(NextNumber()), _commandsStarted(CountStartedCommands()),
      _editor(VEXFrmEditor::GetCurrentEditor()) {
  VEXDiaNoEngine::GetNoEngine()->Open(this);
}

VEXUndoRequest::~VEXUndoRequest() = default;

void VEXUndoRequest::AddUndoUntilNum(int number) { VEXDiaNoEngine::GetNoEngine()->Join(*this, number); }

void VEXUndoRequest::Gather() {
  std::vector<std::unique_ptr<VEXUndoItem>> gathered;
  for (std::unique_ptr<VEXUndoItem>& item : _items)
    if (std::none_of(gathered.begin(), gathered.end(), [&](const auto& former) { return former->TakeOver(*item); }))
      gathered.push_back(std::move(item));
  _items = std::move(gathered);
}

void VEXUndoRequest::Undo() {
  Gather();
  VEXFirstError errors;
  for (auto item = _items.rbegin(); item != _items.rend(); ++item)
    errors.Run([&] { (*item)->Undo(); });
  errors.Throw();
}

void VEXUndoRequest::Redo() {
  VEXFirstError errors;
  for (const std::unique_ptr<VEXUndoItem>& item : _items)
    errors.Run([&] { item->Redo(); });
  errors.Throw();
}
