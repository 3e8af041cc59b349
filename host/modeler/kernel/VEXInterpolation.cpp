/*
 * Drops points that add nothing, hands the others to the kernel's interpolation with their
 * parameters and tangents, and raises the result to degree 3 where it is lower. Tangents, if there
 * are any, need an entry for each point, since both share an index.
 */
#include "VEXInterpolation.h"

#include <GeomAPI_Interpolate.hxx>
#include <TColStd_HArray1OfBoolean.hxx>
#include <TColStd_HArray1OfReal.hxx>
#include <TColgp_Array1OfVec.hxx>
#include <TColgp_HArray1OfPnt.hxx>

#include "VEXKernelGuard.h"

Handle(Geom_BSplineCurve) VEXInterpolate(const std::vector<gp_Pnt>& points, const std::vector<double>& at,
                                         const std::vector<std::optional<gp_Vec>>& tangents) {
  return VEXGuard([&]() -> Handle(Geom_BSplineCurve) {
    std::vector<std::size_t> used; // a point that is where the one before is adds nothing
    // Of points at x = 0, 1, 1, 2 with parameters 0, 1, 2, 3 the third goes, and its tangent with
    // it. When the last points coincide, the curve ends at the parameter of the first of them.
    for (std::size_t i = 0; i < points.size(); ++i)
      if (used.empty() || (points[i].Distance(points[used.back()]) > 1e-9 && at[i] > at[used.back()]))
        used.push_back(i);
    const int n = static_cast<int>(used.size());
    if (n < 2)
      return {};
    const Handle(TColgp_HArray1OfPnt) places = new TColgp_HArray1OfPnt(1, n);
    const Handle(TColStd_HArray1OfReal) parameters = new TColStd_HArray1OfReal(1, n);
    const Handle(TColStd_HArray1OfBoolean) given = new TColStd_HArray1OfBoolean(1, n, false);
    TColgp_Array1OfVec ways(1, n);
    bool isAnyGiven = false;
    for (int i = 1; i <= n; ++i) {
      const std::size_t from = used[static_cast<std::size_t>(i - 1)];
      places->SetValue(i, points[from]);
      parameters->SetValue(i, at[from]);
      if (!tangents.empty() && tangents[from]) {
        ways(i) = *tangents[from];
        given->SetValue(i, true);
        isAnyGiven = true;
      }
    }
    GeomAPI_Interpolate interpolation(places, parameters, false, 1e-9);
    // With false the tangents keep their own lengths instead of being scaled by the kernel.
    if (isAnyGiven)
      interpolation.Load(ways, given, false);
    interpolation.Perform();
    if (!interpolation.IsDone())
      throw VEXError("No curve runs through these points");
    Handle(Geom_BSplineCurve) curve = interpolation.Curve();
    // Two points without tangents give only a line of degree 1.
    if (curve->Degree() < 3)
      curve->IncreaseDegree(3);
    return curve;
  });
}
