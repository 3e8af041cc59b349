/*
 * Wraps a kernel surface as a one-face skin over its full limits, and notes for spanned faces
 * which edges they came from.
 */
#include "VEXWholeSkin.h"

#include "VEXKernelBridge.h"
#include "VEXTopCreation.h"

VEXBody* VEXMakeWholeSkin(VEXGeoFactory* factory, const Handle(Geom_Surface) & made) {
  const VEXSurface_var surface = VEXWrap(factory, made);
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXTopSkin skin(factory, nullptr, surface, limits);
  skin.Run();
  return skin.GetResult();
}

void VEXNoteSpannedFace(VEXCellHistory& history, const std::vector<VEXCell*>& edges, const VEXBody* skin) {
  VEXListPtrVEXCell faces;
  skin->GetAllCells(faces, 2);
  // Every face names every edge: one face between four edges gives four entries.
  for (VEXCell* face : faces)
    for (VEXCell* edge : edges)
      history.Note(VEXHDKJournal::Creation, edge, face);
  history.NoteBorders({faces.begin(), faces.end()});
}
