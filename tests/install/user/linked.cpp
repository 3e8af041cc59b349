// Works with the library as the workbench's other libraries do. `linked bindings` lists what is bound, `linked write`
// stores settings and `linked read` finds them again.

#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "VEXApplicationFrame.h"
#include "VEXDlgNotify.h"
#include "VEXEventScope.h"
#include "VEXKyBackUpStack.h"
#include "VEXKyBindings.h"
#include "VEXKyDashboardSettings.h"
#include "VEXKyErrorManager.h"
#include "VEXKyModelServices.h"
#include "VEXKyUnitServices.h"

namespace {

// Ends the process with 1 at the first failure, so later checks do not run.
void Require(bool holds, const char* what) {
  if (holds)
    return;
  std::fprintf(stderr, "Failed: %s\n", what);
  std::exit(1);
}

class Listener : public VEXClass<Listener, VEXEventSubscriber> {
public:
  explicit Listener(VEXKyGlobalUserSettings* settings) {
    for (const char* event :
         {VEXKyGlobalUserSettings::MaxOrderModification(), VEXKySettingCBManager::MultiModification})
      AddCallback(settings, event, &Listener::Note);
  }
  std::vector<std::string> heard;

private:
  void Note(const char* event, void*, VEXNotification*, void*, int) { heard.push_back(event); }
};

void ListBindings() { // an extension answers for the class that it extends
  // Prints one pair of class and interface per line. The class has to be registered, as the result
  // of Find is used directly.
  for (const VEXKyBinding& binding : VEXKyGetBindings()) {
    const std::string extended = VEXMetaClass::Find(binding.className)->GetExtendedClass();
    std::printf("%s %s\n", extended.empty() ? binding.className : extended.c_str(), binding.interfaceName);
  }
}

void ChangeSettings() {
  auto* settings = VEXKyDashboardSettings::GetKyDashboardSettings();
  Listener listener(settings);
  // This change is made outside the bracket and with 1 as second argument, and is heard by itself.
  // The two between InitEvt and FlushEvt, made with 0, are heard together as a single
  // MultiModification.
  settings->SetMaxOrderValue(9, 1);
  settings->InitEvt();
  settings->SetMaxOrderValue(11, 0);
  settings->SetSingleSegmentMode(1, 0);
  settings->FlushEvt();
  Require(listener.heard == std::vector<std::string>{VEXKyGlobalUserSettings::MaxOrderModification(),
                                                     VEXKySettingCBManager::MultiModification},
          "changes are announced one by one and in batches");
  // Stores 11 and 1, the values that `linked read` expects; the 9 has been replaced by then.
  // Writing therefore has to come before reading.
  settings->Save();
}

void ConvertUnits() {
  double length = 0, back = 0;
  // The order matters, since the second call converts what the first one stored in `length`. Only
  // the way there and back is checked, within 0.001, so the current unit may be any.
  Require(GetLengthInCurrentUnit(25.4, length) == S_OK && GetLengthInMM(length, back) == S_OK && back > 25.399 &&
              back < 25.401,
          "lengths convert there and back");
  VEXUnicodeString text;
  Require(GetAngleInCurrentUnit(30, text, VEXKyWithoutUnitSuffix) == S_OK && text == VEXUnicodeString("30"),
          "angles have a text");
}

void ShowAPanel() {
  int answer = 0;
  const VEXUnicodeString name("Surface.1");
  const VEXEventScope act;
  VEXKyErrorManager(2, ErrorType::NotANurbsSurface, &name, MessageType::Warning, answer);
  Require(answer == 0, "without a window no panel is shown");
  const VEXApplicationFrame frame(800, 600);
  // Answers in place of a person; the 2 it returns must arrive in `answer`, which the call without
  // a frame left at 0.
  VEXDlgNotify::SetResponder([](const VEXDlgNotifyRecord&) { return 2; });
  VEXKyErrorManager(2, ErrorType::NotANurbsSurface, &name, MessageType::Warning, answer);
  // Taken away again, so that later panels do not get this answer.
  VEXDlgNotify::SetResponder(nullptr);
  Require(answer == 2, "a panel answers the button pressed");
}

void UndoAndRedo() {
  int count = 1;
  double size = 0.5;
  // The stack is given the addresses of both variables, so Undo and Redo write straight into them.
  VEXKyBackUpStack stack(1, &count, 1, &size, 0, nullptr);
  // Saves (2, 0.5), (3, 1) and (4, 2), and leaves the variables at 5 and 4, which are not saved.
  // Undo therefore goes from the last saved level to (3, 1), and Redo returns to (4, 2).
  for (count = 2; count < 5; ++count, size *= 2)
    stack.Save(VEXKyBackUpNextLevel);
  Require(stack.Undo(VEXKyBackUpReapply, VEXKyBackUpNextLevel) == 0 && count == 3 && size == 1, "changes are undone");
  Require(stack.Redo(VEXKyBackUpReapply) == 0 && count == 4 && size == 2, "changes are redone");
}

void FindBitmaps() {
  // Has to come first, so that the environment cannot supply the path in place of the
  // installation.
  unsetenv("VEXGraphicPath");
  Require(FindImagePath("I_KyTip.bmp", VEXKyPlainIcon).Find("/share/VEXVorlineResources/normal/") > 0,
          "bitmaps are found where they were installed");
}

} // namespace

int main(int argc, char** argv) {
  const std::string task = argc > 1 ? argv[1] : "";
  if (task == "bindings") {
    ListBindings();
  } else if (task == "write") {
    ChangeSettings();
    ConvertUnits();
    ShowAPanel();
    UndoAndRedo();
    FindBitmaps();
  } else if (task == "read") {
    auto* settings = VEXKyDashboardSettings::GetKyDashboardSettings();
    // Holds only after `linked write` has run in an earlier process.
    Require(settings->GetMaxOrderValue() == 11 && settings->GetSingleSegmentMode() == 1,
            "settings are found again by the next process");
  } else {
    // Tells an unknown or missing task, 2, from a failed check, 1.
    return 2;
  }
}
