#pragma once

// The file in which the frame keeps a project: the instances with their data sets.
//
//     <FrameProject format="2" instances="2">
//       <Instance name="P1" systemTag="P1" progId="..." dataSet="..." checksum="1C291CA3"/>
//       <Instance .../>
//     </FrameProject>
//
// Each instance is a line with a checksum of its own, so that damage reaches no other one. Line ends mean
// nothing: an editor may have parted the lines otherwise. Neither do comments and a DOCTYPE.

#include <string>
#include <vector>

#include "platform/automation/types.h"

struct StoredInstance {
    std::string name;
    std::string systemTag;
    std::string progId;
    std::vector<BYTE> dataSet;
    bool hasSettings = true;  // of a device or a document; a new one is isNew="1" in the file

    bool operator==(const StoredInstance&) const = default;
};

// An instance that could not be brought back. Its line goes from file to file as it is.
struct UnloadedInstance {
    std::string name;  // as far as it can be read
    std::string line;
    std::string reason;
};
UnloadedInstance KeepUnloaded(const StoredInstance& instance, const std::string& reason);

// Whether the name of an instance comes back from the file as it is.
bool IsStorable(const std::string& name);

struct Project {
    std::vector<StoredInstance> instances;
    std::vector<UnloadedInstance> damaged;
    size_t missing = 0;  // lines that the file has lost
    size_t hash = 0;     // of the file's content
};

// Replaces the file in one step, so that a failure leaves the old one. The hash of its content. Throws
// std::runtime_error.
size_t WriteProjectFile(const std::string& path, const std::vector<StoredInstance>& instances,
                        const std::vector<UnloadedInstance>& unloaded = {});

// Throws std::runtime_error when the file is missing, no project file or of a later format, and when one of
// the first format, which has a checksum for all of it, is damaged.
Project ReadProjectFile(const std::string& path);
