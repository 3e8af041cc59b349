#include "VEXXSO.h"

#include <algorithm>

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
  const VEXI3DGeoVisu_var shown(path.GetElement(path.GetSize() - 1));
  const auto cell = VEXBaseUnknown_var::Take(leaf ? leaf->Query("VEXCell") : nullptr);
  if (auto* rep = dynamic_cast<VEXSurfacicRep*>(shown ? shown->GetRep() : nullptr); rep && cell)
    rep->HighlightObject(cell, on);
}

namespace {

bool Shows(const VEXSO& set, const VEXPathElement& path) { // maybe by a longer or shorter way
  const VEXBaseUnknown* leaf = path.GetElement(path.GetSize());
  return std::any_of(set.GetElements().begin(), set.GetElements().end(), [leaf](const VEXPathElement_var& one) {
    const VEXBaseUnknown* other = one->GetElement(one->GetSize());
    return leaf && leaf->IsEqual(other);
  });
}

} // namespace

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
  if (!editor || !(Shows(*editor->GetHSO(), path) || Shows(*editor->GetPSO(), path)))
    VEXHighlight(path, 0);
  Mark();
}
