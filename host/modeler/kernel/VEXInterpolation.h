#pragma once

#include <Geom_BSplineCurve.hxx>
#include <gp_Vec.hxx>

#include <optional>
#include <vector>

/// A cubic through points at rising parameters, with a curvature that does not jump where no tangent is given. Null
/// when the points lie in one place.
Handle(Geom_BSplineCurve) VEXInterpolate(const std::vector<gp_Pnt>&, const std::vector<double>& at,
                                         const std::vector<std::optional<gp_Vec>>& tangents = {});
