/*
 * Keeps the reps of an image frame sorted by page and shows those of one page at a time. The pages
 * lie in one vector, the negative ones first; turning a page hides the old items, moves _current
 * and shows the new ones. A click arrives in ActivationDetected, which finds the kind of rep by
 * searching the page lists, then turns the page, changes the image or switches a button. The
 * position of the background is shared by all pages. Page counts must be set before backgrounds
 * and buttons, which are refused without their page.
 */
#include "VEXKyZarvik.h"

#include <algorithm>

#include "VEX2DViewer.h"
#include "VEXKy2DAnnotationTextRep.h"
#include "VEXMsgCatalog.h"
#include "VEXPalette.h"

namespace {

template <class Reps> bool Holds(const Reps& reps, const VEX2DRep* rep) {
  return rep && std::find(reps.begin(), reps.end(), rep) != reps.end();
}

} // namespace

// Pages

/// The page of this number; null when there is none.
VEXKyZarvik::Page* VEXKyZarvik::FindPage(int number) {
  const auto count = static_cast<int>(_pages.size()), negative = static_cast<int>(_negativeCount);
  // With two negative pages, -1 gives 0, -2 gives 1 and page 1 gives 2 + 1 - 1 = 2.
  const int index = number > 0 ? negative + number - 1 : -number - 1;
  const bool exists = number > 0 ? index < count : number < 0 && index < negative;
  return exists ? &_pages[static_cast<std::size_t>(index)] : nullptr;
}

const VEXKyZarvik::Page& VEXKyZarvik::GetCurrentPage() const {
  // Stands in while there are no pages, so that callers can go through its empty lists without a
  // check.
  static const Page none;
  return _current < _pages.size() ? _pages[_current] : none;
}

void VEXKyZarvik::SetPageNumber(int positive, int negative) {
  const auto negativeCount = static_cast<std::size_t>(std::max(negative, 0));
  const std::size_t count = negativeCount + static_cast<std::size_t>(std::max(positive, 0));
  // The split matters as well as the sum: from 1 and 2 pages to 2 and 1 there are still three, but
  // their numbers move, so the items go.
  if (count != _pages.size() || negativeCount != _negativeCount) {
    RemoveAllSensitiveReps();
    _pages.resize(count);
    _negativeCount = negativeCount;
  }
  // Page 1 lies right behind the negative ones. With negative pages alone the start is position 0,
  // which is page -1.
  GoTo(_negativeCount < count ? _negativeCount : 0);
}

void VEXKyZarvik::SetPagesTitle(const VEXListValVEXUnicodeString& positiveTitles,
                                const VEXListValVEXUnicodeString& negativeTitles) {
  SetPageNumber(positiveTitles.Size(), negativeTitles.Size());
  VEXListValVEXUnicodeString titles = negativeTitles;
  titles.Append(positiveTitles);
  const VEXUnicodeString word = VEXMsgCatalog::BuildMessage("VEXKyZarvik", "Page.Message", "PAGE");
  float width = 0, height = 0;
  GetViewer()->GetGraphicSize(width, height);
  constexpr double margin = 2, line = 6;
  const int count = titles.Size();
  for (int position = 1; position <= count; ++position) {
    // Titles count from 1 and pages from 0; both have the negative pages first.
    Page& page = _pages[static_cast<std::size_t>(position) - 1];
    SetPageText(page.title, {width / 2, height}, VEXTopCenter,
                VEXUnicodeString("- ") + titles[position] + " " + word + " -");
    page.title->SetPickMode(1);
    // Of the titles A, B and C the second page gets "<< A" and "C >>". The first page gets no text
    // on the left, the last none on the right.
    if (position > 1)
      SetPageText(page.previous, {margin, line}, VEXMiddleLeft, VEXUnicodeString("<< ") + titles[position - 1]);
    if (position < count)
      SetPageText(page.next, {width - margin, line}, VEXMiddleRight, titles[position + 1] + " >>");
  }
  ShowCurrentPage(true);
}

/// A text that is there already keeps its index.
void VEXKyZarvik::SetPageText(Rep& shown, const VEXMathPoint2D& point, VEXAnchorPoint anchor,
                              const VEXUnicodeString& text) {
  if (auto* label = dynamic_cast<VEXKy2DAnnotationTextRep*>(static_cast<VEX2DRep*>(shown)))
    return label->Modify(point, text, anchor, nullptr, 0, 0, 0, 0);
  shown = new VEXKy2DAnnotationTextRep(point, text, anchor, nullptr, 0, 0, 0, 0);
  shown->SetColor(VEXPalette::SteelBlue); // the usual one is lost on black ground
  // Hidden for now, since its page may not be the current one; ShowCurrentPage brings it out.
  shown->SetShowMode(1, 0);
  AddSensitiveRep(shown);
}

void VEXKyZarvik::GoTo(std::size_t page) {
  // Has to come before _current changes, since it hides the items of whatever page is current.
  ShowCurrentPage(false);
  _current = page;
  ShowCurrentPage(true);
  ShowBackground(GetCurrentPage());
}

/// The page before the first one is the last.
void VEXKyZarvik::SetPageModification(int index) {
  const VEX2DRep* text = GetSensitiveRep(index);
  // Without the test for null, an index without a rep would match an empty text slot.
  for (std::size_t page = 0; text && page < _pages.size(); ++page) {
    // The count is added before 1 is taken off, so that the unsigned number does not drop below 0:
    // page 0 of 3 leads to (0 + 3 - 1) % 3 = 2.
    if (_pages[page].previous == text)
      return GoTo((page + _pages.size() - 1) % _pages.size());
    if (_pages[page].next == text)
      return GoTo((page + 1) % _pages.size());
  }
}

void VEXKyZarvik::ShowCurrentPage(bool show) {
  const Page& page = GetCurrentPage();
  const auto showAll = [show](const Reps& reps) {
    for (VEX2DRep* rep : reps)
      if (rep)
        rep->SetShowMode(!show, 0);
  };
  showAll({page.title, page.previous, page.next});
  showAll(page.displayers);
  showAll(page.checkButtons);
  showAll(page.pushButtons);
  for (const Reps& group : page.radioGroups)
    showAll(group);
  Refresh();
}

// Backgrounds

void VEXKyZarvik::SetPageBackgrounds(const VEXListValVEXString& imageNames, const VEXListPtrVEX2DRep& displayers,
                                     int number, VEXRawCollint* indices) {
  Page* page = FindPage(number);
  if (!page)
    return;
  ShowCurrentPage(false); // former displayers stay hidden
  page->backgrounds = imageNames;
  page->displayers.assign(displayers.begin(), displayers.end());
  for (VEX2DRep* displayer : displayers) {
    // A displayer that the frame knows already keeps its index, so one displayer can serve several
    // pages.
    const int known = GetSensitiveRepPosition(displayer);
    const int index = known >= 0 ? known : AddItem(displayer, *page);
    if (indices)
      indices->Append(index);
  }
  HighlightDisplayers(*page);
  ShowCurrentPage(true);
  if (page == &GetCurrentPage())
    ShowBackground(*page);
}

/// A page without an image at the present position keeps the one that is seen.
void VEXKyZarvik::ShowBackground(const Page& page) {
  // The position starts at 1 and is kept across pages: at 3, a page with two images changes
  // nothing here, and a later page with three shows its third.
  if (_background <= page.backgrounds.Size())
    SetImage(page.backgrounds[_background]);
  HighlightDisplayers(page);
}

/// The one whose image is seen.
void VEXKyZarvik::HighlightDisplayers(const Page& page) {
  // Null slots are skipped but still counted, so the displayers behind them keep their images.
  for (std::size_t i = 0; i < page.displayers.size(); ++i)
    if (page.displayers[i])
      page.displayers[i]->SetHighlightMode(static_cast<int>(i) + 1 == _background, 1);
  Refresh();
}

void VEXKyZarvik::SetCurrentBackground(int position) {
  const Page& page = GetCurrentPage();
  if (position < 1 || position > page.backgrounds.Size())
    return;
  _background = position;
  ShowBackground(page);
}

void VEXKyZarvik::SetSelectedBackground(int index) {
  const VEX2DRep* displayer = GetSensitiveRep(index);
  const Page* page = &GetCurrentPage();
  // The current page comes first because a displayer may stand on several pages at different
  // positions. One found on another page changes the image but not the page.
  if (!Holds(page->displayers, displayer)) {
    const auto other = std::find_if(_pages.begin(), _pages.end(),
                                    [displayer](const Page& one) { return Holds(one.displayers, displayer); });
    if (other == _pages.end())
      return;
    page = &*other;
  }
  const auto place = std::find(page->displayers.begin(), page->displayers.end(), displayer);
  _background = static_cast<int>(place - page->displayers.begin()) + 1;
  ShowBackground(*page);
}

// Buttons

/// Only what stands on the current page is seen.
int VEXKyZarvik::AddItem(VEX2DRep* rep, const Page& page) {
  if (rep)
    rep->SetShowMode(&page != &GetCurrentPage(), 0);
  return AddSensitiveRep(rep);
}

// The pointer to member picks the list, so both kinds of button share the checks. From that list
// ShowCurrentPage and the tests for clicks find the rep.
int VEXKyZarvik::AddButton(VEX2DRep* rep, int number, Reps Page::*buttons) {
  Page* page = FindPage(number);
  if (!page || !rep)
    return 0;
  (page->*buttons).push_back(rep);
  return AddItem(rep, *page);
}

int VEXKyZarvik::AddPushButton(VEX2DRep* rep, int page) { return AddButton(rep, page, &Page::pushButtons); }

int VEXKyZarvik::AddCheckButton(VEX2DRep* rep, int page) { return AddButton(rep, page, &Page::checkButtons); }

int VEXKyZarvik::AddRadioButton(const VEXListPtrVEX2DRep& reps, int number, VEXRawCollint* indices) {
  Page* page = FindPage(number);
  Reps group;
  int first = -1;
  for (VEX2DRep* rep : reps) {
    // Without the page all reps are passed over, so nothing is added and the result stays -1.
    if (!page || !rep)
      continue;
    const int index = AddItem(rep, *page);
    if (indices)
      indices->Append(index);
    // The group is still empty for the first real rep alone, which therefore starts as the
    // selected one: of null, A and B it is A.
    SetLowlightModeOfSensitiveRep(index, !group.empty());
    first = group.empty() ? index : first;
    group.push_back(rep);
  }
  if (!group.empty())
    page->radioGroups.push_back(std::move(group));
  return first;
}

unsigned long VEXKyZarvik::GetButtonState(int index) const {
  const VEX2DRep* rep = GetSensitiveRep(index);
  return rep && rep->IsLowlighted() ? VEXDlgUncheck : VEXDlgCheck;
}

void VEXKyZarvik::SetCheckButtonState(int index, unsigned long state) {
  SetHighlightModeOfSensitiveRep(index, 0);
  SetLowlightModeOfSensitiveRep(index, state != VEXDlgCheck);
}

void VEXKyZarvik::SetSelectedRadioButton(int index) {
  const VEX2DRep* selected = GetSensitiveRep(index);
  // All pages are searched, so a button can be selected while its page is hidden. Low light goes
  // to the rest of its group; other groups stay as they are.
  for (const Page& page : _pages)
    for (const Reps& group : page.radioGroups)
      if (Holds(group, selected))
        for (VEX2DRep* rep : group) {
          rep->SetHighlightMode(0, 1);
          rep->SetLowlightMode(rep != selected);
        }
  Refresh();
}

// Ends

void VEXKyZarvik::RemoveSensitiveRep(int index) {
  const Rep gone(GetSensitiveRep(index));
  if (!gone)
    return;
  for (Page& page : _pages) {
    for (Rep* text : {&page.title, &page.previous, &page.next})
      if (*text == gone)
        *text = nullptr;
    // The slot is emptied, not closed: if B goes from A, B and C, then C must still choose image
    // 3. Buttons have no such tie to a position and are erased.
    std::replace(page.displayers.begin(), page.displayers.end(), gone, Rep());
    std::erase(page.checkButtons, gone);
    std::erase(page.pushButtons, gone);
    for (Reps& group : page.radioGroups)
      std::erase(group, gone);
  }
  VEXKySensitiveImageFrame::RemoveSensitiveRep(index);
}

void VEXKyZarvik::RemoveAllSensitiveReps() {
  // The pages lose their contents but stay in number, so page numbers remain valid.
  _pages.assign(_pages.size(), {});
  VEXKySensitiveImageFrame::RemoveAllSensitiveReps();
}

// Clicks

unsigned char VEXKyZarvik::IsAPageNumber(int index) const {
  const VEX2DRep* rep = GetSensitiveRep(index);
  return std::any_of(_pages.begin(), _pages.end(), [rep](const Page& page) {
    return Holds(Reps{page.title, page.previous, page.next}, rep);
  });
}

unsigned char VEXKyZarvik::IsABackgroundDisplayer(int index) const {
  return Holds(GetCurrentPage().displayers, GetSensitiveRep(index));
}

unsigned char VEXKyZarvik::IsACheckButton(int index) const {
  return Holds(GetCurrentPage().checkButtons, GetSensitiveRep(index));
}

unsigned char VEXKyZarvik::IsAPushButton(int index) const {
  return Holds(GetCurrentPage().pushButtons, GetSensitiveRep(index));
}

unsigned char VEXKyZarvik::IsARadioButton(int index) const {
  const std::vector<Reps>& groups = GetCurrentPage().radioGroups;
  return std::any_of(groups.begin(), groups.end(),
                     [rep = GetSensitiveRep(index)](const Reps& group) { return Holds(group, rep); });
}

unsigned char VEXKyZarvik::ActivationDetected() {
  const int index = GetSelectedRepIndex();
  SetHighlightModeOfSensitiveRep(index, 0);
  if (IsAPageNumber(index))
    SetPageModification(index);
  else if (IsABackgroundDisplayer(index)) {
    const int before = _background;
    SetSelectedBackground(index);
    // 0 when the click chose the image already seen. Other clicks give 1, also one on a push
    // button, which changes no state here.
    return _background != before;
  } else if (IsACheckButton(index))
    SetCheckButtonState(index, GetButtonState(index) == VEXDlgCheck ? VEXDlgUncheck : VEXDlgCheck);
  else if (IsARadioButton(index))
    SetSelectedRadioButton(index);
  return 1;
}

/// The pointer takes the highlight with it that it brought.
void VEXKyZarvik::EndPreactivationDetected() { HighlightDisplayers(GetCurrentPage()); }
