#pragma once

#include "VEXModelNotifications.h"

// Changes of a feature that are none of its geometry. Who listens tells them apart by their class.

/// An attribute has another value.
class VEXModifyAttribut : public VEXClass<VEXModifyAttribut, VEXModify> {
public:
  using VEXClass::VEXClass;
  VEXModify* Clone() const override { return new VEXModifyAttribut(*this); }
};

/// The same, done by a panel.
class VEXMuiModifyAttribute : public VEXClass<VEXMuiModifyAttribute, VEXModify> {
public:
  using VEXClass::VEXClass;
  VEXModify* Clone() const override { return new VEXMuiModifyAttribute(*this); }
};

/// A constraint holds it.
class VEXAppendConstraint : public VEXClass<VEXAppendConstraint, VEXModify> {
public:
  using VEXClass::VEXClass;
  VEXModify* Clone() const override { return new VEXAppendConstraint(*this); }
};

/// The same, done by a panel.
class VEXMuiAppendConstraint : public VEXClass<VEXMuiAppendConstraint, VEXModify> {
public:
  using VEXClass::VEXClass;
  VEXModify* Clone() const override { return new VEXMuiAppendConstraint(*this); }
};

/// A panel has taken a constraint off.
class VEXMuiRemoveConstraint : public VEXClass<VEXMuiRemoveConstraint, VEXModify> {
public:
  using VEXClass::VEXClass;
  VEXModify* Clone() const override { return new VEXMuiRemoveConstraint(*this); }
};
