#pragma once

#include <array>
#include <cstdint>
#include <vector>

/// Triangles between points of a rectangle, as even as they can be, with given lines among their sides. Coordinates are
/// whole numbers, so that every decision is exact and nothing can contradict itself.
class VEXTriangulation {
public:
  static constexpr std::int64_t Finest = std::int64_t(1) << 30; // the longest side a rectangle may have
  struct Point {
    std::int64_t x, y;
    bool operator==(const Point&) const = default;
  };
  struct Triangle {
    std::array<int, 3> corners; // counterclockwise
    std::array<int, 3> next;    // over the side from a corner to the one after it; -1: the rectangle ends there
    std::array<int, 3> lines;   // that run along this side
  };

  /// Anew, with the corners of a rectangle from (0, 0) on as points 0 to 3, counterclockwise.
  void Start(std::int64_t width, std::int64_t height);
  int Add(const Point&); // its number; that of a point which is there already
  /// Where the line crosses another there is a new point afterwards.
  void AddLine(int from, int to) { AddLine(from, to, 0); }

  const std::vector<Point>& GetPoints() const { return _points; }
  const std::vector<Triangle>& GetTriangles() const { return _triangles; }
  /// The triangle at the lower end of the left or the right side of the rectangle.
  int GetLowest(bool atRight) const;
  /// Which triangles lie inside when the given one does, or does not: each line parts inside from outside.
  std::vector<char> Fill(int triangle, bool isInside) const;

private:
  struct Side {
    int triangle, corner;
  };
  void AddLine(int from, int to, int depth);
  void Set(int triangle, std::array<int, 3> corners, std::array<int, 3> next, std::array<int, 3> lines);
  void Relink(int triangle, int from, int to);
  int CornerOf(int triangle, int point) const;
  Side Mirror(const Side&) const;
  Side Find(int from, int to) const; // triangle -1: no such side
  int Locate(const Point&);
  void Flip(const Side&);
  void Even(Side);
  bool IsUneven(const Side&) const;
  void Mark(const Side&);
  std::vector<int> Round(int point) const;
  bool Step(int& from, int to, Side& crossed);
  void MakeSide(int from, int to, const Side& firstCrossed);
  std::int64_t Turn(int a, int b, int c) const;

  std::vector<Point> _points;
  std::vector<Triangle> _triangles;
  std::vector<int> _at; // of each point a triangle that has it
  int _last = 0;
};
