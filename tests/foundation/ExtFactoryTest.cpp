/*
 * Makes parameters, points, planes and sub-elements through a factory and checks the features that
 * turn up in a new part. Factory opens the members meant for derived classes, and the fixture
 * gives it the document that its creations need. Init and Clean enclose a look-up of the container
 * that nested creations share; a creation whose look-up finds no document gives null.
 */
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXIDescendants.h"
#include "VEXIGeometricalElement.h"
#include "VEXIMfBRep.h"
#include "VEXIPHKPointOnCurve.h"
#include "VEXKyExtFactory.h"
#include "VEXPHKPosition.h"
#include "VEXTopCreation.h"

namespace {

/// Opens what derived factories use.
class Factory : public VEXClass<Factory, VEXKyExtFactory> {
public:
  using VEXKyExtFactory::_container;
  using VEXKyExtFactory::_toUpdate;
  using VEXKyExtFactory::Clean;
  using VEXKyExtFactory::Init;
  using VEXKyExtFactory::OSMKyStartUpHandler;
  using VEXKyExtFactory::Remove;
  using VEXKyExtFactory::RemoveUnAggregatedObject;
  using VEXKyExtFactory::SetSpecObject;
  using VEXKyExtFactory::Update;
};

class ExtFactoryTest : public testing::Test {
protected:
  ExtFactoryTest() { factory.SetDocument(document); }
  // Makes a datum with one straight edge from x = 0 to x = 100, without using the factory under
  // test.
  VEXISpecObject_var Curve() {
    // The array of points lives until the end of this statement, so its address may not be kept
    // for later.
    VEXNurbsCurve* line = document->GetGeoFactory()->CreateNurbsCurve(
        VEXKnotVector(1), 0, {2, std::vector<VEXMathPoint>{{0, 0, 0}, {100, 0, 0}}.data()}, nullptr);
    VEXTopData data;
    VEXEdgeOperator edge(document->GetGeoFactory(), &data, line);
    edge.Run();
    return VEXIPHKFactory_var(document->GetPartContainer())->CreateDatum(edge.GetResult());
  }
  // The part counts itself, so an otherwise empty document gives 1.
  std::size_t CountFeatures() const { return document->GetPartContainer()->GetFeatures().size(); }

  // Declared before the factory and thus destroyed after it.
  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  Factory factory;
};

} // namespace

TEST_F(ExtFactoryTest, ParametersHaveTheirKindAndFirstValue) {
  const struct {
    VEXIPqxParm_var parm;
    const char* magnitude;
    double value;
  } cases[] = {{factory.CreateKyAngle(), "ANGLE", 1},
               {factory.CreateKyBoolean(), "BOOLEAN", 0},
               {factory.CreateKyInteger(), "INTEGER", 1},
               {factory.CreateKyLength(), "LENGTH", 1},
               {factory.CreateKyReal(), "REAL", 1}};
  for (const auto& c : cases) {
    ASSERT_TRUE(c.parm) << c.magnitude;
    EXPECT_STREQ(c.parm->GetMagnitude()->GetName(), c.magnitude);
    EXPECT_EQ(c.parm->GetValue(), c.value) << c.magnitude;
    EXPECT_TRUE(c.parm->GetName().IsEmpty());
  }
}

TEST_F(ExtFactoryTest, ShapesAreMadeInThePart) {
  const VEXVar<VEXPoint> point(factory.CreateKyPoint());
  ASSERT_TRUE(point);
  EXPECT_EQ(point->GetMathPoint(), VEXMathPoint(0, 0, 0));
  const VEXIPHKDirection_var direction(factory.CreateKyDirection());
  ASSERT_TRUE(direction);
  EXPECT_NEAR(direction->GetDirection().z, 1, 1e-12);
  const VEXVar<VEXPlane> plane(factory.CreateKyPlane());
  ASSERT_TRUE(plane);
  EXPECT_TRUE(factory.CreateKyPointOnSurface());
  EXPECT_TRUE(factory.CreateKyPointOnCloud());
  // 1 part, 5 features made here and 1 direction made along with the point on the surface.
  EXPECT_EQ(CountFeatures(), 7u); // with the part and the direction of the point on the surface
}

TEST_F(ExtFactoryTest, APointStaysOnItsCurve) {
  const VEXISpecObject_var curve = Curve();
  // Ratios beyond 0 and 1 are held at the ends: 1.7 gives x = 100, not 170, and 0.25 gives 25.
  for (const auto& [ratio, x] : {std::pair(-0.5, 0.0), {0.25, 25.0}, {1.7, 100.0}}) {
    const VEXIKyPointOnCurve_var point = factory.CreateKyPointOnCurve(curve, ratio);
    ASSERT_TRUE(point) << ratio;
    EXPECT_NEAR(VEXVar<VEXPoint>(point)->GetMathPoint().x, x, 1e-9) << ratio;
    EXPECT_EQ(VEXPHKPosition_var(point)->number.GetParm()->GetName(), VEXUnicodeString("Real"));
    EXPECT_EQ(point->GetSupport(), curve);
  }
}

TEST_F(ExtFactoryTest, WithoutAPartNothingIsMade) {
  Factory without;
  EXPECT_FALSE(without.CreateKyLength());
  EXPECT_FALSE(without.CreateKyPoint());
  EXPECT_FALSE(without.CreateKyPointOnCurve(Curve(), 0.5));
  VEXISpecObject_var feature = Curve(), made;
  EXPECT_EQ(without.Remove(feature), 1);
  // A failed removal leaves the caller's reference as it is; a successful one empties it.
  EXPECT_TRUE(feature);
  EXPECT_EQ(without.OSMKyStartUpHandler("VEXShapeDesignStartUps.feat", "VEXPHKPoint", made), E_FAIL);
}

TEST_F(ExtFactoryTest, NestedCreationsShareOneLookUp) {
  // An unmatched Clean must not upset the pairing, or the Init after it would fail to hold the
  // container.
  factory.Clean(); // one too many
  factory.Init();
  const VEXIContainer_var container = factory._container;
  ASSERT_TRUE(container);
  factory.SetDocument(nullptr); // counts from the next look-up on
  EXPECT_TRUE(factory.CreateKyPoint());
  // The creation's own look-up is nested in the one opened by Init, so it neither searches again
  // nor lets the container go.
  EXPECT_EQ(factory._container, container);
  factory.Clean();
  EXPECT_FALSE(factory._container);
  // Now a new look-up is needed, and it meets the null document.
  EXPECT_FALSE(factory.CreateKyPoint());
}

TEST_F(ExtFactoryTest, ElementsOfAFeatureBecomeFeatures) {
  const VEXISpecObject_var curve = Curve();
  VEXListPtrVEXCell edges;
  VEXIGeometricalElement_var(curve)->GetBody()->GetAllCells(edges, 1);
  const VEXISpecObject_var element = factory.CreateSubElement(curve, edges[1]);
  const VEXIMfBRep_var cells(element);
  ASSERT_TRUE(cells);
  EXPECT_EQ(cells->GetSupport(), curve);
  EXPECT_FALSE(factory.CreateSubElement(curve, nullptr));
  EXPECT_FALSE(factory.CreateSubElement({}, edges[1]));
}

TEST_F(ExtFactoryTest, FeaturesAreRemovedWithWhatIsBelowThem) {
  VEXISpecObject_var curve = Curve(), point(factory.CreateKyPoint());
  VEXIDescendants_var(curve)->Append(point);
  // A second reference is held to show that removal doesn't wait for the last one.
  const VEXISpecObject_var held = curve;
  EXPECT_EQ(factory.Remove(curve), 0);
  EXPECT_FALSE(curve);
  // The point below the curve is gone too; the part alone is left.
  EXPECT_EQ(CountFeatures(), 1u);

  VEXISpecObject_var other = Curve();
  EXPECT_EQ(factory.RemoveUnAggregatedObject(other), S_OK);
  EXPECT_TRUE(other) << "it is part of the part";
  // The feature is removed only once it is detached from the part; before that the call succeeds
  // without effect.
  VEXIDescendants_var(document->GetPart())->Remove(other);
  EXPECT_EQ(factory.RemoveUnAggregatedObject(other), S_OK);
  EXPECT_FALSE(other);
  EXPECT_EQ(CountFeatures(), 1u);
  EXPECT_EQ(factory.RemoveUnAggregatedObject(other), E_FAIL);
}

TEST_F(ExtFactoryTest, StartUpsAttributesAndUpdates) {
  VEXISpecObject_var point;
  ASSERT_EQ(factory.OSMKyStartUpHandler("VEXShapeDesignStartUps.feat", "VEXPHKPointOnCurve", point), S_OK);
  const VEXISpecObject_var curve = Curve();
  EXPECT_EQ(factory.SetSpecObject(point, "Nothing", curve), E_FAIL);
  EXPECT_EQ(factory.SetSpecObject(point, nullptr, curve), E_FAIL);
  factory._toUpdate.Append(point);
  VEXDriver user;
  factory.Update(); // there is no curve yet
  EXPECT_EQ(user.Messages().size(), 1u);
  EXPECT_EQ(point->GetUpdateStamp(), 0);
  EXPECT_EQ(factory.SetSpecObject(point, "Curve", curve), S_OK);
  EXPECT_EQ(factory.SetSpecObject(point, "Curve", {}), S_OK); // changes nothing
  // The point wasn't appended again: after the failed update it is still in the list.
  factory.Update();
  EXPECT_EQ(VEXIPHKPointOnCurve_var(point)->GetCurve(), curve);
  EXPECT_TRUE(VEXVar<VEXPoint>(point));
}
