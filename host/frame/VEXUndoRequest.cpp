/*
 * Collects the items of one undoable step and plays them backward or forward. A new request takes
 * the next number, notes the command and editor at work, and opens itself in the engine. Undo
 * first gathers the items, then runs those of documents and after them those of commands; Redo
 * keeps that order of groups. Errors are held back until all items have run.
 */
#include "VEXUndoRequest.h"

#include <algorithm>

#include "VEXCommandSelector.h"
#include "VEXDiaNoEngine.h"
#include "VEXFirstError.h"
#include "VEXFrmEditor.h"

namespace {

int nextNumber = 1;

int CountStartedCommands() {
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  return selector ? selector->GetNumberOfStarts() : 0;
}

int StartOfRunningCommand() {
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  return selector ? selector->GetStartOf(selector->GetRunningCommand()) : 0;
}

const VEXFrmEditor* EditorOfRunningCommand() {
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  const VEXBaseUnknown* place = selector ? selector->GetPlaceOf(selector->GetRunningCommand()) : nullptr;
  // Without a place for the running command, the current editor is taken.
  return place ? static_cast<const VEXFrmEditor*>(place) : VEXFrmEditor::GetCurrentEditor();
}

} // namespace

VEXUndoRequest::VEXUndoRequest(const VEXUnicodeString& undoTitle, const VEXUnicodeString& redoTitle, VEXDiaNoEngine*,
                               int)
    : _undoTitle(undoTitle), _redoTitle(redoTitle), _number(nextNumber++), _commandsStarted(CountStartedCommands()),
      _startOfCommand(StartOfRunningCommand()), _editor(EditorOfRunningCommand()) {
  VEXDiaNoEngine::GetNoEngine()->Open(this);
}

VEXUndoRequest::~VEXUndoRequest() = default;

// Only looks: if this gives 8, the next request made gets 8.
int VEXUndoRequest::GetNextNumber() { return nextNumber; }

void VEXUndoRequest::AddUndoUntilNum(int number) { VEXDiaNoEngine::GetNoEngine()->Join(*this, number); }

void VEXUndoRequest::Gather() {
  std::vector<std::unique_ptr<VEXUndoItem>> gathered;
  // Each item is offered to the ones kept so far. If a takes over b but not c, then a and c
  // remain, and b is destroyed when the list is replaced.
  for (std::unique_ptr<VEXUndoItem>& item : _items)
    if (std::none_of(gathered.begin(), gathered.end(), [&](const auto& former) { return former->TakeOver(*item); }))
      gathered.push_back(std::move(item));
  _items = std::move(gathered);
}

std::vector<VEXUndoItem*> VEXUndoRequest::GetItems(bool ofCommands) const {
  std::vector<VEXUndoItem*> items;
  for (const std::unique_ptr<VEXUndoItem>& item : _items)
    if (ofCommands == (item->GetCommand() != nullptr))
      items.push_back(item.get());
  return items;
}

const VEXCommand* VEXUndoRequest::GetCommandAtWork() const {
  // Only the first way is asked; a step without ways, or one led by a person, gives null.
  const std::vector<VEXUndoItem*> ways = GetItems(true);
  return ways.empty() || ways.front()->IsByPerson() ? nullptr : ways.front()->GetCommand(); // the others follow it
}

bool VEXUndoRequest::IsOf(const VEXCommand* command) const {
  return std::any_of(_items.begin(), _items.end(),
                     [command](const auto& item) { return item->GetCommand() == command; });
}

void VEXUndoRequest::SetStanding(bool stands) {
  for (const std::shared_ptr<VEXUndoOutcome>& outcome : _outcomes)
    outcome->stands = stands;
}

void VEXUndoRequest::Undo() {
  // Outcomes are marked before any item runs, so they are right even if one throws.
  SetStanding(false);
  Gather();
  VEXFirstError errors;
  for (const bool ofCommands : {false, true}) {
    const std::vector<VEXUndoItem*> items = GetItems(ofCommands);
    // Backward within each group, as later changes may rest on earlier ones; Redo runs forward for
    // the same reason.
    for (auto item = items.rbegin(); item != items.rend(); ++item)
      errors.Run([&] { (*item)->Undo(); });
  }
  errors.Throw();
}

void VEXUndoRequest::Redo() {
  SetStanding(true);
  VEXFirstError errors;
  for (const bool ofCommands : {false, true})
    for (VEXUndoItem* item : GetItems(ofCommands))
      errors.Run([&] { item->Redo(); });
  errors.Throw();
}
