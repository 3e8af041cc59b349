#pragma once

#include <algorithm>
#include <map>
#include <vector>

/// Things that touch, be it over others, are in one group; groups and things keep their order. `visit` passes each
/// border of a thing to the function that it gets: two things touch where they have the same one.
template <class Group, class Border = const void*, class Things, class Visit>
std::vector<Group> VEXTouchingGroups(const Things& things, Visit visit) {
  std::vector<std::size_t> leads; // for each thing an earlier one of its group, or itself
  const auto findFirst = [&](std::size_t i) {
    while (leads[i] != i)
      i = leads[i] = leads[leads[i]];
    return i;
  };
  std::map<Border, std::size_t> owners;
  for (const auto& thing : things) {
    const std::size_t number = leads.size();
    leads.push_back(number);
    visit(thing, [&](const Border& border) {
      const auto [low, high] =
          std::minmax({findFirst(owners.emplace(border, number).first->second), findFirst(number)});
      leads[high] = low;
    });
  }
  std::vector<Group> groups;
  std::vector<std::size_t> places; // of the groups, by things
  for (const auto& thing : things) {
    const std::size_t number = places.size(), first = findFirst(number);
    places.push_back(first == number ? groups.size() : places[first]);
    if (first == number)
      groups.emplace_back();
    groups[places[number]].insert(groups[places[number]].end(), thing);
  }
  return groups;
}
