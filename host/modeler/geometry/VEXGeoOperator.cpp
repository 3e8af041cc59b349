/*
 * Keeps allocation and deletion together here, so both use the same heap whichever library calls
 * them.
 */
#include "VEXGeoOperator.h"

#include <new>
#include <typeinfo>

void* VEXHDKVirtual::operator new(std::size_t size) { return ::operator new(size); }
void VEXHDKVirtual::operator delete(void* memory) { ::operator delete(memory); }

const char* VEXHDKOperator::GetOperatorId() const {
  // The returned text lasts until the next call on the same thread.
  static thread_local std::string name;
  name = vex_class::NameOf(typeid(*this));
  return name.c_str();
}
