#pragma once

#include "VEXDlgFrame.h"
#include "VEXKyNotification.h"
#include "VEXRawColl.h"

class VEXDlgCheckButton;
class VEXDlgIconBox;

/// The notification's value is the selected position, or -1.
class VEXKyIconBoxNotification : public VEXClass<VEXKyIconBoxNotification, VEXKyNotification> {};

/// A choice among icons: a first group stands in the frame, a second one in a palette. Positions run from 0 through
/// both.
class VEXKyIconBox : public VEXClass<VEXKyIconBox, VEXDlgFrame> {
public:
  /// A group that is deselectable lets a second click take the choice away.
  VEXKyIconBox(VEXDialog* parent, const VEXString& name, std::uint64_t style, unsigned char firstGroupDeselectable,
               unsigned char iconBoxDeselectable);
  VEXKyIconBox(const VEXKyIconBox&) = delete;

  void SetNumberOfButtons(short firstCount, short boxCount);
  /// With rebuild, the next Build keeps the first group and only makes the palette anew.
  void SetResources(const VEXListValVEXString& iconNames, unsigned char rebuild);
  HRESULT Build(); // E_FAIL without any button. What is selected stays so if it is still there

  HRESULT SetSelectedButton(short position, unsigned char notify); // -1: none. E_FAIL leaves all as it was
  void GetSelectedButton(short& position) const { position = _selected; }
  VEXDlgCheckButton* GetButton(short a, short b) const; // at a + b; null when there is none
  void DisableButtons(const VEXRawCollint& positions);
  VEXKyIconBoxNotification* GetModifyNotification() { return Event<VEXKyIconBoxNotification>(); }

private:
  void EndFormerButtons();
  void MakeButtons(int from, int to);
  void MakeButton(int position);
  void Place(VEXDialog* widget, int row);
  void Show(short selected);
  VEXDlgCheckButton* FindSensitive(short position) const;
  void ButtonCB(VEXCommand*, VEXNotification*, void* position);
  void Tell();

  std::vector<VEXDlgCheckButton*> _buttons;
  short _firstCount = 0, _boxCount = 0;
  VEXDlgIconBox* _iconBox = nullptr;
  VEXListValVEXString _iconNames;
  short _selected = 0;
  bool _firstGroupDeselectable, _iconBoxDeselectable;
  bool _rebuild = false;
};
