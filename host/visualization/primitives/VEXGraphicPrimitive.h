#pragma once

#include "VEXClass.h"

class VEXRender;

/// What a rep draws. It is freed by Destroy alone.
class VEXGraphicPrimitive : public VEXClass<VEXGraphicPrimitive, VEXBaseUnknown> {
public:
  static void Destroy(VEXGraphicPrimitive*); // null allowed
  void Draw(VEXRender&);

  /// The cell of a body that it shows: a pick answers it.
  void SetModelObject(VEXBaseUnknown* object) { _modelObject = object; }
  VEXBaseUnknown* GetModelObject() const { return _modelObject; }

protected:
  friend class VEXRender;
  virtual void DrawOn(VEXRender&) = 0;

private:
  VEXBaseUnknown_var _modelObject;
};
