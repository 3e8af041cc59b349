/*
 * Hands out one shared object: the first request makes it, later ones add a reference, and its
 * destructor clears the pointer so that the next request makes another.
 */
#include "VEXKyContextManager.h"

VEXKyContextManager* VEXKyContextManager::_shared = nullptr;

VEXKyContextManager::~VEXKyContextManager() { _shared = nullptr; }

HRESULT VEXKyContextManager::GetContextualManager(VEXKyContextManager*& manager) {
  if (_shared)
    _shared->AddRef();
  else
    _shared = new VEXKyContextManager;
  manager = _shared;
  return S_OK;
}
