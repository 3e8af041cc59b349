/*
 * Shows a NURBS surface as wire frames, one for each patch between the chosen knots, with optional
 * descriptions and two texts of the caller. CreateReps removes all children and builds them anew
 * from the bits of _mode; a change of surface or mode runs it again. The texts are also listed in
 * _freeTexts, so that they can be replaced alone. Surface and texts are held as plain pointers,
 * which the caller has to keep valid.
 */
#include "VEXKyMultiPatchSurfaceRep.h"

#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXPalette.h"

namespace {

// CutBoth outranks the other two cuts, and CutU outranks CutV: 0x3 cuts at the knots in U only.
enum PatchMode {
  CutU = 0x1,
  CutV = 0x2,
  CutBoth = 0x4,
  PatchInformation = 0x8,
  WithoutInnerLines = 0x20,
  InformationOutside = 0x40,
  FreeTexts = 0x80,
  WithoutPatches = 0x100,
  Waiting = 0x400
};
constexpr std::size_t mostPatches = 500; // that have a figure of their own

} // namespace

VEXKyMultiPatchSurfaceRep::VEXKyMultiPatchSurfaceRep(const VEXNurbsSurface* surface, int mode)
    : _surface(surface), _mode(mode) {
  SetInheritanceMode(Colour | Thickness);
  SetColor(VEXPalette::Red);
  // Only the constructor heeds this bit; Modify and SetMode build even when it is set.
  if (!(mode & Waiting))
    CreateReps();
}

void VEXKyMultiPatchSurfaceRep::Modify(const VEXNurbsSurface* surface) {
  _surface = surface;
  CreateReps();
}

void VEXKyMultiPatchSurfaceRep::SetMode(int mode) {
  _mode = mode;
  CreateReps();
}

void VEXKyMultiPatchSurfaceRep::SetCustomTextRep(int shift, int position1, VEXUnicodeString* text1, int position2,
                                                 VEXUnicodeString* text2) {
  _shift = shift, _position1 = position1, _text1 = text1, _position2 = position2, _text2 = text2;
  AddFreeTexts();
}

void VEXKyMultiPatchSurfaceRep::DisplayUserSurfLimits(const VEXSurLimits* limits, int removeFirst) {
  if (!_surface || !limits)
    return;
  // Takes descriptions and texts away as well, not only the patches.
  if (removeFirst)
    RemoveReps();
  // An ordinary child, so the next CreateReps removes it again.
  auto* outline = new VEXKy3DWireSurfaceRep(_surface, limits, 0, 0, VEXKyWiresAlongLimits, nullptr);
  outline->SetThickness(4);
  AddUnpickable(outline);
}

void VEXKyMultiPatchSurfaceRep::RemoveReps() {
  // The texts are children too and go with the rest; pointers left here would be destroyed again
  // by AddFreeTexts.
  _freeTexts.clear();
  while (GetNbChildren() > 0)
    GetChild(GetNbChildren() - 1)->Destroy();
}

void VEXKyMultiPatchSurfaceRep::CreateReps() {
  RemoveReps();
  if (!_surface)
    return;
  // InformationOutside brings the descriptions by itself only along with CutBoth: 0x44 tells of
  // both directions, 0x41 of none.
  const bool isTold = _mode & PatchInformation || (_mode & CutBoth && _mode & InformationOutside);
  if (isTold && _mode & (CutBoth | CutU))
    AddInformation(true);
  if (isTold && (_mode & CutBoth || (_mode & CutV && !(_mode & CutU))))
    AddInformation(false);
  AddFreeTexts();
  if (!(_mode & WithoutPatches))
    AddPatches();
}

void VEXKyMultiPatchSurfaceRep::AddUnpickable(VEXRep* rep) {
  rep->SetPickMode(1);
  AddChild(rep);
}

VEXMathPoint VEXKyMultiPatchSurfaceRep::At(double ratioU, double ratioV) const {
  VEXSurLimits limits;
  _surface->GetLimits(limits);
  VEXSurParam at;
  at.SetParam(ratioU, ratioV, limits);
  return _surface->EvalPoint(at);
}

/// At the middle of a border: inwards, or from just outside of it outwards.
void VEXKyMultiPatchSurfaceRep::AddInformation(bool ofU) {
  const bool isOutside = _mode & CutBoth && _mode & InformationOutside;
  const double border = isOutside ? -0.01 : 0;
  // Nu sits half way along the border where V begins, Nv half way along the one where U begins.
  const VEXMathPoint at = ofU ? At(0.5, border) : At(border, 0.5), centre = At(0.5, 0.5);
  const VEXMathDirection way = isOutside ? at - centre : centre - at;
  const VEXUnicodeString text = ofU ? _words.Describe("Nu", "_Nu: ", *_surface->GetKnotVectorU())
                                    : _words.Describe("Nv", "_Nv: ", *_surface->GetKnotVectorV());
  auto* words = new VEXKy3DAnnotationTextRep(at, text, VEXMiddleCenter, &way, 5, 0, 1);
  words->SetColor(VEXPalette::Words);
  AddUnpickable(words);
}

void VEXKyMultiPatchSurfaceRep::AddPatches() {
  const VEXKnotVector &u = *_surface->GetKnotVectorU(), &v = *_surface->GetKnotVectorV();
  const bool isPlain = _mode & WithoutInnerLines;
  // Without a cut nothing is drawn, except for a surface of a single patch with WithoutInnerLines,
  // which still gets its outline.
  if (!(_mode & (CutU | CutV | CutBoth)) && !(isPlain && u.GetNumberOfArcs() == 1 && v.GetNumberOfArcs() == 1))
    return;
  VEXSurLimits limits;
  _surface->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  // A direction that is cut is bounded by all its knots, another by its two ends: knots 0, 1 and 3
  // make two strips, or one from 0 to 3. A plain single arc takes the ends of the surface limits
  // instead of its knots.
  const auto cuts = [isPlain](const VEXKnotVector& knots, bool isCut, double low, double high) {
    return isCut && !(isPlain && knots.GetNumberOfArcs() == 1) ? knots.GetKnots() : std::vector{low, high};
  };
  const std::vector<double> atU = cuts(u, _mode & (CutBoth | CutU), uLow, uHigh),
                            atV = cuts(v, _mode & CutBoth || (_mode & CutV && !(_mode & CutU)), vLow, vHigh);
  // One line fewer than the degree: 2 for a cubic direction, none for a linear one.
  const int isoU = isPlain ? 0 : u.GetDegree() - 1, isoV = isPlain ? 0 : v.GetDegree() - 1;
  // 20 by 25 patches are just 500 and get a rep each; 30 by 20 are 600 and share a single one,
  // drawn along the knots.
  if (_mode & CutBoth && (atU.size() - 1) * (atV.size() - 1) > mostPatches) // each line once over all of the surface
    return AddUnpickable(new VEXKy3DWireSurfaceRep(_surface, nullptr, isoU, isoV, VEXKyWiresAlongKnots, nullptr));
  for (std::size_t i = 0; i + 1 < atU.size(); ++i)
    for (std::size_t j = 0; j + 1 < atV.size(); ++j) {
      const VEXSurLimits patch(_surface->CreateParam(atU[i], atV[j]), _surface->CreateParam(atU[i + 1], atV[j + 1]));
      AddUnpickable(new VEXKy3DWireSurfaceRep(_surface, &patch, isoU, isoV, VEXKyWiresAlongLimits, nullptr));
    }
}

void VEXKyMultiPatchSurfaceRep::AddFreeTexts() {
  for (VEXRep* text : _freeTexts)
    text->Destroy();
  _freeTexts.clear();
  if (!_surface || !(_mode & FreeTexts))
    return;
  const VEXMathVector diagonal = At(1, 1) - At(0, 0);
  // The first position sets the direction for both texts; 1 and 4 lie on the borders where V and U
  // begin, so there it is turned round to lead away from the surface.
  const VEXMathDirection way = _position1 == 1 || _position1 == 4 ? -diagonal : diagonal;
  VEXMathPoint at = At(1, 1); // another position takes the place found last
  const auto place = [&](int position) {
    constexpr double ratios[][2] = {{0.5, 0.5}, {0.45, 0}, {1, 0.45}, {0.45, 1}, {0, 0.45}};
    if (position >= 0 && position <= 4)
      at = At(ratios[position][0], ratios[position][1]);
    return at;
  };
  // The order of the two calls matters, as they share the last place: positions 2 and 7 put both
  // texts at (1, 0.45), while a first position of 7 takes the corner (1, 1).
  AddFreeText(place(_position1), _text1, VEXMiddleRight, way);
  AddFreeText(place(_position2), _text2, VEXMiddleLeft, way);
}

void VEXKyMultiPatchSurfaceRep::AddFreeText(const VEXMathPoint& at, VEXUnicodeString* text, VEXAnchorPoint anchor,
                                            const VEXMathDirection& way) {
  if (!text)
    return;
  auto* words = new VEXKy3DAnnotationTextRep(at, *text, anchor, &way, _shift, 1, 0);
  words->SetColor(VEXPalette::Words);
  // Added directly, so the pick mode stays as the text rep has it.
  AddChild(words);
  _freeTexts.push_back(words);
}
