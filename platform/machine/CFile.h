#pragma once

#include <cstdint>
#include <cstdio>

#include "text/CObject.h"
#include "text/CString.h"

// An open file, by its path of the system. Every failure throws CFileException.
//
// What is written waits in a buffer, so a full disk may first show in `Close`. The destructor closes too, but swallows
// what goes wrong then.
class CFile : public CObject {
    MFC_DECLARE_MEMBERS(CFile, CObject)

    enum OpenFlags : std::uint32_t {
        modeRead = 0,
        modeWrite = 0x1,
        modeReadWrite = 0x2,
        modeCreate = 0x1000,      // makes the file, or empties it
        modeNoTruncate = 0x2000,  // with modeCreate: what is there stays
        typeText = 0x4000,        // changes no byte
    };
    enum SeekPosition { begin, current, end };

    CFile(TextView path, std::uint32_t flags);
    ~CFile() override;
    CFile(const CFile&) = delete;
    CFile& operator=(const CFile&) = delete;

    // The bytes read; fewer than asked, or 0, at the end.
    std::uint32_t Read(void* buffer, std::uint32_t count);
    void Write(const void* bytes, std::uint32_t count);
    // Answers the new position.
    std::uint64_t Seek(std::int64_t offset, SeekPosition from);
    std::uint64_t GetPosition() const;
    std::uint64_t GetLength() const;
    void Close();

    // For tests, a full disk: the n-th write from now fails (0 = none), or the next close.
    static void failWriteAt(int n);
    static void failNextClose();

private:
    enum class Last { None, Read, Write };
    // Reading and writing share one buffer, which has to be settled in between.
    void turnTo(Last operation);

    std::FILE* file_;
    Last last_ = Last::None;
};

// A file of text lines. How characters and line ends become bytes is up to the derived class.
class CStdioFile : public CFile {
    MFC_DECLARE_MEMBERS(CStdioFile, CFile)

    using CFile::CFile;

    virtual void WriteString(const char16_t* text) = 0;
    // One line without its end; false when there is none left.
    virtual bool ReadString(CString& line) = 0;
    // One line with its end, cut to `max` - 1 characters; null when there is none left.
    virtual char16_t* ReadString(char16_t* buffer, std::uint32_t max) = 0;
};
