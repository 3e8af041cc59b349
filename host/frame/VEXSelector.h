#pragma once

#include "VEXIPathAccess.h"
#include "VEXManipulator.h"

class VEXFrmEditor;
class VEXViewer;

/// The manipulator of all objects that a view shows of its document: what no handle takes is its own, and reaches the
/// running command by the command selector, as what happens on the background does. It turns what people point at into
/// paths.
///
/// Without a running command it keeps the sets of the editor: what lies under the mouse, and what is selected. Control
/// adds and takes away, the background empties.
class VEXSelector : public VEXClass<VEXSelector, VEXManipulator> {
public:
  VEXSelector(VEXFrmEditor&, VEXViewer&);

  /// Below the document: [product,] part, feature[, sub-element]. New ones.
  static VEXPathElement* MakePath(const VEXFrmEditor&, VEXIPathAccess&);
  static VEXPathElement* MakePath(const VEXFrmEditor&, const VEXPick&); // null for what belongs to no document

  static bool IsCommandRunning();
  static void Select(VEXFrmEditor&, VEXPathElement*, unsigned keys); // null: the background

  void Tell(VEXVueNotification&, VEXVueSender& part) override;
  void HearGround(VEXVueNotification&) override;

private:
  void KeepSets(VEXVueNotification&, VEXPathElement* under);
  void Preselect(VEXPathElement*);

  VEXFrmEditor& _editor;
};
