/*
 * Tests services that take features instead of bodies: finding a point's place on a curve,
 * intersecting two curves and turning a display into points. A small feature class hands out a
 * body through GetObjects and a display through QueryInterface. The curve tests put polylines
 * behind such features, while the display test leaves the body null and fills in the rep.
 */
#include "Model.h"

#include <BRepBuilderAPI_MakePolygon.hxx>

#include "VEX3DBagRep.h"
#include "VEX3DFaceGP.h"
#include "VEX3DPolylineGP.h"
#include "VEXI3DGeoVisu.h"
#include "VEXISpecObject.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDiscretiseOper.h"
#include "VEXSurfacicRep.h"

namespace {

// Destroys its rep at the end, unless UnreferenceRep has cleared the pointer first; clearing
// leaves the rep itself alone.
struct Visu : VEXClass<Visu, VEXI3DGeoVisu> {
  VEXRep* rep = nullptr;
  ~Visu() override {
    if (rep)
      rep->Destroy();
  }
  VEXRep* GiveRep() override { return rep; }
  int ModifyRep(const VEXNotification&) override { return 1; }
  void UnreferenceRep() override { rep = nullptr; }
  VEXRep* GetRep() override { return rep; }
};

/// A feature that has a body and shows a rep.
struct Feature : VEXClass<Feature, VEXISpecObject> {
  VEXBody_var body;
  VEXVar<Visu> visu = VEXVar<Visu>::Take(new Visu);

  explicit Feature(VEXBody* body = nullptr) : body(body) {}
  // The display is a separate object, so its interface is answered with the visu member and a
  // reference added for the caller. Other ids go to the base class.
  HRESULT QueryInterface(const GUID& id, void** out) override {
    if (!(id == VEXI3DGeoVisu::ClassId()))
      return VEXClass::QueryInterface(id, out);
    visu->AddRef();
    *out = static_cast<VEXBaseUnknown*>(static_cast<Visu*>(visu));
    return S_OK;
  }
  VEXUnicodeString GetType() override { return "Feature"; }
  VEXIContainer_var GetContainer() override { return nullptr; }
  VEXISpecObject* GetFather() override { return nullptr; }
  int GetUpdateStamp() override { return 0; }
  // Lists the body only if it is of the class asked for. A feature without a body answers null to
  // every name.
  VEXListValVEXBaseUnknown_var* GetObjects(const char* className) override {
    if (!body || !body->IsAKindOf(className))
      return nullptr;
    auto* objects = new VEXListValVEXBaseUnknown_var;
    objects->Append(body);
    return objects;
  }
  void Update(VEXBaseUnknown*) override {}
  void Reparent(const char*, const VEXVar<VEXISpecObject>&, const char*) override {}
};

class CurveFeatures : public Model {
protected:
  VEXISpecObject_var On(VEXBody* body) { return VEXISpecObject_var::Take(new Feature(body)); }
  VEXISpecObject_var Polyline(const std::vector<gp_Pnt>& points) {
    BRepBuilderAPI_MakePolygon wire;
    for (const gp_Pnt& point : points)
      wire.Add(point);
    return On(BodyOf(wire.Wire()));
  }
};

} // namespace

TEST_F(CurveFeatures, APointFindsItsPlaceOnACurve) {
  const VEXISpecObject_var line = Polyline({{0, 0, 0}, {10, 0, 0}});
  const VEXISpecObject_var bend = Polyline({{0, 0, 0}, {10, 0, 0}, {10, 30, 0}});
  TopoDS_Compound two;
  BRep_Builder().MakeCompound(two);
  for (const double y : {0, 20})
    BRep_Builder().Add(two, BRepBuilderAPI_MakeEdge(gp_Pnt(0, y, 0), gp_Pnt(10, y, 0)));
  // A single edge tells its body and ratio only when global is set; several edges or domains tell
  // them anyway. The bend is 40 long and its foot (10, 10, 0) lies 20 along, hence 0.5. In the
  // compound the edge at y = 20 is nearest, and the foot is 4 of 10 along it.
  const struct {
    VEXISpecObject_var feature;
    unsigned char global;
    VEXMathPoint point, foot;
    double ratio; // -1: not told
  } cases[] = {{line, 0, {4, 3, 0}, {4, 0, 0}, -1},
               {line, 1, {4, 3, 0}, {4, 0, 0}, 0.4},
               {bend, 0, {13, 10, 0}, {10, 10, 0}, 0.5},
               {On(BodyOf(two)), 0, {4, 19, 0}, {4, 20, 0}, 0.4}};
  for (const auto& c : cases) {
    VEXCrvParam param;
    VEXBody* body = nullptr;
    double ratio = -1;
    const VEXCurve* curve = GetParamFromPt(c.feature, c.point, param, body, ratio, c.global);
    ASSERT_TRUE(curve);
    EXPECT_LE(curve->EvalPoint(param).DistanceTo(c.foot), 1e-6);
    // Where no ratio is told, the body must be null and the ratio still -1.
    EXPECT_EQ(body, c.ratio < 0 ? nullptr : FindBodyInSpec(c.feature));
    // The wire may run either way, so 0.6 counts as 0.4.
    EXPECT_NEAR(c.ratio < 0 ? ratio : std::min(ratio, std::abs(1 - ratio)), c.ratio, 1e-6);
  }
  VEXCrvParam param;
  VEXBody* body = nullptr;
  double ratio = -1;
  EXPECT_FALSE(GetParamFromPt(On(nullptr), {}, param, body, ratio, 0));
  EXPECT_FALSE(GetParamFromPt(nullptr, {}, param, body, ratio, 0));
}

TEST_F(CurveFeatures, TwoCurvesMeetInAPoint) {
  const VEXISpecObject_var along = Polyline({{0, 0, 0}, {10, 0, 0}}), across = Polyline({{3, -5, 0}, {3, 5, 0}});
  const VEXISpecObject_var above = Polyline({{3, -5, 1}, {3, 5, 1}});
  const int before = factory.GetNumberOfObjects();
  double first = -1, second = -1;
  VEXMathPoint point;
  EXPECT_EQ(FindIntersection(&factory, along, across, first, second), S_OK);
  // The crossing at x = 3 is at 0.3 or 0.7, depending on the direction; on the other line it is
  // halfway from both ends.
  EXPECT_NEAR(std::min(first, 1 - first), 0.3, 1e-6);
  EXPECT_NEAR(second, 0.5, 1e-6);
  EXPECT_EQ(FindIntersection(&factory, along, across, point), S_OK);
  EXPECT_LE(point.DistanceTo({3, 0, 0}), 1e-6);
  // Three ways not to meet: a line one unit higher, a feature without a body and no feature. The
  // ratios still hold the values found above, so the zeros show that failure resets them.
  for (const VEXISpecObject_var& other : {above, On(nullptr), VEXISpecObject_var()}) {
    EXPECT_EQ(FindIntersection(&factory, along, other, first, second), E_FAIL);
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 0);
    EXPECT_EQ(FindIntersection(&factory, other, across, point), E_FAIL);
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(CurveFeatures, WhatAFeatureShowsBecomesPoints) {
  const float corners[] = {0, 0, 0, 1, 0, 0, 0, 1, 0}, normal[] = {0, 0, 1}, line[] = {5, 5, 5, 6, 6, 6};
  // The indices count floats, not corners: 0, 3 and 6 are where the x of each corner stands.
  const int triangle[] = {0, 3, 6};
  const auto surfacic = [&] {
    auto* rep = new VEXSurfacicRep;
    rep->AddGeomFace(new VEX3DPlanarFaceGP(corners, 9, normal, 3, triangle, 1));
    rep->AddGeomElt(new VEX3DPolylineGP(line, 2), VEXSurfacicRep::WireEdge);
    rep->AddGeomElt(new VEX3DPolylineGP(line, 2), VEXSurfacicRep::FaceBorder); // no points of their own
    return rep;
  };
  auto* bag = new VEX3DBagRep;
  bag->AddChild(surfacic());
  bag->AddChild(surfacic());
  // A surfacic rep gives the triangle's 3 corners and the wire edge's 2 points, so 5; the bag
  // holds two such reps and gives 10.
  for (VEXRep* rep : {static_cast<VEXRep*>(surfacic()), static_cast<VEXRep*>(bag)}) {
    const VEXVar<Feature> feature = VEXVar<Feature>::Take(new Feature);
    // From here on the visu has charge of the rep, so the test does not destroy it.
    feature->visu->rep = rep;
    VEXKyDiscretiseOper oper;
    oper.AddElement(VEXISpecObject_var(feature));
    ASSERT_TRUE(oper.GetSetOfPoints());
    EXPECT_EQ(oper.GetSetOfPoints()->GetNumberOfPoints(), rep == bag ? 10 : 5);
  }
}
