/*
 * Adds checked access by mesh number to a list: reading or removing a number that isn't there
 * fails, while writing overwrites an entry or lets the list grow.
 */
#pragma once

#include "VEXList.h"
#include "VEXResult.h"

/// One entry for each mesh, counted from 1.
template <class T> class VEXKyCPPerMesh : public VEXList<T> {
public:
  using VEXList<T>::operator[];
  bool Has(int mesh) const { return mesh >= 1 && mesh <= this->Size(); }
  HRESULT Set(int mesh, const T& entry) {
    // A new entry goes to the end whatever the number: with 3 entries, Set(9, entry) fills number
    // 4.
    if (Has(mesh))
      (*this)[mesh] = entry;
    else
      this->Append(entry);
    return S_OK;
  }
  HRESULT SetInPlace(int mesh, const T& entry) { // with empty ones up to there
    if (mesh < 1)
      return E_FAIL;
    // Once the number exists, Set overwrites it instead of appending.
    while (this->Size() < mesh)
      this->Append(T());
    return Set(mesh, entry);
  }
  HRESULT Get(int mesh, T& entry) const {
    if (!Has(mesh))
      return E_FAIL;
    entry = (*this)[mesh];
    return S_OK;
  }
  HRESULT Remove(int mesh) {
    if (!Has(mesh))
      return E_FAIL;
    this->RemovePosition(mesh);
    return S_OK;
  }
  void MakeRoom(int mesh) { // where there are meshes
    if (Has(mesh))
      this->InsertAt(mesh, T());
  }
};
