// A control point of a surface is taken with the mouse and raised: before, on its way with the distance beside it,
// after.

#include <memory>
#include <string>

#include "ControlPointNet.h"
#include "VEXDriver.h"
#include "VEXKyCPServices.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKySetOfPTs.h"

namespace {

/// Gives each move of a point to the surface, and the surface's points back to the handle.
class Owner : public VEXClass<Owner, VEXCommand> {
public:
  // The parameter has been moved from by the time the body runs, so the poles are read through the
  // member. Positions are set after Build, and both notifications come from the same handles.
  explicit Owner(VEXISpecObject_var surface) : _surface(std::move(surface)) {
    VEXKyCPServices::DecodeSpecGrid(_surface, _poles, 0, 0);
    _points->Build();
    _points->SetPosition(_poles);
    _points->SetManipulationSupport(VEXKyScreenPlane, nullptr);
    AddAnalyseNotificationCB(_points, _points->GetModifyNotification(), &Owner::PointMoved);
    AddAnalyseNotificationCB(_points, _points->GetEndModifyNotification(), &Owner::PointLetGo);
  }
  const VEXMathGridOfPoints& GetPoles() const { return _poles; }

private:
  // Adds the reported move to the one pole at its row and column, rebuilds the surface from the
  // whole grid, and hands that grid back to the handles.
  void PointMoved(VEXCommand*, VEXNotification*, void*) {
    int row = 0, column = 0;
    VEXMathVector move;
    _points->GetMove(row, column, move);
    // The pole already holds the earlier moves, so each move has to be the step since the last
    // one: heights of 12, 25 and 40 must arrive as 12, 13 and 15.
    _poles(row, column) += move;

    // Knots and weights are read anew and passed back as they are, so only the poles change.
    VEXKnotVector *u = nullptr, *v = nullptr;
    unsigned char rational = 0;
    double* weights = nullptr;
    VEXKyCPServices::DecodeSpecData(_surface, u, v, rational, weights, 0);
    // The decoded arrays belong to the caller. These owners free them at the end of the method,
    // after ModifyGeometry has used the raw pointers.
    const std::unique_ptr<VEXKnotVector> ownU(u), ownV(v);
    const std::unique_ptr<double[]> ownWeights(weights);
    VEXKyCPServices::ModifyGeometry(_surface, _poles, u, v, rational, weights, 0, 1);
    _points->SetPosition(_poles);
  }
  void PointLetGo(VEXCommand*, VEXNotification*, void*) { _points->ModifyFeedbackRep(); } // it is over: no distance

  VEXISpecObject_var _surface;
  VEXMathGridOfPoints _poles;
  // Created before the constructor's body runs, which builds it and listens to it.
  VEXKySetOfPTs* _points = new VEXKySetOfPTs(this, "Points", 0, 0);
};

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver driver(900, 600);
  VEXMathGridOfPoints sheet(7, 6);
  for (int i = 0; i < 7; ++i)
    for (int j = 0; j < 6; ++j)
      sheet.SetPoint(i, j, {20.0 * i, 18.0 * j, 0});
  const VEXISpecObject_var feature = driver.AddSurface(sheet, 3, 3);
  driver.Look({-0.3, 0.8, -0.5}, {0, 0, 1});
  driver.Centre({60, 50, 15});
  constexpr int distance = 1;
  VEXKyDashboardSettings::GetKyDashboardSettings()->SetFeedbackType(distance, 1);
  Owner owner(feature);

  // The last row and column, a corner of the sheet: (120, 90, 0).
  const VEXMathPoint from = sheet(6, 5);
  driver.Move(from);
  SaveWithNet(driver, owner.GetPoles(), folder + "/dragged_point_1_before.svg");
  driver.Down();
  for (int height : {12, 25, 40})
    driver.Move(from + VEXMathVector(0, 0, height));
  // The button is still down here, so PointLetGo has not yet taken the distance away.
  SaveWithNet(driver, owner.GetPoles(), folder + "/dragged_point_2_on_its_way.svg");
  driver.Up();
  driver.Move({5, 5});
  SaveWithNet(driver, owner.GetPoles(), folder + "/dragged_point_3_after.svg");
}
