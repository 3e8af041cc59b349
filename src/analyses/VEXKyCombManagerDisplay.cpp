/*
 * Builds the scene graph of one comb and moves it between holders: a container, the set of an
 * editor, or a caller who takes it through GetRep. NeedDrawing makes bag, rep and comb, and
 * FillDrawing hands them the teeth, which needs the comb to exist. The three drawing pointers are
 * forgotten together, whether the drawing is destroyed or handed over. LeaveContainer has to run
 * while _set is still known, as the container is removed from that set.
 */
#include "VEXFrmWindow.h"
#include "VEXKy3DISO.h"
#include "VEXKy3DManipulator.h"
#include "VEXKyCombManager.h"
#include "VEXViewer.h"

// The drawing

void VEXKyCombManager::NeedDrawing() {
  if (!_comb)
    Refresh(0);
  MakeDrawing(); // without teeth it is still empty
}

void VEXKyCombManager::MakeDrawing() {
  if (!_bag) {
    _bag = new VEX3DBagRep;
    if (_manipulator)
      _manipulator->AssociateToRep(_bag);
    PutIntoContainer();
  }
  if (_comb)
    return;
  // The manager's fields outlive a drawing that was handed over or destroyed. Replaying them here
  // gives the next comb the same settings; one left out would be lost with each new drawing.
  _comb = new VEXKy3DCombGP(_titles[0], _titles[1], _titles[2], _titles[3], _titles[4]);
  _rep = new VEXKyCombRep(_comb);
  _bag->AddChild(_rep);
  _comb->SetResolution(_resolution);
  _comb->SetThickness(_thickness);
  _comb->SetAbsMaxUserDist(_longest);
  _comb->SetScale(_scale);
  _comb->SetLogMode(_logMode);
  _comb->SetReferenceMaxValue(_reference);
  _comb->SetState(GetState(), 1);
  _comb->SetAditionnalText(_additionalText);
  if (_analysed)
    _comb->AnalysePoint(_analysed->foot, _analysed->tip, _analysed->colours, 1);
}

void VEXKyCombManager::FillDrawing() {
  _comb->CleanUp(); // else the particular points of before remain
  constexpr const unsigned* palette = nullptr;
  _comb->Set(_feet, _tips, _box, _least, _greatest, palette);
  // The first source at hand wins: a colour for each tooth, then the set, then the single colour.
  // The array must hold as many entries as there are feet.
  if (_colours && _feet) { // copied, since a drawing that was handed over may outlive them
    const VEXMathSetOfLongs colours(_feet->GetNumberOfPoints(), reinterpret_cast<const int*>(_colours));
    _comb->SetColor(&colours);
  } else if (_colourSet && _colourSet->GetNumberOfLongs() > 0)
    _comb->SetColor(_colourSet);
  else if (Has(VEXKyCombGlobalColour))
    _comb->SetGlobalColor(_globalColour);
  _comb->SetSigns(_signs);
  _rep->SetTextsOld();
}

// While the texts are old, their values are still to be worked out and no second filling is
// needed.
void VEXKyCombManager::ValuesChanged() {
  if (_comb && !_rep->AreTextsOld())
    FillDrawing(); // particular points are found once for each filling
}

// Destroys nothing, so somebody else must hold the bag, or it has to be destroyed before.
void VEXKyCombManager::ForgetDrawing() {
  _bag = nullptr;
  _rep = nullptr;
  _comb = nullptr;
}

void VEXKyCombManager::DestroyDrawing() {
  if (_bag)
    _bag->Destroy();
  ForgetDrawing();
}

// The caller takes the drawing over, and the next call builds another. A comb that shows itself
// gives null.
VEX3DBagRep* VEXKyCombManager::GetRep() {
  if (Has(VEXKyCombShown))
    return nullptr;
  NeedDrawing();
  VEX3DBagRep* const handedOver = _bag;
  ForgetDrawing();
  return handedOver;
}

void VEXKyCombManager::UnreferenceComb() {
  if (_bag && _bag->GetNbParents() == 0 && _isInSet)
    ForgetDrawing(); // the member of the set holds it
}

// In the views of an editor

void VEXKyCombManager::PutIntoContainer() {
  if (!_container)
    return;
  VEX3DBagRep* shown = _container->GetBagRep();
  if (!_isContainerGiven) {
    // The new bag goes in before the old one is destroyed, so the container does not point to an
    // ended rep.
    _container->SetBagRep(_bag);
    if (shown)
      shown->Destroy();
    return;
  }
  if (!shown) // several combs stand in it side by side, and each may go
    _container->SetBagRep(shown = new VEX3DBagRep);
  shown->AddChild(_bag);
}

void VEXKyCombManager::StandInPart() {
  const VEX4x4Matrix place(GetPlace());
  // The bag's own matrix is asked too, since a comb that returns to the identity must lose its
  // former place.
  if (!place.IsIdentity() || !_bag->GetMatrix().IsIdentity())
    _bag->SetMatrix(place);
}

void VEXKyCombManager::EnterSet(int refresh) {
  if (!_set)
    return;
  StandInPart();
  if (!_container)
    _container = VEXKy3DISO_var::Take(new VEXKy3DISO(_bag));
  if (!_set->IsMember(_container))
    _set->AddElement(_container);
  else if (refresh)
    _set->UpdateElement(_container);
  _isInSet = true;
  _bag->SetNewId(_modelId);
}

/// The comb's container leaves the set, unless other combs still stand in it; one of its own ends with the drawing.
void VEXKyCombManager::LeaveContainer() {
  if (!_container)
    return;
  const VEXIKyRepsContainer_var container = _container;
  if (_isContainerGiven) {
    DestroyDrawing();
    // Counted after this drawing has ended: with two combs one child remains and the container
    // stays, with the last one it goes.
    const VEX3DBagRep* shown = container->GetBagRep();
    if (_isInSet && _set && (!shown || shown->GetNbChildren() == 0))
      _set->RemoveElement(container);
  } else {
    if (_set)
      _set->RemoveElement(container);
    if (VEX3DBagRep* shown = container->GetBagRep()) { // perhaps forgotten here
      container->SetBagRep(nullptr);
      shown->Destroy();
    }
    DestroyDrawing();
    _container = nullptr;
  }
  _isInSet = false;
}

void VEXKyCombManager::LeaveSet() {
  if (_set)
    LeaveContainer();
  _set = nullptr;
}

void VEXKyCombManager::SetSpecificRepsContainer(VEXIKyRepsContainer* container) {
  if (_container == container)
    return;
  const bool wasInSet = _isInSet;
  if (_container && _bag) { // the drawing moves
    if (!_isContainerGiven)
      _container->SetBagRep(nullptr);
    else if (VEX3DBagRep* shown = _container->GetBagRep())
      shown->RemoveChild(_bag);
  }
  // LeaveContainer would destroy the drawing that is to move, so its pointers are put aside and
  // restored afterwards.
  const auto drawing = std::tuple(_bag, _rep, _comb);
  ForgetDrawing();
  LeaveContainer();
  std::tie(_bag, _rep, _comb) = drawing;
  _container = container;
  _isContainerGiven = container != nullptr;
  if (!_bag)
    return;
  PutIntoContainer();
  if (wasInSet)
    EnterSet(1);
}

void VEXKyCombManager::SetEditor(VEXFrmEditor* editor) { _editor = editor ? editor : VEXFrmEditor::GetCurrentEditor(); }

void VEXKyCombManager::EditorClosed(const char*, void*, VEXNotification* notification, void*, int) {
  const auto* closing = dynamic_cast<VEXFrmEditorNotification*>(notification);
  if (!closing || closing->GetEditor() != _editor)
    return;
  LeaveSet();
  _editor = nullptr;
}

void VEXKyCombManager::SetModelId(VEXModelIdentificator& id) { _modelId = id; }

void VEXKyCombManager::SetPositioningTransfo(const VEXMathTransformation& place) { _positioning = place; }

void VEXKyCombManager::Redraw(int wanted) {
  if (wanted && _set && _bag)
    _bag->TellChange();
}

void VEXKyCombManager::SetHighlightMode(unsigned int mode) {
  if (!_comb)
    return;
  _comb->SetHighlightMode(mode);
  if (VEXViewer* viewer = VEXViewer::GetCurrentViewer())
    viewer->Draw();
}

void VEXKyCombManager::UpdateVisu() { GetCallbackManager()->DispatchCallbacks(REFRESH_VISU_REQUESTED()); }

void VEXKyCombManager::CleanDependencies() {
  _ownFeet.reset();
  _ownTips.reset();
  _ownSigns.reset();
  _ownColours.reset();
  _feet = _tips = nullptr;
  _signs = _colourSet = nullptr;
  _colours = nullptr;
  _analysed.reset();
  _lastHit.reset();
  if (_manipulator)
    std::exchange(_manipulator, nullptr)->RequestDelayedDestruction();
  LeaveContainer();
  _container = nullptr;
  _set = nullptr;
  // Reaches a drawing without a container, for which LeaveContainer returns at once.
  DestroyDrawing();
  for (auto& set : _particulars)
    set.reset();
  // This pointer is shared among the combs and would dangle after the end of this one.
  if (_PreviousActivatedComb == this)
    _PreviousActivatedComb = nullptr;
}
