/*
 * Times what a single mouse move costs in three situations: marking a control point with its net,
 * choosing among curves that lie above each other, and projecting a curve to add it to a chain.
 * The last two send notifications to an agent, which asks a substitute view for the mouse line,
 * the hit point, the keys and the picked paths. The view must therefore hold the new position
 * before a notification goes out.
 */
#include "Measure.h"

#include <cmath>

#include "PickedSheet.h"
#include "VEXBRepDecode.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXIPathAccess.h"
#include "VEXKyBodyAcqu.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyRemoteFeatureAgent.h"
#include "VEXManipulator.h"
#include "VEXMouseEvent.h"
#include "VEXVueNotification.h"

namespace {

void ControlPointUnderMouse(benchmark::State& state) {
  VEXDriver hand;
  const VEXPathElement_var face = PathToCell(AddWavySheet(hand), 2);
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetAutoDetectSnapMode(8, 1);
  settings->SetAutoDetectSearchDressingMode(1, 1);
  VEXKySniffer sniffer;
  // The mouse walks row by row over a field of 90 by 90 places: i = 0 is at (-45, -45), i = 95 at
  // (-40, -44). Its line runs straight down through the sheet from z = 100 to z = -100.
  const auto detect = [&](int i) {
    const VEXEventScope move;
    const double x = i % 90 - 45, y = i / 90 % 90 - 45;
    const VEXMathLine mouse(VEXMathPoint(x, y, 100), VEXMathPoint(x, y, -100));
    Demand(sniffer.Decode(hand.Factory(), face, mouse, {x, y, 0}, 0, nullptr) == 0, "no control point is found");
    Demand(sniffer.DisplaySniffer() == 0, "the control point isn't marked");
  };
  // The first place is known to be (-45, -45), so the control point found there must have the same
  // x and y. Its height is left out, as the sheet is wavy.
  detect(0);
  VEXMathPoint found;
  sniffer.GetResult()->GetPosition(found, 2);
  Demand(std::hypot(found.x + 45, found.y + 45) < 1e-6, "another control point is nearer to the mouse");
  Measure(state, "control point under the mouse, with its net of 100 x 100", Milliseconds(2), detect);
}
VEX_BENCHMARK(ControlPointUnderMouse);

/// What a view would send, without its pick.
class View : public VEXCommand {
public:
  // The first path is the answer to a plain pick, so the list must not be empty when one is asked
  // for.
  std::vector<VEXPathElement_var> under;
  VEXMathPoint at;
  unsigned keys = 0;

  const char* IsA() const override { return "VEXSelector"; }
  // Answers by the class name asked for, with a new object each time, and with null for a name it
  // doesn't know.
  VEXBaseUnknown* SendCommandSpecificObject(const char* className, VEXNotification*) override {
    const VEXString asked = className;
    // A vertical line of length 1000 with the mouse position in its middle.
    if (asked == VEXIndicationSegment::ClassName())
      return new VEXIndicationSegment(VEXMathLine(at + VEXMathVector(0, 0, 500), at - VEXMathVector(0, 0, 500)));
    if (asked == VEXGraphicElementIntersection::ClassName())
      return new VEXGraphicElementIntersection(at);
    if (asked == VEXMouseEvent::ClassName())
      return new VEXMouseEvent(nullptr, VEXMouseMove, {}, keys);
    if (asked == VEXPathElement::ClassName())
      return Pick(under.front());
    if (asked != VEXManipulator::PickAllUnder)
      return nullptr;
    // The paths keep their order, and each gets its own hit point as in a plain pick.
    auto* all = new VEXSO;
    for (const VEXPathElement_var& path : under)
      all->AddElement(VEXPathElement_var::Take(Pick(path)));
    return all;
  }

private:
  // The given path stays as it is; the new one built from it carries the present mouse position as
  // its intersection.
  VEXPathElement* Pick(const VEXPathElement_var& path) const {
    return new VEXGraphicPathElement(*path, VEXBaseUnknown_var::Take(new VEXGraphicElementIntersection(at)));
  }
};

// The curve passes through a middle point pushed aside by 5 in y. From (-50, 0, 0) to (50, 0, 0)
// that is (0, 5, 0), so the curve is bent and not a straight line.
VEXPathElement_var PathToCurve(VEXDriver& hand, const VEXMathPoint& from, const VEXMathPoint& to) {
  return PathToCell(hand.AddCurve({from, from + (to - from) / 2 + VEXMathVector(0, 5, 0), to}), 1);
}

void CandidatesUnderMouse(benchmark::State& state) {
  VEXDriver hand;
  View view;
  // The curves lie 10 apart in height and begin at slightly different x: number 3 runs from (-53,
  // 0, 30) to (50, 0, 30).
  for (int z = 0; z < 10; ++z)
    view.under.push_back(PathToCurve(hand, {-50.0 - z, 0, 10.0 * z}, {50, 0, 10.0 * z}));
  VEXKyRemoteFeatureAgent agent("Curve", VEXKyAutoDetectAcquType(0), 0, 0, 0, 0x100000, 0);
  const auto move = [&](int i) {
    const VEXEventScope event;
    view.at = {i % 90 - 45.0, 0, 0};
    const auto moved = VEXNotification_var::Take(new VEXMove);
    Demand(agent.DecodeNotification(&view, moved) != nullptr, "none of the candidates is taken");
  };
  Measure(state, "ten candidates under the mouse", Milliseconds(4), move);
}
VEX_BENCHMARK(CandidatesUnderMouse);

void ChainedCurve(benchmark::State& state) {
  VEXDriver hand;
  const VEXISpecObject_var sheet = AddWavySheet(hand);
  const VEXMathDirection down(0, 0, -1);
  View view;
  VEXKyBodyAcqu agent(hand.Factory(), "Chain");
  agent.SetProjectionSupport(FindBodyInSpec(sheet));
  agent.SetProjectionDirection(&down, 0);
  // Takes over the event it is given. The position is stored first because the agent asks the view
  // for it while it analyses the event.
  const auto send = [&](VEXNotification* event, const VEXMathPoint& at) {
    const VEXEventScope scope;
    view.at = at;
    agent.AnalyseNotification(&view, VEXNotification_var::Take(event));
  };
  // Both curves float at z = 20 and cross each other in the view from above, which gives the
  // second something to be trimmed at.
  view.under = {PathToCurve(hand, {-40, -30, 20}, {40, 30, 20})};
  send(new VEXActivate, {-30, -20, 20});
  Demand(agent.GetNumberOfSelectedBodies() == 1, "the first curve isn't taken");
  agent.InitializeAcquisition(); // as its command does
  view.under = {PathToCurve(hand, {-40, 30, 20}, {40, -30, 20})};
  view.keys = 4;
  Measure(state, "curve projected, trimmed onto the chain and shown", Milliseconds(16), [&](int i) {
    send(new VEXMove, {20.0 + i % 10, -15, 20});
  });
  // The moves just show the curve; this click takes it, and the count must go from one to two.
  send(new VEXActivate, {20, -15, 20});
  Demand(agent.GetNumberOfSelectedBodies() == 2, "the second curve doesn't join the chain");
}
VEX_BENCHMARK(ChainedCurve);

} // namespace
