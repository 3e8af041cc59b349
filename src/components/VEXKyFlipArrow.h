#pragma once

#include <vector>

#include "VEXISpecObject.h"
#include "VEXKyFixedArrowRep.h"
#include "VEXKyNotifications.h"
#include "VEXKyShownHandle.h"

class VEXIKyRefresh;
using VEXIKyRefresh_var = VEXVar<VEXIKyRefresh>;

/// An orientation that people reverse: two arrows from one point, of which one is shown. A click is told to the father,
/// who decides and calls FlipArrow.
class VEXKyFlipArrow : public VEXClass<VEXKyFlipArrow, VEXCommand> {
public:
  enum ShowMode : int { Shown, Hidden };

  /// Lengths in millimetres on the screen. While the mouse is over it, the other arrow may be shown too, and this one
  /// in another colour. Without another direction the second arrow is opposite to the first.
  VEXKyFlipArrow(VEXCommand* father, const VEXMathPointf& origin, const VEXMathDirectionf& direction,
                 const VEXGraphicAttributeSet&, int length, int headLength, int baseLength, short thickness,
                 unsigned char previewOnHover, unsigned char highlightOnHover, int priority,
                 VEXMathDirectionf* otherDirection);
  VEXKyFlipArrow(const VEXKyFlipArrow&); // an arrow of its own, without the text
  VEXKyFlipArrow& operator=(const VEXKyFlipArrow&);
  ~VEXKyFlipArrow() override;
  HRESULT CleanDependencies();

  void FlipArrow();
  unsigned char IsArrowFlipped() const { return _look.shown != 0; }
  void GetAttributes(VEXMathPointf& origin, VEXMathDirectionf& shown, VEXMathDirectionf* other) const;
  void UpdateArrow(const VEXMathPointf& origin, const VEXMathDirectionf& direction, VEXMathDirectionf* otherDirection);
  void SetGraphicAttributes(const VEXGraphicAttributeSet&);
  void SetText(const VEXUnicodeString&);
  void SetExtendedArea(unsigned char); // around it, that can be hit

  void SetTextItems(int count, const VEXUnicodeString* texts); // of its contextual menu
  int GetItemSender() const { return _look.itemSender; }       // the one chosen last, from 0

  HRESULT SetShowMode(unsigned char mode); // 1 shown, while it is enabled
  void SetShowMode(ShowMode);              // at once, whatever else was said
  HRESULT Enable(VEXCommand*, VEXNotification*);
  HRESULT Disable(VEXCommand*, VEXNotification*);
  virtual HRESULT SetRefreshMethod(const VEXISpecObject_var&, VEXIKyRefresh_var&) { return E_NOTIMPL; }

  VEXNotification* GetArrowActivateNotification() const { return _activated; }
  VEXNotification* GetArrowEditNotification() const { return _edited; }
  VEXNotification* GetArrowItemSelectedNotification() const { return _itemSelected; }

private:
  struct Look { // what a copy takes over
    VEXMathPointf origin;
    VEXMathDirectionf directions[2];
    int length, headLength, baseLength;
    VEXGraphicAttributeSet shownAttributes, otherAttributes;
    bool previewsOnHover, highlightsOnHover;
    int shown = 0; // of the two
    unsigned char hasArea = 1;
    std::vector<VEXUnicodeString> items;
    int itemSender = 0;
    bool isEnabled = true;
    unsigned char showMode = 1;
  };

  void Build();
  void Place();
  void Paint();
  void ShowByMode();
  void SetDirections(const VEXMathDirectionf& direction, const VEXMathDirectionf* otherDirection);
  VEXKyFixedArrowRep* GetShown() const { return _arrows[_look.shown]; }
  VEXKyFixedArrowRep* GetOther() const { return _arrows[1 - _look.shown]; }

  void ArrowManipulated(VEXCommand*, VEXNotification*, void*);
  void ArrowEdited(VEXCommand*, VEXNotification*, void*);
  void ArrowPreactivated(VEXCommand*, VEXNotification*, void*);
  void ArrowEndPreactivated(VEXCommand*, VEXNotification*, void*);
  void ArrowContext(VEXCommand*, VEXNotification*, void*);
  void ActionContextualMenu(VEXCommand*, VEXNotification*, void* item);
  void ShowPreview(bool);

  static int _Counter;
  Look _look;
  VEXVar<VEX3DBagRep> _bag; // null once it is cleaned
  VEXVar<VEXKyFixedArrowRep> _arrows[2];
  VEXKyShownHandle _handle;
  const VEXNotification_var _activated = VEXNotification_var::Take(new VEXKyArrowActivateNotification),
                            _edited = VEXNotification_var::Take(new VEXKyArrowEditNotification),
                            _itemSelected = VEXNotification_var::Take(new VEXKyArrowItemSelectedNotification);
};
