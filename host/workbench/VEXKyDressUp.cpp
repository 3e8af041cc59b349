/*
 * Draws the control points of splines in a feature's body, and the places where their arcs and
 * patches meet. ControlPoints and Segments both go through the cells with EachSpline, gather
 * coordinates and add them to the rep under a kind of their own. Tuning holds a switch on the
 * dress-up data, which ControlPoints asks before it draws; a change of it is passed on to the
 * visualization of the father feature. The constants at the end declare the data types and bind
 * the classes to their interfaces when the library is loaded.
 */
#include "VEX3DLineGP.h"
#include "VEX3DMarkerGP.h"
#include "VEXCell.h"
#include "VEXFeatureFace.h"
#include "VEXFeatureResult.h"
#include "VEXFloats.h"
#include "VEXIKyCtrlPointsVisu.h"
#include "VEXIKyDressUpVisuTunning.h"
#include "VEXIKySegmentVisu.h"
#include "VEXIOsmExtendable.h"
#include "VEXNurbs.h"
#include "VEXSurfacicRep.h"
#include "VEXVisManager.h"

namespace {

constexpr char DataType[] = "VEXDressUpDataExt", DressUpCatalogue[] = "VEXKyDataExtensionStartUps.feat";
constexpr const char* TypesOfData[] = {"VEXDressUpDataCurveExt", "VEXDressUpDataSurfaceExt"};
constexpr int ControlPointKind = 4, SegmentKind = 5; // among the elements of a feature's rep

class Tuning : public VEXFeatureFace<Tuning, VEXIKyDressUpVisuTunning> {
public:
  static constexpr const char* Extends = DataType;
  HRESULT SetControlPointsDrawn(int drawn) override {
    // The new value is stored in any case, but the father is only told when it differs. Setting
    // the same value twice causes no second update.
    if (std::exchange(_drawn, drawn != 0) != (drawn != 0) && Feature().GetFatherFeature())
      VEXVisManager::GetVisManager()->Inform(
          VEXModifyUpdate(Feature().GetFatherFeature(), VEXIKyCtrlPointsVisu::ClassId()));
    return S_OK;
  }
  int AreControlPointsDrawn() override { return _drawn; }

private:
  bool _drawn = true;
};

bool AreControlPointsDrawn(VEXSpecObject& feature) {
  const VEXIOsmExtendable_var data(&feature);
  // One extension that says no hides the points of the whole feature. One that isn't there counts
  // as a yes.
  return std::ranges::all_of(TypesOfData, [&](const char* type) {
    // Type and catalogue go into one name, each in backquotes:
    // `VEXDressUpDataCurveExt`@`VEXKyDataExtensionStartUps.feat`.
    const std::string lateType = std::string("`") + type + "`@`" + DressUpCatalogue + "`";
    const VEXIKyDressUpVisuTunning_var tuning(
        VEXBaseUnknown_var::Take(data->GetExtension(lateType.c_str(), VEXIKyDressUpVisuTunning::ClassName())));
    return !tuning || tuning->AreControlPointsDrawn();
  });
}

/// All splines of this class in the feature's cells.
template <class Spline, class F> void EachSpline(VEXSpecObject& feature, int dimension, F act) {
  // The feature must have a body, which both callers check first. Cells with any other geometry
  // are passed over.
  VEXListPtrVEXCell cells;
  feature.GetBody()->GetAllCells(cells, dimension);
  for (VEXCell* cell : cells)
    if (auto* spline = dynamic_cast<Spline*>(VEXFeatureResult::GetGeometry(*cell, Spline::MetaObject())))
      act(*spline);
}

using Coordinates = std::vector<float>; // x, y, z, x …
void AddMarkers(VEXSurfacicRep& rep, const Coordinates& points, VEXSymbolType symbol, int kind) {
  // Three floats make a point, so 12 of them give 4 markers. Without points no element is added.
  if (!points.empty())
    rep.AddGeomElt(new VEX3DMarkerGP(points.data(), static_cast<int>(points.size() / 3), symbol), kind);
}

class ControlPoints : public VEXFeatureFace<ControlPoints, VEXIKyCtrlPointsVisu> {
public:
  void Draw(VEXSurfacicRep& rep) override {
    if (!Feature().GetBody() || !AreControlPointsDrawn(Feature()))
      return;
    Coordinates poles;
    VEXMathPoint pole;
    // Rows and columns of control points count from 1 up to and including the number of vertices.
    EachSpline<VEXNurbsSurface>(Feature(), 2, [&](const VEXNurbsSurface& surface) {
      for (int i = 1; i <= surface.GetKnotVectorU()->GetNumberOfVertices(); ++i)
        for (int j = 1; j <= surface.GetKnotVectorV()->GetNumberOfVertices(); ++j)
          surface.GetOneControlPoint(i, j, pole), VEXAppendFloats(poles, pole);
    });
    // Curves count only where the feature is nothing but curves. Otherwise the edges of a surface
    // would add points of their own.
    if (VEXFeatureResult::GetDimension(Feature()) == 1)
      EachSpline<VEXNurbsCurve>(Feature(), 1, [&](const VEXNurbsCurve& curve) {
        for (int i = 1; i <= curve.GetKnotVector()->GetNumberOfVertices(); ++i)
          curve.GetOneControlPoint(i, pole), VEXAppendFloats(poles, pole);
      });
    AddMarkers(rep, poles, VEXSymbolPlus, ControlPointKind);
  }
};

class Segments : public VEXFeatureFace<Segments, VEXIKySegmentVisu> {
public:
  void Draw(VEXSurfacicRep& rep) override {
    if (!Feature().GetBody())
      return;
    // Two sets of lines: at the inner knots of U along V, and at those of V along U.
    EachSpline<VEXNurbsSurface>(Feature(), 2, [&](const VEXNurbsSurface& surface) {
      AddLines(rep, surface, *surface.GetKnotVectorU(), *surface.GetKnotVectorV(), true);
      AddLines(rep, surface, *surface.GetKnotVectorV(), *surface.GetKnotVectorU(), false);
    });
    Coordinates joints;
    if (VEXFeatureResult::GetDimension(Feature()) == 1)
      EachSpline<VEXNurbsCurve>(Feature(), 1, [&](const VEXNurbsCurve& curve) {
        // The first and last knots are the ends of the curve, where nothing meets. Knots at 0, 1
        // and 2 give one marker at 1, and a single arc gives none.
        for (int i = 2; i < curve.GetKnotVector()->GetNumberOfKnots(); ++i)
          VEXAppendFloats(joints, curve.EvalPoint(curve.CreateParam(curve.GetKnotVector()->GetKnot(i))));
      });
    AddMarkers(rep, joints, VEXSymbolFullCircle, SegmentKind);
  }

private:
  /// Where patches meet: at the inner knots, along the other direction.
  static void AddLines(VEXSurfacicRep& rep, const VEXNurbsSurface& surface, const VEXKnotVector& knots,
                       const VEXKnotVector& along, bool areOfU) {
    constexpr int steps = 16; // of an arc
    std::vector<double> places;
    // Each arc adds its start and 15 places inside, but not its end, which is the start of the
    // next. Three knots make two arcs and, with the last knot added below, 33 places.
    for (int arc = 1; arc < along.GetNumberOfKnots(); ++arc)
      for (int step = 0; step < steps; ++step)
        places.push_back(std::lerp(along.GetKnot(arc), along.GetKnot(arc + 1), double(step) / steps));
    places.push_back(along.GetKnot(along.GetNumberOfKnots()));
    // Inner knots only, as for curves: a surface of one patch gets no lines.
    for (int i = 2; i < knots.GetNumberOfKnots(); ++i) {
      const std::vector<double> knot{knots.GetKnot(i)};
      VEXMathGridOfPoints points;
      // U comes first, so the single knot changes places with the list. The grid has one row or
      // one column, and the loops below read either in the order of the line.
      surface.EvalGrid(areOfU ? knot : places, areOfU ? places : knot, &points, nullptr);
      Coordinates line;
      for (int row = 0; row < points.GetNbRows(); ++row)
        for (int column = 0; column < points.GetNbColumns(); ++column)
          VEXAppendFloats(line, points(row, column));
      rep.AddGeomElt(new VEX3DLineGP(line.data(), static_cast<int>(line.size() / 3), 1, 1), SegmentKind);
    }
  }
};

// Defined before the bindings, as constants of one file are initialized in this order. Within it,
// the base type is declared before the two that derive from it.
const bool areDeclared = [] {
  VEXStartUp::Declare(DataType, DressUpCatalogue);
  for (const char* type : TypesOfData)
    VEXStartUp::Declare(type, DressUpCatalogue, DataType);
  return true;
}();
const VEXFillDictionary boundDressUp[]{VEXBind<Tuning, VEXIKyDressUpVisuTunning>(),
                                       VEXBind<ControlPoints, VEXIKyCtrlPointsVisu>(),
                                       VEXBind<Segments, VEXIKySegmentVisu>()};

} // namespace
