#pragma once

#include <vector>

#include "VEXDialogAgent.h"
#include "VEXI3DCompass.h"
#include "VEXISO.h"
#include "VEXISpecObject.h"
#include "VEXKyContextManager.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyManipulationFilter.h"
#include "VEXMathGridOfPoints.h"
#include "VEXRawColl.h"

class VEXManipulator;
class VEXViewer;

/// Base of what people handle in the view of a part. Its father ends it, at the latest with itself; nobody deletes it.
/// A component chooses by masks what it follows, and hears of it in a function named Manage...:
/// - the settings of the dashboard. 0x10 control points, 0x20 continuity, 0x40 coupling points, 0x80 tension, 0x100
///   curvature, 0x200 order, each shown or not (the same shifted left by 16: the kind counts, but is not followed),
///   0x400 snapping, 0x800 attenuation speed, 0x80000 snapping at the start of a manipulator; 1 nothing;
/// - the compass (VEXI3DCompass::Event) or else the viewpoint (1 or 2);
/// - features: 1 modified, 2 undo or redo in their document, 4 deleted.
class VEXKyBaseComponent : public VEXClass<VEXKyBaseComponent, VEXDialogAgent> {
public:
  VEXKyBaseComponent(VEXCommand* father, const VEXString& name, unsigned char useSecondSet);
  ~VEXKyBaseComponent() override;
  void Init();
  void Clean(); // follows nothing any more; more than once is no harm

  virtual HRESULT Enable(VEXCommand*, VEXNotification*);
  virtual HRESULT Disable(VEXCommand*, VEXNotification*); // the settings are not followed until it is enabled
  unsigned char IsEnabled() const { return _Enabled; }

  // Shown (1) or not: as a whole, and by kind, the first of a mask in the order continuity, coupling points, tension,
  // order, control points, curvature.
  virtual HRESULT SetManipulatorsShowMode(unsigned char mode);
  virtual HRESULT SetShowMode(unsigned char mode, int kinds, unsigned char, unsigned char);
  virtual HRESULT SetShowMode(unsigned char mode);
  virtual HRESULT GetShowMode(int kinds, unsigned char& mode) const;
  virtual HRESULT GetShowMode(unsigned char& mode) const;
  HRESULT ManageShowMode(VEXKyBaseComponent* like);
  virtual HRESULT GetVisibilityStatus(unsigned char& visible) const; // by the settings of its kinds; E_FAIL without any

  void SetDashboardReaction(int mask);
  HRESULT GetDashboardReaction(int& mask) const;
  /// With a kind, what is shown is for ever the owner's business.
  virtual HRESULT RemoveDashboardReaction(int mask);
  HRESULT GetDashboardReactionToTakeIntoAccount(int& mask) const; // the mask removed last
  HRESULT IsDashboardReactionRemoved(unsigned char& removed) const;
  void SetCompassReaction(int mask);
  void SetViewerReaction(int mask);

  void AddSpecReaction(const VEXISpecObject_var&, int mask); // one that is followed already keeps its mask
  void RemoveSpecReaction(const VEXISpecObject_var&);
  void LocateSpec(const VEXISpecObject_var&, int& position) const; // from 1; 0: not followed
  HRESULT GetListOfSpecs(VEXListValVEXISpecObject_var&) const;

  // Points that can be dragged from anywhere in the view
  HRESULT RegisterToRemoteManipulation();
  virtual HRESULT GetGridForRemoteComputation(VEXMathGridOfPoints&, VEXKyManipulationFilter&) { return E_FAIL; }
  virtual HRESULT PreactivateRemote(VEXCommand*, VEXNotification*, void*) { return E_FAIL; }
  virtual HRESULT EndPreactivateRemote() { return E_FAIL; }
  virtual HRESULT ActivateRemote(VEXManipulator*& manipulator) {
    manipulator = nullptr;
    return E_FAIL;
  }
  virtual HRESULT DeactivateRemote() { return E_FAIL; }

  virtual void ManageDashboard(unsigned char now) {} // 1: apply the settings, whatever has changed
  virtual void ManageCompass() {}
  virtual void ManageViewer() {}
  virtual void ManageSpecModification(const VEXISpecObject_var&, int what) {}

  // In the scene. Without a compass, or a viewer that is followed, nothing happens.
  void GetCompassPlane(VEXMathPlane&) const;
  void SetCompassPlane(const VEXMathPlane&);
  void GetCompassState(VEXCompassState&) const;
  void SetCompassState(VEXCompassState);
  void SetCompassLook(VEXCompassLook);
  void GetScreenPlane(VEXMathPlane&) const; // along up and (up x sight)

  HRESULT GetCurrentContext(unsigned& context) const;
  virtual void GetSnappingMode(int& mode) const;
  virtual void GetAttenuationFactor(double& factor) const; // of the way of the hand

protected:
  VEXISO_var _InteractiveSet; // where its figures are shown
  VEXVar<VEXKyGlobalUserSettings> _Settings;
  static constexpr std::uint64_t ShowEvents = 0x1F8000; // settings of what is shown
  std::uint64_t _DashboardEvent = 1;                    // bits of the settings that have changed last
  unsigned _CompassEvent = 0;
  VEXI3DCompass_var _Compass;
  VEXViewer* _Viewer = nullptr; // the current one when the viewer reaction was set; null once it has closed
  int _DashboardReaction = 0, _ReactionsToTakeIntoAccount = 0, _CompassReaction = 0, _ViewerReaction = 0;
  unsigned char _DashboardReactionRemoved = 0, _UseSecondSet, _RegisteredForRemote = 0;
  VEXListValVEXISpecObject_var _Specs;
  unsigned char _Enabled = 1;
  VEXVar<VEXKyContextManager> _ContextManager;
  unsigned char _ShowMode = 1;
  VEXRawCollint _ShowModes;

private:
  using Subscriptions = std::vector<int>; // by number, whatever has become of the publisher
  struct WatchedSpec {
    int key; // stays when others leave
    Subscriptions subscriptions;
  };

  template <class Method>
  void Listen(Subscriptions&, VEXBaseUnknown* publisher, const char* event, Method, std::uintptr_t data);
  void StopListening(Subscriptions&);
  void ForgetViewer();
  void TellOfSpec(void* key, int what);

  void CallbackDashBoardReaction(const char*, void*, VEXNotification*, void* code, int);
  void CallbackCompassReaction(const char*, void*, VEXNotification*, void* bit, int);
  void CallbackViewerReaction(const char*, void*, VEXNotification*, void*, int);
  void CallbackViewerClosed(const char*, void*, VEXNotification*, void*, int);
  void CallbackSpecModified(const char*, void*, VEXNotification*, void* key, int);
  void CallbackSpecUndoRedo(const char*, void*, VEXNotification*, void* key, int);
  void CallbackSpecDeleted(const char*, void*, VEXNotification*, void* key, int);

  Subscriptions _toSettings, _toCompass, _toViewer;
  std::vector<WatchedSpec> _watched; // beside _Specs
  int _lastKey = 0;
};
