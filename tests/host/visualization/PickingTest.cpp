/*
 * Checks what the viewer reports under a pixel: which figures are hit, in which order, and with
 * which path, object, point and depth. Tests show reps through Scene and then pick at pixels
 * worked out by hand, with the model's origin at (400, 300), four pixels to a unit and y running
 * up. The expected order puts priority first, then points before lines before faces, then the
 * nearer before the farther. Larger z is nearer to the eye.
 */
#include "Scene.h"
#include "VEX3DLineGP.h"
#include "VEX3DMarkerGP.h"
#include "VEXDynamicGP.h"
#include "VEXPickingRender.h"

namespace {

class PickingTest : public Scene {
protected:
  // The path of a pick runs from the root inwards, so its last rep is the one that drew the
  // figure. Null means that nothing was hit.
  VEXRep* HitAt(float x, float y) {
    const std::vector<VEXPick> picks = viewer.Pick(x, y);
    return picks.empty() ? nullptr : picks[0].reps.back();
  }
  std::vector<VEXRep*> AllAt(float x, float y) {
    std::vector<VEXRep*> reps;
    for (const VEXPick& pick : viewer.Pick(x, y))
      reps.push_back(pick.reps.back());
    return reps;
  }
};

/// Seen by picks alone: a disc of so many millimetres on the screen.
class PickZone : public VEXDynamicGP {
public:
  explicit PickZone(float radius) : _radius(radius) {}
  // Leaves every other kind of render without a figure, so the zone never becomes a drawn item.
  void ImmediateDraw(VEXRender& render, const VEXViewpoint*, const VEXViewport*) override {
    if (!render.IsAKindOf(VEXPickingRender::ClassName()))
      return;
    // Turns millimetres into model units at the origin, which keeps the disc the same size on the
    // screen at whatever zoom.
    const float radius = _radius * render.GetMMFromModelRatio({}), normal[] = {0, 0, 1};
    std::vector<float> points;
    std::vector<int> fan;
    for (int i = 0; i < 64; ++i) {
      // The fan holds offsets into the float array, 0, 3, 6 and so on, so each is taken before its
      // point is appended.
      fan.push_back(static_cast<int>(points.size()));
      const double angle = i * VEX2PI / 64;
      points.insert(points.end(), {radius * float(std::cos(angle)), radius * float(std::sin(angle)), 0});
    }
    const int size = 64;
    auto* disc =
        new VEX3DPlanarFaceGP(points.data(), 192, normal, 3, nullptr, 0, nullptr, 0, nullptr, fan.data(), 1, &size);
    render.DrawPrimitive(disc);
    // The disc is made anew for each pick and belongs to this method, which must end it after
    // drawing.
    VEXGraphicPrimitive::Destroy(disc);
  }

private:
  float _radius;
};

TEST_F(PickingTest, AnInvisibleDiscIsHitWithinItsRadius) {
  auto* zone = Show(new RepOf(new PickZone(5)));
  zone->SetBoundingElement({{}, 0, 5});
  Camera().SetZoom(7);
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  // Five millimetres are 20 pixels: 19 to the right of the centre is inside and 24 is outside. The
  // zoom of 7 must not matter.
  EXPECT_EQ(HitAt(419, 300), zone);
  EXPECT_EQ(HitAt(424, 300), nullptr);
}

TEST_F(PickingTest, PointsWinOverLinesAndLinesOverTheirFace) {
  auto* part = Show(new VEXSurfacicRep);
  auto* vertex = Show(new VEX3DPointRep({5, 5, 0}));
  part->AddGeomFace(Square({}));
  part->AddGeomElt(Segment({-5, 5, 0}, {5, 5, 0}), VEXSurfacicRep::FaceBorder);
  part->SetBoundingElement({{}, 8});
  const auto kindAt = [this](float x, float y) { return viewer.Pick(x, y).at(0).kind; };
  // The vertex lies at (420, 280) and the line along y = 280. Two pixels below the line still hits
  // the line, five pixels below only the face.
  EXPECT_EQ(HitAt(419, 281), vertex);
  EXPECT_EQ(kindAt(400, 282), VEXSurfacicRep::FaceBorder);
  EXPECT_EQ(kindAt(400, 285), VEXSurfacicRep::Face);
  EXPECT_EQ(AllAt(419, 281), (std::vector<VEXRep*>{vertex, part, part}));
}

TEST_F(PickingTest, TheNearerIsHitUnlessItsPriorityIsLower) {
  auto *behind = Show(new RepOf(Square({0, 0, -20}))), *before = Show(new RepOf(Square({0, 0, 20})));
  auto* twin = Show(new RepOf(Square({0, 0, 20}))); // drawn later
  // The twin and the one before have the same depth, and the later drawn comes first.
  EXPECT_EQ(AllAt(400, 300), (std::vector<VEXRep*>{twin, before, behind}));
  VEXGraphicAttributeSet high;
  high.RaisePriority(1);
  behind->SetGraphicAttributeSet(high);
  // Takes the twin out of picking, so it is missing from the next list although it is still shown.
  twin->SetPickMode(1);
  EXPECT_EQ(AllAt(400, 300), (std::vector<VEXRep*>{behind, before}));
}

/// A face stands between the two places where each figure passes the pointer.
TEST_F(PickingTest, AFigureThatPassesThePointerTwiceIsHitInFront) {
  Show(new RepOf(Square({})));
  // The ring is one closed run of points, while the pairs are two separate lines; both cross the
  // pointer at z = -20 and z = 20.
  float ring[] = {-5, 0, -20, 5, 0, -20, 5, 0, 20, -5, 0, 20, -5, 0, -20},
        pairs[] = {-5, 0, -20, 5, 0, -20, -5, 0, 20, 5, 0, 20};
  // Runs along the sight, so both of its ends fall on the same pixel.
  float towardsEye[] = {0, 0, -20, 0, 0, 20};
  for (VEXGraphicPrimitive* figure : std::initializer_list<VEXGraphicPrimitive*>{
           new VEX3DPolylineGP(ring, 5), new VEX3DLineGP(pairs, 4, 1, 0),
           new VEX3DMarkerGP(towardsEye, 2, VEXSymbolPoint), new VEX3DPolylineGP(towardsEye, 2)}) {
    auto* rep = Show(new RepOf(figure));
    const VEXPick best = viewer.Pick(400, 300.4f).at(0);
    EXPECT_EQ(best.reps.back(), rep);
    EXPECT_EQ(best.point.z, 20);
    // Leaves the next figure with only the face to compete against.
    rep->SetPickMode(1);
  }
}

/// As borders of an opened body, seen along an axis, with its far wall behind them.
TEST_F(PickingTest, OfLinesThatHideEachOtherTheOneInFrontIsHit) {
  auto* wall = Show(new VEXSurfacicRep);
  wall->AddGeomFace(Square({0, 0, -30}));
  wall->SetBoundingElement({{0, 0, -30}, 8});
  // Lies 0.001 * 4 = 0.004 pixels above the other line, so a pick at exactly 300 is closer to the
  // line behind. Depth has to decide all the same, not so small a distance.
  auto* before = Show(new RepOf(Segment({-5, 0.001f, 20}, {5, 0.001f, 20})));
  auto* behind = Show(new RepOf(Segment({-5, 0, -20}, {5, 0, -20})));
  EXPECT_EQ(AllAt(400, 300), (std::vector<VEXRep*>{before, behind, wall}));
}

TEST_F(PickingTest, FiguresOfOneRepAreToldApartByWhatTheyShow) {
  struct Cell : VEXBaseUnknown {};
  const auto near = VEXBaseUnknown_var::Take(new Cell), far = VEXBaseUnknown_var::Take(new Cell);
  auto* rep = Show(new VEX3DCustomRep);
  VEXGraphicAttributeSet high;
  high.RaisePriority(1);
  const auto add = [rep](float z, VEXBaseUnknown* shown, const VEXGraphicAttributeSet& attributes) {
    VEXGraphicPrimitive* square = Square({0, 0, z});
    square->SetModelObject(shown);
    rep->AddGP(square, attributes);
  };
  // Four figures but two objects, so two picks. For `far` the raised priority makes z = -20 win
  // over the nearer -10, and also puts it first; for `near` depth alone decides, 10 over 5.
  add(10, near, {});
  add(-10, far, {});
  add(-20, far, high);
  add(5, near, {});
  const std::vector<VEXPick> picks = viewer.Pick(400, 300);
  ASSERT_EQ(picks.size(), 2u);
  EXPECT_EQ(picks[0].object, far);
  EXPECT_EQ(picks[0].point.z, -20);
  EXPECT_EQ(picks[1].object, near);
  EXPECT_EQ(picks[1].point.z, 10);
}

TEST_F(PickingTest, AHitLeadsFromTheRootToTheCellAndItsPointIsInTheScene) {
  auto* document = Show(new VEX3DBagRep);
  auto* part = new VEXSurfacicRep;
  document->AddChild(part);
  document->SetMatrix(VEX4x4Matrix(VEXMathTransformation(VEXMathVector(30, 0, 5))));
  struct Cell : VEXBaseUnknown {};
  const auto cell = VEXBaseUnknown_var::Take(new Cell);
  VEXGraphicPrimitive* face = Square({});
  face->SetModelObject(cell);
  // A first face just behind the picked one, so that the expected index is 1 and not the default
  // 0.
  part->AddGeomFace(Square({0, 0, -1}));
  part->AddGeomFace(face);
  for (const VEXProjectionType type : {VEXParallelProjection, VEXConicProjection}) {
    Camera().SetProjectionType(type);
    float x, y;
    Camera().ComputePixelFromModel({31, 1, 5}, 800, 600, 4, x, y, 1);
    const VEXPick pick = viewer.Pick(x, y).at(0);
    EXPECT_EQ(pick.reps, (std::vector<VEXRep*>{document, part}));
    EXPECT_EQ(pick.object, cell);
    EXPECT_EQ(std::pair(pick.kind, pick.index), std::pair(int(VEXSurfacicRep::Face), 1));
    // The point is in scene coordinates: the face is at z = 0 in its part and the matrix of the
    // root lifts it to 5.
    EXPECT_NEAR(pick.point.DistanceTo({31, 1, 5}), 0, 1e-4);
    // Depth is measured along the sight, 1000 - 5 = 995. The slanted distance from the eye in
    // perspective would be about 995.5 and fail.
    EXPECT_NEAR(pick.depth, 995, 1e-3);
  }
}

TEST_F(PickingTest, AmongTenThousandPointsOnlyThoseUnderThePointerAreDrawn) {
  // Static because a local class cannot use the automatic variables of its function; it is
  // therefore set to zero at each run.
  static int drawn;
  drawn = 0;
  struct Point : VEX3DPointRep {
    using VEX3DPointRep::VEX3DPointRep;
    void DrawShading(VEXRender& render, int) override {
      // This question to the render is what keeps points far from the pointer from being counted
      // and drawn.
      if (render.IsVisible3D(GetGraphicAttributeSet(), GetBoundingElement(), this)) {
        ++drawn;
        VEX3DPointRep::DrawShading(render, 0);
      }
    }
  };
  auto* mesh = Show(new VEX3DBagRep);
  for (int i = 0; i < 100; ++i)
    for (int j = 0; j < 100; ++j)
      mesh->AddChild(new Point({i - 50.f, j - 50.f, 0}));
  // The points are four pixels apart. Child 50 * 100 + 50 is the one at the origin, pixel (400,
  // 300), a pixel away each way.
  EXPECT_EQ(HitAt(401, 299), mesh->GetChild(50 * 100 + 50));
  EXPECT_LT(drawn, 100);
}

} // namespace
