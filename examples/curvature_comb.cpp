// A curve under its comb of curvature while one of its control points is dragged: before, on the way, after. The
// diagram beside it shows the same values along the curve.

#include <string>

#include "CurvatureComb.h"
#include "VEXDriver.h"
#include "VEXIGeometricalElement.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyPointTranslator.h"
#include "VEXNurbsCurve.h"

namespace {

/// Lets a hand drag a control point, and keeps the comb on the curve.
class Owner : public VEXClass<Owner, VEXCommand> {
public:
  Owner(VEXISpecObject_var curve, int pole, VEXFrmEditor* editor) : _curve(std::move(curve)), _pole(pole) {
    VEXListPtrVEXCell cells;
    FindBodyInSpec(_curve)->GetAllCells(cells, 1);
    _analysis = ShowComb(static_cast<VEXEdge*>(cells[1]), editor,
                         VEXKyCurvatureAnalysis::MinimumValues | VEXKyCurvatureAnalysis::MaximumValues |
                             VEXKyCurvatureAnalysis::SwitchDiagram);

    VEXMathPoint at;
    VEXVar<VEXNurbsCurve>(_curve)->GetOneControlPoint(_pole, at);
    VEXString options("OfPole");
    _handle = new VEXKyPointTranslator(this, options, VEXSymbolFullCircle, 1, 0);
    _handle->Set(at, &VEXMathI, &VEXMathJ, nullptr, nullptr, 1);
    AddAnalyseNotificationCB(_handle, VEXKyPointTranslator::GetModifyNotification(), &Owner::PoleMoved);
  }
  ~Owner() override { _analysis->RequestDelayedDestruction(); }

private:
  void PoleMoved(VEXCommand*, VEXNotification*, void*) {
    VEXVar<VEXNurbsCurve>(_curve)->SetOneControlPoint(_pole, _handle->GetPosition());
    VEXIGeometricalElement_var(_curve)->GeometryChanged();
    _analysis->RefreshAnalysis(1);
  }

  VEXISpecObject_var _curve;
  const int _pole;
  VEXKyCurvatureAnalysis* _analysis;
  VEXKyPointTranslator* _handle;
};

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  VEXDriver hand(900, 600);
  const VEXMathPoint top(45, 90, 0);
  const VEXISpecObject_var curve =
      hand.AddCurve({{-100, -20, 0}, {-60, 40, 0}, {-20, 40, 0}, top, {60, -50, 0}, {100, 0, 0}}, 3);
  hand.Scale(0.43);
  hand.Centre({5, 8, 0});
  constexpr int pole = 4;
  Owner owner(curve, pole, hand.Editor());

  hand.Move(top);
  hand.Save(folder + "/curvature_comb_1_before.svg");
  hand.Down();
  for (const double way : {0.25, 0.5, 1.0})
    hand.Move(top + VEXMathVector(-15, -60, 0) * way);
  hand.Save(folder + "/curvature_comb_2_on_its_way.svg");
  hand.Move(top + VEXMathVector(-15, -75, 0));
  hand.Up();
  hand.Move({5, 5});
  hand.Save(folder + "/curvature_comb_3_after.svg");
}
