#include <gtest/gtest.h>

#include <Geom2dAdaptor_Curve.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomConvert.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Line.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>

#include "VEXProjectedCurve.h"

/// Where all round is as near, feet only wander.
TEST(ProjectedCurve, NothingLeadsRoundTheAxis) {
  const Handle(Geom_Surface)
      ball = new Geom_SphericalSurface(gp_Ax3(), 10),
      tube = new Geom_RectangularTrimmedSurface(new Geom_CylindricalSurface(gp_Ax3(), 10), 0, 30, false);
  const struct {
    const char* name;
    Handle(Geom_Surface) surface;
    gp_Pnt from, to;
    double length, slack;
  } cases[] = {{"along the axis of a ball", ball, {0, 0, -5}, {0, 0, 35}, 0, 0.001},
               {"along the axis of a tube", tube, {0.001, 0, 3}, {0.001, 0, 28}, 0, 0},
               {"across a tube", tube, {-28, -8.4, -0.6}, {29, 8.7, 10.8}, 10.8, 0.01},
               {"across, beside the axis", tube, {-28, -8.399, -0.6}, {29, 8.701, 10.8}, 10.8, 1}};
  for (const auto& c : cases)
    for (const Handle(Geom_Surface) & surface :
         {c.surface, Handle(Geom_Surface)(GeomConvert::SurfaceToBSplineSurface(c.surface))}) {
      const VEXNearestOnSurface search(new GeomAdaptor_Surface(surface));
      const Handle(Geom_Line) line = new Geom_Line(c.from, gp_Dir(gp_Vec(c.from, c.to)));
      double length = 0;
      for (const VEXProjectedCurve& part : VEXProjectAcross(new GeomAdaptor_Curve(line, 0, c.from.Distance(c.to)),
                                                            search, search.GetLimits(), 1e-4, true)) {
        const Geom2dAdaptor_Curve on(part.curve);
        const auto at = [&](int i) {
          const double t = on.FirstParameter() + (on.LastParameter() - on.FirstParameter()) * i / 1000;
          return surface->Value(on.Value(t).X(), on.Value(t).Y());
        };
        for (int i = 0; i < 1000; ++i)
          length += at(i).Distance(at(i + 1));
      }
      EXPECT_NEAR(length, c.length, c.slack) << c.name << ", " << surface->DynamicType()->Name();
    }
}
