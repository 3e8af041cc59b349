/*
 * Gives typed access to the user's workbench settings, which live in one store shared by all
 * instances. The private templates take the description of a setting as their argument: Get reads
 * the stored value over the default, Set writes it, and the form of Set with `now` hands the
 * change to Raise. From there it goes to listeners through Announce, or into the open batch
 * through SetModifEvt until FlushEvt announces it. Open has to come before the first access to the
 * store, and IsOpen has to be checked even after that.
 */
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "VEXKySetting.h"
#include "VEXKySettingCBManager.h"
#include "VEXSysSettingRepository.h"

/// The user's settings of the workbench. One object serves the process; readers get the default of what is not stored.
///
/// A setter with `now` tells at once who listens to its event, or else leaves that to the open batch: FlushEvt then
/// announces a single change by its own event, several by MultiModification.
class VEXKyGlobalUserSettings : public VEXClass<VEXKyGlobalUserSettings, VEXKySettingCBManager, VEXCallbackManager> {
public:
  // Also puts the static mode of keeping originals back to 0, for all instances, and subscribes to
  // the host when there is one. It doesn't open the store.
  VEXKyGlobalUserSettings();
  VEXKyGlobalUserSettings(const VEXKyGlobalUserSettings&);
  VEXKyGlobalUserSettings& operator=(const VEXKyGlobalUserSettings&);
  ~VEXKyGlobalUserSettings() override;
  // Answers null, so no object can be had this way; GetKyVorlineGlobalUserSettings is what creates
  // the shared one.
  static VEXBaseUnknown* CreateItself() { return nullptr; }

  static VEXKyGlobalUserSettings* GetKyVorlineGlobalUserSettings(); // no reference added
  /// Opens the store. Mode 0 reads it, 1 puts the mode of keeping originals back, 2 returns to the administrator's
  /// values.
  void InitializeGlobalUserSettingRepository(int mode);

  virtual void Commit(); // holds for the session: Rollback leads back to it
  virtual void Rollback();
  virtual void Reset(const VEXString* keys, int count, int = 0); // to the administrator's values; no keys: all of them
  void Save();                                                   // beyond the session

  // Batches
  void InitEvt();
  // Closes the batch. Until the next InitEvt, a change made with `now` 0 is not collected, and a
  // second FlushEvt announces nothing.
  void FlushEvt();
  // Meant to be read by a listener while FlushEvt announces. Changes raised with `now` set don't
  // show up here. The bits are unsigned, so the wider answer is never negative.
  std::int64_t GetMultiModifEvt() const { return _accumulated; } // the bits of what has changed in the batch

  // Administrator locks: the answer is the host's lock character, 'V' without one.
  int GetLockGeometry();
  int GetLockMaxOrder();
  int GetLockSingleSegment();
  int GetLockToleranceCont();
  int GetLockToleranceDev();
  int GetLockToleranceImpose();
  int SetLockGeometry(int on);
  int SetLockMaxOrder(int on);
  int SetLockSingleSegment(int on);
  int SetLockToleranceCont(int on);
  int SetLockToleranceDev(int on);
  // The counterpart of GetLockToleranceImpose; its name doesn't follow the pattern of the other
  // lock setters, so a search for "SetLock" misses it.
  int VEXKySetGlobalUserSettinLockToleranceImpose(int on);

  // Whether operations keep the elements they use: shared with the host's shape design.
  int GetKeepOriginal(); // -1 without shape design
  void SetKeepOriginal(int mode, int now);
  // Answers S_OK even without a host. Callers have to look at `mode`, which is then -1, and not at
  // the result.
  HRESULT GetKeepMode(int& mode);
  HRESULT SetKeepMode(int mode, int now);
  int PHVKeepModeBackUp(unsigned char store); // 1: keeps the host's mode; else answers the kept one

  // Settings that announce their changes
  unsigned GetDashboardStyle();
  void SetDashboardStyle(unsigned value, int now);
  int GetNewOpenBody();
  void SetNewOpenBody(int value, int now);
  int GetTemporyAnalysis();
  void SetTemporyAnalysis(int value, int now);
  HRESULT GetAutoDetectSnapMode(int& value);
  HRESULT SetAutoDetectSnapMode(int value, int now);
  int GetControlPointShowMode();
  void SetControlPointShowMode(int value, int now);
  int GetContinuityShowMode();
  void SetContinuityShowMode(int value, int now);
  int GetTensionShowMode();
  void SetTensionShowMode(int value, int now);
  int GetCouplingPointShowMode();
  void SetCouplingPointShowMode(int value, int now);
  int GetOrderShowMode();
  void SetOrderShowMode(int value, int now);
  int GetCurvatureShowMode();
  void SetCurvatureShowMode(int value, int now);
  int GetAttenuateSpeed();
  void SetAttenuateSpeed(int value, int now);
  float GetAttenuateCoefficient();
  void SetAttenuateCoefficient(float value, int now);
  int GetAutoDetectCoordShowMode();
  void SetAutoDetectCoordShowMode(int value, int now);
  int GetAutoDetectSearchDressingMode();
  void SetAutoDetectSearchDressingMode(int value, int now);
  int GetDigitsNumber();
  void SetDigitsNumber(int value, int now);
  unsigned GetFreezeSnap();
  void SetFreezeSnap(unsigned value, int now);
  int GetManipLaunchSnapMode();
  void SetManipLaunchSnapMode(int value, int now);
  int GetManipMoveMode();
  void SetManipMoveMode(int value, int now);
  float GetManipStepValue();
  void SetManipStepValue(float value, int now);
  float GetRotationStep();
  void SetRotationStep(float value, int now);
  int GetMaxOrderValue();
  void SetMaxOrderValue(int value, int now);
  int GetSingleSegmentMode();
  void SetSingleSegmentMode(int value, int now);
  float GetToleranceContValue();
  void SetToleranceContValue(float value, int now);
  float GetToleranceDevValue();
  void SetToleranceDevValue(float value, int now);
  int GetToleranceImposeMode();
  void SetToleranceImposeMode(int value, int now);
  int GetUpdateOnMouseRelease();
  void SetUpdateOnMouseRelease(int value, int now);

  // The same for other libraries
  HRESULT GetDashboardComposition(unsigned& value);
  HRESULT SetDashboardComposition(unsigned value, int now);
  HRESULT GetInNewBodyMode(int& value);
  HRESULT SetInNewBodyMode(int value, int now);
  HRESULT GetTempAnalysisMode(int& value);
  HRESULT SetTempAnalysisMode(int value, int now);
  HRESULT GetControlPointShowStatus(int& value);
  HRESULT SetControlPointShowStatus(int value, int now);
  HRESULT GetContinuityShowStatus(int& value);
  HRESULT SetContinuityShowStatus(int value, int now);
  HRESULT GetTensionShowStatus(int& value);
  HRESULT SetTensionShowStatus(int value, int now);
  HRESULT GetCouplingPointShowStatus(int& value);
  HRESULT SetCouplingPointShowStatus(int value, int now);
  HRESULT GetOrderShowStatus(int& value);
  HRESULT SetOrderShowStatus(int value, int now);
  HRESULT GetAttenuateFactor(int& value);
  HRESULT SetAttenuateFactor(int value, int now);

  // Control-point mesh
  void GetMeshUColor(unsigned rgb[3]);
  // The 3 is only a hint to the reader: an array parameter is a plain pointer, so the compiler
  // accepts a shorter array without complaint.
  void SetMeshUColor(const unsigned rgb[3]);
  void GetMeshVColor(unsigned rgb[3]);
  void SetMeshVColor(const unsigned rgb[3]);
  unsigned GetMeshULineType();
  void SetMeshULineType(unsigned value);
  unsigned GetMeshVLineType();
  void SetMeshVLineType(unsigned value);
  unsigned GetMeshUThickness();
  void SetMeshUThickness(unsigned value);
  unsigned GetMeshVThickness();
  void SetMeshVThickness(unsigned value);
  void GetMeshPointColor(unsigned rgb[3]);
  void SetMeshPointColor(const unsigned rgb[3]);
  unsigned GetMeshPointType();
  void SetMeshPointType(unsigned value);
  unsigned GetMeshPointFeedBack();
  void SetMeshPointFeedBack(unsigned value);

  // Face mesh
  void GetFaceMUColor(unsigned rgb[3]);
  void SetFaceMUColor(const unsigned rgb[3]);
  void GetFaceMVColor(unsigned rgb[3]);
  void SetFaceMVColor(const unsigned rgb[3]);
  unsigned GetFaceMULineType();
  void SetFaceMULineType(unsigned value);
  unsigned GetFaceMVLineType();
  void SetFaceMVLineType(unsigned value);
  unsigned GetFaceMUThickness();
  void SetFaceMUThickness(unsigned value);
  unsigned GetFaceMVThickness();
  void SetFaceMVThickness(unsigned value);

  // Passing displays of control points, isoparametric curves and segmentation
  HRESULT GetFurtiveDisplayCPMode(int& value);
  HRESULT SetFurtiveDisplayCPMode(int value);
  HRESULT GetFurtiveDisplayCPColor(unsigned rgb[3]);
  HRESULT SetFurtiveDisplayCPColor(const unsigned rgb[3]);
  HRESULT GetFurtiveDisplayCPLnType(unsigned& value);
  HRESULT SetFurtiveDisplayCPLnType(unsigned value);
  HRESULT GetFurtiveDisplayCPPtType(unsigned& value);
  HRESULT SetFurtiveDisplayCPPtType(unsigned value);
  HRESULT GetFurtiveDisplayIsoCurvesMode(int& value);
  HRESULT SetFurtiveDisplayIsoCurvesMode(int value);
  HRESULT GetFurtiveDisplayIsoCurvesColor(unsigned rgb[3]);
  HRESULT SetFurtiveDisplayIsoCurvesColor(const unsigned rgb[3]);
  HRESULT GetFurtiveDisplayIsoCurvesLnType(unsigned& value);
  HRESULT SetFurtiveDisplayIsoCurvesLnType(unsigned value);
  HRESULT GetFurtiveDisplayIsoCurvesNbU(int& value);
  HRESULT SetFurtiveDisplayIsoCurvesNbU(int value);
  HRESULT GetFurtiveDisplayIsoCurvesNbV(int& value);
  HRESULT SetFurtiveDisplayIsoCurvesNbV(int value);
  HRESULT GetFurtiveDisplayIsoCurvesUOrderMode(int& value);
  HRESULT SetFurtiveDisplayIsoCurvesUOrderMode(int value);
  HRESULT GetFurtiveDisplayIsoCurvesVOrderMode(int& value);
  HRESULT SetFurtiveDisplayIsoCurvesVOrderMode(int value);
  HRESULT GetFurtiveDisplaySegmentationMode(int& value);
  HRESULT SetFurtiveDisplaySegmentationMode(int value);
  HRESULT GetFurtiveDisplaySegmentationColor(unsigned rgb[3]);
  HRESULT SetFurtiveDisplaySegmentationColor(const unsigned rgb[3]);
  HRESULT GetFurtiveDisplaySegmentationLnType(unsigned& value);
  HRESULT SetFurtiveDisplaySegmentationLnType(unsigned value);
  HRESULT GetFurtiveDisplaySegmentationPtType(unsigned& value);
  HRESULT SetFurtiveDisplaySegmentationPtType(unsigned value);

  // Feedback colours and the point translator
  HRESULT GetActivatedColor(unsigned& red, unsigned& green, unsigned& blue); // what is not stored stays
  HRESULT SetActivatedColor(unsigned red, unsigned green, unsigned blue);
  HRESULT GetDeactivatedColor(unsigned& red, unsigned& green, unsigned& blue);
  HRESULT SetDeactivatedColor(unsigned red, unsigned green, unsigned blue);
  HRESULT GetMirrorFeedbackColor(unsigned& red, unsigned& green, unsigned& blue);
  HRESULT SetMirrorFeedbackColor(unsigned red, unsigned green, unsigned blue);
  HRESULT GetOutOfToleranceColor(unsigned& red, unsigned& green, unsigned& blue);
  HRESULT SetOutOfToleranceColor(unsigned red, unsigned green, unsigned blue);
  HRESULT GetWithinToleranceColor(unsigned& red, unsigned& green, unsigned& blue);
  HRESULT SetWithinToleranceColor(unsigned red, unsigned green, unsigned blue);
  void GetTranslatorsColor(unsigned rgb[3]);
  void SetTranslatorsColor(const unsigned rgb[3]);
  HRESULT GetTranslatorArrowType(int& value);
  HRESULT SetTranslatorArrowType(int value);
  HRESULT GetTranslatorCenterType(int& value);
  HRESULT SetTranslatorCenterType(int value);
  HRESULT GetTranslatorMagnetType(unsigned char& on);
  // Needed beside the overload above, because a reference to unsigned char can't bind to a bool
  // variable.
  HRESULT GetTranslatorMagnetType(bool& on);
  HRESULT SetTranslatorMagnetType(unsigned char on); // only 1 is on
  HRESULT GetCanoDirections3DFeedBack(unsigned char& on);
  HRESULT GetCanoDirections3DFeedBack(bool& on);
  HRESULT SetCanoDirections3DFeedBack(unsigned char on);
  HRESULT GetDumbbellsFeedBack(float& value);
  HRESULT SetDumbbellsFeedBack(float value);
  HRESULT GetMinimumCornerValue(double& value);
  HRESULT SetMinimumCornerValue(double value);

  // Tolerances and modes
  HRESULT GetG0Tolerance(double& value);
  HRESULT SetG0Tolerance(double value);
  HRESULT GetG1Tolerance(double& value);
  HRESULT SetG1Tolerance(double value);
  HRESULT GetG2Tolerance(double& value);
  HRESULT SetG2Tolerance(double value);
  HRESULT GetG3Tolerance(double& value);
  HRESULT SetG3Tolerance(double value);
  HRESULT GetAutoTargetSelectionTolerance(double& value); // what is not stored stays
  HRESULT SetAutoTargetSelectionTolerance(double value);
  HRESULT Get3DCurveBorderCPMode(int& value);
  HRESULT Set3DCurveBorderCPMode(int value);
  HRESULT Get3DTagsTransparentBackgroundMode(int& value);
  HRESULT Set3DTagsTransparentBackgroundMode(int value);
  HRESULT GetBezierManipulationMode(int& value);
  HRESULT SetBezierManipulationMode(int value);
  HRESULT GetCPDelayLawApplicationMode(int& value);
  HRESULT SetCPDelayLawApplicationMode(int value);
  HRESULT GetCPKeepInputElementSelectionMode(int& value);
  HRESULT SetCPKeepInputElementSelectionMode(int value);
  HRESULT GetCptSelectionMode(int& value);
  HRESULT SetCptSelectionMode(int value);
  HRESULT GetFilterSelectionMode(int& value);
  HRESULT SetFilterSelectionMode(int value);
  HRESULT GetCstDeviationInViewerMode(int& value);
  HRESULT SetCstDeviationInViewerMode(int value);
  HRESULT GetCstMeanSufaceSolverMode(int& value);
  HRESULT SetCstMeanSufaceSolverMode(int value);
  HRESULT GetDefaultActivityStatus(int& value);
  HRESULT SetDefaultActivityStatus(int value);
  HRESULT GetDisplayCPAsBezierMode(int& value);
  HRESULT SetDisplayCPAsBezierMode(int value);
  HRESULT GetDisplayFreeBordersMode(int& value);
  HRESULT SetDisplayFreeBordersMode(int value);
  HRESULT GetFastMirrorPlane(int& value);
  HRESULT SetFastMirrorPlane(int value);
  HRESULT GetKeepNurbsMode(int& value);
  HRESULT SetKeepNurbsMode(int value);
  HRESULT GetStretchMode(int& value);
  HRESULT SetStretchMode(int value);
  HRESULT GetNoMaterialWarningMode(int& value);
  HRESULT SetNoMaterialWarningMode(int value);
  HRESULT GetPCSInsertRunningCmdInPCS(int& value);
  HRESULT SetPCSInsertRunningCmdInPCS(int value);
  HRESULT GetPCSWarningAtCancel(int& value);
  HRESULT SetPCSWarningAtCancel(int value);
  unsigned GetMouseCursorType();
  void SetMouseCursorType(unsigned value);
  int GetSelectCrossType();
  void SetSelectCrossType(int value, int);

  // Events of its own
  static const char* AttenuateCoefModification();
  static const char* AutoDetectControlPointSnapModification();
  static const char* AutoDetectCoordShowModification();
  static const char* AutoDetectEdgeSnapModification();
  static const char* AutoDetectSearchDressingModification();
  static const char* AutoDetectSegmentSnapModification();
  static const char* CurvatureShowModification();
  static const char* DigitsNumberModification();
  static const char* FreezeSnapModification();
  static const char* ManipLaunchSnapModification();
  static const char* ManipMoveModeModification();
  static const char* ManipStepModification();
  static const char* MaxOrderModification();
  static const char* RotationStepModification();
  static const char* SingleSegmentModification();
  static const char* TolerConstraintModification();
  static const char* ToleranceDeviationModification();
  static const char* ToleranceImposeModification();
  static const char* UpdateOnMouseReleaseModification();

  // Announcements at once
  void AttenuateCoefModify();
  void AutoDetectControlPointSnapModify();
  void AutoDetectCoordShowModify();
  void AutoDetectEdgeSnapModify();
  void AutoDetectSearchDressingModify();
  void AutoDetectSegmentSnapModify();
  void CurvatureShowModify();
  void DigitsNumberModify();
  void FreezeSnapModify();
  void ManipSnapModeModify();
  void ManipMoveModeModify();
  void ManipStepModify();
  void MaxOrderModify();
  void RotationStepModify();
  void SingleSegmentModify();
  void TolerConstraintModify();
  void ToleranceDeviationModify();
  void ToleranceImposeModify();
  void UpdateOnMouseReleaseModify();
  // From here on the events are not among those declared above; that of KeepOriginal, for one,
  // comes from VEXKySettingCBManager.
  void AttenuateSpeedModify();
  void AutoDetectCornerSnapModify();
  void ContinuityShowModify();
  void ControlPointShowModify();
  void CouplingPointShowModify();
  void DashboardStyleModify();
  // Also serves a change that begins in the host, where no setter of this class has run:
  // FollowHostKeepMode calls it.
  void KeepOriginalModify();
  void NewOpenBodyModify();
  void OrderShowModify();
  void TemporyAnalysisModify();
  void TensionShowModify();

  // What all settings objects share
  static int _KyGlobalUserSettingfirst; // the first use is still to come
  // The mode that Commit stores. GetKeepOriginal doesn't answer it but asks the host, so the two
  // can differ when the host changes its mode by itself.
  static int _KyKeepNoKeepMode;
  // Null until OpenRepository has run, and still null if that got no repository. Check IsOpen
  // before using it.
  static VEXSysSettingRepository* _VorlineGlobalUserSettingRepository;
  static VEXKyGlobalUserSettings* _MgReposiInstance;
  // The host's mode as last kept by PHVKeepModeBackUp(1); 0 until then.
  static int _KyKeepModePHV;

protected:
  // Runs more than once, despite its name for the first use: Reset and mode 1 call it again. It
  // must stay harmless when the store is closed, since the constructor may call it that early.
  void KyGlobalUserSettingsRepositoryInit(); // the first use
  // Marks the bits of a whole reset in _accumulated. Virtual, so a derived class can decide which
  // bits those are.
  virtual void SetMultiEvents();
  // Takes its bit from _changed, which Raise sets just before. Does nothing while no batch is
  // open.
  void SetModifEvt(const char* event); // into the open batch
  // Takes event and bit from the same description, so that the two can't be mismatched by a
  // caller.
  template <class T> void Raise(const VEXKySetting<T>& changed, int now) { Raise(changed.event(), changed.bit, now); }
  void Raise(const char* event, unsigned bit, int now);
  // Goes past the batch: neither _pending nor _accumulated changes, so a change announced here is
  // not announced again by FlushEvt.
  void Announce(const char* event) { DispatchCallbacks(event, nullptr, this); }
  // Costs one test once the store has been opened. The flag drops even when no repository was
  // found, so later calls don't try again and the accessors go on with defaults.
  void Open() { // before any access
    if (_KyGlobalUserSettingfirst)
      OpenFirst();
  }
  void OpenFirst();
  static void OpenRepository();
  static bool IsOpen() { return _VorlineGlobalUserSettingRepository; }

  // _changed holds the bit of the latest change, _accumulated the union of those in the batch.
  // They are separate because a change announced at once must not alter what the batch has
  // collected.
  unsigned _accumulated = 0, _changed = 0;

private:
  using Colour = std::array<unsigned, 3>;
  // The suffix makes the default unsigned, like the value that GetDashboardStyle answers. The bit
  // 0x1000000 must differ from that of other settings, such as 0x2000 of KeepOriginal, or a
  // listener couldn't tell them apart in a batch.
  static constexpr VEXKySetting DashboardStyle{"DashboardStyle", 0xC0Cu, VEXKySharedEvent<DashboardStyleModification>,
                                               0x1000000};

  // Shows a single value as a row of one number, so that Get and Set need no separate code for
  // colours. The span points into the variable passed and must not outlive it.
  template <class T> static std::span<T> NumbersOf(T& value) { return {&value, 1}; }
  // Chosen over the template for a colour, since a plain function wins an equal match. The store
  // thus gets three numbers, not one array object.
  static std::span<unsigned> NumbersOf(Colour& colour) { return colour; }
  // Gives the declared type of the member. The constness of the constexpr setting is not part of
  // it, so Get can write into its parameter.
  template <const auto& setting> using TypeOf = decltype(setting.initial);

  // Works on its own copy: it starts as the default, the store overwrites it if it has the key,
  // and `form` gets the result. With nothing stored, DashboardStyle starts and stays at 0xC0C
  // before `form`. A caller may pass another starting value, which is how a getter can leave its
  // variables as they were.
  template <const auto& setting> auto Get(TypeOf<setting> value = setting.initial) { // the one of what is not stored
    Open();
    if (const std::span numbers = NumbersOf(value); IsOpen())
      _VorlineGlobalUserSettingRepository->ReadAttr(setting.key, numbers.data(), static_cast<int>(numbers.size()));
    // Runs on the default too, not just on a stored value, so it has to cope with both.
    return setting.form(value);
  }
  // Lets one stored type serve getters with other types, such as int and bool. The answer is S_OK
  // even when the store is closed, as Get then gives the default.
  template <const auto& setting, class T> HRESULT Answer(T& value) {
    value = static_cast<T>(Get<setting>());
    return S_OK;
  }
  // Reads the colour once and then splits it, so the three parts come from the same read.
  template <const auto& setting> HRESULT Answer(unsigned& red, unsigned& green, unsigned& blue) {
    const Colour colour = Get<setting>();
    red = colour[0], green = colour[1], blue = colour[2];
    return S_OK;
  }
  // Tests IsOpen first, since the pointer is null without a store. Nobody is told of the change;
  // that takes the form with `now`. The value is this function's own copy, which NumbersOf can
  // view without touching the caller's.
  template <const auto& setting> HRESULT Set(TypeOf<setting> value) { // E_FAIL when it was not written
    Open();
    const std::span numbers = NumbersOf(value);
    return IsOpen() && _VorlineGlobalUserSettingRepository->WriteAttr(setting.key, numbers.data(),
                                                                      static_cast<int>(numbers.size())) != -1
               ? S_OK
               : E_FAIL;
  }
  // Writes before it raises, so that a listener told at once already reads the new value. The
  // result of the write is not passed on: the answer is S_OK either way, and the event is raised
  // either way.
  template <const auto& setting> HRESULT Set(TypeOf<setting> value, int now) {
    Set<setting>(value);
    Raise(setting, now);
    return S_OK;
  }
  static void ReadKeepMode();
  int GetLock(const char* key);
  int SetLock(const char* key, int on);
  // Changes only the static copy: the store gets it with the next Commit, and Rollback before that
  // drops it. Telling listeners is left to the caller.
  void SetPrivateKeepMode(int mode) { _KyKeepNoKeepMode = mode; }
  void FollowHostKeepMode(const char*, void*, VEXNotification*, void*, int);

  // The batch starts open, so changes made before the first InitEvt are collected as well.
  // _wasReset keeps InitEvt from discarding a reset that an open batch has yet to announce;
  // FlushEvt clears it. _isTellingHost is set only during the call to the host in SetKeepOriginal.
  bool _wasReset = false, _batchIsOpen = true, _isTellingHost = false;
  // Null while the batch has no change, then the event of the first one, then MultiModification.
  // Only the pointer is kept, so an event name has to outlive the batch.
  const char* _pending = nullptr;
  // 0 means not subscribed. The destructor uses it to remove the callback, which would otherwise
  // still point to a destroyed object.
  int _keepModeSubscription = 0;
};
// Makes a new object with each call and keeps no record of it.
VEXBaseUnknown* CreateTIEVEXIKyVorlineSettingsVEXKyGlobalUserSettings(VEXBaseUnknown*);
