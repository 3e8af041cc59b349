// A click on a trimmed surface finds the face, its border, its centre and its neighbours. Then the surface is taken
// apart into its patches.

#include <cmath>
#include <memory>
#include <set>

#include "EdgeLines.h"
#include "VEX3DMarkerGP.h"
#include "VEXDriver.h"
#include "VEXI3DGeoVisu.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyExplodeMultiPatchSurfaceOper.h"
#include "VEXKyModelServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXSurfacicRep.h"
#include "VEXTopCreation.h"
#include "WavySheet.h"

namespace {

/// A round piece of a surface, cut across, with a window in the middle.
VEXBody* Trim(VEXGeoFactory* factory, VEXSurface* surface) {
  constexpr double radius = 0.48;
  VEXTopData data;
  VEXPCurve* outline = factory->CreatePCircle(surface, surface->CreateParam(0.5, 0.5), radius);
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, &data, surface, 1, &outline, nullptr, nullptr));
  skin->Run();
  VEXBody* body = skin->GetResult();
  // The window reaches from 0.38 to 0.62 in the first parameter, between the lines at 0.26 and
  // 0.7, so no line meets it. It also lies well inside the outline.
  std::vector<VEXPCurve*> cuts{factory->CreatePCircle(surface, surface->CreateParam(0.5, 0.3), 0.12)};
  for (const double aside : {-0.24, 0.2, 0.36}) {
    // Half the chord of the outline at this distance from its centre, so that the line ends on the
    // circle. For -0.24 it is sqrt(0.2304 - 0.0576), about 0.416, and the line runs from 0.084 to
    // 0.916 in the second parameter.
    const double reach = std::sqrt(radius * radius - aside * aside);
    cuts.push_back(factory->CreatePLine(surface, surface->CreateParam(0.5 + aside, 0.5 - reach),
                                        surface->CreateParam(0.5 + aside, 0.5 + reach)));
  }
  for (VEXPCurve* cut : cuts) {
    // Listed anew for each cut, because an earlier split has changed which faces the body has. The
    // search stops at the first face that SplitCell divides, so the list is not used after that.
    VEXListPtrVEXCell faces;
    body->GetAllCells(faces, 2);
    for (VEXCell* face : faces)
      if (SplitCell(static_cast<VEXFace*>(face), cut))
        break;
  }
  VEXListPtrVEXBody pieces; // with borders of their own
  VEXBody* joined = nullptr;
  DisassembleBody(factory, &data, body, pieces, 0);
  GetAssembledBody(factory, &data, pieces, joined, 1, 0);
  // The source body joins the list only after the assembly. Earlier it would be joined with its
  // own pieces; here it is just erased along with them.
  pieces.Append(body);
  for (VEXBody* piece : pieces)
    EraseBody(piece);
  return joined;
}

/// Paints the faces of a feature.
template <class Choose> void PaintFaces(const VEXISpecObject_var& feature, Choose choose) {
  auto* rep = dynamic_cast<VEXSurfacicRep*>(VEXI3DGeoVisu_var(feature)->GiveRep());
  // The cast gives null for a representation of another type, and the loop then ends at once and
  // paints nothing.
  for (int i = 0; rep && i < rep->GeomNumberOfFaces(); ++i)
    *rep->GeomFaceAttribut(i) = choose(rep->GeomFace(i)->GetModelObject());
}

/// Marks the border and the centre of a face and paints those next to it; itself it is highlighted, being selected.
VEX3DCustomRep* Explain(const VEXISpecObject_var& feature, VEXFace* face, VEXBody* body) {
  // The caller owns the marks and has to destroy them once they are no longer drawn.
  auto* marks = new VEX3DCustomRep;
  // A set, since one neighbour may touch the face along several borders. The face itself is not
  // taken out of it.
  std::set<VEXBaseUnknown*> neighbours;
  int count = 0;
  // The call returns an array that is released here and writes its length to count, which is zero
  // until then.
  const std::unique_ptr<VEXEdge*[]> borders(GetFaceBoundaries(face, count));
  for (int i = 0; i < count; ++i) {
    AddEdge(*marks, borders[i], Paint(200, 30, 40, 4));
    int sides = 0;
    const std::unique_ptr<VEXFace*[]> faces(GetFaces(borders[i], body, sides));
    neighbours.insert(faces.get(), faces.get() + sides);
  }
  VEXMathPoint centre;
  EstimateCellGravity(body->GetContainer(), face, centre);
  const float place[] = {static_cast<float>(centre.x), static_cast<float>(centre.y), static_cast<float>(centre.z)};
  marks->AddGP(new VEX3DMarkerGP(place, 1, VEXSymbolFullCircle), Paint(200, 30, 40));
  // The lambda may refer to local variables because PaintFaces uses it only during the call and
  // does not store it.
  PaintFaces(feature, [&](VEXBaseUnknown* cell) {
    return neighbours.contains(cell) ? Paint(130, 190, 150) : Paint(205, 210, 220);
  });
  return marks;
}

/// A feature for each patch, a little apart from the others, in a colour of its own.
void Explode(VEXDriver& driver, VEXBody* body) {
  VEXMathPoint middle;
  EstimateBodyGravity(driver.Factory(), body, middle);
  VEXKyExplodeMultiPatchSurfaceOper explosion(driver.Factory(), body, VEXKyExplodeUV);
  explosion.Run();
  VEXListPtrVEXBody patches;
  explosion.GetResult(patches);
  // These lists count from 1, so the last patch is at Size() itself.
  for (int i = 1; i <= patches.Size(); ++i) {
    VEXMathPoint centre;
    EstimateBodyGravity(driver.Factory(), patches[i], centre);
    // Each patch moves by a quarter of its distance from the middle: one whose centre is 40 away
    // goes 10 further out, and one in the middle stays where it is.
    VEXMathTransformation apart((centre - middle) * 0.25);
    // The feature gets a moved copy, so the patch itself can be erased afterwards.
    const VEXISpecObject_var patch = driver.Add(CreateCloneFromBody(patches[i], &apart));
    EraseBody(patches[i]);
    const double turn = 2 * M_PI * i / patches.Size();
    // Gives values from 90 to 240. The three shifts are about a third of a turn apart, so the
    // patches go round the colour circle. The last one has turned fully and gets 240, 127 and 128.
    const auto part = [turn](double shift) { return static_cast<unsigned>(165 + 75 * std::cos(turn + shift)); };
    PaintFaces(patch, [&](VEXBaseUnknown*) { return Paint(part(0), part(2.1), part(4.2)); });
  }
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  const VEXMathDirection sight(-0.35, 0.6, -0.7), up(0, 0, 1);
  VEXDriver driver(900, 600);
  VEXSurface* surface = MakeSurface(driver.Factory());
  // Lies on the middle face: 0.5 is between the lines at 0.26 and 0.7, and 0.6 is beyond the
  // window, which ends at 0.42.
  const VEXMathPoint spot = surface->EvalPoint(surface->CreateParam(0.5, 0.6));
  const VEXISpecObject_var trimmed = driver.Add(Trim(driver.Factory(), surface));
  const VEXISpecObject_var wire =
      driver.AddCurve({{5, 20, 30}, {30, 90, 45}, {60, 20, 20}, {90, 80, 45}, {115, 30, 30}}, 3);
  driver.Look(sight, up);

  driver.Click(spot);
  VEXCell_var face;
  VEXBody_var body;
  // Reads the first element of the selection that the click has made, so it must follow the click.
  GetBodyAndCellFromPath(driver.Editor()->GetCSO()->GetElement(1), face, body);
  VEX3DCustomRep* marks = Explain(trimmed, dynamic_cast<VEXFace*>(static_cast<VEXCell*>(face)), body);
  driver.View()->AddRep(marks, 1);
  driver.Look(sight, up);
  driver.Save(folder + "/picked_face.svg");
  // The picture has to be saved first, as the view draws these marks.
  marks->Destroy();

  HideSpec(trimmed);
  HideSpec(wire);
  VEXBody* alone = nullptr;
  // A body with the clicked face alone, so that Explode takes apart this face and not the whole
  // trimmed surface. Explode erases the patches but not this body, which is why it is erased
  // below.
  CreateBodyFromCell(driver.Factory(), face, 1, alone);
  Explode(driver, alone);
  EraseBody(alone);
  driver.Look(sight, up);
  driver.Save(folder + "/patches.svg");
}
