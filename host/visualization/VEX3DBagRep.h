#pragma once

#include "VEX3DRep.h"

/// Holds reps. Highlighting it highlights them; a low light stays with the bag itself.
class VEX3DBagRep : public VEXClass<VEX3DBagRep, VEX3DRep> {
public:
  VEX3DBagRep() = default;
  VEX3DBagRep(const VEX3DBagRep& other) : VEXClass(other) {} // without children

  void AddChild(VEXRep* rep) { _children.Add(rep); }
  void RemoveChild(VEXRep* rep) { _children.Remove(rep); } // it lives on
  int GetNbChildren() const { return _children.Size(); }
  VEXRep* GetChild(int i) const { return _children[i]; } // from 0

  void SetHighlightMode(int on, int second = 0) override;
  void DrawShading(VEXRender&, int) override;

protected:
  VEXRepList* GetChildren() override { return &_children; }

private:
  VEXRepList _children{this};
};
