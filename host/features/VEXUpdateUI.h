#pragma once

#include <optional>
#include <vector>

#include "VEXISpecObject.h"

class VEXSpecObject;

/// Updates features: inputs before those that use them, users of a failed one not at all. The first error is thrown at
/// the end. A part stands for all its features.
class VEXUpdateUI {
public:
  static VEXUpdateUI* CreateUpdateUI() { return new VEXUpdateUI; }
  void SetAction(int) {}
  void SetDestroyOldReport(int) {}
  void AddElement(const VEXISpecObject_var&);
  void Run();
  void CreateReport(int); // a message for the user when the last run failed
  void Release() { delete this; }

private:
  VEXUpdateUI() = default;
  std::vector<VEXISpecObject_var> _elements;
  std::optional<VEXUnicodeString> _failure;
};
