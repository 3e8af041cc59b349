/*
 * Keeps the settings of the deformation engine and what belongs to each mesh. Settings with an id
 * share one array, in which support and filter are turned from button numbers into codes on the
 * way in; the rest have members of their own. Data of the meshes lies in parallel lists under the
 * same mesh number, and inserting or removing a mesh shifts them all together. Most getters just
 * copy out, but the geometry of a mesh with a support element is worked out anew at each request.
 */
#include "VEXKyCPParameters.h"

#include <array>
#include <iterator>
#include <map>
#include <optional>

#include "VEXKyCPButtons.h"
#include "VEXKyCPPerMesh.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXTemporary.h"

namespace {

// Tells which ids have a stored value; SetParameter and GetParameter refuse the others. It also
// guards the index into `_values`, whose last slot is the upper bound here.
constexpr bool IsKept(int id) {
  return id >= VEXKyCPSupportId && id <= VEXKyCPHarmonizationPlaneId && id != VEXKyCPSelectAllId &&
         id != VEXKyCPSelectNoneId && id != 9 && id != VEXKyCPSmoothId && id != 13 && id != VEXKyCPLineProjectionId &&
         id != VEXKyCPPlaneProjectionId;
}

// Writes two entries and advances `count` by two, so the caller must have room for both. `way` is
// a copy because Normalize changes it.
void GiveBothWays(VEXMathVector way, VEXMathVector* directions, short& count) {
  directions[count++] = way.Normalize();
  directions[count++] = VEXMathVector(-way).Normalize();
}

class VEXKyCPParametersImpl : public VEXKyCPParameters {
public:
  HRESULT SetParameter(int id, int value) override;
  // For support and filter this gives the decoded code, not the button number that was set.
  HRESULT GetParameter(int id, int& value) const override { return IsKept(id) ? Read(_values[id], value) : E_FAIL; }

  HRESULT SetSelection(int mesh, VEXKyPTSelection* selection) override { return _selections.Set(mesh, selection); }
  // A mesh whose selection is null answers E_FAIL too, and later ones don't move down.
  HRESULT RemoveSelection(int mesh) override { return _selections[mesh] ? _selections.Remove(mesh) : E_FAIL; }
  HRESULT GetSelection(int mesh, VEXKyPTSelection*& selection) const override {
    Selection_var found;
    const HRESULT result = _selections.Get(mesh, found);
    // Give passes the reference held by `found` on to the caller. On failure the caller's pointer
    // isn't touched, so it should start as null.
    if (SUCCEEDED(result))
      selection = found.Give();
    return result;
  }

  HRESULT GetNumberOfElements(int& number) const override { return Read(_elements.Size(), number); }

  HRESULT SetManipulationDirection(const VEXMathVector*, short index) override;
  HRESULT GetManipulationDirection(VEXMathVector& direction, short& index) const override {
    // Without a direction neither output is written, so the index -1 is never read from here.
    return _direction ? Read(*_direction, direction), Read(_directionIndex, index) : E_FAIL;
  }

  HRESULT SetElement(int mesh, const VEXISpecObject_var& element) override { return _elements.Set(mesh, element); }
  HRESULT RemoveElement(int mesh) override { return _elements.Remove(mesh); }
  HRESULT GetElement(int mesh, VEXISpecObject_var& element) const override { return _elements.Get(mesh, element); }

  HRESULT SetGeometry(int mesh, VEXGeometry* geometry) override { return _geometries.SetInPlace(mesh, geometry); }
  HRESULT SetSupportElement(int mesh, const VEXISpecObject_var& element) override {
    return _supportElements.SetInPlace(mesh, element);
  }
  HRESULT GetGeometry(int mesh, VEXGeometry*&) const override;

  HRESULT SetContinuityLevels(int mesh, int first, int second, int third, int fourth) override {
    return _levels.Set(mesh, {first, second, third, fourth});
  }
  HRESULT GetContinuityLevels(int mesh, int& first, int& second, int& third, int& fourth) const override;
  HRESULT RemoveContinuityLevels(int mesh) override { return _levels.Remove(mesh); }

  HRESULT SetDirectionGrids(int mesh, const VEXMathGridOfVectors* first, const VEXMathGridOfVectors* second) override;
  HRESULT GetElementDirections(int mesh, int row, int column, int support, VEXMathVector* directions,
                               short& count) const override;
  HRESULT RemoveDirectionGrids() override;

  HRESULT SetTension(double tension) override { return Read(tension, _tension); }
  HRESULT GetTension(double& tension) const override { return Read(_tension, tension); }
  HRESULT SetSymmetryPlane(const VEXBaseUnknown_var& plane) override { return Read(plane, _symmetryPlane); }
  HRESULT GetSymmetryPlane(VEXBaseUnknown_var& plane) const override {
    return _symmetryPlane ? Read(_symmetryPlane, plane) : E_FAIL;
  }
  HRESULT SetReferenceIndices(int row, int column) override { return _row = row, _column = column, S_OK; }
  HRESULT GetReferenceIndices(int& row, int& column) const override { return row = _row, column = _column, S_OK; }

  // The stored mode is only hidden, not cleared: it counts again as soon as the support changes to
  // one outside this range.
  HRESULT GetGlobalMode(int& mode) const override {
    const int support = _values[VEXKyCPSupportId];
    const bool isEachItsOwn = support >= VEXKyMeshLines && support <= VEXKyElementTangent;
    return Read(isEachItsOwn ? 0 : _values[VEXKyCPGlobalId], mode);
  }
  HRESULT GetSnapMode(unsigned char& snaps) const override { return Read(_snaps, snaps); }
  HRESULT SetSnapMode(unsigned char snaps) override { return Read(snaps, _snaps); }
  HRESULT GetFirstFactor(double& factor) const override { return Read(_firstFactor, factor); }
  HRESULT SetFirstFactor(double factor) override { return Read(factor, _firstFactor); }
  HRESULT GetSecondFactor(double& factor) const override { return Read(_secondFactor, factor); }
  HRESULT SetSecondFactor(double factor) override { return Read(factor, _secondFactor); }
  HRESULT GetLawShape(double& shape) const override { return Read(_lawShape, shape); }
  HRESULT SetLawShape(double shape) override { return Read(shape, _lawShape); }

  HRESULT InsertMesh(int mesh) override {
    EachList([mesh](auto& list) { list.MakeRoom(mesh); });
    return mesh >= 1 ? S_OK : E_FAIL;
  }
  HRESULT RemoveMesh(int mesh) override {
    // `|=` doesn't stop at the first success, so every list drops its entry. One list that had the
    // mesh is enough for S_OK.
    bool isThere = false;
    EachList([&](auto& list) { isThere |= SUCCEEDED(list.Remove(mesh)); });
    return isThere ? S_OK : E_FAIL;
  }

private:
  using Selection_var = VEXVar<VEXKyPTSelection>;
  struct Levels {
    int first = VEXKyCPFreeLevel, second = VEXKyCPFreeLevel, third = VEXKyCPFreeLevel, fourth = VEXKyCPFreeLevel;
  };

  // Copies and answers S_OK. Setters use it as well, with the member as `to`.
  template <class T> static HRESULT Read(const T& from, T& to) { return to = from, S_OK; }
  // A new list by mesh has to be added here, or its entries would keep their old numbers when a
  // mesh is inserted or removed.
  template <class F> void EachList(F act) {
    act(_elements), act(_supportElements), act(_geometries), act(_selections), act(_levels);
    act(_firstDirections), act(_secondDirections);
  }

  // Indexed by parameter id and zero unless set below. The defaults for support and filter are
  // codes already, as they don't pass through SetParameter.
  std::array<int, VEXKyCPHarmonizationPlaneId + 1> _values = [] {
    std::array<int, VEXKyCPHarmonizationPlaneId + 1> values{};
    values[VEXKyCPSupportId] = VEXKyCompassNormal;
    values[VEXKyCPCrossDiffusionLawId] = VEXKyCPNoLaw;
    values[VEXKyCPFilterId] = VEXKyPointsOnly;
    values[VEXKyCPLinkLawsId] = 2;
    return values;
  }();
  VEXKyCPPerMesh<VEXISpecObject_var> _elements, _supportElements;
  VEXKyCPPerMesh<VEXVar<VEXGeometry>> _geometries;
  // Mutable because GetGeometry is const and yet has to keep what it hands out alive.
  mutable std::map<int, VEXTemporary<VEXGeometry>> _made; // of elements that show a part of their geometry alone
  VEXKyCPPerMesh<Selection_var> _selections;
  VEXKyCPPerMesh<Levels> _levels;
  VEXKyCPPerMesh<VEXMathGridOfVectors> _firstDirections, _secondDirections;
  // Empty while nothing is pulled.
  std::optional<VEXMathVector> _direction;
  short _directionIndex = -1;
  int _row = 0, _column = 0;
  double _tension = 0.5, _firstFactor = 0, _secondFactor = 0, _lawShape = 0;
  VEXBaseUnknown_var _symmetryPlane;
  unsigned char _snaps = 0;
};

HRESULT VEXKyCPParametersImpl::SetParameter(int id, int value) {
  if (!IsKept(id))
    return E_FAIL;
  // The value is an index into the table: 0 stores its first code, and one below 0 or past the end
  // answers E_FAIL and leaves the old code.
  const auto decode = [&](const auto& codes) {
    return value >= 0 && value < static_cast<int>(std::size(codes)) ? Read(codes[value], _values[id]) : E_FAIL;
  };
  if (id == VEXKyCPSupportId)
    return decode(VEXKyCPSupportOfButton);
  if (id == VEXKyCPFilterId)
    return decode(VEXKyCPFilterOfButton);
  return Read(value, _values[id]);
}

HRESULT VEXKyCPParametersImpl::SetManipulationDirection(const VEXMathVector* direction, short index) {
  if (!direction)
    return _direction.reset(), _directionIndex = -1, S_OK;
  // After a null, (0,0,2) is stored as it is; (0,3,0) set next becomes (0,1,0). Another null makes
  // the following one the first again.
  _direction = _direction ? VEXMathVector(*direction).Normalize() : *direction;
  return Read(index, _directionIndex);
}

HRESULT VEXKyCPParametersImpl::GetGeometry(int mesh, VEXGeometry*& geometry) const {
  if (_supportElements.Has(mesh) && _elements.Has(mesh)) {
    VEXGeometry* found = nullptr;
    const HRESULT result = GetGeometryFromSpec(_elements[mesh], found, 1, 0);
    // Leaves before the erase, so a failure keeps the geometry handed out earlier.
    if (FAILED(result))
      return result;
    // Lets go of what the last call for this mesh made, so a pointer from that call must not be
    // used after this one. The erase is needed as emplace doesn't replace an existing entry. Only
    // S_OK means the geometry is to be owned here; with other successes it is just passed on.
    _made.erase(mesh);
    if (result == S_OK)
      _made.emplace(mesh, found);
    return Read(found, geometry);
  }
  return _geometries.Has(mesh) ? Read<VEXGeometry*>(_geometries[mesh], geometry) : E_FAIL;
}

HRESULT VEXKyCPParametersImpl::GetContinuityLevels(int mesh, int& first, int& second, int& third, int& fourth) const {
  if (!_levels.Has(mesh))
    return E_FAIL;
  const Levels& levels = _levels[mesh];
  first = levels.first, second = levels.second, third = levels.third, fourth = levels.fourth;
  return S_OK;
}

HRESULT VEXKyCPParametersImpl::SetDirectionGrids(int mesh, const VEXMathGridOfVectors* first,
                                                 const VEXMathGridOfVectors* second) {
  if (first)
    _firstDirections.SetInPlace(mesh, *first);
  if (second)
    _secondDirections.SetInPlace(mesh, *second);
  return S_OK;
}

// The first grid is required: without its vector the call fails before `count` or `directions`
// change. A vector (0,0,2) gives (0,0,1) and (0,0,-1), so `count` is 2. For the tangent support a
// vector of the second grid adds two more; if that is missing, the two still count as success.
HRESULT VEXKyCPParametersImpl::GetElementDirections(int mesh, int row, int column, int support,
                                                    VEXMathVector* directions, short& count) const {
  VEXMathVector way;
  if (!_firstDirections.Has(mesh) || !_firstDirections[mesh].GetVector(row, column, way))
    return E_FAIL;
  count = 0;
  GiveBothWays(way, directions, count);
  if (support == VEXKyElementTangent && _secondDirections.Has(mesh) &&
      _secondDirections[mesh].GetVector(row, column, way))
    GiveBothWays(way, directions, count);
  return S_OK;
}

HRESULT VEXKyCPParametersImpl::RemoveDirectionGrids() {
  _firstDirections.RemoveAll();
  _secondDirections.RemoveAll();
  return S_OK;
}

} // namespace

VEXKyCPParameters* VEXCreateKyCPParameters() { return new VEXKyCPParametersImpl; }
