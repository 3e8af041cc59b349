/*
 * Builds a curve feature from a list of points. Build reads the point features in order, adds the
 * tangent and the centre of curvature that callers have switched on, and hands them to a quintic
 * interpolation, whose curve becomes an edge and then the body of the feature. The directions are
 * objects of their own, made when first asked for and kept by the face of the feature. Callers
 * change them through their interface, and the former values go into the transaction of the curve.
 * The start-up declaration at the end ties Build to the feature type.
 */
#include <optional>

#include "VEXCrvQuinticInterpolation.h"
#include "VEXError.h"
#include "VEXFeatureFace.h"
#include "VEXFeatureOf.h"
#include "VEXIKy3DCurve.h"
#include "VEXPartContainer.h"
#include "VEXSpecTransaction.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"

namespace {

constexpr char CurveType[] = "Ky3DCurveFeature", Points[] = "Points";

/// A change can be undone together with that of the curve.
class DirectionOfCurve : public VEXClass<DirectionOfCurve, VEXIKyDirectionOnGeom> {
public:
  explicit DirectionOfCurve(VEXSpecObject* curve) : _curve(curve) {}
  void Forget() { _curve = nullptr; } // the curve is gone
  int GetState() override { return _now.state; }
  HRESULT SetState(int state) override { return Change(&Values::state, state); }
  HRESULT GetVector(VEXMathVector& vector) override { return vector = _now.vector, S_OK; }
  HRESULT SetVector(const VEXMathVector& vector) override { return Change(&Values::vector, vector); }
  HRESULT SetSupport(const VEXISpecObject_var& support) override { return Change(&Values::support, support); }
  HRESULT SetPoint(const VEXISpecObject_var& point) override { return Change(&Values::point, point); }
  HRESULT SetOrder(int order) override { return Change(&Values::order, order); }
  HRESULT SetActive(int active) override { return Change(&Values::active, active); }
  // A new direction has state 0 and active 0, so it does not bind the curve until a caller has set
  // both. A zero vector does not count either, as FindCentre divides by the squared length of the
  // tangent.
  bool Counts() const { return _now.state == 1 && _now.active && _now.vector.SquareNorm() > 0; }

private:
  struct Values {
    int state = 0, order = 1, active = 0;
    VEXMathVector vector{1, 0, 0};
    VEXISpecObject_var support, point;
  };
  // The values are recorded as a whole while they are still the former ones, so recording has to
  // come before the assignment. Without a curve the change is made but not recorded.
  template <class T> HRESULT Change(T Values::*member, const T& value) {
    if (_curve) // which keeps this
      VEXSpecTransaction::RecordValue(*_curve, _now);
    _now.*member = value;
    return S_OK;
  }
  VEXSpecObject* _curve;
  Values _now;
};

class CurveThroughPoints : public VEXFeatureFace<CurveThroughPoints, VEXIKy3DCurve> {
public:
  static constexpr const char* Extends = CurveType;
  // Callers may hold a direction longer than the curve lives. Its plain pointer is cleared here,
  // or a later change would be recorded on a feature that is gone.
  ~CurveThroughPoints() override {
    for (auto& [place, direction] : _directions)
      direction->Forget();
  }
  int GetNumberOfPoints() override { return static_cast<int>(GetPoints().size()); }
  // Points count from 1; any other number gives null.
  VEXBaseUnknown_var GetPoint(int point) override {
    return Has(point) ? VEXBaseUnknown_var(GetPoints()[static_cast<std::size_t>(point - 1)]) : VEXBaseUnknown_var();
  }
  VEXIKyDirectionOnGeom_var GetTangent(int point) override { return Get(point, 0); }
  VEXIKyDirectionOnGeom_var GetCurvature(int point) override { return Get(point, 1); }

  void Build() {
    std::vector<VEXCrvQuinticInterpolation::Point> points;
    for (int i = 1; i <= GetNumberOfPoints(); ++i) {
      // Null also where the listed feature is no point. The error comes before SetBody, so the
      // former body is not replaced.
      const VEXVar<VEXPoint> point(GetPoint(i));
      if (!point)
        throw VEXError("A point of the curve is gone.");
      points.push_back({point->GetMathPoint(), std::nullopt, FindTangent(i), FindCentre(i)});
    }
    VEXGeoFactory* factory = Feature().GetPartContainer()->GetGeoFactory();
    VEXCrvQuinticInterpolation interpolation(nullptr, points);
    interpolation.Run();
    const VEXTemporary<VEXNurbsCurve> curve(interpolation.GetCurve(factory));
    if (!curve)
      throw VEXError("No curve leads through these points.");
    VEXTopData data;
    VEXEdgeOperator edge(factory, &data, curve);
    edge.Run();
    Feature().SetBody(edge.GetResult());
  }

private:
  const std::vector<VEXISpecObject_var>& GetPoints() const { return Feature().GetAttribute(Points)->values; }
  bool Has(int point) { return point >= 1 && point <= GetNumberOfPoints(); }
  // Kind 0 is the tangent, 1 the curvature. The key is the place in the list and not the point
  // feature, so a direction stays with its number when the list changes.
  VEXVar<DirectionOfCurve> Get(int point, int kind) {
    if (!Has(point))
      return {};
    auto& directions = _directions[{point, kind}];
    if (!directions)
      directions = VEXVar<DirectionOfCurve>::Take(new DirectionOfCurve(&Feature()));
    return directions;
  }
  // The number must be in range, as Get answers null otherwise. A direction made by this call has
  // its defaults and does not count.
  std::optional<VEXMathVector> FindTangent(int point) {
    VEXMathVector tangent;
    const VEXVar<DirectionOfCurve> direction = Get(point, 0);
    direction->GetVector(tangent);
    return direction->Counts() ? std::optional(tangent) : std::nullopt;
  }
  /// Of the curvature that the two derivatives make together.
  std::optional<VEXMathVector> FindCentre(int point) {
    const std::optional<VEXMathVector> tangent = FindTangent(point);
    const VEXVar<DirectionOfCurve> direction = Get(point, 1);
    if (!tangent || !direction->Counts())
      return std::nullopt;
    VEXMathVector second;
    direction->GetVector(second);
    // Takes away the part of the second derivative that runs along the tangent. With tangent
    // (2,0,0) and second (3,4,0) the factor is 6/4 = 1.5, which leaves (0,4,0).
    const VEXMathVector aside = second - *tangent * (second * *tangent / tangent->SquareNorm());
    if (aside.Norm() <= 1e-9 * second.Norm())
      return std::nullopt; // it runs straight there
    // The offset from the point to the centre, as long as the radius. In the example above it is
    // (0,4,0) * 4/16 = (0,1,0), a radius of 1.
    return aside * (tangent->SquareNorm() / aside.SquareNorm());
  }

  std::map<std::pair<int, int>, VEXVar<DirectionOfCurve>> _directions;
};

const VEXStartUp& declaredCurve = [] {
  constexpr char superType[] = "KyFeatureSuperType", catalogue[] = "VEXKyFeaturesStartUps.feat";
  VEXStartUp::Declare(superType, catalogue);
  return std::ref(VEXStartUp::Declare(CurveType, catalogue, superType)
                      .Attribute(Points, VEXSpecObject::Attribute::List, 1)
                      .Build([](VEXSpecObject& feature) {
                        const VEXIKy3DCurve_var curve(&feature);
                        // The cast holds because boundCurve binds CurveThroughPoints to this
                        // interface for the curve type.
                        static_cast<CurveThroughPoints*>(static_cast<VEXIKy3DCurve*>(curve))->Build();
                      }));
}();
const VEXFillDictionary boundCurve = VEXBind<CurveThroughPoints, VEXIKy3DCurve>();

} // namespace
