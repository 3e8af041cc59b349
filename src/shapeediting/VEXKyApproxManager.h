#pragma once

#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXCommand.h"
#include "VEXISO.h"
#include "VEXKy3DISO.h"
#include "VEXKySettingEar.h"

class VEX3DRep;
class VEXKy3DPixelImage;
class VEXKyApproxManagerDialog;
class VEXKyApproxManagerVisu;
class VEXKyContinuityModification;
class VEXKyDegreeModification;
class VEXKyMaxDistanceComp;

/// Converts the elements that a command is given into polynomial splines before it edits them, and lets people steer
/// that with a panel and with tags in the view. The father hears of each conversion that they ask for, of OK and of
/// Cancel, and takes the converted bodies then. Elements count from 1.
class VEXKyApproxManager : public VEXClass<VEXKyApproxManager, VEXCommand> {
public:
  /// What becomes of results that are given up for new ones.
  enum VEXKyApproxMode : int { RemovedResults = 0, LeftResults = 1 };
  /// What becomes of elements that are polynomial splines already.
  enum VEXKyApproxDisplayTagMode : int {
    CopiedSplines = 0,    // without a tag
    ConvertedSplines = 1, // like any other element
    RefittedSplines = 2   // without a tag, within the resolution
  };
  /// With 1 such an element is its own result.
  enum VEXKyApproxNupbsDuplicateMode : int { NewSplines = 0, SameSplines = 1 };
  enum VEXKyShowMode : int { Shown = 0, ShownToo = 1, Hidden = 2 };

  VEXKyApproxManager(VEXCommand* father, int panelShown,
                     VEXTopData*); // the context may be null, and stays the caller's
  VEXKyApproxManager(const VEXKyApproxManager&) = delete;
  ~VEXKyApproxManager() override;
  void CleanDependencies(); // for good

  /// Of the cells only the first counts: it alone is converted.
  void SetElementsToConvert(const VEXListPtrVEXBody&, const VEXListPtrVEXCell&);
  void Run();
  VEXListPtrVEXBody GetListOfBodies() const; // one for each element, null where it could not be converted
  void RemovePosition(int element);
  void RemoveAll() { CleanAll(1, 1); }

  /// 1: the results of Run are taken without asking, as wanted or because all are exact. Never when one is missing.
  int GetRunModeConvertion() const { return _isTakenUnasked || _isExactThroughout; }
  void SetAutoRunMode() { _isTakenUnasked = true; }
  void SetMode(VEXKyApproxMode mode) { _mode = mode; }
  void SetDisplayTagMode(VEXKyApproxDisplayTagMode mode) { _displayTagMode = mode; }
  void SetNupbsDuplicateMode(VEXKyApproxNupbsDuplicateMode mode) { _duplicateMode = mode; }
  /// 0: no exact forms; 1: where there are any and nothing else is asked for; 2: likewise, and they need no tags.
  void SetExactConversionMode(int mode) { _exactMode = mode; }
  void SetIsolateMode(unsigned char isolate) { _isolate = isolate; } // 1: results share nothing with the elements
  void SetMemoryConsumptionLimit(float percent) { _memoryLimit = percent; } // beyond it the other elements are left out

  // The panel. Without one it counts as hidden and unchecked.
  void SetPanelVisibility(unsigned long);
  unsigned long GetPanelVisibility() const;
  void SetKeepCheckSensitivity(unsigned long);
  unsigned long GetKeepCheckState();
  void Set3DConversionCheckState(unsigned long);
  void Set3DConversionCheckSensitivity(unsigned long);
  unsigned long Get3DConversionCheckState() const;
  void SetAutoCheckState(unsigned long);
  unsigned long GetAutoCheckState() const;
  void SetDashboardCWStyle(unsigned int style, int notify);
  VEXNotification* GetApproxModifyNotification() const { return _modified; }
  VEXNotification* GetDiaOKNotification() const;
  VEXNotification* GetDiaCANCELNotification() const;

  // What the view tells of the elements.
  void SetVisibility(VEXKyShowMode, int element); // of their texts; an element that there isn't means all
  /// Tags for the cells of an element: at its result or, without one, at the element.
  void CreateContinuityTag(VEXBody* input, VEXBody* result, int cellsBefore);
  void ContinuityTagModified(VEXCommand*, VEXNotification*, void* position);
  void RefreshContinuityDisplay();
  void CreateOrderTag(VEXBody*);
  void OrderTagModified(VEXCommand*, VEXNotification*, void*);
  void ControlPointsVisu(unsigned char* filter); // a byte for each element, 1: not this one; null: all
  void InformationCheckModified(VEXCommand*, VEXNotification*, void*);
  /// Curvatures of a wire of one edge, and as texts the radius at the greatest and at the least one. 1 done.
  int GetCurvature(VEXBody*, double& minCurvature, double& maxCurvature, VEXUnicodeString& minRadiusText,
                   VEXUnicodeString& maxRadiusText);

private:
  struct Element {
    VEXBody_var input, result;
    int cells = 0;              // listed by its domains
    bool isSpline = false;      // polynomial, and no longer than its body
    bool isExact = false;       // the result
    bool exceedsLimits = false; // the result, of order or segments
    bool hasFailed = false;     // no result, or none that could be measured
    double deviation = 0;
    VEXVar<VEXKyApproxManagerVisu> visual; // null: nothing to tell
    VEXKy3DISO_var segments;
    std::unique_ptr<VEXKyMaxDistanceComp> measure;
    VEXBody_var measured;      // the body that it belongs to; another one of the same shape needs no new measure
    std::uint64_t inputAt = 0; // the change count of the input then
  };
  struct Cell {
    VEXVar<VEXKyContinuityModification> tag; // null: none yet, or nowhere to put it
    VEXVar<VEXKy3DPixelImage> warning;
    bool isInfeasible = false; // the orders can't hold its continuity
    bool hasFourTags = false;
  };
  struct Request; // what is asked of a run
  /// Of all results together.
  struct Bends {
    double least = 1000000.0, greatest = 0;
    VEXUnicodeString minRadius, maxRadius;
  };

  // The panel
  void MakeDialog();
  void AddNotifs();
  void RemoveNotifs();
  bool HasNoOption() const; // neither tolerance nor orders nor segments are asked for
  void FollowOptions();
  void AllowWhatElementsNeed();
  void CheckModified(VEXCommand*, VEXNotification*, void*);
  void SpinnerModified(VEXCommand*, VEXNotification*, void*);
  void Conversion3DCheckModified(VEXCommand*, VEXNotification*, void*);
  void ControlPointsCheckModified(VEXCommand*, VEXNotification*, void*);
  void AutoCheckModified();
  void ApplyCB(VEXCommand*, VEXNotification*, void*);
  void OKCB(VEXCommand*, VEXNotification*, void*);
  void CANCELCB(VEXCommand*, VEXNotification*, void*);
  void EditModified(VEXCommand* visual, VEXNotification*, void*);
  void ContinuityDisplayModified(const char*, void*, VEXNotification*, void*, int);

  // Elements and results
  bool IsLeftAlone(const Element& element) const { return element.isSpline && _displayTagMode != ConvertedSplines; }
  static bool IsGone(const Element&); // from the part
  void PassOver(Element&, std::size_t cellsBefore);
  bool IsSpared(const Element& element) const { return element.isExact && _exactMode > 1; } // of tags and displays
  void CleanAll(int clearResults, int removeSubscriptions);
  void DiscardResults();
  void DiscardResult(Element&);
  void EndVisual(Element&);
  void End(Cell&);
  void EndTags(std::size_t from, std::size_t count);
  void EndOrderTag();

  // A run
  bool CanRun() const;
  bool ConvertAll(); // true: nobody needs to look at the results
  void ConvertAgain();
  void Accept();
  Request ReadRequest(VEXTopData*) const;
  void ConvertElements();
  void Convert(Element&, std::size_t cellsBefore, Request&);
  VEXBody* MakeResult(Element&, int continuity, Request&) const;
  bool CanHold(const Element&, int continuity, const Request&) const;
  void MarkCells(const Element&, std::size_t cellsBefore, bool isFeasible);
  void ShowOutcome();
  static void Tell(const Element&, unsigned colour, const VEXUnicodeString&);
  void Measure(Element&) const;
  static bool IsMeasured(const Element&);
  void AddBends(const Element&, Bends&);
  void ShowResults(const Bends&);
  void ShowSingleOrder();

  // The view
  VEXKy3DISO_var Show(VEX3DRep*) const;
  void RemoveDisplays();
  static constexpr int outlines = 512; // of the segments, with each mode below
  int GetSegmentMode(bool isAlone) const;
  bool HasOneSegmentDisplay() const;
  void SetSegmentMode(int mode) const;
  void ShowControlPoints();
  Element* FindWorst();
  void ShowDeviations();
  void MakeVisual(Element&);
  void PlaceContinuityTag(std::size_t cell, VEXCell*);
  void FollowTag(std::size_t cell);
  bool AreTagsShown() const;
  void ShowTag(const Cell&) const;

  VEXVar<VEXKyGlobalUserSettings> _settings;
  VEXKySettingEar _settingsEar;
  VEXGeoFactory_var _factory; // null: there is no part, or all is over
  VEXISO_var _interactiveSet;
  VEXTopData* const _data;
  VEXVar<VEXKyApproxManagerDialog> _dialog;
  const VEXNotification_var _modified;

  std::vector<Element> _elements;
  std::vector<Cell> _cells; // of all elements, one after the other
  VEXCell_var _cell;        // the only one to convert, or null
  bool _hasResults = false;
  std::vector<VEXKy3DISO_var> _displays; // control points and other aids
  VEXVar<VEXKyDegreeModification> _orderTag;
  VEXVar<VEXKyApproxManagerVisu> _edited; // the last one

  VEXKyApproxMode _mode = LeftResults;
  VEXKyApproxDisplayTagMode _displayTagMode = CopiedSplines;
  VEXKyApproxNupbsDuplicateMode _duplicateMode = NewSplines;
  int _exactMode = 2;
  unsigned char _isolate = 0;
  float _memoryLimit = 100;
  unsigned long _keepSensitivity, _keepState;
  bool _isTakenUnasked = false, _isExactThroughout = false;
  bool _isAutomatic = true, _isApplied = false, _isSingle = false, _isIn3D = false;
  bool _showsControlPoints = false, _showsInformation = false;
};
