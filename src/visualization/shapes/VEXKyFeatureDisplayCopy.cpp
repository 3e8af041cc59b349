/*
 * Copies the graphics of a surfacic rep into a new one and adds that to a bag. CreateSurfacicRep
 * first commits pending visualisation changes through UpToDate, turns to FindShown when the source
 * is of another class, and then clones faces and elements together with their attributes and the
 * bounding element. The bag stays unchanged when there is nothing to copy.
 */
#include "VEX3DBagRep.h"
#include "VEX3DEdgeGP.h"
#include "VEX3DFaceGP.h"
#include "VEX3DLineGP.h"
#include "VEX3DMarkerGP.h"
#include "VEXI3DGeoVisu.h"
#include "VEXIGeometricalElement.h"
#include "VEXIMfViewResult.h"
#include "VEXKyFeatureDisplay.h"
#include "VEXSurfacicRep.h"
#include "VEXVisManager.h"

namespace {

constexpr int default3DView = 1;

// Goes from the feature through its view result, geometrical element and result object to the
// visu; a missing link passes a null handle on, so the last test covers them all.
VEXSurfacicRep* FindShown(const VEXISpecObject_var& feature) {
  const VEXIMfViewResult_var inView(feature);
  const VEXIGeometricalElement_var element(inView ? inView->GetResult(default3DView) : VEXISpecObject_var());
  const VEXI3DGeoVisu_var shown(element ? element->GetResultObject() : VEXBaseUnknown_var());
  return shown ? dynamic_cast<VEXSurfacicRep*>(shown->GiveRep()) : nullptr;
}

/// Brings what is shown up to date. Another rep may stand for the object of this one then.
VEXRep* UpToDate(VEXRep* rep) {
  const VEXI3DGeoVisu_var visu(rep ? rep->GetId().GetObject() : nullptr);
  // Asked before the commit, since afterwards the object may have a new rep and the comparison
  // with the old pointer would fail.
  const bool isItsOwn = visu && visu->GetRep() == rep;
  VEXVisManager::GetVisManager()->Commit();
  return isItsOwn ? visu->GetRep() : rep;
}

VEX3DFaceGP* CopyOf(const VEX3DFaceGP& face) {
  const float *vertices, *normals;
  const int *triangles, *strips, *stripSizes, *fans, *fanSizes;
  int vertexFloats, normalFloats, triangleCount, stripCount, fanCount;
  face.Get(vertices, vertexFloats, normals, normalFloats, triangles, triangleCount, strips, stripCount, stripSizes,
           fans, fanCount, fanSizes);
  // One lambda builds either class; its pointer argument is null and serves only to name the type.
  const auto make = [&]<class Face>(Face*) {
    auto* copy = new Face(vertices, vertexFloats, normals, normalFloats, triangles, triangleCount, strips, stripCount,
                          stripSizes, fans, fanCount, fanSizes, 3, 21);
    // The constructor takes neither UVs nor textures, so the copy would lack them without these
    // calls.
    copy->SetUVs(face.GetUVs());
    copy->SetTextureCoordinates(face.GetTextureCoordinates());
    copy->SetTexture(face.GetTexture());
    return copy;
  };
  // A planar face is also a VEX3DFaceGP, so without this test its copy would lose the planar type.
  if (dynamic_cast<const VEX3DPlanarFaceGP*>(&face))
    return make(static_cast<VEX3DPlanarFaceGP*>(nullptr));
  return make(static_cast<VEX3DFaceGP*>(nullptr));
}

/// Null for what is neither a line nor points.
VEXGraphicPrimitive* CopyOf(const VEXGraphicPrimitive* gp) {
  // Edges come back as plain lines, so a search for VEX3DEdgeGP finds none in the copy.
  if (const auto* edge = dynamic_cast<const VEX3DEdgeGP*>(gp))
    return new VEX3DLineGP(edge->GetPoints(), edge->GetNbPoints(), 1, 1);
  if (const auto* line = dynamic_cast<const VEX3DLineGP*>(gp))
    return new VEX3DLineGP(line->GetPoints(), line->GetNbPoints(), 1, line->GetLineKind());
  if (const auto* marker = dynamic_cast<const VEX3DMarkerGP*>(gp))
    return new VEX3DMarkerGP(marker->GetPoints(), marker->GetNbPoints(), marker->GetSymbolType(), 1);
  return nullptr;
}

} // namespace

HRESULT CreateSurfacicRep(VEXRep* source, VEXRep* bag, VEXISpecObject_var feature) {
  auto* into = dynamic_cast<VEX3DBagRep*>(bag);
  if (!into)
    return E_FAIL;
  auto* shown = dynamic_cast<VEXSurfacicRep*>(UpToDate(source));
  if (!shown && feature)
    shown = FindShown(feature);
  if (!shown)
    return S_OK;
  auto* copy = new VEXSurfacicRep;
  // Faces of another class are skipped, so a face can have a lower index in the copy than in the
  // source.
  for (int i = 0; i < shown->GeomNumberOfFaces(); ++i)
    if (const auto* face = dynamic_cast<const VEX3DFaceGP*>(shown->GeomFace(i)))
      copy->AddGeomFace(CopyOf(*face), shown->GeomFaceAttribut(i));
  // The kind is passed on with each element, which keeps the grouping of the source.
  for (const int kind : {0, 1, 2, 8, 3, 4, 5, 6, 7})
    for (int i = 0; i < shown->GeomNumberOfElt(kind); ++i)
      copy->AddGeomElt(CopyOf(shown->GeomElt(kind, i)), kind, shown->GeomEltAttribut(kind, i));
  copy->SetBoundingElement(shown->GetBoundingElement()); // it holds all that was copied
  into->AddChild(copy);
  return S_OK;
}
