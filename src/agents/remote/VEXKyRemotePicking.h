#pragma once

#include <memory>
#include <optional>

#include "VEXIndicationSegment.h"
#include "VEXKySniffer.h"
#include "VEXMmuPartAgent.h"

/// An agent that finds a position on what the mouse points at, and marks it. While Shift is held it goes on working on
/// the element that the mouse has left. Agent is what it stands on: VEXPathElementAgent, or VEXMmuPartAgent for
/// elements of other parts.
template <class Agent> class VEXKyRemotePicking : public Agent {
public:
  VEXKyRemotePicking(const VEXKyRemotePicking&) = delete;
  VEXKyRemotePicking& operator=(const VEXKyRemotePicking&) = delete;
  ~VEXKyRemotePicking() override;

  /// A move that has found something isn't offered to anybody else, also where it doesn't value the agent.
  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) override;
  void* DecodeNotification(VEXCommand* sender, VEXNotification*) override;
  void PutIntoPSO() override;
  void PutIntoHSO() override;
  VEXPathElement* ProcessPath(VEXPathElement*, int mode) override; // null unless a position is being asked for
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override;
  void Reset() override;   // forgets what was found
  virtual void ResetAll(); // for good: nothing is found or shown any more

  VEXKyAutoDetectionOper* GetResult() const { return _sniffer ? _sniffer->GetResult() : nullptr; }
  unsigned GetMouseAction() const { return _mouseAction; } // a code of VEXKyMouseAction
  VEXMathLine* GetMouseLine();                             // in the edited part; null outside the model
  VEXMathDirection* GetProjectionDirection();              // null when there is none

  void ForceDecodeOnMouseMove() { _decodesMoves = 1; } // at once; then moves never value the agent
  // The actions that count over an element, and over nothing: sums of codes of VEXKyMouseAction.
  void SetActivityOnResult(unsigned actions) { _activityOnResult = actions; }
  void SetActivityOnSpace(unsigned actions) { _activityOnSpace = actions; }
  void SetAuthorizedDimension(unsigned dimension) { _authorizedDimension = dimension; } // kept only
  void SetNoDisplayMode() { _isSilent = 1; }                                            // no marks
  void SetFreezeMode(int) {}
  void SetProjectionSupport(VEXBody* support) { _projectionSupport = support; }
  /// Null takes it away. Compass: the normal of the compass's plane counts instead.
  void SetProjectionDirection(const VEXMathDirection*, int compass);

  // Of the sniffer; they do nothing after ResetAll.
  void SetAuthorizedNeighborModes(unsigned modes) { Tell(&VEXKySniffer::SetAuthorizedNeighborModes, modes); }
  void SetAuthorizedRemoteModes(unsigned modes) { Tell(&VEXKySniffer::SetAuthorizedRemoteModes, modes); }
  void SetDashboardReaction(unsigned char reaction) { Tell(&VEXKySniffer::SetDashboardReaction, reaction); }
  void SetDimensionAcquisition(int dimension) { Tell(&VEXKySniffer::SetDimensionAcquisition, dimension); }
  void SetOnTheFlyMode(int mode) { Tell(&VEXKySniffer::SetOnTheFlyMode, mode); }
  void SetVisibility(int visible) { Tell(&VEXKySniffer::SetVisibility, visible); }

protected:
  template <class... Base>
  VEXKyRemotePicking(VEXGeoFactory* factory, int dimension, const VEXString& name, const Base&... base)
      : Agent(name, base...), _factory(factory) {
    Start(dimension);
  }
  /// Called after each decoding. 0: the marks are shown, with one more figure if it gives one.
  virtual int FindASolution(VEX3DRep*& figure) { return 0; }

  VEXGeoFactory* GetFactory() const { return _factory; }
  VEXBody* GetProjectionSupport() const { return _projectionSupport; }

private:
  void Start(int dimension);
  bool IsOfAnotherEditor() const;
  bool IsHeard(VEXCommand* sender) const;
  bool FindElement(VEXCommand* sender, VEXNotification*);
  void TakeNothing(VEXNotification* click);
  int GetLocation();
  bool FindPointUnderMouse(const VEXMathLine& mouse, VEXMathPoint&) const;
  std::optional<VEXMathLine> ClipToModel(const VEXMathPoint& a, const VEXMathPoint& b) const;
  void Show(int code, int refusal, VEX3DRep* figure);
  template <class Value> void Tell(void (VEXKySniffer::*set)(Value), Value value) {
    if (_sniffer)
      (_sniffer.get()->*set)(value);
  }

  VEXGeoFactory_var _factory;
  VEXBody_var _projectionSupport;
  VEXPathElement_var _keptPath; // while Shift is held
  VEXFrmEditor* _editor = nullptr;
  VEXIndicationSegment_var _underMouse; // both of the last notification, in the scene
  std::optional<VEXMathPoint> _hit;
  unsigned _mouseAction = 0, _activityOnResult = 256 + 8 + 2, _activityOnSpace = 0, _authorizedDimension = 510;
  int _isLocationPending = 0;
  std::unique_ptr<VEXKySniffer> _sniffer = std::make_unique<VEXKySniffer>();
  std::optional<VEXMathDirection> _projectionDirection;
  int _isAlongCompass = 0;
  std::optional<VEXMathLine> _mouseLine;
  VEXMathPoint _location; // in the edited part
  int _decodesMoves = 0;
  bool _hasFoundOnMove = false;
  unsigned char _isSilent = 0;
};

/// What the mouse did.
enum VEXKyMouseAction : unsigned {
  VEXKyNoMouseAction = 0,
  VEXKyActivated = 2,
  VEXKyManipulated = 8,
  VEXKyManipulationBegun = 16,
  VEXKyManipulationEnded = 32,
  VEXKyEdited = 64,
  VEXKyMoved = 256,
  VEXKyMenuOpened = 2048,
  VEXKyMenuClosed = 4096,
  VEXKyPreactivated = 8192,
  VEXKyPreactivationEnded = 16384
};

extern template class VEXKyRemotePicking<VEXPathElementAgent>;
extern template class VEXKyRemotePicking<VEXMmuPartAgent>;
