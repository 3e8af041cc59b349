// A command of one's own that takes edges of a body. It starts from its header, as menus and toolbars do: two edges of
// a solid are picked, a height is typed, and the strap between them is shown before it exists. Each of these is a step
// back; after OK one step takes back all of it. The next time it starts with the same height.

#include "VEXCommandHeader.h"
#include "VEXCommandSelector.h"
#include "VEXDiaNoEngine.h"
#include "VEXDlgDialog.h"
#include "VEXDlgLabel.h"
#include "VEXDriver.h"
#include "VEXIMfBRep.h"
#include "VEXIREdge.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDlgSpinner.h"
#include "VEXKyModelServices.h"
#include "VEXKySelectionBaseStateCommand.h"
#include "VEXKyShownHandle.h"
#include "VEXKyTopologyServices.h"
#include "VEXSettingRepository.h"
#include "VEXTemporary.h"

namespace {

class StrapCommand : public VEXKySelectionBaseStateCommand {
public:
  StrapCommand() : VEXKySelectionBaseStateCommand("StrapBetweenEdges", 0, VEXCommandMode(3)) {
    _agentFlags = WithOKAndCancel;
    _panel = new VEXDlgDialog(nullptr, "Strap", VEXDlgDiaOK | VEXDlgDiaCancel);
    _panel->SetFather(this);
    _panel->SetTitle("Strap between edges");
    auto* label = new VEXDlgLabel(_panel, "HeightLabel");
    label->SetTitle("Height:");
    label->SetGridConstraints(0, 0, 1, 1, 0);
    _field = new VEXKyDlgSpinner(_panel, "Height", 0, LengthUnit);
    _field->SetGridConstraints(0, 1, 1, 1, 0);
    _field->SetMinMaxStep(0, 1000, 5);
    AddAnalyseNotificationCB(_field, _field->GetSpinnerModifyNotification(), &StrapCommand::HeightTyped);
    InitCommand();
    LoadSettings();
    ForceCTRLKeyForSelection(1); // each pick adds an edge
  }

  void BuildGraph() override {
    CreateSelectionStates(1, nullptr);
    GetStates()[0]->SetResourceID("Pick two edges");
    VEXKySelectionBaseStateCommand::BuildGraph();
  }

  // Edges

  HRESULT GetSelectionType(short, VEXListValVEXString& types) override {
    types.Append(VEXIREdge::ClassName());
    return S_OK;
  }

  /// A feature that stands for the picked edge.
  HRESULT GetSelectedObject(VEXPathElement* path, VEXISpecObject_var& edge) override {
    VEXISpecObject_var body;
    int isNew = 0;
    return GetBrepWithSupportFromPath(path, _featuresFactory, edge, body, isNew) ? S_OK : E_FAIL;
  }

  HRESULT FeatureSelected(const VEXListValVEXISpecObject_var&, const VEXListValVEXISpecObject_var&) override {
    ShowStrap();
    return S_OK;
  }

  // The height

  void LoadSettings() override {
    _settingRepository->ReadSetting("Height", &_height);
    SetHeight(_height);
  }

  void SetHeight(double height) {
    _height = height;
    _field->SetValue(height);
    ShowStrap();
  }

  // The end

  void OkModification() override {
    if (_strap && _datumFactory->CreateDatum("Strap", _strap, 1, 0))
      _strap.Keep();
    _settingRepository->WriteSetting("Height", &_height);
    VEXKySelectionBaseStateCommand::OkModification();
  }

  VEXStatusChangeRC Cancel(VEXCommand* by, VEXNotification* notification) override {
    _preview.End();
    _strap = {};
    return VEXKySelectionBaseStateCommand::Cancel(by, notification);
  }

private:
  /// A height was typed. This is taken back as a pick is.
  struct HeightStep : VEXUndoItem {
    HeightStep(StrapCommand& command, double before, double after) : command(command), before(before), after(after) {}
    void Undo() override { command.SetHeight(before); }
    void Redo() override { command.SetHeight(after); }
    const VEXCommand* GetCommand() const override { return &command; }
    StrapCommand& command;
    double before, after;
  };

  void HeightTyped(VEXCommand*, VEXNotification*, void*) {
    VEXDiaNoEngine::GetNoEngine()->Add(std::make_unique<HeightStep>(*this, _height, _field->GetValue()));
    SetHeight(_field->GetValue());
  }

  void ShowStrap() {
    _preview.End();
    _strap = VEXTemporary<VEXBody>(MakeStrap(), 1);
    if (!_strap)
      return;
    auto* lines = new VEXKy3DWireSurfaceRep(_strap, 8, 8, VEXKyWiresAlongLimits, nullptr);
    _preview.SetInteractiveSet(VEXKyShownHandle::GetCurrentSet());
    _preview.Make(this, "Preview", lines);
    _preview.Show();
  }

  /// From the first edge to the last, with its middle drawn up; null as long as there are not two.
  VEXBody* MakeStrap() {
    VEXListValVEXISpecObject_var edges, bodies;
    GetSelection(1, edges, bodies);
    if (edges.Size() < 2)
      return nullptr;
    std::vector<VEXMathPoint> from = GetPoints(edges[1]), to = GetPoints(edges[edges.Size()]);
    if (from.front().DistanceTo(to.back()) < from.front().DistanceTo(to.front()))
      std::ranges::reverse(to);
    const int count = static_cast<int>(from.size());
    VEXMathGridOfPoints poles(3, count);
    for (int i = 0; i < count; ++i) {
      const VEXMathPoint a = from[static_cast<std::size_t>(i)], b = to[static_cast<std::size_t>(i)];
      poles.SetPoint(0, i, a);
      poles.SetPoint(1, i, a + (b - a) * 0.5 + VEXMathVector(0, 0, 2 * _height)); // the strap rises half as far
      poles.SetPoint(2, i, b);
    }
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(
        _geoFactory,
        _geoFactory->CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(1, 0, count - 1), 0, poles, nullptr), face);
  }

  /// At equal distances in the parameter of the edge.
  static std::vector<VEXMathPoint> GetPoints(const VEXISpecObject_var& feature) {
    constexpr int count = 20;
    VEXListValVEXCell_var cells;
    VEXIMfBRep_var(feature)->GetCells({}, cells);
    const auto& edge = dynamic_cast<const VEXEdge&>(*cells[1]);
    VEXCrvParam start, end;
    edge.GetParams(start, end);
    std::vector<VEXMathPoint> points;
    for (int i = 0; i < count; ++i) {
      const double part = double(i) / (count - 1);
      const double at = start.GetParam() + part * (end.GetParam() - start.GetParam());
      points.push_back(edge.GetCurve()->EvalPoint(edge.GetCurve()->CreateParam(at)));
    }
    return points;
  }

  VEXKyDlgSpinner* _field;
  double _height = 20;
  VEXTemporary<VEXBody> _strap;
  VEXKyShownHandle _preview;
};

/// What menus and toolbars start.
class StrapHeader : public VEXCommandHeader {
public:
  StrapHeader() : VEXCommandHeader("StrapBetweenEdges") {}
  VEXCommandHeader* Clone() override { return new StrapHeader; }
  void StartCommand() override {
    VEXCommandSelector::GetCommandSelectorInstance()->StartCommand(new StrapCommand);
    VEXCommandHeader::StartCommand();
  }
};

/// Six faces, joined.
VEXBody* MakeBox(VEXGeoFactory* factory, const VEXMathVector& size) {
  VEXListPtrVEXBody sides;
  for (int across = 0; across < 3; ++across)
    for (const double place : {0.0, 1.0}) {
      VEXMathGridOfPoints corners(2, 2);
      for (int i = 0; i < 4; ++i) {
        double at[3];
        at[across] = place;
        at[(across + 1) % 3] = i / 2;
        at[(across + 2) % 3] = i % 2;
        corners.SetPoint(i / 2, i % 2, {at[0] * size.x, at[1] * size.y, at[2] * size.z});
      }
      VEXFace* face = nullptr;
      sides.Append(CreateFaceFromSurface(
          factory, factory->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr), face));
    }
  VEXTopData data;
  VEXBody* box = nullptr;
  GetAssembledBody(factory, &data, sides, box, 1, 0);
  for (VEXBody* side : sides)
    EraseBody(side);
  return box;
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  StrapHeader header;
  const auto save = [&](const char* name) {
    driver.Move({450.0, 10.0}); // away from the box
    driver.Save(folder + "/strap_between_edges_" + name + ".svg");
  };
  driver.Add(MakeBox(driver.Factory(), {120, 60, 50}));
  driver.Look({0.4, 0.75, -0.5}, {0, 0, 1});
  driver.Scale(0.26);
  driver.Centre({60, 30, 40});
  driver.Start("StrapBetweenEdges");
  driver.Click({0, 30, 50});
  save("1_first_edge");
  driver.Click({120, 30, 50});
  save("2_shown_before");
  driver.Type("Height", "45");
  save("3_height_typed");
  driver.Undo();
  save("4_one_step_back");
  driver.Redo();
  driver.OK("Strap");
  save("5_made");
  driver.Undo();
  driver.Start("StrapBetweenEdges");
  save("6_next_time");
}
