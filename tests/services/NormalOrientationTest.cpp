/*
 * Checks which bodies VEXKyOrientNormalsOper reports as flipped, using small faces whose normals
 * are known in advance. The fixture builds squares and gathers them into lists; a test hands a
 * list to the operator, may choose an algorithm and a reference, calls Run and then reads the
 * flags. Bodies count from 1, both for the reference and for the flags. They have to be set before
 * a reference can be named or a run can succeed. An operator may run again after a new reference
 * or new bodies, and its flags then describe the latest run.
 */
#include "Model.h"

#include <BRepBuilderAPI_MakeFace.hxx>
#include <gp_Pln.hxx>

#include "VEXDocument.h"
#include "VEXIPHKFactory.h"
#include "VEXKyOrientNormalsOper.h"

namespace {

/// Squares of 10 whose surfaces have a given normal.
class NormalOrientation : public Model {
protected:
  VEXBody* Square(const gp_Pnt& centre, const gp_Dir& normal) {
    return BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(centre, normal), -5, 5, -5, 5));
  }
  static std::vector<int> Flipped(const VEXKyOrientNormalsOper& orient, int bodies) {
    std::vector<int> flipped;
    for (int i = 1; i <= bodies; ++i)
      flipped.push_back(orient.IsFlipped(i));
    return flipped;
  }
  static VEXListPtrVEXBody ListOf(const std::vector<VEXBody*>& bodies) {
    VEXListPtrVEXBody list;
    for (VEXBody* body : bodies)
      list.Append(body);
    return list;
  }

  VEXSoftwareConfiguration_var configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXHDKJournalList journal;
};

} // namespace

TEST_F(NormalOrientation, ASkinTurnsItsFacesToOneSide) {
  // A channel from wall to wall.
  const VEXListPtrVEXBody channel =
      ListOf({Square({-5, 0, 5}, gp::DX()), Square({0, 0, 0}, gp::DZ()), Square({5, 0, 5}, gp::DX())});
  // Counted once the squares exist, so the comparison at the end sees only what the runs leave in
  // the factory.
  const int before = factory.GetNumberOfObjects();
  for (VEXHDKJournalList* reported : {&journal, static_cast<VEXHDKJournalList*>(nullptr)}) {
    VEXTopData data(configuration, reported);
    VEXKyOrientNormalsOper orient(&factory, &data);
    orient.SetBodies(channel);
    orient.SetAlgoState(VEXKyOrientNormalsOper::Skin);
    ASSERT_EQ(orient.Run(), S_OK);
    // Both walls have their normal along +X: the first looks into the channel, the third out of
    // it. Only the third disagrees with the floor.
    EXPECT_EQ(Flipped(orient, 3), (std::vector{0, 0, 1}));
    for (int reference = 1; reference <= 3; ++reference) {
      EXPECT_EQ(orient.SetReferenceElement(reference, -1), S_OK);
      ASSERT_EQ(orient.Run(), S_OK);
      // With -1 the reference itself is turned over and the others follow it. Turning wall 3 makes
      // it look inwards like the rest, as in the first run; turning 1 or 2 sends all three
      // outwards, which leaves wall 3 as it was.
      EXPECT_EQ(Flipped(orient, 3), reference == 3 ? (std::vector{0, 0, 1}) : (std::vector{1, 1, 0})) << reference;
    }
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(NormalOrientation, ABarycentreTurnsThemOutwardsOrInwards) {
  const VEXListPtrVEXBody box =
      ListOf({Square({0, 0, 10}, gp::DZ()), Square({0, 0, -10}, gp::DZ()), Square({10, 0, 0}, gp::DX()),
              Square({-10, 0, 0}, -gp::DX()), factory.CreateBody(), Square({0, 10, 0}, -gp::DY()),
              Square({0, -10, 0}, -gp::DY())});
  VEXKyOrientNormalsOper orient(&factory, nullptr);
  orient.SetBodies(box);
  orient.SetAlgoState(VEXKyOrientNormalsOper::Barycentre);
  ASSERT_EQ(orient.Run(), S_OK);
  // Bodies 2 and 6 look towards the middle of the box: body 2 lies at z = -10 with its normal
  // along +Z.
  EXPECT_EQ(Flipped(orient, 7), (std::vector{0, 1, 0, 0, 0, 1, 0})); // what has no face stays
  orient.SetReferenceElement(1, -1);
  ASSERT_EQ(orient.Run(), S_OK);
  EXPECT_EQ(Flipped(orient, 7), (std::vector{1, 0, 1, 1, 0, 0, 1}));
}

TEST_F(NormalOrientation, NormalsAreComparedWithTheReference) {
  const VEXListPtrVEXBody apart =
      ListOf({Square({0, 0, 0}, gp::DZ()), Square({50, 0, 0}, -gp::DZ()), Square({90, 0, 0}, gp_Dir(1, 0, 1)),
              Square({0, 99, 0}, gp::DX())}); // at right angles counts as agreeing
  VEXTopData data(configuration, &journal);
  VEXKyOrientNormalsOper orient(&factory, &data);
  EXPECT_EQ(orient.Run(), E_FAIL);
  // An index without a body answers 1, not 0.
  EXPECT_EQ(orient.IsFlipped(1), 1);
  EXPECT_EQ(orient.SetReferenceElement(1, 1), E_FAIL);
  orient.SetBodies(apart);
  // With four bodies the valid references are 1 to 4, so 0 and 5 are the nearest wrong ones on
  // either side.
  EXPECT_EQ(orient.SetReferenceElement(0, 1), E_FAIL);
  EXPECT_EQ(orient.SetReferenceElement(5, 1), E_FAIL);
  for (const int algorithms : {8, 12, 2}) { // there is no skin
    orient.SetAlgoState(algorithms);
    ASSERT_EQ(orient.Run(), S_OK);
    EXPECT_EQ(Flipped(orient, 4), (std::vector{0, 1, 0, 0})) << algorithms;
  }
}

TEST_F(NormalOrientation, APartOfASurfaceCountsForItself) {
  VEXKyOrientNormalsOper orient(&factory, nullptr);
  const gp_Cylinder pipe(gp::XOY(), 10);
  orient.SetBodies(ListOf({Square({20, 0, 0}, gp::DX()),
                           BodyOf(BRepBuilderAPI_MakeFace(pipe, VEXPI - 0.3, VEXPI + 0.3, 0, 5)), // looks the other way
                           BodyOf(BRepBuilderAPI_MakeFace(pipe, 0, 0.3, 0, 5))}));
  ASSERT_EQ(orient.Run(), S_OK);
  // Both patches lie on the same cylinder, but around the angle pi its normal is near -X and
  // around 0.15 near +X. Each has to be judged by its own part of the surface.
  EXPECT_EQ(Flipped(orient, 3), (std::vector{0, 1, 0}));
}

TEST_F(NormalOrientation, AReferenceAmongEarlierBodiesIsNoneOfTheNewOnes) {
  VEXKyOrientNormalsOper orient(&factory, nullptr);
  orient.SetBodies(ListOf({Square({0, 0, 0}, gp::DZ()), Square({50, 0, 0}, gp::DZ()), Square({90, 0, 0}, gp::DZ())}));
  ASSERT_EQ(orient.SetReferenceElement(3, 1), S_OK);
  orient.SetBodies(ListOf({Square({0, 0, 0}, -gp::DX()), Square({50, 0, 0}, -gp::DX())}));
  // Reference 3 is kept from the earlier list, and the new list has two bodies. The run fails
  // until a reference within the new list is set.
  EXPECT_EQ(orient.Run(), E_FAIL);
  ASSERT_EQ(orient.SetReferenceElement(2, 1), S_OK);
  ASSERT_EQ(orient.Run(), S_OK);
  EXPECT_EQ(Flipped(orient, 2), (std::vector{0, 0}));
}

TEST(NormalOrientationOfFeatures, TheirBodiesAreTaken) {
  const VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  const VEXIPHKFactory_var shapes{document->GetPartContainer()};
  VEXListValVEXISpecObject_var features;
  VEXKyOrientNormalsOper orient(document->GetGeoFactory(), nullptr);
  // An empty list of features is refused.
  EXPECT_EQ(orient.SetSpecObjects(features), E_FAIL);
  for (const gp_Dir& normal : {gp::DZ(), -gp::DZ()})
    features.Append(shapes->CreateDatum(
        VEXBodyOf(document->GetGeoFactory(), BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(), normal), 0, 1, 0, 1).Face())));
  EXPECT_EQ(orient.SetSpecObjects(features), S_OK);
  ASSERT_EQ(orient.Run(), S_OK);
  EXPECT_EQ(orient.IsFlipped(1), 0);
  EXPECT_EQ(orient.IsFlipped(2), 1);
}
