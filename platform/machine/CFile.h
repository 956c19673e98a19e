#pragma once

#include <cstdint>
#include <cstdio>

#include "text/CObject.h"
#include "text/CString.h"

// An open file. Paths look like "C:\x\y", see machine/Paths.h. Every failure throws CFileException.
//
// Written bytes are buffered, so a full disk may not be noticed before `Close`. The destructor also closes the file,
// but ignores errors.
class CFile : public CObject {
    MFC_DECLARE_MEMBERS(CFile, CObject)

    enum OpenFlags : std::uint32_t {
        modeRead = 0,
        modeWrite = 0x1,
        modeReadWrite = 0x2,
        modeCreate = 0x1000,      // creates the file, or empties an existing one
        modeNoTruncate = 0x2000,  // with modeCreate: an existing file keeps its content
        typeText = 0x4000,        // accepted, but has no effect
    };
    enum SeekPosition { begin, current, end };

    CFile(TextView path, std::uint32_t flags);
    ~CFile() override;
    CFile(const CFile&) = delete;
    CFile& operator=(const CFile&) = delete;

    // Returns the number of bytes read. At the end of the file this is less than `count`, or 0.
    std::uint32_t Read(void* buffer, std::uint32_t count);
    void Write(const void* bytes, std::uint32_t count);
    // Returns the new position.
    std::uint64_t Seek(std::int64_t offset, SeekPosition from);
    std::uint64_t GetPosition() const;
    std::uint64_t GetLength() const;
    void Close();

    // For tests. `failWriteAt` makes the n-th write from now fail as if the disk were full; 0 switches this off.
    // `failNextClose` makes the next `Close` fail.
    static void failWriteAt(int n);
    static void failNextClose();

private:
    enum class Last { None, Read, Write };
    // Prepares a read or write. A C stream must be repositioned between reading and writing.
    void turnTo(Last operation);

    std::FILE* file_;
    Last last_ = Last::None;
};

// A text file that is read and written line by line. A derived class decides how characters and line ends are encoded.
class CStdioFile : public CFile {
    MFC_DECLARE_MEMBERS(CStdioFile, CFile)

    using CFile::CFile;

    virtual void WriteString(const char16_t* text) = 0;
    // Reads a line without its line end. Returns false if there are no more lines.
    virtual bool ReadString(CString& line) = 0;
    // Reads a line with its line end, cut to `max` - 1 characters. Returns null if there are no more lines.
    virtual char16_t* ReadString(char16_t* buffer, std::uint32_t max) = 0;
};
