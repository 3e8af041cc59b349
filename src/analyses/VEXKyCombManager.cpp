/*
 * Holds the teeth of a comb and the settings of its look, and passes them on to a drawing when
 * there is one. ResetDatas empties the sets, GetData hands them out, and Set checks them, rounds
 * the extremes and fills the drawing; Refresh repeats that with the sets already known. The
 * setters of the look store their value whether or not there is a drawing, so they can be called
 * before it is made.
 */
#include "VEXKyCombManager.h"

#include "VEXFrmLayout.h"
#include "VEXGeoFactory.h"
#include "VEXKy3DManipulator.h"
#include "VEXKyCombParameters.h"
#include "VEXKyDocumentServices.h"
#include "VEXMsgCatalog.h"

VEXKyCombManager::VEXKyCombManager(int, int ownsData, VEXFrmEditor* editor, unsigned char withLocalTitles)
    : VEXClass(nullptr, "CombManager"), _ownsData(ownsData != 0),
      _editor(editor ? editor : VEXFrmEditor::GetCurrentEditor()) {
  _resolution = ChooseResolution();
  LoadTexts(withLocalTitles == 1);
  AddCallback(VEXFrmLayout::GetCurrentLayout(), VEXFrmEditor::EDITOR_CLOSE_ENDED, &VEXKyCombManager::EditorClosed);
}

VEXKyCombManager::~VEXKyCombManager() { CleanDependencies(); }

// Releases everything now and leaves only the object for later. The destructor cleans again, so
// CleanDependencies has to bear a second call.
void VEXKyCombManager::RequestDelayedDestruction() {
  CleanDependencies();
  VEXCommand::RequestDelayedDestruction();
}

void VEXKyCombManager::LoadTexts(bool withLocalTitles) {
  VEXMsgCatalog catalogue;
  catalogue.LoadMsgCatalog("VEXKyCurvatureDialog");
  auto& [globalMinimum, globalMaximum, localMinimum, localMaximum, inflection] = _titles;
  globalMinimum = catalogue.GetCatalogMsg("GlobalMinTitle");
  globalMaximum = catalogue.GetCatalogMsg("GlobalMaxTitle");
  inflection = catalogue.GetCatalogMsg("InflectionTitle");
  if (withLocalTitles) {
    localMinimum = catalogue.GetCatalogMsg("LocalMinTitle");
    localMaximum = catalogue.GetCatalogMsg("LocalMaxTitle");
  }
  // Where the catalogue has one word for both kinds, a letter tells them apart: Min and Min become
  // GMin and LMin.
  for (const auto& [global, local] : {std::pair(&globalMinimum, &localMinimum), {&globalMaximum, &localMaximum}})
    if (*global == *local) {
      *global = VEXUnicodeString("G") + *global;
      *local = VEXUnicodeString("L") + *local;
    }
  _dropInflections = catalogue.GetCatalogMsg("ContextualMenuDropAllInflectionAnalysis.Message");
  _menu = {{catalogue.GetCatalogMsg("ContextualMenuDropAnalysis.Message"), 1},
           {_dropInflections, 0},
           {catalogue.GetCatalogMsg("ContextualMenuDropLocalMinAnalysis.Message"), 0},
           {catalogue.GetCatalogMsg("ContextualMenuDropLocalMaxAnalysis.Message"), 0}};
}

double VEXKyCombManager::ChooseResolution() const {
  const auto factory = GetCurrentGeoFactory();
  const VEXTolerance& tolerance = factory ? factory->GetToleranceObject() : VEXGetDefaultTolerance();
  if (!Has(VEXKyCombSmallIsNothing)) // curvatures are no lengths: those of large shapes are small
    return tolerance.GetResolution(Has(VEXKyCombCurvatures) ? 2 : 0);
  // Stays as it was where no case below applies. The tests are no alternatives: with several kinds
  // in the state the last match wins.
  double chosen = _resolution;
  if (_continuityModes[1] == 0 && factory) {
    if (Has(VEXKyCombLengths | 0x40000))
      chosen = factory->GetResolution(0);
    if (Has(VEXKyCombAngles))
      chosen = factory->GetResolution(1);
    if (Has(VEXKyCombPercent))
      chosen = factory->GetResolution(2);
  } else if (_continuityModes[1] == 1) {
    if (Has(VEXKyCombLengths | 0x40000))
      chosen = tolerance.GetLengthTolerance();
    if (Has(VEXKyCombAngles) && _continuityModes[0] <= 1)
      chosen = _continuityModes[0] ? 0.1 : 0.01;
    if (Has(VEXKyCombPercent))
      chosen = 0.02;
  }
  return chosen;
}

// The teeth

void VEXKyCombManager::ResetDatas(int count) {
  if (!_ownsData) {
    if (_comb)
      _comb->CleanUp();
    return;
  }
  // A set that exists is emptied and used again, so pointers from GetData outlast a reset; count
  // matters only for a set made now.
  const auto empty = [room = count + 10](auto& set, auto... dimension) {
    if (set)
      set->Reset();
    else
      set = std::make_unique<typename std::decay_t<decltype(set)>::element_type>(dimension..., room);
  };
  empty(_ownFeet, 3);
  empty(_ownTips, 3);
  empty(_ownSigns);
  if (Has(VEXKyCombColourSet))
    empty(_ownColours);
  // Also puts the manager's own signs back if SetSigns had replaced them.
  _feet = _ownFeet.get();
  _tips = _ownTips.get();
  _signs = _ownSigns.get();
  _colourSet = _ownColours.get();
  // Hit, index and mark belong to the old teeth and would point at wrong ones in the new sets.
  _lastHit.reset();
  _current = -1;
  RemoveAnalysePoint();
  if (_comb) {
    _comb->CleanUp();
    _rep->SetTextsOld();
  }
}

void VEXKyCombManager::GetData(VEXMathSetOfPointsND*& feet, VEXMathSetOfPointsND*& tips, VEXMathSetOfLongs*& signs) {
  feet = _feet;
  tips = _tips;
  signs = _signs;
}

void VEXKyCombManager::Set(VEXMathSetOfPointsND* feet, VEXMathSetOfPointsND* tips, const VEXMathBox& box, double least,
                           double greatest, const unsigned int* colours, int refresh) {
  // With data of its own the given sets are ignored. Unless there are two sets of 3D points, equal
  // in number, the call is refused and leaves teeth, box and extremes as they were.
  if (_ownsData) {
    feet = _feet;
    tips = _tips;
  }
  if (!feet || !tips || feet->GetNumberOfPoints() != tips->GetNumberOfPoints() || feet->GetDimension() != 3 ||
      tips->GetDimension() != 3)
    return;
  _feet = feet;
  _tips = tips;
  _box = box;
  // With a resolution of 0.001, an extreme of 0.0004 becomes 0 while -0.5 stays.
  _least = RoundSmall(least);
  _greatest = RoundSmall(greatest);
  _colours = colours;
  MakeDrawing();
  FillDrawing();
  EnterSet(refresh);
}

void VEXKyCombManager::Set(VEXMathSetOfPointsND* feet, VEXMathSetOfPointsND* tips, const VEXMathBox& box, double least,
                           double greatest, VEXMathSetOfLongs* colours, int refresh) {
  if (!_ownsData)
    _colourSet = colours;
  // The cast picks the overload for plain arrays, as a bare nullptr would fit both. It also clears
  // _colours, so that no earlier array competes with the set.
  Set(feet, tips, box, least, greatest, static_cast<const unsigned*>(nullptr), refresh);
}

void VEXKyCombManager::Set(double least, double greatest, const VEXMathBox* box) {
  // Compared before the members change, so that ValuesChanged runs only when an extreme has moved.
  const bool isNew = least != _least || greatest != _greatest;
  _least = least;
  _greatest = greatest;
  if (box)
    _box = *box;
  _reference = RoundSmall(greatest);
  if (!_comb)
    return;
  _comb->Set(least, greatest, box);
  _comb->SetReferenceMaxValue(_reference);
  if (isNew)
    ValuesChanged();
}

void VEXKyCombManager::Update() {
  if (_set && !(_isInSet && _comb)) { // shown before it had anything to show, or its drawing was let go
    Refresh(1);
    return;
  }
  if (_set)
    StandInPart();
  // The sets were refilled in place, so a drawing that is there only needs its teeth again.
  if (_comb)
    FillDrawing();
}

void VEXKyCombManager::Refresh(int refresh) {
  // The box goes as a copy because Set assigns its argument to _box.
  Set(_feet, _tips, VEXMathBox(_box), _least, _greatest, _colours, refresh);
}

// How it looks

void VEXKyCombManager::SetState(int bits, int on, int redraw) {
  const unsigned given = static_cast<unsigned>(bits), before = _state;
  // From a state of 6, the bits 4 give 4 with on, since the others go, and 2 without it.
  _state = on ? given : _state & ~given;
  const bool wasShown = before & VEXKyCombShown;
  if (_state != before) {
    _resolution = ChooseResolution();
    if (_comb) {
      // The drawing gets the whole new state, not just the bits given. Its global colour follows
      // because SetGlobalColor holds it back while that bit is off.
      _comb->SetState(static_cast<int>(_state), 1);
      _comb->SetResolution(_resolution);
      if (Has(VEXKyCombGlobalColour))
        _comb->SetGlobalColor(_globalColour);
      ValuesChanged();
    }
  }
  if (!Has(VEXKyCombShown) && (on || wasShown)) {
    RemoveAnalysePoint();
    LeaveSet();
  } else if (Has(VEXKyCombShown) && !_set && _editor) {
    // Teeth given while the comb was hidden are shown now. If there are none yet, Set refuses and
    // Update tries again.
    _set = _editor->GetISO();
    Refresh(1);
  }
  // The drawing has to be there before the manipulator. When picking ends, the member is cleared
  // before destruction is requested, so that nothing reaches the dying manipulator through it.
  if (Has(VEXKyCombPickable) && !_manipulator) {
    NeedDrawing();
    CreateManipulator();
  } else if (!Has(VEXKyCombPickable) && _manipulator)
    std::exchange(_manipulator, nullptr)->RequestDelayedDestruction();
  Redraw(redraw);
}

void VEXKyCombManager::SetScale(double scale, int redraw) {
  _scale = scale;
  if (_comb)
    _comb->SetScale(scale);
  Redraw(redraw);
}

void VEXKyCombManager::SetAbsMaxUserDist(double longest, int redraw) {
  const bool isNew = longest != _longest;
  _longest = longest;
  if (_comb && isNew) {
    _comb->SetAbsMaxUserDist(longest);
    ValuesChanged();
  }
  Redraw(redraw);
}

void VEXKyCombManager::SetLogMode(int mode, int redraw) {
  const bool isNew = mode != _logMode;
  _logMode = mode;
  if (_comb && isNew) {
    _comb->SetLogMode(mode);
    ValuesChanged();
  }
  Redraw(redraw);
}

void VEXKyCombManager::SetReferenceMaxValue(double value) {
  // The Set that takes only extremes and a box overwrites this with its greatest value, so a
  // different reference has to be given after it.
  _reference = value;
  if (_comb)
    _comb->SetReferenceMaxValue(value);
}

void VEXKyCombManager::SetThickness(int thickness, int rebuild) {
  _thickness = thickness;
  if (_comb)
    _comb->SetThickness(thickness);
  if (rebuild)
    Refresh(1);
}

void VEXKyCombManager::SetColor(const unsigned int* colours, int rebuild) {
  // Only the pointer is kept, so the caller's array must live as long as it is in use here.
  _colours = colours;
  if (rebuild)
    Refresh(1);
}

void VEXKyCombManager::SetGlobalColor(unsigned int rgba) {
  _globalColour = rgba;
  if (_comb && Has(VEXKyCombGlobalColour))
    _comb->SetGlobalColor(rgba);
}

void VEXKyCombManager::SetSigns(VEXMathSetOfLongs* signs) {
  _signs = signs;
  if (_comb) {
    _comb->SetSigns(signs);
    ValuesChanged();
  }
}

void VEXKyCombManager::SetAditionnalText(VEXUnicodeString& text) {
  _additionalText = text;
  if (_comb) {
    _comb->SetAditionnalText(text);
    _rep->SetTextsOld();
  }
}

void VEXKyCombManager::SetG3ContinuityMode(unsigned char first, unsigned char second) {
  // ChooseResolution reads these when SetState changes the bits, so they are to be given before
  // that.
  _continuityModes[0] = first;
  _continuityModes[1] = second;
}

// Particular teeth

void VEXKyCombManager::GetParticularValues(VEXMathSetOfPointsND*& localMinima, VEXMathSetOfPointsND*& localMaxima,
                                           VEXMathSetOfPointsND*& globalMinima, VEXMathSetOfPointsND*& globalMaxima,
                                           VEXMathSetOfPointsND*& inflections) {
  // A drawing answers for itself, once texts marked old have been written.
  if (_comb) {
    _rep->WriteTexts();
    return _comb->GetParticularValues(localMinima, localMaxima, globalMinima, globalMaxima, inflections);
  }
  VEXMathSetOfPointsND* sets[5];
  for (int i = 0; i < 5; ++i) {
    // Made anew on each call that finds no drawing, which ends the sets handed out by the call
    // before.
    _particulars[i] = std::make_unique<VEXMathSetOfPointsND>(3);
    sets[i] = _particulars[i].get();
  }
  VEXKyCombParameters search(_feet, _tips, _signs, GetState());
  search.SetResolution(_resolution);
  search.SetLogMode(_logMode);
  search.SetAbsMaxUserDist(_longest);
  search.SetMinMax(_least, _greatest);
  search.GetParticulars(sets);
  localMinima = sets[VEXKyLocalMinimum];
  localMaxima = sets[VEXKyLocalMaximum];
  globalMinima = sets[VEXKyGlobalMinimum];
  globalMaxima = sets[VEXKyGlobalMaximum];
  inflections = sets[VEXKyInflection];
}

// The amplitude goes in as a factor and comes out as a length: 2 with a diagonal of 50 gives 2 * 5
// = 10.
void VEXKyCombManager::ComputeScaleDatas(double& amplitude, double& diagonal, double& least, double& greatest) {
  diagonal = _box.GetDiagonal();
  amplitude *= diagonal * 0.1;
  least = _least;
  greatest = _greatest;
}

// Only directions are compared, not positions, so parallel planes at a distance match. Opposite
// normals match too: an angle of 3.1 counts as PI - 3.1, about 0.04.
unsigned char VEXKyCombManager::AreSamePlanes(VEXMathPlane& one, VEXMathPlane& other, VEXTolerance& tolerance) {
  const double angle = VEXMathVector(one.GetNormal()).GetAngleTo(other.GetNormal());
  return std::min(angle, VEXPI - angle) <= tolerance.GetAngularTolerance();
}
