/*
 * Keeps the parameters of a curvature analysis and carries their changes to the combs, the panel,
 * the diagram and the stored settings. Both constructors end in Initialise, which reads the
 * settings first and then lets the given parameters replace them. Later changes come through
 * SetParameters, SetProjectionPlane or the compass, and can lead to RefreshAnalysis. The callbacks
 * on compass and layout are held here and must be removed before their publishers are let go.
 */
#include "VEXKyCurvatureAnalysis.h"

#include "VEXCleaner.h"
#include "VEXIKyDatumFactory.h"
#include "VEXKy2DDiagram.h"
#include "VEXKyDlgCurveDiagram.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyNotification.h"
#include "VEXKyPartPlacement.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXMsgCatalog.h"
#include "VEXParmDictionary.h"
#include "VEXSysSettingRepository.h"

namespace {

VEXString NextName() {
  static int made = 0;
  return VEXString("VEXKyCurvatureAnalysis") + VEXString(++made);
}

// Lets the constructor read each field without testing for null. The result may refer to the
// caller's definition, which must last until the constructor ends.
const VEXKyCurvatureAnalysisConstrucDef& UsualWithout(const VEXKyCurvatureAnalysisConstrucDef* definition) {
  static const VEXKyCurvatureAnalysisConstrucDef usual;
  return definition ? *definition : usual;
}

constexpr VEXCommandMode mode = VEXCommandMode(3);

} // namespace

VEXKyCurvatureAnalysis::VEXKyCurvatureAnalysis(VEXKyCurvatureParameters* parameters, int dialogStyle, int combArgument,
                                               int withoutCompass, int withDialog, VEXFrmEditor* editor,
                                               unsigned char withQuickMode)
    : VEXClass(nullptr, NextName(), mode), _combArgument(combArgument), _hasDialog(withDialog),
      _hasQuickMode(withQuickMode != 0), _editor(editor) {
  Initialise(parameters, dialogStyle, withoutCompass);
}

VEXKyCurvatureAnalysis::VEXKyCurvatureAnalysis(VEXKyCurvatureAnalysisConstrucDef* definition)
    : VEXClass(nullptr, "VEXKyCurvatureAnalysis", mode), _combArgument(UsualWithout(definition).combArgument),
      _hasDialog(UsualWithout(definition).withDialog), _hasQuickMode(UsualWithout(definition).withQuickMode != 0),
      _editor(UsualWithout(definition).editor) {
  const VEXKyCurvatureAnalysisConstrucDef& given = UsualWithout(definition);
  Initialise(given.parameters, given.dialogStyle, given.withoutCompass);
}

VEXBaseUnknown* fctCreateVEXKyCurvatureAnalysis(VEXKyCurvatureAnalysisConstrucDef* definition) {
  return new VEXKyCurvatureAnalysis(definition);
}

void VEXKyCurvatureAnalysis::Initialise(const VEXKyCurvatureParameters* given, int dialogStyle, int withoutCompass) {
  const auto factory = GetCurrentGeoFactory();
  // ReadSettings starts from this tolerance, so it has to be known first.
  _tolerance = factory ? factory->GetResolution() : VEXGetDefaultTolerance().GetResolution();
  _isOldDiagram = VEXKyRWQLevelManager::GetOld2DDiagram();
  _parameters.SetAutoAmplitude(1);
  _settings = VEXSettingRepository::GetRepository("VEXKyCrvAnalysis");
  ReadSettings();
  // Null leaves the stored settings in force; otherwise the given parameters are also written back
  // to the repository. The three flags below are set afterwards and win over both.
  SetParameters(given);

  _shortTitleOfCurvature = VEXMsgCatalog::BuildMessage("VEXKyCurvatureDialog", "ShortTitle.Curvature");
  _shortTitleOfRadius = VEXMsgCatalog::BuildMessage("VEXKyCurvatureDialog", "ShortTitle.Radius");
  _diagramTitle = VEXMsgCatalog::BuildMessage("VEXKyCurvatureDiagram", "Viewer.TitleDiagam1");

  const auto set = [this](unsigned flag, bool on) { on ? _parameters.SetFlag(flag) : _parameters.UnSetFlag(flag); };
  set(Shown, true);
  set(WideDialog, dialogStyle != 0);
  set(FollowsCompass, withoutCompass == 0);
  if (!_editor)
    _editor = VEXFrmEditor::GetCurrentEditor();
  // Begins hidden but published, so somebody has to show it. This also clears the Shown flag set
  // above.
  SetVisibility(0, 1);
  TakeCompassPlane();
  _endNotification = new VEXKyNotification;
  _layout = VEXFrmLayout::GetCurrentLayout();
  if (_layout)
    _toEditors = AddCallback(_layout, VEXFrmEditor::EDITOR_CLOSE_ENDED, &VEXKyCurvatureAnalysis::EditorClosed);
}

VEXKyCurvatureAnalysis::~VEXKyCurvatureAnalysis() {
  CleanDependencies();
  // Left to the end of the transaction, as a running one may still refer to the notification.
  VEXCleaner::DeleteOnTransactionEnd(_endNotification);
  if (_layout)
    RemoveCallback(_layout, _toEditors);
}

/// Of the father's events the panel and the diagrams are to hear none any more.
void VEXKyCurvatureAnalysis::CleanDependencies() {
  LeaveCompass();
  _wires.clear();
  _elements.clear();
  _count = 0;
  _selected = -1;
  EndDialog();
  DeleteDiagram();
  _container = nullptr;
}

void VEXKyCurvatureAnalysis::EditorClosed(const char*, void*, VEXNotification* notification, void*, int) {
  const auto* closing = dynamic_cast<VEXFrmEditorNotification*>(notification);
  if (closing && closing->GetEditor() == _editor) {
    LeaveCompass();
    _editor = nullptr;
  }
  // Whichever editor closes, the panel and the diagram end; the compass and _editor are given up
  // just for the own one.
  EndDialog();
  DeleteDiagram();
}

// The settings

namespace {

/// What is no number stays out too.
template <class T> T Within(T value, T low, T high, T otherwise) {
  // A value outside is replaced, not clamped: a density of 2000 with the limits 5 and 1000 gives
  // 100. Comparisons with NaN are false, so it takes the same way.
  return value >= low && value <= high ? value : otherwise;
}

} // namespace

void VEXKyCurvatureAnalysis::ReadSettings() {
  const auto factory = GetCurrentGeoFactory();
  const double scale = factory ? factory->GetScaleFactor() : 1;
  int stored = 0, density = 0, colour = static_cast<int>(0xFF0000FF);
  // A radius grows with the scale and a curvature shrinks: a factor of 1000 gives 10000 and
  // 0.0001. Amplitude and density begin at 0, which Within rejects, so without a repository they
  // become 1 and 100.
  double amplitude = 0, tolerance = _tolerance, maxRadius = 10 * scale, minCurvature = 0.1 / scale;
  if (_settings) {
    _settings->ReadSetting("FlagsAnalysis", &stored);
    _settings->ReadSetting("Density", &density);
    _settings->ReadSetting("Amplitude", &amplitude);
    _settings->ReadSetting("Tolerance", &tolerance);
    _settings->ReadSetting("MaxRadius", &maxRadius);
    _settings->ReadSetting("MinCurvature", &minCurvature);
    _settings->ReadSetting("QuickColor", &colour);
  }
  unsigned flags = static_cast<unsigned>(stored);
  // Stored flags may name neither quantity or no way of drawing. From 0 this yields Curvature,
  // AutomaticAmplitude, Teeth and Envelope.
  if (!(flags & (Curvature | Radius)))
    flags |= Curvature | AutomaticAmplitude;
  if (!(flags & (Teeth | Envelope)))
    flags |= Teeth | Envelope;
  // Added elements are not carried over from the store, while following the compass and publishing
  // are switched on whatever was stored.
  flags = (flags & ~ElementsAdded) | FollowsCompass | Published;
  if (!_hasQuickMode)
    flags &= ~QuickMode;
  _parameters.Set(flags, Within(density, 5, 1000, 100), Within(amplitude, 1e-9, 1e9, 1.0), VEXMathPlane());
  _parameters.SetTolerance(tolerance);
  _parameters.SetMaxRadiusValue(maxRadius);
  _parameters.SetMinCurvatureValue(minCurvature);
  _parameters.SetQuickModeColor(static_cast<unsigned>(colour));
  _parameters.AcceptChanges();
}

void VEXKyCurvatureAnalysis::WriteSettings() {
  if (!_settings)
    return;
  constexpr unsigned neverStored = ElementsAdded | KeepsPlanes | InViews;
  // Published is stored as set even if it is off at the moment, as reading sets it anyway.
  const int flags = static_cast<int>((_parameters.GetFlags() & ~neverStored) | Published);
  const int density = _parameters.GetDensity();
  const double amplitude = _parameters.GetAmplitude();
  double tolerance = _tolerance, maxRadius = 10, minCurvature = 0.1;
  unsigned colour = 0xFF0000FF;
  _parameters.GetTolerance(tolerance);
  _parameters.GetMaxRadiusValue(maxRadius);
  _parameters.GetMinCurvatureValue(minCurvature);
  _parameters.GetQuickModeColor(colour);
  // Stored as a signed number and turned back on reading: 0xFF0000FF becomes -16776961.
  const int packed = static_cast<int>(colour);
  _settings->WriteSetting("FlagsAnalysis", &flags);
  _settings->WriteSetting("Density", &density);
  _settings->WriteSetting("Amplitude", &amplitude);
  _settings->WriteSetting("Tolerance", &tolerance);
  _settings->WriteSetting("MaxRadius", &maxRadius);
  _settings->WriteSetting("MinCurvature", &minCurvature);
  _settings->WriteSetting("QuickColor", &packed);
  _settings->SaveRepository();
}

void VEXKyCurvatureAnalysis::SetParameters(const VEXKyCurvatureParameters* given) {
  if (!given)
    return;
  const bool hadDiagram = Has(DiagramShown);
  // Hiding always reaches the diagram, showing just where there are curves; the flag is kept in
  // either case.
  const auto show = [this](bool on) {
    on ? _parameters.SetFlag(DiagramShown) : _parameters.UnSetFlag(DiagramShown);
    if (_count > 0 || !on)
      BringDiagram();
  };
  _parameters = *given;
  if (!_hasDialog) // nobody could have switched it
    hadDiagram ? _parameters.SetFlag(DiagramShown) : _parameters.UnSetFlag(DiagramShown);
  // SwitchDiagram is a request to turn the former state round, whatever DiagramShown says in the
  // given parameters. Without it the flag counts: if it differs from before, !hadDiagram is the
  // new state.
  if (_parameters.TestChangesOnFlag(SwitchDiagram))
    show(!hadDiagram);
  else if (Has(DiagramShown) != hadDiagram)
    show(!hadDiagram);
  else if (Has(RunningPoint)) {
    CreatePointAnalysis(_selected, _position, -1, 0);
    AskForRedraw();
  }
  RefreshAnalysis(-1);
  // Taken back before the settings are written, or the next start would read the request again.
  _parameters.UnSetFlag(SwitchDiagram);
  _parameters.AcceptChanges();
  TellDialog();
  WriteSettings();
}

HRESULT VEXKyCurvatureAnalysis::SetSoftwareConfiguration(VEXSoftwareConfiguration* configuration) {
  _configuration = configuration;
  return S_OK;
}

HRESULT VEXKyCurvatureAnalysis::SetComputationActivity(VEXKyActivity activity) {
  _activity = activity;
  return S_OK;
}

void VEXKyCurvatureAnalysis::SetTitle(VEXUnicodeString& title) { _diagramTitle = title; }

// Showing and hiding

void VEXKyCurvatureAnalysis::SetVisibility(int show, int publish) {
  publish ? _parameters.SetFlag(Published) : _parameters.UnSetFlag(Published);
  // An analysis that is not active is treated as hidden even if show is set; HideDialog is told
  // which of the two it is.
  const bool isActive = show && _activity == VEXKyActive;
  SetCursorActivity(isActive);
  if (isActive) {
    if (_hasDialog)
      ShowDialog();
    _parameters.SetFlag(Shown);
    ReadCompass();
    _parameters.SetFlag(RunningPoint);
  } else {
    _parameters.UnSetFlag(Shown);
    HideDialog(show != 0);
    LeaveCompass();
    RemovePointAnalysis();
    _parameters.UnSetFlag(RunningPoint);
  }
  UpdateCombs();
  TellDialog();
  AskForRedraw();
}

void VEXKyCurvatureAnalysis::SetEditor(VEXFrmEditor* editor) {
  _editor = editor ? editor : VEXFrmEditor::GetCurrentEditor();
  for (const auto& element : _elements)
    element->comb->SetEditor(_editor);
}

void VEXKyCurvatureAnalysis::GetRep(VEX3DBagRep& bag) {
  // Each comb gives its drawing away, so after this the bag holds it and a later call builds new
  // ones.
  if (Has(Published))
    for (const auto& element : GetElements())
      bag.AddChild(element->comb->GetRep());
}

void VEXKyCurvatureAnalysis::GetListOfRep(VEXListPtr<VEX3DBagRep>& reps) {
  if (Has(Published) && (!_bodies.empty() || !_features.empty()))
    for (const auto& element : GetElements())
      if (VEX3DBagRep* rep = element->comb->GetRep()) // none of a comb that shows itself
        reps.Append(rep);
}

void VEXKyCurvatureAnalysis::UnreferenceCurvatureCombRep() {
  for (const auto& element : _elements)
    element->comb->UnreferenceComb();
}

void VEXKyCurvatureAnalysis::SetSpecificRepsContainer(VEXIKyRepsContainer* container) {
  if (_container == container)
    return;
  _container = container;
  for (const auto& element : _elements)
    element->comb->SetSpecificRepsContainer(container);
}

void VEXKyCurvatureAnalysis::SetPositioningTransfo(const VEXMathTransformation& place) {
  _positioning = place;
  for (const auto& element : _elements)
    element->comb->SetPositioningTransfo(place);
}

// The compass

void VEXKyCurvatureAnalysis::LeaveCompass() {
  // Needs the publisher, so the callback goes before the handle. A second call finds nothing left
  // to remove.
  if (_compass && _toCompass)
    RemoveCallback(_compass->GetPublisher(), _toCompass);
  _toCompass = 0;
  _compass = nullptr;
}

void VEXKyCurvatureAnalysis::ReadCompass() {
  // Leaving first keeps a second call from registering the callback twice, and detaches an
  // analysis that no longer follows.
  LeaveCompass();
  if (!Has(FollowsCompass) || !_editor)
    return;
  _compass = _editor->Get3DCompass();
  if (_compass)
    _toCompass = AddCallback(_compass->GetPublisher(), _compass->GetEventName(VEXI3DCompass::Moved),
                             &VEXKyCurvatureAnalysis::CompassMoved);
}

/// The compass stands in the scene, the curves in the part.
void VEXKyCurvatureAnalysis::TakeCompassPlane() {
  if (!_compass || !Has(InCompassPlane) || !Has(FollowsCompass))
    return;
  VEXMathPlane plane;
  _compass->GetPlane(plane);
  _parameters.SetPlane(VEXKyPartPlacement::GetCurrent().ToPart(plane));
}

void VEXKyCurvatureAnalysis::CompassMoved(const char*, void*, VEXNotification*, void*, int) {
  // The plane has to be in the parameters before the curves are computed again.
  TakeCompassPlane();
  RefreshAnalysis(-1);
  Publish(COMPASS_MODIFICATION());
}

// Null gives up the compass plane but keeps the stored one. With refresh at 0 the combs still show
// the former state, and the caller has to see to RefreshAnalysis.
void VEXKyCurvatureAnalysis::SetProjectionPlane(VEXMathPlane* plane, int refresh) {
  if (plane) {
    _parameters.SetFlag(InCompassPlane);
    _parameters.SetPlane(*plane);
  } else
    _parameters.UnSetFlag(InCompassPlane);
  _parameters.AcceptChanges();
  TellDialog();
  if (refresh)
    RefreshAnalysis(-1);
}
