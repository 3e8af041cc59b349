// A row of a surface's control points is raised, its neighbours follow smoothly, and one step back takes it all back.

#include <cmath>

#include "ControlPointNet.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPURTransaction.h"

namespace {

VEXMathGridOfPoints Sheet() {
  VEXMathGridOfPoints poles(9, 6);
  for (int i = 0; i < 9; ++i)
    for (int j = 0; j < 6; ++j)
      poles.SetPoint(i, j, {15.0 * i, 18.0 * j, 8 * std::sin(j * 0.63)});
  return poles;
}

/// Moves a row; the others go along, less with each row between, and the one at `reach` not at all.
void MoveRow(VEXMathGridOfPoints& poles, int row, int reach, const VEXMathVector& by) {
  for (int i = 0; i < poles.GetNbRows(); ++i) {
    const double away = std::min(1.0, std::abs(i - row) / double(reach));
    for (int j = 0; j < poles.GetNbColumns(); ++j)
      poles(i, j) = poles(i, j) + by * (0.5 + 0.5 * std::cos(away * M_PI));
  }
}

void Picture(VEXDriver& driver, const VEXISpecObject_var& feature, const std::string& file) {
  VEXMathGridOfPoints poles;
  VEXKyCPServices::DecodeSpecGrid(feature, poles, 0, 0);
  SaveWithNet(driver, poles, file);
}

/// Writes the raised row into the feature, as one step that the user can take back.
void RaiseRow(const VEXISpecObject_var& feature) {
  const VEXEventScope act;
  VEXDiaNoEngine::NewTransaction();
  const VEXKyCPNetData data(feature);
  VEXMathGridOfPoints poles;
  VEXKyCPServices::DecodeSpecGrid(feature, poles, 0, 0);
  auto* step = new VEXKyCPURTransaction(feature, poles, data.u.get(), data.v.get(), data.rational, data.weights.get());
  MoveRow(poles, 4, 3, {0, 0, 45});
  VEXKyCPServices::ModifyGeometry(feature, poles, data.u.get(), data.v.get(), data.rational, data.weights.get(), 0, 1);
  step->SetRedoData(poles, data.u.get(), data.v.get(), data.rational, data.weights.get());
  if (step->IsOK() != S_OK)
    step->Release();
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  const VEXISpecObject_var feature = driver.AddSurface(Sheet(), 3, 3);
  driver.Look({-0.5, 0.75, -0.55}, {0, 0, 1});
  driver.Centre({60, 45, 18});
  Picture(driver, feature, folder + "/control_points_1_before.svg");

  RaiseRow(feature);
  Picture(driver, feature, folder + "/control_points_2_after.svg");

  driver.Undo();
  Picture(driver, feature, folder + "/control_points_3_undone.svg");
}
