#include "machine/Utf16TextFile.h"

#include "text/Encodings.h"

Utf16TextFile::Utf16TextFile(TextView path) : replacement_(path) {
    if (replacement_.path().IsEmpty()) return;
    try {
        file_.emplace(replacement_.path(), CFile::modeCreate | CFile::modeWrite);
        write(u"\uFEFF");
    } catch (const CFileException&) {
    }
}

bool Utf16TextFile::write(TextView text) {
    if (!file_) return false;
    CString lines(text);
    lines.Replace(u"\n", u"\r\n");
    const std::string bytes = utf16Of(lines);
    try {
        file_->Write(bytes.data(), static_cast<std::uint32_t>(bytes.size()));
        return true;
    } catch (const CFileException&) {
        file_.reset();
        return false;
    }
}

bool Utf16TextFile::close() {
    if (!file_) return false;
    try {
        file_->Close();
    } catch (const CFileException&) {
        file_.reset();
        return false;
    }
    file_.reset();
    return replacement_.commit();
}
