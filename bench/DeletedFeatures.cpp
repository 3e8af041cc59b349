/*
 * Sets the cost of deleting features, and of undoing and redoing a deletion, against the cost of
 * making them. Each benchmark fills a document through the driver, deletes through one shared
 * helper, compares the part's feature list with what it was before, and reports the time beside
 * the making time. The feature list has to be read between making and deleting, because the later
 * checks rest on it.
 */
#include "Measure.h"

#include "LifeCycleObject.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXPartContainer.h"

namespace {

// The report's text names 10,000 as well, so both must change together.
constexpr int Count = 10000;

template <class Act> double Time(Act act) {
  const double start = Now(Clock::Working);
  act();
  return Now(Clock::Working) - start;
}

// The new transaction starts ahead of the first removal. One undo can therefore take back all
// removals together and leave the earlier creation of the features alone.
void Delete(const std::vector<VEXISpecObject_var>& features) {
  const VEXEventScope act;
  VEXDiaNoEngine::NewTransaction();
  for (const VEXISpecObject_var& feature : features)
    LifeCycleObject_var(feature)->remove();
}

/// All curves are deleted in one step, which is taken back and done again, against making them.
void DeletedFeatures(benchmark::State& state) {
  VEXDriver driver;
  const VEXPartContainer& part = *driver.Document()->GetPartContainer();
  std::vector<VEXISpecObject_var> curves;
  const double making = Time([&] {
    const VEXEventScope act;
    for (int i = 0; i < Count; ++i)
      curves.push_back(driver.AddCurve({{0, 1. * i, 0}, {10, 1. * i, 0}}));
  });
  // A copy from before the deletion. Comparing it with the list after the undo checks the order of
  // the features as well as their number.
  const std::vector<VEXSpecObject_var> all = part.GetFeatures();
  Delete(curves);
  const double undo = Time([&] { driver.Undo(); });
  Demand(part.GetFeatures() == all, "deleted features don't come back to their places");
  const double redo = Time([&] { driver.Redo(); });
  // A difference is checked and not an empty list, since the part may hold features besides the
  // curves.
  Demand(part.GetFeatures().size() == all.size() - Count, "features aren't deleted again");
  // The slower of undo and redo is what counts.
  Report(state, "10,000 deleted features come back or go, against making them", TimesOther(2), std::max(undo, redo),
         making);
}
VEX_BENCHMARK(DeletedFeatures);

/// Which have nothing to do with them.
void DeletedBesideMatches(benchmark::State& state) {
  VEXDriver driver;
  VEXPartContainer* part = driver.Document()->GetPartContainer();
  // Ends are counted from 1: of a curve from x = 0 to x = 10, the match below asks for end 2, and
  // for end 1 of the curve beginning at x = 11.
  const auto endOf = [&](const VEXISpecObject_var& curve, int end) {
    VEXListPtrVEXCell vertices;
    FindBodyInSpec(curve)->GetAllCells(vertices, 0);
    return VEXIKyFeaturesFactory_var(part)->CreateBRepFeature(vertices[end], curve);
  };
  std::vector<VEXISpecObject_var> points;
  const double making = Time([&] {
    const VEXEventScope act;
    for (int i = 0; i < 3000; ++i)
      points.push_back(VEXIKyDatumFactory_var(part)->CreatePoint({1. * i, 0, 0}));
  });
  // Each pair has a row of its own at y = i, with a gap of 1 between target and source.
  for (int i = 0; i < 200; ++i) {
    const VEXEventScope act;
    const VEXISpecObject_var target = driver.AddCurve({{0, 1. * i, 0}, {10, 1. * i, 0}}),
                             source = driver.AddCurve({{11, 1. * i, 0}, {20, 1. * i, 0}});
    VEXIKyCstFactory_var(part)->CreateMatch(endOf(source, 1), endOf(target, 2), 1)->Update();
  }
  std::reverse(points.begin(), points.end()); // the last one first, as by a list of what was picked
  // Counted after the matches are made, because curves and matches add features too.
  const std::size_t before = part->GetFeatures().size();
  const double deleting = Time([&] { Delete(points); });
  Demand(part->GetFeatures().size() == before - points.size(), "points aren't deleted");
  Report(state, "3,000 points are deleted beside 200 matches, against making them", TimesOther(4), deleting, making);
}
VEX_BENCHMARK(DeletedBesideMatches);

} // namespace
