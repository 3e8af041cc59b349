#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "VEXBody.h"
#include "VEXISpecObject.h"
#include "VEXKyGeometryBackUp.h"
#include "VEXKyPairOfCurves.h"
#include "VEXMatchSurface.h"
#include "VEXTemporary.h"

/// How a border is laid onto its target: both along a parameter of their surface, or any way. A wish may also be 2,
/// which is the analytic way too.
enum VEXKyMatchMode : int { VEXKyAnalyticMatch = 0, VEXKyGeometricMatch = 1, VEXKyNoMatch = 3 };
/// Which part of the target is used: the present one, what the ends of the border face, or all of its edge.
enum VEXKyProjectionMatchMode : int { VEXKyKeepLimits = 0, VEXKyProjectLimits = 1, VEXKyWholeEdge = 2 };
enum VEXKyCstLocation : int { VEXKyBorderStart = 0, VEXKyBorderEnd = 1 };
enum VEXKyLocalMatchConstraint : int { VEXKyImposeValue = 0, VEXKyImposeDefault = 1, VEXKyReleaseValue = 2 };

/// Deforms a surface so that one of its borders runs along a target and the surface goes on from there. The surface is
/// changed in place; its first shape is kept, every match starts from it, and it can be put back. What can't be done
/// leaves the surface as it is, without a word: the connection tells what was reached. It makes no undo step: who calls
/// it records the surface.
class VEXKySurfaceMatchingOper {
public:
  explicit VEXKySurfaceMatchingOper(VEXGeoFactory*);
  VEXKySurfaceMatchingOper(const VEXKySurfaceMatchingOper&) = delete;
  VEXKySurfaceMatchingOper& operator=(const VEXKySurfaceMatchingOper&) = delete;
  virtual ~VEXKySurfaceMatchingOper() = default;

  void SetBoundaryEdge(VEXEdge* const, VEXFace* const, VEXISpecObject_var& feature);
  void Run();

  // The target. Options outlast a change of it; a null edge takes it away.
  void SetTargetEdge(VEXEdge* const, VEXFace* const, VEXISpecObject_var& feature);
  void SetTargetEdgeToProject(VEXEdge* const, VEXFace* const, VEXISpecObject_var& feature);
  void SetTargetFace(VEXFace* const, const VEXMathDirection*); // the border is laid onto it, null: perpendicularly
  void SetTargetPlane(const VEXMathPlane&);                    // which the surface meets as its mirror image does
  void SetTargetCurveLimits(const VEXCrvLimits&);              // put into the target edge
  VEXCrvLimits GetTargetCurveLimits() const { return _limits; }
  void SetProjectionMode(VEXKyProjectionMatchMode);
  void SetMatchMode(VEXKyMatchMode);
  VEXKyMatchMode GetMatchMode() const { return _mode; } // the one in use

  // How the surface goes on.
  void SetTransitionContinuity(int); // 0 to 2, or 3: tangent, and turned no more than it must be
  void SetTransversalDegree(int);
  void SetHomogenization(int); // -1: as the target needs
  void SetDiffusion(unsigned char);
  void SetOppositeConstraint(int);         // what the border across keeps, as a continuity
  void SetPlanarOption(VEXMathDirection*); // the control points move in planes along it; null: freely
  void InvertTangencyDirection();

  // How it leaves the border at either end. Angles are in degrees against the target's own way on; ratios stretch the
  // tangents, from 0 to 1, and 0.5 changes nothing.
  void SetLocalTgAngle(VEXKyLocalMatchConstraint, double angle, VEXKyCstLocation);
  void SetLocalTgRatio(VEXKyLocalMatchConstraint, double ratio, VEXKyCstLocation);
  void SetGlobalTgRatio(double ratio);
  void GetTangents(VEXMathVector& target, VEXMathDirection& normal, double& angle, double& ratio,
                   VEXKyCstLocation) const;
  /// Gap, angle and curvature between border and target where they are worst, with the target's normals there.
  void GetCCValues(double* values, VEXMathPoint* places, VEXMathDirection* normals) const;

  void RefreshMathOper();        // puts the first shape back
  void UseNewGeometry();         // makes the present shape the first one
  void CleanDatas();             // takes the target anew
  void CleanTemporaryGeometry(); // ends the operator's work; the surface stays as it is

private:
  struct Options { // what was never asked for is the host's choice
    std::optional<int> continuity, degree, homogenization, opposite;
    std::optional<unsigned char> diffusion;
  };

  int IsCrvLimitsLenghtNull(const VEXCrvLimits&) const;
  VEXCrvLimits LimitToEdge(const VEXCrvLimits&) const;
  bool ComputeProjection(const VEXCrvParam& onBorder, VEXCrvParam& onTarget) const;
  bool IsTargetReversed() const;
  VEXCrvParam GetBorderEnd(VEXKyCstLocation) const;

  void CleanTarget();
  void TakeTarget(VEXTemporary<VEXCurve>, const VEXCrvLimits&, VEXEdge*, VEXFace*);
  bool TakeNoTarget(const VEXEdge*);
  VEXKyMatchMode ComputeMatchMode();
  void MakeIsoTarget();
  void CreateFrFMatchOperator();
  void RemoveFrFMatchOperator();
  void PassTarget();
  void PassOptions();
  void PassLaws();
  void TakeAngles();
  void Restore();
  void OnFirstShape(const std::function<void()>& act);
  void Match();
  double GetGapToNeighbours() const;
  bool IsOpened() const;

  double GetReferenceAngle(VEXKyCstLocation) const;
  void GetSTBMTangents(const VEXCrvParam&, VEXMathVector& across) const;
  void GetRefTangents(const VEXCrvParam&, VEXMathVector& across, VEXMathDirection& normal) const;
  VEXKyPairOfCurves GetConnection() const;
  void MeasureConnection() const;
  void MeasureApart() const;

  VEXGeoFactory_var _factory;
  VEXTemporary<VEXPLine> _border;
  VEXEdge_var _borderEdge;
  VEXFace_var _borderFace;
  VEXISpecObject_var _borderFeature;
  VEXKyGeometryBackUp _first; // shape of the surface
  bool _isDeformed = false;   // since then

  VEXTemporary<VEXCurve> _target;    // either this
  VEXTemporary<VEXPLine> _isoTarget; // in place of its part that is used
  VEXTemporary<VEXPlane> _plane;     // or this
  VEXCrvLimits _limits, _edgeLimits;
  VEXVar<VEXCell> _aim; // that it was taken from; for another one an inversion is forgotten
  VEXEdge_var _targetEdge;
  VEXFace_var _targetFace;
  VEXISpecObject_var _targetFeature;
  VEXKyProjectionMatchMode _projection = VEXKyKeepLimits;

  std::unique_ptr<VEXMatchSurface> _operator;
  VEXTemporary<VEXFrFCompositeCurve> _part; // of the target, for the geometric way
  VEXKyMatchMode _wanted = VEXKyNoMatch, _mode = VEXKyNoMatch;
  Options _options;
  int _continuity = 0; // last given to the host
  bool _isInverted = false, _isPlanar = false;
  bool _startsInPlace = false; // the host's operator, as a planar run left it
  VEXMathDirection _planar = VEXMathI;

  VEXTemporary<VEXLaw> _angle, _ratio;
  int _isFree[2] = {1, 1};          // each end, of the angle
  std::optional<double> _angles[2]; // asked for there; else the surface leaves as it does by itself

  mutable double _values[3] = {}; // of the connection
  mutable VEXMathPoint _places[3];
};
