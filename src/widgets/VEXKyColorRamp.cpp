#include "VEXKyColorRamp.h"

#include <algorithm>
#include <cmath>

#include "VEX2DManipulator.h"
#include "VEX2DQuadStripGP.h"
#include "VEX2DViewer.h"
#include "VEXDlgEditor.h"
#include "VEXGeoFactory.h"
#include "VEXIndicator.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyUnitServices.h"

namespace {

constexpr double Unplaced = VEXKyColorRampCursorRep::Unplaced;
constexpr int Between[] = {1, 2, 3}; // the cursors that can be moved
constexpr double Gap = 0.000625;     // that cursors keep, as a part of the ramp
constexpr int ColumnCount = 1024;
constexpr double RampWidth = ColumnCount - 1, EditorDistance = 255;
constexpr double PlacedY = -3.25, RestingY = -14.25; // of the manipulators

/// At the beginning, and after a reset.
constexpr unsigned FirstColours[][3] = {{255, 0, 0}, {255, 255, 0}, {0, 255, 0}, {0, 255, 255}, {0, 0, 255}};
constexpr double GetFirstPosition(int cursor) { return cursor * 0.25; }

/// Lengths of the model's part that are taken for equal; 0 without a part.
double GetTolerance() {
  const auto factory = VEXGeoFactory_var::Take(GetGeometricalFactory(nullptr));
  return factory ? factory->GetResolution() : 0;
}

} // namespace

/// The colours along the ramp, as its cursors are now.
class VEXKyColorRamp::Scale {
public:
  struct Stop {
    double position;
    Colour colour;
  };
  Scale(std::vector<Stop> stops, int interpolation)
      : _stops(std::move(stops)), _interpolation(interpolation), _tolerance(GetTolerance()) {}

  Colour ComputeLambdaColor(double lambda) const {
    std::size_t upper = 1;
    while (upper + 1 < _stops.size() && lambda > _stops[upper].position)
      ++upper;
    const auto& [from, a] = _stops[upper - 1];
    const auto& [to, b] = _stops[upper];
    const double t = to - from > _tolerance ? (lambda - from) / (to - from) : lambda;
    switch (_interpolation) {
    case 0:
      return {a.red + (b.red - a.red) * t, a.green + (b.green - a.green) * t, a.blue + (b.blue - a.blue) * t};
    case 1:
      return a;
    case 2:
      return t <= 0.5 ? a : b;
    case 3:
      return b;
    default:
      return {0, 0, 0};
    }
  }

private:
  std::vector<Stop> _stops; // ascending, the first at 0 and the last at 1
  int _interpolation;
  double _tolerance;
};

VEXKyColorRamp::VEXKyColorRamp(double minimum, double maximum, int interpolation, VEXDialog* father,
                               const VEXString& name, std::uint64_t style, int keepOrder, VEXKyUnitType unit)
    : VEXDlgFrame(father, name, style), _minimum(std::min(minimum, maximum)), _maximum(std::max(minimum, maximum)),
      _interpolation(interpolation > 3 ? 0 : interpolation), _keepsOrder(keepOrder != 0), _unit(unit),
      _sensitivity(VEXDlgDisable) {
  if (_minimum == _maximum) {
    _minimum -= 1;
    _maximum += 1;
  }
  _nominalMinimum = _minimum, _nominalMaximum = _maximum;

  SetDefaultOrientation(Vertical);
  _viewer = new VEX2DViewer(this, "2DViewer", 0xc0000, 420, 65, 0);
  _viewer->SetBackgroundColor(247 / 255.f, 231 / 255.f, 198 / 255.f, 1);
  _viewer->ReframeOn(-15, 1039, -5, 9);
  AddAnalyseNotificationCB(_viewer->GetBackgroundIndicator(), VEXManipulator::GetVEXActivate(),
                           &VEXKyColorRamp::ActivateTrapCB);
  _ramp = VEXVar<VEX2DCustomRep>(new VEX2DCustomRep);
  _viewer->AddRep(_ramp);
  MakeEditors();
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    MakeCursor(cursor);
  StoreValue();
  ShowAll();
}

void VEXKyColorRamp::MakeEditors() {
  auto* frame = new VEXDlgFrame(this, "Frame_Editor", 0xc0000);
  frame->SetDefaultOrientation(Horizontal);
  for (VEXDlgEditor*& editor : _editors) {
    editor = new VEXDlgEditor(frame, "_IndexEditor");
    editor->SetMaxTextLength(6);
    editor->SetVisibleTextWidth(6);
    editor->SetVisibleTextHeight(1);
    editor->SetPrecision(6, 0);
  }
  SetVerticalAttachment(0, 1, {_viewer, frame});
  SetVerticalAttachment(1, 4, {_viewer, frame});
  SetHorizontalAttachment(0, 1, {_viewer});
  SetHorizontalAttachment(1, 1, {frame});
}

void VEXKyColorRamp::MakeCursor(int cursor) {
  const auto& [red, green, blue] = FirstColours[cursor];
  auto* rep = new VEXKyColorRampCursorRep(red, green, blue, cursor, GetFirstPosition(cursor), IsEnd(cursor) ? 15 : 17);
  _cursors[cursor] = VEXVar<VEXKyColorRampCursorRep>(rep);
  _viewer->AddRep(rep);

  VEXString name("manip");
  name.Append(std::to_string(cursor).c_str());
  auto* manipulator = new VEX2DManipulator(this, name, nullptr, 2, 0);
  _manipulators[cursor] = VEXVar<VEX2DManipulator>(manipulator);
  manipulator->AddRepToManipulate(rep);
  void* data = VEXDataOfInt(cursor);
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXActivate(), &VEXKyColorRamp::ActivateTrapCB, data);
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXEdit(), &VEXKyColorRamp::EditColorCB, data);
  if (!IsEnd(cursor)) {
    AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXBeginManipulate(), &VEXKyColorRamp::InitMoveCB, data);
    AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXManipulate(), &VEXKyColorRamp::MoveCursorCB, data);
  }
}

VEXKyColorRamp::~VEXKyColorRamp() { CleanDependancies(); }

void VEXKyColorRamp::CleanDependancies() {
  if (!_viewer)
    return;
  _viewer = nullptr;
  EndColourPanel();
  for (const auto& manipulator : _manipulators)
    manipulator->Destroy();
  for (const auto& cursor : _cursors)
    cursor->Destroy();
  _ramp->Destroy();
}

// Values

/// Where a value stands; in an empty range nowhere.
double VEXKyColorRamp::GetPositionOf(double value) const {
  return _maximum > _minimum ? (value - _minimum) / (_maximum - _minimum) : Unplaced;
}

double VEXKyColorRamp::GetCursorPosition(int cursor) const {
  if (!IsCursor(cursor))
    return -2;
  return _cursors[cursor]->IsPlaced() ? std::lerp(_minimum, _maximum, _cursors[cursor]->GetPosition()) : -1;
}

unsigned char VEXKyColorRamp::IsCursorDisable(int cursor) const {
  return !IsCursor(cursor) || !_cursors[cursor]->IsPlaced();
}

void VEXKyColorRamp::SetMinMaxValues(double minimum, double maximum, int notify) {
  if (!(minimum <= maximum))
    return;
  _minimum = _nominalMinimum = minimum;
  _maximum = _nominalMaximum = maximum;
  const bool isEmpty = minimum == maximum;
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    _cursors[cursor]->SetPosition(isEmpty && !IsEnd(cursor) ? Unplaced : GetFirstPosition(cursor));
  SetSensitivity(isEmpty ? VEXDlgDisable : VEXDlgEnable);
  _undoState = UndoState::Nothing;
  ShowAll();
  Tell(notify);
}

void VEXKyColorRamp::SetAllCursorsPosition(const double values[5]) {
  _minimum = values[0];
  _maximum = values[Last];
  const bool isEmpty = !(_maximum - _minimum > GetTolerance());
  _cursors[0]->SetPosition(0);
  _cursors[Last]->SetPosition(1);
  for (const int cursor : Between) {
    const double value = values[cursor];
    const bool isOut = isEmpty || (value == -1 && (value < _minimum || value > _maximum));
    _cursors[cursor]->SetPosition(isOut ? Unplaced : std::clamp(GetPositionOf(value), 0., 1.));
  }
  _undoState = UndoState::Nothing;
  ShowAll();
}

int VEXKyColorRamp::SetCursorPosition(int cursor, double value, int notify) {
  if (!IsCursor(cursor))
    return 0;
  SetInternalPosition(cursor, value);
  ShowAll();
  Tell(notify);
  return 1;
}

int VEXKyColorRamp::SetCursorDisable(int cursor, int notify) {
  if (!IsCursor(cursor))
    return 0;
  _cursors[cursor]->SetPosition(Unplaced);
  ShowAll();
  Tell(notify);
  return 1;
}

void VEXKyColorRamp::SetInternalPosition(int cursor, double value) {
  if (IsEnd(cursor))
    return SetEnd(cursor, value);
  const double there = GetPositionOf(value);
  const bool isTakenOut = value == -1 || !(_maximum > _minimum);
  const double position = isTakenOut ? Unplaced : there < 0 ? Gap : there > 1 ? 1 - Gap : there;
  const bool isFree = position == Unplaced || IsInOtherPosition(cursor, position) < 0;
  if (position == _cursors[cursor]->GetPosition() || !isFree)
    return;
  StoreValue();
  _undoState = UndoState::CanUndo;
  _cursors[cursor]->SetPosition(position);
}

/// An end of the range keeps clear of the cursors between, whose values stay.
void VEXKyColorRamp::SetEnd(int end, double value) {
  const bool isMinimum = end == 0;
  double bound = isMinimum ? _maximum : _minimum;
  std::array<double, CursorCount> values{};
  for (const int cursor : Between)
    if (_cursors[cursor]->IsPlaced()) {
      values[cursor] = GetCursorPosition(cursor);
      bound = isMinimum ? std::min(bound, values[cursor]) : std::max(bound, values[cursor]);
    }
  const double gap = Gap * (_maximum - _minimum);
  if (!(value >= _nominalMinimum && value <= _nominalMaximum) ||
      (isMinimum ? value > bound - gap : value < bound + gap))
    return;
  StoreValue();
  _undoState = UndoState::CanUndo;
  (isMinimum ? _minimum : _maximum) = value;
  for (const int cursor : Between)
    if (_cursors[cursor]->IsPlaced())
      _cursors[cursor]->SetPosition(std::clamp(GetPositionOf(values[cursor]), 0., 1.));
}

/// Whether a cursor may have this value: where the order is kept, only between its placed neighbours.
bool VEXKyColorRamp::CheckPosition(int cursor, double value) const {
  if (!_keepsOrder)
    return true;
  int lower = std::max(cursor - 1, 0), upper = std::min(cursor + 1, Last);
  while (lower > 0 && !_cursors[lower]->IsPlaced())
    --lower;
  while (upper < Last && !_cursors[upper]->IsPlaced())
    ++upper;
  const double least = lower == 0 ? _minimum : GetCursorPosition(lower);
  const double greatest = upper == Last ? _maximum : GetCursorPosition(upper);
  return (cursor == 0 || value > least) && (cursor == Last || value < greatest);
}

/// The last other cursor that is too near to a position, or -1.
int VEXKyColorRamp::IsInOtherPosition(int cursor, double position) const {
  constexpr double rounding = 1e-9;
  for (int other = Last; other >= 0; --other)
    if (other != cursor && _cursors[other]->IsPlaced() &&
        std::abs(_cursors[other]->GetPosition() - position) < Gap - rounding)
      return other;
  return -1;
}

/// Dragged onto others, a cursor is pushed aside by each once, to the side that it came from.
double VEXKyColorRamp::PushAside(int cursor, double position) const {
  const VEXKyColorRampCursorRep& dragged = *_cursors[cursor];
  const double from = dragged.IsPlaced() ? dragged.GetPosition() : dragged.GetIndex() * EditorDistance / RampWidth;
  std::array<bool, CursorCount> hasPushed{};
  for (int other; (other = IsInOtherPosition(cursor, position)) >= 0 && !hasPushed[other]; hasPushed[other] = true) {
    const double there = _cursors[other]->GetPosition();
    position = from > there ? there + Gap : there - Gap;
  }
  return position;
}

// Colours

VEXKyColorRamp::Colour VEXKyColorRamp::GetColourOf(int cursor) const {
  unsigned red, green, blue;
  _cursors[cursor]->GetColor(red, green, blue);
  return {static_cast<double>(red), static_cast<double>(green), static_cast<double>(blue)};
}

void VEXKyColorRamp::SetColourOf(int cursor, const Colour& colour) {
  _cursors[cursor]->SetColor(static_cast<unsigned>(colour.red), static_cast<unsigned>(colour.green),
                             static_cast<unsigned>(colour.blue));
}

int VEXKyColorRamp::SetCursorColor(int cursor, unsigned red, unsigned green, unsigned blue, int notify) {
  if (!IsCursor(cursor))
    return 0;
  _cursors[cursor]->SetColor(red, green, blue);
  CreateModifyRamp();
  Tell(notify);
  return 1;
}

void VEXKyColorRamp::SetInterpolationType(int type, int notify) {
  _interpolation = type;
  CreateModifyRamp();
  Tell(notify);
}

/// The placed cursors between the ends, from left to right.
std::vector<int> VEXKyColorRamp::OrderTab() const {
  std::vector<int> placed;
  for (const int cursor : Between)
    if (_cursors[cursor]->IsPlaced())
      placed.push_back(cursor);
  std::stable_sort(placed.begin(), placed.end(),
                   [this](int a, int b) { return _cursors[a]->GetPosition() < _cursors[b]->GetPosition(); });
  return placed;
}

VEXKyColorRamp::Scale VEXKyColorRamp::GetScale() const {
  std::vector<Scale::Stop> stops{{0, GetColourOf(0)}};
  for (const int cursor : OrderTab())
    stops.push_back({_cursors[cursor]->GetPosition(), GetColourOf(cursor)});
  stops.push_back({1, GetColourOf(Last)});
  return {std::move(stops), _interpolation};
}

void VEXKyColorRamp::GetColor(double value, unsigned& red, unsigned& green, unsigned& blue) const {
  const double lambda = _maximum == _minimum ? 0.5 : (value - _minimum) / (_maximum - _minimum);
  Colour colour{0, 0, 0};
  if (lambda >= 0 && lambda <= 1)
    colour = GetScale().ComputeLambdaColor(lambda);
  red = static_cast<unsigned>(colour.red);
  green = static_cast<unsigned>(colour.green);
  blue = static_cast<unsigned>(colour.blue);
}

void VEXKyColorRamp::GetColorRGB(unsigned char* out, int count) const {
  const Scale scale = GetScale();
  for (int i = 0; i < count; ++i) {
    const Colour colour = scale.ComputeLambdaColor(count > 1 ? i / (count - 1.) : 0);
    for (const double part : {colour.red, colour.green, colour.blue})
      *out++ = static_cast<unsigned char>(part);
  }
}

void VEXKyColorRamp::GetPixelImage(VEXPixelImage*& image, int width) const {
  if (width < 1)
    return;
  constexpr int rgb = 2, copied = 2;
  std::vector<unsigned char> pixels(3 * static_cast<std::size_t>(width));
  GetColorRGB(pixels.data(), width);
  if (image)
    image->Modify(width, 1, rgb, pixels.data(), copied);
  else
    image = new VEXPixelImage(width, 1, rgb, pixels.data(), copied);
}

void VEXKyColorRamp::GetRampParameters(unsigned* red, unsigned* green, unsigned* blue, double* values) const {
  for (int cursor = 0; cursor < CursorCount; ++cursor) {
    unsigned colour[3];
    _cursors[cursor]->GetColor(colour[0], colour[1], colour[2]);
    if (red)
      red[cursor] = colour[0];
    if (green)
      green[cursor] = colour[1];
    if (blue)
      blue[cursor] = colour[2];
    if (values)
      values[cursor] = GetCursorPosition(cursor);
  }
}

// What is shown

void VEXKyColorRamp::ShowAll() {
  OrderEditor();
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    SetManipPosition(cursor);
  CreateModifyRamp();
}

void VEXKyColorRamp::Tell(int notify) {
  if (notify)
    SendNotification(GetFather(), GetModifyNotification());
}

/// Puts the handle of a cursor into its place.
void VEXKyColorRamp::SetManipPosition(int cursor) {
  const VEXKyColorRampCursorRep& rep = *_cursors[cursor];
  const VEXMathPoint2D place = rep.IsPlaced() ? VEXMathPoint2D(rep.GetPosition() * RampWidth, PlacedY)
                                              : VEXMathPoint2D(rep.GetIndex() * EditorDistance, RestingY);
  _manipulators[cursor]->SetPosition({place, VEXMathDirection2D(1, 0), VEXMathDirection2D(0, 1)});
}

void VEXKyColorRamp::CreateModifyRamp() {
  if (!_viewer)
    return;
  constexpr float height = 60;
  const Scale scale = GetScale();
  std::vector<float> points, colours;
  points.reserve(4 * ColumnCount);
  colours.reserve(6 * ColumnCount);
  for (int column = 0; column < ColumnCount; ++column) {
    const auto x = static_cast<float>(column);
    points.insert(points.end(), {x, 0, x, height});
    const Colour colour = scale.ComputeLambdaColor(column / RampWidth);
    const auto red = static_cast<float>(colour.red / 255), green = static_cast<float>(colour.green / 255),
               blue = static_cast<float>(colour.blue / 255);
    colours.insert(colours.end(), {red, green, blue, red, green, blue});
  }
  _ramp->EmptyGPs();
  _ramp->AddGP(new VEX2DQuadStripGP(points.data(), 2 * ColumnCount, colours.data()), VEXGraphicAttributeSet());
  _viewer->Draw();
}

/// The editors show the values in their order: placed cursors share the editors that they have, the lower value
/// getting the left one.
void VEXKyColorRamp::OrderEditor() {
  const std::vector<int> placed = OrderTab();
  std::vector<int> held;
  for (const int cursor : placed)
    held.push_back(_cursors[cursor]->GetIndex());
  std::sort(held.begin(), held.end());
  for (std::size_t i = 0; i < placed.size(); ++i)
    _cursors[placed[i]]->SetIndex(held[i]);

  for (int cursor = 0; cursor < CursorCount; ++cursor) {
    VEXDlgEditor* editor = _editors[_cursors[cursor]->GetIndex()];
    AddAnalyseNotificationCB(editor, editor->GetEditorModifyNotification(), &VEXKyColorRamp::IMEditorCB,
                             VEXDataOfInt(cursor));
    editor->SetText(WriteValueOf(cursor), 0);
  }
}

/// Empty for a cursor that is not placed.
VEXUnicodeString VEXKyColorRamp::WriteValueOf(int cursor) const {
  if (IsEnd(cursor))
    return Write(cursor == 0 ? _minimum : _maximum);
  return _cursors[cursor]->IsPlaced() ? Write(GetCursorPosition(cursor)) : VEXUnicodeString();
}

/// In the user's unit.
VEXUnicodeString VEXKyColorRamp::Write(double value) const {
  double shown = value;
  if (_unit == VEXKyLengthValues)
    GetLengthInCurrentUnit(value, shown);
  else if (_unit == VEXKyAngleValues)
    GetAngleInCurrentUnit(value, shown);
  VEXUnicodeString text;
  text.BuildFromNum(shown, _precision.ConvertToChar());
  return text;
}

bool VEXKyColorRamp::Read(const VEXUnicodeString& text, double& value) const {
  constexpr double takesOut = -1, beside = -1.00002;
  double typed = 0;
  if (!text.ConvertToNum(typed))
    return false;
  if (_negativeValues && typed == takesOut)
    typed = beside;
  value = typed;
  if (_unit == VEXKyLengthValues)
    GetLengthInMM(typed, value);
  else if (_unit == VEXKyAngleValues)
    GetAngleInDegrees(typed, value);
  if (typed != takesOut && std::abs(value - takesOut) < 1e-9) // -0.1cm
    value = beside;
  return true;
}

void VEXKyColorRamp::SetPrecision(const VEXString& format) {
  if (!VEXUnicodeString::IsFormatOfDouble(format.ConvertToChar()))
    return;
  _precision = format;
  OrderEditor();
}

void VEXKyColorRamp::SetSensitivity(unsigned long sensitivity) {
  if (sensitivity == _sensitivity)
    return;
  _sensitivity = sensitivity;
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    SetSensitivity(cursor, sensitivity);
}

void VEXKyColorRamp::SetSensitivity(int cursor, unsigned long sensitivity) {
  if (!IsCursor(cursor))
    return;
  _editors[_cursors[cursor]->GetIndex()]->SetSensitivity(sensitivity);
  if (sensitivity == VEXDlgDisable)
    _manipulators[cursor]->RemoveRepToManipulate(_cursors[cursor]);
  else if (sensitivity == VEXDlgEnable && _viewer)
    _manipulators[cursor]->AddRepToManipulate(_cursors[cursor]);
}

// The last change

VEXKyColorRamp::State VEXKyColorRamp::GetState() const {
  State state{_minimum, _maximum, {}, {}};
  for (const int cursor : Between)
    state.positions[cursor - 1] = _cursors[cursor]->GetPosition();
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    state.colours[cursor] = GetColourOf(cursor);
  return state;
}

void VEXKyColorRamp::StoreValue() { _stored = GetState(); }

void VEXKyColorRamp::SwapWithStored() {
  const State now = std::exchange(_stored, GetState());
  _minimum = now.minimum;
  _maximum = now.maximum;
  for (const int cursor : Between)
    _cursors[cursor]->SetPosition(now.positions[cursor - 1]);
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    SetColourOf(cursor, now.colours[cursor]);
  ShowAll();
  Tell();
}

void VEXKyColorRamp::Undo() {
  if (_undoState != UndoState::CanUndo)
    return;
  _undoState = UndoState::CanRedo;
  SwapWithStored();
}

void VEXKyColorRamp::Redo() {
  if (_undoState != UndoState::CanRedo)
    return;
  _undoState = UndoState::CanUndo;
  SwapWithStored();
}

/// The colour of the minimum stays.
void VEXKyColorRamp::Reset() {
  StoreValue();
  _undoState = UndoState::CanUndo;
  _minimum = _nominalMinimum;
  _maximum = _nominalMaximum;
  for (int cursor = 1; cursor < CursorCount; ++cursor) {
    const auto& [red, green, blue] = FirstColours[cursor];
    _cursors[cursor]->SetColor(red, green, blue);
    if (!IsEnd(cursor))
      _cursors[cursor]->SetPosition(_maximum > _minimum ? GetFirstPosition(cursor) : Unplaced);
  }
  ShowAll();
  Tell();
}

// Hands

void VEXKyColorRamp::InitMoveCB(VEXCommand*, VEXNotification*, void*) {
  if (_sensitivity == VEXDlgEnable)
    StoreValue();
}

void VEXKyColorRamp::MoveCursorCB(VEXCommand*, VEXNotification*, void* data) {
  constexpr double takenOutBelow = -11, putBackAfter = 7;
  const int cursor = VEXIntOfData(data);
  if (!IsCursor(cursor))
    return;
  if (_sensitivity != VEXDlgEnable)
    return SetManipPosition(cursor);
  VEXKyColorRampCursorRep& dragged = *_cursors[cursor];
  const VEXMathPoint2D hand = _manipulators[cursor]->GetPosition().GetOrigin();
  if (dragged.IsPlaced() && hand.y < takenOutBelow)
    dragged.SetPosition(Unplaced);
  else if (dragged.IsPlaced() || hand.y - RestingY >= putBackAfter) {
    const double x = hand.x / RampWidth;
    const double position = PushAside(cursor, x > 1 - Gap ? 1 : x < Gap ? 0 : x);
    if (CheckPosition(cursor, std::lerp(_minimum, _maximum, position)))
      dragged.SetPosition(position);
  }
  _undoState = UndoState::CanUndo;
  ShowAll();
  Tell();
}

void VEXKyColorRamp::IMEditorCB(VEXCommand* editor, VEXNotification*, void* data) {
  const int cursor = VEXIntOfData(data);
  const auto* typedIn = dynamic_cast<const VEXDlgEditor*>(editor);
  double value = 0;
  if (!IsCursor(cursor) || !typedIn)
    return;
  const VEXUnicodeString text = typedIn->GetText();
  const bool isNew = !(text == WriteValueOf(cursor)); // what was shown is rounded, the value is not
  if (isNew && Read(text, value) && CheckPosition(cursor, value))
    SetInternalPosition(cursor, value);
  ShowAll();
  Tell();
}

void VEXKyColorRamp::EditColorCB(VEXCommand*, VEXNotification*, void* data) {
  const int cursor = VEXIntOfData(data);
  if (!IsCursor(cursor) || _sensitivity != VEXDlgEnable || (_colourPanel && !_colourPanel->IsEnding()))
    return;
  unsigned red, green, blue;
  _cursors[cursor]->GetColor(red, green, blue);
  _colourPanel = new VEXColorEditorPanel(this, "Color_Chooser", 0);
  _colourPanel->SetSelectedColor(static_cast<int>(red), static_cast<int>(green), static_cast<int>(blue));
  _colourPanel->SetVisibility(VEXDlgShow);
  const auto subscribe = [&](VEXNotification* event, auto callback) {
    AddAnalyseNotificationCB(_colourPanel, event, callback, data);
  };
  subscribe(_colourPanel->GetDiaOKNotification(), &VEXKyColorRamp::EditColorOK_CB);
  subscribe(_colourPanel->GetDiaAPPLYNotification(), &VEXKyColorRamp::EditColorAPPLY_CB);
  subscribe(_colourPanel->GetDiaCANCELNotification(), &VEXKyColorRamp::EditColorCANCEL_CB);
  subscribe(_colourPanel->GetWindCloseNotification(), &VEXKyColorRamp::EditColorCANCEL_CB);
}

void VEXKyColorRamp::EditColorAPPLY_CB(VEXCommand*, VEXNotification*, void* data) {
  const int cursor = VEXIntOfData(data);
  if (!IsCursor(cursor) || !_colourPanel)
    return;
  int red, green, blue;
  _colourPanel->GetSelectedColor(red, green, blue);
  StoreValue();
  _undoState = UndoState::CanUndo;
  SetCursorColor(cursor, static_cast<unsigned>(red), static_cast<unsigned>(green), static_cast<unsigned>(blue), 1);
}

void VEXKyColorRamp::EditColorOK_CB(VEXCommand* from, VEXNotification* notification, void* data) {
  EditColorAPPLY_CB(from, notification, data);
  EndColourPanel();
}

void VEXKyColorRamp::EditColorCANCEL_CB(VEXCommand*, VEXNotification*, void*) { EndColourPanel(); }

void VEXKyColorRamp::EndColourPanel() {
  if (const VEXVar<VEXColorEditorPanel> panel = std::exchange(_colourPanel, {}))
    panel->RequestDelayedDestruction();
}
