#pragma once

#include <memory>

#include "VEXExtensionAdapter.h"
#include "VEXISpecObject.h"
#include "VEXKyActivity.h"
#include "VEXKyAnalysisLevel.h"
#include "VEXKyCPURTransaction.h"
#include "VEXKyQuality.h"
#include "VEXKyUndoRedoType.h"
#include "VEXKyUpdateCaller.h"
#include "VEXMathAxis.h"
#include "VEXSoftwareConfiguration.h"
#include "VEXTopData.h"
#include "VEXVisPropertiesValues.h"

class VEXModelEntityNotification;
class VEXSpecNotification;
class VEXViewer;

/// Base of the analyses that are features of the document and stay up to date: they are refreshed when an input
/// changes its shape, after undo, redo and paste, and while the view moves if they follow it. An analysis is a data
/// extension of its feature, and answers VEXIKyDynAnalysis.
///
/// While its feature is out of the document it rests: it is cleaned then, and initialised when the feature comes back.
/// An analysis that shows something takes that away in Clean and shows it again in Init.
class VEXKyDynAnalysisBaseImpl : public VEXClass<VEXKyDynAnalysisBaseImpl, VEXExtensionAdapter> {
public:
  explicit VEXKyDynAnalysisBaseImpl(unsigned char eventManagement = 1); // 0: inputs are not listened to
  VEXKyDynAnalysisBaseImpl(const VEXKyDynAnalysisBaseImpl&) = delete;
  VEXKyDynAnalysisBaseImpl& operator=(const VEXKyDynAnalysisBaseImpl&) = delete;
  ~VEXKyDynAnalysisBaseImpl() override;

  virtual HRESULT SetComputationQuality(VEXKyQuality);
  virtual HRESULT SetComputationActivity(VEXKyActivity);
  virtual HRESULT SetAnalysisLevel(const VEXKyAnalysisLevel&);
  virtual HRESULT GetComputationActivity(VEXKyActivity&) const;
  virtual HRESULT GetAnalysisLevel(VEXKyAnalysisLevel&);
  /// Computes anew for one input, or, given none, for all. The base only reads the parameters.
  virtual HRESULT Refresh(const VEXISpecObject_var& input);
  virtual HRESULT SetChild(const VEXISpecObject_var&);
  virtual HRESULT GetChildren(VEXListValVEXBaseUnknown_var*&); // a new list, or null without children
  /// Gets ready to compute and listens to the document. The prototype of a type of analyses does neither.
  virtual HRESULT Init();
  virtual HRESULT Clean(int);
  virtual HRESULT UndoRedo(VEXKyUndoRedo, VEXKyUndoRedoType);

  VEXKyQuality GetComputationQuality() const { return _quality; }
  VEXKyActivity GetComputationActivity() const { return _activity; }
  HRESULT IsInstance(int& isInstance);
  /// Active: follows the view that is current now, until it closes.
  HRESULT SetViewerActivity(VEXKyActivity);
  VEXKyActivity GetViewerActivity() const { return _viewerActivity; }
  HRESULT SetRefreshOnPaste(unsigned char refresh); // once, after the next change of the document
  VEXShowAttribut GetVisuMode();                    // hidden when its father is

protected:
  /// Hears of every event first. What it answers changes nothing.
  virtual HRESULT RefreshByCaller(VEXKyUpdateCaller, const char* event, void* publisher, VEXNotification*, void* data,
                                  int id);
  /// S_OK for changes of shape.
  virtual HRESULT CheckFilteredNotification(const VEXModelEntityNotification*);
  virtual HRESULT ReadParamsFromSpec();
  /// The inputs that undo or redo has touched; E_FAIL when that is none of the analysis's business.
  virtual HRESULT FindUndoRedoImpact(const char* event, void* publisher, VEXSpecNotification*, VEXBaseUnknown* data,
                                     int id, VEXListValVEXBaseUnknown_var& impacted);

  HRESULT GetEventManagement(unsigned char& eventManagement) const;
  /// Listens to these inputs from now on, and to no others. The list observed is that of the analysis when it is null.
  HRESULT SetListAndCB(const VEXListValVEXISpecObject_var& inputs, VEXListValVEXISpecObject_var& added,
                       VEXListValVEXISpecObject_var& removed, VEXListValVEXBaseUnknown_var* observed = nullptr);

  VEXSoftwareConfiguration_var _configuration; // null outside Init and Clean, as the next
  std::unique_ptr<VEXTopData> _topData;
  VEXMathAxis _viewingAxis; // of the scene: from the eye to the left, upwards, into the view
  int _undoRedoMarker = 0;

private:
  struct InputCallback {
    VEXBaseUnknown_var input;
    int id;        // 0: its father tells of it
    int lists = 1; // in which it stands
  };
  void RefreshBySpecModif(const char* event, void* publisher, VEXNotification*, void* data, int id);
  void RefreshByViewerMove(const char* event, void* publisher, VEXNotification*, void* data, int id);
  void LeaveViewer(const char* event, void* publisher, VEXNotification*, void* data, int id);
  HRESULT FollowViewer();
  void RetrieveViewingAxis();
  HRESULT Update(const VEXModelEntityNotification*, int id);
  bool HasComeOrGone(); // its feature, with undo or redo
  void Rest();
  void FeatureDeleted(const char* event, void* publisher, VEXNotification*, void* data, int id);
  void RefreshAfterUndoRedo(const char* event, void* publisher, VEXSpecNotification*, void* data, int id);
  VEXShowAttribut GetInternalVisuMode(VEXBaseUnknown*) const;
  void Listen(const VEXBaseUnknown_var& input);
  void StopListening(const VEXBaseUnknown_var& input);
  void ListenToFather(bool on);
  std::vector<InputCallback>::iterator FindCallback(const VEXBaseUnknown_var& input);
  void Unsubscribe(int& id);

  int _viewpointCallbacks[3] = {}, _viewerCallback = 0;
  VEXViewer* _viewer = nullptr;
  VEXKyQuality _quality = VEXKyExact;
  VEXKyActivity _activity = VEXKyActive, _viewerActivity = VEXKyInactive;
  unsigned char _eventManagement, _refreshOnPaste = 0;
  bool _isTakenBack = false; // its feature is in the document no more: inputs are followed again when it returns
  VEXListValVEXBaseUnknown_var _observed;
  std::vector<InputCallback> _inputCallbacks;
  int _fatherCallback = 0, _documentCallbacks[2] = {}, _deletionCallback = 0;
  VEXKyAnalysisLevel _level = VEXKyBasicAnalysis;
};
