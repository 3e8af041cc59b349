/*
 * Keeps a process-wide list of living headers to be found by name, and turns start, stop and
 * cancel into callbacks.
 */
#include "VEXCommandHeader.h"

#include <vector>

namespace {
std::vector<VEXCommandHeader*>& AllHeaders() {
  static auto& headers = *new std::vector<VEXCommandHeader*>;
  return headers;
}
} // namespace

VEXCommandHeader::VEXCommandHeader(const VEXString& name) : _name(name) { AllHeaders().push_back(this); }

VEXCommandHeader::~VEXCommandHeader() { std::erase(AllHeaders(), this); }

VEXCommandHeader* VEXCommandHeader::Find(const VEXString& name) {
  // Names may repeat, as a clone carries the name of its original; the oldest one still living is
  // found.
  for (VEXCommandHeader* header : AllHeaders())
    if (header->_name == name)
      return header;
  return nullptr;
}

void VEXCommandHeader::StartCommand() { DispatchCallbacks(COMMAND_STARTED); }
void VEXCommandHeader::StopCommand() { DispatchCallbacks(COMMAND_CANCELLED); }
void VEXCommandHeader::CancelCommand() { DispatchCallbacks(COMMAND_CANCELLED); }

void VEXCheckHeader::SetState(int state) {
  // Compares only pressed with not pressed: at state 1, SetState(5) does nothing.
  if ((state != 0) == (_state != 0))
    return;
  if (state)
    StartCommand();
  else
    StopCommand();
}

void VEXCheckHeader::StartCommand() {
  // Set before the callbacks go out, so that listeners already read the new state.
  _state = 1;
  VEXCommandHeader::StartCommand();
}

void VEXCheckHeader::StopCommand() {
  _state = 0;
  VEXCommandHeader::StopCommand();
}

void VEXCheckHeader::CancelCommand() {
  _state = 0;
  VEXCommandHeader::CancelCommand();
}
