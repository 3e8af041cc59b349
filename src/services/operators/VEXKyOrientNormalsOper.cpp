/*
 * Decides for each body whether it must be turned, by looking at the normal in the middle of its
 * first face. Run clears the flags, tries the assembled skin if that is asked for, and otherwise
 * or after a failure compares directions. Both ways append to _flags in the order of the bodies,
 * and IsFlipped reads them by the same number. The bodies have to be set before the reference, and
 * both before Run.
 */
#include "VEXKyOrientNormalsOper.h"

#include <memory>

#include "VEXHybAssemble.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGeomFilter.h"
#include "VEXKyTopologicalContext.h"
#include "VEXTopMeasures.h"
#include "VEXTopologicalOperator.h"
#include "VEXXHContext.h"

VEXKyOrientNormalsOper::VEXKyOrientNormalsOper(VEXGeoFactory* factory, VEXTopData* data)
    : _factory(factory), _data(data) {}

HRESULT VEXKyOrientNormalsOper::SetSpecObjects(const VEXListValVEXISpecObject_var& features) {
  _features = features;
  return DecodeSpecs();
}

HRESULT VEXKyOrientNormalsOper::DecodeSpecs() {
  bool found = false;
  for (const VEXISpecObject_var& feature : _features)
    if (VEXBody_var body; SUCCEEDED(GetBodyFromSpec(feature, body)) && body) {
      // Adds to the bodies already there, whereas SetBodies starts afresh. A feature without a
      // body is passed over, so the numbers of bodies may differ from those of features.
      _bodies.Append(body);
      found = true;
    }
  return found ? S_OK : E_FAIL;
}

HRESULT VEXKyOrientNormalsOper::SetBodies(const VEXListPtrVEXBody& bodies) {
  _bodies.RemoveAll();
  for (VEXBody* body : bodies)
    _bodies.Append(body);
  return S_OK;
}

HRESULT VEXKyOrientNormalsOper::SetReferenceElement(int body, short orientation) {
  // With no bodies yet even 1 is refused, which is why they come first.
  if (body < 1 || body > _bodies.Size())
    return E_FAIL;
  _reference = body;
  _orientation = orientation;
  return S_OK;
}

HRESULT VEXKyOrientNormalsOper::SetAlgoState(int algorithms) {
  _algorithms = algorithms;
  return S_OK;
}

HRESULT VEXKyOrientNormalsOper::Run() {
  _flags.RemoveAll();
  if (_bodies.Size() < 2 || _reference > _bodies.Size()) // which may be one of earlier bodies
    return E_FAIL;
  // The skin fails before it has appended a flag, so the algorithm behind it starts with an empty
  // list.
  if (_algorithms & Skin)
    if (const HRESULT result = OrientNormalsWithSkinAlgo(); SUCCEEDED(result))
      return result;
  // Normal wins when both are asked for: 4 gives Barycentre, 4 + 8 = 12 gives Normal, and so does
  // Skin alone.
  return OrientNormals((_algorithms & Barycentre) && !(_algorithms & Normal) ? Barycentre : Normal);
}

unsigned char VEXKyOrientNormalsOper::IsFlipped(int body) const {
  return body < 1 || body > _flags.Size() || _flags[body] != 1;
}

void VEXKyOrientNormalsOper::SetFlag(int body, bool agrees) {
  // The reference gets its wanted orientation whatever the comparison said; with -1 it is to be
  // turned itself. Flags are appended, not placed by number, so the calls must come in the order
  // of the bodies.
  _flags.Append(body == _reference ? _orientation : agrees ? 1 : -1);
}

// Normals and centres

namespace {

/// The middle of a surface and its normal there.
struct Middle {
  VEXMathPoint centre;
  VEXMathVector normal;
};

std::optional<Middle> MiddleOf(const VEXFace* face) {
  const VEXSurface* surface = face ? face->GetSurface() : nullptr;
  if (!surface)
    return {};
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXSurParam param = surface->CreateParam(0.5, 0.5);
  if (!limits.IsContaining(param))
    param.SetParam(0.5, 0.5, limits);
  VEXXHContext::Run([&] { // the surface may go on far beyond the face
    // A positive position lies off the face, where the normal may say nothing about the face, so a
    // centre is estimated on the face itself.
    if (VEXTopologicalOperator::CalculatePosition(param, const_cast<VEXFace*>(face)) > 0)
      param = VEXCXTools::EstimateCenterParamOnFace(const_cast<VEXFace*>(face));
  });
  VEXMathDirection normal;
  if (!surface->EvalNormal(param, normal))
    return {};
  return Middle{surface->EvalPoint(param), normal};
}

VEXFace* FirstFaceOf(const VEXBody* body) {
  VEXListPtrVEXCell faces;
  if (body)
    body->GetAllCells(faces, 2);
  return static_cast<VEXFace*>(faces[1]);
}

std::optional<Middle> MiddleOf(const VEXBody* body) { return MiddleOf(FirstFaceOf(body)); }

VEXMathVector NormalOf(const VEXFace* face) {
  const std::optional<Middle> middle = MiddleOf(face);
  // The fixed fallback keeps the products of the callers defined when a face has no middle.
  return middle ? middle->normal : VEXMathVector(VEXMathI);
}

} // namespace

HRESULT VEXKyOrientNormalsOper::FindBarycenter(VEXMathPoint& barycentre) const {
  VEXMathVector sum;
  int count = 0;
  for (const VEXBody* body : _bodies)
    if (const auto middle = MiddleOf(body)) {
      // Bodies without a middle are left out of both sum and count, so centres at 0 and 4 with a
      // third body lacking one give 2, not 4 / 3.
      sum += middle->centre - VEXMathO;
      ++count;
    }
  if (count == 0)
    return E_FAIL;
  barycentre = VEXMathO + sum / count;
  return S_OK;
}

HRESULT VEXKyOrientNormalsOper::OrientNormals(Algorithm algorithm) {
  const auto reference = MiddleOf(GetReference());
  const VEXMathVector wanted = (reference ? reference->normal : VEXMathVector(VEXMathI)) * _orientation;
  VEXMathPoint barycentre;
  double outwards = 1; // or towards the barycentre
  if (algorithm == Barycentre) {
    // This fails only when no body has a middle, and then the loop below uses no centre.
    FindBarycenter(barycentre);
    VEXMathVector away = (reference ? reference->centre : VEXMathO) - barycentre;
    // With the reference at x = 6, the barycentre at x = 2 and a wanted normal along -x, the
    // product is -1 and outwards becomes -1. A body at x = 0 is then compared with -1 * (0 - 2) =
    // 2, so it has to point along +x, towards the barycentre as well.
    if (away.Normalize() * wanted < 0)
      outwards = -1;
  }
  for (int i = 1; i <= _bodies.Size(); ++i) {
    const auto middle = MiddleOf(_bodies[i]);
    const VEXMathVector along = middle && algorithm == Barycentre ? outwards * (middle->centre - barycentre) : wanted;
    // A body without a middle, or with a normal at a right angle to the direction, counts as
    // agreeing.
    SetFlag(i, !middle || middle->normal * along >= 0);
  }
  return S_OK;
}

// The skin

namespace {

/// 1 when the normal of the surface points to the outer side of the skin.
int SideOf(const VEXFace* face, const VEXDomain* skin) {
  short sense = 1;
  face->GetSurface(&sense);
  return skin->GetCellOrientation(face) * sense;
}

} // namespace

HRESULT VEXKyOrientNormalsOper::OrientNormalsWithSkinAlgo() {
  if (!_factory || !_data)
    return E_FAIL;
  VEXBody* assembled = nullptr;
  VEXListPtrVEXBody bodies;
  for (VEXBody* body : _bodies)
    bodies.Append(body);
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXHybAssemble> assembly(VEXCreateTopAssemble(_factory, _data, bodies));
    assembly->Run();
    assembled = assembly->GetResult();
  });
  const VEXKyTopologicalContext context(_data);
  // Holds the assembled body until the function returns, since skin and faces below belong to it.
  const VEXTemporary<VEXBody> result = context.Temporary(assembled);
  // Only a single domain gives one skin with one outer side for all faces; several domains fail
  // here and leave the work to the other algorithms.
  const VEXDomain* skin = assembled && assembled->GetNumberOfDomains() == 1 ? assembled->GetDomain(1) : nullptr;
  if (!skin)
    return E_FAIL;

  VEXListPtrVEXCell faces; // in the order of the bodies
  assembled->GetAllCells(faces, 2);
  VEXFace* reference = FirstFaceOf(GetReference());
  // The face with the number of the reference is a first guess, replaced below if the journal
  // leads to a face of this skin.
  const auto* inSkin = static_cast<const VEXFace*>(faces[_reference]);
  VEXListPtrVEXGeometry followed;
  VEXKyGeomFilter(_factory, _data).GetCorrespondingGeometry(reference, followed);
  for (const VEXGeometry* geometry : followed) // earlier runs have left theirs
    if (const auto* face = dynamic_cast<const VEXFace*>(geometry); face && skin->GetCellOrientation(face) != 0)
      inSkin = face;
  const VEXMathVector outside = inSkin ? NormalOf(inSkin) * SideOf(inSkin, skin) : VEXMathVector(VEXMathI);
  // Here side is 1 if the reference, as it was before assembling, points to the outer side, and -1
  // if it points inwards; a wanted orientation of -1 reverses that.
  const int side = (outside * NormalOf(reference) < 0 ? -1 : 1) * _orientation;
  for (int i = 1; i <= std::min(faces.Size(), _bodies.Size()); ++i) {
    const auto* face = static_cast<const VEXFace*>(faces[i]);
    // The product of the two normals makes up for a face that the assembly turned. With side 1,
    // SideOf -1 and opposed normals the result is positive, so the original body agrees; with
    // equal normals it must be turned.
    SetFlag(i, side * SideOf(face, skin) * (NormalOf(face) * NormalOf(FirstFaceOf(_bodies[i]))) >= 0);
  }
  return _flags.Size() > 0 ? S_OK : E_FAIL;
}
