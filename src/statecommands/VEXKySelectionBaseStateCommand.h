#pragma once

#include <optional>
#include <vector>

#include "VEXCommandLink.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXKyData.h"
#include "VEXKyEmptyAgent.h"
#include "VEXKyFeatureImportAgent.h"
#include "VEXKySelManager.h"
#include "VEXPHKUISelectorMulti.h"

/// Base of the commands that are fed by picks in numbered states: "SelectionState1" and so on. Each state has a
/// selection of its own. A pick replaces it, with Control held it adds or takes away, a click beside everything empties
/// it, and each of these is one step back and forth, like each change of state. What can't be edited as it is, is
/// converted first where the state says so.
///
/// Who derives from it
/// - calls InitCommand, which makes the agents, after flags and panel are set;
/// - calls CreateSelectionStates first of all in BuildGraph, and the BuildGraph of this class last;
/// - calls LoadSettings itself, if it has settings, when its panel is there;
/// - overrides what gives the states their meaning, from GetSelectionType on.
///
/// Who takes edges or faces of a body, or adds an agent for borders, also overrides GetSelectedObject: it makes a
/// feature of what was picked, by GetBrepWithSupportFromPath. A pick of which no feature is made changes nothing.
/// Features made so belong to the command, which removes those that nothing stands on in the end.
///
/// When the command has ended, one step takes back all that it has done.
class VEXKySelectionBaseStateCommand : public VEXClass<VEXKySelectionBaseStateCommand, VEXKyBaseStateCommand> {
public:
  /// Bits of the flags of a state.
  enum StateFlag { TakesFeatures = 2, CanBeEmptied = 4, CanBeLeft = 8, ConvertsPicks = 16 };

  VEXKySelectionBaseStateCommand(const VEXString& name, std::uint64_t behaviour, VEXCommandMode);
  ~VEXKySelectionBaseStateCommand() override;

  virtual void InitCommand();
  virtual void CleanCommand();
  virtual void LoadSettings() {}

  // The meaning of the states
  virtual HRESULT GetSelectionType(short state, VEXListValVEXString& types); // that the common agent takes
  virtual HRESULT FilterSelection(short state, VEXDialogAgent*) { return S_OK; }
  virtual unsigned char IsTransitionOK(short from, short to) { return 1; }
  virtual VEXKyFeatureImportAgent* CreateSelectionAgent();
  /// After every change: all that is selected in the current state.
  virtual HRESULT FeatureSelected(const VEXListValVEXISpecObject_var& features,
                                  const VEXListValVEXISpecObject_var& supports) {
    return S_OK;
  }
  virtual HRESULT StateChanged(short state) { return S_OK; }
  virtual unsigned char IsFeatureToBeApproximated(const VEXISpecObject_var&) { return 1; }

  // From a pick to features
  virtual HRESULT GetSupportFromPath(const VEXPathElement*, VEXISpecObject_var& support);
  virtual HRESULT GetSelectedObject(VEXPathElement*, VEXISpecObject_var& feature);
  virtual HRESULT UpdateCSOFromSelection(const VEXListValVEXISpecObject_var&);
  virtual HRESULT RetrieveSelection(const VEXDialogAgent*, VEXListValVEXISpecObject_var& features,
                                    VEXListValVEXISpecObject_var& supports);
  virtual unsigned char ConvertObjects(VEXListValVEXISpecObject_var* excluded);
  virtual unsigned char IsCPCommandActive() { return 0; } // whether people were warned of control points
  virtual void ResetCPWarning() {}

  VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;
  const char* GetResourceFilename(int level) const override;
  void BuildGraph() override;
  void OkModification() override { SaveSettings(); }

  // States count from 1; without flags each takes features, can be emptied and left, and converts if the command does.
  HRESULT CreateSelectionStates(short count, const int flags[]); // once
  HRESULT AddSelectionAgent(short state, VEXDialogAgent*);
  HRESULT GetSelection(short state, VEXListValVEXISpecObject_var& features,
                       VEXListValVEXISpecObject_var& supports) const;
  /// No step, and nobody is told.
  HRESULT SetSelection(short state, const VEXListValVEXISpecObject_var& features,
                       const VEXListValVEXISpecObject_var& supports);
  int GetNumberOfState() const { return _stateCount; }
  int GetStateBeforeConversion() const { return _stateBeforeConversion; }
  HRESULT GetPseudoState(int& state) const; // the selection state recorded last, also during a conversion

  // Control: held at the last pick, or always. While the list of the state's field is open it counts as held, too.
  unsigned char IsCTRLKeyOn() const { return _isControlOn; }
  void SetCTRLKeyOn() { _isControlOn = 1; }
  HRESULT ForceCTRLKeyForSelection(unsigned char on) { return _isControlForced = on, S_OK; }
  unsigned char GetForceCTRLKeyForSelection() const;

  // Why FeatureSelected and StateChanged are called
  unsigned char IsFeatureSelectedCalledFromUndoRedo() const { return _isSelectedFromUndoRedo; }
  unsigned char IsStateChangedFromUndo() const { return _isStateChangedFromUndo; }
  unsigned char IsStateChangedFromRedo() const { return _isStateChangedFromRedo; }

protected:
  void StartOfConversion() override;
  void EndOfConversion() override;

private:
  struct ListWishes { // what people do in the list of a field
    bool IsOpen() const;
    bool hasOpened = false; // as far as the field has told
    VEXCommandLink<VEXPHKUISelectorMulti> field;
    std::optional<VEXListValVEXISpecObject_var> kept; // when some were removed
  };
  struct Replaced {
    int state;
    VEXISpecObject_var feature;
  };
  struct StateSelection { // of a state
    VEXKySelManager_var manager = VEXKySelManager_var::Take(new VEXKySelManager);
    VEXListPtrVEXDialogAgent extraAgents;
    int flags = 0;
    ListWishes list;
    VEXListValVEXISpecObject_var told; // to the command, the last time
  };
  StateSelection* Find(int state); // null outside
  const StateSelection* Find(int state) const { return const_cast<VEXKySelectionBaseStateCommand*>(this)->Find(state); }
  HRESULT SetPseudoState(int state);
  HRESULT GetStatePosition(const VEXDialogState*, short& position) const;
  short GetCurrentPosition() const; // 1 when no state is current
  HRESULT SetCurrentAgentBehavior(short state);

  // Making the states
  void AddSelection(VEXDialogState*, VEXDialogAgent*);
  void AddEmptying(VEXDialogState*);
  void AddStateTransitions();

  // Picks
  unsigned char FeatureSelection(void* data);
  unsigned char UndoFeatureSelection(void* data);
  unsigned char RedoFeatureSelection(void* data) { return ReplayFeatureSelection(data, &VEXKySelManager::Redo); }
  unsigned char ReplayFeatureSelection(void* data, void (VEXKySelManager::*step)());
  unsigned char EmptySelection(void* state);
  unsigned char UndoEmptySelection(void* state) { return ReplayEmptySelection(state, &VEXKySelManager::Undo); }
  unsigned char RedoEmptySelection(void* state) { return ReplayEmptySelection(state, &VEXKySelManager::Redo); }
  unsigned char ReplayEmptySelection(void* state, void (VEXKySelManager::*step)());
  void Replay(VEXDialogAgent*, const VEXDialogState*, void (VEXKySelManager::*step)());
  unsigned ReadPick(const VEXDialogAgent*, VEXListValVEXISpecObject_var& supports);
  void KeepOnly(StateSelection&, const VEXListValVEXISpecObject_var& kept);
  unsigned char FilterSelectionCB(VEXDialogAgent*, void*);
  void Tell(const VEXListValVEXISpecObject_var& features, const VEXListValVEXISpecObject_var& supports,
            bool isUndoRedo = false);
  void FeaturesWentBackOrForth(const char*, void*, VEXNotification*, void*, int);
  /// What went or came back without a pick. Of the current state it may be known whether something did.
  void TellChanges(std::optional<bool> hasCurrentChanged = std::nullopt);

  // Changes of state
  unsigned char IsTransitionOKCB(void* target);
  unsigned char StateTransition(void* target);
  unsigned char UndoStateTransition(void*) { return ReplayStateTransition(true); }
  unsigned char RedoStateTransition(void*) { return ReplayStateTransition(false); }
  unsigned char ReplayStateTransition(bool back);
  void TellState(short state, bool isUndo = false, bool isRedo = false);

  // The list of a field with several elements
  void MultiBagOpenOrCloseCB(VEXCommand*, VEXNotification*, void* open);
  void MultiSelDialogRemoveCB(VEXCommand*, VEXNotification*, void*);
  void ReplaceElementFromListCB(VEXCommand*, VEXNotification*, void*);
  VEXDialogAgent* FindAgentForList();

  // Conversion
  void Convert(const VEXListValVEXISpecObject_var& before, const VEXListValVEXISpecObject_var& features,
               const VEXListValVEXISpecObject_var& supports);
  void TakeConverted();
  std::optional<Known> GetSelected() const override;
  void TakePlaces(VEXListValVEXISpecObject_var& left, VEXListValVEXISpecObject_var& features,
                  VEXListValVEXISpecObject_var& supports) const;

  std::vector<StateSelection> _selections;
  VEXVar<VEXKyFeatureImportAgent> _featureAgent;
  VEXVar<VEXKyEmptyAgent> _emptyAgent;
  VEXDialogAgent_var _transitionAgent;
  std::vector<VEXVar<VEXKyData>> _records; // what the actions of picks are called with
  short _stateCount = 0, _stateBeforeConversion = 0;
  int _pseudoState = 0;
  std::optional<Replaced> _replaced; // by the next pick, if that is for the same state
  VEXListValVEXISpecObject_var _lastPicked;
  VEXListValVEXISpecObject_var _madeForPicks;
  VEXListValVEXISpecObject_var _convertedParts; // they stand for cells and go when those are converted

  unsigned char _isSelectedFromUndoRedo = 0, _isStateChangedFromUndo = 0, _isStateChangedFromRedo = 0;
  unsigned char _isControlOn = 0, _isControlForced = 0;
  bool _isPickUnfinished = false; // the command has not been told of the last one
};
