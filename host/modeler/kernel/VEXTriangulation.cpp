/*
 * Keeps a rectangle divided into triangles that know their neighbours, and works points and lines
 * into it. A new point splits the triangle or side that holds it, and flips then spread outwards
 * until the circle test is content. A line follows existing sides where it can, forces new ones by
 * flips elsewhere, and gets a common point with each line it crosses. Start has to come first,
 * since every search walks over existing triangles. Splits and flips reuse triangle numbers, so a
 * Side holds only until the next change.
 */
#include "VEXTriangulation.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "VEXError.h"

namespace {

int After(int corner) { return corner == 2 ? 0 : corner + 1; }
int Before(int corner) { return corner == 0 ? 2 : corner - 1; }

/// Positive when c lies left of the way from a to b.
std::int64_t Area(const VEXTriangulation::Point& a, const VEXTriangulation::Point& b,
                  const VEXTriangulation::Point& c) {
  // This is twice the area: (0, 0), (4, 0), (0, 3) give 12. With coordinates up to 2^30 each
  // product stays within 2^60 and the difference within 2^61, so 64 bits suffice.
  return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

} // namespace

std::int64_t VEXTriangulation::Turn(int a, int b, int c) const { return Area(_points[a], _points[b], _points[c]); }

void VEXTriangulation::Start(std::int64_t width, std::int64_t height) {
  _points = {{0, 0}, {width, 0}, {width, height}, {0, height}};
  _triangles.assign(2, {});
  _at.assign(4, 0);
  _last = 0;
  // The diagonal from point 0 to point 2 is the only inner side: the third of triangle 0 and the
  // first of triangle 1.
  Set(0, {0, 1, 2}, {-1, -1, 1}, {});
  Set(1, {0, 2, 3}, {0, -1, -1}, {});
}

// Also renews the triangle noted for each corner, so that Round finds a start after any split or
// flip. The neighbours' links back are left to Relink.
void VEXTriangulation::Set(int triangle, std::array<int, 3> corners, std::array<int, 3> next,
                           std::array<int, 3> lines) {
  _triangles[triangle] = {corners, next, lines};
  for (const int corner : corners)
    _at[corner] = triangle;
}

void VEXTriangulation::Relink(int triangle, int from, int to) {
  if (triangle >= 0)
    std::replace(_triangles[triangle].next.begin(), _triangles[triangle].next.end(), from, to);
}

// Gives 3 when the point is no corner, so ask only triangles that have it.
int VEXTriangulation::CornerOf(int triangle, int point) const {
  const std::array<int, 3>& corners = _triangles[triangle].corners;
  return static_cast<int>(std::find(corners.begin(), corners.end(), point) - corners.begin());
}

/// The same side, seen from the other triangle.
VEXTriangulation::Side VEXTriangulation::Mirror(const Side& side) const {
  const Triangle& t = _triangles[side.triangle];
  // Both triangles run counterclockwise, so the shared side has opposite senses in them: it starts
  // over there at the corner where it ends here.
  const int over = t.next[side.corner];
  return over < 0 ? Side{-1, 0} : Side{over, CornerOf(over, t.corners[After(side.corner)])};
}

/// The triangle that holds a point, its sides included.
int VEXTriangulation::Locate(const Point& p) {
  // Walks from the last find across a side that has the point on its right. The point must lie
  // within the rectangle, since a missing neighbour reads as arrival.
  int at = _last;
  for (std::size_t steps = 0; steps <= 4 * _triangles.size(); ++steps) {
    const Triangle& t = _triangles[at];
    int over = -1;
    for (int i = 0; i < 3 && over < 0; ++i) {
      const int k = static_cast<int>((steps + i) % 3); // never the same way round in circles
      if (Area(_points[t.corners[k]], _points[t.corners[After(k)]], p) < 0)
        over = t.next[k];
    }
    if (over < 0)
      return _last = at;
    at = over;
  }
  throw VEXError("A point could not be placed among triangles");
}

int VEXTriangulation::Add(const Point& p) {
  const int t = Locate(p), made = static_cast<int>(_points.size());
  // A copy, because the array grows and this entry is overwritten while its old corners,
  // neighbours and lines are still needed.
  const Triangle old = _triangles[t];
  int side = -1;
  for (int k = 0; k < 3; ++k) {
    if (_points[old.corners[k]] == p)
      return old.corners[k];
    if (Area(_points[old.corners[k]], _points[old.corners[After(k)]], p) == 0)
      side = k;
  }
  _points.push_back(p);
  _at.push_back(t);
  const int more = static_cast<int>(_triangles.size());
  if (side < 0) {
    const auto [a, b, c] = old.corners;
    _triangles.resize(_triangles.size() + 2);
    // Each of the three triangles keeps one old side, with its lines, as its first and has the new
    // point last. That is the layout Even relies on; the sides to the new point carry no lines.
    Set(t, {a, b, made}, {old.next[0], more, more + 1}, {old.lines[0], 0, 0});
    Set(more, {b, c, made}, {old.next[1], more + 1, t}, {old.lines[1], 0, 0});
    Set(more + 1, {c, a, made}, {old.next[2], t, more}, {old.lines[2], 0, 0});
    Relink(old.next[1], t, more);
    Relink(old.next[2], t, more + 1);
    for (const int triangle : {t, more, more + 1})
      Even({triangle, 0});
    return made;
  }
  const Side over = Mirror({t, side});
  const int a = old.corners[side], b = old.corners[After(side)], c = old.corners[Before(side)];
  // On the border of the rectangle there is no triangle beyond, so one is added instead of two.
  const int lines = old.lines[side], u = over.triangle, u1 = u < 0 ? -1 : more + 1;
  const Triangle other = u < 0 ? Triangle{} : _triangles[u];
  _triangles.resize(_triangles.size() + (u < 0 ? 1 : 2));
  // Both halves of the split side inherit its lines, in the triangles on either side of it;
  // otherwise a line would lose a piece when a point falls on it.
  Set(t, {c, a, made}, {old.next[Before(side)], u1, more}, {old.lines[Before(side)], lines, 0});
  Set(more, {b, c, made}, {old.next[After(side)], t, u}, {old.lines[After(side)], 0, lines});
  Relink(old.next[After(side)], t, more);
  if (u >= 0) { // from b to a, seen from there
    const int d = other.corners[Before(over.corner)];
    Set(u, {d, b, made}, {other.next[Before(over.corner)], more, u1}, {other.lines[Before(over.corner)], lines, 0});
    Set(u1, {a, d, made}, {other.next[After(over.corner)], u, t}, {other.lines[After(over.corner)], 0, lines});
    Relink(other.next[After(over.corner)], u, u1);
  }
  for (const int triangle : {t, more, u, u1})
    if (triangle >= 0)
      Even({triangle, 0});
  return made;
}

/// The two triangles at a side get the other diagonal of their quadrangle. The corner that was opposite the side comes
/// last in both, so their first sides are the outer ones.
void VEXTriangulation::Flip(const Side& side) {
  const int t = side.triangle, k = side.corner;
  const Side over = Mirror(side);
  const int u = over.triangle, l = over.corner;
  const Triangle here = _triangles[t], there = _triangles[u];
  const int a = here.corners[k], b = here.corners[After(k)], c = here.corners[Before(k)], d = there.corners[Before(l)];
  // The new diagonal gets no lines, so a side that carries some must not be flipped before they
  // are taken off. Two outer sides change their triangle and need relinking; the other two keep
  // theirs.
  Set(t, {a, d, c}, {there.next[After(l)], u, here.next[Before(k)]}, {there.lines[After(l)], 0, here.lines[Before(k)]});
  Set(u, {d, b, c}, {there.next[Before(l)], here.next[After(k)], t}, {there.lines[Before(l)], here.lines[After(k)], 0});
  Relink(there.next[After(l)], u, t);
  Relink(here.next[After(k)], t, u);
}

/// Whether the other diagonal would give better triangles: the point beyond the side lies in the circle round this one.
bool VEXTriangulation::IsUneven(const Side& side) const {
  const Triangle& t = _triangles[side.triangle];
  const Side over = Mirror(side);
  if (over.triangle < 0 || t.lines[side.corner] > 0)
    return false;
  const Point& d = _points[_triangles[over.triangle].corners[Before(over.corner)]];
  // Products of four coordinates would not fit into 64 bits, so this one test runs in floating
  // point, relative to the far point.
  double x[3], y[3], square[3];
  for (int k = 0; k < 3; ++k) {
    const Point& p = _points[t.corners[k]];
    x[k] = static_cast<double>(p.x - d.x);
    y[k] = static_cast<double>(p.y - d.y);
    square[k] = x[k] * x[k] + y[k] * y[k];
  }
  double sum = 0, size = 0;
  // For the corners (0, 0), (1, 0), (1, 1) of a unit square and (0, 1) beyond, the terms are 1, 1
  // and -2. Four points on one circle thus give 0 and no flip, whichever diagonal is there.
  for (int k = 0; k < 3; ++k) {
    const double left = x[k] * y[After(k)], right = x[After(k)] * y[k], weight = square[Before(k)];
    sum += weight * (left - right);
    size += weight * (std::abs(left) + std::abs(right));
  }
  return sum > 1e-13 * size; // beyond all rounding, so it comes to an end
}

void VEXTriangulation::Even(Side side) {
  // Only the sides opposite the new point can have become uneven. Flip leaves that point last in
  // both triangles, so their first sides are the next ones to look at.
  std::vector<Side> open = {side};
  while (!open.empty()) {
    const Side next = open.back();
    open.pop_back();
    if (!IsUneven(next))
      continue;
    // Has to be read before the flip, after which the same side leads to another neighbour.
    const int over = Mirror(next).triangle;
    Flip(next);
    open.push_back({next.triangle, 0});
    open.push_back({over, 0});
  }
}

std::vector<int> VEXTriangulation::Round(int point) const {
  std::vector<int> round;
  const int first = _at[point];
  int at = first;
  // Goes counterclockwise, over the side that arrives at the point, until it closes. At a point on
  // the border it stops there and collects the rest clockwise from the first triangle.
  do {
    round.push_back(at);
    at = _triangles[at].next[Before(CornerOf(at, point))];
  } while (at >= 0 && at != first);
  if (at < 0) // the rest lies the other way
    for (at = _triangles[first].next[CornerOf(first, point)]; at >= 0; at = _triangles[at].next[CornerOf(at, point)])
      round.push_back(at);
  return round;
}

VEXTriangulation::Side VEXTriangulation::Find(int from, int to) const {
  // Finds the side only in the triangle on its left; for a border side asked for clockwise there
  // is none.
  for (const int t : Round(from))
    if (const int k = CornerOf(t, from); _triangles[t].corners[After(k)] == to)
      return {t, k};
  return {-1, 0};
}

void VEXTriangulation::Mark(const Side& side) {
  // Both triangles keep the count, and the two must agree, since it is read from whichever one is
  // at hand.
  ++_triangles[side.triangle].lines[side.corner];
  if (const Side over = Mirror(side); over.triangle >= 0)
    ++_triangles[over.triangle].lines[over.corner];
}

/// Along a side that leads towards the end, if there is one; else tells the side that the line crosses first.
bool VEXTriangulation::Step(int& from, int to, Side& crossed) {
  const Point &a = _points[from], &b = _points[to];
  const auto leadsOn = [&](int point) {
    const Point& p = _points[point];
    return Area(a, b, p) == 0 && (b.x - a.x) * (p.x - a.x) + (b.y - a.y) * (p.y - a.y) > 0;
  };
  for (const int t : Round(from)) {
    // Seen from the start, p comes before q counterclockwise, so the line leaves through the
    // opposite side when p lies right and q left of it. Both sides at the start are tried, because
    // one on the border belongs to a single triangle.
    const int k = CornerOf(t, from), p = _triangles[t].corners[After(k)], q = _triangles[t].corners[Before(k)];
    for (const auto& [point, side] : {std::pair(p, k), std::pair(q, Before(k))})
      if (leadsOn(point)) {
        Mark({t, side});
        from = point;
        return true;
      }
    if (Area(a, b, _points[p]) < 0 && Area(a, b, _points[q]) > 0)
      crossed = {t, After(k)};
  }
  return false;
}

void VEXTriangulation::AddLine(int from, int to, int depth) {
  // Crossing points are rounded, which bends lines slightly and can make new crossings; the limit
  // ends such a chain.
  if (depth > 200)
    throw VEXError("Too many lines cross each other");
  while (from != to) {
    Side crossed{-1, 0};
    if (Step(from, to, crossed))
      continue;
    if (crossed.triangle < 0)
      throw VEXError("A line could not be put among triangles");
    // Up to the next point that lies on the line, unless another line is in the way.
    const Side first = crossed;
    int end = -1;
    while (end < 0) {
      // What is needed from this triangle and from the points is copied before Add, which may move
      // both arrays.
      const Triangle& t = _triangles[crossed.triangle];
      const int p = t.corners[crossed.corner], q = t.corners[After(crossed.corner)];
      if (const int lines = t.lines[crossed.corner]; lines > 0) {
        const double left = std::abs(static_cast<double>(Turn(from, to, p)));
        // The distances of p and q from the line share out the side: 3 and 1 put the crossing 3/4
        // of the way from p to q. Rounding can move it off both lines, so both are laid anew
        // through it.
        const double ratio = left / (left + std::abs(static_cast<double>(Turn(from, to, q))));
        const Point &a = _points[p], &b = _points[q];
        const Point at{a.x + std::llround(static_cast<double>(b.x - a.x) * ratio),
                       a.y + std::llround(static_cast<double>(b.y - a.y) * ratio)};
        const Side over = Mirror(crossed);
        // The lines come off first, so that Add can flip here freely; the loop then lays both
        // halves as often as the side was counted.
        _triangles[crossed.triangle].lines[crossed.corner] = _triangles[over.triangle].lines[over.corner] = 0;
        const int middle = Add(at);
        for (int i = 0; i < lines; ++i) {
          AddLine(p, middle, depth + 1);
          AddLine(middle, q, depth + 1);
        }
        AddLine(from, middle, depth + 1);
        return AddLine(middle, to, depth + 1);
      }
      const Side over = Mirror(crossed);
      const int next = _triangles[over.triangle].corners[Before(over.corner)];
      // A point left of the line takes the place of q and one on the right that of p, so the next
      // side again has its ends on opposite sides.
      const std::int64_t side = Turn(from, to, next);
      if (next == to || side == 0)
        end = next;
      else // p lies right of the line, q left
        crossed = {over.triangle, side > 0 ? After(over.corner) : Before(over.corner)};
    }
    // None of the sides crossed up to here carries a line, so they may all be flipped.
    MakeSide(from, end, first);
    Mark(Find(from, end));
    from = end;
  }
}

/// Flips the sides that lie across the way between two points until it is a side itself.
void VEXTriangulation::MakeSide(int from, int to, const Side& firstCrossed) {
  // Held as pairs of points, since flips change which triangle and corner a side belongs to.
  std::deque<std::pair<int, int>> across;
  for (Side crossed = firstCrossed;;) {
    const Triangle& t = _triangles[crossed.triangle];
    across.emplace_back(t.corners[crossed.corner], t.corners[After(crossed.corner)]);
    const Side over = Mirror(crossed);
    const int next = _triangles[over.triangle].corners[Before(over.corner)];
    if (next == to)
      break;
    crossed = {over.triangle, Turn(from, to, next) > 0 ? After(over.corner) : Before(over.corner)};
  }
  std::vector<std::pair<int, int>> made;
  while (!across.empty()) {
    const auto [p, q] = across.front();
    across.pop_front();
    const Side side = Find(p, q), over = Mirror(side);
    const int c = _triangles[side.triangle].corners[Before(side.corner)];
    const int d = _triangles[over.triangle].corners[Before(over.corner)];
    const std::int64_t atP = Turn(c, d, p), atQ = Turn(c, d, q);
    // The ends of the side must lie strictly on opposite sides of the new diagonal, or a flip
    // would give a flat or inverted triangle. Such a side waits at the back until flips of others
    // have changed its quadrangle.
    if (atP == 0 || atQ == 0 || (atP > 0) == (atQ > 0)) { // no convex quadrangle yet
      across.emplace_back(p, q);
      continue;
    }
    Flip(side);
    // A diagonal that shares an end with the way cannot cross it; any other that still does has to
    // be flipped again.
    const bool touches = c == from || c == to || d == from || d == to;
    if (!touches && (Turn(from, to, c) > 0) != (Turn(from, to, d) > 0))
      across.emplace_back(c, d);
    else
      made.emplace_back(c, d);
  }
  // The new sides are evened in one pass. The way itself is left out by name, because its line is
  // marked only afterwards and IsUneven would not spare it yet.
  for (const auto& [c, d] : made)
    if ((c != from || d != to) && (c != to || d != from))
      if (const Side side = Find(c, d); side.triangle >= 0 && IsUneven(side))
        Flip(side);
}

int VEXTriangulation::GetLowest(bool atRight) const {
  const int corner = atRight ? 1 : 0;
  // Right after Start this gives triangle 1 on the left and triangle 0 on the right.
  for (const int t : Round(corner)) {
    const int k = CornerOf(t, corner);
    // The border runs counterclockwise: up from the right corner, down to the left one.
    if (atRight ? _triangles[t].next[k] < 0 : _triangles[t].next[Before(k)] < 0)
      return t;
  }
  throw VEXError("Triangles without a border");
}

std::vector<char> VEXTriangulation::Fill(int triangle, bool isInside) const {
  constexpr char unknown = 2;
  // The value 2 stands for triangles not reached yet.
  std::vector<char> inside(_triangles.size(), unknown);
  inside[static_cast<std::size_t>(triangle)] = isInside;
  std::vector<int> open = {triangle};
  while (!open.empty()) {
    const int at = open.back();
    open.pop_back();
    for (int k = 0; k < 3; ++k)
      if (const int next = _triangles[at].next[k]; next >= 0 && inside[next] == unknown) {
        // Only an odd number of lines changes sides; two along the same side cancel out. Each
        // triangle takes its value from the first neighbour that reaches it, so lines must close
        // or end on the border for the route not to matter.
        inside[next] = static_cast<char>(inside[at] ^ (_triangles[at].lines[k] % 2));
        open.push_back(next);
      }
  }
  return inside;
}
