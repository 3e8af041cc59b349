#include "VEXKyMirroredBorder.h"

#include "VEXFrFNurbsBipar.h"
#include "VEXInputError.h"

namespace {

/// Makes the border the first row along V.
void BringToFirstRow(VEXFrFNurbsBipar& form, const VEXPCurve* border) {
  const int type = border->GetIsoType();
  if (type != 1 && type != 2)
    throw VEXFrFOpeInputError();
  VEXSurLimits limits;
  border->GetSurface()->GetLimits(limits);
  VEXSurParam middle, on;
  middle.SetParam(0.5, 0.5, limits);
  VEXCrvLimits range;
  border->GetLimits(range);
  border->EvalParam(range.GetLow(), on);
  const bool isHigh = type == 2 ? on.GetV() >= middle.GetV() : on.GetU() >= middle.GetU();
  if (type == 1)
    form.ExchangeUV();
  if (isHigh)
    form.InvertV();
}

void Mirror(VEXFrFNurbsBipar& form, const VEXMathPlane& plane) {
  const int numberU = form.GetKnotVectorU()->GetNumberOfVertices(), numberV = form.GetKnotVectorV()->GetNumberOfVertices();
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
  auto* source = dynamic_cast<VEXNurbsSurface*>(border->GetSurface());
  VEXGeoFactory* factory = border->GetHome();
  if (!source || !factory)
    return {VEXTemporary<VEXSurface>(), VEXTemporary<VEXPCurve>()};
  VEXFrFNurbsBipar form(nullptr, source);
  BringToFirstRow(form, border);
  Mirror(form, plane ? plane->GetMathPlane() : VEXMathPlane());
  VEXTemporary<VEXSurface> surface(form.ConvertToNurbsSurface(factory));
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXPCurve* line = factory->CreatePLine(surface, limits.GetLow(),
                                         surface->CreateParam(limits.GetHigh().GetU(), limits.GetLow().GetV()));
  return {std::move(surface), VEXTemporary(line)};
}
