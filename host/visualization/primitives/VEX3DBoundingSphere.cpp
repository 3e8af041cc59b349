/*
 * Grows a sphere until it also holds another. One never set adds nothing here.
 */
#include "VEX3DBoundingSphere.h"

void VEX3DBoundingSphere::Unite(const VEX3DBoundingSphere& other) {
  if (!other._set)
    return;
  if (!_set) {
    *this = other;
    return;
  }
  _screenRadius = std::max(_screenRadius, other._screenRadius);
  const float distance = _centre.DistanceTo(other._centre);
  if (distance + other._radius <= _radius)
    return;
  if (distance + _radius <= other._radius) {
    _centre = other._centre;
    _radius = other._radius;
    return;
  }
  // Radii 1 and 1 at distance 4 give radius 3, the centre moving by 2. Distance 0 has returned
  // above, so the division is sound.
  const float radius = (distance + _radius + other._radius) / 2;
  _centre += (other._centre - _centre) * ((radius - _radius) / distance);
  _radius = radius;
}
