/*
 * Takes the placement from the current editor and computes the inverse once. Without an editor, or
 * with the identity, _isMoved stays false.
 */
#include "VEXKyPartPlacement.h"

#include "VEXFrmEditor.h"

VEXKyPartPlacement VEXKyPartPlacement::GetCurrent() {
  VEXKyPartPlacement placement;
  if (const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
      editor && !editor->GetModelTransformation().IsIdentity()) {
    placement._toScene = editor->GetModelTransformation();
    placement._toPart = placement._toScene.GetInverse();
    placement._isMoved = true;
  }
  return placement;
}
