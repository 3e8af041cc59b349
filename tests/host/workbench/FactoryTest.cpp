/*
 * Tests the factories and services that make, edit, copy and delete the features of a part. Most
 * cases start from the same flat patch from 0 to 10 in x and y, change it, and then look at its
 * body, its update stamp or the references to its corners. The stamp shows how often a feature was
 * updated, while references have to find their cell again after the geometry was replaced. The
 * last cases check which interfaces new features answer to and how points and curves settle on
 * their supports.
 */
#include <gtest/gtest.h>

#include "VEXBRepDecode.h"
#include "VEXCloneManager.h"
#include "VEXDocument.h"
#include "VEXError.h"
#include "VEXFillDictionary.h"
#include "VEXIAlias.h"
#include "VEXIBRepAccess.h"
#include "VEXICldFactory.h"
#include "VEXIKyCPServices.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIPHKFactory.h"
#include "VEXTopCreation.h"

namespace {

class FactoryTest : public testing::Test {
protected:
  // The datum factory is taken from the document's container, so the document has to be declared
  // before it.
  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  VEXIKyDatumFactory_var datums{document->GetPartContainer()};
  // The component is made by name and comes back as a void pointer. It is read as the base type
  // first and only then taken down to the interface, because a direct cast from void would skip
  // any shift between the two. Take receives the reference without adding one.
  VEXIKyCPServices_var services = [] {
    void* made = nullptr;
    VEXInstantiateComponent("VEXKyServicesImpl", VEXIKyCPServices::ClassId(), &made);
    return VEXIKyCPServices_var::Take(static_cast<VEXIKyCPServices*>(static_cast<VEXBaseUnknown*>(made)));
  }();

  // The poles are 5 apart and of degree 2 in both directions, so the position is linear in the
  // parameters: the parameter 0.25 lies at 2.5.
  VEXMathGridOfPoints Poles() const {
    VEXMathGridOfPoints poles(3, 3);
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j)
        poles.SetPoint(i, j, {5.0 * i, 5.0 * j, 0});
    return poles;
  }
  VEXISpecObject_var Patch() {
    VEXGeoFactory* factory = document->GetGeoFactory();
    VEXNurbsSurface* surface = factory->CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, Poles(), nullptr);
    VEXTopData data;
    VEXSurLimits limits;
    surface->GetLimits(limits);
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, &data, surface, limits));
    skin->Run();
    factory->Remove(surface);
    return datums->CreateDatum("Patch", skin->GetResult());
  }
  // The cast is unchecked, so this is for features whose implementation is a VEXSpecObject. The
  // body is asked for anew at each call, as an update may have replaced it.
  static VEXBody* BodyOf(const VEXISpecObject_var& feature) {
    return static_cast<VEXSpecObject*>(feature->GetImpl())->GetBody();
  }
};

} // namespace

TEST_F(FactoryTest, ControlPointsAreWrittenIntoTheSameSurface) {
  const VEXISpecObject_var patch = Patch();
  VEXListPtrVEXCell faces;
  BodyOf(patch)->GetAllCells(faces, 2);
  auto* face = dynamic_cast<VEXFace*>(faces[1]);
  VEXSurface* surface = face->GetSurface();
  const int stamp = patch->GetUpdateStamp();
  VEXMathGridOfPoints poles = Poles();
  // A corner pole lies on the surface itself, so the vertex there has to rise to the full 5. An
  // inner pole would be followed in part.
  poles.SetPoint(2, 2, {10, 10, 5});
  const VEXKnotVector knots(2);
  unsigned char report = 1;
  EXPECT_EQ(services->ModifySurface(document->GetGeoFactory(), nullptr, BodyOf(patch), face, poles, &knots, &knots,
                                    nullptr, &report),
            S_OK);
  // Knots of degree 2 need three poles each way, and a grid of 2 by 2 does not fit them.
  const auto writeMisfit = [&] {
    return services->ModifySurface(document->GetGeoFactory(), nullptr, BodyOf(patch), face, VEXMathGridOfPoints(2, 2),
                                   &knots, &knots, nullptr, &report);
  };
  EXPECT_THROW(writeMisfit(), VEXError);
  // With the report at 0 on entry the same failure is returned as E_FAIL instead of being thrown.
  report = 0;
  EXPECT_EQ(writeMisfit(), E_FAIL);
  EXPECT_EQ(face->GetSurface(), surface);
  // One change was written and two were refused, and a refusal must not count as an update.
  EXPECT_EQ(patch->GetUpdateStamp(), stamp + 1);
  VEXListPtrVEXCell corners;
  BodyOf(patch)->GetAllCells(corners, 0);
  double highest = 0;
  for (VEXCell* corner : corners)
    highest = std::max(highest, dynamic_cast<VEXVertex*>(corner)->GetPoint()->GetMathPoint().z);
  EXPECT_NEAR(highest, 5, 1e-6);
}

TEST_F(FactoryTest, ADatumIsUpdatedOnceForEachEdit) {
  const VEXISpecObject_var patch = Patch();
  VEXBody* body = BodyOf(patch);
  const int stamp = patch->GetUpdateStamp();
  VEXVar<VEXNurbsSurface>(patch)->SetOneControlPoint(2, 2, {5, 5, 3});
  // No new body is given, since the surface was edited in place. The first call finds the edit and
  // raises the stamp, the second finds nothing new and leaves it.
  EXPECT_EQ(services->UpdateDatum(patch, nullptr, nullptr), S_OK);
  EXPECT_EQ(services->UpdateDatum(patch, nullptr, nullptr), S_OK);
  EXPECT_EQ(BodyOf(patch), body);
  EXPECT_EQ(patch->GetUpdateStamp(), stamp + 1);
}

TEST_F(FactoryTest, ACopiedDatumStandsOnItsOwnGeometry) {
  const VEXISpecObject_var patch = Patch();
  const VEXISpecObject_var copy = datums->CreateDatum("Copy", patch);
  const VEXVar<VEXNurbsSurface> surface(copy);
  ASSERT_TRUE(surface);
  EXPECT_FALSE(surface->IsEqual(VEXVar<VEXNurbsSurface>(patch)));
  EXPECT_EQ(datums->Delete(copy), S_OK);
  // A second deletion is an error that is told by the return value.
  EXPECT_EQ(datums->Delete(copy), E_FAIL);
}

TEST_F(FactoryTest, ReferencesMoveWithTheirDatum) {
  const VEXISpecObject_var patch = Patch();
  const VEXISpecObject_var copy = datums->CreateDatum("Copy", patch);
  const auto cornersOf = [](const VEXISpecObject_var& feature) {
    VEXListPtrVEXCell corners;
    BodyOf(feature)->GetAllCells(corners, 0);
    // Each corner is kept as a reference together with the place it had before the move. The
    // reference can be resolved later, when the cell it was made from may be gone.
    std::vector<std::pair<VEXIBRepAccess_var, VEXMathPoint>> known;
    for (VEXCell* corner : corners)
      known.emplace_back(VEXBRepDecode(VEXCell_var(corner), VEXIGeometricalElement_var(feature)),
                         static_cast<VEXVertex*>(corner)->GetMathPoint());
    return known;
  };
  auto corners = cornersOf(patch);
  for (const auto& corner : cornersOf(copy))
    corners.push_back(corner);
  ASSERT_EQ(corners.size(), 8u);

  const VEXMathVector by(10, 0, 0); // two corners come to where the others were
  // The manager builds a moved body and notes in the journal which new cell came from which old
  // one. The places alone would mislead: corners at x = 0 arrive at x = 10, where others used to
  // be.
  VEXTransfoManager moved(VEXMathTransformation(by), document->GetGeoFactory(), 1);
  moved.Add(BodyOf(patch));
  moved.Run();
  VEXHDKJournalList journal;
  moved.WriteReport(&journal);
  const VEXTopData data(nullptr, &journal);
  services->UpdateDatum(patch, static_cast<VEXBody*>(moved.ReadImage(BodyOf(patch))), &data);
  // The copy is updated from the patch and no journal is given for it, yet its references have to
  // follow as well.
  datums->UpdateDatum(copy, patch);
  for (const auto& [access, place] : corners) {
    const auto now = VEXVertex_var(VEXCell_var::Take(access->GetSelectedCell()));
    ASSERT_TRUE(now);
    EXPECT_LT(now->GetMathPoint().DistanceTo(place + by), 1e-6);
  }
}

TEST_F(FactoryTest, ExtrapolatedSurfacesAreGivenOnTheirFormerLimits) {
  const VEXISpecObject_var patch = Patch();
  const VEXVar<VEXNurbsSurface> surface(patch);
  VEXSurLimits initial;
  // The former limits leave out the first quarter in U. As x is 10 times the parameter, the
  // surface given back has to begin at 2.5 and end at 10.
  initial.SetExtremities(surface->CreateParam(0.25, 0), surface->CreateParam(1, 1));
  surface->SetExtrapolated(0, initial);
  VEXListPtrVEXCell faces;
  BodyOf(patch)->GetAllCells(faces, 2);
  VEXSurface* out = nullptr;
  ASSERT_EQ(services->GetDeextrapolatedSurface(document->GetGeoFactory(), nullptr, BodyOf(patch),
                                               dynamic_cast<VEXFace*>(faces[1]), nullptr, nullptr, nullptr, out),
            S_OK);
  VEXMathBox box;
  out->GetBoundingBox(box);
  EXPECT_NEAR(box.GetLow().x, 2.5, 1e-6);
  EXPECT_NEAR(box.GetHigh().x, 10, 1e-6);
}

TEST_F(FactoryTest, ShapeDesignMakesWhatTheWorkbenchKnows) {
  const VEXIPHKFactory_var shapes(document->GetPartContainer());
  // The answers stand in the order of the names listed here. Take releases the reference that
  // Query hands out, and what remains is whether there was one.
  const auto answers = [](const VEXISpecObject_var& feature) {
    std::vector<bool> found;
    for (const char* name : {"VEXIKyPoint", "VEXIKyDirection", "VEXIKyPlane", "VEXIKyPointOnSurface",
                             "VEXIKyPointOnCloud", "VEXIKyFeature"})
      found.push_back(VEXBaseUnknown_var::Take(feature->Query(name)));
    return found;
  };
  using Answers = std::vector<bool>;
  EXPECT_EQ(answers(shapes->CreatePoint({}, {}, {})), (Answers{1, 0, 0, 0, 0, 0}));
  EXPECT_EQ(answers(shapes->CreateDirection({}, {}, {})), (Answers{0, 1, 0, 0, 0, 0}));
  EXPECT_EQ(answers(shapes->CreatePlane({}, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0))),
            (Answers{0, 0, 1, 0, 0, 0}));
  // A point on a surface answers as a point too, whereas the point on a cloud below answers to its
  // own interface alone.
  EXPECT_EQ(answers(shapes->CreatePointOnSurface({}, {}, {}, {})), (Answers{1, 0, 0, 1, 0, 0}));
  EXPECT_EQ(answers(VEXICldFactory_var(document->GetPartContainer())->CreatePointOnCloud()),
            (Answers{0, 0, 0, 0, 1, 0}));
  EXPECT_EQ(answers(Patch()), (Answers{0, 0, 0, 0, 0, 0})); // a datum, but no plane
}

TEST_F(FactoryTest, ACurveOfConstantParameterRunsThroughItsPoint) {
  const VEXISpecObject_var patch = Patch(); // from 0 to 10
  const VEXIKyFeaturesFactory_var features(document->GetPartContainer());
  const VEXIKyPoint_var point = features->CreatePointOnSurface();
  point->SetSupport(patch);
  // The patch lies at z = 0, so the point settles at (3, 4, 0).
  EXPECT_EQ(point->SetCoordinates({3, 4, 7}), S_OK);
  const VEXIPHKDirection_var along = features->CreateDirection();
  // The line is not quite parallel to either side of the patch. It just chooses which parameter
  // stays constant: it runs mostly along y, so x is held at 3 and the curve goes from (3, 0, 0) to
  // (3, 10, 0).
  along->SetDirection(VEXMathDirection(0.2, 1, 0));
  const VEXISpecObject_var line = VEXIPHKFactory_var(document->GetPartContainer())
                                      ->CreateLine(VEXISpecObject_var(point), VEXISpecObject_var(along),
                                                   features->CreateReal(0), features->CreateReal(0.01), 1, {});
  const VEXIKyIsoparamCurve_var curve = features->CreateIsoparamCurve();
  EXPECT_EQ(VEXIAlias_var(curve)->GetAlias(), "IsoparamCurve.1"); // as fields show it
  EXPECT_EQ(curve->SetDefinition(patch, VEXISpecObject_var(point), line), S_OK);
  const VEXISpecObject_var feature(curve);
  // The curve is built by the update, so its body is read after it.
  feature->Update();
  VEXMathBox box;
  BodyOf(feature)->GetBoundingBox(box);
  EXPECT_NEAR(box.GetLow().DistanceTo({3, 0, 0}), 0, 1e-3);
  EXPECT_NEAR(box.GetHigh().DistanceTo({3, 10, 0}), 0, 1e-3);

  const VEXIKyPoint_var onCurve = features->CreatePointOnCurve(feature, 0);
  // The place given is off the curve, and the nearest one on it is (3, 6, 0).
  EXPECT_EQ(onCurve->SetCoordinates({9, 6, 0}), S_OK);
  EXPECT_NEAR(VEXVar<VEXPoint>(onCurve)->GetMathPoint().DistanceTo({3, 6, 0}), 0, 1e-3);
}
