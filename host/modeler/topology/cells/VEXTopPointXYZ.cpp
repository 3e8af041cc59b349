/*
 * Turns three coordinates into a vertex operator, which the caller still has to run.
 */
#include "VEXTopPointXYZ.h"

VEXTopVertex* VEXCreateTopPointXYZ(VEXGeoFactory* factory, VEXTopData* data, double x, double y, double z) {
  VEXPoint* point = factory->CreatePoint({x, y, z});
  auto* made = new VEXTopVertex(factory, data, point);
  factory->Remove(point); // the vertex will use it
  return made;
}
