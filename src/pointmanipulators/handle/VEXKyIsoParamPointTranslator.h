#pragma once

#include "VEXKyPointTranslator.h"

/// A point that is dragged over the faces of a body: it moves along the parameters of the face under it, inside its
/// limits, and goes on over the edge onto the next one.
class VEXKyIsoParamPointTranslator : public VEXClass<VEXKyIsoParamPointTranslator, VEXKyPointTranslator> {
public:
  VEXKyIsoParamPointTranslator(VEXCommand* father, VEXBody* support); // owns the body from now on
  VEXKyIsoParamPointTranslator(const VEXKyIsoParamPointTranslator&) = delete;
  ~VEXKyIsoParamPointTranslator() override;
  void UpdateSupportBody(VEXBody*); // in place of the former one, which goes

  /// A face of the body, or null. Anything else changes nothing.
  void SetGeometry(VEXGeometry*, const VEXGeoFactory*, unsigned char setNow) override;
  unsigned char CheckPositionValidity(const VEXMathPoint&) override; // leads it onto the face there, if that is another
  unsigned char ComputeLocationOnGeometry(const VEXMathVector& way, unsigned char byStep, short direction,
                                          unsigned char fromDialog) override;
  unsigned char CheckSurParamValidity(VEXSurParam&) override;

private:
  /// The first face that holds a point, else the nearest one. Null without faces.
  VEXFace* FindFace(const VEXMathPoint&) const;
  VEXFace* FindSeen(const std::vector<VEXFace*>&, const VEXMathPoint& hand) const;
  double Measure(VEXCell*, const VEXMathPoint&, VEXMathPoint* foot = nullptr) const;
  VEXMathPoint FindCrossing(const VEXFace* from, const VEXMathPoint& reached) const;
  VEXSurParam FindParam(const VEXMathPoint&);

  VEXFace_var _Face; // of the support body
  VEXBody_var _SupportBody;
  bool _isSearched = false; // for this move
};
