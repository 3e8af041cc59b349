#pragma once

#include "VEXVueSender.h"

/// Lets people act on reps: its father hears what happens to them. A manipulator without reps hears nothing, unless a
/// viewer has made it active.
class VEXManipulator : public VEXClass<VEXManipulator, VEXVueSender> {
public:
  VEXManipulator(VEXCommand* father, const VEXString& name, VEXRep* = nullptr);

  void AddRepToManipulate(VEXRep* rep) { _reps.Add(rep); }
  void AssociateToRep(VEXRep* rep) { AddRepToManipulate(rep); }
  void RemoveRepToManipulate(VEXRep* rep) { _reps.Remove(rep); }
  void RequestDelayedDestruction() override; // its reps stay, but lead to it no more

  // The class names of what it sends.
  static const char* GetVEXPreactivate() { return VEXPreactivate::ClassName(); }
  static const char* GetVEXMove() { return VEXMove::ClassName(); }
  static const char* GetVEXEndPreactivate() { return VEXEndPreactivate::ClassName(); }
  static const char* GetVEXActivate() { return VEXActivate::ClassName(); }
  static const char* GetVEXEndActivate() { return VEXEndActivate::ClassName(); }
  static const char* GetVEXBeginManipulate() { return VEXBeginManipulate::ClassName(); }
  static const char* GetVEXManipulate() { return VEXManipulate::ClassName(); }
  static const char* GetVEXEndManipulate() { return VEXEndManipulate::ClassName(); }
  static const char* GetVEXEdit() { return VEXEdit::ClassName(); }
  static const char* GetVEXContext() { return VEXContext::ClassName(); }
  static const char* GetVURAzavova() { return GetVEXContext(); }
  static const char* GetVEXEndContext() { return VEXEndContext::ClassName(); }
  /// Asked like a companion: the set of the paths of all that lies under the pointer, the nearest first.
  static inline const char* const PickAllUnder = "VEXSO";

  // For the viewers.
  virtual VEXManipulator* GetTarget() { return this; } // who is told; null: nobody, and what lies behind is hit
  /// Of the selector: something happens where nothing is hit.
  virtual void HearGround(VEXVueNotification&) {}
  static VEXManipulator* Find(const std::vector<VEXRep*>& fromRoot); // the nearest one above the rep hit; null possible

private:
  VEXRepList _reps{this};
};
