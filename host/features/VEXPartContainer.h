#pragma once

#include <vector>

#include "VEXIContainer.h"
#include "VEXSpecObject.h"

class VEXDocument;
class VEXGeoFactory;
class VEXSpecTransaction;

/// The one container of a part: the features, and every factory that is asked of it.
class VEXPartContainer : public VEXClass<VEXPartContainer, VEXIContainer> {
public:
  explicit VEXPartContainer(VEXDocument* document) : _document(document) {}
  ~VEXPartContainer() override { Clear(); }

  VEXDocument* GetDocument() const { return _document; }
  VEXPartContainer& RequireOpen(); // itself; throws when the part is closed
  VEXGeoFactory* GetGeoFactory() const;
  /// The features that may stand on others, the oldest first: at hand, so that one more doesn't ask them all.
  const std::vector<VEXSpecObject*>& GetFollowers() const;
  std::vector<VEXSpecObject_var> FindWritten() const; // whose bodies were written in place, and not announced yet
  VEXSpecObject* GetPart() const { return _features.empty() ? nullptr : _features.front(); }
  const std::vector<VEXSpecObject_var>& GetFeatures() const { return _features; } // the part first
  std::vector<VEXSpecObject*> GetUsersOf(const VEXSpecObject*) const;             // direct ones

  /// A new feature below the part, in no need of an update yet. Without a name it is called after its type.
  VEXSpecObject_var Create(VEXStartUp&, const VEXUnicodeString& name);
  VEXUnicodeString NameNext(const std::string& kind); // "Curve.3" is the third of its kind
  /// Sends the delete event, then takes the feature and its children out; holders can still read it.
  void Remove(VEXSpecObject&);
  void Clear(); // the document ends

  VEXISpecObject_var current;            // object that new features follow
  std::vector<VEXSpecObject_var> unseen; // they have something to show since what shows the document last looked

  struct {
    int step = 0; // the step that it belongs to
    VEXSpecTransaction* transaction = nullptr;
  } openTransaction;

private:
  void Enter(VEXSpecObject&, std::size_t place);
  std::size_t Leave(VEXSpecObject&);                                  // where it was
  void TakeOut(VEXSpecObject&, std::vector<VEXSpecObject_var>& left); // with what it has moved
  void LeaveToOthers(VEXSpecObject& moved);
  void RecordMembership(VEXSpecObject&, std::size_t place);
  mutable std::vector<VEXSpecObject*> _followers;
  mutable bool _followersAreInOrder = true;
  VEXDocument* _document;
  std::vector<VEXSpecObject_var> _features;
  std::map<std::string, int> _named;
  std::vector<VEXSpecObject*> _movers; // they write into the geometry of others
};
using VEXPartContainer_var = VEXVar<VEXPartContainer>;
