#pragma once

#include "VEXKyFlipArrow.h"

/// Owns flip arrows and passes on what they tell, with the arrow that did. Positions count from 1.
class VEXKySetOfFlipArrow : public VEXCommand {
public:
  explicit VEXKySetOfFlipArrow(VEXCommand* father) : VEXCommand(father, "VEXKySetOfFlipArrow") {}
  ~VEXKySetOfFlipArrow() override { RemoveAll(); }

  /// The arguments of an arrow; the last says whether clicks on the arrows of the set are passed on.
  void Add(const VEXMathPointf& origin, const VEXMathDirectionf& direction, const VEXGraphicAttributeSet&, int length,
           int headLength, int baseLength, short thickness, unsigned char previewOnHover,
           unsigned char highlightOnHover, int priority, VEXMathDirectionf* otherDirection,
           unsigned char relayActivation);
  void Add(VEXKyFlipArrow*); // its father is this set
  void Remove(int position);
  void RemoveAll();
  void CleanDependencies();

  VEXKyFlipArrow* GetArrow(int position) const; // null outside
  int GetNbArrows() const { return static_cast<int>(_arrows.size()); }
  VEXKyFlipArrow* GetArrowSender() const { return GetArrow(_arrowSender); }
  int GetNumArrowSender() const { return _arrowSender; }
  void GetNumItemSelected(int& position, int& item) const { position = _arrowSender, item = _itemSelected; }
  void SetTextItems(int count, const VEXUnicodeString* texts);
  void SetTextItemsOnArrow(int position, int count, const VEXUnicodeString* texts);

  VEXNotification* GetArrowActivateNotification() const { return _activated; }
  VEXNotification* GetArrowEditNotification() const { return _edited; }
  VEXNotification* GetArrowItemSelectedNotification() const { return _itemChosen; }

private:
  void SetOfArrowsManipulated(VEXCommand* arrow, VEXNotification*, void*);
  void SetOfArrowsEdited(VEXCommand* arrow, VEXNotification*, void*);
  void SetOfArrowsItemSelected(VEXCommand* arrow, VEXNotification*, void*);
  int Locate(const VEXCommand* arrow) const;
  static void End(VEXKyFlipArrow*);

  std::vector<VEXVar<VEXKyFlipArrow>> _arrows;
  int _arrowSender = 0, _itemSelected = 0;
  bool _relaysActivation = true;
  const VEXNotification_var _activated = VEXNotification_var::Take(new VEXKyArrowActivateNotification),
                            _edited = VEXNotification_var::Take(new VEXKyArrowEditNotification),
                            _itemChosen = VEXNotification_var::Take(new VEXKyArrowItemSelectedNotification);
};
