/*
 * Projects points and edges onto a cloud and supplies the object that does so.
 * VEXCreateKyCloudProjection has it made by name, asks for its interface and hands over the cloud,
 * the factory and the mean plane. A point then travels along a given direction, while an edge
 * travels towards the mean plane and comes back as a polyline.
 */
#include "VEXKyCloudProjectionImpl.h"

#include "VEXCldScan.h"
#include "VEXCldTopProjectionOper.h"
#include "VEXCloudProjectPtOnCloud.h"
#include "VEXFillDictionary.h"
#include "VEXTemporary.h"

namespace {
constexpr double reach = 25; // how far beyond its border a cloud still counts
}

HRESULT VEXKyCloudProjectionImpl::ProjectPointOnCldBody(VEXMathPoint& point, VEXMathVector& direction,
                                                        VEXMathPoint& result) {
  if (!_cloud)
    return E_FAIL;
  int number = 0;
  int* references = nullptr;
  _cloud->GetPoints(number, references);
  // The arrays are handed over to this method, so they are owned at once and freed on every
  // return.
  const std::unique_ptr<int[]> ownReferences(references);
  float* xyz = nullptr;
  _cloud->GetCoordinates(number, references, xyz);
  const std::unique_ptr<float[]> ownCoordinates(xyz);
  double from[3], way[3];
  point.GetCoord(from);
  direction.GetCoord(way);
  VEXCloudProjectPtOnCloud projection(xyz, number, from, way, reach);
  projection.Run();
  float met[3];
  if (projection.GetResult(met) != 1)
    return E_FAIL;
  result = VEXMathPointf(met);
  return S_OK;
}

HRESULT VEXKyCloudProjectionImpl::ProjectEdgeOnCldBody(VEXEdge* edge, VEXCurve*& result) {
  if (!edge || !edge->GetCurve() || !_cloud || !_factory)
    return E_FAIL;
  VEXMathBox box;
  _cloud->GetBoundingBox(box);
  VEXListPtrVEXCell edges;
  edges.Append(edge);
  // The reach is 5% of the diagonal of the cloud, at most 25: a diagonal of 200 gives 10, one of
  // 1000 gives 25.
  const VEXTemporary<VEXCldBody> projected(VEXCldTopProjectionOper(_factory).Run(
      1, 0.1, std::min(reach, 0.05 * box.GetDiagonal()), 0, 1, _cloud, GetWayToMeanPlane(*edge), edges));
  VEXListPtrVEXCldCell scans;
  if (projected)
    projected->GetCells(scans, VEXCldScan::TypeCode);
  // The list counts from 1, and the first scan alone becomes the curve. The polyline has to be
  // made while the projected body is still there.
  VEXCurve* made = scans.Size() > 0 ? CreatePolyline(*scans[1]) : nullptr;
  if (!made)
    return E_FAIL;
  result = made;
  return S_OK;
}

/// From the middle of an edge; across the plane when that lies in it.
VEXMathVector VEXKyCloudProjectionImpl::GetWayToMeanPlane(const VEXEdge& edge) const {
  VEXCrvParam start, end;
  edge.GetParams(start, end);
  const VEXCurve* curve = edge.GetCurve();
  // The middle is that of the parameters, not of the length.
  const VEXMathPoint middle = curve->EvalPoint(curve->CreateParam((start.GetParam() + end.GetParam()) / 2));
  const VEXMathVector way = _meanPlane.Project(middle) - middle;
  // A middle that already lies in the plane gives no usable way, hence the normal.
  return way.Norm() > _factory->GetResolution() ? way : _meanPlane.GetNormal();
}

VEXCurve* VEXKyCloudProjectionImpl::CreatePolyline(const VEXCldCell& scan) const {
  const int number = scan.GetNumberOfPoints();
  // A polyline needs two points, and longer scans than 9999 are refused.
  if (number < 2 || number > 9999)
    return nullptr;
  VEXMathSetOfPoints points(number);
  const VEXCldCell::Run run = scan.GetRuns()[0];
  for (int i = 0; i < number; ++i)
    points.SetPoint(i, VEXMathPointf(&run[3 * static_cast<std::size_t>(i)]));
  // Degree 1 gives straight pieces between neighbouring points: 5 points make 4 pieces.
  return _factory->CreateNurbsCurve(VEXKnotVector(1, 0, number - 1), 0, points, nullptr, 1);
}

VEXBaseUnknown* CreateBOAVEXIKyCloudProjectionVEXKyCloudProjectionImpl(VEXBaseUnknown* projection) {
  // The object answers for the interface itself, so the caller gets one more counted reference to
  // it.
  projection->AddRef();
  return projection;
}

VEXBaseUnknown* fctCreateVEXKyCloudProjectionImpl() { return new VEXKyCloudProjectionImpl; }

HRESULT VEXCreateKyCloudProjection(VEXCldBody* cloud, VEXGeoFactory* factory, VEXMathPlane& meanPlane,
                                   VEXIKyCloudProjection*& result) {
  // An interface already held would be overwritten without being released, so the variable must
  // come in null.
  if (result)
    return E_INVALIDARG;
  // The reference from the creation is dropped on return; the one from QueryInterface stays with
  // the caller.
  const auto made =
      VEXBaseUnknown_var::Take(VEXCreateExternalObject("VEXVorlineResources", "VEXKyCloudProjectionImpl"));
  if (!made)
    return E_INVALIDARG;
  void* answered = nullptr;
  const HRESULT answer = made->QueryInterface(VEXIKyCloudProjection::Id, &answered);
  result = static_cast<VEXIKyCloudProjection*>(static_cast<VEXBaseUnknown*>(answered));
  if (result) {
    result->SetCldBody(cloud);
    result->SetGeoFactory(factory);
    result->SetMeanPlaneOfCldBody(meanPlane);
  }
  return answer;
}
