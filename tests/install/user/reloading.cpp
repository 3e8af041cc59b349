// `reloading LIBRARY OTHER`: a library is closed and loaded again, with another one loaded in between.

#include <dlfcn.h>

#include <iostream>
#include <string>

namespace {
std::string LoadAndClose(const char* path) {
  void* library = dlopen(path, RTLD_NOW | RTLD_LOCAL);
  if (!library)
    return dlerror();
  const std::string name = reinterpret_cast<const char* (*)()>(dlsym(library, "NameOfClass"))();
  dlclose(library);
  return name;
}
} // namespace

int main(int, char** argv) {
  for (const auto& [path, name] : {std::pair(argv[1], "First"), {argv[2], "Second"}, {argv[1], "First"}})
    if (const std::string found = LoadAndClose(path); found != name)
      return std::cerr << "The class " << name << " is known as " << found << '\n', 1;
}
