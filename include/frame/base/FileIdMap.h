#pragma once

#include <algorithm>
#include <cstdint>
#include <map>

#include "Utils/NumberedEntries.h"
#include "text/CString.h"

// Translates between ids in a drawing's file and ids in this process.
//
// Atoms and user-defined attributes that are created at run time get another id in each process. A file contains the
// ids of the process that wrote it, here called numbers. A record can contain such a number together with its name,
// from which the reader finds the current id. That pair is stored here, so that the id is also found for records that
// contain the number alone.
//
// Usually, a drawing is saved with the ids of the current process. But if it contains objects whose module isn't
// loaded, their records are written back unchanged, with the old numbers. In that case, all other objects must be saved
// with the old numbers too.
//
// Objects that were copied from another drawing may contain numbers of that drawing's file. So the same number can have
// several meanings. If it is read without a name, it has the meaning with which it was last read, because the name is
// usually in the same record.
class FileIdMap {
public:
    struct Filed {
        std::uint32_t number() const { return filed; }
        std::uint32_t filed, id;
        CString name;               // name from the file; empty if it wasn't stored
        std::uint32_t latest = id;  // the id that the number had when it was last read
    };

    // Returns null if the number hasn't been read yet.
    const Filed* find(std::uint32_t filed) const { return ids_.find(filed); }
    // Returns the id that the number had when it was last read, or 0 if it hasn't been read yet.
    std::uint32_t idOf(std::uint32_t filed) const {
        const Filed* const known = find(filed);
        return known ? known->latest : 0;
    }
    // Stores the id for a number and returns true. If the number already has an id, returns false. In that case, the
    // new id only becomes the latest meaning of the number.
    bool add(std::uint32_t filed, std::uint32_t id, const CString& name = {}) {
        Filed* const known = ids_.find(filed);
        if (known)
            known->latest = id;
        else
            enter(Filed{filed, id, name});
        if (const auto text = inTexts_.find(filed); text != inTexts_.end()) text->second = id;
        return !known;
    }
    // Adds the numbers of the drawing from which objects with missing modules are copied. `areFirst` means that this
    // drawing had no such objects before. In that case, the numbers of `other` replace all numbers of this drawing.
    void addFrom(const FileIdMap& other, bool areFirst) {
        if (areFirst) {
            ids_ = {};
            formerNumbers_ = {};
            lastCreatedNumber_ = 0;
        }
        for (const Filed& each : other.ids_)
            if (!find(each.filed)) enter(each);
    }

    // Determines whether the next file is written with the old numbers.
    void setKeepsOldNumbers(bool keep) { keepsNumbers_ = keep; }
    // Returns the number to write for an id: the id itself, or its old number. If the file uses the id as a number for
    // something else, returns a new number.
    std::uint32_t numberOf(std::uint32_t id) {
        const bool isUnknownInText = id && !idInText(id);
        if (!keepsNumbers_) return isUnknownInText ? id | createdNumberMark : id;
        if (const FormerNumber* const former = formerNumbers_.find(id)) return former->filed;
        const Filed* const other = find(id);
        if ((other ? other->id == id : !isUnknownInText) || lastCreatedNumber_ == maxCreatedNumber) return id;
        const std::uint32_t filed = (id & kind) | createdNumberMark | (lastCreatedNumber_ + 1);
        add(filed, id);
        return filed;
    }

    // Text may contain numbers whose names come later in the file, or never. Until the name is known, such a number has
    // no meaning. Any other number in text is an id of this process.
    void addUnknownNumberInText(std::uint32_t filed) { inTexts_.emplace(filed, 0); }
    std::uint32_t idInText(std::uint32_t number) const {
        const auto text = inTexts_.find(number);
        return text == inTexts_.end() ? number : text->second;
    }

private:
    struct FormerNumber {
        std::uint32_t number() const { return id; }
        std::uint32_t id, filed;
    };
    void enter(const Filed& entry) {
        ids_.add(entry);
        if (entry.filed & createdNumberMark)
            lastCreatedNumber_ = std::max(lastCreatedNumber_, entry.filed & maxCreatedNumber);
        // Don't use the old number if the attribute now has another type: the number must contain that type.
        const bool isOtherKind = (entry.filed ^ entry.id) & kind;
        if (entry.filed != entry.id && !isOtherKind && !formerNumbers_.find(entry.id))
            formerNumbers_.add(FormerNumber{entry.id, entry.filed});
    }

    static constexpr std::uint32_t kind = 0xFF000000;
    // This bit marks numbers that `numberOf` has created. Ids are consecutive and never become large enough to contain
    // it. The bit below it can't be used, because it already has a meaning in files.
    static constexpr std::uint32_t createdNumberMark = 0x00800000, maxCreatedNumber = 0x003FFFFF;

    NumberedEntries<Filed> ids_;
    NumberedEntries<FormerNumber> formerNumbers_;     // for writing: the old number of each id
    std::map<std::uint32_t, std::uint32_t> inTexts_;  // ids of the numbers found in text, or 0 if unknown
    std::uint32_t lastCreatedNumber_ = 0;
    bool keepsNumbers_ = true;
};
