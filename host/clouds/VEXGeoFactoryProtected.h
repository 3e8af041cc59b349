#pragma once

#include "VEXCldBody.h"
#include "VEXCldCloud.h"
#include "VEXCldPolygon.h"
#include "VEXCldSetOfScans.h"
#include "VEXGeoFactory.h"

/// The side of a geometric factory that makes clouds.
class VEXGeoFactoryProtected : public VEXClass<VEXGeoFactoryProtected, VEXBaseUnknown> {
public:
  static constexpr const char* Extends = "VEXGeoFactory";
  static VEXGeoFactoryProtected* GetFactoryProtectedInterface(VEXGeoFactory*); // lives as long as the factory

  VEXCldBody* CreateCldBody(VEXCldBody* like = nullptr); // no cells
  // Cells go with their body, added to it or not; null without one.
  VEXCldScan* CreateCldScan(VEXCldBody* body) { return CreateCell<VEXCldScan>(body); }
  VEXCldCloud* CreateCldCloud(VEXCldBody* body) { return CreateCell<VEXCldCloud>(body); }
  VEXCldPolygon* CreateCldPolygon(VEXCldBody* body) { return CreateCell<VEXCldPolygon>(body); }
  VEXCldSetOfScans* CreateCldSetOfScans(VEXCldBody* body) { return CreateCell<VEXCldSetOfScans>(body); }

  void Remove(VEXGeometry*, int mode); // a body in either mode with the cells that no other body holds

private:
  template <class Cell> Cell* CreateCell(VEXCldBody* body) {
    const auto cell = VEXVar<Cell>::Take(body ? new Cell : nullptr);
    if (cell)
      Adopt(body, cell);
    return cell;
  }
  void Adopt(VEXCldBody*, VEXCldCell*);
};
