#pragma once

#include <string>

#include "VEXNotification.h"

/// What a subscription listens to: an object means exactly its class, a name means the kind. Null listens to nothing,
/// since getters of absent widgets answer null.
class VEXNotificationKey {
public:
  VEXNotificationKey(std::nullptr_t) {}
  VEXNotificationKey(const VEXNotification* example) : _class(example ? example->IsA() : ""), _exact(true) {}
  VEXNotificationKey(const char* className) : _class(className ? className : "") {}

  bool IsNull() const { return _class.empty(); }
  bool Matches(const VEXNotification& notification) const {
    return _exact ? _class == notification.IsA() : notification.IsAKindOf(_class.c_str()) != 0;
  }
  friend bool operator==(const VEXNotificationKey&, const VEXNotificationKey&) = default;

private:
  std::string _class;
  bool _exact = false;
};
