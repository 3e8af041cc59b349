/*
 * Makes the readable name of a type, under which its class is described.
 */
#include "VEXClass.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

std::string vex_class::NameOf(const std::type_info& type) {
  static const std::string hidden = "(anonymous namespace)::";
  // The demangler allocates the text with malloc, so free has to release it.
  const std::unique_ptr<char, decltype(&std::free)> readable(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
  std::string name = readable ? readable.get() : type.name();
  for (std::size_t at; (at = name.find(hidden)) != std::string::npos;)
    name.erase(at, hidden.size());
  return name;
}
