/*
 * Places an unseen marker at the end of the arrow, drawn only while picking.
 */
#include "VEXKyOriginHandleArea.h"

#include "VEXKySphericManipBaseGP.h"
#include "VEXViewer.h"

void VEXKyOriginHandleArea::ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport*) {
  double size = 0;
  if (const VEXViewer* viewer = VEXViewer::GetCurrentViewer()) {
    float width, height;
    viewer->GetGraphicSize(width, height);
    size = VEXKyGetSphereSize(width, height, viewer->GetMMInSupportUnit());
  }
  // The size is converted to model units at the origin. Without a current viewer it is 0.
  _point = {size * render.GetMMFromModelRatio(VEXMathPointf()), 0, 0};
  if (render.IsPicking())
    render.DrawMarkers(VEXKyFloatsOf({_point}).data(), 1, Marker);
}
