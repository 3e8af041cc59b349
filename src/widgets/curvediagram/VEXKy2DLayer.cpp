/*
 * Draws one layer of a diagram from x, y pairs of floats. The raw points stay in _data, while
 * scaling and stretching work on the copy _working; GetNewRep builds the reps from that copy,
 * remembers it in _drawn and puts the raw points back. Scaling therefore belongs between setting
 * the points and asking for the rep, and starts afresh after a drawing. Menu choices and colours
 * are reported to the father, events on particular points to the viewer.
 */
#include "VEXKy2DLayer.h"

#include <cmath>

#include "VEX2DLineGP.h"
#include "VEX2DMarkerGP.h"
#include "VEX2DPolylineGP.h"
#include "VEXApplicationFrame.h"
#include "VEXKy2DViewer.h"
#include "VEXKyDiagramRange.h"
#include "VEXKyDiagramText.h"
#include "VEXKyNextName.h"
#include "VEXPalette.h"

namespace {

/// Calls f for each point that has a place.
template <class F> void EachFinite(const float* points, int n, F f) {
  for (const float* point = points; point < points + 2 * n; point += 2)
    if (std::isfinite(point[0]) && std::isfinite(point[1]))
      f(point);
}

std::vector<float> GetFinite(const float* points, int n) {
  std::vector<float> finite;
  finite.reserve(2 * static_cast<std::size_t>(n));
  EachFinite(points, n, [&finite](const float* point) { finite.insert(finite.end(), point, point + 2); });
  return finite;
}

enum Snap { ComeUpon, Left, Pressed, Kinds }; // what the frame is told of a particular point

} // namespace

VEXKy2DLayer::VEXKy2DLayer(VEXKy2DViewer* viewer, int number)
    : VEXCommand(viewer, VEXKyNextName<"LayerCommand">()), _viewer(viewer), _number(number) {}

VEXKy2DLayer::~VEXKy2DLayer() {
  RemoveReps();
  if (_crossing)
    _crossing->Destroy();
  if (_palette)
    _palette->RequestDelayedDestruction();
}

void VEXKy2DLayer::AddData(float* points, int n) {
  // The points are copied, so the array stays the caller's. Null or no points leave the layer
  // empty and its window as it was.
  _data.clear();
  if (points && n > 0) {
    _data.assign(points, points + 2 * static_cast<std::size_t>(n));
    MeasureWindow(_data);
  }
  _working = _data;
  _drawn.clear();
  _shown.clear();
  _isNew = true;
}

void VEXKy2DLayer::AddParticularData(int* indices, int n) {
  _particular.clear();
  if (indices && n > 0)
    _particular.assign(indices, indices + n);
}

unsigned char VEXKy2DLayer::Init(const float* point) {
  if (!point)
    return 0;
  // The order is least x, least y, greatest x, greatest y, so the bounds of an axis are at axis
  // and 2 + axis.
  _own[0] = _own[2] = point[0];
  _own[1] = _own[3] = point[1];
  return 1;
}

// This can only widen the window, so Init must have set it to a point of the data first.
void VEXKy2DLayer::Compare(const float* points, int n) {
  EachFinite(points, n, [this](const float* point) {
    for (int axis = 0; axis < 2; ++axis) {
      _own[axis] = std::min(_own[axis], point[axis]);
      _own[2 + axis] = std::max(_own[2 + axis], point[axis]);
    }
  });
}

/// Without points it stays as it was.
void VEXKy2DLayer::MeasureWindow(const std::vector<float>& points) {
  // The start must be a finite point: a NaN in the window would win against all later comparisons
  // and stay.
  const std::vector<float> finite = GetFinite(points.data(), static_cast<int>(points.size() / 2));
  if (!finite.empty() && Init(finite.data()))
    Compare(finite.data(), static_cast<int>(finite.size() / 2));
}

// An empty layer passes; false means that there are points, but none with two finite coordinates.
bool VEXKy2DLayer::HasPlace() const {
  return _working.empty() || !GetFinite(_working.data(), static_cast<int>(_working.size() / 2)).empty();
}

float* VEXKy2DLayer::GetInitialWindow() {
  MeasureWindow(_working);
  // Unlike _own this has both bounds of x, then both of y, as _maxWindow does. The array is the
  // caller's to delete.
  return new float[4]{_own[0], _own[2], _own[1], _own[3]};
}

void VEXKy2DLayer::ResetPoints() {
  _working = _data;
  MeasureWindow(_data);
  _isAtOrigin = false;
}

void VEXKy2DLayer::Scale(Scaling mode) {
  if (_working.empty() || mode < ScaleX || mode > InverseY || mode == NoScaling)
    return;
  _isNew = true;
  if (mode == ScaleX || mode == ScaleXY)
    Fit(0);
  if (mode == ScaleY || mode == ScaleXY)
    Fit(1);
  if (mode == ToOrigin) {
    std::vector<float> first = GetFinite(_working.data(), static_cast<int>(_working.size() / 2));
    // The first finite point becomes the origin: from (3, 5), the point (4, 9) moves to (1, 4). If
    // none is finite, resize fills in zeros.
    first.resize(2);
    for (std::size_t i = 0; i < _working.size(); ++i)
      _working[i] -= first[i % 2];
    _isAtOrigin = true;
  }
  // Adding 1 keeps the logarithm finite at 0, and the sign is put back: 0 stays 0 and -99 becomes
  // -2. It reads _data, so an earlier change of y in _working is replaced.
  if (mode == LogY)
    for (std::size_t i = 1; i < _data.size(); i += 2)
      _working[i] = std::copysign(std::log10(std::fabs(_data[i]) + 1), _data[i]);
  if (mode == InverseY)
    Invert();
}

void VEXKy2DLayer::Fit(int axis) {
  const float low = _own[axis], high = _own[2 + axis], toLow = _maxWindow[2 * axis], toHigh = _maxWindow[2 * axis + 1];
  // For a curve moved to the origin, where 0 must stay in place: with own bounds -2 and 4 and
  // target -10 and 8, 3 becomes 6 and -1 becomes -5. A bound of 0 gives the factor 1 instead of a
  // division by 0.
  const float above = high == 0 ? 1 : toHigh / high, below = low == 0 ? 1 : toLow / low;
  for (std::size_t i = static_cast<std::size_t>(axis); i < _working.size(); i += 2) {
    float& value = _working[i];
    value = _isAtOrigin ? value * (value > 0 ? above : below) : VEXKyMapRange(value, low, high, toLow, toHigh, value);
  }
}

/// What is nearly 0 would leave nothing to be seen of the rest.
void VEXKy2DLayer::Invert() {
  MeasureWindow(_working); // the logarithm may have come before
  const float range = _own[3] - _own[1];
  // For 200 points over a range of 10 the candidates are 5 and 0.1, so 0.1 counts. The first is
  // the smaller one beyond 10000 points.
  const float least = std::min(range * 100 / static_cast<float>(_working.size() / 2), range / 100);
  for (std::size_t i = 1; i < _working.size(); i += 2) {
    float& y = _working[i];
    if (std::fabs(y) < least)
      y = y < 0 ? -least : least;
    // With a range of 0 the limit is 0 too, so a zero can get here and is left as it is.
    if (y != 0)
      y = 1 / y;
  }
}

void VEXKy2DLayer::strech() {
  _shown = _working;
  for (std::size_t i = 0; i < _working.size(); ++i) {
    // The bounds of x are at 0 and 1 in both windows, those of y at 2 and 3.
    const std::size_t axis = 2 * (i % 2);
    const float low = _maxWindow[axis], toLow = _stretch[axis];
    _working[i] =
        VEXKyMapRange(_working[i], low, _maxWindow[axis + 1], toLow, _stretch[axis + 1], toLow + _working[i] - low);
  }
  _isNew = true;
}

void VEXKy2DLayer::EmptyRep(VEX2DCustomRep* rep) {
  if (rep)
    rep->EmptyGPs();
}

/// The handles go before the reps that they hold.
void VEXKy2DLayer::RemoveReps() {
  // The list is emptied before the handles go, so a late event finds none in EchoSnap.
  for (VEX2DManipulator* handle : std::exchange(_particularHandles, {}))
    handle->RequestDelayedDestruction();
  if (_contextHandle)
    std::exchange(_contextHandle, nullptr)->RequestDelayedDestruction();
  if (_curve)
    std::exchange(_curve, nullptr)->Destroy();
  if (_bag)
    std::exchange(_bag, nullptr)->Destroy();
}

bool VEXKy2DLayer::IsSeen() {
  const int type = _style.GetPlotType();
  return type == VEXKy2DLayerStyle::Line || type == VEXKy2DLayerStyle::Set || type == VEXKy2DLayerStyle::Comb;
}

VEX2DRep* VEXKy2DLayer::GetNewRep() {
  if (_data.empty())
    return nullptr;
  // ResetPoints put the raw points into _working after the last drawing, so the scaled ones have
  // to come from _drawn.
  if (!_isNew) // it may be asked for without an update: what was seen is seen again
    _working = _drawn;
  RemoveReps();
  _curve = new VEX2DCustomRep;
  _bag = new VEX2DBagRep;
  BuildPlot();
  _bag->AddChild(_curve);
  // Has to come before ResetPoints, which overwrites _working. Intersect reads this copy too, to
  // meet the curve as it is seen.
  _drawn = _working;
  ResetPoints();
  _isNew = false;
  return IsSeen() ? _bag : nullptr;
}

void VEXKy2DLayer::BuildPlot() {
  const float* points = _working.data();
  const int n = static_cast<int>(_working.size() / 2), half = n / 2;
  const auto add = [this](VEXGraphicPrimitive* gp) { _curve->AddGP(gp, _style.GetGraphicAttribute()); };
  switch (_style.GetPlotType()) {
  case VEXKy2DLayerStyle::Line:
    add(BuildLine(points, n));
    _contextHandle = new VEX2DManipulator(this, "MANIP_CTX", _curve, 2, 0);
    AddAnalyseNotificationCB(_contextHandle, VEXManipulator::GetVEXContext(), &VEXKy2DLayer::Context);
    BuildParticularPlot(_particular.data(), static_cast<int>(_particular.size()));
    break;
  case VEXKy2DLayerStyle::Set:
    add(BuildSet(points, n));
    break;
  case VEXKy2DLayerStyle::Comb:
    // A comb holds two curves one behind the other: of 6 points, 0 to 2 form one and 3 to 5 the
    // other, with teeth 0-3, 1-4 and 2-5. An odd last point is not drawn.
    add(BuildLine(points, half));
    add(BuildLine(points + 2 * half, half));
    add(BuildComb(points, half));
    break;
  case VEXKy2DLayerStyle::NoPlot:
    break;
  }
}

VEXGraphicPrimitive* VEXKy2DLayer::BuildLine(const float* points, int n) {
  // A point without a place is left out, so the line runs straight between its neighbours.
  const std::vector<float> finite = GetFinite(points, n);
  return new VEX2DPolylineGP(finite.data(), static_cast<int>(finite.size() / 2), 1);
}

VEXGraphicPrimitive* VEXKy2DLayer::BuildSet(const float* points, int n) {
  const std::vector<float> finite = GetFinite(points, n);
  return new VEX2DMarkerGP(finite.data(), static_cast<int>(finite.size() / 2), _style.GetPointType());
}

VEXGraphicPrimitive* VEXKy2DLayer::BuildComb(const float* points, int pairs) {
  if (!points || pairs <= 0)
    return nullptr;
  std::vector<float> teeth;
  for (int i = 0; i < pairs; ++i) {
    const float *from = points + 2 * i, *to = points + 2 * (pairs + i), tooth[] = {from[0], from[1], to[0], to[1]};
    // Four numbers mean that both ends have a place; otherwise the tooth is left out.
    if (GetFinite(tooth, 2).size() == 4)
      teeth.insert(teeth.end(), tooth, tooth + 4);
  }
  return new VEX2DLineGP(teeth.data(), static_cast<int>(teeth.size() / 2), 1, 0);
}

void VEXKy2DLayer::BuildParticularPlot(const int* indices, int count) {
  for (int k = 0; k < count; ++k) {
    // Indices are stored unchecked and outlive AddData, so they may not fit the present points.
    if (indices[k] < 0 || indices[k] >= static_cast<int>(_working.size() / 2))
      continue;
    const float* point = &_working[2 * static_cast<std::size_t>(indices[k])];
    if (GetFinite(point, 1).empty())
      continue;
    auto* rep = new VEX2DCustomRep;
    rep->AddGP(BuildSet(point, 1), _style.GetGraphicAttribute());
    _bag->AddChild(rep);
    auto* handle = new VEX2DManipulator(this, "MANIP_MARKER", rep, 2, 0);
    handle->SetPosition({{point[0], point[1]}, {1, 0}, {0, 1}});
    // Handle and event are packed into one number: Pressed on the third handle is 3 * 2 + 2 = 8.
    // The handles are counted, not k, since skipped indices have none.
    const int first = Kinds * static_cast<int>(_particularHandles.size());
    const std::pair<const char*, Snap> heard[] = {{VEXManipulator::GetVEXPreactivate(), ComeUpon},
                                                  {VEXManipulator::GetVEXEndPreactivate(), Left},
                                                  {VEXManipulator::GetVEXEndContext(), Left},
                                                  {VEXManipulator::GetVEXActivate(), Pressed}};
    for (const auto& [event, kind] : heard)
      AddAnalyseNotificationCB(handle, event, &VEXKy2DLayer::EchoSnap, VEXDataOfInt(first + kind));
    _particularHandles.push_back(handle);
  }
}

void VEXKy2DLayer::Intersect(float x) {
  if (_crossing)
    _crossing->Destroy();
  _crossing = new VEX2DCustomRep;
  std::size_t right = 0;
  // Relies on points sorted by x. The negated test also steps over NaN. With points at 0, 10 and
  // 20, an x of 15 stops at 20, and the crossing is sought between 10 and 20.
  while (right < _drawn.size() && !(_drawn[right] >= x))
    right += 2;
  // Without a point on both sides there is nothing to cross, and the new rep stays empty.
  if (right == 0 || right >= _drawn.size() || !IsSeen())
    return;
  const float* to = &_drawn[right];
  const float* from = to - 2;
  const float crossing[] = {x, VEXKyMapRange(x, from[0], to[0], from[1], to[1], to[1])};
  if (!std::isfinite(crossing[1]))
    return;
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(VEXPalette::Green);
  _crossing->AddGP(new VEX2DMarkerGP(crossing, 1, VEXSymbolPoint), attributes);
}

void VEXKy2DLayer::Context(VEXCommand*, VEXNotification* notification, void*) {
  const auto* context = dynamic_cast<VEXContext*>(notification);
  VEXDlgContextualMenu* menu = context ? context->GetContextualMenu() : nullptr;
  if (!menu || !_viewer->GetCursorActivity())
    return;
  VEXKyAddDiagramItem(menu, "Remove", this, &VEXKy2DLayer::Remove);
  VEXKyAddDiagramItem(menu, "dropCurrent", this, &VEXKy2DLayer::DropCurrent);
  VEXKyAddDiagramItem(menu, "Color", this, &VEXKy2DLayer::EditColor);
}

// The layer does not delete itself: it sends its number and leaves the rest to its father.
void VEXKy2DLayer::Remove(VEXCommand*, VEXNotification*, void*) {
  VEXKyDiagramRemoveLayer removed(_number);
  SendNotification(GetFather(), &removed);
}

void VEXKy2DLayer::DropCurrent(VEXCommand*, VEXNotification*, void*) {
  VEXKyDiagramLayerDrop dropped(_number);
  SendNotification(GetFather(), &dropped);
}

void VEXKy2DLayer::EditColor(VEXCommand*, VEXNotification*, void*) {
  // One palette at a time; one that is ending no longer counts.
  if (_palette && !_palette->IsEnding())
    return;
  VEXApplicationFrame* application = VEXApplicationFrame::GetFrame();
  _palette = new VEXKyColorChoice(application ? application->GetMainWindow() : nullptr, this, _style.GetRed(),
                                  _style.GetGreen(), _style.GetBlue());
  AddAnalyseNotificationCB(_palette, VEXKyColorChoice::VEXKyColorChanged::ClassName(), &VEXKy2DLayer::ChangeColor);
  _palette->ShowIt();
}

void VEXKy2DLayer::ChangeColor(VEXCommand*, VEXNotification* notification, void*) {
  const auto* changed = dynamic_cast<VEXKyColorChoice::VEXKyColorChanged*>(notification);
  if (!changed)
    return;
  _style.SetRed(changed->GetRed());
  _style.SetGreen(changed->GetGreen());
  _style.SetBlue(changed->GetBlue());
  _viewer->Update();
  _viewer->JustDraw();
  VEXKyDiagramColorNotification told(changed->GetRed(), changed->GetGreen(), changed->GetBlue(), _number);
  SendNotification(GetFather(), &told);
  // Picked leaves the palette open for further choices. Another status ends it, delayed because
  // its own notification is still being handled; emptying _palette lets EditColor open a new one.
  if (_palette && changed->GetStatus() != VEXKyColorChoice::VEXKyColorChanged::Picked)
    std::exchange(_palette, {})->RequestDelayedDestruction();
}

void VEXKy2DLayer::EchoSnap(VEXCommand*, VEXNotification*, void* data) {
  // Undoes the packing of BuildParticularPlot: 8 gives handle 8 / 3 = 2 and event 8 % 3 = 2, which
  // is Pressed. A number beyond the present handles is ignored.
  const int code = VEXIntOfData(data);
  const auto handle = static_cast<std::size_t>(code / Kinds);
  if (handle >= _particularHandles.size())
    return;
  const VEXMathPoint2D at = _particularHandles[handle]->GetPosition().GetOrigin();
  float point[] = {static_cast<float>(at.x), static_cast<float>(at.y)};
  _viewer->SetSnap(code % Kinds, point);
}
