#pragma once

#include <limits>
#include <vector>

#include "VEXIPqxParm.h"

class VEXMagnitude;

/// A parameter: its value is kept as documents hold it. As long as nobody listens to it, it may be used on any thread.
class VEXParameter : public VEXClass<VEXParameter, VEXIPqxParm> {
public:
  VEXParameter(const VEXUnicodeString& name, VEXMagnitude& magnitude, double base);
  VEXUnicodeString GetName() override { return _name; }
  VEXIPqxMagnitude_var GetMagnitude() override;
  void SetValue(double base) override;
  double GetValue() override;
  VEXUnicodeString GetText() override;
  VEXUnicodeString GetTextWithoutUnit() override;
  int GetStoredValue(double&) override;
  void SetStoredValue(double) override;
  void Unset() override { _set = false; }
  void SetRange(double low, int lowIncluded, double high, int highIncluded) override {
    _range = {low, high, lowIncluded != 0, highIncluded != 0};
  }
  void SetStep(double step) override { _step = step; }
  /// What editors keep to, in stored values.
  struct Range {
    double low = -std::numeric_limits<double>::infinity(), high = std::numeric_limits<double>::infinity();
    bool lowIncluded = true, highIncluded = true;
    bool Contains(double value) const {
      return (lowIncluded ? value >= low : value > low) && (highIncluded ? value <= high : value < high);
    }
  };
  const Range& GetRange() const { return _range; }
  double GetStep() const { return _step; }
  double ToStored(double base) const;
  VEXCallbackManager* GetCallbackManager() override;

private:
  VEXUnicodeString _name;
  VEXMagnitude& _magnitude;
  double _stored;
  Range _range;
  double _step = 1;
  bool _set = true;
  bool _watched = false;
};

/// Makes parameters that belong to nobody but their holders.
class VEXVolatileParmFactory : public VEXClass<VEXVolatileParmFactory, VEXIPqxParmFactory> {
public:
  VEXIPqxParm_var CreateParm(const VEXUnicodeString& name, const VEXIPqxMagnitude_var&, double value) override;
};

/// The container of a part makes parameters that live as long as the part.
class VEXPartParmFactory : public VEXClass<VEXPartParmFactory, VEXVolatileParmFactory> {
public:
  static constexpr const char* Extends = "VEXPartContainer";
  VEXIPqxParm_var CreateParm(const VEXUnicodeString& name, const VEXIPqxMagnitude_var&, double value) override;

private:
  std::vector<VEXIPqxParm_var> _made;
};
