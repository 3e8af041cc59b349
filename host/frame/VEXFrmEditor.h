#pragma once

#include "VEXI3DCompass.h"
#include "VEXISO.h"
#include "VEXMathTransformation.h"
#include "VEXNotification.h"
#include "VEXXSO.h"

class VEXFrmWindow;
class VEXGraphicWindow;

/// An open document: what of it is edited, shown, selected. Current is that of the current window or, opened
/// later, the last one.
class VEXFrmEditor : public VEXClass<VEXFrmEditor, VEXBaseUnknown> {
public:
  VEXFrmEditor(VEXBaseUnknown* document, VEXBaseUnknown* activeObject);
  VEXFrmEditor(const VEXFrmEditor&) = delete;
  VEXFrmEditor& operator=(const VEXFrmEditor&) = delete;
  ~VEXFrmEditor() override;
  static VEXFrmEditor* GetCurrentEditor(); // null without an open document

  VEXBaseUnknown* GetDocument() const { return _document; }
  const VEXPathElement& GetUIActivePath() const { return _activePath; } // document, products, part
  void SetActiveObject(VEXBaseUnknown*);

  // Never copies; who keeps one adds a reference.
  VEXISO* GetISO() const { return _iso; }
  VEXISO* GetSecondISO() const { return _secondIso; }
  VEXCSO* GetCSO() const { return _cso; }
  VEXHSO* GetHSO() const { return _hso; }
  VEXPSO* GetPSO() const { return _pso; }
  VEXI3DCompass_var Get3DCompass() const { return _compass; } // null once closed

  /// From the part that is edited to the scene.
  const VEXMathTransformation& GetModelTransformation() const { return _transformation; }
  void SetModelTransformation(const VEXMathTransformation&);

  // For a command that works on another object of the document meanwhile.
  VEXBaseUnknown* GetEditorObject() const;               // the active one, with a reference
  void GiveBackEditorObject(VEXBaseUnknown*, int again); // 1: it is active again
  static void UnsetRepeatedCommand();                    // the running command ends for good, even one that is kept

  void Close(); // ends the commands started in it, tells the world, then ends windows and viewers
  static inline const char* const EDITOR_CLOSE_ENDED = "VEXFrmEditor::EDITOR_CLOSE_ENDED"; // published by the layout

  /// A hand picks an object in the tree: a running command hears of it, else that selects it as a click in a view does.
  void UserPickInTree(VEXBaseUnknown*, unsigned keys);

  /// An object is no more in its document: the paths that hold it leave the sets of all editors.
  static void Forget(VEXBaseUnknown*);

  // For the windows.
  void BecomeCurrent();
  void Enter(VEXFrmWindow*);
  void Leave(VEXFrmWindow*);
  bool Shows(const VEXGraphicWindow*) const; // in one of its windows
  void MarkViewers();
  void DrawViewers();

protected:
  void LastReferenceGone() override;

private:
  VEXBaseUnknown_var _document;
  VEXPathElement _activePath;
  VEXISO_var _iso, _secondIso;
  VEXCSO_var _cso;
  VEXHSO_var _hso;
  VEXPSO_var _pso;
  VEXI3DCompass_var _compass;
  VEXMathTransformation _transformation;
  std::vector<VEXFrmWindow*> _windows;
  bool _closed = false;
};
using VEXFrmEditor_var = VEXVar<VEXFrmEditor>;

/// Tells which editor was closed.
class VEXFrmEditorNotification : public VEXClass<VEXFrmEditorNotification, VEXNotification> {
public:
  explicit VEXFrmEditorNotification(VEXFrmEditor* editor) : _editor(editor) {}
  VEXFrmEditor* GetEditor() const { return _editor; }

private:
  VEXFrmEditor* _editor;
};
