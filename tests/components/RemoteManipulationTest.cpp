/*
 * Drives a remote manipulator with a simulated mouse and reads back which mesh it enters,
 * activates and leaves. The fixture registers two meshes, which write the calls they get into one
 * shared string that the tests compare and empty. A key toggles the mode, so nothing is heard
 * before the first press. Other tests cut the mode short by cleaning, closing a view or destroying
 * a mesh.
 */
#include "Placement.h"
#include "VEX3DVisuHandle.h"
#include "VEXDriver.h"
#include "VEXKy3DPointRep.h"
#include "VEXKyRemoteManipulator.h"
#include "VEXManipulator.h"
#include "VEXWitness.h"

namespace {

constexpr int toggleKey = 0xF00000;

struct Remote : VEXKyRemoteManipulator {
  // The meshes register without naming a manipulator, so this object goes into the base's pointer
  // before either mesh exists.
  Remote() { _ptrKyRemoteManipulator = this; }
};

/// A line of two points, 200 long, at a height and a depth of the part.
struct Mesh : VEXKyBaseComponent {
  Mesh(VEXCommand* father, char name, double y, double z, std::string& heard)
      : VEXKyBaseComponent(father, "Mesh", 0), _name(name), _y(y), _z(z), _heard(heard) {}
  HRESULT GetGridForRemoteComputation(VEXMathGridOfPoints& grid, VEXKyManipulationFilter&) override {
    grid.Resize(1, 2);
    grid.SetPoint(0, 0, VEXMathPoint(-100, _y, _z));
    grid.SetPoint(0, 1, VEXMathPoint(100, _y, _z));
    return S_OK;
  }
  HRESULT PreactivateRemote(VEXCommand*, VEXNotification*, void*) override { return Say('+'); }
  HRESULT EndPreactivateRemote() override { return Say('-'); }
  HRESULT ActivateRemote(VEXManipulator*& manipulator) override {
    // Having no grip still counts as success: the manipulator is set to null and S_OK is returned.
    manipulator = hasGrip ? &grip : nullptr;
    return Say('!');
  }
  HRESULT DeactivateRemote() override { return Say('.'); }
  VEXManipulator grip{this, "Grip"};
  bool hasGrip = true;

private:
  // Adds the mesh's letter, a mark and a space, so 'l' being entered and then left reads "l+ l- ".
  HRESULT Say(char what) {
    _heard += {_name, what, ' '};
    return S_OK;
  }
  const char _name;
  const double _y, _z;
  std::string& _heard;
};

struct RemoteManipulation : testing::Test {
  explicit RemoteManipulation(const VEXMathTransformation& placement = {}) {
    hand.Place(placement);
    hand.Look(placement * VEXMathDirection(0, 0, -1), placement * VEXMathDirection(0, 1, 0));
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    for (Mesh* mesh : {&low, &deep})
      EXPECT_EQ(mesh->RegisterToRemoteManipulation(), S_OK);
  }
  std::string Move(double x, double y) {
    hand.Move({x, y, 0});
    return std::exchange(heard, "");
  }

  VEXDriver hand;
  VEXWitness ear;
  std::string heard;
  Remote remote;
  // Declared last, so the meshes are destroyed first, while the string they write to, the remote
  // and their father still exist.
  Mesh low{&ear, 'l', 0, 0, heard}, deep{&ear, 'd', 100, -500, heard};
};

struct RemoteInMovedPart : RemoteManipulation {
  RemoteInMovedPart() : RemoteManipulation(ShownTurned()) {}
};

} // namespace

// The meshes are seen at heights 0 and 100, so 20 is nearer to 'l' and 80 to 'd', though 'd' lies
// 500 deeper.
TEST_F(RemoteManipulation, TheMeshNearestToTheMouseIsTheCandidate) {
  VEXKyBaseComponent withoutMesh(&ear, "WithoutMesh", 0);
  withoutMesh.RegisterToRemoteManipulation();
  EXPECT_EQ(Move(-90, 20), "");
  hand.Key(toggleKey);
  EXPECT_EQ(Move(-90, 20), "l+ ");
  EXPECT_EQ(Move(-90, 80), "l- d+ ") << "its depth doesn't count";
  for (const bool hasGrip : {true, false}) { // it may do without one
    deep.hasGrip = hasGrip;
    hand.Down();
    hand.Up();
    EXPECT_NE(heard.find("d! "), std::string::npos) << heard;
    EXPECT_NE(heard.find("d. "), std::string::npos) << heard;
    heard.clear();
  }
  hand.Key(toggleKey);
  heard.clear();
  EXPECT_EQ(Move(-90, 20), "");
}

// Part and view get the same placement, so the same mouse positions must give the same answers as
// without it.
TEST_F(RemoteInMovedPart, TheMeshIsFoundWhereItIsSeen) {
  hand.Key(toggleKey);
  EXPECT_EQ(Move(-90, 20), "l+ ");
  EXPECT_EQ(Move(-90, 80), "l- d+ ");
}

TEST_F(RemoteManipulation, AComponentThatIsCleanedLeaves) {
  hand.Key(toggleKey);
  low.Clean();
  EXPECT_EQ(Move(-90, 20), "d+ ");
  EXPECT_EQ(remote.Unregister(&low), E_FAIL);
  EXPECT_EQ(remote.Unregister(nullptr), E_FAIL);
  EXPECT_EQ(remote.Register(nullptr), E_FAIL);
}

TEST_F(RemoteManipulation, ADragThatIsCutShortLeavesTheViewFree) {
  const std::function<void()> cuts[] = {[this] { hand.Key(toggleKey); }, [this] { low.Clean(); },
                                        [this] { remote.CleanDependancies(); }};
  VEX3DVisuHandle* target = nullptr;
  hand.Editor()->GetISO()->AddElement(target = new VEX3DVisuHandle(&ear, "Target", 1, 1, 1,
                                                                   new VEXKy3DPointRep({}, VEXSymbolType(5), 10),
                                                                   VEXManipulationGeometry::InPlane));
  target->SetPosition(VEXMathAxis({0, -100, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}));
  for (const auto& cut : cuts) {
    // The key toggles, so each round has to begin with the mode off.
    hand.Key(toggleKey);
    hand.Move({-90, 20, 0});
    hand.Down();
    hand.Move({-80, 20, 0});
    cut();
    // The drag is closed in order, deactivation before the end of preactivation, while the button
    // is still down.
    EXPECT_TRUE(heard.ends_with("l. l- ")) << heard;
    hand.Up();
    remote.RemoveForeground();
    ear.Heard();
    hand.Click({0, -100, 0});
    EXPECT_FALSE(ear.Heard().empty()) << "a click does nothing";
    // The cut by Clean took 'l' out of the remote, and the round after it needs the mesh again.
    low.RegisterToRemoteManipulation();
  }
}

TEST_F(RemoteManipulation, ItsViewMayClose) {
  hand.Key(toggleKey);
  hand.OpenView();
  remote.RemoveForeground();
  remote.CreateForeground();
  EXPECT_EQ(Move(-90, 20), "l+ ");
  hand.CloseView();
  EXPECT_EQ(Move(-90, 20), "");
  hand.Key(toggleKey);
  hand.Key(toggleKey);
  EXPECT_TRUE(Move(-90, 80).ends_with("d+ ")) << "the other view can be taken";
  remote.CleanDependancies();
}

TEST_F(RemoteManipulation, InAPerspectiveTheNearestIsTheOneThatLooksSo) {
  hand.Look({0, 0, -1}, {0, 1, 0}, true);
  hand.Scale(1);
  hand.Centre({0, 0, 0}); // 'd' stands 500 farther off, so it looks lower than its 100
  hand.Key(toggleKey);
  // In a parallel view a height of 45 would be nearer to 'l' at 0 than to 'd' at 100.
  EXPECT_EQ(Move(-50, 45), "d+ ");
  EXPECT_EQ(Move(-50, 10), "d- l+ ");
}

TEST_F(RemoteManipulation, RegisteredTwiceItLeavesForGood) {
  hand.Key(toggleKey);
  {
    // It lies exactly where 'l' does and dies with the block, so an entry left from the second
    // registration would point to a dead object.
    Mesh passing(&ear, 'p', 0, 0, heard);
    passing.RegisterToRemoteManipulation();
    passing.RegisterToRemoteManipulation();
  }
  EXPECT_EQ(Move(-90, 20), "l+ ");
}
