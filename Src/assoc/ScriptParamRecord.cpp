#include "assoc/ScriptParamRecord.h"

#include "assoc/VyreRondalScriptParam.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbObjectIdNotificationData.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"

using Param = VyreRondalScriptParam;

// Class versions in which the record has changed.
static constexpr int withTexts = 178;
static constexpr int withLink = 179;
static constexpr int withChoices = 185;
static constexpr int withTag = 224;
static constexpr int withDisplayType = 328;
static constexpr int withReadOnly = 428;
static constexpr int withObjectReferences = 538;
static constexpr int withListMode = 746;
static constexpr int withAllFlags = 805;  // kind, group, read-only and the other flags are filed as one number
static constexpr int firstWithTextsByNumber = 809, lastWithTextsByNumber = 816;
static constexpr int withLinkReferences = 904;

// --- strings ---

ScriptParamTexts::ScriptParamTexts(OxDbDwgFiler* filer, int version)
    : byNumber_(version >= firstWithTextsByNumber && version <= lastWithTextsByNumber) {
    if (!byNumber_) return;
    OxDbDatabase* const drawing = filer->database() ? filer->database() : oxdbWorkingDatabase();
    if (const auto* const data = VyreDatabaseDataVyreBase::of(drawing)) pool_.emplace(data->getScriptStringPoolId());
}

void ScriptParamTexts::file(FieldWriter& record, VyreScriptText use, const CString& text) const {
    if (!byNumber_)
        record.value(text);
    else
        record.value(pool_ && *pool_ && !text.IsEmpty() ? (*pool_)->indexOf(use, text) : std::int32_t{-1});
}

void ScriptParamTexts::file(FieldReader& record, VyreScriptText use, CString& text) const {
    std::int32_t index = -1;
    if (!byNumber_)
        record.value(text);
    else if (!record.value(index))
        text = pool_ && *pool_ ? (*pool_)->textAt(use, index) : CString();
    text = vyreInternScriptText(use, text);
}

// --- values ---

namespace {

// Files an object id in the framework's own format. The framework keeps such ids up to date when it replaces an object
// by another one.
void fileReference(FieldWriter& record, const KivObjectReference& reference) {
    VyreDbObjectIdNotificationData id;
    id.setObjectIdInDatabase(reference.objectId(), reference.containers(), record.filer->database());
    id.dwgOutFields(record.filer);
}

void fileReference(FieldReader& record, KivObjectReference& reference) {
    VyreDbObjectIdNotificationData id;
    // The length of this data depends on its version. If the version is unknown, the fields after it can't be found, so
    // stop reading.
    if (const auto status = id.dwgInFields(record.filer)) record.filer->setFilerStatus(status);
    reference = id.objectReference();
}

// Files an object id. Older versions of the record contain a plain pointer instead of a reference.
template <class Pointer, class Fields>
void fileId(Fields& record, OxDbObjectId& id, bool asReference) {
    if (asReference) {
        KivObjectReference reference(id);
        fileReference(record, reference);
        id = reference.objectId();
    } else {
        Pointer pointer(id);
        record.value(pointer);
        id = pointer;
    }
}

template <class Fields>
void fileReferences(Fields& record, std::optional<std::vector<KivObjectReference>>& list) {
    auto count = static_cast<std::int32_t>(list ? list->size() : 0);
    record.value(count);
    if constexpr (Fields::reading) {
        list.emplace();
        for (; count > 0 && !record.status(); --count) fileReference(record, list->emplace_back());
    } else if (list) {
        for (KivObjectReference& reference : *list) fileReference(record, reference);
    }
}

template <class Fields>
void fileValue(Fields& record, Param::Value& value, int version) {
    std::visit(
        [&]<class T>(T& stored) {
            if constexpr (std::is_same_v<T, OxDbObjectId>) {
                fileId<OxDbHardPointerId>(record, stored, version >= withObjectReferences);
            } else if constexpr (std::is_same_v<T, std::optional<OxGePoint3d>>) {
                OxGePoint3d point = stored.value_or(OxGePoint3d());
                record.value(point);
                if constexpr (Fields::reading) stored = point;
            } else if constexpr (std::is_same_v<T, std::optional<std::vector<KivObjectReference>>>) {
                fileReferences(record, stored);
            } else if constexpr (!std::is_same_v<T, std::monostate>) {
                record.value(stored);
            }
        },
        value);
}

}  // namespace

template <class Fields>
void VyreRondalScriptParamLink::fields(Fields& record, int version) {
    fileId<OxDbSoftPointerId>(record, objectId, version >= withLinkReferences);
    record.value(attributeName);
    record.value(isLinked);
    if constexpr (Fields::reading) attributeName = vyreInternScriptParameterName(attributeName);
}

// --- the record ---

template <class Fields>
Quarn::ErrorStatus ScriptParamRecord::file(VyreRecordFields<Fields>& record, Param& param,
                                           const ScriptParamTexts& texts) {
    const int version = record.version;
    const bool wasReadOnly = param.readOnly();
    if (version >= withAllFlags) {
        std::uint32_t flags = param.flags_;
        record.value(flags);
        if constexpr (Fields::reading) {
            param.setKind(static_cast<Param::Kind>(flags & 0xF));
            param.flags_ = flags;
        }
    } else {
        auto kind = static_cast<std::int32_t>(param.kind()), group = static_cast<std::int32_t>(param.group());
        record.value(kind);
        record.value(group);
        if constexpr (Fields::reading) {
            param.setKind(static_cast<Param::Kind>(kind & 0xF));
            param.setGroup(static_cast<std::uint32_t>(group));
        }
        CString dropped;
        if (version < withLink) record.value(dropped);
    }

    if (version >= withTexts) {
        texts.file(record, VyreScriptText::DisplayName, param.displayName_);
        texts.file(record, VyreScriptText::Description, param.description_);
    }
    if (version >= withDisplayType) {
        texts.file(record, VyreScriptText::ExtraText, param.extraText_);
        auto displayType = static_cast<std::int32_t>(param.displayType_);
        record.value(displayType);
        if constexpr (Fields::reading) param.displayType_ = static_cast<std::uint32_t>(displayType);
    }

    fileValue(record, param.value_, version);
    if (version >= withListMode && param.isKind(Param::kObjectList)) {
        auto listMode = static_cast<std::int32_t>(param.listMode());
        record.value(listMode);
        if constexpr (Fields::reading) param.setListMode(static_cast<std::uint32_t>(listMode));
    }

    if (version >= withLink) record.value(param.link_);
    if (version >= withChoices) record.value(param.enumList_);
    if (version >= withTag) record.value(param.tag_);
    if (version >= withReadOnly && version < withAllFlags) {
        bool readOnly = wasReadOnly;
        record.value(readOnly);
        if constexpr (Fields::reading) param.setReadOnly(readOnly);
    }
    return record.status();
}

template Quarn::ErrorStatus ScriptParamRecord::file(VyreRecordFields<FieldWriter>&, Param&, const ScriptParamTexts&);
template Quarn::ErrorStatus ScriptParamRecord::file(VyreRecordFields<FieldReader>&, Param&, const ScriptParamTexts&);

Quarn::ErrorStatus Param::dwgInFields(OxDbDwgFiler* filer, int version) {
    link_.reset();
    enumList_.reset();
    VyreRecordFields<FieldReader> record(filer, version);
    return ScriptParamRecord::file(record, *this, ScriptParamTexts(filer, version));
}

Quarn::ErrorStatus Param::dwgOutFields(OxDbDwgFiler* filer, int version) const {
    VyreRecordFields<FieldWriter> record(filer, version);
    // The same description of the record is used for reading and writing, so it needs a non-const parameter. Writing
    // doesn't change the parameter.
    return ScriptParamRecord::file(record, const_cast<Param&>(*this), ScriptParamTexts(filer, version));
}
