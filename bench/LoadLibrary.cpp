#include "Measure.h"

#include <dlfcn.h>
#include <elf.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

#include "VEXFillDictionary.h"

namespace {

/// A copy of the library that runs none of the code which a library runs when it is loaded.
class WithoutRegistration {
public:
  explicit WithoutRegistration(const char* library) {
    std::stringstream content;
    content << std::ifstream(library, std::ios::binary).rdbuf();
    std::string bytes = content.str();
    const auto* header = At<Elf64_Ehdr>(bytes, 0);
    for (int i = 0; i < header->e_phnum; ++i) {
      const auto* segment = At<Elf64_Phdr>(bytes, header->e_phoff + static_cast<std::size_t>(i) * header->e_phentsize);
      if (segment->p_type != PT_DYNAMIC)
        continue;
      for (auto* entry = At<Elf64_Dyn>(bytes, segment->p_offset); entry->d_tag != DT_NULL; ++entry)
        if (entry->d_tag == DT_INIT_ARRAYSZ)
          entry->d_un.d_val = 0;
    }
    std::ofstream(_path, std::ios::binary) << bytes;
  }
  ~WithoutRegistration() { std::filesystem::remove(_path); }
  WithoutRegistration(const WithoutRegistration&) = delete;
  WithoutRegistration& operator=(const WithoutRegistration&) = delete;
  const char* Path() const { return _path.c_str(); }

private:
  template <class T> static T* At(std::string& bytes, std::size_t offset) {
    Demand(offset + sizeof(T) <= bytes.size(), "the library is cut off");
    return reinterpret_cast<T*>(bytes.data() + offset);
  }
  std::string _path = std::filesystem::temp_directory_path() / ("without_registration_" + std::to_string(getpid()));
};

struct Loading {
  double time = -1; // in microseconds
  bool isRegistered = false;
};

/// What a process that was started for it does.
int LoadAndTell(const char* library, int end) {
  const double start = Now(Clock::Working);
  if (!dlopen(library, RTLD_LAZY))
    return 1;
  const double time = Now(Clock::Working) - start;
  const Loading loading{time, VEXIsBound("VEXKyGlobalUserSettings", "VEXIKyVorlineSettings") != 0};
  return write(end, &loading, sizeof loading) != sizeof loading;
}

/// In a process of its own, since a library is loaded only once. The host is there already. It is a new process, as a
/// copy of this one would first have to find each page of the host again.
Loading Load(const char* library) {
  int ends[2];
  Demand(pipe(ends) == 0, "no pipe");
  const std::string end = std::to_string(ends[1]);
  const pid_t child = fork();
  Demand(child >= 0, "no process");
  if (child == 0) {
    execl("/proc/self/exe", "LoadLibrary", "--load", library, end.c_str(), nullptr);
    _exit(1);
  }
  close(ends[1]);
  Loading loading;
  const bool isWhole = read(ends[0], &loading, sizeof loading) == sizeof loading;
  close(ends[0]);
  waitpid(child, nullptr, 0);
  Demand(isWhole, "the library was not loaded");
  return loading;
}

/// Against the same file with its registration switched off.
void LoadLibrary(benchmark::State& state) {
  const WithoutRegistration bare(LIBRARY);
  Demand(Load(LIBRARY).isRegistered && !Load(bare.Path()).isRegistered, "the registration is not what is measured");
  const auto bestOf = [](const char* library) {
    double best = Load(library).time;
    for (int i = 0; i < 50; ++i)
      best = std::min(best, Load(library).time);
    return best;
  };
  const double other = bestOf(bare.Path());
  Report(state, "the library loaded", Milliseconds(5), bestOf(LIBRARY), other);
}
VEX_BENCHMARK(LoadLibrary);

} // namespace

int main(int argc, char** argv) {
  if (argc == 4 && std::string(argv[1]) == "--load")
    return LoadAndTell(argv[2], std::atoi(argv[3]));
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
