/*
 * Checks how many lines a wire frame of a surface or face draws, where they end and which colour
 * and line type they get. Counts, looks and trimmed lines are tested on the flat sheet of the
 * fixture, with reps handed to Show and then judged by their children or by what the viewer has
 * drawn. The last test asks VEXKyParameterLines directly about the faces of a body read from disk.
 */
#include "Looks.h"

#include <BRep_Tool.hxx>
#include <TopoDS.hxx>

#include <filesystem>
#include <span>
#include <sstream>

#include "VEXDistanceMin.h"
#include "VEXDriver.h"
#include "VEXKernelBridge.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXKy3DWireSurfaceVisuRep.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopCreation.h"

namespace {

class WireFrameTest : public Looks {
protected:
  // The poles stand 10 apart, so the sheet covers 30 by 10, with four knots along the first
  // direction and two along the second. Each call makes a new surface.
  VEXNurbsSurface* Sheet() { // flat, 3 by 1 patches of 10
    VEXMathGridOfPoints poles(4, 2);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 2; ++j)
        poles.SetPoint(i, j, {10. * i, 10. * j, 0});
    return hand.Factory()->CreateNurbsSurface(VEXKnotVector(1, 0, 3), VEXKnotVector(1), 0, poles, nullptr);
  }
  VEXDriver hand;
};

TEST_F(WireFrameTest, LinesRunAlongLimitsOrKnotsWithOthersBetween) {
  // In mode 2, {1, 0, 2} gives 4 + 2 lines on knots and one more in each of 3 patches, 9 in all.
  // In mode 1, {2, 1, 1} gives the 4 limits and 2 + 1 lines between, so 7. The counts -5 and -7
  // add nothing there.
  const struct {
    int isoU, isoV, mode, plain, byChoice;
  } cases[] = {{0, 0, 1, 4, 4},    {2, 1, 1, 7, 7},   {1, 0, 2, 9, 9},
               {-1, -1, 2, 6, 14}, {-5, -7, 1, 4, 4}, {0, 0, 0, 4, 0}};
  for (const auto& c : cases) {
    const auto mode = static_cast<VEXKy3DWireSurfaceMode>(c.mode);
    auto* plain = Show(new VEXKy3DWireSurfaceRep(Sheet(), nullptr, c.isoU, c.isoV, mode, nullptr));
    auto* byChoice = Show(new VEXKy3DWireSurfaceVisuRep(hand.Factory(), Sheet(), nullptr, c.isoU, c.isoV, mode, 2, 1));
    EXPECT_EQ(plain->GetNbChildren(), c.plain) << c.isoU << c.isoV << c.mode;
    EXPECT_EQ(byChoice->GetNbChildren(), c.byChoice) << c.isoU << c.isoV << c.mode;
  }
}

TEST_F(WireFrameTest, AColourShowsAtOnceAndLineTypesWithTheNextChange) {
  auto* frame =
      Show(new VEXKy3DWireSurfaceVisuRep(hand.Factory(), Sheet(), nullptr, 1, 0, VEXKyWiresAlongLimits, 3, 4));
  const auto look = [&] {
    viewer.Draw();
    std::string types;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      types += std::to_string(item.attributes.GetLineType()) + (item.attributes.GetColor() == 241 ? "" : "x");
    return types;
  };
  // The second item is the line between the limits: it has type 3 and the limits have 4. An x
  // marks a colour other than 241.
  EXPECT_EQ(look(), "4x3x4x4x4x");
  VEXGraphicAttributeSet green;
  green.SetColor(241);
  // The order is the reverse of the constructor's: 1 goes to the limits and 2 to the line between.
  // Both wait for Modify, while the colour is seen with the next drawing.
  frame->SetTypeLnAttribute(1, 2);
  frame->SetGraphicAttributeSet(green);
  EXPECT_EQ(look(), "43444");
  frame->Modify(Sheet(), nullptr, 1, 0, VEXKyWiresAlongLimits);
  EXPECT_EQ(look(), "12111");
}

TEST_F(WireFrameTest, LinesEndAtTheBordersAndHolesOfAFace) {
  VEXNurbsSurface* sheet = Sheet();
  VEXPCurve* loops[2];
  for (int i = 0; i < 2; ++i)
    loops[i] = hand.Factory()->CreatePCircle(sheet, sheet->CreateParam(0.5, 0.5), i == 0 ? 0.4 : 0.2);
  VEXTopData data;
  const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(hand.Factory(), &data, sheet, 2, loops, nullptr, nullptr));
  skin->Run();
  VEXListPtrVEXCell faces;
  skin->GetResult()->GetAllCells(faces, 2);
  Show(new VEXKy3DWireSurfaceRep(static_cast<VEXFace*>(faces[1]), 1, 1, VEXKyWiresAlongLimits, nullptr));
  std::ostringstream lines;
  for (const Figure& line : DrawnNow(VEXDrawnItem::Polyline))
    if (line.front().DistanceTo(line.back()) > 0.5) // those beside an oval only touch it
      lines << line.front().x << ',' << line.front().y << ' ' << line.back().x << ',' << line.back().y << " | ";
  // Centre and radii are shares of the 30 by 10 sheet. Radius 0.4 gives a border from 3 to 27 and
  // from 1 to 9, and 0.2 a hole from 9 to 21 and from 3 to 7, so the hole cuts each middle line
  // into two pieces.
  EXPECT_EQ(lines.str(), "15,1 15,3 | 15,7 15,9 | 3,5 9,5 | 21,5 27,5 | ");
}

TEST_F(WireFrameTest, OnARealBodyToo) {
  const char* file = "../shared/data/hammer.brep";
  if (!std::filesystem::exists(file))
    GTEST_SKIP() << "without " << file;
  /// How far a point lies outside of what the borders hold within their tolerance.
  const auto distance = [](const VEXMathPoint& point, std::span<VEXEdge*> borders) {
    // The tolerance of each edge is taken off its distance, so a point within it gives a negative
    // result. Without borders 1e9 remains and the check fails.
    double least = 1e9;
    for (const VEXEdge* edge : borders) {
      const std::unique_ptr<VEXDistanceMinPtCrv> foot(VEXCreateDistanceMin(nullptr, point, edge->GetCurve()));
      least = std::min(least, foot->GetDistance() - BRep_Tool::Tolerance(TopoDS::Edge(VEXShape(edge))));
    }
    return least;
  };
  VEXListPtrVEXCell faces;
  FindBodyInSpec(hand.Open(file).at(0))->GetAllCells(faces, 2);
  for (int i = 1; i <= faces.Size(); ++i) {
    auto* face = static_cast<VEXFace*>(faces[i]);
    int count = 0;
    // The call fills count, so it has to come before the span is made from it. The pointer frees
    // the array but not the edges in it.
    const std::unique_ptr<VEXEdge*[]> borders(GetFaceBoundaries(face, count));
    const VEXKyParameterLines lines(face);
    for (const auto constant : {VEXKyParameterLines::U, VEXKyParameterLines::V}) {
      const std::vector<double> limits = lines.GetLimits(constant);
      // One parameter is asked for, so its line is middle[0]; that line may consist of several
      // chains, and both ends of each must lie on a border.
      const std::vector<VEXKyParameterLines::Line> middle = lines.Find(constant, {(limits[0] + limits[1]) / 2});
      EXPECT_FALSE(middle[0].empty()) << i;
      for (const VEXKyParameterLines::Chain& chain : middle[0])
        for (const VEXMathPoint& end : {chain.front(), chain.back()})
          EXPECT_LT(distance(end, {borders.get(), std::size_t(count)}), 1e-3) << i;
    }
  }
}

} // namespace
