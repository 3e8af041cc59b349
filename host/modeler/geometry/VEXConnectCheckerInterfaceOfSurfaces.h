#pragma once

#include <functional>
#include <vector>

#include "VEXConnectSide.h"
#include "VEXGeoOperator.h"

/// How two surfaces meet along an edge curve: gap, angle and curvature across the border, at places that are even in
/// its parameter, ends included. Arrays have an entry for each place and are the caller's, new[]; points and vectors
/// take three numbers each. Angles are in radians, 0 where one surface smoothly goes on as the other; a curvature
/// deviation goes from 0 to 2. Vectors are unit normals of the first surface.
class VEXConnectCheckerInterfaceOfSurfaces : public VEXGeoOperator {
public:
  VEXConnectCheckerInterfaceOfSurfaces(VEXSoftwareConfiguration*, VEXEdgeCurve*, const VEXConnectSide&,
                                       const VEXConnectSide&, const VEXCrvParam& start, const VEXCrvParam& end);

  void SetTypeOfDiscretization(int type) { _type = type; } // 0 to 3: 5, 15, 30 or 45 places
  void SetTypeOfEvaluation(int) {}                         // all is measured
  void SetExactG1MinMaxMode(int on, int) { _exact = on; }  // extremes are searched between the places too
  void SetNewSpecs(int) {}
  int Run() override;
  int IsRunOK() const { return !_places.empty(); }
  const char* GetOperatorId() const override { return "VEXConnectCheckerInterfaceOfSurfaces"; }

  void GetAllPoints(double*& gap, double*& onFirst, double*& onSecond) const;
  void GetAllTangency(double*& angle, double*& point, double*& vector) const;
  void GetAllCurvature(double*& deviation, double*& point, double*& vector) const;
  void GetAllCurvatureAndConvexities(double*& deviation, unsigned char*& convexity, double*& point,
                                     double*& vector) const;
  void GetAllCurvatureCombAngles(double*& angle, double*& point, double*& vector) const;
  void GetOverlap(unsigned char*& overlap) const; // 1: both surfaces lie on the same side

  // With the places of the least and the greatest: on either side, or one each with its vector.
  void GetMinMaxGap(double& min, double& max, VEXMathPoint atMin[2], VEXMathPoint atMax[2]) const;
  void GetMinMaxAngle(double& min, double& max, VEXMathPoint points[2], VEXMathVector vectors[2]) const;
  void GetMinMaxCurvature(double& min, double& max, VEXMathPoint points[2], VEXMathVector vectors[2]) const;
  void GetMinMaxCurvatureCombAngles(double& min, double& max, VEXMathPoint points[2], VEXMathVector vectors[2]) const;

private:
  struct Joint {
    double at;
    VEXMathPoint points[2];
    VEXMathVector normal;
    double gap, angle, curvature, combAngle;
    bool convexity, overlap;
  };
  using Value = double Joint::*;
  Joint Measure(double parameter) const;
  Joint FindExtreme(Value, bool greatest) const;
  double* Copy(Value) const;
  double* Copy(const std::function<VEXMathVector(const Joint&)>&) const;
  void GetExtremes(Value, double& min, double& max, VEXMathPoint points[2], VEXMathVector vectors[2]) const;

  VEXVar<VEXEdgeCurve> _edge;
  VEXConnectSide _sides[2];
  double _start, _end;
  int _type = 0, _exact = 0;
  std::vector<Joint> _places;
};

VEXConnectCheckerInterfaceOfSurfaces*
VEXCreateConnectChecker(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXEdgeCurve*, VEXSurface*, VEXSurface*,
                        const VEXSurLimits*, const VEXSurLimits*, VEXMathBox*, VEXMathBox*, VEXPointOnEdgeCurve* start,
                        VEXPointOnEdgeCurve* end, VEXPCurve*, VEXPCurve*, short sense1, short sense2, int, int);
/// Without senses each surface leads away from the bound that its curve runs along.
VEXConnectCheckerInterfaceOfSurfaces* VEXCreateConnectChecker(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXEdgeCurve*,
                                                              VEXSurface*, VEXSurface*, VEXPointOnEdgeCurve* start,
                                                              VEXPointOnEdgeCurve* end, VEXPCurve*, VEXPCurve*, int,
                                                              int);
