/*
 * Lets tests convert circles, cylinder faces and splines into other curves and surfaces, steer the
 * conversion through its panel, and examine what comes out. Convert hands over the bodies, runs
 * the manager and opens the panel, in which Ask then types the wishes. Sample and KnotsOf read the
 * resulting geometry, while CountNews and TextsIn tell what was announced and drawn. The manager
 * is held by a plain pointer, so the fixture ends it itself.
 */
#pragma once

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <TopoDS_Face.hxx>
#include <gp_Cylinder.hxx>

#include "Cells.h"
#include "ShapesInView.h"
#include "VEXKernelBridge.h"
#include "VEXKyApproxManager.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"

/// What is wanted of the result, 0: nothing.
struct Wanted {
  double tolerance;
  int order, segments;
};

/// A command has its elements converted, and a person sees the panel.
class ApproxManager : public ShapesInView {
protected:
  ~ApproxManager() override { manager->RequestDelayedDestruction(); }

  VEXBody* Make(const TopoDS_Shape& shape) { return VEXBodyOf(hand.Factory(), shape); }
  VEXBody* Circle(double radius = 40) {
    return Make(BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2(gp_Pnt(50, 50, 0), gp::DZ()), radius)));
  }
  /// A quarter, round an axis along x.
  VEXBody* Pipe(double y = 0) {
    const gp_Ax3 axes(gp_Pnt(0, y, 0), gp::DX());
    // A quarter turn of radius 30, from x = 0 to 80; another y moves the whole pipe sideways.
    return Make(BRepBuilderAPI_MakeFace(gp_Cylinder(axes, 30), 0, M_PI / 2, 0, 80).Face());
  }
  VEXBody* Spline() { return FindBodyInSpec(hand.AddCurve({{0, 0, 0}, {30, 60, 0}, {60, -60, 0}, {100, 0, 0}})); }

  VEXListPtrVEXBody Convert(std::initializer_list<VEXBody*> bodies) {
    VEXListPtrVEXBody elements;
    for (VEXBody* body : bodies)
      elements.Append(body);
    manager->SetElementsToConvert(elements, {});
    manager->Run();
    manager->SetPanelVisibility(VEXDlgShow);
    return manager->GetListOfBodies();
  }
  // Elements are counted from 1.
  VEXBody* Result(int element = 1) const { return manager->GetListOfBodies()[element]; }
  /// Of its faces or, without any, of its edges, evenly in their parameters.
  static std::vector<VEXMathPoint> Sample(const VEXBody* body) {
    std::vector<VEXMathPoint> points;
    for (const VEXFace* face : All<VEXFace>(body)) {
      VEXSurLimits limits;
      face->GetLimits(limits);
      // One counter walks a grid of 31 by 31: k / 31 is the row and k % 31 the column. Divided by
      // 30.0 they run from 0 to 1 with both borders included, so k = 960 gives (1, 1).
      for (int k = 0; k < 31 * 31; ++k) {
        VEXSurParam at;
        at.SetParam(k / 31 / 30.0, k % 31 / 30.0, limits);
        points.push_back(face->GetSurface()->EvalPoint(at));
      }
    }
    if (!points.empty())
      return points;
    for (VEXEdge* edge : All<VEXEdge>(body)) {
      VEXCrvParam start, end, at;
      VEXCurve* curve = nullptr;
      GetLimitsOfEdge(edge, curve, start, end);
      for (int k = 0; k <= 200; ++k) {
        at.SetParam(k / 200.0, start, end);
        points.push_back(curve->EvalPoint(at));
      }
    }
    return points;
  }
  static std::vector<const VEXKnotVector*> KnotsOf(const VEXBody* body) {
    // A face gives two entries, U before V; an edge gives one, and edges count only when there is
    // no face.
    std::vector<const VEXKnotVector*> knots;
    for (const VEXFace* face : All<VEXFace>(body))
      for (const VEXKnotVector* one : {face->GetSurface()->GetKnotVectorU(), face->GetSurface()->GetKnotVectorV()})
        knots.push_back(one);
    if (knots.empty())
      for (VEXEdge* edge : All<VEXEdge>(body))
        knots.push_back(GetFirstCurve(edge)->GetKnotVector());
    return knots;
  }

  VEXKyApproxManager* Open() {
    // The mode is switched off before the manager is built, so that it starts with several
    // segments allowed.
    settings->SetSingleSegmentMode(0, 1);
    return new VEXKyApproxManager(&ear, 0, nullptr);
  }
  void Renew() {
    manager->RequestDelayedDestruction();
    manager = Open();
  }
  void TypeBoth(const char* u, const char* v, int number) {
    for (const char* spinner : {u, v})
      hand.Type(spinner, std::to_string(number).c_str());
  }
  void Ask(const Wanted& wanted) {
    // A field left at 0 touches neither its check nor its spinners. Each check is pushed before
    // its numbers are typed.
    if (wanted.tolerance > 0) {
      settings->SetToleranceDevValue(1, 1);
      hand.Push("TolerCheck");
      // The number is written with six decimals, so 0.001 is typed as 0.001000.
      hand.Type("TolerSpinner", std::to_string(wanted.tolerance).c_str());
    }
    if (wanted.order) {
      hand.Push("OrdersCheck");
      TypeBoth("OrderUSpinner", "OrderVSpinner", wanted.order);
    }
    if (wanted.segments) {
      hand.Push("SegmentCheck");
      TypeBoth("SegmentUSpinner", "SegmentVSpinner", wanted.segments);
    }
  }
  int CountNews(const char* name = "VEXKyApproxModifyNotification") {
    // Reading empties the witness: each call counts what came since the last one, and news under
    // other names is lost with it.
    const std::vector<std::string> heard = ear.Heard();
    return static_cast<int>(std::ranges::count_if(heard, [&](const std::string& one) { return one.ends_with(name); }));
  }
  std::vector<std::string> TextsIn(unsigned colour) const {
    std::vector<std::string> texts;
    for (const VEXDrawnItem& item : Writings())
      if (item.attributes.GetColor() == colour)
        texts.push_back(item.text.ConvertToChar());
    return texts;
  }

  // Must stay before the manager, whose initialiser calls Open and uses this pointer.
  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  VEXKyApproxManager* manager = Open();
};
