/*
 * Checks how a set of draggable points numbers its members and under which number it reports,
 * while points are inserted, adopted, hidden and removed. The helper adds points to one set and,
 * during a simulated drag, writes down the set's current number at its begin, move and end events.
 * Numbers start at 1 and follow the order in the set, so an insertion or removal renumbers the
 * points behind it. What a test expects therefore hangs on the calls made before it in the same
 * scene.
 */
#include "Translator.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySetOfPointTranslator.h"
#include "VEXKyTopologyServices.h"

namespace {

struct SetOfTranslators : TranslatorHand {
  using TranslatorHand::TranslatorHand;
  int Add(double x, int position) {
    VEXMathPoint at(x, 0, 0);
    VEXMathDirection right(1, 0, 0), up(0, 1, 0);
    return points->Add(at, &right, &up, position);
  }
  /// The numbers under which its drag was told.
  std::vector<int> Drag(double x) {
    std::vector<int> told;
    ear.Then([&](VEXCommand* from, VEXNotification* what) {
      if (from == points && (what->IsA() == begins || what->IsA() == moves || what->IsA() == ends))
        told.push_back(points->GetCurrentIndex());
    });
    hand.Drag({x, 0, 0}, {x, 30, 0}, VEXNoKey, 1);
    // The callback holds a reference to the local vector, so it has to be gone before this method
    // returns.
    ear.Then({});
    return told;
  }
  VEXKySetOfPointTranslator* points = new VEXKySetOfPointTranslator(&ear);
};

using Numbers = std::vector<int>;

} // namespace

TEST(SetOfTranslatorsTest, PointsComeBehindOrBetweenTheOthers) {
  SetOfTranslators s;
  struct Case {
    double x;
    int wished, position;
  };
  // A wished place of -1 appends, and one beyond the end does the same: 9 becomes 3 when two
  // points are there. 0 and -2 are refused with -1 and must leave both the count and the list of
  // children as they were. The last two cases push others back: -100 goes in at 1, then 50 at 3,
  // between 0 and 100.
  for (const auto& [x, wished, position] :
       {Case{0, -1, 1}, {100, 2, 2}, {200, 9, 3}, {300, 0, -1}, {300, -2, -1}, {-100, 1, 1}, {50, 3, 3}}) {
    const int before = s.points->GetNumberOfTranslator(),
              children = static_cast<int>(s.points->GetCommandList().size());
    EXPECT_EQ(s.Add(x, wished), position) << wished;
    EXPECT_EQ(s.points->GetNumberOfTranslator(), before + (position > 0));
    EXPECT_EQ(s.points->GetCommandList().size(), static_cast<unsigned>(children + (position > 0)));
  }
  const double places[] = {-100, 0, 50, 100, 200};
  for (int i = 1; i <= 5; ++i)
    ExpectAt(s.points->GetTranslator(i)->GetPosition(), {places[i - 1], 0, 0}, 1e-9);
  EXPECT_EQ(s.points->Add(static_cast<VEXKyPointTranslator*>(nullptr), -1), -1);
}

TEST(SetOfTranslatorsTest, EachReportsUnderItsPresentNumber) {
  for (const VEXMathTransformation& placement : placements) {
    SetOfTranslators s(placement);
    for (const double x : {0, 100, 200})
      s.Add(x, -1);
    // One number each for the begin, the single move and the end.
    EXPECT_EQ(s.Drag(100), (Numbers{2, 2, 2}));
    // With a new first point, the one at 200 goes from number 3 to 4.
    s.Add(-100, 1);
    EXPECT_EQ(s.Drag(200), (Numbers{4, 4, 4}));
    s.points->RemoveTranslator(1);
    // The current point was number 4. Removing the first one must lower the current number too, so
    // that it still means the same point.
    EXPECT_EQ(s.points->GetCurrentIndex(), 3);
    EXPECT_EQ(s.Drag(0), (Numbers{1, 1, 1}));
    EXPECT_EQ(s.Drag(-100), Numbers{});
    s.points->InvertSensitivity();
    // The drag above left the first point at y = 30. It is put back to the origin, where the next
    // drags reach for it, so that their silence can only come from the switched sensitivity.
    VEXMathPoint back(0, 0, 0);
    s.points->Modify(1, back, nullptr, nullptr);
    EXPECT_EQ(s.Drag(0), Numbers{}) << "hidden";
    s.points->InvertSensitivity();
    EXPECT_EQ(s.Drag(0), (Numbers{1, 1, 1}));
  }
}

TEST(SetOfTranslatorsTest, ADoubleClickIsPassedOnAndAnAdoptedPointBelongsToIt) {
  SetOfTranslators s;
  s.Free({50, 0, 0});
  s.Add(0, -1);
  // The adopted point already stands at 50. It takes number 1 from the point at 0 and gets the set
  // as its father.
  EXPECT_EQ(s.points->Add(s.point, 1), 1);
  EXPECT_EQ(s.point->GetFather(), s.points);
  s.Add(-100, -1);
  s.hand.DoubleClick({50, 0, 0});
  const std::vector<std::string> heard = s.ear.Heard();
  // Exactly one edit event must carry the set's name: none would mean that the double click was
  // lost, two that it was passed on twice.
  EXPECT_EQ(std::ranges::count(heard, std::string("VEXKySetOfPointTranslator ") + VEXManipulator::GetVEXEdit()), 1);
}

TEST(SetOfTranslatorsTest, PointsOnGeometryStandWhereTheyAreAsked) {
  SetOfTranslators s;
  VEXCurve* line = s.AddArc({{-100, 0, 0}, {100, 0, 0}});
  VEXSurface* flat = s.AddFlat(400, 200);
  VEXEdge* edge = nullptr;
  VEXBody* wire = CreateEdgeFromCurve(s.hand.Factory(), line, edge);
  VEXCrvParam onLine = line->CreateParam(0.25);
  VEXSurParam onFlat = flat->CreateParam(0.25, 0.5);
  s.points->Add(wire, 0.75, -1);
  s.points->Add(line, onLine, -1);
  s.points->Add(flat, onFlat, -1);
  // A ratio of 0.75 on the wire from -100 to 100 gives 50, and 0.25 on the line gives -50. On the
  // sheet, which is 400 wide, 0.25 gives -200 + 100 = -100.
  const double places[] = {50, -50, -100};
  for (int i = 1; i <= 3; ++i)
    ExpectAt(s.points->GetTranslator(i)->GetPosition(), {places[i - 1], 0, 0}, 1e-6);
  onFlat = flat->CreateParam(0.5, 0.5);
  s.points->ModifyCurrent(onFlat);
  ExpectAt(s.points->GetCurrentTranslator()->GetPosition(), {0, 0, 0}, 1e-6);
}

TEST(SetOfTranslatorsTest, ItsOwnerMayRemoveAPointOrTheSetWhileItIsTold) {
  for (const bool all : {false, true}) {
    SetOfTranslators s;
    s.Add(0, -1);
    s.Add(100, -1);
    // The removal happens inside the end event, while the set is still busy telling it, and the
    // index is read at that moment.
    s.ear.Then([&](VEXCommand*, VEXNotification* told) {
      if (told->IsA() != ends)
        return;
      if (all)
        s.points->RequestDelayedDestruction();
      else
        s.points->RemoveTranslator(s.points->GetCurrentIndex());
    });
    s.hand.Drag({0, 0, 0}, {0, 30, 0});
    s.Heard();
    s.hand.Drag({100, 0, 0}, {100, 30, 0}, VEXNoKey, 1);
    // With one point removed the other still answers; with the set destroyed nothing does.
    EXPECT_EQ(s.Heard().empty(), all);
    // This is where the first point was dropped, so a removed point that still reacted would be
    // heard here.
    s.hand.Click({0, 30, 0});
    EXPECT_TRUE(s.Heard().empty());
  }
}
