#pragma once

#include "VEXEventSubscriber.h"
#include "VEXMathPoint.h"
#include "VEXPathElement.h"
#include "VEXPick.h"

class VEXFrmEditor;
class VEXViewer;

/// Turns what people point at in a view into paths. Without a running command it keeps the sets of the editor: what
/// lies under the mouse, and what is selected. Control adds and takes away, the background empties.
class VEXSelector : public VEXClass<VEXSelector, VEXEventSubscriber> {
public:
  VEXSelector(VEXFrmEditor&, VEXViewer&);

  /// Below the document: [product,] part, feature[, sub-element]. Null for what belongs to no document.
  static VEXPathElement* MakePath(const VEXFrmEditor&, const VEXPick&);

private:
  void Follow(const char* event, void* publisher, VEXNotification*, void*, int);
  void Preselect(VEXPathElement*);
  void Select(VEXPathElement*, bool toggle);
  VEXPathElement_var UnderMouse();

  VEXFrmEditor& _editor;
  VEXViewer& _viewer;
  VEXMathPoint2Df _pressed;
};
