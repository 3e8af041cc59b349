#pragma once

#include "VEXNotification.h"

/// What undo or redo has touched in a document.
class VEXSpecNotification : public VEXClass<VEXSpecNotification, VEXNotification> {
public:
  explicit VEXSpecNotification(const VEXListValVEXBaseUnknown_var* objects = nullptr) : _objects(objects) {}
  const VEXListValVEXBaseUnknown_var* GivePath() const { return _objects; } // null possible

private:
  const VEXListValVEXBaseUnknown_var* _objects;
};
