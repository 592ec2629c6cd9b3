// The parameters in a stored data set: a stream that fails changes nothing, one that loads comes back the same.

#include <cstdlib>

#include "tests/toolkit/fixtures/StoredParameters.h"

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
    const auto dtm = NewStoredDtm();
    const std::vector<std::string> before = StoredValues(dtm);
    const HRESULT result = Load(dtm, {reinterpret_cast<const char*>(data), size});
    if (result == E_UNEXPECTED) std::abort();
    if (FAILED(result)) {
        if (StoredValues(dtm) != before) std::abort();
        return 0;
    }
    const std::string stored = Save(dtm);
    const auto fresh = NewStoredDtm();
    if (stored.empty() || FAILED(Load(fresh, stored)) || Save(fresh) != stored) std::abort();
    return 0;
}
