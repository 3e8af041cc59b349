#include "VEXUndoRequest.h"

#include "VEXCommandSelector.h"
#include "VEXDiaNoEngine.h"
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

void VEXUndoRequest::Undo() {
  for (auto item = _items.rbegin(); item != _items.rend(); ++item)
    (*item)->Undo();
}

void VEXUndoRequest::Redo() {
  for (const std::unique_ptr<VEXUndoItem>& item : _items)
    item->Redo();
}
