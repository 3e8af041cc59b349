/*
 * Tests picture buttons by writing small bitmaps to a temporary folder and reading back which of
 * them is drawn. The scene prepares the folder, the environment variable that leads to it and the
 * view. Each bitmap is filled with a value of its own, so the colour of a drawn item tells the
 * state of its icon. The tests move and click through the driver, then compare colours, captions
 * and notifications in their order. Single icons come first, then a set in which one press
 * releases another, then an option that steps through several items.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "Placement.h"
#include "VEXDriver.h"
#include "VEXKy3DImageOption.h"
#include "VEXWitness.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Icons "I_A.bmp" of one colour each: plain 10, released 20, hovered 30, pressed 40.
struct IconsScene {
  explicit IconsScene(const VEXMathTransformation& placement = {}) {
    std::filesystem::create_directories(folder / "normal");
    char colour = 0;
    for (const char* name : {"I_A.bmp", "I_AP2.bmp", "IF_A.bmp", "IP_A.bmp"}) {
      // The value is raised before it is used, which gives 10, 20, 30 and 40 in the order of the
      // names. A row has 16 pixels of 3 bytes, and 48 is a multiple of 4, so the rows need no
      // padding.
      std::string bytes(54 + 16 * 48, colour += 10);
      bytes.replace(0, 54, 54, '\0');
      // Header fields are little endian and the values small, so the lowest byte of each is
      // enough: pixels from byte 54, an info header of 40 bytes, 16 by 16 pixels, one plane, 24
      // bits.
      bytes[0] = 'B', bytes[1] = 'M', bytes[10] = 54, bytes[14] = 40, bytes[18] = bytes[22] = 16, bytes[26] = 1,
      bytes[28] = 24;
      std::ofstream(folder / "normal" / name, std::ios::binary) << bytes;
    }
    setenv("VEXGraphicPath", folder.c_str(), 1);
    hand.Place(placement);
    // Looking down the part's own Z axis keeps the picture the same however the part is turned, so
    // part coordinates fall on the same pixels.
    hand.Look(placement * VEXMathDirection(0, 0, -1), placement * VEXMathDirection(0, 1, 0));
    hand.Scale(1);
    hand.Centre({0, 0, 0});
  }
  ~IconsScene() {
    unsetenv("VEXGraphicPath");
    std::filesystem::remove_all(folder);
  }
  VEXKy3DPixelImage* Add(int state, const VEXMathPoint& at = {}) {
    return new VEXKy3DPixelImage(&ear, at, "I_A.bmp", VEXKyNormalFolder, 0, state, 0, 0);
  }
  std::vector<int> Colours() const {
    std::vector<int> colours;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.image)
        colours.push_back(item.image->GetPixels()[0]);
    return colours;
  }
  std::vector<std::string> Texts() const {
    std::vector<std::string> texts;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        texts.emplace_back(item.text.ConvertToChar());
    return texts;
  }
  // The 11 characters searched for are cut off with all before them, so an entry ending in "
  // VEXKyImageActivateNotif" gives "ActivateNotif". Some tests drop the result, to leave behind
  // what was heard so far.
  std::vector<std::string> Told() {
    std::vector<std::string> told;
    for (const std::string& each : ear.Heard())
      if (const std::size_t at = each.find(" VEXKyImage"); at != std::string::npos)
        told.push_back(each.substr(at + 11));
    return told;
  }
  // The process number keeps runs at the same time from removing each other's folder.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("part-icons" + std::to_string(getpid()));
  VEXDriver hand;
  VEXWitness ear;
};

const VEXUnicodeString names[] = {"Point", "Tangent", "Curvature"}, further[] = {"Other"};

} // namespace

TEST(IconTest, APushButtonIsReleasedHoveredAndPressed) {
  for (const VEXMathTransformation& placement : {VEXMathTransformation(), ShownTurned()}) {
    IconsScene scene(placement);
    VEXKy3DPixelImage* icon = scene.Add(2, {50, 0, 0});
    const VEXSpot there(50, 0, 0), away(0, 100, 0);
    EXPECT_THAT(scene.Colours(), ElementsAre(20));
    scene.hand.Move(there);
    EXPECT_THAT(scene.Colours(), ElementsAre(30));
    scene.hand.Click(there, VEXShift);
    EXPECT_TRUE(icon->IsShiftOn());
    scene.hand.Move(away);
    scene.hand.Move(there);
    EXPECT_THAT(scene.Colours(), ElementsAre(40));
    // Leaving the pressed icon and coming back adds nothing to this list.
    EXPECT_THAT(scene.Told(), ElementsAre("PreactivateNotif", "ActivateNotif"));
    scene.hand.Click(there);
    EXPECT_FALSE(icon->IsShiftOn());
    // After the second click the released picture is shown, not the hovered one, although the
    // mouse is still on the icon.
    EXPECT_THAT(scene.Colours(), ElementsAre(20));
    scene.hand.Click(there);
    icon->Reset();
    EXPECT_THAT(scene.Colours(), ElementsAre(20));
  }
}

TEST(IconTest, ACaptionOnHoverComesAndGoes) {
  IconsScene scene;
  VEXKy3DPixelImage* icon = scene.Add(1);
  icon->SetText("Pull", VEXKyBelowCentre, 0);
  EXPECT_THAT(scene.Texts(), IsEmpty());
  scene.hand.Move({0, 0, 0});
  EXPECT_THAT(scene.Texts(), ElementsAre("Pull"));
  scene.hand.Move({100, 100, 0});
  EXPECT_THAT(scene.Texts(), IsEmpty());
  icon->SetState(0, 1);
  scene.hand.Click({0, 0, 0});
  // Drops what the hover and the first click told, so that the list below belongs to the second
  // click alone.
  scene.Told();
  scene.hand.Click({0, 0, 0});
  EXPECT_THAT(scene.Told(), IsEmpty()) << "a plain icon cannot be picked";
}

TEST(IconTest, PressedItMayBecomeAPlainOne) {
  IconsScene scene;
  VEXKy3DPixelImage* icon = scene.Add(3);
  icon->SetText("Pull", VEXKyBelowCentre, 0);
  scene.hand.Click({0, 0, 0});
  icon->SetState(2, 0);
  scene.hand.Click({0, 0, 0});
  scene.hand.Move({100, 100, 0});
  scene.hand.Move({0, 0, 0});
  EXPECT_THAT(scene.Texts(), ElementsAre("Pull"));
}

TEST(IconTest, WithoutABitmapTheOldPictureStays) {
  IconsScene scene;
  VEXKy3DPixelImage* icon = scene.Add(0);
  icon->Modify({100, 0, 0}, "missing.bmp", VEXKyNormalFolder, 0, 0, 0, 0);
  EXPECT_THAT(scene.Colours(), ElementsAre(10));
  // This icon has no bitmap yet, so neither making nor moving it draws anything until SetImage
  // names one.
  VEXKy3DPixelImage empty(&scene.ear, {0, 0, 0}, 0, 0, static_cast<VEXKyPresetState>(9), 1);
  empty.SetPosition({1, 2, 3});
  EXPECT_THAT(scene.Colours(), ElementsAre(10));
  empty.SetImage("I_A.bmp", VEXKyNormalFolder, 0);
  EXPECT_THAT(scene.Colours(), ElementsAre(10, 10));
  icon->CleanDependencies();
  // An icon that is already cleaned must bear being cleaned again.
  icon->CleanDependencies();
  EXPECT_THAT(scene.Colours(), ElementsAre(10));
}

TEST(IconSetTest, AClickReleasesTheIconPressedBefore) {
  IconsScene scene;
  VEXKySetOfPixelImages set(&scene.ear);
  for (const double x : {-100, 0, 100})
    set.Add({x, 0, 0}, "I_A.bmp", VEXKyNormalFolder, 0, 2, 0, 0);
  scene.hand.Click({0, 0, 0});
  set.Remove(1); // the pressed one is the first now
  scene.hand.Click({100, 0, 0});
  EXPECT_THAT(scene.Colours(), ElementsAre(20, 40));
  EXPECT_EQ(set.GetNumPixelImageSender(), 2);
  set.Remove(2); // while it is the one pressed last
  scene.hand.Click({0, 0, 0});
  EXPECT_THAT(scene.Colours(), ElementsAre(40));
  // Icons are counted from 1, so with one left both 0 and 2 are out of range.
  EXPECT_EQ(set.GetPixelImage(0), nullptr);
  EXPECT_EQ(set.GetPixelImage(2), nullptr);
}

TEST(IconOptionTest, ClicksAndTheMenuChoose) {
  IconsScene scene;
  const VEXString icons[] = {"I_A.bmp", "I_A.bmp", "I_A.bmp"};
  const auto option = VEXVar<VEXKy3DImageOption>::Take(new VEXKy3DImageOption(&scene.ear, {0, 0, 0}, icons, 3));
  option->SetFreezeMode(VEXKy3DImageOption::Frozen);
  option->SetTextItems(names);
  option->SetAdditionnalTextItems(further, 1);
  scene.hand.Click({0, 0, 0});
  EXPECT_EQ(option->GetSelectedItem(), 1);
  EXPECT_TRUE(option->IsOutputSet()) << "it has been answered all the same";
  scene.hand.RightClick({0, 0, 0});
  EXPECT_THAT(scene.hand.Menu(), IsEmpty());

  option->SetFreezeMode(VEXKy3DImageOption::Free);
  option->InitializeAcquisition();
  EXPECT_FALSE(option->IsOutputSet());
  scene.Told();
  // Shift steps backwards, and from 1 that wraps round to 3. The further text is number 4 and is
  // not reached this way.
  scene.hand.Click({0, 0, 0}, VEXShift);
  EXPECT_EQ(option->GetSelectedItem(), 3);
  EXPECT_TRUE(option->IsOutputSet());
  EXPECT_THAT(scene.Told(), testing::Contains("ItemSelectedNotif").Times(1));
  EXPECT_EQ(scene.Colours().size(), 1u);
  scene.hand.RightClick({0, 0, 0});
  // Further texts go on counting after the three names, which makes this one 4.
  scene.hand.Choose("Other");
  EXPECT_EQ(option->GetSelectedItem(), 4);
  scene.hand.RightClick({0, 0, 0});
  scene.hand.Choose("Tangent");
  EXPECT_EQ(option->GetSelectedItem(), 2);
  option->SetShowMode(VEXKy3DImageOption::Hidden);
  EXPECT_THAT(scene.Colours(), IsEmpty());
}

TEST(IconOptionTest, WhoWasToldMayEndFirst) {
  IconsScene scene;
  const VEXString icons[] = {"I_A.bmp", "I_A.bmp"};
  auto* owner = new VEXWitness;
  const auto option = VEXVar<VEXKy3DImageOption>::Take(new VEXKy3DImageOption(owner, {0, 0, 0}, icons, 2));
  // The click now has no owner left to tell, but the step from item 1 to item 2 must still happen.
  owner->RequestDelayedDestruction();
  scene.hand.Click({0, 0, 0});
  EXPECT_EQ(option->GetSelectedItem(), 2);
}
