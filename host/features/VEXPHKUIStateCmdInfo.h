#pragma once

/// How a command that works on a feature is to be run.
class VEXPHKUIStateCmdInfo {
public:
  int GetContextualAggregation() const { return _contextualAggregation; }
  void SetContextualAggregation(int mode) { _contextualAggregation = mode; }

private:
  int _contextualAggregation = 0;
};
