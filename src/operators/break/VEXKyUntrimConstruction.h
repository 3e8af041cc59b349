#pragma once

#include <vector>

#include "VEXBody.h"
#include "VEXTopData.h"

/// Makes untrimmed bodies as older levels of the computation did.
class VEXKyUntrimConstruction {
public:
  VEXKyUntrimConstruction(VEXGeoFactory* factory, VEXTopData* data, int level)
      : _factory(factory), _data(data), _level(level) {}

  VEXBody* Run(const VEXBody*, const VEXListPtrVEXCell& selected); // null: it cannot be untrimmed
  bool IsOnSeveral() const { return _isOnSeveral; }                // surfaces or curves, so there is no result
  bool IsIncomplete() const { return _isIncomplete; }              // the surface turns over beyond the face
  bool IsGlobal() const { return _isGlobal; }                      // the outline is no longer that of the body

private:
  struct Box { // in the parameters of a surface
    double low[2], high[2];
  };
  struct Border {
    VEXPCurve_var curve;
    double low, high;
    short orientation;
  };
  using Borders = std::vector<Border>;

  VEXBody* UntrimFace(const VEXBody*, const VEXListPtrVEXCell& faces, const VEXListPtrVEXCell& selected);
  VEXBody* UntrimEdge(VEXEdge*);
  VEXBody* CoverBox(VEXSurface*, const Box&);
  bool LiesOnOne(const VEXListPtrVEXCell& faces, const VEXListPtrVEXCell& edges) const;
  bool IsBoundedByFace(const VEXSurface*) const;
  Box FindBox(const VEXBody*, const VEXListPtrVEXCell& faces, VEXFace*);
  std::vector<VEXLoop*> FindSelectedLoops(const VEXFace*, const VEXListPtrVEXCell& selected) const;
  VEXBody* OpenLoops(VEXFace*, const std::vector<VEXLoop*>&, const VEXListPtrVEXCell& selected, const Box&);
  Borders GetBorders(VEXFace*, const VEXLoop*) const;
  bool ReplacePart(VEXFace*, const VEXLoop*, const VEXListPtrVEXCell& selected, const Box&, Borders&) const;
  void AddWayAlong(VEXSurface*, const Box&, double from, double to, bool isRising, Borders&) const;
  double FindPlaceOn(const VEXSurface*, const Box&, const VEXSurParam&) const;

  VEXGeoFactory* _factory;
  VEXTopData* _data;
  int _level;
  bool _isOnSeveral = false, _isIncomplete = false, _isGlobal = false;
};
