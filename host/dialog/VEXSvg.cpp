/*
 * Writes pieces of SVG to a stream: text, text cut to a field, and boxes. Text goes through
 * Escape, but style is written as it stands inside the tag, so callers must pass complete
 * attributes.
 */
#include "VEXSvg.h"

#include "VEXPlainNumbers.h"

std::string VEXSvg::Escape(const std::string& text) {
  std::string escaped;
  // Control characters other than newline and tab are dropped. The cast keeps the bytes of UTF-8
  // above 127 from counting as negative and being dropped too.
  for (const char c : text) {
    if (c == '&')
      escaped += "&amp;";
    else if (c == '<')
      escaped += "&lt;";
    else if (c == '>')
      escaped += "&gt;";
    else if (c == '"')
      escaped += "&quot;";
    else if (static_cast<unsigned char>(c) >= ' ' || c == '\n' || c == '\t')
      escaped += c;
  }
  return escaped;
}

void VEXSvg::WriteText(std::ostream& out, double x, double y, const std::string& text, const char* style) {
  const VEXPlainNumbers plain(out);
  constexpr const char* fonts = "Arial,DejaVu Sans Condensed,sans-serif"; // as narrow as texts are measured
  out << "<text x=\"" << x << "\" y=\"" << y << "\" font-family=\"" << fonts << "\" font-size=\"12\" " << style << ">"
      << Escape(text) << "</text>\n";
}

void VEXSvg::WriteFieldText(std::ostream& out, double y, double width, const std::string& text) {
  const VEXPlainNumbers plain(out);
  constexpr double margin = 4, underLine = 5;
  // An inner svg element clips what overflows it, which cuts off long text.
  out << "<svg width=\"" << width - margin << "\" height=\"" << y + underLine << "\">\n";
  WriteText(out, margin, y, text);
  out << "</svg>\n";
}

void VEXSvg::WriteBox(std::ostream& out, double x, double y, double width, double height, const char* style) {
  const VEXPlainNumbers plain(out);
  // A box of 3 by 3 at 0 becomes a rectangle of 2 by 2 at 0.5, so its stroke of width 1 covers
  // exactly 0 to 3.
  out << "<rect x=\"" << x + 0.5 << "\" y=\"" << y + 0.5 << "\" width=\"" << width - 1 << "\" height=\"" << height - 1
      << "\" stroke=\"#90a4ae\" " << style << "/>\n";
}
