#pragma once

#include <memory>

#include "VEXBody.h"
#include "VEXKyNurbsShape.h"
#include "VEXMatchCurve.h"

class VEXSettingRepository;

/// Draws an end of a curve onto a place of another curve, or onto a point. The curve is deformed in place, as far as
/// its other end allows. Continuities are 1 point, 2 tangent, 8 curvature; those of the last operator are the defaults
/// of the next.
class VEXKyCrvMatchOperator {
public:
  explicit VEXKyCrvMatchOperator(VEXGeoFactory*);
  VEXKyCrvMatchOperator(const VEXKyCrvMatchOperator&) = delete;
  VEXKyCrvMatchOperator& operator=(const VEXKyCrvMatchOperator&) = delete;
  virtual ~VEXKyCrvMatchOperator();

  // The end to be drawn is the one nearer to the picked point, that of the reference also, unless the point itself is
  // projected there. Without a reference edge the picked point is the reference.
  void SetMatchEdge(VEXEdge_var&, VEXBody*, VEXMathPoint& pick);
  void SetReferenceEdge(VEXEdge_var&, VEXBody*, VEXMathPoint& pick, int project, int rebuild);
  /// Both edges at once. Of a wire with several edges one of its free ends is drawn.
  void TransformToGeometry(VEXEdge_var& matchEdge, VEXEdge_var& refEdge, VEXBody* matchBody, VEXBody* refBody,
                           VEXMathPoint& matchPick, VEXMathPoint& refPick, int project);

  void SetContinuity(const int& fixed, const int& matched) { _fixed = fixed, _matched = matched; }
  void GetContinuity(int& fixed, int& matched) const { fixed = _fixed, matched = _matched; }
  void SetTension(double tension, int which); // 0 to 1, at 0.5 the tangent keeps its length; 2 also turns it round
  void SetDegree(int);

  int Compute(); // 1: the curve can't be drawn there, and stays as it was

  // Where on the reference edge the end goes.
  int ProjectEndPoint(int mode); // 1: the nearest place, else the nearer end of the edge
  int UpdateAnchorPoint(const VEXCrvParam&);
  VEXCrvParam VerifyEndPosition(const VEXCrvParam&) const; // put into the edge
  void GetRefParam(VEXCrvParam*) const;
  void GetReferencePoint(VEXMathPoint&) const; // of a reference without edge

  int UpdateDirection() const;                 // 1: the two curves run against each other there
  int GetDirection() const { return _isHigh; } // which end is drawn: 0 the low one
  void GetOtherEnd(VEXMathPoint& point) const { point = _otherEnd; }

private:
  struct Inputs { // what an operator of the host is made with
    const VEXCurve *curve, *targetCurve;
    const VEXPoint* targetPoint;
    bool isHigh;
    bool operator==(const Inputs&) const = default;
  };

  void TakeMatchEdge(VEXEdge*, VEXVertex* end, VEXBody*);
  void TakeReference(VEXEdge*, const VEXMathPoint& pick, int project);
  void RemoveTargetPoint();
  void PrepareOperator();
  void ConvertToInitialOrder();
  bool KeepsEnds(const VEXNurbsCurve&) const;
  void ModifyMatchCurveDegree(VEXNurbsCurve*, int degree) const;

  VEXGeoFactory_var _factory;
  VEXSettingRepository* _settings;
  int _fixed = 8, _matched = 8;

  VEXEdge_var _edge;
  VEXNurbsCurve_var _curve;
  VEXVar<VEXPointOnCurve> _end;
  bool _isJoined = false; // there, to another edge or to its own other end
  bool _isHigh = true;
  VEXMathPoint _otherEnd;
  VEXKyNurbsShape _picked; // the curve before it was drawn
  VEXKyNurbsShape _left;   // and as it was left since
  int _degree = 0;         // that it is brought back to

  VEXCurve_var _targetCurve; // one of these two
  VEXVar<VEXPoint> _targetPoint;
  VEXCrvParam _anchor; // on the target curve
  VEXCrvLimits _reference;

  std::unique_ptr<VEXMatchCurve> _operator;
  Inputs _made{};
  bool _isDrawn = false, _rebuild = false;
  double _tension = 1;
  bool _isTurned = false, _turn = false; // against the way that the curve takes by itself; is to be turned
};
