#pragma once

#include "VEXMathPoint.h"
#include "VEXPathElementAgent.h"
#include "VEXXSO.h"

class VEXKy3DPixelImage;

/// Selects several elements one after the other. A pick replaces the selection; with Control it adds an element or
/// takes a selected one away. A click on nothing ends the selection.
///
/// After each pick the command reads what was selected and deselected, then calls UpdateHSO, which shows the new
/// selection and keeps it as a step that can be undone.
class VEXKySelectionAgent : public VEXPathElementAgent {
public:
  explicit VEXKySelectionAgent(const VEXString& name);
  VEXKySelectionAgent(const VEXKySelectionAgent&) = delete;
  VEXKySelectionAgent& operator=(const VEXKySelectionAgent&) = delete;
  ~VEXKySelectionAgent() override;

  void* DecodeNotification(VEXCommand* sender, VEXNotification*) override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  void UpdateHSO();

  // Sets stay the agent's; null possible.
  VEXSO* GetSelectedElements();   // by the last pick
  VEXSO* GetDeselectedElements(); // likewise
  VEXSO* GetHSOElements();        // all that is highlighted
  VEXSO* GetSOElements() const;   // of the present step
  int GetNumberOfElementsInSO() const;

  void PutCSOElementsIntoHSO();
  void PutHSOElementsIntoCSO();
  void RestoreHSO(); // to the present step
  void UndoSelection(VEXSO*& previous, VEXSO*& current);
  void RedoSelection(VEXSO*& next, VEXSO*& current); // only while there is a later step

protected:
  /// An icon with a text where the path was picked, unless the user wants no tips.
  void WriteTip(VEXPathElement*, const VEXString& imageName, const VEXUnicodeString& text);

private:
  bool IsToggling() const;
  void CheckDeselection();
  void CheckDeselectionOnce();
  VEXSO* GetStep(int position) const;
  void Highlight(VEXSO*); // in place of what was
  void RemoveTip();

  VEXHSO_var _highlighted; // null without an editor, as the next
  VEXCSO_var _selection;
  std::vector<VEXSO_var> _steps;
  int _position = 0; // of the present step, from 1; 0: before the first
  unsigned char _isToggling = 0;
  const VEXSO_var _selected = VEXSO_var::Take(new VEXSO), _deselected = VEXSO_var::Take(new VEXSO);
  VEXKy3DPixelImage* _tip;
  unsigned char _isSplit = 0; // whether the values are divided into selected and deselected ones
  const unsigned char _hasTips;
};
using VEXKySelectionAgent_var = VEXVar<VEXKySelectionAgent>;
