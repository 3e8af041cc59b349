#include "VEXSurfacicDumpController.h"

#include <charconv>
#include <fstream>
#include <string_view>
#include <utility>

#include "VEXEnvironment.h"

namespace {

struct Dump {
  int depth = 0;
  std::string record, last;

  void AddLine(const std::string& line) {
    record += std::string(2 * static_cast<std::size_t>(depth), ' ') + line + "\n";
  }
};

Dump& TheDump() {
  static Dump& dump = *new Dump;
  return dump;
}

} // namespace

int VEXSurfacicDumpController::DumpIsRequest(const char* name) {
  const char* variable = VEXGetEnv("VEXDumps");
  std::string_view listed = variable ? variable : "";
  while (name && !listed.empty()) {
    const std::size_t length = listed.find_first_of(",;: ");
    if (listed.substr(0, length) == name)
      return 1;
    listed.remove_prefix(length == std::string_view::npos ? listed.size() : length + 1);
  }
  return 0;
}

void VEXSurfacicDumpController::Push(const VEXString& node) {
  TheDump().AddLine(node.ConvertToChar());
  ++TheDump().depth;
}

void VEXSurfacicDumpController::Add(const char* key, const VEXString& value) {
  TheDump().AddLine(std::string(key) + " = " + value.ConvertToChar());
}

void VEXSurfacicDumpController::Add(const char* key, double value) {
  char text[32];
  *std::to_chars(text, text + sizeof text - 1, value).ptr = '\0';
  Add(key, VEXString(text));
}

void VEXSurfacicDumpController::Pull() {
  Dump& dump = TheDump();
  if (dump.depth == 0 || --dump.depth > 0)
    return;
  dump.last = std::exchange(dump.record, {});
  if (const char* file = VEXGetEnv("VEXDumpFile"))
    std::ofstream(file, std::ios::app) << dump.last;
}

VEXString VEXSurfacicDumpController::GetLast() { return TheDump().last.c_str(); }
