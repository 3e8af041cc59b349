/*
 * Divides the wire that lies nearest to a point and keeps the part on one side of it. Run finds
 * the wire and the place on it, parts its path there and makes a body of the first or the last
 * part. Other wires of the body do not come into the result.
 */
#include "VEXTopSplitWire.h"

#include "VEXError.h"
#include "VEXWirePath.h"

int VEXTopSplitWire::Run() {
  _made = {};
  SetResult(nullptr);
  VEXListPtrVEXCell points;
  _point->GetAllCells(points, 0);
  const VEXDomain* nearest = nullptr;
  VEXWirePlace place;
  // Only the first vertex of the point body counts; lists and domains are numbered from 1. Without
  // a vertex nothing is found, and the error below follows.
  for (int i = 1; i <= _wire->GetNumberOfDomains() && points.Size() > 0; ++i)
    if (const VEXDomain* wire = _wire->GetDomain(i); wire->GetDimension() == 1)
      if (const VEXWirePlace here = VEXWirePath(wire).Find(static_cast<const VEXVertex*>(points[1])->GetMathPoint());
          !nearest || here.distance < place.distance)
        nearest = wire, place = here;
  // Points are often taken from another curve that is as good as this one.
  if (!nearest || place.distance > 10 * GetFactory()->GetResolution())
    throw VEXError("The wire is missed by the point that is to divide it");
  const VEXWirePath path(nearest);
  if (path.IsClosed())
    throw VEXError("One point does not divide a closed wire");
  const std::vector<VEXWirePath::Steps> sides = path.Part(GetFactory(), {place});
  // The mode speaks of the curve's parameters, the parts follow the path. Mode 1 keeps the end on
  // a rising edge and the beginning on a falling one; mode 2 the reverse.
  const bool keepsEnd = path.IsRising(place.edge) == (_mode == 1);
  SetResult(VEXWirePath::MakeBody(GetFactory(), {keepsEnd ? sides.back() : sides.front()}, _made));
  return 0;
}

VEXTopSplitWire* VEXCreateTopSplitWire(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire, VEXBody* point,
                                       VEXHybSelectionMode mode) {
  return new VEXTopSplitWire(factory, data, wire, point, mode);
}
