/*
 * Follows a graphic rep from the interactive object that holds it to the viewer and to its end. A
 * counter of living dots tells when a rep is gone, and an adapter bound to the object's interface
 * hands the viewer whatever rep the object holds now. The count is read after an event scope has
 * closed, since releases may take effect there.
 */
#include <gtest/gtest.h>

#include "VEX3DBagRep.h"
#include "VEX3DPointRep.h"
#include "VEXEventScope.h"
#include "VEXExtIVisu.h"
#include "VEXIKyRepsContainer.h"
#include "VEXISO.h"
#include "VEXKy3DISO.h"
#include "VEXVizViewer.h"

namespace {

int alive = 0;

class Dot : public VEX3DPointRep {
public:
  Dot() : VEX3DPointRep(VEXMathPointf(0, 0, 0)) { ++alive; }
  ~Dot() override { --alive; }
};

/// Shows a member of a set as the library does.
class Visu : public VEXClass<Visu, VEXExtIVisu> {
public:
  static constexpr const char* Extends = "VEXKy3DISO";
  // Asked anew at each call, so a rep that is set after the member has joined the set is found as
  // well.
  VEXRep* BuildRep() override { return _rep = static_cast<VEXKy3DISO*>(GetImpl())->GetRep(); }
  VEXRep* GiveRep() override { return BuildRep(); }
  VEXRep* GetRep() override { return BuildRep(); }
  int ModifyRep(const VEXNotification&) override { return 1; }
  void UnreferenceRep() override { static_cast<VEXKy3DISO*>(GetImpl())->SetRep(nullptr); }
};
const VEXFillDictionary bound(Visu::MetaObject(), VEXI3DGeoVisu::MetaObject(), &VEXVisuAdapter<VEXI3DGeoVisu>::Create);

} // namespace

TEST(InteractiveSet, AMemberShowsTheRepThatItIsGiven) {
  VEXVizViewer viewer(200, 200);
  const auto set = VEXISO_var::Take(new VEXISO);
  set->ShowIn(&viewer);
  const auto member = VEXKy3DISO_var::Take(new VEXKy3DISO);
  set->AddElement(member);
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  member->SetRep(new Dot);
  set->UpdateElement(member);
  EXPECT_EQ(viewer.GetDrawnItems().size(), 1u);
  set->RemoveElement(member);
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  // Leaving the set clears the screen but does not end the rep, because the member still holds it.
  EXPECT_EQ(alive, 1);
}

TEST(InteractiveSet, AMemberIsGivenItsBagThroughItsInterface) {
  auto* dot = new Dot;
  const VEXIKyRepsContainer_var container(VEXKy3DISO_var::Take(new VEXKy3DISO(dot)));
  ASSERT_TRUE(container);
  EXPECT_EQ(container->GetBagRep(), nullptr); // a rep, but no bag
  auto* bag = new VEX3DBagRep;
  bag->AddChild(dot);
  container->SetBagRep(bag);
  EXPECT_EQ(container->GetBagRep(), bag);
}

TEST(InteractiveSet, TheLastReleaseEndsARepWithoutAnotherFather) {
  const auto after = [](auto act) {
    {
      const VEXEventScope scope;
      act();
    }
    // Read outside the inner block, when the scope and what waited for its end are done.
    return alive;
  };
  // The counter is shared by the whole program, so the numbers below hold only if it starts at 0.
  ASSERT_EQ(after([] {}), 0);
  EXPECT_EQ(after([] { VEXKy3DISO_var::Take(new VEXKy3DISO(new Dot)); }), 0);
  EXPECT_EQ(after([] { // its owner was first, an event ago
              auto* dot = new Dot;
              auto* member = new VEXKy3DISO(dot);
              dot->Destroy();
              VEXEventScope::AtEnd([member] { member->Release(); });
            }),
            0);
  auto* bag = new VEX3DBagRep;
  EXPECT_EQ(after([bag] {
              auto* dot = new Dot;
              bag->AddChild(dot);
              VEXKy3DISO_var::Take(new VEXKy3DISO(dot));
            }),
            1);
  EXPECT_EQ(after([bag] { bag->Destroy(); }), 0);
}
