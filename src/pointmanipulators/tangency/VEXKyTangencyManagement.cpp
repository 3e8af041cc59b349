/*
 * Draws an angle and a tension at one point and lets both be dragged. The style decides which of
 * the two get a figure and a manipulator. BuildHandles makes them once; from then on the setters
 * store filtered values and call RefreshDisplay for the figures and RefreshManip for the
 * directions of dragging. Figures and manipulators share the position, the rotation axis and the
 * start direction, so a change of these must reach both. After CleanDependencies the values
 * remain, and the refreshing steps pass over what is gone.
 */
#include "VEXKyTangencyManagement.h"

#include "VEXError.h"
#include "VEXFreshStart.h"
#include "VEXKyShowInPart.h"

// One value for all instances. The function given to _freshStart puts it back to 0.
unsigned char VEXKyTangencyManagement::_snapAngle = 0;
const VEXFreshStart VEXKyTangencyManagement::_freshStart([] { _snapAngle = 0; });

namespace {

constexpr float cursorSize = 5; // millimetres
constexpr std::uint64_t tensionShown = 0x10000;

template <class Notification> VEXNotification_var Make() { return VEXNotification_var::Take(new Notification); }
// A null list becomes an empty one, so GetModeText finds no text and the angle or tension is drawn
// as a plain number.
VEXListValVEXUnicodeString CopyOf(const VEXListValVEXUnicodeString* list) {
  return list ? *list : VEXListValVEXUnicodeString();
}

} // namespace

VEXKyTangencyManagement::VEXKyTangencyManagement(
    VEXCommand* father, const VEXString& name, int style, const VEXMathPoint& point, const VEXMathDirection& rotDir,
    const VEXMathDirection& startDir, double angle, double tension, int angleMode, int tensionMode,
    const VEXListValVEXUnicodeString* angleModeTitles, const VEXListValVEXUnicodeString* tensionModeTitles,
    const VEXListValVEXUnicodeString* angleModeTexts, const VEXListValVEXUnicodeString* tensionModeTexts, float size,
    int color)
    : VEXClass(father, name, 0), _Style(style), _Size(size), _Color(color), _Position(point), _RotDir(rotDir),
      _StartDir(startDir), _angle{.value = angle,
                                  .mode = style & VEXKyTgMgtAngleByModes && !angleMode ? 1 : angleMode,
                                  .modeTitles = CopyOf(angleModeTitles),
                                  .modeTexts = CopyOf(angleModeTexts),
                                  .preactivated = Make<VEXKyAnglePreActivateNotif>(),
                                  .begun = Make<VEXKyAngleBeginManipNotif>(),
                                  .manipulated = Make<VEXKyAngleManipNotif>(),
                                  .ended = Make<VEXKyAngleEndManipNotif>(),
                                  .modeChanged = Make<VEXKyAngleModeNotif>()},
      _tension{.value = tension,
               .mode = tensionMode,
               .modeTitles = CopyOf(tensionModeTitles),
               .modeTexts = CopyOf(tensionModeTexts),
               .preactivated = Make<VEXKyTensionPreActivateNotif>(),
               .begun = Make<VEXKyTensionBeginManipNotif>(),
               .manipulated = Make<VEXKyTensionManipNotif>(),
               .ended = Make<VEXKyTensionEndManipNotif>(),
               .modeChanged = Make<VEXKyTensionModeNotif>()} {
  // The figures must exist before they can be refreshed. BuildHandles lays them all along the
  // start direction, and RefreshDisplay then turns them to the angle and the mode.
  BuildHandles();
  RefreshDisplay();
  RefreshManip();
}

VEXKyTangencyManagement::~VEXKyTangencyManagement() { CleanDependencies(); }

HRESULT VEXKyTangencyManagement::CleanDependencies() {
  for (Edited* edited : {&_angle, &_tension}) {
    // Pointers are cleared as their objects are sent away, so this can run again from the
    // destructor after an explicit call.
    if (edited->manipulator)
      std::exchange(edited->manipulator, nullptr)->RequestDelayedDestruction();
    if (edited->dialog)
      edited->dialog->RequestDelayedDestruction();
    edited->dialog = nullptr;
  }
  // Taken out of the set while the pointer is still held, since the set needs it to find the
  // element.
  if (_DisplayISO && _InteractiveSet)
    _InteractiveSet->RemoveElement(_DisplayISO);
  _DisplayISO = nullptr; // with its reps
  // The bag owned these figures, and the pointers to them are cleared so that later refreshes skip
  // them.
  _CursorRep = nullptr;
  _AngleRep = nullptr;
  _TensionLineRep = _AngleLineRep = nullptr;
  _SnapDirRep = nullptr;
  Clean();
  return S_OK;
}

// Figures

template <class Rep> Rep* VEXKyTangencyManagement::Add(VEX3DBagRep* bag, Rep* rep) {
  VEXGraphicAttributeSet attributes;
  attributes.SetType(0);
  attributes.SetColor(static_cast<unsigned>(_Color));
  attributes.RaisePriority(4);
  rep->SetGraphicAttributeSet(attributes);
  rep->SetInheritanceMode(VEXRep::Priority);
  bag->AddChild(rep);
  return rep;
}

void VEXKyTangencyManagement::BuildHandles() {
  auto* bag = new VEX3DBagRep;
  // Without the tension style there is no cursor and no manipulator for it, and both pointers are
  // tested wherever they are used.
  if (_Style & VEXKyTgMgtTension) {
    _CursorRep = Add(bag, new VEXKyFixedCursorRep(_Position, _StartDir, _StartDir ^ _RotDir, _tension.value, nullptr,
                                                  cursorSize, _Size));
    _tension.manipulator = AddManipulator(Tension, "_CursorManip", _CursorRep, VEXManipulationGeometry::AlongDirection);
  }
  // Made for every style: it is the ruler of the tension and also the fixed side from which the
  // angle opens.
  _TensionLineRep = Add(bag, new VEXKy3DLineRep(_Position, _StartDir, _Size));
  _TensionLineRep->SetPickMode(1);
  if (_Style & VEXKyTgMgtAngle) {
    _AngleRep = Add(bag, new VEXKyFixedAngleRep(_Position, _StartDir, _RotDir, _angle.value, nullptr, _Size));
    _AngleLineRep = Add(bag, new VEXKy3DLineRep(_Position, _StartDir, _Size));
    _AngleLineRep->SetPickMode(1);
    _angle.manipulator = AddManipulator(Angle, "_AngleManip", _AngleRep, VEXManipulationGeometry::AboutLine);
    // The angle can be dragged by its arc or by the line at its moving side.
    _angle.manipulator->AddRepToManipulate(_AngleLineRep);
    _SnapDirRep = new VEXKySnapDirRep;
    bag->AddChild(_SnapDirRep);
  }
  VEXKyShowInPart(bag);
  _DisplayISO = VEXKy3DISO_var::Take(new VEXKy3DISO(bag));
  if (_InteractiveSet)
    _InteractiveSet->AddElement(_DisplayISO);
}

VEXKy3DManipulator* VEXKyTangencyManagement::AddManipulator(Kind kind, const VEXString& name, VEX3DRep* rep,
                                                            VEXManipulationGeometry::ManipulationStyle style) {
  using Owner = VEXKyTangencyManagement;
  auto* manipulator = new VEXKy3DManipulator(this, name, rep, style, VEXManipulationGeometry::NoManipulation);
  // Context and highlighting share their callbacks between angle and tension, so the data tells
  // the kind.
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXContext(), &Owner::ContextCB, VEXDataOfInt(kind));
  for (const char* event : {VEXManipulator::GetVEXPreactivate(), VEXManipulator::GetVEXEndPreactivate(),
                            VEXManipulator::GetVEXEndContext()})
    AddAnalyseNotificationCB(manipulator, event, &Owner::HighlightCB, VEXDataOfInt(kind));
  // For a drag the data is taken up by the phase, so angle and tension need callbacks of their
  // own.
  const auto drag = kind == Angle ? &Owner::AngleManipCB : &Owner::CursorManipCB;
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXBeginManipulate(), drag, VEXDataOfInt(Begin));
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXManipulate(), drag, VEXDataOfInt(Move));
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXEndManipulate(), drag, VEXDataOfInt(End));
  return manipulator;
}

const VEXUnicodeString* VEXKyTangencyManagement::Edited::GetModeText() const {
  // Mode 0 has no text, as it stands for a free value. With three texts, modes 1 and 2 give the
  // places 2 and 3, and mode 3 gives null.
  return mode > 0 && mode < modeTexts.Size() ? &modeTexts[mode + 1] : nullptr;
}

VEXMathDirection VEXKyTangencyManagement::GetTurned(double degrees) const {
  // The stored angle is in degrees, the rotation in radians. With the start along X and the axis
  // along Z, 90 degrees give Y.
  return VEXMathVector(_StartDir).Rotate(_RotDir, degrees * VEXDegreeToRadian);
}

/// With a named angle all lies along the turned direction, and the arc is closed.
VEXMathDirection VEXKyTangencyManagement::GetRulerDirection() const {
  // At 30 degrees with a named mode the ruler itself is turned by 30. Without a name it stays on
  // the start direction and the arc opens by 30.
  return _angle.GetModeText() ? GetTurned(_angle.value) : _StartDir;
}

void VEXKyTangencyManagement::RefreshDisplay() {
  const VEXUnicodeString *angleText = _angle.GetModeText(), *tensionText = _tension.GetModeText();
  // The ruler already carries a named angle, so an open arc would count it twice.
  const double opening = angleText ? 0 : _angle.value;
  const VEXMathDirection along = GetRulerDirection();
  // With the ruler along X and the axis along Z the product is -Y, while a positive angle opens
  // towards Y. A negative angle opens towards -Y, so the side is changed.
  const VEXMathDirection aside = (along ^ _RotDir) * (_angle.value < 0 ? -1 : 1); // away from the arc
  if (_AngleRep)
    _AngleRep->Modify(_Position, along, _RotDir, opening, angleText, _Size);
  if (_CursorRep)
    _CursorRep->Modify(_Position, along, aside, _tension.value, tensionText);
  if (_TensionLineRep)
    _TensionLineRep->Modify(_Position, along, _Size);
  if (_AngleLineRep)
    _AngleLineRep->Modify(_Position, GetTurned(_angle.value), _Size);
  UpdateView();
}

void VEXKyTangencyManagement::RefreshManip() {
  VEXMathAxis axis;
  try {
    // Directions that do not make a proper frame throw. The manipulators then keep a default frame
    // at the right point instead of the call failing.
    axis = VEXMathAxis(_Position, _StartDir, _RotDir ^ _StartDir, _RotDir);
  } catch (const VEXError&) {
    axis.SetOrigin(_Position);
  }
  if (_tension.manipulator) {
    _tension.manipulator->SetPosition(axis);
    // The same direction as the drawn ruler, so that the cursor stays on it while it is dragged.
    _tension.manipulator->SetTranslationDirection(_part.ToScene(GetRulerDirection()));
  }
  if (_angle.manipulator) {
    _angle.manipulator->SetPosition(axis);
    // The line is built from the position and the axis in part coordinates, and turned into scene
    // coordinates as a whole.
    _angle.manipulator->SetRotationLine(_part.ToScene(VEXMathLine(_Position, _RotDir)));
  }
}

void VEXKyTangencyManagement::UpdateView() {
  if (_InteractiveSet && _DisplayISO)
    _InteractiveSet->UpdateElement(_DisplayISO);
}

// Values

void VEXKyTangencyManagement::Set(const VEXMathPoint& point, const VEXMathDirection& rotDir,
                                  const VEXMathDirection& startDir, double angle, double tension, int angleMode,
                                  int tensionMode) {
  // Tested before anything is stored, so a call is taken as a whole or not at all. Clamping would
  // not help, as it lets NaN through.
  if (std::isnan(angle) || std::isnan(tension))
    return;
  _angle.value = AngleFilter(angle);
  _tension.value = TensionFilter(tension);
  _angle.mode = angleMode;
  _tension.mode = tensionMode;
  // Called after values and modes are stored, because it refreshes figures and manipulators from
  // them. No notification is sent.
  SetPosition(point, rotDir, startDir);
  RefreshDialog();
}

void VEXKyTangencyManagement::SetPosition(const VEXMathPoint& point, const VEXMathDirection& rotDir,
                                          const VEXMathDirection& startDir) {
  _Position = point;
  _RotDir = rotDir;
  _StartDir = startDir;
  RefreshDisplay();
  RefreshManip();
}

void VEXKyTangencyManagement::SetPosition(const VEXMathPoint& point) { SetPosition(point, _RotDir, _StartDir); }
void VEXKyTangencyManagement::SetRotDir(const VEXMathDirection& direction) {
  SetPosition(_Position, direction, _StartDir);
}
void VEXKyTangencyManagement::SetStartDir(const VEXMathDirection& direction) {
  SetPosition(_Position, _RotDir, direction);
}

void VEXKyTangencyManagement::SetAngle(double angle, int notify) {
  if (std::isnan(angle))
    return;
  // Stored and refreshed even if equal to the old value, unlike a tension. With notify set, the
  // father therefore hears of each call.
  _angle.value = AngleFilter(angle);
  RefreshDisplay();
  RefreshManip();
  RefreshDialog();
  if (notify)
    Tell(_angle.manipulated);
}

void VEXKyTangencyManagement::SetTension(double tension, int notify) {
  // Compared after filtering: at a tension of 1 a call with 3 becomes 1 and ends here, without a
  // notification. NaN passes through the clamp and is caught here too.
  const double filtered = TensionFilter(tension);
  if (std::isnan(filtered) || filtered == _tension.value)
    return;
  _tension.value = filtered;
  RefreshDisplay();
  RefreshManip();
  RefreshDialog();
  if (notify)
    Tell(_tension.manipulated);
}

void VEXKyTangencyManagement::SetAngleMode(int mode, int notify) {
  _angle.mode = mode;
  RefreshDisplay();
  if (notify)
    Tell(_angle.modeChanged);
}

void VEXKyTangencyManagement::SetTensionMode(int mode, int notify) {
  _tension.mode = mode;
  RefreshDisplay();
  if (notify)
    Tell(_tension.modeChanged);
}

// Values beyond the ends stop there and do not wrap: 270 becomes 180, not -90.
double VEXKyTangencyManagement::AngleFilter(double angle) const { return std::clamp(angle, -180.0, 180.0); }
double VEXKyTangencyManagement::TensionFilter(double tension) const { return std::clamp(tension, 0.0, 1.0); }
// Gives the kind of panel whose range fits the filters above: 2 runs from 0 to 1, 3 from -180 to
// 180.
int VEXKyTangencyManagement::PanelTypeFilter(int dialog) const { return dialog == Tension ? 2 : 3; }

// Shown or not

void VEXKyTangencyManagement::SetColor(int color) {
  _Color = color;
  RefreshDisplay();
}

void VEXKyTangencyManagement::SetNoShowMode(unsigned noShow) {
  // Showing can be forbidden, hiding cannot.
  if (!noShow && !_ShowPossible)
    return;
  // Which figures exist depends on the style, and none do after CleanDependencies, so each is
  // tested.
  for (VEX3DRep* rep : std::initializer_list<VEX3DRep*>{_AngleRep, _CursorRep, _TensionLineRep, _AngleLineRep})
    if (rep) {
      rep->SetShowMode(static_cast<int>(noShow));
      rep->SetShowFreeMode(static_cast<int>(noShow));
    }
  UpdateView();
}

void VEXKyTangencyManagement::SetShowModePossible(unsigned char possible) {
  _ShowPossible = possible;
  // Passing 1 applies the new permission at once, without waiting for an event of the dashboard.
  ManageDashboard(1);
}

HRESULT VEXKyTangencyManagement::SetShowMode(unsigned char mode) {
  // The sense is reversed between the two: here 1 means visible, there 0 does. Any mode but 1
  // hides.
  SetNoShowMode(mode != 1);
  return S_OK;
}

HRESULT VEXKyTangencyManagement::SetShowMode(unsigned char mode, int kinds, unsigned char, unsigned char force) {
  // Without force, the call has an effect only if one of its kinds is among those this object
  // reacts to. Otherwise it succeeds and changes nothing.
  return force == 1 || _DashboardReaction & kinds ? SetShowMode(mode) : S_OK;
}

void VEXKyTangencyManagement::ManageDashboard(unsigned char now) {
  // Needs the settings, and either a direct request or an event that concerns the showing of
  // tensions. Other events leave the figures as they are.
  if (!_Settings || !(now == 1 || _DashboardEvent & tensionShown))
    return;
  int isShown = 0;
  _Settings->GetTensionShowStatus(isShown);
  // Shown only if the setting and the permission both say so; either one alone hides the figures.
  SetNoShowMode(!(isShown && _ShowPossible == 1));
}
