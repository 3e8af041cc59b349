/*
 * Times whole drags of nets with all their control points chosen, for plain, weighted, trimmed and
 * matched sheets, and also hovering and the start of a drag. A typical benchmark adds its sheets,
 * opens them for editing, takes hold of a point, checks in the feature that the point has moved by
 * (10, 10), and then times further steps. Where the cost of an extra is wanted, the same drag is
 * timed with and without it and the difference is reported.
 */
#include "Measure.h"

#include <TopoDS_Face.hxx>

#include "DraggedNet.h"
#include "HoledFace.h"
#include "VEXEventScope.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXKernelBridge.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXNurbs.h"
#include "WavySurface.h"

// Whole moves of a drag, from the mouse to the picture, with all points chosen.

namespace {

// 99 gaps of 10. The value is fixed here, so it fits sheets of 100 points along each side and no
// others.
constexpr double length = 990; // of a sheet

// A flat sheet with points 10 apart. Moved by the length in x, its first line coincides with the
// last line of an unmoved one.
VEXMathGridOfPoints Sheet(double x = 0, double y = 0) {
  VEXMathGridOfPoints grid(ControlPointsAlong, ControlPointsAlong);
  for (int i = 0; i < ControlPointsAlong; ++i)
    for (int j = 0; j < ControlPointsAlong; ++j)
      grid(i, j) = {x + 10. * i, y + 10. * j, 0};
  return grid;
}

/// The point under the hand moves with it, and others by the law.
void DemandFollowed(const VEXISpecObject_var& feature, int i, int j, const VEXMathPoint& from) {
  // Reads the feature and not the net being edited, so a drag that changes just the display is
  // noticed. Indices count from 0: point (50, 40) of a sheet starts at (500, 400, 0).
  const VEXMathGridOfPoints grid = ControlPointWriter::Read(feature);
  Demand(grid(i, j).DistanceTo(from + VEXMathVector(10, 10, 0)) < 0.01, "the feature did not follow the hand");
}

void Free(benchmark::State& state) {
  DraggedNet net;
  const VEXISpecObject_var sheet = net.hand.AddSurface(Sheet(), 3, 3);
  // The second argument is the middle of the sheet, half of 990 in both directions.
  net.Edit({sheet}, {495, 495, 0});
  net.Take({500, 400, 0});
  DemandFollowed(sheet, 50, 40, {500, 400, 0});
  Report(state, "a drag of a sheet of 100 x 100 control points", Milliseconds(8), net.TimeSteps());
}
VEX_BENCHMARK(Free);

void Weighted(benchmark::State& state) {
  // One weight for each of the 10,000 control points, of which 1,429 become 0.9. Unequal weights
  // are needed, since with equal ones the surface would be no different from an unweighted one.
  std::vector<double> weights(ControlPointsAlong * ControlPointsAlong, 1);
  for (std::size_t i = 0; i < weights.size(); i += 7)
    weights[i] = 0.9;
  DraggedNet net;
  VEXNurbsSurface* surface;
  {
    const VEXEventScope event;
    // The 1 goes with the weights, where the unweighted surfaces here pass 0 and a null pointer.
    surface = net.hand.Factory()->CreateNurbsSurface({3, 0, 97}, {3, 0, 97}, 1, Sheet(), weights.data());
  }
  const VEXISpecObject_var sheet = net.hand.Add(surface);
  net.Edit({sheet}, {495, 495, 0});
  net.Take({500, 400, 0});
  DemandFollowed(sheet, 50, 40, {500, 400, 0});
  Report(state, "the same with every seventh weight 0.9", Milliseconds(16), net.TimeSteps());
}
VEX_BENCHMARK(Weighted);

void Trimmed(benchmark::State& state) {
  DraggedNet net;
  VEXBody* body;
  {
    const VEXEventScope event;
    body = VEXBodyOf(net.hand.Factory(), HoledFace(VEXKernelSurface(net.hand.Factory()->CreateNurbsSurface(
                                             {3, 0, 97}, {3, 0, 97}, 0, Sheet(), nullptr))));
  }
  const VEXISpecObject_var sheet = net.hand.Add(body);
  net.Edit({sheet}, {495, 495, 0});
  net.Take({500, 400, 0});
  DemandFollowed(sheet, 50, 40, {500, 400, 0});
  Report(state, "the same with a hole", Milliseconds(16), net.TimeSteps());
}
VEX_BENCHMARK(Trimmed);

void AmongOthers(benchmark::State& state) {
  DraggedNet net;
  // Each turn adds a curve and a patch, so 1,000 turns make the 2,000 features of the report. They
  // stand in rows of 40, far below the sheet at z = 0.
  for (int i = 0; i < 1000; ++i) {
    const double x = 25.0 * (i % 40), y = 25.0 * (i / 40);
    net.hand.AddCurve({{x, y, -200}, {x + 5, y + 10, -190}, {x + 20, y, -200}});
    VEXMathGridOfPoints patch(4, 4);
    // One counter runs over the 4 by 4 grid: k = 5 is point (1, 1), at (x + 5, y + 5, -298). The
    // changing height keeps the patch from being flat.
    for (int k = 0; k < 16; ++k)
      patch(k / 4, k % 4) = {x + 5 * (k / 4), y + 5 * (k % 4), -300.0 + k % 3};
    net.hand.AddSurface(patch);
  }
  const VEXISpecObject_var sheet = net.hand.AddSurface(Sheet(), 3, 3);
  net.Edit({sheet}, {495, 495, 0});
  net.Take({500, 400, 0});
  DemandFollowed(sheet, 50, 40, {500, 400, 0});
  Report(state, "the same among 2,000 other features", Milliseconds(16), net.TimeSteps());
}
VEX_BENCHMARK(AmongOthers);

/// What an option that is on show adds to the drag of a sheet.
void OnShow(benchmark::State& state, const char* path, const char* option, double most) {
  // Slot 0 holds the drag without the option and slot 1 the drag with it. Both start from a new
  // net, so nothing is carried over from one to the other.
  double times[2];
  for (const int isOn : {0, 1}) {
    DraggedNet net;
    // The option is set before editing starts, so it already holds when the sheet is opened.
    DraggedNet::Set(option, isOn);
    net.Edit({net.hand.AddSurface(Sheet(), 3, 3)}, {495, 495, 0});
    net.Take({500, 400, 0});
    times[isOn] = net.TimeSteps();
  }
  Report(state, path, Milliseconds(most), times[1] - times[0]);
}
void WithDeviation(benchmark::State& state) { OnShow(state, "what its deviation on show adds", "DisplayDeviation", 2); }
void WithInflexions(benchmark::State& state) { OnShow(state, "its inflexions", "DisplayInflexions", 4); }
void WithPlanes(benchmark::State& state) { OnShow(state, "its planes", "DisplayHarmonizationPlane", 2); }
VEX_BENCHMARK(WithDeviation);
VEX_BENCHMARK(WithInflexions);
VEX_BENCHMARK(WithPlanes);

/// The element's border at a place, for a constraint.
VEXISpecObject_var BorderAt(const VEXDriver& hand, const VEXISpecObject_var& sheet, const VEXMathPoint& middle) {
  // Takes the first edge whose centre is within 50 of the given place. The border centres of a
  // sheet 990 wide are at least 700 apart, so no more than one of them can fit.
  VEXListPtrVEXCell edges;
  FindBodyInSpec(sheet)->GetAllCells(edges, 1);
  for (VEXCell* edge : edges)
    if (VEXMathPoint at; edge->GetCentre(at), at.DistanceTo(middle) < 50)
      return VEXIKyFeaturesFactory_var(hand.Document()->GetPartContainer())->CreateBRepFeature(edge, sheet);
  // Stops the benchmark, as a constraint without a border would have nothing to hold.
  throw std::runtime_error("there is no such border");
}

void Matched(benchmark::State& state) {
  constexpr int tangent = 3;
  double times[2];
  for (const int isMatched : {0, 1}) {
    DraggedNet net;
    const VEXISpecObject_var sheet = net.hand.AddSurface(Sheet(), 3, 3),
                             next = net.hand.AddSurface(Sheet(length), 3, 3);
    // The middle of the line where both sheets meet, used to find the border of each and to place
    // the view.
    const VEXMathPoint middle(length, 495, 0);
    if (isMatched) {
      const VEXEventScope event;
      // The neighbour's border is named first and the dragged sheet's second; the neighbour is the
      // one that has to follow, as the gap shows.
      VEXIKyCstFactory_var(net.hand.Document()->GetPartContainer())
          ->CreateMatch(BorderAt(net.hand, next, middle), BorderAt(net.hand, sheet, middle), tangent);
    }
    // The neighbour isn't edited itself, so it can move through the match alone.
    net.Edit({sheet}, middle);
    net.Take({length, 400, 0});
    DemandFollowed(sheet, 99, 40, {length, 400, 0});
    // Points (99, 40) and (0, 40) lie on the same spot before the drag. Without a match the
    // dragged one leaves by hypot(10, 10), about 14.1, hence the bound of 5. This also proves that
    // the run without a match really lacks one.
    const double gap = ControlPointWriter::Read(sheet)(99, 40).DistanceTo(ControlPointWriter::Read(next)(0, 40));
    Demand(isMatched ? gap < 0.01 : gap > 5, "the neighbour did not do what it should");
    times[isMatched] = net.TimeSteps();
  }
  Report(state, "what a matched neighbour adds that follows a dragged border", Milliseconds(4), times[1] - times[0]);
}
VEX_BENCHMARK(Matched);

void Hover(benchmark::State& state) {
  DraggedNet net;
  net.Edit({net.hand.AddSurface(Sheet(), 3, 3)}, {495, 495, 0});
  // No button is down. 101 and 97 have no common divisor, so the places repeat after 9,797 moves;
  // they cover x from 100 to 800 and y from 200 to 488, within the sheet.
  const auto hover = [&net](int i) { net.hand.Move(VEXMathPoint(100 + 7 * (i % 101), 200 + 3 * (i % 97), 0)); };
  Measure(state, "the mouse over a net of 100 x 100 with its lines", Milliseconds(8), hover);
}
VEX_BENCHMARK(Hover);

void HoverWide(benchmark::State& state) {
  // 299 gaps of 3.3 make 986.7, nearly the extent of the other sheets. The net is thus nine times
  // as dense, while the mouse path of the former benchmark still fits.
  constexpr int along = 300;
  VEXMathGridOfPoints grid(along, along);
  for (int i = 0; i < along; ++i)
    for (int j = 0; j < along; ++j)
      grid(i, j) = {3.3 * i, 3.3 * j, 0};
  DraggedNet net;
  net.Edit({net.hand.AddSurface(grid, 3, 3)}, {495, 495, 0});
  const auto hover = [&net](int i) { net.hand.Move(VEXMathPoint(100 + 7 * (i % 101), 200 + 3 * (i % 97), 0)); };
  Measure(state, "the same over 300 x 300", Milliseconds(10), hover);
}
VEX_BENCHMARK(HoverWide);

/// At the begin of a drag along them, against the bare normals.
void ElementNormals(benchmark::State& state) {
  constexpr int compassPlane = 3, elementNormal = 2; // buttons
  double times[2];
  // Declared outside the loop because the sheet of the last round is evaluated after it, and its
  // document has to live until then.
  std::unique_ptr<DraggedNet> net;
  VEXISpecObject_var sheet;
  for (const int support : {compassPlane, elementNormal}) {
    // The old net goes before the new one is made. The assignment alone would build the new one
    // first, and two would exist for a while.
    net.reset();
    net = std::make_unique<DraggedNet>();
    DraggedNet::Set("Support", support);
    net->Edit({sheet = net->hand.AddSurface(WavyGrid(), 3, 3)}, {495, 495, 0});
    // Slot 1 is the start of a drag along the normals and slot 0 the same start along a fixed
    // plane. Their difference leaves what the normals cost.
    times[support == elementNormal] = BestTime([&](int) {
      const VEXEventScope event;
      net->points->MeshBeginModified(nullptr, nullptr, VEXDataOfInt(1));
    });
  }
  const VEXNurbsSurface& surface = *VEXNurbsSurface_var(sheet);
  const VEXKnotVector &u = *surface.GetKnotVectorU(), &v = *surface.GetKnotVectorV();
  // Evaluates one normal for each control point, at the parameters that the knot vectors assign to
  // its ranks, which count from 1. This is the least work that the drag could need for them.
  const double bare = BestTime([&](int) {
    for (int i = 1; i <= ControlPointsAlong; ++i)
      for (int j = 1; j <= ControlPointsAlong; ++j) {
        VEXMathDirection normal;
        surface.EvalNormal(
            surface.CreateParam(u.ParameterAssociatedToVertexRank(i), v.ParameterAssociatedToVertexRank(j)), normal);
        benchmark::DoNotOptimize(normal);
      }
  });
  Report(state, "normals of 10,000 control points at the begin of a drag", TimesOther(1.5), times[1] - times[0], bare);
}
VEX_BENCHMARK(ElementNormals);

/// Sheets that hang together, dragged by their common border.
void Linked(benchmark::State& state, const char* path, int number) {
  DraggedNet::Set("ManipulationFilter", 1); // lines
  DraggedNet net;
  DraggedNet::Set("ManipulationFilter", 1);
  std::vector<VEXISpecObject_var> sheets;
  // The sheets fill two columns: number 1 stands at (990, 0), number 2 at (0, 990) and number 3 at
  // (990, 990). Sheets 0 and 1 therefore share the line x = 990, which is dragged below.
  for (int i = 0; i < number; ++i)
    sheets.push_back(net.hand.AddSurface(Sheet(length * (i % 2), length * (i / 2)), 3, 3));
  // Any number other than 2 takes the second branch, which reads four sheets, so callers pass 2 or
  // 4.
  if (number == 2)
    net.Edit({sheets[0], sheets[1]}, {length, 495, 0});
  else
    net.Edit({sheets[0], sheets[1], sheets[2], sheets[3]}, {length, 495, 0});
  net.hand.Push("GlobalButton");
  // The hand takes hold at y = 403, between the points at 400 and 410, so the line is grasped and
  // not a single point.
  net.Take({length, 403, 0});
  const VEXMathGridOfPoints left = ControlPointWriter::Read(sheets[0]), right = ControlPointWriter::Read(sheets[1]);
  // Point (99, 40) goes from (990, 400) to (1000, 410), and the first line of the other sheet must
  // still lie on it within 0.001, so the joint hasn't opened.
  Demand(left(99, 40).DistanceTo({length + 10, 410, 0}) < 0.01 && left(99, 40).DistanceTo(right(0, 40)) < 0.001,
         "the common border did not follow the hand");
  Report(state, path, Milliseconds(16), net.TimeSteps());
}
void TwoJoined(benchmark::State& state) { Linked(state, "a drag of two joined sheets", 2); }
void FourLinked(benchmark::State& state) { Linked(state, "a drag of four linked sheets", 4); }
VEX_BENCHMARK(TwoJoined);
VEX_BENCHMARK(FourLinked);

} // namespace
