/*
 * Hands out the stored points of a cloud and measures their box, which stays a fresh one without
 * points.
 */
#include "VEXCloudOfPoints.h"

void VEXCloudOfPoints::GetPoints(VEXMathSetOfPointsND& points) const {
  points.Reset();
  points.AddSet(_points);
}

void VEXCloudOfPoints::GetBoundingBox(VEXMathBox& box) const {
  box = VEXMathBox();
  for (int i = 0; i < GetNumberOfPoints(); ++i) {
    VEXMathPoint point;
    _points.GetPoint(i, point);
    box.Add(point);
  }
}
