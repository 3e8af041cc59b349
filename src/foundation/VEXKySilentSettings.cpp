// The settings that change without an event.

#include <algorithm>

#include "VEXKyGlobalUserSettings.h"

namespace {
// Upper bound that the getters of both iso curve counts put on what they read; their setters store
// a higher number unchanged.
constexpr int mostLines = 100; // more can't be told apart
} // namespace

// Fills rgb, which must have room for three numbers, with green as the fallback. The result of
// ReadColour is dropped, so the caller of this void getter can't learn of a failure.
void VEXKyGlobalUserSettings::GetMeshUColor(unsigned rgb[3]) {
  ReadColour("ControlPointsMeshUColor", Colour{0u, 255u, 0u}, rgb);
}
// Takes rgb[0] to rgb[2] without a check, so a null pointer isn't allowed. The numbers are packed
// into one Colour and stored together under one key, the form in which ReadColour fetches them.
void VEXKyGlobalUserSettings::SetMeshUColor(const unsigned rgb[3]) {
  Write("ControlPointsMeshUColor", Colour{rgb[0], rgb[1], rgb[2]});
}

// V has its own key beside the one of U, so both directions start out green but change
// independently.
void VEXKyGlobalUserSettings::GetMeshVColor(unsigned rgb[3]) {
  ReadColour("ControlPointsMeshVColor", Colour{0u, 255u, 0u}, rgb);
}
void VEXKyGlobalUserSettings::SetMeshVColor(const unsigned rgb[3]) {
  Write("ControlPointsMeshVColor", Colour{rgb[0], rgb[1], rgb[2]});
}

// The key turns the words round to MeshUTypeLine. SetMeshULineType has to use the same string, or
// its values would never be read back. The suffix u makes the fallback unsigned, like the value
// that is written.
unsigned VEXKyGlobalUserSettings::GetMeshULineType() { return Read("MeshUTypeLine", 1u); }

// Hands over the number as it comes, with no check of its range, and drops the result of Write.
void VEXKyGlobalUserSettings::SetMeshULineType(unsigned value) { Write("MeshUTypeLine", value); }

unsigned VEXKyGlobalUserSettings::GetMeshVLineType() { return Read("MeshVTypeLine", 1u); }

void VEXKyGlobalUserSettings::SetMeshVLineType(unsigned value) { Write("MeshVTypeLine", value); }

// The fallback is a thickness of 1, but no lower limit is applied here to a stored one.
unsigned VEXKyGlobalUserSettings::GetMeshUThickness() { return Read("MeshUThickness", 1u); }

void VEXKyGlobalUserSettings::SetMeshUThickness(unsigned value) { Write("MeshUThickness", value); }

unsigned VEXKyGlobalUserSettings::GetMeshVThickness() { return Read("MeshVThickness", 1u); }

void VEXKyGlobalUserSettings::SetMeshVThickness(unsigned value) { Write("MeshVThickness", value); }

// The key lacks the ControlPoints prefix that the colours of the U and V lines have; only the
// green fallback is common to them.
void VEXKyGlobalUserSettings::GetMeshPointColor(unsigned rgb[3]) {
  ReadColour("MeshPointColor", Colour{0u, 255u, 0u}, rgb);
}
void VEXKyGlobalUserSettings::SetMeshPointColor(const unsigned rgb[3]) {
  Write("MeshPointColor", Colour{rgb[0], rgb[1], rgb[2]});
}

// GetFurtiveDisplayCPPtType falls back to 8 as well, but under another key, so storing one of the
// two leaves the other as it is.
unsigned VEXKyGlobalUserSettings::GetMeshPointType() { return Read("MeshPointType", 8u); }

void VEXKyGlobalUserSettings::SetMeshPointType(unsigned value) { Write("MeshPointType", value); }

// Hands on the number itself and doesn't fold it to 0 or 1 as GetSelectCrossType does.
unsigned VEXKyGlobalUserSettings::GetMeshPointFeedBack() { return Read("MeshPointFeedBack", 0u); }

void VEXKyGlobalUserSettings::SetMeshPointFeedBack(unsigned value) { Write("MeshPointFeedBack", value); }

// FaceM in the method names is FaceMesh in the keys. Both face directions fall back to red, which
// keeps them distinct from the green of the other mesh colours while nothing is stored.
void VEXKyGlobalUserSettings::GetFaceMUColor(unsigned rgb[3]) {
  ReadColour("FaceMeshUColor", Colour{255u, 0u, 0u}, rgb);
}
void VEXKyGlobalUserSettings::SetFaceMUColor(const unsigned rgb[3]) {
  Write("FaceMeshUColor", Colour{rgb[0], rgb[1], rgb[2]});
}

void VEXKyGlobalUserSettings::GetFaceMVColor(unsigned rgb[3]) {
  ReadColour("FaceMeshVColor", Colour{255u, 0u, 0u}, rgb);
}
void VEXKyGlobalUserSettings::SetFaceMVColor(const unsigned rgb[3]) {
  Write("FaceMeshVColor", Colour{rgb[0], rgb[1], rgb[2]});
}

// Falls back to 2 where GetFaceMVLineType falls back to 1, so U and V differ while nothing is
// stored. Making the fallbacks equal would change what users without a stored value get.
unsigned VEXKyGlobalUserSettings::GetFaceMULineType() { return Read("FaceMeshUTypeLine", 2u); }

void VEXKyGlobalUserSettings::SetFaceMULineType(unsigned value) { Write("FaceMeshUTypeLine", value); }

unsigned VEXKyGlobalUserSettings::GetFaceMVLineType() { return Read("FaceMeshVTypeLine", 1u); }

void VEXKyGlobalUserSettings::SetFaceMVLineType(unsigned value) { Write("FaceMeshVTypeLine", value); }

unsigned VEXKyGlobalUserSettings::GetFaceMUThickness() { return Read("FaceMeshUThickness", 1u); }

void VEXKyGlobalUserSettings::SetFaceMUThickness(unsigned value) { Write("FaceMeshUThickness", value); }

unsigned VEXKyGlobalUserSettings::GetFaceMVThickness() { return Read("FaceMeshVThickness", 1u); }

void VEXKyGlobalUserSettings::SetFaceMVThickness(unsigned value) { Write("FaceMeshVThickness", value); }

// Answers S_OK whatever was read, so a caller can't tell a stored 1 from the fallback 1.
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayCPMode(int& value) {
  value = Read("FurtiveDisplayCPMode", 1);
  return S_OK;
}

// Passes on what Write answers, so a caller can notice a failure, which the void setters don't
// allow.
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayCPMode(int value) { return Write("FurtiveDisplayCPMode", value); }

// Here the result of ReadColour reaches the caller, whereas the getters of single numbers in this
// group answer a fixed S_OK.
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayCPColor(unsigned rgb[3]) {
  return ReadColour("FurtiveDisplayCPColor", Colour{0u, 0u, 255u}, rgb);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayCPColor(const unsigned rgb[3]) {
  return Write("FurtiveDisplayCPColor", Colour{rgb[0], rgb[1], rgb[2]});
}

HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayCPLnType(unsigned& value) {
  value = Read("FurtiveDisplayCPLnType", 1u);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayCPLnType(unsigned value) {
  return Write("FurtiveDisplayCPLnType", value);
}

HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayCPPtType(unsigned& value) {
  value = Read("FurtiveDisplayCPPtType", 8u);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayCPPtType(unsigned value) {
  return Write("FurtiveDisplayCPPtType", value);
}

// Falls back to 0, while the mode of the control points falls back to 1: with nothing stored, the
// two modes differ.
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesMode(int& value) {
  value = Read("FurtiveDisplayIsoCurvesMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesMode(int value) {
  return Write("FurtiveDisplayIsoCurvesMode", value);
}

// The fallback 128, 0, 255 differs from those of the control points (0, 0, 255) and of the
// segmentation (0, 255, 0), so the three can be told apart from the start.
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesColor(unsigned rgb[3]) {
  return ReadColour("FurtiveDisplayIsoCurvesColor", Colour{128u, 0u, 255u}, rgb);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesColor(const unsigned rgb[3]) {
  return Write("FurtiveDisplayIsoCurvesColor", Colour{rgb[0], rgb[1], rgb[2]});
}

HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesLnType(unsigned& value) {
  value = Read("FurtiveDisplayIsoCurvesLnType", 3u);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesLnType(unsigned value) {
  return Write("FurtiveDisplayIsoCurvesLnType", value);
}

HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesNbU(int& value) {
  // Limits the number on reading, because the setter accepts anything: a stored 250 is answered as
  // 100, a stored -3 as 0, and 0 itself stays valid. With nothing stored the answer is 1.
  value = std::clamp(Read("FurtiveDisplayIsoCurvesNbU", 1), 0, mostLines);
  return S_OK;
}

// Stores the number without the limit of the getter. A 250 is handed to Write as 250, so raising
// mostLines later would let more of it through without storing it again.
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesNbU(int value) {
  return Write("FurtiveDisplayIsoCurvesNbU", value);
}

HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesNbV(int& value) {
  // The same limits as for U, applied to a separate key: 40 lines along U say nothing about the
  // number along V.
  value = std::clamp(Read("FurtiveDisplayIsoCurvesNbV", 1), 0, mostLines);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesNbV(int value) {
  return Write("FurtiveDisplayIsoCurvesNbV", value);
}

// The orders of U and V are separate settings, each falling back to 0; setting one doesn't switch
// the other.
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesUOrderMode(int& value) {
  value = Read("FurtiveDisplayIsoCurvesUOrderMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesUOrderMode(int value) {
  return Write("FurtiveDisplayIsoCurvesUOrderMode", value);
}

HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesVOrderMode(int& value) {
  value = Read("FurtiveDisplayIsoCurvesVOrderMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesVOrderMode(int value) {
  return Write("FurtiveDisplayIsoCurvesVOrderMode", value);
}

// The keys of this group shorten Segmentation to Seg. They name values that are already stored, so
// writing them out in full would make the getters miss those and answer the fallbacks.
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplaySegmentationMode(int& value) {
  value = Read("FurtiveDisplaySegMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplaySegmentationMode(int value) {
  return Write("FurtiveDisplaySegMode", value);
}

HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplaySegmentationColor(unsigned rgb[3]) {
  return ReadColour("FurtiveDisplaySegColor", Colour{0u, 255u, 0u}, rgb);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplaySegmentationColor(const unsigned rgb[3]) {
  return Write("FurtiveDisplaySegColor", Colour{rgb[0], rgb[1], rgb[2]});
}

HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplaySegmentationLnType(unsigned& value) {
  value = Read("FurtiveDisplaySegLnType", 3u);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplaySegmentationLnType(unsigned value) {
  return Write("FurtiveDisplaySegLnType", value);
}

// Falls back to 2, not to the 8 of the control points, so the two kinds of point start with
// different types.
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplaySegmentationPtType(unsigned& value) {
  value = Read("FurtiveDisplaySegPtType", 2u);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplaySegmentationPtType(unsigned value) {
  return Write("FurtiveDisplaySegPtType", value);
}

// The caller's own values are the fallbacks, so all three must be initialised before the call.
// With 10, 20, 30 passed in and only ActivatedGreen stored as 200, the answer is 10, 200, 30.
HRESULT VEXKyGlobalUserSettings::GetActivatedColor(unsigned& red, unsigned& green, unsigned& blue) {
  red = Read("ActivatedRed", red);
  green = Read("ActivatedGreen", green);
  blue = Read("ActivatedBlue", blue);
  return S_OK;
}
// Stores each channel under its own key, as GetActivatedColor reads them, and not as one Colour
// like the other colours. The result is that of the last write, the one for blue.
HRESULT VEXKyGlobalUserSettings::SetActivatedColor(unsigned red, unsigned green, unsigned blue) {
  Write("ActivatedRed", red);
  Write("ActivatedGreen", green);
  return Write("ActivatedBlue", blue);
}

// The outputs are overwritten in any case, so unlike with GetActivatedColor their values before
// the call don't matter.
HRESULT VEXKyGlobalUserSettings::GetDeactivatedColor(unsigned& red, unsigned& green, unsigned& blue) {
  // Read as a whole into a local Colour because the outputs are three separate variables, not the
  // array that ReadColour fills.
  const Colour colour = Read("DeactivatedColor", Colour{255u, 255u, 0u});
  red = colour[0], green = colour[1], blue = colour[2];
  return S_OK;
}
// Takes the channels one by one but stores them as a single Colour, since GetDeactivatedColor
// reads them back that way.
HRESULT VEXKyGlobalUserSettings::SetDeactivatedColor(unsigned red, unsigned green, unsigned blue) {
  return Write("DeactivatedColor", Colour{red, green, blue});
}

HRESULT VEXKyGlobalUserSettings::GetMirrorFeedbackColor(unsigned& red, unsigned& green, unsigned& blue) {
  const Colour colour = Read("MirrorFeedbackColor", Colour{230u, 230u, 230u});
  red = colour[0], green = colour[1], blue = colour[2];
  return S_OK;
}
HRESULT VEXKyGlobalUserSettings::SetMirrorFeedbackColor(unsigned red, unsigned green, unsigned blue) {
  return Write("MirrorFeedbackColor", Colour{red, green, blue});
}

// Falls back to red, and GetWithinToleranceColor to green. The two have separate keys and nothing
// here keeps them different once they are stored.
HRESULT VEXKyGlobalUserSettings::GetOutOfToleranceColor(unsigned& red, unsigned& green, unsigned& blue) {
  const Colour colour = Read("OutOfToleranceColor", Colour{255u, 0u, 0u});
  red = colour[0], green = colour[1], blue = colour[2];
  return S_OK;
}
HRESULT VEXKyGlobalUserSettings::SetOutOfToleranceColor(unsigned red, unsigned green, unsigned blue) {
  return Write("OutOfToleranceColor", Colour{red, green, blue});
}

HRESULT VEXKyGlobalUserSettings::GetWithinToleranceColor(unsigned& red, unsigned& green, unsigned& blue) {
  const Colour colour = Read("WithinToleranceColor", Colour{0u, 255u, 0u});
  red = colour[0], green = colour[1], blue = colour[2];
  return S_OK;
}
HRESULT VEXKyGlobalUserSettings::SetWithinToleranceColor(unsigned red, unsigned green, unsigned blue) {
  return Write("WithinToleranceColor", Colour{red, green, blue});
}

// The method says Translators, the key TranslatorColor without the s; the setter must keep to the
// spelling of the key.
void VEXKyGlobalUserSettings::GetTranslatorsColor(unsigned rgb[3]) {
  ReadColour("TranslatorColor", Colour{0u, 255u, 0u}, rgb);
}
void VEXKyGlobalUserSettings::SetTranslatorsColor(const unsigned rgb[3]) {
  Write("TranslatorColor", Colour{rgb[0], rgb[1], rgb[2]});
}

HRESULT VEXKyGlobalUserSettings::GetTranslatorArrowType(int& value) {
  value = Read("TranslatorArrowType", 0);
  return S_OK;
}

// Answers S_OK whatever Write answers, so the result says nothing about whether the value was
// stored.
HRESULT VEXKyGlobalUserSettings::SetTranslatorArrowType(int value) {
  Write("TranslatorArrowType", value);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetTranslatorCenterType(int& value) {
  value = Read("TranslatorCenterType", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetTranslatorCenterType(int value) {
  Write("TranslatorCenterType", value);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetTranslatorMagnetType(unsigned char& on) {
  // Only a stored 1 counts as on; a stored 2 or -1 reads as off.
  on = Read("TranslatorMagnetType", 0) == 1;
  return S_OK;
}
HRESULT VEXKyGlobalUserSettings::SetTranslatorMagnetType(unsigned char on) {
  // Only 1 switches it on: an argument of 2 is stored as 0. SetCanoDirections3DFeedBack treats the
  // same argument as on.
  Write("TranslatorMagnetType", on == 1 ? 1 : 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetCanoDirections3DFeedBack(unsigned char& on) {
  // Compares with 1 and not with 0. That suffices for what the setter stores, which is either 0 or
  // 1.
  on = Read("TranslatorCanoDirections3D", 0) == 1;
  return S_OK;
}
HRESULT VEXKyGlobalUserSettings::SetCanoDirections3DFeedBack(unsigned char on) {
  // Any argument but 0 is stored as 1, so 2 or 255 also reads back as on; storing the raw 2 would
  // read back as off.
  Write("TranslatorCanoDirections3D", on ? 1 : 0);
  return S_OK;
}

// The fallback is written 5.0f to be a float like the value that SetDumbbellsFeedBack writes; a
// plain 5.0 would be a double.
HRESULT VEXKyGlobalUserSettings::GetDumbbellsFeedBack(float& value) {
  value = Read("RatioApparitionDumbbells", 5.0f);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetDumbbellsFeedBack(float value) {
  Write("RatioApparitionDumbbells", value);
  return S_OK;
}

// The fallback is written 0.0 so that it is a double like the stored value; a plain 0 would be an
// int.
HRESULT VEXKyGlobalUserSettings::GetMinimumCornerValue(double& value) {
  value = Read("MinimumCornerValue", 0.0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetMinimumCornerValue(double value) { return Write("MinimumCornerValue", value); }

// The value is assigned before IsOpen is asked, so the caller's variable is overwritten even when
// the answer is E_FAIL. A caller with a tolerance of its own has to keep a copy.
HRESULT VEXKyGlobalUserSettings::GetG0Tolerance(double& value) {
  value = Read("G0Tolerance", 0.01);
  return IsOpen() ? S_OK : E_FAIL;
}

HRESULT VEXKyGlobalUserSettings::SetG0Tolerance(double value) { return Write("G0Tolerance", value); }

// Works like GetG0Tolerance. The fallbacks grow with the order, from 0.01 over 0.5 and 5 to 15,
// and each tolerance is stored on its own; nothing here compares one with another.
HRESULT VEXKyGlobalUserSettings::GetG1Tolerance(double& value) {
  value = Read("G1Tolerance", 0.5);
  return IsOpen() ? S_OK : E_FAIL;
}

HRESULT VEXKyGlobalUserSettings::SetG1Tolerance(double value) { return Write("G1Tolerance", value); }

HRESULT VEXKyGlobalUserSettings::GetG2Tolerance(double& value) {
  value = Read("G2Tolerance", 5.0);
  return IsOpen() ? S_OK : E_FAIL;
}

HRESULT VEXKyGlobalUserSettings::SetG2Tolerance(double value) { return Write("G2Tolerance", value); }

HRESULT VEXKyGlobalUserSettings::GetG3Tolerance(double& value) {
  value = Read("G3Tolerance", 15.0);
  return IsOpen() ? S_OK : E_FAIL;
}

HRESULT VEXKyGlobalUserSettings::SetG3Tolerance(double value) { return Write("G3Tolerance", value); }

// There is no fixed fallback: the value that the caller brings along is kept when none is stored.
// An uninitialised variable must therefore not be passed in.
HRESULT VEXKyGlobalUserSettings::GetAutoTargetSelectionTolerance(double& value) {
  value = Read("AutoTargetTolerance", value);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetAutoTargetSelectionTolerance(double value) {
  return Write("AutoTargetTolerance", value);
}

HRESULT VEXKyGlobalUserSettings::Get3DCurveBorderCPMode(int& value) {
  value = Read("3DCurveBorderCPMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::Set3DCurveBorderCPMode(int value) { return Write("3DCurveBorderCPMode", value); }

HRESULT VEXKyGlobalUserSettings::Get3DTagsTransparentBackgroundMode(int& value) {
  value = Read("3DTagsTransparentBackgroundMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::Set3DTagsTransparentBackgroundMode(int value) {
  return Write("3DTagsTransparentBackgroundMode", value);
}

// Falls back to 1, unlike the modes around it, which fall back to 0.
HRESULT VEXKyGlobalUserSettings::GetBezierManipulationMode(int& value) {
  value = Read("BezierManipulationMode", 1);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetBezierManipulationMode(int value) { return Write("BezierManipulationMode", value); }

HRESULT VEXKyGlobalUserSettings::GetCPDelayLawApplicationMode(int& value) {
  value = Read("CPDelayLawApplicationMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetCPDelayLawApplicationMode(int value) {
  return Write("CPDelayLawApplicationMode", value);
}

// The key shortens the name to CPKeepInputElemSelMode; getter and setter have to agree on this
// string.
HRESULT VEXKyGlobalUserSettings::GetCPKeepInputElementSelectionMode(int& value) {
  value = Read("CPKeepInputElemSelMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetCPKeepInputElementSelectionMode(int value) {
  return Write("CPKeepInputElemSelMode", value);
}

HRESULT VEXKyGlobalUserSettings::GetCptSelectionMode(int& value) {
  value = Read("CPTSelectionType", 0);
  return S_OK;
}

// The result comes from IsOpen after the write, not from Write itself: S_OK tells that the
// settings are open, not that this value was stored.
HRESULT VEXKyGlobalUserSettings::SetCptSelectionMode(int value) {
  Write("CPTSelectionType", value);
  return IsOpen() ? S_OK : E_FAIL;
}

HRESULT VEXKyGlobalUserSettings::GetFilterSelectionMode(int& value) {
  value = Read("FilterSelectionType", 0);
  return S_OK;
}

// Reports like SetCptSelectionMode, by IsOpen, while the getter answers S_OK even when the
// settings aren't open.
HRESULT VEXKyGlobalUserSettings::SetFilterSelectionMode(int value) {
  Write("FilterSelectionType", value);
  return IsOpen() ? S_OK : E_FAIL;
}

HRESULT VEXKyGlobalUserSettings::GetCstDeviationInViewerMode(int& value) {
  value = Read("CstDeviationInViewer", 1);
  return S_OK;
}

// Drops the result of Write and answers S_OK in any case.
HRESULT VEXKyGlobalUserSettings::SetCstDeviationInViewerMode(int value) {
  Write("CstDeviationInViewer", value);
  return S_OK;
}

// Method and key differ in spelling: the key has Surface with its r. Both accessors use that form,
// so a change to one string alone would part them.
HRESULT VEXKyGlobalUserSettings::GetCstMeanSufaceSolverMode(int& value) {
  value = Read("CstMeanSurfaceSolverMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetCstMeanSufaceSolverMode(int value) {
  Write("CstMeanSurfaceSolverMode", value);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetDefaultActivityStatus(int& value) {
  value = Read("DefaultActivityStatus", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetDefaultActivityStatus(int value) { return Write("DefaultActivityStatus", value); }

HRESULT VEXKyGlobalUserSettings::GetDisplayCPAsBezierMode(int& value) {
  value = Read("DisplayCPAsBezierMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetDisplayCPAsBezierMode(int value) { return Write("DisplayCPAsBezierMode", value); }

HRESULT VEXKyGlobalUserSettings::GetDisplayFreeBordersMode(int& value) {
  value = Read("DisplayFreeBordersMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetDisplayFreeBordersMode(int value) { return Write("DisplayFreeBordersMode", value); }

// The fallback is 2, so a caller that expects 0 from an untouched setting would be wrong here.
HRESULT VEXKyGlobalUserSettings::GetFastMirrorPlane(int& value) {
  value = Read("FastMirrorPlane", 2);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetFastMirrorPlane(int value) { return Write("FastMirrorPlane", value); }

HRESULT VEXKyGlobalUserSettings::GetKeepNurbsMode(int& value) {
  value = Read("KeepNurbsMode", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetKeepNurbsMode(int value) { return Write("KeepNurbsMode", value); }

// VEXKyStretchValueServices asks for this mode: 0 takes its label away, another value lets it set
// up its viewpoint, and only 1 gives it a text.
HRESULT VEXKyGlobalUserSettings::GetStretchMode(int& value) {
  value = Read("StretchViewMode", 0);
  return S_OK;
}

// No event is sent, so a label that is already shown follows the new mode only when
// VEXKyStretchValueServices is next called.
HRESULT VEXKyGlobalUserSettings::SetStretchMode(int value) { return Write("StretchViewMode", value); }

HRESULT VEXKyGlobalUserSettings::GetNoMaterialWarningMode(int& value) {
  value = Read("NoMaterialWarningMode", 0);
  return S_OK;
}

// Answers S_OK even if Write fails, whereas SetStretchMode passes the failure on.
HRESULT VEXKyGlobalUserSettings::SetNoMaterialWarningMode(int value) {
  Write("NoMaterialWarningMode", value);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::GetPCSInsertRunningCmdInPCS(int& value) {
  value = Read("PCSInsertRunningCmdInPCS", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetPCSInsertRunningCmdInPCS(int value) {
  Write("PCSInsertRunningCmdInPCS", value);
  return S_OK;
}

// Falls back to 0, and the S_OK doesn't tell whether that 0 was stored.
HRESULT VEXKyGlobalUserSettings::GetPCSWarningAtCancel(int& value) {
  value = Read("PCSWarningAtCancel", 0);
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetPCSWarningAtCancel(int value) {
  Write("PCSWarningAtCancel", value);
  return S_OK;
}

// The key starts with QM, which the method names leave out.
unsigned VEXKyGlobalUserSettings::GetMouseCursorType() { return Read("QMMouseCursorType", 1u); }

void VEXKyGlobalUserSettings::SetMouseCursorType(unsigned value) { Write("QMMouseCursorType", value); }

// Folds the stored number to 0 or 1, so a stored 5 is answered as 1.
int VEXKyGlobalUserSettings::GetSelectCrossType() { return Read("FullCrossHair", 0) != 0; }

// The second argument has no name and no effect. The first is stored as given; only the getter
// folds it.
void VEXKyGlobalUserSettings::SetSelectCrossType(int value, int) { Write("FullCrossHair", value); }
