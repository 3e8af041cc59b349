#pragma once

#include <functional>

/// Stands on the stack around one act or one delivery of an event. Whatever must outlive the event is handed to AtEnd;
/// the outermost scope runs it when it ends.
class VEXEventScope {
public:
  VEXEventScope();
  ~VEXEventScope();
  VEXEventScope(const VEXEventScope&) = delete;
  VEXEventScope& operator=(const VEXEventScope&) = delete;

  /// Runs when the outermost scope ends, in order, with the scope still open; outside any, when the next one does. It
  /// must not throw.
  static void AtEnd(std::function<void()>);
  static bool IsOpen();
  static unsigned GetNumber(); // of the event under way, never given again; 0: none
};
