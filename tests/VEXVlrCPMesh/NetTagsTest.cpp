/*
 * Clicks on and sets the tags that show orders and continuities beside a shape, then checks the
 * feature, the drawn texts and the undo steps. The tags are manipulators with a witness as father;
 * they are given a feature as support, write a chosen order into it and notify the father. Sizes
 * are read back from the feature itself, so a tag that only changes its text would be found out.
 * Each test gives up its manipulator by request at the end.
 */
#include "Nets.h"
#include "VEXDiaNoEngine.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKyCPContinuityModification.h"
#include "VEXKyCPNetData.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyOrderManipulator.h"
#include "VEXWitness.h"

namespace {

/// The tags of a sheet and a curve with four control points each way.
struct NetTags : testing::Test {
  // The view is scaled to 5 pixels a millimetre, and both kinds of tags are switched on in the
  // global settings before a test makes its manipulator.
  NetTags() {
    hand.Look({0, 0, -1}, {0, 1, 0});
    hand.Scale(0.2);
    hand.Centre({15, 15, 0});
    settings->SetOrderShowMode(1, 1);
    settings->SetContinuityShowMode(1, 1);
  }
  static std::pair<int, int> SizeOf(const VEXISpecObject_var& feature) {
    VEXMathGridOfPoints grid;
    VEXKyCPServices::DecodeSpecGrid(feature, grid, 1, 0);
    return {grid.GetNbRows(), grid.GetNbColumns()};
  }
  // Clicks a little to the right of where the first tag with exactly this text begins. If there is
  // none, the test fails and lists the texts that are drawn.
  void Click(const char* text) {
    std::string there;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing && item.text == text)
        return hand.Click({item.pixels[0].x + 3, item.pixels[0].y});
      else if (item.kind == VEXDrawnItem::Writing)
        there += item.text.ConvertToChar() + std::string("; ");
    FAIL() << text << " isn't there, but " << there;
  }
  int CountObjects() { return hand.Factory()->GetNumberOfObjects(); }

  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  VEXWitness ear;
  VEXDriver hand;
  VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4));
};

} // namespace

TEST_F(NetTags, AChosenOrderIsWrittenBeforeTheFatherHearsOfIt) {
  const std::pair<VEXISpecObject_var, const char*> shapes[] = {
      {sheet, "U: 4"}, {hand.AddCurve({{0, -20, 0}, {10, -15, 0}, {20, -15, 0}, {30, -20, 0}}), "Control points: 4"}};
  for (const auto& [feature, tag] : shapes) {
    auto* orders = new VEXKyOrderManipulator(&ear, 1);
    orders->StackURTransactions(1);
    EXPECT_TRUE(SUCCEEDED(orders->SetSupport(feature)));
    std::pair<int, int> told;
    // A name from a structured binding can't be captured by a lambda before C++20, so it gets a
    // plain reference.
    const VEXISpecObject_var& shape = feature;
    ear.Then([&](VEXCommand*, VEXNotification* event) {
      if (event == orders->GetDegreeModifNotification())
        told = SizeOf(shape);
    });
    const auto before = SizeOf(feature);
    Click(tag);
    EXPECT_NE(told, before);
    EXPECT_EQ(SizeOf(feature), told);
    hand.Undo();
    EXPECT_EQ(SizeOf(feature), before);
    hand.Redo();
    EXPECT_EQ(SizeOf(feature), told);
    orders->RequestDelayedDestruction();
  }
}

TEST_F(NetTags, AnOrderOfARemovedFeatureIsNoStep) {
  auto* orders = new VEXKyOrderManipulator(&ear, 1);
  orders->StackURTransactions(1);
  orders->SetSupport(sheet);
  // The numbers are one less than the control points that result: 5 and 3 give 6 by 4.
  orders->SetSelectedOrders(5, 3); // by a library, while no event is under way
  EXPECT_EQ(SizeOf(sheet), std::pair(6, 4));
  const VEXISpecObject_var other = hand.AddSurface(Net(3, 3));
  VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr))->Delete(other);
  orders->SetSupport(other);
  // Neither an order for the deleted feature nor one without any support may leave a step, as the
  // single undo below has to reach the change of the sheet.
  orders->SetSelectedOrders(4, 4);
  orders->SetSupport({});
  orders->SetSelectedOrders(3, 3);
  hand.Undo();
  EXPECT_EQ(SizeOf(sheet), std::pair(4, 4));
  orders->RequestDelayedDestruction();
}

TEST_F(NetTags, TagsGoWithTheirFeatureAndComeBackWithIt) {
  auto* orders = new VEXKyOrderManipulator(&ear, 1);
  orders->StackURTransactions(1);
  orders->SetSupport(sheet);
  {
    // The deletion gets a transaction of its own inside an event, so that one undo brings the
    // sheet back. The block ends the event before the picture is looked at.
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr))->Delete(sheet);
  }
  for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
    EXPECT_NE(item.text, "U: 4");
  hand.Undo();
  EXPECT_EQ(SizeOf(sheet), std::pair(4, 4));
  // The tag must not only be drawn again but also work: a click takes U from 4 to 5.
  Click("U: 4");
  EXPECT_EQ(SizeOf(sheet), std::pair(5, 4));
  orders->RequestDelayedDestruction();
}

TEST_F(NetTags, NothingStaysInThePart) {
  const int before = CountObjects();
  auto* orders = new VEXKyOrderManipulator(&ear, 0);
  orders->SetSupport(sheet);
  // Giving the same support twice must not leave anything extra behind either.
  orders->SetSupport(sheet);
  orders->CleanDependencies();
  orders->RequestDelayedDestruction();
  EXPECT_EQ(CountObjects(), before);
}

TEST_F(NetTags, ContinuitiesHaveTheShortNamesOfTheCommand) {
  auto* tags = new VEXKyCPContinuityModification(&ear);
  EXPECT_TRUE(SUCCEEDED(tags->SetSupport(sheet)));
  tags->SetContinuities(0, 1, 2, 3, 1);
  std::vector<std::string> texts;
  for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
    if (item.kind == VEXDrawnItem::Writing)
      texts.emplace_back(item.text.ConvertToChar());
  // Compared in any order, since only the four names matter and not which is drawn first.
  EXPECT_THAT(texts, testing::UnorderedElementsAre("F", "G0", "G1", "G2"));
  EXPECT_TRUE(FAILED(tags->SetSupport({})));
  tags->SetSupport(sheet);
  tags->CleanDependencies();
  const VEXKyCPNetData data(sheet); // a change brings no tags back
  // The net is only shifted by 1 mm and keeps its size, so the knots read from the sheet still
  // fit.
  VEXKyCPServices::ModifyGeometry(sheet, Net(4, 4, {1, 0, 0}), data.u.get(), data.v.get(), 0, nullptr, 1, 0);
  for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
    EXPECT_NE(item.kind, VEXDrawnItem::Writing);
  tags->RequestDelayedDestruction();
}
