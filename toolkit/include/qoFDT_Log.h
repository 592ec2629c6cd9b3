#pragma once

// The communication log: one line a text, in one file that all DTM objects of a library share.

#include <string>

#include "platform/platform.h"

// What a library sets before its first object logs; any thread may log meanwhile.
struct LogSettings {
    bool enabled = false;
    std::string folder = "C:\\Logging";  // empty: debugger output only
    std::string fileName;
    std::string debugPrefix;  // stands before every text in the debugger output
};
void SetLogSettings(LogSettings settings);

// Makes the folder and removes the file of an earlier process. Later calls for the same file leave it: all
// objects of this process share it.
void BeginLogFile();

// Ask before building a costly text.
bool IsLogEnabled();
// Folder and file name; empty without a folder.
std::string GetLogFilePath();

// Adds a line with the time of day. Does nothing while the log is off, and loses the line when the file
// cannot be written. The file is closed again, so that it can be read, copied and deleted.
void WriteLog(const OLECHAR* text);
void WriteLogA(const char* utf8);
