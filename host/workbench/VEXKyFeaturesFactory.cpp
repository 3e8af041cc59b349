/*
 * Creates features in a part container, puts them in their place in the tree and deletes them. The
 * creators of points, directions and isoparametric curves get a bare feature from Make and leave
 * its update to the caller, while a 3D curve is filled and updated on the spot. Insert is a
 * separate step that places a feature next to the current one. The table at the end binds both
 * factories to their interfaces.
 */
#include "VEXBRepDecode.h"
#include "VEXError.h"
#include "VEXFillDictionary.h"
#include "VEXIDescendants.h"
#include "VEXIFeaturize.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyDynAnalysisFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIPHKTool.h"
#include "VEXKyContainerFactory.h"
#include "VEXPHKPosition.h"

namespace {

class VEXKyFeaturesFactory : public VEXKyContainerFactory<VEXKyFeaturesFactory, VEXIKyFeaturesFactory> {
public:
  VEXISpecObject_var CreateBRepFeature(VEXCell* cell, const VEXISpecObject_var& support) override {
    const VEXIFeaturize_var access(VEXBRepDecode(VEXCell_var(cell), VEXIGeometricalElement_var(support)));
    return access ? access->Featurize(0) : VEXISpecObject_var();
  }

  HRESULT Insert(const VEXISpecObject_var& feature, int, VEXISpecObject_var& out) override {
    const VEXISpecObject_var current = Container().current;
    // The father is current itself if it answers VEXIPHKTool, else the father of current. Without
    // a current feature it is null, and the part takes its place below.
    const VEXISpecObject_var father = current && VEXIPHKTool_var(current)
                                          ? current
                                          : VEXISpecObject_var::Take(current ? current->GetFather() : nullptr);
    const VEXIDescendants_var place(father ? father : VEXISpecObject_var(Container().GetPart()));
    // Tested before Append, so that a refused call leaves the tree and out as they were.
    if (!feature || !place)
      return E_FAIL;
    place->Append(feature);
    // A position of 0 skips the move, and the feature stays where Append put it. With current at
    // position 2 the feature is sent to 3, directly behind it.
    if (const int position = place->GetPosition(current))
      place->SetPosition(feature, position + 1);
    out = feature;
    return S_OK;
  }

  HRESULT Delete(const VEXISpecObject_var& feature) override { return RemoveFeature(feature); }

  void Update(const VEXISpecObject_var& feature) override {
    if (feature)
      feature->Update();
  }

  VEXIKyPoint_var CreateCartesianPoint() override { return VEXIKyPoint_var(Make("VEXPHKPoint")); }
  VEXIKyPoint_var CreatePointOnCurve(const VEXISpecObject_var& curve, double ratio) override {
    const VEXSpecObject_var point = Make("VEXPHKPointOnCurve");
    const VEXPHKPosition_var position(point);
    if (!position)
      return {};
    position->number.Write(ratio);
    const VEXIKyPoint_var onCurve(point);
    // SetSupport fills the attribute Curve and runs no update itself, so the point still has to be
    // updated by whoever asked for it.
    onCurve->SetSupport(curve);
    return onCurve;
  }
  VEXIKyPoint_var CreatePointOnSurface() override { return VEXIKyPoint_var(Make("VEXPHKPointOnSurface")); }
  VEXIKyIsoparamCurve_var CreateIsoparamCurve() override {
    return VEXIKyIsoparamCurve_var(Make("KyIsoparamCurveFeature"));
  }
  VEXIPHKDirection_var CreateDirection() override { return VEXIPHKDirection_var(Make("VEXPHKDirection")); }
  VEXIPqxParm_var CreateReal(double value) override {
    const VEXIPqxParmFactory_var parms(&Container());
    return parms ? parms->CreateReal("", value) : VEXIPqxParm_var();
  }

  VEXISpecObject_var Create3DCurve(const VEXListValVEXISpecObject_var& points) override {
    const VEXSpecObject_var curve = Container().Create(*VEXStartUp::Find("Ky3DCurveFeature"), "");
    curve->GetAttribute("Points")->values = {points.begin(), points.end()};
    try {
      curve->Update();
    } catch (const VEXError&) {
      // Without this, a curve that can't be built from the points would stay in the container
      // after the caller got the error.
      Container().Remove(*curve);
      throw;
    }
    return VEXISpecObject_var(curve);
  }

private:
  VEXSpecObject_var Make(const char* type) const { // null in a part that is closed
    return Container().GetDocument() ? Container().Create(*VEXStartUp::Find(type), "") : VEXSpecObject_var();
  }
};

class VEXKyDynAnalysisFactory : public VEXKyContainerFactory<VEXKyDynAnalysisFactory, VEXIKyDynAnalysisFactory> {
public:
  HRESULT Delete(const VEXISpecObject_var& analysis) override { return RemoveFeature(analysis); }
};

const VEXFillDictionary boundFeatures[]{
    {VEXKyFeaturesFactory::MetaObject(), VEXIKyFeaturesFactory::MetaObject()},
    {VEXKyDynAnalysisFactory::MetaObject(), VEXIKyDynAnalysisFactory::MetaObject()},
};

} // namespace
