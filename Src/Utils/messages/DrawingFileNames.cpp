#include "Utils/messages/DrawingFileNames.h"

#include <boost/uuid/detail/sha1.hpp>

#include "database/OxDbDatabase.h"
#include "frame/base/SubEntServices.h"
#include "machine/VyreFilename.h"
#include "text/Encodings.h"

static CString presentFileName(const OxDbDatabase* drawing) {
    CString name;
    if (drawing) drawing->getFilename(name);
    return name;
}

CString getDatabaseFileName(const OxDbDatabase* drawing) {
    return drawing && !drawing->originalFileName().IsEmpty() ? drawing->originalFileName() : presentFileName(drawing);
}

CString getDatabaseSourceFileName(OxDbDatabase* drawing) {
    VyreSubEntServices* services = drawing ? getSubEntServices() : nullptr;
    const auto source = services ? services->fileName(drawing) : std::nullopt;
    return source ? *source : presentFileName(drawing);
}

CString getDatabasePathHash(OxDbDatabase* drawing) {
    const VyreFilename path(getDatabaseSourceFileName(drawing).MakeLower());
    return path.isEmpty() ? CString() : makeNameHash(path.normalised().text());
}

CString makeNameHash(const CString& text) {
    CString digits;
    if (text.IsEmpty()) return digits;
    const std::string bytes = utf16Of(text);
    boost::uuids::detail::sha1 digest;
    digest.process_bytes(bytes.data(), bytes.size());
    boost::uuids::detail::sha1::digest_type words;
    digest.get_digest(words);
    for (const unsigned int word : words) digits.AppendFormat(u"%08X", word);
    return digits;
}
