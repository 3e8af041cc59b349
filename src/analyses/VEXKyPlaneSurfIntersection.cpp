#include "VEXKyPlaneSurfIntersection.h"

#include "VEXCloneManager.h"
#include "VEXCrvFittingToNurbsCrv.h"
#include "VEXIntersectionSurSur.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXXHContext.h"

/// A plane that moves through a surface.
class VEXKyPlaneSurfIntersection::Cut {
public:
  Cut(VEXSurface* surface, VEXTopData& data)
      : _surface(surface), _plane(surface->GetContainer()->CreatePlane(VEXMathPlane())),
        _configuration(data.GetSoftwareConfiguration()) {}
  void SetLimits(const VEXSurLimits& limits) { _limits = limits; }

  /// The curves on the surface; they go with the list, unless they are kept.
  std::vector<VEXTemporary<VEXPCurve>> Find(const VEXMathPlane& at) {
    _plane->SetMathPlane(at);
    if (!_meeting) {
      auto* flat = dynamic_cast<VEXPlane*>(_surface);
      VEXPlane* plane = _plane;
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
  std::unique_ptr<VEXIntersectionSurSur> _meeting;
};

void VEXKyPlaneSurfIntersection::RemoveIntersection() {
  for (VEXPCurve* curve : _curves)
    if (VEXGeoFactory* factory = curve->GetContainer())
      factory->Remove(curve);
  _curves.RemoveAll();
  _newCurves.RemoveAll();
  for (VEXMathPlane* plane : _planesForCurves)
    delete plane;
  _planesForCurves.RemoveAll();
}

void VEXKyPlaneSurfIntersection::Add(VEXPCurve* curve, const VEXMathPlane& plane) {
  _curves.Append(curve);
  _newCurves.Append(curve);
  _planesForCurves.Append(new VEXMathPlane(plane));
}

void VEXKyPlaneSurfIntersection::Update(VEXKySetOfPlanes* planes) {
  RemoveIntersection();
  const std::unique_ptr<VEXListValVEXBaseUnknown_var> bodies(_datum->GetObjects(VEXBody::ClassName()));
  const VEXBody_var body = bodies ? VEXBody_var((*bodies)[1]) : VEXBody_var();
  if (!body || !planes)
    return;
  const VEXKyTopologicalContext context;
  VEXTopData& data = *static_cast<VEXTopData*>(context);
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, 2);
  std::vector<VEXFace*> others;
  for (VEXCell* cell : cells) {
    auto* face = static_cast<VEXFace*>(cell);
    if (!face->GetSurface() || !face->GetSurface()->GetContainer())
      continue;
    if (IsABasicFace(face))
      CutSurface(face->GetSurface(), *planes, data);
    else
      others.push_back(face);
  }
  for (VEXFace* face : others)
    CutFace(face, *planes, data);
}

void VEXKyPlaneSurfIntersection::CutSurface(VEXSurface* surface, const VEXKySetOfPlanes& planes, VEXTopData& data) {
  Cut cut(surface, data);
  for (int i = 0; i < planes.GetNumberOfPlanes(); ++i)
    for (VEXTemporary<VEXPCurve>& curve : cut.Find(*planes.GetPlane(i)))
      Add(curve.Keep(), *planes.GetPlane(i));
}

void VEXKyPlaneSurfIntersection::CutFace(VEXFace* face, const VEXKySetOfPlanes& planes, VEXTopData& data) {
  Cut cut(face->GetSurface(), data);
  VEXXHContext::Run([&] {
    VEXSurLimits limits;
    face->GetLimits(limits);
    cut.SetLimits(limits);
  });
  for (int i = 0; i < planes.GetNumberOfPlanes(); ++i)
    VEXXHContext::Run([&] {
      for (const VEXTemporary<VEXPCurve>& curve : cut.Find(*planes.GetPlane(i)))
        TakeInside(curve, face, *planes.GetPlane(i), data);
    });
}

namespace {

/// A section as a curve of its own, from one end of the edge that shows it to the other; null where there is none.
VEXPCurve* CopyWithin(VEXEdge* piece, VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration) {
  VEXCurve* curve = dynamic_cast<VEXPCurve*>(GetFirstCurve(piece));
  VEXCrvParam start, end;
  if (!curve || !GetLimitsOfEdge(piece, curve, start, end))
    return nullptr;
  VEXCurve* copy = nullptr;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXCrvFittingToNurbsCrv> fit(
        VEXCreateCrvFittingToNurbsCrv(factory, configuration, curve, start, end, factory->GetResolution(), 0, 0));
    copy = fit->GetCurve();
  });
  if (copy == curve) {
    VEXCloneManager clones(factory, 1, configuration);
    clones.Add(curve);
    clones.Run();
    copy = static_cast<VEXCurve*>(clones.ReadImage(curve));
  }
  return dynamic_cast<VEXPCurve*>(copy);
}

} // namespace

void VEXKyPlaneSurfIntersection::TakeInside(VEXPCurve* curve, VEXFace* face, const VEXMathPlane& plane,
                                            VEXTopData& data) {
  VEXGeoFactory* factory = face->GetSurface()->GetContainer();
  VEXEdge* edge = nullptr;
  VEXBody* wire = CreateEdgeFromCurve(factory, curve, edge);
  if (!wire || !edge)
    return;
  const VEXVar<VEXEdge> kept(edge);
  wire->GetDomain(1)->RemoveCell(edge);
  factory->Remove(wire, 1);
  VEXTopologicalOperator edit(factory, &data);
  VEXXHContext::Run([&] {
    VEXEdge** parts = nullptr;
    short* codes = nullptr;
    const int number = edit.SplitEdge(edge, face, parts, codes);
    const std::unique_ptr<VEXEdge*[]> ownParts(parts);
    const std::unique_ptr<short[]> ownCodes(codes);
    for (int i = 0; i < number; ++i) {
      if (codes[i] <= 0) // inside, or on the border
        if (VEXPCurve* inside = CopyWithin(parts[i], factory, data.GetSoftwareConfiguration()))
          Add(inside, plane);
      edit.DestroyEdge(parts[i]);
    }
    edit.RecalculateTouched(face);
  });
}
