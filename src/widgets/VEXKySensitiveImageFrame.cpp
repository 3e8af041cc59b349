/*
 * Shows an image in a 2D viewer and lays reps over it that answer the mouse. Each added rep gets a
 * manipulator, whose notifications come back to the callbacks here; those for hover and menu find
 * the rep by its manipulator, store its index as the selected one and tell the father. Rep and
 * manipulator share an entry in one list, and an index is a place in that list, so a removal moves
 * up those behind it. The setters for a rep's look go through one helper that checks the index and
 * redraws.
 */
#include "VEXKySensitiveImageFrame.h"

#include <algorithm>

#include "VEX2DImagePixelGP.h"
#include "VEX2DManipulator.h"
#include "VEX2DViewer.h"
#include "VEXKyLoadImage.h"

int VEXKySensitiveImageFrame::_counter = 0;

VEXKySensitiveImageFrame::VEXKySensitiveImageFrame(VEXDialog* parent, const VEXString& name, std::uint64_t style,
                                                   int width, int height, unsigned long viewerStyle,
                                                   unsigned char locked)
    : VEXDlgFrame(parent, name, style), _viewer(new VEX2DViewer(this, "2DViewer", 0xC0000, width, height, viewerStyle)),
      _image(new VEX2DCustomRep) {
  SetDefaultOrientation(Horizontal);
  SetVerticalAttachment(0, 1, {_viewer});
  SetVerticalAttachment(1, 4, {_viewer});
  SetHorizontalAttachment(0, 1, {_viewer});
  SetHorizontalAttachment(1, 4, {_viewer});
  _viewer->SetBackgroundColor(0, 0, 0, 1);
  _viewer->SetGraduatedBackground(0);
  const auto right = static_cast<float>(width), top = static_cast<float>(height);
  // Has to come before the lock, which takes over the zoom that holds at that moment.
  _viewer->ReframeOn(0, right, 0, top);
  if (locked) {
    VEX2DViewpoint* view = _viewer->GetMain2DViewpoint();
    view->SetTranslationBounds(0, right, 0, top);
    // Lower and upper bound are the same, which leaves the view a single zoom.
    view->SetZoomBounds(view->GetZoom(), view->GetZoom());
  }
  _viewer->AddRep(_image);
}

VEXKySensitiveImageFrame::~VEXKySensitiveImageFrame() { CleanDependencies(); }

void VEXKySensitiveImageFrame::CleanDependencies() {
  _image->Destroy();
  RemoveAllSensitiveReps();
}

void VEXKySensitiveImageFrame::SetImage(const VEXString& fileName) {
  // Emptied before loading, so the former image goes even if the new one can't be read.
  _image->EmptyGPs();
  if (const VEXVar<VEXPixelImage> image = VEXKyLoadImage(fileName)) {
    // With a pixel size of 1 an image 200 pixels wide spans 200 units, and positions in it match
    // those of the reps.
    image->SetXPixelSize(1);
    image->SetYPixelSize(1);
    _image->AddGP(new VEX2DImagePixelGP({0, 0}, image, 3, 0, 0, 0), VEXGraphicAttributeSet());
  }
  Refresh();
}

void VEXKySensitiveImageFrame::Refresh() { _viewer->Draw(); }

// The reps that answer

int VEXKySensitiveImageFrame::AddSensitiveRep(VEX2DRep* rep) {
  if (!rep)
    return -1;
  // This is a local copy, so the changed set has to be written back to the rep.
  VEXGraphicAttributeSet attributes = rep->GetGraphicAttributeSet();
  attributes.SetType(0);
  rep->SetGraphicAttributeSet(attributes);
  _viewer->AddRep(rep);

  VEXString name("manip");
  // The counter goes on across frames and removals, so a name isn't given twice: after manip0 and
  // manip1 comes manip2, even if manip0 is gone.
  name.Append(std::to_string(_counter++).c_str());
  auto* manipulator = new VEX2DManipulator(this, name, nullptr, 2, 0);
  manipulator->AddRepToManipulate(rep);
  using Frame = VEXKySensitiveImageFrame;
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXPreactivate(), &Frame::PreActivateRep);
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXEndPreactivate(), &Frame::EndPreActivateRep);
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXActivate(), &Frame::ActivateRep);
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXContext(), &Frame::ContextualMenuRep);
  // Opening and closing the menu share a callback, which tells them apart by the kind of
  // notification.
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXEndContext(), &Frame::ContextualMenuRep);
  _sensitive.push_back({rep, manipulator});
  Refresh();
  return static_cast<int>(_sensitive.size()) - 1;
}

void VEXKySensitiveImageFrame::End(const Sensitive& one) {
  // The manipulator goes first, so that it doesn't outlast the rep it was given.
  one.manipulator->Destroy();
  one.rep->Destroy();
}

void VEXKySensitiveImageFrame::RemoveSensitiveRep(int index) {
  if (!GetSensitiveRep(index))
    return;
  End(_sensitive[static_cast<std::size_t>(index)]);
  _sensitive.erase(_sensitive.begin() + index);
  // The selection follows the shift. If 2 is selected, removing 2 gives -1, removing 0 gives 1,
  // and removing 3 leaves 2.
  if (_selected == index)
    _selected = -1;
  else if (_selected > index)
    --_selected;
  Refresh();
}

void VEXKySensitiveImageFrame::RemoveAllSensitiveReps() {
  // The member is emptied before the first rep ends, so whoever looks into the list meanwhile
  // finds no entry that is going away. Unlike the removal of a single rep, this doesn't redraw.
  for (const Sensitive& one : std::exchange(_sensitive, {}))
    End(one);
  _selected = -1;
}

VEX2DRep* VEXKySensitiveImageFrame::GetSensitiveRep(int index) const {
  const bool exists = index >= 0 && index < static_cast<int>(_sensitive.size());
  return exists ? _sensitive[static_cast<std::size_t>(index)].rep : nullptr;
}

int VEXKySensitiveImageFrame::GetSensitiveRepPosition(const VEX2DRep* rep) const {
  const auto found = std::find_if(_sensitive.begin(), _sensitive.end(),
                                  [rep](const Sensitive& one) { return static_cast<VEX2DRep*>(one.rep) == rep; });
  return found == _sensitive.end() ? -1 : static_cast<int>(found - _sensitive.begin());
}

// Gives -1 for a manipulator that isn't in the list; GetSensitiveRep turns that into null, at
// which the callbacks stop.
int VEXKySensitiveImageFrame::Find(const VEXCommand* manipulator) const {
  const auto found = std::find_if(_sensitive.begin(), _sensitive.end(), [manipulator](const Sensitive& one) {
    return static_cast<VEX2DManipulator*>(one.manipulator) == manipulator;
  });
  return found == _sensitive.end() ? -1 : static_cast<int>(found - _sensitive.begin());
}

template <class Change> void VEXKySensitiveImageFrame::ChangeRep(int index, Change change) {
  if (VEX2DRep* rep = GetSensitiveRep(index)) {
    change(*rep);
    Refresh();
  }
}

void VEXKySensitiveImageFrame::SetHighlightLookOfRep(int index, int on) {
  SetHighlightModeOfSensitiveRep(index, on != 0);
}

void VEXKySensitiveImageFrame::SetHighlightModeOfSensitiveRep(int index, int mode) {
  ChangeRep(index, [mode](VEX2DRep& rep) { rep.SetHighlightMode(mode, 1); });
}

void VEXKySensitiveImageFrame::SetLowlightModeOfSensitiveRep(int index, int mode) {
  ChangeRep(index, [mode](VEX2DRep& rep) { rep.SetLowlightMode(static_cast<unsigned>(mode)); });
}

void VEXKySensitiveImageFrame::SetShowModeOfSensitiveRep(int index, int show) {
  // The rep's mode runs the other way round: 0 passes 1, and other values pass 0.
  ChangeRep(index, [show](VEX2DRep& rep) { rep.SetShowMode(show == 0, 0); });
}

// The mouse

void VEXKySensitiveImageFrame::PreActivateRep(VEXCommand* manipulator, VEXNotification*, void*) {
  _selected = Find(manipulator);
  VEX2DRep* rep = GetSensitiveRep(_selected);
  if (!rep)
    return;
  // Remembered so that the end of the hover takes away only a highlight that was set here. One
  // that the rep had before stays.
  _wasHighlighted = rep->IsHighlighted();
  if (!_wasHighlighted)
    rep->SetHighlightMode(1, 1);
  Refresh();
  PreactivationDetected();
  SendNotification(GetFather(), GetBeginPreactivationNotification());
}

void VEXKySensitiveImageFrame::EndPreActivateRep(VEXCommand* manipulator, VEXNotification*, void*) {
  // The index stays set after the pointer has left, so that the father can still ask which rep it
  // was.
  _selected = Find(manipulator);
  VEX2DRep* rep = GetSensitiveRep(_selected);
  if (!rep)
    return;
  if (!_wasHighlighted)
    rep->SetHighlightMode(0, 1);
  Refresh();
  EndPreactivationDetected();
  SendNotification(GetFather(), GetEndPreactivationNotification());
}

// Looks up no rep: the selected index is still that of the last hover or menu event. The
// overridable method decides whether the father hears of the click.
void VEXKySensitiveImageFrame::ActivateRep(VEXCommand*, VEXNotification*, void*) {
  if (ActivationDetected())
    SendNotification(GetFather(), GetActivationNotification());
}

/// The father fills the menu, and hears when it closes.
void VEXKySensitiveImageFrame::ContextualMenuRep(VEXCommand* manipulator, VEXNotification* notification, void*) {
  _selected = Find(manipulator);
  // The father gets the manipulator's own notification, and gets it while the highlight still
  // stands.
  if (GetSensitiveRep(_selected))
    SendNotification(GetFather(), notification);
  // The manipulator is looked up again in there, so a rep that the father removed while handling
  // the menu is passed over.
  if (notification->IsAKindOf(VEXManipulator::GetVEXEndContext())) // it ends the hover, too
    EndPreActivateRep(manipulator, notification, nullptr);
}
