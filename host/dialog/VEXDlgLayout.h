/*
 * Declares the calculation that puts the children of a widget on a grid. Constructing it measures
 * them and fixes the cells and the least track lengths, which GetWidth and GetHeight add up.
 * Arrange and WriteSvg then spread an actual size over the tracks without changing the object.
 * Children are held by bare pointer, so they must outlive it, and a change to them calls for a new
 * layout.
 */
#pragma once

#include <iosfwd>
#include <vector>

class VEXDialog;

/// Works out where the children of a widget stand: natural sizes go up, rectangles go down.
class VEXDlgLayout {
public:
  struct Place {
    VEXDialog* child;
    int x, y, width, height;
  };

  explicit VEXDlgLayout(const VEXDialog& parent);
  int GetWidth() const { return _columns.GetLength(); }
  int GetHeight() const { return _rows.GetLength(); }
  std::vector<Place> Arrange(int width, int height) const;
  void WriteSvg(std::ostream&, int width, int height) const;

private:
  /// What lies between the lines of one direction.
  struct Tracks {
    std::vector<int> lengths;
    // Runs parallel to lengths; Reach resizes both together.
    std::vector<bool> grows;
    void Reach(int end);
    void LetGrow(int track);
    int GetLength() const { return GetLength(0, static_cast<int>(lengths.size())); }
    int GetLength(int begin, int end) const;
    void MakeRoom(int begin, int end, int length);
    Tracks StretchTo(int length) const;
  };
  struct Cell {
    VEXDialog* child;
    // The ends are exclusive: a cell in column 2 alone has 2 and 3.
    int column, columnEnd, row, rowEnd;
    int justification;
    int padding;
    int width, height; // natural
  };
  void Add(VEXDialog*, int column, int columnEnd, int row, int rowEnd, int justification);
  void PlaceOnLines(const VEXDialog& parent, const std::vector<VEXDialog*>& children);
  void PlaceOneByOne(const VEXDialog& parent, const std::vector<VEXDialog*>& children);
  void GiveGrowth(const VEXDialog& parent);

  std::vector<Cell> _cells;
  Tracks _columns, _rows;
};
