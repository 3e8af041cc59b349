/*
 * Keeps one open document together with its sets of paths, its compass and its windows. Open
 * editors stand in one shared list whose last entry is current; construction, BecomeCurrent and
 * Close change it, and the command selector reaches it through hooks set at start-up. Windows come
 * and go through Enter and Leave. Close does its work once, whether called directly, by the last
 * Release or by the destructor, and takes things down in a fixed order: commands, list entry,
 * listeners, sets, undo steps, windows.
 */
#include "VEXFrmEditor.h"

#include <algorithm>

#include "VEX3DCompass.h"
#include "VEX3DRep.h"
#include "VEXCommandSelector.h"
#include "VEXDiaNoEngine.h"
#include "VEXEventScope.h"
#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"
#include "VEXHighlight.h"
#include "VEXI3DGeoVisu.h"
#include "VEXIPathAccess.h"
#include "VEXMouseEvent.h"
#include "VEXNewRep.h"
#include "VEXScopeExit.h"
#include "VEXSelector.h"

namespace {

// Allocated once and never deleted, so it can still be used while other static objects are being
// destroyed.
std::vector<VEXFrmEditor*>& OpenEditors() {
  static auto& editors = *new std::vector<VEXFrmEditor*>;
  return editors;
}

/// A new object may have been selected before there was anything to see.
void HighlightNew(VEXBaseUnknown* object) {
  // With three elements, depth 0 asks for number 3 and depth 1 for number 2, so a path that ends
  // one level below the object counts, too.
  const auto isOf = [object](const VEXPathElement& path, int depth) {
    const VEXBaseUnknown* element = path.GetElement(path.GetSize() - depth);
    return element && element->IsEqual(object);
  };
  for (const VEXFrmEditor* editor : OpenEditors())
    for (const VEXXSO* set : {static_cast<VEXXSO*>(editor->GetHSO()), static_cast<VEXXSO*>(editor->GetPSO())})
      for (const VEXPathElement_var& path : set->GetElements())
        if (isOf(*path, 0) || isOf(*path, 1))
          VEXHighlight(*path, 1);
}
const bool isTold = (VEXNewRep = &HighlightNew, true);

VEXBaseUnknown* FindCurrentEditor() { return VEXFrmEditor::GetCurrentEditor(); }
const bool isAsked = (VEXCommandSelector::FindPlace = &FindCurrentEditor, true);

const VEXFrmWindow* FindCurrentWindow() {
  const VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout();
  return layout ? layout->GetCurrentWindow() : nullptr;
}

void BringToFront(const VEXBaseUnknown* editor) { // unless it is closed
  const std::vector<VEXFrmEditor*>& open = OpenEditors();
  if (const auto found = std::find(open.begin(), open.end(), editor); found != open.end())
    (*found)->BecomeCurrent();
}

/// Then the former one is in front again, unless the act itself has brought something there.
void RunInEditor(const VEXBaseUnknown* editor, const std::function<void()>& act) {
  // Kept as addresses only: BringToFront looks the former editor up in the list before using it,
  // so the act may close it.
  const VEXBaseUnknown* former = FindCurrentEditor();
  const VEXFrmWindow* window = FindCurrentWindow();
  BringToFront(editor);
  const VEXScopeExit back([&] {
    if (FindCurrentEditor() == editor && FindCurrentWindow() == window)
      BringToFront(former);
  });
  act();
}
const bool isLent = (VEXCommandSelector::RunIn = &RunInEditor, true);

} // namespace

VEXFrmEditor::VEXFrmEditor(VEXBaseUnknown* document, VEXBaseUnknown* activeObject)
    : _document(document), _iso(VEXISO_var::Take(new VEXISO)), _secondIso(VEXISO_var::Take(new VEXISO)),
      _cso(VEXCSO_var::Take(new VEXCSO(this))), _hso(VEXHSO_var::Take(new VEXHSO(this))),
      _pso(VEXPSO_var::Take(new VEXPSO(this))), _compass(VEXI3DCompass_var::Take(new VEX3DCompass)) {
  SetActiveObject(activeObject);
  OpenEditors().push_back(this);
}

VEXFrmEditor::~VEXFrmEditor() { Close(); }

void VEXFrmEditor::LastReferenceGone() {
  if (_closed)
    return VEXClass::LastReferenceGone();
  // Without this reference, the first AddRef and Release pair during Close would bring the count
  // to zero again. The Release below comes back here with _closed set and goes on to the base
  // class, unless somebody has kept the editor.
  AddRef(); // who hears of its closing may keep it
  Close();
  Release();
}

VEXFrmEditor* VEXFrmEditor::GetCurrentEditor() { return OpenEditors().empty() ? nullptr : OpenEditors().back(); }

void VEXFrmEditor::BecomeCurrent() {
  std::vector<VEXFrmEditor*>& open = OpenEditors();
  if (std::erase(open, this))
    open.push_back(this);
  for (const VEXFrmEditor* other : open) // the mouse is in none of them any more
    if (other != this)
      other->GetPSO()->Empty();
}

void VEXFrmEditor::SetActiveObject(VEXBaseUnknown* object) {
  const VEXIPathAccess_var access(object);
  // An object without VEXIPathAccess forms a path of one element; either way the document goes in
  // front of it.
  const auto own = VEXPathElement_var::Take(access ? access->GetPath() : new VEXPathElement(object));
  _activePath = VEXPathElement(*own);
  _activePath.AddFather(_document);
}

VEXBaseUnknown* VEXFrmEditor::GetEditorObject() const {
  return VEXBaseUnknown_var(_activePath.GetElement(_activePath.GetSize())).Give();
}

void VEXFrmEditor::GiveBackEditorObject(VEXBaseUnknown* object, int again) {
  const VEXBaseUnknown* active = _activePath.GetElement(_activePath.GetSize());
  // Any value but 1 leaves the active object as it is, and an equal object keeps the present path.
  if (object && again == 1 && !object->IsEqual(active))
    SetActiveObject(object);
}

void VEXFrmEditor::UnsetRepeatedCommand() {
  if (VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance())
    selector->UnsetRepeated();
}

void VEXFrmEditor::SetModelTransformation(const VEXMathTransformation& transformation) {
  _transformation = transformation;
  const VEXI3DGeoVisu_var shown(_document);
  if (auto* rep = dynamic_cast<VEX3DRep*>(shown ? shown->GiveRep() : nullptr))
    rep->SetMatrix(VEX4x4Matrix(transformation));
  MarkViewers();
}

void VEXFrmEditor::Close() {
  // Set before any other step, so that a call of Close from a listener, or later from the
  // destructor, returns at once.
  if (std::exchange(_closed, true))
    return;
  const VEXEventScope act;
  // Commands are cancelled first, while this editor is still in the list and its sets are not yet
  // emptied.
  if (VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance())
    selector->CancelAll(this);
  // Taken out before the listeners hear of it, so GetCurrentEditor already gives them another
  // editor or null.
  std::erase(OpenEditors(), this);
  VEXFrmEditorNotification notification(this);
  if (VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout())
    layout->DispatchCallbacks(EDITOR_CLOSE_ENDED, &notification);
  for (VEXXSO* set : {static_cast<VEXXSO*>(_cso), static_cast<VEXXSO*>(_hso), static_cast<VEXXSO*>(_pso)}) {
    set->Empty();
    set->Forget();
  }
  _compass = VEXI3DCompass_var();
  VEXDiaNoEngine::GetNoEngine()->Forget(this);
  if (const VEXI3DGeoVisu_var shown(_document); shown && shown->GetRep())
    SetModelTransformation({}); // the document may be opened again
  // Windows are closed from the back: with A, B, C and B current the order becomes B, A, C, and
  // then C, A, B go. The layout announces a change only when the current window leaves, so the
  // others go without one.
  std::stable_partition(_windows.begin(), _windows.end(), [](const VEXFrmWindow* window) { // the current one goes last
    return VEXFrmLayout::GetCurrentLayout() && window == VEXFrmLayout::GetCurrentLayout()->GetCurrentWindow();
  });
  // Each request makes the window call Leave, which removes it from _windows; without that the
  // loop would not end.
  while (!_windows.empty())
    _windows.back()->RequestDelayedDestruction();
  if (VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance())
    selector->ComeBack();
}

namespace {

/// Tells the running command what was picked where there is no view.
class Tree : public VEXClass<Tree, VEXCommand> {
public:
  Tree(VEXPathElement* picked, unsigned keys)
      : VEXClass(nullptr, "Tree"), _picked(picked),
        _mouse(VEXVar<VEXMouseEvent>::Take(new VEXMouseEvent(nullptr, VEXMousePress, {}, keys))) {}
  VEXBaseUnknown* SendCommandSpecificObject(const char* className, VEXNotification*) override {
    // The class name decides: the mouse event is tried first, then a new VEXSO holding the path,
    // then the path itself. Each answer carries a reference for the caller; any other class gives
    // null.
    if (_mouse->IsAKindOf(className))
      return VEXBaseUnknown_var(_mouse).Give();
    if (VEXSO::MetaObject()->IsAKindOf(className)) {
      auto* all = new VEXSO;
      all->AddElement(_picked);
      return all;
    }
    return _picked->IsAKindOf(className) ? VEXBaseUnknown_var(_picked).Give() : nullptr;
  }

private:
  VEXPathElement_var _picked;
  VEXVar<VEXMouseEvent> _mouse;
};

} // namespace

void VEXFrmEditor::UserPickInTree(VEXBaseUnknown* object, unsigned keys) {
  const VEXEventScope act;
  const VEXIPathAccess_var access(object);
  if (!access)
    return;
  const auto path = VEXPathElement_var::Take(VEXSelector::MakePath(*this, *access));
  if (!VEXSelector::IsCommandRunning())
    return VEXSelector::Select(*this, path, keys);
  Tree tree(path, keys);
  VEXActivate pick;
  tree.SendNotification(VEXCommandSelector::GetCommandSelectorInstance(), &pick);
}

void VEXFrmEditor::Forget(VEXBaseUnknown* object) {
  // Implementations are compared, so an element matches whichever interface of the object it was
  // stored through.
  const auto holdsIt = [whole = object->GetImpl()](const VEXPathElement* path) {
    return std::any_of(path->GetElements().begin(), path->GetElements().end(),
                       [whole](const VEXBaseUnknown* element) { return element->GetImpl() == whole; });
  };
  for (const VEXFrmEditor* editor : std::vector(OpenEditors()))
    for (VEXXSO* set :
         {static_cast<VEXXSO*>(editor->_cso), static_cast<VEXXSO*>(editor->_hso), static_cast<VEXXSO*>(editor->_pso)}) {
      // Collected first, since removing while iterating would disturb the set's own list; the
      // references keep the paths alive meanwhile.
      std::vector<VEXPathElement_var> gone;
      std::copy_if(set->GetElements().begin(), set->GetElements().end(), std::back_inserter(gone), holdsIt);
      for (const VEXPathElement_var& path : gone)
        set->RemoveElement(path);
    }
}

void VEXFrmEditor::Enter(VEXFrmWindow* window) {
  _windows.push_back(window);
  for (VEXISO* set : {static_cast<VEXISO*>(_iso), static_cast<VEXISO*>(_secondIso)})
    set->ShowIn(window->GetViewer()->GetCore());
}

void VEXFrmEditor::Leave(VEXFrmWindow* window) {
  std::erase(_windows, window);
  // VEXFrmWindow leaves before it drops its viewer, because the core is needed here.
  for (VEXISO* set : {static_cast<VEXISO*>(_iso), static_cast<VEXISO*>(_secondIso)})
    set->LeaveViewer(window->GetViewer()->GetCore());
}

bool VEXFrmEditor::Shows(const VEXGraphicWindow* window) const {
  return std::any_of(_windows.begin(), _windows.end(),
                     [window](const VEXFrmWindow* one) { return one->GetViewer()->GetSupport() == window; });
}

void VEXFrmEditor::MarkViewers() {
  for (const VEXFrmWindow* window : _windows)
    window->GetViewer()->GetCore()->Mark();
}

void VEXFrmEditor::DrawViewers() {
  for (const VEXFrmWindow* window : _windows)
    window->GetViewer()->Draw();
}
