#include "ControlPointDesk.h"
#include "LifeCycleObject.h"

namespace {

constexpr double touch = 0.002;

enum Button { MeshLinesButton = 1, CompassPlaneButton = 3, ScreenPlaneButton = 5 };

double GetFarthest(const VEXMathGridOfPoints& from, const VEXMathGridOfPoints& to) {
  double farthest = 0;
  for (int k = 0; k < from.GetNbRows() * from.GetNbColumns(); ++k)
    farthest = std::max(farthest, from.GetPointArray()[k].DistanceTo(to.GetPointArray()[k]));
  return farthest;
}

/// A hand that takes a point of a shape of which all points are chosen.
struct WholeDrag : testing::Test, ControlPointDesk {
  VEXISpecObject_var EditCurve(const std::vector<VEXMathPoint>& poles, int degree = 0) {
    Settings().SetCptSelectionMode(1);
    const VEXISpecObject_var curve = hand.AddCurve(poles, degree);
    VEXMathVector middle;
    for (const VEXMathPoint& pole : poles)
      middle = middle + (pole - VEXMathO) / static_cast<double>(poles.size());
    hand.Centre(VEXMathO + middle);
    Edit({curve});
    return curve;
  }
  const std::vector<VEXMathPoint> curl = {{0, 0, 0},   {20, 0, 0},  {40, 0, 0},  {60, 0, 0}, {80, 0, 0},
                                          {95, 10, 0}, {90, 25, 0}, {75, 25, 0}, {65, 18, 0}};
};

struct Variable {
  explicit Variable(const char* name) : name(name) { setenv(name, "1", 1); }
  ~Variable() { unsetenv(name); }
  const char* name;
};

} // namespace

TEST_F(WholeDrag, AShapeThatGotAnotherKnotMeanwhileComesBackWhole) {
  std::vector<VEXMathPoint> poles;
  for (int i = 0; i < 7; ++i)
    poles.emplace_back(10 * i, i % 3, 0);
  const VEXISpecObject_var curve = EditCurve(poles, 3);
  const VEXMathGridOfPoints before = Written(curve);
  hand.Move({30, 0, 0});
  hand.Down();
  hand.Move({30, 4, 0});
  const VEXKnotVector more(3, 0, 5);
  ASSERT_EQ(VEXKyCPServices::ModifyGeometry(curve, Net(8, 1), &more, nullptr, 0, nullptr, 1, 1), S_OK);
  hand.Move({30, 8, 0});
  hand.Up();
  ASSERT_EQ(Written(curve).GetNbRows(), 8);
  hand.Undo();
  EXPECT_LT(GetFarthest(before, Written(curve)), touch);
  EXPECT_EQ(VEXKyCPNetData(curve).u->GetNumberOfVertices(), 7);
  hand.Redo();
  EXPECT_EQ(VEXKyCPNetData(curve).u->GetNumberOfVertices(), 8);
}
