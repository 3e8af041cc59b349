#pragma once

#include <array>
#include <memory>
#include <optional>

#include "VEXCommand.h"
#include "VEXI3DCompass.h"
#include "VEXIKyCurvatureAnalysis.h"
#include "VEXIKyRepsContainer.h"
#include "VEXIPqxParm.h"
#include "VEXMathPoint.h"
#include "VEXTemporary.h"

class VEXIKyDatumFactory;
class VEXKy2DDiagram;
class VEXKyCombManager;
class VEXKyCurvatureDialog;
class VEXKyCurvatureFunctional;
class VEXKyDlgCurveDiagram;
class VEXSettingRepository;
enum VEXKyCurvatureRunWayDef : int;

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
  VEXKyCurvatureParameters _parameters;
  VEXKyNotification* _endNotification = nullptr;
};

/// Registered as the creator of the class; the definition may be null.
VEXBaseUnknown* fctCreateVEXKyCurvatureAnalysis(VEXKyCurvatureAnalysisConstrucDef*);
