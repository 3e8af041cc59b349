/*
 * Checks that edges joined end to end are analysed as one curve whose values keep a consistent
 * sign across the joints. The wires come from the modeller's wire operator, from raw topology with
 * a loose joint, or from edges drawn one by one. They are handed to the fixture, analysed, and
 * read back as diagram values and cursor texts.
 */
#include "CurvesUnderCombs.h"

#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRep_Builder.hxx>
#include <Geom_Line.hxx>
#include <TopoDS.hxx>

#include "VEXKernelBridge.h"
#include "VEXNurbsCurve.h"
#include "VEXSysSettingRepository.h"
#include "VEXTopCreation.h"

using CombsOfWires = CurvesUnderCombs;

TEST_F(CombsOfWires, AlongAWireValuesKeepTheirSideWhereEdgesMeet) {
  const Points wave{{0, 0, 0}, {10, 12, 0}, {20, -12, 0}, {30, 0, 0}}, back(wave.rbegin(), wave.rend());
  const auto make = [this](const Points& poles) {
    return hand.Factory()->CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles.data()}, nullptr);
  };
  for (const short way : {1, -1}) { // of the second edge's curve; behind the turn both bend to the same side
    bodies.RemoveAll(), features.RemoveAll(), edges.RemoveAll();
    VEXCurve* curves[] = {make(wave), make(way > 0 ? wave : back)};
    const auto span = [](VEXCurve* curve, double from, double to) {
      return VEXCrvLimits(curve->CreateParam(from), curve->CreateParam(to));
    };
    // Both variants cover the same stretch, since 0.25 on the reversed curve is 0.75 on the wave.
    // The turn at 0.5 therefore lies in the first edge.
    VEXCrvLimits limits[] = {span(curves[0], 0, 0.75), way > 0 ? span(curves[1], 0.75, 1) : span(curves[1], 0, 0.25)};
    short ways[] = {1, way};
    const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(hand.Factory(), nullptr, 2, curves, limits, ways));
    wire->Run();
    Take(hand.Add(wire->GetResult()));
    for (const bool radius : {false, true}) {
      Analyse(Flag::SwitchDiagram | (radius ? Flag::Radius : Flag::Curvature), 21);
      ASSERT_TRUE(GetDiagram());
      ASSERT_EQ(GetDiagram()->GetNbCurves(), 1);
      const std::vector<float> values = GetValues(1);
      // Twice 21 values make 42; the one more is in the first edge, as the joint lies between the
      // indices 21 and 22.
      ASSERT_EQ(values.size(), 43u);
      EXPECT_NEAR(values[21], values[22], 1e-4) << "where the edges meet";
      ShowRunningPoint();
      for (const float x : {0.2f, 0.9f}) { // before and behind the turn
        GetDiagram()->UserMoveCursor(x);
        const std::vector<std::string> texts = SeenTexts();
        ASSERT_EQ(texts.size(), 1u);
        EXPECT_EQ(texts[0][0] == '-', (x > 0.5f) == (values.front() > 0)) << texts[0];
      }
      // The member is emptied along with the request, so nothing uses the old analysis; stored
      // settings would otherwise carry over into the next round.
      std::exchange(analysis, nullptr)->RequestDelayedDestruction();
      VEXSysSettingRepository::StartAfresh();
    }
  }
}

TEST_F(CombsOfWires, LooselyJoinedEdgesMakeOneCurve) {
  // The lines end at heights 0 and 0.08, both 0.04 from this vertex and so within its tolerance of
  // 0.1.
  const TopoDS_Vertex joint = BRepBuilderAPI_MakeVertex(gp_Pnt(10, 0.04, 0)); // both lines end beside it
  BRep_Builder().UpdateVertex(joint, 0.1);
  BRepBuilderAPI_MakeWire wire;
  for (const int side : {0, 1}) {
    const gp_Pnt from(20 * side, 0.08 * side, 0);
    const BRep_Builder builder;
    TopoDS_Edge edge;
    builder.MakeEdge(edge, new Geom_Line(from, side ? -gp::DX() : gp::DX()), 1e-7);
    builder.Add(edge, BRepBuilderAPI_MakeVertex(from).Vertex().Oriented(TopAbs_FORWARD));
    builder.Add(edge, joint.Oriented(TopAbs_REVERSED));
    // The line itself is unbounded; this cuts it at 0 and 10, where the forward and the reversed
    // vertex stand.
    builder.Range(edge, 0, 10);
    wire.Add(edge);
  }
  Take(hand.Add(VEXBodyOf(hand.Factory(), wire)));
  ASSERT_EQ(edges.Size(), 2);
  Analyse(Flag::Curvature | Flag::SwitchDiagram, 5);
  ASSERT_TRUE(GetDiagram());
  EXPECT_EQ(GetDiagram()->GetNbCurves(), 1);
}

TEST_F(CombsOfWires, EdgesBehindOneThatIsRefreshedFollowItsSide) {
  VEXListPtrVEXMathPlane planes;
  VEXMathPlane plane;
  for (const Points& poles : {Points{{0, 0, 0}, {10, 12, 0}, {20, -12, 0}, {30, 0, 0}}, Points{{30, 0, 0}, {40, 0, 0}},
                              Points{{40, 0, 0}, {50, 9, 0}, {60, 0, 0}}}) {
    Draw(poles);
    planes.Append(&plane);
  }
  VEXKyCurvatureParameters wanted(
      Flag::Curvature | Flag::SwitchDiagram | Flag::Teeth | Flag::InViews | Flag::KeepsPlanes, 5, 1, plane);
  analysis = new VEXKyCurvatureAnalysis(&wanted, 1, 0, 1, 0, hand.Editor(), 0);
  AddEdges(&planes);
  ASSERT_TRUE(GetDiagram());
  const float hill = GetValues(1).back();
  const VEXVar<VEXNurbsCurve> wave = features[1];
  wave->SetOneControlPoint(2, {10, -12, 0}); // now it begins to the other side
  wave->SetOneControlPoint(3, {20, 12, 0});
  // The arc at the end is untouched, yet its sign has to flip when just the first edge is
  // refreshed. The straight edge between them has no curvature and must pass the side on.
  analysis->RefreshAnalysis(1);
  const std::vector<float> values = GetValues(1);
  EXPECT_EQ(values.back(), -hill);
  analysis->RefreshAnalysis(-1);
  EXPECT_EQ(GetValues(1), values);
}
