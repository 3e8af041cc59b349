#include "Measure.h"

#include <BRepAlgoAPI_Section.hxx>
#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>
#include <gp_Pln.hxx>

#include <memory>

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
  for (const VEXBody* face : faces)
    knife->AddDomain(face->GetDomain(1));
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  const std::unique_ptr<VEXKyCuttingPlanesOper> cut(VEXCreateTopKyCuttingPlanesOp(&factory, &data));
  cut->SetCuttingBody(knife);
  cut->AddBodyToCut(plate);
  const auto ours = [&] {
    cut->Run();
    const double length = VEXMassProperties3D(cut->GetResult()).GetLength();
    factory.Remove(cut->GetResult(), 1);
    return length;
  };
  const auto theirs = [&] {
    GProp_GProps all;
    for (int i = 0; i < planes.set.GetNumberOfPlanes(); ++i) {
      const VEXMathPlane& plane = *planes.set.GetPlane(i);
      BRepAlgoAPI_Section section(VEXShape(plate),
                                  gp_Pln(VEXToKernel(plane.GetOrigin()), VEXToKernel(plane.GetNormal())), false);
      section.Approximation(true);
      section.Build();
      GProp_GProps one;
      BRepGProp::LinearProperties(section.Shape(), one);
      all.Add(one);
    }
    return all.Mass();
  };
  const double length = theirs();
  Demand(std::abs(ours() - length) < 1e-3 * length, "the sections have another length");
  Compare(
      state, "five planes through a body of some hundred faces", TimesOther(2),
      [&](int) { benchmark::DoNotOptimize(ours()); }, [&](int) { benchmark::DoNotOptimize(theirs()); });
}
VEX_BENCHMARK(SectionsOfBody);

/// Ten planes through a million points of a ball; the other way only measures how far each point is from each plane.
void SectionsOfCloud(benchmark::State& state) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  std::vector<float> xyz;
  constexpr int number = 1'000'000;
  for (int i = 0; i < number; ++i) { // evenly spread
    const double z = 1 - (2.0 * i + 1) / number, radius = std::sqrt(1 - z * z), turn = i * 2.399963;
    xyz.insert(xyz.end(), {float(500 * radius * std::cos(turn)), float(500 * radius * std::sin(turn)), float(500 * z)});
  }
  VEXGeoFactoryProtected* clouds = VEXGeoFactoryProtected::GetFactoryProtectedInterface(&factory);
  VEXCldBody* ball = clouds->CreateCldBody();
  VEXCldCloud* points = clouds->CreateCldCloud(ball);
  points->SetPoints(number, xyz.data());
  ball->AddCell(points);
  Planes planes(&factory, {{0, 0, -400}, VEXMathK}, 10, 80);
  VEXTopData data(VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration));
  const std::unique_ptr<VEXKyCloudCuttingPlanesOper> cut(VEXCreateTopKyCloudCuttingPlanesOper(&factory, &data));
  cut->SetCloudBody(ball);
  cut->AddPlanes(&planes.set);
  const auto ours = [&] {
    cut->Run();
    const double length = VEXMassProperties3D(cut->GetResult()).GetLength();
    factory.Remove(cut->GetResult(), 1);
    return length;
  };
  double length = 0;
  for (int i = 0; i < 10; ++i)
    length += 2 * std::acos(-1.0) * std::sqrt(500.0 * 500 - std::pow(-400 + 80 * i, 2));
  Demand(std::abs(ours() - length) < 0.01 * length, "the sections have another length");
  const auto theirs = [&] {
    int near = 0;
    for (int i = 0; i < planes.set.GetNumberOfPlanes(); ++i) {
      const VEXMathPoint origin = planes.set.GetPlane(i)->GetOrigin();
      const VEXMathVector normal = planes.set.GetPlane(i)->GetNormal();
      for (std::size_t k = 0; k < xyz.size(); k += 3)
        near += std::abs((VEXMathPoint(xyz[k], xyz[k + 1], xyz[k + 2]) - origin) * normal) < 3;
    }
    return near;
  };
  Compare(
      state, "ten planes through a million points", Milliseconds(1000), [&](int) { benchmark::DoNotOptimize(ours()); },
      [&](int) { benchmark::DoNotOptimize(theirs()); });
}
VEX_BENCHMARK(SectionsOfCloud);

} // namespace
