#pragma once

#include "VEXClass.h"

/// An event that climbs the command tree. It belongs to its sender, who may send one object again and again; receivers
/// read it during the call and keep no pointer. Light classes override IsA and IsAKindOf alone.
class VEXNotification : public VEXClass<VEXNotification, VEXBaseUnknown> {
public:
  explicit VEXNotification(int deletion = 0)
      : _deletion(deletion) {} // 0: the sender keeps it, else it goes after delivery
  int IsDeletedAfterDelivery() const { return _deletion; }

private:
  int _deletion;
};

using VEXNotification_var = VEXVar<VEXNotification>;
