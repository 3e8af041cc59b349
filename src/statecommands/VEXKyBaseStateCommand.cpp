/*
 * Builds up a command's shared objects, clears them after a run and ends them for good. The
 * constructor gets settings, displays and factories. Clean first settles what becomes of the
 * edited feature; a command that is kept then loses only what belongs to the run, while another
 * one goes through LetGo, as it does in the destructor. ForgetInputs serves both ways. The journal
 * data is made on demand by GetTopData and goes with the run.
 */
#include "VEXKyBaseStateCommand.h"

#include "VEXDlgDialog.h"
#include "VEXIAnalysisSelection.h"
#include "VEXIKyDynAnalysis.h"
#include "VEXIKyFeature.h"
#include "VEXKyApproxManager.h"
#include "VEXKyContextManager.h"
#include "VEXKyCrossHair.h"
#include "VEXKyDashboardBackUp.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyEndAgent.h"
#include "VEXKyEndComponent.h"
#include "VEXKyFeatureBehavior.h"
#include "VEXKyFeatureEditionAgent.h"
#include "VEXRscCatalog.h"

VEXKyBaseStateCommand::VEXKyBaseStateCommand(const VEXString& name, std::uint64_t behaviour, VEXCommandMode mode,
                                             VEXPHKUIStateCmdInfo* info)
    : VEXClass(name, behaviour, mode, 0, nullptr, nullptr, info ? info : &_ownInfo),
      _settingRepository(VEXSettingRepository::GetRepository(name)),
      _globalSettings(VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()),
      _controlPointsDisplay(new VEXKyControlPointsDisplayManager(this)), _crossHair(new VEXKyCrossHair(this)),
      _dashboardBackUp(std::make_unique<VEXKyDashboardBackUp>()), _datumMode(GetDatumMode()) {
  FindFactories();
  VEXKyContextManager::GetContextualManager(*_contextManager.Out());
  RemoveUpdateState();
  StSetModeOfInputDescription(0);
}

VEXKyBaseStateCommand::~VEXKyBaseStateCommand() {
  // Has to precede LetGo, which drops the backup that this reads. After a Clean that has already
  // let go there is no backup, and nothing is restored.
  RestoreDashboard(); // it may end without being cancelled
  LetGo();
}

void VEXKyBaseStateCommand::FindFactories() {
  _geoFactory = GetCurrentGeoFactory();
  _datumFactory = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr));
  _featuresFactory = VEXIKyFeaturesFactory_var::Take(GetKyFeaturesFactory(nullptr));
  _dynAnalysisFactory = VEXIKyDynAnalysisFactory_var::Take(GetKyDynAnalysisFactory(nullptr));
}

/// At its end. One that is kept can be started again, and begins afresh.
void VEXKyBaseStateCommand::Clean() {
  // Comes first because it may delete the edited feature and empty the variable, which the test
  // below then sees.
  EndAnalysis();
  // Read before ForgetInputs, which resets the flag and empties the list. A cancelled run still
  // counts when features are waiting to be replaced.
  const bool hasResult = !_isCancelled || _featuresToReplace.Size(); // that may lose its history
  if (hasResult && _featuresFactory && VEXIKyFeature_var(_editedFeature) && _editedFeature->GetContainer() &&
      GetDatumMode() >= 1)
    ReplaceNewFeatures();
  if (!IsKeptAfterEnd())
    return LetGo();
  ForgetInputs();
  SetSpecsListForCPDisplay({}, VEXKyDressUpControlPoints);
  _crossHair->CleanDependencies();
  _editedFeature = nullptr;
  _editorObject = nullptr;
  _geoFactory = nullptr; // it may start again in another part
  // Makes the next Activate call BringOptions, which looks up the factories again, as _geoFactory
  // is null, and rebuilds the crosshair.
  _isFirstActivation = 1;
}

/// A new analysis that is none of the workbench's features was made for the command alone.
void VEXKyBaseStateCommand::EndAnalysis() {
  if (_editMode || !_dynAnalysisFactory || !VEXIKyDynAnalysis_var(_editedFeature) ||
      VEXKyFeatureBehavior().Knows(_editedFeature))
    return;
  _dynAnalysisFactory->Delete(_editedFeature);
  _editedFeature = nullptr;
}

void VEXKyBaseStateCommand::LetGo() {
  ForgetInputs();
  _dashboardBackUp.reset();
  VEXKyEndAgent(_approximationAgent);
  VEXKyEndAgent(_editFeatureAgent);
  VEXKyEndAgent(_okAgent);
  VEXKyEndAgent(_cancelAgent);
  _geoFactory = nullptr;
  _datumFactory = nullptr;
  _featuresFactory = nullptr;
  _dynAnalysisFactory = nullptr;
  _settingRepository = nullptr;
  _globalSettings = nullptr;
  // The display has to be cleaned while it still exists; the next step ends it.
  if (_controlPointsDisplay)
    _controlPointsDisplay->Clean();
  VEXKyEndAgent(_controlPointsDisplay);
  // The member is emptied before the panel is asked to go, so GiveMyPanel no longer hands it out.
  if (VEXDlgDialog* panel = std::exchange(_panel, nullptr))
    panel->RequestDelayedDestruction();
  _readablePanel = nullptr;
  VEXKyEndComponent(_crossHair);
  _contextManager = nullptr;
  _editorObject = nullptr;
}

/// All that belongs to one run of the command.
void VEXKyBaseStateCommand::ForgetInputs() {
  VEXKyEndComponent(_approximationManager);
  // Has to run before the state is reset and the conversion's lists are emptied below.
  if (_conversionState) // it still waits for its panel
    GiveUpDatums();
  _conversionState = 0;
  _results.clear();
  _toConvert.clear();
  _replacements.clear();
  _originals.Forget();
  // The journal is deleted by hand, and before the reset, since it can only be reached through the
  // data. The next GetTopData makes both anew.
  if (_topData)
    delete _topData->GetJournal();
  _topData.reset();
  for (VEXListValVEXISpecObject_var* list : {&_featuresToReplace, &_createdDatums, &_excludedFromConversion})
    list->RemoveAll();
  _datum = _previousCurrent = _savedCurrent = nullptr;
  _wasVisible = 1;
  _isCancelled = false;
  // Ends the watch; BringOptions starts it again with the part and settings of the next run.
  _temporaryAnalyses.Watch(nullptr, nullptr);
}

HRESULT VEXKyBaseStateCommand::CleanTemporaryAnalysis() {
  if (!WorksWithTemporaryAnalyses())
    return S_OK;
  _temporaryAnalyses.Remove();
  // An edited feature that is itself an analysed object is also taken out of the analysis
  // selection.
  if (const auto analysed = VEXIAnalysisSelection_var::Take(GetAnalysisSelection()); analysed)
    if (const VEXIAnalysedObject_var edited = _editedFeature; edited)
      analysed->Remove(edited);
  return S_OK;
}

// Texts

const char* VEXKyBaseStateCommand::GiveMyClassName() {
  // Kept in a member because the caller gets a pointer into the string; a local one would be gone
  // on return. The catalogue bears the command's name, and so does the key, with ".Title" behind
  // it.
  _title = VEXMsgCatalog::BuildMessage(GetName(), GetName() + ".Title");
  return _title.ConvertToChar();
}

const char* VEXKyBaseStateCommand::GiveMyClassIconName() {
  _iconName = VEXRscCatalog::BuildResource(GetName(), GetName() + ".Icon");
  return _iconName.ConvertToChar();
}

// What it tells of its work

VEXTopData* VEXKyBaseStateCommand::GetTopData() {
  if (!_topData) {
    // Data and journal share one configuration, and CleanTopDataJournal takes it from the data
    // again for each new journal.
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    _topData = std::make_unique<VEXTopData>(configuration, new VEXHDKJournalList(configuration));
  }
  return _topData.get();
}

void VEXKyBaseStateCommand::CleanTopDataJournal(VEXTopData* data) {
  if (!data)
    return;
  // Nothing may use the data between these two steps, as it still points to the deleted journal.
  delete data->GetJournal();
  data->SetJournal(new VEXHDKJournalList(data->GetSoftwareConfiguration()));
}

// Before the first GetTopData the pointer is null, and nothing happens.
void VEXKyBaseStateCommand::HandleError() { CleanTopDataJournal(_topData.get()); }
