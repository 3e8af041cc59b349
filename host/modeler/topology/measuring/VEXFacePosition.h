/*
 * Declares two ways to ask where parameters lie against a face: an operator that is run on a list,
 * and a plain function for a single place. They code the border differently, 2 against 0, so their
 * results must not be mixed.
 */
#pragma once

#include "VEXTopOperator.h"

/// Where parameters lie against a face: -1 (65535) inside, 1 outside, 2 on its border.
class VEXPositionPtFaceOperator : public VEXGeoOperator {
public:
  VEXPositionPtFaceOperator(VEXSoftwareConfiguration*, std::vector<VEXSurParam>, VEXFace*);
  // Replaces the whole list; the locations stay those of the last Run until the next one.
  void SetParam(const VEXSurParam& param) { _params = {param}; }
  int Run() override;
  // Null before Run or without parameters. The pointer goes into the operator's own list, which
  // the next Run refills.
  const unsigned short* GetLocations() const { return _locations.empty() ? nullptr : _locations.data(); }
  // 0 means that there is no result yet, as Run stores no 0.
  short GetLocation() const { return _locations.empty() ? short(0) : static_cast<short>(_locations[0]); }

private:
  std::vector<VEXSurParam> _params;
  VEXFace_var _face;
  std::vector<unsigned short> _locations;
};

VEXPositionPtFaceOperator* VEXCreatePositionPtFaceOperator(VEXGeoFactory*, VEXSoftwareConfiguration*, int n,
                                                           VEXSurParam*, VEXFace*);
VEXPositionPtFaceOperator* VEXCreatePositionPtFaceOperator(VEXGeoFactory*, VEXSoftwareConfiguration*,
                                                           const VEXSurParam&, VEXFace*);

/// For the modeler: -1 inside, 0 on the border, 1 outside.
int VEXPositionOnFace(const VEXFace*, double u, double v);
