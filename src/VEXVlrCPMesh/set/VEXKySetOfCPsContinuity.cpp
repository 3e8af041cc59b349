// Orders of the meshes and continuities of their borders; at the ends of curves through points these become tangents
// and curvatures.

#include "VEXIKyPointOnCurve.h"
#include "VEXKyCPFrame.h"
#include "VEXKyCPResolution.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySetOfCPs.h"
#include "VEXKyUpdateFeatures.h"
#include "VEXPoint.h"
#include "VEXQMSDumpControlPoints.h"
#include "VEXXHContext.h"

namespace {

VEXISpecObject_var GetSupportAt(const VEXIKy3DCurve_var& curve, int point) {
  const VEXIKyPointOnCurve_var onCurve = curve->GetPoint(point);
  return onCurve ? onCurve->GetSupport() : VEXISpecObject_var();
}

/// A direction that was cleared still has a vector.
bool IsHeld(const VEXIKyDirectionOnGeom_var& direction) {
  VEXMathVector vector;
  if (!direction || direction->GetState() != 1 || FAILED(direction->GetVector(vector)))
    return false;
  return std::max({std::fabs(vector.x), std::fabs(vector.y), std::fabs(vector.z)}) >= VEXKyGetPartResolution();
}

void Clear(const VEXIKyDirectionOnGeom_var& direction) {
  direction->SetVector({1, 0, 0});
  direction->SetState(0);
}

struct Bounds {
  /// An end on another curve stays there. Few points leave little freedom.
  Bounds(const VEXIKy3DCurve_var& curve, int point) {
    const int count = curve->GetNumberOfPoints();
    if (GetSupportAt(curve, point))
      minimum = 1, maximum = count == 2 ? 1 : count == 3 ? 2 : 3;
  }
  int minimum = 0, maximum = 3; // as values
};

int GetLevelOfEnd(const VEXIKy3DCurve_var& curve, int point) {
  return !GetSupportAt(curve, point)          ? VEXKyCPFreeLevel
         : IsHeld(curve->GetCurvature(point)) ? VEXKyCPCurvatureLevel
         : IsHeld(curve->GetTangent(point))   ? VEXKyCPTangentLevel
                                              : VEXKyCPPointLevel;
}

bool Evaluate(const VEXISpecObject_var& feature, const VEXMathPoint& place, VEXCrvEvalResult& result) {
  VEXCrvParam param;
  VEXBody* body = nullptr;
  double ratio = 0;
  const VEXCurve* curve = GetParamFromPt(feature, place, param, body, ratio, 0);
  return curve && VEXXHContext::Run([&] { curve->Eval(param, EvalUpToSecondDerivative, result); });
}

/// The derivatives there of the curve on which an end lies, taken the way in which the curve through the points runs:
/// held to a curve that runs against it, it would start backwards and turn in a loop.
bool EvaluateSupport(const VEXIKy3DCurve_var& curve, int point, VEXCrvEvalResult& result) {
  const VEXISpecObject_var support = GetSupportAt(curve, point);
  const VEXVar<VEXPoint> place = curve->GetPoint(point);
  VEXCrvEvalResult own;
  if (!support || !place || !Evaluate(support, place->GetMathPoint(), result))
    return false;
  if (Evaluate(curve, place->GetMathPoint(), own) && own.first * result.first < 0)
    result.first = -result.first;
  return true;
}

void Update(const VEXISpecObject_var& feature) { VEXKyUpdateFeatures({feature}, 1); }

} // namespace

// The two codings

HRESULT VEXKySetOfCPs::SwitchFromContinuityLevel(int level, int& value) {
  if (level >= VEXKyCPFreeLevel && level <= VEXKyCPThirdLevel)
    value = level + 1;
  return S_OK;
}

HRESULT VEXKySetOfCPs::SwitchToContinuityLevel(int value, int& level) {
  if (value >= 0 && value <= VEXKyCPThirdLevel + 1)
    level = value - 1;
  return S_OK;
}

// What the father reads and sets

HRESULT VEXKySetOfCPs::GetContinuityValues(const VEXISpecObject_var& feature, int& first, int& second, int& third,
                                           int& fourth) const {
  const VEXVar<VEXKyCPMesh> mesh = FindMesh(feature);
  int levels[] = {VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel};
  const HRESULT result = mesh ? mesh->GetContinuityValues(levels[0], levels[1], levels[2], levels[3]) : E_FAIL;
  if (FAILED(result))
    return result;
  int* const values[] = {&first, &second, &third, &fourth};
  for (int border = 0; border < 4; ++border)
    SwitchFromContinuityLevel(levels[border], *values[border]);
  return result;
}

HRESULT VEXKySetOfCPs::SetContinuityValues(const VEXISpecObject_var& feature, int first, int second, int third,
                                           int fourth) {
  const VEXVar<VEXKyCPMesh> mesh = FindMesh(feature);
  const auto toLevel = [](int value) {
    int level = VEXKyCPFreeLevel;
    SwitchToContinuityLevel(value, level);
    return level;
  };
  return mesh ? mesh->SetContinuityValues(toLevel(first), toLevel(second), toLevel(third), toLevel(fourth), 0) : E_FAIL;
}

HRESULT VEXKySetOfCPs::SetContinuityLevels(int first, int second, int third, int fourth, int position) {
  HRESULT result = E_FAIL;
  _edited.Each([&](int at, VEXKyCPMesh& mesh) {
    if ((position == -1 || position == at) && SUCCEEDED(mesh.SetContinuityValues(first, second, third, fourth, 0)))
      result = S_OK;
  });
  return result;
}

HRESULT VEXKySetOfCPs::GetOrderValues(const VEXISpecObject_var& feature, int& u, int& v) const {
  const VEXVar<VEXKyCPMesh> mesh = FindMesh(feature);
  return mesh ? mesh->GetOrderValues(u, v) : E_FAIL;
}

HRESULT VEXKySetOfCPs::SetOrderValues(const VEXISpecObject_var& feature, int u, int v) {
  if (const VEXVar<VEXKyCPMesh> mesh = FindMesh(feature))
    mesh->SetOrderValues(u, v);
  return S_OK;
}

// What happens at a mesh

void VEXKySetOfCPs::MeshContinuityModified(VEXCommand*, VEXNotification* notification, void* data) {
  const int position = VEXIntOfData(data);
  if (!_edited.GetParameters())
    return;
  if (position >= 1 && position <= _edited.Size()) {
    _edited.SetChanged(position);
  }
  int levels[] = {VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel};
  if (const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh)
    mesh->GetContinuityValues(levels[0], levels[1], levels[2], levels[3]);
  if (const VEXIKy3DCurve_var curve = _edited[position].feature) {
    SetContinuityOn3DCurve(curve, 1, levels[0]);
    SetContinuityOn3DCurve(curve, curve->GetNumberOfPoints(), levels[1]);
    Update(_edited[position].feature);
    RefreshMinMaxContinuities(curve, position);
  }
  if (IsLinkedBorderHeld(position, levels))
    EndGlobalMode();
  _edited.GetParameters()->SetContinuityLevels(position, levels[0], levels[1], levels[2], levels[3]);
  const auto* modified = dynamic_cast<VEXKyContinuityModifNotification*>(notification);
  if (modified && modified->GetSender()) // by a hand
    Tell(_continuityNotification);
}

bool VEXKySetOfCPs::IsLinkedBorderHeld(int position, const int (&levels)[4]) const {
  for (int border = 0; border < 4; ++border)
    if (levels[border] >= VEXKyCPPointLevel && _edited.IsBorderLinked(position, border))
      return true;
  return false;
}

/// A border can't both be held and go along with its neighbour.
void VEXKySetOfCPs::EndGlobalMode() {
  if (_edited.GetParameter(VEXKyCPGlobalId) == 0)
    return;
  _edited.GetParameters()->SetParameter(VEXKyCPGlobalId, 0);
  if (_panel)
    _panel->UncheckGlobal();
  _edited.CleanLinks();
  ForgetLastMove(); // bent anew, it would leave the neighbours behind
}

/// The net of a mesh has other points now.
void VEXKySetOfCPs::MeshDegreeModified(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  _edited.SetChanged(position);
  MeasureDeviation(position);
  if (const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh) {
    VEXMathGridOfPoints grid;
    mesh->GetPosition(grid);
    if (_edited.GetOperator())
      _edited.GetOperator()->SetGrid(position, grid);
    _edited.ComputeLinks(true);
    mesh->ModifyFeedbackRep();
    ShowCountsOfMesh(position);
    if (VEXQMSDumpControlPoints::IsDumpOn()) {
      VEXQMSDumpControlPoints dump;
      dump.SetControlPoints(position, grid, "DegreeModified");
      dump.Dump();
    }
  }
  Tell(_orderNotification);
  ForgetLastMove(); // the points it began with are no more
}

// Ends of curves through points

void VEXKySetOfCPs::SetContinuityOn3DCurve(const VEXIKy3DCurve_var& curve, int point, int level) {
  if (!curve || level < VEXKyCPPointLevel || level > VEXKyCPCurvatureLevel)
    return;
  const VEXIKyDirectionOnGeom_var tangent = curve->GetTangent(point), curvature = curve->GetCurvature(point);
  if (!tangent || !curvature)
    return;
  if (level < VEXKyCPCurvatureLevel && IsHeld(curvature))
    Clear(curvature);
  if (level == VEXKyCPPointLevel && IsHeld(tangent))
    Clear(tangent);
  const bool needsTangent = level >= VEXKyCPTangentLevel && !IsHeld(tangent);
  const bool needsCurvature = level == VEXKyCPCurvatureLevel && !IsHeld(curvature);
  VEXCrvEvalResult there;
  if (!(needsTangent || needsCurvature) || !EvaluateSupport(curve, point, there))
    return;
  const auto hold = [&](const VEXIKyDirectionOnGeom_var& direction, const VEXMathVector& vector) {
    direction->SetSupport(GetSupportAt(curve, point));
    direction->SetPoint(curve->GetPoint(point));
    direction->SetVector(vector);
    direction->SetState(1);
    direction->SetActive(1);
  };
  if (needsTangent)
    hold(tangent, there.first);
  if (needsCurvature) {
    hold(curvature, there.second);
    curvature->SetOrder(2);
  }
}

void VEXKySetOfCPs::RefreshMinMaxContinuities(const VEXIKy3DCurve_var& curve, int position) {
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
  if (!curve || !mesh)
    return;
  const Bounds start(curve, 1), end(curve, curve->GetNumberOfPoints());
  mesh->SetMaximumContinuities(start.maximum, end.maximum, 0, 0);
  mesh->SetMinimumContinuities(start.minimum, end.minimum, 0, 0);
}

void VEXKySetOfCPs::InitContinuitiesOf3DCurve(const VEXIKy3DCurve_var& curve, int position) {
  if (const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh)
    mesh->SetContinuityValues(GetLevelOfEnd(curve, 1), GetLevelOfEnd(curve, curve->GetNumberOfPoints()),
                              VEXKyCPFreeLevel, VEXKyCPFreeLevel, 1);
  RefreshMinMaxContinuities(curve, position);
}
