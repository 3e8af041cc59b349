#pragma once

#include <vector>

#include "VEXTemporary.h"
#include "VEXTopBlend.h"

/// A surface between two borders, wires with or without a support. Continuities are 1 point, 2 and 4 tangent, 8
/// curvature. Types: 0 any borders, 1 isoparametric ones, 2 as the borders are. Borders and their ends count from 0.
/// The wire of a border comes from CreateWireFromEdge; its support is one face.
class VEXKyBlendOper {
public:
  VEXKyBlendOper(VEXGeoFactory*, VEXTopData*);
  VEXKyBlendOper(const VEXKyBlendOper&) = delete;
  VEXKyBlendOper& operator=(const VEXKyBlendOper&) = delete;
  virtual ~VEXKyBlendOper();

  /// A part of a border, with the parameters of its ends. Only what lies on the support counts of it: a trimmed one may
  /// cut it short, and the blend comes out slanted. An owned support is erased with this operator. 0 done.
  int UpdateSupport(int border, VEXBody_var& curve, VEXCrvParam params[2], VEXBody_var& support, unsigned char owned);
  int UpdateSupport(VEXListPtrVEXBody& curves, VEXListPtrVEXBody& supports); // both, whole

  int SetBlendType(int type); // answers the one that will be asked for
  int GetCurrentBlendType() const { return _currentType; }
  void SetContinuity(const unsigned int codes[2]);
  void GetContinuity(unsigned int codes[2]) const;
  unsigned int GetAuthorizedContinuities(int border) const; // the sum of the codes
  // The index: border, end.
  void SetTangencyTension(const int index[2], double);
  void SetCurvatureTension(const int index[2], double);
  void SetBorderAngle(const int index[2], int);
  void ResetTensions();
  void InvertOrientation(int border);
  void SetCouplingMode(int mode) { _coupling = mode; }
  void SetTolerance(double tolerance) { _tolerance = tolerance; }

  int Compute(); // 0 tried, 1 a border is missing, 2 the blend failed, 3 what it needs could not be made
  VEXBody* GetResult() const { return _result; }          // the caller's; null possible
  int GetReferenceCenters(VEXMathPoint centres[2]) const; // 0 found
  int GetBlendInfo(int& faces, int& patches, int& orderU, int& orderV) const;

private:
  struct Border {
    VEXBody_var wire, support;
    VEXCrvLimits limits = {}; // undefined: all of it
    double tangencyTensions[2] = {1, 1}, curvatureTensions[2] = {0, 0};
    int angles[2] = {1, 1};
    unsigned int continuity = 8;
    int orientation = 1;
  };
  Border* At(const int index[2]);
  void Own(VEXBody* support, bool isOwned);
  VEXTemporary<VEXBody> MakePart(const Border&) const;
  void Prepare(VEXTopBlend&, std::vector<VEXTemporary<VEXLaw>>& laws) const;
  void Segment(VEXBody*);

  VEXGeoFactory* _factory;
  VEXTopData* _data;
  Border _borders[2];
  std::vector<VEXBody_var> _owned; // supports, also those replaced since
  VEXBody_var _result;
  int _coupling = 1;
  double _tolerance = 0;
  int _requestedType = 2, _currentType = 2;
};
