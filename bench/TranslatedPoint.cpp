/*
 * Times the dragging of a single point: over a surface, in search of a snapping target, and across
 * a body of many faces. Hand bundles the driver and the owner of the point; Take grabs the point
 * and leaves the button down, so TimeMoves afterwards measures a drag. Each drag is first checked
 * by where the point or its target has come to. OverFaces and ShowTranslator set their times
 * against another way, the kernel's distance and a bare matrix event.
 */
#include "Measure.h"

#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>

#include <cmath>

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyIsoParamPointTranslator.h"
#include "VEXKyModelServices.h"
#include "VEXModelEvents.h"
#include "VEXModelNotifications.h"
#include "VEXMouseEvent.h"
#include "VEXViewer.h"
#include "VEXWitness.h"

namespace {

VEXMathGridOfPoints MakeWaves(double left, double low, double size, int side) {
  VEXMathGridOfPoints poles(side, side);
  for (int i = 0; i < side; ++i)
    for (int j = 0; j < side; ++j) {
      // Both ends are included, and z depends on the place alone. Neighbouring nets therefore
      // share their border poles, which OverFaces needs to join its tiles.
      const double x = left + size * i / (side - 1), y = low + size * j / (side - 1);
      poles.SetPoint(i, j, VEXMathPoint(x, y, 10 * std::sin(x / 40) * std::cos(y / 50)));
    }
  return poles;
}

/// A person who drags a point.
struct Hand {
  Hand() {
    hand.Scale(1);
    hand.Centre({0, 0, 0});
  }
  // The first move brings the mouse to the point, the second, after the button is pressed, drags
  // it. There is no release, and callers count on that.
  void Take(const VEXMathPoint& at) {
    hand.Move(at);
    hand.Down();
    hand.Move(at + VEXMathVector(20, 10, 0));
  }
  /// The mean time of a move, in microseconds and without the drawing that follows, in the best of some runs.
  double TimeMoves() {
    double best = std::numeric_limits<double>::infinity();
    for (int run = 0; run < 7; ++run) {
      double time = 0;
      for (int i = 0; i < 40; ++i) {
        hand.View()->GetDrawnItems();
        const VEXEventScope event;
        const double start = Now(Clock::Working);
        // Even runs go from 300 to 456 in x and odd runs come back, so that the mouse doesn't jump
        // between runs.
        hand.View()->UserMouse(VEXMouseMove, 300.f + 4.f * static_cast<float>(run % 2 ? 39 - i : i),
                               280.f + static_cast<float>(i % 7), 0);
        time += Now(Clock::Working) - start;
      }
      best = std::min(best, time / 40);
    }
    owner.Heard();
    return best;
  }
  VEXDriver hand;
  VEXWitness owner;
};

void OnSurface(benchmark::State& state) {
  Hand s;
  VEXString suffix;
  auto* point = new VEXKyPointTranslator(&s.owner, suffix, VEXSymbolType(5), 1, 0);
  // Degree 3 with 97 spans fits the 100 poles each way.
  VEXSurface* surface =
      s.hand.Factory()->CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 0, MakeWaves(-250, -250, 500, 100), nullptr);
  point->SetGeometry(surface, nullptr, 1);
  point->Set(surface->CreateParam(0.5, 0.5), nullptr, nullptr, 0, 1);
  const VEXMathPoint start = point->GetPosition();
  s.Take(start);
  // The mouse goes hypot(20, 10), about 22.4, in the plane, but the point keeps to the waves and
  // gains or loses height, hence the wide margin of 3.
  Demand(std::abs(point->GetPosition().DistanceTo(start) - std::hypot(20, 10)) < 3, "the point has not followed");
  Report(state, "a point is dragged on a surface of 100 x 100 poles", Milliseconds(1), s.TimeMoves());
}
VEX_BENCHMARK(OnSurface);

void Snapping(benchmark::State& state) {
  Hand s;
  VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetAutoDetectSnapMode(14, 1);
  const VEXMathGridOfPoints poles = MakeWaves(-250, -250, 500, 100);
  // The last pole, at x = y = 250, serves as a target whose position is known exactly.
  const VEXMathPoint corner = poles(99, 99);
  s.hand.AddSurface(poles, 3, 3);
  VEXString suffix;
  auto* point = new VEXKyPointTranslator(&s.owner, suffix, VEXSymbolType(5), 1, 0);
  point->Set(VEXMathPoint(0, 0, 20), &VEXMathI, &VEXMathJ, nullptr, nullptr, 1);
  s.Take({0, 0, 20});
  Demand(point->GetPosition().DistanceTo({20, 10, 20}) < 0.01, "the point has not followed");
  // Still part of the drag that Take began; the target is asked for while the button is down.
  s.hand.Move(corner);
  VEXMathPoint target;
  point->GetPickedTargetPoint(target);
  Demand(target.DistanceTo(corner) < 0.01, "a corner is no target");
  Report(state, "a point is dragged over 100 x 100 poles, in search of a target", Milliseconds(4), s.TimeMoves());
}
VEX_BENCHMARK(Snapping);

void OverFaces(benchmark::State& state) {
  constexpr int rows = 17;
  Hand s;
  VEXTopData data;
  VEXListPtrVEXBody parts;
  // 17 x 17 tiles, each 30 wide, cover -255 to 255 both ways: i = 20 gives the tile with its low
  // corner at (-225, -165).
  for (int i = 0; i < rows * rows; ++i)
    parts.Append(
        FindBodyInSpec(s.hand.AddSurface(MakeWaves(30 * (i / rows) - 255, 30 * (i % rows) - 255, 30, 6), 3, 3)));
  VEXBody* body = nullptr;
  GetAssembledBody(s.hand.Factory(), &data, parts, body, 1, 0);
  VEXListPtrVEXCell faces;
  body->GetAllCells(faces, 2);
  Demand(faces.Size() == rows * rows, "a face is missing");
  auto* point = new VEXKyIsoParamPointTranslator(&s.owner, body);
  // 289 / 2 + 1 = 145, a face around the middle of the list.
  point->SetGeometry(faces[rows * rows / 2 + 1], nullptr, 1);
  s.Take(point->GetPosition());
  const double ours = s.TimeMoves();
  const TopoDS_Shape shape = VEXShape(body);
  const auto kernelDistance = [&](int i) {
    // The places run from -100 to 56 in x and 0 to 6 in y, so they stay above the tiles.
    const TopoDS_Shape at = BRepBuilderAPI_MakeVertex(gp_Pnt(i % 40 * 4 - 100, i % 7, 5));
    return BRepExtrema_DistShapeShape(at, shape).Value();
  };
  // The waves stay between -10 and 10, so from z = 5 a face must be nearer than 20. This call also
  // shows that the kernel's answer is usable before it is timed.
  Demand(kernelDistance(0) < 20, "the kernel finds no face");
  const double kernel = BestTime([&](int i) { benchmark::DoNotOptimize(kernelDistance(i)); });
  Report(state, "a point is dragged over 289 faces; other: kernel's distance", TimesOther(0.5), ours, kernel);
}
VEX_BENCHMARK(OverFaces);

void ShowTranslator(benchmark::State& state) {
  Hand s;
  VEXString suffix;
  auto* point = new VEXKyPointTranslator(&s.owner, suffix, VEXSymbolType(5), 1, 0);
  point->Set(VEXMathPoint(), &VEXMathI, &VEXMathJ, nullptr, nullptr, 1);
  auto* bare = new VEX3DVisuHandle(&s.owner, "Bare", 1, 1, 1, new VEX3DBagRep, VEX3DVisuHandle::InPlane);
  s.hand.Editor()->GetISO()->AddElement(bare);
  const VEXIModelEvents_var events = VEXISO_var(s.hand.Editor()->GetISO());
  Compare(
      state, "a translated point is shown anew; other: a bare matrix event", TimesOther(2),
      [&](int) {
        const VEXEventScope event;
        point->Refresh(1);
      },
      [&](int i) {
        const VEXEventScope event;
        // The bare handle is moved to another x than in the call before, so that the event carries
        // a real change.
        VEXModifyMatrix moved(bare, VEX4x4Matrix(VEXMathTransformation(VEXMathVector(i % 10, 0, 0))));
        events->Dispatch(moved);
      });
}
VEX_BENCHMARK(ShowTranslator);

} // namespace
