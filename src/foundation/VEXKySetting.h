#pragma once

#include <algorithm>
#include <string>

#include "VEXKyWord.h"

/// A setting: where it is stored, what it is without that, how its changes are announced and in which form readers get
/// it.
template <class T> struct VEXKySetting {
  const char* key;
  T initial;
  const char* (*event)() = nullptr; // its name; none: nobody is told
  unsigned bit = 0;                 // of the event, among those that a batch has gathered
  T (*form)(T) = [](T stored) { return stored; };
};

/// Forms
inline int VEXKyAsFlag(int stored) { return stored != 0; }
template <auto lowest, auto highest> auto VEXKyBetween(decltype(lowest) stored) {
  return std::clamp(stored, lowest, highest);
}

const char* VEXKyOwnEvent(const std::string& name); // by the name of its class and a word; the same pointer each time

/// An event that a settings class owns, named after the class and a word.
template <class Settings, VEXKyWord word> const char* VEXKyOwnEvent() {
  static const char* const event = VEXKyOwnEvent(std::string(Settings::ClassName()) + word.letters);
  return event;
}
/// An event that the settings share with other libraries.
template <const char* const& event> const char* VEXKySharedEvent() { return event; }
