#pragma once

#include "VEXGraphicPrimitive.h"
#include "VEXRender.h"

/// What ready-made reps have in common: they show one primitive, and own it.
template <class Self, class Base> class VEXPrimitiveRep : public VEXClass<Self, Base> {
public:
  VEXPrimitiveRep() = default;
  VEXPrimitiveRep(const VEXPrimitiveRep&) = delete;
  VEXPrimitiveRep& operator=(const VEXPrimitiveRep&) = delete;
  ~VEXPrimitiveRep() override { VEXGraphicPrimitive::Destroy(_primitive); }
  void DrawShading(VEXRender& render, int) override {
    if (_primitive && this->IsSeenBy(render))
      _primitive->Draw(render);
  }

protected:
  void Show(VEXGraphicPrimitive* primitive) { // in place of the former
    VEXGraphicPrimitive::Destroy(std::exchange(_primitive, primitive));
    this->TellChange();
  }

private:
  VEXGraphicPrimitive* _primitive = nullptr;
};
