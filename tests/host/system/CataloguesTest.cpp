#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "VEXEnvironment.h"
#include "VEXMsgCatalog.h"
#include "VEXSurfacicDumpController.h"

namespace fs = std::filesystem;

TEST(Catalogues, GiveTextsOrTheDefault) {
  VEXMsgCatalog::Define("Panel", "# a comment\nFrm.Title = A \\\"good\\\" title = yes\nTwo = a\\nb\nEmpty =\n");
  struct {
    const char *catalogue, *key, *text;
  } const cases[] = {{"VEXHybridShapeNLS", "Length", "Length"},
                     {"Panel", "Frm.Title", "A \\\"good\\\" title = yes"},
                     {"Panel", "Two", "a\nb"},
                     {"Panel", "Empty", ""},
                     {"Panel", "None", "default"},
                     {"NoSuch", "Title", "default"},
                     {"../Panel", "Two", "default"}};
  for (const auto& c : cases)
    EXPECT_STREQ(VEXMsgCatalog::BuildMessage(c.catalogue, c.key, "default").ConvertToChar(), c.text) << c.key;
  EXPECT_TRUE(VEXMsgCatalog::BuildMessage("NoSuch", "Title").IsEmpty());
}

TEST(Catalogues, FilesOverrideKeyByKey) {
  const fs::path folder = fs::temp_directory_path() / ("catalogues-" + std::to_string(getpid()));
  fs::create_directories(folder);
  std::ofstream(folder / "Buttons.msg") << "Ok = Fine\n";
  setenv("VEXMsgPath", ("/nowhere;" + folder.string()).c_str(), 1);
  VEXMsgCatalog::Define("Buttons", "Ok = OK\nCancel = Cancel");
  EXPECT_STREQ(VEXMsgCatalog::BuildMessage("Buttons", "Ok").ConvertToChar(), "Fine");
  EXPECT_STREQ(VEXMsgCatalog::BuildMessage("Buttons", "Cancel").ConvertToChar(), "Cancel");
  EXPECT_EQ(VEXFindPath("Buttons.msg", folder.c_str()), VEXMakePath(folder.c_str(), "Buttons.msg"));
  unsetenv("VEXMsgPath");
  fs::remove_all(folder);
}

TEST(Dumps, AreWrittenWhenRequested) {
  setenv("VEXDumps", "Grid,Points", 1);
  EXPECT_EQ(VEXSurfacicDumpController::DumpIsRequest("Points"), 1);
  EXPECT_EQ(VEXSurfacicDumpController::DumpIsRequest("Point"), 0);
  unsetenv("VEXDumps");
  VEXSurfacicDumpController::Push("Grid");
  VEXSurfacicDumpController::Push("Row");
  VEXSurfacicDumpController::Add("X", 0.1);
  VEXSurfacicDumpController::Pull();
  VEXSurfacicDumpController::Add("Rows", 1);
  VEXSurfacicDumpController::Pull();
  EXPECT_STREQ(VEXSurfacicDumpController::GetLast().ConvertToChar(), "Grid\n  Row\n    X = 0.1\n  Rows = 1\n");
}
