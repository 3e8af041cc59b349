#pragma once

#include <array>
#include <optional>
#include <utility>

#include "VEXIPqxParm.h"
#include "VEXMathPoint.h"

/// A number that a feature is made with: that of a parameter, if it has one.
class VEXPHKNumber {
public:
  VEXPHKNumber() = default;
  VEXPHKNumber(const VEXIPqxParm_var& parm) : _parm(parm) {}
  const VEXIPqxParm_var& GetParm() const { return _parm; } // null possible
  double Read() const {
    double value = _own;
    if (_parm)
      _parm->GetStoredValue(value);
    return value;
  }
  void Write(double value) {
    _own = value;
    if (_parm)
      _parm->SetStoredValue(value);
  }

private:
  VEXIPqxParm_var _parm;
  double _own = 0;
};

/// Where a point of shape design is, or where a direction leads.
class VEXPHKCoordinates : public VEXClass<VEXPHKCoordinates, VEXBaseUnknown> {
public:
  std::array<VEXPHKNumber, 3> numbers;
  VEXMathPoint Read() const { return {numbers[0].Read(), numbers[1].Read(), numbers[2].Read()}; }
  void Write(const VEXMathPoint& point) {
    numbers[0].Write(point.x);
    numbers[1].Write(point.y);
    numbers[2].Write(point.z);
  }
};
using VEXPHKCoordinates_var = VEXVar<VEXPHKCoordinates>;

/// What places a point on its support.
class VEXPHKPosition : public VEXClass<VEXPHKPosition, VEXBaseUnknown> {
public:
  static constexpr const char* Extends = "VEXPHKPointOnSupport";
  VEXPHKNumber number;
  std::optional<VEXMathPoint> aim; // in place of the number: the nearest point of the support
  std::pair<double, std::optional<VEXMathPoint>> Read() const { return {number.Read(), aim}; }
  void Write(const std::pair<double, std::optional<VEXMathPoint>>& both) {
    number.Write(both.first);
    aim = both.second;
  }
};
using VEXPHKPosition_var = VEXVar<VEXPHKPosition>;
