/*
 * Tests three helpers: a stack of saved levels for undo and redo, a buffer that puts geometry back
 * as it was, and a list whose nodes own their followers. The first two are given pointers to
 * variables or objects, which the tests change and then restore and compare. Small records and
 * nodes count themselves in one shared counter, which must be back at zero once their owners are
 * gone.
 */
#include <gtest/gtest.h>

#include "VEXGeoFactory.h"
#include "VEXKyBackUpStack.h"
#include "VEXKyBufferOfGeometry.h"
#include "VEXKyChainedList.h"

namespace {

int alive = 0, refreshed = 0;

/// Backs up a number.
struct Record : VEXKyBackUp {
  int state;
  explicit Record(int state) : state(state) { ++alive; }
  ~Record() override { --alive; }
  void Refresh() override { refreshed = state; }
  VEXKyBackUp* Duplicate() const override { return new Record(state); }
  // The cast is unchecked, here and in IsEqual, so a record may only be paired with another of its
  // own kind.
  void Copy(const VEXKyBackUp* other) override { state = static_cast<const Record*>(other)->state; }
  int IsEqual(const VEXKyBackUp* other) const override { return state == static_cast<const Record*>(other)->state; }
  VEXString ClassName() const override { return "Record"; }
};

struct Node : VEXKyChainedList {
  Node() { ++alive; }
  ~Node() override { --alive; }
};

constexpr auto next = VEXKyBackUpNextLevel, same = VEXKyBackUpSameLevel;
constexpr auto reapply = VEXKyBackUpReapply, copyOnly = VEXKyBackUpCopyOnly;

} // namespace

TEST(BackUpStack, MovesVariablesThroughTheirLevels) {
  int count = 1;
  double sizes[] = {1.5, NAN};
  VEXKyBackUpStack stack(1, &count, 2, sizes, 0, nullptr);
  // Creating the stack already saved level 1, so there is nothing before it and Undo reports 1.
  EXPECT_EQ(stack.Undo(reapply, next), 1);
  for (int level = 2; level <= 3; ++level) {
    count = level;
    sizes[0] = 1.5 * level;
    EXPECT_EQ(stack.Save(next), 0);
  }
  EXPECT_EQ(stack.Undo(reapply, same), 0); // two back
  EXPECT_EQ(count, 1);
  EXPECT_EQ(stack.IsChanged(VEXKyBackUpInteger, 0), 1);
  EXPECT_EQ(stack.IsChanged(VEXKyBackUpDouble, 1), 1); // no number equals none
  EXPECT_EQ(stack.Redo(reapply), 0);
  EXPECT_EQ(count, 2);
  EXPECT_EQ(sizes[0], 3);
  // Two back from level 2 would be level 0, so the step is refused with 2 and the variables stay
  // as they are.
  EXPECT_EQ(stack.Undo(reapply, same), 2);
  EXPECT_EQ(count, 2);
  EXPECT_EQ(stack.Restore(0, reapply), 1);
  EXPECT_EQ(stack.Restore(4, reapply), 1);
  count = 20;
  stack.Save(same); // rewrites level 2 and drops level 3
  EXPECT_EQ(stack.Redo(reapply), 1);
  EXPECT_EQ(stack.Restore(1, reapply), 0);
  EXPECT_EQ(count, 1);
  EXPECT_EQ(stack.Redo(reapply), 0);
  EXPECT_EQ(count, 20);
  // One past the last integer, a negative index and a kind that isn't watched all give -1.
  for (auto [type, index] : {std::pair(VEXKyBackUpInteger, 1), {VEXKyBackUpDouble, -1}, {VEXKyBackUpRecord, 0}})
    EXPECT_EQ(stack.IsChanged(type, index), -1);
}

TEST(BackUpStack, KeepsDuplicatesOfRecordsAndPutsThemBack) {
  refreshed = 0;
  {
    Record first(1), second(2);
    VEXKyBackUp* watched[] = {&first, nullptr};
    VEXKyBackUpStack stack(0, nullptr, 0, nullptr, 2, watched);
    first.state = 5;
    watched[1] = &second; // read anew at each save
    stack.Save(next);
    second.state = 3;
    EXPECT_EQ(stack.Undo(copyOnly, next), 0);
    EXPECT_EQ(first.state, 1);
    EXPECT_EQ(refreshed, 0);
    EXPECT_EQ(second.state, 3); // it had no state then
    EXPECT_EQ(stack.IsChanged(VEXKyBackUpRecord, 0), 1);
    EXPECT_EQ(stack.IsChanged(VEXKyBackUpRecord, 1), 0);
    EXPECT_EQ(stack.Redo(reapply), 0);
    EXPECT_EQ(first.state, 5);
    // Level 2 was saved while the second record held 2, so the 3 set since then is overwritten.
    EXPECT_EQ(second.state, 2);
    // The records are refreshed in array order, so the last to report is the second, with 2.
    EXPECT_EQ(refreshed, 2);
    // An emptied slot is passed over, and the undo still succeeds.
    watched[0] = nullptr;
    EXPECT_EQ(stack.Undo(reapply, next), 0);
    EXPECT_EQ(stack.IsChanged(VEXKyBackUpRecord, 0), 1);
  }
  // The stack was destroyed before the records it watches, and its duplicates had to go with it.
  EXPECT_EQ(alive, 0);
}

TEST(BackUpStack, PutsAllBackThoughRefreshedObjectsCauseASave) {
  static VEXKyBackUpStack* history;
  struct Talkative : Record {
    using Record::Record;
    void Refresh() override { history->Save(same); }
    VEXKyBackUp* Duplicate() const override { return new Talkative(state); }
  };
  Talkative first(1), second(1);
  VEXKyBackUp* watched[] = {&first, &second};
  VEXKyBackUpStack stack(0, nullptr, 0, nullptr, 2, watched);
  history = &stack;
  first.state = second.state = 2;
  stack.Save(next);
  // Both values must be back before the first Refresh: otherwise its save would catch the first
  // object at 1 and the second still at 2.
  stack.Undo(reapply, next);
  EXPECT_EQ(first.state * 10 + second.state, 11);
  stack.Redo(copyOnly);
  stack.Undo(copyOnly, next); // what was saved meanwhile
  EXPECT_EQ(first.state * 10 + second.state, 11);
}

TEST(BufferOfGeometry, PutsSurfacesBackWithTheirWeights) {
  VEXGeoFactory factory;
  VEXMathGridOfPoints points(3, 4);
  std::vector<double> weights; // along U first
  for (int j = 0; j < 4; ++j)
    for (int i = 0; i < 3; ++i) {
      points(i, j) = {1.0 * i, 2.0 * j, 0.1 * i * j};
      // At i = 2, j = 1 the weight is 1 + 2 + 10 = 13, read back below as the third along U and
      // the second along V, counted from 1.
      weights.push_back(1 + i + 10 * j);
    }
  VEXNurbsSurface* surface =
      factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2, 0, 2), 1, points, weights.data());
  int flag = 3;
  VEXKyBufferOfGeometry buffer(surface, &flag);
  const VEXMathPoint before = surface->EvalPoint(surface->CreateParam(0.3, 0.6));

  // A smaller grid without weights, so Apply has to bring back the sizes and weights as well as
  // the points.
  surface->Set(VEXKnotVector(1), VEXKnotVector(1), 0, VEXMathGridOfPoints(2, 2), nullptr);
  flag = 0;
  buffer.Apply();
  EXPECT_EQ(flag, 3);
  EXPECT_LT(surface->EvalPoint(surface->CreateParam(0.3, 0.6)).DistanceTo(before), 1e-12);
  EXPECT_EQ(surface->GetOneWeight(3, 2), 13);
  EXPECT_EQ(buffer.GetArrayOfPoints()->GetNbColumns(), 4);
  EXPECT_EQ(buffer.GetArrayOfParams(), nullptr);
}

TEST(BufferOfGeometry, PutsCurvesBackInSpaceAndOnSurfaces) {
  VEXGeoFactory factory;
  const VEXMathPoint points[] = {{0, 0, 0}, {1, 2, 0}, {2, -1, 1}, {3, 0, 0}, {4, 1, 5}};
  const double weights[] = {1, 2, 1, 0.5, 1}, uv[] = {0, 0, 1, 5, 2, 0, 3, 1, 4, 2};
  VEXSurface* plane = factory.CreatePlane(VEXMathPlane());
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3, 0, 2), 1, VEXMathSetOfPoints(5, points), weights);
  VEXPNurbs* pcurve = factory.CreatePNurbs(VEXKnotVector(3, 0, 2), 1, uv, weights, plane);
  for (VEXCurve* either : {static_cast<VEXCurve*>(curve), static_cast<VEXCurve*>(pcurve)}) {
    VEXKyBufferOfGeometry buffer(either, nullptr);
    const VEXMathPoint before = either->EvalPoint(either->CreateParam(0.4));
    curve->Set(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, points), nullptr);
    pcurve->Set(VEXKnotVector(1), 0, uv, nullptr, plane);
    buffer.Apply();
    EXPECT_LT(either->EvalPoint(either->CreateParam(0.4)).DistanceTo(before), 1e-12) << either->IsA();
    // A curve in space keeps points and one on a surface keeps u, v pairs, so each time just one
    // of the arrays exists.
    EXPECT_EQ(buffer.GetArrayOfPoints() != nullptr, either == curve);
    EXPECT_EQ(buffer.GetArrayOfParams() != nullptr, either == pcurve);
  }
}

TEST(BufferOfGeometry, RemembersWhatReachesBeyondTheCell) {
  VEXGeoFactory factory;
  const VEXMathPoint points[] = {{0, 0, 0}, {1, 2, 0}, {2, -1, 1}};
  VEXMathGridOfPoints grid(3, 3);
  for (int i = 0; i < 9; ++i)
    grid.SetPoint(i / 3, i % 3, {1.0 * (i / 3), 1.0 * (i % 3), 0});
  VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, grid, nullptr);
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(2), 0, VEXMathSetOfPoints(3, points), nullptr);
  surface->SetExtrapolated(1, {surface->CreateParam(0, 0), surface->CreateParam(0.5, 1)});
  curve->SetExtrapolated(0, {curve->CreateParam(0.5), curve->CreateParam(1)});
  VEXKyBufferOfGeometry ofSurface(surface, nullptr), ofCurve(curve, nullptr);
  surface->CopyMargins({}); // both are cut back
  curve->CopyMargins({});
  ofSurface.Apply();
  ofCurve.Apply();
  EXPECT_TRUE(surface->IsExtrapolated(1));
  EXPECT_TRUE(curve->IsExtrapolated(0));
  EXPECT_FALSE(surface->IsExtrapolated(0) || curve->IsExtrapolated(1));
  VEXSurLimits limits;
  surface->GetInitialLimits(limits);
  double low[2], high[2];
  limits.GetExtremities(low[0], low[1], high[0], high[1]);
  // The limit set above at 0.5 along U is back, not just the flag for being extrapolated.
  EXPECT_EQ(high[0], 0.5);
}

TEST(BufferOfGeometry, PutsAnAxisAndAParameterBack) {
  VEXMathAxis axis;
  VEXSurParam param(1, 0.2, 1, 0.7);
  VEXKyBufferOfGeometry buffer(&axis, &param);
  axis.SetOrigin({1, 2, 3});
  param = {};
  buffer.Apply();
  EXPECT_EQ(axis.GetOrigin(), VEXMathO);
  EXPECT_EQ(param.GetV(), 0.7);
  // With no geometry and no flag to hold, Apply has nothing to put back and must simply return.
  VEXKyBufferOfGeometry(static_cast<VEXGeometry*>(nullptr), nullptr).Apply();
}

TEST(ChainedList, OwnsWhatComesAfter) {
  auto *first = new Node, *second = new Node, *third = new Node, *fourth = new Node;
  first->InsertAfter(third);
  // Gives first, second, third; the null insert after it changes nothing, and fourth then goes to
  // the end.
  third->InsertBefore(second);
  first->InsertAfter(nullptr);
  third->InsertAfter(fourth);
  // The size is counted from the asked node on: second, third and fourth.
  EXPECT_EQ(second->GetSize(), 3);
  EXPECT_EQ(first->GetNext(), second);
  third->RemoveFromList();
  EXPECT_EQ(fourth->GetPrevious(), second);
  // Once taken out, a node is no longer owned by the list and has to be deleted by itself.
  delete third;
  delete fourth;
  EXPECT_EQ(second->GetSize(), 1);
  Node* last = second;
  // In a chain this long, destructors that each delete the next would nest 200,000 calls deep and
  // could exhaust the stack.
  for (int i = 0; i < 200000; ++i) {
    auto* node = new Node;
    last->InsertAfter(node);
    last = node;
  }
  delete first;
  EXPECT_EQ(alive, 0);
}
