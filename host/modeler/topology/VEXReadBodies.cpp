/*
 * Reads bodies from a kernel shape file, but lets a forked child try the file first. The child
 * scans the words of the file, reads it, prepares the shape, measures it and has the kernel check
 * it, then hands its verdict back as exit status. After a verdict of Sound the calling process
 * reads and prepares the file again, since a shape built in the child is lost with it, and puts
 * each domain into a body of its own. Other verdicts become the text of a VEXError.
 */
#include "VEXReadBodies.h"

#include <BRepBndLib.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "VEXClosedSplines.h"
#include "VEXKernelBridge.h"
#include "VEXShapeCopier.h"

namespace {

// The values travel through the exit status of a process, so they must stay within 0 to 255.
enum Verdict { Sound, Damaged, Foreign, Invalid, TooLarge, TooSlow };

const char* ReasonFor(Verdict verdict) {
  switch (verdict) {
  case Foreign:
    return "breaks off or is no body file";
  case Invalid:
    return "holds an invalid body";
  case TooLarge:
    return "reaches beyond the size of a part";
  case TooSlow:
    return "takes too long to check";
  default:
    return "is damaged";
  }
}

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

/// As cells need it.
TopoDS_Shape Prepare(const TopoDS_Shape& read) {
  const TopoDS_Shape shape = VEXShapeCopier(VEXShapeCopier::Geometry::Keep).Copy(read);
  VEXOpenClosedSplines(shape);
  return shape;
}

/// The kernel takes what a program gone wrong writes in place of a number as it comes.
bool HasOnlyNumbers(const std::string& name) {
  std::ifstream file(name);
  for (std::string word; file >> word;) {
    char* end = nullptr;
    const double number = std::strtod(word.c_str(), &end);
    // strtod stops at the '#' of 1.#QNAN, while nan and 1e999 are read to their end and fail the
    // comparison. It is negated because a comparison with nan is false. A word such as Curves
    // stops at its first letter and passes.
    if (*end == '#' || (*end == 0 && !(std::abs(number) <= Precision::Infinite())))
      return false;
  }
  return true;
}

/// Faces without borders may be endless, nothing else.
bool IsWithin(double modelSize, const TopoDS_Shape& shape) {
  const auto isNear = [modelSize](const gp_Pnt& p) {
    return std::max({std::abs(p.X()), std::abs(p.Y()), std::abs(p.Z())}) <= modelSize;
  };
  // Parts are boxed one by one, as a single endless face would open the box of the whole shape and
  // hide a vertex that lies too far out.
  for (const TopAbs_ShapeEnum kind : {TopAbs_VERTEX, TopAbs_EDGE, TopAbs_FACE}) {
    TopTools_IndexedMapOfShape parts;
    TopExp::MapShapes(shape, kind, parts);
    for (int i = 1; i <= parts.Extent(); ++i) {
      Bnd_Box box;
      BRepBndLib::Add(parts(i), box, false);
      if (!box.IsVoid() && !box.IsOpen() && !(isNear(box.CornerMin()) && isNear(box.CornerMax())))
        return false;
    }
  }
  return true;
}

/// A sound body of this size takes a fraction of it.
rlim_t SecondsFor(const std::string& name) { return 10 + std::filesystem::file_size(name) / 1000000; }

[[noreturn]] void JudgeAndExit(const std::string& name, double modelSize) {
  // A file of 25 MB gets 10 + 25 = 35 seconds of processor time. SIGXCPU comes then, and SIGKILL a
  // second later should the process still run.
  const rlimit none{0, 0}, time{SecondsFor(name), SecondsFor(name) + 1};
  setrlimit(RLIMIT_CORE, &none);
  setrlimit(RLIMIT_CPU, &time);
  // Handlers set by the host are inherited through fork and could hide from Judge the signal that
  // ended this process.
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT, SIGXCPU})
    std::signal(signal, SIG_DFL);
  const int nowhere = open("/dev/null", O_WRONLY);
  for (const int output : {STDOUT_FILENO, STDERR_FILENO})
    dup2(nowhere, output);
  // Stays so when a word is refused or anything throws.
  Verdict verdict = Damaged;
  try {
    if (HasOnlyNumbers(name)) {
      const TopoDS_Shape shape = Prepare(Read(name));
      verdict = shape.IsNull()                        ? Foreign
                : !IsWithin(modelSize, shape)         ? TooLarge
                : BRepCheck_Analyzer(shape).IsValid() ? Sound
                                                      : Invalid;
    }
  } catch (...) {
  }
  // Unlike exit, this neither runs the exit handlers nor writes out the stream buffers copied from
  // the host.
  _exit(verdict);
}

/// Wrong numbers in a file can bring down the kernel's reader and its checks, so a process of its own tries them.
Verdict Judge(const std::string& name, double modelSize) {
  const pid_t judge = fork();
  if (judge == 0)
    JudgeAndExit(name, modelSize);
  int status = 0;
  // A signal to the host can interrupt the wait. Without another try status would stay 0, which
  // reads as an exit with Sound.
  while (judge > 0 && waitpid(judge, &status, 0) < 0 && errno == EINTR)
    ;
  if (judge < 0)
    throw VEXError("No process can be started to check a file");
  if (WIFEXITED(status))
    return Verdict(WEXITSTATUS(status));
  return WTERMSIG(status) == SIGXCPU || WTERMSIG(status) == SIGKILL ? TooSlow : Damaged;
}

} // namespace

std::vector<VEXBody*> VEXReadBodies(VEXGeoFactory* factory, const std::string& name) {
  const auto refuse = [&name](const char* why) { return VEXError((name + " " + why).c_str()); };
  if (!std::ifstream(name))
    throw refuse("cannot be read");
  if (const Verdict verdict = Judge(name, factory->GetInfinite()); verdict != Sound)
    throw refuse(ReasonFor(verdict));
  return VEXGuard([&] {
    const TopoDS_Shape shape = Prepare(Read(name));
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
