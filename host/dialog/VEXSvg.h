#pragma once

#include <ostream>
#include <string>

/// Pieces of SVG that widgets and views draw with.
namespace VEXSvg {

constexpr int CharacterWidth = 7, LineHeight = 20; // of the texts of widgets

std::string Escape(const std::string& text);
void WriteText(std::ostream&, double x, double y, const std::string& text, const char* style = "");
/// In a field of this width, from its left; what is longer is cut off.
void WriteFieldText(std::ostream&, double y, double width, const std::string& text);
void WriteBox(std::ostream&, double x, double y, double width, double height, const char* style = "fill=\"white\"");

} // namespace VEXSvg
