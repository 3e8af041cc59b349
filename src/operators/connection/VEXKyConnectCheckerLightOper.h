#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "VEXBody.h"
#include "VEXKyCCKLightType.h"
#include "VEXKyPairOfCurves.h"
#include "VEXKyPairOfVertices.h"

/// A quick check of how two bodies meet, in whatever order they are given: at the longest connection between them, at
/// the worst place of several as long, unless a nearer one has the same border, of ends at the nearest. It is found
/// once; every run measures it anew, in its whole length. All values are 0 when there is nothing to measure.
class VEXKyConnectCheckerLightOper {
public:
  VEXKyConnectCheckerLightOper(VEXBody*, VEXBody*);
  explicit VEXKyConnectCheckerLightOper(const VEXKyPairOfCurves&); // a connection that is known
  VEXKyConnectCheckerLightOper(const VEXKyConnectCheckerLightOper&) = delete;
  VEXKyConnectCheckerLightOper& operator=(const VEXKyConnectCheckerLightOper&) = delete;
  virtual ~VEXKyConnectCheckerLightOper() = default;

  void SetType(VEXKyCCKLightType type) { _type = type; } // surfaces as soon as one of the bodies has a face
  void Run();
  int GetExecStatus() const { return _status; } // 1 measured
  double GetDistance() const { return _distance; }
  double GetAngle() const { return _angle; }         // degrees
  double GetCurvature() const { return _curvature; } // deviation, from 0 to 2
  // Where the worst of each lies; null unless surfaces are compared.
  VEXMathPoint* GetDistanceMaxLocation() { return Locate(_distanceAt); }
  VEXMathPoint* GetAngleMaxLocation() { return Locate(_angleAt); }
  VEXMathPoint* GetCurvatureMaxLocation() { return Locate(_curvatureAt); }

private:
  struct Joint {
    VEXKyPairOfCurves pair;
    double length = 0;
  };
  struct Reading {
    VEXEdge* borders[2] = {};
    double distance = 0, angle = 0, curvature = 0;
    VEXMathPoint distanceAt, angleAt, curvatureAt;
    bool IsNearerOnTheSameBorder(const Reading& other) const;
  };
  VEXMathPoint* Locate(VEXMathPoint& point) const { return _type == VEXKyCCKSurfaces ? &point : nullptr; }
  void FindBorders(VEXBody*, VEXBody*);
  void FindEnds(VEXBody*, VEXBody*);
  void MeasureBorders();
  static std::optional<Reading> Measure(const VEXKyPairOfCurves&);
  void MeasureEnds();

  VEXBody_var _bodies[2]; // the pair names their cells
  VEXKyCCKLightType _type = VEXKyCCKNothing;
  std::vector<Joint> _borders; // the longest first
  std::unique_ptr<VEXKyPairOfVertices> _ends;
  int _status = 0;
  double _distance = 0, _angle = 0, _curvature = 0;
  VEXMathPoint _distanceAt, _angleAt, _curvatureAt;
};
