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
  /// A message for the user when the last run failed. Of a whole part he is told each failure once.
  void CreateReport(int);
  void Release() { delete this; }

private:
  VEXUpdateUI() = default;
  std::vector<VEXSpecObject*> GetFeatures() const;
  std::vector<VEXISpecObject_var> _elements;
  std::optional<VEXUnicodeString> _failure;
};
