#pragma once

#include <optional>

#include "VEXEventSubscriber.h"
#include "VEXIPathAccess.h"
#include "VEXMathPoint.h"
#include "VEXPick.h"

class VEXFrmEditor;
class VEXViewer;

/// Turns what people point at in a view into paths. Without a running command it keeps the sets of the editor: what
/// lies under the mouse, and what is selected. Control adds and takes away, the background empties.
class VEXSelector : public VEXClass<VEXSelector, VEXEventSubscriber> {
public:
  VEXSelector(VEXFrmEditor&, VEXViewer&);

  /// Below the document: [product,] part, feature[, sub-element]. New ones.
  static VEXPathElement* MakePath(const VEXFrmEditor&, VEXIPathAccess&);
  static VEXPathElement* MakePath(const VEXFrmEditor&, const VEXPick&); // null for what belongs to no document

  static bool IsCommandRunning();
  static void Select(VEXFrmEditor&, VEXPathElement*, unsigned keys); // null: the background

private:
  void Follow(const char* event, void* publisher, VEXNotification*, void*, int);
  void Preselect(VEXPathElement*);
  VEXPathElement_var UnderMouse();

  VEXFrmEditor& _editor;
  VEXViewer& _viewer;
  std::optional<VEXMathPoint2Df> _pressed;
};
