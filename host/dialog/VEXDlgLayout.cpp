/*
 * Turns the placements of a widget's open children into rectangles on a grid of columns and rows.
 * The constructor does what does not depend on the final size: it orders the children, gives each
 * a cell, decides which tracks may grow and widens them until the natural sizes fit. Arrange then
 * stretches copies of the tracks to a given size and fits each child into its cell, and WriteSvg
 * draws the children there. The steps of the constructor build on each other through _cells,
 * _columns and _rows, so their order matters.
 */
#include "VEXDlgLayout.h"

#include <algorithm>
#include <numeric>

#include "VEXDialog.h"
#include "VEXPlainNumbers.h"

namespace {

constexpr int Padding = 3; // round each child
// Bits of a justification; all four add up to 30, which is VEXFillsCell.
constexpr int Left = 2, Right = 4, Top = 8, Bottom = 16;

/// Where a child stands in its room.
void Fit(int natural, int room, bool low, bool high, int& at, int& length) {
  // Held at both sides, the child takes the whole room; otherwise it keeps its natural length, cut
  // to the room. A natural 40 in a room of 100 is moved by 0 when held low, by 60 when held high
  // and by 30 when held at neither side.
  length = low && high ? room : std::min(natural, room);
  at += low ? 0 : high ? room - length : (room - length) / 2;
}

/// The lines in use, in order; a child is placed between their indices.
class Lines {
public:
  void Add(const VEXDlgPlacement::Sides& sides) {
    // A negative side is free and adds no line. The vector stays sorted and without duplicates,
    // which the binary searches need.
    for (const int line : {sides.first, sides.second})
      if (line >= 0 && !std::binary_search(_lines.begin(), _lines.end(), line))
        _lines.insert(std::upper_bound(_lines.begin(), _lines.end(), line), line);
  }
  // A line that is not in use gets the index of the next one that is: with 0, 10 and 20 in use, 10
  // gives 1 and 15 gives 2.
  int Find(int line) const {
    return static_cast<int>(std::lower_bound(_lines.begin(), _lines.end(), line) - _lines.begin());
  }
  void Place(const VEXDlgPlacement::Sides& sides, int& begin, int& end) const {
    begin = sides.first >= 0 ? Find(sides.first) : std::max(Find(sides.second) - 1, 0);
    end = std::max(sides.second >= 0 ? Find(sides.second) : begin + 1, begin + 1);
  }

private:
  std::vector<int> _lines;
};

/// The next track that is still empty all along a stretch of the other direction; it is taken.
int TakeNext(std::vector<int>& taken, int begin, int end) {
  taken.resize(std::max<std::size_t>(taken.size(), static_cast<std::size_t>(end)));
  // The stretch must not be empty, as the result of max_element is read at once. With 2, 0, 1
  // taken and the stretch 0 to 2, track 2 is returned and the counts become 3, 3, 1.
  const int next = *std::max_element(taken.begin() + begin, taken.begin() + end);
  std::fill(taken.begin() + begin, taken.begin() + end, next + 1);
  return next;
}

} // namespace

void VEXDlgLayout::Tracks::Reach(int end) {
  // Tracks are only added, never dropped; new ones have length 0 and do not grow.
  const std::size_t count = std::max(lengths.size(), static_cast<std::size_t>(end));
  lengths.resize(count);
  grows.resize(count);
}

void VEXDlgLayout::Tracks::LetGrow(int track) {
  // A resizable line stands for the track that begins at it. The last line has no track behind it
  // and is ignored.
  if (static_cast<std::size_t>(track) < grows.size())
    grows[static_cast<std::size_t>(track)] = true;
}

int VEXDlgLayout::Tracks::GetLength(int begin, int end) const {
  return std::accumulate(lengths.begin() + begin, lengths.begin() + end, 0);
}

/// What is missing goes to the last track that grows, or else to the last.
void VEXDlgLayout::Tracks::MakeRoom(int begin, int end, int length) {
  // Lengths 20 and 30 that must hold 80 lack 30: if only the first grows they become 50 and 30, if
  // none grows 20 and 60.
  int widened = end - 1;
  for (int track = begin; track < end; ++track)
    if (grows[static_cast<std::size_t>(track)])
      widened = track;
  lengths[static_cast<std::size_t>(widened)] += std::max(length - GetLength(begin, end), 0);
}

VEXDlgLayout::Tracks VEXDlgLayout::Tracks::StretchTo(int length) const {
  Tracks stretched = *this;
  // A length below the sum leaves no spare room, so tracks never shrink below what the children
  // need.
  int spare = std::max(length - GetLength(), 0);
  auto left = static_cast<int>(std::count(grows.begin(), grows.end(), true));
  for (std::size_t track = 0; track < lengths.size(); ++track)
    if (grows[track]) {
      // Dividing what remains by the tracks that remain loses nothing to rounding: 10 over three
      // tracks gives 3, 3 and 4.
      const int share = spare / left--;
      stretched.lengths[track] += share;
      spare -= share;
    }
  return stretched;
}

VEXDlgLayout::VEXDlgLayout(const VEXDialog& parent) {
  std::vector<VEXDialog*> placed, others;
  for (VEXDialog* child : parent.GetChildren())
    if (child->IsOpen() && !child->IsFloating())
      (child->_placement.across.IsFree() && child->_placement.down.IsFree() ? others : placed).push_back(child);
  // The loop runs over a copy because the rotations reorder placed itself. They put the child
  // right behind its named sibling and keep the order of the others: A B C D with D after A
  // becomes A D B C.
  for (VEXDialog* child : std::vector(placed))
    if (const auto after = std::find(placed.begin(), placed.end(), child->_placement.after); after != placed.end()) {
      const auto from = std::find(placed.begin(), placed.end(), child);
      if (from > after)
        std::rotate(after + 1, from, from + 1);
      else
        std::rotate(from, from + 1, after + 1);
    }
  // Children without a place count the tracks made by the placed ones, growth can be set only once
  // all tracks exist, and MakeRoom below asks which tracks grow.
  PlaceOnLines(parent, placed);
  PlaceOneByOne(parent, others);
  GiveGrowth(parent);
  // Small spans go first, so a child across several tracks adds only what those still lack. The
  // sort works on a copy; _cells keeps the order of placement, in which the children are drawn.
  std::vector<Cell> bySpan = _cells;
  std::stable_sort(bySpan.begin(), bySpan.end(), [](const Cell& a, const Cell& b) {
    return a.columnEnd - a.column + a.rowEnd - a.row < b.columnEnd - b.column + b.rowEnd - b.row;
  });
  for (const Cell& cell : bySpan) {
    _columns.MakeRoom(cell.column, cell.columnEnd, cell.width + 2 * cell.padding);
    _rows.MakeRoom(cell.row, cell.rowEnd, cell.height + 2 * cell.padding);
  }
}

void VEXDlgLayout::Add(VEXDialog* child, int column, int columnEnd, int row, int rowEnd, int justification) {
  // A child that fills the parent gets no padding, so it can reach the edges.
  Cell cell{child, column, columnEnd, row, rowEnd, justification, child->_placement.fills ? 0 : Padding, 0, 0};
  child->GetSize(cell.width, cell.height);
  _cells.push_back(cell);
  _columns.Reach(columnEnd);
  _rows.Reach(rowEnd);
}

void VEXDlgLayout::PlaceOnLines(const VEXDialog& parent, const std::vector<VEXDialog*>& children) {
  // All lines are collected before any child is placed, because the index of a line depends on
  // every line in use.
  Lines across, down;
  for (const VEXDialog* child : children) {
    across.Add(child->_placement.across);
    down.Add(child->_placement.down);
  }
  // Each counts by the other direction: takenRows holds the next empty row for each column,
  // takenColumns the next empty column for each row.
  std::vector<int> takenRows, takenColumns;
  for (VEXDialog* child : children) {
    const VEXDlgPlacement& at = child->_placement;
    int column = 0, columnEnd = 0, row = 0, rowEnd = 0;
    if (!at.across.IsFree())
      across.Place(at.across, column, columnEnd);
    if (!at.down.IsFree())
      down.Place(at.down, row, rowEnd);
    // At most one direction of a child in this list is free, so the stretch given to TakeNext has
    // been set above and is not empty.
    if (at.across.IsFree())
      columnEnd = (column = TakeNext(takenColumns, row, rowEnd)) + 1;
    if (at.down.IsFree())
      rowEnd = (row = TakeNext(takenRows, column, columnEnd)) + 1;
    Add(child, column, columnEnd, row, rowEnd, at.justification);
  }
  for (const int column : parent._resizableColumns)
    _columns.LetGrow(across.Find(column));
  for (const int row : parent._resizableRows)
    _rows.LetGrow(down.Find(row));
}

/// Children without a place of their own follow the others, in the direction that is usual for the parent.
void VEXDlgLayout::PlaceOneByOne(const VEXDialog& parent, const std::vector<VEXDialog*>& children) {
  for (VEXDialog* child : children) {
    // Read again for each child, since Add has just extended the tracks. In a horizontal parent
    // the child gets a new column over all rows present, otherwise a new row over all columns; the
    // minimum of 1 serves a grid that is still empty.
    const int columns = static_cast<int>(_columns.lengths.size()), rows = static_cast<int>(_rows.lengths.size());
    if (parent._orientation == VEXDialog::Horizontal)
      Add(child, columns, columns + 1, 0, std::max(rows, 1), Left | Right | Top | Bottom);
    else
      Add(child, 0, std::max(columns, 1), rows, rows + 1, Left | Right | Top | Bottom);
  }
}

/// Spare room goes to all tracks when none was named, but a grid keeps its size.
void VEXDlgLayout::GiveGrowth(const VEXDialog& parent) {
  // Each direction is judged alone: naming a column that grows does not stop the rows from sharing
  // spare height.
  for (Tracks* tracks : {&_columns, &_rows})
    if (!(parent.GetStyle() & 1) && std::find(tracks->grows.begin(), tracks->grows.end(), true) == tracks->grows.end())
      std::fill(tracks->grows.begin(), tracks->grows.end(), true);
}

std::vector<VEXDlgLayout::Place> VEXDlgLayout::Arrange(int width, int height) const {
  const Tracks columns = _columns.StretchTo(width), rows = _rows.StretchTo(height);
  std::vector<Place> places;
  for (const Cell& cell : _cells) {
    // A child that does not fill its height loses both vertical bits, so it keeps its natural
    // height and is centred in its row.
    const int sides = cell.justification & ~(cell.child->FillsHeight() ? 0 : Top | Bottom);
    const int around = 2 * cell.padding;
    Place place{cell.child, columns.GetLength(0, cell.column) + cell.padding,
                rows.GetLength(0, cell.row) + cell.padding, 0, 0};
    // The position already holds the start of the cell plus padding; Fit adds the offset within
    // the room to it.
    Fit(cell.width, columns.GetLength(cell.column, cell.columnEnd) - around, sides & Left, sides & Right, place.x,
        place.width);
    Fit(cell.height, rows.GetLength(cell.row, cell.rowEnd) - around, sides & Top, sides & Bottom, place.y,
        place.height);
    places.push_back(place);
  }
  return places;
}

void VEXDlgLayout::WriteSvg(std::ostream& out, int width, int height) const {
  const VEXPlainNumbers plain(out);
  for (const Place& place : Arrange(width, height)) {
    out << "<g transform=\"translate(" << place.x << ' ' << place.y << ")\""
        << (place.child->GetSensitivity() == VEXDlgEnable ? "" : " opacity=\"0.4\"") << ">\n";
    // The child gets the size of its place only for this drawing. It is reset afterwards, so that
    // later calls do not meet an outdated size.
    place.child->_given = {place.width, place.height};
    place.child->WriteSvg(out);
    place.child->_given = {};
    out << "</g>\n";
  }
}
