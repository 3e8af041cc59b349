/*
 * Prolongs a NURBS surface beyond one border by extending its lines across that border. The
 * constructor picks the border and copies the kernel surface; Run extends the copy and sets it on
 * the live surface only if every line came out sound.
 */
#include "VEXSurParametricExtend.h"

#include "VEXKernel.h"
#include "VEXSplineExtension.h"

VEXSurParametricExtend::VEXSurParametricExtend(VEXNurbsSurface* surface, const VEXSurParam& border, double amount)
    : _surface(surface), _source(VEXKernelSurface(surface)->Copy().get()), _amount(amount) {
  VEXSurLimits limits;
  surface->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  // The parameter may miss a border by a millionth of the range: with u from 0 to 2, u = 0.000001
  // still lies on the low border.
  const double u = border.GetU(), v = border.GetV(), nearU = 1e-6 * (uHigh - uLow), nearV = 1e-6 * (vHigh - vLow);
  const double distances[] = {std::abs(u - uLow) - nearU, std::abs(u - uHigh) - nearU, std::abs(v - vLow) - nearV,
                              std::abs(v - vHigh) - nearV};
  // Runs downwards so that the lowest side wins. At the corner of low u and low v, side 2 is set
  // first and then replaced by 0.
  for (int side = 3; side >= 0; --side)
    if (distances[side] <= 0)
      _side = side;
}

int VEXSurParametricExtend::Run() {
  // An amount of zero is accepted; a negative one would shorten the surface and is refused.
  if (_side < 0 || !std::isfinite(_amount) || _amount < 0)
    return 1;
  return VEXGuard([&] {
    bool isSound = true;
    const auto source = Handle(Geom_BSplineSurface)::DownCast(Handle(Standard_Transient)(_source.Get()));
    const bool isRational = source->IsURational() || source->IsVRational();
    // Sides 0 and 1 cross u, 2 and 3 cross v; even sides are low, odd ones high. On side 1, knots
    // from 0 to 2 and an amount of 0.5 give lines from 0 to 2.5.
    const Handle(Geom_BSplineSurface) made = VEXChangeLines(source, _side < 2, [&](VEXSpline& line) {
      const double low = line.knots.at.front(), high = line.knots.at.back();
      const VEXSpline before = line;
      VEXExtend(line, _side % 2 == 0 ? low - _amount : low, _side % 2 == 0 ? high : high + _amount);
      // An unsound line is put back as it was, but the whole result is then dropped.
      if (!VEXIsSound(line, isRational ? 4 : 0))
        isSound = false, line = before;
    });
    if (isSound)
      _surface->Set(VEXKernelRef(made.get()));
    return isSound ? 0 : 1;
  });
}

VEXSurParametricExtend* VEXPGMCreateSurParametricExtend(VEXNurbsSurface* surface, const VEXSurParam& border,
                                                        double amount, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXSurParametricExtend>(surface, border, amount), skill);
}
