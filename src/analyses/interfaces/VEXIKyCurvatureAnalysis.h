/*
 * Declares the operations of an analysis that draws curvature combs along curves, and an adapter
 * that offers them on a class that need not derive from the interface. The interface is purely
 * abstract, apart from static functions that name the events it publishes. A call on the interface
 * reaches the adapter, which passes the same arguments to the object behind it and returns its
 * answer, without adding checks or state of its own. A new operation therefore has to be added in
 * the interface, in the adapter and in the class; if the adapter lacks it, it stays abstract and
 * cannot be created.
 */
#pragma once

#include "VEX3DBagRep.h"
#include "VEXEdge.h"
#include "VEXFillDictionary.h"
#include "VEXISpecObject.h"
#include "VEXKyActivity.h"
#include "VEXKyCurvatureParameters.h"
#include "VEXKyEventName.h"
#include "VEXMathTransformation.h"
#include "VEXSoftwareConfiguration.h"
#include "VEXUnicodeString.h"

// Used only through pointers here, so a declaration is enough and the headers stay out of files
// that include this one.
class VEXFrmEditor;
class VEXIKyRepsContainer;
class VEXKyNotification;

/// How curves bend, shown by teeth along them. Elements count from 1; -1 stands for all of them or for none.
class VEXIKyCurvatureAnalysis : public VEXClass<VEXIKyCurvatureAnalysis, VEXBaseUnknown> {
public:
  virtual void RequestDelayedDestruction() = 0;

  // Published by the analysis
  static const char* ANALYSIS_UPDATE() { return VEXKyEventName<"VEXKyCurvatureAnalysisANALYSIS_UPDATEEvt">(); }
  // Senders and listeners should both take the name from these functions, because a string typed
  // again with a slip would name another event.
  static const char* ANALYSIS_OK() { return VEXKyEventName<"VEXKyCurvatureAnalysisANALYSIS_OKEvt">(); }
  static const char* ANALYSIS_CANCEL() { return VEXKyEventName<"VEXKyCurvatureAnalysisANALYSIS_CANCELEvt">(); }
  static const char* ANALYSIS_CLOSE_DIAGRAM() {
    return VEXKyEventName<"VEXKyCurvatureAnalysisANALYSIS_CLOSE_DIAGRAMEvt">();
  }
  static const char* CONTEXTUAL_MENU_SELECTED() {
    return VEXKyEventName<"VEXKyCurvatureAnalysisCONTEXTUAL_MENU_SELECTEDEvt">();
  }
  static const char* COMPASS_MODIFICATION() {
    return VEXKyEventName<"VEXKyCurvatureAnalysisCOMPASS_MODIFICATIONEvt">();
  }
  /// The reps that the analysis hands out have changed.
  static const char* REFRESH_VISU_REQUESTED() {
    return VEXKyEventName<"VEXKyCurvatureAnalysisREFRESH_VISU_REQUESTEDEvt">();
  }

  virtual HRESULT SetSoftwareConfiguration(VEXSoftwareConfiguration*) = 0;
  // The activity is passed by value, unlike the configuration, which comes as a pointer.
  virtual HRESULT SetComputationActivity(VEXKyActivity) = 0;
  virtual void SetEditor(VEXFrmEditor*) = 0; // null: the current one
  virtual void GetRep(VEX3DBagRep&) = 0;     // adds the combs to a bag of the owner
  virtual void SetVisibility(int show, int publish) = 0;

  /// Curves need a list of edges, even an empty one, and a plane.
  virtual void AddCurves(const VEXListPtrVEXCurve*, const VEXListPtrVEXEdge*, VEXListPtrVEXMathPlane*) = 0;
  virtual void AddCurves(const VEXListPtrVEXEdge*, VEXListPtrVEXMathPlane*) = 0;
  // The two overloads differ only in the type of pointer, so a bare nullptr is ambiguous; a caller
  // has to pass a typed pointer.
  virtual void ReplaceCurve(int element, VEXEdge*) = 0; // the owner refreshes afterwards
  virtual void ReplaceCurve(int element, VEXCurve*) = 0;
  virtual int TestCurve(VEXCurve*) = 0; // 1: it is analysed
  virtual void CleanUp() = 0;

  virtual VEXKyCurvatureParameters* GetParameters() = 0;
  // Takes const parameters, whereas GetParameters hands out a pointer through which the caller can
  // change them.
  virtual void SetParameters(const VEXKyCurvatureParameters*) = 0;
  virtual void SetTitle(VEXUnicodeString&) = 0; // of the diagram

  // An unsigned char holds 0 to 255, and a larger number wraps silently: 300 would arrive as 44.
  virtual void CreatePointAnalysis(int element, double position, int wire, unsigned char percentage) = 0;
  virtual void RemovePointAnalysis() = 0;
  virtual void RefreshAnalysis(int element) = 0;
  // A text placed third gives 2, so the result can serve directly as an index that counts from 0.
  virtual int AddContextualMenuText(VEXUnicodeString&) = 0; // its position less 1; -1 without combs
  // Both arguments are results, written through the references.
  virtual void GetItemSelected(int& item, int& element) = 0;

  virtual void CleanDependencies() = 0;
  virtual void DeleteDiagram() = 0;
  virtual void SetDiagramVisibility(int) = 0;
  virtual void ReadCompass() = 0;
  virtual VEXKyNotification* GetEndNotification() = 0;             // sent to the father on OK and on cancel
  virtual void SetProjectionPlane(VEXMathPlane*, int refresh) = 0; // null: none
  virtual void DialogDeleted() = 0;

  virtual HRESULT SetElementsToBeAnalyzed(VEXListPtrVEXBody*, VEXListValVEXISpecObject_var*) = 0;
  // The lists are const, so asking cannot alter them, whereas SetElementsToBeAnalyzed takes lists
  // that it may change.
  virtual int IsUpToDate(const VEXListPtrVEXBody*, const VEXListPtrVEXCurve*, const VEXListPtrVEXEdge*,
                         const VEXListPtrVEXMathPlane*, const VEXListValVEXISpecObject_var*) = 0;
  virtual void UnreferenceCurvatureCombRep() = 0;
  virtual void SetSpecificRepsContainer(VEXIKyRepsContainer*) = 0;
  virtual void SetPositioningTransfo(const VEXMathTransformation&) = 0;
};
using VEXIKyCurvatureAnalysis_var = VEXVar<VEXIKyCurvatureAnalysis>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyCurvatureAnalysis : public VEXTIE<VEXIKyCurvatureAnalysis, Class> {
public:
  using VEXTIE<VEXIKyCurvatureAnalysis, Class>::VEXTIE;
  // The adapter is made with new and returned as a plain pointer, so the caller takes charge of
  // it. The signature does not depend on Class, so these functions all fit one type of function
  // pointer.
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKyCurvatureAnalysis(object); }

  // The base depends on the template argument, so Self is found only through this->. The call is
  // resolved against Class at compile time: a missing or incompatible operation there shows up as
  // a build error once the adapter is used.
  void RequestDelayedDestruction() override { this->Self()->RequestDelayedDestruction(); }
  HRESULT SetSoftwareConfiguration(VEXSoftwareConfiguration* configuration) override {
    return this->Self()->SetSoftwareConfiguration(configuration);
  }
  HRESULT SetComputationActivity(VEXKyActivity activity) override {
    return this->Self()->SetComputationActivity(activity);
  }
  void SetEditor(VEXFrmEditor* editor) override { this->Self()->SetEditor(editor); }
  // The bag is passed on by reference, so what the object adds lands in the caller's own bag.
  void GetRep(VEX3DBagRep& bag) override { this->Self()->GetRep(bag); }
  void SetVisibility(int show, int publish) override { this->Self()->SetVisibility(show, publish); }
  void AddCurves(const VEXListPtrVEXCurve* curves, const VEXListPtrVEXEdge* edges,
                 VEXListPtrVEXMathPlane* planes) override {
    // Class has to offer both forms of AddCurves; the number of arguments picks the right one.
    this->Self()->AddCurves(curves, edges, planes);
  }
  void AddCurves(const VEXListPtrVEXEdge* edges, VEXListPtrVEXMathPlane* planes) override {
    this->Self()->AddCurves(edges, planes);
  }
  // The pointer keeps its static type, so an edge reaches the overload for edges and a curve the
  // one for curves.
  void ReplaceCurve(int element, VEXEdge* edge) override { this->Self()->ReplaceCurve(element, edge); }
  void ReplaceCurve(int element, VEXCurve* curve) override { this->Self()->ReplaceCurve(element, curve); }
  int TestCurve(VEXCurve* curve) override { return this->Self()->TestCurve(curve); }
  void CleanUp() override { this->Self()->CleanUp(); }
  VEXKyCurvatureParameters* GetParameters() override { return this->Self()->GetParameters(); }
  void SetParameters(const VEXKyCurvatureParameters* parameters) override { this->Self()->SetParameters(parameters); }
  // The title is not const, so a change made by the object is seen by the caller.
  void SetTitle(VEXUnicodeString& title) override { this->Self()->SetTitle(title); }
  void CreatePointAnalysis(int element, double position, int wire, unsigned char percentage) override {
    this->Self()->CreatePointAnalysis(element, position, wire, percentage);
  }
  void RemovePointAnalysis() override { this->Self()->RemovePointAnalysis(); }
  void RefreshAnalysis(int element) override { this->Self()->RefreshAnalysis(element); }
  int AddContextualMenuText(VEXUnicodeString& text) override { return this->Self()->AddContextualMenuText(text); }
  void GetItemSelected(int& item, int& element) override { this->Self()->GetItemSelected(item, element); }
  void CleanDependencies() override { this->Self()->CleanDependencies(); }
  void DeleteDiagram() override { this->Self()->DeleteDiagram(); }
  void SetDiagramVisibility(int visibility) override { this->Self()->SetDiagramVisibility(visibility); }
  void ReadCompass() override { this->Self()->ReadCompass(); }
  // The pointer comes back just as the object gave it; the adapter neither copies nor releases it.
  VEXKyNotification* GetEndNotification() override { return this->Self()->GetEndNotification(); }
  void SetProjectionPlane(VEXMathPlane* plane, int refresh) override {
    this->Self()->SetProjectionPlane(plane, refresh);
  }
  void DialogDeleted() override { this->Self()->DialogDeleted(); }
  HRESULT SetElementsToBeAnalyzed(VEXListPtrVEXBody* bodies, VEXListValVEXISpecObject_var* features) override {
    // The HRESULT is returned unchanged, so a failure in the object reaches the caller of the
    // interface.
    return this->Self()->SetElementsToBeAnalyzed(bodies, features);
  }
  int IsUpToDate(const VEXListPtrVEXBody* bodies, const VEXListPtrVEXCurve* curves, const VEXListPtrVEXEdge* edges,
                 const VEXListPtrVEXMathPlane* planes, const VEXListValVEXISpecObject_var* features) override {
    // The five lists keep the order of the interface. They have different types, so swapping two
    // by mistake would normally not compile.
    return this->Self()->IsUpToDate(bodies, curves, edges, planes, features);
  }
  void UnreferenceCurvatureCombRep() override { this->Self()->UnreferenceCurvatureCombRep(); }
  void SetSpecificRepsContainer(VEXIKyRepsContainer* container) override {
    this->Self()->SetSpecificRepsContainer(container);
  }
  void SetPositioningTransfo(const VEXMathTransformation& place) override {
    this->Self()->SetPositioningTransfo(place);
  }
};
