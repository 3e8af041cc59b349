#pragma once

#include "VEXRender.h"

/// What bags in space and in flat views have in common. Highlighting a bag highlights its reps; a low light stays with
/// the bag itself.
template <class Self, class Base> class VEXBagRep : public VEXClass<Self, Base> {
public:
  VEXBagRep() = default;
  VEXBagRep(const VEXBagRep& other) : VEXClass<Self, Base>(other) {} // without children

  void AddChild(VEXRep* rep) { _children.Add(rep); }
  void RemoveChild(VEXRep* rep) { _children.Remove(rep); } // it lives on
  int GetNbChildren() const { return _children.Size(); }
  VEXRep* GetChild(int i) const { return _children[i]; } // from 0

  void SetHighlightMode(int on, int second = 0) override {
    VEXRep::SetHighlightMode(on, second);
    for (int i = 0; i < _children.Size(); ++i)
      _children[i]->SetHighlightMode(on, second);
  }
  void DrawShading(VEXRender& render, int) override {
    if (this->IsSeenBy(render))
      for (int i = 0; i < _children.Size(); ++i) // a rep may change the list while it is drawn
        render.DrawRep(_children[i]);
  }

protected:
  VEXRepList* GetChildren() override { return &_children; }

private:
  VEXRepList _children{static_cast<VEXRep*>(this)};
};
