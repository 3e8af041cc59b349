#pragma once

#include "VEXBody.h"
#include "VEXISpecObject.h"
#include "VEXRawColl.h"

/// Tells which bodies must be turned so that their normals agree with those of a reference. Bodies count from 1.
class VEXKyOrientNormalsOper {
public:
  enum Algorithm { Skin = 2, Barycentre = 4, Normal = 8 }; // the skin comes first, with one of the others behind it

  VEXKyOrientNormalsOper(VEXGeoFactory*, VEXTopData*);
  VEXKyOrientNormalsOper(const VEXKyOrientNormalsOper&) = delete;
  VEXKyOrientNormalsOper& operator=(const VEXKyOrientNormalsOper&) = delete;
  virtual ~VEXKyOrientNormalsOper() = default;

  HRESULT SetSpecObjects(const VEXListValVEXISpecObject_var&);
  HRESULT SetBodies(const VEXListPtrVEXBody&);
  HRESULT SetReferenceElement(int body, short orientation); // 1 or -1
  HRESULT SetAlgoState(int algorithms);

  virtual HRESULT Run();
  unsigned char IsFlipped(int body) const; // 1 also for what was not computed

private:
  HRESULT DecodeSpecs();
  VEXBody* GetReference() const { return _bodies[_reference]; }
  void SetFlag(int body, bool agrees);
  HRESULT OrientNormals(Algorithm);
  HRESULT OrientNormalsWithSkinAlgo();
  HRESULT FindBarycenter(VEXMathPoint&) const;

  VEXGeoFactory_var _factory;
  VEXTopData* _data;
  VEXListValVEXISpecObject_var _features;
  VEXListValVEXBody_var _bodies;
  int _reference = 1;
  short _orientation = 1;
  VEXRawCollint _flags; // 1 keep, -1 turn
  int _algorithms = Normal;
};
