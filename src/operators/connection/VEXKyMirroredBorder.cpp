/*
 * Cuts out of a surface the part that runs from a border to one side, turns it into a spline and
 * builds a second one mirrored at a plane. The part is found first, from the parameters of the
 * border and the limits of the face. Then the spline is turned so that the border is its first row
 * along V, which both the mirroring and the making of the border lines rely on. One form serves
 * for both surfaces, so the original has to be made before the poles are moved.
 */
#include "VEXKyMirroredBorder.h"

#include <algorithm>
#include <tuple>

#include "VEXFrFNurbsBipar.h"
#include "VEXInputError.h"
#include "VEXSurFittingToNurbsSur.h"
#include "VEXXHContext.h"

namespace {

/// A surface from a border on to one side, as long as the border.
struct Part {
  VEXSurLimits limits;
  int type; // 1: the border runs along V, 2: along U
  bool isAtHigh;
};

Part FindPart(const VEXPCurve* border, const VEXFace* face) {
  const int type = border->GetIsoType();
  if (type != 1 && type != 2)
    throw VEXFrFOpeInputError();
  const VEXSurface* surface = border->GetSurface();
  VEXCrvLimits range;
  border->GetLimits(range);
  VEXSurParam start, end;
  border->EvalParam(range.GetLow(), start);
  border->EvalParam(range.GetHigh(), end);
  VEXSurLimits whole, beside;
  surface->GetLimits(whole);
  // Without a face, or when its limits can't be had, the middle of the whole surface decides on
  // the side.
  if (!face || !VEXXHContext::Run([&] { face->GetLimits(beside); }))
    beside = whole;
  double low[2], high[2], least[2], most[2];
  whole.GetExtremities(low[0], low[1], high[0], high[1]);
  beside.GetExtremities(least[0], least[1], most[0], most[1]);
  const double from[] = {start.GetU(), start.GetV()}, to[] = {end.GetU(), end.GetV()};
  // Index 0 is U and 1 is V. A border of type 1 has a constant U, so across is 0 and along is 1.
  const int across = type - 1, along = 1 - across;
  // With a face from U = 0 to 4 and a border at U = 4, the middle is 2 and the border is at the
  // high end. The part then runs from the low limit of the whole surface, not of the face, up to
  // 4.
  const bool isAtHigh = from[across] >= (least[across] + most[across]) / 2;
  (isAtHigh ? high : low)[across] = from[across];
  std::tie(low[along], high[along]) = std::minmax(from[along], to[along]);
  return {VEXSurLimits(surface->CreateParam(low[0], low[1]), surface->CreateParam(high[0], high[1])), type, isAtHigh};
}

VEXTemporary<VEXSurface> MakeSpline(VEXGeoFactory* factory, VEXSurface* surface, const VEXSurLimits& limits) {
  VEXTemporary<VEXSurface> made;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXSurFittingToNurbsSur> form(
        VEXCreateSurFittingToNurbsSur(factory, nullptr, surface, limits, factory->GetResolution(), 0, 1));
    made = VEXTemporary(form->GetSurface());
  });
  return made;
}

void Mirror(VEXFrFNurbsBipar& form, const VEXMathPlane& plane) {
  const int numberU = form.GetKnotVectorU()->GetNumberOfVertices(),
            numberV = form.GetKnotVectorV()->GetNumberOfVertices();
  for (int i = 1; i <= numberU; ++i)
    for (int j = 1; j <= numberV; ++j) {
      // The step to the plane is taken twice, which puts the pole as far behind it as it was in
      // front.
      VEXMathPoint pole;
      form.GetOneControlPoint(i, j, pole);
      form.SetOneControlPoint(i, j, pole + (plane.Project(pole) - pole) * 2);
    }
  const VEXMathVector normal = plane.GetNormal();
  // The second row decides the direction in which the surface leaves the border, so it may differ
  // from the first only along the normal. With the plane z = 0, mirrored poles (0, 0, -1) and (1,
  // 0, -3) become (0, 0, 0) and (0, 0, -2): the height between them stays, the sideways part goes.
  for (int i = 1; i <= numberU; ++i) {
    VEXMathPoint first, second;
    form.GetOneControlPoint(i, 1, first);
    form.GetOneControlPoint(i, 2, second);
    const VEXMathPoint onPlane = plane.Project(first);
    form.SetOneControlPoint(i, 1, onPlane);
    form.SetOneControlPoint(i, 2, onPlane + normal * ((second - first) * normal));
  }
}

/// The border is the first row.
VEXKyMirroredBorder::Side MakeSide(VEXGeoFactory* factory, const VEXFrFNurbsBipar& form) {
  VEXTemporary<VEXSurface> surface(form.ConvertToNurbsSurface(factory));
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXPCurve* line = factory->CreatePLine(surface, limits.GetLow(),
                                         surface->CreateParam(limits.GetHigh().GetU(), limits.GetLow().GetV()));
  return {std::move(surface), VEXTemporary(line)};
}

} // namespace

VEXKyMirroredBorder VEXKyMirrorBorder(VEXPCurve* border, const VEXPlane* plane, const VEXFace* face) {
  VEXGeoFactory* factory = border->GetHome();
  const Part part = FindPart(border, face);
  const VEXTemporary<VEXSurface> source =
      factory ? MakeSpline(factory, border->GetSurface(), part.limits) : VEXTemporary<VEXSurface>();
  auto* spline = dynamic_cast<VEXNurbsSurface*>(static_cast<VEXSurface*>(source));
  if (!spline)
    return {};
  VEXFrFNurbsBipar form(nullptr, spline);
  if (part.type == 1) // the border becomes the first row along V
    form.ExchangeUV();
  // Must follow the exchange, since only then does V lead away from the border for both types.
  if (part.isAtHigh)
    form.InvertV();
  VEXKyMirroredBorder made;
  made.own = MakeSide(factory, form);
  Mirror(form, plane ? plane->GetMathPlane() : VEXMathPlane());
  made.image = MakeSide(factory, form);
  return made;
}
