#pragma once

#include <vector>

class VEXRep;

/// Reps that are shown one after the other: by a bag, a viewer or a viewpoint. A rep that ends leaves all its lists; it
/// may stand in several, but in each once.
class VEXRepList {
public:
  explicit VEXRepList(VEXRep* father = nullptr) : _father(father) {}
  VEXRepList(const VEXRepList&) = delete;
  VEXRepList& operator=(const VEXRepList&) = delete;
  ~VEXRepList() { Clear(); }

  bool Add(VEXRep*);
  bool Remove(VEXRep*); // it lives on
  void Replace(VEXRep* old, VEXRep* now);
  void Clear();

  VEXRep* GetFather() const { return _father; } // the bag; null for a viewer
  int Size() const { return static_cast<int>(_reps.size()); }
  VEXRep* operator[](int i) const { return i >= 0 && i < Size() ? _reps[i] : nullptr; } // from 0

private:
  VEXRep* _father;
  std::vector<VEXRep*> _reps;
};
