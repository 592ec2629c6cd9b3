#include "platform/automation/errors.h"

#include <new>

const char* CAtlException::what() const noexcept {
    return "operation failed with an HRESULT";
}

void AtlThrow(HRESULT result) {
    throw CAtlException(result);
}
void _com_issue_error(HRESULT result) {
    throw _com_error(result);
}

HRESULT ResultOfException() noexcept {
    try {
        throw;
    } catch (const CAtlException& error) {
        return FAILED(error.m_hr) ? error.m_hr : E_FAIL;
    } catch (const std::bad_alloc&) {
        return E_OUTOFMEMORY;
    } catch (...) {
        return E_FAIL;
    }
}
