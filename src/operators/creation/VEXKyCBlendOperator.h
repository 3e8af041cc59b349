#pragma once

#include <memory>

#include "VEXBlendCurve.h"
#include "VEXKyEdgeEnds.h"
#include "VEXSettingRepository.h"

/// A curve that joins two edges. Continuities are 1 point, 2 tangent, 8 curvature; the settings keep them from one
/// operator to the next. The result is the caller's; further runs rewrite it until the ends are picked anew.
class VEXKyCBlendOperator {
public:
  explicit VEXKyCBlendOperator(VEXGeoFactory*);
  VEXKyCBlendOperator(const VEXKyCBlendOperator&) = delete;
  VEXKyCBlendOperator& operator=(const VEXKyCBlendOperator&) = delete;
  ~VEXKyCBlendOperator();

  /// Joins the ends next to the picked points or, where the edges meet there, the picked points. 0 done.
  int TransformToGeometry(VEXEdge_var& edge1, VEXEdge_var& edge2, VEXMathPoint& point1, VEXMathPoint& point2,
                          VEXBody_var& body1, VEXBody_var& body2);

  void SetContinuity(const int& first, const int& second) {
    _wishes[0].continuity = first, _wishes[1].continuity = second;
  }
  void GetContinuity(int& first, int& second) const { first = _wishes[0].continuity, second = _wishes[1].continuity; }
  void SetTension(double tension, int type, int end); // 0 to 1, 0.5 even; type 2 also turns that end round; from 0

  int UpdateSupportDefinition(const VEXCurve*, const VEXCrvParam&, int end);  // end 1 or 2. 0 done
  void GetSupport(int end, const VEXCurve** curve, VEXCrvParam& param) const; // from 0, as below
  VEXCrvParam VerifyEndsPosition(const VEXCrvParam&, int end) const;          // where a dragged end may go
  int VerifyBreakPosition(const VEXCrvParam&, int end) const;                 // 0 at a limit of the edge, else 1

  int Compute(); // 0 done, 1 the edges can't be left like that
  VEXCurve* GetResultCurve();
  VEXBody* GetResultBody() const { return _body; }
  int Reset(); // 1 when there was something to forget

private:
  struct Place : VEXKyEdgeEnd {          // where the blend leaves an edge; way 0: by the nearer limit of its curve
    VEXCrvLimits limits = {};            // of the edge
    VEXMathVector direction = {0, 0, 0}; // of the neighbouring edge, if any
  };
  struct Wish {
    int continuity = 8, orientation = 1; // -1 turned round
    double tension = 1;
    bool isToTurn = false;
  };
  static VEXVertex* Pick(const VEXEdge*, const VEXMathPoint&, Place&);
  void StartBlend();
  void GiveBody();

  VEXGeoFactory_var _factory;
  Place _places[2];
  Wish _wishes[2];
  std::unique_ptr<VEXBlendCurve> _blend;
  VEXCurve_var _result;
  VEXBody_var _body;
  VEXSettingRepository* _settings;
};
