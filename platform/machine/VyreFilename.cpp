#include "machine/VyreFilename.h"

#include <algorithm>

#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/PathParts.h"
#include "machine/Paths.h"
#include "text/Characters.h"
#include "text/Encodings.h"

#include <sys/stat.h>

namespace {

using Form = VyreFilename::Form;

std::u16string_view withoutEndSeparators(std::u16string_view path) {
    while (!path.empty() && isPathSeparator(path.back())) path.remove_suffix(1);
    return path;
}

std::u16string_view withoutStartSeparators(std::u16string_view path) {
    while (!path.empty() && isPathSeparator(path.front())) path.remove_prefix(1);
    return path;
}

// Returns the part after the last separator.
std::u16string_view nameIn(std::u16string_view path) {
    return path.substr(path.find_last_of(u"\\/") + 1);  // npos + 1 is 0
}

bool isUrl(std::u16string_view path) {
    const std::size_t colon = path.find(u"://");
    return colon != path.npos && colon > 1 && std::all_of(path.begin(), path.begin() + colon, [](char16_t c) {
               return c < 0x80 && (isLetterOrDigit(c) || c == u'+' || c == u'-' || c == u'.');
           });
}

// Splits a path for comparison. "\x" is treated as "Z:\x".
PathParts comparable(const CString& path) {
    PathParts parts(path.View());
    if (parts.root == PathParts::Root::Current) parts.root = PathParts::Root::Drive, parts.drive = u'Z';
    return parts;
}

std::size_t sharedElements(const PathParts& a, const PathParts& b) {
    if (a.root != b.root || a.drive != b.drive) return 0;
    const auto same = [](std::u16string_view x, std::u16string_view y) { return compareTextNoCase(x, y) == 0; };
    return std::mismatch(a.elements.begin(), a.elements.end(), b.elements.begin(), b.elements.end(), same).first -
           a.elements.begin();
}

}  // namespace

Form VyreFilename::form() const {
    const std::u16string_view path = text_.View();
    if (path.empty()) return Form::Empty;
    if (path[0] == u'$') return Form::Document;
    if (isUrl(path)) return Form::Url;
    switch (PathParts(path).root) {
        case PathParts::Root::None:
            return Form::Relative;
        case PathParts::Root::Network:
            return Form::Network;
        default:
            return Form::Absolute;
    }
}

VyreFilename& VyreFilename::append(TextView element) {
    if (text_.IsEmpty()) {
        text_ = element;
        return *this;
    }
    const std::u16string_view rest = withoutStartSeparators(element);
    if (rest.empty()) return *this;
    if (!isPathSeparator(text_[text_.GetLength() - 1])) text_ += u'\\';
    text_ += rest;
    return *this;
}

VyreFilename& VyreFilename::ensureTrailingBackslash() {
    if (!text_.IsEmpty()) removeTrailingBackslash().text_ += u'\\';
    return *this;
}

VyreFilename& VyreFilename::removeTrailingBackslash() {
    text_ = text_.Left(static_cast<int>(withoutEndSeparators(text_.View()).size()));
    return *this;
}

VyreFilename& VyreFilename::slashesToBackslashes() {
    text_.Replace(u'/', u'\\');
    return *this;
}

std::vector<CString> VyreFilename::split() const {
    std::vector<CString> elements;
    std::u16string_view rest = withoutStartSeparators(text_.View());
    while (!rest.empty()) {
        const std::u16string_view element = rest.substr(0, rest.find_first_of(u"\\/"));
        elements.push_back(CString(element));
        rest = withoutStartSeparators(rest.substr(element.size()));
    }
    return elements;
}

CString VyreFilename::first() const {
    const std::u16string_view path = withoutStartSeparators(text_.View());
    return CString(path.substr(0, path.find_first_of(u"\\/")));
}

CString VyreFilename::last() const {
    return CString(nameIn(withoutEndSeparators(text_.View())));
}

VyreFilename VyreFilename::withoutFirst() const {
    const std::u16string_view path = withoutStartSeparators(text_.View());
    const std::size_t separator = path.find_first_of(u"\\/");
    const std::u16string_view rest = separator == path.npos ? std::u16string_view() : path.substr(separator);
    return VyreFilename(TextView(withoutStartSeparators(rest)), kind_);
}

VyreFilename VyreFilename::withoutLast() const {
    const std::u16string_view path = withoutEndSeparators(text_.View());
    return VyreFilename(TextView(withoutEndSeparators(path.substr(0, path.size() - nameIn(path).size()))), kind_);
}

VyreFilename VyreFilename::folder() const {
    const std::u16string_view path = text_.View();
    const std::u16string_view start = path.substr(0, path.size() - nameIn(path).size());
    const std::u16string_view folder = withoutEndSeparators(start);
    // A root keeps its separator, because "C:" doesn't mean the same folder as "C:\".
    const bool isRoot = folder.empty() || folder == u"$" || (folder.size() == 2 && folder[1] == u':');
    return VyreFilename(TextView(isRoot ? start.substr(0, folder.size() + 1) : folder), kind_);
}

CString VyreFilename::fileName() const {
    return CString(nameIn(text_.View()));
}

CString VyreFilename::stem() const {
    const CString name = fileName();
    const int dot = name.ReverseFind(u'.');
    return dot < 0 ? name : name.Left(dot);
}

VyreFilename& VyreFilename::setExtension(TextView extension) {
    text_ = text_.Left(text_.GetLength() - fileName().GetLength() + stem().GetLength());
    if (extension.empty()) return *this;
    if (extension.front() != u'.') text_ += u'.';
    text_ += extension;
    return *this;
}

VyreFilename VyreFilename::normalised() const {
    return isUrl(text_.View()) ? *this : VyreFilename(PathParts(text_.View()).text(), kind_);
}

VyreFilename VyreFilename::normalisedKeepingEnd() const {
    VyreFilename path = normalised();
    if (!text_.IsEmpty() && isPathSeparator(text_[text_.GetLength() - 1])) path.ensureTrailingBackslash();
    return path;
}

VyreFilename VyreFilename::folderForm() const {
    return normalised().ensureTrailingBackslash();
}

bool VyreFilename::isSamePath(const VyreFilename& other) const {
    return isBelow(other) && other.isBelow(*this);
}

bool VyreFilename::isBelow(const VyreFilename& folder) const {
    if (isEmpty() || folder.isEmpty()) return false;
    if (isPlainPath(folder) && isPlainPath(*this)) {
        const std::u16string_view path = text_, above = withoutEndSeparators(folder);
        return path.size() >= above.size() && (path.size() == above.size() || path[above.size()] == u'\\') &&
               compareTextNoCase(path.substr(0, above.size()), above) == 0;
    }
    const PathParts path = comparable(text_), above = comparable(folder.text_);
    const std::size_t depth = above.elements.size();
    const bool leadsUp = path.elements.size() > depth && path.elements[depth] == u"..";  // "..\x" isn't below "."
    return path.root == above.root && path.drive == above.drive && sharedElements(above, path) == depth && !leadsUp;
}

VyreFilename VyreFilename::relativeTo(const VyreFilename& folder) const {
    const PathParts path = comparable(text_), base = comparable(folder.text_);
    if (path.root == PathParts::Root::None || path.root != base.root || path.drive != base.drive) return {};
    const std::size_t shared = sharedElements(path, base);
    // There is no relative path between two network shares, just as between two drives.
    if (path.root == PathParts::Root::Network && shared < 2) return {};

    VyreFilename relative(u"", kind_);
    for (std::size_t up = shared; up < base.elements.size(); ++up) relative.append(u"..");
    for (std::size_t down = shared; down < path.elements.size(); ++down) relative.append(path.elements[down]);
    if (relative.isEmpty() || relative.form() == Form::Document)
        return VyreFilename(u".", kind_).append(relative.text_);
    return relative;
}

bool VyreFilename::makeRelativeTo(const VyreFilename& folder) {
    VyreFilename relative = relativeTo(folder);
    if (relative.isEmpty()) return false;
    *this = std::move(relative);
    return true;
}

std::optional<VyreFilename> VyreFilename::absolute(const VyreFilename& relative, const VyreFilename& folder) {
    if (relative.isEmpty() || folder.isEmpty()) return {};
    if (relative.form() != Form::Relative) return relative;
    return VyreFilename(folder).append(relative.text_).normalised();
}

VyreFilename VyreFilename::ofUrl(TextView text) {
    constexpr std::u16string_view scheme = u"file://";
    if (text.size() < scheme.size() || compareTextNoCase(text.substr(0, scheme.size()), scheme) != 0)
        return VyreFilename(text);

    const std::string url = utf8Of(text.substr(scheme.size()));
    std::string path;
    const auto digit = [&](std::size_t at) { return at < url.size() ? hexDigitValue(url[at]) : -1; };
    for (std::size_t at = 0; at < url.size(); ++at) {
        if (url[at] == '%' && digit(at + 1) >= 0 && digit(at + 2) >= 0) {
            path += static_cast<char>(digit(at + 1) * 16 + digit(at + 2));
            at += 2;
        } else {
            path += url[at];
        }
    }

    const bool hasDrive = path.size() > 2 && path[0] == '/' && path[2] == ':';
    const bool hasServer = !path.empty() && path[0] != '/';
    CString local = textOfUtf8(hasDrive ? path.substr(1) : path);
    if (hasServer) local = u"//" + local;
    return VyreFilename(local).slashesToBackslashes();
}

bool VyreFilename::exists() const {
    return ::exists(text_);
}

bool VyreFilename::canReadWrite() const {
    return ::canReadWrite(text_);
}

bool VyreFilename::createFolderTree() const {
    return ::createFolderTree(text_);
}

bool VyreFilename::prepareForWriting() const {
    const VyreFilename parent = folder();
    if (!parent.isEmpty() && !parent.createFolderTree()) return false;
    const auto info = fileInfo(text_);
    if (!info || !(info->attributes & FileInfo::readOnly)) return true;
    const std::string file = toMachinePath(text_);
    struct stat status;
    return stat(file.c_str(), &status) == 0 && chmod(file.c_str(), (status.st_mode & 07777) | S_IWUSR) == 0;
}
