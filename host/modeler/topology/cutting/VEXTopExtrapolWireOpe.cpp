/*
 * Looks through the wires of a body for an open end at the given vertex and computes the curves
 * that go on from there. The wires are then rebuilt in their order, the found one with its new
 * steps, and put into one body. The result stays null when no way is found or the limit is not
 * met.
 */
#include "VEXTopExtrapolWireOpe.h"

#include "VEXError.h"
#include "VEXWireOnShell.h"

int VEXTopExtrapolWireOpe::Run() {
  _made = {};
  SetResult(nullptr);
  if (!_end || (!_limit && !(_length > 0 && std::isfinite(_length))))
    throw VEXError("A wire is made longer by a length above 0, at one of its ends");
  const double near = GetFactory()->GetResolution();
  std::vector<VEXWirePath::Steps> wires;
  bool isLonger = false;
  for (int i = 1; i <= _wire->GetNumberOfDomains(); ++i) {
    if (_wire->GetDomain(i)->GetDimension() != 1)
      continue;
    const VEXWirePath path(_wire->GetDomain(i));
    VEXWayOn ways[2];
    for (const bool atStart : {true, false}) {
      const VEXWireEnd end = path.IsClosed() ? VEXWireEnd{} : VEXGetWireEnd(path, atStart);
      // Only the first matching end grows. A closed path has no end vertex and passes unchanged.
      if (isLonger || !end.vertex || end.point.DistanceTo(_end->GetMathPoint()) > near)
        continue;
      // In space, a limit replaces the length by the infinite one, so that the way does not stop
      // short of it.
      VEXWayOn way = _support ? VEXGoOnOnFaces(GetFactory(), end.point, end.away, _support, _length, _limit)
                              : VEXGoOnInSpace(GetFactory(), end.point, end.away,
                                               _limit ? GetFactory()->GetInfinite() : _length, _limit);
      if (way.curves.empty() || (_limit && !way.hasMet))
        return 0;
      // The start fills ways[0], the end ways[1].
      ways[!atStart] = std::move(way);
      isLonger = true;
    }
    wires.push_back(VEXProlong(GetFactory(), path, ways[0], ways[1]));
  }
  if (!isLonger)
    throw VEXError("This vertex is no end of the wire");
  SetResult(VEXWirePath::MakeBody(GetFactory(), wires, _made));
  return 0;
}

VEXTopExtrapolWireOpe* VEXCreateTopExtrapolWireOpe(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire,
                                                   VEXBody* support) {
  return new VEXTopExtrapolWireOpe(factory, data, wire, support);
}
