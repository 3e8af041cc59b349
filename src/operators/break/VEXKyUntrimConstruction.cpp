/*
 * Rebuilds a face or an edge without its trimming. Run collects the cells, refuses those on
 * several surfaces or curves, and goes on to UntrimEdge or UntrimFace. For faces, FindBox settles
 * the parameter box to fill; then the whole box is covered, or OpenLoops drops or replaces the
 * loops that the selected cells belong to. Outlines travel as Borders, and a place on the box as a
 * number from 0 to 4, which FindPlaceOn computes and AddWayAlong turns back into lines. _level
 * switches many branches; _isOnSeveral, _isIncomplete and _isGlobal record how the result came
 * about.
 */
#include "VEXKyUntrimConstruction.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <memory>

#include "VEXCloneManager.h"
#include "VEXKyTopologyServices.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"
#include "VEXTwistAnalysis.h"
#include "VEXXHContext.h"

namespace {

VEXCurve* GetRoot(const VEXCell* edge) {
  VEXCurve* curve = static_cast<const VEXEdge*>(edge)->GetCurve();
  // A curve that refers to itself ends the descent, which would otherwise go on for ever.
  while (dynamic_cast<VEXEdgeCurve*>(curve) && curve->GetReferenceCurve() != curve)
    curve = curve->GetReferenceCurve();
  return curve;
}

template <class Operator> VEXBody* RunOwn(Operator* made) {
  const std::unique_ptr<Operator> own(made);
  own->SetFreezeMode(0);
  own->Run();
  return own->GetResult();
}

} // namespace

bool VEXKyUntrimConstruction::LiesOnOne(const VEXListPtrVEXCell& faces, const VEXListPtrVEXCell& edges) const {
  // Faces take precedence: when there are some, the edges are not compared, as they are borders
  // with curves of their own. Surfaces are compared by identity, so two equal ones count as
  // different.
  if (faces.Size() > 0)
    return std::all_of(faces.begin(), faces.end(), [&](const VEXCell* face) {
      return static_cast<const VEXFace*>(face)->GetSurface() == static_cast<const VEXFace*>(faces[1])->GetSurface();
    });
  return std::all_of(edges.begin(), edges.end(),
                     [&](const VEXCell* edge) { return GetRoot(edge) == GetRoot(edges[1]); });
}

VEXBody* VEXKyUntrimConstruction::Run(const VEXBody* body, const VEXListPtrVEXCell& selected) {
  VEXListPtrVEXCell faces, edges;
  body->GetAllCells(faces, 2);
  body->GetAllCells(edges, 1);
  // The flag tells the two null results below apart. A body with neither faces nor edges passes
  // LiesOnOne and returns null with the flag off.
  _isOnSeveral = !LiesOnOne(faces, edges);
  if (_isOnSeveral || faces.Size() + edges.Size() == 0)
    return nullptr;
  return faces.Size() > 0 ? UntrimFace(body, faces, selected) : UntrimEdge(static_cast<VEXEdge*>(edges[1]));
}

VEXBody* VEXKyUntrimConstruction::UntrimEdge(VEXEdge* edge) {
  VEXCurve* curve = GetRoot(edge);
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  double low, high;
  limits.GetExtremities(low, high);
  const bool isSpline = dynamic_cast<VEXNurbsCurve*>(curve) || dynamic_cast<VEXPNurbs*>(curve);
  // A curve longer than the factory's infinity cannot be shown whole, so the edge's own extent is
  // used. At level 15 the same goes for whatever is not a spline.
  if (high - low > _factory->GetInfinite() || (_level == 15 && !isSpline)) {
    VEXCrvParam start, end;
    GetLimitsOfEdge(edge, curve, start, end);
    limits = VEXCrvLimits(std::min(start, end), std::max(start, end));
  }
  _isGlobal = true;
  short along = 1;
  return RunOwn(VEXCreateTopWire(_factory, _data, 1, &curve, &limits, &along));
}

// Faces

/// Whether a surface counts as endless, so that the face says how much of it is shown.
bool VEXKyUntrimConstruction::IsBoundedByFace(const VEXSurface* surface) const {
  const auto isOneOf = [surface](std::initializer_list<unsigned> codes) {
    return std::any_of(codes.begin(), codes.end(), [surface](unsigned code) { return surface->IsATypeOf(code) != 0; });
  };
  // Higher levels add types to the list. From level 15 on the test turns round: a surface counts
  // unless it is of the one type named last.
  return isOneOf({0x06050004, 0x060D0004, 0x060A0004, 0x06100004, 0x06090004}) ||
         (_level >= 6 && isOneOf({0x060E0004, 0x06080004, 0x06053005, 0x06051005})) ||
         (_level >= 10 && isOneOf({0x06120004})) || (_level >= 15 && !isOneOf({0x06070004}));
}

VEXKyUntrimConstruction::Box VEXKyUntrimConstruction::FindBox(const VEXBody* body, const VEXListPtrVEXCell& faces,
                                                              VEXFace* face) {
  const auto read = [](const VEXSurLimits& limits) {
    Box box;
    limits.GetExtremities(box.low[0], box.low[1], box.high[0], box.high[1]);
    return box;
  };
  VEXSurface* surface = face->GetSurface()->GetBasisSurface();
  VEXSurLimits limits, own;
  surface->GetLimits(limits);
  // At exactly level 15, the limits from before an extrapolation replace the current ones, so that
  // the added part is not uncovered.
  if (const auto* nurbs = dynamic_cast<VEXNurbsSurface*>(surface); nurbs && _level == 15)
    for (const int side : {0, 1, 2, 3})
      if (nurbs->IsExtrapolated(side))
        nurbs->GetInitialLimits(limits);
  const bool hasOwn = VEXXHContext::Run([&] { face->GetLimits(own); });
  // When the limits of the face cannot be computed, the whole surface stands in for them in the
  // choices below.
  const Box whole = read(limits), ofFace = hasOwn ? read(own) : whole;
  if (_level >= 5)
    VEXXHContext::Run([&] {
      _isIncomplete = VEXTwistAnalysis(_factory, _data->GetSoftwareConfiguration(), surface, limits).IsTwisted() != 0;
    });
  const double far = _factory->GetInfinite();
  // The whole extent of a twisted surface cannot be used, so the result stays within the face.
  if (_isIncomplete)
    return ofFace;
  if (!IsBoundedByFace(surface))
    return _level >= 8 && (body->IsExact() || whole.high[0] >= far || whole.high[1] >= far) ? ofFace : whole;
  if (_level < 11 || face->IsExact() || (_level >= 13 && faces.Size() == 1))
    return ofFace;
  Box box = whole;
  bool isEndless = false;
  for (const int i : {0, 1}) {
    // A direction is endless only if both bounds reach infinity. From minus to plus infinity it
    // takes its extent from the faces; from 0 to infinity it keeps the surface's bounds.
    if (std::abs(whole.low[i]) < far || std::abs(whole.high[i]) < far)
      continue;
    isEndless = true;
    box.low[i] = ofFace.low[i];
    box.high[i] = ofFace.high[i];
    // The box grows to hold all the faces: extents of 0 to 5 and 3 to 9 give 0 to 9. A face whose
    // limits fail is left out.
    for (const VEXCell* other : faces)
      VEXXHContext::Run([&] {
        VEXSurLimits there;
        static_cast<const VEXFace*>(other)->GetLimits(there);
        box.low[i] = std::min(box.low[i], read(there).low[i]);
        box.high[i] = std::max(box.high[i], read(there).high[i]);
      });
  }
  // With no endless direction the widened box is not used, and the face's own extent holds.
  return isEndless ? box : ofFace;
}

std::vector<VEXLoop*> VEXKyUntrimConstruction::FindSelectedLoops(const VEXFace* face,
                                                                 const VEXListPtrVEXCell& selected) const {
  std::vector<VEXLoop*> loops;
  // One selected cell is enough to open its loop. An empty list makes UntrimFace cover the whole
  // box.
  for (int i = 1; i <= face->GetNumberOfDomains(); ++i)
    if (std::any_of(selected.begin(), selected.end(),
                    [&](const VEXCell* cell) { return cell && cell->BelongsTo(face->GetDomain(i)); }))
      loops.push_back(face->GetDomain(i));
  if (_level < 12 && static_cast<int>(loops.size()) == face->GetNumberOfDomains())
    loops.clear(); // that is the whole face
  return loops;
}

VEXBody* VEXKyUntrimConstruction::UntrimFace(const VEXBody* body, const VEXListPtrVEXCell& faces,
                                             const VEXListPtrVEXCell& selected) {
  auto* face = static_cast<VEXFace*>(faces[1]);
  const Box box = FindBox(body, faces, face);
  // Loops are opened for a sole face only; with several faces on the surface the selection has no
  // effect.
  if (_level >= 2 && faces.Size() == 1)
    if (const std::vector<VEXLoop*> loops = FindSelectedLoops(face, selected); !loops.empty())
      return OpenLoops(face, loops, selected, box);
  VEXSurface* surface = face->GetSurface();
  if (_level < 2) { // on a surface of its own
    VEXCloneManager copies(_factory, 100, _data->GetSoftwareConfiguration());
    copies.Add(surface);
    copies.Run();
    surface = dynamic_cast<VEXSurface*>(copies.ReadImage(surface));
  }
  // The copy of the surface must live until CoverBox has built its skin, so its temporary is
  // declared before the call. From level 2 on the temporary is empty, and the face's surface is
  // left alone.
  const VEXTemporary<VEXSurface> own(_level < 2 ? surface : nullptr);
  return CoverBox(surface, box);
}

VEXBody* VEXKyUntrimConstruction::CoverBox(VEXSurface* surface, const Box& box) {
  _isGlobal = true;
  return RunOwn(VEXCreateTopSkin(
      _factory, _data, surface,
      VEXSurLimits(surface->CreateParam(box.low[0], box.low[1]), surface->CreateParam(box.high[0], box.high[1]))));
}

// Loops

VEXKyUntrimConstruction::Borders VEXKyUntrimConstruction::GetBorders(VEXFace* face, const VEXLoop* loop) const {
  Borders borders;
  for (int i = 1; i <= loop->GetNumberOfCells(); ++i) {
    const auto* edge = static_cast<const VEXEdge*>(loop->GetCell(i));
    const short side = loop->GetCellOrientation(i);
    VEXCrvParam start, end;
    VEXPCurve* curve = edge->GetPCurve(face, side, &start, &end);
    if (!curve)
      throw VEXError("An edge of this face has no curve on it");
    const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
    // The bounds are sorted, and the direction moves into the orientation. An edge from 5 to 2
    // with side 1 becomes low 2, high 5 and orientation -1; with side -1 it becomes orientation 1.
    borders.push_back({curve, low, high, static_cast<short>(start < end ? side : -side)});
  }
  return borders;
}

/// How far round the box a place on it lies, from 0 to 4, the corner of both low bounds being 0; -1 when it lies
/// elsewhere.
double VEXKyUntrimConstruction::FindPlaceOn(const VEXSurface* surface, const Box& box, const VEXSurParam& at) const {
  // Places are measured as ratios of the box, which must therefore have an extent in both
  // directions. Places outside are pulled to its border first.
  const double u = std::clamp((at.GetU() - box.low[0]) / (box.high[0] - box.low[0]), 0.0, 1.0),
               v = std::clamp((at.GetV() - box.low[1]) / (box.high[1] - box.low[1]), 0.0, 1.0);
  // The places run on round the box, so the upper and the last side count backwards. In a box of
  // 10 by 4, (10, 1) gives 1.25, (2.5, 4) gives 2.75 and (0, 1) gives 3.75.
  const struct { double u, v, place; } sides[] = {{u, 0, u}, {1, v, 1 + v}, {u, 1, 3 - u}, {0, v, 4 - v}};
  const VEXMathPoint point = surface->EvalPoint(at);
  double place = -1, least = std::numeric_limits<double>::infinity(); // both sides of a seam are the same points
  for (const auto& side : sides) {
    const double distance = std::abs(side.u - u) + std::abs(side.v - v);
    const VEXSurParam there = surface->CreateParam(box.low[0] + side.u * (box.high[0] - box.low[0]),
                                                   box.low[1] + side.v * (box.high[1] - box.low[1]));
    // A side qualifies if its point lies within the resolution in space; among those, the nearest
    // in parameters wins. The strict comparison gives the corner of both low bounds 0 rather than
    // 4.
    if (distance < least && surface->EvalPoint(there).DistanceTo(point) <= _factory->GetResolution()) {
      least = distance;
      place = side.place;
    }
  }
  return place;
}

/// Straight lines along the box.
void VEXKyUntrimConstruction::AddWayAlong(VEXSurface* surface, const Box& box, double from, double to, bool isRising,
                                          Borders& borders) const {
  const auto at = [&](double place) {
    // Places beyond a full round are brought back: 4.25 becomes 12.25, and the remainder by 4 is
    // 0.25. This is the reverse of FindPlaceOn.
    place = std::fmod(place + 8, 4);
    const double ratio = place - std::floor(place);
    const double u = place < 1   ? ratio
                     : place < 2 ? 1
                     : place < 3 ? 1 - ratio
                                 : 0,
                 v = place < 1   ? 0
                     : place < 2 ? ratio
                     : place < 3 ? 1
                                 : 1 - ratio;
    return surface->CreateParam(box.low[0] + u * (box.high[0] - box.low[0]),
                                box.low[1] + v * (box.high[1] - box.low[1]));
  };
  // Lines are built in rising direction. For a falling way the ends change places and the
  // orientation -1 turns the lines round.
  if (!isRising)
    std::swap(from, to);
  // A way past the starting corner goes on above 4: from 3.5 to 0.25 becomes 3.5 to 4.25, with
  // lines from 3.5 to 4 and from 4 to 4.25. Equal ends give a full round.
  if (to <= from)
    to += 4;
  while (to - from > 1e-9) {
    // The small tolerance lets a start just short of a corner count as that corner, so no sliver
    // of a line is made.
    const double corner = std::min(to, std::floor(from + 1e-9) + 1);
    const VEXTemporary<VEXPLine> line(_factory->CreatePLine(surface, at(from), at(corner)));
    VEXCrvLimits limits;
    line->GetLimits(limits);
    borders.push_back({static_cast<VEXPLine*>(line), limits.GetLow().GetParam(), limits.GetHigh().GetParam(),
                       static_cast<short>(isRising ? 1 : -1)});
    from = corner;
  }
}

/// Edges that cut the surface from border to border give way to the borders beyond them; the rest of the outline stays.
bool VEXKyUntrimConstruction::ReplacePart(VEXFace* face, const VEXLoop* loop, const VEXListPtrVEXCell& selected,
                                          const Box& box, Borders& borders) const {
  const Borders old = GetBorders(face, loop);
  const auto at = [](const Border& border, double ratio) {
    // Ratio 0 is where the outline enters the edge and 1 where it leaves, whichever way the curve
    // itself runs.
    VEXSurParam place;
    const double from = border.orientation > 0 ? border.low : border.high,
                 to = border.orientation > 0 ? border.high : border.low;
    border.curve->EvalParam(border.curve->CreateParam(from + ratio * (to - from)), place);
    return place;
  };
  double area = 0; // which way the outline runs
  for (const Border& border : old)
    for (int i = 0; i < 20; ++i) {
      const VEXSurParam p = at(border, i / 20.0), q = at(border, (i + 1) / 20.0);
      // This sums twice the signed area, of which only the sign is used. The unit square run
      // through (0,0), (1,0), (1,1), (0,1) gives 2, and this positive direction is also that of
      // rising places.
      area += p.GetU() * q.GetV() - q.GetU() * p.GetV();
    }
  VEXSurface* surface = face->GetSurface();
  Borders made;
  for (int i = 1; i <= loop->GetNumberOfCells(); ++i) {
    const Border& border = old[static_cast<std::size_t>(i - 1)];
    if (!selected.Locate(loop->GetCell(i))) {
      made.push_back(border);
      continue;
    }
    const double from = FindPlaceOn(surface, box, at(border, 0)), to = FindPlaceOn(surface, box, at(border, 1));
    // An edge can be replaced only if both ends lie on the box and its middle does not. An edge
    // already along the border, or one that ends inside, makes the whole attempt fail.
    if (from < 0 || to < 0 || FindPlaceOn(surface, box, at(border, 0.5)) >= 0)
      return false;
    AddWayAlong(surface, box, from, to, area > 0, made);
  }
  // The pieces were gathered apart, so a refusal halfway leaves the caller's borders untouched.
  borders.insert(borders.end(), made.begin(), made.end());
  return true;
}

VEXBody* VEXKyUntrimConstruction::OpenLoops(VEXFace* face, const std::vector<VEXLoop*>& opened,
                                            const VEXListPtrVEXCell& selected, const Box& box) {
  VEXSurface* surface = face->GetSurface();
  Borders borders;
  for (int i = 1; i <= face->GetNumberOfDomains(); ++i) {
    const VEXLoop* loop = face->GetDomain(i);
    if (std::find(opened.begin(), opened.end(), loop) == opened.end()) {
      const Borders kept = GetBorders(face, loop);
      borders.insert(borders.end(), kept.begin(), kept.end());
    } else if (loop->GetLocation() == 1) {
      _isGlobal = true;
      if (_level >= 12 && ReplacePart(face, loop, selected, box, borders))
        continue;
      // With every loop opened there is no outline left to keep, and the box alone describes the
      // result. Otherwise its four sides join the loops that stay.
      if (static_cast<int>(opened.size()) == face->GetNumberOfDomains())
        return CoverBox(surface, box); // also where one of its sides is a pole
      AddWayAlong(surface, box, 0, 4, true, borders);
    }
  }
  std::vector<VEXPCurve*> curves;
  std::vector<VEXCrvLimits> limits;
  std::vector<short> orientations;
  // The three arrays run in parallel: the same index must mean the same border in each, as the
  // skin operator takes a single count for them.
  for (const Border& border : borders) {
    curves.push_back(border.curve);
    limits.emplace_back(border.curve->CreateParam(border.low), border.curve->CreateParam(border.high));
    orientations.push_back(border.orientation);
  }
  return RunOwn(VEXCreateTopSkin(_factory, _data, surface, static_cast<int>(curves.size()), curves.data(),
                                 limits.data(), orientations.data()));
}
