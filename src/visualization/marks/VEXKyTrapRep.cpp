/*
 * Builds one line per side of the polygon in a bag and shows that bag through a furtive overlay of
 * the current viewer. The constructor finds the viewer and draws once; without a layout, window,
 * viewer or corners nothing is built, and the destructor has nothing to undo.
 */
#include "VEXKyTrapRep.h"

#include <algorithm>

#include "VEX3DBagRep.h"
#include "VEX3DLineRep.h"
#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"
#include "VEXLineType.h"
#include "VEXPalette.h"
#include "VEXRepPath.h"
#include "VEXViewer.h"

VEXKyTrapRep::VEXKyTrapRep(const VEXMathSetOfPointsND* corners) {
  VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout();
  VEXFrmWindow* window = layout ? layout->GetCurrentWindow() : nullptr;
  _viewer = window ? window->GetViewer() : nullptr;
  if (_viewer && corners)
    DrawPlaneRep(*corners);
}

VEXKyTrapRep::~VEXKyTrapRep() {
  const std::vector<VEXViewer*>& open = VEXViewer::GetViewers();
  // The viewer may be gone by now, so its pointer is only compared with the open ones before it is
  // used.
  if (_overlay && std::find(open.begin(), open.end(), _viewer) != open.end())
    _viewer->RemoveRepFurtiveOverlay(_overlay);
  if (_edges)
    _edges->Destroy();
}

void VEXKyTrapRep::DrawPlaneRep(const VEXMathSetOfPointsND& corners) {
  _edges = new VEX3DBagRep;
  VEXGraphicAttributeSet attributes;
  attributes.SetNoPick(1);
  attributes.SetColor(VEXPalette::ByParts);
  _edges->SetGraphicAttributeSet(attributes);
  const int n = corners.GetNumberOfPoints();
  // Each side runs from the previous corner to this one. With four corners, index 0 gives the side
  // from 3 to 0; with two, starting at 1 avoids drawing the same line twice, and fewer give no
  // side.
  for (int i = n > 2 ? 0 : 1; i < n; ++i) {
    VEXMathPoint from, to;
    corners.GetPoint((i + n - 1) % n, from);
    corners.GetPoint(i, to);
    auto* edge = new VEX3DLineRep(VEXMathPointf(from), VEXMathPointf(to));
    edge->SetColor(VEXPalette::Crimson);
    if (i == 0) // it closes the polygon
      edge->SetLineType(VEXLineType::Dotted);
    _edges->AddChild(edge);
  }
  _viewer->AddRep(_edges);
  // The overlay takes a path, not a rep, so the bag must exist first.
  _overlay = VEXVar<VEXPickPath>::Take(new VEXPickPath(_edges));
  _overlay->SetFurtive(1);
  _overlay->SetZBuffer(0);
  _viewer->AddRepFurtiveOverlay(_overlay);
}
