#pragma once

#include <istream>

/// Passes over the mark with which some editors begin a text.
inline void VEXSkipByteOrderMark(std::istream& text) {
  constexpr char mark[] = "\xEF\xBB\xBF";
  for (int read = 0; mark[read]; ++read)
    if (text.get() != static_cast<unsigned char>(mark[read])) {
      text.clear();
      text.seekg(0);
      return;
    }
}
