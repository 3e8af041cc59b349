/*
 * Shows a message panel without waiting for anyone: DisplayBlocked makes it visible, asks the
 * responder for an answer, records that and hides the panel again. Responder and records are
 * shared by all panels through ThePanels, and records pile up until ClearRecords. The style bits
 * choose the icon and the number of buttons. GetSize and WriteSvg wrap the message through the
 * same GetLines, so the picture matches the size.
 */
#include "VEXDlgNotify.h"

#include <algorithm>
#include <sstream>

#include "VEXEventScope.h"
#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

namespace {

constexpr std::size_t charactersInALine = 64;
constexpr int margin = 16, iconWidth = 44, buttonWidth = 84;

struct Panels {
  std::function<int(const VEXDlgNotifyRecord&)> responder;
  std::vector<VEXDlgNotifyRecord> records;
};

Panels& ThePanels() {
  // Allocated and not deleted, so it remains usable while other static objects are being
  // destroyed.
  static Panels& panels = *new Panels;
  return panels;
}

struct Icon {
  const char *colour, *sign;
};

Icon IconOf(std::uint64_t style) {
  // The error bit wins over the warning bit; without either the information icon is shown.
  if (style & 0x10000000)
    return {"#c62828", "\u00D7"};
  return style & 0x8000000 ? Icon{"#f9a825", "!"} : Icon{"#1565c0", "i"};
}

} // namespace

// The bit for three buttons wins over the one for two. The bit for one need not be tested, as one
// is the default.
int VEXDlgNotify::GetButtonCount() const { return GetStyle() & 0x800000 ? 3 : GetStyle() & 0x200000 ? 2 : 1; }

int VEXDlgNotify::DisplayBlocked(const VEXUnicodeString& message, const VEXUnicodeString& title) {
  const VEXEventScope act;
  SetTitle(title);
  _message = message;
  SetVisibility(VEXDlgShow);
  VEXDlgNotifyRecord record{GetStyle(), title, message, 1};
  // The responder runs while the panel is visible and sees the record with a provisional answer of
  // 1.
  const int answer = ThePanels().responder ? ThePanels().responder(record) : 1;
  // An answer of 3 on a panel with two buttons counts as 1.
  record.answer = answer >= 1 && answer <= GetButtonCount() ? answer : 1;
  // Added only after the responder has returned, so a panel it opens itself is recorded before
  // this one.
  ThePanels().records.push_back(record);
  SetVisibility(VEXDlgHide);
  return record.answer;
}

void VEXDlgNotify::SetResponder(std::function<int(const VEXDlgNotifyRecord&)> responder) {
  ThePanels().responder = std::move(responder);
}

// Refers to the live list: the next panel or ClearRecords changes what the caller holds.
const std::vector<VEXDlgNotifyRecord>& VEXDlgNotify::GetRecords() { return ThePanels().records; }

void VEXDlgNotify::ClearRecords() { ThePanels().records.clear(); }

std::vector<std::string> VEXDlgNotify::GetLines() const {
  std::vector<std::string> lines;
  for (const VEXUnicodeString& paragraph : _message.Split('\n')) {
    std::istringstream words(paragraph.ConvertToChar());
    std::string line;
    for (std::string word; words >> word;) {
      // The 1 is the blank between words: after 40 characters a word of 23 still fits, one of 24
      // starts a new line. A word longer than the limit is not split.
      if (!line.empty() && line.size() + 1 + word.size() > charactersInALine)
        lines.push_back(std::exchange(line, {}));
      line += (line.empty() ? "" : " ") + word;
    }
    // Also done for an empty paragraph, which keeps blank lines in the message.
    lines.push_back(line);
  }
  return lines;
}

void VEXDlgNotify::GetSize(int& width, int& height) const {
  const std::vector<std::string> lines = GetLines();
  std::size_t longest = 30;
  for (const std::string& line : lines)
    longest = std::max(longest, line.size());
  width = 2 * margin + iconWidth + VEXSvg::CharacterWidth * static_cast<int>(longest);
  height = HeadHeight + margin + std::max<int>(2, static_cast<int>(lines.size())) * VEXSvg::LineHeight + 3 * margin + 8;
}

void VEXDlgNotify::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetSize(width, height);
  VEXDlgWindow::WriteSvg(out);
  const Icon icon = IconOf(GetStyle());
  const int iconY = HeadHeight + margin + 16;
  out << "<circle cx=\"" << margin + 14 << "\" cy=\"" << iconY << "\" r=\"14\" fill=\"" << icon.colour << "\"/>\n";
  VEXSvg::WriteText(out, margin + 14, iconY + 6, icon.sign,
                    "fill=\"white\" font-weight=\"bold\" text-anchor=\"middle\" style=\"font-size:18px\"");
  double y = HeadHeight + margin + 14;
  for (const std::string& line : GetLines()) {
    VEXSvg::WriteText(out, margin + iconWidth, y, line);
    y += VEXSvg::LineHeight;
  }
  const char* const titles[3][3] = {{"OK"}, {"Yes", "No"}, {"Yes", "No", "Cancel"}};
  const int count = GetButtonCount();
  for (int button = 0; button < count; ++button) {
    // Buttons are counted back from the right margin. At a width of 400 two of them start at 208
    // and 300, and the last ends at 384, 16 before the edge.
    const int x = width - margin - (count - button) * (buttonWidth + 8) + 8;
    out << "<rect x=\"" << x << "\" y=\"" << height - 36 << "\" width=\"" << buttonWidth
        << "\" height=\"24\" rx=\"3\" fill=\"white\" stroke=\"#90a4ae\"/>\n";
    VEXSvg::WriteText(out, x + buttonWidth / 2.0, height - 20, titles[count - 1][button], "text-anchor=\"middle\"");
  }
}
