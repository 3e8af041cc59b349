#pragma once

#include <vector>

#include "VEXMathInterval.h"

class VEXSoftwareConfiguration;

/// A function of one variable. A subclass overrides Eval(double); everything else has a default made from the others.
class VEXMathFunctionX {
public:
  /// What Eval is asked for; the last three are the same on intervals.
  enum Option : unsigned {
    Value = 1,
    FirstDerivative = 2,
    SecondDerivative = 4,
    Values = 16,
    FirstDerivatives = 32,
    SecondDerivatives = 64
  };

  virtual ~VEXMathFunctionX() = default;
  virtual const char* IsA() const { return "VEXMathFunctionX"; }
  virtual int IsAKindOf(const char* className) const;
  virtual int IsOption(unsigned options) const; // can it answer these?

  virtual VEXMathInterval Eval(const VEXMathInterval&) const;
  virtual void Eval(double t, unsigned options, double& value, double& first,
                    double& second) const; // what is not asked for is untouched
  virtual double Eval(double t) const = 0;
  virtual VEXMathInterval EvalFirstDeriv(const VEXMathInterval&) const;
  virtual double EvalFirstDeriv(double t) const;
  virtual VEXMathInterval EvalSecondDeriv(const VEXMathInterval&) const;
  virtual double EvalSecondDeriv(double t) const;
  virtual double EvalThirdDeriv(double t) const;
  virtual VEXMathFunctionX* Duplicate() const { return nullptr; }

  void Eval(const VEXMathInterval&, unsigned options, VEXMathInterval& value, VEXMathInterval& first,
            VEXMathInterval& second) const;

  /// The least value between a and b, in any order: answers 0 and where it is taken, best first; 2 and nothing for a
  /// constant function.
  int Minimize(double a, double b, const void* attributes, VEXSoftwareConfiguration*,
               std::vector<double>& solutions) const;
};
