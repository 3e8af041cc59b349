/*
 * Counts nested scopes in one shared queue, and runs the deferred entries as the outermost scope
 * ends.
 */
#include "VEXEventScope.h"

#include <deque>

namespace {

struct Queue {
  int open = 0;
  unsigned events = 0;
  std::deque<std::function<void()>> atEnd;
};

Queue& TheQueue() {
  static Queue& queue = *new Queue; // objects end until the last static one is gone
  return queue;
}

} // namespace

VEXEventScope::VEXEventScope() {
  if (++TheQueue().open == 1)
    ++TheQueue().events;
}

VEXEventScope::~VEXEventScope() {
  Queue& queue = TheQueue();
  // Tested again after each entry, so what an entry adds runs too. A scope opened by an entry
  // raises open to 2 and so drains nothing itself.
  while (queue.open == 1 && !queue.atEnd.empty()) {
    const std::function<void()> next = std::move(queue.atEnd.front());
    queue.atEnd.pop_front();
    next();
  }
  --queue.open;
}

void VEXEventScope::AtEnd(std::function<void()> entry) { TheQueue().atEnd.push_back(std::move(entry)); }

bool VEXEventScope::IsOpen() { return TheQueue().open > 0; }

unsigned VEXEventScope::GetNumber() { return IsOpen() ? TheQueue().events : 0; }
