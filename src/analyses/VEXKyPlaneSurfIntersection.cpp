/*
 * Cuts a body with a set of planes and keeps the resulting curves, each with a copy of its plane.
 * Update first collects the borders of faces that lie in a plane, then cuts the basic faces by
 * their whole surface and the others within their borders. Every curve passes through Add, which
 * drops what is already known and lets a whole section replace its pieces. Pieces found outside
 * their face are held back until the end. The lists of curves, planes and sections run in step, so
 * they have to be changed together.
 */
#include "VEXKyPlaneSurfIntersection.h"

#include "VEXCloneManager.h"
#include "VEXCrvFittingToNurbsCrv.h"
#include "VEXDistanceMin.h"
#include "VEXFlatFaces.h"
#include "VEXIntersectionSurSur.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXPartTolerance.h"
#include "VEXScopeExit.h"
#include "VEXXHContext.h"

/// A plane that moves through a surface.
class VEXKyPlaneSurfIntersection::Cut {
public:
  // One plane object serves all positions: Find moves it and runs the same intersection again.
  Cut(VEXSurface* surface, VEXTopData& data)
      : _surface(surface), _plane(surface->GetContainer()->CreatePlane(VEXMathPlane())),
        _configuration(data.GetSoftwareConfiguration()) {}
  // Takes effect only before the first Find, since the limits are handed over when the
  // intersection is made.
  void SetLimits(const VEXSurLimits& limits) { _limits = limits; }

  /// The curves on the surface; they go with the list, unless they are kept.
  std::vector<VEXTemporary<VEXPCurve>> Find(const VEXMathPlane& at) {
    _plane->SetMathPlane(at);
    if (!_meeting) {
      auto* flat = dynamic_cast<VEXPlane*>(_surface);
      VEXPlane* plane = _plane;
      // The first of the two surfaces has to be a plane. If the surface is one itself, it goes
      // first and the moving plane takes the second place.
      _meeting.reset(VEXCreateIntersectionPlnSur(_surface->GetContainer(), _configuration, flat ? flat : plane,
                                                 flat ? plane : _surface, 1));
      if (_limits.GetStatus() == 0)
        _meeting->SetLimits(_surface, _limits);
    }
    _meeting->Run();
    std::vector<VEXTemporary<VEXPCurve>> curves;
    for (int i = 1; i <= _meeting->GetNumberOfCurves(); ++i)
      curves.emplace_back(_meeting->GetCurve(i, _surface));
    return curves;
  }

private:
  VEXSurface* _surface;
  VEXTemporary<VEXPlane> _plane;
  VEXSoftwareConfiguration* _configuration;
  VEXSurLimits _limits;
  // Declared after the plane it works on, so it is destroyed before it.
  std::unique_ptr<VEXIntersectionSurSur> _meeting;
};

// The curves belong to _made, and the other two lists only refer to them. The planes are copies
// made in Add and are deleted here.
void VEXKyPlaneSurfIntersection::RemoveIntersection() {
  _curves.RemoveAll();
  _newCurves.RemoveAll();
  _made.clear();
  for (VEXMathPlane* plane : _planesForCurves)
    delete plane;
  _planesForCurves.RemoveAll();
}

namespace {

/// Whether a curve has some of others as near as that all along.
bool RunsAlong(const VEXPCurve* curve, const std::vector<std::pair<VEXPCurve*, double>>& others,
               const std::vector<double>& places = {0.1, 0.4, 0.7, 0.95}) {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  // Each place may lie near a different curve, so several short ones together can cover a long
  // one. Without any others the answer is no.
  return std::all_of(places.begin(), places.end(), [&](double ratio) {
    VEXCrvParam param;
    param.SetParam(ratio, limits);
    const VEXMathPoint point = curve->EvalPoint(param);
    return std::any_of(others.begin(), others.end(), [&](const auto& other) {
      const std::unique_ptr<VEXDistanceMinPtCrv> distance(
          CreateDistanceMin(curve->GetContainer(), point, other.first, 0));
      return distance->GetDistance() <= other.second;
    });
  });
}

double LengthOf(VEXPCurve* curve) { return VEXMassProperties1D(curve, nullptr).GetLength(); }

} // namespace

/// What is outside its face only counts in place of pieces.
void VEXKyPlaneSurfIntersection::Add(VEXTemporary<VEXPCurve> curve, const VEXMathPlane* plane, double reach,
                                     bool isOutside) {
  VEXMathBox box;
  curve->GetBoundingBox(box);
  // The replacement is tried first, whatever the curve is. If it succeeds, the curve is taken even
  // from outside its face or along a known border.
  if (!ReplacePieces(curve, box, plane) && (isOutside || IsKnown(curve, box, plane)))
    return;
  // Position i here belongs to position i + 1 in the lists that count from 1. The curve is moved
  // into _made after the lists have taken it, since the move empties the handle.
  _sections.push_back({plane, reach, box});
  _curves.Append(curve);
  _newCurves.Append(curve);
  _made.push_back(std::move(curve));
  _planesForCurves.Append(new VEXMathPlane(*plane));
}

bool VEXKyPlaneSurfIntersection::IsKnown(const VEXPCurve* curve, const VEXMathBox& box,
                                         const VEXMathPlane* plane) const {
  std::vector<std::pair<VEXPCurve*, double>> borders;
  // Only sections with a reach can make another one superfluous; those with reach 0 never do.
  // Planes are compared by address, so two equal planes keep separate sections.
  for (std::size_t i = 0; i < _sections.size(); ++i)
    if (const Section& one = _sections[i];
        one.plane == plane && one.reach > 0 && one.box.IsIntersecting(box, one.reach))
      borders.emplace_back(_made[i], one.reach);
  return RunsAlong(curve, borders);
}

/// A whole section replaces those that are pieces of it, where these leave gaps.
bool VEXKyPlaneSurfIntersection::ReplacePieces(VEXPCurve* whole, const VEXMathBox& box, const VEXMathPlane* plane) {
  const double near = whole->GetContainer()->GetResolution();
  std::vector<std::pair<VEXPCurve*, double>> all;
  std::vector<int> pieces; // the last one first
  double length = 0;
  for (int i = _curves.Size(); i > 0; --i)
    if (_sections[i - 1].plane == plane && _sections[i - 1].box.IsIntersecting(box, near)) {
      all.emplace_back(_curves[i], near);
      if (RunsAlong(_curves[i], {{whole, near}})) {
        pieces.push_back(i);
        length += LengthOf(_curves[i]);
      }
    }
  std::vector<double> places;
  for (double ratio = 0.01; ratio < 1; ratio += 0.02)
    places.push_back(ratio);
  // With pieces of 3 and 4, a whole of 10 is longer than their 7 and replaces them, unless the
  // sections already there cover it at all the sampled places. These lie closely, 0.02 apart, to
  // find small gaps.
  if (pieces.empty() || LengthOf(whole) <= length + near || RunsAlong(whole, all, places))
    return false;
  // Going from the last position to the first keeps the remaining positions valid. All five lists
  // lose the same entry, and the plane is deleted before its pointer is dropped.
  for (const int i : pieces) {
    _sections.erase(_sections.begin() + i - 1);
    _curves.RemovePosition(i);
    _newCurves.RemovePosition(i);
    _made.erase(_made.begin() + i - 1);
    delete _planesForCurves[i];
    _planesForCurves.RemovePosition(i);
  }
  return true;
}

void VEXKyPlaneSurfIntersection::Update(VEXKySetOfPlanes* planes) {
  // Earlier results go even if there is no body or no planes, which leaves the intersection empty.
  RemoveIntersection();
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> bodies(_datum->GetObjects(VEXBody::ClassName()));
  const VEXBody_var body = bodies ? VEXBody_var((*bodies)[1]) : VEXBody_var();
  if (!body || !planes)
    return;
  // Both lists point to planes of the caller's set and serve this run alone, so they are emptied
  // on every way out.
  const VEXScopeExit done([this] {
    _sections.clear();
    _outside.clear();
  });
  const VEXKyTopologicalContext context;
  VEXTopData& data = *static_cast<VEXTopData*>(context);
  std::vector<Knife> knives;
  const VEXFlatFaces flat(body);
  for (int i = 0; i < planes->GetNumberOfPlanes(); ++i) {
    const VEXMathPlane* asked = planes->GetPlane(i);
    const auto face = flat.Find(*asked, VEXToleranceOf(body).GetResolution());
    // A face that lies in the asked plane within the tolerance supplies the exact plane to cut
    // with. The results stay filed under the asked one.
    knives.push_back({asked, face ? face->plane : *asked});
  }
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, 2);
  std::vector<VEXFace*> basic, others;
  for (VEXCell* cell : cells) {
    auto* face = static_cast<VEXFace*>(cell);
    if (face->GetSurface() && face->GetSurface()->GetContainer())
      (IsABasicFace(face) ? basic : others).push_back(face);
  }
  // Borders come before the cuts, so that a cut running along one is recognised as known and not
  // added twice.
  for (const std::vector<VEXFace*>* faces : {&basic, &others})
    for (const VEXFace* face : *faces)
      TakeBorders(face, body, knives, data);
  for (const VEXFace* face : basic)
    CutSurface(face->GetSurface(), knives, data);
  for (VEXFace* face : others)
    CutFace(face, knives, data);
  // By now the sections of all faces are there, so these curves can be measured against every
  // piece they might replace.
  for (Outside& one : _outside)
    Add(std::move(one.curve), one.plane, VEXToleranceOf(body).GetResolution(), true);
}

// Cuts the whole surface and does not trim the curves to a face, unlike CutFace.
void VEXKyPlaneSurfIntersection::CutSurface(VEXSurface* surface, const std::vector<Knife>& knives, VEXTopData& data) {
  Cut cut(surface, data);
  for (const Knife& knife : knives)
    for (VEXTemporary<VEXPCurve>& curve : cut.Find(knife.plane)) {
      // Asked before the curve is moved away. A section on the surface's border gets a reach, so
      // the same curve found from a neighbouring surface is dropped.
      const bool isBorder = IsAKindOfSurfaceBorder(curve);
      Add(std::move(curve), knife.asked, isBorder ? surface->GetContainer()->GetResolution() : 0);
    }
}

void VEXKyPlaneSurfIntersection::CutFace(VEXFace* face, const std::vector<Knife>& knives, VEXTopData& data) {
  Cut cut(face->GetSurface(), data);
  VEXXHContext::Run([&] {
    VEXSurLimits limits;
    face->GetLimits(limits);
    cut.SetLimits(limits);
  });
  for (const Knife& knife : knives)
    VEXXHContext::Run([&] {
      for (const VEXTemporary<VEXPCurve>& curve : cut.Find(knife.plane))
        TakeInside(curve, face, knife.asked, data);
    });
}

namespace {

/// A section as a curve of its own, between two parameters of another one; null where there is none.
VEXTemporary<VEXPCurve> CopyPart(VEXPCurve* curve, const VEXCrvParam& start, const VEXCrvParam& end, VEXTopData& data) {
  VEXGeoFactory* factory = curve->GetContainer();
  VEXCurve* copy = nullptr;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXCrvFittingToNurbsCrv> fit(VEXCreateCrvFittingToNurbsCrv(
        factory, data.GetSoftwareConfiguration(), curve, start, end, factory->GetResolution(), 0, 0));
    copy = fit->GetCurve();
  });
  // The fitting may hand back the given curve itself. The result is removed along with its handle,
  // so a clone is made rather than giving away a curve that belongs to the body.
  if (copy == curve) {
    VEXCloneManager clones(factory, 1, data.GetSoftwareConfiguration());
    clones.Add(curve);
    clones.Run();
    copy = static_cast<VEXCurve*>(clones.ReadImage(curve));
  }
  return VEXTemporary<VEXPCurve>(dynamic_cast<VEXPCurve*>(copy));
}

/// Whether a face lies in a plane, borders and all.
bool LiesIn(const VEXFace* face, const VEXMathPlane& plane, double near) {
  const auto touches = [&](const VEXMathPoint& point) { return plane.Project(point).DistanceTo(point) <= near; };
  const std::vector<VEXCellIterator::Entry> borders = face->GetBorders();
  // A test over no borders would succeed, so a face without any is turned down separately.
  if (borders.empty() || !std::all_of(borders.begin(), borders.end(), [&](const VEXCellIterator::Entry& border) {
        VEXMathPoint middle;
        border.cell->GetCentre(middle);
        return touches(middle) && touches(static_cast<VEXEdge*>(border.cell)->GetStartVertex()->GetMathPoint());
      }))
    return false;
  VEXSurLimits limits; // a plane across a disc may hold these points, too
  face->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  const VEXSurface* surface = face->GetSurface();
  // With limits from 0 to 10, the points are taken at 0, 3, 6 and 10 in both directions.
  constexpr double marks[] = {0, 0.3, 0.6, 1};
  return std::all_of(std::begin(marks), std::end(marks), [&](double u) {
    return std::all_of(std::begin(marks), std::end(marks), [&](double v) {
      return touches(surface->EvalPoint(surface->CreateParam(uLow + u * (uHigh - uLow), vLow + v * (vHigh - vLow))));
    });
  });
}

} // namespace

void VEXKyPlaneSurfIntersection::TakeBorders(const VEXFace* face, const VEXBody* body, const std::vector<Knife>& knives,
                                             VEXTopData& data) {
  const bool isPlane = dynamic_cast<VEXPlane*>(face->GetSurface());
  const double resolution = face->GetSurface()->GetContainer()->GetResolution();
  for (const Knife& knife : knives) {
    const auto isInPlane = [&](const VEXCell* one) {
      bool answer = false;
      VEXXHContext::Run([&] { answer = LiesIn(static_cast<const VEXFace*>(one), knife.plane, resolution); });
      return answer;
    };
    if (!isInPlane(face))
      continue;
    for (const VEXCellIterator::Entry& border : face->GetBorders()) {
      VEXListPtrVEXCell users;
      border.cell->GetUsers(body, users);
      if (!isPlane && users.Size() > 1) // a flat spline is less exact than the face beside it
        continue;
      // An edge whose faces all lie in the plane is no border of the section. An edge with a
      // single face is kept, as the body ends there.
      if (users.Size() > 1 && std::all_of(users.begin(), users.end(), isInPlane)) // inside the section
        continue;
      VEXCrvParam start, end;
      VEXPCurve* curve = static_cast<VEXEdge*>(border.cell)->GetPCurve(face, 0, &start, &end);
      // At a resolution of 0.001 the reach is 0.03, so a cut that strays this little from the
      // border counts as the same section.
      if (VEXTemporary<VEXPCurve> copy = curve ? CopyPart(curve, start, end, data) : VEXTemporary<VEXPCurve>())
        Add(std::move(copy), knife.asked, 30 * resolution); // where a fillet begins, it hardly leaves the plane
    }
  }
}

// Splits the curve at the borders of the face by way of a temporary edge, and copies the parts
// that are wanted.
void VEXKyPlaneSurfIntersection::TakeInside(VEXPCurve* curve, VEXFace* face, const VEXMathPlane* plane,
                                            VEXTopData& data) {
  VEXGeoFactory* factory = face->GetSurface()->GetContainer();
  VEXEdge* edge = nullptr;
  VEXBody* wire = CreateEdgeFromCurve(factory, curve, edge);
  if (!wire || !edge)
    return;
  // Holds the edge before it is taken out of the wire body, which is then removed without it.
  const VEXVar<VEXEdge> kept(edge);
  wire->GetDomain(1)->RemoveCell(edge);
  factory->Remove(wire, 1);
  const double near = factory->GetResolution();
  std::vector<std::pair<VEXPCurve*, double>> borders;
  for (const VEXCellIterator::Entry& border : face->GetBorders())
    if (VEXPCurve* on = static_cast<VEXEdge*>(border.cell)->GetPCurve(face))
      borders.emplace_back(on, near);
  VEXTopologicalOperator edit(factory, &data);
  VEXXHContext::Run([&] {
    VEXEdge** parts = nullptr;
    short* codes = nullptr;
    const int number = edit.SplitEdge(edge, face, parts, codes);
    // The arrays are taken over here, so they are freed even if a later step fails.
    const std::unique_ptr<VEXEdge*[]> ownParts(parts);
    const std::unique_ptr<short[]> ownCodes(codes);
    for (int i = 0; i < number; ++i) {
      VEXCurve* on = dynamic_cast<VEXPCurve*>(GetFirstCurve(parts[i]));
      VEXCrvParam start, end;
      if (on && GetLimitsOfEdge(parts[i], on, start, end))
        if (VEXTemporary<VEXPCurve> copy = CopyPart(static_cast<VEXPCurve*>(on), start, end, data)) {
          // Code 0 and below is added, and above 0 is outside the face. An outside part is kept
          // for the end of Update if it runs along the face's borders; otherwise it is dropped.
          const bool isBorder = codes[i] == 0 || RunsAlong(copy, borders);
          if (codes[i] <= 0)
            Add(std::move(copy), plane, isBorder ? near : 0);
          else if (isBorder)
            _outside.push_back({plane, std::move(copy)});
        }
      // Done for every part, used or not; the copies are curves of their own and stay.
      edit.DestroyEdge(parts[i]);
    }
    edit.RecalculateTouched(face);
  });
}
