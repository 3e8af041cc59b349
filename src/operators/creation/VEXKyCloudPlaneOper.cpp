/*
 * Sorts out the points of a cloud that lie within planes through an eye and successive corners.
 * The constructor runs it once, and Run can be repeated on the same corners.
 */
#include "VEXKyCloudPlaneOper.h"

VEXKyCloudPlaneOper::VEXKyCloudPlaneOper(VEXMathSetOfPointsND* points, const double* eye, const double* corners,
                                         int mode)
    : _points(points), _eye(eye) {
  for (int i = 0; i < (mode == 0 ? 5 : 2); ++i)
    _corners.emplace_back(corners + 3 * i);
  Run();
}

void VEXKyCloudPlaneOper::Run() {
  if (!_points)
    return;
  // The corners may run either way round; this sign tells which, so that the normals below point
  // outwards.
  const bool isTurned =
      _corners.size() > 2 && (_corners[0] - _eye) * ((_corners[0] - _corners[1]) ^ (_corners[1] - _corners[2])) >= 0;
  std::vector<VEXMathVector> outwards; // of each side
  for (std::size_t i = 1; i < _corners.size(); ++i)
    outwards.push_back(((_corners[i - 1] - _eye) ^ (_corners[i] - _corners[i - 1])) * (isTurned ? -1 : 1));
  _inner.clear();
  const double* coordinates = _points->GetCoord();
  for (int i = 0; i < _points->GetNumberOfPoints(); ++i, coordinates += _points->GetDimension()) {
    const VEXMathVector way = VEXMathPoint(coordinates) - _eye; // every side runs through the eye
    // A point exactly on a side counts as inner.
    if (std::none_of(outwards.begin(), outwards.end(), [&](const VEXMathVector& out) { return way * out > 0; }))
      _inner.push_back(i);
  }
}
