#pragma once

#include "VEXAnchorPoint.h"
#include "VEXKySensitiveImageFrame.h"
#include "VEXRawColl.h"

/// An image frame of several pages, of which one is seen: each has a title, texts that lead to the pages beside it,
/// background images with reps that choose among them, and buttons drawn as reps.
///
/// Pages are numbered -1, -2 … and 1, 2 …, and follow each other in this order; page 1 is seen first. A check button
/// is on, and a radio button selected, while its rep has no low light.
class VEXKyZarvik : public VEXKySensitiveImageFrame {
public:
  using VEXKySensitiveImageFrame::VEXKySensitiveImageFrame;

  void SetPageNumber(int positive, int negative); // other counts than before drop all items
  void SetPagesTitle(const VEXListValVEXUnicodeString& positiveTitles,
                     const VEXListValVEXUnicodeString& negativeTitles); // and the counts with them

  /// The displayers choose the image at their position. Their indices are added to the last argument, null allowed.
  void SetPageBackgrounds(const VEXListValVEXString& imageNames, const VEXListPtrVEX2DRep& displayers, int page,
                          VEXRawCollint* indices);
  void SetCurrentBackground(int position); // from 1
  int GetCurrentBackground() const { return _background; }

  // The index of the button; 0 when there is no such page or rep.
  int AddPushButton(VEX2DRep*, int page);
  int AddCheckButton(VEX2DRep*, int page);
  /// Of the buttons one is always selected, at first the first one. The first index, or -1.
  int AddRadioButton(const VEXListPtrVEX2DRep&, int page, VEXRawCollint* indices);
  unsigned long GetButtonState(int index) const; // VEXDlgCheck or VEXDlgUncheck
  void SetCheckButtonState(int index, unsigned long state);
  void SetSelectedRadioButton(int index);

  void RemoveSensitiveRep(int index);
  void RemoveAllSensitiveReps() override;

protected:
  unsigned char ActivationDetected() override;
  void EndPreactivationDetected() override;

  unsigned char IsAPageNumber(int index) const; // a text of any page
  // Of the current page
  unsigned char IsABackgroundDisplayer(int index) const;
  unsigned char IsACheckButton(int index) const;
  unsigned char IsAPushButton(int index) const;
  unsigned char IsARadioButton(int index) const;
  void SetPageModification(int index); // a text was clicked
  void SetSelectedBackground(int index);

private:
  using Rep = VEXVar<VEX2DRep>; // readable even if somebody else has ended it
  using Reps = std::vector<Rep>;
  struct Page {
    Rep title, previous, next;
    VEXListValVEXString backgrounds;
    Reps displayers; // at the positions of their images; null possible
    Reps checkButtons, pushButtons;
    std::vector<Reps> radioGroups;
  };

  Page* FindPage(int number);
  const Page& GetCurrentPage() const;
  void GoTo(std::size_t page);
  void ShowCurrentPage(bool show);
  void ShowBackground(const Page&);
  void HighlightDisplayers(const Page&);
  int AddItem(VEX2DRep*, const Page&);
  int AddButton(VEX2DRep*, int page, Reps Page::*buttons);
  void SetPageText(Rep& shown, const VEXMathPoint2D&, VEXAnchorPoint, const VEXUnicodeString&);

  std::vector<Page> _pages; // in their order
  std::size_t _negativeCount = 0, _current = 0;
  int _background = 1;
};
