// `loading LIBRARY < BINDINGS`: a host that runs already loads the library as a file; all is bound as in a program that
// links it.

#include <dlfcn.h>

#include <iostream>
#include <string>
#include <utility>
#include <vector>

#include "IClassFactory.h"
#include "VEXFillDictionary.h"

int main(int, char** argv) {
  std::vector<std::pair<std::string, std::string>> bindings;
  for (std::string cls, face; std::cin >> cls >> face;)
    bindings.emplace_back(cls, face);
  const auto count = [&] {
    std::size_t bound = 0;
    for (const auto& [cls, face] : bindings)
      bound += VEXIsBound(cls.c_str(), face.c_str()) != 0;
    return bound;
  };
  if (bindings.empty() || count() != 0)
    return std::cerr << "There are no bindings, or some before the library is loaded\n", 1;
  void* library = dlopen(argv[1], RTLD_NOW | RTLD_LOCAL);
  if (!library)
    return std::cerr << dlerror() << '\n', 1;
  if (count() != bindings.size())
    return std::cerr << count() << " of " << bindings.size() << " bindings are made\n", 1;

  using Door = HRESULT (*)(const GUID&, const GUID&, void**);
  const auto door = reinterpret_cast<Door>(dlsym(library, "VEXDllGetClassObject"));
  void* factory = nullptr;
  if (!door || door(VEXGuid("{601DA5D3-915B-433D-9D5D-4BDC56BA052C}"), IClassFactory::Id, &factory) != S_OK)
    return std::cerr << "No class object for the unit services\n", 1;
  static_cast<VEXBaseUnknown*>(factory)->Release();

  dlclose(library); // it stays: the host knows its classes
  if (count() != bindings.size())
    return std::cerr << "Bindings are gone\n", 1;
}
