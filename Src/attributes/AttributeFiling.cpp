#include "attributes/AttributeFiling.h"

#include <algorithm>
#include <charconv>
#include <new>
#include <unordered_set>

#include "attributes/AttributeContent.h"
#include "attributes/AttributeTypeInfos.h"
#include "attributes/ObjectByClassName.h"
#include "attributes/ThrowOnMemoryShortage.h"
#include "attributes/VyreAttributeBucket.h"
#include "attributes/VyreAttributeDatabase.h"
#include "filers/FieldFiler.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivFiling.h"
#include "text/Encodings.h"

namespace {

using Status = Quarn::ErrorStatus;

// Class versions of the object that owns the attributes. Each of these versions introduced a new form of a field.
constexpr int withName = 243;        // ids made at run time are followed by their name
constexpr int withGuidInName = 307;  // the name begins with a GUID
constexpr int mtextIsUtf16 = 414;    // before, text was written in the ANSI code page
constexpr int expressionHasClass = 469;
constexpr int atomHasName = 578;
// The same for buckets of attributes.
constexpr int withTables = 505;
constexpr int optionalBySwitch = 548;  // before, a count of 0 meant that there is no bucket

constexpr double noNumber = -1e20;

// Bits that are added to an id in a file. The ids themselves never have them.
constexpr std::uint32_t flagBit = 0x00400000;
constexpr std::uint32_t noValueBit = VyreAttribute::kNULLVALUE;

// Attribute vectors can contain further vectors. No one nests them as deeply as this, but a damaged file may, and would
// otherwise overflow the stack.
constexpr int deepestVector = 64;
thread_local int vectorDepth = 0;

struct VectorDepthGuard {
    explicit VectorDepthGuard(OxDbDwgFiler* filer) {
        if (++vectorDepth > deepestVector) filer->setFilerStatus(Quarn::eFileInternalErr);
    }
    ~VectorDepthGuard() { --vectorDepth; }
};

// Reads or writes the content of an attribute, depending on `Fields`. Types without a `file` function of their own are
// a single field of the filer.
template <class Fields>
class ContentFiling {
public:
    ContentFiling(OxDbDwgFiler* filer, int version, VyreAttribute::Kind kind, bool flag = false)
        : filer_(filer), record_(filer), version_(version), kind_(kind), flag_(flag) {}

    template <class T>
    Status file(T& content) {
        return record_.value(content);
    }
    // Ids and pointers are valid only in this session, so only undo records keep them.
    Status file(OxDbObjectId& id) {
        if (!isForUndo()) return Quarn::eOk;
        OxDbSoftPointerId pointer = id;
        const Status status = record_.value(pointer);
        id = pointer;
        return status;
    }
    Status file(VyreAttribute::Truth& truth) {
        // Other modules may store any number for true. If its lowest byte is 0, write 1, so that the value doesn't
        // become false.
        std::uint8_t byte = truth && !static_cast<std::uint8_t>(truth) ? 1 : static_cast<std::uint8_t>(truth);
        const Status status = record_.value(byte);
        truth = static_cast<VyreAttribute::Truth>(byte);
        return status;
    }
    Status file(std::int64_t& number) { return record_.bytes(number); }
    Status file(FILETIME& time) { return record_.bytes(time); }
    Status file(CY& currency) { return record_.bytes(currency); }
    Status file(DECIMAL& decimal) { return record_.bytes(decimal); }
    Status file(GUID& guid) { return record_.bytes(guid); }
    Status file(CString& text) {
        if (kind_ == VyreAttribute::kSTRING) return record_.value(text);
        if constexpr (Fields::reading)
            return readMText(filer_, version_, text);
        else
            return writeMText(filer_, version_, text);
    }
    Status file(VyreAtom& atom) {
        if (version_ < atomHasName) {
            auto id = static_cast<std::int32_t>(atom.id());
            const Status status = record_.value(id);
            if (Fields::reading) atom = VyreDatabaseDataVyreBase::findIdRead(filer_, id);
            return status;
        }
        if constexpr (Fields::reading)
            return atom.dwgIn(filer_, version_);
        else
            return atom.dwgOut(filer_, version_);
    }
    Status file(KivCrossReference& reference) {
        const int index = (kind_ - VyreAttribute::kSOFTPOINTERXREF) >> 24;
        if constexpr (Fields::reading)
            return reference.dwgIn(filer_, index);
        else
            return reference.dwgOut(filer_, index);
    }
    Status file(void*& pointer) {
        if (!isForUndo()) return Quarn::eOk;
        if constexpr (Fields::reading)
            return filer_->readAddress(pointer);
        else
            return filer_->writeAddress(pointer);
    }
    Status file(OxCmColor*& color) {
        if constexpr (Fields::reading)
            return color->dwgIn(filer_);
        else
            return color->dwgOut(filer_);
    }
    Status file(KivULongPtrList*& list) {
        if (!isForUndo()) return Quarn::eOk;
        std::uint32_t count = list->get_count();
        record_.value(count);
        if constexpr (Fields::reading) {
            list->rem_all();
            for (std::uint64_t value = 0; count && !filer_->readUInt64(value); --count) list->add_tail(value);
        } else
            for (const std::uint64_t value : *list) filer_->writeUInt64(value);
        return filer_->filerStatus();
    }
    Status file(KivULongList*& list) {
        if constexpr (Fields::reading)
            return list->dwgInFields(filer_);
        else
            return list->dwgOutFields(filer_);
    }
    Status file(std::vector<VyreAttribute>*& attributes) {
        if constexpr (Fields::reading)
            return readAttributeVector(*attributes, filer_, version_);
        else
            return writeAttributeVector(*attributes, filer_, version_, flag_);
    }
    Status file(OxArray<double>& array) {
        std::uint32_t count = array.length();
        record_.value(count);
        if constexpr (Fields::reading) {
            OxArray<double> values;
            for (double value = 0; count && !filer_->readDouble(value); --count) values.append(value);
            array = std::move(values);
        } else
            for (const double value : array)
                if (filer_->writeDouble(value)) break;
        return filer_->filerStatus();
    }
    Status file(std::vector<OxGePoint3d>*& points) {
        auto count = static_cast<std::uint32_t>(points->size());
        record_.value(count);
        if constexpr (Fields::reading) {
            points->clear();
            for (OxGePoint3d point; count && !filer_->readBytes(&point, sizeof point); --count)
                points->push_back(point);
        } else if (count)
            filer_->writeBytes(points->data(), count * sizeof(OxGePoint3d));
        return filer_->filerStatus();
    }
    Status file(VyreAttribute::Expr*& expression) {
        if constexpr (Fields::reading) {
            std::unique_ptr<VyreSerializableRxObject> object;
            const Status status = version_ >= expressionHasClass ? readObjectByClassName(object, filer_, version_)
                                                                 : readOldExpression(object);
            expression = VyreAttribute::Expr::cast(object.get());
            if (expression) object.release();
            return status;
        }
        if (version_ >= expressionHasClass) return writeObjectByClassName(expression, filer_, version_);
        return expression ? expression->dwgOut(filer_, version_) : Quarn::eOk;
    }

private:
    bool isForUndo() const { return filer_->filerType() == OxDbDwgFiler::kUndoFiler; }
    // Old versions had only one class of expressions and didn't write its name.
    Status readOldExpression(std::unique_ptr<VyreSerializableRxObject>& object) {
        const OxRxClass* const oxClass = oxrxFindOxRxClass(u"VyreAttributeExpr");
        object.reset(VyreAttribute::Expr::cast(oxClass ? oxClass->create() : nullptr));
        if (object) return object->dwgIn(filer_, version_);
        filer_->setFilerStatus(Quarn::eMakeMeProxy);
        return Quarn::eMakeMeProxy;
    }

    OxDbDwgFiler* const filer_;
    Fields record_;
    const int version_;
    const VyreAttribute::Kind kind_;
    const bool flag_;  // the attribute's flag, which is also written with each element of a vector
};

// Returns whether the record is for a file or for another drawing. Numbers in property-field codes have another meaning
// there.
bool needsTranslatedCodes(OxDbDwgFiler::Type type) {
    return type == OxDbDwgFiler::kFileFiler || type == OxDbDwgFiler::kIdXlateFiler;
}

// Not inlined, to keep `write` short for plain numbers, which don't need this function.
[[gnu::noinline]] Status writeContent(const VyreAttribute& attribute, OxDbDwgFiler* filer, int version, bool flag) {
    return AttributeContent::withType(attribute.kind(), [&]<class T>(std::type_identity<T>) {
        ContentAs<T> content(AttributeContent::of(attribute));
        ContentFiling<FieldWriter> filing(filer, version, attribute.kind(), flag);
        if constexpr (std::is_same_v<T, CString>)
            if (needsTranslatedCodes(filer->filerType()) &&
                (*content).View().find(u"<[") != std::u16string_view::npos) {
                CString text = fieldTextForFiler(attribute.id(), *content, filer);
                return filing.file(text);
            }
        return filing.file(content.change());
    });
}
Status readContent(VyreAttribute& attribute, OxDbDwgFiler* filer, int version) {
    return AttributeContent::withType(attribute.kind(), [&]<class T>(std::type_identity<T>) {
        ContentAs<T> content(AttributeContent::of(attribute));
        // Put the content back even if memory runs out while reading, because the former content may already be
        // deleted.
        struct Keeping {
            ~Keeping() { content.keep(AttributeContent::of(attribute)); }
            ContentAs<T>& content;
            VyreAttribute& attribute;
        } const keeping{content, attribute};
        return ContentFiling<FieldReader>(filer, version, attribute.kind()).file(content.change());
    });
}

// Reads the name that follows a filed id, and returns the id that this process uses for this name. The drawing's data
// remembers both ids, because other records may contain the filed id without its name.
std::uint32_t findIdByName(std::uint32_t filed, OxDbDwgFiler* filer, int version) {
    CString name;
    if (filer->readText(name)) return filed;

    if (version >= withGuidInName) {
        const std::uint32_t id = VyreAtom::findOrCreate(name, VyreAttribute::kindOf(filed), true).id();
        VyreDatabaseDataVyreBase::recordIdRead(filer, filed, id);
        return id;
    }
    // Old versions wrote the name without its GUID. Such attributes get a new id and become strings, except for
    // formulas. All values of an attribute must get the same new id, so look for the id that an earlier value got.
    const auto* const data = VyreDatabaseDataVyreBase::of(VyreDatabaseDataVyreBase::findDrawingOf(filer));
    if (const std::uint32_t known = data ? data->findIdRemap(filed) : 0) return known;
    CString prefix;
    if (const auto guid = newGuid()) VyreAttribute::guidToString(*guid, prefix);
    const bool isFormula = VyreAttribute::kindOf(filed) == VyreAttribute::kEXPRESSION;
    const VyreAtom kind = isFormula ? VyreAttribute::kEXPRESSION : VyreAttribute::kSTRING;
    const std::uint32_t id = VyreAtom::findOrCreate(prefix + name, kind, true).id();
    VyreDatabaseDataVyreBase::recordIdRead(filer, filed, id);
    return id;
}

// Returns the value as text. Numbers are written with all digits, not in the drawing's format. Returns an empty string
// for `noNumber`.
CString textOf(const VyreAttribute& attribute, const OxDbDwgFiler* filer) {
    char digits[32];
    const auto number = [&](auto value) {
        *std::to_chars(digits, std::end(digits) - 1, value).ptr = 0;
        return CString(digits);
    };
    CString text;
    switch (attribute.kind()) {
        case VyreAttribute::kINT:
        case VyreAttribute::kENUM:
            return number(attribute.value<std::int32_t>());
        case VyreAttribute::kINT64:
            return number(attribute.value<std::int64_t>());
        case VyreAttribute::kDOUBLE:
            return attribute.value<double>() == noNumber ? CString() : number(attribute.value<double>());
        case VyreAttribute::kBOOL:
            return VyreAtom(attribute.value<VyreAttribute::Truth>() ? 3752 : 3753).name(true);  // "True", "False"
        default:
            if (attribute.getString(text))
                attribute.formatValue(text, nullptr, VyreDatabaseDataVyreBase::findDrawingOf(filer));
            return text;
    }
}

}  // namespace

// Writes the id and its name, because the attribute may have another id in the process that reads the file.
[[gnu::noinline]] static void writeRuntimeId(std::uint32_t id, std::uint32_t bits, OxDbDwgFiler* filer, int version) {
    filer->writeUInt32(VyreDatabaseDataVyreBase::numberInFile(filer, id) | bits);
    if (version < withName) return;
    const CString name = VyreAtom(id).name(true);
    filer->writeText(version < withGuidInName && name.GetLength() > 32 ? name.Mid(32) : name);
}

// Writes a number or a choice of a user-defined attribute. In a copy for another drawing, lengths have that drawing's
// unit, and the choice may have another number.
[[gnu::noinline]] static Status writeUserNumber(const VyreAttribute& attribute, OxDbDwgFiler* filer) {
    OxDbDatabase *from = nullptr, *to = nullptr;
    if (filer->filerType() == OxDbDwgFiler::kIdXlateFiler) {
        to = VyreDatabaseDataVyreBase::findDrawingOf(filer);
        from = VyreDatabaseDataVyreBase::findSourceOfClones(to);
    }
    if (attribute.kind() == VyreAttribute::kENUM)
        return filer->writeInt32(AttributeTypeInfos::choiceInDrawing(attribute, from, to));
    return filer->writeDouble(AttributeTypeInfos::numberInDrawing(attribute, from, to));
}

// Inlined, because buckets write many attributes.
static inline Status write(const VyreAttribute& attribute, OxDbDwgFiler* filer, int version, bool flag,
                           bool writeValue) {
    // The filer keeps its first error, so the status of the last call covers all calls.
    const std::uint32_t bits = (flag ? flagBit : 0) | (writeValue ? 0 : noValueBit), filed = attribute.id() | bits;
    if (VyreAttribute::isUserDefined(filed)) [[unlikely]]
        writeRuntimeId(attribute.id(), bits, filer, version);
    else
        filer->writeUInt32(filed);
    if (filed & noValueBit) return filer->filerStatus();
    switch (attribute.kind()) {  // most attributes are plain numbers
        case VyreAttribute::kDOUBLE:
            if (VyreAttribute::isUserDefined(filed)) [[unlikely]]
                return writeUserNumber(attribute, filer);
            return filer->writeDouble(attribute.value<double>());
        case VyreAttribute::kENUM:
            if (VyreAttribute::isUserDefined(filed)) [[unlikely]]
                return writeUserNumber(attribute, filer);
            [[fallthrough]];
        case VyreAttribute::kINT:
            return filer->writeInt32(attribute.value<std::int32_t>());
        default:
            return writeContent(attribute, filer, version, filed & flagBit);
    }
}

Quarn::ErrorStatus VyreAttribute::dwgOut(OxDbDwgFiler* filer, int version, bool flag, bool writeValue) const {
    return write(*this, filer, version, flag, writeValue);
}

Quarn::ErrorStatus VyreAttribute::dwgIn(OxDbDwgFiler* filer, int version, bool& flag, bool& hasValue) {
    std::uint32_t written = noValueBit;
    auto status = filer->readUInt32(written);
    flag = written & flagBit;
    hasValue = !(written & noValueBit);

    const std::uint32_t filed = written & ~(flagBit | noValueBit);
    std::uint32_t id = filed;
    if (isUserDefined(filed) && version >= withName) {
        id = findIdByName(filed, filer, version);
        status = filer->filerStatus();
    }

    // Read the value as the kind that it was written with. Otherwise all following fields would be misread.
    changeAttrIdTo(filed);
    if (hasValue && !status) status = readContent(*this, filer, version);
    if (kindOf(id) == kindOf(filed))
        id_ = id;
    else {
        const CString text = hasValue && version < withGuidInName ? textOf(*this, filer) : CString();
        changeAttrIdTo(id);
        setString(text);
    }
    if (id_ == 0x02001081) changeAttrIdTo(0x0B001081);  // this attribute was a single number before it became a list
    return status;
}

Quarn::ErrorStatus writeAttribute(const VyreAttribute* attribute, OxDbDwgFiler* filer, int version, std::uint32_t id,
                                  bool flag) {
    return attribute ? attribute->dwgOut(filer, version, flag) : VyreAttribute(id).dwgOut(filer, version, flag, false);
}

Quarn::ErrorStatus readAttribute(OxDbDwgFiler* filer, int version, std::uint32_t& id, bool& flag,
                                 std::unique_ptr<VyreAttribute>& attribute) try {
    attribute = std::make_unique<VyreAttribute>();
    bool hasValue = false;
    const auto status = attribute->dwgIn(filer, version, flag, hasValue);
    id = attribute->id();
    if (!hasValue) attribute.reset();
    return status;
} catch (const std::bad_alloc&) {
    return Quarn::eOutOfMemory;
}

Quarn::ErrorStatus writeAttributeVector(const std::vector<VyreAttribute>& attributes, OxDbDwgFiler* filer, int version,
                                        bool flag) {
    const VectorDepthGuard deeper(filer);
    filer->writeUInt32(static_cast<std::uint32_t>(attributes.size()));
    for (const VyreAttribute& attribute : attributes)
        if (attribute.dwgOut(filer, version, flag)) break;
    return filer->filerStatus();
}

Quarn::ErrorStatus readAttributeVector(std::vector<VyreAttribute>& attributes, OxDbDwgFiler* filer, int version) {
    const VectorDepthGuard deeper(filer);
    attributes.clear();
    std::uint32_t count = 0;
    filer->readUInt32(count);
    for (; count; --count) {
        VyreAttribute attribute;
        if (attribute.dwgIn(filer, version)) break;
        attributes.push_back(std::move(attribute));
    }
    return filer->filerStatus();
}

// The size is in bytes and includes the null character at the end.
Quarn::ErrorStatus writeMText(OxDbDwgFiler* filer, int version, const CString& text) {
    if (version >= mtextIsUtf16) {
        const std::uint32_t size = (text.GetLength() + 1) * sizeof(char16_t);
        filer->writeUInt32(size);
        return filer->writeBytes(text.GetString(), size);
    }
    const std::string bytes = ansiOf(text);
    const auto size = static_cast<std::uint16_t>(std::min<std::size_t>(bytes.size(), 0xFFFE) + 1);
    filer->writeUInt16(size);
    return filer->writeBytes((bytes.substr(0, size - 1)).c_str(), size);
}

Quarn::ErrorStatus readMText(OxDbDwgFiler* filer, int version, CString& text) {
    std::uint32_t size = 0;
    std::uint16_t shortSize = 0;
    if (version >= mtextIsUtf16)
        filer->readUInt32(size);
    else if (!filer->readUInt16(shortSize))
        size = shortSize;
    if (size > filer->remaining()) filer->setFilerStatus(Quarn::eEndOfFile);

    std::string bytes(filer->filerStatus() ? 0 : size, 0);
    if (!filer->readBytes(bytes.data(), bytes.size())) {
        text = version >= mtextIsUtf16 ? textOfUtf16(bytes) : textOfAnsi(bytes);
        if (const int last = text.GetLength() - 1; last >= 0 && text[last] == 0) text.Delete(last);
    }
    return filer->filerStatus();
}

// --- buckets ---

Quarn::ErrorStatus VyreAttributeBucket::dwgOut(OxDbDwgFiler* filer, int version, const KivULongList* exclusions) const {
    return dwgOutNaming({}, filer, version, exclusions);
}

Quarn::ErrorStatus VyreAttributeBucket::dwgOutNaming(const std::set<std::uint32_t>& ids, OxDbDwgFiler* filer,
                                                     int version, const KivULongList* exclusions) const {
    std::unordered_set<std::uint32_t> excluded;
    if (exclusions) excluded.insert(exclusions->begin(), exclusions->end());
    std::size_t count = entries_.size();
    for (const std::uint32_t id : excluded) count -= entries_.find(id) != nullptr;
    const auto isOnlyNamed = [&](std::uint32_t id) { return VyreAttribute::isUserDefined(id) && !entries_.find(id); };
    count += std::ranges::count_if(ids, isOnlyNamed);

    filer->writeUInt32(static_cast<std::uint32_t>(count));
    entries_.sort();
    for (const Entry& entry : entries_) {
        if (!excluded.empty() && excluded.contains(entry.attribute.id())) continue;
        if (write(entry.attribute, filer, version, entry.flag, entry.hasValue)) break;
    }
    for (const std::uint32_t id : ids)
        if (isOnlyNamed(id)) writeRuntimeId(id, noValueBit, filer, version);
    if (version >= withTables) {
        filer->writeBool(tables_ != nullptr);
        if (tables_) tables_->dwgOut(filer, version);
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreAttributeBucket::dwgIn(OxDbDwgFiler* filer, int version) {
    std::uint32_t count = 0;
    filer->readUInt32(count);
    return dwgInAttributes(filer, version, count);
}

Quarn::ErrorStatus VyreAttributeBucket::dwgInAttributes(OxDbDwgFiler* filer, int version, std::uint32_t count) try {
    const ThrowOnMemoryShortage all;
    entries_.reserve(count);
    for (; count; --count) {
        VyreAttribute attribute;
        bool flag = false, hasValue = false;
        if (attribute.dwgIn(filer, version, flag, hasValue)) break;
        if (hasValue) setAttribute(attribute);
        if (flag && attribute.id()) setEntryFlag(attribute.id(), true);
    }
    tables_.reset();
    bool withStore = false;
    if (version >= withTables) filer->readBool(withStore);
    if (withStore) {
        tables_ = std::make_unique<VyreAttributeDatabase>(drawing_);
        tables_->dwgIn(filer, version);
    }
    return filer->filerStatus();
} catch (const std::bad_alloc&) {
    filer->setFilerStatus(Quarn::eOutOfMemory);
    return Quarn::eOutOfMemory;
}

Quarn::ErrorStatus VyreAttributeBucket::readOptionalBucket(OxDbDwgFiler* filer, int version, OxDbDatabase* drawing,
                                                           std::unique_ptr<VyreAttributeBucket>& bucket) try {
    bucket.reset();
    std::uint32_t count = 0;
    bool present = false;
    if (version >= optionalBySwitch)
        filer->readBool(present);
    else if (!filer->readUInt32(count))
        present = count;
    if (!present) return filer->filerStatus();
    bucket = std::make_unique<VyreAttributeBucket>(drawing);
    return version >= optionalBySwitch ? bucket->dwgIn(filer, version) : bucket->dwgInAttributes(filer, version, count);
} catch (const std::bad_alloc&) {
    filer->setFilerStatus(Quarn::eOutOfMemory);
    return Quarn::eOutOfMemory;
}

Quarn::ErrorStatus VyreAttributeBucket::writeOptionalBucket(OxDbDwgFiler* filer, int version,
                                                            const VyreAttributeBucket* bucket,
                                                            const KivULongList* exclusions) {
    if (version >= optionalBySwitch)
        filer->writeBool(bucket);
    else if (!bucket)
        filer->writeUInt32(0);
    return bucket ? bucket->dwgOut(filer, version, exclusions) : filer->filerStatus();
}
