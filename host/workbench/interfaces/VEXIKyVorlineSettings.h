/*
 * Gives other libraries read and write access to the user's settings through pairs of calls, one
 * pair for each setting. A getter writes into the caller's variable and returns its status
 * separately, so the status has to be looked at before the value is used. A setter takes the new
 * value together with a flag for when the change is announced. The adapter stores nothing and
 * passes values, flags and statuses through as they are.
 */
#pragma once

#include "VEXFillDictionary.h"

/// The user's settings that other libraries of the workbench read and change. A setter announces its change at once,
/// or with the others of the open batch.
class VEXIKyVorlineSettings : public VEXClass<VEXIKyVorlineSettings, VEXBaseUnknown> {
public:
  // The order of these virtual methods is part of the binary contract with the libraries that call
  // them: one inserted in the middle shifts the slots of those after it, and callers already built
  // would reach the wrong method.
  virtual HRESULT GetDashboardComposition(unsigned& style) = 0;
  // The flag "now" chooses between announcing at once and waiting for the open batch. Someone who
  // changes several settings can so have them announced together.
  virtual HRESULT SetDashboardComposition(unsigned style, int now) = 0;
  // The modes are plain int, so the compiler does not stop a caller from passing a value outside
  // the range that the implementation knows.
  virtual HRESULT GetKeepMode(int& mode) = 0;
  virtual HRESULT SetKeepMode(int mode, int now) = 0;
  virtual HRESULT GetInNewBodyMode(int& mode) = 0;
  virtual HRESULT SetInNewBodyMode(int mode, int now) = 0;
  virtual HRESULT GetTempAnalysisMode(int& mode) = 0;
  virtual HRESULT SetTempAnalysisMode(int mode, int now) = 0;
  virtual HRESULT GetAutoDetectSnapMode(int& mode) = 0;
  virtual HRESULT SetAutoDetectSnapMode(int mode, int now) = 0;
  // From here on the show statuses follow one pattern, but each is a setting of its own: changing
  // one through its setter names no other.
  virtual HRESULT GetControlPointShowStatus(int& shown) = 0;
  virtual HRESULT SetControlPointShowStatus(int shown, int now) = 0;
  virtual HRESULT GetContinuityShowStatus(int& shown) = 0;
  virtual HRESULT SetContinuityShowStatus(int shown, int now) = 0;
  virtual HRESULT GetTensionShowStatus(int& shown) = 0;
  virtual HRESULT SetTensionShowStatus(int shown, int now) = 0;
  virtual HRESULT GetCouplingPointShowStatus(int& shown) = 0;
  virtual HRESULT SetCouplingPointShowStatus(int shown, int now) = 0;
  virtual HRESULT GetOrderShowStatus(int& shown) = 0;
  virtual HRESULT SetOrderShowStatus(int shown, int now) = 0;
  // A factor and not a switch, although it has the same int type as the modes and statuses above.
  virtual HRESULT GetAttenuateFactor(int& factor) = 0;
  virtual HRESULT SetAttenuateFactor(int factor, int now) = 0;
};
using VEXIKyVorlineSettings_var = VEXVar<VEXIKyVorlineSettings>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyVorlineSettings : public VEXTIE<VEXIKyVorlineSettings, Class> {
public:
  using VEXTIE<VEXIKyVorlineSettings, Class>::VEXTIE;
  // Class must offer a method of the same name and compatible arguments for each override here;
  // one that is missing shows up as a compile error when the adapter is instantiated.
  HRESULT GetDashboardComposition(unsigned& style) override { return this->Self()->GetDashboardComposition(style); }
  HRESULT SetDashboardComposition(unsigned style, int now) override {
    return this->Self()->SetDashboardComposition(style, now);
  }
  HRESULT GetKeepMode(int& mode) override { return this->Self()->GetKeepMode(mode); }
  HRESULT SetKeepMode(int mode, int now) override { return this->Self()->SetKeepMode(mode, now); }
  HRESULT GetInNewBodyMode(int& mode) override { return this->Self()->GetInNewBodyMode(mode); }
  HRESULT SetInNewBodyMode(int mode, int now) override { return this->Self()->SetInNewBodyMode(mode, now); }
  HRESULT GetTempAnalysisMode(int& mode) override { return this->Self()->GetTempAnalysisMode(mode); }
  HRESULT SetTempAnalysisMode(int mode, int now) override { return this->Self()->SetTempAnalysisMode(mode, now); }
  HRESULT GetAutoDetectSnapMode(int& mode) override { return this->Self()->GetAutoDetectSnapMode(mode); }
  HRESULT SetAutoDetectSnapMode(int mode, int now) override { return this->Self()->SetAutoDetectSnapMode(mode, now); }
  HRESULT GetControlPointShowStatus(int& shown) override { return this->Self()->GetControlPointShowStatus(shown); }
  HRESULT SetControlPointShowStatus(int shown, int now) override {
    return this->Self()->SetControlPointShowStatus(shown, now);
  }
  HRESULT GetContinuityShowStatus(int& shown) override { return this->Self()->GetContinuityShowStatus(shown); }
  HRESULT SetContinuityShowStatus(int shown, int now) override {
    return this->Self()->SetContinuityShowStatus(shown, now);
  }
  HRESULT GetTensionShowStatus(int& shown) override { return this->Self()->GetTensionShowStatus(shown); }
  HRESULT SetTensionShowStatus(int shown, int now) override { return this->Self()->SetTensionShowStatus(shown, now); }
  HRESULT GetCouplingPointShowStatus(int& shown) override { return this->Self()->GetCouplingPointShowStatus(shown); }
  HRESULT SetCouplingPointShowStatus(int shown, int now) override {
    return this->Self()->SetCouplingPointShowStatus(shown, now);
  }
  HRESULT GetOrderShowStatus(int& shown) override { return this->Self()->GetOrderShowStatus(shown); }
  HRESULT SetOrderShowStatus(int shown, int now) override { return this->Self()->SetOrderShowStatus(shown, now); }
  HRESULT GetAttenuateFactor(int& factor) override { return this->Self()->GetAttenuateFactor(factor); }
  HRESULT SetAttenuateFactor(int factor, int now) override { return this->Self()->SetAttenuateFactor(factor, now); }
};
