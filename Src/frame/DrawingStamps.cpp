// Records that the module adds to a drawing to state which application versions have worked on it.
#include "Utils/HostEnvironment.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbXrecord.h"
#include "frame/KivCvBaseApp.h"
#include "frame/VyreBaseServicesImp.h"
#include "frame/base/ClassVersions.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "machine/Times.h"

using Quarn::ErrorStatus;

// --- the version that last saved the drawing ---

static constexpr const char16_t* lastSavedName = u"VYRE_LASTSAVED_APPVERSION";

KivAppVersion VyreDatabaseDataVyreBase::getLastSavedAppVersion(OxDbDatabase* drawing) {
    OxDbObjectId id;
    if (drawing) findEntry(drawing->namedObjectsDictionaryId(), lastSavedName, id);
    const SmartObject<OxDbXrecord> record(id);
    std::int16_t numbers[4] = {};
    if (record) {
        const ResbufChain data = record->data();
        std::int16_t* number = numbers;
        for (const resbuf* item = data.get(); item && number != std::end(numbers); item = item->rbnext)
            if (item->restype == 70) *number++ = item->resval.rint;
    }
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

ErrorStatus VyreDatabaseDataVyreBase::saveAppVersion(OxDbDatabase* drawing, const KivAppVersion& version) {
    if (!drawing) return Quarn::eNoDatabase;
    const SmartObject<OxDbDictionary> named(drawing->namedObjectsDictionaryId(), OxDb::kForWrite);
    if (!named) return named.status();
    ResbufChain data;
    for (const int number : {version.major, version.minor, version.build, version.revision}) data.add(70, number);
    NewObject record(std::make_unique<OxDbXrecord>());
    if (const auto status = record->setData(data.get())) return status;
    OxDbObjectId id;
    if (const auto status = named->setAt(lastSavedName, record.get(), id)) return status;
    return record.keep();
}

void VyreDatabaseDataVyreBase::saveCurrentAppVersion(OxDbDatabase* drawing) {
    if (const KivCvBaseApp* const application = getKivCvBaseApp()) saveAppVersion(drawing, application->version());
}

// --- stamps: one entry for each second in which the drawing was stamped ---

static constexpr const char16_t* stampsName = u"{24DE2741-47F6-4298-B91B-737E814BAE3E}";

// Returns the number, build tag, product name and product version from the version data of the module's file, followed
// by the host's registry key. If the build tag, the product name or the product version is missing, the list ends
// before it.
static std::vector<CString> readVersionTexts(void* moduleHandle) {
    std::vector<CString> texts;
    const ModuleTable& modules = Machine::current().modules;
    const Module* const module = modules.module(moduleHandle);
    const VersionData* const version = module ? modules.versionData(module->path) : nullptr;
    if (!version) return texts;
    if (const auto& number = version->number) {
        CString text;
        text.Format(u"%d.%d.%d.%d", int(number->high >> 16), int(number->high & 0xFFFF), int(number->low >> 16),
                    int(number->low & 0xFFFF));
        texts.push_back(text);
    }
    if (version->translations.empty()) return texts;
    const auto& named = version->translations.front().texts;
    for (const char16_t* const name : {u"BuildTag", u"ProductName", u"ProductVersion"}) {
        const auto found = named.find(name);
        if (found == named.end()) return texts;
        texts.push_back(found->second);
    }
    if (const auto* const host = oxdbHostApplicationServices()) texts.push_back(host->userRegistryProductRootKey);
    return texts;
}

// Returns the version strings of a module. They are only read once, so all modules get the strings of the first one.
static const std::vector<CString>& getVersionTexts(void* moduleHandle) {
    static std::vector<CString> texts;
    if (texts.empty()) texts = readVersionTexts(moduleHandle);
    return texts;
}

ErrorStatus VyreBaseServicesImp::stampDatabase(OxDbDatabase* drawing, void* moduleHandle) {
    if (!drawing) return Quarn::eNoDatabase;
    OxDbObjectId id;
    if (const auto status = findOrMakeEntry<OxDbDictionary>(drawing->namedObjectsDictionaryId(), stampsName, id))
        return status;
    const SmartObject<OxDbDictionary> stamps(id, OxDb::kForWrite);
    if (!stamps) return stamps.status();

    const std::int64_t seconds = nowSeconds();
    const auto time = utcTime(seconds);
    if (!time) return Quarn::eInvalidInput;
    ResbufChain data, extended;
    data.add(160, seconds).add(70, int(vyreCurrentObjectVersion()));
    for (const CString& text : getVersionTexts(moduleHandle)) data.add(1, text.GetString());
    extended.add(1001, u"VyreBase").add(160, seconds);

    NewObject record(std::make_unique<OxDbXrecord>());
    if (const auto status = stamps->setAt(formatTime(u"%m_%d_%Y-%H_%M_%S", *time), record.get(), id)) return status;
    if (const auto status = record->setData(data.get())) return status;
    if (const auto status = record->setXData(extended.get())) return status;
    return record.keep();
}
