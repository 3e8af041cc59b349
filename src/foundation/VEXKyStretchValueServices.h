#pragma once

#include "VEX2DAnnotationTextRep.h"
#include "VEX2DViewpoint.h"

class VEXVizViewer;

/// Tells the user, in a label over the view, that the model is shown stretched along one direction.
class VEXKyStretchValueServices {
public:
  VEXKyStretchValueServices() = default;
  VEXKyStretchValueServices(const VEXKyStretchValueServices&) = delete;
  VEXKyStretchValueServices& operator=(const VEXKyStretchValueServices&) = delete;
  ~VEXKyStretchValueServices();

  void ShowStretchString(float ratio, VEXVizViewer*& viewer); // as the user's settings want it
  void RefreshStretchScaleTextRep(float ratio, VEXVizViewer*& viewer);
  void RemoveStretchRep(VEXVizViewer*& viewer);

private:
  void RemoveText();
  void Place(VEXVizViewer&);
  bool IsShownSomewhere() const;

  VEX2DViewpoint_var _viewpoint; // null while no label is shown
  VEX2DAnnotationTextRep* _text = nullptr;
  const VEXVizViewer* _shownIn = nullptr; // may have closed
};
