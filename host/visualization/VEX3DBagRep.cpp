#include "VEX3DBagRep.h"

#include "VEXRender.h"

void VEX3DBagRep::SetHighlightMode(int on, int second) {
  VEXRep::SetHighlightMode(on, second);
  for (int i = 0; i < _children.Size(); ++i)
    _children[i]->SetHighlightMode(on, second);
}

void VEX3DBagRep::DrawShading(VEXRender& render, int) {
  if (render.IsVisible3D(GetGraphicAttributeSet(), GetBoundingElement(), this))
    for (int i = 0; i < _children.Size(); ++i) // a rep may change the list while it is drawn
      render.DrawRep(_children[i]);
}
