#pragma once

#include "VEXSO.h"

class VEXFrmEditor;

/// A set of an editor: its changes are seen in the views.
class VEXXSO : public VEXClass<VEXXSO, VEXSO> {
public:
  explicit VEXXSO(VEXFrmEditor* editor) : _editor(editor) {}
  void EndOfChanges();                 // draws
  void Forget() { _editor = nullptr; } // the editor is closed

protected:
  void Entered(VEXPathElement&) override { Mark(); }
  void Left(VEXPathElement&) override { Mark(); }
  void Mark();
  VEXFrmEditor* GetEditor() const { return _editor; }

private:
  VEXFrmEditor* _editor;
};

/// The selection.
class VEXCSO : public VEXClass<VEXCSO, VEXXSO> {
public:
  using VEXClass::VEXClass;
};

/// Shows its elements highlighted: the rep of the leaf, or of a sub-element only its own primitive.
class VEXHSO : public VEXClass<VEXHSO, VEXXSO> {
public:
  using VEXClass::VEXClass;

protected:
  void Entered(VEXPathElement&) override;
  void Left(VEXPathElement&) override;
};

/// What lies under the mouse, highlighted too.
class VEXPSO : public VEXClass<VEXPSO, VEXHSO> {
public:
  using VEXClass::VEXClass;
};

using VEXCSO_var = VEXVar<VEXCSO>;
using VEXHSO_var = VEXVar<VEXHSO>;
using VEXPSO_var = VEXVar<VEXPSO>;
