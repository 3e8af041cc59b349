/*
 * Works panels, their widgets and the contextual menu as a hand would. A widget is found by its
 * dotted path, a panel by its name, and either is then handed to Work, which calls the widget's
 * own User method inside one Act, so that the consequences are done and drawn on return. Searches
 * run from the window shown last backwards, so a panel in front wins over a namesake behind it.
 * What can't be found or declines to act ends in Refuse, which throws. Pointers to widgets are
 * fetched anew for each act, since an act may end the widget it works.
 */
#include <algorithm>

#include "VEXColorEditorPanel.h"
#include "VEXDlgCheckButton.h"
#include "VEXDlgCombo.h"
#include "VEXDlgContextualMenu.h"
#include "VEXDlgEditor.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgSelectorList.h"
#include "VEXDlgSlider.h"
#include "VEXDlgSpinner.h"
#include "VEXDlgTabContainer.h"
#include "VEXDriver.h"
#include "VEXDriverAct.h"
#include "VEXVisColorEditorPanel.h"

using namespace vex_driver;

std::vector<VEXDlgWindow*> vex_driver::Panels() {
  std::vector<VEXDlgWindow*> panels = VEXDlgWindow::GetWindows();
  // Frame windows go, and erase_if keeps the order of the rest, on which the searches from the
  // back rely.
  std::erase_if(panels, [](const VEXDlgWindow* window) { return dynamic_cast<const VEXFrmWindow*>(window); });
  return panels;
}

namespace {

std::string NameOf(const VEXDialog* widget) { return widget->GetName().ConvertToChar(); }

/// The widget bears the last name, and ancestors the others in their order.
bool IsNamed(const VEXDialog* widget, const std::vector<VEXUnicodeString>& path) {
  // Path must hold at least one name: the last is read without asking.
  auto name = path.rbegin();
  if (widget->GetName() != VEXString(name->ConvertToChar()))
    return false;
  ++name;
  // Climbs one ancestor at a time and moves to the next name only on a match, so ancestors left
  // out of the path are skipped. For "A.C", a widget C in B in A passes: B leaves the name at A,
  // then A uses it up.
  for (widget = widget->GetParent(); widget && name != path.rend(); widget = widget->GetParent())
    name += widget->GetName() == VEXString(name->ConvertToChar());
  // Names left over when the ancestors run out mean that the path doesn't fit.
  return name == path.rend();
}

/// The widgets of a window, itself first. Windows and menus inside are looked at by themselves.
void Collect(VEXDialog* widget, std::vector<VEXDialog*>& all) {
  // A parent comes before its children, which gives Choose the items in the order of the menu. The
  // root itself isn't tested, so a window can be passed in.
  all.push_back(widget);
  for (VEXDialog* child : widget->GetChildren())
    if (!dynamic_cast<VEXDlgWindow*>(child) && !dynamic_cast<VEXDlgContextualMenu*>(child))
      Collect(child, all);
}

// Serves as the filter of a search with the same kinds that Work then tries, so that what is found
// can also be worked.
template <class... Kinds> bool IsAnyOf(VEXDialog* widget) { return (dynamic_cast<Kinds*>(widget) || ...); }

/// Works the widget as the first of these kinds that it is. That may end it.
template <class... Kinds, class F> void Work(VEXDialog* widget, F work) {
  // Both texts are made before the act, because the widget may be gone when the refusal is worded.
  const std::string name = NameOf(widget);
  std::string greyed;
  // The nearest greyed one, from the widget upwards, is noted only for the message. It doesn't
  // prevent the attempt: the widget itself decides by what its User method returns.
  for (const VEXDialog* at = widget; at && greyed.empty(); at = at->GetParent())
    if (at->GetSensitivity() != VEXDlgEnable)
      greyed = NameOf(at);
  bool done = false;
  Act([&] {
    // True as soon as the kind fits, even if the work failed. This stops the fold there, so that
    // no further cast touches a widget that the work has ended; the outcome is kept in done.
    const auto as = [&](auto* kind) { return kind && ((done = work(kind)), true); };
    static_cast<void>((as(dynamic_cast<Kinds*>(widget)) || ...));
  });
  if (!done)
    Refuse(name + (greyed.empty() ? " doesn't do this." : " can't be worked: " + greyed + " is greyed."));
}

} // namespace

// Never returns null: without a match it throws, naming the other widgets that fit the kind.
VEXDialog* VEXDriver::FindWidget(const char* path, const std::function<bool(VEXDialog*)>& fits) const {
  const std::vector<VEXUnicodeString> names = VEXUnicodeString(path).Split('.');
  std::string others, hidden;
  const std::vector<VEXDlgWindow*> windows = VEXDlgWindow::GetWindows();
  // A hidden match doesn't end the search, so a visible one in a window further back can still be
  // found.
  for (auto window = windows.rbegin(); window != windows.rend(); ++window) {
    std::vector<VEXDialog*> found, all;
    Collect(*window, all);
    for (VEXDialog* widget : all)
      if (!fits(widget))
        continue;
      else if (!IsNamed(widget, names))
        others += " " + NameOf(widget);
      else if (widget->IsOnScreen())
        found.push_back(widget);
      else
        hidden = " It is hidden.";
    // Two visible matches in one window are refused rather than one being guessed; a longer path
    // tells them apart. Namesakes in different windows are no conflict, as the front window is
    // decided first.
    if (found.size() > 1)
      Refuse("Several widgets in " + NameOf(*window) + " are called " + path);
    if (!found.empty())
      return found.front();
  }
  Refuse(std::string("Nobody sees such a widget: ") + path + "." + hidden + " Others of this kind:" + others);
}

void VEXDriver::Push(const char* path) {
  Work<VEXDlgControl>(FindWidget(path, IsAnyOf<VEXDlgControl>),
                      [](VEXDlgControl* control) { return control->UserClick(); });
}

void VEXDriver::PushTwice(const char* path) {
  Work<VEXDlgCheckButton>(FindWidget(path, IsAnyOf<VEXDlgCheckButton>),
                          [](VEXDlgCheckButton* button) { return button->UserDoubleClick(); });
}

void VEXDriver::Hold(const char* path, int repeats) {
  Work<VEXDlgPushButton>(FindWidget(path, IsAnyOf<VEXDlgPushButton>),
                         [repeats](VEXDlgPushButton* button) { return button->UserHold(repeats); });
}

// The generic lambda is compiled for both kinds, which therefore need a UserType of the same form.
void VEXDriver::Type(const char* path, const char* text) {
  Work<VEXDlgEditor, VEXDlgSpinner>(FindWidget(path, IsAnyOf<VEXDlgEditor, VEXDlgSpinner>),
                                    [text](auto* field) { return field->UserType(text); });
}

void VEXDriver::Arrow(const char* path, int steps) {
  Work<VEXDlgSpinner>(FindWidget(path, IsAnyOf<VEXDlgSpinner>),
                      [steps](VEXDlgSpinner* spinner) { return spinner->UserArrow(steps); });
}

void VEXDriver::Slide(const char* path, double value) {
  // As many as Drag makes with the mouse by default.
  constexpr int Moves = 4;
  Work<VEXDlgSlider>(FindWidget(path, IsAnyOf<VEXDlgSlider>),
                     [value](VEXDlgSlider* slider) { return slider->UserDrag(static_cast<float>(value), Moves); });
}

void VEXDriver::Select(const char* path, int line, bool extend) {
  // Both kinds are searched at once, so a combo and a list of the same name in one window are
  // refused as ambiguous. Only a list can extend its selection; for a combo the flag has no
  // effect.
  VEXDialog* lines = FindWidget(path, IsAnyOf<VEXDlgCombo, VEXDlgSelectorList>);
  if (auto* list = dynamic_cast<VEXDlgSelectorList*>(lines))
    Work<VEXDlgSelectorList>(list, [=](VEXDlgSelectorList* it) { return it->UserSelect(line, extend); });
  else
    Work<VEXDlgCombo>(lines, [line](VEXDlgCombo* combo) { return combo->UserSelect(line); });
}

void VEXDriver::Page(const char* path) {
  // A page behind can't be seen, but its tab can.
  const std::vector<VEXUnicodeString> names = VEXUnicodeString(path).Split('.');
  // FindWidget is of no use here, as it takes only what is on screen.
  std::vector<VEXDialog*> all;
  for (VEXDlgWindow* window : VEXDlgWindow::GetWindows())
    Collect(window, all);
  // The first match from the back wins, without a check for several.
  for (auto widget = all.rbegin(); widget != all.rend(); ++widget) {
    auto* page = dynamic_cast<VEXDlgTabPage*>(*widget);
    // The container does the switching, so a page counts only directly inside one.
    auto* container = page ? dynamic_cast<VEXDlgTabContainer*>(page->GetParent()) : nullptr;
    if (!container || !IsNamed(page, names))
      continue;
    // A refusal names the container, not the page, because the container is what is worked.
    Work<VEXDlgTabContainer>(container, [page](VEXDlgTabContainer* pages) { return pages->UserSelect(page); });
    return;
  }
  Refuse(std::string("There is no such page: ") + path);
}

void VEXDriver::Pick(int red, int green, int blue) {
  const std::vector<VEXDlgWindow*> panels = Panels();
  const auto panel = std::find_if(panels.rbegin(), panels.rend(), IsAnyOf<VEXColorEditorPanel, VEXVisColorEditorPanel>);
  if (panel == panels.rend())
    Refuse("No colour panel is open.");
  // The two panels take different scales: one the integers as they are, the other fractions of
  // 255, so that 51 becomes 0.2 and 255 becomes 1.
  Work<VEXColorEditorPanel, VEXVisColorEditorPanel>(*panel, [=]<class P>(P* colours) {
    if constexpr (std::is_same_v<P, VEXColorEditorPanel>)
      return colours->UserPick(red, green, blue);
    else
      return colours->UserPick(static_cast<float>(red) / 255, static_cast<float>(green) / 255,
                               static_cast<float>(blue) / 255);
  });
}

// Null fits the first panel looked at, the one shown last. Never returns null, so callers pass the
// result straight on.
VEXDlgWindow* VEXDriver::FindPanel(const char* name) {
  std::string shown;
  const std::vector<VEXDlgWindow*> panels = Panels();
  for (auto panel = panels.rbegin(); panel != panels.rend(); ++panel) {
    if (!name || NameOf(*panel) == name)
      return *panel;
    shown += " " + NameOf(*panel);
  }
  Refuse(shown.empty() ? "No panel is open." : "No such panel is open, but:" + shown);
}

// A panel that is no VEXDlgDialog is refused here, while Close takes any window.
void VEXDriver::Press(const char* window, int button) {
  Work<VEXDlgDialog>(FindPanel(window), [button](VEXDlgDialog* dialog) {
    return dialog->UserPress(static_cast<VEXDlgDiaButton>(button));
  });
}

void VEXDriver::OK(const char* window) { Press(window, VEXDlgDiaOK); }
void VEXDriver::Cancel(const char* window) { Press(window, VEXDlgDiaCancel); }
void VEXDriver::Apply(const char* window) { Press(window, VEXDlgDiaApply); }

void VEXDriver::Close(const char* window) {
  Work<VEXDlgWindow>(FindPanel(window), [](VEXDlgWindow* panel) { return panel->UserClose(); });
}

std::vector<VEXDlgNotifyRecord> VEXDriver::Messages() {
  const std::vector<VEXDlgNotifyRecord>& all = VEXDlgNotify::GetRecords();
  // The exchange marks all records as read and yields the former mark: with 2 read and 5 present,
  // the last three are returned, and a second call returns none. The outer min keeps the start
  // within the list should it have become shorter than the mark.
  const std::size_t from = std::min(std::exchange(_desk.read, all.size()), all.size());
  return {all.begin() + static_cast<std::ptrdiff_t>(from), all.end()};
}

// The contextual menu

void VEXDriver::RightClick(const char* path) {
  Work<VEXDialog>(FindWidget(path, IsAnyOf<VEXDialog>), [](VEXDialog* widget) {
    // Asked before the menu is opened, and this answer alone decides about a refusal.
    const bool isReachable = widget->IsReachable();
    if (isReachable)
      widget->UserContext();
    return isReachable;
  });
}

std::vector<VEXDlgMenuItem*> VEXDriver::Menu() const {
  const VEXDlgContextualMenu* menu = VEXDlgContextualMenu::GetOpened();
  return menu ? menu->GetItems() : std::vector<VEXDlgMenuItem*>();
}

void VEXDriver::Choose(const char* name, int which) {
  std::string others;
  std::vector<VEXDialog*> all;
  for (VEXDlgMenuItem* item : Menu())
    Collect(item, all);
  for (VEXDialog* widget : all) {
    auto* item = dynamic_cast<VEXDlgMenuItem*>(widget);
    // What is hidden or can't be chosen neither counts for which nor appears in the refusal.
    if (!item || !item->CanBeChosen() || item->GetVisibility() != VEXDlgShow)
      continue;
    others += " \"" + std::string(item->GetCaption().ConvertToChar()) + "\"";
    // The count goes down only on a match, because || stops earlier otherwise. With which = 2 the
    // first match leaves 1 and is passed over, the second leaves 0 and is chosen.
    if ((item->GetTitle() != VEXUnicodeString(name) && NameOf(item) != name) || --which > 0)
      continue;
    Work<VEXDlgMenuItem>(item, [](VEXDlgMenuItem* it) { return VEXDlgContextualMenu::GetOpened()->UserChoose(it); });
    return;
  }
  Refuse(others.empty() ? "No menu is open." : std::string("The menu doesn't have ") + name + ", but:" + others);
}

void VEXDriver::LeaveMenu() {
  VEXDlgContextualMenu* menu = VEXDlgContextualMenu::GetOpened();
  if (!menu)
    Refuse("No menu is open.");
  // Goes through Act without Work, as leaving has no outcome to check.
  Act([menu] { menu->UserLeave(); });
}
