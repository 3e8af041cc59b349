// A command of one's own: a curve is picked for each field of its panel, and the sheet between them is shown before it
// exists. One step back takes the second curve away, another one is picked instead; OK makes the sheet, and one more
// step back takes all of it back.

#include "VEXDlgDialog.h"
#include "VEXDlgLabel.h"
#include "VEXDriver.h"
#include "VEXGeoFactory.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXKy3DWireSurfaceRep.h"
#include "VEXKyCPServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKySelectionBaseStateCommand.h"
#include "VEXKyShownHandle.h"
#include "VEXKyTopologyServices.h"
#include "VEXKyUISelector.h"
#include "VEXTemporary.h"

namespace {

class SheetCommand : public VEXKySelectionBaseStateCommand {
public:
  SheetCommand() : VEXKySelectionBaseStateCommand("SheetBetweenCurves", 0, VEXCommandMode(3)) {
    _agentFlags = WithOKAndCancel;
    _panel = new VEXDlgDialog(nullptr, "Sheet", VEXDlgDiaOK | VEXDlgDiaCancel);
    _panel->SetFather(this);
    _panel->SetTitle("Sheet between curves");
    // States and rows of the panel count from 1 and _fields from 0, hence state - 1 throughout
    // this class. State 2, for example, has the second row and _fields[1].
    for (const int state : {1, 2}) {
      auto* label = new VEXDlgLabel(_panel, state == 1 ? "FirstLabel" : "SecondLabel");
      label->SetTitle(state == 1 ? "First curve:" : "Second curve:");
      label->SetGridConstraints(state, 0, 1, 1, 0);
      _fields[state - 1] = new VEXKyUISelector(
          this, _panel, state == 1 ? "First" : "Second", state, 2, 0, 0, VEXPHKUISelector::VEXPHKUISelectorUsual,
          VEXGuiContextualMenuData::None(), VEXPHKUISelector::VEXPHKUISelectionViewUsual, 0);
      _fields[state - 1]->SetGridConstraints(state, 1, 1, 1, 0);
    }
    InitCommand();
  }

  void BuildGraph() override {
    // The states have to be made before they can be given their texts, and the base class builds
    // its graph last, when both are ready.
    CreateSelectionStates(2, nullptr);
    GetStates()[0]->SetResourceID("Pick the first curve");
    GetStates()[1]->SetResourceID("Pick the second curve");
    VEXKySelectionBaseStateCommand::BuildGraph();
  }

  HRESULT GetSelectionType(short, VEXListValVEXString& types) override {
    types.Append(VEXIMfMonoDimResult::ClassName());
    return S_OK;
  }

  HRESULT FeatureSelected(const VEXListValVEXISpecObject_var& features, const VEXListValVEXISpecObject_var&) override {
    // The state is read before SetFeature is called, because that call moves on to the next field.
    // Its last argument is 0 when undo or redo repeats the selection.
    int state = 1;
    GetPseudoState(state);
    ShowSheet();
    _fields[state - 1]->SetFeature(features[1], 0, !IsFeatureSelectedCalledFromUndoRedo()); // leads to the next field
    return S_OK;
  }

  void OkModification() override {
    // Keep is reached only if there is a sheet and the datum was made from it. Otherwise the body
    // stays temporary and goes with this command.
    if (_sheet && _datumFactory && _datumFactory->CreateDatum("Sheet", _sheet, 1, 0))
      _sheet.Keep();
    VEXKySelectionBaseStateCommand::OkModification();
  }

  VEXStatusChangeRC Cancel(VEXCommand* by, VEXNotification* notification) override {
    // The preview is drawn from the sheet, so it ends before the sheet is dropped. ShowSheet keeps
    // the same order.
    _preview.End();
    _sheet = {};
    return VEXKySelectionBaseStateCommand::Cancel(by, notification);
  }

private:
  void ShowSheet() {
    _preview.End();
    _sheet = VEXTemporary<VEXBody>(MakeSheet(), 1);
    // With a curve missing, the old preview has already ended and no new one is made. This is how
    // the sheet disappears when the second pick is undone.
    if (!_sheet)
      return;
    auto* lines = new VEXKy3DWireSurfaceRep(_sheet, 8, 8, VEXKyWiresAlongLimits, nullptr);
    _preview.SetInteractiveSet(VEXKyShownHandle::GetCurrentSet());
    _preview.Make(this, "Preview", lines);
    _preview.Show();
  }

  /// Straight lines join the curves; null as long as one is missing.
  VEXBody* MakeSheet() {
    VEXMathGridOfPoints curves[2], poles;
    for (const short state : {1, 2}) {
      VEXListValVEXISpecObject_var features, supports;
      GetSelection(state, features, supports);
      // An empty selection is tested first, so DecodeSpecGrid is called only with a feature. It
      // fills the grid of this state with the poles of the curve, one to a row.
      if (!features[1] || FAILED(VEXKyCPServices::DecodeSpecGrid(features[1], curves[state - 1], 1, 0)))
        return nullptr;
    }
    // Poles are joined in pairs, so both curves need the same number of them; otherwise there is
    // no sheet and no preview.
    const int count = curves[0].GetNbRows();
    if (count != curves[1].GetNbRows())
      return nullptr;
    // One row for each curve and one column for each pair of poles. With "Middle" and "Upper",
    // column 1 holds (40, 15, 40) and (40, 75, 10).
    poles.Resize(2, count);
    for (int i = 0; i < count; ++i)
      for (const int k : {0, 1})
        poles.SetPoint(k, i, curves[k](i, 0));
    VEXFace* face = nullptr;
    // Degree 1 across gives the straight lines, and count - 1 along gives a single span: degree 3
    // for four poles. Only the poles are taken from the curves, so the borders match curves that
    // are themselves a single span without weights, as those of AddCurve are.
    return CreateFaceFromSurface(
        _geoFactory, _geoFactory->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(count - 1), 0, poles, nullptr),
        face);
  }

  VEXKyUISelector* _fields[2];
  // Declared before _preview, because members are destroyed in reverse order: the preview goes
  // first, while the body it shows still exists.
  VEXTemporary<VEXBody> _sheet;
  VEXKyShownHandle _preview;
};

/// With a name, by which the panel shows it.
void AddCurve(VEXGeoFactory* factory, const char* name, double y) {
  // A cubic with four poles begins at its first one, so each curve passes through (0, y, 0). The
  // clicks in main aim at these points.
  const VEXMathPoint poles[] = {{0, y, 0}, {40, y + 15, 40 - y / 2}, {80, y - 15, y / 2}, {120, y, 10}};
  VEXEdge* edge = nullptr;
  VEXBody* body = CreateEdgeFromCurve(
      factory, factory->CreateNurbsCurve(VEXKnotVector(3), 0, VEXMathSetOfPoints(4, poles), nullptr), edge);
  VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr))->CreateDatum(name, body, 1, 0);
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  const auto save = [&](const char* name) {
    driver.Move({450.0, 10.0}); // away from the curves
    driver.Save(folder + "/sheet_between_curves_" + name + ".svg");
  };
  AddCurve(driver.Factory(), "Lower", -80);
  AddCurve(driver.Factory(), "Middle", 0);
  AddCurve(driver.Factory(), "Upper", 60);
  driver.Look({0.2, 0.6, -0.75}, {0, 0, 1});
  driver.Start(new SheetCommand);
  driver.Click({0, 0, 0});
  driver.Click({0, 60, 0});
  save("1_shown_before");
  // Only the second pick is undone. "Middle" stays in the first field, so the next click, on
  // "Lower", fills the second one again.
  driver.Undo();
  save("2_one_step_back");
  driver.Click({0, -80, 0});
  save("3_picked_anew");
  driver.OK("Sheet");
  save("4_made");
  driver.Undo();
  save("5_taken_back");
}
