/*
 * Declares two calls on an interactive component and a template that forwards both to the object
 * it wraps, so that a class can answer the interface without deriving from it.
 */
#pragma once

#include "VEXFillDictionary.h"

/// An interactive component that follows the dashboard.
class VEXIKyBaseComponentManipulator : public VEXClass<VEXIKyBaseComponentManipulator, VEXBaseUnknown> {
public:
  virtual HRESULT RemoveDashboardReaction(int) = 0;
  virtual HRESULT SetShowMode(unsigned char, int, unsigned char, unsigned char) = 0;
};
using VEXIKyBaseComponentManipulator_var = VEXVar<VEXIKyBaseComponentManipulator>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyBaseComponentManipulator : public VEXTIE<VEXIKyBaseComponentManipulator, Class> {
public:
  using VEXTIE<VEXIKyBaseComponentManipulator, Class>::VEXTIE;
  HRESULT RemoveDashboardReaction(int mask) override { return this->Self()->RemoveDashboardReaction(mask); }
  // The four arguments go through in order and unchanged. Three of them are unsigned char, so the
  // compiler would not notice if two of these were swapped.
  HRESULT SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char force) override {
    return this->Self()->SetShowMode(mode, kinds, apply, force);
  }
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKyBaseComponentManipulator(object); }
};
