#pragma once

#include <memory>
#include <tuple>

#include "VEXGraphicPrimitive.h"
#include "VEXRender.h"

struct VEXKyDestroyGP {
  void operator()(VEXGraphicPrimitive* gp) const { VEXGraphicPrimitive::Destroy(gp); }
};
/// Owns a primitive: the next one that it is given, or its own end, frees it.
template <class Primitive> using VEXKyHeldGP = std::unique_ptr<Primitive, VEXKyDestroyGP>;

/// A rep that draws the primitives it holds, at most one of each of these classes and in this order.
template <class Base, class... Primitives> class VEXKyPrimitiveRep : public Base {
public:
  void Destroy() override {
    std::apply([](auto&... held) { (held.reset(), ...); }, _held);
    Base::Destroy();
  }
  void DrawShading(VEXRender& render, int) override {
    if (this->IsSeenBy(render))
      std::apply([&](auto&... held) { (render.DrawPrimitive(held.get()), ...); }, _held);
  }

protected:
  template <class Primitive> Primitive* Get() const { return std::get<VEXKyHeldGP<Primitive>>(_held).get(); }
  template <class Primitive> void Hold(Primitive* primitive) { // in place of the former; null allowed
    std::get<VEXKyHeldGP<Primitive>>(_held).reset(primitive);
  }

private:
  std::tuple<VEXKyHeldGP<Primitives>...> _held;
};
