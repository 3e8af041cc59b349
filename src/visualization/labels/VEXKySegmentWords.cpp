/*
 * Builds a caption from catalogue words and the counts of a knot vector, with the given defaults
 * for missing words.
 */
#include "VEXKySegmentWords.h"

VEXUnicodeString VEXKySegmentWords::Get(const char* key, const char* byDefault) const {
  const VEXUnicodeString word = _catalogue.GetCatalogMsg(_name + "." + key + ".Message", byDefault);
  return word == VEXUnicodeString("") ? VEXUnicodeString(byDefault) : word;
}

VEXUnicodeString VEXKySegmentWords::Describe(const char* key, const char* byDefault, const VEXKnotVector& knots) const {
  const auto number = [](int n) { return VEXUnicodeString(std::to_string(n).c_str()); };
  const VEXUnicodeString points = Get(key, byDefault) + number(knots.GetNumberOfVertices());
  // Without an arc only the points are told.
  if (knots.GetNumberOfArcs() < 1)
    return points;
  // The order is the degree plus one: degree 3 shows as 4.
  return points + Get("O", " _o: ") + number(knots.GetDegree() + 1) + Get("S", " _s: ") +
         number(knots.GetNumberOfArcs());
}
