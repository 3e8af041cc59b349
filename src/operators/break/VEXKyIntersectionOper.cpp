/*
 * Finds what two bodies share, either where they meet in space or where they cover each other
 * along a direction. The dimensions and their order decide the way: a direct intersection, or a
 * projection of the body of lower dimension onto the other. Along a direction the direct way first
 * flattens both bodies onto a plane across it, and the common result lies there. The results on
 * the two given bodies are derived from the common one on first demand and kept until the next
 * Run.
 */
#include "VEXKyIntersectionOper.h"

#include <cstdlib>
#include <memory>

#include "VEXHybIntersect.h"
#include "VEXHybProject.h"
#include "VEXKyBodyTools.h"
#include "VEXKyTopologyServices.h"
#include "VEXLayDownOperator.h"
#include "VEXPlane.h"
#include "VEXTemporary.h"
#include "VEXXHContext.h"

namespace {

// The cells are cast without a check, so the domain must consist of edges.
double LengthOf(const VEXDomain* wire) {
  double length = 0;
  for (int i = 1; i <= wire->GetNumberOfCells(); ++i)
    length += static_cast<const VEXEdge*>(wire->GetCell(i))->GetLength();
  return length;
}

class VEXKyIntersectionOperImpl : public VEXKyIntersectionOper {
public:
  VEXKyIntersectionOperImpl(VEXGeoFactory* factory, VEXTopData* data)
      : VEXKyIntersectionOper(factory, data), _factory(factory) {}
  // The result is dropped here because the factory handle and the base with its top data are
  // destroyed only after this body.
  ~VEXKyIntersectionOperImpl() override { DropResult(); }

  HRESULT SetFirstBody(const VEXBody* body) { return Store(body, _first); }
  HRESULT SetSecondBody(const VEXBody* body) { return Store(body, _second); }
  /// Without a direction bodies meet in space.
  void SeeAlong(const VEXMathDirection*);

  int Run() override;
  using VEXTopOperator::GetResult;
  HRESULT GetResultOnFirstBody(VEXBody*& result) override { return GetResultOn(_first, _onFirst, result); }
  HRESULT GetResultOnSecondBody(VEXBody*& result) override { return GetResultOn(_second, _onSecond, result); }
  HRESULT IsTrueIntersection(unsigned char& isTrue) override {
    isTrue = _isTrue;
    return S_OK;
  }

private:
  using Temporary = VEXTemporary<VEXBody>;
  static HRESULT Store(const VEXBody*, VEXBody_var&);
  VEXHDKJournalList* GetJournal() { return GetTopData()->GetJournal(); }
  Temporary Hold(VEXBody* body) { return Temporary(body, 1, GetJournal()); }
  void DropResult();

  VEXBody* Intersect(VEXBody* first, VEXBody* second);
  VEXBody* IntersectProjections();
  VEXBody* Project(VEXBody* what, VEXBody* onto);
  VEXBody* ProjectAlong(VEXBody* what, VEXBody* onto);
  bool IsOnlyPierced(const VEXDomain* stretch, const VEXBody* wires) const;
  template <class Keep> VEXBody* Filter(VEXBody*, Keep);
  HRESULT GetResultOn(VEXBody* target, VEXBody_var& known, VEXBody*& result);
  VEXBody* BringOnto(VEXBody* target);

  VEXGeoFactory_var _factory; // lives as long as the operator
  VEXBody_var _first, _second;
  VEXBody_var _onFirst, _onSecond; // their callers' bodies
  // SeeAlong clears this even when it gets no direction, so it does not tell whether _along and
  // _plane are filled.
  bool _isInSpace = true;
  std::optional<VEXMathDirection> _along;
  std::optional<Temporary> _plane; // across the direction
  unsigned char _isTrue = 0;
};

// A refused body leaves the one kept before in place.
HRESULT VEXKyIntersectionOperImpl::Store(const VEXBody* body, VEXBody_var& kept) {
  if (!body || !body->GetDomain(1))
    return E_FAIL;
  kept = const_cast<VEXBody*>(body);
  return S_OK;
}

// Without a direction the plane stays empty: bodies that would be intersected then give no result,
// and projections run with a null direction. Where the plane lies does not matter, only that it
// stands across the direction.
void VEXKyIntersectionOperImpl::SeeAlong(const VEXMathDirection* direction) {
  _isInSpace = false;
  if (!direction || !_factory)
    return;
  _along = *direction;
  const VEXTemporary<VEXPlane> plane(_factory->CreatePlane(VEXMathPlane(VEXMathPoint(), *direction)));
  VEXFace* face = nullptr;
  _plane.emplace(CreateFaceFromSurface(_factory, plane, face), 1);
}

// The temporary is destroyed after SetResult has cleared the pointer, so the operator never points
// to a body that has gone.
void VEXKyIntersectionOperImpl::DropResult() {
  const Temporary dropped = Hold(Result());
  SetResult(nullptr);
}

int VEXKyIntersectionOperImpl::Run() {
  DropResult();
  // Only the handles are cleared, as these bodies belong to the callers.
  _onFirst = _onSecond = nullptr;
  _isTrue = 0;
  const int first = DimensionOf(_first), second = DimensionOf(_second);
  // A point and a face (0 and 2) are refused, and so are two points (0 and 0); a point and a wire
  // (0 and 1) go on.
  if (std::abs(first - second) == 2 || (first == second && first != 1 && first != 2))
    return -1;
  if (!_factory || !_first || !_second)
    return 0;
  // The order of the bodies matters: a face and then a wire are intersected, while a wire and then
  // a face are intersected only if the face is exact and projected otherwise.
  const bool isDirect =
      (first == second) || (first == 2 && second == 1) || (first == 1 && second == 2 && _second->IsExact());
  VEXXHContext::Run([&] {
    if (!isDirect) {
      SetResult(second < first ? Project(_second, _first) : Project(_first, _second));
      return;
    }
    VEXBody* common = _isInSpace ? Intersect(_first, _second) : IntersectProjections();
    // The second body sets the dimension to keep. Two faces leave wires (2 - 1 = 1), a face and
    // then a wire leave points (1 - 1 = 0), and a wire and then an exact face leave wires, so mere
    // crossing points go.
    SetResult(Filter(common, [second](const VEXDomain* domain) { return domain->GetDimension() == second - 1; }));
    _isTrue = _isInSpace && Result();
  });
  return Result() != nullptr;
}

VEXBody* VEXKyIntersectionOperImpl::Intersect(VEXBody* first, VEXBody* second) {
  const std::unique_ptr<VEXHybIntersect> meeting(VEXCreateTopIntersect(_factory, GetTopData(), first, second));
  meeting->Run();
  return meeting->GetResult();
}

VEXBody* VEXKyIntersectionOperImpl::ProjectAlong(VEXBody* what, VEXBody* onto) {
  const std::unique_ptr<VEXHybProject> projection(
      VEXCreateTopProject(_factory, GetTopData(), what, onto, _along ? &*_along : nullptr));
  projection->SetExtrapolationMode(0);
  projection->Run();
  return projection->GetResult();
}

VEXBody* VEXKyIntersectionOperImpl::IntersectProjections() {
  if (!_plane)
    return nullptr;
  // Both projections are steps on the way and stay alive until the intersection has been computed.
  const Temporary first = Hold(ProjectAlong(_first, *_plane)), second = Hold(ProjectAlong(_second, *_plane));
  return first && second ? Intersect(first, second) : nullptr;
}

/// Onto a body of the next dimension. In space, what is near enough lies on it.
VEXBody* VEXKyIntersectionOperImpl::Project(VEXBody* what, VEXBody* onto) {
  const int dimension = DimensionOf(onto) - 1;
  if (!_isInSpace)
    return Filter(ProjectAlong(what, onto),
                  [=](const VEXDomain* domain) { return domain->GetDimension() == dimension; });
  const double near = _factory->GetToleranceObject().GetLengthTolerance();
  const std::unique_ptr<VEXHybProject> projection(VEXCreateTopProject(_factory, GetTopData(), what, onto));
  projection->SetMaxDistanceValue(near);
  projection->SetExtrapolationMode(0);
  projection->Run();
  // The filter asks the projection for the distance of each domain, so the projection has to
  // outlive it.
  return Filter(projection->GetResult(), [&](const VEXDomain* domain) {
    return projection->GetDistance(domain) <= near && !(domain->GetDimension() == 1 && IsOnlyPierced(domain, what));
  });
}

/// A wire that passes through a face lies near it for a short stretch, which is no part that they share.
bool VEXKyIntersectionOperImpl::IsOnlyPierced(const VEXDomain* stretch, const VEXBody* wires) const {
  const double length = LengthOf(stretch), near = _factory->GetToleranceObject().GetLengthTolerance();
  // Longer stretches count as shared without a closer look. With a resolution of 0.001 the limit
  // is 0.1.
  if (length >= 100 * _factory->GetResolution())
    return false;
  VEXMathBox place;
  stretch->GetBoundingBox(place);
  for (int i = 1; i <= wires->GetNumberOfDomains(); ++i) {
    const VEXDomain* wire = wires->GetDomain(i);
    VEXMathBox box;
    wire->GetBoundingBox(box);
    // A short stretch still counts when it is the whole of a short wire. With a tolerance of
    // 0.001, a stretch of 0.05 covers a wire of 0.051, which is within 0.052, but not one of 10.
    if (box.IsIntersecting(place, near) && LengthOf(wire) <= length + 2 * near)
      return false; // all of it lies there
  }
  return true;
}

/// Domains that do not count leave the body, which goes as well when it is empty then.
template <class Keep> VEXBody* VEXKyIntersectionOperImpl::Filter(VEXBody* body, Keep keep) {
  Temporary held = Hold(body);
  if (!body)
    return nullptr;
  // Counting down keeps the numbers of the domains still to be visited valid after a removal.
  for (int i = body->GetNumberOfDomains(); i >= 1; --i) {
    VEXDomain* domain = body->GetDomain(i);
    if (keep(domain))
      continue;
    // The cells are reported before the domain leaves the body, one list for each cell.
    if (VEXHDKJournalList* journal = GetJournal())
      for (VEXCell* cell : domain->Collect(-1)) {
        VEXListPtrVEXGeometry gone;
        gone.Append(cell);
        journal->ReportDeletion(gone);
      }
    body->RemoveDomain(domain);
  }
  return body->GetNumberOfDomains() > 0 ? held.Keep() : nullptr;
}

// The first call computes the body and later calls return the same one, until Run clears it.
// Without a common result nothing is computed and the answer is E_FAIL.
HRESULT VEXKyIntersectionOperImpl::GetResultOn(VEXBody* target, VEXBody_var& known, VEXBody*& result) {
  result = nullptr;
  if (!known && Result() && target)
    VEXXHContext::Run(
        [&] { known = DimensionOf(target) < 1 ? CopyBody(_factory, GetTopData(), target) : BringOnto(target); });
  result = known;
  return result ? S_OK : E_FAIL;
}

VEXBody* VEXKyIntersectionOperImpl::BringOnto(VEXBody* target) {
  // The common result may lie in the plane, so it is projected along the same direction to reach
  // the target.
  if (_plane)
    return ProjectAlong(Result(), target);
  const std::unique_ptr<VEXLayDownOperator> laying(VEXCreateTopLayDown(_factory, GetTopData(), Result(), target));
  laying->Run();
  VEXBody* laid = laying->GetResult();
  // Laying down may hand back the operator's own result. The caller then gets a copy, since
  // DropResult would take the original away.
  return laid == Result() ? CopyBody(_factory, GetTopData(), laid) : laid;
}

} // namespace

// A refused first body gives E_FAIL, yet the operator is created and the caller has to Remove it.
// The pointer is released in the last step, so an exception before that destroys the operator and
// leaves null.
HRESULT VEXCreateTopKyIntersectionOp(VEXGeoFactory* factory, VEXTopData* data, const VEXBody* first,
                                     const VEXBody* second, unsigned char mode, const VEXMathDirection* direction,
                                     VEXKyIntersectionOper*& created) {
  created = nullptr;
  HRESULT isFirstGood = E_FAIL;
  VEXXHContext::Run([&] {
    auto made = std::make_unique<VEXKyIntersectionOperImpl>(factory, data);
    isFirstGood = made->SetFirstBody(first);
    if (SUCCEEDED(isFirstGood))
      made->SetSecondBody(second);
    if (mode != 0)
      made->SeeAlong(direction);
    created = made.release();
  });
  return created ? isFirstGood : E_FAIL;
}

void Remove(VEXKyIntersectionOper* made) { delete made; }
