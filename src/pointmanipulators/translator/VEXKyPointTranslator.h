#pragma once

#include "VEX3DBagRep.h"
#include "VEX3DCustomRep.h"
#include "VEXIKyRefresh.h"
#include "VEXKy3DISO.h"
#include "VEXKy3DPointRep.h"
#include "VEXKy3DVisuHandle.h"
#include "VEXKyBaseComponent.h"
#include "VEXKyFixedArrowRep.h"
#include "VEXKyPointMenu.h"
#include "VEXKyPointSupport.h"
#include "VEXPathElement.h"
#include "VEXSettingRepository.h"

class VEX3DViewer;
class VEXFreshStart;

/// A point in the view that people move: in space along a line, in a plane or along four directions, or on a curve, an
/// edge, a wire, a surface or a cloud, which it never leaves. With Shift it goes by steps. Its father hears the
/// notifications of VEXKyPointTranslatorNotifications.h. All positions and directions are in the edited part.
class VEXKyPointTranslator : public VEXClass<VEXKyPointTranslator, VEXKyBaseComponent, VEXCommand>,
                             protected VEXKyTranslatedPoint {
public:
  /// Bits of its state, 0x80001a8d at first.
  enum State : int {
    HasArrows = 0x1,
    IsSelected = 0x2,
    IsVisible = 0x4,
    StaysInLimits = 0x8,
    RefreshesItself = 0x10,
    FollowsCompassPlane = 0x20, // without geometry, as the next
    FollowsCompassNormal = 0x40,
    OffersRelativeMode = 0x80,
    IsAlwaysRelative = 0x100,
    OffersReset = 0x200,
    AlwaysHasLengths = 0x400, // along the geometry
    OffersLengths = 0x800,
    ShowsReference = 0x1000,
    EditsOnlySteps = 0x2000,
    OffersDrop = static_cast<int>(0x80000000)
  };

  /// The steps are kept in the settings "VEXKyPointTranslator" + suffix, in the second form + the father's name. With
  /// autoRefresh 1 each change is seen at once, else after Refresh; useSecondSet 1 puts it into the second
  /// interactive set of the editor.
  VEXKyPointTranslator(VEXCommand* father, VEXString& settingsSuffix, VEXSymbolType, int autoRefresh, int useSecondSet);
  VEXKyPointTranslator(VEXCommand* father, int data1, int data2, VEXSymbolType, int autoRefresh, int useSecondSet);
  VEXKyPointTranslator(const VEXKyPointTranslator&); // another one at the same place
  ~VEXKyPointTranslator() override;
  virtual HRESULT CleanDependencies();
  virtual void CleanUp(); // takes it out of the view

  virtual HRESULT SetRefreshMethod(const VEXISpecObject_var&, VEXIKyRefresh_var&) { return E_NOTIMPL; }
  /// Null lets it free. The factory is always that of the part.
  virtual void SetGeometry(VEXGeometry*, const VEXGeoFactory*, unsigned char setNow);
  const VEXGeometry* GetGeometry() const { return _support->GetGeometry(); }

  // Positions. What doesn't fit the geometry does nothing.
  void Set(double& ratioOnWire, unsigned char showsEnd);
  void Set(const VEXCrvParam&);
  /// Directions: none, one, two or four; they count without geometry.
  void Set(const VEXMathPoint&, const VEXMathDirection* d1, const VEXMathDirection* d2, const VEXMathDirection* d3,
           const VEXMathDirection* d4, unsigned char refresh);
  void Set(const VEXSurParam&, const VEXMathDirection2D* d1, const VEXMathDirection2D* d2, unsigned char fourDirections,
           unsigned char refresh);
  virtual unsigned char GetPosition(VEXSurParam&) const;
  virtual unsigned char GetPosition(double& ratioOnWire) const;
  virtual unsigned char GetPosition(VEXCrvParam&) const;
  virtual VEXMathPoint GetPosition() { return _Axis.GetOrigin(); }
  virtual void GetPosition(VEXMathPoint& point) const { point = _Axis.GetOrigin(); }
  void SetDelta(double d1, double d2, double d3, double d4);
  virtual void SetDelta(const VEXMathVector&);
  void GetDelta(double& d1, double& d2, double& d3, double& d4) const;
  void GetDelta(VEXMathVector& way) const { way = _Delta; }
  void GetDirections(VEXMathDirection&, VEXMathDirection&, VEXMathDirection&, VEXMathDirection&) const;
  void GetDirections(VEXMathDirection2D&, VEXMathDirection2D&) const;

  // The reference of relative positions, at first the first position
  void SetInitialPosition(double& ratioOnWire);
  void SetInitialPosition(const VEXCrvParam&);
  void SetInitialPosition(const VEXMathPoint&);
  void SetInitialPosition(const VEXSurParam&);
  void GetInitialPosition(double& ratioOnWire) const;
  void GetInitialPosition(VEXCrvParam&) const;
  void GetInitialPosition(VEXMathPoint& point) const { point = _InitialAxis.GetOrigin(); }
  void GetInitialPosition(VEXSurParam&) const;

  // State and showing
  void SetState(int mask, int on, unsigned char refresh);
  int GetState(int mask) const { return (_State & mask) != 0; }
  int GetCurrentState() const { return _State; }
  void GetData(int& data1, int& data2) const { data1 = _Data1, data2 = _Data2; }
  HRESULT Enable(VEXCommand*, VEXNotification*) override;
  HRESULT Disable(VEXCommand*, VEXNotification*) override;
  HRESULT SetShowMode(unsigned char mode) override;
  HRESULT SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char force) override;
  void ManageDashboard(unsigned char now) override;
  void ManageCompass() override;
  void SetColor(unsigned colour);
  void UpdateDirections(unsigned char refresh);
  void Refresh(unsigned char force);
  void RefreshPannel(unsigned char full);

  // The drag under way
  unsigned char IsStepAction() const { return _StepAction; }
  unsigned char IsControlKeyOn() const { return _ControlKeyOn; }
  unsigned char IsShiftKeyOn() const { return _ShiftKeyOn; }
  unsigned char IsAbsloluteDisplacement() const { return _AbsoluteDisplacement; }
  unsigned char IsDialogEditionDisplacement() const { return _DialogEditionDisplacement; }
  virtual unsigned char CheckPositionValidity(const VEXMathPoint&); // 1: it may stand there
  virtual unsigned char CheckSurParamValidity(VEXSurParam&);        // 1: accepted, brought into the limits
  /// Takes the point along, by the way itself or by one step in its sense. Direction: 1 to 4, 0 any. 0: it is free, and
  /// moved; 1: the caller applies the position on the geometry.
  virtual unsigned char ComputeLocationOnGeometry(const VEXMathVector& way, unsigned char byStep, short direction,
                                                  unsigned char fromDialog);
  /// The direction nearest to a move on the screen, -1 for none.
  short ComputeTranslationIndex(VEXMathPoint* from, VEXMathPoint* to, VEXMathPlane*, float vScale) const;
  static void ComputeAxisHandle(VEXMathAxis& axis, VEXMathDirection&, VEXMathAxis& result);
  static unsigned char ComputeIntersectionsLineRectangle(VEXMathPoint2D&, VEXMathDirection2D&, VEXMathPoint2D& low,
                                                         VEXMathPoint2D& high, VEXMathPoint2D& first,
                                                         VEXMathPoint2D& second);

  // Snapping
  void SetElementsToIgnore(const VEXBody* body, const VEXVertex* vertex) {
    _BodyToIgnore = body, _VertexToIgnore = vertex;
  }
  void SetSpecToIgnore(const VEXISpecObject_var& spec) { _SpecToIgnore = spec; }
  void GetPickedTargetPoint(VEXMathPoint& point) const { point = _PickedTargetPoint; }
  void GetSnapTargetPath(VEXPathElement*& path) const; // with a reference; without a target as it was
  void SetSnapToMinCornerMode(unsigned char on) { _SnapToMinCornerMode = on; } // curves: ends attract at the release
  /// Where a target leads the point.
  virtual void GetSnapTargetPosition(const VEXMathPoint& target, short direction, VEXMathPoint& result);
  virtual void GetSnapTargetPosition(const VEXCurve*, const VEXMathPoint& target, VEXMathPoint& result, VEXCrvParam&,
                                     const VEXCurve_var& crossing);
  virtual void GetSnapTargetPosition(const VEXSurface*, const VEXMathPoint& target, VEXMathPoint& result, VEXSurParam&,
                                     const VEXCurve_var& crossing);
  virtual void GetSnapTargetPosition(VEXBody*, const VEXMathPoint& target, VEXMathPoint& result, double& ratio,
                                     const VEXCurve_var& crossing);

  // The contextual menu: 0 edits, 1 drops a point, at most eight are the owner's. See VEXKyPointMenu.
  int SetText(const VEXUnicodeString& text, int kind, int index) { return _menu.SetText(text, kind, index); }
  void AddSeparator(int index) { _menu.AddSeparator(index); }
  void SetItemState(int index, int state) { _menu.SetItemState(index, state); }
  void CleanItems() { _menu.CleanItems(); }
  HRESULT SetContextualDeleteMenu() { return _menu.AddDelete(); }
  HRESULT SetContextualMoveMenu() { return _menu.AddMove(); }
  HRESULT RemoveContextualItem() { return _menu.RemoveMove(); } // the last of these
  void GetMenuItemStates(int*& states) { states = _menu.GetStates(); }
  int GetItemSelected() const { return _menu.GetSelected(); }

  // One object each serves all translators.
  static VEXKyBeginPointTranslatorModification* GetBeginModifyNotification() { return _NOTIF_begin_modify; }
  static VEXKyPointTranslatorModification* GetModifyNotification() { return _NOTIF_modify; }
  static VEXKyEndPointTranslatorModification* GetEndModifyNotification() { return _NOTIF_end_modify; }
  static VEXKySelectPointTranslator* GetSelectionNotification() { return _NOTIF_selection; }
  static VEXKyPreactivatePointTranslator* GetPreactivateNotification() { return _NOTIF_preactivate; }
  static VEXKyEndPreactivatePointTranslator* GetEndPreactivateNotification() { return _NOTIF_endpreactivate; }
  static VEXKyContextualMenuNotification* GetContextualMenuNotification() { return _NOTIF_contextual; }
  static VEXKySnapNotification* GetSnapNotification() { return _NOTIF_snapping; }
  static VEXKyContextualDestructionNotification* GetContextualDestructionNotification() { return _NOTIF_Destruction; }

protected:
  enum HandleEvent { Preactivated, PreactivationEnded, Activated, Begun, Manipulated, Ended, Moved, Edited, MenuAsked };
  virtual void CallBackModify(VEXCommand*, VEXNotification*, void* event); // something happens to the handle
  virtual void CallBackContextualMenu(VEXCommand*, VEXNotification*, void* item);
  virtual void CallBackActionDialogEditor(VEXCommand*, VEXNotification*, void*);
  void CallBackStepModified(VEXCommand*, VEXNotification*, void*);
  void OkDialogEditor(VEXCommand*, VEXNotification*, void*);
  void TellItem(VEXCommand* item); // it was chosen
  virtual void CreateMainRep();
  virtual void ModifyMainRepColor(int colour);
  virtual void ShowReps(); // or hides them, by its state

  void Init();
  void CreateHandles();
  void UpdateVisu();
  void ManageArrowPreselection(VEXCommand*, VEXNotification*);
  void ManageExtremityReps();
  void RemoveExtremity();
  void ManageRelativeMode(int mode); // 0 remove, 1 build anew, 2 place anew
  void DropPoint();

  void StandOn(std::unique_ptr<VEXKyPointSupport>, unsigned char setNow);
  void SnapToMinCorner();
  unsigned char ManageSnapping(VEXBody_var&, VEXCell_var&, short direction, VEXMathPlane&, VEXMathPoint& eye,
                               VEX3DViewer*, double u, double v);
  void ComputeSnapTarget(const VEXBody_var&, const VEXVertex_var&, const VEXMathPoint&, short direction);
  void SearchSnapTarget(VEXCommand* sender, VEXNotification*, short direction, int mode);
  bool IsSnapping(int mode, int bits) const; // Shift turns each of them over

  void CreateDialogParameters(int mode);
  VEXKyPointTranslatorDialog* GetOwnDialog() const; // null when it is closed or another translator's
  void CloseDialog();

  static double _Step, _ParametricStep; // of all translators
  static VEXKyBeginPointTranslatorModification* _NOTIF_begin_modify;
  static VEXKyPointTranslatorModification* _NOTIF_modify;
  static VEXKyEndPointTranslatorModification* _NOTIF_end_modify;
  static VEXKySelectPointTranslator* _NOTIF_selection;
  static VEXKyPreactivatePointTranslator* _NOTIF_preactivate;
  static VEXKyEndPreactivatePointTranslator* _NOTIF_endpreactivate;
  static VEXKyContextualMenuNotification* _NOTIF_contextual;
  static VEXKySnapNotification* _NOTIF_snapping;
  static VEXKyContextualDestructionNotification* _NOTIF_Destruction;
  static VEXVar<VEXKyPointTranslatorDialog> _DialogEditor; // one for all; its father is the translator that it edits
  static int _Counter, _NameCounter;
  static unsigned char _bIsUnitScaled;
  static const VEXFreshStart _freshStart;

  std::unique_ptr<VEXKyPointSupport> _support = Free();
  VEXKyPointMenu _menu;
  int _Data1 = 0, _Data2 = 0;
  int _State = static_cast<int>(0x80001a8d);
  VEXSymbolType _SymbolType{};
  unsigned char _InitialPositionSet = 0, _RelativeMode = 0, _LengthOnGeometry = 0, _SnapToMinCornerMode = 0;

  VEXMathPoint _SnapPoint, _PickedTargetPoint, _PickPoint;
  VEXKyPlace _snapPlace;
  VEXPathElement_var _SnapTargetPath;
  VEXISpecObject_var _SpecToIgnore;
  const VEXBody* _BodyToIgnore = nullptr;
  const VEXVertex* _VertexToIgnore = nullptr;

  VEXKyPartPlacement _part;
  VEXGeoFactory_var _GeoFactory;
  VEXSettingRepository* _SettingRepository = nullptr;
  double _ParameterTolerance = 0, _ModelSize = VEXMathInfinite;

  VEXVar<VEXKy3DPointRep> _PointRep;
  VEXVar<VEX3DBagRep> _MainRep, _ArrowBagReps[4], _RelativeModeRep, _RelativeFigureRep, _ExtremityRep;
  VEXKyFixedArrowRep *_ArrowReps[4] = {}, *_ArrowWithBaseReps[4] = {}; // these with Shift, else those
  VEXVar<VEX3DCustomRep> _HighlightRep;
  VEXKy3DVisuHandle *_Handle = nullptr, *_ArrowHandles[4] = {}, *_HighlightHandle = nullptr,
                    *_RelativeModeHandle = nullptr;
  VEXKy3DISO_var _ExtremityISO; // during a drag the snap target

  short _TranslationIndex = -1; // the direction under the mouse or dragged
  unsigned char _Snapped = 0, _StepAction = 0, _Manipulating = 0, _ControlKeyOn = 0, _ShiftKeyOn = 0,
                _AbsoluteDisplacement = 0, _DialogEditionDisplacement = 0;
  bool _keepsSupport = false; // while it looks for a way back

private:
  static std::unique_ptr<VEXKyPointSupport> Free() { return VEXKyPointSupport::Create(nullptr); }
  template <class T> unsigned char Read(const VEXKyPlace& place, T& value) const;
  /// What doesn't fit its support is passed over, what lies beyond an end stops there.
  void Put(const VEXKyPlace&, unsigned char refresh = 1, bool isTurned = false, bool marksEnd = false);
  void PutBack(); // at the place that its support has chosen
  void PlaceHandle();
  void MarkExtremity(double tolerance, bool always);
  void SetReference(const VEXKyPlace&);
  TypeOfParameter GetParameterType() const;

  void ShowArrows(bool shown);
  bool ArrowsHaveBase() const { return !_ShiftKeyOn || _Manipulating; }
  void PaintArrows(bool isUnderMouse);
  VEXMathVector GetDragNormal() const;
  void LeadHandles();
  void FollowCompass();
  void AddComponentLines();

  void Preactivate(VEXCommand*, VEXNotification*, double attenuation);
  void EndPreactivate();
  void BeginDrag();
  VEXMathVector GetLag() const;
  VEXMathVector GetStepOfHand(VEXCommand*, VEXNotification*, const VEXMathPoint& hand, bool isLedAnew) const;
  bool ApproachHand(short direction);
  void GoWhereHandIsSeen(VEXSurface*);
  bool ComeBackToHand(short direction);
  void Drag(VEXCommand*, VEXNotification*, double attenuation, int snapMode);
  void EndDrag();
  void MakeStep(short direction);
  void LandOnTarget();
  void FillMenu(VEXNotification*);
  void Tell(VEXNotification* notification) { SendNotification(GetFather(), notification); }

  VEXMathPoint _hand;                   // where the drag has led it
  std::optional<VEXKyPlace> _leftPlace; // from there it went over a border to where the hand was seen
  struct SnapSearch;
  bool IsIgnored(VEXPathElement*) const;
  bool SnapOnVertex(SnapSearch&, VEXPathElement*);
  bool SnapOnGrid(SnapSearch&, VEXPathElement*);
  bool SnapOnCurve(SnapSearch&, VEXPathElement*);
  bool SnapOnReps(SnapSearch&, VEXNotification*);
  void TakeTarget(short direction, const VEXCurve_var& crossing);
  void ShowTarget(const SnapSearch&);

  void TakeDialog(double attenuation);
  void EndRelativeMode();
  void TakeModes(const VEXKyPointTranslatorDialog&);
  void ListenToDialog(bool on);
  void TakeTypedPosition(VEXKyPointTranslatorDialog*);
  void SaveSteps();
};
