/*
 * Gives the tests in this folder a viewer, its camera and simple figures to show. Show adds a rep
 * to the viewer and takes over its end, so a test must not destroy a shown rep itself.
 */
#pragma once

#include <gtest/gtest.h>

#include "VEX3DBagRep.h"
#include "VEX3DCustomRep.h"
#include "VEX3DFaceGP.h"
#include "VEX3DPointRep.h"
#include "VEX3DPolylineGP.h"
#include "VEXEventScope.h"
#include "VEXRender.h"
#include "VEXSurfacicRep.h"
#include "VEXVizViewer.h"

/// A viewer of 800 × 600 pixels and the reps shown in it, which end with the test. Ten pixels are 2.5 mm.
class Scene : public testing::Test {
protected:
  ~Scene() override {
    // Opened first, so it closes after the last rep has ended. The viewer is still whole then,
    // because members go only after this body.
    const VEXEventScope scope;
    for (VEXRep* rep : _reps)
      rep->Destroy();
  }

  template <class Rep> Rep* Show(Rep* rep, int layer = 0) {
    viewer.AddRep(rep, layer);
    _reps.push_back(rep);
    return rep;
  }
  VEX3DViewpoint& Camera() { return *viewer.GetMain3DViewpoint(); }

  VEXVizViewer viewer{800, 600};

private:
  std::vector<VEXRep*> _reps;
};

inline VEX3DPolylineGP* Segment(VEXMathPointf from, VEXMathPointf to) {
  const VEXMathPointf points[] = {from, to};
  return new VEX3DPolylineGP(&points[0].x, 2);
}

/// A square parallel to the screen, 10 long, around a point.
inline VEX3DPlanarFaceGP* Square(VEXMathPointf at) {
  const VEXMathPointf corners[] = {at + VEXMathVectorf(-5, -5, 0), at + VEXMathVectorf(5, -5, 0),
                                   at + VEXMathVectorf(5, 5, 0), at + VEXMathVectorf(-5, 5, 0)};
  // One normal serves the whole face. The fan counts in floats, so corner 2 is at offset 6.
  const float normal[] = {0, 0, 1};
  const int fan[] = {0, 3, 6, 9}, size = 4;
  return new VEX3DPlanarFaceGP(&corners[0].x, 12, normal, 3, nullptr, 0, nullptr, 0, nullptr, fan, 1, &size);
}

/// Draws one primitive.
template <class Primitive> class RepOf : public VEX3DRep {
public:
  explicit RepOf(Primitive* gp) : _gp(gp) {}
  // The rep owns its primitive, so one primitive must not be given to two reps.
  ~RepOf() override { VEXGraphicPrimitive::Destroy(_gp); }
  void DrawShading(VEXRender& render, int) override {
    if (render.IsVisible3D(GetGraphicAttributeSet(), GetBoundingElement(), this))
      _gp->Draw(render);
  }

private:
  Primitive* _gp;
};
