#include "VEXTopologicalFill.h"

#include <BRepOffsetAPI_MakeFilling.hxx>
#include <BRep_Builder.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include <optional>

#include "VEXEdgeShapes.h"
#include "VEXFillSurfaces.h"
#include "VEXHybAssemble.h"
#include "VEXKernelBridge.h"
#include "VEXSearch.h"
#include "VEXTemporary.h"
#include "VEXTopMeasures.h"
#include "VEXWholeSkin.h"
#include "VEXXHContext.h"

namespace {

struct Constraint {
  TopoDS_Edge edge;
  TopoDS_Face support; // null: only met
};

/// The curve of an edge on the surface that it is to touch, or null.
VEXPCurve* FindCurveOnSupport(const VEXEdge* edge, const VEXBody* support) {
  if (auto* own = dynamic_cast<VEXPCurve*>(edge->GetCurve()->GetReferenceCurve()))
    return own;
  VEXListPtrVEXCell faces;
  if (support)
    support->GetAllCells(faces, 2);
  for (const VEXCell* face : faces)
    if (VEXPCurve* on = edge->GetCurve()->GetCurveOn(static_cast<const VEXFace*>(face)->GetSurface()))
      return on;
  return nullptr;
}

struct Filling {
  TopoDS_Shape face;
  double deviation;
};

Filling Fill(BRepOffsetAPI_MakeFilling& filling, const std::vector<Constraint>& constraints, const VEXVertex* through) {
  for (const auto& [edge, support] : constraints)
    support.IsNull() ? filling.Add(edge, GeomAbs_C0) : filling.Add(edge, support, GeomAbs_G1);
  if (through)
    filling.Add(VEXToKernel(through->GetMathPoint()));
  filling.Build();
  if (!filling.IsDone())
    throw VEXError("No surface fills this contour");
  return {filling.Shape(), filling.G0Error()};
}

} // namespace

VEXTopologicalFill::VEXTopologicalFill(VEXGeoFactory* factory, VEXTopData* data, int n, VEXBody** wires,
                                       VEXBody** supports)
    : VEXTopOperator(factory, data) {
  for (int i = 0; i < n; ++i)
    if (wires[i])
      _borders.push_back({wires[i], supports ? supports[i] : nullptr});
}

void VEXTopologicalFill::SetContinuity(int border, int continuity) {
  if (border < 1 || border > static_cast<int>(_borders.size()))
    throw VEXError("There is no such border");
  _borders[static_cast<std::size_t>(border - 1)].isTangent = continuity > 0;
}

bool VEXTopologicalFill::IsOnlyMet(int border) const {
  return _borders.at(static_cast<std::size_t>(border - 1)).isOnlyMet;
}

int VEXTopologicalFill::Run() {
  _made = {};
  for (Border& border : _borders)
    border.isOnlyMet = false;
  SetResult(nullptr);
  VEXGuard([&] {
    VEXBody* filled = FillEvenly();
    SetResult(filled ? filled : FillAnyhow());
  });
  VEXNoteSpannedBorders(_made, _borders, Result());
  return 0;
}

namespace {

/// One skin of neighbouring patches; null without any.
VEXBody* Assemble(VEXGeoFactory* factory, const std::vector<Handle(Geom_BSplineSurface)>& patches) {
  if (patches.empty())
    return nullptr;
  std::vector<VEXTemporary<VEXBody>> parts;
  VEXListPtrVEXBody all;
  for (const Handle(Geom_BSplineSurface) & patch : patches)
    all.Append(parts.emplace_back(VEXMakeWholeSkin(factory, patch)));
  VEXHybAssemble assembly(factory, nullptr, all);
  assembly.Run();
  return assembly.GetResult();
}

/// Else nothing tells a tangent there, and it is only met.
bool LiesOnSurface(const VEXBody* wire) {
  VEXListPtrVEXCell edges;
  wire->GetAllCells(edges, 1);
  return std::all_of(edges.begin(), edges.end(), [](VEXCell* edge) {
    return dynamic_cast<VEXPCurve*>(static_cast<VEXEdge*>(edge)->GetCurve()->GetReferenceCurve()) != nullptr;
  });
}

/// Sides that go on from each other as one, with at least this cosine between them.
VEXFillSides JoinSmoothSides(VEXFillSides sides, double least) {
  const auto isSmooth = [least](const VEXFillSide& side, const VEXFillSide& next) {
    const VEXMathVector end = side.way.GetDerivative(1), start = next.way.GetDerivative(0);
    return side.isTangent == next.isTangent && side.way.GetPoint(1).DistanceTo(next.way.GetPoint(0)) < 1e-4 &&
           end * start > least * end.Norm() * start.Norm();
  };
  for (std::size_t i = 0; i < sides.size() && isSmooth(sides.back(), sides.front()); ++i) // begin at a corner
    std::rotate(sides.begin(), sides.begin() + 1, sides.end());
  VEXFillSides joined;
  for (const VEXFillSide& side : sides)
    if (!joined.empty() && isSmooth(joined.back(), side)) {
      joined.back().way.Append(side.way);
      joined.back().end = side.end;
    } else {
      joined.push_back(side);
    }
  return joined;
}

/// People take the control points of a fill in hand, and polynomials keep the parameters of the sides, but no lengths.
/// Sides across from each other that run too differently in them follow lengths, by and by, so that a dragged one meets
/// no threshold.
VEXFillSides RunInOwnParameters(const VEXFillSides& four) {
  constexpr double alike = 0.05, apart = 0.1; // of a side
  VEXFillSides sides = four;
  for (VEXFillSide& side : sides)
    side.way.RoundLengths(0);
  for (const std::size_t i : {0, 1}) {
    VEXFillSide &one = sides[i], &other = sides[i + 2];
    const auto gone = VEXMeasureGone([&](double t) { return one.GetPoint(t); }),
               goneThere = VEXMeasureGone([&](double t) { return other.GetPoint(1 - t); }); // it runs backwards
    double most = 0;
    for (std::size_t k = 0; k <= 100; ++k)
      most = std::max(most, std::abs(gone[k] - goneThere[k]));
    const double share = std::clamp((most - alike) / (apart - alike), 0.0, 1.0);
    if (!one.way.RoundLengths(share) || !other.way.RoundLengths(share))
      return four;
  }
  return sides;
}

/// The wires one after the other, each in the sense in which it is passed.
std::vector<VEXBorderWay> Chain(std::vector<const VEXDomain*> wires) {
  std::vector<VEXBorderWay> chain;
  for (const VEXDomain* wire : wires)
    chain.emplace_back(wire, true);
  const auto turn = [&](std::size_t i) { chain[i] = VEXBorderWay(wires[i], true, true); };
  const auto reach = [](const VEXMathPoint& from, const VEXBorderWay& way) {
    return std::min(from.DistanceTo(way.GetPoint(0)), from.DistanceTo(way.GetPoint(1)));
  };
  if (chain.size() > 1 && reach(chain[0].GetPoint(0), chain[1]) < reach(chain[0].GetPoint(1), chain[1]))
    turn(0);
  for (std::size_t i = 1; i < chain.size(); ++i)
    if (const VEXMathPoint from = chain[i - 1].GetPoint(1);
        from.DistanceTo(chain[i].GetPoint(1)) < from.DistanceTo(chain[i].GetPoint(0)))
      turn(i);
  return chain;
}

/// What one way to fill a contour gives: nothing where it can't, or shouldn't.
struct ContourSkin {
  VEXTemporary<VEXBody> body;
  VEXFillSides sides;                // as it keeps to them: some may be only met
  std::optional<double> weight = {}; // of its area against that of patches; none where there is no doubt

  explicit operator bool() const { return body; }
  double GetArea() const { return VEXMassProperties3D(body).GetArea(); }
};

/// A contour, and the ways to fill it, the best first. A lid that leans against what it touches, or hangs far out of a
/// contour that touches nothing, has to cost less than patches.
class Contour {
public:
  Contour(VEXGeoFactory* factory, const VEXFillSides& sides, const VEXMathPoint* through)
      : _factory(factory), _sides(sides), _joined(JoinSmoothSides(sides, 0.97)), _through(through) {}

  ContourSkin Fill() {
    if (ContourSkin skin = TakeFirst({&Contour::SpanFourSides}))
      return skin;
    _plane = VEXFindContourPlane(_sides); // an error here ends it all
    ContourSkin lid = TakeFirst({&Contour::CoverPlane, &Contour::CoverBend, &Contour::CoverLoosely});
    if (lid && !lid.weight)
      return lid;
    const double cost = lid ? *lid.weight * lid.GetArea() : 0;
    if (lid && cost <= GetLeastArea())
      return lid;
    ContourSkin patches = TakeFirst({&Contour::SpanRing, &Contour::SpanSmoothly, &Contour::SpanAnyhow});
    const bool isLidBetter = lid && (!patches || cost < patches.GetArea());
    return isLidBetter ? std::move(lid) : std::move(patches);
  }

private:
  using Way = ContourSkin (Contour::*)() const;
  ContourSkin TakeFirst(std::initializer_list<Way> ways) const {
    for (const Way way : ways) {
      ContourSkin skin;
      VEXXHContext::Run([&] { skin = (this->*way)(); });
      if (skin)
        return skin;
    }
    return {};
  }

  ContourSkin SpanFourSides() const {
    constexpr double smooth = 0.9999; // a side may come in several edges
    for (const VEXFillSides& four : {_sides, JoinSmoothSides(_sides, smooth)})
      if (four.size() == 4)
        if (ContourSkin skin = Wrap(MakePatch(RunInOwnParameters(four), false)))
          return skin;
    return {};
  }

  ContourSkin CoverPlane() const { return Cover(VEXFillOverPlane(_plane, _sides, _through, GetTolerance()), _sides); }
  ContourSkin CoverBend() const { return Cover(VEXFillOverBend(_plane, _sides, _through, GetTolerance()), _sides); }

  /// Patches would leave a bent contour. Four sides have their own, however bent.
  ContourSkin CoverLoosely() const {
    if (_joined.size() == 4 || VEXIsSeenFromMiddle(_joined))
      return {};
    VEXFillSides met = _sides;
    for (VEXFillSide& side : met)
      side.isTangent = false;
    for (const VEXFillSides& looser : {VEXMeetWhereNoLidFollows(_plane, _sides), met}) {
      const VEXLid lid = VEXFillOverPlane(_plane, looser, _through, GetTolerance());
      if (ContourSkin skin = lid.lean > VEXLid::sureLean ? ContourSkin() : Cover(lid, looser))
        return skin;
    }
    return {};
  }

  /// One patch may fold on a contour without corners.
  ContourSkin SpanRing() const {
    const bool isRing = _joined.size() < 3 && JoinSmoothSides(_joined, -0.1).size() == 1;
    return isRing && _sides.size() > 2 && VEXIsSeenFromMiddle(_joined) ? SpanRoundMiddle(_sides, true) : ContourSkin();
  }

  ContourSkin SpanSmoothly() const { return SpanJoined(false); }
  ContourSkin SpanAnyhow() const { return SpanJoined(true); }
  ContourSkin SpanJoined(bool mayLackNormals) const {
    ContourSkin skin = Wrap(MakePatch(_joined, mayLackNormals));
    return skin ? std::move(skin) : SpanRoundMiddle(_joined, mayLackNormals);
  }

  Handle(Geom_BSplineSurface) MakePatch(const VEXFillSides& sides, bool mayLackNormals) const {
    return VEXFillWithPatch(sides, _through, GetTolerance(), mayLackNormals);
  }
  ContourSkin Wrap(const Handle(Geom_BSplineSurface) & patch) const {
    return {VEXTemporary<VEXBody>(patch.IsNull() ? nullptr : VEXMakeWholeSkin(_factory, patch)), _sides};
  }
  ContourSkin SpanRoundMiddle(const VEXFillSides& sides, bool mayLackNormals) const {
    const auto patches = VEXFillRoundMiddle(sides, _through, GetTolerance(), mayLackNormals);
    return {VEXTemporary<VEXBody>(Assemble(_factory, patches)), _sides};
  }
  /// An outline that crosses itself on the lid bounds nothing there.
  ContourSkin Cover(const VEXLid& lid, const VEXFillSides& sides) const {
    VEXBody* body = nullptr;
    if (!lid.surface.IsNull())
      VEXXHContext::Run([&] { body = VEXMakeSkinWithin(_factory, lid.surface, lid.sides); });
    return {VEXTemporary<VEXBody>(body), sides, Weigh(lid)};
  }
  /// Folds, waves and bulges take area. Leaning may save as much as a dome that rises so has more than its floor. What
  /// touches nothing may take a tenth more than patches: those lie flat in a mild vault.
  std::optional<double> Weigh(const VEXLid& lid) const {
    if (lid.lean > VEXLid::sureLean)
      return 1 + lid.lean * lid.lean;
    if (lid.isBowl && VEXIsSeenFromMiddle(_joined))
      return 1 / 1.1;
    return {};
  }
  /// What the contour encloses, seen along the normal of its plane: no skin has less.
  double GetLeastArea() const {
    const VEXMathPoint middle = VEXFromKernel(_plane.Location());
    VEXMathVector area(0, 0, 0);
    for (const VEXFillSide& side : _sides)
      for (int i = 0; i < 20; ++i)
        area = area + ((side.GetPoint(i / 20.0) - middle) ^ (side.GetPoint((i + 1) / 20.0) - middle)) / 2;
    return VEXToKernel(area) * _plane.Direction();
  }
  double GetTolerance() const { return _factory->GetResolution(); }

  VEXGeoFactory* _factory;
  VEXFillSides _sides, _joined; // by length; those that go on from each other as one
  const VEXMathPoint* _through;
  gp_Ax2 _plane;
};

} // namespace

/// In a row; none when they don't close a contour.
VEXFillSides VEXTopologicalFill::TakeSides() const {
  std::vector<const VEXDomain*> wires;
  for (const Border& border : _borders) {
    if (border.wire->GetNumberOfDomains() != 1 || border.wire->GetDomain(1)->GetDimension() != 1)
      return {};
    wires.push_back(border.wire->GetDomain(1));
  }
  VEXFillSides sides;
  VEXMathVector middle(0, 0, 0);
  for (VEXBorderWay& way : Chain(wires)) {
    way.RoundLengths();
    const Border& border = _borders[sides.size()];
    sides.push_back({way, border.isTangent && (border.support || LiesOnSurface(border.wire)), {}, {}});
    middle = middle + (way.GetPoint(0.5) - VEXMathPoint()) / static_cast<double>(wires.size());
  }
  for (std::size_t i = 0; i < sides.size(); ++i) {
    VEXFillSide &side = sides[i], &next = sides[(i + 1) % sides.size()];
    const VEXMathPoint end = side.way.GetPoint(1), start = next.way.GetPoint(0);
    if (end.DistanceTo(start) > 20 * GetFactory()->GetResolution()) // picked edges end near to where the next begins
      return {};
    side.end = next.start = end + (start - end) / 2;
    if (side.isTangent) {
      side.way.LeaveSupport(_borders[i].support);
      side.way.LeaveTowards([&](double) { return VEXMathPoint() + middle; });
    }
  }
  return sides;
}

/// Null when the contour is not closed, or of no shape that one of the ways can take.
VEXBody* VEXTopologicalFill::FillEvenly() {
  const VEXFillSides sides = TakeSides();
  if (sides.empty())
    return nullptr;
  const VEXMathPoint through = _through ? _through->GetMathPoint() : VEXMathPoint();
  ContourSkin skin = Contour(GetFactory(), sides, _through ? &through : nullptr).Fill();
  for (std::size_t i = 0; i < skin.sides.size(); ++i)
    _borders[i].isOnlyMet = sides[i].isTangent && !skin.sides[i].isTangent;
  return skin.body.Keep();
}

/// By the kernel: any contour, but less exactly, and in a longer time.
VEXBody* VEXTopologicalFill::FillAnyhow() const {
  VEXCorners corners(10 * GetFactory()->GetResolution()); // picked edges need not end quite where the next begins
  std::vector<Constraint> constraints;
  for (const Border& border : _borders) {
    VEXListPtrVEXCell edges;
    border.wire->GetAllCells(edges, 1);
    for (VEXCell* cell : edges) {
      const auto* edge = static_cast<VEXEdge*>(cell);
      VEXCrvParam start, end;
      edge->GetParams(start, end);
      VEXPCurve* on = border.isTangent ? FindCurveOnSupport(edge, border.support) : nullptr;
      VEXCrvParam limits[] = {std::min(start, end), std::max(start, end)};
      if (on)
        for (VEXCrvParam& limit : limits)
          edge->GetCurve()->GetParamOn(on, limit, limit);
      const auto [low, high] = std::minmax({limits[0].GetParam(), limits[1].GetParam()});
      Constraint constraint{
          VEXMakeEdgeShape(on ? static_cast<const VEXCurve*>(on) : edge->GetCurve(), low, high, corners), {}};
      if (on)
        BRep_Builder().MakeFace(constraint.support, VEXKernelSurface(on->GetSurface()), 1e-7);
      constraints.push_back(constraint);
    }
  }
  BRepOffsetAPI_MakeFilling usual;
  Filling made = Fill(usual, constraints, _through);
  if (made.deviation > GetFactory()->GetResolution()) {
    BRepOffsetAPI_MakeFilling finer(3, 15, 1, false, 1e-5, GetFactory()->GetResolution(), 0.01, 0.1, 8, 30);
    if (const Filling other = Fill(finer, constraints, _through); other.deviation < made.deviation)
      made = other;
  }
  return VEXBodyOf(GetFactory(), made.face);
}

void VEXTopologicalFill::GetPoint(VEXVertex* vertex) const {
  auto* point = vertex ? dynamic_cast<VEXCartesianPoint*>(vertex->GetPoint()) : nullptr;
  VEXListPtrVEXCell faces;
  if (Result())
    Result()->GetAllCells(faces, 2);
  if (!point || faces.Size() == 0)
    return;
  const VEXMathPoint foot = VEXSearch(static_cast<VEXFace*>(faces[1])->GetSurface()).Find(point->GetMathPoint()).point;
  point->SetCoord(foot.x, foot.y, foot.z);
}

VEXTopologicalFill* VEXCreateTopologicalFill(VEXGeoFactory* factory, VEXTopData* data, int n, VEXBody** wires,
                                             VEXBody** supports) {
  return new VEXTopologicalFill(factory, data, n, wires, supports);
}
