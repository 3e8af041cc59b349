/*
 * Checks where two bodies meet, either in space or along a direction, and which result lies on
 * which body. Meet creates an operator for a pair and wraps it so that it is released through
 * Remove, then the tests run it and measure what it returns. Results fetched for the first or
 * second body outlive the operator and must be removed by the caller, which the object counts
 * confirm.
 */
#include "VEXKyIntersectionOper.h"
#include "VEXKyTopologyServices.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class Intersection : public TopOperators {
protected:
  struct Deleter {
    void operator()(VEXKyIntersectionOper* made) const { Remove(made); }
  };
  using Meeting = std::unique_ptr<VEXKyIntersectionOper, Deleter>;
  Meeting Meet(VEXBody* first, VEXBody* second, unsigned char mode = 0, const VEXMathDirection* along = nullptr) {
    VEXKyIntersectionOper* made = nullptr;
    EXPECT_EQ(VEXCreateTopKyIntersectionOp(&factory, &data, first, second, mode, along, made), S_OK);
    return Meeting(made);
  }
  // Adds up the edges only, so a meeting in single points has length 0.
  static double LengthOf(const VEXBody* wires) {
    double length = 0;
    for (const VEXCell* edge : All(wires, 1))
      length += static_cast<const VEXEdge*>(edge)->GetLength();
    return length;
  }
  // Changes the body itself and returns it for use in the table below. The case there has a square
  // of its own, so that the shared floor stays as it is.
  VEXBody* Exact(VEXBody* body) {
    body->SetExact(1);
    return body;
  }
};

} // namespace

TEST_F(Intersection, InSpaceBodiesMeetWithinTheTolerance) {
  const double slope = std::tan(5 * VEXPI / 180);
  VEXBody *floor = Square(0), *wire = Line({-5, 5, 0}, {5, 5, 0});
  const struct {
    const char* what;
    VEXBody *first, *second;
    int answer;
    unsigned char isTrue;
    // The wire covers x = -5 to 5 and the floor begins at x = 0, so they share 5. A height of 5e-4
    // still counts as lying on the face, one of 0.1 does not.
    double length; // shared
  } cases[] = {{"a wire on a face", wire, floor, 1, 0, 5},
               {"near it", Line({2, 5, 5e-4}, {6, 5, 5e-4}), floor, 1, 0, 4},
               {"short, but all of it", Line({2, 5, 0}, {2.05, 5, 0}), floor, 1, 0, 0.05},
               {"above it", Line({2, 5, 0.1}, {6, 5, 0.1}), floor, 0, 0, 0},
               {"through it, at 5 degrees", Line({0, 5, -5 * slope}, {10, 5, 5 * slope}), floor, 0, 0, 0},
               {"on a face that is met directly", wire, Exact(Square(0)), 1, 1, 5},
               {"a face and a wire through it", floor, Line({5, 5, -1}, {5, 5, 1}), 1, 1, 0},
               {"two wires", wire, Line({1, 4, 0}, {1, 6, 0}), 1, 1, 0},
               {"two faces in one plane", floor, Square(5), 0, 0, 0},
               {"a wire and its end", wire, Point({5, 5, 0}), 1, 0, 0},
               {"a point beside a wire", Point({0, 5.1, 0}), wire, 0, 0, 0},
               {"a wire and a point beside it", wire, Point({0, 5.1, 0}), 0, 0, 0},
               {"two points", Point({0, 0, 0}), Point({0, 0, 0}), -1, 0, 0},
               {"a point on a face", Point({5, 5, 0}), floor, -1, 0, 0}};
  for (const auto& c : cases) {
    const int before = factory.GetNumberOfObjects();
    Meeting meeting = Meet(c.first, c.second);
    EXPECT_EQ(meeting->Run(), c.answer) << c.what;
    // A second run must give the same answer, and the count at the end shows that it leaves no
    // extra objects.
    EXPECT_EQ(meeting->Run(), c.answer) << c.what << ", once more";
    // Neither 0 nor 1, so that an answer that was never written is noticed.
    unsigned char isTrue = 7;
    EXPECT_EQ(meeting->IsTrueIntersection(isTrue), S_OK);
    EXPECT_EQ(isTrue, c.isTrue) << c.what;
    EXPECT_NEAR(LengthOf(meeting->GetResult()), c.length, 0.002) << c.what;
    // Starts as a real body because a refused call must reset it to null.
    VEXBody *on = floor, *again = nullptr;
    EXPECT_EQ(meeting->GetResultOnSecondBody(on), c.answer == 1 ? S_OK : E_FAIL) << c.what;
    EXPECT_EQ(on != nullptr, c.answer == 1) << c.what;
    EXPECT_TRUE(!on || on != meeting->GetResult()) << c.what;
    meeting->GetResultOnSecondBody(again);
    EXPECT_EQ(again, on) << c.what;
    // The operator goes first: the fetched body has to survive it and is then removed on its own.
    meeting.reset();
    factory.Remove(on, 1); // the caller's
    EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.what;
  }
}

TEST_F(Intersection, AlongADirectionEachBodyGetsThePlaceOnItself) {
  const VEXMathDirection along(1, 0, 1);
  VEXBody *low = Line({0, 0, 0}, {100, 0, 0}), *high = Line({50, -5, 10}, {50, 5, 10});
  const int before = factory.GetNumberOfObjects();
  Meeting meeting = Meet(low, high, 1, &along);
  EXPECT_EQ(meeting->Run(), 1);
  VEXBody *onLow = nullptr, *onHigh = nullptr;
  ASSERT_EQ(meeting->GetResultOnFirstBody(onLow), S_OK);
  ASSERT_EQ(meeting->GetResultOnSecondBody(onHigh), S_OK);
  // From (40, 0, 0), ten steps of (1, 0, 1) lead to (50, 0, 10) on the high wire, so each body
  // gets its own end of that path.
  EXPECT_NEAR(GetPointFromBody(onLow)->GetMathPoint().DistanceTo({40, 0, 0}), 0, 1e-6);
  EXPECT_NEAR(GetPointFromBody(onHigh)->GetMathPoint().DistanceTo({50, 0, 10}), 0, 1e-6);
  meeting.reset();
  factory.Remove(onLow, 1);
  factory.Remove(onHigh, 1);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  EXPECT_EQ(Meet(low, high, 1)->Run(), 0); // which direction?
  // From z = 30 the direction leads down to x - 30: this wire lands at -30 to -27, beside the
  // square, and the next one at 1 to 4, on it.
  EXPECT_EQ(Meet(Line({0, 0, 30}, {3, 0, 30}), Square(0), 1, &along)->Run(), 0);
  EXPECT_EQ(Meet(Line({31, 1, 30}, {34, 1, 30}), Square(0), 1, &along)->Run(), 1);
}

TEST_F(Intersection, WhatIsEmptyMeetsNothing) {
  VEXKyIntersectionOper* made = nullptr;
  EXPECT_EQ(VEXCreateTopKyIntersectionOp(&factory, nullptr, factory.CreateBody(), Square(0), 0, nullptr, made), E_FAIL);
  // The call reports E_FAIL and still hands over an operator, which therefore needs its owner too.
  const Meeting meeting(made);
  ASSERT_TRUE(meeting);
  EXPECT_NE(meeting->Run(), 1);
}

TEST_F(Intersection, TheJournalLeadsToWhatIsLeft) {
  VEXBody *wire = Line({-5, 5, 0}, {5, 5, 0}), *floor = Square(0);
  const Meeting meeting = Meet(wire, floor);
  VEXBody* on = nullptr;
  ASSERT_EQ(meeting->Run(), 1);
  ASSERT_EQ(meeting->GetResultOnSecondBody(on), S_OK);
  VEXListPtrVEXGeometry made;
  journal.FindLasts(All(wire, 1)[1], made);
  // The lists returned by All here count from one, so both indices mean the first edge.
  EXPECT_TRUE(made.Locate(All(on, 1)[1]));
}
