#pragma once

#include "VEXMathTransformation.h"
#include "VEXNotification.h"
#include "VEXRepPath.h"
#include "VEXViewAct.h"

class VEXDlgContextualMenu;

/// An act of the mouse in a viewer, as its notifications carry it.
class VEXViewerEvent : public VEXClass<VEXViewerEvent, VEXNotification> {
public:
  explicit VEXViewerEvent(VEXViewAct* act) : _act(act) {}
  /// To what lies under the pointer, not to what is dragged; null over nothing.
  VEXRepPath* GetPickPathUnder();
  VEXViewAct* GetAct() const { return _act; }

private:
  VEXVar<VEXViewAct> _act;
  VEXVar<VEXPickPath> _path;
};

/// How something was moved.
class VEXTransformationNotification : public VEXClass<VEXTransformationNotification, VEXNotification> {
public:
  explicit VEXTransformationNotification(VEXNotification* basic = nullptr) : _basic(basic) {}
  const VEXMathTransformation& GetTransformation() const { return _transformation; }
  void SetTransformation(const VEXMathTransformation& transformation) { _transformation = transformation; }
  VEXNotification* GetBasicNotification() const { return _basic; } // the VEXViewerEvent; null possible

private:
  VEXMathTransformation _transformation;
  VEXNotification_var _basic;
};

/// Base of what manipulators, handles and indicators send. None of the classes below derives from another one.
///
/// What accompanies a notification is asked of its sender, by class name and in the coordinates of the scene:
/// VEXMouseEvent, VEXIndicationSegment, VEXGraphicElementIntersection, paths of objects, VEXManipulator::PickAllUnder.
class VEXVueNotification : public VEXClass<VEXVueNotification, VEXNotification> {
public:
  explicit VEXVueNotification(VEXViewerEvent* event = nullptr) : VEXClass(event != nullptr), _event(event) {}

  virtual VEXNotification* GetDataNotification() { return _event; } // of VEXManipulate a VEXTransformationNotification
  VEXPickPath* GetPath();                                           // to what lies under the pointer; null possible
  VEXViewAct* GetAct() const;                                       // null when no viewer has sent it

protected:
  VEXViewerEvent* GetEvent() const { return _event; }

private:
  VEXVar<VEXViewerEvent> _event;
};

// The pointer comes upon something, moves on it, leaves it.
class VEXPreactivate : public VEXClass<VEXPreactivate, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};
class VEXMove : public VEXClass<VEXMove, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};
class VEXEndPreactivate : public VEXClass<VEXEndPreactivate, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};

// A button is pressed there, and released, where no drag is possible.
class VEXActivate : public VEXClass<VEXActivate, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};
class VEXEndActivate : public VEXClass<VEXEndActivate, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};

// A drag.
class VEXBeginManipulate : public VEXClass<VEXBeginManipulate, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};
class VEXManipulate : public VEXClass<VEXManipulate, VEXVueNotification> {
public:
  explicit VEXManipulate(VEXViewerEvent* event = nullptr)
      : VEXClass(event), _data(VEXVar<VEXTransformationNotification>::Take(new VEXTransformationNotification(event))) {}
  VEXNotification* GetDataNotification() override { return _data; }

private:
  VEXVar<VEXTransformationNotification> _data;
};
class VEXEndManipulate : public VEXClass<VEXEndManipulate, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};

// A double click.
class VEXEdit : public VEXClass<VEXEdit, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};
class VEXEndEdit : public VEXClass<VEXEndEdit, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};

/// The menu opens: receivers fill it.
class VEXContext : public VEXClass<VEXContext, VEXVueNotification> {
public:
  explicit VEXContext(VEXViewerEvent* event = nullptr, VEXDlgContextualMenu* menu = nullptr)
      : VEXClass(event), _menu(menu) {}
  VEXDlgContextualMenu* GetContextualMenu() const { return _menu; } // null possible

private:
  VEXDlgContextualMenu* _menu;
};
class VEXEndContext : public VEXClass<VEXEndContext, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};

/// Known to receivers, but never sent.
class VEXDrillActivate : public VEXClass<VEXDrillActivate, VEXVueNotification> {
public:
  using VEXClass::VEXClass;
};
