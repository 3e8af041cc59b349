#pragma once

#include "VEX3DBagRep.h"
#include "VEX3DManipulator.h"

/// Something that people take and move. Its reps hang in a bag, drawn at the handle's position.
///
/// Handles form chains: those whose father is a handle hang in its bag and move with it. A chain is one target:
/// whatever happens to one of its handles, the topmost moves, by the style of the one that was hit, and tells its
/// father. A handle taken out of its chain stays drawn but is no target.
class VEX3DVisuHandle : public VEXClass<VEX3DVisuHandle, VEXManipulator>, public VEXManipulationGeometry {
public:
  VEX3DVisuHandle(VEXCommand* father, const VEXString& name, int, int, int, VEX3DRep* rep, ManipulationStyle style,
                  VEXManipulator* manipulator = nullptr);
  VEX3DVisuHandle(VEXCommand* father, const VEXString& name, int, ManipulationStyle first, VEX3DRep* firstRep,
                  ManipulationStyle second, VEX3DRep* secondRep, VEXManipulator* manipulator = nullptr);
  ~VEX3DVisuHandle() override;
  void SetFather(VEXCommand*) override;

  virtual VEXMathAxis GetPosition() const { return _position; } // in the scene
  void SetPosition(const VEXMathAxis&);
  VEX3DBagRep* GetRep() const;
  /// The manipulator that lends the handle its styles; null when it has ended.
  VEXManipulator* GetManipulator() const { return _manipulator && !_manipulator->IsEnding() ? _manipulator : nullptr; }
  void SwitchVisibility(VEXCommand*, VEXNotification*, void*); // a callback: hides the handle, or shows it again

  /// Something has happened to a handle of the chain, of which this is the topmost: it moves and sends on.
  virtual void InterpretNotification(VEXCommand* from, VEXNotification*, void*);
  /// The one hovered or dragged; null: itself.
  VEX3DVisuHandle* GetActiveChild() const { return _activeChild; }

  VEXManipulator* GetTarget() override;
  DragStart GetDragStart(const VEXVueSender& part) const override;
  void Tell(VEXVueNotification&, VEXVueSender& part) override;

private:
  class Bag;
  ManipulationStyle GetStyle() const;
  const VEX3DVisuHandle& GetLeader(const VEXCommand* part) const; // whose style and geometry count

  VEXVar<Bag> _bag;
  VEXVar<VEXManipulator> _manipulator;
  VEXVar<VEX3DVisuHandle> _activeChild;
  ManipulationStyle _style;
  VEXMathAxis _position;
  bool _isTakenOut = false;
};
