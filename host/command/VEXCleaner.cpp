/*
 * Puts off the end of an object until the event scope closes, once for each waiting object.
 */
#include "VEXCleaner.h"

#include <unordered_set>

#include "VEXEventScope.h"

void VEXCleaner::Keep(void* object, void (*end)(void*)) {
  static auto& waiting = *new std::unordered_set<void*>;
  if (!object || !waiting.insert(object).second)
    return;
  VEXEventScope::AtEnd([object, end] {
    // Forgotten first, since a new object may get the same address once this one is gone.
    waiting.erase(object);
    end(object);
  });
}
