// The settings that change without an event.

#include "VEXKyGlobalUserSettings.h"

namespace {

using Colour = std::array<unsigned, 3>;
// One form for both counts of isoparametric curves, U and V. Zero is within the range, so a
// direction may have no lines at all.
constexpr auto NumberOfLines = &VEXKyBetween<0, 100>; // more can't be told apart
// Accepts exactly 1 as on: 1 gives 1, while 0, 2 and -1 all give 0. This is stricter than the
// usual reading of an int as a truth value, where 2 and -1 would count as on.
int OneAlone(int stored) { return stored == 1; }

// A colour is a single setting of three components in the order red, green, blue, so it is read
// and written as a whole under one key. Key, initial value and nothing more is the usual shape
// here: event and bit keep their defaults, which is what makes a setting silent.
constexpr VEXKySetting MeshUColor{"ControlPointsMeshUColor", Colour{0, 255, 0}};
constexpr VEXKySetting MeshVColor{"ControlPointsMeshVColor", Colour{0, 255, 0}};
// The u suffix matters: it makes the setting unsigned, as GetMeshULineType and its setter expect.
// A plain 1 would make it an int.
constexpr VEXKySetting MeshULineType{"MeshUTypeLine", 1u};
constexpr VEXKySetting MeshVLineType{"MeshVTypeLine", 1u};
constexpr VEXKySetting MeshUThickness{"MeshUThickness", 1u};
constexpr VEXKySetting MeshVThickness{"MeshVThickness", 1u};
constexpr VEXKySetting MeshPointColor{"MeshPointColor", Colour{0, 255, 0}};
constexpr VEXKySetting MeshPointType{"MeshPointType", 8u};
constexpr VEXKySetting MeshPointFeedBack{"MeshPointFeedBack", 0u};
constexpr VEXKySetting FaceMUColor{"FaceMeshUColor", Colour{255, 0, 0}};
constexpr VEXKySetting FaceMVColor{"FaceMeshVColor", Colour{255, 0, 0}};
// The two directions of the face mesh start with the same colour and thickness and differ in line
// type alone, 2 for U and 1 for V.
constexpr VEXKySetting FaceMULineType{"FaceMeshUTypeLine", 2u};
constexpr VEXKySetting FaceMVLineType{"FaceMeshVTypeLine", 1u};
constexpr VEXKySetting FaceMUThickness{"FaceMeshUThickness", 1u};
constexpr VEXKySetting FaceMVThickness{"FaceMeshVThickness", 1u};
constexpr VEXKySetting FurtiveDisplayCPMode{"FurtiveDisplayCPMode", 1};
constexpr VEXKySetting FurtiveDisplayCPColor{"FurtiveDisplayCPColor", Colour{0, 0, 255}};
constexpr VEXKySetting FurtiveDisplayCPLnType{"FurtiveDisplayCPLnType", 1u};
constexpr VEXKySetting FurtiveDisplayCPPtType{"FurtiveDisplayCPPtType", 8u};
constexpr VEXKySetting FurtiveDisplayIsoCurvesMode{"FurtiveDisplayIsoCurvesMode", 0};
constexpr VEXKySetting FurtiveDisplayIsoCurvesColor{"FurtiveDisplayIsoCurvesColor", Colour{128, 0, 255}};
constexpr VEXKySetting FurtiveDisplayIsoCurvesLnType{"FurtiveDisplayIsoCurvesLnType", 3u};
// Naming the fields allows event and bit to be skipped while form is still given; by position,
// both would have to be filled in. The type is written out as <int>, where the shorter settings
// leave it to deduction.
constexpr VEXKySetting<int> FurtiveDisplayIsoCurvesNbU{
    .key = "FurtiveDisplayIsoCurvesNbU", .initial = 1, .form = NumberOfLines};
constexpr VEXKySetting<int> FurtiveDisplayIsoCurvesNbV{
    .key = "FurtiveDisplayIsoCurvesNbV", .initial = 1, .form = NumberOfLines};
constexpr VEXKySetting FurtiveDisplayIsoCurvesUOrderMode{"FurtiveDisplayIsoCurvesUOrderMode", 0};
constexpr VEXKySetting FurtiveDisplayIsoCurvesVOrderMode{"FurtiveDisplayIsoCurvesVOrderMode", 0};
// The keys of the segmentation settings shorten the word to "Seg". The constants don't, so a
// search for one spelling won't find the other.
constexpr VEXKySetting FurtiveDisplaySegmentationMode{"FurtiveDisplaySegMode", 0};
constexpr VEXKySetting FurtiveDisplaySegmentationColor{"FurtiveDisplaySegColor", Colour{0, 255, 0}};
constexpr VEXKySetting FurtiveDisplaySegmentationLnType{"FurtiveDisplaySegLnType", 3u};
constexpr VEXKySetting FurtiveDisplaySegmentationPtType{"FurtiveDisplaySegPtType", 2u};
// The three components are separate settings with separate keys, unlike the other colours, so any
// one of them may be present without the rest. The initial 0u serves to make them unsigned;
// GetActivatedColor hands in its own fallback.
constexpr VEXKySetting ActivatedRed{"ActivatedRed", 0u}; // without them readers keep what they have
constexpr VEXKySetting ActivatedGreen{"ActivatedGreen", 0u};
constexpr VEXKySetting ActivatedBlue{"ActivatedBlue", 0u};
constexpr VEXKySetting DeactivatedColor{"DeactivatedColor", Colour{255, 255, 0}};
constexpr VEXKySetting MirrorFeedbackColor{"MirrorFeedbackColor", Colour{230, 230, 230}};
constexpr VEXKySetting OutOfToleranceColor{"OutOfToleranceColor", Colour{255, 0, 0}};
constexpr VEXKySetting WithinToleranceColor{"WithinToleranceColor", Colour{0, 255, 0}};
constexpr VEXKySetting TranslatorsColor{"TranslatorColor", Colour{0, 255, 0}};
constexpr VEXKySetting TranslatorArrowType{"TranslatorArrowType", 0};
constexpr VEXKySetting TranslatorCenterType{"TranslatorCenterType", 0};
// OneAlone is the form here, so a 2 under this key reads as off and not as on.
constexpr VEXKySetting<int> TranslatorMagnetType{.key = "TranslatorMagnetType", .initial = 0, .form = OneAlone};
constexpr VEXKySetting<int> CanoDirections3DFeedBack{
    .key = "TranslatorCanoDirections3D", .initial = 0, .form = OneAlone};
// A float, and the only one among the silent settings; the tolerances below are double. The suffix
// has to match the float& of GetDumbbellsFeedBack.
constexpr VEXKySetting DumbbellsFeedBack{"RatioApparitionDumbbells", 5.0f};
constexpr VEXKySetting MinimumCornerValue{"MinimumCornerValue", 0.0};
// The four continuity tolerances are double and declare no bounds, so the code here sets no limit
// on what a caller may pass.
constexpr VEXKySetting G0Tolerance{"G0Tolerance", 0.01};
constexpr VEXKySetting G1Tolerance{"G1Tolerance", 0.5};
constexpr VEXKySetting G2Tolerance{"G2Tolerance", 5.0};
constexpr VEXKySetting G3Tolerance{"G3Tolerance", 15.0};
// GetAutoTargetSelectionTolerance passes the caller's own value as the fallback, so the 0.0 here
// mainly fixes the type as double.
constexpr VEXKySetting AutoTargetTolerance{"AutoTargetTolerance", 0.0}; // likewise
// The key begins with a digit, which a C++ name can't, so the constant leaves out the "3D". The
// next one does the same.
constexpr VEXKySetting CurveBorderCPMode{"3DCurveBorderCPMode", 0};
constexpr VEXKySetting TagsTransparentBackgroundMode{"3DTagsTransparentBackgroundMode", 0};
constexpr VEXKySetting BezierManipulationMode{"BezierManipulationMode", 1};
constexpr VEXKySetting CPDelayLawApplicationMode{"CPDelayLawApplicationMode", 0};
constexpr VEXKySetting CPKeepInputElementSelectionMode{"CPKeepInputElemSelMode", 0};
// Key and constant differ in more than case: the key says Type where the constant and the methods
// say Mode. FilterSelectionMode below is the same.
constexpr VEXKySetting CptSelectionMode{"CPTSelectionType", 0};
constexpr VEXKySetting FilterSelectionMode{"FilterSelectionType", 0};
constexpr VEXKySetting CstDeviationInViewerMode{"CstDeviationInViewer", 1};
constexpr VEXKySetting CstMeanSufaceSolverMode{"CstMeanSurfaceSolverMode", 0};
constexpr VEXKySetting DefaultActivityStatus{"DefaultActivityStatus", 0};
constexpr VEXKySetting DisplayCPAsBezierMode{"DisplayCPAsBezierMode", 0};
constexpr VEXKySetting DisplayFreeBordersMode{"DisplayFreeBordersMode", 0};
constexpr VEXKySetting FastMirrorPlane{"FastMirrorPlane", 2};
constexpr VEXKySetting KeepNurbsMode{"KeepNurbsMode", 0};
constexpr VEXKySetting StretchMode{"StretchViewMode", 0};
constexpr VEXKySetting NoMaterialWarningMode{"NoMaterialWarningMode", 0};
constexpr VEXKySetting PCSInsertRunningCmdInPCS{"PCSInsertRunningCmdInPCS", 0};
constexpr VEXKySetting PCSWarningAtCancel{"PCSWarningAtCancel", 0};
constexpr VEXKySetting MouseCursorType{"QMMouseCursorType", 1u};
// The key is "FullCrossHair", so neither the constant nor the methods show what name the value
// goes under. VEXKyAsFlag makes this an on or off setting even though the methods speak of a type.
constexpr VEXKySetting<int> SelectCrossType{.key = "FullCrossHair", .initial = 0, .form = VEXKyAsFlag};

} // namespace

// The parameter is really a pointer, so the compiler doesn't check the 3: the caller must supply
// room for three components. Answer spreads the one stored colour over the three references. Its
// status is dropped, as in the other colour methods that return void.
void VEXKyGlobalUserSettings::GetMeshUColor(unsigned rgb[3]) { Answer<MeshUColor>(rgb[0], rgb[1], rgb[2]); }
// The inner braces build the Colour that Set takes as one value, so all three components are
// replaced together. To change one of them, read the colour first and pass the other two back.
void VEXKyGlobalUserSettings::SetMeshUColor(const unsigned rgb[3]) { Set<MeshUColor>({rgb[0], rgb[1], rgb[2]}); }
void VEXKyGlobalUserSettings::GetMeshVColor(unsigned rgb[3]) { Answer<MeshVColor>(rgb[0], rgb[1], rgb[2]); }
void VEXKyGlobalUserSettings::SetMeshVColor(const unsigned rgb[3]) { Set<MeshVColor>({rgb[0], rgb[1], rgb[2]}); }
unsigned VEXKyGlobalUserSettings::GetMeshULineType() { return Get<MeshULineType>(); }
void VEXKyGlobalUserSettings::SetMeshULineType(unsigned value) { Set<MeshULineType>(value); }
unsigned VEXKyGlobalUserSettings::GetMeshVLineType() { return Get<MeshVLineType>(); }
void VEXKyGlobalUserSettings::SetMeshVLineType(unsigned value) { Set<MeshVLineType>(value); }
unsigned VEXKyGlobalUserSettings::GetMeshUThickness() { return Get<MeshUThickness>(); }
void VEXKyGlobalUserSettings::SetMeshUThickness(unsigned value) { Set<MeshUThickness>(value); }
unsigned VEXKyGlobalUserSettings::GetMeshVThickness() { return Get<MeshVThickness>(); }
void VEXKyGlobalUserSettings::SetMeshVThickness(unsigned value) { Set<MeshVThickness>(value); }
void VEXKyGlobalUserSettings::GetMeshPointColor(unsigned rgb[3]) { Answer<MeshPointColor>(rgb[0], rgb[1], rgb[2]); }
void VEXKyGlobalUserSettings::SetMeshPointColor(const unsigned rgb[3]) {
  Set<MeshPointColor>({rgb[0], rgb[1], rgb[2]});
}
unsigned VEXKyGlobalUserSettings::GetMeshPointType() { return Get<MeshPointType>(); }
void VEXKyGlobalUserSettings::SetMeshPointType(unsigned value) { Set<MeshPointType>(value); }
unsigned VEXKyGlobalUserSettings::GetMeshPointFeedBack() { return Get<MeshPointFeedBack>(); }
void VEXKyGlobalUserSettings::SetMeshPointFeedBack(unsigned value) { Set<MeshPointFeedBack>(value); }

void VEXKyGlobalUserSettings::GetFaceMUColor(unsigned rgb[3]) { Answer<FaceMUColor>(rgb[0], rgb[1], rgb[2]); }
void VEXKyGlobalUserSettings::SetFaceMUColor(const unsigned rgb[3]) { Set<FaceMUColor>({rgb[0], rgb[1], rgb[2]}); }
void VEXKyGlobalUserSettings::GetFaceMVColor(unsigned rgb[3]) { Answer<FaceMVColor>(rgb[0], rgb[1], rgb[2]); }
void VEXKyGlobalUserSettings::SetFaceMVColor(const unsigned rgb[3]) { Set<FaceMVColor>({rgb[0], rgb[1], rgb[2]}); }
unsigned VEXKyGlobalUserSettings::GetFaceMULineType() { return Get<FaceMULineType>(); }
void VEXKyGlobalUserSettings::SetFaceMULineType(unsigned value) { Set<FaceMULineType>(value); }
unsigned VEXKyGlobalUserSettings::GetFaceMVLineType() { return Get<FaceMVLineType>(); }
void VEXKyGlobalUserSettings::SetFaceMVLineType(unsigned value) { Set<FaceMVLineType>(value); }
unsigned VEXKyGlobalUserSettings::GetFaceMUThickness() { return Get<FaceMUThickness>(); }
void VEXKyGlobalUserSettings::SetFaceMUThickness(unsigned value) { Set<FaceMUThickness>(value); }
unsigned VEXKyGlobalUserSettings::GetFaceMVThickness() { return Get<FaceMVThickness>(); }
void VEXKyGlobalUserSettings::SetFaceMVThickness(unsigned value) { Set<FaceMVThickness>(value); }

HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayCPMode(int& value) { return Answer<FurtiveDisplayCPMode>(value); }
// From here on most methods return the status of Answer or Set directly, so a caller can tell
// whether a call went through. The mesh methods above give no such sign.
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayCPMode(int value) { return Set<FurtiveDisplayCPMode>(value); }
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayCPColor(unsigned rgb[3]) {
  return Answer<FurtiveDisplayCPColor>(rgb[0], rgb[1], rgb[2]);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayCPColor(const unsigned rgb[3]) {
  return Set<FurtiveDisplayCPColor>({rgb[0], rgb[1], rgb[2]});
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayCPLnType(unsigned& value) {
  return Answer<FurtiveDisplayCPLnType>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayCPLnType(unsigned value) {
  return Set<FurtiveDisplayCPLnType>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayCPPtType(unsigned& value) {
  return Answer<FurtiveDisplayCPPtType>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayCPPtType(unsigned value) {
  return Set<FurtiveDisplayCPPtType>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesMode(int& value) {
  return Answer<FurtiveDisplayIsoCurvesMode>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesMode(int value) {
  return Set<FurtiveDisplayIsoCurvesMode>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesColor(unsigned rgb[3]) {
  return Answer<FurtiveDisplayIsoCurvesColor>(rgb[0], rgb[1], rgb[2]);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesColor(const unsigned rgb[3]) {
  return Set<FurtiveDisplayIsoCurvesColor>({rgb[0], rgb[1], rgb[2]});
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesLnType(unsigned& value) {
  return Answer<FurtiveDisplayIsoCurvesLnType>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesLnType(unsigned value) {
  return Set<FurtiveDisplayIsoCurvesLnType>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesNbU(int& value) {
  return Answer<FurtiveDisplayIsoCurvesNbU>(value);
}
// Shares the bounds 0 to 100 with the V direction through NumberOfLines. They belong to the
// setting and not to this method, so a change to the range is made there.
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesNbU(int value) {
  return Set<FurtiveDisplayIsoCurvesNbU>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesNbV(int& value) {
  return Answer<FurtiveDisplayIsoCurvesNbV>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesNbV(int value) {
  return Set<FurtiveDisplayIsoCurvesNbV>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesUOrderMode(int& value) {
  return Answer<FurtiveDisplayIsoCurvesUOrderMode>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesUOrderMode(int value) {
  return Set<FurtiveDisplayIsoCurvesUOrderMode>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplayIsoCurvesVOrderMode(int& value) {
  return Answer<FurtiveDisplayIsoCurvesVOrderMode>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplayIsoCurvesVOrderMode(int value) {
  return Set<FurtiveDisplayIsoCurvesVOrderMode>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplaySegmentationMode(int& value) {
  return Answer<FurtiveDisplaySegmentationMode>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplaySegmentationMode(int value) {
  return Set<FurtiveDisplaySegmentationMode>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplaySegmentationColor(unsigned rgb[3]) {
  return Answer<FurtiveDisplaySegmentationColor>(rgb[0], rgb[1], rgb[2]);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplaySegmentationColor(const unsigned rgb[3]) {
  return Set<FurtiveDisplaySegmentationColor>({rgb[0], rgb[1], rgb[2]});
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplaySegmentationLnType(unsigned& value) {
  return Answer<FurtiveDisplaySegmentationLnType>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplaySegmentationLnType(unsigned value) {
  return Set<FurtiveDisplaySegmentationLnType>(value);
}
HRESULT VEXKyGlobalUserSettings::GetFurtiveDisplaySegmentationPtType(unsigned& value) {
  return Answer<FurtiveDisplaySegmentationPtType>(value);
}
HRESULT VEXKyGlobalUserSettings::SetFurtiveDisplaySegmentationPtType(unsigned value) {
  return Set<FurtiveDisplaySegmentationPtType>(value);
}

// The references are input as well as output: each component goes in as the fallback for its own
// key. If only green is stored, as 128, a caller that comes with 10, 20, 30 leaves with 10, 128,
// 30. The variables must therefore hold sensible values before the call. The result is S_OK even
// when nothing was stored.
HRESULT VEXKyGlobalUserSettings::GetActivatedColor(unsigned& red, unsigned& green, unsigned& blue) {
  red = Get<ActivatedRed>(red);
  green = Get<ActivatedGreen>(green);
  blue = Get<ActivatedBlue>(blue);
  return S_OK;
}
// Makes three separate writes, one for each key, where the other colours need one. The status
// returned is that of the last, blue.
HRESULT VEXKyGlobalUserSettings::SetActivatedColor(unsigned red, unsigned green, unsigned blue) {
  Set<ActivatedRed>(red);
  Set<ActivatedGreen>(green);
  return Set<ActivatedBlue>(blue);
}
// Holds its colour under one key, so unlike GetActivatedColor it gets all three components from
// the same source and doesn't pass the caller's values as fallbacks.
HRESULT VEXKyGlobalUserSettings::GetDeactivatedColor(unsigned& red, unsigned& green, unsigned& blue) {
  return Answer<DeactivatedColor>(red, green, blue);
}
HRESULT VEXKyGlobalUserSettings::SetDeactivatedColor(unsigned red, unsigned green, unsigned blue) {
  return Set<DeactivatedColor>({red, green, blue});
}
HRESULT VEXKyGlobalUserSettings::GetMirrorFeedbackColor(unsigned& red, unsigned& green, unsigned& blue) {
  return Answer<MirrorFeedbackColor>(red, green, blue);
}
HRESULT VEXKyGlobalUserSettings::SetMirrorFeedbackColor(unsigned red, unsigned green, unsigned blue) {
  return Set<MirrorFeedbackColor>({red, green, blue});
}
HRESULT VEXKyGlobalUserSettings::GetOutOfToleranceColor(unsigned& red, unsigned& green, unsigned& blue) {
  return Answer<OutOfToleranceColor>(red, green, blue);
}
HRESULT VEXKyGlobalUserSettings::SetOutOfToleranceColor(unsigned red, unsigned green, unsigned blue) {
  return Set<OutOfToleranceColor>({red, green, blue});
}
HRESULT VEXKyGlobalUserSettings::GetWithinToleranceColor(unsigned& red, unsigned& green, unsigned& blue) {
  return Answer<WithinToleranceColor>(red, green, blue);
}
HRESULT VEXKyGlobalUserSettings::SetWithinToleranceColor(unsigned red, unsigned green, unsigned blue) {
  return Set<WithinToleranceColor>({red, green, blue});
}

// Takes an array and returns nothing, in the manner of the mesh colours, whereas the four colour
// pairs just above take single components and return a status.
void VEXKyGlobalUserSettings::GetTranslatorsColor(unsigned rgb[3]) { Answer<TranslatorsColor>(rgb[0], rgb[1], rgb[2]); }
void VEXKyGlobalUserSettings::SetTranslatorsColor(const unsigned rgb[3]) {
  Set<TranslatorsColor>({rgb[0], rgb[1], rgb[2]});
}
HRESULT VEXKyGlobalUserSettings::GetTranslatorArrowType(int& value) { return Answer<TranslatorArrowType>(value); }
// The comma drops the status of Set, so the caller gets S_OK in every case.
// SetTranslatorCenterType does the same.
HRESULT VEXKyGlobalUserSettings::SetTranslatorArrowType(int value) { return Set<TranslatorArrowType>(value), S_OK; }
HRESULT VEXKyGlobalUserSettings::GetTranslatorCenterType(int& value) { return Answer<TranslatorCenterType>(value); }
HRESULT VEXKyGlobalUserSettings::SetTranslatorCenterType(int value) { return Set<TranslatorCenterType>(value), S_OK; }
// Two overloads serve one setting because a reference to unsigned char can't bind to a bool, nor
// the reverse. Both go through the same Answer, so they agree on what counts as on.
HRESULT VEXKyGlobalUserSettings::GetTranslatorMagnetType(unsigned char& on) { return Answer<TranslatorMagnetType>(on); }
HRESULT VEXKyGlobalUserSettings::GetTranslatorMagnetType(bool& on) { return Answer<TranslatorMagnetType>(on); }
HRESULT VEXKyGlobalUserSettings::SetTranslatorMagnetType(unsigned char on) {
  // Just 1 turns the magnet on, in line with OneAlone on the setting: 255 is written as 0. The
  // comparison also means that nothing but 0 or 1 is ever passed to Set.
  return Set<TranslatorMagnetType>(on == 1), S_OK;
}
HRESULT VEXKyGlobalUserSettings::GetCanoDirections3DFeedBack(unsigned char& on) {
  return Answer<CanoDirections3DFeedBack>(on);
}
HRESULT VEXKyGlobalUserSettings::GetCanoDirections3DFeedBack(bool& on) { return Answer<CanoDirections3DFeedBack>(on); }
HRESULT VEXKyGlobalUserSettings::SetCanoDirections3DFeedBack(unsigned char on) {
  // Any nonzero value counts as on here, unlike in SetTranslatorMagnetType: 255 is written as 1.
  // The conversion has to happen before Set, since OneAlone would take a raw 255 for off.
  return Set<CanoDirections3DFeedBack>(on != 0), S_OK;
}
HRESULT VEXKyGlobalUserSettings::GetDumbbellsFeedBack(float& value) { return Answer<DumbbellsFeedBack>(value); }
HRESULT VEXKyGlobalUserSettings::SetDumbbellsFeedBack(float value) { return Set<DumbbellsFeedBack>(value), S_OK; }
HRESULT VEXKyGlobalUserSettings::GetMinimumCornerValue(double& value) { return Answer<MinimumCornerValue>(value); }
HRESULT VEXKyGlobalUserSettings::SetMinimumCornerValue(double value) { return Set<MinimumCornerValue>(value); }

// Answer runs first, whatever IsOpen says, and its own status is replaced by the result of IsOpen.
// On E_FAIL the value may thus have been written already, so a caller that wants to keep its old
// one must save it. The getters for G1, G2 and G3 follow the same rule.
HRESULT VEXKyGlobalUserSettings::GetG0Tolerance(double& value) {
  return Answer<G0Tolerance>(value), IsOpen() ? S_OK : E_FAIL;
}
// Reports the status of Set itself, without the extra look at IsOpen that the getter makes.
HRESULT VEXKyGlobalUserSettings::SetG0Tolerance(double value) { return Set<G0Tolerance>(value); }
HRESULT VEXKyGlobalUserSettings::GetG1Tolerance(double& value) {
  return Answer<G1Tolerance>(value), IsOpen() ? S_OK : E_FAIL;
}
HRESULT VEXKyGlobalUserSettings::SetG1Tolerance(double value) { return Set<G1Tolerance>(value); }
HRESULT VEXKyGlobalUserSettings::GetG2Tolerance(double& value) {
  return Answer<G2Tolerance>(value), IsOpen() ? S_OK : E_FAIL;
}
HRESULT VEXKyGlobalUserSettings::SetG2Tolerance(double value) { return Set<G2Tolerance>(value); }
HRESULT VEXKyGlobalUserSettings::GetG3Tolerance(double& value) {
  return Answer<G3Tolerance>(value), IsOpen() ? S_OK : E_FAIL;
}
HRESULT VEXKyGlobalUserSettings::SetG3Tolerance(double value) { return Set<G3Tolerance>(value); }
HRESULT VEXKyGlobalUserSettings::GetAutoTargetSelectionTolerance(double& value) {
  // Assignment binds tighter than the comma, so value is assigned first and S_OK is the result.
  // The caller's value is the fallback and is kept when nothing is stored, so it must be
  // initialised before the call.
  return value = Get<AutoTargetTolerance>(value), S_OK;
}
HRESULT VEXKyGlobalUserSettings::SetAutoTargetSelectionTolerance(double value) {
  return Set<AutoTargetTolerance>(value);
}
HRESULT VEXKyGlobalUserSettings::Get3DCurveBorderCPMode(int& value) { return Answer<CurveBorderCPMode>(value); }
HRESULT VEXKyGlobalUserSettings::Set3DCurveBorderCPMode(int value) { return Set<CurveBorderCPMode>(value); }
HRESULT VEXKyGlobalUserSettings::Get3DTagsTransparentBackgroundMode(int& value) {
  return Answer<TagsTransparentBackgroundMode>(value);
}
HRESULT VEXKyGlobalUserSettings::Set3DTagsTransparentBackgroundMode(int value) {
  return Set<TagsTransparentBackgroundMode>(value);
}
HRESULT VEXKyGlobalUserSettings::GetBezierManipulationMode(int& value) { return Answer<BezierManipulationMode>(value); }
HRESULT VEXKyGlobalUserSettings::SetBezierManipulationMode(int value) { return Set<BezierManipulationMode>(value); }
HRESULT VEXKyGlobalUserSettings::GetCPDelayLawApplicationMode(int& value) {
  return Answer<CPDelayLawApplicationMode>(value);
}
HRESULT VEXKyGlobalUserSettings::SetCPDelayLawApplicationMode(int value) {
  return Set<CPDelayLawApplicationMode>(value);
}
HRESULT VEXKyGlobalUserSettings::GetCPKeepInputElementSelectionMode(int& value) {
  return Answer<CPKeepInputElementSelectionMode>(value);
}
HRESULT VEXKyGlobalUserSettings::SetCPKeepInputElementSelectionMode(int value) {
  return Set<CPKeepInputElementSelectionMode>(value);
}
HRESULT VEXKyGlobalUserSettings::GetCptSelectionMode(int& value) { return Answer<CptSelectionMode>(value); }
HRESULT VEXKyGlobalUserSettings::SetCptSelectionMode(int value) {
  // The status tells whether the settings are open, not what Set returned. The comma makes IsOpen
  // run after the write. SetFilterSelectionMode works alike, while both getters pass on the status
  // of Answer.
  return Set<CptSelectionMode>(value), IsOpen() ? S_OK : E_FAIL;
}
HRESULT VEXKyGlobalUserSettings::GetFilterSelectionMode(int& value) { return Answer<FilterSelectionMode>(value); }
HRESULT VEXKyGlobalUserSettings::SetFilterSelectionMode(int value) {
  return Set<FilterSelectionMode>(value), IsOpen() ? S_OK : E_FAIL;
}
HRESULT VEXKyGlobalUserSettings::GetCstDeviationInViewerMode(int& value) {
  return Answer<CstDeviationInViewerMode>(value);
}
HRESULT VEXKyGlobalUserSettings::SetCstDeviationInViewerMode(int value) {
  // Gives S_OK whatever Set returns, so a caller that must be sure of the change has to read the
  // value back.
  return Set<CstDeviationInViewerMode>(value), S_OK;
}
HRESULT VEXKyGlobalUserSettings::GetCstMeanSufaceSolverMode(int& value) {
  return Answer<CstMeanSufaceSolverMode>(value);
}
HRESULT VEXKyGlobalUserSettings::SetCstMeanSufaceSolverMode(int value) {
  return Set<CstMeanSufaceSolverMode>(value), S_OK;
}
HRESULT VEXKyGlobalUserSettings::GetDefaultActivityStatus(int& value) { return Answer<DefaultActivityStatus>(value); }
HRESULT VEXKyGlobalUserSettings::SetDefaultActivityStatus(int value) { return Set<DefaultActivityStatus>(value); }
HRESULT VEXKyGlobalUserSettings::GetDisplayCPAsBezierMode(int& value) { return Answer<DisplayCPAsBezierMode>(value); }
HRESULT VEXKyGlobalUserSettings::SetDisplayCPAsBezierMode(int value) { return Set<DisplayCPAsBezierMode>(value); }
HRESULT VEXKyGlobalUserSettings::GetDisplayFreeBordersMode(int& value) { return Answer<DisplayFreeBordersMode>(value); }
HRESULT VEXKyGlobalUserSettings::SetDisplayFreeBordersMode(int value) { return Set<DisplayFreeBordersMode>(value); }
HRESULT VEXKyGlobalUserSettings::GetFastMirrorPlane(int& value) { return Answer<FastMirrorPlane>(value); }
HRESULT VEXKyGlobalUserSettings::SetFastMirrorPlane(int value) { return Set<FastMirrorPlane>(value); }
HRESULT VEXKyGlobalUserSettings::GetKeepNurbsMode(int& value) { return Answer<KeepNurbsMode>(value); }
HRESULT VEXKyGlobalUserSettings::SetKeepNurbsMode(int value) { return Set<KeepNurbsMode>(value); }
HRESULT VEXKyGlobalUserSettings::GetStretchMode(int& value) { return Answer<StretchMode>(value); }
HRESULT VEXKyGlobalUserSettings::SetStretchMode(int value) { return Set<StretchMode>(value); }
HRESULT VEXKyGlobalUserSettings::GetNoMaterialWarningMode(int& value) { return Answer<NoMaterialWarningMode>(value); }
// One of the setters with a fixed S_OK, like the two PCS ones below; the setters just above return
// the status of Set.
HRESULT VEXKyGlobalUserSettings::SetNoMaterialWarningMode(int value) { return Set<NoMaterialWarningMode>(value), S_OK; }
HRESULT VEXKyGlobalUserSettings::GetPCSInsertRunningCmdInPCS(int& value) {
  return Answer<PCSInsertRunningCmdInPCS>(value);
}
HRESULT VEXKyGlobalUserSettings::SetPCSInsertRunningCmdInPCS(int value) {
  return Set<PCSInsertRunningCmdInPCS>(value), S_OK;
}
HRESULT VEXKyGlobalUserSettings::GetPCSWarningAtCancel(int& value) { return Answer<PCSWarningAtCancel>(value); }
HRESULT VEXKyGlobalUserSettings::SetPCSWarningAtCancel(int value) { return Set<PCSWarningAtCancel>(value), S_OK; }
unsigned VEXKyGlobalUserSettings::GetMouseCursorType() { return Get<MouseCursorType>(); }
void VEXKyGlobalUserSettings::SetMouseCursorType(unsigned value) { Set<MouseCursorType>(value); }
// Returns the value directly and without a status, as GetMouseCursorType does. VEXKyAsFlag is the
// form of this setting, so it is to be read as on or off.
int VEXKyGlobalUserSettings::GetSelectCrossType() { return Get<SelectCrossType>(); }
// The second parameter is unnamed and ignored. It sits where the announcing settings take their
// now, but this setting has no event, so callers get the same result whatever they pass.
void VEXKyGlobalUserSettings::SetSelectCrossType(int value, int) { Set<SelectCrossType>(value); }
