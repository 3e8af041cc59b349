#pragma once

#include <memory>
#include <vector>

#include "VEXIKy3DCurve.h"
#include "VEXKyBaseComponent.h"
#include "VEXKyCPLastMove.h"
#include "VEXKyCPOwnDisplay.h"
#include "VEXKyCPPanelInfo.h"
#include "VEXKyCPTraps.h"

class VEXKyCPDeltaAnalysis;
class VEXKyCPFrame;
class VEXPathElement;

/// Edits the control points of several features at once: a mesh in the view for each, one panel, and one engine that
/// spreads what the hand does over the selected points and, where meshes are linked, over their neighbours.
///
/// The set never writes into the features' shapes. Its father does: each time it hears the modify notification, it asks
/// which features have changed and for their grids. Features, meshes and all that the engine knows of them share one
/// position, from 1.
class VEXKySetOfCPs : public VEXClass<VEXKySetOfCPs, VEXKyBaseComponent> {
public:
  /// The settings are kept under the name.
  VEXKySetOfCPs(VEXCommand* father, const VEXString& name, VEXDialog* parentDialog, unsigned char orderManipulation,
                unsigned char continuityManipulation, unsigned char modificationModeChoice, unsigned char);
  VEXKySetOfCPs(VEXCommand* father, VEXDialog* parentDialog, unsigned char orderManipulation,
                unsigned char continuityManipulation, unsigned char orderUndoStacking, unsigned char trapSelection,
                unsigned char modificationModeChoice, unsigned char);
  VEXKySetOfCPs(const VEXKySetOfCPs&) = delete; // both would end the meshes
  ~VEXKySetOfCPs() override;
  HRESULT Init(VEXDialog* parentDialog);
  void CleanDependancies();
  HRESULT CleanDependencies();

  HRESULT LoadSettings();
  HRESULT SaveSettings();

  /// Edits exactly these features, also when they go and come back. One without control points is passed over.
  HRESULT SetSelection(const VEXListValVEXISpecObject_var&);
  HRESULT SetSymmetryPlane(const VEXISpecObject_var&);

  // What the father reads
  HRESULT GetModifiedFeatures(VEXRawCollint& positions) const; // by the last step
  HRESULT GetFeatureModifications(int position, VEXISpecObject_var&, VEXMathGridOfPoints&) const;
  HRESULT GetModificationData(const VEXISpecObject_var&, VEXMathGridOfPoints&) const;
  int GetModificationMode() const { return _panelInfo.GetMode(); } // what was chosen: 0 dynamic, 1 static

  // What the father hears
  VEXNotification* GetBeginModifyNotification() const { return _beginNotification; }
  VEXNotification* GetModifyNotification() const { return _modifyNotification; }
  VEXNotification* GetEndModifyNotification() const { return _endNotification; }
  VEXNotification* GetOrderModifyNotification() const { return _orderNotification; }
  VEXNotification* GetContinuityModifyNotification() const { return _continuityNotification; }

  // Orders, and continuities of the four borders; of a curve its two ends. Values: 0 free, 1 point, 2 tangent,
  // 3 curvature, 4 the next order. Levels are one less: see VEXKyCPContinuityLevel.
  HRESULT GetOrderValues(const VEXISpecObject_var&, int& u, int& v) const;
  HRESULT SetOrderValues(const VEXISpecObject_var&, int u, int v);
  HRESULT GetContinuityValues(const VEXISpecObject_var&, int&, int&, int&, int&) const;
  HRESULT SetContinuityValues(const VEXISpecObject_var&, int, int, int, int);
  HRESULT SetContinuityLevels(int, int, int, int, int position); // -1: of all
  static HRESULT SwitchFromContinuityLevel(int level, int& value);
  static HRESULT SwitchToContinuityLevel(int value, int& level);

  HRESULT Enable(VEXCommand*, VEXNotification*) override;
  HRESULT Disable(VEXCommand*, VEXNotification*) override;
  HRESULT SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char extra) override;
  HRESULT SetShowMode(unsigned char mode) override;
  HRESULT RemoveDashboardReaction(int mask) override;
  void ManageSpecModification(const VEXISpecObject_var&, int what) override;
  /// Takes the feature's control points over. What the father has made of a move so is still that move.
  HRESULT UpdateSpecBezierModification(const VEXISpecObject_var&);

  // The meshes
  HRESULT AddMesh(const VEXISpecObject_var&, int position);
  HRESULT RemoveMesh(int position);
  void AddCB(VEXKyCPMesh*, int position);
  void RemoveCB(VEXKyCPMesh*);
  /// With 1 the selection spreads over new links.
  HRESULT ComputeLinks(unsigned char propagate) { return _edited.ComputeLinks(propagate); }
  void CleanLinks() { _edited.CleanLinks(); }
  HRESULT UpdateGridOfMesh(int position); // from the engine
  HRESULT UpdateSelectionWithGlobalOption(int position, VEXRawCollint& chain, VEXRawCollint& lines);
  void ForgetLastMove(); // nothing bends it anew any more

  // What happens to a mesh; the data is its position
  void MeshBeginModified(VEXCommand*, VEXNotification*, void*);
  void MeshModified(VEXCommand*, VEXNotification*, void*);
  void MeshEndModified(VEXCommand*, VEXNotification*, void*);
  void MeshSelectionModified(VEXCommand*, VEXNotification*, void*);
  void MeshDegreeModified(VEXCommand*, VEXNotification*, void*);
  void MeshContinuityModified(VEXCommand*, VEXNotification*, void*);
  void ResetDeltaReference(VEXCommand*, VEXNotification*, void*);
  void OtherNotifsCB(VEXCommand*, VEXNotification*, void*); // on to the father
  void TensionTaken(VEXCommand*, VEXNotification*, void*);  // by a hand
  void TensionUpdated(VEXCommand*, VEXNotification*, void*);
  void TensionLetGo(VEXCommand*, VEXNotification*, void*);

  // What the panel asks for
  void DialogModified(VEXCommand*, VEXNotification*, void*);
  void OneShotModificationCB(VEXCommand*, VEXNotification*, void*);
  void SymmetryActivated(VEXCommand*, VEXNotification*, void*); // on to the father
  void SetMaximumLoadPointShowMode();
  HRESULT UpdateCpInfo(int position, int total, int selected); // position -1: of all meshes
  HRESULT UpdateSupportInfo();
  void CallbackOnCompassModif(const char*, void*, VEXNotification*, void*, int);
  void CallbackViewerModified(const char*, void*, VEXNotification*, void*, int);

  // Selection by a rectangle
  HRESULT CreateTrapSelection();
  void RemoveTrapSelection() { _traps.Close(); }
  HRESULT UpdateTrapSelection(int position); // -1: with all meshes
  void TrapBeginSelectionModified(const char*, void*, VEXNotification*, void*, int);
  void TrapSelectionModified(const char*, void*, VEXNotification*, void*, int);

  // Ends of curves through points. What lies on another curve there may be held to it.
  void SetContinuityOn3DCurve(const VEXIKy3DCurve_var&, int point, int level);
  void RefreshMinMaxContinuities(const VEXIKy3DCurve_var&, int position);

  // The control points and segments that a feature shows itself: away while it is edited
  void HideDressUp(const VEXISpecObject_var& feature) { _ownDisplay.Hide(feature); }
  void ShowDressUp(const VEXISpecObject_var& feature) { _ownDisplay.Show(feature); }
  void SetDressUpShowMode(unsigned char show); // of all
  HRESULT SetCtrlPtVisuForDressUp(const VEXISpecObject_var& feature, unsigned char on) {
    return VEXKyCPOwnDisplay::SetPointsDrawn(feature, on);
  }
  VEXPathElement* GetPath(const VEXISpecObject_var& feature) const { return VEXKyCPOwnDisplay::GetPath(feature); }

private:
  /// What the hand has done to a mesh since the last step.
  struct Move {
    explicit Move(const VEXKyCPMesh&);
    int row = 0, column = 0, lineKind = 0, referenceRow = 0, referenceColumn = 0;
    VEXMathVector way;
  };

  VEXVar<VEXKyCPMesh> FindMesh(const VEXISpecObject_var&) const;
  void MeasureDeviation(int position); // finely, if it is on show
  void Tell(VEXNotification*);         // the father
  void TellOfStep();                   // ... who writes it now

  // The panel
  void BuildPanel(VEXDialog* parentDialog);
  void BuildDeltaAnalysis();
  void FollowView();
  void ShowCountsOfMesh(int position);
  void ShowCountsOfAllMeshes();

  // The meshes
  HRESULT Edit(const VEXListValVEXISpecObject_var&);                                   // and no others
  void SetUpMesh(const VEXISpecObject_var&, int position, const VEXMathGridOfPoints&); // in place of one before it
  VEXVar<VEXKyCPMesh> BuildMesh(const VEXISpecObject_var&, int position);
  bool IsMeshOutdated(int position) const;
  void ApplyParameters(const VEXISpecObject_var&, int position);
  void SelectAtStart(int position);
  void EndMesh(int position);
  template <class F> void EachEventOfMesh(const VEXKyCPMesh&, F act);
  /// Gives the tags of a new mesh the continuities that the curve has at its ends, and their bounds.
  void InitContinuitiesOf3DCurve(const VEXIKy3DCurve_var&, int position);
  bool IsLinkedBorderHeld(int position, const int (&levels)[4]) const;
  void EndGlobalMode();

  // A step of a drag
  void StoreElementDirections();
  void ShowHarmonizationPlanesAt(VEXKyCPMesh&, const Move&);
  void PrepareEngine(int position, const Move&);
  void TellEngineOfSelection(int position, const Move&);
  void SetMoveWithLinks(int position, const Move&);
  bool TellEngineOfMove(int position, const Move&); // false: the engine has nothing to do
  bool IsHeldByCurve(int position) const;
  void EndDrag();

  // Features that change otherwise
  void ComeOrGo(const VEXISpecObject_var&, bool isThere);
  HRESULT TakeControlPointsOf(const VEXISpecObject_var&, bool& areOther); // than those shown

  // Requests of the panel
  void ApplyLaw();
  void ReplayLastMove();
  bool IsLawForNextMoveOnly() const;
  void ApplyCrossLaw();
  void ApplySupport();
  void ApplyFilter();
  void ApplyGlobalMode();
  void ApplyHarmonizationMode();
  void SelectInAllMeshes(bool all); // or none
  void RunOnce(int operation);
  void ProjectOnCompass(int id);
  HRESULT TakeResult(int position, const VEXMathGridOfPoints& source, VEXMathGridOfPoints& result);
  void TakePutLine(int position);
  void KeepJoined(const VEXKyCPGrids& before);

  VEXListValVEXISpecObject_var _selected;
  VEXKyEditedMeshes _edited; // of them, as far as they are there and have control points
  VEXKyCPLastMove _lastMove{*this, _edited};
  VEXKyCPOwnDisplay _ownDisplay; // of the features
  VEXKyCPTraps _traps{*this, _edited};
  bool _isTellingOfStep = false;
  VEXNotification *_modifyNotification = nullptr, *_beginNotification = nullptr, *_endNotification = nullptr,
                  *_orderNotification = nullptr, *_continuityNotification = nullptr;

  VEXVar<VEXKyCPFrame> _panel;
  VEXKyCPPanelInfo _panelInfo;
  VEXVar<VEXKyCPDeltaAnalysis> _deltaAnalysis;
  std::vector<int> _viewCallbacks;

  const VEXString _repositoryName;
  const unsigned char _orderManipulation, _continuityManipulation, _orderUndoStacking, _withTrapSelection,
      _modificationModeChoice;
};
