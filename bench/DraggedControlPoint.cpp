/*
 * Drags control points with a simulated mouse and times each move until the picture is drawn. A
 * desk joins the driver, the listening command and the editor of the points: a mouse move changes
 * the points, the editor notifies the command, and the command writes the changed grids into the
 * features. Sheets must be added before the desk is opened, and it must be open before a drag is
 * run. One move is checked against the stored features before the timing starts.
 */
#include "HoledFace.h"
#include "Measure.h"
#include "VEXDlgDialog.h"
#include "VEXKernelBridge.h"
#include "VEXKyCPNetData.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKySetOfCPs.h"
#include "VEXSettingRepository.h"
#include "VEXWitness.h"
#include "WavySurface.h"

namespace {

// 100 control points have 99 gaps of 10 between them, which makes 990. A sheet placed this far
// along has its first line on the last line of its neighbour.
constexpr double side = 10 * (ControlPointsAlong - 1); // of a sheet

/// A person at a command that writes each step of a drag into its features. The sheets are seen from above.
struct Desk {
  // The setting is written before Open makes the editor. The handler keeps a pointer to this desk,
  // so a desk has to stay where it was made.
  Desk() {
    constexpr int plane = 3;
    VEXSettingRepository::GetRepository("VEXKyCPComponent")->WriteSetting("Support", &plane);
    command.Then([this](VEXCommand*, VEXNotification* event) {
      if (event == points->GetModifyNotification())
        Write();
    });
  }
  // The wavy grid gives just the size, as all its points are replaced. The height depends on the
  // absolute x, so neighbours meet without a step: the last line of the sheet at x = 0 and the
  // first line of the one at x = 990 both have height 20 sin(9.9).
  static VEXMathGridOfPoints Sheet(double x, double y) {
    VEXMathGridOfPoints grid = WavyGrid();
    for (int i = 0; i < ControlPointsAlong; ++i)
      for (int j = 0; j < ControlPointsAlong; ++j)
        grid(i, j) = {x + 10 * i, y + 10 * j, 20 * std::sin(0.1 * (x / 10 + i))};
    return grid;
  }
  void Add(double x, double y) { features.Append(hand.AddSurface(Sheet(x, y), 3, 3)); }
  void AddTrimmed() {
    const VEXNurbsSurface* surface =
        hand.Factory()->CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, Sheet(0, 0), nullptr);
    features.Append(hand.Add(VEXBodyOf(hand.Factory(), HoledFace(VEXKernelSurface(surface)))));
  }
  // The filter is written before the editor is made, and linking is switched on after the editor
  // has its features. The view looks straight down, so mouse offsets in x and y lie in the plane
  // of the picture.
  void Open(bool linked) {
    panel = new VEXDlgDialog(nullptr, "Panel");
    panel->SetVisibility(VEXDlgShow);
    const int lines = linked;
    VEXSettingRepository::GetRepository("VEXKyCPComponent")->WriteSetting("ManipulationFilter", &lines);
    points = new VEXKySetOfCPs(&command, panel, 0, 0, 1, 0, 0, 0);
    points->SetSelection(features);
    // Features are counted from 1 and this vector from 0, so feature k has its data at k - 1.
    // Write relies on that.
    for (int i = 1; i <= features.Size(); ++i)
      data.push_back(std::make_unique<VEXKyCPNetData>(features[i]));
    if (linked)
      hand.Push("GlobalButton");
    hand.Look({0, 0, -1}, {0, 1, 0});
    hand.Scale(2.5);
  }
  // Runs within a mouse move, at the editor's notification. It notes how many features changed and
  // gives each its new grid together with its own u and v data.
  void Write() {
    VEXRawCollint positions;
    points->GetModifiedFeatures(positions);
    written = positions.Size();
    for (const int position : positions) {
      VEXISpecObject_var feature;
      VEXMathGridOfPoints grid;
      points->GetFeatureModifications(position, feature, grid);
      const VEXKyCPNetData& own = *data[position - 1];
      VEXKyCPServices::ModifyGeometry(feature, grid, own.u.get(), own.v.get(), 0, nullptr, 1, 1);
    }
  }
  // Presses at the given point and leaves the button down through checks and timing. Later moves
  // vary the offset between 15 and 33 in x and between 10 and 22 in y, so successive moves have
  // something to change.
  void Run(benchmark::State& state, const char* path, Limit limit, const VEXMathPoint& from, int sheets) {
    hand.Centre(from);
    hand.Move(from);
    hand.Down();
    const auto move = [&](int i) {
      hand.Move(from + VEXMathVector(15 + i % 7 * 3, 10 + i % 5 * 3, 0));
      VEXVizViewer::DrawMarked();
    };
    // The first offset is exactly (15, 10), which the check of the farthest point below needs.
    move(0);
    Demand(written == sheets, "other sheets have moved");
    // The grid on show in the editor and the grid stored in the first feature must agree. The
    // farthest of its points must have gone hypot(15, 10), about 18.03, from the original sheet,
    // which is why the first sheet added has to stand at (0, 0).
    VEXMathGridOfPoints shown, stored;
    points->GetModificationData(features[1], shown);
    VEXKyCPServices::DecodeSpecGrid(features[1], stored, 1, 0);
    double farthest = 0;
    for (int i = 0; i < ControlPointsAlong; ++i)
      for (int j = 0; j < ControlPointsAlong; ++j) {
        Demand(shown(i, j).DistanceTo(stored(i, j)) < 1e-6, "the feature has other control points");
        farthest = std::max(farthest, shown(i, j).DistanceTo(Sheet(0, 0)(i, j)));
      }
    Demand(std::abs(farthest - std::hypot(15, 10)) < 0.01, "the point has not followed");
    Measure(state, path, limit, move);
    hand.Up();
  }

  // The driver comes first among the members so that it is destroyed last, after the command and
  // the feature references.
  VEXDriver hand;
  VEXWitness command;
  VEXDlgDialog* panel = nullptr;
  VEXKySetOfCPs* points = nullptr;
  VEXListValVEXISpecObject_var features;
  std::vector<std::unique_ptr<VEXKyCPNetData>> data;
  int written = 0;
};

// Control point (40, 40), which lies at x = 400 and y = 400, well away from the borders.
const VEXMathPoint inside = Desk::Sheet(0, 0)(40, 40);

void FreeSheet(benchmark::State& state) {
  Desk desk;
  desk.Add(0, 0);
  desk.Open(false);
  desk.Run(state, "a control point is dragged, from the mouse to the picture", Milliseconds(8), inside, 1);
}
VEX_BENCHMARK(FreeSheet);

void TrimmedSheet(benchmark::State& state) {
  Desk desk;
  desk.AddTrimmed();
  desk.Open(false);
  desk.Run(state, "the same of a trimmed sheet", Milliseconds(16), inside, 1);
}
VEX_BENCHMARK(TrimmedSheet);

void AmongManyFeatures(benchmark::State& state) {
  Desk desk;
  // The curves stand in rows of 40, 25 apart, about 200 below the sheet, so they fill the document
  // without lying in the sheet.
  for (int i = 0; i < 2000; ++i) {
    const double x = 25.0 * (i % 40), y = 25.0 * (i / 40);
    desk.hand.AddCurve({{x, y, -200}, {x + 5, y + 10, -190}, {x + 20, y, -200}});
  }
  desk.Add(0, 0);
  desk.Open(false);
  desk.Run(state, "the same among 2,000 other features", Milliseconds(16), inside, 1);
}
VEX_BENCHMARK(AmongManyFeatures);

void TwoLinkedSheets(benchmark::State& state) {
  Desk desk;
  desk.Add(0, 0);
  desk.Add(side, 0);
  desk.Open(true);
  // The drag starts at y = 404, between points 40 and 41 of the common line, so that the line is
  // grasped and not a point.
  const VEXMathGridOfPoints sheet = Desk::Sheet(0, 0);
  desk.Run(state, "the common line of two linked sheets", Milliseconds(16),
           sheet(99, 40) + (sheet(99, 41) - sheet(99, 40)) * 0.4, 2);
}
VEX_BENCHMARK(TwoLinkedSheets);

void FourLinkedSheets(benchmark::State& state) {
  Desk desk;
  // The sheet at (0, 0) is added first, as Run compares the first feature with that place. The
  // line grasped belongs to two of the sheets, yet all four must be written.
  for (const double x : {0., side})
    for (const double y : {0., side})
      desk.Add(x, y);
  desk.Open(true);
  const VEXMathGridOfPoints sheet = Desk::Sheet(0, 0);
  desk.Run(state, "the common lines of four linked sheets", Milliseconds(16),
           sheet(99, 40) + (sheet(99, 41) - sheet(99, 40)) * 0.4, 4);
}
VEX_BENCHMARK(FourLinkedSheets);

} // namespace
