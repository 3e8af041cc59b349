/*
 * Moves a position through a range and draws the covered part as a bar. Setting a range starts
 * again at its first value.
 */
#include "VEXDlgProgress.h"

#include <algorithm>

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

void VEXDlgProgress::SetRange(int first, int last) {
  _first = _position = first;
  // A last value below the first gives an empty range, drawn as an empty bar.
  _last = std::max(first, last);
}

void VEXDlgProgress::StepIt() {
  // Added in long long, so the sum cannot overflow before it is clamped.
  _position = static_cast<int>(std::clamp<long long>(static_cast<long long>(_position) + _step, _first, _last));
}

void VEXDlgProgress::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  VEXSvg::WriteBox(out, 0, 0, _width, _height);
  const double part =
      _last > _first ? (static_cast<double>(_position) - _first) / (static_cast<double>(_last) - _first) : 0;
  out << "<rect x=\"2\" y=\"2\" width=\"" << part * (_width - 4) << "\" height=\"" << _height - 4
      << "\" fill=\"#1e88e5\"/>\n";
}
