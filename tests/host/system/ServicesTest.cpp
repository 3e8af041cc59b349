/*
 * Checks environment variables, the search for files along a list of folders, dumps and the
 * reading of memory use, against the real process environment and file system. The fixture makes a
 * folder named after the process id before a test and removes it afterwards. Variables belong to
 * the whole process, so the tests that set them also unset them, or they would reach later tests.
 * The memory test needs no folder and stands outside the fixture.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <unistd.h>

#include "VEXCheckAvailableMemory.h"
#include "VEXEnvironment.h"
#include "VEXSurfacicDumpController.h"

namespace fs = std::filesystem;

namespace {

/// A folder of its own for each test.
class Services : public testing::Test {
protected:
  void SetUp() override { fs::create_directories(folder); }
  void TearDown() override { fs::remove_all(folder); }
  const fs::path folder = fs::temp_directory_path() / ("services-" + std::to_string(getpid()));
};

} // namespace

TEST_F(Services, AnEmptyVariableExists) {
  setenv("VEXEmpty", "", 1);
  char* value = nullptr;
  EXPECT_EQ(VEXGetEnvValue("VEXEmpty", nullptr), 0);
  // The value arrives in memory that the caller must release with free, even when it is the empty
  // string.
  EXPECT_EQ(VEXGetEnvValue("VEXEmpty", &value), 0);
  EXPECT_STREQ(value, "");
  std::free(value);
  unsetenv("VEXEmpty");
  EXPECT_NE(VEXGetEnvValue("VEXEmpty", nullptr), 0);
  EXPECT_EQ(VEXGetEnv("VEXEmpty"), nullptr);
}

TEST_F(Services, TheFirstFolderThatHoldsTheFileWins) {
  for (const char* style : {"a/normal", "b/normal", "b/small"}) {
    fs::create_directories(folder / style);
    std::ofstream(folder / style / "I_KyError.bmp") << style;
  }
  const std::string a = folder / "a", b = folder / "b";
  // Colons, semicolons and empty entries at both ends must all be understood. Folder a comes
  // before b or stands alone, so its file has to win in each list.
  const std::string lists[] = {a + ":" + b, "/nowhere;" + a + ";" + b, ":" + a + ":"};
  for (const std::string& list : lists)
    EXPECT_EQ(VEXFindPath("normal/I_KyError.bmp", list.c_str()), VEXString((a + "/normal/I_KyError.bmp").c_str()));
  EXPECT_EQ(VEXFindPath("small/I_KyError.bmp", lists[0].c_str()), VEXString((b + "/small/I_KyError.bmp").c_str()));
  EXPECT_TRUE(VEXFindPath("I_KyError.bmp", lists[0].c_str()).IsEmpty());
  EXPECT_TRUE(VEXFindPath("normal", a.c_str()).IsEmpty()); // a folder is no file
  EXPECT_EQ(VEXMakePath("normal/", "/I_KyError.bmp"), VEXString("normal/I_KyError.bmp"));
}

TEST_F(Services, DumpsAreWrittenWhenRequested) {
  setenv("VEXDumps", "Grid,Points", 1);
  EXPECT_EQ(VEXSurfacicDumpController::DumpIsRequest("Points"), 1);
  // A name in the list must match as a whole: Point is the beginning of Points and still does not
  // count.
  EXPECT_EQ(VEXSurfacicDumpController::DumpIsRequest("Point"), 0);
  unsetenv("VEXDumps");
  setenv("VEXDumpFile", (folder / "dump.txt").c_str(), 1);
  const auto dumpGrid = [] {
    VEXSurfacicDumpController::Push("Grid");
    VEXSurfacicDumpController::Push("Row");
    VEXSurfacicDumpController::Add("X", 0.1);
    VEXSurfacicDumpController::Pull();
    VEXSurfacicDumpController::Add("Rows", 1);
    VEXSurfacicDumpController::Pull();
  };
  dumpGrid();
  dumpGrid();
  unsetenv("VEXDumpFile");
  // Push indents what follows by two spaces and Pull steps back, so Rows, added after Row is
  // closed, stands level with Row. GetLast returns the latest dump alone, while the file collects
  // both.
  const std::string once = "Grid\n  Row\n    X = 0.1\n  Rows = 1\n";
  EXPECT_EQ(VEXSurfacicDumpController::GetLast().ConvertToChar(), once);
  std::ostringstream content;
  content << std::ifstream(folder / "dump.txt").rdbuf();
  EXPECT_EQ(content.str(), once + once);
}

TEST(Memory, SomeOfItIsInUse) {
  // Starts outside the accepted range, so that a call that leaves it untouched fails.
  float percent = -1;
  VEXCheckAvailableMemory(3, percent);
  EXPECT_GT(percent, 0);
  EXPECT_LT(percent, 100);
}
