/*
 * Turns the settings gathered for two borders into a blend surface, then passes the body it gets
 * through a segmentation. The setters only store values, so a change shows up at the next Compute.
 * Compute trims a limited border to a temporary wire in MakePart, carries the settings over to a
 * VEXTopBlend in Prepare, runs it and leaves to Segment what ends up in _result. _requestedType is
 * what the next run asks for, while _currentType tells what the last run came to.
 */
#include "VEXKyBlendOper.h"

#include "VEXKySegmentationOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXLayDownOperator.h"
#include "VEXTopCreation.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

// Looks at the first edge of the first domain alone, so a wire of several edges is judged by that
// one. Null when there is no wire, no domain or no one-dimensional one.
VEXCurve* GetCurveFromBody(const VEXBody* wire) {
  const VEXDomain* domain = wire ? wire->GetDomain(1) : nullptr;
  return domain && domain->GetDimension() == 1 ? GetFirstCurve(dynamic_cast<VEXEdge*>(domain->GetCell(1))) : nullptr;
}

bool LiesOnSurface(const VEXBody* wire) { return dynamic_cast<VEXPCurve*>(GetCurveFromBody(wire)) != nullptr; }

} // namespace

VEXKyBlendOper::VEXKyBlendOper(VEXGeoFactory* factory, VEXTopData* data)
    : _factory(factory), _data(data), _tolerance(factory ? factory->GetResolution() : 0) {}

VEXKyBlendOper::~VEXKyBlendOper() {
  for (VEXBody* support : _owned)
    EraseBody(support);
}

// Borders

void VEXKyBlendOper::Own(VEXBody* support, bool isOwned) {
  // Taking the support out first keeps it from being listed, and so erased, twice when it is given
  // again. It also means that passing false withdraws an earlier ownership.
  std::erase(_owned, support);
  if (support && isOwned)
    _owned.emplace_back(support);
}

int VEXKyBlendOper::UpdateSupport(int border, VEXBody_var& curve, VEXCrvParam params[2], VEXBody_var& support,
                                  unsigned char owned) {
  if (!curve || border < 0 || border > 1)
    return 1;
  Border& given = _borders[border];
  given.wire = curve;
  given.support = support;
  // The two parameters may come in either order: 0.8 and 0.2 give the limits 0.2 to 0.8.
  given.limits = VEXCrvLimits(std::min(params[0], params[1]), std::max(params[0], params[1]));
  Own(support, owned);
  // Without any surface under the border there is nothing to be tangent to, so the default 8 drops
  // to 1.
  if (!support && !LiesOnSurface(curve))
    given.continuity = 1;
  return 0;
}

int VEXKyBlendOper::UpdateSupport(VEXListPtrVEXBody& curves, VEXListPtrVEXBody& supports) {
  if (curves.Size() != 2)
    return 1;
  for (const int i : {0, 1}) {
    Border& given = _borders[i];
    // The lists count from 1 and the borders from 0. A supports list with one entry leaves the
    // second border without a support.
    VEXBody *wire = curves[i + 1], *support = supports.Size() > i ? supports[i + 1] : nullptr;
    // Limits are parameters on the wire they came with, so they mean nothing on another one. The
    // same wire keeps its part.
    if (given.wire != wire)
      given.limits = {};
    // A new support given this way stays the caller's. One that was already there keeps the
    // ownership settled earlier.
    if (given.support != support)
      Own(support, false);
    given.wire = wire;
    given.support = support;
  }
  return 0;
}

// Settings

int VEXKyBlendOper::SetBlendType(int type) {
  if (type == _currentType)
    return _requestedType;
  // Type 1 needs borders that run along isoparametric curves. It gives way to 0 when both curves
  // are known and at least one of them lies obliquely on its surface; curves that are not on a
  // surface don't stand against it.
  VEXCurve* const curves[] = {GetCurveFromBody(_borders[0].wire), GetCurveFromBody(_borders[1].wire)};
  const auto isOblique = [](VEXCurve* curve) {
    auto* on = dynamic_cast<VEXPCurve*>(curve);
    return on && !IsAKindOfIsopar(on);
  };
  const bool isImpossible = type == 1 && curves[0] && curves[1] && (isOblique(curves[0]) || isOblique(curves[1]));
  return _requestedType = isImpossible ? 0 : type;
}

void VEXKyBlendOper::SetContinuity(const unsigned int codes[2]) {
  for (const int i : {0, 1})
    _borders[i].continuity = codes[i];
}

void VEXKyBlendOper::GetContinuity(unsigned int codes[2]) const {
  for (const int i : {0, 1})
    codes[i] = _borders[i].continuity;
}

unsigned int VEXKyBlendOper::GetAuthorizedContinuities(int border) const {
  if (border < 0 || border > 1)
    return 1;
  const Border& given = _borders[border];
  // A border needs a surface for more than point continuity, either its support or the one its own
  // curve lies on.
  if (!given.wire || (!given.support && !LiesOnSurface(given.wire)))
    return 1;
  // This goes by the type of the last run, so SetBlendType alone doesn't change the answer. The
  // codes are bits: type 1 gives 1 + 2 + 8 = 11, type 0 gives 1 + 4 + 16 = 21.
  return _currentType == 1 ? 1 | 2 | 8 : _currentType == 0 ? 1 | 4 | 16 : 1;
}

// Checks the end as well as the border, so the setters may use index[1] as soon as they get a
// border back.
VEXKyBlendOper::Border* VEXKyBlendOper::At(const int index[2]) {
  return index[0] >= 0 && index[0] < 2 && index[1] >= 0 && index[1] < 2 ? &_borders[index[0]] : nullptr;
}

void VEXKyBlendOper::SetTangencyTension(const int index[2], double tension) {
  if (Border* border = At(index))
    border->tangencyTensions[index[1]] = tension;
}

void VEXKyBlendOper::SetCurvatureTension(const int index[2], double tension) {
  if (Border* border = At(index))
    border->curvatureTensions[index[1]] = tension;
}

void VEXKyBlendOper::SetBorderAngle(const int index[2], int angle) {
  if (Border* border = At(index))
    border->angles[index[1]] = angle;
}

void VEXKyBlendOper::ResetTensions() {
  // These are the values a new Border starts with. Continuity, orientation and limits are left
  // alone.
  for (Border& border : _borders)
    for (const int end : {0, 1}) {
      border.tangencyTensions[end] = 1;
      border.curvatureTensions[end] = 0;
      border.angles[end] = 1;
    }
}

void VEXKyBlendOper::InvertOrientation(int border) {
  if (border == 0 || border == 1)
    _borders[border].orientation *= -1;
}

// The surface

/// The chosen part of a border, on its support; null when all of the border counts.
VEXTemporary<VEXBody> VEXKyBlendOper::MakePart(const Border& border) const {
  const VEXKyTopologicalContext context(_data);
  if (border.limits.GetStatus() != 0)
    return context.Temporary(nullptr);
  VEXCurve* curve = GetCurveFromBody(border.wire);
  // Compute calls this before its blend exists, so the failure comes out there as 3 and not as 2.
  if (!curve)
    throw VEXError("A border of a blend is a wire");
  VEXCrvLimits limits = border.limits;
  short orientation = 1;
  const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(_factory, context, 1, &curve, &limits, &orientation));
  wire->Run();
  VEXTemporary<VEXBody> part = context.Temporary(wire->GetResult());
  if (!border.support)
    return part;
  VEXLayDownOperator layDown(_factory, context, part, border.support, 1);
  layDown.Run();
  VEXBody* laid = layDown.GetResult();
  // When laying down gives nothing, or the very wire it was given, the trimmed wire goes on as the
  // part. One body thus never gets two temporaries.
  return !laid || laid == part ? std::move(part) : context.Temporary(laid);
}

void VEXKyBlendOper::Prepare(VEXTopBlend& blend, std::vector<VEXTemporary<VEXLaw>>& laws) const {
  blend.SetType(_requestedType);
  // The type is read back because the laws below follow the one the blend answers with, not the
  // one asked for.
  const int type = blend.GetType(_requestedType);
  blend.SetOption(2);
  blend.SetOption(3);
  // Makes a law between the tensions of both ends, swapped when the blend runs against the border:
  // {1, 3} gives 1 to 3 forwards and 3 to 1 backwards. Type 1 takes the first tension throughout,
  // here 1 to 1. The laws go into the caller's list so that they outlive the run that reads them.
  const auto makeLaw = [&](int border, const double tensions[2]) -> VEXLaw* {
    if (!_factory)
      return nullptr;
    const bool isForward = type == 1 || blend.GetDirection(border) > 0;
    const double from = tensions[isForward ? 0 : 1], to = type == 1 ? from : tensions[isForward ? 1 : 0];
    return laws.emplace_back(_factory->CreateLaw(0, from, 1, to));
  };
  // The blend counts borders and ends from 1, the arrays here from 0.
  for (const int i : {1, 2}) {
    const Border& border = _borders[i - 1];
    for (const int end : {1, 2})
      blend.SetBorderAngle(i, end, border.angles[end - 1]);
    // Multiplying keeps the orientation the blend has chosen and turns it round only when the
    // border holds -1.
    blend.SetOrientation(i, blend.GetOrientation(i) * border.orientation);
    const unsigned int code = border.continuity;
    // The codes 1, 2, 4 and 8 become the orders 0, 1, 1 and 2. As 2 and 4 share an order, the
    // tangency mode below tells them apart.
    if (code == 1 || code == 2 || code == 4 || code == 8)
      blend.SetContinuity(i, code == 1 ? 0 : code == 8 ? 2 : 1);
    if (code == 2 || code == 4)
      blend.SetTangencyMode(i, code == 4);
    blend.SetTangencyTension(i, makeLaw(i, border.tangencyTensions));
    blend.SetCurvatureTension(i, makeLaw(i, border.curvatureTensions));
  }
  blend.SetTolerance(_tolerance);
  blend.SetCoupling(_coupling == 1 ? 3 : 0);
  blend.SetLastOption(0);
}

int VEXKyBlendOper::Compute() {
  // The former result is let go and not erased, because it belongs to the caller.
  _result = nullptr;
  if (!_borders[0].wire || !_borders[1].wire)
    return 1;
  // Declared outside the protected run for two reasons: its type and result are read afterwards,
  // and whether it exists tells a failed blend, 2, from failed preparations, 3.
  std::unique_ptr<VEXTopBlend> blend;
  const bool isDone = VEXXHContext::Run([&] {
    // The parts and laws live in this scope, so they are there for the whole run and gone before
    // the result is segmented.
    const VEXTemporary<VEXBody> parts[] = {MakePart(_borders[0]), MakePart(_borders[1])};
    const auto wire = [&](int i) -> VEXBody* {
      if (parts[i])
        return parts[i];
      return _borders[i].wire;
    };
    std::vector<VEXTemporary<VEXLaw>> laws;
    blend.reset(VEXCreateTopBlend(_factory, _data, wire(0), wire(1), _borders[0].support, _borders[1].support));
    Prepare(*blend, laws);
    blend->Run();
  });
  if (!isDone) {
    _currentType = _requestedType;
    return blend ? 2 : 3;
  }
  _currentType = blend->GetType(_currentType);
  Segment(blend->GetResult());
  return 0;
}

void VEXKyBlendOper::Segment(VEXBody* blended) {
  const VEXKyTopologicalContext context(_data);
  // The blended body is temporary unless the segmentation hands back that same body; only then is
  // it kept. When the segmentation fails, _result stays null and Compute still answers 0.
  VEXTemporary<VEXBody> source = context.Temporary(blended);
  VEXXHContext::Run([&] {
    int report = 0;
    VEXKySegmentationOper segmentation(_factory, static_cast<VEXListPtrVEXCell*>(nullptr), blended, report, context);
    segmentation.Run();
    _result = segmentation.GetResult();
  });
  if (_result == blended)
    source.Keep();
}

// What it tells

int VEXKyBlendOper::GetReferenceCenters(VEXMathPoint centres[2]) const {
  if (!_borders[0].wire || !_borders[1].wire)
    return 1;
  const VEXKyTopologicalContext context;
  bool areFound = true;
  // A failure at one border doesn't stop the other, so one centre may be filled in although the
  // answer is 1. The ratio 0.5 is taken on the whole wire, not on its limited part.
  for (const int i : {0, 1})
    VEXXHContext::Run(
        [&] {
          areFound &= VEXPGMStaticGlobalRatio::VEXMathPointFromGR(_borders[i].wire, context, 0.5, centres[i]) == 1;
        },
        [&](const VEXError&) { areFound = false; });
  return areFound ? 0 : 1;
}

int VEXKyBlendOper::GetBlendInfo(int& faces, int& patches, int& orderU, int& orderV) const {
  VEXListPtrVEXCell cells;
  if (_result)
    _result->GetAllCells(cells, 2);
  faces = cells.Size();
  patches = 0;
  // The orders stay -1 unless the result is a single face on a NURBS surface. An order is the
  // degree plus one, so degree 5 gives 6.
  orderU = orderV = -1;
  for (VEXCell* cell : cells) {
    const VEXSurface* surface = static_cast<VEXFace*>(cell)->GetSurface();
    patches += surface->GetNumberOfPatchesU() * surface->GetNumberOfPatchesV();
    if (faces == 1 && dynamic_cast<const VEXNurbsSurface*>(surface)) {
      orderU = surface->GetKnotVectorU()->GetDegree() + 1;
      orderV = surface->GetKnotVectorV()->GetDegree() + 1;
    }
  }
  return 0;
}
