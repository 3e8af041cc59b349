#include "VEXBorderStretch.h"

#include <algorithm>

namespace {

using Net = Handle(Geom_BSplineSurface);
using Lines = std::vector<VEXBorderLine>;

bool AreBothMatched(const Lines& lines, bool isAlongU) {
  const auto isMatched = [&](bool isHigh) {
    return std::any_of(lines.begin(), lines.end(), [&](const VEXBorderLine& line) {
      return line.side.isAlongU != isAlongU && line.side.isHigh == isHigh;
    });
  };
  return isMatched(false) && isMatched(true);
}

/// Each line of control points from one border to the other goes along with its ends: the farther from one of them, the
/// less with that. So a flat sheet stays flat between straight borders.
void StretchTo(const Net& net, const Net& moved, bool isAlongU) {
  const int lines = isAlongU ? net->NbVPoles() : net->NbUPoles(), rows = isAlongU ? net->NbUPoles() : net->NbVPoles();
  for (int line = 1; line <= lines; ++line) {
    const auto get = [&](const Net& from, int row) { return isAlongU ? from->Pole(row, line) : from->Pole(line, row); };
    std::vector<double> lengths{0}; // from the first one on
    for (int row = 2; row <= rows; ++row)
      lengths.push_back(lengths.back() + get(net, row - 1).Distance(get(net, row)));
    const gp_Vec first(get(net, 1), get(moved, 1)), last(get(net, rows), get(moved, rows));
    int row = 0;
    for (const double length : lengths) {
      const double part = lengths.back() > 0 ? length / lengths.back() : 0;
      const gp_Pnt pole = get(net, ++row).Translated(first * (1 - part) + last * part);
      isAlongU ? net->SetPole(row, line, pole) : net->SetPole(line, row, pole);
    }
  }
}

/// Whether the solution moves this control point.
bool IsBeside(const VEXBorderLine& line, const Net& net, int i, int j) {
  const auto [rank, last] = line.side.isAlongU ? std::pair(j, net->NbVPoles()) : std::pair(i, net->NbUPoles());
  return (line.side.isHigh ? last - rank : rank - 1) <= line.match.order;
}

} // namespace

void VEXStretchBetween(const Net& moved, const Net& net, const Lines& lines) {
  const bool alongU = AreBothMatched(lines, true), alongV = AreBothMatched(lines, false);
  if (!alongU && !alongV)
    return;
  const Net stretched = Net::DownCast(net->Copy());
  if (alongU)
    StretchTo(stretched, moved, true);
  if (alongV) // what is still missing
    StretchTo(stretched, moved, false);
  for (int i = 1; i <= net->NbUPoles(); ++i)
    for (int j = 1; j <= net->NbVPoles(); ++j)
      if (std::none_of(lines.begin(), lines.end(), [&](const auto& line) { return IsBeside(line, net, i, j); }))
        moved->SetPole(i, j, stretched->Pole(i, j));
}
