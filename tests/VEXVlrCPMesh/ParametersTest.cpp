/*
 * Checks the parameter store through its own calls: a value goes in by a setter and is read back
 * by the matching getter, with the returned code checked beside it in most places. The fixture
 * makes a fresh store for every test, so the order of calls matters within a test, not between
 * tests. Out-parameters start with a recognisable value where a failing getter has to leave them
 * alone.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXKyCPParameters.h"

using testing::ElementsAre;

namespace {

struct ParametersTest : testing::Test {
  VEXKyCPParameters_var store = VEXKyCPParameters_var::Take(VEXCreateKyCPParameters());

  int Get(int id) {
    // -99 stands for a read that failed; no expectation asks for it, so a failure can't pass as a
    // kept value.
    int value = -99;
    return SUCCEEDED(store->GetParameter(id, value)) ? value : -99;
  }
  std::vector<int> Levels(int mesh) {
    std::vector<int> levels(4, -99);
    // The result isn't looked at: a level that isn't written stays -99 and makes the comparison
    // fail.
    store->GetContinuityLevels(mesh, levels[0], levels[1], levels[2], levels[3]);
    return levels;
  }
};

} // namespace

TEST_F(ParametersTest, PanelCodesAreKeptAsTheEngineReadsThem) {
  // Parameters 1 and 4 translate what they are given: for 1, button 3 is kept as 2 and button 1 as
  // 4. The others come back unchanged, even the -1 of parameter 3.
  const struct {
    int id, value, kept;
  } cases[] = {{1, 0, 1},  {1, 1, 4},  {1, 2, 5},  {1, 3, 2},   {1, 4, 6}, {1, 5, 3}, {4, 0, 1},
               {4, 1, 2},  {4, 2, 0},  {2, 4, 4},  {3, -1, -1}, {7, 1, 1}, {8, 1, 1}, {10, 1, 1},
               {11, 3, 3}, {14, 1, 1}, {17, 1, 1}, {18, 1, 1},  {19, 1, 1}};
  for (const auto& c : cases) {
    EXPECT_EQ(store->SetParameter(c.id, c.value), S_OK) << c.id;
    EXPECT_EQ(Get(c.id), c.kept) << c.id << ' ' << c.value;
  }
  for (const auto& [id, value] : {std::pair(1, 6), {1, -1}, {4, 3}})
    EXPECT_EQ(store->SetParameter(id, value), E_FAIL);
  // The refused values changed nothing: the last accepted ones were 5 for parameter 1, kept as 3,
  // and 2 for parameter 4, kept as 0.
  EXPECT_EQ(Get(1), 3);
  EXPECT_EQ(Get(4), 0);
  for (int id : {-1, 0, 5, 6, 9, 12, 13, 15, 16, 20}) {
    int value = 7;
    EXPECT_EQ(store->SetParameter(id, 1), E_FAIL) << id;
    EXPECT_EQ(store->GetParameter(id, value), E_FAIL) << id;
    EXPECT_EQ(value, 7);
  }
}

TEST_F(ParametersTest, MeshesGoTheirOwnWayWhereTheSupportIsTheirs) {
  store->SetParameter(7, 1);
  // The mode follows from the code that parameter 1 keeps: 1 to 3 (buttons 0, 3, 5) are global, 4
  // to 6 are not. Parameter 7 must stay 1 throughout.
  for (const auto& [button, isGlobal] : {std::pair(0, 1), {1, 0}, {2, 0}, {3, 1}, {4, 0}, {5, 1}}) {
    int mode = -1;
    store->SetParameter(1, button);
    EXPECT_EQ(store->GetGlobalMode(mode), S_OK);
    EXPECT_EQ(mode, isGlobal) << button;
    EXPECT_EQ(Get(7), 1);
  }
}

TEST_F(ParametersTest, EachMeshHasItsPlace) {
  const auto first = VEXVar<VEXKyPTSelection>::Take(new VEXKyPTSelection);
  const auto second = VEXVar<VEXKyPTSelection>::Take(new VEXKyPTSelection);
  store->SetSelection(1, first);
  store->SetSelection(7, second); // behind the last one
  store->SetContinuityLevels(1, 0, 1, 2, 3);
  store->SetContinuityLevels(2, 3, 2, 1, 0);
  const auto at = [&](int mesh) {
    VEXKyPTSelection* found = nullptr;
    store->GetSelection(mesh, found);
    return VEXVar<VEXKyPTSelection>::Take(found);
  };
  EXPECT_EQ(at(2), second);

  // Mesh 2 moves to place 3 with its selection and levels; the new place starts with no selection
  // and levels of -1.
  EXPECT_EQ(store->InsertMesh(2), S_OK);
  EXPECT_EQ(at(1), first);
  EXPECT_EQ(at(2), nullptr);
  EXPECT_EQ(at(3), second);
  EXPECT_THAT(Levels(2), ElementsAre(-1, -1, -1, -1));
  EXPECT_THAT(Levels(3), ElementsAre(3, 2, 1, 0));
  EXPECT_EQ(store->RemoveSelection(2), E_FAIL); // there is none
  EXPECT_EQ(store->RemoveMesh(1), S_OK);
  EXPECT_EQ(at(2), second);
  EXPECT_THAT(Levels(2), ElementsAre(3, 2, 1, 0));
  // Three places less the removed one leave two.
  EXPECT_EQ(store->RemoveMesh(3), E_FAIL);
}

TEST_F(ParametersTest, GeometryIsThatOfTheMeshOrOfItsFeature) {
  VEXDriver hand;
  const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 5, 0}, {20, 0, 0}});
  VEXGeometry* found = hand.Factory()->CreatePoint({1, 2, 3});
  VEXGeometry* const point = found;
  EXPECT_EQ(store->GetGeometry(1, found), E_FAIL);
  EXPECT_EQ(found, point);
  // Setting mesh 3 makes meshes 1 and 2 known as well: asking for their geometry now succeeds,
  // with null.
  EXPECT_EQ(store->SetGeometry(3, point), S_OK);
  EXPECT_EQ(store->GetGeometry(2, found), S_OK);
  EXPECT_EQ(found, nullptr);
  EXPECT_EQ(store->GetGeometry(3, found), S_OK);
  EXPECT_EQ(found, point);
  // Mesh 1 still has no geometry of its own, so the curve of its feature is given instead.
  store->SetElement(1, curve);
  store->SetSupportElement(1, curve);
  EXPECT_EQ(store->GetGeometry(1, found), S_OK);
  EXPECT_TRUE(dynamic_cast<VEXNurbsCurve*>(found));
}

TEST_F(ParametersTest, DirectionsComeWithTheirOpposites) {
  VEXMathGridOfVectors normals(2, 2), tangents(2, 2);
  normals(1, 0) = {0, 0, 5};
  tangents(1, 0) = {0, -2, 0};
  VEXMathVector found[4];
  short count = 7;
  EXPECT_EQ(store->GetElementDirections(1, 1, 0, 6, found, count), E_FAIL);
  EXPECT_EQ(count, 7);
  store->SetDirectionGrids(1, &normals, nullptr);
  EXPECT_EQ(store->GetElementDirections(1, 1, 0, 6, found, count), S_OK);
  // The length 5 is dropped: (0, 0, 5) gives a unit vector and its opposite.
  EXPECT_THAT(std::vector(found, found + count), ElementsAre(VEXMathVector(0, 0, 1), VEXMathVector(0, 0, -1)));
  store->SetDirectionGrids(1, nullptr, &tangents);
  EXPECT_EQ(store->GetElementDirections(1, 1, 0, 6, found, count), S_OK);
  // The null for the normals left those set before in place, so the tangent pair follows behind
  // them, from index 2.
  EXPECT_THAT(std::vector(found + 2, found + count), ElementsAre(VEXMathVector(0, -1, 0), VEXMathVector(0, 1, 0)));
  EXPECT_EQ(store->GetElementDirections(1, 1, 0, 5, found, count), S_OK);
  EXPECT_EQ(count, 2);
  // Row 2 lies outside the grid of two rows.
  EXPECT_EQ(store->GetElementDirections(1, 2, 0, 5, found, count), E_FAIL);
  store->RemoveDirectionGrids();
  store->SetDirectionGrids(1, &normals, nullptr); // a curve before a surface
  store->SetDirectionGrids(2, &normals, &tangents);
  for (const int mesh : {1, 2}) {
    EXPECT_EQ(store->GetElementDirections(mesh, 1, 0, 6, found, count), S_OK);
    EXPECT_EQ(count, 2 * mesh);
  }
}

TEST_F(ParametersTest, OnlyADirectionThatReplacesAnotherIsMadeOneLong) {
  VEXMathVector way;
  short index = 0;
  EXPECT_EQ(store->GetManipulationDirection(way, index), E_FAIL);
  // The same vector is given twice. The first time nothing is there to replace and its length 3
  // stays; the second time it comes back as (0, 1, 0).
  for (const VEXMathVector& expected : {VEXMathVector(0, 3, 0), VEXMathVector(0, 1, 0)}) {
    const VEXMathVector given(0, 3, 0);
    store->SetManipulationDirection(&given, 2);
    EXPECT_EQ(store->GetManipulationDirection(way, index), S_OK);
    EXPECT_EQ(way, expected);
    EXPECT_EQ(index, 2);
  }
  store->SetManipulationDirection(nullptr, 2);
  EXPECT_EQ(store->GetManipulationDirection(way, index), E_FAIL);
}
