/*
 * Makes for each face of a body a new one on a polynomial patch, moved along the normal by a
 * distance that is interpolated between four corner values. Offset has the patch fitted over the
 * parameter box of the face, and Cover bounds it, either by its limits or by copies of the old
 * parameter curves. Run gathers the new faces in one body and keeps the pairs from which Report
 * later finds the origin of each border. Both Run and GetSurface start _deviation afresh.
 */
#include "VEXTopoFrFOffset.h"

#include <GeomAdaptor_Curve.hxx>

#include <map>
#include <optional>

#include "VEXCellHistory.h"
#include "VEXCurveLength.h"
#include "VEXSearch.h"
#include "VEXSplineApproximation.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"

VEXTopoFrFOffset::VEXTopoFrFOffset(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, const double* offsets,
                                   double tolerance)
    : VEXTopOperator(factory, data), _body(body), _tolerance(tolerance) {
  SetOffsetValues(offsets);
}

void VEXTopoFrFOffset::SetMaxDegree(int u, int v) {
  _degreeU = u > 0 ? u : _degreeU;
  _degreeV = v > 0 ? v : _degreeV;
}

namespace {

/// Do the borders of a face leave nothing of its box out?
bool FillsItsBox(const VEXFace* face) {
  VEXSurLimits limits;
  face->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  const auto isEnd = [](double t, double low, double high) {
    return std::min(std::abs(t - low), std::abs(t - high)) <= 1e-6 * (high - low);
  };
  // Each border has to keep one parameter constant at an end of the box. With u from 0 to 4 and v
  // from 0 to 1, a border along u = 4 passes; one along u = 2 fails, since its v starts at an end
  // but does not stay there. A face without borders counts as filling its box.
  for (const auto& border : face->GetBorders()) {
    const VEXPCurve* on = static_cast<VEXEdge*>(border.cell)->GetPCurve(face);
    VEXSurLimits box;
    if (!on || on->GetIsoType() == 0)
      return false;
    on->GetBox(box);
    const VEXSurParam &a = box.GetLow(), &b = box.GetHigh();
    const bool onU = isEnd(a.GetU(), uLow, uHigh) && std::abs(a.GetU() - b.GetU()) <= 1e-6 * (uHigh - uLow);
    const bool onV = isEnd(a.GetV(), vLow, vHigh) && std::abs(a.GetV() - b.GetV()) <= 1e-6 * (vHigh - vLow);
    if (!onU && !onV)
      return false;
  }
  return true;
}

/// The parameters of a surface in one direction, taken evenly by length along its middle. Those of a rational one run
/// at a pace that no polynomial keeps.
class EvenPace {
public:
  // The steps are the parameters at which 64 equal lengths begin, each found from the one before.
  // The length needs the curve and the range, so these members have to stay declared before it.
  EvenPace(const Handle(Geom_Surface) & surface, bool isU, const double range[2], double across)
      : _curve(isU ? surface->VIso(across) : surface->UIso(across)), _low(range[0]), _high(range[1]),
        _length(VEXLengthBetween(_curve, _low, _high)), _steps{_low} {
    while (_steps.size() < steps)
      _steps.push_back(VEXParamAtLength(_curve, _steps.back(), _length / steps, _high));
  }
  double operator()(double even) const {
    // The value itself is entered first and stays when it is an end, lies outside or the curve has
    // no length. So the ends of the range never move.
    const auto [place, isNew] = _known.try_emplace(even, even);
    if (isNew && even > _low && even < _high && _length > 0) {
      const double ratio = (even - _low) / (_high - _low);
      // The search starts at the nearest step below. For 0.51 in a range of 0 to 1 that is step
      // 32, at half the length, and a hundredth of the length remains. The minimum guards against
      // a ratio that rounds up to 1.
      const auto step = std::min(static_cast<std::size_t>(ratio * steps), steps - 1);
      place->second =
          VEXParamAtLength(_curve, _steps[step], _length * (ratio - static_cast<double>(step) / steps), _high);
    }
    return place->second;
  }

private:
  static constexpr std::size_t steps = 64;
  GeomAdaptor_Curve _curve;
  double _low, _high, _length;
  std::vector<double> _steps;
  mutable std::map<double, double> _known; // a grid asks for the same ones again and again
};

} // namespace

// Null when the patch misses the tolerance, which makes Run answer 1 and GetSurface return null.
// The box of the face must have some extent in u and in v, as both are divided by.
VEXSurface_var VEXTopoFrFOffset::Offset(const VEXFace* face) {
  VEXSurLimits limits;
  face->GetLimits(limits);
  double u[2], v[2];
  limits.GetExtremities(u[0], v[0], u[1], v[1]);
  const VEXSurface* surface = face->GetSurface();
  const auto normalAt = [&](double ratioU, double ratioV) {
    VEXMathDirection normal;
    // The tries move towards the middle of the box by 0, 1e-6, 5e-6, 2.1e-5 and so on, and end
    // before a tenth of the way.
    for (double inwards = 0; inwards < 0.1; inwards = inwards * 4 + 1e-6) { // there is none at the tip of a cone
      VEXSurParam param;
      param.SetParam(ratioU + inwards * (0.5 - ratioU), ratioV + inwards * (0.5 - ratioV), limits);
      if (face->EvalNormal(param, normal))
        return normal;
    }
    throw VEXError("The surface has no normal");
  };
  // With four zeros no normal is asked for, so a surface that lacks one somewhere can still be
  // approximated.
  const bool moves = std::any_of(_offsets, _offsets + 4, [](double offset) { return offset != 0; });
  std::optional<EvenPace> paceU, paceV;
  const auto* nurbs = dynamic_cast<const VEXNurbsSurface*>(surface);
  // Cover makes the same test and copies the border curves where it fails. These would miss their
  // places if the parameters had been shifted, so both tests have to stay alike.
  if (nurbs && nurbs->IsRational() && FillsItsBox(face)) { // inner borders keep their parameters
    paceU.emplace(VEXKernelSurface(surface), true, u, (v[0] + v[1]) / 2);
    paceV.emplace(VEXKernelSurface(surface), false, v, (u[0] + u[1]) / 2);
  }
  const auto point = [&](double atU, double atV) {
    if (paceU)
      atU = (*paceU)(atU), atV = (*paceV)(atV);
    const VEXMathPoint on = surface->EvalPoint(surface->CreateParam(atU, atV));
    if (!moves)
      return VEXToKernel(on);
    // atU and atV may be shifted by now, so distance and normal belong to the very point that is
    // moved. Offsets of 1, 2, 3 and 4 at s = 0.5 and t = 0.25 give 0.75 * 1.5 + 0.25 * 3.5 = 2.
    const double s = (atU - u[0]) / (u[1] - u[0]), t = (atV - v[0]) / (v[1] - v[0]);
    const double by =
        (1 - t) * ((1 - s) * _offsets[0] + s * _offsets[1]) + t * ((1 - s) * _offsets[2] + s * _offsets[3]);
    return VEXToKernel(on + normalAt(s, t) * by);
  };
  const VEXFittedSurface fit = VEXFitPatch(point, u, v, _tolerance, _degreeU, _degreeV);
  // Noted before the test, so that GetDeviation also tells by how much a refused patch has failed.
  _deviation = std::max(_deviation, fit.deviation);
  return fit.deviation <= _tolerance ? VEXWrap(GetFactory(), Handle(Geom_Surface)(fit.surface)) : VEXSurface_var();
}

namespace {

/// A face on another surface with the same parameters, inside the same borders.
VEXBody* Cover(VEXGeoFactory* factory, VEXTopData* data, const VEXFace* face, VEXSurface* surface) {
  VEXSurLimits limits;
  surface->GetLimits(limits);
  if (FillsItsBox(face)) {
    VEXTopSkin skin(factory, data, surface, limits);
    skin.Run();
    return skin.GetResult();
  }
  // The skin gets plain pointers, so made has to hold the curves until it has run.
  std::vector<VEXPCurve_var> made;
  std::vector<VEXPCurve*> borders;
  std::vector<VEXCrvLimits> parts;
  std::vector<short> orientations;
  for (int i = 1; i <= face->GetNumberOfDomains(); ++i) {
    const VEXLoop* loop = face->GetDomain(i);
    for (int k = 1; k <= loop->GetNumberOfCells(); ++k) {
      const auto* edge = static_cast<VEXEdge*>(loop->GetCell(k));
      VEXCrvParam start, end;
      // The orientation picks the right one of the two curves that a seam has on its face.
      const VEXPCurve* on = edge->GetPCurve(face, loop->GetCellOrientation(k), &start, &end);
      if (!on)
        throw VEXError("A border does not lie on its face");
      const Handle(Geom2d_Curve) copy = Handle(Geom2d_Curve)::DownCast(VEXKernelCurve2d(on)->Copy());
      made.push_back(VEXWrap(factory, copy, surface));
      borders.push_back(made.back());
      // The limits always run upwards; the direction is left to the orientation. A cell at -1 in
      // its loop whose edge has sense -1 gets 1.
      parts.push_back(start < end ? VEXCrvLimits(start, end) : VEXCrvLimits(end, start));
      orientations.push_back(static_cast<short>(loop->GetCellOrientation(k) * edge->GetSense()));
    }
  }
  VEXTopSkin skin(factory, data, surface, static_cast<int>(borders.size()), borders.data(), parts.data(),
                  orientations.data());
  skin.Run();
  return skin.GetResult();
}

} // namespace

// All or nothing: one face without a patch ends the run with 1, and the faces made so far go with
// the temporary body. A body without faces answers 1 too.
int VEXTopoFrFOffset::Run() {
  SetResult(nullptr);
  _deviation = 0;
  _made.clear();
  return VEXGuard([this] {
    VEXListPtrVEXCell faces;
    _body->GetAllCells(faces, 2);
    VEXTemporary<VEXBody> body(GetFactory()->CreateBody());
    for (VEXCell* face : faces) {
      const VEXSurface_var surface = Offset(static_cast<VEXFace*>(face));
      const VEXTemporary<VEXBody> part(surface ? Cover(GetFactory(), GetTopData(), static_cast<VEXFace*>(face), surface)
                                               : nullptr);
      if (!part)
        return 1;
      for (int i = 1; i <= part->GetNumberOfDomains(); ++i)
        body->AddDomain(part->GetDomain(i));
      _made.emplace_back(face, part->GetDomain(1)->GetCell(1));
    }
    if (!faces.Size())
      return 1;
    SetResult(body.Keep());
    return 0;
  });
}

namespace {

/// Each border comes from the one that has its place in the parameters of the face.
void NoteBorders(VEXCellHistory& history, const VEXFace* from, VEXFace* to) {
  for (const auto& border : from->GetBorders()) {
    auto* edge = static_cast<VEXEdge*>(border.cell);
    for (const short side : {1, -1}) { // a seam has two places
      VEXCrvParam start, end;
      const VEXPCurve* on = edge->GetPCurve(from, side, &start, &end);
      if (!on)
        continue;
      // The middle of the old border is looked up on the new surface, which has the same
      // parameters. Where EvenPace has shifted them the point merely slides along its side of the
      // box, so the nearest edge is still the right one.
      VEXSurParam middle;
      on->EvalParam({(start.GetParam() + end.GetParam()) / 2, 0, 0}, middle);
      const VEXMathPoint place = to->GetSurface()->EvalPoint(middle);
      VEXCell* nearest = nullptr;
      double least = VEXMathInfinite;
      for (const auto& made : to->GetBorders()) {
        const VEXEdgeCurve* curve = static_cast<VEXEdge*>(made.cell)->GetCurve();
        VEXCrvParam low, high;
        static_cast<VEXEdge*>(made.cell)->GetParams(low, high);
        const VEXNearestOnCurve::Range within = VEXRange(VEXCrvLimits(low, high));
        // An edge without a curve yields least itself and so never wins. The others are searched
        // only within their own range, not along the rest of their curve.
        if (const double distance = curve ? VEXSearch(curve).Find(place, &within).distance : least; distance < least) {
          least = distance;
          nearest = made.cell;
        }
      }
      if (nearest)
        history.Note(VEXHDKJournal::Creation, edge, nearest);
    }
  }
}

} // namespace

void VEXTopoFrFOffset::Report(VEXHDKJournalList* journal) {
  VEXCellHistory history;
  std::vector<VEXCell*> faces;
  for (const auto& [from, to] : _made) {
    history.Note(VEXHDKJournal::Creation, from, to);
    NoteBorders(history, static_cast<const VEXFace*>(static_cast<VEXCell*>(from)),
                static_cast<VEXFace*>(static_cast<VEXCell*>(to)));
    faces.push_back(to);
  }
  history.NoteBorders(faces);
  history.Write(journal);
}

// Leaves the result and the pairs of an earlier Run as they are, but GetDeviation then speaks of
// this surface alone.
VEXSurface* VEXTopoFrFOffset::GetSurface() {
  VEXListPtrVEXCell faces;
  _body->GetAllCells(faces, 2);
  _deviation = 0;
  const VEXSurface_var surface = faces.Size() ? Offset(static_cast<VEXFace*>(faces[1])) : VEXSurface_var();
  return surface ? GetFactory()->Hold<VEXSurface>(surface) : nullptr;
}

VEXTopoFrFOffset* VEXCreateTopoFrFOffset(VEXGeoFactory* factory, VEXTopData* data, VEXBody* body, double* offsets,
                                         double tolerance, int, VEXSkillValue skill) {
  return VEXReadyTop(std::make_unique<VEXTopoFrFOffset>(factory, data, body, offsets, tolerance), skill);
}
