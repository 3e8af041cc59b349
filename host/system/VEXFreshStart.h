#pragma once

/// For whoever keeps more than the settings store has: the function brings that back to where an application begins.
/// Static objects.
class VEXFreshStart {
public:
  explicit VEXFreshStart(void (*begin)());
  static void Run();
};
