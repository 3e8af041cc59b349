#pragma once

#include <concepts>
#include <memory>

#include "VEXClass.h"
#include "VEXSoftwareConfiguration.h"

/// How an operator is made: 0 has computed when its creation returns, 1 waits for Run.
using VEXSkillValue = int;

/// Base of what one library may make and another delete.
class VEXHDKVirtual {
public:
  virtual ~VEXHDKVirtual() = default;
  VEXHDKVirtual() = default;
  VEXHDKVirtual(const VEXHDKVirtual&) = delete;
  VEXHDKVirtual& operator=(const VEXHDKVirtual&) = delete;
  static void* operator new(std::size_t);
  static void operator delete(void*);
};

class VEXHDKOperator : public VEXHDKVirtual {
public:
  virtual const char* GetOperatorId() const;
};

/// Base of the operators on geometry. It keeps its own reference to the configuration; Run may be repeated.
class VEXGeoOperator : public VEXHDKOperator {
public:
  virtual int Run() = 0; // 0 done

protected:
  explicit VEXGeoOperator(VEXSoftwareConfiguration* configuration = nullptr) : _configuration(configuration) {}
  VEXSoftwareConfiguration* GetConfiguration() const { return _configuration; }

private:
  VEXSoftwareConfiguration_var _configuration;
};

/// What a creator returns: the operator, run if the skill says so.
template <class Operator> Operator* VEXReady(std::unique_ptr<Operator> made, VEXSkillValue skill) {
  if (skill == 0)
    made->Run();
  return made.release();
}

/// Deletes any operator and nulls the pointer.
template <std::derived_from<VEXHDKVirtual> T> void Remove(T*& made) {
  delete made;
  made = nullptr;
}
