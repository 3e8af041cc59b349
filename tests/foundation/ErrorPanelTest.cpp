/*
 * Asks for error panels and reads what was shown from the records of VEXDlgNotify, whose responder
 * presses the button held in `pressed` in place of a user. A panel needs an application frame and
 * an error that has something to say, so the tests that expect one create the frame first.
 */
#include <gtest/gtest.h>

#include "VEXApplicationFrame.h"
#include "VEXDlgNotify.h"
#include "VEXEventScope.h"
#include "VEXKyErrorManager.h"

namespace {

/// Panels whose user presses a chosen button.
class ErrorPanel : public testing::Test {
protected:
  void SetUp() override {
    VEXDlgNotify::ClearRecords();
    VEXDlgNotify::SetResponder([this](const VEXDlgNotifyRecord&) { return pressed; });
  }
  // The responder captures this fixture, so it must be gone before the fixture is.
  void TearDown() override { VEXDlgNotify::SetResponder(nullptr); }
  // Valid only once a panel was shown, since back() needs a non-empty list.
  static const VEXDlgNotifyRecord& Last() { return VEXDlgNotify::GetRecords().back(); }

  int pressed = 1;
};

} // namespace

TEST_F(ErrorPanel, ShowsNothingWithoutAWindowOrAnError) {
  const VEXUnicodeString name("Surface.1");
  // No button gives 7 here, so finding it again shows that the answer is left alone when nothing
  // is shown.
  int answer = 7;
  VEXKyErrorManager("Text", MessageType::Error);
  VEXKyErrorManager(1, ErrorType::NotANurbsCurve, &name, MessageType::Error, answer);
  VEXApplicationFrame frame(800, 600);
  VEXKyErrorManager(3, ErrorType::None, &name, MessageType::Error, answer);
  VEXKyErrorManager(3, ErrorType::NoElement, &name, MessageType::Error, answer);
  EXPECT_TRUE(VEXDlgNotify::GetRecords().empty());
  EXPECT_EQ(answer, 7);
}

TEST_F(ErrorPanel, HasTheIconTheButtonsAndTheTitleOfItsKind) {
  VEXApplicationFrame frame(800, 600);
  const struct {
    int buttons;
    MessageType type;
    std::uint64_t style;
    const char* title;
  } cases[] = {{1, MessageType::Error, 0x10100200, "Error"},
               {2, MessageType::Warning, 0x8200200, "Warning"},
               {3, MessageType::Information, 0x4800200, "Information"},
               {5, MessageType(7), 0x10000000, "Error"}};
  for (const auto& c : cases) {
    const VEXEventScope act;
    int answer = 0;
    // The last button is pressed. For the odd count 5 that is 3, yet the answer must be 1.
    pressed = std::min(c.buttons, 3);
    VEXKyErrorManager(c.buttons, ErrorType::NotANurbsCurve, nullptr, c.type, answer);
    EXPECT_EQ(answer, c.buttons == 5 ? 1 : c.buttons);
    EXPECT_EQ(Last().style, c.style);
    EXPECT_STREQ(Last().title.ConvertToChar(), c.title);
  }
}

TEST_F(ErrorPanel, MakesSentencesRoundTheNameOfTheElement) {
  VEXApplicationFrame frame(800, 600);
  const VEXEventScope act;
  const VEXUnicodeString name("Surface.1");
  const struct {
    ErrorType error;
    const VEXUnicodeString* name;
    const char* message;
  } cases[] = {{ErrorType::NotANurbsSurface, &name, "The element Surface.1 is not a NURBS surface."},
               {ErrorType::NotANurbsSurface, nullptr, "The element is not a NURBS surface."},
               {ErrorType::SeveralErrors, &name, "Several elements can't be used. Surface.1 "},
               {ErrorType(24), &name, " Surface.1 "},
               {ErrorType(-1), &name, ""}};
  for (const auto& c : cases) {
    // An old record would otherwise pass for the panel of a case that shows none, as error -1
    // does; an empty list is compared as an empty text.
    VEXDlgNotify::ClearRecords();
    VEXKyErrorManager(c.error, c.name, MessageType::Error);
    EXPECT_STREQ(VEXDlgNotify::GetRecords().empty() ? "" : Last().message.ConvertToChar(), c.message);
  }
  VEXKyErrorManager("The file is damaged.", MessageType::Warning);
  EXPECT_STREQ(Last().message.ConvertToChar(), "The file is damaged.");
}

TEST_F(ErrorPanel, EveryErrorHasItsTexts) {
  VEXApplicationFrame frame(800, 600);
  const VEXEventScope act;
  for (int error = 3; error <= 25; ++error) {
    // 24 has no sentence of its own, as the case with " Surface.1 " above shows.
    if (error == 24)
      continue;
    VEXKyErrorManager(ErrorType(error), nullptr, MessageType::Error);
    const std::string message = Last().message.ConvertToChar();
    EXPECT_EQ(message.substr(0, 4), "The ") << error;
    EXPECT_EQ(message.back(), '.') << error;
  }
}
