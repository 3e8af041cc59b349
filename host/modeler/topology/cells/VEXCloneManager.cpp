/*
 * Clones added geometry into a factory, optionally with a transformation. Add collects sources,
 * Run clones them in that order, and ReadImage and WriteReport then answer from the last run.
 * Bodies, domains and cells go through one VEXCellCopies, which keeps shared parts shared; loose
 * points, surfaces and curves are transformed here and remembered in images.
 */
#include "VEXCloneManager.h"

#include <map>

#include "VEXCellCopies.h"
#include "VEXTemporary.h"

struct VEXCloneManager::State {
  VEXGeoFactory* factory;
  gp_Trsf move;
  std::vector<VEXGeometry_var> added;
  std::unique_ptr<VEXCellCopies> copies;
  // Run also enters each added source with its clone, so a source added twice is cloned once.
  std::map<const VEXGeometry*, VEXGeometry_var> images; // of what is no cell

  VEXGeometry* Clone(VEXGeometry* source);
  VEXSurface* CloneSurface(VEXSurface*); // not held
  VEXBody* CloneBody(const VEXBody*);
};

namespace {

gp_Trsf ToKernel(const VEXMathTransformation& t) {
  const VEXMathVector &x = t.GetColumn(0), &y = t.GetColumn(1), &z = t.GetColumn(2), &m = t.GetTranslation();
  return VEXGuard([&] {
    gp_Trsf move; // only motions, mirrors and even scaling keep shapes what they are
    move.SetValues(x.x, y.x, z.x, m.x, x.y, y.y, z.y, m.y, x.z, y.z, z.z, m.z);
    // SetValues makes the matrix a rotation with one scale factor, so a distortion shows as an
    // axis that misses its column. Scaling by 2, 1 and 1 gives a common factor of about 1.26; x
    // then arrives at 1.26 instead of 2 and the transformation is refused. Scaling by 2 in all
    // directions passes.
    for (const auto& [v, axis] : {std::pair(x, gp::DX()), std::pair(y, gp::DY()), std::pair(z, gp::DZ())})
      if ((VEXFromKernel(gp_Vec(axis).Transformed(move)) - v).Norm() > 1e-6 * (1 + v.Norm()))
        throw VEXError("Bodies cannot be distorted");
    return t.IsIdentity() ? gp_Trsf() : move;
  });
}

} // namespace

VEXCloneManager::VEXCloneManager(VEXGeoFactory* factory, VEXCloneManagerType, VEXSoftwareConfiguration*)
    : _state(new State{factory}) {}
VEXCloneManager::VEXCloneManager(const VEXMathTransformation& move, VEXGeoFactory* factory)
    : _state(new State{factory, ToKernel(move)}) {}
VEXCloneManager::~VEXCloneManager() = default;

void VEXCloneManager::Add(VEXGeometry* source) {
  if (source)
    _state->added.emplace_back(source);
}

VEXBody* VEXCloneManager::State::CloneBody(const VEXBody* source) {
  VEXTemporary<VEXBody> clone(factory->CreateBody());
  for (int i = 1; i <= source->GetNumberOfDomains(); ++i)
    clone->AddDomain(copies->Copy(factory, source->GetDomain(i)));
  clone->SetExact(source->IsExact());
  return clone.Keep();
}

VEXSurface* VEXCloneManager::State::CloneSurface(VEXSurface* source) {
  VEXGeometry_var& image = images[source];
  // Several curves on one surface get the same image, made with the first of them.
  if (!image) {
    image = VEXWrap(factory, Handle(Geom_Surface)::DownCast(VEXKernelSurface(source)->Transformed(move)));
    VEXCopyMargins(source, image);
  }
  return static_cast<VEXSurface*>(static_cast<VEXGeometry*>(image));
}

VEXGeometry* VEXCloneManager::State::Clone(VEXGeometry* source) {
  // What was already copied as part of an earlier body or cell is returned as it is, so the clone
  // of a loose face is the one in the cloned body.
  if (VEXGeometry* known = copies->Find(source))
    return known;
  if (const auto* body = dynamic_cast<VEXBody*>(source))
    return CloneBody(body);
  if (const auto* domain = dynamic_cast<VEXDomain*>(source))
    return factory->Hold<VEXDomain>(copies->Copy(factory, domain));
  if (const auto* cell = dynamic_cast<VEXCell*>(source))
    return factory->Hold<VEXCell>(copies->Copy(factory, cell));
  if (const auto* point = dynamic_cast<VEXPoint*>(source))
    return factory->CreatePoint(VEXFromKernel(VEXToKernel(point->GetMathPoint()).Transformed(move)));
  if (auto* surface = dynamic_cast<VEXSurface*>(source))
    return factory->Hold<VEXSurface>(CloneSurface(surface));
  if (auto* curve = dynamic_cast<VEXCurve*>(source)) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    VEXCurve_var made;
    if (auto* on = dynamic_cast<VEXPCurve*>(curve->GetReferenceCurve())) {
      // The curve itself is copied without the move, because the surface under it carries that. A
      // surface already copied with a cell is preferred, so the curve lies on the same one as the
      // copied faces.
      auto* known = static_cast<VEXSurface*>(copies->Find(on->GetSurface()));
      made = VEXWrap(factory, Handle(Geom2d_Curve)::DownCast(VEXKernelCurve2d(on)->Copy()),
                     known ? known : CloneSurface(on->GetSurface()));
    } else {
      made = VEXWrap(factory, Handle(Geom_Curve)::DownCast(VEXKernelCurve(curve)->Transformed(move)));
    }
    made->SetLimits(limits);
    VEXCopyMargins(curve->GetReferenceCurve(), made);
    return factory->Hold<VEXCurve>(made);
  }
  return nullptr;
}

int VEXCloneManager::Run() {
  // Each run starts with empty maps and makes new clones of everything added so far.
  _state->copies = std::make_unique<VEXCellCopies>(VEXShapeCopier::Geometry::Copy, _state->move);
  _state->images.clear();
  VEXGuard([this] {
    for (VEXGeometry* source : _state->added)
      if (const auto known = _state->images.find(source); known != _state->images.end())
        _state->factory->Hold<VEXGeometry>(known->second);
      else if (VEXGeometry* image = _state->Clone(source))
        _state->images.emplace(source, image);
  });
  return 0;
}

VEXGeometry* VEXCloneManager::ReadImage(const VEXGeometry* source) const {
  const auto found = _state->images.find(source);
  if (found != _state->images.end())
    return found->second;
  // Parts of added bodies, such as faces or their surfaces, are not in images but are found here.
  // Before the first run there are no copies and the answer is null.
  return _state->copies ? _state->copies->Find(source) : nullptr;
}

void VEXCloneManager::WriteReport(VEXHDKJournalList* journal, int, int) const {
  // Loose points, surfaces and curves are not reported, as the copies list cells alone.
  if (_state->copies)
    _state->copies->Report(journal);
}
