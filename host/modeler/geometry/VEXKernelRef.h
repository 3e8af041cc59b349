#pragma once

class Standard_Transient;

/// A counted pointer to an object of the geometry kernel, which nobody outside the modeler looks into.
class VEXKernelRef {
public:
  VEXKernelRef() = default;
  explicit VEXKernelRef(const Standard_Transient*);
  VEXKernelRef(const VEXKernelRef& other) : VEXKernelRef(other._object) {}
  VEXKernelRef(VEXKernelRef&& other) noexcept : _object(other._object) { other._object = nullptr; }
  VEXKernelRef& operator=(VEXKernelRef other) noexcept;
  ~VEXKernelRef();
  Standard_Transient* Get() const { return _object; }

private:
  Standard_Transient* _object = nullptr;
};
