/*
 * Builds a message from catalogue texts and shows it in a blocking panel over the main window. The
 * constructors that take an ErrorType go through ShowError, which turns the error into a text
 * family, the type into icon and title, and the button count into style bits; the first
 * constructor brings its own text and skips the family. Nothing is kept in the object between
 * calls.
 */
#include "VEXKyErrorManager.h"

#include "VEXApplicationFrame.h"
#include "VEXDlgNotify.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr const char* catalogue = "VEXKyErrorMessages";

// Holds icon bits and title key together, so that one switch decides both and they cannot
// disagree.
struct MessageKind {
  std::uint64_t icon;
  const char* title;
};
MessageKind KindOf(MessageType type) {
  switch (type) {
  case MessageType::Warning:
    return {0x8000000, "WarningTitle"};
  case MessageType::Information:
    return {0x4000000, "InformationTitle"};
  // Error and any value outside the enumeration end here.
  default:
    return {0x10000000, "ErrorTitle"};
  }
}

// The first entry only fills place 0, so that the count is the index: 2 buttons give styles[2]. A
// count outside 1 to 3 gives 0, and the panel then gets the icon bits alone.
std::uint64_t StyleOf(int buttons) {
  constexpr std::uint64_t styles[] = {0, 0x100200, 0x200200, 0x800200};
  return buttons >= 1 && buttons <= 3 ? styles[buttons] : 0;
}

/// The name under which the catalogue has the texts, or null.
const char* FamilyOf(ErrorType error) {
  // The position must equal the number of the ErrorType: NotANurbsSurface is 9 and stands in place
  // 9. No enumerator has 24, and the null there keeps TrimmedElementNotAllowed at 25.
  constexpr const char* families[] = {nullptr,
                                      nullptr,
                                      "SeveralErrors",
                                      "DatumNotInTheActivePart",
                                      "DatumIsAResultFeature",
                                      "DatumSharedWithSeveralDocuments",
                                      "MultiFacesBodyWithSeveralGeometry",
                                      "MultiEdgesBodyWithSeveralGeometry",
                                      "EdgeOwnedByAMultiFaceBody",
                                      "NotANurbsSurface",
                                      "NotANurbsCurve",
                                      "NotANUPBSElement",
                                      "NotNUPBSElements",
                                      "NotAMonoCellElement",
                                      "NotABoundaryEdge",
                                      "OverlaidControlPoints",
                                      "ANewDatumCreatedBecauseOfNotInTheActivePart",
                                      "ANewDatumCreatedBecauseOfFeatureResult",
                                      "ANewDatumCreatedBecauseOfShared",
                                      "ANewDatumCreatedBecauseOfMultiCell",
                                      "ANewDatumCreatedBecauseOfNotNupbs",
                                      "ANewDatumCreatedBecauseOfNot3DNupbs",
                                      "ANewDatumCreated",
                                      "NewDatumsCreated",
                                      nullptr,
                                      "TrimmedElementNotAllowed"};
  // A negative value becomes a huge unsigned one, so the single comparison below covers both ends
  // of the table.
  const auto index = static_cast<std::size_t>(error);
  return index < std::size(families) ? families[index] : nullptr;
}

/// Shows the panel over the main window and waits. Without one the answer stays as it was.
void Show(const VEXUnicodeString& message, const VEXUnicodeString& title, std::uint64_t style, int& answer) {
  VEXApplicationFrame* const frame = VEXApplicationFrame::GetFrame();
  VEXDialog* const window = frame ? frame->GetMainWindow() : nullptr;
  if (!window)
    return;
  auto* const panel = new VEXDlgNotify(window, "Panel", style);
  // The answer is taken before the panel is asked to go; its destruction is requested, not done
  // here with delete.
  answer = panel->DisplayBlocked(message, title);
  panel->RequestDelayedDestruction();
}

} // namespace

VEXKyErrorManager::VEXKyErrorManager(const VEXUnicodeString& message, MessageType type) {
  VEXUnicodeString title;
  CreateTitle(type, title);
  // With a single button there is nothing to choose, so the answer is dropped.
  int answer = 0;
  Show(message, title, KindOf(type).icon | StyleOf(1), answer);
}

VEXKyErrorManager::VEXKyErrorManager(int buttons, ErrorType error, const VEXUnicodeString* parameter, MessageType type,
                                     int& answer) {
  ShowError(buttons, error, parameter, type, answer);
}

VEXKyErrorManager::VEXKyErrorManager(ErrorType error, const VEXUnicodeString* parameter, MessageType type) {
  int answer = 0;
  ShowError(1, error, parameter, type, answer);
}

void VEXKyErrorManager::ShowError(int buttons, ErrorType error, const VEXUnicodeString* parameter, MessageType type,
                                  int& answer) const {
  // None and NoElement leave before the answer is written, so a caller must give it a starting
  // value.
  if (error < ErrorType::SeveralErrors)
    return;
  VEXUnicodeString title, message;
  CreateTitle(type, title);
  CreateMessages(error, parameter, message);
  Show(message, title, KindOf(type).icon | StyleOf(buttons), answer);
}

void VEXKyErrorManager::CreateTitle(MessageType type, VEXUnicodeString& title) const {
  title = VEXMsgCatalog::BuildMessage(catalogue, KindOf(type).title);
}

void VEXKyErrorManager::CreateMessages(ErrorType error, const VEXUnicodeString* parameter,
                                       VEXUnicodeString& message) const {
  VEXUnicodeString first, second;
  // NotANurbsCurve asks for "NotANurbsCurve.Title1" and "NotANurbsCurve.Title2". With the
  // parameter "Curve.1" the message is the first text, " Curve.1 " and the second; with null, one
  // space parts the two texts.
  if (const char* family = FamilyOf(error)) {
    first = VEXMsgCatalog::BuildMessage(catalogue, VEXString(family) + ".Title1");
    second = VEXMsgCatalog::BuildMessage(catalogue, VEXString(family) + ".Title2");
  }
  message = first + " ";
  if (parameter)
    message += *parameter + " ";
  message += second;
}
