/*
 * Measures distance, angle, curvature and overlap where the ends of two curves meet. A run takes
 * the ends from the pair afresh and hands them to a comparison at level 0 or to a checker at level
 * 1; any other level answers 0. Both ways fill the same four values, while the point and the
 * normal are read from the source that belongs to the current level.
 */
#include "VEXKyOneVertexOper.h"

#include "VEXKyCleanValue.h"
#include "VEXKyMeetingEnds.h"
#include "VEXKySoftwareModifications.h"

VEXKyOneVertexOper::VEXKyOneVertexOper(VEXKyPairOfVertices* pair)
    : _factory(pair && pair->GetPoint1() ? pair->GetPoint1()->GetHome() : nullptr), _pair(pair) {}

int VEXKyOneVertexOper::Run() {
  if (!_pair)
    return 0;
  if (_configuration)
    _level = static_cast<short>(VEXKyGetLevel(_configuration, ModifOneVertex));
  // Cleared before the ends are checked, so a run that fails from here on leaves zeros. Without a
  // pair the former values stay.
  _distance = _angle = _curvature = _overlap = 0;
  const VEXKyMeetingEnds ends(*_pair);
  if (!ends.AreComplete())
    return 0;
  _point = ends.GetPoint();
  return _level == 0 ? Compare(ends) : _level == 1 ? RunChecker(ends) : 0;
}

int VEXKyOneVertexOper::Compare(const VEXKyMeetingEnds& ends) {
  // In both calls the far end goes before the near one in each couple of arguments.
  const VEXKyMeetingEnds::End &near = ends.first, &far = ends.second;
  short ofNear = 1, ofFar = 1;
  _pair->GetOrientationPt1(ofNear);
  _pair->GetOrientationPt2(ofFar);
  if (!_curves)
    _curves = std::make_unique<VEXKyCrvCrvOper>(_factory, far.point, &_point, near.point, ofFar, ofNear, far.vertex,
                                                near.vertex, far.edge, near.edge);
  else
    _curves->SetOperParams(_factory, far.point, &_point, near.point, ofFar, ofNear, far.vertex, near.vertex, far.edge,
                           near.edge);
  if (!_curves->Run())
    return 0;
  _distance = _curves->GetDistance();
  _angle = _curves->GetAngle();
  _curvature = _curves->GetCurvature();
  _overlap = _curves->GetOverlap();
  return 1;
}

int VEXKyOneVertexOper::RunChecker(const VEXKyMeetingEnds& ends) {
  // Adds to what earlier runs found and is never reset by a run.
  _isSingular |= ends.AreSingular(_factory, _configuration);
  const auto checker = ends.CreateChecker(_factory, _configuration);
  checker->SetTypeOfEvaluation(_evaluation);
  checker->Run();
  if (!checker->IsRunOK())
    return 0;
  _distance = VEXKyCleanValue(checker->GetDistance(), _factory ? _factory->GetResolution() : 0);
  // Converted first, because the least angle is in degrees.
  _angle = VEXKyCleanValue(checker->GetAngle() * VEXRadianToDegree, VEXKyLeastAngle);
  _curvature = VEXKyCleanValue(checker->GetCurvature(), VEXKyLeastCurvature);
  // An evaluation of 15 contains the 8 and reads the overlap, one of 7 doesn't.
  _overlap = _evaluation & 8 ? checker->GetOverlap() : 0;
  checker->GetNormal(_normal);
  return 1;
}

VEXMathPoint* VEXKyOneVertexOper::GetPoint() {
  return _level == 0 && _curves ? _curves->GetPoint() : _level == 1 ? &_point : nullptr;
}

HRESULT VEXKyOneVertexOper::GetNormalVector(VEXMathVector& normal) {
  if (_level == 0 && _curves)
    normal = *_curves->GetNormalVector();
  else if (_level == 1)
    normal = _normal;
  return S_OK;
}
