#pragma once

#include <ostream>
#include <string>

/// Pieces of SVG that widgets and views draw with.
namespace VEXSvg {

std::string Escape(const std::string& text);
void WriteText(std::ostream&, double x, double y, const std::string& text, const char* style = "");

} // namespace VEXSvg
