#pragma once

#include <memory>
#include <vector>

#include "VEXIKyDatumFactory.h"
#include "VEXKyBufferOfGeometry.h"

/// The states that a NURBS geometry, or an axis with a surface parameter, has gone through.
class VEXKyGeoBackUp {
public:
  /// The integer is the caller's and goes back and forth with the geometry.
  VEXKyGeoBackUp(VEXGeometry*, VEXISpecObject_var feature, int* integer);
  VEXKyGeoBackUp(VEXMathAxis*, VEXSurParam*);
  virtual ~VEXKyGeoBackUp() = default;
  VEXKyGeoBackUp(const VEXKyGeoBackUp&) = delete;
  VEXKyGeoBackUp& operator=(const VEXKyGeoBackUp&) = delete;

  void Save(int replaceLast); // else in place of what was undone
  void Undo(int fromLast);    // 1: whatever the present state
  void Redo();
  void Restore(); // the first state; the present one stays where it was

  // 0: of the first state, 1: of the last but one, 2: of the one before that. Null possible.
  const VEXMathGridOfPoints* GetArrayOfPoints(int which) const;
  const VEXSurParam* GetArrayOfParams(int which) const;

private:
  using Buffer = std::unique_ptr<VEXKyBufferOfGeometry>;
  Buffer Read() const;
  void Apply(std::size_t state);
  const VEXKyBufferOfGeometry* Find(int which) const;

  VEXGeometry_var _geometry;
  VEXMathAxis* _axis = nullptr;
  VEXSurParam* _param = nullptr;
  int* _integer = nullptr;
  std::vector<Buffer> _history;
  std::size_t _present = 0;
  VEXISpecObject_var _feature;
  VEXIKyDatumFactory_var _factory;
};
