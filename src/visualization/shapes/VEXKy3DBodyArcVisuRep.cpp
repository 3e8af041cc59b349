/*
 * Collects the arc limits of every wire among the domains of a body, merges those that coincide,
 * and adds one point rep for each that is left.
 */
#include "VEXKy3DBodyArcVisuRep.h"

#include "VEX3DPointRep.h"
#include "VEXKyArcLimits.h"
#include "VEXKyDocumentServices.h"

VEXKy3DBodyArcVisuRep::VEXKy3DBodyArcVisuRep(VEXBody& body, VEXSymbolType symbol) : _symbol(symbol) {
  SetInheritanceMode(Colour);
  Modify(body);
}

void VEXKy3DBodyArcVisuRep::Modify(VEXBody& body) {
  // Marks and points of an earlier body go first, or they would mix with the new ones.
  Clean();
  _points.Reset();
  // Domains are counted from 1, the points below from 0.
  for (int i = 1; i <= body.GetNumberOfDomains(); ++i)
    if (const auto* wire = dynamic_cast<VEXWire*>(body.GetDomain(i)))
      for (const VEXMathPoint& point : VEXKyFindArcLimits(*wire))
        _points.AddPoint(point);
  const auto part = GetCurrentGeoFactory();
  // Must come before the reps are made, so that points and reps keep the same order. The tolerance
  // is that of the current part, or the default when there is none.
  _points.RemoveMultiplePoints((part ? part->GetToleranceObject() : VEXGetDefaultTolerance()).GetResolution());
  for (int i = 0; i < _points.GetNumberOfPoints(); ++i) {
    VEXMathPoint point;
    _points.GetPoint(i, point);
    AddOwn(new VEX3DPointRep(VEXMathPointf(point), _symbol));
  }
}
