#pragma once

#include <algorithm>
#include <cstdint>
#include <map>

#include "Utils/NumberedEntries.h"
#include "text/CString.h"

// The numbers that a drawing's file has for ids made at run time.
//
// The same name gets another id in each process. A file has the ids of the process that wrote it, so that whoever files
// one as a plain number finds its name there. Only a file with records of missing modules keeps the numbers that it
// had: these stay as they were read, and may know attributes by their numbers alone.
//
// Records that were copied in from another drawing may have its numbers. So a number without a name means what it meant
// when it was last read with one, mostly in the same record.
class FiledNumbers {
public:
    struct Filed {
        std::uint32_t number() const { return filed; }
        std::uint32_t filed, id;
        CString name;               // filed with the number; empty where it wasn't kept
        std::uint32_t latest = id;  // what it was last read as
    };

    // Null for a number that hasn't been read.
    const Filed* find(std::uint32_t filed) const { return ids_.find(filed); }
    // What it was last read as; 0 then.
    std::uint32_t idOf(std::uint32_t filed) const {
        const Filed* const known = find(filed);
        return known ? known->latest : 0;
    }
    // The first id of a number stays. False when there is one already.
    bool add(std::uint32_t filed, std::uint32_t id, const CString& name = {}) {
        Filed* const known = ids_.find(filed);
        if (known)
            known->latest = id;
        else
            enter(Filed{filed, id, name});
        if (const auto text = inTexts_.find(filed); text != inTexts_.end()) text->second = id;
        return !known;
    }
    // For records of missing modules that are copied from the other's drawing. The first ones bring all its numbers.
    void addFrom(const FiledNumbers& other, bool areFirst) {
        if (areFirst) {
            ids_ = {};
            formerNumbers_ = {};
            lastMade_ = 0;
        }
        for (const Filed& each : other.ids_)
            if (!find(each.filed)) enter(each);
    }

    // Whether the file that is written next keeps the numbers it had.
    void keepNumbers(bool keep) { keepsNumbers_ = keep; }
    // What to file an id as: itself, or its former number. One that stands for something else in the file gets another.
    std::uint32_t numberOf(std::uint32_t id) {
        const bool isUnknownInText = id && !idInText(id);
        if (!keepsNumbers_) return isUnknownInText ? id | madeHere : id;
        if (const FormerNumber* const former = formerNumbers_.find(id)) return former->filed;
        const Filed* const other = find(id);
        if ((other ? other->id == id : !isUnknownInText) || lastMade_ == mostMade) return id;
        const std::uint32_t filed = (id & kind) | madeHere | (lastMade_ + 1);
        add(filed, id);
        return filed;
    }

    // Texts may have numbers whose names come later in the file, or never. They mean nothing else meanwhile, while any
    // other number in a text is an id of this process.
    void noteInText(std::uint32_t filed) { inTexts_.emplace(filed, 0); }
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
        if (entry.filed & madeHere) lastMade_ = std::max(lastMade_, entry.filed & mostMade);
        // An attribute that has become one of another kind needs a number of that kind.
        const bool isOtherKind = (entry.filed ^ entry.id) & kind;
        if (entry.filed != entry.id && !isOtherKind && !formerNumbers_.find(entry.id))
            formerNumbers_.add(FormerNumber{entry.id, entry.filed});
    }

    static constexpr std::uint32_t kind = 0xFF000000;
    // Marks the numbers that are made here. No process has made so many ids, and the bit below has a meaning in files.
    static constexpr std::uint32_t madeHere = 0x00800000, mostMade = 0x003FFFFF;

    NumberedEntries<Filed> ids_;
    NumberedEntries<FormerNumber> formerNumbers_;     // the way back, for who writes
    std::map<std::uint32_t, std::uint32_t> inTexts_;  // and what they stand for: 0 as long as nobody knows
    std::uint32_t lastMade_ = 0;
    bool keepsNumbers_ = true;
};
