/*
 * Checks constraints that make a border of a sheet, or an end of a curve, follow an edge, plane or
 * vertex of another feature. The fixture draws NURBS sheets and curves as datums of a part, finds
 * their edges by the nearest point and creates matches between them. An update brings the
 * followers into place; later a changed net is announced with GeometryChanged, and the matched
 * sheets follow at once. Results are judged by sampled points and normals, by the size of the nets
 * and by undo and redo, which need edits that were made in a step of their own.
 */
#include <gtest/gtest.h>

#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_Copy.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>

#include <functional>
#include <numeric>
#include <random>

#include "LifeCycleObject.h"
#include "Net.h"
#include "VEXDiaNoEngine.h"
#include "VEXDocument.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXFeatureOf.h"
#include "VEXHybAssemble.h"
#include "VEXIBloc.h"
#include "VEXIGeometricalElement.h"
#include "VEXIKyCst.h"
#include "VEXIKyCstFactory.h"
#include "VEXIKyCstMatch.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIKyFreeFormBloc.h"
#include "VEXIKyLocalMechProperties.h"
#include "VEXIKyRootBlocOnPart.h"
#include "VEXIMechanicalProperties.h"
#include "VEXIMfBRep.h"
#include "VEXISpecAttrAccess.h"
#include "VEXIUpdateError.h"
#include "VEXKernelBridge.h"
#include "VEXMMUpdateSettings.h"
#include "VEXSpecTransaction.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"
#include "VEXUpdateUI.h"
#include "VEXXHContext.h"

namespace {

using Poles = std::vector<VEXMathPoint>;

class MatchConstraint : public testing::Test {
protected:
  // The body of a destructor runs before the members are destroyed, so the engine forgets while
  // the document still lives. The actions that Record leaves in the steps hold plain pointers to
  // surfaces of this document.
  ~MatchConstraint() override {
    const VEXEventScope act;
    VEXDiaNoEngine::GetNoEngine()->Forget(nullptr); // there is no editor
  }
  // Members are initialised from top to bottom. The document has to stay first, because the
  // factory and the three interfaces below are taken from it.
  VEXDocument_var document = VEXDocument_var::Take(VEXDocument::CreatePart("Part"));
  VEXGeoFactory* factory = document->GetGeoFactory();
  VEXIKyDatumFactory_var datums{document->GetPartContainer()};
  VEXIKyFeaturesFactory_var features{document->GetPartContainer()};
  VEXIKyCstFactory_var constraints{document->GetPartContainer()};
  VEXTopData data;

  /// A flat sheet over [x, x + 30] × [0, 30], turned about its start.
  VEXISpecObject_var Sheet(double x, double z, double degrees) {
    // The rows go 10 at a time in the direction of the angle, in the plane of x and z. Sheet(0, 2,
    // 20) starts at x = 0, z = 2 and ends at x = 30 · cos 20° = 28.19, z = 2 + 30 · sin 20° =
    // 12.26.
    const double angle = degrees * VEXDegreeToRadian;
    return Sheet({x, 0, z}, {10 * std::cos(angle), 0, 10 * std::sin(angle)});
  }
  /// Flat, 30 wide along y. It has 4 control points across, each a step farther, and so many along y.
  VEXISpecObject_var Sheet(const VEXMathPoint& corner, const VEXMathVector& step = {10, 0, 0}, int along = 4) {
    VEXMathGridOfPoints poles(4, along);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < along; ++j)
        poles.SetPoint(i, j, corner + step * i + VEXMathVector(0, 30.0 * j / (along - 1), 0));
    // A cubic with n control points and simple inner knots has n − 3 arcs: 4 along y give one arc,
    // 40 give 37. The grid and both knot vectors have to agree in these counts.
    return Sheet(VEXKnotVector(3), VEXKnotVector(3, 0, along - 3), poles);
  }
  /// Of 30 × 30 with n × n control points.
  VEXISpecObject_var Flat(const VEXMathPoint& corner, int n) {
    VEXMathGridOfPoints poles(n, n);
    for (int i = 0; i < n; ++i)
      for (int j = 0; j < n; ++j)
        poles.SetPoint(i, j, corner + VEXMathVector(30.0 * i / (n - 1), 30.0 * j / (n - 1), 0));
    return Sheet(VEXKnotVector(3, 0, n - 3), VEXKnotVector(3, 0, n - 3), poles);
  }
  VEXISpecObject_var Sheet(const VEXKnotVector& u, const VEXKnotVector& v, const VEXMathGridOfPoints& poles,
                           const std::vector<double>& weights = {}) {
    // Without weights the surface is polynomial and the pointer is of no use. With weights there
    // has to be one for each control point of the grid.
    VEXNurbsSurface* surface = factory->CreateNurbsSurface(u, v, !weights.empty(), poles, weights.data());
    VEXSurLimits limits;
    surface->GetLimits(limits);
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, &data, surface, limits));
    skin->Run();
    // Taken out after Run, which needs the surface to build the face. The result of the skin is
    // what becomes the datum.
    factory->Remove(surface);
    return datums->CreateDatum("Sheet", skin->GetResult());
  }
  VEXISpecObject_var Plane(const VEXMathPlane& of) {
    VEXPlane* plane = factory->CreatePlane(of);
    // A plane has no end of its own, so the face is given one: from −50 to 50 in both parameters.
    const VEXSurLimits limits(plane->CreateParam(-50, -50), plane->CreateParam(50, 50));
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(factory, &data, plane, limits));
    skin->Run();
    return datums->CreateDatum("Plane", skin->GetResult());
  }
  VEXISpecObject_var Curve(const Poles& poles) {
    // A single arc: n control points need the degree n − 1. Two make a straight line, three a
    // parabola and four a cubic.
    VEXNurbsCurve* curve = factory->CreateNurbsCurve(VEXKnotVector(static_cast<int>(poles.size()) - 1), 0,
                                                     {static_cast<int>(poles.size()), poles.data()}, nullptr);
    const std::unique_ptr<VEXEdgeOperator> edge(new VEXEdgeOperator(factory, &data, curve));
    edge->Run();
    factory->Remove(curve);
    return datums->CreateDatum("Curve", edge->GetResult());
  }
  /// The cell of a feature that lies nearest to a point.
  VEXISpecObject_var Element(const VEXISpecObject_var& feature, int dimension, const VEXMathPoint& near) {
    VEXListPtrVEXCell cells;
    VEXIGeometricalElement_var(feature)->GetBody()->GetAllCells(cells, dimension);
    const auto distance = [&](VEXCell* cell) {
      VEXMathPoint centre;
      cell->GetCentre(centre);
      return centre.DistanceTo(near);
    };
    // The list counts from 1, and the feature must have at least one cell of this dimension: 0 for
    // vertices, 1 for edges, 2 for faces. The point needs only to be nearer to the wanted centre
    // than to the others, so rough heights will do. Where there is a single cell, as with the face
    // of a plane, a default point is enough.
    VEXCell* nearest = cells[1];
    for (VEXCell* cell : cells)
      if (distance(cell) < distance(nearest))
        nearest = cell;
    return features->CreateBRepFeature(nearest, feature);
  }
  /// Lifts the control points of a sheet into waves of these lengths.
  static VEXISpecObject_var Wave(const VEXISpecObject_var& sheet, double alongX, double alongY) {
    // Made for nets of 4 × 4, and the control points count from 1 here. The surface is changed
    // without GeometryChanged, so nobody is told; use it on a fresh sheet, before anything is
    // matched with it.
    VEXNurbsSurface* surface = SurfaceOf(sheet);
    for (int i = 1; i <= 4; ++i)
      for (int j = 1; j <= 4; ++j) {
        VEXMathPoint pole;
        surface->GetOneControlPoint(i, j, pole);
        const double height = 4 * std::sin(pole.x / alongX) * std::cos(pole.y / alongY);
        surface->SetOneControlPoint(i, j, pole + VEXMathVector(0, 0, height));
      }
    return sheet;
  }
  /// Waves over 30 × 30, with n × n control points.
  VEXISpecObject_var Waves(double x, double y, double height, int n = 9) {
    VEXMathGridOfPoints poles(n, n);
    for (int i = 0; i < n; ++i)
      for (int j = 0; j < n; ++j) {
        // The height depends on the place in space and not on the index, so sheets side by side
        // take their parts of the same waves. At the corner (0, 0) it is sin(4/6) · cos(4/7) =
        // 0.52 times the given height, for the sheet that begins there and for those that end
        // there.
        const double u = x + 30.0 * i / (n - 1), v = y + 30.0 * j / (n - 1);
        poles.SetPoint(i, j, {u, v, height * std::sin((u + 4) / 6) * std::cos((v + 4) / 7)});
      }
    return Sheet(VEXKnotVector(3, 0, n - 3), VEXKnotVector(3, 0, n - 3), poles);
  }
  /// A sheet over [0, 30] × [0, 30] is held on all sides.
  void MatchAllSides(const VEXISpecObject_var& patch, const VEXISpecObject_var& left, const VEXISpecObject_var& right,
                     const VEXISpecObject_var& below, const VEXISpecObject_var& above, int continuity) {
    // The middles of the four sides. One point picks both edges, that of the patch and that of the
    // neighbour; a neighbour that is raised a little is still found, as the nearest edge counts.
    const std::pair<VEXISpecObject_var, VEXMathPoint> sides[] = {
        {left, {0, 15, 0}}, {right, {30, 15, 0}}, {below, {15, 0, 0}}, {above, {15, 30, 0}}};
    for (const auto& [target, at] : sides)
      constraints->CreateMatch(Element(patch, 1, at), Element(target, 1, at), continuity);
  }
  /// The side of the source at x is held by the right side of the target.
  VEXISpecObject_var Match(const VEXISpecObject_var& source, double x, double z, const VEXISpecObject_var& target,
                           double targetX, int continuity) {
    return constraints->CreateMatch(Element(source, 1, {x, 15, z}), Element(target, 1, {targetX, 15, 0}), continuity);
  }
  void Update() {
    // The update object is counted by reference, so the deleter releases it instead of deleting
    // it. This also happens when Run throws, which some tests expect.
    const std::unique_ptr<VEXUpdateUI, void (*)(VEXUpdateUI*)> update(VEXUpdateUI::CreateUpdateUI(),
                                                                      [](VEXUpdateUI* it) { it->Release(); });
    update->AddElement(document->GetPart());
    update->Run();
  }
  // The handle is gone on return, and the plain pointer is good as long as the sheet keeps this
  // surface. A match writes into the surface that is there, so tests may hold the pointer over an
  // update.
  static VEXNurbsSurface* SurfaceOf(const VEXISpecObject_var& sheet) { return VEXNurbsSurface_var(sheet); }
  static Poles PolesOf(const VEXISpecObject_var& sheet) {
    // Row after row: with n columns, row r and column c, both counted from 1, end up at (r − 1) ·
    // n + c − 1. In a net of 6 × 6, index 12 is row 3, column 1. Tests that look at single entries
    // rely on this.
    Poles poles;
    const VEXNurbsSurface* surface = SurfaceOf(sheet);
    for (int i = 1; i <= surface->GetKnotVectorU()->GetNumberOfVertices(); ++i)
      for (int j = 1; j <= surface->GetKnotVectorV()->GetNumberOfVertices(); ++j)
        surface->GetOneControlPoint(i, j, poles.emplace_back());
    return poles;
  }
  static Poles PointsOn(const VEXNurbsSurface* surface) {
    Poles points;
    // 21 × 21 places at equal ratios of both parameters, borders included. Since they don't depend
    // on the net, two shapes can be compared point by point even if one has got more knots.
    for (int i = 0; i <= 20; ++i)
      for (int j = 0; j <= 20; ++j)
        points.push_back(surface->EvalPoint(surface->CreateParam(i / 20.0, j / 20.0)));
    return points;
  }
  static Poles PointsOn(const VEXISpecObject_var& sheet) { return PointsOn(SurfaceOf(sheet)); }
  template <class Act> static void InAStep(const Act& act) {
    // The event is opened first and the step inside it, so that what act changes, and what follows
    // from it in this event, is taken back by one undo.
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    act();
  }
  /// The step at work brings the sheet back to this.
  static void Record(const VEXISpecObject_var& sheet, const Net& before) {
    // The action swaps instead of only writing back. After an edit from A to B the first call puts
    // A in place and keeps B, the next one puts B in place and keeps A, so one action serves undo
    // and redo. It has to be recorded while the surface still differs from what the net is to
    // restore, or is about to. Weights are not part of it.
    VEXSpecTransaction::GetCurrent(VEXFeatureOf(sheet)->GetPartContainer())
        ->Record(*VEXFeatureOf(sheet), [surface = SurfaceOf(sheet), former = before]() mutable {
          const Net now(surface);
          surface->Set(former.u, former.v, 0, former.poles, nullptr);
          former = now;
        });
  }
  /// As a command does that brings back what it found.
  static void Write(const VEXISpecObject_var& sheet, const Net& net) {
    VEXNurbsSurface* surface = SurfaceOf(sheet);
    // Before Set, because the net taken here is what undo brings back.
    Record(sheet, Net(surface));
    surface->Set(net.u, net.v, 0, net.poles, nullptr);
    VEXIGeometricalElement_var(sheet)->GeometryChanged();
  }
  /// One step: a control point moves, and who is matched follows.
  static void Drag(const VEXISpecObject_var& sheet, int i, int j, const VEXMathVector& way) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    VEXNurbsSurface* surface = SurfaceOf(sheet);
    // The row and column count from 1. The old net is recorded before the control point moves, and
    // the announcement comes last, when the surface is complete: it lets the followers move within
    // the same step, and the sheet's own matches put their borders right again.
    Record(sheet, Net(surface));
    VEXMathPoint pole;
    surface->GetOneControlPoint(i, j, pole);
    surface->SetOneControlPoint(i, j, pole + way);
    VEXIGeometricalElement_var(sheet)->GeometryChanged();
  }
  struct Block { // of control points
    int row, toRow, column, toColumn;
  };
  /// They go from where the drag began at each move. It becomes one step at its end.
  static void DragByMouse(const VEXISpecObject_var& sheet, const Block& dragged, const VEXMathVector& way, int moves) {
    VEXNurbsSurface* surface = SurfaceOf(sheet);
    const Net before(surface);
    for (int move = 1; move <= moves; ++move) {
      const VEXEventScope event;
      // Begins with the net from before the drag and not with the last result, so that moves do
      // not add up. With a way of 20 and 20 moves, the fifth move puts the points 5 from their
      // start, whatever a match has done to them meanwhile.
      Net net = before;
      // A block counts from 1 and includes both ends, the grid counts from 0. So {2, 2, 1, 6} is
      // row 2 with its columns 1 to 6.
      for (int i = dragged.row - 1; i < dragged.toRow; ++i)
        for (int j = dragged.column - 1; j < dragged.toColumn; ++j)
          net.poles(i, j) = net.poles(i, j) + way * move / moves;
      surface->Set(net.u, net.v, 0, net.poles, nullptr);
      VEXIGeometricalElement_var(sheet)->GeometryChanged();
    }
    // No step is opened while the mouse moves. The single one made here gets the net from before
    // the first move, so one undo takes back the whole drag.
    InAStep([&] { Record(sheet, before); });
  }
  /// Its control points, where this puts them.
  static Net Changed(const VEXISpecObject_var& sheet, const std::function<VEXMathPoint(const VEXMathPoint&)>& to) {
    // A net of its own: the sheet stays as it is until somebody sets this on its surface.
    Net net(SurfaceOf(sheet));
    for (int i = 0; i < net.poles.GetNbRows(); ++i)
      for (int j = 0; j < net.poles.GetNbColumns(); ++j)
        net.poles(i, j) = to(net.poles(i, j));
    return net;
  }
  /// In one step all their control points go where this tells.
  static void Reshape(const std::vector<VEXISpecObject_var>& sheets,
                      const std::function<VEXMathPoint(const VEXMathPoint&)>& to) {
    InAStep([&] {
      for (const VEXISpecObject_var& sheet : sheets) {
        const Net net = Changed(sheet, to);
        SurfaceOf(sheet)->Set(net.u, net.v, 0, net.poles, nullptr);
      }
      // Announced in a second pass, when all nets are in place. Otherwise a sheet would follow a
      // neighbour that has moved while it has its own old shape, and then be overwritten or pulled
      // away.
      for (const VEXISpecObject_var& sheet : sheets)
        VEXIGeometricalElement_var(sheet)->GeometryChanged();
    });
  }
  static void Undo() { VEXDiaNoEngine::GetNoEngine()->UserUndo(); }
  static void Redo() { VEXDiaNoEngine::GetNoEngine()->UserRedo(); }

  /// Neighbours, the second one beyond the high end of u or v of the first, touch, with so many degrees between them.
  static void ExpectJoined(const VEXISpecObject_var& low, const VEXISpecObject_var& high, bool isAlongU,
                           double mostDegrees, double from = 0) {
    const VEXNurbsSurface *a = SurfaceOf(low), *b = SurfaceOf(high);
    double gap = 0, angle = 0;
    bool folds = false;
    // 81 places along the joint. A value of 0.3 for from leaves out the ends and looks at 0.3 to
    // 0.7. The extra 0.001 makes sure that the last place is not lost to rounding when the steps
    // are added up.
    for (double at = from; at <= 1.001 - from; at += 0.0125) {
      const VEXSurParam end = isAlongU ? a->CreateParam(1, at) : a->CreateParam(at, 1);
      const VEXSurParam start = isAlongU ? b->CreateParam(0, at) : b->CreateParam(at, 0);
      VEXMathDirection its, own;
      a->EvalNormal(end, its);
      b->EvalNormal(start, own);
      gap = std::max(gap, a->EvalPoint(end).DistanceTo(b->EvalPoint(start)));
      // The length of the cross product is the sine of the angle. Rounding can lift it above 1,
      // where asin has no value, hence the limit. The sine is the same for normals that point
      // against each other, so a fold is noted separately by the sign of the scalar product.
      angle = std::max(angle, std::asin(std::min(1.0, (its ^ own).Norm())) / VEXDegreeToRadian);
      folds = folds || its * own < 0;
    }
    EXPECT_LE(gap, 1e-3);
    EXPECT_LE(angle, mostDegrees);
    // With 90 degrees the caller asks for touching borders and nothing more, as for a continuity
    // of 1. Folds do not matter then.
    EXPECT_FALSE(folds && mostDegrees < 90);
  }
  static void ExpectSame(const VEXISpecObject_var& sheet, const Poles& expected) {
    const Poles poles = PolesOf(sheet);
    // Nets of different size can't be compared. A failure here leaves this helper, but the test
    // that called it goes on.
    ASSERT_EQ(poles.size(), expected.size());
    for (std::size_t i = 0; i < poles.size(); ++i)
      EXPECT_LE(poles[i].DistanceTo(expected[i]), 1e-6) << i;
  }
  static void MoveBy(const VEXISpecObject_var& sheet, double z) {
    // Lifts rows and columns 1 to 4, which is the whole of a net of 4 × 4. Unlike Drag it opens no
    // step and records nothing, so a later undo reaches past it to the step before.
    VEXNurbsSurface* surface = SurfaceOf(sheet);
    for (int i = 1; i <= 4; ++i)
      for (int j = 1; j <= 4; ++j) {
        VEXMathPoint pole;
        surface->GetOneControlPoint(i, j, pole);
        surface->SetOneControlPoint(i, j, pole + VEXMathVector(0, 0, z));
      }
    VEXIGeometricalElement_var(sheet)->GeometryChanged();
  }
  /// Along the side u of a sheet: it lies on x and z, and is as flat as a plane there.
  static void ExpectFlatAt(const VEXISpecObject_var& sheet, double u, double x, double z) {
    const VEXNurbsSurface* surface = SurfaceOf(sheet);
    // Both ends of the side and a place between them. The normal may point up or down, as the sign
    // depends on the directions of u and v.
    for (const double v : {0.0, 0.3, 1.0}) {
      const VEXSurParam at = surface->CreateParam(u, v);
      VEXMathDirection normal;
      surface->EvalNormal(at, normal);
      EXPECT_NEAR(surface->EvalPoint(at).x, x, 1e-3);
      EXPECT_NEAR(surface->EvalPoint(at).z, z, 1e-3);
      EXPECT_NEAR(std::abs(normal.z), 1, 1e-6);
    }
  }
};

/// Four sheets round a corner. The second and the third are matched to the first, the fourth to these two.
class SheetsRoundACorner : public MatchConstraint {
protected:
  void MatchAll(int continuity) {
    const auto match = [&](int source, int target, const VEXMathPoint& at) {
      constraints->CreateMatch(Element(sheets[source], 1, at), Element(sheets[target], 1, at), continuity);
    };
    // Sheet 0 follows nobody and leads the others. What is done to it reaches sheet 3 in two ways,
    // over sheet 1 and over sheet 2, which meet at the corner (30, 30).
    match(1, 0, {30, 15, 0});
    match(2, 0, {15, 30, 0});
    match(3, 1, {45, 30, 0});
    match(3, 2, {30, 45, 0});
    Update();
  }
  void ExpectAllJoined(double mostDegrees) const {
    ExpectJoined(sheets[0], sheets[1], true, mostDegrees);
    ExpectJoined(sheets[0], sheets[2], false, mostDegrees);
    ExpectJoined(sheets[1], sheets[3], false, mostDegrees);
    ExpectJoined(sheets[2], sheets[3], true, mostDegrees);
  }
  const VEXISpecObject_var sheets[4] = {Sheet({0, 0, 0}), Sheet({30, 0, 0}), Sheet({0, 30, 0}), Sheet({30, 30, 0})};
};

/// A flat sheet of 40 × 40 with square nets of control points, among sheets that are cut from one vault.
class SheetInAVault : public MatchConstraint {
protected:
  VEXISpecObject_var Flat(const std::vector<double>& weights = {}) {
    VEXMathGridOfPoints poles(6, 6);
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 6; ++j)
        poles.SetPoint(i, j, {8.0 * i, 8.0 * j, 0});
    return Sheet(VEXKnotVector(3, 0, 3), VEXKnotVector(3, 0, 3), poles, weights);
  }
  VEXISpecObject_var Cut(double x, double y) {
    constexpr int degree = 4;
    const auto square = [](double low, int k) {
      // The control value k of the square of a coordinate that runs from low to low + 40, written
      // as a polynomial of this degree: t has the value k / degree, t² has k(k − 1) / (degree ·
      // (degree − 1)). For low = −40 the first value is 1600 and the last 1600 − 3200 + 1600 = 0.
      return low * low + 80 * low * k / degree + 1600.0 * k * (k - 1) / (degree * (degree - 1));
    };
    VEXMathGridOfPoints poles(degree + 1, degree + 1);
    // With these values the surface is exactly z = −(x² + 0.7 · y²) / 300. Two cuts that share a
    // point therefore agree there in height and in all derivatives. At (40, 40) both lie at −(1600
    // + 1120) / 300 = −9.07, while the flat sheet has its corner at 0.
    for (int i = 0; i <= degree; ++i)
      for (int j = 0; j <= degree; ++j)
        poles.SetPoint(i, j, {x + 10 * i, y + 10 * j, -(square(x, i) + 0.7 * square(y, j)) / 300});
    return Sheet(VEXKnotVector(degree), VEXKnotVector(degree), poles);
  }
  void MatchSides(const VEXISpecObject_var& sheet, const std::vector<int>& sides, int continuity) {
    for (const int side : sides) {
      // The sides are 0 for left, 1 for right, 2 below and 3 above, as in middles. The update runs
      // after each match, so a later one finds the sheet already bent; the nearest edge is still
      // the right one.
      constraints->CreateMatch(Element(sheet, 1, middles[side]), Element(neighbours[side], 1, middles[side]),
                               continuity);
      Update();
    }
  }
  void ExpectAllJoined(const VEXISpecObject_var& sheet, const std::vector<int>& sides, double mostDegrees) const {
    // Odd sides are at the high end of the sheet, so it comes first; at even sides the neighbour
    // does. Sides 0 and 1 are crossed along u, 2 and 3 along v.
    for (const int side : sides)
      side % 2 ? ExpectJoined(sheet, neighbours[side], side < 2, mostDegrees)
               : ExpectJoined(neighbours[side], sheet, side < 2, mostDegrees);
  }

  const VEXISpecObject_var flat = Flat(), neighbours[4] = {Cut(-40, 0), Cut(40, 0), Cut(0, -40), Cut(0, 40)};
  const VEXMathPoint middles[4] = {{0, 20, 0}, {40, 20, 0}, {20, 0, 0}, {20, 40, 0}};
};

double FarthestMove(const Poles& from, const Poles& to) {
  double farthest = 0;
  // Compares entries of equal index, so both lists must have the same length and order.
  for (std::size_t i = 0; i < from.size(); ++i)
    farthest = std::max(farthest, from[i].DistanceTo(to[i]));
  return farthest;
}

} // namespace

TEST_F(SheetInAVault, GoesOnSmoothlyFromThreeSidesWithItsOwnNet) {
  MatchSides(flat, {0, 1, 2}, 3);
  ExpectAllJoined(flat, {0, 1, 2}, 0.05);
  // 6 × 6 as before: the three matches need no further knots.
  EXPECT_EQ(PolesOf(flat).size(), 36U);
}

TEST_F(SheetInAVault, BendsAsAllItsNeighboursDoInWhateverOrderTheyAreMatched) {
  const VEXISpecObject_var other = Flat();
  MatchSides(flat, {0, 1, 2, 3}, 7);
  // The same four matches in another order. The points on both sheets are compared, not their
  // nets, as the shape is what must not depend on the order.
  MatchSides(other, {2, 0, 3, 1}, 7);
  ExpectAllJoined(flat, {0, 1, 2, 3}, 0.05);
  EXPECT_LE(PolesOf(flat).size(), 100U);
  EXPECT_LE(FarthestMove(PointsOn(flat), PointsOn(other)), 1e-6);
}

TEST_F(SheetInAVault, DoesSoWithWeights) {
  std::vector<double> weights;
  // Weights from 1 to 1.3 that repeat after 4, while a row has 6 entries. So they change along u
  // as well as along v, and the borders are rational too.
  for (int i = 0; i < 36; ++i)
    weights.push_back(1 + 0.1 * (i % 4));
  for (const int continuity : {3, 7}) {
    const VEXISpecObject_var rational = Flat(weights);
    MatchSides(rational, {0, 1, 2, 3}, continuity);
    ExpectAllJoined(rational, {0, 1, 2, 3}, 0.1);
  }
}

TEST_F(SheetInAVault, DoesNotJumpWhileANeighbourIsDragged) {
  MatchSides(flat, {0, 1, 2, 3}, 3);
  Poles before = PointsOn(flat);
  // Each neighbour has its turn for 40 steps and rises by 40 × 0.05 = 2. In one step the sheet may
  // go 0.2 at most, four times as far as the hand, also where one neighbour takes over from
  // another.
  for (int step = 0; step < 160; ++step) {
    Drag(neighbours[step / 40], 4, 4, {0, 0, 0.05});
    const Poles now = PointsOn(flat);
    EXPECT_LE(FarthestMove(before, now), 0.2) << step;
    before = now;
  }
}

TEST_F(MatchConstraint, NoSheetOfASkinJumpsWhileOneOfThemIsLifted) {
  constexpr int n = 3;
  const auto height = [](double x, double y) { return 14 * std::cos((x - 45) / 60) * std::cos(y / 70); };
  std::vector<VEXISpecObject_var> skin;
  for (int k = 0; k < n * n; ++k) {
    const double x = 30 * (k % n), y = 30 * (k / n);
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) { // every second one is flat
        const double px = x + 10 * i, py = y + 10 * j;
        poles.SetPoint(i, j, {px, py, k % 2 ? height(x + 15, y + 15) : height(px, py)});
      }
    skin.push_back(Sheet(VEXKnotVector(3), VEXKnotVector(3), poles));
  }
  const auto match = [&](int sheet, int other, const VEXSurParam& its, const VEXSurParam& others) {
    // Looked up on the surfaces as they are now, since the updates before have moved sheets and
    // the drawn heights no longer hold.
    constraints->CreateMatch(Element(skin[sheet], 1, SurfaceOf(skin[sheet])->EvalPoint(its)),
                             Element(skin[other], 1, SurfaceOf(skin[other])->EvalPoint(others)), 7);
    Update();
  };
  const VEXISpecObject_var middle = Plane({{0, 0, 0}, VEXMathDirection(0, 1, 0)});
  constraints->CreateMatch(Element(skin[0], 1, {15, 0, height(15, 0)}), Element(middle, 2, {}), 7);
  // A sheet is matched with the one below it, k − 3, and with the one on its left, k − 1. Sheet 5
  // is not matched downwards, and sheet 2 is not in the list, so sheet 2 stays apart from the
  // rest. Sheet 0 stands on the middle plane.
  for (const int k : {1, 3, 4, 5, 6, 7, 8}) {
    const VEXNurbsSurface* any = SurfaceOf(skin[k]);
    if (k >= n && k != 5)
      match(k, k - n, any->CreateParam(0.5, 0), any->CreateParam(0.5, 1));
    if (k % n > 0)
      match(k, k - 1, any->CreateParam(0, 0.5), any->CreateParam(1, 0.5));
  }
  // This first lift is not measured; it bends the skin before the small steps begin. In these the
  // hand goes 0.25 and no sheet may go farther than 1.
  MoveBy(skin[3], 2.5);
  for (int step = 0; step < 8; ++step) {
    std::vector<Poles> before;
    for (const VEXISpecObject_var& sheet : skin)
      before.push_back(PointsOn(sheet));
    constexpr double lift = 0.25;
    MoveBy(skin[3], lift);
    for (std::size_t k = 0; k < skin.size(); ++k)
      EXPECT_LE(FarthestMove(before[k], PointsOn(skin[k])), 4 * lift) << step << ' ' << k;
  }
}

TEST_F(SheetInAVault, StaysAsItIsWhereAHandOnlyPullsAtWhatIsHeld) {
  MatchSides(flat, {0, 2}, 7);
  const Poles matched = PolesOf(flat);
  // Each of these lies in one of the first three rows, beside side 0, or in one of the first three
  // columns, beside side 2. Matches with a continuity of 7 settle those, so a pull has to come to
  // nothing, and it must not shift anything else either.
  for (const auto& [row, column] : {std::pair(1, 1), {1, 4}, {4, 1}, {2, 2}, {3, 2}}) {
    Drag(flat, row, column, {0, 0, 1.5});
    ExpectSame(flat, matched);
  }
  const VEXISpecObject_var middle = Plane({{0, 0, 0}, VEXMathDirection(0, 1, 0)}), free = Flat();
  constraints->CreateMatch(Element(free, 1, {20, 0, 0}), Element(middle, 2, {}), 3);
  Update();
  Drag(free, 3, 1, {0, 5, 5}); // on the plane it can rise
  // Index 12 is row 3, column 1, which began at (16, 0, 0). The pull of 5 along y would take it
  // off the plane and is lost; the 5 along z stays within the plane and is kept.
  EXPECT_LE(PolesOf(free)[12].DistanceTo({16, 0, 5}), 0.01);
}

TEST_F(SheetInAVault, GivesWayToAHandThatPullsWhereNothingHoldsIt) {
  const VEXIKyLocalMechProperties_var first(
      constraints->CreateMatch(Element(flat, 1, middles[0]), Element(neighbours[0], 1, middles[0]), 3));
  MatchSides(flat, {2}, 3);
  const auto drag = [this](int row, int column, const VEXMathVector& way) {
    VEXMathPoint before, after;
    SurfaceOf(flat)->GetOneControlPoint(row, column, before);
    Drag(flat, row, column, way);
    SurfaceOf(flat)->GetOneControlPoint(row, column, after);
    // At least half of the way has to be gone, measured along the pull: for {10, 0, 0} the product
    // must reach 50, which is 5 along x.
    EXPECT_GE((after - before) * way, way * way / 2) << row << ' ' << column;
  };
  drag(2, 2, {1, 1, 0});  // along the sheet
  drag(2, 5, {10, 0, 0}); // past one that no match holds
  // Row 1 is the border on side 0 that this match holds. Without it, nothing hinders the last
  // pull, and the other match is too far from column 5.
  first->SetInactive(1);
  drag(1, 5, {0, 0, 3});
}

TEST_F(SheetInAVault, GivesWayBesideACornerWhereItsControlPointsLieCloseTogether) {
  // Four equal knots at both ends and two single ones make 10 knots, which carry 10 − 4 = 6
  // control points of a cubic. The first and the last arc are short, so the points beside a corner
  // are close together.
  const VEXKnotVector knots(3, {0, 0.15, 0.85, 1}, {4, 1, 1, 4});
  VEXMathGridOfPoints poles(6, 6);
  const auto at = [&knots](int i) { return 40 * knots.ParameterAssociatedToVertexRank(i + 1); };
  for (int i = 0; i < 6; ++i)
    for (int j = 0; j < 6; ++j)
      poles.SetPoint(i, j, {at(i), at(j), 0});
  const VEXISpecObject_var sheet = Sheet(knots, knots, poles);
  MatchSides(sheet, {0, 2}, 3);
  const VEXMathVector way(-0.1, -0.1, 0);
  VEXMathPoint before, after;
  SurfaceOf(sheet)->GetOneControlPoint(2, 2, before);
  Drag(sheet, 2, 2, way);
  SurfaceOf(sheet)->GetOneControlPoint(2, 2, after);
  EXPECT_GE((after - before) * way, way * way / 2);
}

TEST_F(SheetInAVault, StaysSmoothWhereAHandPullsControlPointsPastOthersBesideACorner) {
  struct Pull {
    int continuity, row, column;
    VEXMathVector way;
  };
  for (const auto& [continuity, row, column, way] :
       {Pull{3, 2, 2, {-0.7, -0.7, 0}}, {7, 2, 2, {1, 0, 0}}, {7, 2, 2, {-0.7, 0.7, 0}}, {7, 3, 2, {0, -1, 0}}}) {
    const VEXISpecObject_var sheet = Flat();
    MatchSides(sheet, {0, 2}, continuity);
    const std::size_t before = PolesOf(sheet).size();
    // The pulls add up here, as each begins where the last one ended. The first case would take
    // the point from (8, 8) to 8 − 20 · 0.7 = −6 in x and y, past the corner. The sheet has to
    // stop it somewhere and still keep its joints and a net of reasonable size.
    for (int step = 0; step < 20; ++step)
      Drag(sheet, row, column, way);
    EXPECT_LE(PolesOf(sheet).size(), 2 * before);
    ExpectAllJoined(sheet, {0, 2}, 0.1);
  }
}

TEST_F(SheetInAVault, FollowsAHandThatPullsAcrossItsOnlyMatchedBorderAsFarAsItDoesNotFold) {
  struct Pull {
    int continuity, column;
    VEXMathVector way;
  };
  for (const auto& [continuity, column, way] :
       {Pull{3, 3, {-1, 0, 0}}, {3, 3, {-0.7, 0, 0.7}}, {7, 2, {-1, 0, 0}}, {7, 1, {-1, 0, 0}}}) {
    const VEXISpecObject_var sheet = Flat();
    MatchSides(sheet, {0}, continuity);
    const Poles before = PointsOn(sheet);
    for (int step = 0; step < 20; ++step)
      Drag(sheet, 2, column, way);
    // It may not simply refuse: somewhere the sheet has to have gone at least 2 with the hand.
    EXPECT_GE(FarthestMove(before, PointsOn(sheet)), 2);
    EXPECT_LE(PolesOf(sheet).size(), 100U);
    ExpectAllJoined(sheet, {0}, 0.1);
    // The normal of the flat sheet points up, as u goes along x and v along y. If it pointed down
    // anywhere on the border, the sheet would have turned over there.
    for (double along = 0; along <= 1; along += 0.05) {
      VEXMathDirection normal;
      SurfaceOf(sheet)->EvalNormal(SurfaceOf(sheet)->CreateParam(0, along), normal);
      EXPECT_GT(normal.z, 0) << along;
    }
  }
}

TEST_F(SheetInAVault, StopsAPullPastTheLimitThereHoweverOftenTheMouseTellsItsPlace) {
  struct Pull {
    std::vector<int> sides;
    int continuity;
    Block block;
    VEXMathVector way;
  };
  // Each case gives the matched sides, the continuity, the block of rows and columns and the way
  // of the hand. The ways of 12 to 20 are longer than the 8 between two control points, so all
  // would pass others if nothing stopped them.
  const Pull pulls[] = {{{0, 2}, 3, {2, 2, 2, 2}, {20, 0, 0}},   {{0, 2}, 3, {2, 2, 2, 2}, {0, -20, 0}},
                        {{0, 2}, 3, {2, 2, 2, 2}, {-15, 0, 15}}, {{0, 2}, 7, {3, 3, 2, 2}, {0, -20, 0}},
                        {{0}, 3, {2, 2, 3, 3}, {-20, 0, 0}},     {{0}, 7, {2, 2, 3, 3}, {-20, 0, 0}},
                        {{0}, 3, {2, 2, 1, 6}, {-20, 0, 0}},     {{0, 2}, 3, {2, 2, 1, 6}, {-20, 0, 0}},
                        {{0}, 3, {2, 3, 3, 3}, {-15, 0, 0}},     {{0}, 3, {2, 4, 1, 6}, {-12, 0, 0}}};
  for (const auto& [sides, continuity, block, way] : pulls) {
    const VEXISpecObject_var sheet = Flat();
    InAStep([&] { MatchSides(sheet, sides, continuity); });
    const Poles before = PointsOn(sheet), net = PolesOf(sheet);
    Poles atOnce;
    for (const int moves : {1, 3, 20}) {
      DragByMouse(sheet, block, way, moves);
      const Poles now = PointsOn(sheet), dragged = PolesOf(sheet);
      // One move straight to the end is the measure for the other rounds. With 3 or 20 moves the
      // sheet must end in the same place, or the result would depend on how often the mouse is
      // heard.
      if (moves == 1)
        atOnce = now;
      EXPECT_GE(FarthestMove(before, now), 0.4) << block.toRow << way.x;
      EXPECT_LE(FarthestMove(atOnce, now), 1e-3) << block.toRow << way.x << ' ' << moves;
      EXPECT_LE(dragged.size(), 90U);
      ExpectAllJoined(sheet, sides, 0.1);
      Undo();
      ExpectSame(sheet, net);
      Redo();
      ExpectSame(sheet, dragged);
      // Back to the net before the drag, so that the next round starts from the same place as this
      // one.
      Undo();
    }
  }
}

/// Two columns of control points lie so close together that they come no nearer, and go along with all others.
TEST_F(MatchConstraint, ASheetGoesAllTheWayWithAHandThatMovesAllButItsMatchedBorder) {
  // The first two columns are 2 apart, the others 19.
  const double columns[] = {0, 2, 21, 40, 59};
  const auto sheetAt = [&](double x) {
    VEXMathGridOfPoints poles(4, 5);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 5; ++j)
        poles(i, j) = {x + 10 * i, columns[j], 0};
    return Sheet(VEXKnotVector(3), VEXKnotVector(3, 0, 2), poles);
  };
  const VEXISpecObject_var target = sheetAt(-30), sheet = sheetAt(0);
  const VEXMathPoint joint(0, 30, 0);
  constraints->CreateMatch(Element(sheet, 1, joint), Element(target, 1, joint), 3)->Update();
  const VEXMathPoint corner = PolesOf(sheet).back();
  for (int move = 1; move <= 20; ++move) {
    const VEXMathVector way = VEXMathVector(4, 3, 10) * move / 20;
    // Rows 2 to 4 over five columns are everything except the matched border, which is row 1. Each
    // round is undone, so the way counts from the same start: in round 10 it is (2, 1.5, 5).
    DragByMouse(sheet, {2, 4, 1, 5}, way, 1);
    EXPECT_LE(PolesOf(sheet).back().DistanceTo(corner + way), 1e-3) << move;
    Undo();
  }
}

TEST_F(SheetInAVault, DoesNotFoldWhereAHandPullsAtANetThatIsAskew) {
  VEXMathGridOfPoints poles(6, 6);
  for (int i = 0; i < 6; ++i)
    for (int j = 0; j < 6; ++j)
      poles.SetPoint(i, j, {8.0 * i, 8.0 * j + 16 * i, 0});
  const VEXISpecObject_var askew = Sheet(VEXKnotVector(3, 0, 3), VEXKnotVector(3, 0, 3), poles);
  MatchSides(askew, {0}, 3);
  // Row 2, column 3 begins at (8, 32), as each row of this net is shifted by 16 along y. The hand
  // takes it to (−12, 42), across the matched border at x = 0.
  DragByMouse(askew, {2, 2, 3, 3}, {-20, 10, 0}, 1);
  ExpectAllJoined(askew, {0}, 0.1);
}

TEST_F(MatchConstraint, AtTheFreeEndOfAJointASheetFollowsAHandOutwards) {
  const VEXISpecObject_var left = Flat({-30, 0, 0}, 6), right = Flat({0, 0, 0}, 6);
  Match(right, 0, 0, left, 0, 3);
  Update();
  Poles expected = PolesOf(right);
  Drag(right, 2, 1, {0, -3, 0});
  // Index 6 is row 2, column 1 of a net of 6 × 6: beside the joint and on the free border y = 0.
  // It goes along the joint and within the plane of both sheets, so tangency is not touched and
  // the whole pull must be kept, with no change elsewhere.
  expected[6].y -= 3;
  ExpectSame(right, expected);
}

/// At the seam of a pipe, and where a sheet ends in a point.
TEST_F(MatchConstraint, WhatIsOnePointStaysOneUnderAHand) {
  const auto sheet = [this](int n, const std::function<VEXMathPoint(int i, int j)>& at) {
    VEXMathGridOfPoints poles(5, n);
    for (int i = 0; i < 5; ++i)
      for (int j = 0; j < n; ++j)
        poles.SetPoint(i, j, at(i, j));
    return Sheet(VEXKnotVector(3, 0, 2), VEXKnotVector(3, 0, n - 3), poles);
  };
  const auto pipe = [&](double z) {
    return sheet(9, [z](int i, int j) {
      // Nine columns at 45 degrees each: the first and the last one lie at the same place, which
      // is the seam at angle 0.
      return VEXMathPoint(20 * std::cos(j * VEXPI / 4), 20 * std::sin(j * VEXPI / 4), z + 10 * i);
    });
  };
  const auto pull = [&](const VEXISpecObject_var& source, const VEXISpecObject_var& target, const VEXMathPoint& joint,
                        const VEXMathPoint& pulled, const VEXMathVector& way) {
    constraints->CreateMatch(Element(source, 1, joint), Element(target, 1, joint), 3);
    Update();
    const Poles before = PointsOn(source);
    Reshape({source}, [&](const VEXMathPoint& pole) { return pole.DistanceTo(pulled) < 1e-6 ? pole + way : pole; });
    const Poles after = PointsOn(source);
    double widest = 0;
    // Each pair of sampled places is compared that were one point before. They are found by
    // distance, so the same loop serves the seam, where two borders coincide, and the tip, where a
    // whole border is one point.
    for (std::size_t i = 0; i < before.size(); ++i)
      for (std::size_t j = 0; j < i; ++j)
        if (before[i].DistanceTo(before[j]) < 1e-6)
          widest = std::max(widest, after[i].DistanceTo(after[j]));
    EXPECT_LE(widest, 1e-3) << pulled.x;
  };
  // The pipe is pulled at its seam, one row beyond the joint. Reshape moves the control points of
  // both borders there, as they are at the same place. In the second case x = 2.5 · i · j is 0 for
  // the whole column j = 0, and the five points in the origin are pulled together.
  pull(pipe(0), pipe(-40), {-20, 0, 0}, {20, 0, 10}, {0, 4, 0});
  pull(sheet(5, [](int i, int j) { return VEXMathPoint(2.5 * i * j, 10 * j, 0); }),
       sheet(5, [](int i, int j) { return VEXMathPoint(10 * i - 40, 10 * j, 0); }), {0, 20, 0}, {}, {4, 0, 0});
}

/// About a place where control points rest.
TEST_F(SheetInAVault, KeepsItsShapeWhereTheWholeSkinIsTurnedOrStretched) {
  // A turn by 90 degrees, a stretch along y to twice the length, and a shear. The stretch leaves y
  // = 8 in place, where 2 · 8 − 8 = 8.
  const std::function<VEXMathPoint(const VEXMathPoint&)> changes[] = {
      [](const VEXMathPoint& at) { return VEXMathPoint(-at.y, at.x, at.z); },
      [](const VEXMathPoint& at) { return VEXMathPoint(at.x, 2 * at.y - 8, at.z); },
      [](const VEXMathPoint& at) { return VEXMathPoint(at.x + at.y, at.y, at.z); }};
  for (const auto& change : changes) {
    const VEXISpecObject_var sheet = Flat(), neighbour = Cut(-40, 0);
    constraints->CreateMatch(Element(sheet, 1, middles[0]), Element(neighbour, 1, middles[0]), 3);
    Update();
    Poles expected = PointsOn(sheet);
    // The changes are affine, so moving the control points moves each point of the surface in the
    // same way. That is why the expected shape can be had from the old one.
    std::transform(expected.begin(), expected.end(), expected.begin(), change);
    Reshape({neighbour, sheet}, change);
    EXPECT_LE(FarthestMove(expected, PointsOn(sheet)), 1e-3) << &change - changes;
  }
}

TEST_F(MatchConstraint, ASkinThatIsMirroredSheetBySheetStaysWhole) {
  const VEXISpecObject_var skin[] = {Sheet({0, 0, 0}), Sheet({30, 0, 0})};
  InAStep([&] {
    Match(skin[1], 30, 0, skin[0], 30, 3);
    Update();
  });
  std::vector<Net> mirrored;
  for (const VEXISpecObject_var& sheet : skin) {
    Net& net = mirrored.emplace_back(SurfaceOf(sheet));
    for (int i = 0; i < net.poles.GetNbRows(); ++i)
      for (int j = 0; j < net.poles.GetNbColumns(); ++j)
        net.poles(i, j).x = -net.poles(i, j).x;
  }
  InAStep([&] {
    // When the first sheet is written, the second one follows it to the other side and is bent by
    // that. Its own mirrored net comes right afterwards and replaces what it became, so nothing of
    // the detour may be left.
    for (const int k : {0, 1}) {
      SurfaceOf(skin[k])->Set(mirrored[k].u, mirrored[k].v, 0, mirrored[k].poles, nullptr);
      VEXIGeometricalElement_var(skin[k])->GeometryChanged();
    }
  });
  Poles expected;
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      expected.push_back(mirrored[1].poles(i, j));
  ExpectSame(skin[1], expected);
}

TEST_F(SheetInAVault, DoesNotFoldWhereItIsNarrowed) {
  MatchSides(flat, {0}, 3);
  // The width of 40 shrinks to 0.05 · 40 = 2, and the rows come to lie about 0.4 apart. If the
  // match kept its second row at the former distance, that row would be beyond the others.
  Reshape({flat}, [](const VEXMathPoint& at) { return VEXMathPoint(0.05 * at.x, at.y, at.z); });
  const Poles poles = PolesOf(flat);
  EXPECT_LE(poles.back().x, 2 + 1e-3);
  // Six columns in a row, so k − 6 is the same column one row nearer to the joint. As long as x
  // grows from row to row, the net does not turn back.
  for (std::size_t k = 6; k < poles.size(); ++k)
    EXPECT_GT(poles[k].x, poles[k - 6].x) << k;
}

TEST_F(MatchConstraint, ASheetFollowsItsNeighbourAlongTheMiddlePlane) {
  const VEXISpecObject_var first = Sheet({0, 0, 0}), second = Sheet({30, 0, 0}),
                           middle = Plane({{0, 0, 0}, VEXMathDirection(0, 1, 0)});
  constraints->CreateMatch(Element(first, 1, {15, 0, 0}), Element(middle, 2, {}), 3);
  constraints->CreateMatch(Element(second, 1, {45, 0, 0}), Element(middle, 2, {}), 3);
  constraints->CreateMatch(Element(second, 1, {30, 15, 0}), Element(first, 1, {30, 15, 0}), 3);
  Update();
  MoveBy(first, 6);
  ExpectJoined(first, second, true, 0.05);
  const VEXNurbsSurface* surface = SurfaceOf(second);
  // The border has to stay in the plane y = 0, and the sheet has to stand upright on it, which
  // means a normal without a part along y. The sheet is also tied to its neighbour at the corner,
  // so both matches have to agree there.
  for (double at = 0; at <= 1; at += 0.05) {
    VEXMathDirection normal;
    surface->EvalNormal(surface->CreateParam(at, 0), normal);
    EXPECT_NEAR(normal.y, 0, 1e-3) << at;
    EXPECT_NEAR(surface->EvalPoint(surface->CreateParam(at, 0)).y, 0, 1e-3) << at;
  }
  EXPECT_EQ(PolesOf(second).size(), 16U);
}

TEST_F(MatchConstraint, AcrossTheMiddlePlaneASheetGoesNoFartherThanTheHand) {
  constexpr int n = 6;
  constexpr double drag = 0.3;
  VEXMathGridOfPoints poles(n, n);
  for (int i = 0; i < n; ++i)
    for (int j = 0; j < n; ++j)
      poles.SetPoint(i, j, {6.0 * i, 6.0 * j, 14 * std::cos((6 * i - 45) / 60.0) * std::cos(6 * j / 70.0)});
  const VEXISpecObject_var sheet = Sheet(VEXKnotVector(3, 0, 3), VEXKnotVector(3, 0, 3), poles);
  // The height of the picked place is only rough: in the middle of this border the net lies near
  // 14 · cos(−0.5) = 12.3.
  constraints->CreateMatch(Element(sheet, 1, {15, 0, 12}), Element(Plane({{}, VEXMathDirection(0, 1, 0)}), 2, {}), 7);
  Update();
  for (int step = 0; step < 8; ++step) {
    const Poles before = PointsOn(sheet);
    // The whole net goes 0.3 away from the plane, and the border has to come back to it. The rest
    // may go along with the hand, but not overshoot: 0.33 is the limit for one step.
    for (int i = 1; i <= n; ++i)
      for (int j = 1; j <= n; ++j) {
        VEXMathPoint pole;
        SurfaceOf(sheet)->GetOneControlPoint(i, j, pole);
        SurfaceOf(sheet)->SetOneControlPoint(i, j, pole + VEXMathVector(0, drag, 0));
      }
    VEXIGeometricalElement_var(sheet)->GeometryChanged();
    EXPECT_LE(FarthestMove(before, PointsOn(sheet)), 1.1 * drag) << step;
  }
}

TEST_F(MatchConstraint, ATinySheetBendsWithFewControlPoints) {
  constexpr double size = 0.5;
  const auto sheet = [this](double x, double y, double bend) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles.SetPoint(i, j, VEXMathPoint(size * (x + i / 3.0), size * (y + j / 3.0), i == 0 ? size * bend : 0));
    return Sheet(VEXKnotVector(3), VEXKnotVector(3), poles);
  };
  const VEXISpecObject_var left = sheet(-1, 0, 0), patch = sheet(0, 0, 0), below = sheet(0, -1, 0.3),
                           above = sheet(0, 1, 0.3);
  const std::pair<VEXISpecObject_var, VEXMathPoint> sides[] = {
      {left, {0, size / 2, 0}}, {below, {size / 2, 0, 0}}, {above, {size / 2, size, 0}}};
  for (const auto& [target, at] : sides)
    constraints->CreateMatch(Element(patch, 1, at), Element(target, 1, at), 7);
  Update();
  EXPECT_LE(PolesOf(patch).size(), 150U);
}

TEST_F(MatchConstraint, ASheetOfAnyWeightsKeepsItsWidthOnTheMiddlePlane) {
  constexpr int n = 4;
  VEXMathGridOfPoints poles(n, n);
  std::vector<double> weights;
  // The standard fixes the numbers of this generator, so a given seed makes the same weights
  // everywhere. They lie between 0.5 and 0.5 + 1000 / 500 = 2.5.
  std::minstd_rand random(8);
  for (int i = 0; i < n; ++i)
    for (int j = 0; j < n; ++j) {
      poles.SetPoint(i, j, {10.0 * i, 10.0 * j, 14 * std::cos((10 * i - 45) / 60.0) * std::cos(j / 7.0)});
      weights.push_back(0.5 + static_cast<double>(random() % 1001) / 500);
    }
  const VEXISpecObject_var sheet = Sheet(VEXKnotVector(3), VEXKnotVector(3), poles, weights);
  constraints->CreateMatch(Element(sheet, 1, {15, 0, 12}), Element(Plane({{}, VEXMathDirection(0, 1, 0)}), 2, {}), 7);
  Update();
  const Poles before = PointsOn(sheet);
  // A control point on the border opposite the plane is lifted by 6 · 0.3 = 1.8 in all. No sampled
  // point of the sheet may go farther than 0.5 for it.
  for (int step = 0; step < 6; ++step)
    Drag(sheet, 2, 4, {0, 0, 0.3});
  EXPECT_LE(FarthestMove(before, PointsOn(sheet)), 0.5);
}

TEST_F(MatchConstraint, ASheetThatIsPulledAcrossItsMiddlePlaneStaysOnItsSide) {
  for (const int continuity : {3, 7}) {
    const VEXISpecObject_var sheet = Sheet({0, 0, 0}), middle = Plane({{0, 0, 0}, VEXMathDirection(0, 1, 0)});
    constraints->CreateMatch(Element(sheet, 1, {15, 0, 0}), Element(middle, 2, {}), continuity);
    Update();
    // From (10, 10) to y = −30, far beyond the plane.
    Drag(sheet, 2, 2, {0, -40, 0});
    // Looked at just beside the border, at v = 0.01. If the sheet left the plane towards the other
    // side, y would be negative there although the border itself is in place.
    double lowest = 0;
    for (double u = 0; u <= 1; u += 0.05)
      lowest = std::min(lowest, SurfaceOf(sheet)->EvalPoint(SurfaceOf(sheet)->CreateParam(u, 0.01)).y);
    EXPECT_GE(lowest, -1e-3) << continuity;
  }
}

TEST_F(MatchConstraint, ASheetThatIsMostlyPulledAcrossItsMiddlePlaneLeavesItAsBefore) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), middle = Plane({{0, 0, 0}, VEXMathDirection(0, 1, 0)});
  constraints->CreateMatch(Element(sheet, 1, {15, 0, 0}), Element(middle, 2, {}), 3);
  Update();
  Poles expected = PolesOf(sheet);
  Drag(sheet, 2, 4, {0, -300, 0});
  // Index 7 is row 2, column 4, on the border opposite the plane. The match settles what is next
  // to the plane and leaves this one alone, so it goes from y = 30 to −270 and the rest of the net
  // stays.
  expected[7].y -= 300;
  ExpectSame(sheet, expected);
}

TEST_F(MatchConstraint, BesideAnotherMatchASheetTakesTheArcsOfItsNeighbour) {
  const auto bent = [this](double x, int n) { // n × n control points
    VEXMathGridOfPoints poles(n, n);
    for (int i = 0; i < n; ++i)
      for (int j = 0; j < n; ++j) {
        const double u = x + 30.0 * i / (n - 1), v = 30.0 * j / (n - 1);
        // The control points of both sheets lie on the same bowl, but the nets have 6 × 6 and 5 ×
        // 5 points. The surfaces below them therefore differ a little, and the joint is not right
        // until the sheet has followed.
        poles.SetPoint(i, j, {u, v, -(u * u + v * v) / 200});
      }
    return Sheet(VEXKnotVector(3, 0, n - 3), VEXKnotVector(3, 0, n - 3), poles);
  };
  const VEXISpecObject_var neighbour = bent(0, 6), sheet = bent(30, 5),
                           middle = Plane({{0, 0, 0}, VEXMathDirection(0, 1, 0)});
  constraints->CreateMatch(Element(neighbour, 1, {15, 0, 0}), Element(middle, 2, {}), 3);
  constraints->CreateMatch(Element(sheet, 1, {45, 0, -10}), Element(middle, 2, {}), 3);
  constraints->CreateMatch(Element(sheet, 1, {30, 15, -5}), Element(neighbour, 1, {30, 15, -5}), 7);
  Update();
  ExpectJoined(neighbour, sheet, true, 0.05);
  EXPECT_LE(PolesOf(sheet).size(), 50U);
}

TEST_F(MatchConstraint, ASheetGoesOnSmoothlyFromANeighbourThatIsAlmostFolded) {
  VEXMathGridOfPoints vault(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      vault.SetPoint(i, j, {10.0 * i, 10.0 * j, 14 * std::cos((10 * i - 45) / 60.0) * std::cos(j / 7.0)});
  const VEXISpecObject_var neighbour = Sheet(VEXKnotVector(3), VEXKnotVector(3), vault), sheet = Sheet({30, 0, 13.7});
  // Together these crowd and cross the rows of the neighbour: in row 2 a point goes from x = 10 to
  // 15, in row 3 one goes from 20 back to 13 and another from 20 to 32, past the border at 30.
  Drag(neighbour, 2, 1, {5, -1, 2});
  Drag(neighbour, 3, 3, {-7, -5, 2});
  Drag(neighbour, 3, 4, {12, 2, -1});
  Match(sheet, 30, 13.7, neighbour, 30, 7);
  Update();
  ExpectJoined(neighbour, sheet, true, 0.1);
}

class SheetBetweenWaves : public MatchConstraint {
protected:
  void MatchAndExpectJoined(double height, int continuity) {
    const VEXISpecObject_var left = Waves(-30, 0, height), below = Waves(0, -30, height);
    const VEXNurbsSurface *first = SurfaceOf(left), *second = SurfaceOf(below);
    // Found through a point on the neighbour's own surface, since its border runs in waves and its
    // height is not known beforehand.
    constraints->CreateMatch(Element(sheet, 1, {0, 15, 0}),
                             Element(left, 1, first->EvalPoint(first->CreateParam(1, 0.5))), continuity);
    constraints->CreateMatch(Element(sheet, 1, {15, 0, 0}),
                             Element(below, 1, second->EvalPoint(second->CreateParam(0.5, 1))), continuity);
    Update();
    // From 0.15 to 0.85: beside the corner the two joints meet, and the sheet has to find a middle
    // way between them.
    ExpectJoined(left, sheet, true, 0.5, 0.15);
    ExpectJoined(below, sheet, false, 0.5, 0.15);
  }
  const VEXISpecObject_var sheet = Sheet({0, 0, 0});
};

TEST_F(SheetBetweenWaves, TakesTheirJointsOnceWhereItIsTangent) {
  MatchAndExpectJoined(8, 3);
  EXPECT_LE(PolesOf(sheet).size(), 200U);
}

TEST_F(SheetBetweenWaves, StaysJoinedWhereTheyAreSteep) { MatchAndExpectJoined(20, 7); }

TEST_F(SheetsRoundACorner, HoldAllTheirJoints) {
  MatchAll(7);
  const Poles before = PolesOf(sheets[3]);
  Drag(sheets[0], 3, 3, {0, 0, 8});
  ExpectAllJoined(0.3);
  const Poles dragged = PolesOf(sheets[3]);
  // The drag has brought the followers in line already. An update after it finds nothing to do, so
  // the nets are compared exactly and not within a tolerance.
  Update();
  EXPECT_EQ(PolesOf(sheets[3]), dragged);
  // Drag records the dragged sheet alone. That sheet 3 goes back as well, and forward again, is up
  // to the matches that moved it.
  Undo();
  ExpectSame(sheets[3], before);
  Redo();
  ExpectSame(sheets[3], dragged);
}

TEST_F(SheetsRoundACorner, StaySmoothWhereNeighboursDisagreeAndAHandBendsThem) {
  // Raises the point at (30, 20) of sheet 1, one row before its joint with sheet 3. At the corner
  // (30, 30) sheet 1 now slopes by 0.25 on 10, about 1.4 degrees, while sheet 2 is still flat.
  // Sheet 3 can't be tangent to both, so 2 degrees are allowed below.
  Drag(sheets[1], 1, 3, {0, 0, 0.25});
  constraints->CreateMatch(Element(sheets[3], 1, {45, 30, 0}), Element(sheets[1], 1, {45, 30, 0}), 7);
  constraints->CreateMatch(Element(sheets[3], 1, {30, 45, 0}), Element(sheets[2], 1, {30, 45, 0}), 7);
  Update();
  for (const auto& [row, column] : {std::pair(3, 2), {2, 3}}) {
    Drag(sheets[3], row, column, {0, 0, 3});
    ExpectJoined(sheets[1], sheets[3], false, 2);
    ExpectJoined(sheets[2], sheets[3], true, 2);
  }
}

TEST_F(SheetsRoundACorner, FollowTwoNeighboursAtOnce) {
  MatchAll(3);
  const int before = sheets[3]->GetUpdateStamp();
  Drag(sheets[0], 4, 4, {0, 0, 3});
  // Both neighbours of sheet 3 have moved, yet it is made anew once: it has to wait until both are
  // done. A second pass would be wasted and would show as a stamp of 2 more.
  EXPECT_EQ(sheets[3]->GetUpdateStamp(), before + 1);
  ExpectAllJoined(0.5);
}

TEST_F(SheetsRoundACorner, KeepSmallNetsUnderManyDrags) {
  MatchAll(7);
  std::mt19937 random(1);
  for (int i = 0; i < 20; ++i)
    for (const VEXISpecObject_var& sheet : sheets) {
      // Read again before each drag, because the number of rows and columns can change with each
      // one. The row and column are drawn within the present net, the lift lies between −0.5 and
      // 0.5.
      const Net net(SurfaceOf(sheet));
      const int row = 1 + static_cast<int>(random() % static_cast<unsigned>(net.poles.GetNbRows()));
      const int column = 1 + static_cast<int>(random() % static_cast<unsigned>(net.poles.GetNbColumns()));
      Drag(sheet, row, column, {0, 0, static_cast<double>(random() % 1001) / 1000 - 0.5});
      ExpectAllJoined(0.5);
      EXPECT_LE(PolesOf(sheet).size(), 400);
    }
}

TEST_F(SheetsRoundACorner, EditedByHandKeepOnlyTheKnotsOfTheirEdits) {
  MatchAll(7);
  std::mt19937 random(1);
  for (int i = 0; i < 20; ++i) {
    Drag(sheets[0], 3, 3, {0, 0, i % 2 ? -8.0 : 8.0});
    Net net(SurfaceOf(sheets[3]));
    // Gives 4 up to the count: with 6 rows the remainder is 0 to 2, so the result is 4, 5 or 6.
    // The count has to be at least 4, or there would be nothing to divide by.
    const auto any = [&](int count) { return 4 + static_cast<int>(random() % static_cast<unsigned>(count - 3)); };
    const int row = any(net.poles.GetNbRows()), column = any(net.poles.GetNbColumns()); // the joints stay as they are
    const VEXMathVector way(0, 0, static_cast<double>(random() % 1001) / 1000 - 0.5);
    Drag(sheets[3], row, column, way);
    net.poles(row - 1, column - 1) = net.poles(row - 1, column - 1) + way;
    // The net from before the edit with the one point moved is what the hand has asked for. The
    // sheet may keep fewer or other knots, but its shape has to agree with this within 0.002.
    const VEXTemporary<VEXNurbsSurface> left(factory->CreateNurbsSurface(net.u, net.v, 0, net.poles, nullptr));
    EXPECT_LE(FarthestMove(PointsOn(left), PointsOn(sheets[3])), 2e-3);
    EXPECT_LE(PolesOf(sheets[3]).size(), 200);
  }
  ExpectAllJoined(0.5);
}

/// Beside neighbours that miss each other it takes a higher degree, and what the hand does has that, too.
TEST_F(MatchConstraint, ASheetEditedByHandKeepsASmallNetWhenItsNeighboursGetManyArcs) {
  // At the corner (0, 0) the left neighbour has the height 1 and the one below 0.
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), left = Sheet({-30, 0, 1}), below = Sheet({0, -30, 0});
  constraints->CreateMatch(Element(sheet, 1, {0, 15, 0}), Element(left, 1, {0, 15, 1}), 3);
  constraints->CreateMatch(Element(sheet, 1, {15, 0, 0}), Element(below, 1, {15, 0, 0}), 3);
  Update();
  const auto set = [](const VEXISpecObject_var& one, const Net& net) {
    SurfaceOf(one)->Set(net.u, net.v, 0, net.poles, nullptr);
    VEXIGeometricalElement_var(one)->GeometryChanged();
  };
  Net lifted(SurfaceOf(sheet));
  for (int i = 0; i < lifted.poles.GetNbRows(); ++i)
    for (int j = 0; j < lifted.poles.GetNbColumns(); ++j)
      lifted.poles(i, j).z += 1;
  set(sheet, lifted);
  // 19 control points on each side make 16 arcs in both directions, instead of the one that the
  // neighbours had. If the sheet multiplied them with its higher degree in u and v without
  // restraint, its net would grow far beyond the limit below.
  constexpr int many = 19;
  set(left, Net(SurfaceOf(Waves(-30, 0, 1, many))));
  set(below, Net(SurfaceOf(Waves(0, -30, 1, many))));
  EXPECT_LE(PolesOf(sheet).size(), 1000U);
  ExpectJoined(left, sheet, true, 0.5, 0.15);
  ExpectJoined(below, sheet, false, 0.5, 0.15);
}

/// Each sheet follows the next one, and the last the first.
TEST_F(MatchConstraint, SheetsInARingStayTogetherUnderManyDrags) {
  std::vector<VEXISpecObject_var> ring;
  for (const VEXMathPoint& corner : {VEXMathPoint(0, 0, 0), {30, 0, 0}, {30, 30, 0}, {0, 30, 0}}) {
    VEXMathGridOfPoints poles(6, 6);
    for (int i = 0; i < 6; ++i)
      for (int j = 0; j < 6; ++j)
        poles.SetPoint(i, j, corner + VEXMathVector(6 * i, 6 * j, std::sin(0.9 * i) + std::cos(0.8 * j)));
    ring.push_back(Sheet(VEXKnotVector(3, 0, 3), VEXKnotVector(3, 0, 3), poles));
  }
  const VEXMathPoint middles[] = {{30, 15, 0}, {45, 30, 0}, {30, 45, 0}, {15, 30, 0}};
  for (std::size_t i = 0; i < 4; ++i)
    constraints->CreateMatch(Element(ring[i], 1, middles[i]), Element(ring[(i + 1) % 4], 1, middles[i]), 7);
  Update();
  const auto gap = [&](std::size_t low, std::size_t high, bool isAlongU) {
    const VEXNurbsSurface *a = SurfaceOf(ring[low]), *b = SurfaceOf(ring[high]);
    double farthest = 0;
    for (double t = 0; t <= 1; t += 0.05)
      farthest =
          std::max(farthest, a->EvalPoint(isAlongU ? a->CreateParam(1, t) : a->CreateParam(t, 1))
                                 .DistanceTo(b->EvalPoint(isAlongU ? b->CreateParam(0, t) : b->CreateParam(t, 0))));
    return farthest;
  };
  for (int drag = 0; drag < 60; ++drag) {
    // Rows 4 and 5 take turns and rise by 30 · 0.2 = 6 each. What sheet 0 does goes round over 3,
    // 2 and 1 and comes back to it, so errors of one round could feed the next. The gaps are
    // therefore measured after each drag.
    Drag(ring[0], 4 + drag % 2, 4, {0, 0, 0.2});
    EXPECT_LE(std::max({gap(0, 1, true), gap(1, 2, false), gap(3, 2, true), gap(0, 3, false)}), 0.002) << drag;
  }
  for (const VEXISpecObject_var& sheet : ring)
    EXPECT_LE(PolesOf(sheet).size(), 200);
}

/// Four sheets of 300 mm, with nets and places of their own, until each is matched with the one before it and the first
/// with the last.
class RingRoundACorner : public MatchConstraint {
protected:
  // Not constant: a test may change it, but has to do so before Make, which reads it.
  double size = 300;
  std::vector<VEXISpecObject_var> ring;
  VEXISpecObject_var closing; // the last match

  void Close(const std::array<double, 4>& lifts, int continuity) {
    // The lifts shift whole sheets against each other, so they do not meet until they are joined.
    // The different counts make sure that no two neighbours around the ring start with borders of
    // the same knots, except the last two.
    Make({5, 7, 4, 4}, [&](std::size_t k, double x, double y) {
      return lifts[k] + 0.72 * std::sin(x / 145 + 5.3) * std::cos(y / 145 + 4.4);
    });
    Join(continuity);
  }
  /// With so many control points along each side.
  void Make(const std::array<int, 4>& counts, const std::function<double(std::size_t k, double x, double y)>& height) {
    // Lets a test make several rings in turn. This empties the list alone; the sheets made before
    // and their matches are not removed from the part.
    ring.clear();
    const VEXMathPoint corners[] = {{0, 0, 0}, {size, 0, 0}, {size, size, 0}, {0, size, 0}};
    for (std::size_t k = 0; k < 4; ++k) {
      const int n = counts[k];
      VEXMathGridOfPoints poles(n, n);
      for (int i = 0; i < n; ++i)
        for (int j = 0; j < n; ++j) {
          const double x = corners[k].x + size * i / (n - 1), y = corners[k].y + size * j / (n - 1);
          poles.SetPoint(i, j, {x, y, height(k, x, y)});
        }
      ring.push_back(Sheet(VEXKnotVector(3, 0, n - 3), VEXKnotVector(3, 0, n - 3), poles));
    }
  }
  void Join(int continuity) {
    for (std::size_t k = 0; k < 4; ++k) {
      const std::size_t next = (k + 1) % 4;
      // Sheet next follows sheet k. In the last turn k is 3 and next is 0, so the match that
      // remains in closing is the one that makes a ring of the chain.
      closing = constraints->CreateMatch(Element(ring[next], 1, At(next, false, 0.5)),
                                         Element(ring[k], 1, At(k, true, 0.5)), continuity);
      Update();
    }
  }
  /// On the border where a sheet is matched, or where the next one is matched with it.
  VEXSurParam Place(std::size_t k, bool isFollowed, double along) const {
    const VEXNurbsSurface* sheet = SurfaceOf(ring[k]);
    // Joint k is between sheet k and the next. Sheet 0 is followed at joint 0, across is 1 and the
    // place is (1, along), its right side. Sheet 1 follows at the same joint, (1 + 3) % 4 = 0,
    // where across is 0: its left side. At odd joints the sheets lie one above the other, and the
    // two parameters change places.
    const std::size_t joint = isFollowed ? k : (k + 3) % 4; // between sheets 0 and 1, and so on
    const double across = isFollowed ? joint < 2 : joint >= 2;
    return joint % 2 ? sheet->CreateParam(along, across) : sheet->CreateParam(across, along);
  }
  VEXMathPoint At(std::size_t k, bool isFollowed, double along) const {
    return SurfaceOf(ring[k])->EvalPoint(Place(k, isFollowed, along));
  }
  void ExpectClosedAndSmooth() const {
    // In radians, about 0.0035. For so small an angle the sine is as good as the angle, so the
    // length of the cross product is compared with it directly.
    constexpr double smooth = 0.2 * VEXDegreeToRadian;
    for (std::size_t k = 0; k < 4; ++k)
      for (double along = 0; along <= 1; along += 0.05) {
        const std::size_t next = (k + 1) % 4;
        EXPECT_LE(At(k, true, along).DistanceTo(At(next, false, along)), 0.003) << k << ' ' << along;
        VEXMathDirection own, its;
        SurfaceOf(ring[k])->EvalNormal(Place(k, true, along), own);
        SurfaceOf(ring[next])->EvalNormal(Place(next, false, along), its);
        EXPECT_LE((own ^ its).Norm(), smooth) << k << ' ' << along;
      }
  }
  /// Each sheet is touched then, so that all are made anew.
  void ExpectNoJumpWhenOpened() {
    std::vector<Poles> before;
    for (const VEXISpecObject_var& sheet : ring)
      before.push_back(PointsOn(sheet));
    LifeCycleObject_var(closing)->remove();
    Update();
    for (const VEXISpecObject_var& sheet : ring)
      Drag(sheet, 2, 2, {0, 0, 0.01});
    // The four touches are 0.01 each, so a move near 1 would come from the opening itself. For
    // sheets of 300 that is what is tolerated.
    for (std::size_t k = 0; k < 4; ++k)
      EXPECT_LE(FarthestMove(before[k], PointsOn(ring[k])), 1) << k;
  }
};

TEST_F(RingRoundACorner, StaysClosedAndSmoothWithSmallNetsUnderManyDrags) {
  Close({0, 0, 0, 0}, 7);
  const auto drag = [this](std::size_t k, int i, int j, const VEXMathVector& way) {
    for (int step = 0; step < 15; ++step) {
      SCOPED_TRACE(testing::Message() << "sheet " << k << " step " << step);
      const Poles before = PointsOn(ring[(k + 2) % 4]);
      Drag(ring[k], i, j, way);
      ExpectClosedAndSmooth();
      // The sheet opposite the dragged one touches it at a corner at most, and is reached through
      // the two between them. It may move, but no more than five times as far as the hand.
      EXPECT_LE(FarthestMove(before, PointsOn(ring[(k + 2) % 4])), 5 * way.Norm());
    }
  };
  drag(2, 3, 4, {-0.08, 0.03, -0.9});
  drag(3, 4, 4, {0.18, 0.22, 0.9});
  drag(0, 3, 2, {-0.27, -0.25, 0.9});
  for (const VEXISpecObject_var& sheet : ring)
    EXPECT_LE(PolesOf(sheet).size(), 150);
}

TEST_F(RingRoundACorner, KeepsSmallNetsWhereItsSheetsAreHuge) {
  size = 10000;
  for (const int continuity : {3, 7}) {
    Make({7, 7, 5, 4}, [](std::size_t k, double x, double y) {
      // Sheet 0 alone is curved, with hills of more than 1100. The other three start flat and get
      // their shape from the ring.
      return k == 0 ? 1142.35 * std::sin(x / 3971.94 + 1.53348) * std::cos(y / 3971.94 + 0.07656) : 0;
    });
    Join(continuity);
    for (const auto& [column, way] :
         {std::pair(4, VEXMathVector(-1.8882, 8.729, 30)), {1, {0.1064, 0.3922, 30}}, {1, {4.0328, -6.6978, 30}}})
      for (int step = 0; step < 15; ++step)
        Drag(ring[2], 1, column, way);
    for (const VEXISpecObject_var& sheet : ring)
      EXPECT_LE(PolesOf(sheet).size(), 200);
  }
}

TEST_F(RingRoundACorner, FollowsAHandThatLiftsAJointOfSmallNets) {
  size = 30;
  Make({5, 5, 5, 5}, [](std::size_t, double, double) { return 0; });
  Join(7);
  Drag(ring[0], 5, 3, {0, 0, 3});
  // In a net of 5 × 5 the dragged point is the middle one of the last row, on the joint with sheet
  // 1. Left to itself, it would lift the middle of the joint by half its way, 1.5. The sheets
  // around may take some of that, but 1 has to be left.
  EXPECT_GE(At(0, true, 0.5).z, 1);
  ExpectClosedAndSmooth();
}

/// What it has become while it was closed stays.
TEST_F(RingRoundACorner, DoesNotJumpWhenItIsOpened) {
  Close({0, 2, 1, -2}, 3);
  Drag(ring[2], 3, 3, {0, 0, 2});
  // Sheet 1 rises by 15 · 5 = 75 at one control point, so the ring is far from the shape in which
  // it was drawn when it is opened.
  for (int step = 0; step < 15; ++step)
    Drag(ring[1], 4, 7, {0, 0, 5});
  ExpectNoJumpWhenOpened();
}

TEST_F(RingRoundACorner, DoesNotJumpWhenItIsOpenedWhereOnlyTheOthersHaveMovedASheet) {
  for (const auto& [continuity, dragged] : {std::pair(3, 0), {7, 2}}) {
    Close({0, 0, 0, 0}, continuity);
    for (int step = 0; step < 15; ++step)
      Drag(ring[dragged], 4, 4, {0, 0, 5});
    ExpectNoJumpWhenOpened();
  }
}

/// Sheets of a tube, each a little farther from its axis or nearer than the one before.
TEST_F(MatchConstraint, SheetsInARingAreAtRestWhenTheyAreMatched) {
  constexpr int n = 5;
  std::vector<VEXISpecObject_var> ring;
  for (int k = 0; k < n; ++k) {
    VEXMathGridOfPoints poles(5, 4);
    for (int i = 0; i < 5; ++i)
      for (int j = 0; j < 4; ++j) {
        // A sheet covers a fifth of the circle. The radii are 22.6, 24, 25.4, 23.3 and 24.7 for k
        // = 0 to 4, so no border meets the next one as drawn, and the steps up and down differ.
        const double angle = 2 * M_PI * (k + i / 4.0) / n, radius = 24 + (k * 7 % n - 2) * 0.7;
        poles.SetPoint(i, j, {radius * std::cos(angle), radius * std::sin(angle), 10.0 * j});
      }
    ring.push_back(Sheet(VEXKnotVector(4), VEXKnotVector(3), poles));
  }
  const auto middle = [&](int k, double u) {
    const VEXNurbsSurface* sheet = SurfaceOf(ring[static_cast<std::size_t>(k)]);
    return sheet->EvalPoint(sheet->CreateParam(u, 0.5));
  };
  for (int k = 0; k < n; ++k) {
    const int next = (k + 1) % n;
    constraints->CreateMatch(Element(ring[static_cast<std::size_t>(k)], 1, middle(k, 1)),
                             Element(ring[static_cast<std::size_t>(next)], 1, middle(next, 0)), 7);
    Update();
  }
  std::vector<Poles> before;
  for (const VEXISpecObject_var& sheet : ring)
    before.push_back(PointsOn(sheet));
  Drag(ring[0], 3, 2, {0, 0, 0.01});
  // The touch of 0.01 makes the whole ring follow once more. If the updates had stopped before the
  // sheets agreed, they would go on creeping now, and by more than 0.02.
  for (std::size_t k = 0; k < n; ++k)
    EXPECT_LE(FarthestMove(before[k], PointsOn(ring[k])), 0.02) << k;
}

TEST_F(SheetsRoundACorner, AnEditThatIsTakenBackLeavesNothingBehind) {
  MatchAll(3);
  const Poles flat = PolesOf(sheets[3]);
  Drag(sheets[0], 3, 3, {0, 0, 8});
  const Poles before = PolesOf(sheets[3]);
  Drag(sheets[3], 3, 3, {0, 0, 5}); // a matched sheet itself
  const Poles edited = PolesOf(sheets[3]);
  Drag(sheets[1], 2, 2, {0, 0, 3});
  Undo();
  ExpectSame(sheets[3], edited);
  Undo();
  ExpectSame(sheets[3], before);
  Redo();
  ExpectSame(sheets[3], edited);
  // The steps left are the drags of sheet 0 and of sheet 3. Two undos go past both, to the flat
  // net that MatchAll left. The third drag was undone first and can't come back, since it was not
  // redone.
  Undo();
  Undo();
  ExpectSame(sheets[3], flat);
}

TEST_F(MatchConstraint, ASmallPatchIsTangentToNeighboursOnAllSides) {
  for (const int continuity : {3, 7}) {
    const VEXISpecObject_var patch = Sheet({0, 0, 0}), left = Wave(Sheet({-30, 0, 0}), 9, 11),
                             right = Wave(Sheet({30, 0, 0}), 9, 11), below = Wave(Sheet({0, -30, 0}), 9, 11),
                             above = Wave(Sheet({0, 30, 0}), 9, 11);
    MatchAllSides(patch, left, right, below, above, continuity);
    Update();
    constexpr double middle = 0.3; // the neighbours disagree at the corners
    ExpectJoined(left, patch, true, 0.6, middle);
    ExpectJoined(patch, right, true, 0.6, middle);
    ExpectJoined(below, patch, false, 0.6, middle);
    ExpectJoined(patch, above, false, 0.6, middle);
  }
}

TEST_F(MatchConstraint, APatchKeepsItsNetWhereItsNeighboursHardlyMissEachOther) {
  for (const auto& [continuity, size] : {std::pair(1, 16U), {3, 16U}, {7, 36U}}) {
    const VEXISpecObject_var patch = Sheet({0, 0, 0});
    // At each corner two neighbours miss each other by 0.002, which must not cost any knots. A
    // continuity of 1, 3 or 7 settles 1, 2 or 3 rows at each end. Two ends with 3 rows need 6,
    // hence 6 × 6 = 36; in the other cases the 4 × 4 points are enough.
    MatchAllSides(patch, Sheet({-30, 0, 0}), Sheet({30, 0, 0}), Sheet({0, -30, 0.002}), Sheet({0, 30, 0.002}),
                  continuity);
    Update();
    EXPECT_EQ(PolesOf(patch).size(), size) << continuity;
  }
}

TEST_F(MatchConstraint, APatchKeepsASmallNetWhereItsNeighboursMissEachOther) {
  const auto sheet = [this](const VEXMathPoint& corner) { return Wave(Sheet(corner), 17, 13); };
  const VEXISpecObject_var patch = sheet({0, 0, 0}), left = sheet({-30, 0, 0.3}), right = sheet({30, 0, -0.3}),
                           below = sheet({0, -30, 0}), above = sheet({0, 30, 0});
  MatchAllSides(patch, left, right, below, above, 7);
  Update();
  for (const int i : {4, 6, 8, 5}) {
    Drag(patch, i, 5, {0, 0, 1});
    // Stops the test at once, as a net that has grown too large would make the next drag slower
    // and larger still.
    ASSERT_LE(PolesOf(patch).size(), 1000U);
  }
  ExpectJoined(below, patch, false, 0.6, 0.3);
  ExpectJoined(patch, above, false, 0.6, 0.3);
}

TEST_F(MatchConstraint, APatchNeedsNoLargerNetTheFartherItsNeighboursAreApart) {
  // The limits are 10 × 10, 12 × 12 and 17 × 17. They are the same for neighbours that miss each
  // other by 0.3 and by 4, because the distance should change the heights in the net and not the
  // number of knots.
  for (const auto& [continuity, size] : {std::pair(3, 100U), {7, 144U}, {15, 289U}})
    for (const double apart : {0.3, 4.0}) {
      const VEXISpecObject_var patch = Flat({0, 0, 0}, 6), left = Flat({-30, 0, apart}, 6),
                               right = Flat({30, 0, -apart}, 6), below = Flat({0, -30, 0}, 6),
                               above = Flat({0, 30, 0}, 6);
      MatchAllSides(patch, left, right, below, above, continuity);
      Update();
      EXPECT_LE(PolesOf(patch).size(), size) << continuity << " " << apart;
      ExpectJoined(left, patch, true, 0.1, 0.15);
      ExpectJoined(patch, right, true, 0.1, 0.15);
      ExpectJoined(below, patch, false, 0.1, 0.15);
      ExpectJoined(patch, above, false, 0.1, 0.15);
    }
}

TEST_F(MatchConstraint, APatchDoesNotJumpWhenANeighbourLeavesTheOthers) {
  const auto sheet = [this](const VEXMathPoint& corner) { return Wave(Sheet(corner), 25, 12); };
  for (const int continuity : {3, 7}) { // at the corners neighbours touch, but are not tangent
    const VEXISpecObject_var patch = sheet({0, 0, 0}), right = sheet({30, 0, 0});
    MatchAllSides(patch, sheet({-30, 0, 0}), right, sheet({0, -30, 0}), sheet({0, 30, 0}), continuity);
    Update();
    EXPECT_LE(PolesOf(patch).size(), 144U);
    Poles before = PointsOn(patch);
    for (int step = 0; step < 10; ++step) {
      // The neighbour goes up by 0.05 a step and parts from the other three. The patch may move
      // three times as far at most, so no step may change the way in which it settles its corners.
      MoveBy(right, 0.05);
      Update();
      const Poles now = PointsOn(patch);
      EXPECT_LE(FarthestMove(before, now), 0.15) << continuity << " " << step;
      before = now;
    }
  }
}

TEST_F(MatchConstraint, APatchBetweenNeighboursThatAreFarApartMovesEvenlyWithThem) {
  const VEXISpecObject_var patch = Sheet({0, 0, 0}), left = Sheet({-30, 0, 3}), right = Sheet({30, 0, 0});
  MatchAllSides(patch, left, right, Sheet({0, -30, 0}), Sheet({0, 30, -3}), 3);
  Update();
  Poles before = PointsOn(patch);
  for (int step = 0; step < 20; ++step) {
    // The first ten steps lift a point on the border of the left neighbour. The last ten lift one
    // in the second row of the right neighbour, which changes the slope at the joint and leaves
    // the border in place.
    step < 10 ? Drag(left, 4, 2, {0, 0, 0.1}) : Drag(right, 2, 2, {0, 0, 0.1});
    const Poles now = PointsOn(patch);
    EXPECT_LE(FarthestMove(before, now), 0.5) << step;
    before = now;
  }
}

TEST_F(MatchConstraint, ABorderFollowsItsTargetWithoutAddingUp) {
  const VEXISpecObject_var target = Sheet(-30, 0, 0), source = Sheet(0, 2, 20);
  const VEXNurbsSurface* surface = SurfaceOf(source);
  ASSERT_TRUE(Match(source, 0, 2, target, 0, 3));
  Update();
  ExpectFlatAt(source, 0, 0, 0);
  // The surface is still the same object: a match changes its net and does not replace it, so
  // others may keep pointing to it.
  EXPECT_EQ(SurfaceOf(source), surface);
  // The body has to know its new extent as well. It was drawn from z = 2 upwards and now reaches
  // down to 0.
  VEXMathBox box;
  VEXIGeometricalElement_var(source)->GetBody()->GetBoundingBox(box);
  EXPECT_LE(box.GetLow().z, 0.01);

  const Poles matched = PolesOf(source);
  const int stamp = source->GetUpdateStamp(), objects = factory->GetNumberOfObjects();
  // Nothing has changed since the last one. The second update may create no objects, move no
  // control point and leave the stamp alone, or each update would make work for whoever depends on
  // this sheet.
  Update();
  EXPECT_EQ(factory->GetNumberOfObjects(), objects);
  EXPECT_EQ(PolesOf(source), matched);
  EXPECT_EQ(source->GetUpdateStamp(), stamp);

  MoveBy(target, 5); // the source follows at once
  ExpectFlatAt(source, 0, 0, 5);
  // There and back again: the followed border must not keep a trace of the way.
  MoveBy(target, -5);
  const Poles back = PolesOf(source);
  ASSERT_EQ(back.size(), matched.size());
  for (std::size_t i = 0; i < back.size(); ++i)
    EXPECT_LE(back[i].DistanceTo(matched[i]), 1e-5);
}

TEST_F(MatchConstraint, ALongStripThatIsTangentAlreadyDoesNotSwingAside) {
  const auto sheet = [this](double from, double length, double lean) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles.SetPoint(i, j, {from + length * i / 3, 0.5 * j + lean * (from + length * i / 3), 0});
    return Sheet(VEXKnotVector(3), VEXKnotVector(3), poles);
  };
  // Both lie in z = 0, so they are tangent, though the rows of the target arrive at 15 degrees. If
  // the strip took over that direction, it would swing 88 · tan 15° = 23.6 aside, and it is 1.5
  // wide.
  const VEXISpecObject_var leaning = sheet(-10, 10, std::tan(15 * VEXDegreeToRadian)), strip = sheet(0, 88, 0);
  const Poles before = PolesOf(strip);
  constraints->CreateMatch(Element(strip, 1, {0, 0.75, 0}), Element(leaning, 1, {0, 0.75, 0}), 3);
  Update();
  ExpectSame(strip, before);
}

/// As at corners where three sheets meet, both may lean to the same side of their joint.
TEST_F(MatchConstraint, ASheetThatLacksHalfADegreeIsNotPushedAside) {
  const auto sheet = [this](int firstRow, double lean, double rise) { // counted from the joint
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        // The target has the rows −3 to 0 and the source 0 to 3, so row 0 is the joint for both.
        // The absolute value makes them lean to the same side as they leave it. The source rises
        // by 20 · tan 0.5° = 0.17 for each 20, which is the half degree that the match has to take
        // away.
        const int row = firstRow + j;
        poles.SetPoint(i, j, {20 * i + lean * std::abs(row), 20.0 * row, rise * row});
      }
    return Sheet(VEXKnotVector(3), VEXKnotVector(3), poles);
  };
  const VEXMathPoint joint(30, 0, 0);
  for (const auto& [itsLean, lean] : {std::pair(20.0, 20.0), {0.0, 75.0}})
    for (const int continuity : {3, 7}) {
      const VEXISpecObject_var target = sheet(-3, itsLean, 0),
                               source = sheet(0, lean, 20 * std::tan(0.5 * VEXDegreeToRadian));
      const Poles before = PolesOf(source);
      constraints->CreateMatch(Element(source, 1, joint), Element(target, 1, joint), continuity)->Update();
      ExpectJoined(target, source, false, 0.1);
      EXPECT_LE(FarthestMove(before, PolesOf(source)), 0.5) << itsLean << " " << lean << " " << continuity;
    }
}

TEST_F(MatchConstraint, TheCurvatureAtItsShortEndBendsALongStripNoFartherThanItIsWide) {
  constexpr double radius = 20, width = 1.5;
  const auto sheet = [this](double from, double length, double low, double high, double bend) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) // it bends towards x = 0
        poles.SetPoint(i, j,
                       {from + length * i / 3, low + (high - low) * j / 3,
                        i == 0   ? bend * length * length / 2
                        : i == 1 ? bend * length * length / 6
                                 : 0});
    return Sheet(VEXKnotVector(3), VEXKnotVector(3), poles);
  };
  const VEXISpecObject_var bent = sheet(-10, 10, 0, width, 1 / radius), beside = sheet(0, 88, -30, 0, 0);
  for (const bool isHeldBeside : {false, true}) {
    const VEXISpecObject_var strip = sheet(0, 88, 0, width, 0);
    constraints->CreateMatch(Element(strip, 1, {0, width / 2, 0}), Element(bent, 1, {0, width / 2, 0}), 7);
    if (isHeldBeside)
      constraints->CreateMatch(Element(strip, 1, {44, 0, 0}), Element(beside, 1, {44, 0, 0}), 7);
    Update();
    ExpectJoined(bent, strip, true, 0.1);
    for (const VEXMathPoint& pole : PolesOf(strip))
      EXPECT_LE(std::abs(pole.z), 0.1) << isHeldBeside;
    const VEXNurbsSurface* surface = SurfaceOf(strip);
    // Right at the joint the strip has to bend as the target does, which is x² / 40 high. Carried
    // on over the whole length, that would be 88² / 40 = 194, so the bend must fade soon; the
    // check before this one allows a height of 0.1.
    const VEXMathPoint near = surface->EvalPoint(surface->CreateParam(0.001, 0.7));
    EXPECT_NEAR(near.z, near.x * near.x / (2 * radius), 5e-5) << isHeldBeside;
  }
}

TEST_F(MatchConstraint, AFlatSheetHardlyBulgesBesideATightRounding) {
  constexpr double radius = 2, width = 13, handle = 0.5523 * radius;
  // A quarter of a circle of radius 2 about x = 0, z = 2 as one cubic. Handles of 0.5523 times the
  // radius, here 1.105, are the usual approximation. It arrives level at the joint in the origin,
  // with a curvature near 1/2.
  const VEXMathPoint arc[] = {{-radius, 0, radius}, {-radius, 0, radius - handle}, {-handle, 0, 0}, {0, 0, 0}};
  VEXMathGridOfPoints rounding(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      rounding.SetPoint(i, j, arc[i] + VEXMathVector(0, width * j / 3, 0));
  const VEXISpecObject_var target = Sheet(VEXKnotVector(3), VEXKnotVector(3), rounding);
  for (const double length : {18.0, 45.0}) {
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles.SetPoint(i, j, {length * i / 3, width * j / 3, 0});
    const VEXISpecObject_var sheet = Sheet(VEXKnotVector(3), VEXKnotVector(3), poles);
    constraints->CreateMatch(Element(sheet, 1, {0, width / 2, 0}), Element(target, 1, {0, width / 2, 0}), 7);
    Update();
    ExpectJoined(target, sheet, true, 0.1);
    for (const VEXMathPoint& point : PointsOn(sheet))
      EXPECT_LE(std::abs(point.z), 1.5) << length;
    // For example 7 rows of 4: three more rows may be spent on letting the curvature die away, but
    // none along the joint.
    EXPECT_LE(PolesOf(sheet).size(), 28U);
  }
}

TEST_F(MatchConstraint, ASheetDoesNotJumpWhileItsNeighbourBendsEverMore) {
  const VEXISpecObject_var neighbour = Sheet({-30, 0, 0}), sheet = Sheet({0, 0, 0});
  Match(sheet, 0, 0, neighbour, 0, 7);
  Update();
  const auto bend = [&](double height) { // of the joint
    // Row 2 is the third from the joint at x = 0. On a cubic of one arc it changes the curvature
    // there, but neither the border nor the slope.
    for (int j = 1; j <= 4; ++j)
      Drag(neighbour, 2, j, {0, 0, height});
  };
  bend(8);
  const std::size_t few = PolesOf(sheet).size();
  Poles before = PointsOn(sheet);
  for (int step = 0; step < 60; ++step) {
    bend(0.1);
    const Poles now = PointsOn(sheet);
    for (std::size_t i = 0; i < now.size(); ++i)
      EXPECT_LE(now[i].DistanceTo(before[i]), 0.2) << step;
    before = now;
  }
  // At a bend of 8 the net of 4 × 4 was enough, and by 8 + 60 · 0.1 = 14 it had become too small.
  // So the steps have passed the point where knots are added, and the loop has shown that this
  // makes no jump.
  EXPECT_EQ(few, 16U);
  EXPECT_GT(PolesOf(sheet).size(), few);
}

TEST_F(MatchConstraint, ASheetThatOneNeighbourBendsMuchDoesNotJumpWhileAnotherBendsEverMore) {
  const VEXISpecObject_var left = Sheet({-30, 0, 0}), below = Sheet({0, -30, 0}), sheet = Flat({0, 0, 0}, 5);
  const auto bend = [&](const VEXISpecObject_var& neighbour, double height) { // beside the sheet
    for (int k = 1; k <= 4; ++k)
      neighbour == left ? Drag(left, 2, k, {0, 0, height}) : Drag(below, k, 2, {0, 0, height});
  };
  Match(sheet, 0, 0, left, 0, 7);
  constraints->CreateMatch(Element(sheet, 1, {15, 0, 0}), Element(below, 1, {15, 0, 0}), 7);
  Update();
  // One neighbour is bent strongly at the start and then left alone. The other one goes from 0 to
  // 6 in the loop, so the sheet passes through changes of its net with both curvatures at work.
  bend(left, 16);
  Poles before = PointsOn(sheet);
  for (int step = 0; step < 60; ++step) {
    bend(below, 0.1);
    const Poles now = PointsOn(sheet);
    EXPECT_LE(FarthestMove(before, now), 0.3) << step;
    before = now;
  }
}

TEST_F(MatchConstraint, ASheetFollowsABorderOfAHighDegreeWithOneThatCanBeEdited) {
  VEXMathGridOfPoints poles(4, 15);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 15; ++j)
      poles.SetPoint(i, j, {10.0 * i - 30, 30.0 * j / 14, 4 * std::sin(0.7 * j)});
  const VEXISpecObject_var target = Sheet(VEXKnotVector(3), VEXKnotVector(14), poles), sheet = Sheet({0, 0, 0});
  Match(sheet, 0, 0, target, 0, 3);
  Update();
  ExpectJoined(target, sheet, true, 0.1);
  // The border has a single arc of degree 14. The follower may not take over that degree but has
  // to come near the border with arcs of degree 7 or less, and with no more than 15 columns on its
  // 4 rows.
  EXPECT_LE(SurfaceOf(sheet)->GetKnotVectorV()->GetDegree(), 7);
  EXPECT_LE(PolesOf(sheet).size(), 4 * 15U);
}

/// The curvature of the border jumps where its arcs meet.
TEST_F(MatchConstraint, ASheetOfAHigherDegreeTakesTheJointsOfABorderAndNoMore) {
  VEXMathGridOfPoints bent(2, 8), flat(2, 6);
  for (int i = 0; i < 2; ++i) {
    for (int j = 0; j < 8; ++j)
      bent.SetPoint(i, j, {30.0 * i - 30, 30.0 * j / 7, j % 4 < 2 ? 3.0 : 0.0});
    for (int j = 0; j < 6; ++j)
      flat.SetPoint(i, j, {30.0 * i, 6.0 * j, 0});
  }
  // The double knots at 1 and 2 let the border be smooth there without the same curvature. The
  // counts agree: 4 + 2 + 2 + 4 − 4 = 8 control points for the cubic, and 6 for the one of degree
  // 5.
  const VEXISpecObject_var target = Sheet(VEXKnotVector(1), VEXKnotVector(3, {0, 1, 2, 3}, {4, 2, 2, 4}), bent),
                           source = Sheet(VEXKnotVector(1), VEXKnotVector(5), flat);
  Match(source, 0, 0, target, 0, 1)->Update();
  // The border's two inner joints and nothing else. A curve of degree 5 can repeat the jumps if
  // its knots there are multiple enough, so further arcs would be waste.
  EXPECT_EQ(SurfaceOf(source)->GetKnotVectorV()->GetNumberOfArcs(), 3);
}

TEST_F(MatchConstraint, ASheetWhoseFirstRowsLieCloseTogetherGoesOnSmoothly) {
  VEXMathGridOfPoints arched(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      arched.SetPoint(i, j, {10.0 * i - 30, 10.0 * j, j % 3 ? 3.0 : 0.0});
  const VEXISpecObject_var target = Sheet(VEXKnotVector(3), VEXKnotVector(3), arched);
  for (const auto& [knot, times] : {std::pair(0.005, 1), {0.001, 2}}) {
    // The knots one by one, with the ends four times. Three of them in a row add up to three times
    // the parameter that belongs to a control point, so 10 times the sum makes a flat sheet of
    // length 30 with even speed. With the knot 0.005 the second row lies at 0.05, close to the
    // first.
    std::vector<double> flat(4, 0);
    flat.insert(flat.end(), static_cast<std::size_t>(times), knot);
    flat.insert(flat.end(), 4, 1);
    VEXMathGridOfPoints poles(4 + times, 2);
    for (int i = 0; i < 4 + times; ++i)
      for (int j = 0; j < 2; ++j)
        poles.SetPoint(i, j, {10 * std::accumulate(&flat[i + 1], &flat[i + 4], 0.0), 30.0 * j, 0});
    const VEXISpecObject_var sheet = Sheet(VEXKnotVector(3, {0, knot, 1}, {4, times, 4}), VEXKnotVector(1), poles);
    Match(sheet, 0, 0, target, 0, 7);
    Update();
    ExpectJoined(target, sheet, true, 0.1);
    EXPECT_LE(PolesOf(sheet).size(), 120U) << times;
  }
}

TEST_F(MatchConstraint, APipeTakesOnlyTheJointsOfAnotherWhoseSeamIsTurned) {
  constexpr int arcs = 8;
  constexpr double radius = 100, arc = VEX2PI / arcs;
  std::vector<double> at;
  std::vector<int> times;
  for (int i = 0; i <= arcs; ++i) {
    at.push_back(i);
    times.push_back(i % arcs ? 3 : 4);
  }
  const auto pipe = [&](double z, double seam) {
    VEXMathGridOfPoints poles(3 * arcs + 1, 2);
    for (int i = 0; i <= 3 * arcs; ++i) {
      // With triple knots each arc is a cubic of its own. The points 0, 3, 6 and so on are the
      // joints, those before and after them are handles: i = 2 belongs to joint 1 and lies one
      // handle before it. A handle is 4/3 · tan(arc / 4) of the radius, here 26.5 for 45 degrees.
      const int joint = (i + 1) / 3;
      const double angle = seam + joint * arc, along = (i - 3 * joint) * radius * 4 / 3 * std::tan(arc / 4);
      for (int j = 0; j < 2; ++j)
        poles.SetPoint(i, j,
                       {radius * std::cos(angle) - along * std::sin(angle),
                        radius * std::sin(angle) + along * std::cos(angle), z + 50 * j});
    }
    return Sheet(VEXKnotVector(3, at, times), VEXKnotVector(1), poles);
  };
  const VEXISpecObject_var upper = pipe(0, 0), lower = pipe(-50, 0.3);
  constraints->CreateMatch(Element(upper, 1, {-radius, 0, 0}), Element(lower, 1, {-radius, 0, 0}), 1);
  Update();
  // Two rows with the joints of both pipes: 2 · 8 = 16 arcs of three control points and one to end
  // them make 49 columns, so 98 is the limit.
  EXPECT_LE(PolesOf(upper).size(), 2 * (2 * 3 * arcs + 1));
}

TEST_F(MatchConstraint, ASheetFollowsABorderOfManyArcs) {
  // These make 397 arcs. The border zigzags by 0.3, so hardly any of its knots can be left out,
  // and the work per update must stay bearable.
  constexpr int along = 400;
  const VEXISpecObject_var target = Sheet({-30, 0, 0}, {10, 0, 0}, along);
  VEXNurbsSurface* surface = SurfaceOf(target);
  for (int i = 1; i <= 4; ++i)
    for (int j = 1; j <= along; ++j) {
      VEXMathPoint pole;
      surface->GetOneControlPoint(i, j, pole);
      surface->SetOneControlPoint(i, j, pole + VEXMathVector(0, 0, 0.3 * std::sin(0.9 * j)));
    }
  VEXIGeometricalElement_var(target)->GeometryChanged();
  for (const int continuity : {3, 7}) {
    const VEXISpecObject_var sheet = Sheet({0, 0, 0});
    Match(sheet, 0, 0, target, 0, continuity);
    Update();
    ExpectJoined(target, sheet, true, 0.5);
  }
}

TEST_F(MatchConstraint, ASheetOfOneArcTakesTheJointsOfAWeightedBorderOnce) {
  constexpr int n = 20;
  VEXMathGridOfPoints poles(4, n);
  std::vector<double> weights;
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < n; ++j) {
      poles.SetPoint(i, j, {10.0 * i - 30, 30.0 * j / (n - 1), std::sin(1.0 * j)});
      weights.push_back(1 + 0.001 * (j % 3));
    }
  const VEXISpecObject_var target = Sheet(VEXKnotVector(3), VEXKnotVector(3, 0, n - 3), poles, weights),
                           sheet = Sheet({0, 0, 0});
  Match(sheet, 0, 0, target, 0, 3);
  Update();
  ExpectJoined(target, sheet, true, 0.1);
  // The border has 17 arcs. With its 16 inner joints taken once, 4 rows need 4 · 20 = 80 control
  // points. Taken twice they would need 4 · 36 = 144, which is too many.
  EXPECT_LE(PolesOf(sheet).size(), 100U);
}

TEST_F(MatchConstraint, ABorderFollowsLocalChangesOfItsTarget) {
  constexpr int along = 40;
  const VEXISpecObject_var target = Sheet({-30, 0, 0}, {10, 0, 0}, along), below = Sheet({0, -30, 0});
  for (const bool isHeldBeside : {false, true}) {
    const VEXISpecObject_var source = Sheet({0, 0, 0}, {10, 0, 0}, isHeldBeside ? 4 : along);
    Match(source, 0, 0, target, 0, 1);
    if (isHeldBeside)
      constraints->CreateMatch(Element(source, 1, {15, 0, 0}), Element(below, 1, {15, 0, 0}), 1);
    Update();
    const Poles before = PolesOf(source);
    // Each control point of the border goes up by 20 and back down, and the source has to follow
    // both ways. Where another match holds the source beside it, the first seven are left out, as
    // they belong to the corner that both share.
    for (int j = isHeldBeside ? 8 : 1; j <= along; ++j)
      for (const double way : {20, -20}) {
        Drag(target, 4, j, {0, 0, way});
        ExpectJoined(target, source, true, 90);
      }
    // After all those moves the net must be the one from before, with no knots or heights left
    // over from a change that is gone.
    ExpectSame(source, before);
  }
}

TEST_F(MatchConstraint, AnEditedSourceKeepsItsEditAndItsMatch) {
  const VEXISpecObject_var target = Sheet(-30, 0, 0), source = Sheet(0, 2, 20);
  Match(source, 0, 2, target, 0, 3);
  Update();
  VEXNurbsSurface* surface = SurfaceOf(source);
  // One edit is on the matched border and is taken back by the match; the other one is at the far
  // corner, where nothing holds it, and has to stay at 50. The control points are set directly, so
  // the match hears of it with GeometryChanged.
  surface->SetOneControlPoint(1, 2, {0, 10, 50});
  surface->SetOneControlPoint(4, 4, {30, 30, 50});
  VEXIGeometricalElement_var(source)->GeometryChanged();
  ExpectFlatAt(source, 0, 0, 0);
  EXPECT_NEAR(PolesOf(source).back().z, 50, 1e-6);
}

TEST_F(MatchConstraint, BothSidesOfASheetAreHeld) {
  const VEXISpecObject_var left = Sheet(-30, 0, 0), source = Sheet(0, 2, 0), right = Sheet(30, 0, 0);
  // The sheet has four rows, while a continuity of 7 settles three at each end. Both matches can
  // hold together only if the net gets what it lacks.
  Match(source, 0, 2, left, 0, 7);
  Match(source, 30, 2, right, 30, 7);
  Update();
  const Poles matched = PolesOf(source);
  ExpectFlatAt(source, 0, 0, 0);
  ExpectFlatAt(source, 1, 30, 0);
  Update();
  EXPECT_EQ(PolesOf(source), matched);
}

TEST_F(MatchConstraint, WhatLiesBetweenTwoMatchedBordersGoesAlongWithBoth) {
  for (const int rows : {4, 6}) {
    VEXMathGridOfPoints poles(4, rows);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < rows; ++j)
        poles.SetPoint(i, j, {200.0 * i, 100.0 * j / (rows - 1), 0});
    const VEXISpecObject_var sheet = Sheet(VEXKnotVector(3), VEXKnotVector(3, 0, rows - 3), poles);
    std::vector<VEXISpecObject_var> lines;
    for (const double y : {0.0, 100.0}) {
      lines.push_back(Curve({{0, y, 0}, {600, y, 0}}));
      constraints->CreateMatch(Element(sheet, 1, {300, y, 0}), Element(lines.back(), 1, {300, y, 0}), 1);
    }
    Update();
    // The height has to go evenly from one border to the other. With the first line at 60 and the
    // second at 0, a point at y = 50 belongs at 30. If a match moved its border alone, the middle
    // would lag behind.
    const auto expectHeights = [&](double first, double second) {
      for (const VEXMathPoint& point : PointsOn(sheet))
        EXPECT_NEAR(point.z, first + (second - first) * point.y / 100, 1e-3) << rows << " at " << point.y;
    };
    const auto lift = [](const VEXISpecObject_var& line) {
      for (const int end : {1, 2}) {
        VEXMathPoint pole;
        VEXNurbsCurve_var(line)->GetOneControlPoint(end, pole);
        VEXNurbsCurve_var(line)->SetOneControlPoint(end, pole + VEXMathVector(0, 0, 60));
      }
      VEXIGeometricalElement_var(line)->GeometryChanged();
    };
    lift(lines[0]);
    expectHeights(60, 0);
    lift(lines[1]);
    expectHeights(60, 60);
  }
}

TEST_F(MatchConstraint, BordersThatMeetInACornerAreBothHeld) {
  for (const int continuity : {3, 7}) {
    // The rising sheet goes up by 3 on 10 and arrives at z = 0, where the flat one is too. So the
    // borders meet in the corner, but their tangent planes there do not agree.
    const VEXISpecObject_var source = Sheet({0, 0, 0}), rising = Sheet({-30, 0, -9}, {10, 0, 3}),
                             flat = Sheet({0, -30, 0});
    constraints->CreateMatch(Element(source, 1, {0, 15, 0}), Element(rising, 1, {0, 15, 0}), continuity);
    constraints->CreateMatch(Element(source, 1, {15, 0, 0}), Element(flat, 1, {15, 0, 0}), continuity);
    Update();
    const VEXNurbsSurface* surface = SurfaceOf(source);
    for (const double at : {0.0, 0.1, 0.3, 0.6, 1.0}) {
      EXPECT_LE(surface->EvalPoint(surface->CreateParam(0, at)).DistanceTo({0, 30 * at, 0}), 1e-3) << continuity;
      EXPECT_LE(surface->EvalPoint(surface->CreateParam(at, 0)).DistanceTo({30 * at, 0, 0}), 1e-3) << continuity;
    }
    VEXMathDirection normal; // away from the corner both leave smoothly
    surface->EvalNormal(surface->CreateParam(1, 0), normal);
    EXPECT_NEAR(std::abs(normal.z), 1, 1e-6);
    surface->EvalNormal(surface->CreateParam(0, 1), normal);
    // The direction (10, 0, 3) in which the rising sheet arrives has to lie in the tangent plane,
    // so its product with the normal is 0. This end of the border is far from the corner with the
    // flat one.
    EXPECT_NEAR(std::abs(normal.x * 10 + normal.z * 3), 0, 1e-5);

    Update();
    const Poles matched = PolesOf(source);
    for (int i = 0; i < 30; ++i) { // what one does to the other doesn't add up
      // Both neighbours go up and come back one at a time, so the corner is pulled apart and
      // closed again in each round. After thirty rounds the net has to be where it was.
      MoveBy(flat, 2);
      MoveBy(rising, 2);
      MoveBy(flat, -2);
      MoveBy(rising, -2);
    }
    Update();
    const Poles back = PolesOf(source);
    ASSERT_EQ(back.size(), matched.size());
    for (std::size_t i = 0; i < back.size(); ++i)
      EXPECT_LE(back[i].DistanceTo(matched[i]), 1e-3) << continuity << ' ' << i;
  }
}

TEST_F(MatchConstraint, ABorderThatGaveWayAtItsCornerIsFollowedOnItsOwnKnots) {
  const VEXISpecObject_var source = Sheet({0, 0, 0}), left = Sheet({-30, 0, 1}), below = Sheet({0, -30, 0});
  // In the corner (0, 0) this match wants the height 1 and the next one 0, so the border has to
  // bend down towards its end and gets knots for that.
  constraints->CreateMatch(Element(source, 1, {0, 15, 0}), Element(left, 1, {0, 15, 1}), 1);
  constraints->CreateMatch(Element(source, 1, {15, 0, 0}), Element(below, 1, {15, 0, 0}), 1);
  Update();
  // With a continuity of 1 the follower has to touch, whatever the angle; with 3 it has to be
  // tangent within 0.1 degrees as well. In both cases its net may have 4 rows of 8 at most.
  for (const auto& [continuity, mostDegrees] : {std::pair(1, 90.0), {3, 0.1}}) {
    const VEXISpecObject_var follower = Sheet({-30, 0, 0});
    constraints->CreateMatch(Element(follower, 1, {0, 15, 0}), Element(source, 1, {0, 15, 1}), continuity);
    Update();
    ExpectJoined(follower, source, true, mostDegrees);
    EXPECT_LE(PolesOf(follower).size(), 32U) << continuity;
  }
}

TEST_F(MatchConstraint, ASheetThatEndsInAPointIsHeldOnItsThreeSides) {
  const auto sheet = [this](const VEXMathPoint& corner, const VEXMathVector& across, const VEXMathVector& along,
                            double narrowing) {
    // A narrowing of 1 leaves no width in the last column, so the four control points there are
    // one point. With 0 the sheet is a parallelogram. The slanted sides of the two neighbours meet
    // at (15, 30), which is where the tip has to arrive.
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles.SetPoint(i, j, corner + along * (j / 3.0) + across * (i / 3.0 * (1 - narrowing * j / 3)));
    return Sheet(VEXKnotVector(3), VEXKnotVector(3), poles);
  };
  const VEXISpecObject_var tip = sheet({0, 0, 2}, {30, 0, 0}, {15, 30, 0}, 1),
                           left = sheet({-30, 0, 0}, {30, 0, 0}, {15, 30, 0}, 0),
                           right = sheet({30, 0, 0}, {30, 0, 0}, {-15, 30, 0}, 0), below = Sheet({0, -30, 0});
  constraints->CreateMatch(Element(tip, 1, {7.5, 15, 2}), Element(left, 1, {7.5, 15, 0}), 3);
  constraints->CreateMatch(Element(tip, 1, {22.5, 15, 2}), Element(right, 1, {22.5, 15, 0}), 3);
  constraints->CreateMatch(Element(tip, 1, {15, 0, 2}), Element(below, 1, {15, 0, 0}), 3);
  Update();
  for (const VEXMathPoint& pole : PolesOf(tip))
    EXPECT_NEAR(pole.z, 0, 1e-3);
  const VEXNurbsSurface* surface = SurfaceOf(tip);
  EXPECT_LE(surface->EvalPoint(surface->CreateParam(0.5, 1)).DistanceTo({15, 30, 0}), 1e-3);
}

/// As faces of real bodies do.
TEST_F(MatchConstraint, ASheetFollowsOneThatEndsAlmostInAPoint) {
  for (const double length : {0.0, 1e-5, 5e-4}) {
    VEXMathGridOfPoints fan(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        // The rays are 10 degrees apart and start at the origin. The column j = 0 is a border of
        // length 0, 0.00001 or 0.0005. In the latter two it has a direction, but one that says
        // nothing about the sheet, and the follower must not turn its normal after it.
        const double angle = 10 * i * VEXDegreeToRadian;
        fan(i, j) = {10 * j * std::cos(angle), 10 * j * std::sin(angle), j > 0 ? 0.02 * i * j : length * i / 3};
      }
    const VEXISpecObject_var target = Sheet(VEXKnotVector(3), VEXKnotVector(3), fan), sheet = Sheet({0, -30, 0});
    constraints->CreateMatch(Element(sheet, 1, {15, 0, 0}), Element(target, 1, {15, 0, 0}), 3)->Update();
    EXPECT_EQ(PolesOf(sheet).size(), 16U) << length;
    EXPECT_LE(PolesOf(sheet)[0].DistanceTo({0, -30, 0}), 1e-3);
    for (const double u : {0.0, 0.01, 0.1, 1.0}) {
      VEXMathDirection own;
      SurfaceOf(sheet)->EvalNormal(SurfaceOf(sheet)->CreateParam(u, 1), own);
      EXPECT_GE(std::abs(own.z), 0.99) << length << " at " << u;
    }
  }
}

TEST_F(MatchConstraint, ARuledSheetBesideATwistedOneGetsNoCreases) {
  VEXMathGridOfPoints twisted(4, 2), narrowing(4, 2);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 2; ++j) {
      // At y = 0 the target leaves the joint level, at y = 30 with a slope of 1, evenly changing
      // between. The sheet narrows along the same way, from steps of 10 to steps of 5.
      twisted(i, j) = {-10.0 * i, 30.0 * j, 10.0 * i * j};
      narrowing(i, j) = {(j ? 5.0 : 10.0) * i, 30.0 * j, 0};
    }
  const VEXISpecObject_var target = Sheet(VEXKnotVector(3), VEXKnotVector(1), twisted),
                           sheet = Sheet(VEXKnotVector(3), VEXKnotVector(1), narrowing);
  constraints->CreateMatch(Element(sheet, 1, {0, 15, 0}), Element(target, 1, {0, 15, 0}), 3)->Update();
  // The height of the second row is the slope times the step across. Both change linearly along
  // the joint, so the product has the degree 2. With it one arc is exact: 4 rows of 3 control
  // points.
  EXPECT_EQ(SurfaceOf(sheet)->GetKnotVectorV()->GetDegree(), 2);
  EXPECT_EQ(PolesOf(sheet).size(), 12U); // a single arc
}

TEST_F(MatchConstraint, ASheetBesideADomeIsTangentUpToItsTop) {
  for (const int continuity : {3, 7}) {
    VEXMathGridOfPoints dome(4, 4), strip(4, 4);
    // The profile is a quarter of a circle of radius 10, with 10 · 0.5523 = 5.523 for its handles.
    // Its last width is 0, so the dome ends in one point at the top, while the strip keeps its
    // rows apart there.
    const double width[] = {10, 10, 5.523, 0}, height[] = {0, 5.523, 10, 10};
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        dome(i, j) = {width[j] * std::cos(i * 0.25), width[j] * std::sin(i * 0.25), height[j]};
        strip(i, j) = {width[j] - 10 * i, -10.0 * i, height[j]};
      }
    const VEXISpecObject_var target = Sheet(VEXKnotVector(3), VEXKnotVector(3), dome),
                             sheet = Sheet(VEXKnotVector(3), VEXKnotVector(3), strip);
    constraints->CreateMatch(Element(sheet, 1, {7, 0, 7}), Element(target, 1, {7, 0, 7}), continuity)->Update();
    // At its top the dome's border across the joint has no length, and a derivative along it gives
    // no normal. The sheet still has to arrive level.
    VEXMathDirection top;
    SurfaceOf(sheet)->EvalNormal(SurfaceOf(sheet)->CreateParam(0, 1), top);
    EXPECT_LE(std::hypot(top.x, top.y), 1e-4) << continuity;
    EXPECT_LE(PolesOf(sheet).size(), 42U) << continuity;
  }
}

/// Towards its tip the slightest cone bends endlessly.
TEST_F(MatchConstraint, APointedSheetBlowsNoOtherOneUp) {
  const double slope = std::tan(0.5 * VEXDegreeToRadian);
  for (const double cut : {0.0, 0.02, 2.0}) { // off the tip
    VEXMathGridOfPoints pointed(4, 4), flat(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j) {
        // The rows run from cut to 100, and their width is as large as x. Without a cut the first
        // row is a single point, with 0.02 it is tiny, and with 2 the tip is missing. Near it the
        // curvature across the joint grows without limit, which the flat sheet must not take over.
        const double x = cut + (100 - cut) * i / 3, y = x * (3 - j) / 3;
        pointed(i, j) = {x, y, i < 2 ? -slope * std::hypot(x, y) : 0};
        flat(i, j) = {x, -20.0 * j, 0};
      }
    const VEXISpecObject_var target = Sheet(VEXKnotVector(3), VEXKnotVector(3), pointed),
                             sheet = Sheet(VEXKnotVector(3), VEXKnotVector(3), flat);
    const Poles before = PointsOn(sheet);
    const VEXMathPoint joint(50, 0, 0);
    constraints->CreateMatch(Element(sheet, 1, joint), Element(target, 1, joint), 7)->Update();
    ExpectJoined(target, sheet, false, 0.1, 0.01);
    EXPECT_LE(FarthestMove(before, PointsOn(sheet)), 0.2) << cut;
    EXPECT_LE(PolesOf(sheet).size(), 36U) << cut;
  }
}

/// This one bends to and fro along the joint, each time about a radius of 1.
TEST_F(MatchConstraint, ItIsToldWhereTheCurvatureWouldTearASheetAway) {
  VEXMathGridOfPoints crumpled(4, 4), flat(4, 4);
  const double fromJoint[] = {-30, -20, -2, 0};
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j) {
      // Next to the joint the rows are 2 and then 18 apart. For a cubic the first derivative there
      // is 3 · 2 = 6 and the second has a height of 6 · 6 = 36, so the curvature is 36 / 6² = 1.
      // It changes sign from one control point to the next.
      crumpled(i, j) = {10.0 * i, fromJoint[j], j == 1 ? (i % 2 ? 6.0 : -6.0) : 0};
      flat(i, j) = {10.0 * i, 7.0 * j, 0};
    }
  const VEXISpecObject_var target = Sheet(VEXKnotVector(3), VEXKnotVector(3), crumpled),
                           sheet = Sheet(VEXKnotVector(3), VEXKnotVector(3), flat);
  const Poles before = PolesOf(sheet);
  const VEXMathPoint joint(15, 0, 0);
  const VEXISpecObject_var match = constraints->CreateMatch(Element(sheet, 1, joint), Element(target, 1, joint), 15);
  EXPECT_THROW(match->Update(), VEXError);
  // A match that fails has to leave the sheet as it found it.
  ExpectSame(sheet, before);
}

TEST_F(MatchConstraint, UndoOfAnEditIsExactAfterANeighbourHasChangedAndAConstraintHasGone) {
  const VEXISpecObject_var source = Sheet({0, 0, 0}), rising = Sheet({-30, 0, -9}, {10, 0, 3}),
                           below = Sheet({0, -30, 0}, {10, 0, 2});
  VEXISpecObject_var gone;
  const auto step = [](const std::function<void()>& act) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    act();
  };
  step([&] {
    constraints->CreateMatch(Element(source, 1, {0, 15, 0}), Element(rising, 1, {0, 15, 0}), 3);
    gone = constraints->CreateMatch(Element(source, 1, {15, 0, 0}), Element(below, 1, {15, 0, 0}), 3);
    Update();
  });
  Drag(rising, 1, 1, {0, 0, 5}); // far from the border
  step([&] { LifeCycleObject_var(gone)->remove(); });
  const Poles before = PolesOf(source);
  // The edit comes after one of the two matches has been removed and a neighbour has changed. Undo
  // has to give back the very net from before the edit, not one that is made anew from the matches
  // that are left.
  Drag(source, 2, 2, {0, 0, 3});
  Undo();
  ExpectSame(source, before);
}

/// The neighbours are dragged until no net holds all borders.
TEST_F(MatchConstraint, ABorderIsHeldOrItIsToldAtOnceThatItCannotBe) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), left = Sheet({-30, 0, 0}), right = Sheet({30, 0, 0}),
                           below = Sheet({0, -30, 0});
  const auto match = [&](const VEXISpecObject_var& neighbour, const VEXMathPoint& at) {
    return constraints->CreateMatch(Element(sheet, 1, at), Element(neighbour, 1, at), 7);
  };
  const VEXISpecObject_var matches[] = {match(left, {0, 15, 0}), match(right, {30, 15, 0}), match(below, {15, 0, 0})};
  Update();
  const auto countErrors = [&] {
    const auto at = [](const VEXISpecObject_var& of, double u, double v) {
      return SurfaceOf(of)->EvalPoint(SurfaceOf(of)->CreateParam(u, v));
    };
    double gaps[3] = {};
    // Measured between a quarter and three quarters of each border, at equal ratios on both sides
    // of the joint.
    for (const double along : {0.25, 0.4, 0.5, 0.6, 0.75}) { // corners yield
      gaps[0] = std::max(gaps[0], at(sheet, 0, along).DistanceTo(at(left, 1, along)));
      gaps[1] = std::max(gaps[1], at(sheet, 1, along).DistanceTo(at(right, 0, along)));
      gaps[2] = std::max(gaps[2], at(sheet, along, 0).DistanceTo(at(below, along, 1)));
    }
    int errors = 0;
    for (int i = 0; i < 3; ++i)
      if (VEXIUpdateError_var(matches[i])->GetError())
        ++errors;
      else
        EXPECT_LE(gaps[i], 0.01) << i;
    return errors;
  };
  Drag(left, 2, 3, {-75, -88, -98});
  Drag(left, 3, 1, {40, -96, -57});
  EXPECT_EQ(countErrors(), 0);
  Drag(below, 4, 4, {95, 98, 40});
  // How many matches fail is left open here. But undo has to clear the errors, redo has to bring
  // back as many, and the opposite drag, which restores the neighbour, has to clear them again.
  const int errors = countErrors();
  Undo();
  EXPECT_EQ(countErrors(), 0);
  Redo();
  EXPECT_EQ(countErrors(), errors);
  Drag(below, 4, 4, {-95, -98, -40});
  EXPECT_EQ(countErrors(), 0);
}

TEST_F(MatchConstraint, UndoIsExactWhereAMatchIsInError) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), left = Sheet({-30, 0, 0}), right = Sheet({30, 0, 0}),
                           below = Sheet({0, -30, 0});
  const auto match = [&](const VEXISpecObject_var& target, const VEXMathPoint& at) {
    const VEXISpecObject_var made = constraints->CreateMatch(Element(sheet, 1, at), Element(target, 1, at), 7);
    Update();
    return made;
  };
  const VEXISpecObject_var matches[] = {match(left, {0, 15, 0}), match(right, {30, 15, 0}), match(below, {15, 0, 0})};
  Drag(below, 3, 3, {0, 0, 8});
  Drag(right, 2, 2, {0, 0, -6});
  Drag(left, 4, 2, {0, -100, 0}); // its border leads back over itself
  EXPECT_TRUE(std::any_of(std::begin(matches), std::end(matches),
                          [](const auto& one) { return VEXIUpdateError_var(one)->GetError(); }));
  const Poles before = PolesOf(sheet);
  // An edit of the sheet while one of its borders can't be held. The match in error must not spoil
  // what undo restores.
  Drag(sheet, 3, 3, {0, 0, 1});
  Undo();
  ExpectSame(sheet, before);
}

TEST_F(MatchConstraint, AnUnevenSheetStandsOnAMiddlePlaneWithItsOwnNet) {
  VEXMathGridOfPoints poles(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      poles.SetPoint(i, j, {10.0 * j, i == 1 ? 4 : 10.0 * i, 2.0 * i});
  const VEXISpecObject_var sheet = Sheet(VEXKnotVector(3), VEXKnotVector(3), poles),
                           middle = Plane({{0, 0, 0}, VEXMathDirection(0, 1, 0)});
  constraints->CreateMatch(Element(sheet, 1, {15, 0, 0}), Element(middle, 2, {}), 7);
  Update();
  EXPECT_EQ(PolesOf(sheet).size(), 16U);
}

/// A corner of one neighbour rises, and nothing else of its border.
TEST_F(MatchConstraint, NeighboursThatDisagreeOnlyBesideACornerAreMetHalfway) {
  const VEXISpecObject_var sheet = Flat({0, 0, 0}, 10), left = Flat({-30, 0, 0}, 10), below = Flat({0, -30, 0}, 10);
  constraints->CreateMatch(Element(sheet, 1, {0, 15, 0}), Element(left, 1, {0, 15, 0}), 3);
  constraints->CreateMatch(Element(sheet, 1, {15, 0, 0}), Element(below, 1, {15, 0, 0}), 3);
  Update();
  Drag(left, 10, 1, {0, 0, 2});
  // The left neighbour wants the corner at 2, the one below wants it at 0; the middle between them
  // is 1.
  EXPECT_NEAR(PolesOf(sheet).front().z, 1, 0.01);
}

TEST_F(MatchConstraint, OneThatCannotBeKeptHoldsNoCornerBack) {
  const VEXISpecObject_var source = Sheet({0, 0, 0}), rising = Sheet({-30, 0, -9}, {10, 0, 3}),
                           below = Sheet({0, -30, 0});
  constraints->CreateMatch(Element(source, 1, {15, 0, 0}), Element(below, 2, {}), 3); // to a face that is no plane
  constraints->CreateMatch(Element(source, 1, {0, 15, 0}), Element(rising, 1, {0, 15, 0}), 3);
  EXPECT_THROW(Update(), VEXError);
  // The match with the face has failed, and the other one still follows. As the failed one has no
  // say, the joint must be tangent over its full length, up to the corner that both borders share.
  MoveBy(rising, 1);
  ExpectJoined(rising, source, true, 0.01);
}

TEST_F(MatchConstraint, AnUpdateThatChangesNothingTearsNoBorderOff) {
  const VEXISpecObject_var source = Sheet({3, 4, 4}), left = Sheet({-30, 0, 0}), below = Sheet({0, -30, 0});
  constraints->CreateMatch(Element(source, 1, {18, 4, 4}), Element(below, 1, {15, 0, 0}), 1);
  Update();
  constraints->CreateMatch(Element(source, 1, {3, 19, 4}), Element(left, 1, {0, 15, 0}), 1);
  const VEXNurbsSurface* surface = SurfaceOf(source);
  // The second match was made after the sheet had moved to the first. If one update pulled the
  // first border off and the next one put it back, a single check could miss it, so each of four
  // is looked at.
  for (int update = 1; update <= 4; ++update) {
    Update();
    EXPECT_LE(surface->EvalPoint(surface->CreateParam(0.5, 0)).DistanceTo({15, 0, 0}), 1e-3) << update;
    EXPECT_LE(surface->EvalPoint(surface->CreateParam(0, 0.5)).DistanceTo({0, 15, 0}), 1e-3) << update;
  }
}

TEST_F(MatchConstraint, ABorderIsHeldByTheLastOneMadeForIt) {
  const VEXISpecObject_var source = Sheet({0, 0, 2}), low = Sheet({-30, 0, 0}), high = Sheet({-30, 0, 5});
  const auto match = [&](const VEXISpecObject_var& target, double from, double z) {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    constraints->CreateMatch(Element(source, 1, {0, 15, from}), Element(target, 1, {0, 15, z}), 1);
    Update();
  };
  const auto height = [&] { return PolesOf(source).front().z; };
  match(low, 2, 0);
  EXPECT_NEAR(height(), 0, 1e-6);
  match(high, 0, 5);
  EXPECT_NEAR(height(), 5, 1e-6);
  Update();
  EXPECT_NEAR(height(), 5, 1e-6);
  MoveBy(low, 1);
  EXPECT_NEAR(height(), 5, 1e-6);
  // The sheet is back at its place before the undo, because MoveBy makes no step. So Undo takes
  // back the match with the high sheet, and the one with the low sheet, at height 0, holds the
  // border again.
  MoveBy(low, -1);
  Undo();
  EXPECT_NEAR(height(), 0, 1e-6);
  Redo();
  EXPECT_NEAR(height(), 5, 1e-6);
}

TEST_F(MatchConstraint, ADeletedTargetLetsGo) {
  const VEXISpecObject_var target = Sheet({0, 0, 0}), source = Sheet({30, 0, 0});
  const VEXISpecObject_var match = Match(source, 30, 0, target, 30, 1);
  Update();
  {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    LifeCycleObject_var(target)->remove();
  }
  MoveBy(source, 20);
  // The target is gone and its match is in error, so nothing holds the border back from the 20.
  EXPECT_NEAR(PolesOf(source).front().z, 20, 1e-6);
  EXPECT_EQ(VEXIUpdateError_var(match)->GetError(), 1);
  VEXDiaNoEngine::GetNoEngine()->UserUndo();
  EXPECT_NEAR(PolesOf(source).front().z, 0, 1e-6); // it holds again
}

TEST_F(MatchConstraint, WithTheConstraintUndoTakesBackWhatItDid) {
  const VEXISpecObject_var target = Sheet({0, 0, 0}), source = Sheet({32, 0, 2});
  const VEXISpecObject_var line = Curve({{-20, 0, 0}, {-10, 10, 0}, {0, 0, 0}}),
                           curve = Curve({{2, 0, 1}, {10, 0, 0}, {20, 5, 0}, {30, 0, 0}});
  const auto middle = [&] {
    const VEXNurbsSurface* surface = SurfaceOf(source);
    return surface->EvalPoint(surface->CreateParam(0, 0.5));
  };
  const auto start = [&] {
    const VEXNurbsCurve_var shape(curve);
    return shape->EvalPoint(shape->CreateParam(0));
  };
  const auto expect = [&](const VEXMathPoint& ofSheet, const VEXMathPoint& ofCurve) {
    EXPECT_LE(middle().DistanceTo(ofSheet), 1e-3);
    EXPECT_LE(start().DistanceTo(ofCurve), 1e-3);
  };
  {
    const VEXEventScope event;
    VEXDiaNoEngine::NewTransaction();
    Match(source, 32, 2, target, 30, 3);
    // The curve is matched at its vertex near (2, 0, 1) with the end of the line in the origin.
    // Both matches and their update are one step, so a single undo has to free the sheet and the
    // curve together.
    constraints->CreateMatch(Element(curve, 0, {2, 0, 1}), Element(line, 0, {}), 3);
    Update();
  }
  expect({30, 15, 0}, {0, 0, 0});
  VEXDiaNoEngine::GetNoEngine()->UserUndo();
  expect({32, 15, 2}, {2, 0, 1});
  VEXDiaNoEngine::GetNoEngine()->UserRedo();
  expect({30, 15, 0}, {0, 0, 0});
  // After the redo the match has to be alive and not just its result back in place: when the
  // target rises by 5, the sheet follows, and the curve stays where it is.
  MoveBy(target, 5);
  expect({30, 15, 5}, {0, 0, 0});
}

TEST_F(MatchConstraint, ElementsAndWhatCarriesThemAreAnswered) {
  const VEXISpecObject_var target = Sheet(-30, 0, 0), source = Sheet(0, 2, 20);
  const VEXIKyCstMatch_var match(Match(source, 0, 2, target, 0, 3));
  const auto cell = [](const VEXBaseUnknown_var& element) {
    VEXListValVEXCell_var cells;
    VEXIMfBRep_var(element)->GetCells({}, cells);
    // Nothing unless the element stands for exactly one cell, so a wrong count fails in the checks
    // below.
    return cells.Size() == 1 ? static_cast<VEXCell*>(cells[1]) : nullptr;
  };
  VEXBaseUnknown_var first, second, sourceFace, targetFace, none;
  match->GetFirstElement(first);
  match->GetSecondElement(second);
  match->GetSourceSupport(sourceFace);
  match->GetTargetSupport(targetFace, 2);
  match->GetTargetSupport(none, 3);
  match->GetAlternativeTarget(none, 3);
  EXPECT_FALSE(none);
  EXPECT_EQ(dynamic_cast<VEXFace*>(cell(sourceFace))->GetSurface(), SurfaceOf(source));
  EXPECT_EQ(dynamic_cast<VEXFace*>(cell(targetFace))->GetSurface(), SurfaceOf(target));
  // A side other than 0 means that the edge bounds this face, so the element and its support
  // belong together.
  EXPECT_NE(dynamic_cast<VEXEdge*>(cell(first))->GetSide(dynamic_cast<VEXFace*>(cell(sourceFace))), 0);
  EXPECT_NE(dynamic_cast<VEXEdge*>(cell(second))->GetSide(dynamic_cast<VEXFace*>(cell(targetFace))), 0);
  for (const VEXISpecObject_var& feature : {source, target}) { // which is how others find its constraints
    const std::unique_ptr<VEXListValVEXBaseUnknown_var> users(
        VEXISpecAttrAccess_var(feature)->GetPointingObjects(VEXIKyCstMatch::ClassName()));
    ASSERT_EQ(users->Size(), 1);
    EXPECT_EQ((*users)[1], match);
  }
}

TEST_F(MatchConstraint, APlaneMakesABorderStandOnIt) {
  const VEXISpecObject_var source = Sheet(0, 2, 20);
  const VEXISpecObject_var mirror = Plane({{-1, 0, 0}, VEXMathDirection(1, 0, 0)});
  const VEXIKyCstMatch_var match(constraints->CreateMatch(Element(source, 1, {0, 15, 2}), Element(mirror, 2, {}), 3));
  unsigned char isPlane = 0;
  match->GetPlaneTarget(isPlane);
  EXPECT_EQ(isPlane, 1);
  Update();
  const VEXNurbsSurface* surface = SurfaceOf(source);
  VEXMathVector across, along;
  surface->EvalFirstDeriv(surface->CreateParam(0, 0.5), across, along);
  EXPECT_NEAR(surface->EvalPoint(surface->CreateParam(0, 0.5)).x, -1, 1e-3);
  // The derivative across the border points along the plane's normal, which is x here. That is
  // what standing on it means.
  EXPECT_NEAR(std::abs(across.Normalize().x), 1, 1e-6);
}

TEST_F(MatchConstraint, AnEndOfACurveGoesOnFromItsTarget) {
  const VEXISpecObject_var target = Curve({{-20, 0, 0}, {-10, 10, 0}, {0, 0, 0}});
  const VEXISpecObject_var source = Curve({{2, 0, 1}, {10, 0, 0}, {20, 5, 0}, {30, 0, 0}});
  constraints->CreateMatch(Element(source, 0, {2, 0, 1}), Element(target, 0, {}), 3);
  Update();
  const VEXNurbsCurve_var curve(source);
  VEXCrvEvalResult start;
  curve->Eval(curve->CreateParam(0), EvalUpToFirstDerivative, start);
  EXPECT_LE(start.point.DistanceTo({}), 1e-3);
  // The target arrives from (−10, 10) at the origin, in the direction (1, −1) / √2. The product
  // with the unit direction of the source is 1 when it goes on the same way, and −1 if it turned
  // back.
  EXPECT_NEAR(start.first.Normalize() * VEXMathVector(1, -1, 0) / std::sqrt(2), 1, 1e-6);
  VEXListPtrVEXCell vertices;
  VEXIGeometricalElement_var(source)->GetBody()->GetAllCells(vertices, 0);
  // The vertex of the body has to move along with the curve. Otherwise the edge would end where
  // nothing is drawn.
  double nearest = 100;
  for (VEXCell* cell : vertices)
    nearest = std::min(nearest, dynamic_cast<VEXVertex*>(cell)->GetMathPoint().DistanceTo({}));
  EXPECT_LE(nearest, 1e-3);
}

TEST_F(MatchConstraint, ACurveGoesOnAlongTheBorderThatItComesFrom) {
  const VEXISpecObject_var sheet = Sheet(0, 0, 0);
  for (const VEXMathPoint& corner : {VEXMathPoint(0, 0, 0), {30, 0, 0}, {0, 30, 0}, {30, 30, 0}})
    for (const bool isAlongX : {true, false}) {
      // Away from the sheet: −1 at the low corners and 1 at the high ones. Each corner has two
      // borders to go on from. The curve starts 2 off the corner along one of them and swings a
      // little aside, and this has to be enough to tell which border is meant.
      const double sign = (isAlongX ? corner.x : corner.y) > 0 ? 1 : -1;
      const VEXMathVector out = isAlongX ? VEXMathVector(sign, 0, 0) : VEXMathVector(0, sign, 0);
      const VEXISpecObject_var source =
          Curve({corner + out * 2, corner + out * 10, corner + out * 20 + VEXMathVector(3, 3, 0), corner + out * 30});
      constraints->CreateMatch(Element(source, 0, corner), Element(sheet, 0, corner), 3)->Update();
      const VEXNurbsCurve_var curve(source);
      EXPECT_LE(curve->EvalPoint(curve->CreateParam(0)).DistanceTo(corner), 1e-3);
      EXPECT_NEAR(curve->EvalFirstDeriv(curve->CreateParam(0)).Normalize() * out, 1, 1e-6) << corner.x << corner.y;
    }
}

TEST_F(MatchConstraint, InACircleEachFollowsOnceAtMostAndTheEditStands) {
  const VEXISpecObject_var sheets[] = {Sheet(-30, 0, 0), Sheet(0, 0, 0), Sheet(30, 0, 0)};
  std::vector<VEXISpecObject_var> matches;
  for (int from = 0; from < 3; ++from)
    for (int to = 0; to < 3; ++to)
      if (std::abs(from - to) == 1) // each holds on to its neighbours
        matches.push_back(
            Match(sheets[to], 30 * to - (from < to ? 30 : 0), 0, sheets[from], 30 * from - (from < to ? 0 : 30), 1));
  Update();
  std::vector<int> stamps;
  for (const VEXISpecObject_var& match : matches)
    stamps.push_back(match->GetUpdateStamp());
  MoveBy(sheets[0], 5);
  // A move of sheet 0 moves sheet 1, which would move sheet 0 in turn. Each match may run once at
  // most, so the circle ends, and the sheet that was edited keeps its height of 5.
  for (std::size_t i = 0; i < matches.size(); ++i)
    EXPECT_LE(matches[i]->GetUpdateStamp(), stamps[i] + 1);
  EXPECT_NEAR(PolesOf(sheets[0]).back().z, 5, 1e-3);
  EXPECT_NEAR(PolesOf(sheets[1]).front().z, 5, 1e-3);
}

TEST_F(MatchConstraint, ALostTargetIsAnErrorThatMovesNothing) {
  const VEXISpecObject_var target = Sheet(-30, 0, 0), source = Sheet(0, 2, 20);
  const VEXISpecObject_var match = Match(source, 0, 2, target, 0, 3);
  const Poles before = PolesOf(source);
  VEXIGeometricalElement_var(target)->SetBody(nullptr); // the constraint follows at once
  EXPECT_EQ(VEXIUpdateError_var(match)->GetError(), 1);
  // Compared with the net from before any update: neither the match nor its failure may have
  // touched the sheet.
  EXPECT_EQ(PolesOf(source), before);
}

TEST_F(MatchConstraint, WhatCannotBeMatchedIsToldAsItIs) {
  const VEXISpecObject_var sheet = Sheet(0, 0, 0), other = Sheet(40, 0, 0),
                           curve = Curve({{0, 50, 0}, {10, 55, 0}, {20, 50, 0}}),
                           middle = Plane({{0, 0, 0}, VEXMathDirection(0, 1, 0)});
  const auto border = Element(other, 1, {40, 15, 0}), corner = Element(other, 0, {40, 0, 0}),
             end = Element(curve, 0, {20, 50, 0});
  const struct {
    VEXISpecObject_var source, target;
    const char* reason;
  } cases[] = {
      {end, border, "can only follow a vertex"},
      {end, Element(middle, 2, {}), "can only follow a vertex"},
      {Element(sheet, 1, {30, 15, 0}), corner, "can only follow an edge or a plane"},
      {Element(curve, 1, {10, 52, 0}), corner, "Only an end of a NURBS curve"},
  };
  for (const auto& [source, target, reason] : cases) {
    std::string told;
    // The error goes to the second function instead of leaving Run. If there is none, the text
    // stays empty, and the search for the reason fails the test.
    VEXXHContext::Run([&] { constraints->CreateMatch(source, target, 1)->Update(); },
                      [&](const VEXError& error) { told = error.GetText().ConvertToChar(); });
    EXPECT_NE(told.find(reason), std::string::npos) << told;
  }
}

TEST_F(MatchConstraint, ADeletedSheetIsMissedByNobody) {
  const VEXISpecObject_var target = Sheet(-30, 0, 0), source = Sheet(0, 2, 20);
  const VEXISpecObject_var match = Match(source, 0, 2, target, 0, 3);
  Update();
  LifeCycleObject_var(source)->remove();
  Update();
  // Unlike a lost target, a lost source is no error: there is nothing left that would have to
  // follow.
  EXPECT_EQ(VEXIUpdateError_var(match)->GetError(), 0);
}

TEST_F(MatchConstraint, SheetsSideBySideKeepTheirPartsOfALongBorder) {
  const auto narrow = [this](double y) { // half as wide as the borders, and beside them
    VEXMathGridOfPoints poles(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        poles.SetPoint(i, j, {0.5 + 10 * i, y + 5 * j, 0});
    return Sheet(VEXKnotVector(3), VEXKnotVector(3), poles);
  };
  const VEXISpecObject_var line = Curve({{0, 0, 0}, {0, 10, 0}, {0, 20, 0}, {0, 30, 0}}),
                           shorter = Curve({{0, 0, 0}, {0, 5, 0}, {0, 10, 3}, {0, 15, 0}}), sheet = Sheet({-30, 0, 0});
  const auto onLine = [&](double ratio) {
    const VEXNurbsCurve_var curve(line);
    return curve->EvalPoint(curve->CreateParam(ratio));
  };
  const auto onSheet = [&](double ratio) {
    return SurfaceOf(sheet)->EvalPoint(SurfaceOf(sheet)->CreateParam(1, ratio));
  };
  const struct {
    const char* name;
    VEXISpecObject_var border;
    int continuity;
    std::function<VEXMathPoint(double)> at;
    std::function<void()> change;
  } cases[] = {
      {"line", line, 1, onLine, [&] { InAStep([&] { datums->UpdateDatum(line, shorter); }); }},
      {"sheet", sheet, 3, onSheet,
       [&] {
         Drag(sheet, 4, 4, {0, -9, 5});
       }},
  };
  for (const auto& [name, border, continuity, at, change] : cases) {
    SCOPED_TRACE(name);
    const VEXISpecObject_var sheets[] = {narrow(0), narrow(15)};
    for (const int i : {0, 1})
      constraints->CreateMatch(Element(sheets[i], 1, {0.5, 7.5 + 15 * i, 0}), Element(border, 1, {0, 15, 0}),
                               continuity);
    Update();
    // A structured binding can't be captured by reference in a lambda before C++20, so the
    // function gets a name of its own here.
    const auto expectParts = [&, &at = at](const char* when) {
      for (const int i : {0, 1})
        for (const double ratio : {0.0, 0.5, 1.0}) {
          const VEXNurbsSurface* surface = SurfaceOf(sheets[i]);
          const VEXMathPoint point = surface->EvalPoint(surface->CreateParam(0, ratio));
          // Sheet 0 covers the first half of the border and sheet 1 the second: i = 1 with the
          // ratio 0.5 belongs at 0.75. The parts must also fit together at 0.5, where one sheet
          // ends and the other begins.
          EXPECT_LE(point.DistanceTo(at((i + ratio) / 2)), 1e-3) << when << ", " << i << " at " << ratio;
        }
    };
    expectParts("matched");
    change();
    expectParts("changed");
    Undo();
    expectParts("undone");
    Redo();
    expectParts("redone");
  }
}

TEST_F(MatchConstraint, CornersMeetThoughASheetIsDrawnALittleAsideOfItsNeighbour) {
  for (const double aside : {0.0, 2.0, -2.0}) {
    const VEXISpecObject_var target = Sheet({0, 0, 0}), source = Sheet({30.5, aside, 0});
    // The sheet starts up to 2 aside and 0.5 away. The ends of its border have to go to the
    // corners of the neighbour, and not to the nearest places on its edge, which would leave a gap
    // at one end.
    constraints->CreateMatch(Element(source, 1, {30.5, 15 + aside, 0}), Element(target, 1, {30, 15, 0}), 3)->Update();
    ExpectJoined(target, source, true, 0.1);
  }
}

/// 3 × 3 sheets of 100 × 100, whose corners are up to 5 off.
TEST_F(MatchConstraint, ASkinOfSheetsThatAreDrawnRoughlyCloses) {
  std::minstd_rand random(1);
  // Between −5 and 5, with numbers that the standard fixes for this generator and seed.
  const auto off = [&random] { return 10.0 * random() / std::minstd_rand::max() - 5; };
  for (int skin = 0; skin < 5; ++skin) {
    VEXISpecObject_var sheets[3][3];
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j) {
        const VEXMathPoint corner(100 * i + off(), 100 * j + off(), off());
        const VEXMathVector along(100 + off(), off(), off()), across(off(), 100 + off(), off());
        VEXMathGridOfPoints poles(4, 4);
        for (int k = 0; k < 4; ++k)
          for (int l = 0; l < 4; ++l)
            poles(k, l) = corner + along * (k / 3.0) + across * (l / 3.0);
        sheets[i][j] = Sheet(VEXKnotVector(3), VEXKnotVector(3), poles);
        const auto match = [&](const VEXISpecObject_var& target, const VEXMathPoint& at) {
          // Matched and updated as soon as it is drawn, so a sheet meets neighbours that have
          // already been closed up. An inner one has to agree with the sheet on its left and the
          // one below it at their common corner.
          constraints->CreateMatch(Element(sheets[i][j], 1, at), Element(target, 1, at), 1)->Update();
        };
        if (i > 0)
          match(sheets[i - 1][j], {100.0 * i, 100.0 * j + 50, 0});
        if (j > 0)
          match(sheets[i][j - 1], {100.0 * i + 50, 100.0 * j, 0});
      }
    for (int i = 0; i < 3; ++i)
      for (int j = 1; j < 3; ++j) {
        // The loops serve both directions: with j as the higher neighbour, once upwards and once
        // to the right with i and j exchanged. That makes 6 + 6 = 12 joints.
        ExpectJoined(sheets[i][j - 1], sheets[i][j], false, 90);
        ExpectJoined(sheets[j - 1][i], sheets[j][i], true, 90);
      }
  }
}

TEST_F(MatchConstraint, ASheetKeepsToItsPartOfALineThatIsDrawnAnewTheOtherWayRound) {
  const auto draw = [this](double x, bool isReversed) {
    Poles poles{{x, 0, 0}, {x, 20, 0}, {x, 40, 0}, {x, 60, 0}};
    if (isReversed)
      std::reverse(poles.begin(), poles.end());
    return Curve(poles);
  };
  const VEXISpecObject_var lines[] = {draw(0, false), draw(30, false)}, sheet = Sheet({0, 0, 0});
  for (const int i : {0, 1})
    constraints->CreateMatch(Element(sheet, 1, {30.0 * i, 15, 0}), Element(lines[i], 1, {}), 1)->Update();
  // The sheet covers y from 0 to 30 of lines that run to 60, which is their first half. Once the
  // lines run the other way, the same places lie in the second half, so the match may not cling to
  // its old ratios.
  const Poles before = PolesOf(sheet);
  InAStep([&] {
    VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(0); // both are drawn before the sheet follows
    for (const int i : {0, 1})
      datums->UpdateDatum(lines[i], draw(30 * i, true));
    VEXMMUpdateSettings::GetUpdateSettings()->SetAutomaticUpdate(1);
    Update();
  });
  ExpectSame(sheet, before);
}

TEST_F(SheetInAVault, KeepsItsMatchesWhenTheSkinIsMirrored) {
  VEXMathGridOfPoints poles(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      poles.SetPoint(i, j, {40 * i / 3.0, 40 * j / 3.0, 0});
  const VEXISpecObject_var sheet = Sheet(VEXKnotVector(3), VEXKnotVector(3), poles);
  MatchSides(sheet, {0, 2}, 3);
  const VEXISpecObject_var skin[] = {sheet, neighbours[0], neighbours[2]};
  InAStep([&] {
    for (const VEXISpecObject_var& one : skin) {
      Net net(SurfaceOf(one));
      for (int i = 0; i < net.poles.GetNbRows(); ++i)
        for (int j = 0; j < net.poles.GetNbColumns(); ++j)
          net.poles(i, j).y = 100 - net.poles(i, j).y;
      SurfaceOf(one)->Set(net.u, net.v, 0, net.poles, nullptr);
    }
    // Announced when all three nets are mirrored, for the same reason as in Reshape: no sheet
    // should follow one that is on the other side while it is not.
    for (const VEXISpecObject_var& one : skin)
      VEXIGeometricalElement_var(one)->GeometryChanged();
  });
  ExpectAllJoined(sheet, {0, 2}, 0.1);
  // The joints fit after mirroring even if no match does anything. Only a later change of the
  // neighbour shows that the matches still find the right borders.
  Drag(neighbours[0], 5, 3, {0, 0, 2});
  ExpectAllJoined(sheet, {0, 2}, 0.1);
}

TEST_F(MatchConstraint, WhatHangsTogetherIsNotTornApart) {
  const auto join = [this](const VEXISpecObject_var& one, const VEXISpecObject_var& other) {
    VEXListPtrVEXBody bodies;
    for (const VEXISpecObject_var& part : {one, other})
      bodies.Append(VEXIGeometricalElement_var(part)->GetBody());
    const std::unique_ptr<VEXHybAssemble> assembly(VEXCreateTopAssemble(factory, &data, bodies));
    assembly->Run();
    return datums->CreateDatum("Joined", assembly->GetResult());
  };
  const VEXISpecObject_var sheets = join(Sheet({0, 0, 0}), Sheet({30, 0, 0})),
                           wire = join(Curve({{0, 0, 0}, {10, 5, 0}, {30, 0, 0}}), Curve({{30, 0, 0}, {60, 0, 0}}));
  const auto wide = [this](double x, double z) {
    VEXMathGridOfPoints poles(12, 12);
    for (int i = 0; i < 12; ++i)
      for (int j = 0; j < 12; ++j)
        poles.SetPoint(i, j, {x + 200 * i / 11.0, 200 * j / 11.0, z});
    return Sheet(VEXKnotVector(3, 0, 9), VEXKnotVector(3, 0, 9), poles);
  };
  const auto withClosedOpening = [&](double x) {
    const TopoDS_Shape round = BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(x, 100, -5), gp::DZ()), 8, 10).Shape();
    const TopoDS_Shape whole = VEXShape(VEXFeatureOf(wide(0, 0))->GetBody());
    const auto make = [&](const TopoDS_Shape& shape) { return datums->CreateDatum("Part", VEXBodyOf(factory, shape)); };
    // The round is cut out of one copy and cut from another as a disc, and both are joined again.
    // The result looks like the whole sheet but has an inner border, the closed opening. Copies
    // keep the parts from sharing cells with the original.
    return join(make(BRepAlgoAPI_Cut(BRepBuilderAPI_Copy(whole).Shape(), round).Shape()),
                make(BRepAlgoAPI_Common(BRepBuilderAPI_Copy(whole).Shape(), round).Shape()));
  };
  // The last member tells whether the match may move the source. It may not where the border that
  // moves belongs to another face or edge too, or where the rows it moves reach into the closed
  // opening: the one at 20 with a radius of 8 begins 12 from the border.
  const struct {
    const char* name;
    VEXISpecObject_var source;
    VEXMathPoint at;
    VEXISpecObject_var target;
    bool isFree;
  } cases[] = {
      {"across from the joint", sheets, {0, 15, 0}, Sheet({-30, 0, 3}), true},
      {"beside the joint", sheets, {15, 30, 0}, Sheet({0, 30, 3}), false},
      {"far from a closed opening", withClosedOpening(140), {0, 100, 0}, wide(-200, 3), true},
      {"beside a closed opening", withClosedOpening(20), {0, 100, 0}, wide(-200, 3), false},
      {"end of a wire", wire, {60, 0, 0}, Curve({{60, 0, 3}, {90, 0, 3}}), true},
      {"inside a wire", wire, {30, 0, 0}, Curve({{30, 0, 3}, {30, 30, 3}}), false},
  };
  for (const auto& [name, source, at, target, isFree] : cases) {
    const int dimension = source == wire ? 0 : 1;
    const VEXISpecObject_var match = constraints->CreateMatch(
        Element(source, dimension, at), Element(target, dimension, at + VEXMathVector(0, 0, 3)), 1);
    // Run tells whether the function came through without an error. It has to for the free cases
    // and may not for the others.
    EXPECT_EQ(VEXXHContext::Run([&match = match] { match->Update(); }), isFree) << name;
  }
}

TEST_F(MatchConstraint, InactiveOnesArePassedOver) {
  const VEXISpecObject_var target = Sheet(-30, 0, 0), source = Sheet(0, 2, 20);
  const VEXISpecObject_var match = Match(source, 0, 2, target, 0, 3);
  const VEXISpecObject_var node = VEXISpecObject_var::Take(match->GetFather());
  ASSERT_TRUE(VEXIKyCstRootNode_var(node));
  const Poles before = PolesOf(source);
  const VEXIKyLocalMechProperties_var local(match);
  local->SetInactive(1);
  Update();
  local->SetInactive(0);
  // The match itself is active again, but the node above it is not, and that has to keep it from
  // running as well. After this the match is made inactive in the second way, through its
  // mechanical properties.
  VEXIMechanicalProperties_var(node)->Inactivate();
  Update();
  VEXIMechanicalProperties_var(node)->Activate();
  VEXIMechanicalProperties_var(match)->Inactivate();
  Update();
  EXPECT_EQ(PolesOf(source), before);
  VEXIMechanicalProperties_var(match)->Activate();
  VEXBaseUnknown_var bloc;
  VEXIKyCstMatch_var(match)->GetBloc(bloc);
  // Applied through the network without an update of the part. Now that nothing is inactive, the
  // sheet has to move, which also shows that the comparison above was no accident.
  VEXIKyFreeFormBloc_var(bloc)->ApplyConstraint(VEXICst_var(match));
  EXPECT_NE(PolesOf(source), before);
}

TEST_F(MatchConstraint, ConstraintsThatShareAFeatureAreOneNetwork) {
  VEXIKyRootBloc_var root;
  VEXIKyRootBlocOnPart_var(document->GetPart())->GetRootBloc(root);
  const auto sizes = [&] {
    VEXListValVEXBaseUnknown_var blocs;
    root->GetBlocs(blocs);
    std::vector<int> found;
    for (const VEXBaseUnknown_var& bloc : blocs) {
      VEXListValVEXBaseUnknown_var members;
      VEXIBloc_var(bloc)->GetConstraints(members);
      found.push_back(members.Size());
    }
    return found;
  };
  const VEXISpecObject_var a = Sheet(0, 0, 0), b = Sheet(30, 0, 0), c = Sheet(60, 0, 0), d = Sheet(90, 0, 0);
  const VEXISpecObject_var first = Match(b, 30, 0, a, 30, 1), last = Match(d, 90, 0, c, 90, 1);
  EXPECT_EQ(sizes(), (std::vector{1, 1}));
  const VEXISpecObject_var link = Match(c, 60, 0, b, 60, 1);
  // The link shares sheet b with the first match and sheet c with the last, so the two networks
  // become one with three members.
  EXPECT_EQ(sizes(), (std::vector{3}));
  EXPECT_EQ(VEXIKyCst_var(first)->GetBloc(), VEXIKyCst_var(last)->GetBloc());
  LifeCycleObject_var(link)->remove();
  // The network is not split when the link goes: the two matches stay together, although they no
  // longer share a sheet.
  EXPECT_EQ(sizes(), (std::vector{2}));
  const VEXIKyFreeFormBloc_var bloc(VEXIKyCst_var(first)->GetBloc());
  // Taken out of its network, the constraint goes on existing but answers that it belongs to none.
  bloc->RemoveConstraint(VEXICst_var(first), 1);
  EXPECT_FALSE(VEXIKyCst_var(first)->GetBloc());
  EXPECT_EQ(sizes(), (std::vector{1}));
  EXPECT_TRUE(constraints->CreateBloc(20, {}, {}, {})); // of a constraint that tells no elements
}

TEST_F(MatchConstraint, ASheetTakesFewControlPointsBetweenNeighboursThatBendApart) {
  const VEXISpecObject_var sheet = Sheet({0, 0, 0}), bent = Sheet({-30, 0, 0}), flat = Sheet({0, -30, 0});
  Match(sheet, 0, 0, bent, 0, 7);
  constraints->CreateMatch(Element(sheet, 1, {15, 0, 0}), Element(flat, 1, {15, 0, 0}), 7);
  Update();
  Poles before = PointsOn(sheet);
  for (int step = 0; step < 60; ++step) {
    // Row 2 changes the curvature at the joint and nothing else there. It rises by 60 · 0.1 = 6 in
    // all, while the neighbour below stays flat, so the two want different bends at the corner
    // that they share.
    for (int j = 1; j <= 4; ++j)
      Drag(bent, 2, j, {0, 0, 0.1});
    const Poles now = PointsOn(sheet);
    EXPECT_LE(FarthestMove(before, now), 0.2) << step;
    before = now;
  }
  EXPECT_LE(PolesOf(sheet).size(), 100U);
  ExpectJoined(bent, sheet, true, 0.1);
}

/// Those that follow have moved a little by the time that their own shapes are replaced.
TEST_F(MatchConstraint, AnOpeningOverTheEndOfAJointLeavesItMatched) {
  const auto dome = [this](double x, double y) {
    VEXMathGridOfPoints poles(5, 5);
    for (int i = 0; i < 5; ++i)
      for (int j = 0; j < 5; ++j) {
        const double u = x + 7.5 * i, v = y + 7.5 * j;
        poles.SetPoint(i, j, {u, v, -(u * u + v * v) / 100});
      }
    return Sheet(VEXKnotVector(3, 0, 2), VEXKnotVector(3, 0, 2), poles);
  };
  const VEXISpecObject_var first = dome(-30, -30), second = dome(-30, 0), third = dome(0, 0);
  const auto match = [this](const VEXISpecObject_var& source, const VEXISpecObject_var& target,
                            const VEXMathPoint& at) {
    const VEXISpecObject_var made = constraints->CreateMatch(Element(source, 1, at), Element(target, 1, at), 7);
    made->Update();
    return VEXIUpdateError_var(made);
  };
  const VEXIUpdateError_var matches[] = {match(second, first, {-15, 0, 0}), match(third, second, {0, 15, 0})};

  // The box reaches from x = −5.5 to 6.5 and from y = −15 to 15. It takes away one end of each
  // joint: the part from y = 0 to 15 where the second and the third sheet meet, and that from x =
  // −5.5 to 0 between the first and the second.
  const TopoDS_Shape opening = BRepPrimAPI_MakeBox(gp_Pnt(-5.5, -15, -99), gp_Pnt(6.5, 15, 99)).Shape();
  std::vector<std::pair<VEXISpecObject_var, VEXBody*>> opened;
  for (const VEXISpecObject_var& sheet : {first, second, third}) {
    // All three openings are cut before any of them is put in place, so each is made from the
    // shapes as they were matched.
    const TopoDS_Shape copy = BRepBuilderAPI_Copy(VEXShape(VEXFeatureOf(sheet)->GetBody())).Shape();
    opened.emplace_back(sheet, VEXBodyOf(factory, BRepAlgoAPI_Cut(copy, opening).Shape()));
  }
  for (const auto& [sheet, body] : opened) {
    unsigned char changed = 0;
    datums->UpdateDatum(sheet, body, 0, 0, changed);
  }
  for (const VEXIUpdateError_var& one : matches)
    EXPECT_EQ(one->GetError(), 0);
}

TEST_F(MatchConstraint, SheetsThatFollowEachOtherAndAreWrittenInOneStepGoBackTogether) {
  const VEXISpecObject_var left = Sheet({-30, 0, 0}), right = Sheet({0, 0, 0});
  InAStep([&] {
    Match(left, 0, 0, right, 0, 1);
    Match(right, 0, 0, left, 0, 1);
    Update();
  });
  const Poles before[] = {PolesOf(left), PolesOf(right)};
  const auto move = [](const VEXMathPoint& at) { return at + VEXMathVector(3, 2, 4); };
  for (const bool areBothMoved : {true, false}) {
    const Net toLeft = Changed(left, move), toRight = Changed(right, move);
    InAStep([&] {
      Write(left, toLeft);
      // The move of the left sheet has already pulled the right one along. Its own net is recorded
      // in this followed state, later than that of the left one. So undo has to take back the
      // records in reverse order and also what the matches did, or one of the two would stay
      // displaced.
      Write(right, areBothMoved ? toRight : Net(SurfaceOf(right))); // which has followed already
    });
    Undo();
    ExpectSame(left, before[0]);
    ExpectSame(right, before[1]);
  }
}
