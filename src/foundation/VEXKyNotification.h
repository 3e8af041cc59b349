#pragma once

#include "VEXNotification.h"

/// Base of the library's notifications: a number and a pointer that the sender sets just before it sends.
class VEXKyNotification : public VEXClass<VEXKyNotification, VEXNotification> {
public:
  VEXKyNotification() = default;

  int GetValue() const { return _value; }
  void SetValue(int value) { _value = value; }
  void* GetData() const { return _data; }
  void SetData(void* data) { _data = data; } // never owned

private:
  void* _data = nullptr;
  int _value = 0;
};
