/*
 * Turns changes in an editor's sets into highlighted reps and marked viewers; EndOfChanges then
 * draws them.
 */
#include "VEXXSO.h"

#include "VEXFrmEditor.h"
#include "VEXHighlight.h"
#include "VEXI3DGeoVisu.h"
#include "VEXSurfacicRep.h"

void VEXHighlight(const VEXPathElement& path, int on) {
  VEXBaseUnknown* leaf = path.GetElement(path.GetSize());
  if (const VEXI3DGeoVisu_var shown(leaf); shown) {
    if (VEXRep* rep = shown->GetRep())
      rep->SetHighlightMode(on);
    return;
  }
  // A leaf that is not displayed itself is a sub-element: the element before it supplies the rep,
  // the leaf its cell.
  const VEXI3DGeoVisu_var shown(path.GetElement(path.GetSize() - 1));
  const auto cell = VEXBaseUnknown_var::Take(leaf ? leaf->Query("VEXCell") : nullptr);
  if (auto* rep = dynamic_cast<VEXSurfacicRep*>(shown ? shown->GetRep() : nullptr); rep && cell)
    rep->HighlightObject(cell, on);
}

void VEXXSO::Mark() {
  if (_editor)
    _editor->MarkViewers();
}

void VEXXSO::EndOfChanges() {
  if (_editor)
    _editor->DrawViewers();
}

void VEXHSO::Entered(VEXPathElement& path) {
  VEXHighlight(path, 1);
  Mark();
}

void VEXHSO::Left(VEXPathElement& path) {
  VEXFrmEditor* editor = GetEditor();
  // A leaf that either set still holds keeps its highlight; without an editor it always goes.
  if (!editor || !(editor->GetHSO()->HasLeafOf(path) || editor->GetPSO()->HasLeafOf(path)))
    VEXHighlight(path, 0);
  Mark();
}
