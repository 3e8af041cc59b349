// How a surface bends along three lines: a diagram of their curvature, whose cursor leads a point over each line, and a
// colour scale that colours them by it. Before and after a hand has dragged the cursors of both.

#include <array>
#include <string>

#include "VEXDlgLabel.h"
#include "VEXDriver.h"
#include "VEXFrmDialog.h"
#include "VEXKy3DPointRep.h"
#include "VEXKyColorRamp.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXKyDlgSpinner.h"
#include "VEXLocalAnalysis.h"
#include "VEXPalette.h"
#include "VEXWitness.h"
#include "WavySheet.h"

namespace {

// Both ends count, so there are 60 steps, which the diagram sets 2 apart along Length.
constexpr int Samples = 61;
constexpr double Length = 120, Steepest = 0.025; // millimetres, and one over them

/// A line over the surface in direction of X: its points, and how it bends there.
struct Line {
  Line(VEXSurface* surface, double v) {
    for (int i = 0; i < Samples; ++i) {
      // The 1.0 keeps this from being an integer division: i = 30 gives 0.5.
      const VEXSurParam at = surface->CreateParam(i / (Samples - 1.0), v);
      points.push_back(surface->EvalPoint(at));
      // Measured along u, the way the line runs.
      bends.push_back(VEXLocalAnalysis2D(surface, at).GetNormalCurvature(1, 0));
    }
  }
  // Runs parallel to bends: the same index means the same sample.
  std::vector<VEXMathPoint> points;
  std::vector<double> bends;
};

// Ties the panel, the diagram and the points in the view together. Both controls report to _hand,
// which passes their events to Hear: a moved cursor shifts the followers, and a changed scale
// colours the marks anew.
class Scene {
public:
  explicit Scene(VEXDriver& driver) : _driver(driver) {
    VEXNurbsSurface* surface = MakeSurface(driver.Factory());
    driver.Add(surface);
    driver.Look({-0.35, 0.6, -0.7}, {0, 0, 1});
    // Panel and diagram come before the lines, because AddCurve draws into the diagram, and Follow
    // and Colour use the spinner and the scale.
    MakePanel();
    MakeDiagram();
    const unsigned colours[] = {0xC62828FF, 0x2E7D32FF, 0x1565C0FF};
    for (int i = 0; i < 3; ++i) {
      _lines.emplace_back(surface, 0.2 + 0.3 * i);
      AddCurve(_lines.back(), colours[i]);
      for (const VEXMathPoint& point : _lines.back().points)
        _marks.push_back(Mark(point, VEXSymbolFullCircle));
      _followers[i] = Mark(_lines.back().points.front(), VEXSymbolSquare);
    }
    // The handler holds on to this, so the scene must stay where it is in memory.
    _hand.Then([this](VEXCommand*, VEXNotification* event) { Hear(event); });
    _diagram->Reframe();
    _diagram->SetCursorPosition(30.f, 1);
    // Called once by hand, so that spinner, followers and marks agree with the controls from the
    // start.
    Follow(30);
    Colour();
  }
  ~Scene() {
    for (VEXKy3DPointRep* mark : _marks)
      mark->Destroy();
    for (VEXKy3DPointRep* follower : _followers)
      follower->Destroy();
  }

  // Counts on the viewer being the first child; a child of another type gives null.
  VEXViewer* GetScaleView() const { return dynamic_cast<VEXViewer*>(_scale->GetChildren().front()); }
  VEXViewer* GetDiagramView() const {
    return dynamic_cast<VEXViewer*>(_diagram->GetDialogFrame()->GetChildren().front());
  }

private:
  void MakePanel() {
    auto* panel = new VEXFrmDialog(nullptr, "Curvature", VEXDlgDiaOK | VEXDlgDiaCancel);
    panel->SetFather(&_hand);
    panel->SetTitle("Curvature");
    auto* row = new VEXDlgFrame(panel, "Place", 0x80000);
    row->SetDefaultOrientation(VEXDialog::Horizontal);
    (new VEXDlgLabel(row, "Label"))->SetTitle("Cursor at");
    _place = new VEXKyDlgSpinner(row, "At", 0, LengthUnit);
    _place->SetMinMaxStep(0, Length, 1);
    _scale = new VEXKyColorRamp(-Steepest, Steepest, 0, panel, "Scale", 0, 1, VEXKyNumberValues);
    _scale->SetMinMaxValues(-Steepest, Steepest, 0);
    panel->SetVisibility(VEXDlgShow);
  }
  void MakeDiagram() {
    _diagram = new VEXKyDlgCurveDiagram(nullptr, &_hand, "Curvature along the Lines", 31);
    _diagram->SetDefaultStrech(1); // as high as wide, whatever the values
    _diagram->AddViewer("Curvature");
  }
  void AddCurve(const Line& line, unsigned colour) {
    // Place and curvature take turns: sample 3 starts at index 6, with the place 6.
    std::vector<float> data;
    for (int i = 0; i < Samples; ++i)
      for (const double value : {i * Length / (Samples - 1), line.bends[static_cast<std::size_t>(i)]})
        data.push_back(static_cast<float>(value));
    // Style and data below must both name this layer, or the colour would go to another curve.
    const int layer = _diagram->AddLayer(1);
    VEXKy2DLayerStyle* style = _diagram->GetLayerStyle(1, layer);
    style->SetPlotType(VEXKy2DLayerStyle::Line);
    style->SetColor(colour);
    _diagram->AddData(data.data(), Samples, 1, layer);
  }
  VEXKy3DPointRep* Mark(const VEXMathPoint& point, VEXSymbolType symbol) {
    auto* mark = new VEXKy3DPointRep(point, symbol, 0);
    _driver.View()->AddRep(mark, 1);
    return mark;
  }

  // Other events are ignored.
  void Hear(VEXNotification* event) {
    if (const auto* cursor = dynamic_cast<VEXKyDlgCurveDiagram::VEXKyXMoved*>(event))
      Follow(cursor->GetXValue());
    else if (event->IsAKindOf(VEXKyCRModifNotif::ClassName()))
      Colour();
  }
  void Follow(double x) {
    _place->SetValue(x);
    // Rounded to the nearest sample below: 31.5 gives 15.75 and so sample 16. The clamp keeps the
    // index in range, so that 130 ends at sample 60.
    const double at = std::clamp(x / Length, 0., 1.) * (Samples - 1);
    for (std::size_t i = 0; i < _lines.size(); ++i)
      _followers[i]->Modify(_lines[i].points[static_cast<std::size_t>(at + 0.5)], VEXSymbolSquare, 0);
    _driver.View()->Draw();
  }
  void Colour() {
    // Runs on across the lines in the order the constructor made the marks: the second line starts
    // at 61.
    std::size_t mark = 0;
    for (const Line& line : _lines)
      for (const double bend : line.bends) {
        unsigned red, green, blue;
        _scale->GetColor(bend, red, green, blue);
        _marks[mark]->SetColorRGBA(red, green, blue, 255);
        // The index moves on in this second call, so that both reach the same mark.
        _marks[mark++]->SetColor(VEXPalette::ByParts);
      }
    _driver.View()->Draw();
  }

  // Borrowed: it has to outlive the scene, which main ensures by declaring it first.
  VEXDriver& _driver;
  VEXWitness _hand;
  VEXKyDlgSpinner* _place;
  VEXKyColorRamp* _scale;
  VEXKyDlgCurveDiagram* _diagram;
  std::vector<Line> _lines;
  std::vector<VEXKy3DPointRep*> _marks;
  // One for each line, so its size must match the loop in the constructor.
  std::array<VEXKy3DPointRep*, 3> _followers;
};

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(800, 600);
  Scene scene(driver);
  driver.Save(folder + "/curvature_panels.svg");
  // Sends the drag that follows to this view, whose own positions it uses. They have to be found
  // anew if the layout of the diagram changes.
  driver.In(scene.GetDiagramView());
  driver.Drag({153, 430}, {360, 430}); // the line of its cursor
  driver.In(scene.GetScaleView());
  driver.Drag({210, 53}, {260, 53}); // the middle cursor
  driver.Save(folder + "/curvature_panels_dragged.svg");
}
