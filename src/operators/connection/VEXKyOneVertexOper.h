#pragma once

#include <memory>

#include "VEXKyCheckSettings.h"
#include "VEXKyCrvCrvOper.h"
#include "VEXKyPairOfVertices.h"

struct VEXKyMeetingEnds;

/// Measures how two curves meet at their ends: at level 0 by itself, at level 1 with the host's checker of curves. Both
/// points must lie on edge curves.
class VEXKyOneVertexOper : public VEXKyCheckSettings<VEXSoftwareConfiguration*> {
public:
  explicit VEXKyOneVertexOper(VEXKyPairOfVertices*);
  VEXKyOneVertexOper(const VEXKyOneVertexOper&) = delete;
  VEXKyOneVertexOper& operator=(const VEXKyOneVertexOper&) = delete;
  virtual ~VEXKyOneVertexOper() = default;

  void SetPairOfVertices(VEXKyPairOfVertices* pair) { _pair = pair ? pair : _pair; }
  VEXKyPairOfVertices* GetPairOfVertices() const { return _pair; }
  HRESULT SetLevelModifCrvCCKOpe(short level) { // 0 unless set; a configuration overrides it
    _level = level;
    return S_OK;
  }

  int Run(); // 1 measured; passes on what the checker throws
  double GetDistance() const { return _distance; }
  double GetAngle() const { return _angle; }         // degrees
  double GetCurvature() const { return _curvature; } // deviation: level 0 in percent, level 1 from 0 to 2
  double GetOverlap() const { return _overlap; }     // 1 for yes; for no level 0 answers -1, level 1 0
  VEXMathPoint* GetPoint();                          // of the first side
  HRESULT GetNormalVector(VEXMathVector&);
  HRESULT GetSingularityStatus(unsigned char& status) const { // 1 once a curve stood still where it meets the other
    status = _isSingular;
    return S_OK;
  }

private:
  int Compare(const VEXKyMeetingEnds&);
  int RunChecker(const VEXKyMeetingEnds&);

  VEXGeoFactory* _factory;
  VEXKyPairOfVertices* _pair;
  short _level = 0;
  double _distance = 0, _angle = 0, _curvature = 0, _overlap = 0;
  VEXMathPoint _point;
  VEXMathVector _normal;
  bool _isSingular = false;
  std::unique_ptr<VEXKyCrvCrvOper> _curves;
};
using VEXListPtrVEXKyOneVertexOper = VEXListPtr<VEXKyOneVertexOper>;
