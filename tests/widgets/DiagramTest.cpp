/*
 * Works a curve diagram with mouse, menus, buttons and typed numbers, and checks what its owner is
 * told and what is drawn. The fixture makes one viewer with one layer and sorts the owner's
 * notifications into moved, dropped, colors, removed and hasEnded. Show hands in a curve and
 * reframes; Points and Texts then read the drawn items back. Spots and points share the
 * coordinates of At, in which an untouched frame goes from 0 to 7 whatever values the curve has.
 */
#include <gtest/gtest.h>

#include <array>

#include "VEXDlgCheckButton.h"
#include "VEXDlgSpinner.h"
#include "VEXDriver.h"
#include "VEXKyDiagramRange.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXNavigation2DViewer.h"
#include "VEXWitness.h"

namespace {

using Diagram = VEXKyDlgCurveDiagram;

/// A person before a diagram of 500 by 500 pixels, whose owner notes what it hears.
class DiagramTest : public testing::Test {
protected:
  // The 1 of AddLayer is the number of the viewer, so a viewer has to be there first. Viewers
  // count from 1, the children of the frame from 0.
  explicit DiagramTest(unsigned char style = 31) {
    diagram = new Diagram(VEXApplicationFrame::GetFrame()->GetMainWindow(), &owner, "Curvature", style);
    diagram->AddViewer();
    diagram->AddLayer(1);
    viewer = dynamic_cast<VEXViewer*>(diagram->GetDialogFrame()->GetChildren().at(0));
    driver.In(viewer);
    owner.Then([this](VEXCommand*, VEXNotification* n) {
      if (const auto* cursor = dynamic_cast<Diagram::VEXKyXMoved*>(n))
        moved.push_back(cursor->GetXValue());
      else if (const auto* drop = dynamic_cast<Diagram::VEXKyXDropped*>(n))
        dropped.emplace_back(drop->GetXValue(), drop->GetLayerID());
      else if (const auto* color = dynamic_cast<Diagram::VEXKyColorLayer*>(n))
        colors.push_back({color->GetLayerID(), color->GetRed(), color->GetGreen(), color->GetBlue()});
      else if (const auto* layer = dynamic_cast<Diagram::VEXKyRemoveLayer*>(n))
        removed.push_back(layer->GetLayerID());
      else if (dynamic_cast<Diagram::VEXKyEndNotification*>(n))
        hasEnded = true;
    });
  }

  // The numbers are x and y in turn, so four of them make two points. Showing a layer again
  // replaces its curve.
  void Show(std::vector<float> xy, int layer = 1) {
    diagram->AddData(xy.data(), static_cast<int>(xy.size() / 2), 1, layer);
    diagram->Reframe();
  }
  /// From (0, 7) over (2, 5), which is marked, to (7, 0); the view goes from -1 to 8.
  void ShowLine() {
    // Points count from 0: 1 is (2, 5), while -1 and 3 lie outside the three points and mark
    // nothing.
    int marked[] = {1, -1, 3};
    diagram->GetLayerStyle(1, 1)->SetPlotType(VEXKy2DLayerStyle::Line);
    diagram->AddParticularData(marked, 3, 1, 1);
    Show({0, 7, 2, 5, 7, 0});
    // Reframing tells the X of the cursor too; a test should start without that report.
    moved.clear();
  }
  // Nine units fill 500 pixels and y is turned round, since pixels count downwards: (2, 5) lies 3
  // units from the left and 3 from the top, at pixel 166.7 both ways.
  static VEXSpot At(double x, double y) { return {(x + 1) * 500 / 9, (8 - y) * 500 / 9}; }
  // moved is not cleared here, so a drag that tells nothing returns an earlier value if there is
  // one, and -99 if not.
  float DragCursor(double fromX, double toX) { // held by its vertical line
    driver.Drag(At(fromX, 1.2), At(toX, 1.2));
    return moved.empty() ? -99 : moved.back();
  }
  /// The points of the first layer, drawn as a set, in the coordinates of At.
  std::vector<std::pair<double, double>> Points() {
    // Drawing first makes the items follow the latest state. Colour 241 belongs to the marks of
    // the cursor, which are no points of a curve.
    viewer->Draw();
    std::vector<std::pair<double, double>> points;
    for (const VEXDrawnItem& item : viewer->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Markers && item.symbol == VEXSymbolPoint && item.attributes.GetColor() != 241)
        for (const VEXMathPoint& pixel : item.pixels)
          points.emplace_back(pixel.x * 9 / 500 - 1, 8 - pixel.y * 9 / 500);
    return points;
  }
  // The ASSERT keeps the loop from reading past the end, but it leaves just this helper; the
  // calling test goes on. The tolerance is about half a pixel.
  void ExpectPoints(const std::vector<std::pair<double, double>>& wanted) {
    const auto points = Points();
    ASSERT_EQ(points.size(), wanted.size());
    for (std::size_t i = 0; i < wanted.size(); ++i) {
      EXPECT_NEAR(points[i].first, wanted[i].first, 0.01) << "x of point " << i;
      EXPECT_NEAR(points[i].second, wanted[i].second, 0.01) << "y of point " << i;
    }
  }
  std::vector<std::string> Texts() {
    viewer->Draw();
    std::vector<std::string> texts;
    for (const VEXDrawnItem& item : viewer->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        texts.push_back(item.text.ConvertToChar());
    return texts;
  }
  // The whole text has to match: X = 2 is not found in X = 2.5. A failure lists what was drawn.
  testing::AssertionResult Shows(const char* text) {
    const auto texts = Texts();
    if (std::find(texts.begin(), texts.end(), text) != texts.end())
      return testing::AssertionSuccess();
    return testing::AssertionFailure() << testing::PrintToString(texts);
  }

  VEXDriver driver;
  VEXWitness owner;
  Diagram* diagram;
  VEXViewer* viewer;
  std::vector<float> moved;
  // The X and the layer it was dropped on, which is 0 when it was dropped beside the curves.
  std::vector<std::pair<float, int>> dropped;
  std::vector<std::array<int, 4>> colors;
  std::vector<int> removed;
  bool hasEnded = false;
};

TEST_F(DiagramTest, TheOwnerHearsWhereTheCursorIsDraggedAndDropped) {
  ShowLine();
  EXPECT_NEAR(DragCursor(3.5, 5.5), 5.5, 1e-3);
  EXPECT_NEAR(DragCursor(5.5, 7.9), 7, 1e-4); // the frame ends there
  EXPECT_NEAR(DragCursor(7, 7), 7, 1e-4);
  diagram->SetCursorPosition(2.f, 1);
  driver.RightClick(At(2, 1.2));
  driver.Choose("Drop X");
  ASSERT_EQ(dropped.size(), 1u);
  EXPECT_NEAR(dropped[0].first, 2, 1e-4);
  EXPECT_EQ(dropped[0].second, 0);
}

TEST_F(DiagramTest, ALockedCoordinateStaysWhateverIsDraggedTypedOrSetByProgram) {
  ShowLine();
  driver.RightClick(At(3.5, 1.2));
  driver.Choose("Lock X");
  EXPECT_NEAR(DragCursor(3.5, 5.5), 3.5, 1e-4);
  // The lock holds against this call, the typed 6 and the drag before: the clicks that follow
  // still find the cursor at 3.5.
  diagram->SetCursorPosition(1.f, 1);
  driver.RightClick(At(3.5, 1.2));
  driver.Choose("Edit X");
  driver.Type("X of Cursor.spinner", "6");
  driver.Close("X of Cursor");
  driver.RightClick(At(3.5, 1.2));
  driver.Choose("Unlock X");
  EXPECT_NEAR(DragCursor(3.5, 5.5), 5.5, 1e-3);
  driver.RightClick(At(5.5, 1.2));
  driver.Choose("Edit X");
  driver.Type("X of Cursor.spinner", "6");
  // The panel is still open, so the driver has to be turned back to the viewer before it drags
  // there.
  driver.In(viewer);
  EXPECT_NEAR(DragCursor(6, 1), 1, 1e-3);
}

TEST_F(DiagramTest, ATypedCoordinateIsTakenWholeAndTold) {
  ShowLine();
  driver.RightClick(At(3.5, 1.2));
  driver.Choose("Edit X");
  driver.Type("X of Cursor.spinner", "0.000711");
  EXPECT_EQ(driver.Widget<VEXDlgSpinner>("X of Cursor.spinner")->GetText(), "0.000711");
  ASSERT_FALSE(moved.empty());
  EXPECT_NEAR(moved.back(), 0.000711, 1e-5);
}

TEST_F(DiagramTest, ThePanelsOfTheCursorHaveATitleAndFollowTheCurve) {
  ShowLine();
  for (const char* item : {"Edit X", "Edit Y"}) {
    driver.RightClick(At(3.5, 1.2));
    driver.Choose(item);
  }
  const auto expect = [&](double x, double y) {
    EXPECT_NEAR(driver.Widget<VEXDlgSpinner>("X of Cursor.spinner")->GetValue(), x, 1e-3 * x);
    EXPECT_NEAR(driver.Widget<VEXDlgSpinner>("Y of Cursor.spinner")->GetValue(), y, 1e-3 * y);
  };
  for (const char* name : {"X of Cursor", "Y of Cursor"})
    EXPECT_EQ(driver.Widget<VEXDlgWindow>(name)->GetTitle(), name);
  expect(3.5, 3.5);
  // The cursor keeps to the middle of the new frame: 35 between 0 and 70, 40 between 10 and 70.
  // Once the curve begins at the origin, its heights go from 0 to 60 and the middle is 30.
  Show({0, 10, 20, 50, 70, 70});
  expect(35, 40);
  driver.Push("O"); // all curves begin at the origin
  expect(35, 30);
}

TEST_F(DiagramTest, NumbersAreReadAsTheyWereMeant) {
  ShowLine();
  // The float nearest to each of these lies a little below it, 0.7 for instance at about
  // 0.69999999; cut off instead of rounded it would read 0.69.
  for (const char* text : {"0.7", "0.29", "1.15", "2.3", "4.35"}) {
    diagram->SetCursorPosition(std::strtof(text, nullptr), 1);
    EXPECT_TRUE(Shows((std::string("X = ") + text).c_str()));
  }
}

TEST_F(DiagramTest, WhatTheFrameShowsCanBeTyped) {
  Show({0, 0, 20000, 20000});
  driver.RightClick(At(3.5, 1.2));
  driver.Choose("Edit X");
  driver.Type("X of Cursor.spinner", "15000");
  EXPECT_NEAR(moved.back(), 15000, 1);
}

TEST_F(DiagramTest, APointThatIsOnlyPassedLeavesTheCursorWhereItIs) {
  ShowLine();
  // GetIndiceRunningPoint does more than answer: it pulls the cursor to a point that is near. Here
  // it is called while the mouse merely passes a marked point, and leaving that point must still
  // bring 3.5 back.
  owner.Then([&](VEXCommand*, VEXNotification* n) {
    int index = 0;
    if (const auto* cursor = dynamic_cast<Diagram::VEXKyXMoved*>(n))
      diagram->GetIndiceRunningPoint(moved.emplace_back(cursor->GetXValue()), 1, 1, index);
  });
  driver.Move(At(2, 5));
  EXPECT_NEAR(moved.back(), 2, 1e-4);
  driver.Move(At(6, 6));
  EXPECT_NEAR(moved.back(), 3.5, 1e-4);
  driver.Move(At(2, 5));
  diagram->Reframe(); // the curve has changed under the mouse
  driver.Move(At(6, 6));
  DragCursor(3.5, 1.9); // near the point
  EXPECT_TRUE(Shows("X = 2"));
}

TEST_F(DiagramTest, TheMarksOfTheCursorOnTheCurvesComeAndGoWithIt) {
  ShowLine();
  const auto marks = [this] {
    viewer->Draw();
    return std::ranges::count_if(viewer->GetDrawnItems(), [](const VEXDrawnItem& item) {
      return item.kind == VEXDrawnItem::Markers && item.symbol == VEXSymbolPoint && item.attributes.GetColor() == 241;
    });
  };
  const auto before = marks();
  diagram->SetCursorActivity(0, 1);
  EXPECT_EQ(marks(), before - 1);
  diagram->SetCursorActivity(1, 1);
  EXPECT_EQ(marks(), before);
}

TEST_F(DiagramTest, CurvesOfVeryDifferentExtentsAreReadable) {
  for (const float height : {0.f, 1e7f}) { // from 0, and all at one height
    diagram->AddViewer();
    const int one = diagram->GetViewerNumber();
    diagram->AddLayer(one);
    // The first round has a height of 1000 for a width of 1, the second no height at all. Both
    // times more than 0.9 of the 9 units must lie between the points.
    float xy[] = {0, height, 1, height > 0 ? height : 1000};
    diagram->AddData(xy, 2, one, 1);
    diagram->Reframe();
    viewer = dynamic_cast<VEXViewer*>(diagram->GetDialogFrame()->GetChildren().at(static_cast<std::size_t>(one) - 1));
    const auto points = Points();
    constexpr double tenthOfView = 0.9;
    EXPECT_GT(points.at(1).first - points.at(0).first, tenthOfView) << height;
  }
}

TEST_F(DiagramTest, AnUnknownKindOfPlotShowsNothing) {
  Show({0, 1, 2, 3});
  EXPECT_EQ(Points().size(), 2u);
  diagram->GetLayerStyle(1, 1)->SetPlotType(VEXKy2DLayerStyle::PlotType(9));
  diagram->Reframe();
  EXPECT_TRUE(Points().empty());
}

TEST_F(DiagramTest, AnInfiniteValueIsPassedOver) {
  diagram->AddLayer(1);
  // This layer has no finite height and must not stretch the frame. In the other one the middle
  // point drops out, and 500 to 507 fill the frame as 0 to 7.
  float straight[] = {0, INFINITY, 7, INFINITY};
  diagram->AddData(straight, 2, 1, 2);
  Show({0, 500, 3, INFINITY, 7, 507});
  ExpectPoints({{0, 0}, {7, 7}});
}

TEST_F(DiagramTest, TheRunningPointIsFoundAlsoWithACommonOrigin) {
  Show({2, 0, 5, 1, 9, 7});
  // From now on the curve begins at 0, so its X values are 0, 3 and 7 instead of 2, 5 and 9.
  driver.Push("O");
  for (const auto& [x, wanted] : {std::pair(0.f, 0), {3.f, 1}, {7.f, 2}}) {
    int index = -2;
    diagram->GetIndiceRunningPoint(x, 1, 1, index);
    EXPECT_EQ(index, wanted) << x;
  }
}

TEST_F(DiagramTest, AStretchedFrameTakesItsCurvesAndItsCursorAlong) {
  Show({0, 0, 3, 4, 7, 7});
  diagram->SetCursorPosition(1.f, 1);
  // The right side goes from 7 to 3.5, which halves the widths: 3 is drawn at 1.5. The value under
  // the cursor stays 1, told once for a redraw and without drifting.
  driver.Drag(At(7, 5.2), At(3.5, 5.2));
  ExpectPoints({{0, 0}, {1.5, 4}, {3.5, 7}});
  for (int redraw = 0; redraw < 3; ++redraw) {
    moved.clear();
    diagram->DrawAndReframe(1);
    ASSERT_EQ(moved.size(), 1u);
    EXPECT_NEAR(moved[0], 1, 1e-3);
  }
}

TEST_F(DiagramTest, AFrameCanNotBeTurnedInsideOutAndKeepsItsHandles) {
  Show({0, 0, 3, 4, 7, 7});
  // A single move carries the left side beyond the right one at 7, and nothing changes. As far as
  // 3.5 it may go: x becomes 3.5 + x / 2, so 3 lies at 5.
  driver.Drag(At(0, 5.2), At(7.8, 5.2), VEXNoKey, 1);
  ExpectPoints({{0, 0}, {3, 4}, {7, 7}});
  driver.Drag(At(0, 5.2), At(3.5, 5.2));
  ExpectPoints({{3.5, 0}, {5, 4}, {7, 7}});
  driver.Drag(At(4.5, 7), At(4.5, 3.5));
  ExpectPoints({{3.5, 0}, {5, 2}, {7, 3.5}});
}

TEST_F(DiagramTest, AMarkedPointDrawsTheCursorToIt) {
  ShowLine();
  driver.Move(At(2, 5));
  ASSERT_FALSE(moved.empty());
  EXPECT_NEAR(moved.back(), 2, 1e-4);
  EXPECT_TRUE(Shows("Click to put the cursor there"));
  for (const VEXDrawnItem& item : viewer->GetDrawnItems())
    EXPECT_TRUE(item.kind != VEXDrawnItem::Writing || item.colors.empty()) << "a box in the colour of its text";
  // Leaving without a click gives the cursor back to 3.5; after the click below it stays at 2.
  driver.Move(At(6, 6));
  EXPECT_FALSE(Shows("Click to put the cursor there"));
  EXPECT_TRUE(Shows("X = 3.5"));
  driver.Click(At(2, 5));
  driver.Move(At(6, 6));
  EXPECT_TRUE(Shows("X = 2"));
  EXPECT_TRUE(Shows("Y = 5"));
  EXPECT_NEAR(DragCursor(2, 3), 3, 1e-3);
}

TEST_F(DiagramTest, AMarkedPointLetsGoOfTheCursorAfterARightClick) {
  ShowLine();
  driver.RightClick(At(2, 5));
  driver.Move(At(6, 6));
  EXPECT_FALSE(Shows("Click to put the cursor there"));
  EXPECT_TRUE(Shows("X = 3.5"));
}

TEST_F(DiagramTest, OverAMarkedPointALockedCoordinateIsToldAsItIs) {
  ShowLine();
  driver.RightClick(At(3.5, 1.2));
  driver.Choose("Lock X");
  // X stays locked at 3.5 and is told so, while Y follows the marked point; a click would take
  // over just Y.
  driver.Move(At(2, 5));
  EXPECT_NEAR(moved.back(), 3.5, 1e-4);
  EXPECT_TRUE(Shows("Click to take over Y"));
  EXPECT_TRUE(Shows("X = 3.5 (locked)"));
  EXPECT_TRUE(Shows("Y = 5"));
}

TEST_F(DiagramTest, ACurveIsDroppedOnRecolouredAndRemovedByItsMenu) {
  ShowLine();
  // Red stands in the highest byte: 0x0A, 0x14 and 0x1E are the 10, 20 and 30 that are told again
  // after Cancel.
  diagram->GetLayerStyle(1, 1)->SetColor(0x0A141EFF);
  const auto recolour = [&](double red, double green, const char* button) {
    // The curve runs along y = 7 - x, so this spot lies on it.
    driver.RightClick(At(5.75, 1.25));
    driver.Choose("Change Colour");
    auto* balls = driver.Widget<VEXViewer>("ColorView");
    balls->GetDrawnItems();
    VEXMathPoint2Df at;
    balls->GetMain3DViewpoint()->ComputePixelFromModel(VEXMathPoint(red - .5, green - .5, .5), 250, 250,
                                                       balls->GetMMInSupportUnit(), at.x, at.y, 1);
    driver.In(balls);
    driver.Click({at.x, at.y});
    driver.In(viewer);
    EXPECT_EQ(colors.back(), (std::array{1, int(255 * red), int(255 * green), 255}));
    *button == 'O' ? driver.OK() : driver.Cancel();
  };
  recolour(1, 0, "Cancel");
  EXPECT_EQ(colors.back(), (std::array{1, 10, 20, 30}));
  recolour(0, 1, "OK");
  EXPECT_EQ(diagram->GetLayerStyle(1, 1)->GetColor(), 0x00FFFFFFu);

  driver.RightClick(At(5.75, 1.25));
  driver.Choose("Drop Cursor on Curve");
  // What is dropped is the X of the cursor, 3.5, not the 5.75 under the mouse.
  EXPECT_EQ(dropped, (std::vector{std::pair(3.5f, 1)}));
  driver.RightClick(At(5.75, 1.25));
  driver.Choose("Remove Curve");
  EXPECT_EQ(removed, std::vector{1});
  EXPECT_EQ(diagram->GetLayerNumber(1), 0);
  driver.RightClick(At(5.75, 1.25));
  EXPECT_TRUE(driver.Menu().empty());
  EXPECT_EQ(diagram->AddLayer(1), 1);
}

TEST_F(DiagramTest, AConstantCurveStaysInTheMiddle) {
  for (int time = 0; time < 2; ++time) {
    Show({0, 5, 1, 5});
    EXPECT_NEAR(Points().at(0).second, 3.5, 0.01);
  }
}

TEST_F(DiagramTest, AConstantCurveOfGreatValuesIsSeen) {
  // Both extents are zero, and near 2e9 neighbouring floats are 128 apart, so a margin of 1 would
  // be lost.
  Show({3e6, 2e9, 3e6, 2e9});
  ASSERT_EQ(Points().size(), 2u);
  EXPECT_NEAR(Points()[0].first, 3.5, 0.1);
  EXPECT_NEAR(Points()[0].second, 3.5, 0.1);
}

TEST_F(DiagramTest, AnOwnerMaySnapTheCursorThatIsDragged) {
  std::vector<int> indices;
  float x = 0;
  ShowLine();
  owner.Then([&](VEXCommand*, VEXNotification* n) {
    if (const auto* cursor = dynamic_cast<Diagram::VEXKyXMoved*>(n))
      diagram->GetIndiceRunningPoint(x = cursor->GetXValue(), 1, 1, indices.emplace_back());
  });
  driver.Drag(At(3.5, 1.2), At(1.8, 1.2), VEXNoKey, 40);
  EXPECT_EQ(indices.back(), 1);
  // The moves are 0.025 wide, less than the reach of the point. If the pull started anew from the
  // snapped X, the cursor would not get away.
  driver.Drag(At(2, 1.2), At(4.5, 1.2), VEXNoKey, 100); // away from the point in small moves
  EXPECT_EQ(indices.back(), -1);
  EXPECT_NEAR(x, 4.5, 1e-3);
}

TEST_F(DiagramTest, AnOwnerMayAddAViewerOrEndTheDiagramWhileItIsDrawn) {
  owner.Then([&](VEXCommand*, VEXNotification* n) {
    // Without the check on the count, a further report would add yet another viewer.
    if (dynamic_cast<Diagram::VEXKyXMoved*>(n) && diagram->GetViewerNumber() == 1)
      diagram->AddViewer();
  });
  diagram->Reframe();
  EXPECT_EQ(diagram->GetViewerNumber(), 2);
  // The destruction is a delayed one because the diagram is still drawing when it calls its owner.
  owner.Then([&](VEXCommand*, VEXNotification*) { diagram->RequestDelayedDestruction(); });
  diagram->Reframe();
}

TEST_F(DiagramTest, AnOwnerMayReplaceTheCurveThatIsRemoved) {
  ShowLine();
  owner.Then([&](VEXCommand*, VEXNotification* n) {
    if (dynamic_cast<Diagram::VEXKyRemoveLayer*>(n)) {
      // The new layer takes number 1, the same as the one being removed. The removal under way
      // must not take it along.
      diagram->CleanViewer(1);
      EXPECT_EQ(diagram->AddLayer(1), 1);
    }
  });
  driver.RightClick(At(5.75, 1.25));
  driver.Choose("Remove Curve");
  EXPECT_EQ(diagram->GetLayerNumber(1), 1);
}

TEST_F(DiagramTest, LogarithmsCanBeInverted) {
  VEXKy2DViewer alone(nullptr, 1);
  alone.GetViewerStyle()->SetLog(VEXKy2DViewerStyle::Logarithmic);
  alone.GetViewerStyle()->SetInv(VEXKy2DViewerStyle::Inverse);
  // The shown value is 1 / log10(y + 1): 9 gives 1 / 1, 99999 gives 1 / 5.
  float xy[] = {0, 9, 1, 99999};
  alone.AddData(xy, 2, alone.AddLayer());
  alone.Update();
  float* shown = nullptr;
  alone.GetLayer(1)->GetPoints(shown);
  EXPECT_NEAR(shown[1], 1, 1e-5);
  EXPECT_NEAR(shown[3], 0.2, 1e-5);
}

TEST(DiagramRange, EndsWhereTheOtherOneEnds) {
  for (const float end : {0.1f, 0.7f, 3.3f, 111.213f})
    for (const float to : {0.3f, 1.9f, 97.4606f})
      EXPECT_EQ(VEXKyMapRange(end, -1.7f, end, 0.01f, to, 0), to); // else the cursor there would lie outside
}

TEST_F(DiagramTest, OptionsCountOnceHoweverOftenTheDiagramIsWorkedOut) {
  Show({0, 1, 3, 2, 7, 8});
  driver.Push("I");
  int marked[] = {1};
  // Inverting twice would bring back 1, 2 and 8, so the ratio shows whether a second pass starts
  // from the curve or from its inverse.
  for (int time = 0; time < 2; ++time) {
    diagram->AddParticularData(marked, 1, 1, 1);
    diagram->Reframe();
    diagram->DrawAndReframe(1);
    const auto points = Points();
    // Of 1, 1/2 and 1/8, the middle one lies at 3/7 of the height.
    EXPECT_NEAR((points.at(1).second - points.at(2).second) / (points.at(0).second - points.at(2).second), 3. / 7,
                1e-3);
  }
  EXPECT_EQ(driver.Widget<VEXDlgCheckButton>("L")->GetSensitivity(), VEXDlgDisable);
  driver.Push("I");
  EXPECT_EQ(driver.Widget<VEXDlgCheckButton>("L")->GetSensitivity(), VEXDlgEnable);
  const auto points = Points();
  EXPECT_NEAR((points.at(1).second - points.at(0).second) / (points.at(2).second - points.at(0).second), 1. / 7, 1e-3);
}

TEST_F(DiagramTest, ItsOptionsStandAboveTheCurvesWithTheirNames) {
  EXPECT_STREQ(driver.Widget("L")->GetTitle().ConvertToChar(), "Logarithmic Y");
  EXPECT_STREQ(driver.Widget("R")->GetTitle().ConvertToChar(), "Reframe");
  int width, height, viewerWidth, viewerHeight;
  driver.Widget("gframe")->GetSize(width, height);
  diagram->GetDialogFrame()->GetSize(viewerWidth, viewerHeight);
  EXPECT_GT(height, viewerHeight + 20);
}

TEST_F(DiagramTest, NoTextCrossesTheSidesOfTheFrame) {
  Show({0, 0, 7, 7});
  for (const float factor : {1.f, 1.2345e-4f}) { // short and long numbers
    Show({0, 0, 7, 7 * factor});
    EXPECT_EQ(Points().size(), 2u);
    const double left = At(0, 0).pixel.x, right = At(7, 0).pixel.x, top = At(0, 7).pixel.y, bottom = At(0, 0).pixel.y;
    for (const VEXDrawnItem& item : viewer->GetDrawnItems()) {
      // pixels[1] is the upper left corner of a text and pixels[2] the lower right one; a pixel of
      // overlap is allowed.
      if (item.kind != VEXDrawnItem::Writing || item.pixels[1].y > bottom - 1 || item.pixels[2].y < top + 1)
        continue; // above or below
      for (const double side : {left, right})
        EXPECT_FALSE(item.pixels[1].x < side - 1 && item.pixels[2].x > side + 1) << item.text.ConvertToChar();
    }
  }
}

TEST_F(DiagramTest, CurvesAreLaidOverEachOther) {
  diagram->AddLayer(1);
  Show({2, 0, 4, 10}, 2);
  Show({0, 0, 8, 20});
  // With both options on, 2 to 4 and 0 to 8 fill the same width, 0 to 10 and 0 to 20 the same
  // height, so the points of the two layers coincide.
  driver.Push("X");
  driver.Push("Y");
  const auto points = Points();
  ASSERT_EQ(points.size(), 4u);
  for (int i : {0, 1}) {
    EXPECT_NEAR(points[i].first, points[i + 2].first, 1e-3);
    EXPECT_NEAR(points[i].second, points[i + 2].second, 1e-3);
  }
}

TEST_F(DiagramTest, TheRunningPointIsTheNearOne) {
  // Among 0, 3 and 6 a point is near at a distance of 1 but not at 1.5, half way; beyond the ends
  // the outermost point counts. Of points with the same X the first is given: 1.2 among 0, 1, 1, 2
  // yields 1.
  const struct {
    std::vector<float> x;
    float at;
    int index;
  } cases[] = {{{0, 3, 6}, 1.5f, -1}, {{0, 3, 6}, 2, 1},          {{0, 3, 6}, 4, 1},       {{0, 3, 6}, -50, 0},
               {{0, 3, 6}, 50, 2},    {{0, 1, 1, 2, 3}, 2.1f, 3}, {{0, 1, 1, 2}, 1.2f, 1}, {{4, 4, 4}, 9, 0},
               {{4}, -9, 0},          {{0, 1, 2, 0, 1, 2}, 2, 2}};
  for (const auto& [x, at, wanted] : cases) {
    std::vector<float> points;
    for (const float one : x)
      points.insert(points.end(), {one, one});
    Show(points);
    int index = -2;
    diagram->GetIndiceRunningPoint(at, 1, 1, index);
    EXPECT_EQ(index, wanted) << at << " among " << x.size();
  }
  // Neither layer 2 nor viewer 2 exists, and the index is left as it was.
  int untouched = 7;
  diagram->GetIndiceRunningPoint(1, 1, 2, untouched);
  diagram->GetIndiceRunningPoint(1, 2, 1, untouched);
  EXPECT_EQ(untouched, 7);
}

TEST_F(DiagramTest, BetweenThePointsTheCursorCanNotBeDropped) {
  ShowLine();
  int index;
  // 4.5 lies half way between 2 and 7, so no point is near and the third item of the menu is
  // disabled. 2.5 is near to 2 and takes the cursor there.
  diagram->GetIndiceRunningPoint(4.5f, 1, 1, index);
  driver.RightClick(At(3.5, 1.2));
  EXPECT_EQ(driver.Menu().at(2)->GetSensitivity(), VEXDlgDisable);
  driver.LeaveMenu();
  diagram->GetIndiceRunningPoint(2.5f, 1, 1, index);
  driver.RightClick(At(2, 1.2));
  EXPECT_EQ(driver.Menu().at(2)->GetSensitivity(), VEXDlgEnable);
}

TEST_F(DiagramTest, ClosingTheWindowEndsTheDiagram) {
  // Holds on to the diagram, so that it can still be asked after its window is closed.
  const VEXVar<VEXCommand> kept(diagram);
  ShowLine();
  driver.Move(At(2, 5));
  driver.Close();
  EXPECT_TRUE(hasEnded && diagram->IsEnding());
}

TEST_F(DiagramTest, AnOwnerMayKeepTheDiagramWhoseWindowIsClosed) {
  auto* kept = new Diagram(nullptr, &owner, "Kept", VEXKyDlgDiagramPanel::KeptWhenClosed);
  driver.Close();
  EXPECT_FALSE(hasEnded);
  kept->SetVisibility(1);
  EXPECT_TRUE(kept->GetDialogFrame()->IsOnScreen());
  // Closing did not end this diagram, so the test has to.
  kept->RequestDelayedDestruction();
}

} // namespace
