/*
 * Keeps up to four tags at the borders of a surface, a curve or an edge, and the continuity chosen
 * at each. SetGeometry makes the tags, and Refresh puts them in place again after a change of
 * geometry, limits or values. The values live in _borders, so they outlast the tags; a tag itself
 * knows only item numbers, which are the level less _offset. A choice comes in through
 * CallbackModify, which updates values and limits before it tells the father. Minima, maxima and
 * visibility are taken only once there are tags, so the geometry comes first.
 */
#include "VEXKyContinuityModification.h"

#include <algorithm>

#include "VEXCell.h"
#include "VEXEdgeCurve.h"
#include "VEXKyContinuityTexts.h"
#include "VEXNurbs.h"
#include "VEXXHContext.h"

namespace {

constexpr int continuityShown = 0x20; // setting of the dashboard
constexpr int distanceFromShape = 7;  // millimetres of the screen
// The index is the continuity itself, so the order matters. Without G3 the first four are used.
constexpr const char* Levels[] = {"None", "Point", "Tangent", "Curvature", "G3"};

// Gives null for a null geometry too, so callers need no test of their own.
template <class T> const T* As(const VEXGeometry* geometry) { return dynamic_cast<const T*>(geometry); }

} // namespace

// Numbers the names of components made with a geometry; it doesn't go down when one ends.
int VEXKyContinuityModification::_Counter = 0;

// _levels has to stay declared before _items and _displayed, since both are built from it.
VEXKyContinuityModification::VEXKyContinuityModification(VEXCommand* father, const VEXString& name,
                                                         unsigned char redraw, unsigned char reverseShift,
                                                         unsigned char automaticMaximum, unsigned char dashboard,
                                                         unsigned char g3)
    : VEXClass(father, name, 0), _redraw(redraw), _reverseShift(reverseShift), _automaticMaximum(automaticMaximum),
      _dashboard(dashboard), _levels(g3 ? 5 : 4),
      _items(VEXKyContinuityTexts(std::span(Levels, _levels), ".MenuTitle")),
      _displayed(VEXKyContinuityTexts(std::span(Levels, _levels), ".DisplayedTitle")) {}

VEXKyContinuityModification::VEXKyContinuityModification(VEXGeometry* geometry, VEXCommand* father,
                                                         unsigned char redraw, unsigned char reverseShift,
                                                         unsigned char automaticMaximum, unsigned char dashboard,
                                                         unsigned char g3)
    : VEXKyContinuityModification(father, VEXString("VEXKyContinuityModification") + VEXString(_Counter++), redraw,
                                  reverseShift, automaticMaximum, dashboard, g3) {
  // Placed without a redraw, so that the view is asked for one just once, by ShowTags.
  SetGeometry(geometry, 0);
  ShowTags(_redraw);
}

VEXKyContinuityModification::VEXKyContinuityModification(const VEXCommand* father, const VEXString& name,
                                                         unsigned char g3)
    : VEXKyContinuityModification(const_cast<VEXCommand*>(father), name, 1, 0, 1, 1, g3) {}

VEXKyContinuityModification::~VEXKyContinuityModification() { CleanDependencies(); }

HRESULT VEXKyContinuityModification::CleanDependencies() {
  for (Border& border : _borders)
    End(border.tag);
  _geometry = nullptr;
  return S_OK;
}

std::vector<VEXKy3DTextOption*> VEXKyContinuityModification::GetTags() const { return GetTagsOf(_borders); }

// The geometry

void VEXKyContinuityModification::SetGeometry(const VEXGeometry* geometry, unsigned char redraw) {
  // Null is turned away here as well, and the former geometry then stays.
  if (!As<VEXSurface>(geometry) && !As<VEXCurve>(geometry) && !As<VEXEdge>(geometry))
    return;
  // The limits belonged to the former surface. Whoever wants others calls SetSurfLim after this.
  _limits.reset();
  // Ending the four tags of a surface lets the two of a curve be made below. In the other
  // direction the tags stay, and so does their number.
  if (As<VEXSurface>(_geometry) && !As<VEXSurface>(geometry))
    for (Border& border : _borders)
      End(border.tag);
  _geometry = const_cast<VEXGeometry*>(geometry);
  if (GetTags().empty())
    for (int which = 0; which < (As<VEXNurbsSurface>(geometry) ? 4 : 2); ++which)
      AddTag(which);
  Refresh(redraw);
  // Applied again so that tags made just now follow a component that is already disabled.
  if (!IsEnabled())
    Disable(nullptr, nullptr);
}

void VEXKyContinuityModification::SetSurfLim(const VEXSurLimits* limits, unsigned char redraw) {
  // Keeps a copy, so the caller's limits may be a local variable.
  _limits = limits ? std::optional(*limits) : std::nullopt;
  Refresh(redraw);
}

void VEXKyContinuityModification::AddTag(int which) {
  Border& border = _borders[which];
  // The border's number travels as callback data and comes back in CallbackModify as the sender.
  border.tag = CreateTag({}, _items, _displayed, false, &VEXKyContinuityModification::CallbackModify,
                         &VEXKyContinuityModification::CallbackPreactivation, which);
  LimitChoice(border);
  Adopt(border.tag, _dashboard ? continuityShown : 0);
}

void VEXKyContinuityModification::Refresh(unsigned char redraw) {
  if (!_geometry || GetTags().empty())
    return;
  // The places come first, as the loop reads them. The redraw is left to SetPosition, the last
  // call for each tag.
  FindPlaces();
  ShowTags(0);
  for (Border& border : _borders) {
    if (!border.tag)
      continue;
    VEXMathDirection shift = _reverseShift ? VEXMathDirection(border.shift * -1) : border.shift;
    border.tag->SetItemSelected(border.value - _offset, 0);
    border.tag->SetShiftDirection(shift, distanceFromShape);
    border.tag->SetPosition(border.position, redraw);
  }
  UpdateMaxIndex();
}

void VEXKyContinuityModification::FindPlaces() {
  // These stay where the limits are unusable, so that no place of an earlier geometry is left
  // over.
  for (Border& border : _borders)
    border.position = {}, border.shift = {1, 0, 0};
  VEXXHContext::Run([&] {
    if (const auto* surface = As<VEXSurface>(_geometry))
      return FindPlacesOnSurface(surface);
    if (const auto* edge = As<VEXEdge>(_geometry)) {
      // The edge's own ends count, as its curve may run on beyond them.
      VEXCrvParam start, end;
      edge->GetParams(start, end);
      return FindPlacesOnCurve(edge->GetCurve(), start, end);
    }
    // Not null here: SetGeometry lets in surfaces, edges and curves, and the first two are dealt
    // with above.
    const auto* curve = As<VEXCurve>(_geometry);
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    if (limits.GetStatus() == 0)
      FindPlacesOnCurve(curve, limits.GetLow(), limits.GetHigh());
  });
}

void VEXKyContinuityModification::FindPlacesOnSurface(const VEXSurface* surface) {
  VEXSurLimits limits;
  surface->GetLimits(limits);
  // Given limits replace the surface's before the status is tested, so they also serve where its
  // own are unusable.
  if (_limits)
    limits = *_limits;
  if (limits.GetStatus() != 0)
    return;
  // Takes fractions of the limits, not parameters: with U from 10 to 20, at(0, 0.5) lies at U =
  // 10, halfway in V.
  const auto at = [&](double u, double v) {
    VEXSurParam param;
    param.SetParam(u, v, limits);
    return surface->EvalPoint(param);
  };
  // The order is that of TypeOfBorder. Each shift points from the centre to its border, thus
  // outwards.
  const VEXMathPoint centre = at(0.5, 0.5), places[] = {at(0, 0.5), at(1, 0.5), at(0.5, 0), at(0.5, 1)};
  for (int i = 0; i < 4; ++i)
    _borders[i].position = places[i], _borders[i].shift = VEXMathDirection(places[i] - centre);
}

void VEXKyContinuityModification::FindPlacesOnCurve(const VEXCurve* curve, const VEXCrvParam& start,
                                                    const VEXCrvParam& end) {
  if (!curve)
    return;
  VEXCrvParam middle;
  // The middle of the parameters, which needn't be that of the length.
  middle.SetParam(0.5, start, end);
  const VEXMathPoint centre = curve->EvalPoint(middle), places[] = {curve->EvalPoint(start), curve->EvalPoint(end)};
  for (int i = 0; i < 2; ++i)
    _borders[i].position = places[i], _borders[i].shift = VEXMathDirection(places[i] - centre);
}

// Continuities

void VEXKyContinuityModification::SetContinuities(int c0, int c1, int c2, int c3, unsigned char redraw) {
  // All four are stored, even where a border has no tag, and they aren't cut to the minima and
  // maxima.
  const int values[] = {c0, c1, c2, c3};
  for (int i = 0; i < 4; ++i)
    _borders[i].value = values[i];
  Refresh(redraw);
}

void VEXKyContinuityModification::GetContinuities(int& c0, int& c1, int& c2, int& c3) const {
  c0 = _borders[0].value, c1 = _borders[1].value, c2 = _borders[2].value, c3 = _borders[3].value;
}

void VEXKyContinuityModification::SetMinimumContinuities(int c0, int c1, int c2, int c3) {
  const int minima[] = {c0, c1, c2, c3};
  // Without tags nothing is stored, so limits given before the first geometry are lost.
  for (int i = 0; i < 4 && !GetTags().empty(); ++i) {
    _borders[i].minimum = minima[i];
    LimitChoice(_borders[i]);
  }
}

void VEXKyContinuityModification::SetMaximumContinuities(int c0, int c1, int c2, int c3) {
  const int maxima[] = {c0, c1, c2, c3};
  for (int i = 0; i < 4 && !GetTags().empty(); ++i) {
    _borders[i].maximum = maxima[i];
    LimitChoice(_borders[i]);
  }
}

void VEXKyContinuityModification::LimitChoice(Border& border) const {
  // With an _offset of 2, a minimum of 1 becomes item 0 and a maximum of 3 item 1, while -1 passes
  // through as no limit.
  const auto place = [&](int level) { return level < 0 ? -1 : std::max(level - _offset, 0); };
  if (border.tag)
    border.tag->SetMinMaxIndex(place(border.minimum), place(border.maximum));
}

/// The rows of control points that both ends hold are never more than there are. The highest level gives way to none.
void VEXKyContinuityModification::UpdateMaxIndex() {
  const auto* surface = As<VEXNurbsSurface>(_geometry);
  const auto* curve = As<VEXCurve>(_geometry);
  const VEXKnotVector* const knots[] = {surface ? surface->GetKnotVectorU()
                                        : curve ? curve->GetKnotVector()
                                                : nullptr,
                                        surface ? surface->GetKnotVectorV() : nullptr};
  // Without a knot vector in U, or when this isn't wanted, the maxima set by the caller stay.
  if (!_automaticMaximum || !knots[0])
    return;
  int maxima[4];
  const int top = _levels - 1;
  for (int i = 0; i < 4; ++i) {
    // Borders 0 and 1 share U, 2 and 3 share V, and i ^ 1 is the opposite one. A curve has no V
    // and counts as 1 there.
    const int points = knots[i / 2] ? knots[i / 2]->GetNumberOfVertices() : 1;
    const int own = _borders[i].value, opposite = _borders[i ^ 1].value;
    // With five levels top is 4, so from 8 points on both ends can have the highest and nothing is
    // cut. With 6 points and 2 at the opposite end, this one may go up to 4; with 4 opposite, up
    // to 2.
    if (points >= 2 * top)
      maxima[i] = _levels;
    else
      maxima[i] = own == top ? own : std::max(points - opposite, 0);
  }
  SetMaximumContinuities(maxima[0], maxima[1], maxima[2], maxima[3]);
}

void VEXKyContinuityModification::CallbackModify(VEXCommand*, VEXNotification*, void* which) {
  // Reads all tags, not just the sender's, because UpdateMaxIndex weighs opposite borders against
  // each other. The father is told last, so it can already ask for the values and the sender.
  for (Border& border : _borders)
    if (border.tag)
      border.value = border.tag->GetItemSelected() + _offset;
  UpdateMaxIndex();
  _borderSender = VEXIntOfData(which);
  SendNotification(GetFather(), _modified);
}

void VEXKyContinuityModification::CallbackPreactivation(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _preactivated);
}

// How the tags look

void VEXKyContinuityModification::Word(Border& border, const VEXUnicodeString* displayed, const VEXUnicodeString* items,
                                       int count, unsigned char redraw) {
  if (!border.tag)
    return;
  // New items need the selection and the limits set again, both counted with the current _offset.
  border.tag->SetTextItems(count, items, 0);
  border.tag->SetItemSelected(border.value - _offset, 0);
  border.tag->SetShortText(count, displayed, redraw);
  LimitChoice(border);
}

void VEXKyContinuityModification::Set(const VEXUnicodeString* displayed, const VEXUnicodeString* items, int count,
                                      unsigned char redraw) {
  if (!displayed || !items || count < 1)
    return;
  // Three texts for five levels give 2: item 0 is then level 2 and item 2 is level 4. It has to be
  // set before Word uses it. The texts are kept for tags made later.
  _offset = _levels - count;
  _items.assign(items, items + count);
  _displayed.assign(displayed, displayed + count);
  for (Border& border : _borders)
    Word(border, displayed, items, count, redraw);
}

void VEXKyContinuityModification::Set(TypeOfBorder which, const VEXUnicodeString* displayed,
                                      const VEXUnicodeString* items, int count, unsigned char redraw) {
  // Changes the words of one tag; _offset and the texts for new tags stay as they are.
  if (displayed && items && count > 0 && which >= 0 && which < 4)
    Word(_borders[which], displayed, items, count, redraw);
}

void VEXKyContinuityModification::SetVisibility(int t0, int t1, int t2, int t3, unsigned char redraw) {
  if (GetTags().empty())
    return;
  const int visible[] = {t0, t1, t2, t3};
  for (int i = 0; i < 4; ++i)
    _borders[i].isVisible = visible[i];
  ShowTags(redraw);
}

void VEXKyContinuityModification::ShowTags(unsigned char redraw) {
  // The dashboard's setting decides then, and the stored flags aren't applied.
  if (_dashboard)
    return;
  for (const Border& border : _borders)
    if (border.tag)
      border.tag->SetVisibility(border.isVisible, redraw);
}

void VEXKyContinuityModification::SetColor(unsigned int color) {
  // Reaches the tags there are now. The colour isn't kept for later ones.
  for (VEXKy3DTextOption* tag : GetTags())
    tag->SetColor(color);
}
