/*
 * Checks how settings are converted, committed, locked, merged and saved, by writing them through
 * a repository and reading them back. Repositories are shared by the whole process, so the fixture
 * points VEXSettingPath to a place of its own and calls StartAfresh around each test. The same
 * call in the middle of a test plays the part of a new process, and pointers got before it stay in
 * use. Results are told by return values: the count of values read, 1 for an accepted write, 0 for
 * a successful save and -1 for a missing value or a refusal.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <limits>
#include <sstream>
#include <sys/wait.h>
#include <unistd.h>

#include "DecimalCommas.h"
#include "VEXSettingRepository.h"

namespace fs = std::filesystem;

namespace {

/// Settings in a folder of their own, as a new process would find them.
class Settings : public testing::Test {
protected:
  void SetUp() override {
    folder = fs::temp_directory_path() / ("settings-" + std::to_string(getpid()));
    fs::remove_all(folder);
    // The path must be set before StartAfresh, so that the repositories opened next look there.
    // The folder is not created here: the first save has to make it, with the space in its name.
    setenv("VEXSettingPath", (folder / "of me").c_str(), 1);
    VEXSysSettingRepository::StartAfresh();
  }
  void TearDown() override {
    unsetenv("VEXSettingPath");
    VEXSysSettingRepository::StartAfresh();
    fs::remove_all(folder);
  }
  std::string Content(const fs::path& file) {
    std::ostringstream content;
    content << std::ifstream(file).rdbuf();
    return content.str();
  }
  fs::path folder;
};

} // namespace

TEST_F(Settings, AreReadOverADefaultAndRolledBack) {
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Steps");
  double step = 10.0;
  // A missing setting returns -1 and leaves the variable alone, so callers can put their default
  // there first.
  EXPECT_EQ(settings->ReadSetting("Step", &step), -1);
  EXPECT_EQ(step, 10.0);
  const int three = 3, five = 5, seven = 7;
  settings->WriteSetting("Step", &three);
  // Both classes reach the same store by name, and the int 3 is read into a double as 3.0.
  EXPECT_EQ(VEXSysSettingRepository::GetRepository("Steps")->ReadAttr("Step", &step), 1);
  EXPECT_EQ(step, 3.0);
  settings->WriteSetting("Step", &five);
  settings->Commit();
  // Rollback goes back to the last Commit: 7 is dropped and 5 is read, not the earlier 3.
  settings->WriteSetting("Step", &seven);
  settings->Rollback();
  settings->ReadSetting("Step", &step);
  EXPECT_EQ(step, 5.0);
}

TEST_F(Settings, NumbersConvertWhenRead) {
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Kinds");
  const unsigned red = 0xFF0000FF;
  // Neither kind fits an int unchanged: -1e300 is held at the smallest int, and fractions are cut
  // towards zero, so 2.9 gives 2 and -2.9 gives -2.
  const double large = -1e300, broken[2] = {2.9, -2.9};
  settings->WriteSetting("Colour", &red);
  settings->WriteSetting("Large", &large);
  settings->WriteSetting("Broken", broken, 2);
  int colour = 0, least = 0, cut[2] = {};
  settings->ReadSetting("Colour", &colour);
  // 0xFF0000FF is above the largest int. Its bits are kept rather than limited, and casting back
  // gives the same colour.
  EXPECT_EQ(static_cast<unsigned>(colour), red);
  settings->ReadSetting("Large", &least);
  EXPECT_EQ(least, std::numeric_limits<int>::min());
  settings->ReadSetting("Broken", cut, 2);
  EXPECT_EQ(cut[0], 2);
  EXPECT_EQ(cut[1], -2);
  VEXUnicodeString text = "no number";
  // Numbers convert among themselves but not to text. The read fails and the text keeps its
  // default.
  EXPECT_EQ(settings->ReadSetting("Colour", &text), -1);
  EXPECT_STREQ(text.ConvertToChar(), "no number");
}

TEST_F(Settings, OutliveTheProcessExactly) {
  // Used as it is, the name would lead two folders up. In the file name each dot becomes %2E and
  // each slash %2F, which keeps the file in the settings folder.
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("../../x");
  const double third = 1.0 / 3;
  const unsigned colour[3] = {255, 4294967295u, 0};
  // The percent sign, line end and semicolon could be mistaken for parts of a text format, and
  // \xB0 alone is not valid UTF-8. These texts must come back equal all the same.
  const VEXUnicodeString texts[2] = {"a % b\n;", "90\xB0"};
  settings->WriteSetting("Third of all", &third);
  settings->WriteSetting("Colour", colour, 3);
  settings->WriteSetting("Texts", texts, 2);
  ASSERT_EQ(settings->SaveRepository(), 0);
  EXPECT_TRUE(fs::exists(folder / "of me" / "%2E%2E%2F%2E%2E%2Fx.settings"));

  VEXSysSettingRepository::StartAfresh();
  double readThird = 0;
  unsigned readColour[3] = {};
  VEXUnicodeString readTexts[3];
  EXPECT_EQ(settings->ReadSetting("Third of all", &readThird), 1);
  EXPECT_EQ(readThird, third);
  EXPECT_EQ(settings->ReadSetting("Colour", readColour, 3), 3);
  EXPECT_EQ(readColour[1], 4294967295u);
  // The array has room for 3 texts but 2 were stored, and the return value is the number found.
  EXPECT_EQ(settings->ReadSetting("Texts", readTexts, 3), 2);
  EXPECT_EQ(readTexts[0], texts[0]);
  EXPECT_EQ(readTexts[1], texts[1]);
}

TEST_F(Settings, ADamagedFileCostsOnlyWhatIsDamaged) {
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Damaged");
  for (const char* key : {"A", "B", "C"}) {
    const double value = 12.345;
    settings->WriteSetting(key, &value);
  }
  settings->SaveRepository();
  const fs::path file = folder / "of me" / "Damaged.settings";
  std::string content = Content(file);
  // The search relies on how a saved line begins. The replacement has the same 7 characters, so
  // nothing else in the file moves.
  content.replace(content.find("'B 1 12"), 7, "'B 1 x2");
  // A shortened line could still look like a smaller number, so C must be refused and not read as
  // something else.
  content.resize(content.size() - 5); // the last line loses its end
  std::ofstream(file) << "\x01\xFF rubbish\n" << content;

  VEXSysSettingRepository::StartAfresh();
  double value = 0;
  EXPECT_EQ(settings->ReadSetting("A", &value), 1);
  EXPECT_EQ(value, 12.345);
  EXPECT_EQ(settings->ReadSetting("B", &value), -1);
  EXPECT_EQ(settings->ReadSetting("C", &value), -1);
}

TEST_F(Settings, AFileThatCanNotBeReadLeavesAStoreForTheSession) {
  // A folder takes the name of the settings file, so it can be neither read nor replaced. Reading
  // and writing in memory go on, and the save reports -1.
  fs::create_directories(folder / "of me" / "Closed.settings"); // no file at all
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Closed");
  ASSERT_TRUE(settings);
  const int seven = 7;
  int value = 0;
  settings->WriteSetting("Value", &seven);
  EXPECT_EQ(settings->ReadSetting("Value", &value), 1);
  EXPECT_EQ(value, 7);
  EXPECT_EQ(settings->SaveRepository(), -1);
}

TEST_F(Settings, AFileIsReadWhoeverHasTouchedIt) {
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Touched");
  const std::vector<double> many(1500, 0.25);
  const double infinite = std::numeric_limits<double>::infinity();
  {
    // Lives until the end of the block, so the file is saved while it exists and read after it is
    // gone. The numbers must not depend on it.
    const DecimalCommas language;
    settings->WriteSetting("Many", many.data(), static_cast<int>(many.size()));
    settings->WriteSetting("Endless", &infinite);
    ASSERT_EQ(settings->SaveRepository(), 0);
  }
  const fs::path file = folder / "of me" / "Touched.settings", moved = folder / "elsewhere";
  const std::string content = Content(file);
  std::ofstream(moved) << "\xEF\xBB\xBF" << content; // by an editor that marks the order of bytes
  fs::remove(file);
  // The settings file is now a link. Saving has to write to the file it points to, since replacing
  // the link would cut the user's arrangement.
  fs::create_symlink(moved, file);
  VEXSysSettingRepository::StartAfresh();
  std::vector<double> read(1500);
  EXPECT_EQ(settings->ReadSetting("Many", read.data(), 1500), 1500);
  EXPECT_EQ(read, many);
  double value = 1;
  // Infinity is not given back as a setting, though the save that included it succeeded and the
  // values beside it are intact.
  EXPECT_EQ(settings->ReadSetting("Endless", &value), -1);
  settings->WriteSetting("More", &value);
  EXPECT_EQ(settings->SaveRepository(), 0);
  EXPECT_TRUE(fs::is_symlink(file));
  EXPECT_NE(Content(moved).find("More"), std::string::npos);
  fs::remove(moved); // as in a new home to which only the link was brought
  EXPECT_EQ(settings->SaveRepository(), 0);
  EXPECT_TRUE(fs::is_symlink(file) && fs::exists(moved));
}

TEST_F(Settings, AnUnwritableFolderIsAFailureThatLosesNothing) {
  fs::create_directories(folder);
  // SetUp removes the outer folder without making it again, so it has to be created before this
  // file can be put in the way.
  std::ofstream(folder / "of me") << "a file where the folder should be";
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Unwritable");
  ASSERT_TRUE(settings);
  const int five = 5;
  settings->WriteSetting("Five", &five);
  EXPECT_NE(settings->SaveRepository(), 0);
  int value = 0;
  EXPECT_EQ(settings->ReadSetting("Five", &value), 1);
  EXPECT_EQ(value, 5);
}

TEST_F(Settings, AProtectedFileIsNotReplaced) {
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Protected");
  const int five = 5, six = 6;
  settings->WriteSetting("Value", &five);
  ASSERT_EQ(settings->SaveRepository(), 0);
  const fs::path file = folder / "of me" / "Protected.settings";
  fs::permissions(file, fs::perms::owner_read | fs::perms::group_read | fs::perms::others_read);
  // In a folder open to all, a read-only file can still be replaced by renaming another over it.
  // The save must therefore heed the protection of the file itself, not just that of the folder.
  fs::permissions(folder / "of me", fs::perms::all);
  const std::string before = Content(file);
  settings->WriteSetting("Value", &six);
  const uid_t me = geteuid();
  // Root ignores file permissions, so the test gives up that identity for the save. For an
  // ordinary user the call changes nothing. The old identity returns before the file is read and
  // TearDown cleans up.
  ASSERT_EQ(seteuid(me == 0 ? 65534 : me), 0); // no protection stops an administrator
  EXPECT_EQ(settings->SaveRepository(), -1);
  ASSERT_EQ(seteuid(me), 0);
  EXPECT_EQ(Content(file), before);
  int value = 0;
  settings->ReadSetting("Value", &value);
  EXPECT_EQ(value, 6);
}

TEST_F(Settings, ALockWithoutAValueOutlivesTheProcess) {
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Bare lock");
  EXPECT_EQ(settings->Lock("Geometry"), 1);
  // A lock is no pending change: Rollback leaves it in place, and it is saved although the setting
  // has no value.
  settings->Rollback();
  ASSERT_EQ(settings->SaveRepository(), 0);
  VEXSysSettingRepository::StartAfresh();
  int value = 7;
  EXPECT_EQ(settings->WriteSetting("Geometry", &value), -1);
  EXPECT_EQ(settings->ReadSetting("Geometry", &value), -1);
  // The lock alone does not make the setting present, yet it blocks writing until Unlock.
  EXPECT_EQ(settings->IsPresent("Geometry", nullptr), 0);
  EXPECT_EQ(settings->Unlock("Geometry"), 1);
  EXPECT_EQ(settings->WriteSetting("Geometry", &value), 1);
}

TEST_F(Settings, TheAdministratorsValueStays) {
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Locked");
  const int nine = 9, five = 5;
  settings->WriteSetting("MaxOrder", &nine);
  settings->WriteSetting("Free", &five);
  settings->Lock("MaxOrder");
  EXPECT_EQ(settings->WriteSetting("MaxOrder", &five), -1);
  EXPECT_EQ(settings->DeleteAttr("MaxOrder"), -1);
  int value = 0;
  // Nothing was committed, yet 9 survives the Rollback, because Lock has fixed the value of
  // MaxOrder.
  settings->Rollback();
  EXPECT_EQ(settings->ReadSetting("MaxOrder", &value), 1);
  EXPECT_EQ(value, 9);
  settings->WriteSetting("Free", &five);
  // Locked settings keep their value and the others are removed, so MaxOrder stays 9 and Free is
  // gone.
  EXPECT_EQ(settings->ResetToAdminValues(), 1);
  settings->ReadSetting("MaxOrder", &value);
  EXPECT_EQ(value, 9);
  EXPECT_EQ(settings->IsPresent("Free", "int"), 0);
  VEXSettingInfo info;
  settings->GetInfo("MaxOrder", info);
  EXPECT_EQ(info.lock, 'L');
  settings->Unlock("MaxOrder");
  // Rollback does not bring the lock back either, so the write below is accepted.
  settings->Rollback();
  EXPECT_EQ(settings->WriteSetting("MaxOrder", &five), 1);
}

TEST_F(Settings, TwoApplicationsKeepWhatTheOtherHasSaved) {
  const int five = 5, seven = 7;
  const VEXUnicodeString red[] = {"Old", "Red"}, blue[] = {"Old", "Blue"};
  VEXSettingRepository* settings = VEXSettingRepository::GetRepository("Shared");
  // Without a count one value is written, so the common starting point is the list with Old alone.
  settings->WriteSetting("Names", red);
  settings->WriteSetting("Removed", &five);
  ASSERT_EQ(settings->SaveRepository(), 0);
  const pid_t other = fork(); // it has read the same
  if (other == 0) {
    settings->WriteSetting("Order", &seven);
    settings->WriteSetting("Names", red, 2);
    // Leaves without running the test framework's or the fixture's cleanup, which belong to the
    // parent. The result of the save becomes the exit status, where 0 means success.
    _exit(settings->SaveRepository());
  }
  int status = -1;
  waitpid(other, &status, 0);
  ASSERT_EQ(status, 0);
  settings->WriteSetting("Digits", &five);
  settings->WriteSetting("Names", blue, 2);
  settings->DeleteAttr("Removed");
  // Saving merges with the file: the child's Order stays, Removed goes, and both additions to
  // Names are kept, giving Old, Red, Blue. The second save must not add Blue again.
  ASSERT_EQ(settings->SaveRepository(), 0);
  ASSERT_EQ(settings->SaveRepository(), 0); // nothing is new

  VEXSysSettingRepository::StartAfresh();
  int order = 0, digits = 0;
  VEXUnicodeString names[4];
  settings->ReadSetting("Order", &order);
  settings->ReadSetting("Digits", &digits);
  EXPECT_EQ(order, 7);
  EXPECT_EQ(digits, 5);
  EXPECT_EQ(settings->IsPresent("Removed", nullptr), 0);
  ASSERT_EQ(settings->ReadSetting("Names", names, 4), 3);
  EXPECT_EQ(names[1], "Red");
  EXPECT_EQ(names[2], "Blue");

  const pid_t third = fork();
  if (third == 0) {
    names[3] = "Green";
    settings->WriteSetting("Names", names, 4);
    _exit(settings->SaveRepository());
  }
  waitpid(third, &status, 0);
  // The parent knows three names and deletes those. Green was added by the third process
  // meanwhile, so it is the one name left after the merge.
  settings->DeleteAttr("Names");
  ASSERT_EQ(settings->SaveRepository(), 0);
  VEXSysSettingRepository::StartAfresh();
  ASSERT_EQ(settings->ReadSetting("Names", names, 4), 1);
  EXPECT_EQ(names[0], "Green");
}
