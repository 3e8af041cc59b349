/*
 * Converts lengths between millimetres and the user's unit, and writes numbers in the user's
 * notation. Init has to come before the first conversion. The adapter holds no units itself: each
 * call goes straight to the object behind it, so its results and error codes are that object's
 * own.
 */
#pragma once

#include "VEXFillDictionary.h"
#include "VEXKyUnitSuffixDisplay.h"
#include "VEXUnicodeString.h"

/// Lengths and numbers in the user's units and notation, for any thread.
class VEXIKyUnitManagementServices : public VEXClass<VEXIKyUnitManagementServices, VEXBaseUnknown> {
public:
  virtual HRESULT Init() = 0; // before the first conversion
  virtual HRESULT Clean() = 0;
  virtual HRESULT GetLengthInCurrentUnit(double lengthInMM, VEXSysTSUnicodeString& text, VEXKyUnitSuffixDisplay) = 0;
  // The type of the second argument alone picks between this and the text form: a double gets the
  // bare number, without a suffix.
  virtual HRESULT GetLengthInCurrentUnit(double lengthInMM, double& length) = 0;
  // The way back from the call above: where the unit is the inch, a length of 2 stands for 50.8
  // mm.
  virtual HRESULT GetLengthInMM(double length, double& lengthInMM) = 0;
  virtual HRESULT GetNumberInCurrentNumericalNotation(double value, VEXSysTSUnicodeString& text) = 0;
};
using VEXIKyUnitManagementServices_var = VEXVar<VEXIKyUnitManagementServices>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyUnitManagementServices : public VEXTIE<VEXIKyUnitManagementServices, Class> {
public:
  using VEXTIE<VEXIKyUnitManagementServices, Class>::VEXTIE;
  HRESULT Init() override { return this->Self()->Init(); }
  HRESULT Clean() override { return this->Self()->Clean(); }
  // Both forms of this name need their own override, or the adapter would stay abstract and could
  // not be created.
  HRESULT GetLengthInCurrentUnit(double lengthInMM, VEXSysTSUnicodeString& text,
                                 VEXKyUnitSuffixDisplay suffix) override {
    return this->Self()->GetLengthInCurrentUnit(lengthInMM, text, suffix);
  }
  HRESULT GetLengthInCurrentUnit(double lengthInMM, double& length) override {
    return this->Self()->GetLengthInCurrentUnit(lengthInMM, length);
  }
  HRESULT GetLengthInMM(double length, double& lengthInMM) override {
    return this->Self()->GetLengthInMM(length, lengthInMM);
  }
  HRESULT GetNumberInCurrentNumericalNotation(double value, VEXSysTSUnicodeString& text) override {
    return this->Self()->GetNumberInCurrentNumericalNotation(value, text);
  }
};
