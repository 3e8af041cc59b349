#pragma once

#include <memory>

#include "VEX4x4Matrix.h"
#include "VEXClass.h"
#include "VEXGraphicAttributeSet.h"
#include "VEXModelIdentificator.h"
#include "VEXRepList.h"

class VEXRender;

/// A node of what is shown. It ends by Destroy, not by counting.
///
/// What a setter has set is the rep's own. What was never set comes from the nearest father that passes it on, else it
/// is as in a new attribute set.
class VEXRep : public VEXClass<VEXRep, VEXBaseUnknown> {
public:
  VEXRep() = default;
  VEXRep(const VEXRep&); // how it looks, not where it is shown
  VEXRep& operator=(const VEXRep&);
  ~VEXRep() override;

  /// Leaves all bags and viewers at once, ends children that have no other father, and is readable until the event is
  /// over. Once is enough: further calls do nothing.
  virtual void Destroy();
  /// Stands from now on wherever the other one stood, and is highlighted as it was.
  void TakePlaceOf(VEXRep* other);

  virtual void SetHighlightMode(int on, int = 0);
  virtual void SetLowlightMode(unsigned on);
  int IsHighlighted() const { return _highlighted; }
  int IsLowlighted() const { return _lowlighted; }
  void SetShowMode(int hidden, int = 0) { _hidden = hidden != 0; } // and all below it
  int IsHidden() const { return _hidden; }
  void SetShowFreeMode(int mode) { _showFree = mode; } // kept, but hides nothing by itself
  int GetShowFreeMode() const { return _showFree; }
  void SetPickMode(int unpickable) { _unpickable = unpickable != 0; } // and all below it
  int IsUnpickable() const { return _unpickable; }

  /// What it passes on to those below that have none of their own; calls add up.
  enum Inheritance : unsigned { Nothing = 1, Thickness = 0x10, LineType = 0x40, Colour = 0x1004, Priority = 0x10000 };
  void SetInheritanceMode(unsigned attributes) { _passedOn |= attributes; }
  virtual void SetGraphicAttributeSet(const VEXGraphicAttributeSet&);
  const VEXGraphicAttributeSet& GetGraphicAttributeSet() const { return _attributes; }
  virtual void SetColor(unsigned index);
  virtual void SetColorRGBA(unsigned r, unsigned g, unsigned b, unsigned a = 255); // in force with colour index 255
  void GetColorRGBA(unsigned& r, unsigned& g, unsigned& b, unsigned& a) const { _attributes.GetColorRGBA(r, g, b, a); }
  void SetThickness(unsigned);
  void SetLineType(unsigned);

  int GetNbParents() const;               // bags
  VEXManipulator* GetManipulator() const; // the last one that it was given to; null possible
  /// The object of the model to which a pick of this rep leads.
  void SetNewId(const VEXModelIdentificator& id) { _id = id; }
  const VEXModelIdentificator& GetId() const { return _id; }

  virtual void DrawShading(VEXRender&, int) {}
  void TellChange() const; // to all who show it

protected:
  virtual VEXRepList* GetChildren() { return nullptr; }
  virtual void TakeHighlightsOf(const VEXRep&);
  void Place(const VEX4x4Matrix&);

private:
  bool IsShownSomewhere() const;

  friend class VEXRender;
  friend class VEXRepList;

  VEXGraphicAttributeSet _attributes;
  unsigned _own = 0, _passedOn = 0; // codes of Inheritance
  int _showFree = 0;
  bool _highlighted = false, _lowlighted = false, _hidden = false, _unpickable = false, _ended = false;
  std::unique_ptr<const VEX4x4Matrix> _matrix; // none: the identity
  std::vector<VEXRepList*> _lists;             // where it stands
  VEXModelIdentificator _id;
};

using VEXListPtrVEXRep = VEXListPtr<VEXRep>;
