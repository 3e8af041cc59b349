/*
 * Makes bodies of one face by running a skin operator on a wrapped surface, over its own limits or
 * inside given curves, and notes which edges a face came from.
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

VEXBody* VEXMakeSkinWithin(VEXGeoFactory* factory, const Handle(Geom_Surface) & made,
                           const std::vector<Handle(Geom2d_BSplineCurve)>& curves) {
  const VEXSurface_var surface = VEXWrap(factory, made);
  std::vector<VEXPCurve_var> kept;
  // The operator takes plain pointers; `kept` holds the curves until it has run.
  std::vector<VEXPCurve*> borders;
  for (const Handle(Geom2d_BSplineCurve) & curve : curves)
    borders.push_back(kept.emplace_back(VEXWrap(factory, Handle(Geom2d_Curve)(curve), surface)));
  VEXTopSkin skin(factory, nullptr, surface, static_cast<int>(borders.size()), borders.data(), nullptr, nullptr);
  skin.Run();
  return skin.GetResult();
}

void VEXNoteSpannedFace(VEXCellHistory& history, const std::vector<VEXCell*>& edges, const VEXBody* skin) {
  VEXListPtrVEXCell faces;
  skin->GetAllCells(faces, 2);
  // A face is noted once for each edge, so one face between four edges gives four entries.
  for (VEXCell* face : faces)
    for (VEXCell* edge : edges)
      history.Note(VEXHDKJournal::Creation, edge, face);
  history.NoteBorders({faces.begin(), faces.end()});
}
