/*
 * Checks how message texts are found: from definitions in code, from texts built into the program
 * and from files on a search path. Texts are asked for by catalogue and key, with a default for
 * what is missing.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "VEXMsgCatalog.h"

namespace fs = std::filesystem;

TEST(Catalogues, GiveTextsOrTheDefault) {
  // The value starts after the first equals sign, so later ones belong to it. A written \n becomes
  // a line break, while \" keeps its backslash.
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
  VEXMsgCatalog::Define("Panel", "Two = 2\nThree = 3"); // after it was read
  // A second definition is merged key by key: Two changes, Three is new and Frm.Title stays.
  for (const auto& [key, text] : {std::pair("Two", "2"), {"Three", "3"}, {"Frm.Title", cases[1].text}})
    EXPECT_STREQ(VEXMsgCatalog::BuildMessage("Panel", key).ConvertToChar(), text);
}

TEST(Catalogues, AreBuiltInWithEveryCharacter) {
  // Characters that a build step or a string literal could alter, such as closing marks,
  // placeholders, escapes and blanks at the ends.
  struct {
    const char *key, *text;
  } const cases[] = {{"Quotes", "\"a\" \n 'b' )\" )catalogue\" R\"("},
                     {"Signs", "${HOME} @x@ $<1:y> %s %n [a;b] ?\?/ \\ \\x41"},
                     {"Degrees", "90\u00B0 \u2013 \u00BD"},
                     {"Ends", " in between "}};
  for (const auto& c : cases)
    EXPECT_STREQ(VEXMsgCatalog::BuildMessage("VEXBuiltTexts", c.key).ConvertToChar(), c.text);
}

TEST(Catalogues, FilesOverrideKeyByKey) {
  // The process number keeps runs at the same time apart.
  const fs::path folder = fs::temp_directory_path() / ("catalogues-" + std::to_string(getpid()));
  fs::create_directories(folder);
  std::ofstream(folder / "Buttons.msg") << "\xEF\xBB\xBFOk = Fine\n"; // by an editor that marks the order of bytes
  // The first folder does not exist and has to be passed over.
  setenv("VEXMsgPath", ("/nowhere;" + folder.string()).c_str(), 1);
  VEXMsgCatalog::Define("Buttons", "Ok = OK\nCancel = Cancel");
  EXPECT_STREQ(VEXMsgCatalog::BuildMessage("Buttons", "Ok").ConvertToChar(), "Fine");
  EXPECT_STREQ(VEXMsgCatalog::BuildMessage("Buttons", "Cancel").ConvertToChar(), "Cancel");
  VEXMsgCatalog catalogue;
  VEXUnicodeString text = "as before";
  EXPECT_EQ(catalogue.LoadMsgCatalog("Buttons"), 1);
  // A missing key returns 0 and leaves the text untouched.
  EXPECT_EQ(catalogue.GetMsg("Help", text), 0);
  EXPECT_STREQ(text.ConvertToChar(), "as before");
  // The slash becomes %2F and the two dots %2E%2E in the file's name.
  std::ofstream(folder / "Sweep%2FVer%2E%2E2.msg") << "Ok = Go\n"; // a name never leaves the folder
  EXPECT_STREQ(VEXMsgCatalog::BuildMessage("Sweep/Ver..2", "Ok").ConvertToChar(), "Go");
  EXPECT_EQ(catalogue.LoadMsgCatalog("NoSuch"), 0);
  EXPECT_EQ(catalogue.GetMsg("Ok", text), 0);
  // The variable holds for the whole process and would reach later tests.
  unsetenv("VEXMsgPath");
  fs::remove_all(folder);
}
