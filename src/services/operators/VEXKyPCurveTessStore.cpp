/*
 * Evaluates the curve at each parameter handed in and stores the resulting surface parameter, with
 * its tangent if the set takes vectors; the points in space are ignored.
 */
#include "VEXKyPCurveTessStore.h"

void VEXKyPCurveTessStore::AddPoints(int n, const double*, const double* params) {
  auto* withVectors = dynamic_cast<VEXMathSetOfPointsNDWithVectors*>(_points);
  for (int i = 0; i < n; ++i) {
    VEXSurParam param;
    VEXMathVector2D tangent;
    _curve->EvalParam(_curve->CreateParam(params[i]), param, &tangent);
    const double point[] = {param.GetU(), param.GetV()}, along[] = {tangent.x, tangent.y};
    if (withVectors)
      withVectors->AddPoint(point, along);
    else
      _points->AddPoint(point);
  }
}
