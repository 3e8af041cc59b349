#pragma once

#include <type_traits>

#include "VEXResult.h"
#include "VEXXHContext.h"

/// Host errors end a computation without a result. It answers an HRESULT, or whether it found what is asked for.
template <class F> HRESULT VEXKyTry(F compute) {
  HRESULT result = E_FAIL;
  VEXXHContext::Run([&] {
    if constexpr (std::is_same_v<decltype(compute()), bool>)
      result = compute() ? S_OK : E_FAIL;
    else
      result = compute();
  });
  return result;
}
