/*
 * Times plane sections through a body and through clouds of points. Planes makes a row of parallel
 * planes that both kinds of operator cut with. The length of the resulting curves serves as the
 * check: against the kernel's own sections for the plate, and against plain geometry for the ball
 * and the box. The cutting operators are set up once and run again and again, and their result is
 * removed after each run.
 */
#include "Measure.h"

#include <BRepAlgoAPI_Section.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>
#include <gp_Pln.hxx>

#include <memory>
#include <random>

#include "VEXEventScope.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXKernelBridge.h"
#include "VEXKyCloudCuttingPlanesOper.h"
#include "VEXKyCuttingPlanesOper.h"
#include "VEXKySetOfPlanes.h"
#include "VEXReadBodies.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/Bodies.h"

namespace {

struct Planes {
  VEXKySetOfPlanes set;
  Planes(VEXGeoFactory* factory, const VEXMathPlane& first, int number, double apart) : set(factory) {
    VEXRawColldouble distances;
    // Distances count from the first plane: five planes 19 apart stand at 0, 19, 38, 57 and 76.
    for (int i = 0; i < number; ++i)
      distances.Append(i * apart);
    set.Update(first, distances);
  }
};

/// Five planes through a plate of some hundred faces, against the kernel's sections one by one.
void SectionsOfBody(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  VEXBody* plate = VEXReadBodies(&factory, bodies::File(bodies::Plate(5, 5)).name).at(0);
  const VEXMathPlane first({7, 0, 0}, VEXMathDirection(1, 0.1, 0));
  const Planes planes(&factory, first, 5, 19);
  VEXListPtrVEXBody faces;
  planes.set.GetPlaneBodies(faces);
  VEXBody* knife = factory.CreateBody();
  // The faces of all planes go into one body, so that a single run of the operator cuts with the
  // five at once.
  for (const VEXBody* face : faces)
    knife->AddDomain(face->GetDomain(1));
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  // Declared after the factory and the data it was given, so it is destroyed before them.
  const std::unique_ptr<VEXKyCuttingPlanesOper> cut(VEXCreateTopKyCuttingPlanesOp(&factory, &data));
  cut->SetCuttingBody(knife);
  cut->AddBodyToCut(plate);
  const auto ours = [&] {
    cut->Run();
    const double length = VEXMassProperties3D(cut->GetResult()).GetLength();
    // The length is read before the result is removed. Without the removal, each timed run would
    // leave one more body in the factory.
    factory.Remove(cut->GetResult(), 1);
    return length;
  };
  const auto theirs = [&] {
    GProp_GProps all;
    for (int i = 0; i < planes.set.GetNumberOfPlanes(); ++i) {
      const VEXMathPlane& plane = *planes.set.GetPlane(i);
      // The last argument, false, puts off the computation until Build, so that the approximation
      // can still be switched on.
      BRepAlgoAPI_Section section(VEXShape(plate),
                                  gp_Pln(VEXToKernel(plane.GetOrigin()), VEXToKernel(plane.GetNormal())), false);
      section.Approximation(true);
      section.Build();
      GProp_GProps one;
      BRepGProp::LinearProperties(section.Shape(), one);
      all.Add(one);
    }
    // For linear properties the mass is the length, here summed over the planes.
    return all.Mass();
  };
  const double length = theirs();
  Demand(std::abs(ours() - length) < 1e-3 * length, "the sections have another length");
  Compare(
      state, "five planes through a body of some hundred faces", TimesOther(2),
      [&](int) { benchmark::DoNotOptimize(ours()); }, [&](int) { benchmark::DoNotOptimize(theirs()); });
}
VEX_BENCHMARK(SectionsOfBody);

/// A cloud cut by planes side by side.
struct CloudSections {
  // The order of the members matters: planes, data and cut are built with the factory already
  // there, and cut also takes the address of data, so it has to come last.
  VEXEventScope act;
  VEXGeoFactory factory;
  Planes planes;
  VEXTopData data{VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration)};
  std::unique_ptr<VEXKyCloudCuttingPlanesOper> cut{VEXCreateTopKyCloudCuttingPlanesOper(&factory, &data)};

  CloudSections(const std::vector<float>& xyz, const VEXMathPlane& first, int number, double apart)
      : planes(&factory, first, number, apart) {
    VEXGeoFactoryProtected* clouds = VEXGeoFactoryProtected::GetFactoryProtectedInterface(&factory);
    VEXCldBody* body = clouds->CreateCldBody();
    VEXCldCloud* points = clouds->CreateCldCloud(body);
    // Three floats make a point, so the count is a third of the vector's size.
    points->SetPoints(static_cast<int>(xyz.size() / 3), xyz.data());
    body->AddCell(points);
    cut->SetCloudBody(body);
    cut->AddPlanes(&planes.set);
  }
  double Run() { // their length
    cut->Run();
    const double length = VEXMassProperties3D(cut->GetResult()).GetLength();
    factory.Remove(cut->GetResult(), 1);
    return length;
  }
};

/// Ten planes through a million points of a ball; the other way only measures how far each point is from each plane.
void SectionsOfCloud(benchmark::State& state) {
  std::vector<float> xyz;
  constexpr int number = 1'000'000;
  for (int i = 0; i < number; ++i) { // evenly spread
    // Heights are the middles of equal slices, which on a ball have equal areas. They stay
    // strictly between -1 and 1, so the root is never taken of a negative number.
    const double z = 1 - (2.0 * i + 1) / number, radius = std::sqrt(1 - z * z), turn = i * 2.399963;
    xyz.insert(xyz.end(), {float(500 * radius * std::cos(turn)), float(500 * radius * std::sin(turn)), float(500 * z)});
  }
  CloudSections ours(xyz, {{0, 0, -400}, VEXMathK}, 10, 80);
  double length = 0;
  for (int i = 0; i < 10; ++i)
    length += 2 * std::acos(-1.0) * std::sqrt(500.0 * 500 - std::pow(-400 + 80 * i, 2));
  Demand(std::abs(ours.Run() - length) < 0.01 * length, "the sections have another length");
  const auto theirs = [&] {
    int near = 0;
    for (int i = 0; i < ours.planes.set.GetNumberOfPlanes(); ++i) {
      const VEXMathPoint origin = ours.planes.set.GetPlane(i)->GetOrigin();
      const VEXMathVector normal = ours.planes.set.GetPlane(i)->GetNormal();
      // Counts the points less than 3 from a plane. The count is returned so that the loop has a
      // result that is used.
      for (std::size_t k = 0; k < xyz.size(); k += 3)
        near += std::abs((VEXMathPoint(xyz[k], xyz[k + 1], xyz[k + 2]) - origin) * normal) < 3;
    }
    return near;
  };
  Compare(
      state, "ten planes through a million points", Milliseconds(1000),
      [&](int) { benchmark::DoNotOptimize(ours.Run()); }, [&](int) { benchmark::DoNotOptimize(theirs()); });
}
VEX_BENCHMARK(SectionsOfCloud);

/// Most points near the plane lie on the lid of the box, all on one side.
void SectionBesideLid(benchmark::State& state) {
  std::vector<float> xyz;
  // A fixed seed, so that each run of the benchmark cuts the same cloud.
  std::mt19937 random(1);
  std::uniform_real_distribution<float> any(0, 100);
  for (int i = 0; i < 1'000'000; ++i) {
    float point[] = {any(random), any(random), any(random)};
    // Pins one coordinate to 0 or 100, so six points in a row fall on the six sides in turn: i = 2
    // lies on z = 0 and i = 5 on the lid, z = 100.
    point[i % 3] = i % 2 ? 100 : 0;
    xyz.insert(xyz.end(), point, point + 3);
  }
  // The lid is 0.5 above the plane. The true section is the outline of the box, four times 100,
  // which the check below allows to be 20 off.
  CloudSections ours(xyz, {{0, 0, 99.5}, VEXMathK}, 1, 0);
  Demand(std::abs(ours.Run() - 400) < 20, "the section has another length");
  Measure(state, "a plane beside the lid of a box of a million points", Milliseconds(300),
          [&](int) { benchmark::DoNotOptimize(ours.Run()); });
}
VEX_BENCHMARK(SectionBesideLid);

} // namespace
