/*
 * Checks every corner before anything is replaced, so a rank out of range throws and leaves the
 * old points and triangles as they were.
 */
#include "VEXCldPolygon.h"

#include <algorithm>

#include "VEXError.h"

void VEXCldPolygon::SetFacets(int n, const float* xyz, int m, const int* corners) {
  const int* end = corners + 3 * static_cast<std::size_t>(m);
  if (std::any_of(corners, end, [n](int corner) { return corner < 0 || corner >= n; }))
    throw VEXError("A facet needs points that are there");
  _xyz.assign(xyz, xyz + 3 * static_cast<std::size_t>(n));
  _corners.assign(corners, end);
  Change();
}
