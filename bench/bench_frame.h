#pragma once

// A frame for benchmarks, with a registry of its own for the whole program.

#include <unistd.h>

#include <filesystem>

#include "Tervin Dn7/Profile.h"
#include "tests/toolkit/fixtures/DtmInstance.h"

class BenchFrame {
public:
    static BenchFrame& Get() {
        static BenchFrame frame;
        return frame;
    }
    // At the end of the program, when the thread has already given up its apartment.
    ~BenchFrame() {
        container.Detach();
        std::filesystem::remove_all(m_root);
    }

    // So many DTMs, not created yet.
    std::vector<DtmInstance> Instances(int64_t count) {
        std::vector<DtmInstance> instances;
        for (int64_t i = 0; i < count; ++i)
            instances.emplace_back(CLSID_Tervin_Dn7, container,
                                   (u"PT " + ToUtf16(std::to_string(i))).c_str());
        return instances;
    }

    CComPtr<ScriptedFrame> container;

private:
    BenchFrame() {
        setenv("PLATFORM_ROOT", m_root.c_str(), 1);
        CoInitialize(nullptr);
        if (FAILED(RegisterLibrary(LIBRARY_FOLDER "/TervinDn7DTM.so"))) std::abort();
        container = ScriptedFrame::Create();
    }

    const std::filesystem::path m_root =
        std::filesystem::temp_directory_path() / ("dtm_bench_" + std::to_string(getpid()));
};
