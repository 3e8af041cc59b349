/*
 * Drives the geometric search below the agents: given a picked cell, a line of sight and option
 * flags, it finds a place or a wire and can carry it on to a support. Decode resets the last
 * result, fills up the options and makes the call, which returns 0 for a find and 1 for none. The
 * tests then read the operator's position, its remote cells and the body it made on the fly.
 * Support, parameter line orientation and the last motion outlive a single call, so the order of
 * calls within a test matters.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>

#include "Cells.h"
#include "VEXDriver.h"
#include "VEXKernelBridge.h"
#include "VEXKyAutoDetectionOper.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"

namespace {

constexpr unsigned OnIt = 1, Corner = 2, Border = 4, ControlPoint = 8, PatchBorder = 16; // option 0
constexpr unsigned Anywhere = 2, OnBorder = 4;                                           // option 1

struct AutoDetectionOperTest : testing::Test {
  /// 100 mm wide, of 2 by 2 flat patches; the middle stands out.
  VEXBody* Tent(double from = 0, double z = 0, double middle = 0) {
    // The index (1, 1) is the middle of the net. The value of from shifts x and y alike, so
    // Tent(50, -50) covers 50 to 150 both ways at height -50.
    VEXMathGridOfPoints net(3, 3);
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j)
        net(i, j) = {from + 50 * i, from + 50 * j, z + (i == 1 && j == 1 ? middle : 0)};
    return FindBodyInSpec(hand.AddSurface(net, 1, 1));
  }
  int Decode(VEXBody* body, VEXCell* cell, const VEXMathPoint& picked, const std::vector<unsigned>& options,
             int mode = 0) {
    std::vector<unsigned> five = options;
    // Options a test leaves out become 0, so the operator gets five values whatever the length of
    // the list.
    five.resize(5);
    // Takes away what the previous call made. The place of the previous mouse must survive it,
    // since the parameter line test gets its direction from two successive calls.
    oper.ResetResult();
    // One cell serves all three parameters: the casts leave null wherever it is of another kind.
    return oper.Decode(hand.Factory(), body, dynamic_cast<VEXFace*>(cell), dynamic_cast<VEXEdge*>(cell),
                       dynamic_cast<VEXVertex*>(cell), nullptr, {{picked.x, picked.y, 500}, -VEXMathK}, picked, mode,
                       five.data());
  }
  int OnFace(const VEXMathPoint& picked, const std::vector<unsigned>& options, int mode = 0) {
    return Decode(tent, All<VEXFace>(tent)[0], picked, options, mode);
  }
  // Place 2 is the one on the picked body and 3 the one on the support. The far start value stays,
  // and fails the comparison, if nothing is written.
  VEXMathPoint Position(int which = 2) const {
    VEXMathPoint point(1e9, 0, 0);
    oper.GetPosition(point, which);
    return point;
  }
  void ExpectAt(const VEXMathPoint& expected, int which = 2) const {
    EXPECT_LT(Position(which).DistanceTo(expected), 1e-4)
        << Position(which).x << " " << Position(which).y << " " << Position(which).z;
  }
  /// The middle of the only edge made.
  VEXMathPoint WireMiddle() const {
    VEXMathPoint middle(1e9, 0, 0);
    const std::vector<VEXEdge*> edges = All<VEXEdge>(oper.GetOnTheFlyBody());
    // With no edge, or with several, the far point remains and the caller's check fails.
    if (edges.size() == 1)
      edges[0]->GetCentre(middle);
    return middle;
  }

  VEXDriver hand;
  // Made through hand, so it has to be declared after it.
  VEXBody* tent = Tent(0, 0, 30);
  VEXKyAutoDetectionOper oper;
};

} // namespace

TEST_F(AutoDetectionOperTest, OnAFaceTheFirstWantedPlaceIsFound) {
  // On the patch the height is 30 * (40 / 50) * (20 / 50) = 9.6, so the mouse is exactly on the
  // tent. At (50, 20) the same rule gives the 12 of the last case.
  const VEXMathPoint mouse(40, 20, 9.6);
  // Where two flags are set, one wins by a fixed order and not by its bit: Border comes before
  // Corner although 4 is greater than 2. The nearest border from (40, 20) is y = 0, 20 mm away;
  // the nearest patch border is x = 50, 10 mm away.
  const struct {
    unsigned wanted, found;
    VEXMathPoint at;
  } cases[] = {{OnIt | Corner, OnIt, mouse},
               {Border | Corner, Border, {40, 0, 0}},
               {Corner | ControlPoint, Corner, {0, 0, 0}},
               {ControlPoint, ControlPoint, {50, 0, 0}},
               {PatchBorder, PatchBorder, {50, 20, 12}}};
  const int before = hand.Factory()->GetNumberOfObjects();
  for (const auto& row : cases) {
    SCOPED_TRACE(row.wanted);
    EXPECT_EQ(OnFace(mouse, {row.wanted}), 0);
    EXPECT_EQ(oper.GetRemoteMode(), row.found);
    EXPECT_TRUE(oper.GetRemoteFace() && oper.GetRemoteBody() == tent);
    ExpectAt(row.at);
    VEXPoint* made = GetPointFromBody(oper.GetOnTheFlyBody());
    // At a corner no point is made; the other finds make one at the position reported.
    EXPECT_EQ(made != nullptr, row.found != Corner);
    if (made)
      EXPECT_LT(made->GetMathPoint().DistanceTo(Position()), 1e-9);
  }
  oper.ResetResult();
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), before);
  EXPECT_EQ(OnFace(mouse, {}), 1);
  EXPECT_FALSE(oper.HasASolution());
}

TEST_F(AutoDetectionOperTest, BesideAFaceOnlyItsSurfaceIsFound) {
  BRepBuilderAPI_MakePolygon outline; // of many corners
  for (int i = 0; i < 40; ++i)
    outline.Add(gp_Pnt(200 + 50 * std::cos(i * VEX2PI / 40), 50 * std::sin(i * VEX2PI / 40), 5));
  outline.Close();
  VEXBody* round = VEXBodyOf(hand.Factory(), BRepBuilderAPI_MakeFace(outline.Wire()).Shape());
  VEXFace* face = All<VEXFace>(round)[0];
  EXPECT_EQ(Decode(round, face, {260, 0, 5}, {OnIt}), 1);
  EXPECT_EQ(oper.GetPositionOnFace(round, face, {{260, 0, 500}, -VEXMathK}, {}, nullptr), 200);
  // The mouse is 10 mm outside the outline. The fifth option lets the search go on over the
  // surface beyond the face, where the call above found nothing.
  EXPECT_EQ(Decode(round, face, {260, 0, 5}, {OnIt, 0, 0, 0, 1}), 0);
  ExpectAt({260, 0, 5});
  EXPECT_TRUE(oper.IsAnExtendedMode());
  for (int i = 0; i < 40; ++i) {
    const VEXMathPoint corner(200 + 50 * std::cos(i * VEX2PI / 40), 50 * std::sin(i * VEX2PI / 40), 5);
    // The mouse is 2.5 mm inwards from the corner, while the neighbouring corners are almost 8 mm
    // from it, so the expected one is clearly the nearest.
    EXPECT_EQ(Decode(round, face, corner + (VEXMathPoint(200, 0, 5) - corner) * 0.05, {Corner}), 0);
    ExpectAt(corner);
  }
  EXPECT_EQ(Decode(round, face, {210, 0, 5}, {PatchBorder}), 1) << "its plane has no end";
}

TEST_F(AutoDetectionOperTest, APositionIsBroughtOntoTheSupport) {
  VEXBody* floor = Tent(50, -50);
  oper.SetSupport(floor, All<VEXFace>(floor)[0]);
  // The mouse stays on the tent while the floor begins at 50 in x and y. Beside the floor a
  // coordinate is held at its limit: (30, 90) goes to (50, 90), and (30, 20) to the corner (50,
  // 50). With OnBorder even (60, 90), which is above the floor, moves to the border 10 mm away.
  const struct {
    double x, y;
    unsigned flags;
    VEXMathPoint at;
  } cases[] = {{70, 90, Anywhere, {70, 90, -50}}, // above it
               {30, 90, Anywhere, {50, 90, -50}},
               {30, 20, Anywhere, {50, 50, -50}},
               {60, 90, OnBorder, {50, 90, -50}}};
  for (const auto& row : cases) {
    EXPECT_EQ(OnFace({row.x, row.y, 0}, {OnIt, row.flags}), 0);
    ExpectAt(row.at, 3);
    EXPECT_EQ(oper.GetReferenceOperator(), row.flags);
  }
  oper.SetSupport(hand.Factory()->CreateCircle({}, 5));
  EXPECT_EQ(OnFace({60, 90, 0}, {OnIt, Anywhere}), 1);
}

TEST_F(AutoDetectionOperTest, ALineThatOnlyThePointStandsOnServesAgain) {
  VEXLine* line = hand.Factory()->CreateLine(VEXMathPoint(0, 0, 80), VEXMathI);
  oper.SetSupport(line);
  // The line is removed while it is still the support; it must serve for both places below, so
  // (70, 10, 0) still lands on (70, 0, 80).
  hand.Factory()->Remove(line);
  for (const double x : {20, 70}) {
    EXPECT_EQ(OnFace({x, 10, 0}, {OnIt, Anywhere}), 0);
    ExpectAt({x, 0, 80}, 3);
  }
  // With result and support both reset nothing needs the line any longer, and it has no container.
  oper.ResetResult();
  oper.ResetSupport();
  EXPECT_EQ(line->GetContainer(), nullptr);
}

TEST_F(AutoDetectionOperTest, ParameterLinesRunAcrossTheMotionOrAlongThePatchBorder) {
  const std::vector<unsigned> line = {OnIt, 0, 1};
  // Gives the motion its starting place; its own result is not looked at.
  OnFace({20, 20, 0}, line, 1);
  EXPECT_EQ(OnFace({30, 20, 0}, line, 1), 0); // along x, which is u
  EXPECT_NEAR(WireMiddle().x, 30, 1e-4);
  EXPECT_EQ(OnFace({30, 30, 0}, line, 1), 0);
  EXPECT_NEAR(WireMiddle().y, 30, 1e-4);
  EXPECT_EQ(OnFace({30.0005, 30, 0}, line, 1), 0); // too short to turn it
  EXPECT_NEAR(WireMiddle().y, 30, 1e-4);
  // The line follows the patch border x = 50, not the mouse at x = 45.
  EXPECT_EQ(OnFace({45, 20, 0}, {PatchBorder, 0, 1}, 1), 0);
  EXPECT_NEAR(WireMiddle().x, 50, 1e-4);
  // From 45 to 60 the mouse runs along x, which would give a line at x = 60. Frozen to orientation
  // 2, the line stays along x, at y = 20.
  oper.FreezeIsoparOrientation(1);
  oper.SetIsoparOrientation(2);
  EXPECT_EQ(OnFace({60, 20, 0}, line, 1), 0);
  EXPECT_NEAR(WireMiddle().y, 20, 1e-4);
}

TEST_F(AutoDetectionOperTest, AParameterLineLeavesAnEdgeOfTheFace) {
  const gp_Pnt corners[] = {{0, 0, 0}, {100, -20, 0}, {100, 100, 0}, {0, 100, 0}};
  BRepBuilderAPI_MakePolygon outline(corners[0], corners[1], corners[2], corners[3], true);
  VEXBody* slanting = VEXBodyOf(hand.Factory(), BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), outline.Wire()).Shape());
  // At x = 50 the slanting edge is at y = -10, so the line runs from there to 100 and its middle
  // is at 45. Near x = 100 the line instead crosses the face at y = 40, from 0 to 100.
  const struct { VEXMathPoint mouse, middle; } cases[] = {{{50, -9.99, 0}, {50, 45, 0}}, {{99, 40, 0}, {50, 40, 0}}};
  for (const auto& row : cases) {
    EXPECT_EQ(Decode(slanting, All<VEXFace>(slanting)[0], row.mouse, {Border, 0, 1}, 1), 0);
    EXPECT_LT(WireMiddle().DistanceTo(row.middle), 0.01);
  }
}

TEST_F(AutoDetectionOperTest, AWireIsAnEdgeOrRunsOnFromIt) {
  EXPECT_EQ(OnFace({30, 5, 0}, {Border}, 1), 0);
  // The border is an edge that exists already, so it is handed out itself and no body is made.
  EXPECT_TRUE(oper.GetRemoteEdge() && !oper.GetOnTheFlyBody());
  EXPECT_EQ(OnFace({30, 5, 0}, {OnIt}, 1), 1);
  VEXEdge* edge = All<VEXEdge>(tent)[0];
  EXPECT_EQ(Decode(tent, edge, {30, 5, 0}, {Border, 0, 0, 8}, 1), 0);
  EXPECT_FALSE(All<VEXEdge>(oper.GetOnTheFlyBody()).empty());
  // The edges made by the call before are gone through the reset in Decode, so a body found here
  // could come from this call alone.
  EXPECT_EQ(Decode(tent, edge, {30, 5, 0}, {Border, 0, 0, 5}, 1), 0);
  EXPECT_FALSE(oper.GetOnTheFlyBody());
}
