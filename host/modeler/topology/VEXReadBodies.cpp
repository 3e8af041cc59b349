#include "VEXReadBodies.h"

#include <BRepCheck_Analyzer.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>

#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "VEXKernelBridge.h"
#include "VEXShapeCopier.h"

namespace {

enum Verdict { Sound, Damaged, Foreign, Invalid };

/// Null when the file breaks off or holds something else.
TopoDS_Shape Read(const std::string& name) {
  std::ifstream file(name);
  file.exceptions(std::ios::failbit | std::ios::badbit); // on a truncated file the kernel's reader never ends without
  TopoDS_Shape shape;
  try {
    BRepTools::Read(shape, file, BRep_Builder());
    return shape;
  } catch (const std::exception&) {
  } catch (const Standard_Failure&) {
  }
  return {};
}

[[noreturn]] void JudgeAndExit(const std::string& name) {
  const rlimit none{0, 0};
  setrlimit(RLIMIT_CORE, &none);
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
    std::signal(signal, SIG_DFL);
  const int nowhere = open("/dev/null", O_WRONLY);
  for (const int output : {STDOUT_FILENO, STDERR_FILENO})
    dup2(nowhere, output);
  Verdict verdict = Damaged;
  try {
    const TopoDS_Shape shape = Read(name);
    verdict = shape.IsNull() ? Foreign : BRepCheck_Analyzer(shape).IsValid() ? Sound : Invalid;
  } catch (...) {
  }
  _exit(verdict);
}

/// Wrong numbers in a file can bring down the kernel's reader and its checks, so a process of its own tries them.
Verdict Judge(const std::string& name) {
  const pid_t judge = fork();
  if (judge == 0)
    JudgeAndExit(name);
  int status = 0;
  while (judge > 0 && waitpid(judge, &status, 0) < 0 && errno == EINTR)
    ;
  if (judge < 0)
    throw VEXError("No process can be started to check a file");
  return WIFEXITED(status) ? Verdict(WEXITSTATUS(status)) : Damaged;
}

} // namespace

std::vector<VEXBody*> VEXReadBodies(VEXGeoFactory* factory, const std::string& name) {
  const auto refuse = [&name](const char* why) { return VEXError((name + " " + why).c_str()); };
  if (!std::ifstream(name))
    throw refuse("cannot be read");
  const Verdict verdict = Judge(name);
  if (verdict != Sound)
    throw refuse(verdict == Foreign   ? "breaks off or is no body file"
                 : verdict == Invalid ? "holds an invalid body"
                                      : "is damaged");
  return VEXGuard([&] {
    const TopoDS_Shape shape = VEXShapeCopier(VEXShapeCopier::Geometry::Keep).Copy(Read(name));
    const std::vector<VEXDomain_var> domains = VEXDomainsOf(factory, shape);
    if (domains.empty())
      throw refuse("holds no body");
    std::vector<VEXBody*> bodies;
    for (VEXDomain* domain : domains) {
      bodies.push_back(factory->CreateBody());
      bodies.back()->AddDomain(domain);
    }
    return bodies;
  });
}
