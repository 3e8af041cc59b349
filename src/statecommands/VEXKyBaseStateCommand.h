#pragma once

#include <memory>
#include <optional>
#include <unordered_set>

#include "VEXBody.h"
#include "VEXHDKJournal.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIKyDynAnalysisFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXKyControlPointsDisplayManager.h"
#include "VEXKyErrorManager.h"
#include "VEXKyKeptOriginals.h"
#include "VEXKyTemporaryAnalyses.h"
#include "VEXPHKUIStackStateCommand.h"
#include "VEXTemporary.h"

class VEXIEdit;
class VEXKyApproxManager;
class VEXKyCommandOptions;
class VEXKyContextManager;
class VEXKyCrossHair;
class VEXKyDashboardBackUp;
class VEXKyFeatureEditionAgent;
class VEXKyGlobalUserSettings;
class VEXPathElementAgent;
class VEXSettingRepository;
class VEXTopData;

/// Base of the workbench's commands. Each has options of its own, converts the elements it is given into splines that
/// it can edit, leaves originals alone where people want that, and ends by OK, Cancel, the window's close and Escape.
///
/// Who derives from it
/// - sets flags, edit mode and panel before Init, which makes the agents;
/// - is the father of the panel, or no agent hears its buttons;
/// - builds states first, then calls this BuildGraph, which adds to all of them what they have in common;
/// - sets the dashboard's style in Activate, because Desactivate empties it, also for each conversion;
/// - hides its handles in Desactivate: under another command they stay live;
/// - calls SaveSettings in OkModification for its options to return at its next start.
class VEXKyBaseStateCommand : public VEXClass<VEXKyBaseStateCommand, VEXPHKUIStackStateCommand> {
public:
  /// Bits of _agentFlags.
  enum AgentFlag : unsigned {
    WithEditFeatureAgent = 1,
    WithApproximation = 2,
    WithOKAndCancel = 4,
    UndoesAtCancel = 8, // all that the command has done
    KeepsOriginals = 16,
    Isolates = 64 // edited elements share nothing with others
  };
  /// Bits of the second number of RunObjectsConversion.
  enum ConversionFlag { In3D = 2, WithCurvesOnFaces = 4, Unasked = 8 };

  VEXKyBaseStateCommand(const VEXString& name, std::uint64_t behaviour, VEXCommandMode,
                        VEXPHKUIStateCmdInfo* = nullptr);
  VEXKyBaseStateCommand(const VEXKyBaseStateCommand&) = delete; // both would end the same things
  VEXKyBaseStateCommand& operator=(const VEXKyBaseStateCommand&) = delete;
  ~VEXKyBaseStateCommand() override;

  VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;
  void RequestDelayedDestruction() override; // a running one ends in order, and for good
  void BuildGraph() override;
  VEXDlgDialog* GiveMyPanel() override { return _panel; }
  const char* GiveMyClassName() override;
  const char* GiveMyClassIconName() override;

  virtual void OkModification() {} // on the way out
  virtual void CancelModification() {}

protected:
  /// At OK: where originals are no longer to be kept, they take over what became of their copies.
  virtual void KeepOriginal();
  /// Writes a body into the edited feature; a new feature of the workbench enters the part.
  virtual void UpdateFeature(unsigned char emptySelection, const VEXBody_var&);
  /// With the journal of the feature's report, if that tells of all cells. Else their references begin anew.
  void StoreBody(const VEXISpecObject_var&, const VEXBody_var&);

  // Conversion of what is selected
  /// Excluded elements stay as they are; null: none are. The mode is kept for derived commands.
  virtual unsigned char RunObjectsConversion(VEXListValVEXISpecObject_var* excluded, int mode, int flags);
  virtual void StartOfConversion() {}   // before its panel opens
  virtual void RetrieveSubElements() {} // before a feature gets another body, or a body becomes a feature
  virtual void EndOfConversion();

public:
  virtual void HandleError();                           // forgets what the journal tells so far
  virtual HRESULT CleanTemporaryAnalysis();             // removes those that people have made for this command alone
  virtual int GetResponceFromCPWarning() { return -1; } // -1: new elements are asked about, else only told of
  unsigned char GetConversionState() const { return _conversionState; } // 1: under way

protected:
  void Init(); // makes the agents
  HRESULT GetOKAgent(VEXDialogAgent*&) const;
  HRESULT GetCancelAgent(VEXDialogAgent*&) const;
  HRESULT GetEditFeatureAgent(VEXKyFeatureEditionAgent*&) const;

  void SaveSettings();
  VEXTopData* GetTopData(); // of its own, made at the first call
  unsigned char IsJustConstructed() const { return _isFirstActivation; }
  unsigned char GetConversionResult() const { return _conversionResult; } // 0: people refused it

  /// Whether new features lose their history: 0 no, 1 and 2 yes, -1 unknown.
  int GetDatumMode() const;
  void SetDatumMode(); // as it was when this command was last active

  // Features
  static unsigned char GetVisibilityStatus(const VEXISpecObject_var&); // 0 hidden
  static void ShowSpec(const VEXISpecObject_var&);
  static void HideSpec(const VEXISpecObject_var&);
  void StSetModeOfInputDescription(int mode);
  HRESULT InsertInProceduralView(const VEXISpecObject_var&);
  /// 1 when the feature optimises the shape of another one, which is answered as far as it is found.
  int FindShapeOptimisationFeature(const VEXISpecObject_var&, VEXISpecObject_var& input, VEXBody*&, VEXCell*&,
                                   VEXGeometry*&);
  /// Cuts the geometry back to its cell. 1 when the feature has another body now, to which the arguments belong.
  int DesextrapolateGeometry(const VEXISpecObject_var&, VEXBody*&, VEXCell*&, VEXGeometry*&);
  void SetConstraintActivity(unsigned char active);

  // Selection
  void ManageSelection(VEXPathElementAgent*); // selects what the agent has
  void CancelCreations();                     // removes what was made of what was selected

  // Journals
  /// Added to what that journal tells; without one at this position it becomes the last.
  HRESULT CreateJournalForKeepOriginal(const VEXHDKJournalList*, int index);
  void MakeRoomForJournal(int index) { _originals.MakeRoomForJournal(index); }
  static void GetCorrespondingGeometry(const VEXGeometry*, const VEXTopData*, VEXListPtrVEXGeometry& images);

  // Control points shown while the command runs
  void AddSpecForCPDisplay(const VEXISpecObject_var&, VEXKyDressUpType);
  void RemoveSpecForCPDisplay(const VEXISpecObject_var&);
  void SetSpecsListForCPDisplay(const VEXListValVEXISpecObject_var&, VEXKyDressUpType);

  // Of the part; null without one.
  VEXGeoFactory_var _geoFactory;
  VEXIKyDatumFactory_var _datumFactory;
  VEXIKyFeaturesFactory_var _featuresFactory;
  VEXIKyDynAnalysisFactory_var _dynAnalysisFactory;

  // By input
  VEXKyKeptOriginals _originals;
  VEXListValVEXISpecObject_var& _originalFeatures = _originals.features; // that the command modifies
  VEXListValVEXISpecObject_var& _keepOriginalCopies = _originals.copies; // that it works on instead
  VEXListPtrVEXHDKJournal& _journals = _originals.journals;

  unsigned _agentFlags = WithEditFeatureAgent | WithApproximation;
  unsigned char _editMode = 0;         // 1: it edits _editedFeature, which was there before
  VEXDlgDialog* _panel = nullptr;      // ended by this command
  unsigned char _geometryModified = 0; // 1 once a feature has another body

  VEXSettingRepository* _settingRepository;
  VEXKyGlobalUserSettings* _globalSettings;
  VEXVar<VEXKyContextManager> _contextManager;
  VEXVar<VEXKyControlPointsDisplayManager> _controlPointsDisplay;
  VEXVar<VEXKyCrossHair> _crossHair;

  VEXVar<VEXKyFeatureEditionAgent> _editFeatureAgent;
  VEXAcquisitionAgent_var _approximationAgent; // leads into the conversion and out of it
  VEXDialogAgent_var _okAgent, _cancelAgent;

  // Conversion
  VEXVar<VEXKyApproxManager> _approximationManager;
  VEXListValVEXISpecObject_var _excludedFromConversion;
  using Known = std::unordered_set<const VEXBaseUnknown*>; // features
  struct Replacement {
    VEXISpecObject_var former, present;
  };
  std::vector<Replacement> _replacements;      // by the last conversion, of what is selected
  VEXListValVEXISpecObject_var _createdDatums; // by all conversions
  int _createdDatumCount = 0;                  // by the last one
  int _conversionMode = 0, _conversionFlags = 1;
  int _approximationRunMode = 0; // 1: nobody was asked
  int _isConversionCancelled = 0;
  unsigned char _conversionResult = 1, _conversionState = 0;

private:
  static constexpr const char* ApproximationState = "StateApproximation";
  struct Input;
  struct Converted {
    VEXISpecObject_var feature;
    bool isFromCell; // it was made for this conversion and takes the result itself
    int index;       // of its input
  };

  // The end
  void Clean();
  void EndAnalysis();
  void LetGo();
  void ForgetInputs();
  static void CleanTopDataJournal(VEXTopData*);

  // Coming and going
  void FindFactories(); // of the part in front
  bool WorksWithTemporaryAnalyses() const;
  VEXKyCommandOptions GetOptions() const;
  void BringOptions();
  void HideCreationOptions();
  void RestoreDashboard();
  void ShowPanels();
  void OpenEditedFeature(bool isStart);
  static void ForEachChild(const VEXISpecObject_var&, void (*)(const VEXISpecObject_var&));
  static void SetSpecAsCurrent(const VEXISpecObject_var&, VEXISpecObject_var& previous);

  // The graph
  VEXDialogAgent_var MakePanelAgent(const char* suffix) const;
  void AddExits(VEXDialogState*);
  void AddApproximation(VEXDialogState* state, VEXDialogState* approximation);
  unsigned char CameFrom(void* state);
  unsigned char Exit(void* isCancel);
  void LeaveByCancel();
  bool LeaveByOK();
  void UpdatePart() const;
  unsigned char EditFeature(void*);
  static void OpenAtEveryOtherPick(VEXIEdit&, const VEXVar<VEXPathElement>&);

  // The way through a conversion
  unsigned char StateApproximationOn(void*);
  unsigned char StateApproximationOff(void*);
  unsigned char UndoConversion(void*);
  unsigned char RedoConversion(void*);
  void CallbackOKConversion(VEXCommand*, VEXNotification*, void*);
  void CallbackCANCELConversion(VEXCommand*, VEXNotification*, void*);
  void CallbackConversionModification(VEXCommand*, VEXNotification*, void*);
  void ConvertSelection();
  static std::vector<Input> FindInputs();
  bool Prepare(Input&);
  bool TakeOptimisedShape(Input&);
  bool ReplaceByDatum(Input&);
  bool NeedsConversion(const Input&) const;
  void CutBack(Input&);
  bool IsOriginalKept() const;
  void PrepareForEditing(Input&);
  void KeepCopy(Input&, VEXTemporary<VEXBody>&);
  void ReplaceBody(Input&, VEXTemporary<VEXBody>&);
  void Convert(const VEXListPtrVEXBody&);
  void TakeResults();
  void EndApproximation();
  void LeaveConversion();
  void TakeBackConversion();
  void GiveUpDatums();
  void TakeOverResults();
  void TakeOver(VEXTemporary<VEXBody>& result, const Converted&);
  void AnnounceConverted();
  void Announce(ErrorType, bool mayRefuse);

  // Features and their bodies
  void WriteInto(const VEXISpecObject_var&, VEXTemporary<VEXBody>&, unsigned char emptySelection = 0);
  void WriteBody(const VEXISpecObject_var&, const VEXBody_var&);
  bool IsToConvert(const VEXISpecObject_var&) const;
  void InsertNew(const VEXISpecObject_var&, unsigned char emptySelection);
  void ShowNew(const VEXISpecObject_var&, unsigned char emptySelection);
  void ActivateInContext(const VEXISpecObject_var&) const;
  virtual bool ReturnToOriginal(int index); // what became of its copy, which goes
  void ReturnWork(const VEXKyKeptOriginals::Work&, bool isChosen);
  void RemoveIdleCopies(bool keepsSelected);
  virtual std::optional<Known> GetSelected() const { return std::nullopt; } // by its states, if it has such
  bool IsSelected(const VEXISpecObject_var&) const;
  VEXISpecObject_var MakeDatumOf(const VEXISpecObject_var&);
  void ReplaceNewFeatures();
  void ReplaceFeatureByDatum();
  void RedirectReferences() const;

  VEXVar<VEXDlgDialog> _readablePanel; // it may end before, with what it was opened over
  std::vector<Converted> _toConvert;
  std::vector<VEXTemporary<VEXBody>> _results;     // in the same order; what no feature takes goes
  ErrorType _reason = ErrorType::None;             // why the last datum was made
  VEXListValVEXISpecObject_var _featuresToReplace; // by datums, at the end
  VEXISpecObject_var _datum;                       // that replaces the edited feature
  VEXISpecObject_var _previousCurrent, _savedCurrent;
  std::unique_ptr<VEXTopData> _topData; // with a journal of its own
  std::unique_ptr<VEXKyDashboardBackUp> _dashboardBackUp;
  VEXKyTemporaryAnalyses _temporaryAnalyses;
  VEXBaseUnknown_var _editorObject;
  VEXPHKUIStateCmdInfo _ownInfo;
  VEXUnicodeString _title;
  VEXString _iconName;
  int _datumMode;
  unsigned char _isFirstActivation = 1, _wasVisible = 1;
  bool _isCancelled = false; // by people
};
