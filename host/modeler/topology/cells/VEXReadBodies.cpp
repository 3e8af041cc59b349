#include "VEXReadBodies.h"

#include <BRepBndLib.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <ShapeFix_ShapeTolerance.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>

#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <sstream>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "VEXClosedSplines.h"
#include "VEXKernelBridge.h"
#include "VEXShapeCopier.h"

namespace {

/// Lowered to what the geometry needs, or those that the file tells.
enum class Tolerances { Lowered, AsTold };

/// What the examination of a file tells.
struct Verdict {
  enum Kind { Sound, Damaged, Foreign, Invalid, TooLarge, TooSlow };
  Kind kind = Damaged;
  int faces = 0, invalidFaces = 0;
  double place[3] = {};                        // on the first of these
  Tolerances tolerances = Tolerances::Lowered; // that the body had
};

std::string ReasonFor(const Verdict& verdict) {
  switch (verdict.kind) {
  case Verdict::Foreign:
    return "breaks off or is no body file";
  case Verdict::Invalid: {
    std::ostringstream text;
    text.imbue(std::locale::classic());
    text << "holds an invalid body";
    if (verdict.invalidFaces > 0)
      text << ": " << verdict.invalidFaces << " of " << verdict.faces << " faces "
           << (verdict.invalidFaces == 1 ? "is invalid, at (" : "are invalid, the first at (") << verdict.place[0]
           << ", " << verdict.place[1] << ", " << verdict.place[2] << ")";
    return text.str();
  }
  case Verdict::TooLarge:
    return "reaches beyond the size of a part";
  case Verdict::TooSlow:
    return "takes too long to check";
  default:
    return "is damaged";
  }
}

/// Null when the text breaks off or holds something else.
TopoDS_Shape Parse(const std::string& text) {
  std::istringstream file(text);
  file.imbue(std::locale::classic());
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

/// How far the curve of an edge in space strays from a face.
double FindDeviation(const TopoDS_Edge& edge, const TopoDS_Face& face) {
  constexpr int samples = 200;
  double low, high, most = 0;
  const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, low, high);
  const Handle(Geom2d_Curve) on = BRep_Tool::CurveOnSurface(edge, face, low, high);
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
  for (int i = 0; i <= samples && curve && on; ++i) {
    const double t = low + (high - low) * i / samples;
    const gp_Pnt2d at = on->Value(t);
    most = std::max(most, curve->Value(t).Distance(surface->Value(at.X(), at.Y())));
  }
  return most;
}

/// Files may claim that edges lie nearer to their faces than they do: no section finds its way from face to face there,
/// and whatever is cut out of such an edge is invalid.
void WidenTolerances(const TopoDS_Shape& shape) {
  for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next())
    for (TopExp_Explorer it(face.Current(), TopAbs_EDGE); it.More(); it.Next()) {
      const TopoDS_Edge& edge = TopoDS::Edge(it.Current());
      const double needed = 1.01 * FindDeviation(edge, TopoDS::Face(face.Current())); // between the samples
      if (needed <= BRep_Tool::Tolerance(edge))
        continue;
      BRep_Builder().UpdateEdge(edge, needed);
      for (TopExp_Explorer vertex(edge, TopAbs_VERTEX); vertex.More(); vertex.Next())
        BRep_Builder().UpdateVertex(TopoDS::Vertex(vertex.Current()), needed);
    }
}

/// How far an edge on a face ends from its vertex.
double FindGap(const TopoDS_Vertex& vertex, const TopoDS_Edge& edge, const TopoDS_Face& face) {
  double low, high;
  const Handle(Geom2d_Curve) on = BRep_Tool::CurveOnSurface(edge, face, low, high);
  if (on.IsNull())
    return 0;
  const gp_Pnt2d at = on->Value(vertex.Orientation() == TopAbs_FORWARD ? low : high);
  return BRep_Tool::Pnt(vertex).Distance(BRep_Tool::Surface(face)->Value(at.X(), at.Y()));
}

/// Files may also claim far more than their geometry needs: what is shorter than a tolerance is a point to the kernel,
/// so sections lack it.
void LowerTolerances(const TopoDS_Shape& shape, double most) {
  std::vector<std::pair<TopoDS_Vertex, double>> needed; // to reach the edges, where that was told
  for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next())
    for (TopExp_Explorer it(face.Current(), TopAbs_EDGE); it.More(); it.Next()) {
      const TopoDS_Edge edge = TopoDS::Edge(it.Current().Oriented(TopAbs_FORWARD));
      for (TopExp_Explorer end(edge, TopAbs_VERTEX); end.More(); end.Next()) {
        const TopoDS_Vertex& vertex = TopoDS::Vertex(end.Current());
        const double reach = 1.01 * FindGap(vertex, edge, TopoDS::Face(face.Current()));
        needed.emplace_back(vertex, std::min(reach, BRep_Tool::Tolerance(vertex)));
      }
    }
  ShapeFix_ShapeTolerance().LimitTolerance(shape, 0, most);
  for (const auto& [vertex, tolerance] : needed)
    BRep_Builder().UpdateVertex(vertex, tolerance); // never less than it has
}

/// As cells need it.
TopoDS_Shape Prepare(const TopoDS_Shape& read, const VEXGeoFactory& factory, Tolerances tolerances) {
  VEXShapeCopier copier(VEXShapeCopier::Geometry::Keep);
  copier.KeepCurvesOnFaces(read);
  const TopoDS_Shape shape = copier.Copy(read);
  VEXOpenClosedSplines(shape);
  if (tolerances == Tolerances::Lowered)
    LowerTolerances(shape, factory.GetResolution() / 10);
  WidenTolerances(shape);
  return shape;
}

/// The kernel takes what a program gone wrong writes in place of a number as it comes.
bool HasOnlyNumbers(const std::string& text) {
  static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr); // whatever the language of the application
  std::istringstream file(text);
  for (std::string word; file >> word;) {
    char* end = nullptr;
    const double number = strtod_l(word.c_str(), &end, plain);
    if (*end == '#' || (*end == 0 && !(std::abs(number) <= Precision::Infinite())))
      return false;
  }
  return true;
}

/// The kernel makes room for as many control points and knots as a spline claims to have, before it reads them.
bool HasRoomForItsSplines(const std::string& text) {
  const double most = static_cast<double>(text.size()) / 2; // numbers
  std::istringstream file(text);
  for (std::string line; std::getline(file, line);) {
    std::istringstream words(line);
    words.imbue(std::locale::classic());
    std::vector<double> numbers;
    for (double number; numbers.size() < 11 && words >> number;)
      numbers.push_back(number);
    const auto areFlags = [&](std::size_t last) {
      return std::all_of(numbers.begin() + 1, numbers.begin() + 1 + static_cast<std::ptrdiff_t>(last),
                         [](double flag) { return flag == 0 || flag == 1; });
    };
    constexpr int curve = 7, surface = 9; // as the format numbers them
    if (numbers.size() >= 6 && numbers[0] == curve && areFlags(2) && std::max(numbers[4], numbers[5]) > most)
      return false;
    if (numbers.size() == 11 && numbers[0] == surface && areFlags(4) &&
        std::max({numbers[7] * numbers[8], numbers[9], numbers[10]}) > most)
      return false;
  }
  return true;
}

/// Faces without borders may be endless, nothing else.
bool IsWithin(double modelSize, const TopoDS_Shape& shape) {
  const auto isNear = [modelSize](const gp_Pnt& p) {
    return std::max({std::abs(p.X()), std::abs(p.Y()), std::abs(p.Z())}) <= modelSize;
  };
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

#ifdef __SANITIZE_ADDRESS__
constexpr bool isSanitized = true; // which is slow, and keeps memory that it never uses
#else
constexpr bool isSanitized = false;
#endif

/// A sound body of this size takes a fraction of it.
rlim_t SecondsFor(std::size_t size) { return (isSanitized ? 10 : 2) + size / 1000000; }

constexpr rlim_t mostSeconds = 20; // more, whatever the body is like

void AllowMoreTime(rlim_t seconds) {
  rlimit time{};
  getrlimit(RLIMIT_CPU, &time);
  time.rlim_cur = std::min(time.rlim_cur + seconds, time.rlim_max);
  setrlimit(RLIMIT_CPU, &time);
  alarm(static_cast<unsigned>(5 * time.rlim_cur)); // a lock that another thread had is never opened here
}

/// The check compares every outline of a face with all others.
void AllowTimeForOutlines(const TopoDS_Shape& shape) {
  constexpr int inOneSecond = 100;
  int most = 0;
  for (TopExp_Explorer face(shape, TopAbs_FACE); face.More(); face.Next())
    most = std::max(most, face.Current().NbChildren());
  AllowMoreTime(static_cast<rlim_t>(most / inOneSecond));
}

/// Beside what the application has.
rlim_t MemoryFor(std::size_t size) {
  std::ifstream ownPages("/proc/self/statm");
  rlim_t pages = 0;
  ownPages >> pages;
  return pages * static_cast<rlim_t>(sysconf(_SC_PAGESIZE)) + 1000000000 + 200 * size;
}

Verdict Check(const TopoDS_Shape& shape) {
  const BRepCheck_Analyzer check(shape);
  if (check.IsValid())
    return {Verdict::Sound};
  TopTools_IndexedMapOfShape faces;
  TopExp::MapShapes(shape, TopAbs_FACE, faces);
  Verdict verdict{Verdict::Invalid, faces.Extent()};
  for (int i = 1; i <= faces.Extent(); ++i)
    if (const TopExp_Explorer corner(faces(i), TopAbs_VERTEX); corner.More() && !check.IsValid(faces(i)))
      if (verdict.invalidFaces++ == 0)
        BRep_Tool::Pnt(TopoDS::Vertex(corner.Current())).Coord(verdict.place[0], verdict.place[1], verdict.place[2]);
  return verdict;
}

Verdict ExamineWith(Tolerances tolerances, const std::string& text, const VEXGeoFactory& factory) {
  const TopoDS_Shape shape = Prepare(Parse(text), factory, tolerances);
  AllowTimeForOutlines(shape);
  Verdict verdict = shape.IsNull()                            ? Verdict{Verdict::Foreign}
                    : !IsWithin(factory.GetInfinite(), shape) ? Verdict{Verdict::TooLarge}
                                                              : Check(shape);
  verdict.tolerances = tolerances;
  return verdict;
}

/// Some bodies are sound only with the tolerances that their file tells.
Verdict Examine(const std::string& text, const VEXGeoFactory& factory) {
  if (!HasOnlyNumbers(text) || !HasRoomForItsSplines(text))
    return {Verdict::Damaged};
  const Verdict verdict = ExamineWith(Tolerances::Lowered, text, factory);
  if (verdict.kind != Verdict::Invalid)
    return verdict;
  AllowMoreTime(SecondsFor(text.size()));
  return ExamineWith(Tolerances::AsTold, text, factory);
}

/// Nothing may leave it: it would go on as a second application. Its answer may be missing.
[[noreturn]] void JudgeAndExit(const std::string& text, const VEXGeoFactory& factory, int answer) noexcept {
  try {
    const rlim_t seconds = SecondsFor(text.size());
    const rlimit none{0, 0}, time{seconds, seconds + mostSeconds},
        memory{MemoryFor(text.size()), MemoryFor(text.size())};
    setrlimit(RLIMIT_CORE, &none);
    setrlimit(RLIMIT_CPU, &time);
    if (!isSanitized)
      setrlimit(RLIMIT_AS, &memory);
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT, SIGXCPU, SIGALRM})
      std::signal(signal, SIG_DFL);
    sigset_t noSignals;
    sigemptyset(&noSignals);
    sigprocmask(SIG_SETMASK, &noSignals, nullptr);
    alarm(static_cast<unsigned>(5 * seconds)); // a lock that another thread had is never opened here
    answer = fcntl(answer, F_DUPFD, STDERR_FILENO + 1);
    const int nowhere = open("/dev/null", O_WRONLY);
    for (const int output : {STDOUT_FILENO, STDERR_FILENO})
      dup2(nowhere, output);
    const Verdict verdict = Examine(text, factory);
    _exit(write(answer, &verdict, sizeof verdict) < 0);
  } catch (...) {
    _exit(1);
  }
}

/// Repeats a call of the system that a signal interrupts.
template <class Call> auto Insist(Call call) {
  auto answer = call();
  while (answer < 0 && errno == EINTR)
    answer = call();
  return answer;
}

/// Wrong numbers in a file can bring down the kernel's reader and its checks, so a process of its own tries them. How
/// it ended may be unknown: the application may collect its processes itself.
Verdict Judge(const std::string& text, const VEXGeoFactory& factory) {
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0)
    throw VEXError("No process can be started to check a file");
  const auto start = std::chrono::steady_clock::now();
  const pid_t judge = fork();
  if (judge == 0)
    JudgeAndExit(text, factory, ends[1]);
  close(ends[1]);
  Verdict verdict;
  const bool isToldWhole = Insist([&] { return read(ends[0], &verdict, sizeof verdict); }) == sizeof verdict;
  close(ends[0]);
  if (judge < 0)
    throw VEXError("No process can be started to check a file");
  Insist([judge] { return waitpid(judge, nullptr, 0); });
  if (isToldWhole)
    return verdict;
  const std::chrono::seconds limit(SecondsFor(text.size()));
  return {std::chrono::steady_clock::now() - start >= limit ? Verdict::TooSlow : Verdict::Damaged};
}

} // namespace

std::vector<VEXBody*> VEXReadBodies(VEXGeoFactory* factory, const std::string& name) {
  const auto refuse = [&name](const std::string& why) { return VEXError((name + " " + why).c_str()); };
  std::error_code none;
  std::ifstream file(std::filesystem::is_regular_file(name, none) ? name : "");
  const std::string text{std::istreambuf_iterator<char>(file), {}}; // it may be written anew at any time
  if (!file)
    throw refuse("cannot be read");
  const Verdict verdict = Judge(text, *factory);
  if (verdict.kind != Verdict::Sound)
    throw refuse(ReasonFor(verdict));
  return VEXGuard([&] {
    const TopoDS_Shape shape = Prepare(Parse(text), *factory, verdict.tolerances);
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
