#include "VEXKyMirroredBorder.h"

#include "VEXFrFNurbsBipar.h"
#include "VEXInputError.h"
#include "VEXSurFittingToNurbsSur.h"
#include "VEXXHContext.h"

namespace {

/// A surface from a border on to its farther side.
struct Part {
  VEXSurLimits limits;
  int type; // 1: the border runs along V, 2: along U
  bool isAtHigh;
};

Part FindPart(const VEXPCurve* border) {
  const int type = border->GetIsoType();
  if (type != 1 && type != 2)
    throw VEXFrFOpeInputError();
  const VEXSurface* surface = border->GetSurface();
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXSurParam on;
  VEXCrvLimits range;
  border->GetLimits(range);
  border->EvalParam(range.GetLow(), on);
  double low[2], high[2];
  limits.GetExtremities(low[0], low[1], high[0], high[1]);
  const int across = type - 1;
  const double at = across == 0 ? on.GetU() : on.GetV();
  const bool isAtHigh = at >= (low[across] + high[across]) / 2;
  (isAtHigh ? high : low)[across] = at;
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
      VEXMathPoint pole;
      form.GetOneControlPoint(i, j, pole);
      form.SetOneControlPoint(i, j, pole + (plane.Project(pole) - pole) * 2);
    }
  const VEXMathVector normal = plane.GetNormal();
  for (int i = 1; i <= numberU; ++i) {
    VEXMathPoint first, second;
    form.GetOneControlPoint(i, 1, first);
    form.GetOneControlPoint(i, 2, second);
    const VEXMathPoint onPlane = plane.Project(first);
    form.SetOneControlPoint(i, 1, onPlane);
    form.SetOneControlPoint(i, 2, onPlane + normal * ((second - first) * normal));
  }
}

} // namespace

VEXKyMirroredBorder VEXKyMirrorBorder(VEXPCurve* border, const VEXPlane* plane) {
  VEXGeoFactory* factory = border->GetHome();
  const Part part = FindPart(border);
  const VEXTemporary<VEXSurface> source =
      factory ? MakeSpline(factory, border->GetSurface(), part.limits) : VEXTemporary<VEXSurface>();
  auto* spline = dynamic_cast<VEXNurbsSurface*>(static_cast<VEXSurface*>(source));
  if (!spline)
    return {VEXTemporary<VEXSurface>(), VEXTemporary<VEXPCurve>()};
  VEXFrFNurbsBipar form(nullptr, spline);
  if (part.type == 1) // the border becomes the first row along V
    form.ExchangeUV();
  if (part.isAtHigh)
    form.InvertV();
  Mirror(form, plane ? plane->GetMathPlane() : VEXMathPlane());
  VEXTemporary<VEXSurface> surface(form.ConvertToNurbsSurface(factory));
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXPCurve* line = factory->CreatePLine(surface, limits.GetLow(),
                                         surface->CreateParam(limits.GetHigh().GetU(), limits.GetLow().GetV()));
  return {std::move(surface), VEXTemporary(line)};
}
