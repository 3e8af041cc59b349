/*
 * Treats a wire as a row of steps, each an edge with the direction it is run in, and cuts it at
 * places. Find turns a point into a place, GetRank gives places an order along the wire, Part
 * divides the steps into stretches there, and MakeBody joins chosen stretches into a new body with
 * its history. IsClosed and Part read the first and last step, so the path must not be empty.
 */
#include "VEXWirePath.h"

#include <algorithm>

#include "VEXEdgeParts.h"
#include "VEXSearch.h"
#include "VEXTemporary.h"

VEXWirePath::VEXWirePath(const VEXDomain* wire) {
  for (int i = 1; i <= wire->GetNumberOfCells(); ++i)
    if (auto* edge = static_cast<VEXEdge*>(wire->GetCell(i)))
      _steps.push_back({edge, wire->GetCellOrientation(i), edge});
}

// True if the curve parameter grows along the wire; two reversals cancel out.
bool VEXWirePath::IsRising(int edge) const {
  const Step& step = _steps[static_cast<std::size_t>(edge)];
  return step.orientation * step.edge->GetSense() > 0;
}

// Compares the vertices themselves: two different vertices at one point leave the wire open.
bool VEXWirePath::IsClosed() const {
  const Step &first = _steps.front(), &last = _steps.back();
  return (first.orientation > 0 ? first.edge->GetStartVertex() : first.edge->GetEndVertex()) ==
         (last.orientation > 0 ? last.edge->GetEndVertex() : last.edge->GetStartVertex());
}

VEXWirePlace VEXWirePath::Find(const VEXMathPoint& point) const {
  VEXWirePlace nearest;
  for (std::size_t i = 0; i < _steps.size(); ++i) {
    VEXCrvParam start, end;
    _steps[i].edge->GetParams(start, end);
    const VEXCurvePart part = VEXPartOf(_steps[i].edge->GetCurve(), VEXCrvLimits(start, end));
    // A negative distance marks that nothing has been found yet. At equal distances the earlier
    // step wins.
    if (const auto foot = part.search.Find(point, &part.range); nearest.distance < 0 || foot.distance < nearest.distance)
      nearest = {static_cast<int>(i), foot.parameter, foot.point, foot.distance};
  }
  return nearest;
}

double VEXWirePath::GetRank(const VEXWirePlace& place) const {
  VEXCrvParam start, end;
  _steps[static_cast<std::size_t>(place.edge)].edge->GetParams(start, end);
  const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
  const double ratio = (place.param - low) / (high - low);
  // The whole part is the step, the rest the way run on it. Parameter 3 on step 2 with range 0 to
  // 4 ranks 2.75 when rising and 2.25 when falling.
  return place.edge + (IsRising(place.edge) ? ratio : 1 - ratio);
}

std::vector<VEXWirePath::Steps> VEXWirePath::Part(VEXGeoFactory* factory, std::vector<VEXWirePlace> places) const {
  const double near = factory->GetResolution();
  std::sort(places.begin(), places.end(),
            [this](const VEXWirePlace& a, const VEXWirePlace& b) { return GetRank(a) < GetRank(b); });
  Steps steps;
  std::vector<std::size_t> cuts; // before these steps
  // Several places at one joint give one cut.
  const auto cutHere = [&] {
    if (cuts.empty() || cuts.back() != steps.size())
      cuts.push_back(steps.size());
  };
  for (std::size_t i = 0; i < _steps.size(); ++i) {
    const Step& step = _steps[i];
    const bool rises = IsRising(static_cast<int>(i));
    const VEXMathPoint from = (step.orientation > 0 ? step.edge->GetStartVertex() : step.edge->GetEndVertex())->GetMathPoint(),
                       to = (step.orientation > 0 ? step.edge->GetEndVertex() : step.edge->GetStartVertex())->GetMathPoint();
    std::vector<double> inside;
    VEXMathPoint last = from;
    bool isCutAtEnd = false;
    for (const VEXWirePlace& place : places) {
      if (place.edge != static_cast<int>(i))
        continue;
      const double rank = GetRank(place) - place.edge;
      // A closed edge begins and ends at the same point, so the rank has to tell which end is
      // meant.
      if (place.point.DistanceTo(from) <= near && rank < 0.5)
        cutHere();
      else if (place.point.DistanceTo(to) <= near && rank > 0.5)
        isCutAtEnd = true;
      else if (inside.empty() || place.point.DistanceTo(last) > near)
        inside.push_back(place.param), last = place.point;
    }
    if (inside.empty()) {
      steps.push_back(step);
    } else {
      // On a falling step the places come with falling parameters, while the edge is parted by
      // rising ones. The parts are then turned back into the order of the wire.
      std::sort(inside.begin(), inside.end());
      std::vector<VEXEdge_var> parts = VEXPartEdge(factory, step.edge, inside);
      if (!rises)
        std::reverse(parts.begin(), parts.end());
      for (std::size_t k = 0; k < parts.size(); ++k) {
        if (k > 0)
          cutHere();
        steps.push_back({parts[k], step.orientation, step.edge, VEXHDKJournal::Division});
      }
    }
    // Waits until the parts of this step are in the row, as a cut stands before the step that
    // follows.
    if (isCutAtEnd)
      cutHere();
  }
  std::vector<Steps> stretches;
  if (IsClosed() && !cuts.empty()) {
    if (cuts.back() == steps.size()) { // the seam is one place
      cuts.pop_back();
      if (cuts.empty() || cuts.front() != 0)
        cuts.insert(cuts.begin(), 0);
    }
    for (std::size_t i = 0; i < cuts.size(); ++i) {
      Steps& stretch = stretches.emplace_back();
      // The last stretch runs on over the seam to the first cut. Of 5 steps with cuts at 1 and 3,
      // it has 5 - 3 + 1 = 3: steps 3, 4 and 0. A single cut gives the whole ring, starting there.
      const std::size_t count = i + 1 < cuts.size() ? cuts[i + 1] - cuts[i] : steps.size() - cuts[i] + cuts[0];
      for (std::size_t k = 0; k < count; ++k)
        stretch.push_back(steps[(cuts[i] + k) % steps.size()]);
    }
    return stretches;
  }
  // Without cuts this yields the whole wire. A cut at the very start of an open wire yields an
  // empty first stretch: 4 steps with cuts at 0 and 2 give 0, 2 and 2.
  cuts.push_back(steps.size());
  std::size_t begin = 0;
  for (std::size_t i = 0; i < cuts.size(); ++i) {
    stretches.emplace_back(steps.begin() + static_cast<std::ptrdiff_t>(begin), steps.begin() + static_cast<std::ptrdiff_t>(cuts[i]));
    begin = cuts[i];
  }
  return stretches;
}

VEXBody* VEXWirePath::MakeBody(VEXGeoFactory* factory, const std::vector<Steps>& wires, VEXCellHistory& history) {
  VEXTemporary<VEXBody> body(factory->CreateBody());
  for (const Steps& steps : wires) {
    // Part can answer empty stretches, which must not become domains.
    if (steps.empty())
      continue;
    VEXDomain* wire = body->CreateDomain(1);
    std::vector<VEXCell*> edges;
    for (const Step& step : steps) {
      wire->AddCell(step.edge, 1, step.orientation);
      history.Note(step.how, step.from, step.edge);
      edges.push_back(step.edge);
    }
    body->AddDomain(wire);
    history.NoteBorders(edges);
  }
  // Null if all stretches were empty; otherwise the body passes to the caller.
  return body->GetNumberOfDomains() > 0 ? body.Keep() : nullptr;
}
