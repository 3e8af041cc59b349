#include "VEXUpdateUI.h"

#include <algorithm>
#include <exception>
#include <functional>
#include <set>

#include "VEXApplicationFrame.h"
#include "VEXDlgNotify.h"
#include "VEXError.h"
#include "VEXFrmWindow.h"
#include "VEXIPrtPart.h"
#include "VEXMMUpdateSettings.h"
#include "VEXPartContainer.h"
#include "VEXScopeExit.h"
#include "VEXSpecObject.h"

VEXMMUpdateSettings* VEXMMUpdateSettings::GetUpdateSettings() {
  static VEXMMUpdateSettings settings;
  return &settings;
}

namespace {

VEXSpecObject* FeatureOf(const VEXISpecObject_var& feature) { return static_cast<VEXSpecObject*>(feature->GetImpl()); }

/// Each feature after those that it stands on.
std::vector<VEXSpecObject_var> InOrder(const std::vector<VEXSpecObject*>& features) {
  const std::set<VEXSpecObject*> asked(features.begin(), features.end());
  std::set<VEXSpecObject*> seen;
  std::vector<VEXSpecObject_var> ordered;
  const std::function<void(VEXSpecObject*)> visit = [&](VEXSpecObject* feature) {
    if (!seen.insert(feature).second)
      return;
    for (VEXSpecObject* input : feature->GetInputs())
      visit(input);
    if (asked.contains(feature))
      ordered.push_back(feature);
  };
  std::for_each(features.begin(), features.end(), visit);
  return ordered;
}

void UpdateAll(const std::vector<VEXSpecObject*>& features) {
  std::set<VEXSpecObject*> failed;
  std::exception_ptr first;
  for (const VEXSpecObject_var& feature : InOrder(features)) {
    const std::vector<VEXSpecObject*> inputs = feature->GetInputs();
    if (std::any_of(inputs.begin(), inputs.end(), [&](VEXSpecObject* input) { return failed.contains(input); })) {
      failed.insert(feature);
      continue;
    }
    try {
      feature->Update();
    } catch (const VEXError&) {
      failed.insert(feature);
      if (!first)
        first = std::current_exception();
    }
  }
  if (first)
    std::rethrow_exception(first);
}

} // namespace

void VEXUpdateUI::AddElement(const VEXISpecObject_var& feature) {
  if (feature)
    _elements.push_back(feature);
}

void VEXUpdateUI::Run() {
  std::vector<VEXSpecObject*> features;
  for (const VEXISpecObject_var& element : _elements) {
    VEXSpecObject* feature = FeatureOf(element);
    if (VEXVar<VEXIPrtPart>(element) && feature->GetPartContainer())
      for (const VEXSpecObject_var& member : feature->GetPartContainer()->GetFeatures())
        features.push_back(member);
    else
      features.push_back(feature);
  }
  _failure.reset();
  try {
    UpdateAll(features);
  } catch (const VEXError& error) {
    _failure = error.GetText();
    throw;
  }
}

void VEXUpdateUI::CreateReport(int) {
  constexpr std::uint64_t error = 0x10000000;
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  VEXFrmWindow* window = frame ? frame->GetMainWindow() : nullptr;
  if (!_failure || !window)
    return;
  auto* panel = new VEXDlgNotify(window, "UpdateReport", error);
  panel->DisplayBlocked(*_failure, "Update");
  panel->RequestDelayedDestruction();
}

namespace {
int following = 0;
} // namespace

bool VEXUpdateUI::IsFollowing() { return following > 0; }

void VEXUpdateUI::UpdateUsersOf(const std::vector<VEXSpecObject*>& changed) {
  const auto isIn = [](const std::vector<VEXSpecObject*>& features, VEXSpecObject* feature) {
    return std::find(features.begin(), features.end(), feature) != features.end();
  };
  std::vector<VEXSpecObject*> users;
  std::vector<VEXSpecObject*> front = changed;
  while (!front.empty()) {
    VEXSpecObject* feature = front.back();
    front.pop_back();
    if (!feature->GetPartContainer())
      continue;
    for (VEXSpecObject* user : feature->GetPartContainer()->GetUsersOf(feature))
      if (!isIn(users, user) && !isIn(changed, user)) {
        users.push_back(user);
        front.push_back(user);
      }
  }
  ++following;
  const VEXScopeExit over([] { --following; });
  UpdateAll(users);
}
