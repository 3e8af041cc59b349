/*
 * Checks the text and list classes at their edges: positions that start at one, foreign bytes,
 * number formats and positions out of range. Most tests walk through a table of inputs with
 * expected results. The fixture builds a locale with decimal commas and switches the process to
 * it, to show that numbers are still read and written with a point.
 */
#include <gtest/gtest.h>

#include <clocale>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <unistd.h>

#include "VEXRawColl.h"

TEST(Text, FindsAndInsertsFromOne) {
  VEXString name("I_KyError.bmp");
  EXPECT_EQ(name.Find("_"), 2);
  EXPECT_EQ(name.Find("?"), 0);
  // Position 2 is where the new text begins, so the underscore moves to 3. Find returns 0 for no
  // match because no position has that number.
  name.Insert("F", 2);
  EXPECT_STREQ(name.ConvertToChar(), "IF_KyError.bmp");
}

TEST(Text, ReadsForeignBytesAsWindows1252) {
  // Valid UTF-8 stays as it is, and other bytes are read one by one as Windows-1252. \xC0\x80 is
  // an overlong form that UTF-8 forbids, so it becomes two characters. The length counts
  // characters, not bytes: the second case has 4 bytes and length 3.
  struct {
    const char* bytes;
    const char* utf8;
    int length;
  } const cases[] = {{"90\xB0", "90\u00B0", 3},
                     {"90\u00B0", "90\u00B0", 3},
                     {"\x80", "\u20AC", 1},
                     {"\xE9t\xE9", "\u00E9t\u00E9", 3},
                     {"\xC0\x80", "\u00C0\u20AC", 2}};
  for (const auto& c : cases) {
    EXPECT_STREQ(VEXUnicodeString(c.bytes).ConvertToChar(), c.utf8);
    EXPECT_EQ(VEXUnicodeString(c.bytes).GetLength(), c.length);
  }
}

TEST(Text, BuildsNumbersFromSafeFormatsOnly) {
  // A format counts if it has exactly one floating-point conversion; %% is plain text. Others
  // would make printf read arguments that were not passed or have another type, so the number is
  // written as 12.5 instead.
  struct {
    const char* format;
    const char* text;
  } const cases[] = {{"%.2f mm", "12.50 mm"}, {"%g%%", "12.5%"}, {"%s", "12.5"},    {"%g %g", "12.5"},
                     {"%d", "12.5"},          {"%*g", "12.5"},   {nullptr, "12.5"}, {"%5.1f", " 12.5"}};
  for (const auto& c : cases) {
    VEXUnicodeString text;
    text.BuildFromNum(12.5, c.format);
    EXPECT_STREQ(text.ConvertToChar(), c.text) << (c.format ? c.format : "null");
  }
}

TEST(Text, ShowsNoSignBeforeZero) {
  // The printed digits decide, not the number: -0.0004 rounds to 0.000 and loses its sign, while
  // -0.0005001 rounds to -0.001 and keeps it.
  const struct {
    double number;
    const char *format, *text;
  } cases[] = {{-0.0, "%g", "0"},
               {-0.0004, "%4.3f", "0.000"},
               {-0.0005001, "%4.3f", "-0.001"},
               {-1e-20, "%g", "-1e-20"},
               {-INFINITY, "%g", "-inf"}};
  for (const auto& c : cases) {
    VEXUnicodeString text;
    text.BuildFromNum(c.number, c.format);
    EXPECT_STREQ(text.ConvertToChar(), c.text);
  }
}

/// A locale with decimal commas, made for the test: machines have different ones.
class CommaLocale : public testing::Test {
protected:
  void SetUp() override {
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "/source")
        << "LC_NUMERIC\ndecimal_point \",\"\nthousands_sep \"\"\ngrouping -1\nEND LC_NUMERIC\n";
    // The exit status is ignored, since localedef may report warnings and still write the locale.
    // Whether setlocale accepts it below is what counts.
    [[maybe_unused]] const int warnings =
        std::system(("localedef -c -i '" + folder + "/source' '" + folder + "/comma' > /dev/null 2>&1").c_str());
    setenv("LOCPATH", folder.c_str(), 1);
    if (!std::setlocale(LC_NUMERIC, "comma"))
      GTEST_SKIP() << "no locale with decimal commas can be made here";
  }
  void TearDown() override {
    // The locale holds for the whole process and would change later tests if it stayed.
    std::setlocale(LC_NUMERIC, "C");
    unsetenv("LOCPATH");
    std::filesystem::remove_all(folder);
  }
  const std::string folder = testing::TempDir() + "vex_locale_" + std::to_string(getpid());
};

TEST_F(CommaLocale, ChangesNoNumber) {
  // Makes sure the comma is in force, without which the checks below would prove nothing.
  ASSERT_STREQ(std::localeconv()->decimal_point, ",");
  double number = 0;
  EXPECT_EQ(VEXUnicodeString("12.5mm").ConvertToNum(number), 1);
  EXPECT_EQ(number, 12.5);
  VEXUnicodeString text;
  text.BuildFromNum(12.5);
  EXPECT_STREQ(text.ConvertToChar(), "12.5");
}

TEST(Text, ReadsTheNumberAtItsStart) {
  struct {
    const char* text;
    int found;
    double number;
  } const cases[] = {{"12.5mm", 1, 12.5}, {"  -3", 1, -3}, {"+2e1", 1, 20}, {"mm", 0, 7},
                     {"", 0, 7},          {"inf", 0, 7},   {"1e999", 0, 7}};
  for (const auto& c : cases) {
    // 7 shows that a failed read leaves the number alone. 1e999 fails because it is beyond the
    // range of a double.
    double number = 7;
    EXPECT_EQ(VEXUnicodeString(c.text).ConvertToNum(number), c.found) << c.text;
    EXPECT_EQ(number, c.number) << c.text;
  }
}

TEST(Text, StripsAndSplits) {
  VEXUnicodeString text(" a b\n ");
  text.Strip();
  EXPECT_STREQ(text.ConvertToChar(), "a b");
  EXPECT_EQ(VEXUnicodeString("a\n").Split('\n'), (std::vector<VEXUnicodeString>{"a", ""}));
}

TEST(List, CountsFromOneAndForgivesWrongPositions) {
  VEXRawCollint list;
  for (int value : {4, 5, 6})
    list.Append(value);
  list.RemovePosition(2);
  EXPECT_EQ(list.Locate(6), 2);
  EXPECT_EQ(list.Locate(5), 0);
  // Writing past the end has no effect and reading there gives 0.
  list[7] = 3;
  EXPECT_EQ(list[7], 0);
  // Position 9 is past the end, so 8 lands at position 3. The list 4, 6, 8 is then appended to
  // itself, which must stop at 6 entries, and loses its duplicates again.
  list.InsertAt(9, 8);
  EXPECT_EQ(list[3], 8);
  list.Append(list);
  EXPECT_EQ(list.Size(), 6);
  list.RemoveDuplicates();
  EXPECT_EQ(list.Size(), 3);
}
