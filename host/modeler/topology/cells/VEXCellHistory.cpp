/*
 * Records from which cells the results of an operation came and reports this to a journal. Note
 * gathers the sources of each result, and NoteBorders works downwards from given cells, deriving
 * the sources of their borders from those of the cells that use them. The cells themselves must
 * therefore be noted before NoteBorders runs, and Write comes last.
 */
#include "VEXCellHistory.h"

#include <algorithm>

#include "VEXXHContext.h"

namespace {

/// The cell on the border of another that stands where this one stands, or null.
VEXCell* FindBorderAt(const VEXCell& cell, const VEXCell& place) {
  VEXMathPoint centre;
  const bool hasCentre = VEXXHContext::Run([&] { place.GetCentre(centre); });
  // Without a home, centres must coincide exactly; without a centre, nothing but the very same
  // cell matches.
  const double near = place.GetHome() ? place.GetHome()->GetResolution() : 0;
  for (const VEXCellIterator::Entry& border : cell.GetBorders()) {
    VEXMathPoint other;
    if (border.cell->GetDimension() > place.GetDimension()) {
      if (VEXCell* found = FindBorderAt(*border.cell, place))
        return found;
    } else if (border.cell == &place ||
               (border.cell->GetDimension() == place.GetDimension() && hasCentre &&
                VEXXHContext::Run([&] { border.cell->GetCentre(other); }) && other.DistanceTo(centre) <= near)) {
      return border.cell;
    }
  }
  return nullptr;
}

} // namespace

void VEXCellHistory::Note(VEXHDKJournal::Type type, VEXCell* from, VEXCell* to) {
  std::vector<Source>& sources = _sources[to];
  // A result is listed with its first source, which fixes its place in the journal; further
  // sources join it there.
  if (sources.empty())
    _results.emplace_back(to);
  if (const Source source{type, from}; std::find(sources.begin(), sources.end(), source) == sources.end())
    sources.push_back(source);
}

void VEXCellHistory::NoteBorders(const std::vector<VEXCell*>& cells) {
  std::vector<VEXCell*> borders;
  for (const VEXCell* cell : cells)
    for (const VEXCellIterator::Entry& border : cell->GetBorders())
      if (std::find(borders.begin(), borders.end(), border.cell) == borders.end())
        borders.push_back(border.cell);
  // A whole level is noted before its own borders are visited, since NoteBorder reads the sources
  // of the users: faces before edges, edges before vertices.
  for (VEXCell* border : borders)
    if (!Knows(border))
      NoteBorder(border);
  if (!borders.empty())
    NoteBorders(borders);
}

void VEXCellHistory::NoteBorder(VEXCell* border) {
  std::vector<Source> there, beside;
  for (VEXCell* user : border->GetUserCells()) {
    const auto known = _sources.find(user);
    for (const Source& source : known == _sources.end() ? std::vector<Source>() : known->second) {
      VEXCell* former = FindBorderAt(*source.from, *border);
      if (former == border)
        return Keep(border);
      // A source that was kept, or from which something was created, leaves its border in
      // existence, so the new border is a creation. Otherwise the new one replaces the former and
      // is a modification.
      const bool stays = source.type == VEXHDKJournal::Creation || source.type == VEXHDKJournal::Keeping;
      if (former)
        there.push_back({stays ? VEXHDKJournal::Creation : VEXHDKJournal::Modification, former});
      else
        beside.push_back({VEXHDKJournal::Creation, source.from});
    }
  }
  for (const Source& source : there.empty() ? beside : there)
    Note(source.type, source.from, border);
}

void VEXCellHistory::Write(VEXHDKJournalList* journal) const {
  if (!journal)
    return;
  for (VEXCell* result : _results)
    for (const auto& [type, from] : _sources.at(result))
      if (type == VEXHDKJournal::Keeping) {
        journal->ReportKeeping(result);
      } else {
        VEXListPtrVEXGeometry first, last;
        first.Append(from);
        last.Append(result);
        journal->Report(type, first, last);
      }
}
