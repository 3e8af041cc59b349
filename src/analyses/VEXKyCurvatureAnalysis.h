#pragma once

#include <span>

#include "VEXFrmLayout.h"
#include "VEXI3DCompass.h"
#include "VEXIKyCurvatureAnalysis.h"
#include "VEXIPqxParm.h"
#include "VEXKyCurvatureElement.h"

class VEXDialog;
class VEXKy2DDiagram;
class VEXKyCurvatureDialog;
class VEXKyDlgCurveDiagram;
class VEXSettingRepository;

/// What an analysis is made from; the integers are those of its constructor.
struct VEXKyCurvatureAnalysisConstrucDef {
  VEXKyCurvatureParameters* parameters = nullptr;
  int dialogStyle = 1, combArgument = 1, withoutCompass = 0, withDialog = 1;
  VEXFrmEditor* editor = nullptr;
  unsigned char withQuickMode = 0;
};

/// How curves bend: a comb of teeth along each, as long as its curvature or radius there, and if wished a diagram, a
/// panel and a tooth that follows the mouse. The owner hands over elements and parameters, refreshes the analysis when
/// a shape has changed and hears of everything by events.
///
/// Edges of one wire make one curve of the diagram. What is given by pointer is copied or counted.
class VEXKyCurvatureAnalysis : public VEXClass<VEXKyCurvatureAnalysis, VEXCommand> {
public:
  /// Of its parameters. Those of the editor's combs are in VEXKyCombState.h.
  enum Flag : unsigned {
    WithoutTurns = 0x1, // no teeth are put in where a curve changes sides
    Curvature = 0x2,
    Radius = 0x4,
    AutomaticAmplitude = 0x8,
    Reversed = 0x10,
    Teeth = 0x20,
    Envelope = 0x40,
    ParticularValues = 0x80,
    Shown = 0x100,
    WideDialog = 0x200,
    InCompassPlane = 0x400,
    ElementsAdded = 0x800,
    Published = 0x1000, // reps are handed out
    OtherQuantity = 0x2000,
    RunningPoint = 0x40000,
    FollowsCompass = 0x80000,
    DiagramShown = 0x100000,
    KeepsPlanes = 0x200000, // those given with the elements
    SwitchDiagram = 0x400000,
    ByLength = 0x800000,
    Logarithmic = 0x1000000,
    InOwnPlanes = 0x2000000,
    InViews = 0x4000000, // combs show themselves
    QuickMode = 0x8000000,
    MinimumValues = 0x10000000,
    MaximumValues = 0x20000000,
    VariableAmplitude = 0x40000000
  };

  VEXKyCurvatureAnalysis(VEXKyCurvatureParameters* = nullptr, int dialogStyle = 1, int combArgument = 1,
                         int withoutCompass = 0, int withDialog = 1, VEXFrmEditor* = nullptr,
                         unsigned char withQuickMode = 0);
  explicit VEXKyCurvatureAnalysis(VEXKyCurvatureAnalysisConstrucDef*);
  VEXKyCurvatureAnalysis(const VEXKyCurvatureAnalysis&) = delete;
  VEXKyCurvatureAnalysis& operator=(const VEXKyCurvatureAnalysis&) = delete;
  ~VEXKyCurvatureAnalysis() override;

  // The operations of VEXIKyCurvatureAnalysis, where they are described
  static const char* ANALYSIS_UPDATE() { return VEXIKyCurvatureAnalysis::ANALYSIS_UPDATE(); }
  static const char* ANALYSIS_OK() { return VEXIKyCurvatureAnalysis::ANALYSIS_OK(); }
  static const char* ANALYSIS_CANCEL() { return VEXIKyCurvatureAnalysis::ANALYSIS_CANCEL(); }
  static const char* ANALYSIS_CLOSE_DIAGRAM() { return VEXIKyCurvatureAnalysis::ANALYSIS_CLOSE_DIAGRAM(); }
  static const char* CONTEXTUAL_MENU_SELECTED() { return VEXIKyCurvatureAnalysis::CONTEXTUAL_MENU_SELECTED(); }
  static const char* COMPASS_MODIFICATION() { return VEXIKyCurvatureAnalysis::COMPASS_MODIFICATION(); }
  static const char* REFRESH_VISU_REQUESTED() { return VEXIKyCurvatureAnalysis::REFRESH_VISU_REQUESTED(); }

  HRESULT SetSoftwareConfiguration(VEXSoftwareConfiguration*);
  HRESULT SetComputationActivity(VEXKyActivity);
  void SetEditor(VEXFrmEditor*);
  void GetRep(VEX3DBagRep&);
  void GetListOfRep(VEXListPtr<VEX3DBagRep>&); // appends; only of what SetElementsToBeAnalyzed gave
  void SetVisibility(int show, int publish);

  void AddCurves(const VEXListPtrVEXCurve*, const VEXListPtrVEXEdge*, VEXListPtrVEXMathPlane*);
  void AddCurves(const VEXListPtrVEXEdge*, VEXListPtrVEXMathPlane*);
  void ReplaceCurve(int element, VEXEdge*);
  void ReplaceCurve(int element, VEXCurve*);
  int TestCurve(VEXCurve*);
  void CleanUp();

  VEXKyCurvatureParameters* GetParameters() { return &_parameters; }
  void SetParameters(const VEXKyCurvatureParameters*);
  void SetTitle(VEXUnicodeString&);

  void CreatePointAnalysis(int element, double position, int wire, unsigned char percentage);
  void RemovePointAnalysis();
  void RefreshAnalysis(int element);
  int AddContextualMenuText(VEXUnicodeString&);
  void GetItemSelected(int& item, int& element);

  void CleanDependencies();
  void DeleteDiagram();
  void SetDiagramVisibility(int);
  void ReadCompass();
  VEXKyNotification* GetEndNotification() { return _endNotification; }
  void SetProjectionPlane(VEXMathPlane*, int refresh);
  void DialogDeleted();

  HRESULT SetElementsToBeAnalyzed(VEXListPtrVEXBody*, VEXListValVEXISpecObject_var*);
  int IsUpToDate(const VEXListPtrVEXBody*, const VEXListPtrVEXCurve*, const VEXListPtrVEXEdge*,
                 const VEXListPtrVEXMathPlane*, const VEXListValVEXISpecObject_var*);
  void UnreferenceCurvatureCombRep();
  void SetSpecificRepsContainer(VEXIKyRepsContainer*);
  void SetPositioningTransfo(const VEXMathTransformation&);

private:
  using Element = VEXKyCurvatureElement;
  struct Input { // a curve as it was given
    VEXCurve* curve;
    VEXEdge* edge; // null possible
    VEXCrvLimits limits;
    const VEXMathPlane* plane; // null possible
    int group;                 // those of one may form a wire
    unsigned colour;           // of its feature
  };
  struct Wire { // of one element or of several that follow each other
    std::vector<Element*> elements;
    unsigned featureColour;
    VEXMathVector direction; // in which it starts, the way it runs
  };
  struct Place {
    Element* element = nullptr;
    double parameter = 0;
  };

  void Initialise(const VEXKyCurvatureParameters* given, int dialogStyle, int withoutCompass);
  void ReadSettings();
  void WriteSettings();
  HRESULT CreateQuickModeParameters();
  void Publish(const char* event) { GetCallbackManager()->DispatchCallbacks(event); }
  void EditorClosed(const char*, void*, VEXNotification*, void*, int);
  bool Has(unsigned flags) const { return _parameters.GetFlag(flags); } // any of them

  // The compass
  void LeaveCompass();
  void TakeCompassPlane();
  void CompassMoved(const char*, void*, VEXNotification*, void*, int);

  // The panel
  void ShowDialog();
  void HideDialog(bool isShown);
  void TellDialog();
  void EndDialog();
  void DialogAccepted(VEXCommand*, VEXNotification*, void*);
  void DialogCancelled(VEXCommand*, VEXNotification*, void*);
  void DialogChanged(VEXCommand*, VEXNotification*, void*);

  // The elements
  Element* GetElement(int number) const; // from 1; null without it
  int GetNumber(const Element&) const;
  std::span<const std::unique_ptr<Element>> GetElements() const; // those in use
  const VEXMathPlane* GetDefaultPlane() const;
  void Analyse(const std::vector<Input>&);
  void AddWire(std::vector<std::pair<const Input*, VEXKyCurvatureRunWayDef>>);
  void Add(const Input&, VEXKyCurvatureRunWayDef, Wire&);
  VEXKyOwned<VEXKyCombManager> MakeComb(int number);
  VEXKyCurvatureRunWayDef ChooseRunWay(VEXCurve*, const VEXCrvLimits&);
  void AppendBodies(std::vector<Input>&) const;
  void Replace(int element, VEXCurve*, VEXEdge*, const VEXCrvLimits&);

  // Computation and combs
  void ChoosePlanes();
  void Compute(const Wire&, const Element* only);
  void Compute(Element&);
  void UpdateCombs();
  unsigned GetCombState() const;
  void UpdateComb(Element&, const VEXMathBox&, unsigned state, VEXUnicodeString& shortTitle);
  void UpdateScale();
  static void SetColour(Element&, unsigned rgba);
  void AskForRedraw() { Publish(REFRESH_VISU_REQUESTED()); }
  void CombPointed(const char*, void*, VEXNotification*, void*, int);
  void CombItemSelected(const char*, void*, VEXNotification*, void*, int);
  void CombAsksForRedraw(const char*, void*, VEXNotification*, void*, int) { AskForRedraw(); }

  // Positions in the diagrams, and where they lead. X is a length or the parameter, each along the run; in a wire of
  // several elements the part of its length; in the older diagram always a part of one.
  double GetToothPosition(Element&, int tooth) const;
  Place FindPlace(Element&, double x) const; // of the element alone
  Place FindPlace(const Wire&, double x) const;
  Wire* GetWire(int number);          // from 1; null without it
  bool IsWhole(const Element&) const; // a wire by itself
  double GetLength(const Wire&) const;
  double GetEndPosition(const Wire&) const;
  double GetOwnPosition(const Wire&, double x, bool isStretched) const;
  double GetLongest() const; // of all wires, in whole millimetres
  static VEXMathPoint GetPoint(const Place&);
  void Mark(const Place&);
  void DropPoints(const std::vector<VEXMathPoint>&) const;

  // The diagrams
  void BringDiagram(); // makes or ends the one that is wanted
  void MakeNewDiagram();
  void MakeOldDiagram(VEXDialog* mainWindow);
  void UpdateDiagram();
  void UpdateNewDiagram();
  void UpdateOldDiagram();
  void ShowInNewDiagram(int number, Wire&);
  std::vector<float> GetPoints(Element&) const; // of its line
  void SetDiagramLabels();
  void DiagramClosed(VEXCommand*, VEXNotification*, void*);
  void DiagramColored(VEXCommand*, VEXNotification*, void*);
  void DiagramHighlighted(VEXCommand*, VEXNotification*, void* on);
  void DiagramCursorMoved(VEXCommand*, VEXNotification*, void*);
  void DiagramDropped(VEXCommand*, VEXNotification*, void*);
  void OldDiagramColored(VEXCommand*, VEXNotification*, void*);
  void OldDiagramCursorMoved(VEXCommand*, VEXNotification*, void*);
  void OldDiagramDropped(VEXCommand*, VEXNotification*, void*);
  void SetCursorActivity(int on);

  VEXKyCurvatureParameters _parameters;
  VEXKyActivity _activity = VEXKyActive;
  const int _combArgument, _hasDialog;
  const bool _hasQuickMode;
  bool _isOldDiagram = false;
  VEXSettingRepository* _settings = nullptr;
  VEXVar<VEXSoftwareConfiguration> _configuration;
  double _tolerance = 0;

  VEXKyCurvatureDialog* _dialog = nullptr;
  VEXKyOwned<VEXKyDlgCurveDiagram> _oldDiagram;
  VEXKyOwned<VEXKy2DDiagram> _diagram;
  VEXUnicodeString _diagramTitle, _shortTitleOfCurvature, _shortTitleOfRadius;
  VEXKyNotification* _endNotification = nullptr;

  std::vector<std::unique_ptr<Element>> _elements; // more than are in use may be kept
  int _count = 0;
  std::vector<Wire> _wires;
  std::vector<VEXBody_var> _bodies;
  std::vector<VEXISpecObject_var> _features;
  int _selected = -1;
  double _position = -1; // last given to the running point

  VEXFrmEditor* _editor;
  int _toEditors = 0;
  VEXVar<VEXFrmLayout> _layout;
  VEXI3DCompass_var _compass;
  int _toCompass = 0;
  VEXIPqxParm_var _maxRadius, _minCurvature;
  VEXIKyRepsContainer_var _container;
  VEXMathTransformation _positioning;
};

/// Registered as the creator of the class; the definition may be null.
VEXBaseUnknown* fctCreateVEXKyCurvatureAnalysis(VEXKyCurvatureAnalysisConstrucDef*);
