// What the library tells its host when it is loaded, how it tells of changed settings, and how it speaks to people.

#include <cstdio>

#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKyBindings.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKyErrorManager.h"
#include "WavySheet.h"

namespace {

// The names are literals, so the caller may keep the pointers. Any kind without a case of its own
// is named an implementation.
const char* KindOf(const VEXMetaClass& cls) {
  switch (cls.GetKind()) {
  case VEXClassKind::DataExtension:
    return "data extension";
  case VEXClassKind::CodeExtension:
    return "code extension";
  default:
    return "implementation";
  }
}

void PrintBindings() {
  std::printf("%-44s %-16s %s\n", "Class", "Kind", "Interface");
  // The result of Find is dereferenced without a test, so every class in the bindings has to be
  // known to VEXMetaClass.
  for (const VEXKyBinding& binding : VEXKyGetBindings())
    std::printf("%-44s %-16s %s\n", binding.className, KindOf(*VEXMetaClass::Find(binding.className)),
                binding.interfaceName);
}

class Listener : public VEXClass<Listener, VEXEventSubscriber> {
public:
  explicit Listener(VEXKyGlobalUserSettings* settings) {
    // All three events lead to the same Print, which tells them apart by the name it is given.
    for (const char* event :
         {VEXKyGlobalUserSettings::MaxOrderModification(), VEXKyGlobalUserSettings::SingleSegmentModification(),
          VEXKySettingCBManager::MultiModification})
      AddCallback(settings, event, &Listener::Print);
  }

private:
  void Print(const char* event, void*, VEXNotification*, void*, int) { std::printf("  heard %s\n", event); }
};

void ChangeSettings() {
  auto* settings = VEXKyDashboardSettings::GetKyDashboardSettings();
  // Has to exist before the first change, or that one goes unheard. It lives until the end of the
  // function and so hears the batch as well.
  const Listener listener(settings);
  std::printf("\nThe highest order goes from %d to 9:\n", settings->GetMaxOrderValue());
  settings->SetMaxOrderValue(9, 1);
  std::printf("Two settings change in one batch:\n");
  // Both changes lie between InitEvt and FlushEvt and pass 0 where the single change above passes
  // 1. The heading is printed before the batch opens, so whatever is heard comes below it.
  settings->InitEvt();
  settings->SetMaxOrderValue(7, 0);
  settings->SetSingleSegmentMode(1, 0);
  settings->FlushEvt();
}

/// The picture is taken while the panel waits for its button.
void ShowPanel(VEXDriver& driver, const std::string& picture) {
  driver.Add(MakeHoledFace(driver.Factory(), MakeSurface(driver.Factory())));
  driver.Look({-0.5, 0.75, -0.55}, {0, 0, 1});
  // Stands in for the person at the panel: it saves the picture and then answers with 1. It must
  // be set before the error is raised, since the panel asks for its answer then.
  VEXDlgNotify::SetResponder([&](const VEXDlgNotifyRecord&) {
    driver.Save(picture);
    return 1;
  });
  const VEXEventScope act;
  const VEXUnicodeString name("Surface.1");
  VEXKyErrorManager(ErrorType::TrimmedElementNotAllowed, &name, MessageType::Error);
  // Takes the latest message that the driver has recorded, so there must be at least one.
  std::printf("\nThe panel says: %s\n", driver.Messages().back().message.ConvertToChar());
}

} // namespace

int main(int argc, char** argv) {
  const std::string folder = argc > 1 ? argv[1] : ".";
  PrintBindings();
  VEXDriver driver(480, 300);
  ChangeSettings();
  ShowPanel(driver, folder + "/message_panel.svg");
}
