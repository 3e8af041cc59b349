#pragma once

#include "VEXEventScope.h"
#include "VEXRep.h"
#include "VEXVizViewer.h"

/// A viewer of 800 by 600 pixels that shows one rep, between 0 and 100 in X and Y.
class View {
public:
  static constexpr int Side = 100;
  explicit View(VEXRep* rep) : _rep(rep) {
    _viewer.AddRep(rep);
    _viewer.GetMain3DViewpoint()->SetTarget({Side / 2.f, Side / 2.f, 0});
    _viewer.GetMain3DViewpoint()->SetZoom(1.4f);
  }
  ~View() {
    const VEXEventScope scope;
    _rep->Destroy();
  }
  std::size_t Draw() {
    _viewer.Draw();
    return _viewer.GetDrawnItems().size();
  }
  /// How many places the markers of a drawing have; several may be one figure.
  std::size_t DrawMarkers() {
    _viewer.Draw();
    std::size_t places = 0;
    for (const VEXDrawnItem& item : _viewer.GetDrawnItems())
      places += item.kind == VEXDrawnItem::Markers ? item.pixels.size() : 0;
    return places;
  }
  std::vector<VEXPick> Pick(int i) {
    VEXMathPoint2Df at;
    _viewer.GetMain3DViewpoint()->ComputePixelFromModel(VEXMathPoint(i % Side, i / Side % Side, 0), 800, 600, 4, at.x,
                                                        at.y, 1);
    return _viewer.Pick(at.x, at.y);
  }

private:
  VEXVizViewer _viewer{800, 600};
  VEXRep* _rep;
};
