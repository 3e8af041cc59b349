/*
 * Projects one body onto another and splits the result into one body for each piece. The
 * constructor brings both bodies into the factory and prepares the projection; Run carries it out,
 * fills the results and lets the copies go. If an input is null or cannot be brought over, no
 * projection is prepared and Run leaves the results empty.
 */
#include "VEXKyProjectionOper.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "VEXCloneManager.h"
#include "VEXHybProject.h"
#include "VEXKyDeassembleBodyOper.h"
#include "VEXKyTopologicalContext.h"
#include "VEXKyUntakenBodies.h"
#include "VEXXHContext.h"

struct VEXKyProjectionOper::State {
  VEXBody* BringHere(VEXBody*);

  VEXGeoFactory* factory;
  // Copies of bodies from other containers. The projection is built on them in the constructor, so
  // they have to last until Run has used it.
  std::vector<VEXTemporary<VEXBody>> copies;
  std::unique_ptr<VEXHybProject> projection;
  VEXKyUntakenBodies results;
};

VEXBody* VEXKyProjectionOper::State::BringHere(VEXBody* body) {
  if (body->GetContainer() == factory)
    return body;
  VEXCloneManager manager(factory, 1);
  manager.Add(body);
  manager.Run();
  return copies.emplace_back(dynamic_cast<VEXBody*>(manager.ReadImage(body)), 1);
}

VEXKyProjectionOper::VEXKyProjectionOper(VEXGeoFactory* factory, VEXBody* support, VEXBody* projected, VEXTopData* data,
                                         VEXMathDirection* along)
    : _state(std::make_shared<State>()) {
  _state->factory = factory;
  if (factory && support && projected)
    VEXXHContext::Run([&] {
      VEXBody *onto = _state->BringHere(support), *what = _state->BringHere(projected);
      if (onto && what)
        _state->projection.reset(VEXCreateTopProject(factory, data, what, onto, along));
    });
}

void VEXKyProjectionOper::Run() {
  // Moved out of the state, so a second call finds no projection and adds nothing.
  const std::unique_ptr<VEXHybProject> projection = std::move(_state->projection);
  if (projection)
    VEXXHContext::Run([&] {
      projection->Run();
      VEXBody* whole = projection->GetResult();
      // With one domain the projection is itself the result. With three it is only a step: it is
      // taken apart into three bodies, and those are the result.
      if (!whole || whole->GetNumberOfDomains() <= 1) {
        if (whole)
          _state->results.Add(whole);
        return;
      }
      const VEXTemporary<VEXBody> several(whole, 1);
      const VEXKyTopologicalContext context;
      const std::unique_ptr<VEXKyDeassembleBodyOper> parts(
          VEXCreateTopKyDeassembleBodyOper(_state->factory, context, whole, 1, nullptr));
      VEXListPtrVEXBody bodies;
      parts->Run();
      parts->GetResult(bodies, nullptr);
      for (VEXBody* body : bodies)
        if (body)
          _state->results.Add(body);
    });
  _state->copies.clear();
}

// The array from GetResult carries no length, so the number has to be asked for before the bodies
// are taken.
int VEXKyProjectionOper::GetNumberOfBodies() const { return _state->results.Size(); }

VEXListPtrVEXBody VEXKyProjectionOper::GetResult2() { return _state->results.Take(); }

VEXBody** VEXKyProjectionOper::GetResult() {
  const VEXListPtrVEXBody& bodies = _state->results.Take();
  if (bodies.Size() == 0)
    return nullptr;
  auto** array = static_cast<VEXBody**>(std::malloc(static_cast<std::size_t>(bodies.Size()) * sizeof(VEXBody*)));
  if (array)
    std::copy(bodies.begin(), bodies.end(), array);
  return array;
}
