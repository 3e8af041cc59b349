#pragma once

#include "VEXGeometry.h"
#include "VEXKyPT.h"

/// The handle of a point that lies on a feature, a surface or a curve, and stays there: its arrows follow the geometry,
/// and it follows the feature.
class VEXKyPTOnSpec : public VEXClass<VEXKyPTOnSpec, VEXKyPT> {
public:
  VEXKyPTOnSpec(VEXCommand* father, unsigned char ownPreactivation) : VEXClass(father, ownPreactivation) {}
  HRESULT CleanDependencies();

  HRESULT SetSupport(const VEXISpecObject_var&);
  HRESULT SetSupport(const VEXGeometry*);
  HRESULT GetSupport(VEXGeometry*&) const; // E_FAIL without one
  HRESULT Reinit();                        // moves along parameter lines start from where it is now

  using VEXKyPT::SetPosition;
  HRESULT SetPosition(const VEXMathPoint&, unsigned char correct);
  /// Compass normal, compass plane and screen plane mean the parameter lines here: one of them, or both.
  HRESULT SetManipulationSupport(VEXKyPTSupportType) override;
  HRESULT SetTranslationDirections(const VEXMathVector* const, short count) override; // laid into a surface
  HRESULT HandlePreactivated() override { return Reinit(); }
  HRESULT HandleManipulated() override;
  void ManageSpecModification(const VEXISpecObject_var&, int what) override;

private:
  HRESULT ComputePosition(const VEXGeometry*, const VEXMathVector& lag = {});

  VEXISpecObject_var _supportFeature;
  VEXVar<VEXGeometry> _supportGeometry;
  VEXKyPTSupportType _requestedSupport = VEXKyNoSupport;
  VEXMathPoint _referencePosition;
  VEXMathVector _lag; // from the point to the hand that drags it
};
