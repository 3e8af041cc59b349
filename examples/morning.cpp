// A whole morning at the application: a part is opened, a sheet cut, a gap blended, control points dragged under a comb
// and a map of colours while the blend follows, all of it undone. At the next start the panel is as it was left.

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <optional>

#include "ControlPointWriter.h"
#include "CurvatureColours.h"
#include "CurvatureComb.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXFrmDialog.h"
#include "VEXHybProject.h"
#include "VEXIDescendants.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXKyBlendOper.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalBreakOper.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyIconBox.h"
#include "VEXKyTopologyServices.h"
#include "VEXWitness.h"

namespace {

constexpr int Rows = 5, Columns = 5;

// The exception ends in the handler of main, which prints the text and returns 1. On the way out
// the drivers and operators are destroyed.
void Expect(bool holds, const char* what) {
  if (!holds)
    throw std::runtime_error(what);
}

// A sheet of 100 by 100 that starts at a given x, with waves of at most 9 about its height. Drag
// calls it again with the same numbers to learn where a control point stands.
VEXMathGridOfPoints MakePoles(double from, double height) {
  VEXMathGridOfPoints poles(Rows, Columns);
  for (int i = 0; i < Rows; ++i)
    for (int j = 0; j < Columns; ++j)
      poles.SetPoint(i, j, {from + 25 * i, 25.0 * j, height + 9 * std::sin(i * 0.9 + j * 0.5)});
  return poles;
}

/// A kernel file with one curve: two ends and the edge between them.
void WriteCurve(const std::string& file) {
  // The curve runs from y = -10 to y = 110 at height 30. It passes both edges of the left sheet,
  // which covers y from 0 to 100, and so can cut it in two. The stream is a temporary, so the file
  // is closed before anybody opens it.
  std::ofstream(file) << R"(
CASCADE Topology V3, (c) Open Cascade
Locations 0
Curve2ds 0
Curves 1
7 0 0  3 4 2  -70 -10 30  -15 30 30  -80 70 30  -35 110 30  0 4 1 4
Polygon3D 0
PolygonOnTriangulations 0
Surfaces 0
Triangulations 0

TShapes 3
Ve
1e-07
-70 -10 30
0 0

0101101
*
Ve
1e-07
-35 110 30
0 0

0101101
*
Ed
 1e-07 1 1 0
1  1 0 0 1
0

0101000
+3 0 -2 0 *

+1 0
)";
}

/// The command in whose panel the control points of a feature are edited.
class EditingCommand : public VEXWitness {
public:
  // The order matters: the points need the panel they stand in, and the writer needs the points.
  // Listening starts before the selection is set, so that nothing it sends is missed, and the
  // panel is shown last.
  explicit EditingCommand(const VEXISpecObject_var& feature) {
    _panel = new VEXFrmDialog(nullptr, "ControlPoints", VEXDlgDiaOK | VEXDlgDiaCancel);
    _panel->SetFather(this);
    _panel->SetTitle("Control Points");
    _points = new VEXKySetOfCPs(this, _panel, 1, 1, 1, 0, 0, 0);
    _writer.emplace(*_points);
    Then([this](VEXCommand*, VEXNotification* event) { _writer->Hear(event); });
    VEXListValVEXISpecObject_var features;
    features.Append(feature);
    _points->SetSelection(features);
    _panel->SetVisibility(VEXDlgShow);
  }
  /// The panel closes, and its choices are kept for the next time.
  void End() {
    // The settings are saved while the points still exist. Both objects are only asked to go, the
    // points before the panel they stand in.
    const VEXEventScope act;
    _points->SaveSettings();
    _points->RequestDelayedDestruction();
    _panel->RequestDelayedDestruction();
  }

private:
  VEXFrmDialog* _panel;
  VEXKySetOfCPs* _points;
  // Optional because it needs the points, which are only created in the constructor's body.
  std::optional<ControlPointWriter> _writer;
};

/// The border with its middle nearest to a place, and how near it is.
std::pair<double, VEXEdge*> FindBorder(const VEXISpecObject_var& feature, const VEXMathPoint& place) {
  VEXListPtrVEXCell edges;
  FindBodyInSpec(feature)->GetAllCells(edges, 1);
  // Infinity lets the first edge win; without edges the answer is infinity and null.
  std::pair<double, VEXEdge*> nearest{HUGE_VAL, nullptr};
  for (VEXCell* edge : edges) {
    VEXMathPoint middle;
    edge->GetCentre(middle);
    // Pairs compare by distance first, so the smaller pair is the nearer border. Cut compares two
    // answers in the same way.
    nearest = std::min(nearest, {middle.DistanceTo(place), static_cast<VEXEdge*>(edge)});
  }
  return nearest;
}

// Gives the part's container under the interface that the caller names.
template <class Interface> VEXVar<Interface> Factory(VEXDriver& driver) {
  return VEXVar<Interface>(driver.Document()->GetPartContainer());
}

/// Each feature of the part with its control points.
using Part = std::vector<std::pair<VEXISpecObject_var, std::vector<VEXMathPoint>>>;

// Copies the coordinates out, so that a later reading can be compared with this one by ==. The
// comparison is exact and covers the features, their order and each point.
Part ReadPart(VEXDriver& driver) {
  const VEXIDescendants_var features(driver.Document()->GetPart());
  Part part;
  for (int i = 1; i <= features->GetNumberOfChildren(); ++i) {
    const VEXMathGridOfPoints grid = ControlPointWriter::Read(features->GetChild(i));
    // The reference is used only within this pass, as the next emplace_back may move the elements.
    auto& points = part.emplace_back(features->GetChild(i), std::vector<VEXMathPoint>()).second;
    for (int row = 0; row < grid.GetNbRows(); ++row)
      for (int column = 0; column < grid.GetNbColumns(); ++column)
        points.push_back(grid(row, column));
  }
  return part;
}

struct Sheets {
  VEXISpecObject_var line, left, right;
};

Sheets Open(VEXDriver& driver, const std::string& file) {
  // Braces are evaluated from left to right, so the line comes first in the part, then the left
  // sheet, then the right. They cover x from -100 to 0 and from 50 to 150, which leaves a gap of
  // 50 to blend.
  const Sheets part{driver.Open(file).at(0), driver.AddSurface(MakePoles(-100, 0), 3, 3),
                    driver.AddSurface(MakePoles(50, 25), 3, 3)};
  driver.Look({-0.25, 0.65, -0.7}, {0, 0, 1});
  return part;
}

/// Along the line, as it lies on the left sheet; answers the piece at the gap.
VEXISpecObject_var Cut(VEXDriver& driver, const Sheets& part) {
  const VEXEventScope act;
  // A transaction of its own makes the cut one step to undo.
  VEXDiaNoEngine::NewTransaction();
  const VEXMathDirection down(0, 0, -1);
  // The line hangs at height 30 above the left sheet, whose waves reach 9 at most, so it is
  // projected straight down.
  const std::unique_ptr<VEXHybProject> projection(
      VEXCreateTopProject(driver.Factory(), nullptr, FindBodyInSpec(part.line), FindBodyInSpec(part.left), &down));
  projection->Run();
  VEXListPtrVEXBody sheets, wires, pieces;
  sheets.Append(FindBodyInSpec(part.left));
  wires.Append(projection->GetResult());
  // Journal and data are declared before the operator that uses them, so they outlive it.
  VEXHDKJournalList journal;
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration), &journal);
  const std::unique_ptr<VEXKyGlobalBreakOper> breaking(VEXCreateTopKyGlobalBreakOp(driver.Factory(), &data));
  breaking->SetElementsToBreak(sheets);
  breaking->SetCuttingElements(wires);
  breaking->Run();
  breaking->GetResult(1, pieces);
  Expect(pieces.Size() == 2, "The line does not cut the sheet in two.");

  const auto datums = Factory<VEXIKyDatumFactory>(driver);
  // Both pieces become features before the sheet and the line are deleted. After that only the
  // right sheet of the struct may be used.
  const VEXISpecObject_var first = datums->CreateDatum("Piece", pieces[1]),
                           second = datums->CreateDatum("Piece", pieces[2]);
  datums->Delete(part.left);
  datums->Delete(part.line);
  // The middle of the left sheet's border at the gap. The piece that kept this border has the
  // smaller distance.
  const VEXMathPoint gap(0, 50, 0);
  return FindBorder(first, gap) < FindBorder(second, gap) ? first : second;
}

/// Between two sheets. It is matched to both, so it follows them.
VEXISpecObject_var Blend(VEXDriver& driver, const VEXISpecObject_var& left, const VEXISpecObject_var& right) {
  const VEXEventScope act;
  VEXDiaNoEngine::NewTransaction();
  const VEXISpecObject_var sheets[] = {left, right};
  // The middles of the facing borders: the left sheet ends at x = 0, the right one starts at x =
  // 50, 25 higher.
  const VEXMathPoint places[] = {{0, 50, 0}, {50, 50, 25}};
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  VEXKyBlendOper blend(driver.Factory(), &data);
  VEXListPtrVEXBody borders, supports;
  for (const int i : {0, 1}) {
    VEXBody* sheet = FindBodyInSpec(sheets[i]);
    VEXEdge* made = nullptr;
    // The blend takes its borders as bodies, so a wire of its own is made from each sheet's edge,
    // with the sheet as support.
    VEXCurve* border = GetRefCurve(FindBorder(sheets[i], places[i]).second, GetSurfaceFromBody(sheet));
    borders.Append(CreateEdgeFromCurve(driver.Factory(), border, made));
    supports.Append(sheet);
  }
  blend.UpdateSupport(borders, supports);
  blend.SetBlendType(1);
  Expect(blend.Compute() == 0 && blend.GetResult(), "The gap is not blended.");

  const VEXISpecObject_var made = Factory<VEXIKyDatumFactory>(driver)->CreateDatum("Blend", blend.GetResult());
  const auto elements = Factory<VEXIKyFeaturesFactory>(driver);
  constexpr int tangent = 3;
  // One constraint for each side ties the blend's border to the sheet's. The same place finds both
  // edges, as the blend starts where the sheet ends. The blend must already be a feature here.
  for (const int i : {0, 1})
    ApplyNetwork(VEXIKyCstMatch_var(Factory<VEXIKyCstFactory>(driver)->CreateMatch(
        elements->CreateBRepFeature(FindBorder(made, places[i]).second, made),
        elements->CreateBRepFeature(FindBorder(sheets[i], places[i]).second, sheets[i]), tangent)));
  return made;
}

/// Orders and continuities are written at the control points no more.
void HideTags() {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetOrderShowMode(0, 1);
  settings->SetContinuityShowMode(0, 1);
  settings->Save();
}

/// The left border of a sheet is drawn up, under a comb and in the colours of its curvature.
void Drag(VEXDriver& driver, const VEXISpecObject_var& sheet, const std::string& picture) {
  HideTags();
  EditingCommand command(sheet);
  // The law pressed last is the one that End saves and StartAgain looks for.
  for (const char* button : {"SelectAllButton", "FilterMeshButton", "LinkButton", "CrossConcavLawButton"})
    driver.Push(button);
  CurvatureColours colours(driver.View());
  colours.Colour(sheet);
  VEXKyCurvatureAnalysis* comb = ShowComb(FindBorder(sheet, {100, 0, 25}).second, driver.Editor());
  // Row 0, column 2 is the middle of the left border: (50, 50) at a height of 25 + 9 * sin(1),
  // about 32.6.
  const VEXMathPoint taken = MakePoles(50, 25)(0, 2);
  driver.Move(taken);
  driver.Down();
  // Each way is measured from where the point was taken, so the last move leaves it 30 higher, not
  // 60.
  for (const int way : {10, 20, 30}) {
    colours.Update();
    driver.Move(taken + VEXMathVector(0, 0, way));
    comb->RefreshAnalysis(1);
  }
  driver.View()->Draw();
  colours.WriteExtremes();
  // Saved before the button is released and before the colours and the comb are ended, so the
  // picture still shows them.
  driver.Save(picture);
  driver.Up();
  colours.End();
  comb->RequestDelayedDestruction();
  command.End();
}

/// Of the border between the right sheet and its blend.
VEXMathPoint MiddleAt(const VEXISpecObject_var& feature) {
  VEXMathPoint middle;
  // Other borders of the sheet and the blend have their middles 50 or more away in plan, so the
  // same border is found before and after the drag.
  FindBorder(feature, {50, 50, 40}).second->GetCentre(middle);
  return middle;
}

void Work(const std::string& pictures) {
  VEXDriver driver(1000, 640);
  const Sheets part = Open(driver, pictures + "line.brep");
  // Read before the cut, as the state that undoing must bring back.
  const Part atStart = ReadPart(driver);
  driver.Save(pictures + "1_opened.svg");
  const VEXISpecObject_var piece = Cut(driver, part);
  driver.Save(pictures + "2_cut.svg");
  const VEXISpecObject_var blend = Blend(driver, piece, part.right);
  driver.Save(pictures + "3_blended.svg");
  const VEXMathPoint before = MiddleAt(part.right);
  Drag(driver, part.right, pictures + "4_dragged.svg");
  const VEXMathPoint after = MiddleAt(part.right);
  // The sheet's border must have risen by more than 10, and the blend's border must lie within
  // 0.01 of it.
  Expect(after.z > before.z + 10 && MiddleAt(blend).DistanceTo(after) < 0.01, "The blend does not follow.");
  // Three steps: the drag, the blend and the cut.
  driver.Undo(3);
  Expect(ReadPart(driver) == atStart, "The part is not as it was at the start.");
  driver.Save(pictures + "5_undone.svg");
}

// Work has returned and its driver is gone, so the law can only come from the saved settings.
void StartAgain(const std::string& pictures) {
  VEXDriver driver(1000, 640);
  const Sheets part = Open(driver, pictures + "line.brep");
  EditingCommand command(part.right);
  // Starts at -1, so a box that answers nothing does not pass the check.
  short law = -1;
  driver.Widget<VEXKyIconBox>("CrossDiffusionFrame")->GetSelectedButton(law);
  driver.Save(pictures + "6_next_start.svg");
  constexpr short concave = 2;
  Expect(law == concave, "The panel has forgotten its law.");
}

} // namespace

int main(int argc, char** argv) try {
  const std::string pictures = (argc > 1 ? argv[1] : ".") + std::string("/morning_"), settings = pictures + "settings";
  // Old settings are removed and the path is set before the first driver exists, so the first
  // start finds no earlier choices, and the second finds those of the first.
  std::filesystem::remove_all(settings);
  setenv("VEXSettingPath", settings.c_str(), 1);
  WriteCurve(pictures + "line.brep");
  Work(pictures);
  StartAgain(pictures);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
