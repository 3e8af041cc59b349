#pragma once

#include <functional>
#include <vector>

class VEXManipulator;
class VEXRep;

/// Reps that are shown one after the other, by a bag, a viewer or a viewpoint, or those of a manipulator. A rep that
/// ends leaves all its lists; it may stand in several, but in each once.
class VEXRepList {
public:
  explicit VEXRepList(VEXRep* father) : _father(father) {} // whoever shows the father shows them
  explicit VEXRepList(std::function<void()> changed) : _changed(std::move(changed)) {}
  explicit VEXRepList(VEXManipulator* manipulator) : _manipulator(manipulator) {}
  VEXRepList(const VEXRepList&) = delete;
  VEXRepList& operator=(const VEXRepList&) = delete;
  ~VEXRepList() { Drop(); }

  bool Add(VEXRep*);
  bool Remove(VEXRep*); // it lives on
  void Replace(VEXRep* old, VEXRep* now);
  void Clear();
  void TellChange() const; // to those who show the reps

  VEXRep* GetFather() const { return _father; }                   // the bag; null for others
  VEXManipulator* GetManipulator() const { return _manipulator; } // null for who shows the reps
  int Size() const { return static_cast<int>(_reps.size()); }
  VEXRep* operator[](int i) const { return i >= 0 && i < Size() ? _reps[i] : nullptr; } // from 0

private:
  void Drop();

  VEXRep* _father = nullptr;
  VEXManipulator* _manipulator = nullptr;
  std::function<void()> _changed;
  std::vector<VEXRep*> _reps;
};
