/*
 * Holds three pointers and a selection mode, stored and fetched one by one with no check. Every
 * call answers S_OK, so a caller must test a fetched pointer itself: it is null until something
 * has been stored.
 */
#pragma once

#include "VEXResult.h"
#include "VEXStateCommand.h"

/// Ties a state of a command to the agent that selects in it. Owns neither.
class VEXKyData : public VEXClass<VEXKyData, VEXBaseUnknown> {
public:
  HRESULT StoreAgent(const VEXDialogAgent* agent) { return Store(_agent, agent); }
  HRESULT StoreState(const VEXDialogState* state) { return Store(_state, state); }
  HRESULT StoreAction(const VEXDiaAction* action) { return Store(_action, action); }
  HRESULT StoreSelectionMode(unsigned char mode) { return _selectionMode = mode, S_OK; }
  HRESULT GetAgent(VEXDialogAgent*& agent) const { return agent = _agent, S_OK; }
  HRESULT GetState(VEXDialogState*& state) const { return state = _state, S_OK; }
  HRESULT GetAction(VEXDiaAction*& action) const { return action = _action, S_OK; }
  HRESULT GetSelectionMode(unsigned char& mode) const { return mode = _selectionMode, S_OK; }

private:
  // Takes const pointers but keeps them writable, since the getters hand them out so. The former
  // pointer is simply overwritten, and null clears it.
  template <class T> static HRESULT Store(T*& kept, const T* given) { return kept = const_cast<T*>(given), S_OK; }

  VEXDialogAgent* _agent = nullptr;
  VEXDialogState* _state = nullptr;
  VEXDiaAction* _action = nullptr;
  unsigned char _selectionMode = 1;
};
