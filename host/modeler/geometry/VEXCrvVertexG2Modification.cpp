/*
 * Moves the poles of a NURBS curve by one displacement each, while those nearest its two ends stay
 * put. The constructor reads the curve into a spline that is not changed afterwards; Run moves the
 * poles of a copy and writes the copy back, so that a second run does not add the displacements
 * again.
 */
#include "VEXCrvVertexG2Modification.h"

#include "VEXSplines.h"

VEXCrvVertexG2Modification::VEXCrvVertexG2Modification(VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                                                       int start, int end, const VEXMathSetOfVectors& displacements)
    : VEXGeoOperator(configuration), _curve(curve), _source(std::make_unique<VEXSpline>(VEXReadSpline(curve))),
      _start(start), _end(end), _displacements(displacements) {
  if (displacements.GetNumberOfVectors() != _source->knots.CountPoles())
    throw VEXError("Every control point needs its displacement");
}

VEXCrvVertexG2Modification::~VEXCrvVertexG2Modification() = default;

int VEXCrvVertexG2Modification::Run() {
  VEXSpline moved = *_source;
  const int coordinates = VEXIsOnSurface(_curve) ? 2 : 3, last = moved.knots.CountPoles() - 1;
  // With 8 poles, start 1 and end 2, last is 7 and i goes from 2 to 4: poles 0, 1 and 5 to 7 stay.
  // With -1 the end pole moves too.
  for (int i = _start + 1; i < last - _end; ++i) {
    const VEXMathVector by = _displacements.GetVector(i);
    const double components[] = {by.x, by.y, by.z};
    double* const pole = &moved.poles[static_cast<std::size_t>(i * moved.dimension)];
    // A rational pole holds its coordinates multiplied by the weight that follows them, so the
    // displacement is multiplied as well: weight 2 and displacement 3 add 6.
    const double weight = moved.dimension > coordinates ? pole[coordinates] : 1;
    for (int k = 0; k < coordinates; ++k)
      pole[k] += weight * components[k];
  }
  VEXWriteSpline(moved, _curve);
  return 0;
}

VEXCrvVertexG2Modification* VEXCreateCrvVertexG2Modification(VEXGeoFactory*, VEXSoftwareConfiguration* configuration,
                                                             VEXCurve* curve, int start, int end,
                                                             const VEXMathSetOfVectors& displacements,
                                                             VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXCrvVertexG2Modification>(configuration, curve, start, end, displacements), skill);
}
