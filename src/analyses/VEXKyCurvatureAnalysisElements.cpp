/*
 * Turns curves, edges or bodies into chained wires of elements for analysis, and later tells
 * whether these still match what is given. Both AddCurves collect Input records, which Analyse
 * filters, chains where ends meet and passes wire by wire to AddWire and Add. Elements and their
 * combs are reused from one run to the next: the first _count of _elements are in use, and their
 * numbers start at 1. SetElementsToBeAnalyzed has to come before AddCurves, which reads the stored
 * bodies and features. Wires point at elements without owning them, so they are cleared before
 * elements are refilled or dropped.
 */
#include "VEXIVisProperties.h"
#include "VEXKy2DDiagram.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXKyEdgeChains.h"
#include "VEXKyTopologyServices.h"
#include "VEXMsgCatalog.h"
#include "VEXPCurve.h"
#include "VEXPlane.h"
#include "VEXXHContext.h"

namespace {

/// The curve of an edge that is analysed. Between planes and other surfaces it is that on the latter, if a plane is
/// asked for to see it in.
VEXCurve* ChooseCurve(VEXEdge* edge, bool hasPlane) {
  int count = 0;
  // The unique_ptr frees the array only, not the curves it points to.
  const std::unique_ptr<VEXCurve*[]> curves(GetCurves(edge, count));
  if (count == 0)
    return edge ? edge->GetCurve() : nullptr;
  for (int i = 0; hasPlane && i < count; ++i) {
    // With a first curve on a plane and a second on a cylinder, the second is returned. A curve
    // that is no VEXPCurve ends the search, and then, as when all surfaces are planes, the first
    // curve is returned.
    const auto* on = dynamic_cast<VEXPCurve*>(curves[i]);
    if (!on)
      break;
    if (!dynamic_cast<VEXPlane*>(on->GetSurface()))
      return curves[i];
  }
  return curves[0];
}

// Parameters 7 and 3 become limits from 3 to 7, so low and high follow the curve's own direction
// whichever way its edge runs.
VEXCrvLimits InOrder(const VEXCrvParam& one, const VEXCrvParam& other) {
  return one < other ? VEXCrvLimits(one, other) : VEXCrvLimits(other, one);
}

VEXCrvLimits GetLimits(VEXCurve* curve) {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  return limits;
}

/// Undefined without both ends.
VEXCrvLimits GetLimits(VEXEdge* edge, VEXCurve* curve) {
  VEXCrvParam start, end;
  return curve && GetLimitsOfEdge(edge, curve, start, end) ? InOrder(start, end) : VEXCrvLimits();
}

/// The ends of a curve along its parameter, or the vertices of its edge: there edges meet, however loosely.
std::array<VEXMathPoint, 2> GetEnds(const VEXCurve* curve, const VEXCrvLimits& limits, const VEXEdge* edge) {
  const std::array<VEXMathPoint, 2> ends{curve->EvalPoint(limits.GetLow()), curve->EvalPoint(limits.GetHigh())};
  const VEXVertex *start = edge ? edge->GetStartVertex() : nullptr, *end = edge ? edge->GetEndVertex() : nullptr;
  if (!start || !end)
    return ends;
  const VEXMathPoint from = start->GetMathPoint(), to = end->GetMathPoint();
  // Vertices go to the curve ends with the smaller sum of distances. On a line from 0 to 10 with
  // the start vertex at 10.1 and the end vertex at 0.1, the sums are 20 and 0.2, so the vertices
  // are swapped. A closed edge with a single vertex gives equal sums and counts as forward.
  const bool isForward = from.DistanceTo(ends[0]) + to.DistanceTo(ends[1]) <= //
                         from.DistanceTo(ends[1]) + to.DistanceTo(ends[0]);
  return isForward ? std::array{from, to} : std::array{to, from};
}

/// Of the curves of a feature, with its opacity.
unsigned GetColour(const VEXISpecObject_var& feature) {
  VEXVisPropertiesValues values;
  const VEXIVisProperties_var properties(feature);
  // 0 is also the colour that inputs without a feature get.
  if (!properties)
    return 0;
  properties->GetPropertiesAtt(values, VEXIVisProperties::Colour, VEXIVisProperties::Lines);
  properties->GetPropertiesAtt(values, VEXIVisProperties::Opacity, VEXIVisProperties::Lines);
  unsigned r = 0, g = 0, b = 0, opacity = 255;
  values.GetColor(r, g, b);
  values.GetOpacity(opacity);
  // Red is in the top byte and opacity in the lowest: 255, 128, 0 at opacity 255 gives 0xFF8000FF.
  return r << 24 | g << 16 | b << 8 | opacity;
}

VEXKyCurvatureRunWayDef Turn(VEXKyCurvatureRunWayDef way) {
  return way == VEXKyCurvatureForward ? VEXKyCurvatureBackward : VEXKyCurvatureForward;
}

double GetReach() { return VEXGetDefaultTolerance().GetLengthTolerance(); } // within which ends meet

/// The entry of a position; beyond the end and for a null entry that of before.
const VEXMathPlane* ChoosePlane(VEXListPtrVEXMathPlane* planes, int position, const VEXMathPlane* before) {
  VEXMathPlane* own = planes ? (*planes)[position] : nullptr;
  return own ? own : before;
}

} // namespace

std::span<const std::unique_ptr<VEXKyCurvatureElement>> VEXKyCurvatureAnalysis::GetElements() const {
  return {_elements.data(), static_cast<std::size_t>(_count)};
}

// Numbers run from 1 to _count. Others give null, among them the -1 that _selected holds when
// nothing is selected.
VEXKyCurvatureElement* VEXKyCurvatureAnalysis::GetElement(int number) const {
  return number >= 1 && number <= _count ? _elements[static_cast<std::size_t>(number - 1)].get() : nullptr;
}

// An element that is not in the list gets a number one past the last, for which GetElement returns
// null.
int VEXKyCurvatureAnalysis::GetNumber(const Element& element) const {
  const auto found =
      std::find_if(_elements.begin(), _elements.end(), [&](const auto& e) { return e.get() == &element; });
  return static_cast<int>(found - _elements.begin()) + 1;
}

const VEXMathPlane* VEXKyCurvatureAnalysis::GetDefaultPlane() const {
  return Has(InCompassPlane) ? &_parameters.GetPlane() : nullptr;
}

// What is analysed

HRESULT VEXKyCurvatureAnalysis::SetElementsToBeAnalyzed(VEXListPtrVEXBody* bodies,
                                                        VEXListValVEXISpecObject_var* features) {
  // Clearing comes first, so a null list leaves the stored one empty and not as it was.
  _bodies.clear();
  _features.clear();
  if (bodies)
    _bodies.assign(bodies->begin(), bodies->end());
  if (features)
    _features.assign(features->begin(), features->end());
  return S_OK;
}

void VEXKyCurvatureAnalysis::AddCurves(const VEXListPtrVEXCurve* curves, const VEXListPtrVEXEdge* edges,
                                       VEXListPtrVEXMathPlane* planes) {
  // Both lists are read at the same position, so edges needs an entry for each curve, null where a
  // curve has no edge.
  if (!curves || !edges)
    return;
  std::vector<Input> inputs;
  const VEXMathPlane* plane = GetDefaultPlane();
  for (int i = 1; i <= curves->Size(); ++i) {
    // A plane holds for the following curves until another is given: with planes at positions 1
    // and 3 and null at 2, the second curve uses the first plane.
    plane = ChoosePlane(planes, i, plane);
    VEXEdge* edge = (*edges)[i];
    VEXCurve* curve = _isOldDiagram || !edge ? (*curves)[i] : ChooseCurve(edge, plane);
    // Skipping a curve does not shift the positions, so the later ones still find their own plane
    // and feature.
    if (!curve || !(plane || _isOldDiagram))
      continue;
    // A whole curve gets a group of its own, -i, which cannot coincide with 0. The edges share
    // group 0 and can therefore be chained with each other.
    const bool isWhole = _isOldDiagram || !edge;
    inputs.push_back({curve, edge, isWhole ? GetLimits(curve) : GetLimits(edge, curve), plane, isWhole ? -i : 0,
                      i <= static_cast<int>(_features.size()) ? GetColour(_features[i - 1]) : 0});
  }
  Analyse(inputs);
}

void VEXKyCurvatureAnalysis::AddCurves(const VEXListPtrVEXEdge* edges, VEXListPtrVEXMathPlane* planes) {
  if (!edges || edges->Size() == 0)
    return;
  std::vector<Input> inputs;
  // Inputs from the stored bodies take the place of the edge list, which is then not read. Planes
  // are given by position in that list, so with them the bodies are not used.
  if (!_isOldDiagram && !planes)
    AppendBodies(inputs);
  if (inputs.empty()) {
    const VEXMathPlane* plane = GetDefaultPlane();
    for (int i = 1; i <= edges->Size(); ++i) {
      plane = ChoosePlane(planes, i, plane);
      VEXEdge* edge = (*edges)[i];
      VEXCurve* curve = ChooseCurve(edge, plane && !_isOldDiagram);
      inputs.push_back({curve, edge, GetLimits(edge, curve), plane, _isOldDiagram ? -i : 0,
                        i <= static_cast<int>(_features.size()) ? GetColour(_features[i - 1]) : 0});
    }
  }
  Analyse(inputs);
}

/// Edges of one wire belong together; those of faces each stand alone.
void VEXKyCurvatureAnalysis::AppendBodies(std::vector<Input>& inputs) const {
  int group = 0;
  for (std::size_t i = 0; i < _bodies.size(); ++i) {
    if (!_bodies[i])
      continue;
    const unsigned colour = i < _features.size() ? GetColour(_features[i]) : 0;
    for (int d = 1; d <= _bodies[i]->GetNumberOfDomains(); ++d) {
      VEXDomain* domain = _bodies[i]->GetDomain(d);
      const std::unique_ptr<VEXCellHashTable> edges(domain->GetCells(1));
      // The group rises once for each domain and once more for each edge unless the domain is a
      // wire. A wire of three edges followed by a face with two gives the groups 1, 1, 1, 3 and 4.
      ++group;
      for (VEXCell* cell = edges ? edges->Next(nullptr) : nullptr; cell; cell = edges->Next(cell)) {
        if (domain->GetDimension() != 1)
          ++group;
        // The cast relies on GetCells having been asked for cells of dimension 1.
        auto* edge = static_cast<VEXEdge*>(cell);
        VEXCurve* curve = ChooseCurve(edge, false);
        inputs.push_back({curve, edge, GetLimits(edge, curve), GetDefaultPlane(), group, colour});
      }
    }
  }
}

void VEXKyCurvatureAnalysis::Analyse(const std::vector<Input>& inputs) {
  // Elements are emptied here, not destroyed, so that Add can fill them again and keep their combs
  // with the callbacks already attached.
  if (_count > 0)
    CleanUp();
  _selected = -1;
  RemovePointAnalysis();
  _wires.clear();

  std::vector<const Input*> taken;
  std::vector<std::array<VEXMathPoint, 2>> ends;
  std::vector<int> groups;
  for (const Input& input : inputs) {
    // An edge that is given twice is analysed once. Curves without an edge are not compared.
    const bool isDoubled = std::any_of(taken.begin(), taken.end(),
                                       [&](const Input* other) { return input.edge && other->edge == input.edge; });
    // The callers may pass null curves and undefined limits; this is where they are sorted out.
    if (!input.curve || input.limits.GetStatus() != 0 || isDoubled)
      continue;
    VEXXHContext::Run([&] {
      // The three lists must stay equally long, because link.piece stands for the same position in
      // each. GetEnds evaluates the curve, so it comes first: if it throws, none of the lists has
      // grown.
      ends.push_back(GetEnds(input.curve, input.limits, input.edge));
      groups.push_back(input.group);
      taken.push_back(&input);
    });
  }
  for (const VEXKyChain& chain : VEXKyFindChains(ends, groups, GetReach())) {
    std::vector<std::pair<const Input*, VEXKyCurvatureRunWayDef>> wire;
    for (const VEXKyChainLink& link : chain)
      wire.push_back({taken[link.piece], link.isReversed ? VEXKyCurvatureBackward : VEXKyCurvatureForward});
    AddWire(std::move(wire));
  }
  _elements.resize(static_cast<std::size_t>(_count)); // the former ones that are not needed any more
  if (_count == 1)
    _selected = 1;
  if (Has(InCompassPlane))
    TakeCompassPlane();
  _parameters.SetFlag(ElementsAdded);
}

/// The wires of an analysis run side by side, as far as they can.
void VEXKyCurvatureAnalysis::AddWire(std::vector<std::pair<const Input*, VEXKyCurvatureRunWayDef>> wire) {
  // This refers to the Input itself and not to its place in the wire, so the colour used below is
  // still that of the original first piece after a reversal.
  const Input& first = *wire.front().first;
  // Forward asks for the point where the piece ends along the wire, Backward for the one where it
  // starts. For a piece that runs backward these are its low and its high end.
  const auto getEnd = [](const auto& piece, VEXKyCurvatureRunWayDef towards) {
    const Input& input = *piece.first;
    return GetEnds(input.curve, input.limits, input.edge)[piece.second == towards ? 1 : 0];
  };
  // ChooseRunWay judges the curve in its own direction, so a difference from the way the first
  // piece has in the chain means that the whole wire must be turned.
  if (ChooseRunWay(first.curve, first.limits) != wire.front().second) {
    const bool isClosed =
        getEnd(wire.back(), VEXKyCurvatureForward).DistanceTo(getEnd(wire.front(), VEXKyCurvatureBackward)) <=
        GetReach();
    // An open wire A, B, C becomes C, B, A and a closed one A, C, B. Each piece must then be
    // turned as well, or the ends would no longer meet.
    std::reverse(isClosed ? wire.begin() + 1 : wire.begin(), wire.end()); // a closed one begins where it did
    for (auto& piece : wire)
      piece.second = Turn(piece.second);
  }
  const auto& [start, startWay] = wire.front();
  const bool isForward = startWay == VEXKyCurvatureForward;
  // The direction is the tangent where the wire starts. A backward piece starts at its high limit,
  // where the derivative points against the run and so has to be negated.
  const VEXMathVector tangent =
      start->curve->EvalFirstDeriv(isForward ? start->limits.GetLow() : start->limits.GetHigh());
  // This has to follow ChooseRunWay, which would otherwise compare the wire with itself, and
  // precede Add, which takes the wire's number from the size of _wires.
  _wires.push_back({{}, first.colour, isForward ? tangent : -tangent});
  for (const auto& [input, way] : wire)
    Add(*input, way, _wires.back());
}

/// 1 when a curve starts to the same side as the wire that starts most nearly parallel to it, of equal ones the first.
VEXKyCurvatureRunWayDef VEXKyCurvatureAnalysis::ChooseRunWay(VEXCurve* curve, const VEXCrvLimits& limits) {
  const VEXMathVector tangent = curve->EvalFirstDeriv(limits.GetLow());
  double along = 0; // as much as with that wire
  // Dividing by the wire's length makes the shares comparable: 0.5 with one wire and -0.9 with the
  // next leaves -0.9, so the curve runs backward. The margin keeps rounding from replacing the
  // first of equally parallel wires. With no wires, or only perpendicular ones, along remains 0
  // and the curve runs forward.
  for (const Wire& wire : _wires)
    if (const double length = wire.direction.Norm(), share = length > 0 ? tangent * wire.direction / length : 0;
        std::abs(share) > std::abs(along) + 1e-9 * tangent.Norm())
      along = share;
  return along < 0 ? VEXKyCurvatureBackward : VEXKyCurvatureForward;
}

void VEXKyCurvatureAnalysis::Add(const Input& input, VEXKyCurvatureRunWayDef way, Wire& wire) {
  // Elements of a former run are used up before new ones are made. The comb receives its number
  // just once, so an element must keep its position in _elements for as long as it exists.
  if (_count == static_cast<int>(_elements.size())) {
    _elements.push_back(std::make_unique<Element>());
    _elements.back()->comb = MakeComb(_count + 1);
  }
  Element& element = *_elements[static_cast<std::size_t>(_count++)];
  element.Take(input.curve, input.edge, input.limits, _parameters, input.plane, way);
  element.wire = static_cast<int>(_wires.size());
  wire.elements.push_back(&element);
}

VEXKyOwned<VEXKyCombManager> VEXKyCurvatureAnalysis::MakeComb(int number) {
  VEXKyOwned<VEXKyCombManager> comb(new VEXKyCombManager(_combArgument, 1, _editor, 1));
  comb->SetPositioningTransfo(_positioning);
  comb->SetSpecificRepsContainer(_container);
  VEXModelIdentificator id(this);
  comb->SetModelId(id);
  // The order of the keys matters: CombItemSelected goes by the position of the chosen item, and
  // its table ends with minimum, maximum, all minima and all maxima in this order.
  for (const char* key : {"ContextualMenuDropGlobalMinAnalysis.Message", "ContextualMenuDropGlobalMaxAnalysis.Message",
                          "ContextualMenuDropAllMinAnalysis.Message", "ContextualMenuDropAllMaxAnalysis.Message"}) {
    VEXUnicodeString text = VEXMsgCatalog::BuildMessage("VEXKyCurvatureDialog", key);
    comb->AddContextualMenuText(text, 0);
  }
  // The callbacks carry the number, not a pointer. CombPointed and CombItemSelected look it up
  // with GetElement, which turns away combs whose element is not in use.
  void* const data = VEXDataOfInt(number);
  AddCallback(comb.get(), VEXKyCombManager::ANALYSE_POINT(), &VEXKyCurvatureAnalysis::CombPointed, data);
  AddCallback(comb.get(), VEXKyCombManager::REFRESH_VISU_REQUESTED(), &VEXKyCurvatureAnalysis::CombAsksForRedraw, data);
  AddCallback(comb.get(), VEXKyCombManager::CONTEXTUAL_MENU_SELECTED(), &VEXKyCurvatureAnalysis::CombItemSelected,
              data);
  return comb;
}

void VEXKyCurvatureAnalysis::CleanUp() {
  _count = 0;
  _selected = -1;
  _wires.clear();
  // _count is already 0, so GetElements would be empty here; the loop has to go over _elements
  // itself.
  for (const auto& element : _elements) {
    element->comb->SetColor(nullptr, 0);
    element->Empty();
    element->comb->ResetDatas(_parameters.GetDensity());
  }
  if (_oldDiagram)
    for (int viewer = 1; viewer <= _oldDiagram->GetViewerNumber(); ++viewer)
      _oldDiagram->CleanViewer(viewer);
  if (_diagram)
    _diagram->Clean();
}

// An element replaced

void VEXKyCurvatureAnalysis::ReplaceCurve(int number, VEXCurve* curve) {
  if (curve)
    Replace(number, curve, nullptr, GetLimits(curve));
}

void VEXKyCurvatureAnalysis::ReplaceCurve(int number, VEXEdge* edge) {
  if (VEXCurve* curve = ChooseCurve(edge, false))
    Replace(number, curve, edge, GetLimits(edge, curve));
}

void VEXKyCurvatureAnalysis::Replace(int number, VEXCurve* curve, VEXEdge* edge, const VEXCrvLimits& limits) {
  Element* element = GetElement(number);
  // Without such an element, or with undefined limits, what was there stays untouched.
  if (!element || limits.GetStatus() != 0)
    return;
  // Putting in the same curve without an edge keeps the edge the element already had.
  if (!edge && curve == element->GetCurve())
    edge = element->GetEdge();
  VEXKyCurvatureRunWayDef way = ChooseRunWay(curve, limits);
  if (_wires[static_cast<std::size_t>(element->wire - 1)].elements.size() > 1) { // it goes on as the former did
    const auto getChord = [](VEXCurve* of, const VEXCrvLimits& between) {
      return of->EvalPoint(between.GetHigh()) - of->EvalPoint(between.GetLow());
    };
    // The former chord has to be read before Take overwrites the curve and its limits.
    const VEXMathVector before = getChord(element->GetCurve(), element->GetFunctional().GetCrvLimits());
    // A negative product means that the new curve points the other way: chords (10, 0, 0) and (-8,
    // 1, 0) give -80, so the run way is turned. A product of 0, as with a closed curve, keeps it.
    const bool isTurned = getChord(curve, limits) * before < 0;
    way = isTurned ? Turn(element->GetRunWay()) : element->GetRunWay();
  }
  element->Take(curve, edge, limits, _parameters, GetDefaultPlane(), way);
  if (Has(InCompassPlane))
    TakeCompassPlane();
  _parameters.SetFlag(ElementsAdded);
}

// Whether it still fits

int VEXKyCurvatureAnalysis::TestCurve(VEXCurve* curve) {
  const auto elements = GetElements();
  return std::any_of(elements.begin(), elements.end(),
                     [&](const auto& element) { return element->GetFunctional().TestCurve(curve); });
}

namespace {

/// As many, and each of them known.
template <class List, class Known> bool AreKnown(const List* given, const std::vector<Known>& known) {
  // A null list counts as a match, and the order of the entries does not matter.
  return !given || (given->Size() == static_cast<int>(known.size()) &&
                    std::all_of(given->begin(), given->end(), [&](const auto& one) {
                      return std::any_of(known.begin(), known.end(), [&](const Known& other) { return other == one; });
                    }));
}

bool AreSame(const VEXMathPlane* one, const VEXMathPlane* other) {
  // Origin and normal are compared without a tolerance. Two null planes are the same, a null and a
  // given one are not.
  return one && other ? one->GetOrigin() == other->GetOrigin() && one->GetNormal() == other->GetNormal() : one == other;
}

} // namespace

int VEXKyCurvatureAnalysis::IsUpToDate(const VEXListPtrVEXBody* bodies, const VEXListPtrVEXCurve* curves,
                                       const VEXListPtrVEXEdge* edges, const VEXListPtrVEXMathPlane* planes,
                                       const VEXListValVEXISpecObject_var* features) {
  // The length is compared with the elements in use, so an input that Analyse left out, such as a
  // repeated edge, makes the answer 0.
  const auto hasAll = [this](const auto* list) { return !list || list->Size() == _count; };
  if (!AreKnown(bodies, _bodies) || !AreKnown(features, _features) || !hasAll(curves) || !hasAll(edges) ||
      !hasAll(planes))
    return 0;
  for (const auto& element : GetElements()) {
    VEXKyCurvatureFunctional& functional = element->GetFunctional();
    VEXEdge* edge = element->GetEdge();
    // The edge is looked up where the element has one and edges are given, otherwise the curve. 0
    // means that it was not found or that there was no list to search.
    const int position = edge && edges ? edges->Locate(edge) : curves ? curves->Locate(functional.GetCurve()) : 0;
    if (position == 0 || (planes && !AreSame((*planes)[position], functional.GetPlane())))
      return 0;
    // The same edge or curve may have other limits by now, so they are worked out again and must
    // equal the analysed ones exactly.
    const VEXCrvLimits now = edge ? GetLimits(edge, functional.GetCurve()) : GetLimits(functional.GetCurve());
    if (now.GetStatus() != 0 || !(now.GetLow() == functional.GetCrvLimits().GetLow()) ||
        !(now.GetHigh() == functional.GetCrvLimits().GetHigh()))
      return 0;
  }
  return 1;
}
