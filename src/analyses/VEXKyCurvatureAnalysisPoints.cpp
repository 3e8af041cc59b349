/*
 * Carries the running point between the diagram and the combs, and leaves points on the curves
 * when a comb's menu asks for them. A diagram position becomes a Place, that is an element and a
 * parameter on its curve, which Mark shows on the comb; a tooth picked on a comb goes the other
 * way and moves the diagram's cursor. What a position means depends on ByLength, on the old
 * diagram and on whether the element is alone in its wire, so GetToothPosition and FindPlace have
 * to change together.
 */
#include <numeric>

#include "VEXIKyDatumFactory.h"
#include "VEXKy2DDiagram.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXKyDocumentServices.h"

VEXKyCurvatureAnalysis::Wire* VEXKyCurvatureAnalysis::GetWire(int number) {
  return number >= 1 && number <= static_cast<int>(_wires.size()) ? &_wires[static_cast<std::size_t>(number - 1)]
                                                                  : nullptr;
}

bool VEXKyCurvatureAnalysis::IsWhole(const Element& element) const {
  // Wire numbers start at 1. The element must belong to a wire that is still in _wires, which
  // CleanUp empties.
  return _wires[static_cast<std::size_t>(element.wire - 1)].elements.size() == 1;
}

double VEXKyCurvatureAnalysis::GetLength(const Wire& wire) const {
  return std::accumulate(wire.elements.begin(), wire.elements.end(), 0.0,
                         [](double sum, Element* element) { return sum + element->GetLength(); });
}

double VEXKyCurvatureAnalysis::GetLongest() const {
  double longest = 0;
  for (const Wire& wire : _wires)
    longest = std::max(longest, GetLength(wire));
  // 123.7 becomes 123, but 0.6 stays, as cutting it would leave 0.
  return longest < 1 ? longest : std::trunc(longest);
}

double VEXKyCurvatureAnalysis::GetEndPosition(const Wire& wire) const {
  // Unless measured by length, a wire of several elements ends at 1, because its positions are
  // shares of its length. A lone element ends at its own upper parameter.
  double low = 0, high = 1;
  if (Has(ByLength))
    return GetLength(wire);
  if (wire.elements.size() == 1)
    wire.elements.front()->GetFunctional().GetExtremityParam(low, high);
  return high;
}

/// Where the diagram draws all curves as wide as the longest, it means another place on each.
double VEXKyCurvatureAnalysis::GetOwnPosition(const Wire& wire, double x, bool isStretched) const {
  double longest = 0;
  for (const Wire& one : _wires)
    longest = std::max(longest, GetEndPosition(one));
  // Where the wires end at 50 and 200, a stretched position of 100 means 25 on the shorter one.
  return isStretched && longest > 0 ? x * GetEndPosition(wire) / longest : x;
}

// Positions and places: one leads to the other and back

double VEXKyCurvatureAnalysis::GetToothPosition(Element& element, int tooth) const {
  const VEXKyCurvatureFunctional& functional = element.GetFunctional();
  const auto getShare = [](double part, double whole) { return whole > 0 ? part / whole : 0; };
  // The old diagram spreads each curve over 0 to 1: run parameter 3 between 2 and 6 gives 0.25.
  // Teeth count from 0 and the discretised values from 1, hence tooth + 1.
  if (_isOldDiagram && !Has(ByLength)) {
    double low = 0, high = 0;
    functional.GetExtremityParam(low, high);
    return getShare(element.GetRunParameter(functional.GetParamDiscret()[tooth + 1]) - low, high - low);
  }
  if (!Has(ByLength) && IsWhole(element))
    return element.GetRunParameter(functional.GetParamDiscret()[tooth + 1]);
  double length = functional.GetCurvAbscissaDiscret()[tooth + 1];
  if (_isOldDiagram)
    return getShare(length, element.GetLength());
  const Wire& wire = _wires[static_cast<std::size_t>(element.wire - 1)];
  // The lengths of the elements before this one are added. In a wire of 30 and 50, a tooth 10 into
  // the second element is at 40 by length and otherwise at 40 / 80 = 0.5.
  for (Element* before : wire.elements) {
    if (before == &element)
      break;
    length += before->GetLength();
  }
  return Has(ByLength) ? length : getShare(length, GetLength(wire));
}

VEXKyCurvatureAnalysis::Place VEXKyCurvatureAnalysis::FindPlace(Element& element, double x) const {
  if (Has(ByLength))
    return {&element, element.GetParameterAtLength(_isOldDiagram ? x * element.GetLength() : x)};
  double low = 0, high = 0;
  element.GetFunctional().GetExtremityParam(low, high);
  // This undoes the share of GetToothPosition: 0.25 between 2 and 6 leads back to 3.
  return {&element, element.GetParameterOfRun(_isOldDiagram ? low + (high - low) * x : x)};
}

VEXKyCurvatureAnalysis::Place VEXKyCurvatureAnalysis::FindPlace(const Wire& wire, double x) const {
  if (wire.elements.size() == 1)
    return FindPlace(*wire.elements.front(), x);
  double length = Has(ByLength) ? x : x * GetLength(wire);
  for (Element* element : wire.elements) {
    // In a wire of 30 and 50, length 40 is 10 into the second element. A joint belongs to the
    // element before it, and a length beyond the end goes to the last one.
    if (length <= element->GetLength() || element == wire.elements.back())
      return {element, element->GetParameterAtLength(length)};
    length -= element->GetLength();
  }
  // Only a wire without elements gets here.
  return {};
}

// The running point

void VEXKyCurvatureAnalysis::CreatePointAnalysis(int number, double x, int wireNumber, unsigned char percentage) {
  Element* element = GetElement(number);
  if (!element) {
    // -1 leaves the present point alone; other numbers without an element remove it.
    if (number != -1)
      RemovePointAnalysis();
    return;
  }
  const Wire* wire = _isOldDiagram ? nullptr : GetWire(wireNumber);
  double low = 0, high = 0;
  element->GetFunctional().GetExtremityParam(low, high);
  const bool isAlone = !wire || wire->elements.size() == 1;
  if (percentage && !_isOldDiagram) { // x tells of the longest wire, drawn as wide as all others
    // By parameter, a share is spread over the range of a lone element, while for a chained wire
    // it is already what FindPlace expects. By length, 50 on a wire of 40 becomes 20 if the
    // longest is 100.
    if (!Has(ByLength))
      x = isAlone ? low + (high - low) * x : x;
    else if (const double longest = GetLongest(); wire)
      x = longest > 0 ? x * GetLength(*wire) / longest : 0;
  }
  const Place place = isAlone ? FindPlace(*element, x) : FindPlace(*wire, x);
  _position = x;
  // The place may be on another element of the wire than the one named, so the selection follows
  // the place.
  _selected = GetNumber(*place.element);
  if (!isAlone)
    for (Element* other : wire->elements)
      other->comb->RemoveAnalysePoint();
  Mark(place);
}

void VEXKyCurvatureAnalysis::Mark(const Place& place) {
  VEXKyCombManager& comb = *place.element->comb;
  VEXMathSetOfPointsND *feet, *tips;
  VEXMathSetOfLongs* signs;
  comb.GetData(feet, tips, signs);
  VEXMathPoint foot, tip;
  double value = 0;
  long tooth = 0;
  const int number = signs ? signs->GetNumberOfLongs() : 0;
  if (number == 0 || // where nothing could be measured there is nothing to mark
      !place.element->GetFunctional().GetResult(place.parameter, _parameters, foot, tip, value, tooth, 1, 1))
    return comb.RemoveAnalysePoint();
  int sign = signs->GetLong(static_cast<int>(tooth));
  // Signs of 1, 0 and -1 at tooth 1 give -1. At the last tooth the sign stays 0.
  if (sign == 0 && tooth + 1 < number) // behind a turn, whose radius has none
    sign = signs->GetLong(static_cast<int>(tooth) + 1);
  comb.AnalysePoint(foot, tip, nullptr, sign);
}

void VEXKyCurvatureAnalysis::RemovePointAnalysis() {
  // Elements past _count are included, since their combs are kept for reuse.
  for (const auto& element : _elements)
    element->comb->RemoveAnalysePoint();
}

void VEXKyCurvatureAnalysis::CombPointed(const char*, void*, VEXNotification*, void* number, int) {
  Element* pointed = GetElement(VEXIntOfData(number));
  if (!pointed)
    return;
  _selected = VEXIntOfData(number);
  for (const auto& element : GetElements())
    if (element.get() != pointed)
      element->comb->RemoveAnalysePoint();
  const int tooth = pointed->comb->GetCurrentAnalysedIndice();
  if (tooth < 0 || !(_diagram || _oldDiagram))
    return;
  // The new diagram is preferred where both exist, and it needs the wire's number to know which
  // curve is meant.
  const auto x = static_cast<float>(GetToothPosition(*pointed, tooth));
  if (_diagram)
    _diagram->SetXPositionCursor2D(x, pointed->wire, 1);
  else
    _oldDiagram->SetCursorPosition(x, 1);
}

// Points left on the curves

void VEXKyCurvatureAnalysis::DropPoints(const std::vector<VEXMathPoint>& points) const {
  if (const auto factory = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr)))
    for (const VEXMathPoint& point : points)
      factory->CreatePoint(point);
}

void VEXKyCurvatureAnalysis::CombItemSelected(const char*, void*, VEXNotification*, void* number, int) {
  const Element* chosen = GetElement(VEXIntOfData(number));
  if (!chosen)
    return;
  _selected = VEXIntOfData(number);
  enum { LocalMinima, LocalMaxima, Minimum, Maximum, Inflections };
  // The entries of a row index sets below, so the enumerators must keep the order of the arguments
  // of GetParticularValues.
  static const std::vector<int> byItem[] = {{Inflections}, {LocalMinima},          {LocalMaxima},         {Minimum},
                                            {Maximum},     {LocalMinima, Minimum}, {LocalMaxima, Maximum}};
  // Item 2 is the first row and item 8 the last; item 5 gives row 3, the minimum.
  const int item = chosen->comb->GetItemSelected() - 2; // the first one is the comb's own business
  if (item < 0 || item >= static_cast<int>(std::size(byItem)))
    return;
  std::vector<VEXMathPoint> points;
  // The choice made on one comb applies to all elements in use, so the minimum yields the points
  // of each element and not just the lowest of them all.
  for (const auto& element : GetElements()) {
    VEXMathSetOfPointsND* sets[5] = {};
    element->comb->GetParticularValues(sets[0], sets[1], sets[2], sets[3], sets[4]);
    for (const int wanted : byItem[item])
      for (int i = 0; sets[wanted] && i < sets[wanted]->GetNumberOfPoints(); ++i)
        sets[wanted]->GetPoint(i, points.emplace_back());
  }
  DropPoints(points);
}

void VEXKyCurvatureAnalysis::GetItemSelected(int& item, int& number) {
  // Both results are -1 when nothing is selected or the selected number is no longer in use.
  const Element* element = GetElement(_selected);
  item = element ? element->comb->GetItemSelected() : -1;
  number = element ? _selected : -1;
}

int VEXKyCurvatureAnalysis::AddContextualMenuText(VEXUnicodeString& text) {
  int position = -1;
  // Each comb gets the text, also those kept for reuse. The position returned is that of the last
  // comb, or -1 without elements.
  for (const auto& element : _elements)
    position = element->comb->AddContextualMenuText(text, 0);
  return position;
}
