#pragma once

#include "VEXCommand.h"
#include "VEXVueNotification.h"

/// Whatever the mouse can act on in a viewer: it tells its father with a VEXVueNotification.
class VEXVueSender : public VEXClass<VEXVueSender, VEXCommand> {
public:
  VEXVueSender(VEXCommand* father, const VEXString& name) : VEXClass(father, name) {}
  ~VEXVueSender() override;
  void Destroy() { RequestDelayedDestruction(); }
  void RequestDelayedDestruction() override; // the viewers forget it at once
  VEXBaseUnknown* SendCommandSpecificObject(const char* className, VEXNotification*) override;

  // For the viewers. The part is what was hit: the sender itself or one that stands below it.
  enum class DragStart { Never, AtPress, AtFirstMove };
  virtual DragStart GetDragStart(const VEXVueSender& part) const { return DragStart::AtPress; }
  virtual bool HearsEachMove() const { return false; } // also those that a click may make
  virtual void Tell(VEXVueNotification&, VEXVueSender& part);
};
