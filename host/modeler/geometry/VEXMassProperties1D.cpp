#include "VEXMassProperties1D.h"

#include <GCPnts_AbscissaPoint.hxx>

#include "VEXKernel.h"
#include "VEXPartTolerance.h"

namespace {
constexpr double precision = 1e-8;
} // namespace

double VEXMassProperties1D::GetLength() const {
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  return GetLengthFromParams(limits.GetLow(), limits.GetHigh());
}

double VEXMassProperties1D::GetLengthFromParams(const VEXCrvParam& from, const VEXCrvParam& to) const {
  const double low = std::min(from.GetParam(), to.GetParam()), high = std::max(from.GetParam(), to.GetParam());
  if (low == high)
    return 0;
  const double length = VEXGuard([&] { return GCPnts_AbscissaPoint::Length(*VEXAdaptor(_curve), low, high, precision); });
  return from < to ? length : -length;
}

double VEXMassProperties1D::GetRoughLengthFromParams(const VEXCrvParam& from, const VEXCrvParam& to) const {
  double length = 0;
  VEXMathPoint last = _curve->EvalPoint(from);
  for (int i = 1; i <= 20; ++i) {
    VEXCrvParam param;
    param.SetParam(i / 20.0, from, to);
    const VEXMathPoint next = _curve->EvalPoint(param);
    length += last.DistanceTo(next);
    last = next;
  }
  return from < to ? length : -length;
}

VEXCrvParam VEXMassProperties1D::GetParamFromLength(const VEXCrvParam& from, double length) const {
  if (length == 0)
    return from;
  VEXCrvLimits limits;
  _curve->GetLimits(limits);
  const VEXCrvParam& end = length > 0 ? limits.GetHigh() : limits.GetLow();
  const double left = std::abs(GetLengthFromParams(from, end)); // the kernel would run on past the end
  if (std::abs(length) > left + VEXToleranceOf(_curve).GetResolution())
    throw VEXError("The curve ends before that length");
  if (std::abs(length) >= left)
    return end;
  return VEXGuard([&] {
    GCPnts_AbscissaPoint point(*VEXAdaptor(_curve, limits), length, from.GetParam(), precision);
    if (!point.IsDone())
      throw VEXError("No point was found at that length");
    return _curve->CreateParam(point.Parameter());
  });
}

VEXMassProperties1D* VEXDynCreateMassProperties1D(VEXSoftwareConfiguration* configuration, VEXCurve* curve) {
  return new VEXMassProperties1D(curve, configuration);
}
