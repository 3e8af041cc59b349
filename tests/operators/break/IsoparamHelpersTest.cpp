/*
 * Runs two operators on flat faces sewn into shells: one follows a line of constant parameter
 * across a body, the other lists the neighbours of a face. Both take their input through setters
 * before Run, which returns 1 when it worked and 0 when input is missing or nothing is found. The
 * results are then checked by length, position and membership.
 */
#include "IsoparamShapes.h"

#include "VEXKyIsoparamCurveOperR15.h"
#include "VEXKyIsoparamDataDecodeOper.h"
#include "VEXTopMeasures.h"

namespace {
class IsoparamHelpers : public IsoparamShapes {
protected:
  VEXTopData data{VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration)};
};
} // namespace

TEST_F(IsoparamHelpers, TheOlderOperatorFollowsTheLineFromParameters) {
  VEXBody* shell = Sewn({Square(0, 0), Square(100, 0)});
  const std::unique_ptr<VEXKyIsoparamCurveOperR15> oper(VEXCreateKyIsoparamCurveOperR15(&factory, &data));
  // A point set before the support and the body fails; the same point is taken once both are
  // there.
  EXPECT_EQ(oper->SetPoint({30, 40, 0}), E_FAIL);
  EXPECT_EQ(oper->SetSupport(factory.CreatePoint({})), E_FAIL);
  EXPECT_EQ(oper->SetSupport(shell), S_OK);
  EXPECT_EQ(oper->Run(), 0); // no body to lie on
  EXPECT_FALSE(oper->GetResult());
  EXPECT_EQ(oper->SetBody(shell), S_OK);
  EXPECT_EQ(oper->SetPoint({30, 40, 0}), S_OK);
  ASSERT_EQ(oper->Run(), 1);
  const std::unique_ptr<VEXMassProperties3D> mass(VEXDynCreateMassProperties3D(&data, oper->GetResult()));
  EXPECT_NEAR(mass->GetLength(), 200, 0.01);
  VEXMathBox box;
  oper->GetResult()->GetBoundingBox(box);
  EXPECT_NEAR(box.GetLow().y, 40, 0.01);
}

TEST_F(IsoparamHelpers, TheFacesRoundAFaceAreListedOnce) {
  // Faces 0 to 3 form a two by two block, so 1 and 2 share an edge with face 0, and 3 touches it
  // at a corner; the half disc borders on face 1.
  VEXBody* shell = Sewn({Square(0, 0), Square(100, 0), Square(0, 100), Square(100, 100),
                         BRepAlgoAPI_Common(Square(200, 0), Column(200, 50, 30)).Shape()});
  const std::vector<VEXFace*> faces = All<VEXFace>(shell);
  const std::unique_ptr<VEXKyIsoparamDataDecodeOper> oper(VEXCreateKyIsoparamDataDecodeOper(&factory, &data));
  VEXListPtrVEXFace around;
  around.Append(faces[0]);
  oper->GetNeighbourFaces(around);
  EXPECT_EQ(around.Size(), 0);
  EXPECT_EQ(oper->Run(), 0);
  oper->SetBody(shell);
  oper->SetCell(faces[0]);
  oper->SetFace(faces[0]);
  EXPECT_EQ(oper->Run(), 1);
  oper->GetNeighbourFaces(around);
  EXPECT_EQ(around.Size(), 2); // not the one that only shares a corner
  EXPECT_FALSE(around.Locate(faces[0]) || around.Locate(faces[3]));
  VEXBody* disc = BodyOf(BRepAlgoAPI_Common(Square(0, 0), Column(50, 50, 30)).Shape());
  oper->SetBody(disc);
  oper->SetCell(All<VEXFace>(disc)[0]);
  EXPECT_EQ(oper->Run(), 0);
  oper->GetNeighbourFaces(around);
  EXPECT_EQ(around.Size(), 0);
  EXPECT_FALSE(VEXCreateKyIsoparamDataDecodeOper(&factory, nullptr));
}
